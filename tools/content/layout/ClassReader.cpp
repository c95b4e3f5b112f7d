/*
 * Turns the type data of a component class into a list of what it can show, with the contents of
 * its panels and list entries inside. Read guards against endless nesting and calls ReadClass,
 * which takes the bases first, then fields, then methods; ReadField finds the kind of a field and
 * calls Read again for panels and entries. The stack `open` is shared by these calls.
 */
#include "tools/content/layout/ClassReader.h"

#include <algorithm>

#include "engine/object/Members.h"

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
// The first entry that a class is or derives from decides, so where one of these derives from
// another, the narrower has to stand first.
const KindOfClass KindsOfClasses[] = {
    {"UILabel", MemberKind::Label},   {"UIButton", MemberKind::Button},    {"UITexture", MemberKind::Picture},
    {"UISprite", MemberKind::Icon},   {"UISlider", MemberKind::Slider},    {"UIProgressBar", MemberKind::Gauge},
    {"UIToggle", MemberKind::Toggle}, {"UIInput", MemberKind::Input},      {"UIList", MemberKind::List},
    {"UITab", MemberKind::Tabs},      {"UISourceBase", MemberKind::Panel},
};
MemberKind KindOf(const ComponentType& type) {
    const auto found = std::ranges::find_if(KindsOfClasses, [&](const KindOfClass& known) { return ClassReader::Is(type, known.base); });
    return found == std::end(KindsOfClasses) ? MemberKind::None : found->kind;
}

/// Whether some member tells the class of what this method is called: nobody needs a button for it.
bool IsToldByAMember(const engine::Method& method, const std::vector<DeclaredMember>& members) {
    // Words that tell only that something happened, or to what sort of thing. They are taken from
    // both names before these are compared, so that what is left must be the same.
    static const WordSet told(
        "change changed select selected submit toggle click finish finished touch on do event press list elem element info");
    const Words rest = Without(Understand(method.name).words, told);
    return std::ranges::any_of(members, [&](const DeclaredMember& member) {
        if (member.kind == MemberKind::Label || member.kind == MemberKind::None) return false;
        if (rest.empty()) return method.argument && member.kind == MemberKind::List;  // OnSelectedElem
        return Without(Understand(member.name, &member.kind).words, told) == rest;
    });
}

}  // namespace

bool ClassReader::Is(const ComponentType& type, std::string_view base) {
    for (const ComponentType* at = &type; at; at = at->base)
        if (at->name == base) return true;
    return false;
}

const ComponentType* ClassReader::Concrete(const ComponentType& type) {
    if (type.create) return &type;
    // Which class is taken depends on the order of All() when several can be made.
    for (const ComponentType* other : ComponentType::All())
        if (other->create && other->DerivesFrom(type)) return other;
    return nullptr;
}

std::vector<DeclaredMember> ClassReader::Read(const ComponentType& type) {
    std::vector<DeclaredMember> members;
    // A class within itself comes back empty, and so does anything below the fifth level: at the
    // sixth call `open` holds 5. The member itself stays in the list, just without contents.
    if (std::ranges::find(open, &type) != open.end() || open.size() > 4) return members;
    open.push_back(&type);
    ReadClass(type, members);
    open.pop_back();
    return members;
}

void ClassReader::ReadClass(const ComponentType& type, std::vector<DeclaredMember>& members) {
    // Leaves before the bases are read, so nothing above a framework class is listed either.
    if (Framework.Has(type.name)) return;
    // Bases first, so that a method is also compared with inherited members.
    if (type.base) ReadClass(*type.base, members);
    for (const engine::Member& field : type.members) {
        // A list of parts gives one member under the field's name, with the kind of its elements.
        const bool isList = field.type->kind == engine::Kind::List;
        const engine::RecordType* record = field.type->record;
        if (record && std::string_view(record->name).starts_with("UISwitcherBy"))
            members.push_back({.name = field.name, .kind = MemberKind::State});
        else ReadField(field, isList ? *field.type->element : *field.type, members);
    }
    // Has to follow the fields, because IsToldByAMember searches what was gathered so far. Buttons
    // added here count for later methods too.
    for (const engine::Method& method : type.methods)
        if (!method.argument && !IsToldByAMember(method, members)) members.push_back({.name = method.name, .kind = MemberKind::Button});
}

void ClassReader::ReadField(const engine::Member& field, const engine::Type& fieldType, std::vector<DeclaredMember>& members) {
    DeclaredMember member{.name = field.name};
    if (fieldType.kind == engine::Kind::Object) {  // a place, or a part that is shown and hidden, unless it says that it is pressed
        if (Understand(member.name).kind == MemberKind::Button) member.kind = MemberKind::Button;
    } else if (fieldType.kind == engine::Kind::Component) {
        const ComponentType* wanted = static_cast<const engine::ReferenceOps*>(fieldType.reference)->target();
        member.type = wanted ? Concrete(*wanted) : nullptr;
        if (member.type) member.kind = KindOf(*member.type);
    } else {
        // Numbers, texts and other plain values are no parts of a picture and are left out.
        return;
    }
    // Up to here `type` is the class of the list; from here on it is that of its entries, or null
    // if there is no "predefinedElems" or no entry class that can be made.
    if (member.kind == MemberKind::List) {
        const engine::Member* entries = member.type->FindMember("predefinedElems");
        member.type = entries ? Concrete(*static_cast<const engine::ReferenceOps*>(entries->type->element->reference)->target()) : nullptr;
    }
    if (member.type && (member.kind == MemberKind::List || member.kind == MemberKind::Panel)) member.members = Read(*member.type);
    members.push_back(std::move(member));
}

}  // namespace content
