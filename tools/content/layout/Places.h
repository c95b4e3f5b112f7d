#pragma once

#include <deque>
#include <map>

#include "tools/content/layout/LayoutFiles.h"
#include "tools/content/made/Brush.h"

namespace content {

/// A fixed text in every language.
struct FixedText {
    std::string key, english, korean;
    bool IsEmpty() const { return english.empty(); }
};

/// What layouts may name by key.
class TextKeys {
public:
    explicit TextKeys(const std::string& source);
    FixedText Find(const std::string& key) const;  // empty when there is none

private:
    std::map<std::string, FixedText> texts;
};

/// One part of a layout with its place.
struct LayoutPart {
    Value words;
    std::string kind;  // the first word that says what it is
    std::string flow;  // of what stands in it: "row", "column", "grid", "stack" or nothing
    std::deque<LayoutPart> parts;
    LayoutPart* parent = nullptr;
    Area area;
    const Value& operator[](std::string_view word) const { return words[word]; }
    bool Has(std::string_view word) const { return words.Has(word); }
    const Value& What() const { return words[kind]; }
    std::string Ground() const;
    bool IsFlow() const { return !flow.empty(); }
};

/// How a text is printed.
struct TextStyle {
    int size = 20;
    Face face = Face::Regular;
    std::string color = "text";
};

/// Works out where parts stand: what has a size of its own keeps it, the others share what is left.
class Places {
public:
    Places(const Brush& brush, const TextKeys& texts, const LayoutFiles& files, std::vector<std::string>& faults)
        : brush(brush), texts(texts), files(files), faults(faults) {}

    LayoutPart Read(const Value& expanded);
    /// To be called for a whole tree before anything is measured: parts move while they are read.
    static void SetParents(LayoutPart& part);
    void Arrange(LayoutPart& part, Area area);
    double Width(const LayoutPart& part) const;
    double Height(const LayoutPart& part, double width) const;

    FixedText Fixed(const Value& text) const;  // empty when its words come from the game
    static TextStyle StyleOf(const LayoutPart& part);
    Area EntrySize(const LayoutPart& list) const;
    static double GapOf(const LayoutPart& part, bool acrossRows = false);
    static Area Inside(const LayoutPart& part, Area area);

private:
    struct Edges {
        double top, right, bottom, left;
    };
    static Edges PaddingOf(const LayoutPart& part);
    double ContentHeight(const LayoutPart& part, double width) const;
    bool Fills(const LayoutPart& part, bool inWidth) const;
    double GrowthOf(const LayoutPart& part, bool inWidth) const;
    std::vector<double> Shares(const LayoutPart& part, double room, bool inWidth, double across) const;
    double TextWidth(const FixedText& text, const TextStyle& style) const;
    void CheckFits(const LayoutPart& part, Area area);
    void Fault(const LayoutPart& part, const std::string& what) { faults.push_back(part.words.Place() + ": " + what); }

    const Brush& brush;
    const TextKeys& texts;
    const LayoutFiles& files;
    std::vector<std::string>& faults;
};

}  // namespace content
