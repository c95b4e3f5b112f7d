#pragma once

#include "engine/base/List.h"
#include "engine/base/String.h"

namespace game {

/// A text that everybody at a house can read: its name, what it says about itself, or its notice. What the server has refused once isn't
/// asked for again while the screen is open.
class HouseWords {
public:
    enum Kind { Name, WantedName, Description, Notice };  // one that is looked for may come from anywhere
    enum Verdict { Fine, Invalid, Undrawable, RefusedBefore };

    explicit HouseWords(Kind kind) : kind(kind) {}
    /// In 16-bit units.
    int32_t MaxLength() const;
    /// Without what can't stand there, also around it.
    String Cleaned(const String& text) const;
    Verdict Judge(const String& cleaned) const;

    void Refused(const String& cleaned) { refused.push_back(cleaned); }
    void Forget() { refused = Empty; }

private:
    std::string_view Breaks() const;
    Kind kind;
    List<String> refused = Empty;
};

}  // namespace game
