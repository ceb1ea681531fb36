/*
 * Registers a file system with SQLite that passes its calls on to the real one and spoils chosen
 * writes. begin() makes it the default, and open() then wraps each file in a File with the real
 * one right behind it in memory. Writes, truncations and removals in all files share one step
 * counter, which isAt() compares with the faults. The state belongs to the whole process and has
 * no lock.
 */
#include "FaultyDisk.h"

#include <algorithm>
#include <new>
#include <sqlite3.h>
#include <unistd.h>
#include <vector>

namespace FaultyDisk {
namespace {

Faults faults;
int step = 0;
bool isDamageDone = false, wasFaulty = false;
sqlite3_vfs* disk = nullptr; ///< the real one

struct File : sqlite3_file {
    std::string path;
    // SQLite reserves szOsFile bytes for a file, which begin() enlarges by the size of this
    // struct.
    sqlite3_file* real() { return reinterpret_cast<sqlite3_file*>(this + 1); }
};

// 0 stands for no fault. For 3, steps 1 and 2 pass and all from 3 on match. The assignment is
// intended: it notes for hasBegun() that a fault came due.
bool isAt(int fault) { return fault > 0 && step >= fault && (wasFaulty = true); }

// Makes one function for each method, which swaps the wrapper for the real file and calls the same
// method there.
template <auto method, class... Arguments>
int pass(sqlite3_file* file, Arguments... arguments) {
    auto* real = static_cast<File*>(file)->real();
    return (real->pMethods->*method)(real, arguments...);
}

int close(sqlite3_file* file) {
    auto* own = static_cast<File*>(file);
    const int code = own->real()->pMethods->xClose(own->real());
    // SQLite frees the memory without knowing of the string that open() built in it.
    own->path.~basic_string();
    return code;
}

int write(sqlite3_file* file, const void* bytes, int count, sqlite3_int64 place) {
    auto* own = static_cast<File*>(file);
    auto* real = own->real();
    ++step;
    // Half of the bytes arrive, such as 2048 of 4096, as when a process dies while writing.
    if (isAt(faults.endsAt)) {
        real->pMethods->xWrite(real, bytes, count / 2, place);
        ::_exit(0);
    }
    sqlite3_int64 size = 0;
    real->pMethods->xFileSize(real, &size);
    // Writing over existing bytes still works: in a file of 8192 bytes, 4096 at place 4096 pass
    // and 4096 at place 8192 don't.
    if (place + count > size && isAt(faults.fullFrom)) return SQLITE_FULL;
    // isAt() comes last, since it would otherwise note a fault for a write to another file.
    if (own->path == faults.damaged && !isDamageDone && isAt(faults.damagedFrom)) {
        isDamageDone = true;
        const std::vector<char> zeros(static_cast<std::size_t>(count));
        // SQLite gets the code of a normal write and learns nothing of the damage.
        return real->pMethods->xWrite(real, zeros.data(), count, place);
    }
    return real->pMethods->xWrite(real, bytes, count, place);
}

int truncate(sqlite3_file* file, sqlite3_int64 size) {
    ++step;
    if (isAt(faults.endsAt)) ::_exit(0);
    return pass<&sqlite3_io_methods::xTruncate>(file, size);
}

int remove(sqlite3_vfs*, const char* path, int syncs) {
    ++step;
    if (isAt(faults.endsAt)) ::_exit(0);
    return disk->xDelete(disk, path, syncs);
}

// Version 1 has no methods for shared memory or mapped files, so SQLite doesn't ask for them.
constexpr sqlite3_io_methods methods{
    .iVersion = 1,
    .xClose = close,
    .xRead = pass<&sqlite3_io_methods::xRead, void*, int, sqlite3_int64>,
    .xWrite = write,
    .xTruncate = truncate,
    .xSync = [](sqlite3_file*, int) { return SQLITE_OK; }, // the machine stays on
    .xFileSize = pass<&sqlite3_io_methods::xFileSize, sqlite3_int64*>,
    .xLock = pass<&sqlite3_io_methods::xLock, int>,
    .xUnlock = pass<&sqlite3_io_methods::xUnlock, int>,
    .xCheckReservedLock = pass<&sqlite3_io_methods::xCheckReservedLock, int*>,
    .xFileControl = pass<&sqlite3_io_methods::xFileControl, int, void*>,
    .xSectorSize = pass<&sqlite3_io_methods::xSectorSize>,
    .xDeviceCharacteristics = pass<&sqlite3_io_methods::xDeviceCharacteristics>,
};

int open(sqlite3_vfs*, const char* path, sqlite3_file* file, int flags, int* outFlags) {
    auto* own = static_cast<File*>(file);
    // Without methods, SQLite doesn't call xClose on a file that failed to open.
    own->pMethods = nullptr;
    const int code = disk->xOpen(disk, path, own->real(), flags, outFlags);
    if (code != SQLITE_OK) return code;
    // SQLite passes no path for temporary files.
    new (&own->path) std::string(path ? path : "");
    own->pMethods = &methods;
    return SQLITE_OK;
}

} // namespace

void begin(Faults wanted) {
    // SQLite keeps the pointer, so this has to outlive the call.
    static sqlite3_vfs faulty;
    faults = std::move(wanted);
    // Has to be found before the registration below, or the faulty disk would pass its calls on to
    // itself.
    disk = sqlite3_vfs_find(nullptr);
    faulty = *disk;
    faulty.zName = "faulty";
    faulty.szOsFile += int{sizeof(File)};
    faulty.xOpen = open;
    faulty.xDelete = remove;
    // The 1 makes it the default for connections that name no file system.
    sqlite3_vfs_register(&faulty, 1);
}

bool hasBegun() { return wasFaulty; }

} // namespace FaultyDisk
