#pragma once

#include <functional>

#include "engine/record/Type.h"
#include "tools/content/layout/Places.h"

namespace engine {
struct ComponentType;
}

namespace content {

/// What the members of a layout are bound to: the class of a screen or panel, a component that a part was given, or a record in one of
/// their lists.
struct Owner {
    Owner* outer = nullptr;
    const Node* node = nullptr;
    Node::Component* component = nullptr;         // null: a record
    const engine::ComponentType* type = nullptr;  // of the component
    const engine::RecordType* record = nullptr;
    Owner* holder = nullptr;                 // of a record: whoever has it, not always the innermost around it
    const engine::Member* heldBy = nullptr;  // and in which member
    std::vector<std::pair<const engine::Member*, std::vector<std::string>>> values{};

    const engine::Member* FindMember(std::string_view name) const;
    std::vector<const engine::Member*> Members() const;
    std::string Name() const;
    void Add(const engine::Member& member, std::string json);
    bool Has(std::string_view name) const;
};

/// Makes the template of one layout.
class Builder {
public:
    Builder(const Brush& brush, const TextKeys& texts, const LayoutFiles& files, std::vector<std::string>& faults)
        : brush(brush), texts(texts), files(files), faults(faults), places(brush, texts, files, faults) {}

    struct Made {
        std::vector<std::string> paths{};
        std::string json{};
        const engine::ComponentType* type = nullptr;
        std::vector<std::string> bound{};  // members of its class that the layout sets
    };
    /// `type`: for entries of a list, when its class needs more than the panel's own.
    Made Build(const std::string& name, const Value& root, const engine::ComponentType* type = nullptr);

    /// Entries of lists that were written in place, or that need another class than their panel's: to be built next.
    struct Wanted {
        std::string name;
        Value root;
        const engine::ComponentType* type;
    };
    std::vector<Wanted> wanted;

private:
    struct Condition {
        Owner* owner;
        const engine::Member* member;
        std::string name;
        std::string targets, actives;
    };

    // ---- whole layouts ----
    const engine::ComponentType* ClassOf(const LayoutPart& part);
    /// A popup's paper, with its title and a cross where nothing else leads away. `area` becomes the paper's.
    Node& HangSheet(LayoutPart& part, Node& root, Area& area);
    /// What a panel or a tooltip lies on.
    void PaintPlate(LayoutPart& part, Node& root);

    // ---- parts ----
    void Paint(LayoutPart& part, Node& on, Owner* owner, const std::string& tone);
    void PaintInside(LayoutPart& part, Node& node, Owner* owner, const std::string& tone);
    void LetSlide(Node::Component& slide, const Value& from, const Node& node);
    Node& PaintKind(LayoutPart& part, Node& on, Owner*& owner, const std::string& tone);
    void MakeStrip(Node& view, double end);
    static void Raise(Node& node, int by, int below);  // its widgets over their neighbours
    Node& PaintGroup(LayoutPart& part, Node& on);
    Node& PaintText(LayoutPart& part, Node& on, Owner* owner, const std::string& tone);
    Node& PaintButton(LayoutPart& part, Node& on, Owner* owner, const std::string& tone);
    Node& PaintRound(const LayoutPart& part, Node& on, const std::string& called, const std::string& look, bool isOnPaper);
    Node& PaintWide(LayoutPart& part, Node& on, Owner* owner, const std::string& called, const std::string& look);
    void PaintMoney(const LayoutPart& part, Node& button, Owner* owner, const std::string& look, double room);
    Node& PaintTabs(LayoutPart& part, Node& on, Owner* owner, const std::string& tone);
    void PaintTabStates(const Value& key, Node& tab, const std::string& look, int size, bool isAlone);
    void TellOfTabs(Node& row, const std::vector<std::pair<const Value*, Node*>>& tabs);
    Node& PaintChoice(LayoutPart& part, Node& on, Owner* owner, const std::string& tone);
    Node& PaintList(LayoutPart& part, Node& on, Owner* owner);
    void PaintBadge(const Value& written, Node& node);
    Node& Shown(const LayoutPart& part, Node& on, const std::string& name, const Value& what, bool isSprite);

    // ---- members ----
    Owner& AddOwner(Owner owner);
    /// True when some class has a member of this name; `must`: else it is a fault.
    bool Bind(const LayoutPart& part, Node& node, Owner* owner, const std::string& name, bool must);
    void SetRest(LayoutPart& part, Node& node, Owner* owner);
    void ShowWhen(const LayoutPart& part, Node& node, Owner* owner);
    void AddCondition(const LayoutPart& part, const Node& node, Owner* owner, const std::string& condition, bool wanted);
    void AddFormatter(const LayoutPart& part, const Node& label, Owner* owner, const Value& text, const std::string& condition);
    void Call(const LayoutPart& part, Node& node, const std::string& method);
    static void GiveSize(Node& node);  // what is touched is as large as its part
    void Write();

    /// A value as templates write it; names of parts become references once all parts stand.
    std::string Converted(const engine::Type& type, const Value& value, Node& node);
    std::string MethodJson(const Value& value, Node& from);
    Node* FindPart(const std::string& name, const Node& from) const;
    static Node::Component* ComponentOf(Node& node, const engine::ComponentType& wanted);
    std::string ColorWay(const std::string& color, const std::string& tone) const;

    void Fault(const Value& at, const std::string& what) { faults.push_back(at.Place() + ": " + what); }

    const Brush& brush;
    const TextKeys& texts;
    const LayoutFiles& files;
    std::vector<std::string>& faults;
    Places places;

    std::string name;
    std::deque<Owner> owners;  // inner ones after outer ones
    std::multimap<std::string, Node*> named;
    std::map<std::string, Node*> pages;
    std::vector<std::function<void()>> later;  // when all parts stand
    std::deque<Condition> conditions;
    Node* entryRoot = nullptr;
};

struct CompiledLayouts {
    std::map<std::string, std::string> templates;  // by path
    std::vector<std::string> faults;
    struct Screen {
        std::string place;  // the file
        const engine::ComponentType* type;
        std::vector<std::string> bound;  // members that it sets
    };
    std::vector<Screen> screens{};
};
/// All of content/layout.
CompiledLayouts CompileLayouts(const std::string& source);
CompiledLayouts CompileLayouts(const Brush& brush, const TextKeys& texts, const LayoutFiles& files);

}  // namespace content
