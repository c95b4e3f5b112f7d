#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/text/Format.h"

namespace engine {
class Component;
class GameObject;
class UILabel;
struct Member;
}  // namespace engine

namespace content {

/// How much the account of a photographed screen holds.
enum class SampleAmount { Some, None, TooMuch };

/// Fills a screen as the game would, told from the names by which its class binds its parts. No class of the game runs for it: what
/// isn't drawn is taken off the copy.
class ScreenSamples {
public:
    ScreenSamples(const std::string& content, const std::string& language, bool hasLongWords, SampleAmount amount);

    /// `root` is inactive still.
    void Fill(engine::GameObject& root);

private:
    void FillMembers(engine::Component& component);
    void FillRecords(const engine::Member& member, engine::Component& component);
    void Write(engine::UILabel& label, std::string_view name);
    void AddEntries(engine::GameObject& parent, const engine::String& path, int count);
    std::string WordsOf(std::string_view key) const;
    engine::FormatValue ValueOf(std::string_view name) const;

    std::map<std::string, std::string, std::less<>> words;  // by key
    std::vector<std::string> things, faces;                 // pictures
    bool isKorean;
    SampleAmount amount;
    size_t next = 0;
    int depth = 0;
};

}  // namespace content
