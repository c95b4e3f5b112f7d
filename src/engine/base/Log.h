#pragma once

#include <source_location>
#include <string>
#include <string_view>

namespace engine {

enum class LogLevel { Debug, Info, Warning, Error };

/// Writes one line with its place in the code. Never pass secrets, nor whole messages that may hold them.
void Log(LogLevel level, std::string_view text, std::source_location at = std::source_location::current());

inline void LogInfo(std::string_view text, std::source_location at = std::source_location::current()) { Log(LogLevel::Info, text, at); }
inline void LogWarning(std::string_view text, std::source_location at = std::source_location::current()) {
    Log(LogLevel::Warning, text, at);
}
inline void LogError(std::string_view text, std::source_location at = std::source_location::current()) { Log(LogLevel::Error, text, at); }

/// Tests read what was logged, to see that a fault is reported; while one exists, lines also go to it instead of the console.
class LogCapture {
public:
    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    std::string Text() const;
    bool Has(std::string_view part) const { return Text().find(part) != std::string::npos; }

private:
    friend void Log(LogLevel, std::string_view, std::source_location);
    std::string text;
    LogCapture* outer;
};

}  // namespace engine
