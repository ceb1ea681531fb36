/*
 * Measures the real machine and compares the result with what the test process can learn about
 * itself. The first test enlarges its own memory beforehand, then looks itself up among the found
 * apps by executable path. The second starts a measurement and cancels it from the main queue,
 * expecting no result.
 */
#include <PerformanceKit/PerformanceScanner.h>

#include <CoreKit/LogRecorder.h>
#include <Services/Process.h>
#include <gmock/gmock.h>
#include <sys/mman.h>
#include <unistd.h>

using namespace testing;

namespace norvale {
namespace {

TEST(PerformanceScanner, MeasuresThisProgram) {
    LogRecorder log;
    constexpr std::int64_t held = 64 << 20;
    // MAP_POPULATE fills the 64 MB (64 << 20 = 67108864 bytes) at once. Without it the pages would
    // be mere address space and not count as memory in use.
    void* memory = ::mmap(nullptr, held, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_POPULATE, -1, 0);
    const auto snapshot = mac::runToEnd(PerformanceScanner::measure());
    ::munmap(memory, held);
    ASSERT_TRUE(snapshot);
    const auto path = mac::ProcessList::executablePath(::getpid()).value();
    const auto own = std::ranges::find(snapshot->apps, path, [](auto& app) { return app.heaviestProcess.path; });
    ASSERT_NE(own, snapshot->apps.end());
    EXPECT_GE(own->load.memoryBytes, held);
    EXPECT_GT(own->awakeSeconds, 3);
    EXPECT_LT(own->awakeSeconds, 600);
    EXPECT_GT(snapshot->memory->totalBytes, own->load.memoryBytes);
    EXPECT_GT(snapshot->disk->total, 0);
    EXPECT_LT(*snapshot->bootDate, mac::now());
    EXPECT_TRUE(snapshot->hasProcessList);
    EXPECT_THAT(log.lines(), Contains(MatchesRegex(R"(\[INFO\] \[performance\] Scan: processes=.* list=true .*)")));
    EXPECT_THAT(log.lines(), Contains(StartsWith("[INFO] [performance] Sleep blockers: ")));
}

TEST(PerformanceScanner, EndsWhenCancelled) {
    auto measuring = mac::start(PerformanceScanner::measure());
    // Posted before the wait below begins, as runToEnd holds this thread until the measurement is
    // over.
    mac::MainQueue::postAfter(std::chrono::milliseconds(50), [&] { measuring.cancel(); });
    const auto start = std::chrono::steady_clock::now();
    EXPECT_FALSE(mac::runToEnd(measuring.value()));
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(2500));
}

} // namespace
} // namespace norvale
