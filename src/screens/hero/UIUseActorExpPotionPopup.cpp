/*
 * Lets the player choose how many experience potions to use and previews the hero after them. A
 * selected potion fixes the highest count, and then buttons and slider both go through Choose,
 * which grows a fresh clone and rewrites texts, bar and slider. `hero` stays the starting point of
 * each calculation, while `shown` is the latest preview. OnUseItems hands potion and count to the
 * callback and closes the popup.
 */
#include "screens/hero/UIUseActorExpPotionPopup.h"

#include <cmath>

#include "account/hero/ActorDescTool.h"
#include "data/BalanceManager.h"
#include "data/ExpRecords.h"
#include "data/HeroRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/hero/HeroPower.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "text/Localizer.h"
#include "ui/LessAndMore.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UIProgressBarFiller.h"

namespace game {

MEMBERS(UIUseActorExpPotionPopup, labelTitle, texPortrait, labelMaxLevel, labelBeforeLevel, labelAfterLevel, labelGain, labelRemainedStock,
        sliderAmount, barExp, itemList, actorInfo)
METHODS(UIUseActorExpPotionPopup, OnSelectedItem, OnAddedPotionBtn, OnSubtractPotionBtn, OnChangeCountValue, OnUseItems)

static const ExpTableData& Levels() { return *ActorRows().expTableData; }

// Potions are applied one by one, each starting from the level and experience that the last one
// left, and the loop ends early at the highest level. CountUsable takes the same steps, so the two
// must be changed together or the limit and the preview will disagree.
Ptr<ActorSchema> UIUseActorExpPotionPopup::After(const ActorSchema& hero, int32_t expPerPotion, int32_t count) {
    const Ptr<ActorSchema> after = hero.Clone();
    for (int32_t i = 0; i < count && after->level < after->MaxLevel(); ++i) {
        const auto grown = Levels().CalcNewLevelAndExp(after->level, after->MaxLevel(), after->exp, expPerPotion);
        after->level = grown.level;
        after->exp = grown.exp;
    }
    return after;
}
// With 10 in stock and the highest level reached by the fourth, the result is 4: the one that
// reaches it counts, the ones after it don't. An empty stock or a hero already at the top gives 0.
int32_t UIUseActorExpPotionPopup::CountUsable(const ActorSchema& hero, int32_t expPerPotion, int32_t stock) {
    int32_t level = hero.level, exp = hero.exp, count = 0;
    while (count < stock && level < hero.MaxLevel()) {
        const auto grown = Levels().CalcNewLevelAndExp(level, hero.MaxLevel(), exp, expPerPotion);
        level = grown.level, exp = grown.exp;
        ++count;
    }
    return count;
}

void UIUseActorExpPotionPopup::Show(const Ptr<ActorSchema>& hero, const List<Ptr<ItemSchema>>& potions, int32_t selectedIndex,
                                    UseItemsCallback useItems, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIUseActorExpPotionPopup>("Ui/Popup/UseActorExpPotionPopup", std::move(callback));
    if (!popup) return;
    if (potions.empty()) return popup->Close();
    Write(popup->labelTitle, Localizer::LTFormat("ui.hero.polish", ActorDescTool::GetActorName(hero->race)));
    popup->hero = hero;
    // Choose compares with the preview before it, so there has to be one before the first choice;
    // the plain clone serves as that.
    popup->shown = hero->Clone();
    popup->_useItemsCallback = std::move(useItems);
    Write(popup->labelMaxLevel, Localizer::LTFormat("code.uiuseactorexppotionpopup.1", hero->MaxLevel()));
    if (popup->texPortrait) popup->texPortrait->SetPicture(PortraitTable::Instance().GetTexture(hero->race, hero->costume));
    popup->itemList->postProcessor = [](UIItemListElem& jar) {
        jar.SetTagActivator("Disable", [potion = jar.Source()] { return potion->count < 1; });
    };
    popup->itemList->SetSourceList(potions).Renew();
    // An index past the end falls back to the first potion: 3 in a list of three chooses 0. The
    // selection comes last because OnSelectedItem needs `hero` and `shown`.
    popup->itemList->SelectIndex(selectedIndex < int32_t(potions.size()) ? selectedIndex : 0);
}

void UIUseActorExpPotionPopup::OnSelectedItem(UIItemListElem& element) {
    if (element.Source() == potion) return;
    if (element.Source()->count < 1) {
        UIAlert::Refuse("code.uiuseactorexppotionpopup.4");
        // Puts the mark back on the potion in use. That selection ends at the first check above,
        // so the chosen count is kept.
        itemList->Select([this](UIItemListElem& other) { return other.Source() == potion; });
        return;
    }
    potion = element.Source();
    // At least 1, because SetSlider divides by it and Choose(1) would otherwise be turned down, as
    // for a hero at the highest level.
    _maxPotionsAvailableCount = std::max(1, CountUsable(*hero, potion->CachedItemData()->expAmount, potion->count));
    // Choose ignores a count that is already set, so 0 makes sure that the 1 below is taken as
    // new, even if the last potion also stood at 1.
    _usePotionCount = 0;
    Choose(1);
}

void UIUseActorExpPotionPopup::Choose(int32_t count) {
    // The buttons pass on one more or one less without a check, so the range is kept here: at 5 of
    // 5 a request for 6 is dropped. Changes that come back from the slider while it is being set
    // are dropped too.
    if (!potion || isSettingSlider || count == _usePotionCount || count < 1 || count > _maxPotionsAvailableCount) return;
    _usePotionCount = count;
    // Counted from `hero` and not from the last preview, so `count` is the whole number of potions
    // and going down works as well as going up. The old preview gives the bar the level it starts
    // from.
    const Ptr<ActorSchema> before = std::exchange(shown, After(*hero, potion->CachedItemData()->expAmount, count));
    if (barExp)
        barExp->Fill({.maxExp = Levels().CalcMaxExp(shown->level),
                      .newExp = shown->exp,
                      .newLevel = shown->level,
                      .oldLevel = before->level,
                      .maxLevel = shown->MaxLevel()});
    Write(labelBeforeLevel, Localizer::LTFormat("code.uiuseactorexppotionpopup.2", hero->level));
    Write(labelAfterLevel, Localizer::LTFormat("code.uiuseactorexppotionpopup.2", shown->level));
    const int32_t gain = HeroPower::Of(*shown) - HeroPower::Of(*hero);  // none before the next level
    Write(labelGain, gain > 0 ? Localizer::LTFormat("ui.hero.powergain", gain) : String(Empty));
    Write(labelRemainedStock, Localizer::LTFormat("code.uiuseactorexppotionpopup.3", _usePotionCount, _maxPotionsAvailableCount,
                                                  _usePotionCount * potion->CachedItemData()->expAmount));
    if (actorInfo) actorInfo->SetSource(shown);
    ShowEnds(Object(), count > 1, count < _maxPotionsAvailableCount);
    SetSlider();
}

void UIUseActorExpPotionPopup::SetSlider() {
    if (!sliderAmount) return;
    isSettingSlider = true;  // it tells of values that code sets, too
    sliderAmount->Set(float(_usePotionCount) / float(_maxPotionsAvailableCount));
    isSettingSlider = false;
}
void UIUseActorExpPotionPopup::OnChangeCountValue() {
    if (isSettingSlider || !potion) return;
    // With 4 possible, a slider at 0.6 gives 2.4, so 2 potions, and is then put at 0.5; at 0.05 it
    // gives 0, which is raised to 1. Choose does nothing when the count stays the same, so the
    // slider has to be set here in any case.
    Choose(std::max(1, int32_t(std::lrint(sliderAmount->Value() * float(_maxPotionsAvailableCount)))));
    SetSlider();  // between two counts it stands at the nearer one
}

/// Once: the popup fades for a moment and can still be touched.
void UIUseActorExpPotionPopup::OnUseItems() {
    // With `potion` null, the buttons and the slider have no effect any more either. The count is
    // left as it was for the callback.
    const Ptr<ItemSchema> used = std::exchange(potion, nullptr);
    if (!used) return;
    if (_useItemsCallback) _useItemsCallback(used, _usePotionCount);
    Ok();
}

}  // namespace game
