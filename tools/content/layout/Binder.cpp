/*
 * Ties the parts of a layout to the classes behind them and writes the result as JSON. Bind,
 * ShowWhen and AddFormatter look through a chain of owners, from the innermost outwards, for a
 * member that fits, while MethodJson looks for methods on the components around a part. What may
 * refer to other parts waits in `later`, and shared conditions gather in `conditions`, until Write
 * puts both into the owners and these into their components. CompileLayouts runs one Builder for
 * each layout and follows the further layouts that it asks for.
 */
#include <algorithm>

#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "tools/content/layout/Builder.h"
#include "tools/content/layout/ClassReader.h"
#include "tools/content/layout/Vocabulary.h"
#include "ui/UILabelFormatter.h"

// How parts find the members and methods of their class.

namespace content {

using engine::ComponentType;
using engine::Kind;
using engine::RecordType;
using engine::Type;

namespace {

// Escapes nothing, so it is for names and paths; written texts go through Value's ToJson instead.
std::string Quoted(const std::string& text) { return "\"" + text + "\""; }

// For component types alone, whose reference is a ReferenceOps. Callers expect that the target may
// be null.
const ComponentType* TargetOf(const Type& type) { return static_cast<const engine::ReferenceOps*>(type.reference)->target(); }

const Type& ElementOf(const Type& type) { return type.kind == Kind::List ? *type.element : type; }

std::vector<std::string> NamesOf(const engine::EnumType& type) {
    std::vector<std::string> names;
    for (const auto& name : type.names) names.emplace_back(name.name);
    return names;
}

/// "switcherGrade>=3" in its pieces.
struct State {
    // Without a sign the whole text is the name, and op and value stay empty, as for a switcher
    // that is true or false.
    std::string name, op, value;

    explicit State(const std::string& text) {
        const size_t at = text.find_first_of("=!<>");
        name = text.substr(0, at);
        if (at == text.npos) return;
        const size_t end = text.find_first_not_of("=!<>", at);
        op = text.substr(at, end - at);
        value = end == text.npos ? "" : text.substr(end);
    }
    // For "unless" the opposite is written: "switcherGrade>=3" becomes OnLess with 3. Null when
    // there is no sign or one that isn't in the table, such as "==".
    const char* Operation(bool wanted) const {
        static const struct {
            const char *sign, *name, *opposite;
        } operations[] = {{"=", "OnEqual", "OnNotEqual"},     {"!=", "OnNotEqual", "OnEqual"},   {">", "OnGreater", "OnLessEqual"},
                          {">=", "OnGreaterEqual", "OnLess"}, {"<", "OnLess", "OnGreaterEqual"}, {"<=", "OnLessEqual", "OnGreater"}};
        for (const auto& operation : operations)
            if (op == operation.sign) return wanted ? operation.name : operation.opposite;
        return nullptr;
    }
};

}  // namespace

// Owners point to one another through outer and holder, and deferred calls keep pointers too, so
// entries have to stay at their address while others are added.
Owner& Builder::AddOwner(Owner owner) { return owners.emplace_back(std::move(owner)); }

/// The component on an object that a member asks for, made where there is none.
Node::Component* Builder::ComponentOf(Node& node, const ComponentType& wanted) {
    const ComponentType* concrete = ClassReader::Concrete(wanted);
    // There is no class to make here, so the caller gets null and refers to the object without a
    // component.
    if (!concrete) return nullptr;
    // A component that already fits comes first, wherever it stands. Were this one loop with the
    // next, an earlier, more general component would be changed although a later one fits.
    for (Node::Component& component : node.Components())
        if (const ComponentType* type = ComponentType::Find(component.Type()); type && type->DerivesFrom(wanted)) return &component;
    // A component of a more general class is turned into the wanted one, which keeps a second of
    // the same family off the object.
    for (Node::Component& component : node.Components()) {
        const ComponentType* type = ComponentType::Find(component.Type());
        if (!type || !concrete->DerivesFrom(*type)) continue;
        component.Become(concrete->name);
        return &component;
    }
    return &node.With(concrete->name);
}

bool Builder::Bind(const LayoutPart& part, Node& node, Owner* owner, const std::string& wanted, bool must) {
    std::vector<std::string> known;
    // The innermost owner with such a member wins, even over an outer one whose member would suit
    // better. The names passed on the way serve the hint in the fault.
    for (Owner* at = owner; at; at = at->outer) {
        const engine::Member* member = at->FindMember(wanted);
        for (const engine::Member* other : at->Members()) known.emplace_back(other->name);
        if (!member) continue;
        const Type& type = ElementOf(*member->type);
        // A plain value can't refer to an object. The search ends here, and without `must` the
        // caller learns of it by the result alone.
        if (type.kind != Kind::Object && type.kind != Kind::Component) {
            if (must) Fault(part.words, "\"" + wanted + "\" is a value of " + at->Name() + " and can't be shown");
            return false;
        }
        const Node::Component* component = nullptr;
        // A template gets no component here and is referred to as an object.
        if (type.kind == Kind::Component && !node.IsTemplate()) {
            const ComponentType* target = TargetOf(type);
            component = target ? ComponentOf(node, *target) : nullptr;
        }
        // A list takes another element each time, but a single member keeps its last value when
        // Write runs. The reference is added even after this fault.
        if (member->type->kind != Kind::List && at->Has(member->name))
            Fault(part.words, "\"" + wanted + "\" stands here twice, and the class reaches the last one alone");
        at->Add(*member, Quoted(node.Reference(component ? component->Type().c_str() : nullptr)));
        return true;
    }
    if (must) {
        const bool isText = part.kind == "text" && !part.What().text.empty();
        Fault(part.words, "\"" + wanted + "\" is no member of " + (owner ? owner->Name() : name) +
                              (isText ? ", and no key of a text" : "") + NearestOf(wanted, known));
    }
    return false;
}

/// Words that aren't the language's own are members of what was made: {"list": ..., "selectMode": "EventSelect"}.
void Builder::SetRest(LayoutPart& part, Node& node, Owner* owner) {
    // The kind has to be known by now: the result is used without a check for null.
    const KindOfPart& kind = *FindKind(part.kind);
    for (const Value& word : part.words.items) {
        if (Knows(kind, word.name)) continue;
        std::vector<std::string> known = WordsOfKind(kind);
        // In a record the record's own members go before those of the node's components.
        if (owner->record) {
            if (const engine::Member* member = owner->FindMember(word.name)) {
                // Waits for Write, since the word may name a part that is made later. The word is
                // copied; owner and node are held by address and have to live until then.
                later.emplace_back([this, owner, member, word, &node] { owner->Add(*member, Converted(*member->type, word, node)); });
                continue;
            }
        }
        bool isSet = false;
        // The first component with such a member takes the word, and later ones don't see it.
        for (Node::Component& component : node.Components()) {
            const ComponentType* type = ComponentType::Find(component.Type());
            const engine::Member* member = type ? type->FindMember(word.name) : nullptr;
            // Own and inherited names, for the hint when no component knows the word.
            for (const ComponentType* at = type; at; at = at->base)
                for (const engine::Member& other : at->members) known.emplace_back(other.name);
            if (!member) continue;
            // Keeps the component by reference until Write, so its address has to hold while
            // others are added to the node.
            later.emplace_back(
                [this, &component, member, word, &node] { component.SetJson(member->name, Converted(*member->type, word, node)); });
            isSet = true;
            break;
        }
        if (!isSet) Fault(word, "\"" + part.kind + "\" knows no \"" + word.name + "\"" + NearestOf(word.name, known));
    }
}

// ---- what shows and hides ----

void Builder::ShowWhen(const LayoutPart& part, Node& node, Owner* owner) {
    if (part.Has("when") && part.Has("unless"))  // whichever changed last would decide
        Fault(part["unless"], "a part has \"when\" or \"unless\": put one around the other");
    for (const bool wanted : {true, false}) {
        const Value& states = part[wanted ? "when" : "unless"];
        // Starts hidden, so that the part doesn't show before its condition first holds. This has
        // to come before AddCondition, which turns the mark for "chosen" on again.
        if (wanted && !states.IsNull()) node.isActive = false;  // the mark of what is chosen stays: its toggle shows it
        if (states.IsText()) AddCondition(part, node, owner, states.text, wanted);
        for (const Value& state : states.items) {
            // Several states of one switcher are fine: "switcherGrade=1" with "switcherGrade=2"
            // passes, while "switcherGrade=1" with "switcherTab=2" is a fault. Names that don't
            // begin with "switch" aren't compared.
            const std::string name = State(state.Text()).name;
            if (name.starts_with("switch") && name != State(states.items[0].Text()).name)  // whichever changed last would decide
                Fault(states, "one switcher shows a part: put what \"" + name + "\" says around it");
            AddCondition(part, node, owner, state.Text(), wanted);
        }
    }
}

// Finds what decides on a condition: the entry's toggle for "chosen", a switcher with the state's
// name, or a list of records whose enumeration has the condition. Innermost owners go first.
// Targets of the same switcher or condition are joined in `conditions`, and Write makes one record
// of them.
void Builder::AddCondition(const LayoutPart& part, const Node& node, Owner* owner, const std::string& condition, bool wanted) {
    const State state(condition);
    // Outside an entry "chosen" has no toggle to belong to and is looked up like other names.
    if (condition == "chosen" && entryRoot) {
        Node::Component* toggle = entryRoot->Find("UIToggle");
        if (!toggle) toggle = &entryRoot->With("UIToggle");
        Node& mark = const_cast<Node&>(node);
        mark.isActive = true;
        static const ComponentType& widget = *ComponentType::Find("UIWidget");
        // Called for its effect: the mark needs a widget, and gets one if it has none.
        ComponentOf(mark, widget);
        toggle->Set("mark", node);
        return;
    }
    std::vector<std::string> known;
    for (Owner* at = owner; at; at = at->outer) {
        for (const engine::Member* member : at->Members()) {
            const RecordType* record = ElementOf(*member->type).record;
            if (!record) continue;
            const std::string_view type = record->name;
            if (type.starts_with("UISwitcherBy") && member->type->kind != Kind::List) {
                // Noted before the comparison, so that a misspelled name can be answered with the
                // nearest switcher.
                known.emplace_back(member->name);
                if (state.name != member->name) continue;
                const bool isBool = type == "UISwitcherByBool";
                const char* operation = isBool ? (wanted ? "OnTrue" : "OnFalse") : state.Operation(wanted);
                // A switcher by bool takes the bare name, and the others need a sign from the
                // table.
                if (!operation || (isBool && !state.op.empty()))
                    return Fault(part.words, isBool ? "\"" + state.name + "\" is true or false, and takes no value"
                                                    : "\"" + state.name + "\" needs a value, as in \"" + state.name + "=1\"");
                // Left without its closing brace, which is added where it is stored.
                // "switcherGrade>=3" under "when" gives
                // {"op":"OnGreaterEqual","target":"...","value":3}.
                std::string json = std::string(R"({"op":")") + operation + R"(","target":")" + node.Path() + "\"";
                // Whole numbers go in bare, while values of other switchers are quoted.
                if (!isBool) json += ",\"value\":" + (type == "UISwitcherByInt" ? state.value : Quoted(state.value));
                // A switcher is a single member, of which Write keeps the last value. Its targets
                // therefore have to share one record, or the earlier ones would be lost.
                for (Condition& other : conditions)
                    if (other.owner == at && other.member == member) {
                        other.targets += "," + json + "}";
                        return;
                    }
                // The empty name tells Write that this is a switcher.
                conditions.push_back({at, member, "", json + "}", ""});
                return;
            }
            // The other form: a list of records, one for a condition, with its targets. Lists
            // without these two members, or whose condition isn't an enumeration, are passed over.
            const engine::Member *kind = record->FindMember("condition"), *targets = record->FindMember("targets");
            if (!kind || !targets || member->type->kind != Kind::List || !kind->type->enumeration) continue;
            const engine::EnumType& names = *kind->type->enumeration();
            for (const std::string& one : NamesOf(names)) known.push_back(one);
            int32_t value = 0;
            // The whole text has to be a name of the enumeration; signs and values have no meaning
            // here.
            if (!names.Parse(condition, value)) continue;
            const std::string target = Quoted(node.Path()), active = wanted ? "true" : "false";
            for (Condition& other : conditions)
                if (other.owner == at && other.member == member && other.name == condition) {
                    // Both lists grow together, since the entry in actives belongs to the target
                    // at the same place.
                    other.targets += "," + target, other.actives += "," + active;
                    return;
                }
            conditions.push_back({at, member, condition, target, active});
            return;
        }
    }
    Fault(part.words, owner->Name() + " has no switcher or condition \"" + state.name + "\"" + NearestOf(state.name, known));
}

// ---- texts with values ----

void Builder::AddFormatter(const LayoutPart& part, const Node& label, Owner* owner, const Value& text, const std::string& condition) {
    std::vector<std::string> values;
    std::string format;
    // A text takes one of three forms: written words with their own key and values, a key from the
    // table of texts, or plain text that is its own format.
    if (WrittenWords::Are(text)) {
        const WrittenWords words(text);
        values = words.values;
        format = "\"key\":" + Value::OfText("", words.key, text).ToJson();
    } else if (part.Has("values") || !texts.Find(text.text).IsEmpty()) {
        // A part with "values" promises a key, so an unknown one is a fault here. Without "values"
        // an unknown key is taken for plain text.
        if (texts.Find(text.text).IsEmpty()) Fault(text, "there is no text \"" + text.text + "\"");
        for (const Value& value : part["values"].items) values.push_back(value.Text());
        format = "\"key\":" + Quoted(text.text);
    } else {
        const std::string numbered = WrittenWords::Numbered(text.text, values);
        format = "\"fmt\":" + Value::OfText("", numbered, text).ToJson();
    }
    std::vector<std::string> known;
    for (Owner* at = owner; at; at = at->outer) {
        for (const engine::Member* member : at->Members()) {
            // A place for formatters is a list of records derived from UIInfoLabelFormatter whose
            // args are names of an enumeration.
            const RecordType* record = member->type->kind == Kind::List ? member->type->element->record : nullptr;
            const engine::Member* args =
                record && record->DerivesFrom(game::UIInfoLabelFormatter::Type) ? record->FindMember("args") : nullptr;
            if (!args || !args->type->element->enumeration) continue;
            const engine::EnumType& names = *args->type->element->enumeration();
            const std::vector<std::string> all = NamesOf(names);
            known.insert(known.end(), all.begin(), all.end());
            int32_t number = 0;
            // One list has to know all the values, as a formatter can't be split between two.
            // Without values the first such list takes the text.
            if (!std::all_of(values.begin(), values.end(), [&](const std::string& value) { return names.Parse(value, number); })) continue;
            std::string json = "{" + format + ",\"args\":" + ListOf(values) + ",\"label\":" + Quoted(label.Path());
            const engine::Member* kind = record->FindMember("condition");
            const engine::EnumType* conditionNames = kind && kind->type->enumeration ? kind->type->enumeration() : nullptr;
            if (!condition.empty()) {
                // The fault is noted and the formatter still added, so the remaining work goes on
                // and can report more.
                if (!conditionNames || !conditionNames->Parse(condition, number))
                    Fault(text, at->Name() + " has no condition \"" + condition + "\"" +
                                    (conditionNames ? NearestOf(condition, NamesOf(*conditionNames)) : ""));
                json += ",\"condition\":" + Quoted(condition);
            } else if (conditionNames && conditionNames->Parse("Always", number)) {
                json += R"(,"condition":"Always")";
            }
            at->Add(*member, json + "}");
            return;
        }
    }
    std::string unknown;
    // The first value that none of the lists passed knows is the one to name in the fault.
    for (const std::string& value : values)
        if (unknown.empty() && std::find(known.begin(), known.end(), value) == known.end()) unknown = value;
    Fault(part.words, owner->Name() + " gives no value \"" + unknown + "\"" + NearestOf(unknown, known));
}

// ---- events ----

/// How a button sounds that does this; what isn't here sounds like all others.
static game::UISoundType SoundOf(const std::string& method) {
    using enum game::UISoundType;
    // These have to match the whole name: "Close" has its sound here, but "CloseAll" doesn't.
    static const std::pair<const char*, game::UISoundType> whole[] = {
        {"No", ClickCancel}, {"Cancel", ClickCancel}, {"Close", ClickClose}, {"Back", ClickBack}, {"GoBack", ClickBack}};
    for (const auto& [name, sound] : whole)
        if (method == name) return sound;
    // The first that occurs in its name.
    static const std::pair<const char*, game::UISoundType> ways[] = {{"Collection", ClickCollection},
                                                                     {"Achievement", ClickAchievement},
                                                                     {"Forge", ClickForge},
                                                                     {"Raid", ClickRaid},
                                                                     {"Pvp", ClickPvp},
                                                                     {"Mail", ClickMail},
                                                                     {"Chess", ClickChess},
                                                                     {"Guild", ClickGuild},
                                                                     {"Shop", ClickMarket},
                                                                     {"Bag", ClickBag},
                                                                     {"Adventure", ClickAdvanture},
                                                                     {"Attendance", ClickDailyReward},
                                                                     {"Gotcha", ClickGotcha},
                                                                     {"Inn", ClickInn},
                                                                     {"Hero", ClickHero},
                                                                     {"Challenge", ClickChallenge}};
    // Limited to methods that begin with "Click". The order of the table decides when several
    // words occur: "ClickGuildShop" has both "Guild" and "Shop" and sounds like Guild, which
    // stands first.
    if (method.starts_with("Click"))
        for (const auto& [word, sound] : ways)
            if (method.find(word) != method.npos) return sound;
    // MethodJson takes this as a sign to leave the button's sound alone.
    return NoSound;
}

/// The nearest component around a part that has the method: "Close", or "UIQuickWays.ClickBag".
std::string Builder::MethodJson(const Value& value, Node& from) {
    std::vector<Value> calls = value.IsList() ? value.items : std::vector<Value>{value};
    std::vector<std::string> references;
    for (const Value& call : calls) {
        // "UIQuickWays.ClickBag" gives the class and the method. Without a dot, npos + 1 is 0, so
        // the second substr takes the whole text.
        const size_t dot = call.text.find('.');
        const std::string type = dot == call.text.npos ? "" : call.text.substr(0, dot), method = call.text.substr(dot + 1);
        std::vector<std::string> known;
        std::string found;
        bool isWay = false;
        // Begins at the part itself and goes outwards, so the nearest component wins. The loop
        // over components goes on after a find, but takes nothing more.
        for (Node* at = &from; at && found.empty(); at = at->Parent())
            for (Node::Component& component : at->Components()) {
                const ComponentType* own = ComponentType::Find(component.Type());
                for (const ComponentType* base = own; base; base = base->base)
                    for (const engine::Method& other : base->methods) known.emplace_back(other.name);
                // A class before the dot has to be the component's own; the name of its base
                // doesn't count.
                if (!own || !found.empty() || !(type.empty() || type == own->name) || !own->FindMethod(method)) continue;
                // Names the component's own class even if a base has the method, as in
                // "path:Class.Method".
                found = at->Path() + ":" + own->name + "." + method;
                isWay = ClassReader::Is(*own, "UIQuickWays");
            }
        // A method around the part goes before a screen of the same name. For a screen, a
        // UIQuickWay on the part opens it, and a way that is already set stays.
        if (found.empty() && LayoutFiles::ScreenOf(call)) {
            Node::Component* way = from.Find("UIQuickWay");  // the menu's words bring one along
            if (!way) way = &from.With("UIQuickWay");
            if (!way->Has("way")) way->Set("way", call.text);
            found = from.Path() + ":UIQuickWay.Open";
        }
        if (found.empty())
            Fault(call, (method.ends_with("View") ? "there is no screen \"" : "nothing here has a method \"") + call.text + "\"" +
                            NearestOf(method, known));
        else references.push_back(found);
        Node::Component* button = from.Find("UIButton");
        if (isWay && button) from.With("UIQuickWay").Set("way", method);  // grey while it leads nowhere
        // A sound that is already set stays, so in a list of calls the first one that has a sound
        // decides.
        if (const auto sound = SoundOf(method); button && sound != game::UISoundType::NoSound && !button->Has("sound"))
            button->Set("sound", int(sound));
    }
    return ListOf(references);
}

void Builder::GiveSize(Node& node) {
    // Takes the size of the area laid out for the node. A widget, sprite or texture that is there
    // already is left as it is.
    if (!node.Find("UIWidget") && !node.Find("UISprite") && !node.Find("UITexture"))
        node.With("UIWidget").Set("width", int(node.area.width)).Set("height", int(node.area.height));
}

void Builder::Call(const LayoutPart& part, Node& node, const std::string& method) {
    // A component from this table gets the call on its own event. A node without one is made into
    // a button below, with a size and a collider.
    static const std::pair<const char*, const char*> events[] = {{"UIButton", "OnClick"},     {"UIToggle", "Changed"},
                                                                 {"UIInput", "OnSubmit"},     {"UISlider", "Changed"},
                                                                 {"UIList", "SelectedEvent"}, {"UITab", "SelectedEvent"}};
    // Carries the place of the part's words, so that a fault found later can still point there.
    const Value call = Value::OfText("calls", method, part.words);
    for (Node::Component& component : node.Components())
        for (const auto& [type, event] : events) {
            const ComponentType* own = ComponentType::Find(component.Type());
            if (!own || !ClassReader::Is(*own, type)) continue;
            // Waits for Write, as the components around the node may not all be there yet. The
            // call is copied; component and node are held by reference.
            later.emplace_back([this, &component, event = event, call, &node] { component.SetJson(event, MethodJson(call, node)); });
            return;
        }
    GiveSize(node);
    if (!node.Find("UICollider")) node.With("UICollider");
    Node::Component& button = node.With("UIButton");
    later.emplace_back([this, &button, call, &node] { button.SetJson("OnClick", MethodJson(call, node)); });
}

// ---- values ----

Node* Builder::FindPart(const std::string& wanted, const Node& from) const {
    // Split at the last slash, so "A/B/C" first finds "A/B" and then a C directly in it. A group
    // that isn't found gives null.
    if (const size_t slash = wanted.rfind('/'); slash != wanted.npos) {  // "Left/Grid": the one in that group
        const Node* group = FindPart(wanted.substr(0, slash), from);
        const auto [first, last] = named.equal_range(wanted.substr(slash + 1));
        const auto found = std::find_if(first, last, [group](const auto& part) { return group && part.second->Parent() == group; });
        return found == last ? nullptr : found->second;
    }
    Node* nearest = nullptr;
    // Below 0, so that a part which shares no group still counts as found.
    int most = -1;
    const auto [first, last] = named.equal_range(wanted);
    for (auto at = first; at != last; ++at) {  // the one with which it shares the innermost group
        int depth = 0;
        // Counts the groups around the candidate that are `from` or lie around it. From
        // Root/List/Row, Row's own Icon counts 3 and Root/Head/Icon counts 1, so the first is
        // taken. On a tie the earlier one stays.
        for (const Node* group = at->second->Parent(); group; group = group->Parent()) {
            bool isAround = false;
            for (const Node* own = &from; own && !isAround; own = own->Parent()) isAround = own == group;
            if (isAround) ++depth;
        }
        if (depth > most) most = depth, nearest = at->second;
    }
    return nearest;
}

// Writes a value as JSON in the form that the member's type asks for, and calls itself for lists
// and records. It can add components to the node or to a part it refers to, and so has to run
// before owners are written out.
std::string Builder::Converted(const Type& type, const Value& value, Node& node) {
    switch (type.kind) {
        case Kind::Object:
        case Kind::Component: {
            if (value.IsNull()) return "null";
            Node* found = value.text == "this" ? &node : FindPart(value.Text(), node);
            if (!found) {
                std::vector<std::string> known;
                for (const auto& [other, part] : named) known.push_back(other);
                // Goes on with null after the fault, so that one compile can report several.
                Fault(value, "there is no part \"" + value.text + "\" here" + NearestOf(value.text, known));
                return "null";
            }
            const ComponentType* target = type.kind == Kind::Component ? TargetOf(type) : nullptr;
            // Makes the component on the other part if it is missing, so that the reference has
            // something to point to.
            const Node::Component* component = target ? ComponentOf(*found, *target) : nullptr;
            return Quoted(found->Reference(component ? component->Type().c_str() : nullptr));
        }
        case Kind::Event:
            return MethodJson(value, node);
        case Kind::List: {
            std::string json;
            // A single value stands for a list of one: 5 becomes [5].
            for (const Value& item : value.IsList() ? value.items : std::vector<Value>{value})
                json += (json.empty() ? "" : ",") + Converted(*type.element, item, node);
            return "[" + json + "]";
        }
        case Kind::Record:
        case Kind::RecordPtr: {
            std::string json;
            for (const Value& item : value.items) {
                const engine::Member* member = type.record->FindMember(item.name);
                if (!member) {
                    std::vector<std::string> known;
                    for (const RecordType* at = type.record; at; at = at->base)
                        for (const engine::Member& other : at->members) known.emplace_back(other.name);
                    // The unknown word is left out and the others are still written.
                    Fault(item, std::string(type.record->name) + " has no \"" + item.name + "\"" + NearestOf(item.name, known));
                    continue;
                }
                json += (json.empty() ? "" : ",") + Quoted(item.name) + ":" + Converted(*member->type, item, node);
            }
            return "{" + json + "}";
        }
        case Kind::Asset:
            // A text that names a layout with "panel" becomes that layout's path. Other assets are
            // written as they stand.
            if (const Value* file = value.IsText() ? files.Find(value.text) : nullptr; file && file->Has("panel"))
                return Quoted((*file)["path"].Text("ui/panel/" + value.text));
            return value.ToJson();
        case Kind::Color:
            // A dot marks a name that the brush looks up; what remains is a colour in digits,
            // written without its "#".
            if (value.text.find('.') != value.text.npos) return Quoted(brush.ColorOf(value.text));
            return Quoted(value.text.starts_with("#") ? value.text.substr(1) : value.text);
        default:
            return value.ToJson();
    }
}

// Runs once, when the parts are all made: a second run would add the conditions again. Deferred
// calls go first, because they fill owners and may add components; then conditions, then records
// into their holders, and last the members of components.
void Builder::Write() {
    for (size_t i = 0; i < later.size(); ++i) later[i]();
    // A switcher becomes {"configs":[...]}, and a condition becomes one record with its name,
    // targets and actives.
    for (const Condition& condition : conditions)
        condition.owner->Add(*condition.member, condition.name.empty()
                                                    ? "{\"configs\":[" + condition.targets + "]}"
                                                    : "{\"condition\":" + Quoted(condition.name) + ",\"targets\":[" + condition.targets +
                                                          "],\"actives\":[" + condition.actives + "]}");
    const auto jsonOf = [](const engine::Member& member, const std::vector<std::string>& values) {
        // A single member takes the last of its values, a list takes them all in order.
        if (member.type->kind != Kind::List) return values.back();
        std::string json;
        // Drops the outer brackets of a list: "[1,2]" and "3" become [1,2,3] and not [[1,2],3].
        for (const std::string& value : values)  // a whole list that was given at once stands for itself
            json += (json.empty() ? "" : ",") + (value.starts_with('[') ? value.substr(1, value.size() - 2) : value);
        return "[" + json + "]";
    };
    // Inner records go first, so that a record is complete when it is written into its holder. It
    // gets itself as an argument, since a lambda can't call itself by name.
    const auto gather = [&](const auto& self, Owner& owner) -> void {
        for (Owner& record : owners) {
            if (record.holder != &owner) continue;
            self(self, record);
            std::string json;
            for (const auto& [member, values] : record.values)
                json += (json.empty() ? "" : ",") + Quoted(member->name) + ":" + jsonOf(*member, values);
            owner.Add(*record.heldBy, "{" + json + "}");
        }
    };
    for (Owner& owner : owners) {
        // Records have no component and reach the output through their holder.
        if (!owner.component) continue;
        gather(gather, owner);
        for (const auto& [member, values] : owner.values) owner.component->SetJson(member->name, jsonOf(*member, values));
    }
}

// ---- all of them ----

CompiledLayouts CompileLayouts(const Brush& brush, const TextKeys& texts, const LayoutFiles& files) {
    CompiledLayouts compiled;
    std::vector<Builder::Wanted> wanted;
    // A file with "part" isn't built for itself.
    for (const auto& [file, root] : files.All())
        if (!root.Has("part")) wanted.push_back({file, root, nullptr});
    // Walks by index because the list grows on the way.
    for (size_t i = 0; i < wanted.size(); ++i) {
        // A copy, since the insert below may move the entries.
        const Builder::Wanted next = wanted[i];
        Builder builder(brush, texts, files, compiled.faults);
        const Builder::Made made = builder.Build(next.name, next.root, next.type);
        // One result can stand under several paths.
        for (const std::string& path : made.paths) compiled.templates[path] = made.json;
        // A layout without a class gives templates but no screen.
        if (made.type) compiled.screens.push_back({next.root.Place(), made.type, made.bound});
        wanted.insert(wanted.end(), builder.wanted.begin(), builder.wanted.end());
    }
    return compiled;
}

CompiledLayouts CompileLayouts(const std::string& source) {
    std::vector<std::string> faults;
    const LayoutFiles files(source, faults);
    CompiledLayouts compiled = CompileLayouts(Brush(source), TextKeys(source), files);
    // Faults from reading the files go before those from building.
    compiled.faults.insert(compiled.faults.begin(), faults.begin(), faults.end());
    return compiled;
}

}  // namespace content
