/*
 * Shows one localized line of text: Show picks the key that fits a target type, Say writes it and
 * makes the label visible, and Hide switches the label off.
 */
#include "battle/show/screen/UISkillControlGuide.h"

#include <algorithm>

#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "text/Localizer.h"

namespace game {

MEMBERS(UISkillControlGuide, label)

void UISkillControlGuide::OnCreate() {
    current = this;
    // However the label was laid out, it starts hidden and waits for the first Say.
    Hide();
}
void UISkillControlGuide::Show(TargetType targetType) {
    using enum TargetType;
    const auto is = [targetType](std::initializer_list<TargetType> types) { return std::ranges::find(types, targetType) != types.end(); };
    // The last key also serves target types not listed here, so a newly added type gets those
    // words until it is put into a list.
    const char* words = is({Enemy}) ? "code.uiskillcontrolguide.1"
                        : is({Friend, FriendAndSelf, FriendButNoSlave, FriendAndSelfButNoSlave, SameSpawnGroup})
                            ? "code.uiskillcontrolguide.2"
                        : is({EnemyAndFriend}) ? "code.uiskillcontrolguide.4"
                                               : "code.uiskillcontrolguide.3";
    Say(words);
}
void UISkillControlGuide::Say(const char* words) {
    if (!label) return;
    label->SetText(Localizer::LT(words));
    label->Object().SetActive(true);
}
void UISkillControlGuide::Hide() {
    if (label) label->Object().SetActive(false);
}

}  // namespace game
