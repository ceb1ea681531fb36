#pragma once

#include <cstdint>
#include <string>

namespace mac {

/// Files and disks count by 1,000, memory by 1,024.
enum class ByteStyle { file, memory };

/// "Zero kB", "1 byte", "512 bytes", "17 kB", "1.1 MB", "16.25 GB".
std::string byteCount(int64_t bytes, ByteStyle style = ByteStyle::file);

} // namespace mac
