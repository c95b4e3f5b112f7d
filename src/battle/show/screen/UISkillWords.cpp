/*
 * Fills a panel with a skill's name, what it is good for or does, and its numbers. Show writes the
 * labels when the skill's type differs from the one on display, then FitSheet shortens the
 * background to the printed text. Leave starts a countdown that OnUpdate runs down in unscaled
 * time until Hide; another Show in between cancels it. OnCreate stores the laid-out height and
 * position, from which FitSheet starts each time, so repeated fitting does not add up.
 */
#include "battle/show/screen/UISkillWords.h"

#include <cmath>

#include "account/hero/SkillDescTool.h"
#include "battle/rules/actor/IActor.h"
#include "battle/rules/skill/Skill.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"

namespace game {

MEMBERS(UISkillWords, root, sheet, labelName, labelUse, labelWords)

void UISkillWords::OnCreate() {
    current = this;
    if (sheet) _highest = sheet->Height();
    if (labelWords) _wordsAt = labelWords->Object().LocalPosition().y;
    Hide();
}

void UISkillWords::Show(const Skill& skill) {
    if (!current || !current->root) return;
    current->_left = 0;
    // Hide sets `_type` back to 0, so the first Show after it writes the labels again.
    if (current->_type == skill.Type()) return;
    current->_type = skill.Type();
    const SkillOwner owner(*skill.Body().Parameter().Schema());
    if (current->labelName) current->labelName->SetText(SkillDescTool::BuildSkillName(skill.Type(), owner.raceType, false));
    const String numbers = SkillDescTool::BuildSkillAbilDesc(&owner, skill.Type(), skill.Level());
    if (current->labelUse) {
        // What it is good for is said of the first heroes' skills alone; what it does, of all.
        const String use = SkillDescTool::BuildSkillUse(skill.Type()),
                     words = use.empty() ? SkillDescTool::BuildSkillDesc(&owner, skill.Type(), skill.Level()) : use;
        current->labelUse->Object().SetActive(!words.empty());
        current->labelUse->SetText(words);
    }
    if (current->labelWords) current->labelWords->SetText(numbers);
    current->root->SetActive(true);
    current->FitSheet();
}
/// It covers a battle: no more of it than the words need. Its upper edge stays, and the numbers follow what it is good for.
void UISkillWords::FitSheet() {
    if (!sheet || !labelUse || !labelWords) return;
    constexpr int Gap = 6;
    // Printed height is rounded up, so that no part of a line is cut off.
    const auto spareOf = [](const UILabel& label) { return label.Height() - int(std::ceil(label.PrintedSize().y)); };
    // A hidden label gives up its full height. Otherwise, with a height of 60 and 40.2 printed, 60
    // - 41 = 19 is spare, and after the gap the numbers move up by 13.
    const int above = (labelUse->Object().IsActive() ? spareOf(*labelUse) : labelUse->Height()) - Gap;
    const Vec3 words = labelWords->Object().LocalPosition();
    labelWords->Object().SetLocalPosition({words.x, _wordsAt + float(above), words.z});
    const int spare = above + spareOf(*labelWords);
    sheet->SetHeight(_highest - spare);
    const Vec3 place = sheet->Object().LocalPosition();
    // Half of what was cut off is added to the height of its middle, which holds the upper edge:
    // 200 cut by 40 reaches from -60 to 100 instead of from -100 to 100.
    sheet->Object().SetLocalPosition({place.x, float(spare) / 2, place.z});
}
void UISkillWords::Leave() {
    constexpr float Lingers = 2;
    if (current && current->_type) current->_left = Lingers;
}
void UISkillWords::OnUpdate() {
    // A `_left` of 0 means no countdown, so a held panel never gets as far as the subtraction.
    if (_left > 0 && (_left -= GetWorld().Clock().unscaledDelta) <= 0) Hide();
}
void UISkillWords::Hide() {
    _type = 0;
    if (root) root->SetActive(false);
}

}  // namespace game
