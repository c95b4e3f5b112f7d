/*
 * Loads the JSON layouts beneath a source folder, keeps them under the stems of their files, and
 * writes a layout out in full. Expanded copies a root and hands it to Expansion::Part, which puts
 * other layouts in the place of their names through Use and Fill, then goes down into rows,
 * columns, grids and stacks through List, and from there into Part again. A part that needs two
 * buttons or nested conditions is turned into a stack, whose members take the same way. Words
 * walks the expanded roots for pairs of English and Korean. Faults gather in the caller's list.
 */
#include "tools/content/layout/LayoutFiles.h"

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <set>

#include "engine/record/Type.h"
#include "tools/content/layout/Draft.h"
#include "tools/content/layout/Vocabulary.h"
#include "ui/Screen.h"

namespace content {
namespace {

namespace fs = std::filesystem;

using Parameters = std::map<std::string, Value, std::less<>>;

// The cast is needed because isalnum is undefined for negative values, and bytes of Korean text
// may be negative as plain chars.
bool IsNameSign(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

/// "$sign" as a whole becomes the value itself, within a longer text its words. "[$ItemLevel]" is a colour, not a parameter.
void Fill(Value& value, const Parameters& parameters) {
    // Items come first, so a value that is put in below is not walked again: a "$" inside it stays
    // as it was given.
    for (Value& item : value.items) Fill(item, parameters);
    if (!value.IsText()) return;
    for (size_t at = value.text.find('$'); at != std::string::npos; at = value.text.find('$', at + 1)) {
        size_t end = at + 1;
        while (end < value.text.size() && IsNameSign(value.text[end])) ++end;
        // A bare "$" looks up the empty name, under which Use keeps the value that stands beside a
        // part's own word. An unknown name leaves the text as it is.
        const auto found = parameters.find(value.text.substr(at + 1, end - at - 1));
        if (found == parameters.end()) continue;
        if (at == 0 && end == value.text.size()) {
            Value whole = found->second;
            // The slot keeps its own name: with "size" given as 5, {"width": "$size"} becomes
            // {"width": 5}. A null makes the slot null, which Part later drops or takes as a sign
            // to leave the part out.
            whole.name = value.name;
            value = std::move(whole);
            return;
        }
        value.text.replace(at, end - at, found->second.text);
        // With "abc" put in at 4, `at` becomes 6 and the search goes on from 7, behind what was
        // put in.
        at += found->second.text.size() - std::min<size_t>(found->second.text.size(), 1);
    }
}

/// Under the name "says". Null: it opens no screen, or one whose title changes.
Value TitleBehind(const Value& button) {
    const game::ScreenFacts* screen = LayoutFiles::ScreenOf(button);
    const game::ScreenTitle* title = screen ? screen->title.Always() : nullptr;
    return title && title->key ? Value::OfText("says", title->key, button) : Value();
}

void RemoveNulls(Value& part) {
    // Looks at direct items only; deeper parts are cleared when Part reaches them. A null "ground"
    // stays, so it can still be told from a missing one.
    std::erase_if(part.items, [](const Value& item) { return item.IsNull() && item.name != "ground"; });
}

}  // namespace

bool IsCommonWord(std::string_view word) {
    // Use passes these on to the body of a named layout, unless that layout has a parameter of the
    // same name. Any other word that is no parameter is a fault there.
    static const std::set<std::string_view> common{"name",   "at",   "width", "height", "grow", "place", "when", "unless", "page",
                                                   "hidden", "side", "depth", "record", "with", "badge", "tag",  "inset"};
    return common.contains(word);
}

// Both languages share `values`, so a name keeps its number whatever the order: after "{Level} of
// {MaxLevel}", "{MaxLevel} / {Level}" becomes "{1} / {0}".
std::string WrittenWords::Numbered(std::string text, std::vector<std::string>& values) {
    for (size_t at = text.find('{'); at != std::string::npos; at = text.find('{', at + 1)) {
        size_t end = at + 1;
        while (end < text.size() && IsNameSign(text[end])) ++end;
        const std::string name = text.substr(at + 1, end - at - 1);
        if (name.empty() || std::isdigit(static_cast<unsigned char>(name[0]))) continue;
        const auto known = std::find(values.begin(), values.end(), name);
        // Taken before push_back, which may invalidate `known`. For a new name this is the old
        // size, just the index it is about to get.
        const size_t number = size_t(known - values.begin());
        if (known == values.end()) values.push_back(name);
        text.replace(at + 1, name.size(), std::to_string(number));
    }
    return text;
}

// Needs a pair for which Are holds, since both items are read unchecked. English goes first and so
// sets the order of the numbers.
WrittenWords::WrittenWords(const Value& pair) {
    english = Numbered(pair.items[0].text, values);
    korean = Numbered(pair.items[1].text, values);
    // "Points" and "points" with the same Korean "점" end up as "Points|점" and "points|점|", which
    // differ even when case is ignored.
    key = english + "|" + korean;  // the same English may mean two things
    // The game reads keys in whatever case: "points" beneath a number isn't the "Points" over a column.
    if (!english.empty() && std::islower(static_cast<unsigned char>(english[0]))) key += "|";
}

struct LayoutFiles::Expansion {
    const LayoutFiles& files;
    std::vector<std::string>& faults;
    // Counts layouts being put in within one another, not rows within columns.
    int depth = 0;

    void Fault(const Value& at, const std::string& what) { faults.push_back(at.Place() + ": " + what); }

    void List(Value& list) {
        // Gathered apart from the list, for one "each" may yield many parts and a part left out
        // yields none.
        std::vector<Value> parts;
        for (Value& item : list.items) {
            if (item.IsNull()) continue;  // a parameter that nobody gave
            if (!item.Has("each")) {
                if (Part(item)) parts.push_back(std::move(item));
                continue;
            }
            const Value& each = item["each"];
            std::vector<Value> values = each.items;
            // "each": 3 gives the values 1, 2 and 3, so "$each" counts from one.
            for (int i = 0; i < int(each.Number()); ++i) values.push_back(Value::Read(std::to_string(i + 1), *each.file));
            if (!item.Has("part") || values.empty()) Fault(item, "\"each\" needs values, and the \"part\" that is made for each of them");
            for (const Value& value : values) {
                Parameters parameters{{"each", value}};
                // Of [{"a": 1, "b": 2}, {"a": 3}] the second gets a null "b", and an item that is
                // just "$b" goes; otherwise the text "$b" would stay. The value's own fields are
                // set afterwards and win.
                for (const Value& other : values)  // what only its neighbours have falls away
                    for (const Value& named : other.items)
                        if (other.IsObject()) parameters[named.name] = Value();
                for (const Value& named : value.items)
                    if (value.IsObject()) parameters[named.name] = named;
                Value part = item["part"];
                // Filled before Part runs, so that an "each" further within can take its values
                // from this one.
                Fill(part, parameters);
                if (Part(part)) parts.push_back(std::move(part));
            }
        }
        list.items = std::move(parts);
    }

    /// False when it is left out: what it should show is null.
    bool Part(Value& part) {
        if (!part.IsObject()) {
            Fault(part, "expected a part, {...}");
            return false;
        }
        // The first item that names a layout decides: the whole part becomes that layout, and the
        // other items are its parameters or common words.
        for (size_t i = 0; i < part.items.size(); ++i) {
            const std::string word = part.items[i].name;
            const Value* file = files.Find(word);
            if (!file) continue;
            // The twenty-first layout within one another is refused, which ends a layout that
            // names itself directly or by way of others.
            if (++depth > 20) {
                Fault(part, "\"" + word + "\" never ends: it stands within itself");
                return false;
            }
            Value used = Use(*file, word, part);
            // What was put in goes through Part itself, for its body may name a further layout or
            // hold lists.
            const bool isShown = Part(used);
            --depth;
            part = std::move(used);
            return isShown;
        }
        // Must come before RemoveNulls: in {"label": null, "at": [...]} the null would be erased
        // and "at" would pass for the first item.
        if (!part.items.empty() && part.items[0].IsNull()) return false;
        RemoveNulls(part);
        const bool isDrawnByOthers = std::ranges::any_of(part.items, [](const Value& item) { return IsFlowWord(item.name); });
        for (const char* kind : {"button", "round"})
            if (const Value title = TitleBehind(part[kind]); !title.IsNull() && !part.Has("says") && !isDrawnByOthers) part.Set(title);
        // Amber, Lit and HideByEach each turn the part into a stack. Words they leave on the inner
        // copies, such as "lit" under "amber", are dealt with when List below hands those copies
        // to Part.
        if (part.Has("amber")) Amber(part);
        if (part.Has("lit")) Lit(part);
        if (part["unless"].items.size() > 1) HideByEach(part);
        for (Value& item : part.items) {
            if (item.name == "row" || item.name == "column" || item.name == "grid" || item.name == "stack") List(item);
            else if (item.name == "entry" && item.IsObject()) Part(item);
        }
        return true;
    }

    /// A layout in the place of its name: with the parameters that were given, standing where it was asked for.
    Value Use(const Value& file, const std::string& word, const Value& given) {
        Value body = file;
        const bool isPanel = body.Has("panel") && !body.Has("part");  // a part may be drawn as a panel, too
        if (!isPanel && !body.Has("part")) Fault(given, "\"" + word + "\" is a whole screen and no part of another");
        Parameters parameters;
        // The layout's own values are the defaults, which given ones replace below.
        for (const Value& parameter : body[isPanel ? "params" : "part"].items) parameters[parameter.name] = parameter;
        const Value bound = given[word];
        if (!isPanel) parameters[""] = bound;
        body.Remove("part"), body.Remove("params"), body.Remove("path"), body.Remove("samples");
        for (const Value& item : given.items) {
            if (item.name == word) continue;
            // Parameters are looked up before common words, so a layout may claim a word like
            // "width" for itself; the loop after Fill then doesn't set it on the body as well.
            if (const auto known = parameters.find(item.name); known != parameters.end()) known->second = item;
            else if (!IsCommonWord(item.name)) {
                std::string names;
                for (const auto& [name, value] : parameters) names += name.empty() ? "" : (names.empty() ? "" : ", ") + name;
                Fault(item, "\"" + word + "\" knows no \"" + item.name + "\"" + (names.empty() ? "" : ", only " + names));
            }
        }
        // Neither the layout nor the user gave words, so the button says the title of the screen
        // it opens. This must happen before Fill puts "$says" in.
        if (const auto says = parameters.find("says"); says != parameters.end() && says->second.IsNull())
            if (const Value title = TitleBehind(bound); !title.IsNull()) says->second = title;
        Fill(body, parameters);
        // Common words are set after Fill, so a "$" in them isn't taken for a parameter of this
        // layout.
        for (const Value& item : given.items) {
            if (item.name == word || !IsCommonWord(item.name) || parameters.contains(item.name)) continue;
            Value whole = item;
            if (item.name == "with") {  // besides its own components
                whole = body["with"];
                whole.name = "with";
                for (const Value& component : item.items) whole.Set(component);
                // The body may have had no "with" of its own; left as a null, the components would
                // be dropped by RemoveNulls.
                whole.kind = Value::Kind::Object;
            }
            body.Set(whole);
        }
        if (isPanel && bound.IsText()) {
            Value name = bound;
            name.name = "is";
            body.Set(name);
        }
        return body;
    }

    /// Hidden as soon as one of its conditions holds: each has a group of its own, for whichever changed last would decide about one.
    void HideByEach(Value& part) {
        // Takes off one condition at a time: ["a", "b", "c"] gives a group with "a" around a part
        // with ["b", "c"], which Part splits again, until one is left.
        Value inner = part, others = part["unless"], first = others.items[0];
        first.name = "unless";
        others.items.erase(others.items.begin());
        inner.Set(others);
        // The group takes these over from the part; kept on the inner part too, they would apply
        // twice.
        for (const char* word : {"at", "grow", "place", "side", "page"}) inner.Remove(word);
        Value group = GroupOf({inner}, part);
        group.Set(first);
        part = std::move(group);
    }

    /// What stands in the place of a part, and holds these.
    static Value GroupOf(std::vector<Value> parts, const Value& part) {
        Value group = Value::Read(R"({"stack": []})", *part.file);
        // File and line are those of the part it stands for, so a fault in the group still leads
        // to the right place.
        group.line = part.line;
        group.items[0].items = std::move(parts);
        for (const char* word : {"at", "width", "height", "grow", "place", "side", "page"})
            if (part.Has(word)) group.Set(part[word]);
        return group;
    }

    /// A button that can be pressed while a switcher says so, and says why not otherwise. It tells its price all the same.
    void Lit(Value& part) {
        const Value state = part["lit"];
        // Removed before the copy is made: with "lit" still on either button, Part would double it
        // again without end. The same goes for "amber" below.
        part.Remove("lit");
        Value off = part;
        for (const char* word : {"badge", "name"}) off.Remove(word);
        SetLook(off, "disabled");
        DrawTwice(part, part, off, state);
    }
    /// The one that shines on its page while a switcher says so, or until it does; otherwise it is as its own look says.
    void Amber(Value& part) {
        const Value states = part["amber"];
        if (states.Has("when") == states.Has("unless")) Fault(states, "expected {\"when\": a switcher} or {\"unless\": a switcher}");
        part.Remove("amber");
        Value shining = part;
        SetLook(shining, "primary");
        // Taken from the plain button only, after `shining` was copied with it.
        if (Value with = part["with"]; with.Has("UIEnterButton")) {  // the key is for what shines
            with.Remove("UIEnterButton");
            part.Set(with);
        }
        if (states.Has("when")) DrawTwice(part, shining, part, states["when"]);
        else DrawTwice(part, part, shining, states["unless"]);
        // GroupOf puts "stack" first, so items[0] is that list, and items[1] in it is the button
        // passed as `unless`.
        Value& second = part.items[0].items[1];
        second = GroupOf({second}, second);  // so both have their name: hands and lessons find whichever is there
    }
    static void SetLook(Value& button, const char* look) {
        button.Set(Value::Read(std::string(R"({"look": ")") + look + "\"}", *button.file).items[0]);
    }
    /// In the place of a button two of them, of which a switcher shows one.
    static void DrawTwice(Value& part, Value when, Value unless, Value state) {
        // Place and conditions move to the group. That frees "when" and "unless" on the buttons
        // for the state, while the part's own conditions still hold for both.
        for (Value* button : {&when, &unless})
            for (const char* word : {"at", "grow", "place", "side", "page", "when", "unless"}) button->Remove(word);
        if (const Value& at = part["at"]; at.items.size() == 4)  // as large as their place: a kind's own size would make ovals of discs
            for (Value* button : {&when, &unless})
                for (const auto& [word, i] : {std::pair{"width", 2}, std::pair{"height", 3}}) {
                    // An "at" of [10, 20, 300, 60] gives both buttons width 300 and height 60.
                    Value size = at.items[size_t(i)];
                    size.name = word;
                    button->Set(size);
                }
        state.name = "when";
        when.Set(state);
        state.name = "unless";
        unless.Set(state);
        Value both = GroupOf({when, unless}, part);
        for (const char* word : {"when", "unless"})
            if (part.Has(word)) both.Set(part[word]);
        part = std::move(both);
    }
};

const game::ScreenFacts* LayoutFiles::ScreenOf(const Value& name) {
    int32_t number = 0;
    // The ending is asked first, so a method's name without "View" never reaches the parser;
    // `number` counts only if parsing succeeded.
    const bool isKnown = name.IsText() && name.text.ends_with("View") && engine::EnumTypeOf<game::ViewType>()->Parse(name.text, number);
    return isKnown ? game::Screens::Declared().Find(number) : nullptr;
}

void LayoutFiles::Add(const std::string& name, Value root) {
    // Done before storing, so whatever Find and All hand out has been through it. A layout already
    // under this name is replaced.
    WriteRest(root);
    files[name] = std::move(root);
}

LayoutFiles::LayoutFiles(const std::string& source, std::vector<std::string>& faults) {
    const fs::path folder = source + "/layout";
    if (!fs::exists(folder)) return;
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        if (entry.path().extension() != ".json") continue;
        // Subfolders don't enter the name, so files of one stem in two folders clash.
        const std::string name = entry.path().stem().string(), shown = entry.path().generic_string();
        // Caught for each file, so one that can't be read doesn't keep the others out.
        try {
            if (files.contains(name)) faults.push_back(shown + ": there is another layout of this name");
            Add(name, Value::Load(entry.path().string(), shown));
        } catch (const std::exception& error) {
            faults.emplace_back(error.what());
        }
    }
}

Value LayoutFiles::Expanded(const Value& root, std::vector<std::string>& faults) const {
    // A copy, since the same stored layout may be put in many times. Part's answer is passed over:
    // a root has no list to be left out of.
    Value whole = root;
    Expansion{*this, faults}.Part(whole);
    return whole;
}

std::vector<WrittenWords> LayoutFiles::Words() const {
    std::map<std::string, WrittenWords> words;
    const auto read = [&](const auto& self, const Value& value, bool areWords) -> void {
        static const std::set<std::string_view> holders{"says", "text", "title", "keys", "hint"};
        if (WrittenWords::Are(value) && areWords) {
            const WrittenWords written(value);
            // The first of a key stays. "{Gold} left" and "{Amber} left" with matching Korean
            // share one key, and keep the value names of whichever came first.
            words.emplace(written.key, written);
            return;
        }
        // Being words is handed down through objects but not through lists: {"says": {"when":
        // ["Set out", "출발"]}} is found, a pair inside a further list isn't.
        for (const Value& item : value.items) self(self, item, (areWords && !value.IsList()) || holders.contains(item.name));
    };
    std::vector<std::string> faults;  // whoever makes templates tells them
    // Templates still hold their "$" signs; their words are found in the expanded layouts that use
    // them.
    for (const auto& [name, root] : files)
        if (!root.Has("part")) read(read, Expanded(root, faults), false);
    std::vector<WrittenWords> all;
    for (const auto& [key, written] : words) all.push_back(written);
    return all;
}

}  // namespace content
