/*
 * Checks the way from JSON text to living objects. ReadText parses the text and Template::Read
 * turns it into a template, collecting what does not fit as problems; Instantiate then builds a
 * copy in a World. The sample components cover the kinds of member a template can fill:
 * references, lists, records, enums, colours, assets and events, also through an inherited class
 * template. The last test replaces a template under an existing copy and checks which values
 * follow it.
 */
#include "engine/object/Template.h"

#include <gtest/gtest.h>

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"

using namespace engine;

namespace template_sample {

enum class Mode : int32_t { Single = 1, Multi };
const EnumType* EnumNames(const Mode*);
RECORD_ENUM(Mode, Single, Multi)

class Label : public Component {
    COMPONENT(Label, Component)
public:
    String text;
    // Named in the JSON as a handler of Selected, so the number given to the event ends up in
    // text.
    void Show(int32_t number) { text = std::to_string(number); }
    void Clear() { text = ""; }
};
MEMBERS(Label, text)
METHODS(Label, Show, Clear)

class BigLabel : public Label {
    COMPONENT(BigLabel, Label)
};
MEMBERS(BigLabel)

/// A record that refers into the template, as formatters do.
struct Line {
    Ref<Label> label;
    String format = "{0}";
    static const RecordType Type;
};
RECORD(Line, label, format)

template <class T>
class Source : public Component {
    COMPONENT(Source, Component)
public:
    // Set from the JSON of a Screen, though it is declared here in the base class.
    Ref<Label> first;
    T value{};
};
TEMPLATE_MEMBERS((class T), Source, (T), first, value)

class Screen : public Source<float> {
    COMPONENT(Screen, Source<float>)
public:
    Ref<GameObject> root;
    List<Ref<Label>> labels;
    List<Ptr<Line>> lines;
    List<int32_t> numbers;
    Mode mode = Mode::Single;
    Color color;
    AssetRef<Template> element;
    Event<int32_t> Selected;
    Event<> Closed;
};
MEMBERS(Screen, root, labels, lines, numbers, mode, color, element, Selected, Closed)

Ptr<const Template> ReadText(const char* text, const Template::Finder& finder = nullptr) {
    String error;
    const Ptr<const Json> json = Json::Parse(text, &error);
    EXPECT_TRUE(json) << error;
    return Template::Read(json, "test", finder);
}

}  // namespace template_sample
using namespace template_sample;

// References are paths from the root of the template. A colon picks the component class and a dot
// the method to call, as in Page/A:Label.Show; without a class, one that fits is looked for, so
// Page/B.Show finds the method BigLabel inherits.
static const char* const ScreenText = R"({
    "name": "Screen", "layer": 8, "components": [ { "type": "Screen", "root": "Page", "first": "Page/A", "value": 2.5,
        "labels": ["Page/A", null, "Page/B:BigLabel"], "lines": [ { "label": "Page/A", "format": "Lv. {0}" } ], "numbers": [3, 4],
        "mode": "Multi", "color": "ff0000", "element": "ui/Row", "Selected": ["Page/A:Label.Show", "Page/B.Show"], "Closed": "Page/A.Clear" } ],
    "children": [ { "name": "Page", "position": [1, 2, 0], "children": [
        { "name": "A", "components": [ { "type": "Label", "text": "a" } ] },
        { "name": "B", "active": false, "components": [ { "type": "BigLabel" } ] } ] } ] })";

TEST(Template, EveryKindOfMemberArrivesAndCopiesAreIndependent) {
    const Ptr<const Template> made = ReadText(ScreenText);
    // The streamed part is evaluated only if the check fails, so front is not called on an empty
    // list.
    EXPECT_TRUE(made->Problems().empty()) << made->Problems().front().where << made->Problems().front().what;
    World world;
    Screen& one = *made->Instantiate(world).Get<Screen>();
    Screen& two = *made->Instantiate(world).Get<Screen>();
    EXPECT_EQ(one.root->Name(), "Page");
    // Page names no layer of its own and takes the 8 of its parent.
    EXPECT_EQ(one.root->Layer(), 8);
    EXPECT_EQ(one.value, 2.5f);
    EXPECT_EQ(one.labels.size(), 3u);
    // A null in the list keeps its place as an empty reference; the list still has three entries.
    EXPECT_FALSE(one.labels[1]);
    EXPECT_EQ(one.labels[2]->Object().Name(), "B");
    EXPECT_EQ(one.mode, Mode::Multi);
    EXPECT_EQ(one.color, (Color{1, 0, 0, 1}));
    EXPECT_EQ(one.element.Path(), "ui/Row");
    EXPECT_EQ(one.numbers, (List<int32_t>{3, 4}));

    // The lines are held by pointer. Each copy needs its own, with a label from its own tree, or a
    // change in one would show in the other.
    EXPECT_NE(one.lines[0]->label, two.lines[0]->label);
    one.lines[0]->format = "changed";
    EXPECT_EQ(two.lines[0]->format, "Lv. {0}");
    one.Selected(12);
    EXPECT_EQ(one.labels[0]->text, "12");
    // B is inactive, yet its handler is called: events do not ask whether the object is active.
    EXPECT_EQ(one.labels[2]->text, "12");
    EXPECT_EQ(two.labels[0]->text, "a");
    one.Closed();
    EXPECT_EQ(one.labels[0]->text, "");
}

TEST(Template, NestedOnesTakeOverrides) {
    // Knows one path and returns null for others, which Read takes as a template that does not
    // exist.
    const auto finder = [](const String& path) { return path == "inner" ? ReadText(ScreenText) : nullptr; };
    // Override keys are paths within the inner template: Page/A:Label means a component, Page/B
    // the object itself, and :Screen a component on the inner root. The empty list replaces 3 and
    // 4 instead of adding nothing to them.
    const Ptr<const Template> made =
        ReadText(R"({ "name": "Outer", "children": [ { "name": "Inner", "template": "inner", "position": [5, 0, 0],
        "override": { "Page/A:Label": { "text": "new" }, "Page/B": { "active": true }, ":Screen": { "numbers": [] } } } ] })",
                 finder);
    EXPECT_TRUE(made->Problems().empty()) << made->Problems().front().where << made->Problems().front().what;
    World world;
    GameObject& outer = made->Instantiate(world);
    const Screen* screen = outer.GetInChildren<Screen>();
    // The name given where the template is used wins over Screen, the name of the inner root.
    EXPECT_EQ(screen->Object().Name(), "Inner");
    EXPECT_EQ(screen->first->text, "new");
    EXPECT_TRUE(screen->labels[2]->Object().IsActive());
    EXPECT_TRUE(screen->numbers.empty());
    // The record inside lines refers to the same label that the override has changed.
    EXPECT_EQ(screen->lines[0]->label->text, "new");
}

TEST(Template, WhatDoesNotFitIsReportedAndSkipped) {
    const LogCapture log;
    const Ptr<const Template> made = ReadText(R"({ "components": [ { "type": "Screen", "colour": 1, "first": "Nowhere", "mode": "Odd",
        "Selected": "A.Hide" }, { "type": "Ghost" } ], "children": [ { "name": "A", "components": [ { "type": "Label" } ] }, { "template": "none" } ] })");
    std::string found;
    for (const JsonProblem& p : made->Problems()) found += p.what + "\n";
    // The order shows two passes: unknown members, classes and templates come first, then the
    // values. References can only be judged once the whole tree is known, as A is a child that
    // follows the component naming it.
    EXPECT_EQ(
        found,
        "component Screen has no member \"colour\"\nno component class \"Ghost\"\nno template \"none\"\n"
        "expected the name of something that exists and fits\nMode has no \"Odd\"\nexpected the name of something that exists and fits\n");
    World world;
    EXPECT_TRUE(made->Instantiate(world).Get<Screen>());
}

TEST(TemplateCopies, FollowTheirTemplateAndKeepWhatTheGameHasSet) {
    constexpr const char* Before =
        R"({"name": "Screen", "components": [{"type": "Screen", "first": "A", "labels": ["A", "B"], "value": 2}], "children": [
        {"name": "A", "components": [{"type": "Label", "text": "a"}]},
        {"name": "B", "position": [5, 0, 0], "components": [{"type": "Label", "text": "b"}]},
        {"name": "Button", "components": [{"type": "Screen", "Closed": "B.Clear"}]},
        {"name": "Old"}]})";
    // Against Before, value and Old are gone, New stands between A and B, A has a position, the
    // text of B differs, and the button clears A instead of B.
    constexpr const char* After =
        R"({"name": "Screen", "components": [{"type": "Screen", "first": "New", "labels": ["A", "New"]}], "children": [
        {"name": "A", "position": [7, 0, 0], "components": [{"type": "Label", "text": "a"}]},
        {"name": "New", "components": [{"type": "Label", "text": "n"}]},
        {"name": "B", "position": [5, 0, 0], "components": [{"type": "Label", "text": "changed"}]},
        {"name": "Button", "components": [{"type": "Screen", "Closed": "A.Clear"}]}]})";
    const auto read = [](const char* text) { return Template::Read(Json::Parse(text), "screen"); };
    World world;
    Template::FollowCopies();
    GameObject& root = read(Before)->Instantiate(world);
    // These references are used again after the renewal, so the objects must be changed in place,
    // not replaced.
    Label &a = *root.Find("A")->Get<Label>(), &b = *root.Find("B")->Get<Label>();
    a.text = "written by the game";
    root.Find("B")->SetLocalPosition({6, 0, 0});

    const auto changed = Template::RenewCopies([&](const String&) { return read(After); });
    // Old is only marked when the copy is renewed; sweeping removes it.
    world.Sweep();
    ASSERT_EQ(changed.size(), 1u);
    EXPECT_EQ(changed[0].root, &root);
    EXPECT_TRUE(changed[0].isRebuilt);
    // The text of A is the same in both templates, so there is nothing to follow and what the game
    // wrote stays. Its position differs between them and the game never touched it, so it becomes
    // 7.
    EXPECT_EQ(a.text, "written by the game");
    EXPECT_EQ(a.Object().LocalPosition(), (Vec3{7, 0, 0}));
    EXPECT_EQ(b.text, "changed");
    // Both templates say 5 and the game has set 6, so 6 stays, although the text of the same
    // object was renewed.
    EXPECT_EQ(b.Object().LocalPosition(), (Vec3{6, 0, 0}));
    EXPECT_FALSE(root.Find("Old"));
    const Screen& screen = *root.Get<Screen>();
    ASSERT_TRUE(screen.first);
    EXPECT_EQ(screen.first->text, "n");
    EXPECT_EQ(screen.first->Object().SiblingIndex(), 1);
    EXPECT_EQ(screen.value, 0);  // its own again
    ASSERT_EQ(screen.labels.size(), 2u);
    EXPECT_EQ(screen.labels[1], screen.first);
    // The handler must have been exchanged, not added: A is cleared and B keeps its text.
    root.Find("Button")->Get<Screen>()->Closed();
    EXPECT_EQ(a.text, "");
    EXPECT_EQ(b.text, "changed");

    // The finder returns a newly read template, but its contents equal the last one, so no copy
    // counts as changed. The text of A, now empty, does not matter.
    EXPECT_TRUE(Template::RenewCopies([&](const String&) { return read(After); }).empty());
}
