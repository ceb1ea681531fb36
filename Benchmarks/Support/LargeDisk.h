#pragma once

#include <FileScanKit/DiskTree.h>
#include <memory>

namespace norvale {

/// A measured disk as large as they get, without the disk: folders of a dozen files, nested like those of a home
/// folder, and `inOneFolder` more files in the first one. Always the same tree.
std::shared_ptr<const DiskTree> makeLargeDisk(int entryCount, int inOneFolder);

} // namespace norvale
