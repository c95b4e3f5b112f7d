#pragma once

#include <map>

#include "tools/content/made/Brush.h"

namespace content {

/// Where a member is shown: the object, and which of its components stands for it.
struct Shown {
    Node* node = nullptr;
    std::string component;
    Node* whole = nullptr;  // with its name and ground; absent: the same
    Node& Whole() const { return whole ? *whole : *node; }
};

/// Puts a laid-out screen into a template, part by part.
///
/// What a member shows stays empty until the game has data. With samples the values of the layout stand there, for photographs.
class PartPainter {
public:
    /// Pictures that stand in for the game's, one after the other.
    struct Samples {
        std::vector<std::string> things, faces;  // paths
        size_t nextThing = 0, nextFace = 0;
        std::string Thing() { return things.empty() ? "" : things[nextThing++ % things.size()]; }
        std::string FaceOf() { return faces.empty() ? "" : faces[nextFace++ % faces.size()]; }
    };

    PartPainter(const Brush& brush, Node& root, Samples* samples = nullptr)
        : brush(brush), root(root), withValues(samples != nullptr), samples(samples) {}

    void Paint(const std::vector<Part>& parts);
    /// The same onto another object, which then stands for a page.
    void PaintPage(const std::vector<Part>& parts, Node& page);
    /// One entry of a list, on an object of the cell's size.
    void PaintEntry(const PlannedCell& cell, const std::vector<const DeclaredMember*>& members);

    /// Opens above the "more" button: the actions for which the screen has no room.
    void PaintMore(const std::vector<std::pair<const DeclaredMember*, std::string>>& actions);
    /// Lies over a button while what it does is not possible yet.
    Node& PaintLocked(Node& button);

    const Shown* Find(const DeclaredMember* member) const {
        const auto found = shown.find(member);
        return found == shown.end() ? nullptr : &found->second;
    }
    Node* title = nullptr;  // the label with the screen's title
    Node* back = nullptr;   // the round button that leaves
    Node* more = nullptr;   // opens the actions that have no room
    struct PaintedList {
        const DeclaredMember* member;
        Node* node;       // carries the list
        Node* container;  // holds the entries
        PlannedCell cell;
    };
    std::vector<PaintedList> lists;
    struct PaintedTabs {
        const DeclaredMember* member;
        Node* node;
        std::vector<Node*> tabs;
    };
    std::vector<PaintedTabs> tabs;

private:
    Node& On(const Part& part);  // the root, or the view that scrolls it
    void Remember(const DeclaredMember* member, Node& node, const char* component, Node* whole = nullptr);
    void HideWhileEmpty(Node& row, std::initializer_list<const DeclaredMember*> values);
    void PaintMarks(const Part& part, Node& on, double x, double y);
    Node& Value(Node& on, const char* name, Area area, const std::string& text, const TextLook& look, const DeclaredMember* member);
    std::string TextOf(const FittedText& text) const;

    void PaintFact(const Part& part, Node& on);
    void PaintGauge(const Part& part, Node& on);
    void PaintButton(const Part& part, Node& on);
    void PaintPicture(const Part& part, Node& on);
    void PaintList(const Part& part, Node& on);
    void PaintTabs(const Part& part, Node& on);
    void PaintRowPart(const Part& part, Node& on);
    void PaintSampleEntries(const Part& part, Node& view);

    const Brush& brush;
    Node& root;
    Node* ground = &root;  // what is painted on now
    bool withValues;
    Samples* samples;
    std::map<int, Node*> views;
    std::map<const DeclaredMember*, Shown> shown;
};

}  // namespace content
