/*
 * Sets the pace that other code is compared with: one part lists a folder tree with bare system
 * calls, the other hashes memory with OpenSSL. Both run the same work in several threads and
 * return when all have finished. The listing threads share one Lister, whose mutex guards the
 * folders still to be read and the number of busy workers; the hashing threads share nothing.
 */
#include "Limits.h"

#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <cstring>
#include <fcntl.h>
#include <mutex>
#include <openssl/evp.h>
#include <string>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <thread>
#include <unistd.h>
#include <vector>

// System calls and a shared list of folders, nothing else, so that it can't be slow for a reason of ours.
namespace norvale {
namespace {

// The layout in which getdents64 fills the buffer. The records vary in size: `length` covers the
// whole record, and the text ends with a zero byte.
struct Name {
    std::uint64_t id;
    std::int64_t next;
    unsigned short length;
    unsigned char type;
    char text[];
};

class Lister {
public:
    explicit Lister(const std::string& root) : folders_{root} {}

    // Run by every thread until no work is left. The buffer is made once for each thread and
    // reused for all its folders.
    void work() {
        std::vector<char> buffer(256 * 1024);
        std::unique_lock lock(mutex_);
        for (;;) {
            // An empty list alone isn't the end, since a busy worker may still add folders. Only
            // when nobody is busy can nothing more come.
            changed_.wait(lock, [&] { return !folders_.empty() || busy_ == 0; });
            if (folders_.empty()) return;
            auto folder = std::move(folders_.back());
            folders_.pop_back();
            ++busy_;
            // The system calls run without the lock, otherwise the threads would work one after
            // another.
            lock.unlock();
            auto found = list(folder, buffer);
            lock.lock();
            for (auto& each : found)
                folders_.push_back(std::move(each));
            // Under the same lock as the additions above. Lowered earlier, it would let a waiting
            // worker see an empty list with nobody busy and leave too soon.
            --busy_;
            // Wakes all, because there may be several new folders, or because this was the last
            // one and everyone must leave.
            changed_.notify_all();
        }
    }

private:
    std::vector<std::string> list(const std::string& folder, std::vector<char>& buffer) {
        // Links aren't followed, so a link to a folder above can't lead in circles.
        constexpr int flags = AT_SYMLINK_NOFOLLOW | AT_NO_AUTOMOUNT | AT_STATX_DONT_SYNC;
        std::vector<std::string> found;
        std::int64_t bytes = 0;
        int opened = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC);
        // A folder that can't be opened gives -1 here, the call fails too and the folder counts as
        // empty. Zero means that all names were read.
        for (long filled; (filled = ::syscall(SYS_getdents64, opened, buffer.data(), buffer.size())) > 0;) {
            for (long at = 0; at < filled;) {
                auto* name = reinterpret_cast<const Name*>(buffer.data() + at);
                // Moves on before the checks below, whose `continue` would otherwise meet the same
                // record forever.
                at += name->length;
                struct statx status;
                if (!std::strcmp(name->text, ".") || !std::strcmp(name->text, "..")) continue;
                // An entry that can't be examined, such as one removed meanwhile, is passed over.
                if (::statx(opened, name->text, flags, STATX_BASIC_STATS | STATX_BTIME, &status) != 0) continue;
                if (S_ISDIR(status.stx_mode)) found.push_back(folder + "/" + name->text);
                bytes += static_cast<std::int64_t>(status.stx_blocks);
            }
        }
        ::close(opened);
        // Added once for each folder rather than each file, so the threads seldom compete for the
        // counter.
        blocks_ += bytes;
        return found;
    }

    std::mutex mutex_;
    std::condition_variable changed_;
    std::vector<std::string> folders_;
    int busy_ = 0;
    std::atomic<std::int64_t> blocks_ = 0;
};

// Each thread gets its own copy of the work, but what a lambda captured by reference is shared.
// Joining them all here is what lets callers pass references to their local variables.
template <class Work>
void inThreads(int count, Work work) {
    std::vector<std::thread> threads;
    for (int i = 0; i < count; ++i)
        threads.emplace_back(work);
    for (auto& thread : threads)
        thread.join();
}

} // namespace

void listEverything(const std::string& root, int threads) {
    Lister lister(root);
    inThreads(threads, [&] { lister.work(); });
}

void hashMemory(std::size_t size, int threads) {
    inThreads(threads, [&] {
        // Small enough to be hashed again and again without waiting for main memory. Whole buffers
        // are hashed, so a size of 300,000 means two of them, 524,288 bytes.
        std::vector<unsigned char> bytes(256 * 1024, 7);
        unsigned char digest[EVP_MAX_MD_SIZE];
        auto* context = ::EVP_MD_CTX_new();
        ::EVP_DigestInit_ex(context, ::EVP_sha256(), nullptr);
        for (std::size_t done = 0; done < size; done += bytes.size())
            ::EVP_DigestUpdate(context, bytes.data(), bytes.size());
        ::EVP_DigestFinal_ex(context, digest, nullptr);
        ::EVP_MD_CTX_free(context);
    });
}

} // namespace norvale
