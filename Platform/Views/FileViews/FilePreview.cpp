/*
 * Shows a file as its picture, else as its text, else as a summary with icon, name and kind.
 * FilePreview::body starts a task for the path; the task runs read on a worker and puts the
 * finished Contents into the view's state, from which viewOf picks what to show. Until the state
 * holds Contents for the current path, LateSpinner stands in their place.
 */
#include "FilePreview.h"

#include <algorithm>
#include <fcntl.h>

#include <Data/Utf8.h>
#include <Files/Attributes.h>
#include <Files/PackageTypes.h>
#include <Files/Path.h>
#include <Tasks/Task.h>
#include <Text/Bytes.h>

#include "Context.h"
#include "EnvironmentKeys.h"
#include "FileIcons.h"
#include "Image.h"
#include "Progress.h"
#include "ScrollArea.h"
#include "Shape.h"
#include "Stack.h"
#include "Symbol.h"
#include "Text.h"

namespace mac {
namespace {

/// What can be shown of a file.
struct Contents {
    // Tells body whose contents these are, so that those of an earlier path are not taken for the
    // current one.
    std::string path;
    View icon;
    Picture picture;
    std::optional<std::string> text;
    std::string about;
};

/// The file's beginning when it is text: no zero bytes and whole characters.
std::optional<std::string> beginningAsText(const Descriptor& file) {
    // A cut inside a four-byte character leaves up to three of its bytes at the end. The loop
    // below therefore tries the text whole, then one, two and three bytes shorter.
    constexpr std::size_t limit = 64 * 1024;
    std::string bytes(limit, '\0');
    // A failed read returns -1, which becomes 0 here, so it ends like an empty file: without text.
    bytes.resize(std::size_t(std::max<ssize_t>(::pread(file.get(), bytes.data(), limit, 0), 0)));
    if (bytes.empty() || bytes.contains('\0')) return {};
    // The limit may cut the last character.
    for (int cut = 0; cut < 4 && !bytes.empty(); ++cut, bytes.pop_back())
        if (isValidText(bytes)) return bytes;
    return {};
}

std::string kindOf(const std::string& path, const FileStatus& status) {
    // Packages are folders on disk but go by their ending, like files: "app" gives "Application",
    // "txt" gives "TXT document" and no ending gives "Document".
    if (status.isFolder() && !isPackage(path)) return "Folder";
    std::string ending = extension(path);
    if (ending == "app") return "Application";
    for (char& letter : ending)
        letter = char(std::toupper(static_cast<unsigned char>(letter)));
    return ending.empty() ? "Document" : ending + " document";
}

// Each early return leaves contents without picture and text, which viewOf shows as a summary.
Contents read(const std::string& path) {
    Contents contents{.path = path, .icon = fileIcon(path)};
    auto status = fileStatus(path);
    if (!status) {
        contents.about = "This item can’t be read.";
        return contents;
    }
    contents.about = kindOf(path, *status);
    if (!status->isFile()) return contents;
    contents.about += " · " + byteCount(status->size);
    constexpr int pixels = 2400;
    const Descriptor file = openKeepingAccessDate(path, O_RDONLY | O_CLOEXEC); // looking at it isn't using it
    // The picture is tried first. The text is read with pread from offset 0, so it doesn't matter
    // how far the picture's reader has moved the file's position.
    contents.picture = Picture::fromFile(file, pixels);
    if (!contents.picture) contents.text = beginningAsText(file);
    return contents;
}

View summary(const Contents& contents) {
    return HStack{
        {.spacing = 26},
        contents.icon.frame(128, 128),
        VStack{
            {.alignment = HorizontalAlignment::leading, .spacing = 6},
            View(Text(repairText(lastComponent(contents.path)))).font(Font::system(20, Weight::bold)).lineLimit(3),
            View(Text(contents.about)).foreground(Color::secondary),
        },
    }
        .padding(30);
}

View viewOf(const Contents& contents) {
    if (contents.picture) return Image(contents.picture).scaledToFit().padding(8);
    if (!contents.text) return summary(contents);
    View text = View(Text(*contents.text))
                    .font(Font::system(11, Weight::regular, FontDesign::monospaced))
                    .frame({.maxWidth = infinity, .alignment = Alignment::leading})
                    .padding(16);
    return ScrollArea(text).id(contents.path);
}

/// Most files are there before anyone could see it turn.
struct LateSpinner {
    // Stays clear for 300 ms; a file that is read sooner replaces this view before the spinner
    // shows.
    View body(Context& context) const {
        auto isLate = context.state(false);
        auto wait = [isLate]() -> Task<> {
            co_await sleepFor(std::chrono::milliseconds(300));
            isLate = true;
        };
        return View(Color::clear).overlay(when(isLate, [] { return Spinner(); })).task(wait);
    }
};

} // namespace

View FilePreview::body(Context& context) const {
    auto contents = context.state(std::shared_ptr<const Contents>());
    auto load = [path = path, contents]() -> Task<> {
        // Large files and distant disks take their time.
        auto now = co_await onWorker([&] { return std::make_shared<const Contents>(read(path)); });
        // A read that was overtaken by another path still finishes on its worker, but its result
        // must not replace the newer one.
        if (!isCancelled()) contents = now;
    };
    // The state is empty at first and may later hold the previous path's contents; in both cases
    // the spinner's view is shown.
    bool isThere = *contents && (*contents)->path == path;
    View shown = isThere ? viewOf(**contents) : View(LateSpinner{}).id(path);
    return shown.task(path, load);
}

} // namespace mac
