/*
 * Builds a Declaration from JSON, member by member in the order of the text. A member's "of" and
 * "members" are read by the same function, so lists and groups may be nested to any depth.
 */
#include "tools/content/made/ReadDeclaration.h"

namespace content {

static std::vector<DeclaredMember> ReadMembers(const engine::Json& from) {
    std::vector<DeclaredMember> members;
    for (const engine::Json& entry : from) {
        DeclaredMember member;
        member.name = entry["name"].Text();
        if (entry.Has("is")) member.is = MemberKindOf(entry["is"].Text());
        // Text stays text and a number is kept as a double, so 3 is held as 3.0. What is neither
        // nor null is read as a bool, and null leaves the member without a value.
        const engine::Json& value = entry["value"];
        if (value.IsText()) member.value = std::string(value.Text());
        else if (value.IsNumber()) member.value = value.Double();
        else if (!value.IsNull()) member.value = value.Bool();
        member.count = entry["count"].Int();
        if (entry.Has("keys")) {
            member.keys.emplace();
            for (const engine::Json& key : entry["keys"]) member.keys->emplace_back(key.Text());
        }
        if (entry.Has("of")) member.of = ReadMembers(entry["of"]);
        member.members = ReadMembers(entry["members"]);
        member.page = entry["page"].Text();
        member.look = entry["look"].Text();
        member.type = entry["type"].Text();
        members.push_back(std::move(member));
    }
    return members;
}

Declaration ReadDeclaration(const engine::Json& from) {
    Declaration declaration;
    declaration.title = from["title"].Text();
    // Presence of the key decides, whatever stands behind it.
    declaration.isPopup = from.Has("popup");
    declaration.members = ReadMembers(from["members"]);
    return declaration;
}

}  // namespace content
