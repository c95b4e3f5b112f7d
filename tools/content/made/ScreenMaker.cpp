/*
 * Makes finished screen templates, as JSON by path, out of the component classes themselves. A
 * class is read into declared members, these are planned as parts, and the parts are painted as
 * nodes; then Bind goes through the class's sources again, finds the node on which each was
 * painted, and writes references, events and settings into the components. The number of a source
 * ties these steps together, so painting must be done before binding, and binding before the JSON
 * is taken. Entries of lists are screens of their own, made the same way and found by a path that
 * both sides build from the same names.
 */
#include "tools/content/made/ScreenMaker.h"

#include <algorithm>

#include "core/VantorHelper.h"
#include "engine/base/Log.h"
#include "engine/object/Members.h"

namespace content {

using engine::ComponentType;
using engine::Json;

namespace {

constexpr Area Window{0, 0, 1280, 720};

// Gives a value back as JSON text, for SetJson. Whole numbers and doubles are written by separate
// calls, so a large integer doesn't lose digits on a way through double.
std::string RawOf(const Json& json) {
    engine::JsonWriter writer;
    // A lambda can't call itself by name, so it is handed itself as `self`. The return type must
    // be written out, because it can't be deduced while the body already calls it.
    const auto write = [&](const auto& self, const Json& value) -> void {
        switch (value.GetKind()) {
            case Json::Kind::Null:
                writer.Null();
                break;
            case Json::Kind::Bool:
                writer.Bool(value.Bool());
                break;
            case Json::Kind::Int:
                writer.Int(value.Int64());
                break;
            case Json::Kind::Double:
                writer.Double(value.Double());
                break;
            case Json::Kind::Text:
                writer.Text(value.Text());
                break;
            case Json::Kind::List:
                writer.BeginList();
                for (const Json& item : value) self(self, item);
                writer.EndList();
                break;
            case Json::Kind::Object:
                writer.BeginObject();
                for (const Json& item : value) {
                    writer.Name(item.Name());
                    self(self, item);
                }
                writer.EndObject();
                break;
        }
    };
    write(write, json);
    return writer.Take();
}

/// "UIHeroLevelPopup" is opened as "HeroLevelPopup".
std::string OpenedAs(const ComponentType& type) {
    const std::string name = type.name;
    return name.starts_with("UI") ? name.substr(2) : name;
}

// "UIHeroLevelPopup" is left with "hero" and "level". A name made up of nothing but these kinds,
// such as "UIPopup", keeps all its words, so that the title isn't empty.
std::string TitleOf(const ComponentType& type) {
    static const WordSet kinds("ui view popup context alert tooltip");
    const Words words = Without(WordsOf(type.name), kinds);
    return Say(words.empty() ? WordsOf(type.name) : words);
}

// These describe the member to the planner and to the makers here. Bind skips them when it copies
// the rest of a member's description to its component.
const WordSet OwnWords("text value count keys look page hidden shows");

}  // namespace

/// One template while it is put together.
struct ScreenMaker::Screen {
    Screen(const Brush& brush, const ComponentType& type, Area area, int layer, PartPainter::Samples* samples)
        : type(type), root(OpenedAs(type), area, layer), painter(std::make_unique<PartPainter>(brush, root, samples)) {}

    const ComponentType& type;
    Node root;
    ClassReader reader;
    Declaration declaration;
    PlannedScreen plan;
    std::unique_ptr<PartPainter> painter;
    // The position is the source's number; where no member has it, the entry is null, and the
    // vector may be shorter than the reader's count. The pointers lead into `declaration`, whose
    // vectors must not grow or shrink after Index.
    std::vector<const DeclaredMember*> members;  // by source
    Node* spare = nullptr;               // what the class needs and the screen doesn't show
    // Remembers what Place has answered, spare nodes included.
    std::map<int, Shown> placed;         // by source
    // Plans of pages are kept as long as the screen, and a deque leaves the earlier ones in place
    // while more are added.
    std::deque<PlannedScreen> pagePlans;
    std::map<std::string, Node*> pages;  // by the tab that opens them

    // Goes down into groups and into the entries of lists. A member with source 4 met first makes
    // the vector five long, with nulls at 0 to 3 until their members turn up. A negative source
    // means that there is nothing in the class to look up, so it is left out.
    void Index(const std::vector<DeclaredMember>& of) {
        for (const DeclaredMember& member : of) {
            if (member.source >= 0) {
                members.resize(std::max(members.size(), size_t(member.source) + 1));
                members[size_t(member.source)] = &member;
            }
            Index(member.members);
            if (member.of) Index(*member.of);
        }
    }
    // Made on first demand, so a screen that shows all that its class needs has no such node. It
    // is inactive, and so is whatever is put below it.
    Node& Spare() {
        if (!spare) {
            spare = &root.Add("Spare", root.area);
            spare->isActive = false;
        }
        return *spare;
    }
};

void ScreenMaker::MakeAll() {
    for (const ComponentType* type : ComponentType::All()) {
        // An object is made on trial and deleted at once by the unique_ptr. A type with no
        // factory, or whose factory returns null, can't be a screen.
        if (!type->create || !std::unique_ptr<engine::Component>(type->create()))
            continue;  // what several screens have in common is none itself
        // Popups, views and their sub-screens have paths that follow from their names; other
        // classes count only if their description lists "templates".
        if (ClassReader::Is(*type, "ViewBase") || ClassReader::Is(*type, "ViewContext") || ClassReader::Is(*type, "UIPopupBase") ||
            ClassReader::MadeOf(*type)->Has("templates"))
            Make(*type);
    }
}

void ScreenMaker::Make(const ComponentType& type) {
    const auto declared = ClassReader::MadeOf(type);
    const bool isPopup = ClassReader::Is(type, "UIPopupBase"), isView = ClassReader::Is(type, "ViewBase");
    std::vector<std::string> paths;
    if (isPopup) paths.push_back("ui/popup/" + OpenedAs(type));
    else if (isView || ClassReader::Is(type, "ViewContext")) paths.push_back(std::string("ui/prefab/") + type.name);
    for (const Json& path : (*declared)["templates"]) paths.emplace_back(path.Text());
    // If every path is taken, the work is spared. If only some are, the screen is built all the
    // same, and the emplace at the end fills the gaps without replacing what is there.
    if (paths.empty() || std::all_of(paths.begin(), paths.end(), [&](const std::string& path) { return made.contains(path); })) return;

    Screen screen(brush, type, Window, isPopup ? game::LayerPopup : game::LayerUi, samples);
    screen.declaration.title = (*declared)["title"].Text(TitleOf(type));
    screen.declaration.isPopup = isPopup;
    // The numbers of the sources are given out here, so Index and the plan have to come after it.
    // The plan's items point to these members.
    screen.declaration.members = screen.reader.Read(type);
    screen.Index(screen.declaration.members);

    PlanOptions options;
    // Widths are measured with the brush that paints, so that the plan fits what is drawn. Both
    // functions hold references to this call's objects and must not outlive it.
    options.measure = [this](std::string_view text, int size, Face face) { return brush.Width(text, size, face); };
    options.text = [&](std::string_view name) { return std::string((*declared)[name]["text"].Text()); };
    screen.plan = PlanScreen(screen.declaration, options);

    Node::Component& self = screen.root.With(type.name);
    if (isPopup) self.Set("useBlurredBackground", true);
    for (const Json& value : (*declared)["set"]) self.SetJson(std::string(value.Name()), RawOf(value));
    // Behind these views a scene is to be seen, so they get no backdrop unless their description
    // asks for one with "backdrop". Every other view has one unless it says false.
    static const WordSet overScenes(
        "CampView LoginView AdventureView PlazaView BattleView GuildSquareView ManorTowerLayoutView ReportView");
    if (isView && (*declared)["backdrop"].Bool(!overScenes.Has(type.name))) brush.Backdrop(screen.root);
    if (!isPopup && !isView)  // a sub-screen stands on its view, which has the title
        std::erase_if(screen.plan.parts, [](const Part& part) { return part.kind == PartKind::Heading; });
    PaintPages(screen, options);
    PaintMore(screen, options);
    if (isView) MakeView(screen, self, *declared);
    // A popup's button closes the popup itself. Elsewhere it calls the ViewHeading on the node
    // above the button, which therefore has to carry that component.
    if (Node* back = screen.painter->back) {
        if (isPopup) Brush::Bind(*back->Find("UIButton"), "OnClick", screen.root, type.name, "Close");
        else Brush::Bind(*back->Find("UIButton"), "OnClick", *back->Parent(), "ViewHeading", "Back");
    }
    // -1 stands for the root: these are the members that belong to the class directly. Binding may
    // still add spare nodes and components, which is why ToJson comes later.
    Bind(screen, -1, screen.root, type, self);
    MakeEntries(screen);
    const std::string json = screen.root.ToJson();
    for (const std::string& path : paths) made.emplace(path, json);
}

/// Where tabs change the page, each page is laid out as if it were the only one; what belongs to none stands as on the first.
void ScreenMaker::PaintPages(Screen& screen, const PlanOptions& options) {
    std::vector<DeclaredMember>& members = screen.declaration.members;
    const auto hasPage = [](const DeclaredMember& member) { return !member.page.empty(); };
    // The tabs that count are the first whose keys include the page of at least one other member.
    // Tabs that don't change a page are painted like any other part, and if there are no others,
    // the whole plan is painted at once.
    const auto tabs = std::find_if(members.begin(), members.end(), [&](const DeclaredMember& member) {
        return member.is == MemberKind::Tabs && member.keys && std::any_of(members.begin(), members.end(), [&](const DeclaredMember& other) {
                   return hasPage(other) && std::find(member.keys->begin(), member.keys->end(), other.page) != member.keys->end();
               });
    });
    if (tabs == members.end()) return screen.painter->Paint(screen.plan.parts);

    const auto isFrame = [](const Part& part) {
        return part.kind == PartKind::Hung || part.kind == PartKind::Title || part.kind == PartKind::Heading ||
               part.kind == PartKind::Round;
    };
    // A part without an item that isn't frame counts as the page's own and is painted again on
    // each page, as its position comes from that page's plan.
    const auto isShared = [&](const Part& part) { return isFrame(part) || (part.item && part.item->member->page.empty()); };
    const auto take = [](const std::vector<Part>& parts, const auto& wanted) {
        std::vector<Part> taken;
        std::copy_if(parts.begin(), parts.end(), std::back_inserter(taken), wanted);
        return taken;
    };
    // The frame is painted once and before the pages; what they share follows after them. Between
    // them the three passes take each part of the first plan that is frame or shared, and from the
    // plans of the pages only the rest.
    screen.painter->Paint(take(screen.plan.parts, isFrame));
    for (const std::string& key : *tabs->keys) {
        // The planner learns from the tabs' value which page to lay out. The value is written into
        // the declaration itself, so it has to be cleared after the loop, or the last key would
        // stay behind as if the class had declared it.
        tabs->value = key;
        const PlannedScreen& plan = screen.pagePlans.emplace_back(PlanScreen(screen.declaration, options));
        Node& page = screen.root.Add("Page " + key, screen.root.area);
        // No page is known yet when the first key comes, so that one starts active and the others
        // don't. The test must stand before the page is entered in the map.
        page.isActive = screen.pages.empty();
        screen.pages[key] = &page;
        screen.painter->PaintPage(take(plan.parts, [&](const Part& part) { return !isShared(part); }), page);
    }
    tabs->value = MemberValue();
    screen.painter->Paint(take(screen.plan.parts, [&](const Part& part) { return isShared(part) && !isFrame(part); }));
}

// Collects the buttons that found no room on the screen and puts them behind the "more" button, if
// the painter made one. It must run after PaintPages, since a button counts as missing when the
// painter can't find it. The caption is the declared text, else the words of the member's name.
void ScreenMaker::PaintMore(Screen& screen, const PlanOptions& options) {
    if (!screen.painter->more) return;
    std::vector<std::pair<const DeclaredMember*, std::string>> actions;
    for (const DeclaredMember& member : screen.declaration.members) {
        if (member.is != MemberKind::Button || screen.painter->Find(&member)) continue;
        const std::string caption = options.text(member.name);
        actions.emplace_back(&member, caption.empty() ? Say(Understand(member.name, &*member.is).words) : caption);
    }
    if (!actions.empty()) screen.painter->PaintMore(actions);
}

/// Which objects a state shows: as the class says, else its own mark, else the lock on the button that it makes possible.
std::string ScreenMaker::SwitcherJson(Screen& screen, int index) {
    const Source& source = screen.reader.SourceOf(index);
    const bool isBool = source.switcher == "UISwitcherByBool", isInt = source.switcher == "UISwitcherByInt";
    engine::JsonWriter json;
    json.BeginObject().Name("configs").BeginList();
    const auto add = [&](const char* op, std::string_view value, const Node& target) {
        json.BeginObject().Name("op").Text(op);
        // A bool's op says it all and has no value. For an int the state's name is written as a
        // bare number: state "2" gives "OnEqual" with 2, while other switchers get "2" as text.
        if (!isBool) isInt ? json.Name("value").Raw(value) : json.Name("value").Text(value);
        json.Name("target").Text(target.Path()).EndObject();
    };
    const Json& shows = (*source.made)["shows"];
    for (const Json& state : shows) {
        const std::string_view name = state.Name();
        for (const Json& wanted : state) {
            bool isKnown = false;
            // The loop goes on after a hit because elements of an array are separate sources with
            // the same name, and all of them are to be switched. Only members of the same owner
            // are meant, so equal names elsewhere don't interfere.
            for (int i = 0; i < int(screen.reader.Count()); ++i) {
                const Source& other = screen.reader.SourceOf(i);
                if (other.owner != source.owner || other.name != wanted.Text()) continue;
                add(!isBool ? "OnEqual" : name == "True" ? "OnTrue" : "OnFalse", name, Place(screen, i).Whole());
                isKnown = true;
            }
            if (!isKnown)
                engine::LogWarning(std::string(screen.type.name) + "." + source.name + " shows \"" + std::string(wanted.Text()) +
                                   "\", which the class doesn't have");
        }
    }
    const Words words = Understand(source.name).words;
    // Objects are guessed only for a bool that says nothing in "shows"; a description, even an
    // empty one, is taken at its word.
    if (shows.IsNull() && isBool) {
        const DeclaredMember* member = screen.members[size_t(index)];
        if (const Shown* mark = screen.painter->Find(member)) add("OnTrue", {}, mark->Whole());
        const auto can = std::find(words.begin(), words.end(), "can");
        // For a member called canLevelUp the action is "level", "up", and each button of the same
        // owner whose words include both gets a lock that shows while the bool is false. Without
        // "can" the action is empty, and the loop doesn't run.
        const Words action(can == words.end() ? can : can + 1, words.end());
        for (int i = 0; i < int(screen.reader.Count()) && !action.empty(); ++i) {
            const DeclaredMember* button = size_t(i) < screen.members.size() ? screen.members[size_t(i)] : nullptr;
            if (!button || button->is != MemberKind::Button || screen.reader.SourceOf(i).owner != source.owner) continue;
            const Words does = Understand(button->name, &*button->is).words;
            const bool fits = std::all_of(action.begin(), action.end(),
                                          [&](const std::string& word) { return std::find(does.begin(), does.end(), word) != does.end(); });
            const Shown* shown = fits ? screen.painter->Find(button) : nullptr;
            if (shown) add("OnFalse", {}, screen.painter->PaintLocked(*shown->node));
        }
    }
    return json.EndList().EndObject().Take();
}

/// A view's sub-screens come from templates of their own when they are first needed.
void ScreenMaker::MakeView(Screen& screen, Node::Component& self, const Json& declared) {
    engine::JsonWriter configs;
    configs.BeginList();
    const auto add = [&](std::string_view name, std::string_view type) {
        configs.BeginObject().Name("name").Text(name).Name("prefab").Text("ui/prefab/" + std::string(type)).EndObject();
    };
    // For CampView the beginning is "CampViewContext", so a class CampViewContextHeroes is entered
    // as "Heroes" with the prefab ui/prefab/CampViewContextHeroes, the path under which Make
    // stores it. A description with "contexts" replaces this search altogether.
    const std::string prefix = std::string(screen.type.name) + "Context";
    if (declared.Has("contexts")) {
        for (const Json& context : declared["contexts"]) add(context.Name(), context.Text());
    } else {
        for (const ComponentType* type : ComponentType::All())
            if (type->create && std::string_view(type->name).starts_with(prefix) && ClassReader::Is(*type, "ViewContext"))
                add(std::string_view(type->name).substr(prefix.size()), type->name);
    }
    self.SetJson("contextConfigs", configs.EndList().Take());
}

/// Each list's entries have a template of the size and look that this list gives them.
void ScreenMaker::MakeEntries(Screen& screen) {
    for (const PartPainter::PaintedList& list : screen.painter->lists) {
        // Such a list is not from the class, so there is no entry type to look up.
        if (!list.member || list.member->source < 0) continue;
        const Source& source = screen.reader.SourceOf(list.member->source);
        if (!source.entry) continue;
        // The entry has the size of the planned cell, so that its parts, whose areas were worked
        // out for that cell, fit as they are.
        Screen entry(brush, *source.entry, {0, 0, double(list.cell.width), double(list.cell.height)}, -1, samples);
        // The same sources, of which those of this list are now the root's.
        entry.declaration.members = entry.reader.Read(*source.entry);
        entry.Index(entry.declaration.members);
        // A copy, because the items of its parts are about to be replaced while the list keeps its
        // own plan.
        PlannedCell cell = list.cell;
        std::vector<const DeclaredMember*> members;
        for (const DeclaredMember& member : entry.declaration.members) members.push_back(&member);
        // Parts speak of the list's copies of these members; both were read in the same order.
        std::map<const DeclaredMember*, const DeclaredMember*> own;
        // Walks both trees side by side and notes which member here stands for which one there. It
        // goes by position alone, so the two readings must agree in order; the shorter side ends
        // the walk.
        const auto pair = [&](const auto& self, const std::vector<DeclaredMember>& theirs, const std::vector<DeclaredMember>& ours) -> void {
            for (size_t i = 0; i < std::min(theirs.size(), ours.size()); ++i) {
                own[&theirs[i]] = &ours[i];
                self(self, theirs[i].members, ours[i].members);
            }
        };
        if (list.member->of) pair(pair, *list.member->of, entry.declaration.members);
        // Parts keep the address of their item, and a deque doesn't move its elements when it
        // grows.
        std::deque<Item> items;
        for (Part& part : cell.parts) {
            if (!part.item) continue;
            Item& item = items.emplace_back(*part.item);
            // An item may point to up to four members, and each pointer is exchanged for the
            // entry's own. One that has no partner becomes null, because operator[] enters a null
            // for an unknown key.
            for (const DeclaredMember* Item::* member : {&Item::member, &Item::captionMember, &Item::costMember, &Item::textMember})
                if (item.*member) item.*member = own[item.*member];
            part.item = &item;
        }
        Node::Component& self = entry.root.With(source.entry->name);
        entry.painter->PaintEntry(cell, members);
        Bind(entry, -1, entry.root, *source.entry, self);
        // A list inside the entry is made in turn, with a path that begins with the entry's class
        // and not the screen's.
        MakeEntries(entry);
        made["ui/entry/" + std::string(screen.type.name) + "." + list.member->name] = entry.root.ToJson();
    }
}

/// Sets every member of a class, and calls its methods from what they belong to.
void ScreenMaker::Bind(Screen& screen, int owner, const Node& ownerNode, const ComponentType& ownerType, Node::Component& self) {
    // Elements of an array come as separate sources, so their references are gathered by name and
    // written as one list after the loop, in the order of the sources.
    std::map<std::string, std::vector<std::string>> arrays;
    for (int i = 0; i < int(screen.reader.Count()); ++i) {
        const Source& source = screen.reader.SourceOf(i);
        if (source.owner != owner) continue;
        // A switcher is no object on the screen; its whole configuration is the value of the
        // field.
        if (!source.switcher.empty()) {
            self.SetJson(source.name, SwitcherJson(screen, i));
            continue;
        }
        const Shown shown = Place(screen, i);
        // A field without a type refers to the node itself and needs no component. A source that
        // is only a method gets one, which ComponentFor takes to be a button.
        Node::Component* component = source.field && !source.type ? nullptr : &ComponentFor(screen, i, shown);
        const std::string reference = "\"" + shown.node->Reference(component ? component->Type().c_str() : nullptr) + "\"";
        // An index below zero marks a single field, others are elements of an array. What isn't a
        // field has nowhere to write a reference and goes on to its events.
        if (source.field && source.index < 0) self.SetJson(source.name, reference);
        else if (source.field) arrays[source.name].push_back(reference);

        // Events by what the thing is.
        static const std::pair<const char*, const char*> events[] = {{"UIButton", "OnClick"},     {"UIToggle", "Changed"},
                                                                     {"UIInput", "OnSubmit"},     {"UISlider", "DragFinished"},
                                                                     {"UIList", "SelectedEvent"}, {"UITab", "SelectedEvent"}};
        // A plain object can still tell of clicks if a button was painted on it.
        Node::Component* teller = component ? component : shown.node->Find("UIButton");
        const ComponentType* tellerType = teller ? ComponentType::Find(teller->Type()) : nullptr;
        for (const std::string& method : source.methods)
            for (const auto& [base, event] : events) {
                // The first base in the table that the component derives from gives the event, so
                // each method is bound at most once. If none fits, the method stays unbound.
                if (!tellerType || !ClassReader::Is(*tellerType, base)) continue;
                Brush::Bind(*teller, event, ownerNode, ownerType.name, method);
                break;
            }
        if (!component) continue;
        // What remains of the description is meant for the component: a name that is an event
        // there is bound to the owner's method of that name in the text, anything else is set as a
        // value. This comes before FillTabs, which looks whether a first tab has been set.
        for (const Json& value : *source.made) {
            const std::string name(value.Name());
            if (OwnWords.Has(name)) continue;
            const ComponentType* type = ComponentType::Find(component->Type());
            const engine::Member* member = type ? type->FindMember(name) : nullptr;
            if (member && member->type->kind == engine::Kind::Event)
                Brush::Bind(*component, name.c_str(), ownerNode, ownerType.name, std::string(value.Text()));
            else component->SetJson(name, RawOf(value));
        }
        // Lists and tabs are filled from what was painted. A source with members of its own is
        // bound like a screen, with its number as the owner, so the members that this loop passed
        // over get their turn.
        if (source.type && ClassReader::Is(*source.type, "UIList")) FillList(screen, i, *component, shown);
        else if (source.type && ClassReader::Is(*source.type, "UITab")) FillTabs(screen, i, *component);
        else if (source.type && ClassReader::Is(*source.type, "UISourceBase")) Bind(screen, i, *shown.node, *source.type, *component);
        // An answer that has no method of its own is the popup's: labelYes calls Yes.
        if (component->Type() == "UILabel" && ownerType.FindMethod("Yes")) {
            const MemberKind kind = MemberKind::Label;
            const NameMeaning meaning = Understand(source.name, &kind);
            Node* button = shown.node->Parent();
            Node::Component* click = button ? button->Find("UIButton") : nullptr;
            std::string method = meaning.words.empty() ? "" : meaning.words[0];
            // The first word is enough: from labelYes comes "yes" and then "Yes", which is looked
            // for among the owner's methods. The label must be a caption whose parent is a button,
            // and a click that already has a method keeps it.
            if (!method.empty()) method[0] = char(std::toupper(method[0]));
            if (meaning.isCaption && click && !click->Has("OnClick") && ownerType.FindMethod(method))
                Brush::Bind(*click, "OnClick", ownerNode, ownerType.name, method);
        }
    }
    for (const auto& [name, references] : arrays) {
        std::string json = "[";
        // The text is longer than "[" from the second reference on, so the comma goes between them
        // and never in front.
        for (const std::string& reference : references) json += (json.size() > 1 ? "," : "") + reference;
        self.SetJson(name, json + "]");
    }
}

/// Where a member stands: on the screen, or among the spare parts.
Shown ScreenMaker::Place(Screen& screen, int index) {
    // FindPlace may add a node, and a member can be asked for more than once, by a switcher and by
    // Bind. The first answer is kept, so both mean the same node.
    if (const auto known = screen.placed.find(index); known != screen.placed.end()) return known->second;
    return screen.placed[index] = FindPlace(screen, index);
}

// Looks among painted parts, lists and tabs in turn, then tries the screen's title, and makes a
// node only when all of these fail. A result with an empty component leaves it to ComponentFor to
// find or add one.
Shown ScreenMaker::FindPlace(Screen& screen, int index) {
    const Source& source = screen.reader.SourceOf(index);
    const DeclaredMember* member = size_t(index) < screen.members.size() ? screen.members[size_t(index)] : nullptr;
    if (const Shown* shown = member ? screen.painter->Find(member) : nullptr) return *shown;
    for (const PartPainter::PaintedList& list : screen.painter->lists)
        if (member && list.member == member) return {list.node, ""};
    for (const PartPainter::PaintedTabs& tabs : screen.painter->tabs)
        if (member && tabs.member == member) return {tabs.node, ""};
    const bool isLabel = source.type && ClassReader::Is(*source.type, "UILabel");
    // A label whose last word is "title", such as labelTitle, takes over the heading that the
    // painter made, so the class can change its text.
    if (isLabel && WordsOf(source.name).back() == "title" && screen.painter->title) return {screen.painter->title, "UILabel"};
    // Panels and plain parts take part in the game though nothing shows them; what would be drawn waits switched off.
    const bool isDrawn = source.type && (ClassReader::Is(*source.type, "UIWidget") || ClassReader::Is(*source.type, "UIButton") ||
                                         ClassReader::Is(*source.type, "UIToggle") || ClassReader::Is(*source.type, "UIInput") ||
                                         ClassReader::Is(*source.type, "UIProgressBar"));
    // A source that is only a method is put among the spares as well: no part shows it, and it
    // would otherwise be a live button.
    Node& parent = isDrawn || !source.field ? screen.Spare() : screen.root;
    return {&parent.Add(source.name, parent.area), ""};
}

/// The component that a member asks for, on the object where it is shown.
Node::Component& ScreenMaker::ComponentFor(Screen& screen, int index, const Shown& shown) {
    (void)screen;
    const Source& source = screen.reader.SourceOf(index);
    const char* wanted = source.type ? source.type->name : "UIButton";
    if (!shown.component.empty()) {
        Node::Component* drawn = shown.node->Find(shown.component);
        const ComponentType* type = ComponentType::Find(shown.component);
        // What was drawn is used as it is if it can stand for the wanted type. If the wanted type
        // is the narrower one, the drawn component is turned into it, which avoids two components
        // for one thing. Unrelated types fall through to the search below.
        if (!source.type || type->DerivesFrom(*source.type)) return *drawn;
        if (source.type->DerivesFrom(*type)) {
            drawn->Become(wanted);
            return *drawn;
        }
    }
    // Several members may want the same component on one node, so an existing one is shared before
    // another is added.
    if (Node::Component* there = shown.node->Find(wanted)) return *there;
    return shown.node->With(wanted);
}

void ScreenMaker::FillList(Screen& screen, int index, Node::Component& list, const Shown& shown) {
    for (const PartPainter::PaintedList& painted : screen.painter->lists) {
        if (painted.node != shown.node) continue;
        // The template's path must be spelled exactly as MakeEntries stores it: the screen's
        // class, a dot, the list's name.
        list.Set("cont", *painted.container)
            .Set("contElemPrefab", "ui/entry/" + std::string(screen.type.name) + "." + painted.member->name);
        return;
    }
    // A list that wasn't painted still gets a container, an empty node of its own, but no template
    // for entries.
    list.Set("cont", shown.node->Add("Entries", shown.node->area));
    (void)index;
}

void ScreenMaker::FillTabs(Screen& screen, int index, Node::Component& component) {
    const Source& source = screen.reader.SourceOf(index);
    const engine::Member* first = source.type->FindMember("initialTabOnStart");
    // The type of the field tells how keys are written: for an Int32 the key "2" becomes a bare 2,
    // otherwise it is put in quotes.
    const bool isNumber = first && first->type->kind == engine::Kind::Int32;
    engine::JsonWriter configs;
    configs.BeginList();
    for (const PartPainter::PaintedTabs& tabs : screen.painter->tabs) {
        if (!tabs.member || tabs.member->source != index) continue;
        for (size_t i = 0; i < tabs.tabs.size(); ++i) {
            // Painted tabs and keys go by the same position, so the painter must make its tabs in
            // the order of the keys and no more than there are.
            const std::string& key = (*tabs.member->keys)[i];
            const std::string path = tabs.tabs[i]->Path(), value = isNumber ? key : "\"" + key + "\"";
            // The first tab is open at the start unless the description has named another, which
            // Bind has set by now.
            if (i == 0 && !component.Has("initialTabOnStart")) component.SetJson("initialTabOnStart", value);
            configs.BeginObject().Name("type").Raw(value).Name("gameObject").Text(path);
            // Only the tabs that PaintPages has used have pages; for others the entry has no
            // "context" and just switches the tab's look.
            if (const auto page = screen.pages.find(key); page != screen.pages.end()) configs.Name("context").Text(page->second->Path());
            configs.Name("stateOn").Text(path + "/On").Name("stateOff").Text(path + "/Off").EndObject();
        }
    }
    // Written even if nothing was painted for this member; the list is then empty.
    component.SetJson("tabConfigs", configs.EndList().Take());
}

}  // namespace content
