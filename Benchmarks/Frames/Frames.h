#pragma once

#include <functional>
#include <limits>
#include <memory>
#include <string>
#include <vector>

#include <Views/View.h>

namespace norvale {

/// Uses a screen in a window as a person would, and measures how long the next frame had to wait each time: the longest
/// stretch in which the window could neither be drawn nor used.
///
///     int main() {
///         LargeFilesSession session{…};
///         session.show(inventedFiles(50'000));
///         Frames frames(LargeFilesView{session});
///         frames.click("Size");
///         frames.type("holiday");
///         frames.scroll("Name", 20'000);
///         return frames.report();
///     }
///
/// The files of `Benchmarks/LargeFilesUI` become the program `LargeFilesUIBenchmark`. It needs no display.
class Frames {
public:
    explicit Frames(mac::View root, mac::Size window = {1180, 720});
    ~Frames();

    /// In the middle of what has that label or identifier; ends the program if nothing has.
    void click(const std::string& name, int clicks = 1);
    /// Moves the pointer to a place that lies so far from the middle of something.
    void point(const std::string& name, mac::Point away);
    void key(const std::string& name, mac::KeyChord chord, int times = 1);
    /// Into what has the keyboard, letter by letter.
    void type(const std::string& text);
    /// Turns the wheel over something by that many points, 60 at a time.
    void scroll(const std::string& name, double distance);
    /// Anything else that changes the screen, such as an answer that arrives.
    void change(const std::string& name, const std::function<void()>& work);

    /// Prints the longest wait of each, and the most that the main thread worked for one frame: other programs on the
    /// machine lengthen the first only. Answers 1 if a wait was longer than the limit, for `main` to return.
    int report(double limitInMilliseconds = std::numeric_limits<double>::infinity()) const;

private:
    struct Window;
    struct Figure {
        std::string what;
        double wait = 0, work = 0;
    };

    void measure(const std::string& what, const std::function<void()>& act);

    std::unique_ptr<Window> window_;
    std::vector<Figure> figures_;
};

} // namespace norvale
