/*
 * Replaces a file's content with the given bytes, without translating line ends.
 */
#include "tools/content/WriteFile.h"

#include <fstream>
#include <stdexcept>

namespace content {

void WriteFile(const std::string& path, std::string_view bytes) {
    std::ofstream file(path, std::ios::binary);
    // Without the flush a full disk might show only in the destructor, which reports nothing.
    if (!file.write(bytes.data(), std::streamsize(bytes.size())).flush()) throw std::runtime_error(path + ": can't be written");
}

}  // namespace content
