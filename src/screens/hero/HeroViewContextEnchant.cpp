/*
 * Fills a hero's refining page and starts the refining itself. A newly chosen hero, a change of
 * the account, a tutorial reward and bought points lead to RefreshByChange, which reads the hero
 * anew, counts how often he can pay and passes that count to the switches, the two offers and the
 * line about the gain. Both buttons end in Enchant, which hands over to EnchantActorSequence and
 * redraws nothing itself. OnStartup has to measure the scale before the first refresh, because the
 * refresh overwrites the cell width it is measured from.
 */
#include "screens/hero/HeroViewContextEnchant.h"

#include <algorithm>

#include "account/hero/GrowthAdvice.h"
#include "account/hero/ThingUse.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ExpRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "engine/object/Members.h"
#include "engine/ui/UIGrid.h"
#include "engine/ui/UIProgressBar.h"
#include "screens/hero/HeroGrowthPopups.h"
#include "screens/hero/HeroSequences.h"
#include "screens/parts/item/CostList.h"
#include "screens/parts/item/UIItemInfo.h"
#include "screens/parts/menu/UIMoney.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

RECORD_IN(HeroViewContextEnchant, Offer, labelGoldCost, labelActorCardCost, labelEnchantBtn)
MEMBERS(HeroViewContextEnchant, row, all, infoActor, barExp, gridLevel, infoActorCard, labelGain, switcherLeadsOn, switcherIsMaxLevel,
        switcherCanEnchant, switcherCanEnchantMore, switcherCanGoOn)
METHODS(HeroViewContextEnchant, OnEnchant, OnEnchantAsMuchAsCanPay, ShowCardPlaces, LeadOn)

namespace {

/// None yet: an empty one of its kind.
Ptr<ItemSchema> CardsOf(const ActorSchema& hero) {
    const int32_t type = ItemTypeUtil::ToActorCardType(hero.race);
    const Ptr<ItemSchema> own = Team().FindItemByItemType(type);
    return own ? own : ItemSchemaUtil::CreateMaterial(type, 0);
}
/// Of someone in whom nothing is left to refine.
String WhatElseTakesCards(const ActorSchema& hero) {
    const CardUse use = UseOfCards(ItemTypeUtil::ToActorCardType(hero.race), Team());
    // The last text is also the fallback: a CardUse without a branch of its own ends there.
    return Localizer::LT(use == CardUse::None                   ? "ui.refine.done"
                         : use == CardUse::AwakeningAlone       ? "ui.refine.toawaken"
                         : use == CardUse::SkillsAndAwakening   ? "ui.refine.skillsandawakening"
                         : use == CardUse::SkillsAlone          ? "ui.refine.skillsalone"
                         : use == CardUse::NothingUntilNextStar ? "ui.refine.nextstar"
                                                                : "ui.refine.untilnextstar");
}
bool IsDummy(const ActorSchema& hero) { return hero.CachedRaceData() && hero.CachedRaceData()->HasTag(int32_t(RaceTag::Dummy)); }

}  // namespace

void HeroViewContextEnchant::OnStartup() {
    // The marks stand at both ends of the scale, so there is one gap fewer than marks: 11 marks at
    // 40 apart make 400. It is measured once, while levelWidth is still 0, since later the cell
    // width belongs to whichever hero was shown last.
    if (gridLevel && levelWidth == 0) levelWidth = gridLevel->cellWidth * float(gridLevel->Object().Children().size() - 1);
    // The callback holds this page, so OnCleanup has to take it back under the same key. A hidden
    // page skips the redraw.
    UIMoney::AddOnBuyPointSuccessCallback(this, [this] {
        if (Object().IsActive()) RefreshByChange();
    });
}

void HeroViewContextEnchant::OnCleanup() { UIMoney::RemoveOnBuyPointSuccessCallback(this); }

void HeroViewContextEnchant::OnSelectedActor(const Ptr<ActorSchema>& hero) {
    if (infoActor) infoActor->SetSource(hero, UIActorInfoParam::Own());
    RefreshByChange();
}

void HeroViewContextEnchant::ShowCardPlaces() {
    if (Hero()) ShowPlacesOf(ItemTypeUtil::ToActorCardType(Hero()->race));
}

void HeroViewContextEnchant::LeadOn() {
    // Below the highest grade another star comes first; from there on it is awakening.
    if (Hero()) View()->OpenTab(Hero()->grade < ActorRows().GetActorMaxGrade() ? "Evolution" : "Awakening");
}

void HeroViewContextEnchant::RefreshByChange() {
    const Ptr<ActorSchema> hero = Hero();
    // Dummies and grades without a refining row end here, and the page keeps what it showed
    // before.
    const ActorEnchantData* grain = hero && !IsDummy(*hero) ? ActorRows().GetEnchantData(hero->grade) : nullptr;
    if (!grain) return;
    if (barExp) barExp->Set(UIActorEnchantResultPopup::ShareOf(*grain, hero->encLevel, hero->encExp));
    if (gridLevel) {
        // The scale keeps its length and the gaps share it: 400 wide gives 80 for 5 levels and 40
        // for 10. The max keeps a row with 0 levels from dividing by zero.
        gridLevel->cellWidth = levelWidth / float(std::max(grain->maxEnchantLevel, 1));
        const auto& marks = gridLevel->Object().Children();
        // Mark 0 is the start of the scale, so 5 levels need marks 0 to 5, and the comparison
        // includes the maximum.
        for (size_t i = 0; i < marks.size(); ++i) marks[i]->SetActive(int32_t(i) <= grain->maxEnchantLevel);
        gridLevel->RepositionLater();
    }
    if (infoActorCard) infoActorCard->SetSource(CardsOf(*hero));
    const int32_t times = ActorRows().CalcEnchantTimesByCosts(*hero, Team(), Now());
    const bool isMax = hero->encLevel >= grain->maxEnchantLevel;
    Switch(switcherIsMaxLevel, isMax);
    if (switcherLeadsOn)
        switcherLeadsOn->Switch(hero->grade < ActorRows().GetActorMaxGrade()     ? "Star"
                                : hero->awkLevel < ActorRows().maxAwakeningLevel ? "Awakening"
                                                                                 : "Nothing");
    // The same test as for "Star" above, so that the lock which is checked belongs to the tab
    // LeadOn opens.
    const bool wantsStar = hero->grade < ActorRows().GetActorMaxGrade();
    Switch(switcherCanGoOn, UnlockDescTool::IsUnlocked(wantsStar ? UnlockId::ActorEvolve : UnlockId::ActorAwaken));
    Switch(switcherCanEnchant, times > 0 && !isMax);
    Switch(switcherCanEnchantMore, times > grain->enchantTimes);
    // Never below 1, so the button still names a price when he can't pay, and never above one row.
    // With 10 to a row, 0 payable times show 1, 4 show 4 and 37 show 10.
    const int32_t inARow = std::min(std::max(times, 1), grain->enchantTimes);
    Show(row, inARow);
    Show(all, std::max(times, 1));
    // Gets the uncapped count as well, because 0 there means that he can't pay even once, which
    // inARow no longer tells.
    Write(labelGain, isMax ? WhatElseTakesCards(*hero) : WhatItBrings(*hero, inARow, times));
    if (infoActor) infoActor->Refresh();
}

/// Before he pays. Too few cards for the next level: how many it takes. None at all: what he gathers for, as his first page names it.
String HeroViewContextEnchant::WhatItBrings(const ActorSchema& hero, int32_t inARow, int32_t atMost) {
    // Words for a goal: the cards for that many times, the level reached and the gain. At 5 cards
    // a time, 3 times ask for 15.
    const auto goal = [&hero](int32_t times, int32_t level) {
        const int32_t cards = times * ActorRows().GetEnchantData(hero.grade)->reqCardNum;
        return Localizer::LTFormat("ui.refine.next", cards, level, GainOfRefining(hero, times));
    };
    if (atMost == 0)
        return goal(ActorRows().CalcRemainedEnchantTimes(hero.grade, hero.encLevel, hero.encExp),
                    ActorRows().GetActorMaxEnchantLevel(hero.grade));
    // A gain of 0 means that one row doesn't get him anywhere yet; then the text below names the
    // next level instead.
    const int32_t gain = GainOfRefining(hero, inARow), most = GainOfRefining(hero, atMost);
    if (gain > 0)
        return most > gain ? Localizer::LTFormat("ui.refine.gainatonce", gain, most) : Localizer::LTFormat("ui.refine.gain", gain);
    const ActorEnchantData& grain = *ActorRows().GetEnchantData(hero.grade);
    const int32_t lacking = grain.expTable->CalcMaxExp(hero.encLevel) - hero.encExp;
    // Rounded up, since a started refining costs as much as a whole one: 25 lacking at 10 a time
    // is (25 + 9) / 10 = 3. The max guards against a row that adds nothing.
    const int32_t times = (lacking + grain.increaseExp - 1) / std::max(grain.increaseExp, 1);
    return goal(times, hero.encLevel + 1);
}

void HeroViewContextEnchant::Show(const Ptr<Offer>& offer, int32_t times) const {
    if (!offer) return;
    const ActorEnchantData& grain = *ActorRows().GetEnchantData(Hero()->grade);
    WriteGoldCost(offer->labelGoldCost, grain.costs, times);
    Write(offer->labelActorCardCost, Format("{0:N0}", times * grain.reqCardNum));  // never red: what he has stands above
    // With luck he is refined to the full before, and the rest isn't taken.
    const bool isLast = times > 1 && times >= ActorRows().CalcRemainedEnchantTimes(Hero()->grade, Hero()->encLevel, Hero()->encExp);
    Write(offer->labelEnchantBtn, Localizer::LTFormat(isLast ? "ui.refine.atmost" : "code.heroviewcontextenchant.1", times));
}

void HeroViewContextEnchant::Enchant(bool asMuchAsCanPay) {
    const Ptr<ActorSchema> hero = Hero();
    // The same heroes are turned away as in RefreshByChange, so nothing starts from a page that
    // was never filled for them.
    if (!hero || IsDummy(*hero)) return;
    EnchantActorSequence::Run(hero, asMuchAsCanPay, {});
}

}  // namespace game
