#pragma once

#include <Text/Bytes.h>

/// The one way the sizes of files and disks are turned into text.
namespace norvale::ByteText {

inline std::string string(int64_t bytes) { return mac::byteCount(bytes); }

} // namespace norvale::ByteText
