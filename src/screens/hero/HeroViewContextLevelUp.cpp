/*
 * Pours experience potions into the selected hero, changing him and the team's items at once while
 * the server is told in batches. A held jar goes through UseOne and UseItems and its release
 * through UseItemEnd; the popup calls UseItems and UseItemEnd directly. The batch in unsent keeps
 * a copy of the hero from before its first potion, while prevActor and incExp cover just the
 * present hold. RequestLevelUpActor empties the batch and sends it, and TakeBack restores hero and
 * jars if the request fails.
 */
#include "screens/hero/HeroViewContextLevelUp.h"

#include <algorithm>

#include "account/economy/GameRequestUtil.h"
#include "account/hero/ActorGrowth.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "account/progress/AchievementProgressUpdater.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ExpRecords.h"
#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "screens/hero/HeroGrowthPopups.h"
#include "screens/hero/UIUseActorExpPotionPopup.h"
#include "screens/parts/hero/UIActorInfoDetailPopup.h"
#include "screens/social/UIMailBoxPopup.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/HeroRequests.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UIButtonVantorEvent.h"
#include "ui/UIProgressBarFiller.h"

namespace game {

MEMBERS(HeroViewContextLevelUp, listItem, infoActor, infoNextLevel, barExp, switcherCanLevelUp, switcherHasExpPotion)
METHODS(HeroViewContextLevelUp, OnShowUseActorExpPotionPopup, FindPotion)

static constexpr int32_t FirstPotion = 50000, LastPotion = 50099;

static const ExpTableData& Levels() { return *ActorRows().expTableData; }

// The batch is dropped here without being sent, so RequestLevelUpActor has to run before this if
// its uses are to reach the server.
void HeroViewContextLevelUp::ResetPrivateVariables() {
    hero = prevActor = nullptr;
    unsent = {};
    incExp = 0;
    levelUpDelay = 0;
    pause.End();
}

void HeroViewContextLevelUp::OnEnter() {
    RenewExpPotionList();
    HeroViewContext::OnEnter();
    // The subscription is keyed by this object, and OnExit removes it by the same key; otherwise
    // the callback would go on using the page after it was left.
    UIPopupBase::onShowPopup().Add(this, [this](UIPopupBase& popup) {
        if (dynamic_cast<UIMailBoxPopup*>(&popup)) RequestLevelUpActor();  // letters bring more of what is being used
    });
}
void HeroViewContextLevelUp::OnExit() {
    UIPopupBase::onShowPopup().RemoveAllOf(this);
    RequestLevelUpActor();
    if (listItem) listItem->Clear();
}

void HeroViewContextLevelUp::OnSelectedActor(const Ptr<ActorSchema>& chosen) {
    if (listItem && chosen != hero)  // a jar that one hand still holds was meant for the one before
        for (UIItemListElem* jar : listItem->ContElems())
            if (auto* button = jar->Object().Get<UIRepeatButtonVantorEvent>()) button->StopPressEvent();
    {
        const GameClient::Glance glance;  // whoever turns on to the next hero has seen what came of it
        // This must come before the new hero is stored, because the request takes its id from the
        // hero field. The other way round, one hero's potions would be sent under another's id.
        RequestLevelUpActor();
    }
    hero = chosen;
    prevActor = nullptr;
    incExp = 0;
    if (infoActor) infoActor->SetSource(hero, UIActorInfoParam::Own());
    if (barExp) barExp->Fill(*hero, UIProgressBarFiller::FillType::None, true);
    Refresh();
}

// ---- jars ----

void HeroViewContextLevelUp::RenewExpPotionList() {
    if (!listItem) return;
    List<Ptr<ItemSchema>> potions = Empty;
    // Kinds without an item row are passed over. A kind that the team doesn't own gets a made item
    // with count 0, so its jar is still listed, but disabled.
    for (int32_t type = FirstPotion; type <= LastPotion; ++type) {
        if (!RowOf::Item(type)) continue;
        const Ptr<ItemSchema> own = Team().FindItemByItemType(type);
        potions.push_back(own ? own : ItemSchemaUtil::CreateMaterial(type, 0));
    }
    listItem->postProcessor = [this](UIItemListElem& element) {
        // The condition is handed over as a function, so it can be asked again after each use; it
        // reads the hero of that moment and not the one the list was built for.
        element.SetTagActivator(
            "Disable", [this, potion = element.Source()] { return potion->count < 1 || !hero || hero->level >= hero->MaxLevel(); });
        auto& button = element.Object().GetOrAdd<UIRepeatButtonVantorEvent>();
        // The list is renewed many times, and an element that comes round again still has its old
        // handlers. Without clearing them one press would use several jars.
        button.onPress.Clear();
        button.onPressEnd.Clear();
        button.onPress.Add(this, [this, jar = Ref<UIItemListElem>(&element)](GameObject&) {
            if (jar) UseOne(*jar);
        });
        button.onPressEnd.Add(this, [this](GameObject&) { UseItemEnd(); });
    };
    listItem->SetSourceList(potions).Renew();
}

// One beat of a held button. The limits are tested before the use, to tell the player why nothing
// happens, and again after it, to end the press quietly. With one jar left, the beat uses it,
// finds count 0 and stops, so no further beat runs into the refusal.
void HeroViewContextLevelUp::UseOne(UIItemListElem& element) {
    constexpr float SeesTheLevel = 0.9f;  // and may let go
    if (!hero) return;
    auto* button = element.Object().Get<UIRepeatButtonVantorEvent>();
    const int32_t before = hero->level;
    if (const char* why = before >= hero->MaxLevel()    ? "ui.hero.nohigher"
                          : element.Source()->count < 1 ? "code.uiuseactorexppotionpopup.4"
                                                        : nullptr) {
        button->StopPressEvent();
        return UIAlert::Refuse(why);
    }
    UseItems(element.Source(), 1);
    if (element.Source()->count < 1 || hero->level >= hero->MaxLevel()) button->StopPressEvent();
    else if (hero->level > before) button->Rest(SeesTheLevel);
}

void HeroViewContextLevelUp::UseItems(const Ptr<ItemSchema>& potion, int32_t useCount) {
    if (!hero || potion->count < useCount || useCount < 1 || hero->level >= hero->MaxLevel()) return;
    // Two copies with different lifetimes: prevActor lasts until the release, unsent.before until
    // the batch is sent. Two short holds in a row therefore have two prevActors but may share one
    // batch, whose copy is from before the first.
    if (!prevActor) prevActor = hero->Clone();
    if (!unsent.before) unsent.before = hero->Clone();
    // Each use starts the wait again, so OnUpdate sends after the last of a series and not in the
    // middle of it.
    pause.BeginAnew();

    const Ptr<GameResourceData> used = GameResourceDataUtil::MakeMaterialCost(potion->type, useCount);
    const auto same = std::ranges::find_if(unsent.potions, [&](const auto& one) { return one->item->type == potion->type; });
    if (same == unsent.potions.end()) unsent.potions.push_back(used);
    else (*same)->item->count += useCount;

    // The deal gets a cost object of its own, because the one in the batch grows with later uses
    // of the same kind. Uses of 1, 1 and 3 make three deals but one batch entry of 5.
    const Deal deal = ActorGrowth::UsePotions(*hero, {GameResourceDataUtil::MakeMaterialCost(potion->type, useCount)});
    incExp += useCount * potion->CachedItemData()->expAmount;
    // Read before the deal is applied, since the burst and the bar below both need the level from
    // before this use.
    const int32_t oldLevel = hero->level;
    GameRequest::GameRequestUtil::ApplyGameResources(deal.cause, deal.costs, Team(), Now(), deal.actorIds);

    // Level-ups that come within 0.7 seconds of a burst get neither light nor sound. With rises at
    // 0, 0.5 and 0.8 seconds, the first and the third are seen and heard; OnUpdate counts the
    // delay down.
    if (hero->level > oldLevel && levelUpDelay <= 0) {
        constexpr float BetweenBursts = 0.7f;
        ViewBackgroundManager::Instance().AttachEffectToActor(hero->_id, "Effect/Common/Effect_Common_LevelUp_01");
        UISoundTable::PlaySound(UISoundType::HeroLevelUp);
        levelUpDelay = BetweenBursts;
    }
    if (barExp)
        barExp->Fill({.maxExp = Levels().CalcMaxExp(hero->level),
                      .newExp = hero->exp,
                      .newLevel = hero->level,
                      .oldLevel = oldLevel,
                      .maxLevel = hero->MaxLevel()});
}

/// The finger is lifted: what came of it is celebrated.
void HeroViewContextLevelUp::UseItemEnd() {
    // Emptying prevActor is what ends the hold: from then on OnUpdate may send and
    // OnAccountChanged may rebuild the jars. The values are taken out first, so a second call
    // finds nothing to celebrate.
    const Ptr<ActorSchema> before = std::exchange(prevActor, nullptr);
    const int32_t gained = std::exchange(incExp, 0);
    if (before && hero && hero->level > before->level) UIActorLevelUpPopup::Show(before, gained, nullptr);
    if (IsAwaitedByAchievement()) RequestLevelUpActor();
}

/// Something counts the jars, and has its number with those that the server doesn't know yet.
bool HeroViewContextLevelUp::IsAwaitedByAchievement() const {
    // All kinds are added together: 3 of one and 2 of another count as 5.
    int32_t used = 0;
    for (const auto& potion : unsent.potions) used += potion->item->count;
    if (used == 0) return false;
    const auto& all = AchievementRows().GetCachedSortedAchievementDatas();
    return std::ranges::any_of(all, [used](const AchievementData* one) {
        return one->type == int32_t(AchievementType::UsedExpPotionCount) && one->cond && used >= one->cond->count &&
               AchievementContSchemaUtil::IsInProgress(Team().FindAchievementValueById(one->aid), *one);
    });
}

// ---- the server ----

void HeroViewContextLevelUp::RequestLevelUpActor() {
    if (!hero || unsent.potions.empty()) return;
    // The batch is taken out before asking, so a potion used while the answer is awaited begins a
    // new batch with its own copy of the hero, and a second call sends nothing twice.
    const Uses uses = std::exchange(unsent, {});
    // Worked out from the copy, because the live hero has already been raised by these potions.
    const auto counts = ActorGrowth::UsePotions(*uses.before, uses.potions).counts;
    AskServer<GameRequest::LevelUpActor>({hero->_id, uses.potions}, [counts] {
        const auto now = AchievementProgressUpdaterParamMaker::MakeDefaultParam(Now());
        AchievementProgressUpdater::UpdateCmds(Team(), counts, now);
    }, [self = Ref(this), hero = hero, uses] {
        // The newer batch is undone first. If the failed one led from level 10 to 12 and the next
        // from 12 to 13, this order goes back to 12 and then to 10; the reverse would end at 12.
        // When another hero is shown by now, unsent belongs to him and is left alone.
        if (self && self->hero == hero) TakeBack(hero, std::exchange(self->unsent, {}));  // what was poured since then stood on it
        TakeBack(hero, uses);
    });
}

void HeroViewContextLevelUp::TakeBack(const Ptr<ActorSchema>& hero, const Uses& uses) {
    // A batch without a copy has no uses in it, which is the usual case for the newer one above.
    if (!uses.before) return;
    hero->level = uses.before->level;
    hero->exp = uses.before->exp;
    GameResources jars = Empty;
    for (const auto& potion : uses.potions)
        jars.push_back(GameResourceDataUtil::MakeMaterialReward(potion->item->type, potion->item->count));
    GameRequest::GameRequestUtil::ApplyGameResources(AnalyticsActionType::LevelUpActor, jars, Team(), Now());
}

// ---- what is seen ----

void HeroViewContextLevelUp::OnUpdate() {
    const float delta = GetWorld().Clock().delta;
    if (levelUpDelay > 0) levelUpDelay -= delta;
    const GameClient& client = GameClient::Instance();
    const bool canSend = !prevActor && !unsent.potions.empty() && client.IsConnected() && !client.HasAnyRequest();
    // The pause is asked only while sending is possible, so frames with a finger on a jar, a lost
    // connection or another request under way are not passed to it.
    if (!canSend || !pause.IsOver(delta)) return;
    const GameClient::Glance glance;  // he may pour on meanwhile
    RequestLevelUpActor();
}
void HeroViewContextLevelUp::OnAccountChanged() {
    if (!prevActor) RenewExpPotionList();  // a finger on a jar holds on to it
    Refresh();
}

void HeroViewContextLevelUp::Refresh() {
    if (!hero) return;
    if (listItem) {
        listItem->RefreshAllElems();
        Switch(switcherHasExpPotion, std::ranges::any_of(listItem->Sources(), [](const auto& jar) { return jar->count > 0; }));
    }
    if (infoActor) infoActor->Refresh();
    if (infoNextLevel) {
        const auto gains = std::make_shared<UIActorAbilityCompareInfoSource>();
        gains->compareActorSchema = hero;
        // The level is raised on a clone, since raising it on the hero would change the account. A
        // hero of level 12 is thus compared with himself at 13.
        gains->sourceActorSchema = hero->Clone();
        ++gains->sourceActorSchema->level;
        infoNextLevel->SetSource(gains);
    }
    if (switcherCanLevelUp) switcherCanLevelUp->Switch(hero->level < hero->MaxLevel());
}

void HeroViewContextLevelUp::RefreshByTutorialReward() {
    RenewExpPotionList();
    Refresh();
}

void HeroViewContextLevelUp::OnShowUseActorExpPotionPopup() {
    if (!hero) return;
    if (hero->level >= hero->MaxLevel()) return UIAlert::Refuse("ui.hero.nohigher");
    const auto& potions = listItem->Sources();
    // The popup opens on the first kind that is in stock: with counts 0, 0 and 4 it gets index 2.
    const auto first = std::ranges::find_if(potions, [](const auto& potion) { return potion->count > 0; });
    if (first == potions.end()) return UIAlert::Refuse("code.heroviewcontextlevelup.1");
    // After Ok, UseItemEnd has to follow UseItems just as a release does; without it prevActor
    // would stay set and OnUpdate would hold the batch back.
    UIUseActorExpPotionPopup::Show(hero, potions, int32_t(first - potions.begin()),
                                   [self = Ref<HeroViewContextLevelUp>(this)](const Ptr<ItemSchema>& potion, int32_t count) {
        if (self) self->UseItems(potion, count);
    }, [self = Ref<HeroViewContextLevelUp>(this)](UIPopupResult result) {
        if (self && result == UIPopupResult::Ok) self->UseItemEnd();
    });
}

void HeroViewContextLevelUp::FindPotion() {
    // Kinds with count 0 are listed too, so there is an entry to ask about even when every jar is
    // used up.
    if (listItem && !listItem->Sources().empty()) ShowPlacesOf(listItem->Sources()[0]->type);
}

}  // namespace game
