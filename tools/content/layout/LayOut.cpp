/*
 * Writes layouts as JSON text from what ClassReader finds in a class. Draft::Parts makes a piece
 * of text of each member, going into panels and list entries, and Joined sets the commas between
 * the pieces. The command prints a whole draft from Of; WriteRest takes the shorter text of Rest,
 * reads it back into values and puts these where a layout says "rest". Lines that begin with "//"
 * are notes for the reader and occur in both texts.
 */
#include <algorithm>
#include <cstdio>
#include <set>
#include <stdexcept>

#include "engine/object/Component.h"
#include "tools/content/Command.h"
#include "tools/content/layout/ClassReader.h"
#include "tools/content/layout/Draft.h"
#include "tools/content/layout/Vocabulary.h"
#include "ui/UILabelFormatter.h"

using engine::ComponentType;

namespace content {
namespace {

// A label with one of these words in its name gets two lines.
const WordSet LongWords("desc text message msg notice guide hint detail content contents reason about");

/// Writes down everything that a class can show, for somebody to make a picture of.
class Draft {
public:
    std::string Of(const ComponentType& type) {
        // A class may be several of these; the first in the order popup, view, context, tooltip
        // gives the word, and what is none of them is a panel.
        const bool isPopup = ClassReader::Is(type, "UIPopupBase"), isView = ClassReader::Is(type, "ViewBase");
        const bool isContext = ClassReader::Is(type, "ViewContext"), isTooltip = ClassReader::Is(type, "UITooltipBase");
        const char* kind = isPopup ? "popup" : isView ? "view" : isContext ? "context" : isTooltip ? "tooltip" : "panel";
        const std::vector<DeclaredMember> members = reader.Read(type);
        std::string head = std::string("{\"") + kind + "\": \"" + type.name + "\"";
        // A popup whose class has no "labelTitle" can't fill its title by itself, so the draft
        // gives it fixed words to be replaced.
        if (isPopup && !type.FindMember("labelTitle")) head += R"(, "title": ["Title", "제목"])";
        if (isTooltip) head += R"(, "width": 340)";
        if (!isPopup && !isView && !isContext && !isTooltip) head += R"(, "width": 600, "height": 72, "ground": "row")";
        const bool isRow = std::string_view(kind) == "panel";
        if (!isView && !isContext) {
            // Popups and tooltips get a column with "rest" at its end, plain panels a row without
            // it. Only the column counts as paper, where labels become facts with words beside
            // them.
            std::vector<std::string> parts = Parts(members, type, "  ", !isRow);
            if (!isRow) parts.emplace_back("  {\"rest\": true}");
            return head + ", \"" + (isRow ? "row" : "column") + "\": [\n" + Joined(parts) + "\n]}\n";
        }
        // What is read stands on paper at the left, what is chosen from at the right.
        std::vector<DeclaredMember> lists, others;
        for (const DeclaredMember& member : members) (member.kind == MemberKind::List ? lists : others).push_back(member);
        std::vector<std::string> notes = Parts(others, type, "    ", true);
        notes.emplace_back("    {\"rest\": true}");
        std::string text = head + ", \"row\": [\n  {" + (lists.empty() ? "" : "\"width\": 400, ") +
                           "\"ground\": \"paper\", \"column\": [\n" + Joined(notes) + "\n  ]}";
        // The class's own values already stand in the left column, so they are turned off here.
        // Without lists there is no right column, and the left one gets no width.
        if (!lists.empty()) text += ",\n  {\"column\": [\n" + Joined(Parts(lists, type, "    ", false, false)) + "\n  ]}";
        return text + "\n]}\n";
    }

    /// Only what is in nobody's list of names.
    std::string Rest(const ComponentType& type, const std::set<std::string>& named) {
        std::vector<DeclaredMember> members = reader.Read(type);
        // Only the class's direct members are taken out. A panel that isn't named comes with all
        // its contents, even if some of those names occur in the layout.
        std::erase_if(members, [&](const DeclaredMember& member) { return named.contains(member.name); });
        return "{\"column\": [\n" + Joined(Parts(members, type, "", true, false)) + "\n]}";
    }

private:
    static std::string Joined(const std::vector<std::string>& parts) {
        std::string text;
        for (size_t i = 0; i < parts.size(); ++i) {
            // A piece is judged by its beginning, so a block of several lines with a note inside
            // is still no note.
            const bool isComment = parts[i].find_first_not_of(' ') == parts[i].find("//");
            text += (i ? "\n" : "") + parts[i];
            if (isComment) continue;
            // A comma is needed only if something other than a note follows: A, note, B gives a
            // comma after A, while A, note gives none. Looking just at the next piece would get
            // both wrong.
            for (size_t k = i + 1; k < parts.size(); ++k)
                if (parts[k].find_first_not_of(' ') != parts[k].find("//")) {
                    text += ",";
                    break;
                }
        }
        return text;
    }
    // Both languages get the same words, made from the member's name, so that the draft is
    // complete before anybody translates it.
    static std::string Saying(const DeclaredMember& member) {
        const std::string words = Say(Understand(member.name, &member.kind).words);
        return "[\"" + words + "\", \"" + words + "\"]";
    }

    // Own values come first, then the members in their order, then the buttons, which are held
    // back because their number decides how they stand. `indent` goes before each piece; a piece
    // of several lines has to bring it for its further lines.
    std::vector<std::string> Parts(const std::vector<DeclaredMember>& members, const ComponentType& type, const std::string& indent,
                                   bool onPaper, bool withOwn = true) {
        std::vector<std::string> parts, buttons;
        const auto add = [&](const std::string& part) { parts.push_back(indent + part); };
        if (withOwn) OwnValues(type, add);
        for (const DeclaredMember& member : members) {
            const std::string named = "\"" + member.name + "\"";
            const NameMeaning meaning = Understand(member.name, &member.kind);
            const std::string sign = SignOf(meaning.words);
            switch (member.kind) {
                case MemberKind::Label:
                    // The title goes to the front, even before own values that are already there.
                    // The name must mean "title" and nothing else; the cases below go from the
                    // special to the general, so a long text on paper gets two lines and doesn't
                    // become a fact.
                    if (meaning.words == Words{"title"})
                        parts.insert(parts.begin(), indent + "{\"text\": " + named + ", \"look\": \"title\"}");
                    else if (meaning.isCaption) add("{\"text\": " + named + "}");
                    else if (LongWords.HasAny(meaning.words)) add("{\"text\": " + named + ", \"lines\": 2}");
                    else if (onPaper)
                        add("{\"Fact\": " + named + (sign.empty() ? "" : ", \"sign\": \"" + sign + "\"") + ", \"says\": " + Saying(member) +
                            "}");
                    else add("{\"text\": " + named + "}");
                    break;
                case MemberKind::Button:
                    // Without indent, as it isn't known yet whether the button stands alone or
                    // inside a group.
                    buttons.push_back("{\"button\": " + named + ", \"says\": " + Saying(member) + "}");
                    break;
                case MemberKind::Picture:
                    add("{\"picture\": " + named + ", \"height\": 200}");
                    break;
                case MemberKind::Icon:
                    add("{\"sprite\": " + named + "}");
                    break;
                case MemberKind::Toggle:
                    add("{\"row\": [{\"text\": " + Saying(member) + ", \"grow\": 1}, {\"switch\": " + named + "}]}");
                    break;
                case MemberKind::Input:
                    add("{\"field\": " + named + ", \"hint\": " + Saying(member) + "}");
                    break;
                case MemberKind::Gauge:
                case MemberKind::Slider:
                    add(std::string(member.kind == MemberKind::Gauge ? "{\"gauge\": " : "{\"slider\": ") + named + "}");
                    break;
                case MemberKind::Tabs:
                    add("// {\"tabs\": " + named + ", \"keys\": {}}");  // only who draws them knows the keys
                    break;
                case MemberKind::Panel:
                    if (member.type)
                        add("{\"panel\": " + named + ", \"column\": [\n" +
                            Joined(Parts(member.members, *member.type, indent + "    ", onPaper)) + "\n" + indent + "]}");
                    break;
                case MemberKind::List:
                    // The type is null when no class for the entries can be made, and then the
                    // list is left out. Entries lie on a row of their own, not on paper, so their
                    // labels are plain texts.
                    if (member.type)
                        add("{\"list\": " + named + ", \"entry\": {\"width\": 300, \"height\": 72, \"ground\": \"row\", \"row\": [\n" +
                            Joined(Parts(member.members, *member.type, indent + "    ", false)) + "\n" + indent + "]}}");
                    break;
                case MemberKind::State:
                    add("// \"when\": " + named);
                    break;
                case MemberKind::None:
                    // A note rather than a part: the draft can't tell what the place should look
                    // like, but whoever draws it learns the name.
                    add("// also has " + named);
                    break;
            }
        }
        // One button stands alone, two or three share a row, four or more a grid.
        if (buttons.size() < 2) {
            for (const std::string& button : buttons) add(button);
            return parts;
        }
        std::string lines;
        for (const std::string& button : buttons) lines += (lines.empty() ? "\n" : ",\n") + indent + "  " + button;
        add(std::string(buttons.size() > 3 ? "{\"grid\": [" : "{\"row\": [") + lines + "\n" + indent + "]}");
        return parts;
    }

    /// Values that a panel gives for its texts, and what it knows about its record.
    template <class F>
    static void OwnValues(const ComponentType& type, const F& add) {
        // Only lists of records are of interest here. A record with "args" gives texts to show,
        // one with "condition" and "targets" gives names for "when", and one with neither is noted
        // with its fields, if the class can be made.
        for (const ComponentType* at = &type; at; at = at->base)
            for (const engine::Member& member : at->members) {
                const engine::RecordType* record = member.type->kind == engine::Kind::List ? member.type->element->record : nullptr;
                if (!record) continue;
                const engine::Member *args = record->FindMember("args"), *condition = record->FindMember("condition");
                if (!args && !condition && at->create) {
                    std::string names;
                    for (const engine::Member& own : record->members) names += (names.empty() ? "" : ", ") + std::string(own.name);
                    add("// \"record\": \"" + std::string(member.name) + "\" with " + names);
                }
                // A value named X of the enumeration becomes the text "{X}"; "None" stands for no
                // value and is left out.
                if (args && args->type->element && args->type->element->enumeration)
                    for (const auto& value : args->type->element->enumeration()->names)
                        if (std::string_view(value.name) != "None") add("{\"text\": \"{" + std::string(value.name) + "}\"}");
                if (!condition || !record->FindMember("targets") || !condition->type->enumeration) continue;
                std::string names;
                for (const auto& name : condition->type->enumeration()->names)
                    names += (names.empty() ? "\"" : ", \"") + std::string(name.name) + "\"";
                add("// \"when\": " + names);
            }
    }

    ClassReader reader;
};

// Gathers more than references to members: keys and shown words go in as well, so a member that is
// called like any of them counts as named. Of a text only what stands before "=" is taken: "a=b"
// gives "a", and a text without "=" goes in whole.
void AddNames(const Value& part, std::set<std::string>& names) {
    if (part.IsText()) names.insert(part.text.substr(0, part.text.find('=')));
    for (const Value& item : part.items) names.insert(item.name), AddNames(item, names);
}

void Replace(Value& part, const Value& rest) {
    if (part.Has("rest")) {
        // A copy, since several places may ask for the rest and each gets all of it.
        Value whole = rest;
        whole.name = part.name;
        // Other words beside "rest" are kept and win over those of the draft: {"rest": true,
        // "width": 300} becomes the column with "width" 300. They have to be copied before `part`
        // is overwritten below.
        for (const Value& word : part.items)
            if (word.name != "rest") whole.Set(word);
        part = std::move(whole);
    }
    // Goes into the new items too; this ends because Parts writes no "rest".
    for (Value& item : part.items) Replace(item, rest);
}

bool HasRest(const Value& part) { return part.Has("rest") || std::any_of(part.items.begin(), part.items.end(), HasRest); }

const Command layOut("lay-out", "CLASS", "the first draft of a layout, for a file of content/layout", [](Arguments arguments) {
    if (arguments.empty()) throw std::runtime_error("expected the class of a screen, popup or panel");
    const ComponentType* type = ComponentType::Find(arguments[0]);
    if (!type) {
        std::vector<std::string> known;
        for (const ComponentType* other : ComponentType::All()) known.emplace_back(other->name);
        // All class names are gathered only for this message, so that it can offer one that is
        // close to what was typed.
        throw std::runtime_error("there is no class " + arguments[0] + NearestOf(arguments[0], known));
    }
    std::fputs(Draft().Of(*type).c_str(), stdout);
    return 0;
});

}  // namespace

void WriteRest(Value& layout) {
    // The second test keeps the next line from reading a first item that isn't there.
    if (!HasRest(layout) || layout.items.empty()) return;
    // The class is the text of the first item, as in {"popup": "UIMailPopup", ...}, so that word
    // has to open the layout. With another one in front no class is found and "rest" stays as it
    // is.
    const ComponentType* type = ComponentType::Find(layout.items[0].Text());
    if (!type) return;  // told when it is built
    std::set<std::string> names;
    // The names have to be gathered before Replace, while the layout holds only what was written
    // by hand.
    AddNames(layout, names);
    Replace(layout, Value::Read(Draft().Rest(*type, names), *layout.file));
}

}  // namespace content
