/*
 * Shows what a hero's next awakening needs and starts it, by opening the temple, fighting a battle
 * or paying. Refresh picks the state from the hero's level and race data, builds the condition
 * rows and prices the step; each row then words itself and judges whether it is met. The buttons
 * run server sequences or open the entry popup. A battle's outcome comes back through the view's
 * parameter and is used up when the hero is next selected.
 */
#include "screens/hero/HeroViewContextAwakening.h"

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/hero/ActorDescTool.h"
#include "account/hero/ActorGrowth.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "account/progress/AchievementUtil.h"
#include "account/team/Session.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "engine/object/Members.h"
#include "screens/hero/AwakeningPopups.h"
#include "screens/hero/HeroScenes.h"
#include "screens/hero/HeroSequences.h"
#include "screens/parts/hero/HeroPower.h"
#include "screens/parts/item/CostList.h"
#include "screens/progress/UIAchievementLocationInfo.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIActorAwakeningConditionInfo, labelDesc, labelProgress, locationInfo, switcherIsSatisfied, switcherHasToGrow)
METHODS(UIActorAwakeningConditionInfo, GrowFirst)
MEMBERS(UIActorAwakeningConditionListElem)
MEMBERS(UIActorAwakeningConditionList)
MEMBERS(HeroViewContextAwakening, labelDegree, labelGain, labelGoldCost, labelLevelUpGoldCost, listCondition, listMaterialCost,
        switcherCanOpenTemple, switcherCanLevelUp, switcherState)
METHODS(HeroViewContextAwakening, OnOpenTemple, OnLevelUp, OnBattle)

bool UIActorAwakeningConditionInfoSource::IsSatisfied() const {
    if (data) return data->IsSatisfied(Team());
    // Whoever has awakened once counts as grown, so grade and enchant level are looked at only on
    // the way to the first awakening.
    if (awkLevel > 0) return true;
    const Ptr<ActorSchema> hero = Team().FindActorByRaceType(actorRaceType);
    // The enchant limit belongs to the grade he has, so the grade must be checked as well. A hero
    // missing from the team fails.
    return hero && hero->grade >= ActorRows().GetActorMaxGrade() && hero->encLevel >= ActorRows().GetActorMaxEnchantLevel(hero->grade);
}

String UIActorAwakeningConditionInfo::Words() const {
    const auto& source = *Source();
    if (source.data) return ActorDescTool::BuildAwakeningCondDesc(*source.data);
    if (source.awkLevel > 0) return Localizer::LTFormat("code.uiactorawakeningconditioninfo.5", source.awkLevel);
    const int32_t grade = ActorRows().GetActorMaxGrade();
    return Localizer::LTFormat("code.uiactorawakeningconditioninfo.4", grade, ActorRows().GetActorMaxEnchantLevel(grade));
}

const AchievementData* UIActorAwakeningConditionInfoSource::Deed() const {
    // Null once the condition is met, which also takes the progress text and the location away in
    // OnRefresh.
    return data && !IsSatisfied() ? RowOf::Achievement(data->aid) : nullptr;
}

String UIActorAwakeningConditionInfo::Progress() const {
    const AchievementData* deed = Source()->Deed();
    const int32_t target = deed ? deed->GetTargetProgress() : 0;
    // A target of 5 with 3 done reads "3 / 5". A target of 1, or no open deed, leaves the label
    // empty, because the switch already tells done from not done.
    return target > 1 ? Format("{0:N0} / {1:N0}", AchievementContSchemaUtil::GetProgress(AchievementUtil::ValueOf(Team(), *deed)), target)
                      : String(Empty);
}

void UIActorAwakeningConditionInfo::OnRefresh() {
    if (!Source()) return;
    Write(labelDesc, Words());
    Write(labelProgress, Progress());
    const AchievementData* deed = Source()->Deed();
    if (locationInfo) locationInfo->SetSource(deed ? UIAchievementLocationInfoSource::FindLocation(*deed) : nullptr);
    Switch(switcherIsSatisfied, Source()->IsSatisfied());
    Switch(switcherHasToGrow, Source()->IsAboutGrowth() && !Source()->IsSatisfied());
}

void UIActorAwakeningConditionInfo::GrowFirst() {
    const Ptr<ActorSchema> hero = Team().FindActorByRaceType(Source()->actorRaceType);
    auto* page = ViewLoader::Instance().GetView<HeroView>(ViewType::HeroView);
    // Grade goes before enchanting, because the enchant limit is looked up by grade.
    if (hero && page) page->OpenTab(hero->grade < ActorRows().GetActorMaxGrade() ? "Evolution" : "Enchant");
}

void HeroViewContextAwakening::OnSelectedActor(const Ptr<ActorSchema>& hero) {
    // Taking the result out of the parameter keeps the popup from showing again at the next
    // selection. A battle that was not cleared is dropped here too, without a popup.
    if (const Ptr<BattleViewOutput> battle = std::exchange(Param()->awakeningBattle, nullptr); battle && battle->outWasCleared)
        UIAwakeningResultPopup::ShowStep(hero);
    Refresh();
}

/// In battle power, for whoever has come as far as it takes.
static int32_t GainOf(const ActorSchema& hero) {
    // Works on clones, so the real hero keeps his numbers. Both clones stand at the top grade and
    // enchant level and differ in one awakening level alone: powers of 10,000 and 10,800 give a
    // gain of 800.
    const Ptr<ActorSchema> ready = hero.Clone();
    ready->grade = ActorRows().GetActorMaxGrade();
    ready->encLevel = ActorRows().GetActorMaxEnchantLevel(ready->grade);
    const Ptr<ActorSchema> awake = ready->Clone();
    ++awake->awkLevel;
    return HeroPower::Of(*awake) - HeroPower::Of(*ready);
}

void HeroViewContextAwakening::Refresh() {
    const Ptr<ActorSchema> hero = Hero();
    const RaceData* race = hero ? hero->CachedRaceData() : nullptr;
    if (!race) return;
    const ActorAwakeningData* way = race->awakeningData.get();
    // A race without awakening data is treated like a hero at the top level. This test comes
    // first, so `way` is not null wherever isMax is false.
    const bool isMax = !way || hero->awkLevel >= ActorRows().maxAwakeningLevel;
    const bool isPaid = !isMax && way->CanLevelUpAwkLevelWithoutBattle(hero->awkLevel);
    // The order decides: a step that takes no battle shows "Paid" even if the temple is open.
    if (switcherState) switcherState->Switch(isMax ? "Max" : isPaid ? "Paid" : hero->isTempleOpened ? "Open" : "Closed");
    if (isMax) return;
    Write(labelDegree, Localizer::LTFormat("code.awakeningview.2", hero->awkLevel + 1));
    Write(labelGain, Localizer::LTFormat(isPaid || hero->isTempleOpened ? "ui.awaken.gain" : "ui.awaken.gainbybattle", GainOf(*hero)));

    List<Ptr<UIActorAwakeningConditionInfoSource>> conditions = Empty;
    const auto add = [&](const ActorAwakeningConditionData* data) {
        conditions.push_back(
            std::make_shared<UIActorAwakeningConditionInfoSource>(UIActorAwakeningConditionInfoSource{hero->awkLevel, hero->race, data}));
    };
    // The row without data stands for growth and heads the list.
    add(nullptr);
    // Indexed by the level he has now: level 0 reads the first entry, for the step to 1. Past the
    // end of the table the growth row stands alone.
    if (hero->awkLevel < int32_t(way->condsByLevel.size()))
        for (const auto& condition : way->condsByLevel[size_t(hero->awkLevel)]) add(condition.get());
    if (listCondition) listCondition->SetSourceList(conditions).Renew();

    const ActorAwakeningTempleData* temple = ActorRows().FindActorAwakeningTempleData(race->roleType);
    const GameResources costs = temple ? temple->MakeCosts(hero->race, hero->awkLevel) : GameResources(Empty);
    const bool canPay = GameResourceDataUtil::CanPayCosts(costs, Team(), Now());
    // An answer from ActorGrowth that tests true is a hindrance and turns the button off, as does
    // a price that cannot be paid.
    Switch(switcherCanOpenTemple, canPay && !ActorGrowth::ToOpenTemple(*hero, Team()));
    Switch(switcherCanLevelUp, canPay && isPaid && !ActorGrowth::ToLevelUpAwakening(*hero, Team()));
    ListCosts(listMaterialCost, costs);
    WriteGoldCost(labelGoldCost, costs);
    WriteGoldCost(labelLevelUpGoldCost, costs);
}

void HeroViewContextAwakening::OnOpenTemple() {
    if (const Ptr<ActorSchema> hero = Hero())
        OpenAwakeningTempleSequence::Run(hero->_id, {this, [role = hero->CachedRaceData()->roleType](bool done) {
            // Carries the role along by value, so the alert needs neither the hero nor the page.
            if (done) UIAwakeningOpenAlert::Show(role);
        }});
}

void HeroViewContextAwakening::OnLevelUp() {
    const Ptr<ActorSchema> hero = Hero();
    if (!hero) return;
    LevelUpActorAwakeningLevelSequence::Run(hero->_id, {this, [this, hero](bool done) {
        // The view may have gone by the time the answer comes.
        if (!done || !View()) return;
        // The effect ends later still, so its callback holds a Ref to the page and tests it again
        // before the popup.
        UIEffectLevelUpActorAwakeningLevel::Play(hero, [self = Ref<HeroViewContextAwakening>(this), hero] {
            if (self && self->View()) UIAwakeningResultPopup::ShowStep(hero);
        });
    }});
}

/// Its squad is chosen on a screen of its own.
void HeroViewContextAwakening::OnBattle() {
    if (const Ptr<ActorSchema> hero = Hero()) UIAwakeningEntryPopup::Show(hero, nullptr);
}

}  // namespace game
