// measure-disk VOLUME SIZE SYSTEM: gives a disk of the private Mac a size of its own, in megabytes, of which the system
// takes a part and the files that are there another. Without sizes, the disk is added up again.

#include <Files/DiskFigures.h>
#include <Files/ErrorCodes.h>

#include <cstdlib>
#include <iostream>
#include <string>

int main(int count, char** arguments) {
    if (count != 2 && count != 4) return 64;
    auto megabytes = [&](int index) { return std::atoll(arguments[index]) * 1'000'000; };
    auto measured = count == 2 ? mac::DiskFigures::measureAgain(arguments[1])
                               : mac::DiskFigures::measure(arguments[1], megabytes(2), megabytes(3));
    if (measured) return 0;
    std::cerr << "measure-disk: " << mac::errorText(measured.error()) << '\n';
    return 1;
}
