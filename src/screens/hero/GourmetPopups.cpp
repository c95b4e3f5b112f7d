/*
 * Tells the player what food did for a hero: a passing alert with a sound after a meal, and two
 * popups about the ability limits that meals can reach. Both popups look up the food row of the
 * hero's race and show nothing if there is none or the popup can't be made. They then walk the
 * popup's label slots, not the abilities, and ask FoodDataUtil for the limits to write there.
 */
#include "screens/hero/GourmetPopups.h"

#include "account/hero/FoodDataUtil.h"
#include "account/hero/SkillDescTool.h"
#include "data/BalanceManager.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "engine/ui/UILabel.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

RECORD_IN(UIGourmetLevelUpConditionPopup, TargetAmountLabelConfig, label, done, missing)
RECORD_IN(UIGourmetLevelUpPopup, AbilLabelConfig, labelDesc, labelPrevAmount, labelCurAmount)
MEMBERS(UIGourmetLevelUpConditionPopup, configs)
MEMBERS(UIGourmetLevelUpPopup, labelLevel, abilLabelConfigs)

namespace {

const ActorFoodData* MealsOf(int32_t race) { return FoodRows().FindActorFoodData(race); }

}  // namespace

void UIFoodEatAlert::Show(int32_t abilityType, int32_t amount, int32_t satiety) {
    // A gain in ability wins over satiety: amount 5 with satiety -10 plays the meal sound and
    // shows the gain. With no gain and satiety at zero or above there is no sound, but the text
    // still appears.
    if (amount > 0) UISoundTable::PlaySound(UISoundType::InnMealFood);
    else if (satiety < 0) UISoundTable::PlaySound(UISoundType::InnMealDigestant);
    UIAlert::Show(amount > 0
                      ? Localizer::LTFormat("code.uifoodeatalert.3", SkillDescTool::BuildAbilityName(ActorAbilityType(abilityType)), amount)
                      : Localizer::LT(satiety < 0 ? "code.uifoodeatalert.5" : "code.uifoodeatalert.4"),
                  false);
}

void UIGourmetLevelUpConditionPopup::Show(const ActorSchema& hero) {
    const ActorFoodData* meals = MealsOf(hero.race);
    auto* popup = meals ? UIPopupBase::Show<UIGourmetLevelUpConditionPopup>("Ui/Popup/GourmetLevelUpConditionPopup") : nullptr;
    if (!popup) return;
    const List<int32_t> types = meals->GetAllAbilityTypes();
    const int32_t step = FoodDataUtil::CalcMinSyncPointIdx(hero);
    // Slots past the last ability, such as the fourth for a race with three, are blanked with both
    // marks off. Abilities past the last slot are not shown.
    for (size_t i = 0; i < popup->configs.size(); ++i) {
        const TargetAmountLabelConfig& line = *popup->configs[i];
        const bool isUsed = i < types.size();
        const int32_t target = isUsed ? FoodDataUtil::CalcAbilityCap(*meals, types[i], step) : 0;
        const Ptr<FoodAbilitySchema> own = isUsed ? hero.FindFoodAbil(types[i]) : nullptr;
        const int32_t reached = own ? own->amount : 0;
        // Reaching the target exactly counts: 30 of 30 is done, 29 is missing. An ability the hero
        // has no record of counts as 0.
        const bool isDone = isUsed && reached >= target;
        Write(line.label, isUsed ? Localizer::LTFormat("code.uigourmetlevelupconditionpopup.1",
                                                       SkillDescTool::BuildAbilityName(ActorAbilityType(types[i])), target, reached)
                                 : String(Empty));
        if (line.done) line.done->SetActive(isDone);
        if (line.missing) line.missing->SetActive(isUsed && !isDone);
    }
}

void UIGourmetLevelUpPopup::Show(int32_t race, int32_t prevLevel, int32_t curLevel) {
    const ActorFoodData* meals = MealsOf(race);
    auto* popup = meals ? UIPopupBase::Show<UIGourmetLevelUpPopup>("Ui/Popup/GourmetLevelUpPopup") : nullptr;
    if (!popup) return;
    const List<int32_t> types = meals->GetAllAbilityTypes();
    for (size_t i = 0; i < popup->abilLabelConfigs.size(); ++i) {
        const AbilLabelConfig& line = *popup->abilLabelConfigs[i];
        const bool isUsed = i < types.size();
        // Levels run one ahead of the step that CalcAbilityCap takes: going from level 2 to 3
        // shows the limits of steps 1 and 2.
        const auto limit = [&](int32_t level) {
            return isUsed ? Format("{0:N0}", FoodDataUtil::CalcAbilityCap(*meals, types[i], level - 1)) : String(Empty);
        };
        Write(line.labelDesc,
              isUsed ? Localizer::LTFormat("code.uigourmetleveluppopup.1", SkillDescTool::BuildAbilityName(ActorAbilityType(types[i])))
                     : String(Empty));
        Write(line.labelPrevAmount, limit(prevLevel));
        Write(line.labelCurAmount, limit(curLevel));
    }
    Write(popup->labelLevel, Format("{0}", curLevel));
    UISoundTable::PlaySound(UISoundType::TeamLevelUp);
}

}  // namespace game
