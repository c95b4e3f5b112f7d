/*
 * Two checkers that gather sentences about the content and return them. The first walks the value
 * tree of a layout from its root: Look hands buttons to LookAtButton and rows, columns and stacks
 * to LookAtGroup, then goes on into the items, and both write into one list of faults. The second
 * reads pairs of a word to avoid and a word to say, and searches layouts, lessons and texts for
 * the former.
 */
#include <cctype>
#include <filesystem>

#include "engine/json/Json.h"
#include "tools/content/Command.h"
#include "tools/content/LoadJson.h"
#include "tools/content/layout/LayoutFiles.h"
#include "tools/content/text/Lessons.h"

using namespace engine;

namespace content {
namespace {

/// What all pages do alike, as far as a file tells it.
struct Habits {
    std::vector<std::string>& faults;
    // Both come from the root and hold for its whole tree, as an inner value can't tell what it
    // lies in. A sheet is a popup whose "ground" isn't "none".
    bool isPopup = false, isSheet = false;

    static bool IsButton(const Value& part) { return part.IsObject() && (part.Has("button") || part.Has("round")); }
    // A panel around a single price counts as that price, however deep such panels lie in each
    // other. With two things in its row it doesn't.
    static bool IsPrice(const Value& part) {
        if (part.IsObject() && part.Has("Price")) return true;
        return part.IsObject() && part.Has("panel") && part["row"].items.size() == 1 && IsPrice(part["row"].items[0]);
    }

    void Look(const Value& value) {
        if (value.IsObject() && IsButton(value)) LookAtButton(value);
        if (value.name == "row" || value.name == "column" || value.name == "stack") LookAtGroup(value);
        for (const Value& inner : value.items) Look(inner);
    }

private:
    void Fault(const Value& at, const char* what) { faults.push_back(at.Place() + ": " + what); }

    void LookAtButton(const Value& button) {
        const Value& does = button.Has("button") ? button["button"] : button["round"];
        if (does.IsList() && does.items.empty() && !button.Has("name")) Fault(button, "a button that does nothing");
        // Are is asked before items[0] is read, so that only written words are looked into.
        if (isPopup && button.Has("button") && WrittenWords::Are(button["says"]) && button["says"].items[0].text == "Close")
            Fault(button, "popups are closed by the round button, which they have by themselves");
        if (button.Place().find("/SortWay.") == std::string::npos && (does.Text() == "SortAscending" || does.Text() == "SortDescending"))
            Fault(button, "both ways in which a list can run are \"SortWays\", whose words follow its key");
        constexpr int OnTheCorner = -16;
        const std::vector<Value>& at = button["at"].items;
        // The size is asked before at[1] is read. A cross with "at" [0, -16] passes; one with [0,
        // 0], or with no second number, is a fault.
        if (isSheet && button["round"].Text() == "Close" && button["sign"].Text() == "close" &&
            (at.size() < 2 || at[1].Number() != OnTheCorner))
            Fault(button, "a sheet's cross stands on its corner, and comes by itself");
    }
    void LookAtGroup(const Value& group) {
        const Value *lastButton = nullptr, *primary = nullptr, *price = nullptr;
        int chosen = 0;
        for (const Value& part : group.items) {
            // Equal to 2, not at least 2: three marks in a group give one fault, at the second.
            if (part.IsObject() && part["when"].Text() == "chosen" && ++chosen == 2)
                Fault(part, "of several marks of the chosen one only the last would go: put them into one group");
            // Has to come before the next line, which skips whatever has no "button", as a price
            // may.
            if (IsPrice(part)) price = &part;
            if (!part.IsObject() || !part.Has("button")) continue;
            lastButton = &part;
            if (part["look"].Text() == "primary") primary = &part;
        }
        // Judged after the loop, since price and button may come in either order.
        if (price && lastButton) Fault(*price, "the price stands beside the button: it belongs on it");
        // In a row, primary then plain is a fault, plain then primary isn't.
        if (isPopup && group.name == "row" && primary && primary != lastButton) Fault(*primary, "the amber button stands at the right");
    }
};

const Checker habits("habits", [](const std::string& source) {
    std::vector<std::string> faults, unreadable;  // `layouts` names the latter
    const LayoutFiles files(source, unreadable);
    for (const auto& [name, root] : files.All())
        if (root.Place().find("/gallery/") == std::string::npos)
            Habits{faults, root.Has("popup"), root.Has("popup") && root["ground"].Text() != "none"}.Look(root);
    return faults;
});

// ---- one thing has one name ----

bool IsLetter(char c) { return std::isalnum(static_cast<unsigned char>(c)); }

/// As a whole word in English. Korean words have their endings.
bool Says(std::string_view text, std::string_view word) {
    // Goes on after a hit inside a longer word: in "part of art" the "art" at 1 follows a letter
    // and is passed over, the one at 8 counts.
    for (size_t at = text.find(word); at != text.npos; at = text.find(word, at + 1)) {
        const size_t end = at + word.size();
        // A side is tested only where the word itself has a letter there. In the C locale the
        // bytes of Korean letters are none, so a Korean word is found with its ending. The word
        // must not be empty, as its first and last characters are read.
        const bool begins = at == 0 || !IsLetter(word[0]) || !IsLetter(text[at - 1]);
        if (begins && (end == text.size() || !IsLetter(word.back()) || !IsLetter(text[end]))) return true;
    }
    return false;
}

/// Words in whose place text/avoided.json has others.
const Checker oneName("one-name", [](const std::string& source) {
    std::vector<std::string> faults, unreadable;
    const Ptr<const Json> avoided = LoadJson(source + "/text/avoided.json");
    // Entries marked "labels" apply only to what layouts say; lessons and texts pass false and may
    // use those words.
    const auto look = [&](const std::string& where, std::string_view text, bool isButtonOrLabel) {
        for (const Json& word : (*avoided)["avoided"])
            if ((isButtonOrLabel || !word["labels"].Bool()) && Says(text, word["not"].Text()))
                faults.push_back(where + ": \"" + std::string(word["not"].Text()) + "\": say \"" + std::string(word["say"].Text()) + "\"");
    };
    for (const WrittenWords& words : LayoutFiles(source, unreadable).Words())
        for (const std::string& text : {words.english, words.korean}) look("a layout says \"" + text + "\"", text, true);
    for (const WrittenWords& words : Lessons(source, unreadable).Words())
        for (const std::string& text : {words.english, words.korean}) look("a lesson says \"" + text + "\"", text, false);
    for (const auto& file : std::filesystem::directory_iterator(source + "/text")) {
        const Ptr<const Json> texts = LoadJson(file.path().string());
        for (const Json& text : (*texts)["texts"])
            for (const char* language : {"en", "ko"}) look(std::string(text["key"].Text()), text[language].Text(), false);
    }
    return faults;
});

}  // namespace
}  // namespace content
