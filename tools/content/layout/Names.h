#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace content {

/// What a member of a screen is shown as.
enum class MemberKind : uint8_t { None, Label, Button, List, Picture, Icon, Panel, Tabs, State, Toggle, Input, Gauge, Slider };

using Words = std::vector<std::string>;

/// A fixed set of lower-case words, written as one text.
class WordSet {
public:
    explicit WordSet(std::string_view words);
    bool Has(std::string_view word) const;
    bool HasAny(const Words& words) const;

private:
    std::vector<std::string_view> items;
};

/// "listT4Units": list, t4, units. "HPBar": hp, bar. "OnEvent_InviteClick": on, event, invite, click.
Words WordsOf(std::string_view name);
/// What a player reads when the text table has nothing: "remain time" becomes "Time left".
std::string Say(const Words& words);
/// The sign of the last word that has one; empty when none has.
std::string SignOf(const Words& words);
Words Without(const Words& words, const WordSet& these);

/// What a name alone tells.
struct NameMeaning {
    MemberKind kind = MemberKind::None;
    bool isCaption = false;  // the caption of a button
    Words words;             // without those that only say the kind
};
/// `known`: the kind, where the class has said it.
NameMeaning Understand(std::string_view name, const MemberKind* known = nullptr);

}  // namespace content
