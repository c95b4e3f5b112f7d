/*
 * Formats each line before taking the mutex, then appends it to the innermost LogCapture, or
 * writes it to stderr when there is none. Captures form a stack through `outer`, so they must end
 * in the reverse order of their making.
 */
#include "engine/base/Log.h"

#include <cstdio>
#include <mutex>

namespace engine {
namespace {

std::mutex logMutex;
LogCapture* innermost = nullptr;

std::string_view FileName(std::string_view path) {
    const size_t slash = path.find_last_of('/');
    return slash == std::string_view::npos ? path : path.substr(slash + 1);
}

}  // namespace

void Log(LogLevel level, std::string_view text, std::source_location at) {
    // Indexed by the level's number, so the order must be that of LogLevel.
    static constexpr const char* Names[] = {"debug", "info", "warning", "error"};
    std::string line = Names[static_cast<int>(level)];
    line += ' ';
    line += FileName(at.file_name());
    line += ':';
    line += std::to_string(at.line());
    line += ": ";
    line += text;
    line += '\n';
    const std::lock_guard lock(logMutex);
    if (innermost) innermost->text += line;
    else std::fwrite(line.data(), 1, line.size(), stderr);
}

LogCapture::LogCapture() {
    const std::lock_guard lock(logMutex);
    outer = innermost;
    innermost = this;
}

LogCapture::~LogCapture() {
    const std::lock_guard lock(logMutex);
    innermost = outer;
}

std::string LogCapture::Text() const {
    // Another thread may be appending to the text meanwhile.
    const std::lock_guard lock(logMutex);
    return text;
}

}  // namespace engine
