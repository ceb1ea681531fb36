// Spotlight's service. There is nothing to index: it only keeps the processor a little busy, as the real one does.

#include <chrono>
#include <ctime>
#include <thread>

int main() {
    using namespace std::chrono_literals;
    constexpr std::clock_t share = CLOCKS_PER_SEC / 40; // of each second
    while (true) {
        for (const std::clock_t end = std::clock() + share; std::clock() < end;) {
        }
        std::this_thread::sleep_for(1s);
    }
}
