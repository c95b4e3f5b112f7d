/*
 * Turns component classes into the declared members that screens are laid out from, using their
 * reflected fields and methods and the JSON notes of their MADE text. Read opens a class,
 * ReadClass goes through it from its bases down, and ReadField calls Read again for panels and
 * list entries, so the result nests as the objects do. Where a member came from is kept in
 * `sources`: members hold an index into it, and an `owner` is such an index too. Within a class,
 * methods come after fields, because they attach to members that were already read.
 */
#include "tools/content/made/ClassReader.h"

#include <algorithm>

#include "engine/object/Made.h"
#include "engine/object/Members.h"
#include "engine/scene/SceneCamera.h"

namespace content {
namespace {

using engine::ComponentType;

/// Classes of the framework: their members are settings, not things to show.
const WordSet Framework(
    "Component UIPopupBase ViewBase ViewBaseEx ViewContext ViewContextEx UISourceBase UISource UIInfo UIList UITab UITabInt UITabString "
    "UIWidget UILabel UISprite UITexture UIButton UIToggle UIInput UIProgressBar UISlider UIGrid UITable UILayout UIScrollView UIPanel "
    "UICollider UITween UICamera Drawable UITooltipBase UIAlertBase");

struct KindOfClass {
    const char* base;
    MemberKind kind;
};
// The first row that fits decides, so a class that derives from another one in this table has to
// stand before it.
const KindOfClass KindsOfClasses[] = {
    {"UILabel", MemberKind::Label},   {"UIButton", MemberKind::Button},    {"UITexture", MemberKind::Picture},
    {"UISprite", MemberKind::Icon},   {"UISlider", MemberKind::Slider},    {"UIProgressBar", MemberKind::Gauge},
    {"UIToggle", MemberKind::Toggle}, {"UIInput", MemberKind::Input},      {"UIList", MemberKind::List},
    {"UITab", MemberKind::Tabs},      {"UISourceBase", MemberKind::Panel},
};

/// What fills a text until there is data, so that there is room for it.
const char* SampleOf(const Words& words) {
    static const WordSet names("name title nickname subject"), times("time date remain cooldown"), levels("level lv grade");
    if (LongWords.HasAny(words)) return "Two lines of text will stand here, as long as most of them are when all is said.";
    if (names.HasAny(words)) return "Somebody's name";
    if (times.HasAny(words)) return "02:14:36";
    return levels.HasAny(words) ? "58" : "12,400";
}

}  // namespace

bool ClassReader::Is(const ComponentType& type, std::string_view base) {
    for (const ComponentType* at = &type; at; at = at->base)
        if (at->name == base) return true;
    return false;
}

// Among several derived classes, the order of ComponentType::All() decides.
const ComponentType* ClassReader::Concrete(const ComponentType& type) {
    if (type.create) return &type;
    for (const ComponentType* other : ComponentType::All())
        if (other->create && other->DerivesFrom(type)) return other;
    return nullptr;
}

// A class without notes reads as an empty object, so callers can look up entries without asking
// first. Notes that do not parse throw, with the class's name in the message.
engine::Ptr<const engine::Json> ClassReader::MadeOf(const ComponentType& type) {
    const char* text = engine::MadeDeclaration::Of(type);
    engine::String error;
    engine::Ptr<const engine::Json> json = engine::Json::Parse(text ? text : "{}", &error);
    if (!json) throw std::runtime_error(std::string("MADE(") + type.name + "): " + error);
    return json;
}

// The returned index stays good because nothing is ever removed. As `sources` is a deque,
// references from SourceOf also survive later additions.
int ClassReader::AddSource(Source source) {
    sources.push_back(std::move(source));
    return int(sources.size()) - 1;
}

std::vector<DeclaredMember> ClassReader::Read(const ComponentType& type, int owner) {
    std::vector<DeclaredMember> members;
    // Ends the recursion: a class that is already being read, or a sixth one within five open
    // ones, gives no members. Callers take the empty list as "nothing inside".
    if (std::find(open.begin(), open.end(), &type) != open.end() || open.size() > 4) return members;
    open.push_back(&type);
    // `texts` keeps the JSON alive for as long as the reader, since each Source points into it
    // through `made`.
    const engine::Json& made = *texts.emplace_back(MadeOf(type));
    // The message comes before all members of the class. It gets no source, so no method can
    // attach to it.
    if (made.Has("says")) {
        DeclaredMember words;
        words.name = "labelMessage";
        words.is = MemberKind::Label;
        words.value = std::string(made["says"].Text());
        members.push_back(std::move(words));
    }
    ReadClass(type, owner, members);
    // Answers become buttons after the class's own members. The answer's text is the button's
    // name, the method it calls and the key of its notes, all at once.
    for (const engine::Json& answer : made["answers"]) {
        DeclaredMember button;
        button.name = answer.Text();
        button.is = MemberKind::Button;
        button.source = AddSource({.name = button.name, .owner = owner, .methods = {button.name}, .made = &made[answer.Text()]});
        members.push_back(std::move(button));
    }
    open.pop_back();
    return members;
}

void ClassReader::ReadClass(const ComponentType& type, int owner, std::vector<DeclaredMember>& members) {
    // Also stops the climb through the bases: once a framework class is reached, neither it nor
    // anything above it is read.
    if (Framework.Has(type.name)) return;
    if (type.base) ReadClass(*type.base, owner, members);
    const engine::Json& made = *texts.emplace_back(MadeOf(type));
    for (const engine::Member& field : type.members) {
        const engine::Json& entry = made[field.name];
        // Recognised by the record's name alone, so a new switcher has to begin with
        // "UISwitcherBy".
        if (field.type->record && std::string_view(field.type->record->name).starts_with("UISwitcherBy")) {
            ReadSwitcher(field, owner, entry, members);
            continue;
        }
        if (field.type->kind != engine::Kind::List) {
            ReadField(field, *field.type, -1, owner, entry, members);
            continue;
        }
        const engine::Kind kind = field.type->element->kind;
        // Lists of numbers, texts and the like are data and have no object to show.
        if (kind != engine::Kind::Component && kind != engine::Kind::Object) continue;
        // The class cannot tell how many objects an array will hold, so it gets 3 unless its notes
        // say "count". Sources count from 0 and names from 1: a field "slots" gives "slots 1" to
        // "slots 3".
        for (int i = 0, count = entry["count"].Int(3); i < count; ++i) ReadField(field, *field.type->element, i, owner, entry, members);
    }
    ReadMethods(type, owner, made, members);
}

void ClassReader::ReadField(const engine::Member& field, const engine::Type& fieldType, int index, int owner, const engine::Json& made,
                            std::vector<DeclaredMember>& members) {
    using engine::Kind;
    if (fieldType.kind != Kind::Component && fieldType.kind != Kind::Object) return;
    Source source{.name = field.name, .owner = owner, .field = &field, .index = index, .made = &made};
    DeclaredMember member;
    member.name = field.name;
    if (index >= 0) member.name += " " + std::to_string(index + 1);
    if (fieldType.kind == Kind::Component) {
        const ComponentType* wanted = static_cast<const engine::ReferenceOps*>(fieldType.reference)->target();
        // When no class can be made, the type is null and the kind stays None. The List and Panel
        // branches below, which use source.type, are then not reached.
        source.type = wanted ? Concrete(*wanted) : nullptr;
        member.is = MemberKind::None;
        for (const KindOfClass& known : KindsOfClasses)
            if (source.type && *member.is == MemberKind::None && Is(*source.type, known.base)) member.is = known.kind;
    } else {  // a plain object is a place or a part that is shown and hidden, unless it says that it is pressed
        member.is = Understand(member.name).kind == MemberKind::Button ? MemberKind::Button : MemberKind::None;
    }
    // A hidden member is still added with its source; only its kind is taken away.
    if (made["hidden"].Bool()) member.is = MemberKind::None;
    member.look = made["look"].Text();
    member.page = made["page"].Text();
    if (made.Has("value"))
        member.value = made["value"].IsNumber() ? MemberValue(made["value"].Double())
                       : made["value"].IsText() ? MemberValue(std::string(made["value"].Text()))
                                                : MemberValue(made["value"].Bool());
    const MemberKind kind = *member.is;
    // Labels with no value of their own get a sample, except captions and a plain "title".
    if (kind == MemberKind::Label && member.value.IsEmpty()) {
        const NameMeaning meaning = Understand(member.name, &kind);
        if (!meaning.isCaption && meaning.words != Words{"title"}) member.value = SampleOf(meaning.words);
    }
    // Half full, so that both the filling and the trough can be seen.
    if ((kind == MemberKind::Gauge || kind == MemberKind::Slider) && member.value.IsEmpty()) member.value = 0.5;
    if (kind == MemberKind::Toggle && member.value.IsEmpty()) member.value = false;
    if (kind == MemberKind::Tabs) {
        member.keys.emplace();
        for (const engine::Json& key : made["keys"])
            member.keys->push_back(key.IsText() ? std::string(key.Text()) : std::to_string(key.Int()));
        // Tabs without keys have nothing to choose between, so they are not shown as tabs.
        if (member.keys->empty()) member.is = MemberKind::None;
    }
    if (kind == MemberKind::List) {
        // The entries' class is taken from the element type of the list's own "predefinedElems"
        // field; without that field the list has no entry layout.
        if (const engine::Member* entries = source.type->FindMember("predefinedElems"))
            source.entry = Concrete(*static_cast<const engine::ReferenceOps*>(entries->type->element->reference)->target());
        member.count = made["count"].Int(12);
        member.type = source.type->name;
    }
    // Added before what is inside it is read, because the inner members need this index as their
    // owner. It is a copy, so `source` can still be used below.
    const int self = member.source = AddSource(source);
    if (kind == MemberKind::List && source.entry) {
        std::vector<DeclaredMember> entry = Read(*source.entry, self);
        // `of` stays unset when the entry's class gave nothing, for example because it is already
        // open.
        if (!entry.empty()) member.of = std::move(entry);
    } else if (kind == MemberKind::Panel) {
        member.members = Read(*source.type, self);
    }
    members.push_back(std::move(member));
}

void ClassReader::ReadSwitcher(const engine::Member& field, int owner, const engine::Json& made, std::vector<DeclaredMember>& members) {
    DeclaredMember member;
    member.name = field.name;
    member.is = made["hidden"].Bool() ? MemberKind::None : MemberKind::State;
    // Only for the screen's own switchers, and only if the class at the bottom of `open` is a
    // view. Notes with "shows" leave the value unset.
    if (owner < 0 && !made.Has("shows") && Is(*open.front(), "ViewBase")) member.value = true;  // so that there is room for its mark
    member.source = AddSource({.name = field.name, .owner = owner, .field = &field, .made = &made, .switcher = field.type->record->name});
    members.push_back(std::move(member));
}

/// A method belongs to the member that its name speaks of; one that speaks of none gets a button.
void ClassReader::ReadMethods(const ComponentType& type, int owner, const engine::Json& made, std::vector<DeclaredMember>& members) {
    // Words that tell of the event and not of its subject. They are dropped from both names before
    // these are compared.
    static const WordSet told(
        "change changed select selected submit toggle click finish finished touch on do event press list elem element info");
    for (const engine::Method& method : type.methods) {
        const Words rest = Without(Understand(method.name).words, told);
        Source* told_by = nullptr;
        // Looks through all that this call to Read has gathered so far: fields of the bases too,
        // and buttons made for earlier methods. Labels, hidden members and those without a source
        // cannot take a method. If several match by name, the last one gets it; if no words are
        // left, the first list does.
        for (const DeclaredMember& member : members) {
            if (member.source < 0 || !member.is || *member.is == MemberKind::Label || *member.is == MemberKind::None) continue;
            const MemberKind kind = *member.is;
            const bool isTheList = rest.empty() && method.argument && kind == MemberKind::List && !told_by;  // OnSelectedElem
            if (isTheList || (!rest.empty() && Without(Understand(member.name, &kind).words, told) == rest))
                told_by = &sources[size_t(member.source)];
        }
        if (told_by) {
            told_by->methods.emplace_back(method.name);
            continue;
        }
        // A plain button has no argument to pass, so such a method gets none.
        if (method.argument) continue;
        Source source{.name = method.name, .owner = owner};
        source.methods.emplace_back(method.name);
        source.made = &made[method.name];
        DeclaredMember button;
        button.name = method.name;
        // A hidden method keeps its source but gets no button.
        button.is = (*source.made)["hidden"].Bool() ? MemberKind::None : MemberKind::Button;
        button.page = (*source.made)["page"].Text();
        button.source = AddSource(std::move(source));
        members.push_back(std::move(button));
    }
}

}  // namespace content
