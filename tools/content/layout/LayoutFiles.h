#pragma once

#include <map>

#include "tools/content/layout/Value.h"

namespace game {
struct ScreenFacts;
}

namespace content {

/// Words that stand in a layout itself: ["Set out", "출발"]. Values in braces are counted: "{Level} of {MaxLevel}" becomes "{0} of {1}".
struct WrittenWords {
    std::string key, english, korean;
    std::vector<std::string> values;

    static bool Are(const Value& value) {
        return value.IsList() && value.items.size() == 2 && value.items[0].IsText() && value.items[1].IsText();
    }
    explicit WrittenWords(const Value& pair);
    /// Turns names in braces into numbers, and lists them.
    static std::string Numbered(std::string text, std::vector<std::string>& values);
};

/// All layouts, by the names of their files, which are words of the language themselves.
class LayoutFiles {
public:
    /// What can't be read is named in `faults` and left out.
    LayoutFiles(const std::string& source, std::vector<std::string>& faults);
    /// For one text, under a name.
    void Add(const std::string& name, Value root);

    const std::map<std::string, Value>& All() const { return files; }
    const Value* Find(const std::string& name) const {
        const auto found = files.find(name);
        return found == files.end() ? nullptr : &found->second;
    }
    /// Writes repetitions out, and puts other layouts in the place of their names.
    Value Expanded(const Value& root, std::vector<std::string>& faults) const;
    /// Buttons may name one in place of a method: they open it, and say its title. Null: it is none.
    static const game::ScreenFacts* ScreenOf(const Value& name);
    /// For the tables of texts.
    std::vector<WrittenWords> Words() const;

private:
    struct Expansion;
    std::map<std::string, Value> files;
};

/// What a part may say whatever it is: where it stands, when it is seen.
bool IsCommonWord(std::string_view word);

}  // namespace content
