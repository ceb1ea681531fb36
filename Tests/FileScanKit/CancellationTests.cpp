/*
 * Cancels every kind of scanning job at many moments and checks that each still completes exactly
 * once, with either a result or a cancellation. Jobs prepares a folder and wraps the different
 * calls as functions with one yes or no answer, so that both tests can loop over them. The jobs
 * run on a worker, while the main queue is run by hand until the task has finished.
 */
#include <FileScanKit/ContentHasher.h>
#include <FileScanKit/ContentReader.h>
#include <FileScanKit/FileFinder.h>
#include <FileScanKit/FileScanner.h>
#include <FileScanKit/TreeScanner.h>
#include <Files/Attributes.h>
#include <Support/TempFolder.h>
#include <Tasks/Task.h>
#include <chrono>
#include <functional>
#include <gtest/gtest.h>

namespace norvale {
namespace {

// Leaves nothing out, so that the finder has the whole folder to walk and there is time to cancel
// it.
struct Everything : FindRules {
    bool shouldDescend(std::string_view, const std::string&, std::uint32_t) const override { return true; }
    bool shouldInclude(std::string_view, const std::string&, std::uint32_t) const override { return true; }
};

/// Every kind of job on one folder; each answers whether it was cancelled.
struct Jobs : TempFolder {
    std::vector<HashRequest> requests;
    // The functions keep a pointer to this object, so Jobs must not be copied or moved once they
    // are set.
    std::vector<std::pair<const char*, std::function<bool()>>> all;

    Jobs() {
        // Remainders by 7 and 60 repeat together after 420 files, so the 600 files spread over 420
        // inner folders. That gives the directory walks many steps at which to stop.
        for (int i = 0; i < 600; ++i) {
            auto path = write(std::to_string(i % 7) + "/" + std::to_string(i % 60) + "/" + std::to_string(i), "text");
            requests.push_back({path, mac::fileStatus(path)->fileID, 4});
        }
        all = {
            {"scan", [this] { return wasCancelled(FileScanner().scan(path())); }},
            {"tree", [this] { return wasCancelled(TreeScanner().scan(path())); }},
            {"find", [this] { return wasCancelled(FileFinder{{0}, std::make_shared<Everything>()}.find(path())); }},
            {"hash", [this] { return wasCancelled(ContentHasher().hash(requests, HashScope::whole)); }},
            {"read",
             [this] {
                 return wasCancelled(ContentReader().map(requests, {}, [](auto bytes) { return bytes.size(); }));
             }},
        };
    }

private:
    template <class Result>
    static bool wasCancelled(const Result& result) {
        // Cancellation is the one error allowed here; any other fails the test instead of passing
        // for a cancelled job.
        if (!result) EXPECT_TRUE(result.error().isCancelled());
        return !result;
    }
};

// Run under the thread sanitizer, this shows that nothing of a job is left when it completes, however it ends.
TEST(Cancellation, CompletesEveryJobOnce) {
    Jobs jobs;
    for (auto& [name, job] : jobs.all) {
        int completed = 0, cancelled = 0;
        constexpr int count = 60;
        for (int i = 0; i < count; ++i) {
            auto task = mac::start([&]() -> mac::Task<> {
                cancelled += co_await mac::onWorker(job);
                ++completed;
            });
            // Declared after the task, so it is joined first at the end of each round and never
            // cancels a task that is gone.
            std::jthread canceller([&, i] {
                // The delay grows from 0 to 59 × 59 = 3481 microseconds, so that cancelling falls
                // before, into and after the work.
                std::this_thread::sleep_for(std::chrono::microseconds(i * i));
                task.cancel();
            });
            mac::MainQueue::runUntil([&] { return task.isFinished(); });
            // Exact equality catches both a job that never came back and one that came back twice.
            EXPECT_EQ(completed, i + 1) << name;
        }
        // A single processor may do each job before it goes on with its canceller.
        if (std::thread::hardware_concurrency() > 1) EXPECT_GT(cancelled, 0) << name;
    }
}

TEST(Cancellation, StopsAJobThatHasNotBegun) {
    Jobs jobs;
    for (auto& [name, job] : jobs.all) {
        bool cancelled = false;
        auto task = mac::start([&]() -> mac::Task<> { cancelled = co_await mac::onWorker(job); });
        // Comes before the main queue is run. The job must notice a cancellation that was there
        // from the start, not just one that arrives during its work.
        task.cancel();
        mac::MainQueue::runUntil([&] { return task.isFinished(); });
        EXPECT_TRUE(cancelled) << name;
    }
}

} // namespace
} // namespace norvale
