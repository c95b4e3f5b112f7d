#pragma once

#include <deque>
#include <optional>

#include "tools/content/made/Names.h"
#include "tools/content/made/Texts.h"

namespace content {

/// What a member shows now: a text, a number (a gauge's from 0 to 1), yes or no, or nothing yet.
struct MemberValue {
    enum class Kind : uint8_t { None, Text, Number, Yes, No } kind = Kind::None;
    std::string text;
    double number = 0;

    MemberValue() = default;
    MemberValue(const char* text) : kind(Kind::Text), text(text) {}
    MemberValue(std::string text) : kind(Kind::Text), text(std::move(text)) {}
    MemberValue(double number) : kind(Kind::Number), number(number) {}
    MemberValue(bool yes) : kind(yes ? Kind::Yes : Kind::No) {}
    std::string Shown() const;
    bool IsEmpty() const { return kind == Kind::None || (kind == Kind::Text && text.empty()); }
    bool IsTrue() const { return !IsEmpty() && kind != Kind::No && !(kind == Kind::Number && number == 0); }
};

/// A member of a screen's class, as the class declares it.
struct DeclaredMember {
    std::string name;
    std::optional<MemberKind> is;  // absent: read from the name
    MemberValue value;
    int count = 0;                                 // records in a list
    std::optional<std::vector<std::string>> keys;  // of tabs and choices
    std::optional<std::vector<DeclaredMember>> of;         // members of one record of a list
    std::vector<DeclaredMember> members;                   // of a panel
    std::string page;                              // key of the tab that shows this member
    std::string look;                              // of a list, where the class has decided: "tiles", "cards" or "rows"
    std::string type;                              // class of a list's entries
    int source = -1;                               // whoever declared it may find it again by this
};

/// Price on a button.
struct Cost {
    std::string text, of;  // sum and money, as players call it
    friend bool operator==(const Cost&, const Cost&) = default;
};

/// One thing that a screen shows, made from one or more members.
struct Item {
    const DeclaredMember* member = nullptr;
    std::string name;
    MemberKind kind = MemberKind::None;
    Words words;
    std::string label, sign;
    std::string from, plus;                                                            // value before, and what was gained
    std::string text;                                                                  // of a gauge
    const DeclaredMember *fromMember = nullptr, *plusMember = nullptr, *textMember = nullptr;  // whose they are
    const DeclaredMember *captionMember = nullptr, *costMember = nullptr;                      // of a button
    std::string look;  // of a button: "primary", "secondary", "quiet", "danger"; of a list
    int rank = 0;      // of a button: 3 primary, 2 secondary, 1 quiet, 0 danger
    std::optional<Cost> cost;
    const Item* go = nullptr;  // a field's button
    bool isCaption = false, isGone = false, isOff = false, isChoice = false;

    // As part of a page:
    enum class Part : uint8_t { None, Text, Caption, Fact, Gauge, Slider, Switch, Field, Choice, Tiles, Picture, Beside, Two };
    Part part = Part::None;
    int height = 0;  // of a picture, where it is given
    bool isCentered = false;
    std::vector<const Item*> a, b;  // what stands beside a picture; two columns

    const MemberValue& Value() const { return member->value; }
    int Count() const { return member->count; }
};
using Items = std::vector<Item*>;

/// All members of a screen, panel or record by what they are shown as: pairs, prices and captions joined.
struct Groups {
    Items labels, paragraphs, pictures, icons, lists, toggles, inputs, buttons, gauges, sliders, panels, tabs, marks;
    Item* back = nullptr;
    Item* pages = nullptr;  // tabs that change the whole page
    bool hasPager = false, isPagerUsed = false;
    std::string pager;
    bool hasPlainPrimary = false;  // the primary button is one by name
};

class MemberReader {
public:
    /// `text` gives the translated text of a member or key, or an empty one.
    explicit MemberReader(engine::Func<std::string(std::string_view)> text) : text(std::move(text)) {}

    Item* Understood(const DeclaredMember& member);
    /// The members must outlive this reader.
    Groups Read(const std::vector<const DeclaredMember*>& members);
    Groups Read(const std::vector<DeclaredMember>& members);

    Item* Copy(const Item& item) { return &items.emplace_back(item); }
    std::deque<Item> TakeItems() { return std::move(items); }
    std::string Translated(std::string_view name) const { return text ? text(name) : std::string(); }

private:
    void JoinCaptions(Items& all);
    void JoinPairs(const Items& all);
    void ApplyStates(const Items& all, Groups& groups);
    void RankButtons(Groups& groups);
    void PlacePrices(Groups& groups, const Items& buttons, Item* primary);

    engine::Func<std::string(std::string_view)> text;
    std::deque<Item> items;  // never move
};

// Words that several steps ask for.
extern const WordSet LongWords, CostWords, TileWords, CardWords, SkillWords, PeopleWords, BeforeWords, AfterWords;

}  // namespace content
