/*
 * Opens and runs the popups around a survival run: choosing the first door, the order of the tags,
 * a new rank, the reward for the last one, the table of rewards and the ranking. A static Show
 * creates the popup, gives up quietly if there is none, and fills it from the rules and the entry.
 * What the player decides goes back through the start function or the result with which the popup
 * closes. The reward and the ranking also ask the server, and write its answer into the player's
 * entry.
 */
#include "screens/pvp/SurvivalPvpPopups.h"

#include <algorithm>

#include "account/economy/AccountChanges.h"
#include "account/modes/SurvivalPvpDeals.h"
#include "account/modes/SurvivalPvpEntrySchemaUtil.h"
#include "account/team/ServerBulkDatas.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/TimeEventSystem.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "screens/parts/economy/GameResourceNotAppliablePopupUtil.h"
#include "screens/parts/economy/ViewCommonUtil.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "screens/parts/hero/UIActorRaceTagInfo.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "screens/rank/UIRankInfo.h"
#include "server/ApplyAnswer.h"
#include "server/AskServer.h"
#include "showcase/UIEffectUtil.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

MEMBERS(UISurvivalPvpEntryPopup, labelCycle, labelBonusScore, labelMaxCycleDesc, labelDefaultScore, doorArrows, listActor, switcherByMode,
        switcherCanRestart, switcherHasEarlierDoor, switcherHasLaterDoor)
METHODS(UISurvivalPvpEntryPopup, IncreaseCycleCount, DecreaseCycleCount, StartBattle, Restart)
MEMBERS(UISurvivalPvpAttrTagRotationInfoPopup, listTags)
MEMBERS(UISurvivalPvpNewRankPopup, labelDesc, switcherByState, switcherByDone, effectPath, effectRoot, assigningTime, assignedTime)
MEMBERS(UISurvivalPvpGetRewardPopup, myEntryInfo, labelMyRankRate, listReward)
METHODS(UISurvivalPvpGetRewardPopup, GetReward)
MEMBERS(UISurvivalPvpRewardPopup, listReward, listHigherRankReward)
MEMBERS(UISurvivalPvpRankingPopup, myEntryInfo, listEntries)

// ---- on the doorstep ----

void UISurvivalPvpEntryPopup::Show(Mode mode, const SurvivalPvpEntrySchema& entry, Func<void(int32_t)> start, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UISurvivalPvpEntryPopup>("Ui/Popup/SurvivalPvp/SurvivalPvpEntryPopup", std::move(callback));
    if (!popup) return;
    popup->_start = std::move(start);
    popup->_remainedBattleCnt = SurvivalPvpEntrySchemaUtil::GetRemainedBattleCnt(&entry, Now());
    // Never below 1, so there is a door to begin at even if the best score allows no skipping.
    popup->_maxCycleCount = std::max(1, StageRows().GetMaxSkipableCycle(entry.bestScore));
    if (popup->switcherByMode)
        popup->switcherByMode->Switch(mode == Mode::AssignTier    ? "AssignTier"
                                      : mode == Mode::StartBattle ? "StartBattle"
                                                                  : "ContinueBattle");
    Switch(popup->switcherCanRestart, popup->_remainedBattleCnt > 0);
    // The day's reset may come while the popup is open. The count is then set to the full number,
    // so Restart passes its check without the popup being opened anew. The handler keeps a bare
    // pointer to the popup, on whose own object the event hangs.
    TimeEventSystem::Attach(popup->Object())
        .SetPlanStartTime("NewRounds", TimeEventPriority::Medium, SurvivalPvpDeals::Rules().rewardResetPlan)
        .SetOnTime([popup](int64_t) {
        popup->_remainedBattleCnt = SurvivalPvpDeals::Rules().maxBattleCnt;
        Switch(popup->switcherCanRestart, true);
        return TimeEventOnTimeResult::KeepRunning;
    });
    // The defending squad for AssignTier, the attacking one otherwise. The entry goes along only
    // for an unfinished run, as its state matters to nobody else.
    const auto heroes = SurvivalPvpDeals::HeroesOf(
        Team(), mode == Mode::AssignTier ? SquadSchema::SurvivalPvpDefSquadIdx : SquadSchema::SurvivalPvpAtkSquadIdx,
        mode == Mode::ContinueBattle ? &entry : nullptr);
    List<Ptr<ActorSchema>> actors = Empty;
    for (const auto& hero : heroes) actors.push_back(hero.actor);
    if (popup->listActor) {
        // An element knows its actor but not whether he is still alive in the run, so he is looked
        // up among the heroes by pointer. They are captured by copy, because the list may call
        // this after Show has returned.
        popup->listActor->postProcessor = [heroes](UIActorListElem& element) {
            const auto who = std::ranges::find(heroes, element.Source(), [](const auto& hero) { return hero.actor; });
            element.SetTagActive("Dead", who != heroes.end() && !who->isAlive);
            element.SetParamOnly(UIActorInfoParam::Own(int32_t(EquipPresetIdx::Pvp)));
        };
        popup->listActor->SetSourceList(actors).Renew();
    }
    Write(popup->labelDefaultScore, Format("{0:N0}", StageRows().CalcSurvivalPvpDefaultScore(actors)));
    const bool hasChoice = popup->_maxCycleCount > 1;
    for (const auto& arrow : popup->doorArrows) game::Show(arrow, hasChoice);
    Write(popup->labelMaxCycleDesc,
          hasChoice ? Localizer::LTFormat("code.uisurvivalpvpentrypopup.3", popup->_maxCycleCount) : String(Empty));
    // Begins at the furthest door. It is within the range whatever the score, since the maximum is
    // at least 1, so nothing is refused here. It has to come after the maximum is set, and fills
    // the labels and arrows for the first time.
    popup->Choose(popup->_maxCycleCount, "");
}
// Both arrows and the first choice come through here. A door out of range leaves the old choice as
// it is and only says why: with a maximum of 3, going on from 3 asks for 4 and is refused, as is 0
// when going back from 1.
void UISurvivalPvpEntryPopup::Choose(int32_t cycle, const char* whyNot) {
    if (cycle < 1 || cycle > _maxCycleCount) return UIAlert::Refuse(whyNot);
    _curCycleCount = cycle;
    // At door 3 of 3 there is an earlier one but no later one; at 1 of 1 there is neither.
    Switch(switcherHasEarlierDoor, cycle > 1);
    Switch(switcherHasLaterDoor, cycle < _maxCycleCount);
    Write(labelCycle, Localizer::LTFormat("code.uibattlesurvivalpvp.3", cycle));
    const int32_t bonus = StageRows().GetBonusScoreSkipableCycle(cycle);
    Write(labelBonusScore, bonus > 0 ? Localizer::LTFormat("code.uisurvivalpvpentrypopup.4", bonus) : String(Empty));
}
void UISurvivalPvpEntryPopup::StartBattle() {
    // The door is told before the popup is closed, so whoever listens has it by the time the
    // result comes.
    if (_start) _start(_curCycleCount);
    CloseWithResult(UIPopupResult::Close);
}
// Gives up the old run by the result No alone; the start function isn't called here. The count is
// checked again on the press, and may have been renewed since the popup opened.
void UISurvivalPvpEntryPopup::Restart() {
    if (_remainedBattleCnt < 1) UIAlert::Refuse("code.uisurvivalpvpentrypopup.2");
    else CloseWithResult(UIPopupResult::No);
}

void UISurvivalPvpAttrTagRotationInfoPopup::Show() {
    auto* popup = UIPopupBase::Show<UISurvivalPvpAttrTagRotationInfoPopup>("Ui/Popup/SurvivalPvp/SurvivalPvpAttrTagRotationInfoPopup");
    if (!popup || !popup->listTags) return;
    List<Ptr<UIActorRaceTagInfoSource>> tags = Empty;
    // The order of the table is kept, as it is what the popup shows. Each tag must yield at least
    // one source, for the first is taken without a check.
    for (const int32_t tag : SurvivalPvpDeals::Rules().attrTable) tags.push_back(UIActorRaceTagInfoSource::Of(tag).front());
    // Today's tag is worked out anew whenever an element is processed, not remembered, so renewing
    // the list is enough to move the mark.
    popup->listTags->postProcessor = [](UIActorRaceTagListElem& element) {
        element.SetTagActive("Today", element.Source()->tag == StageRows().GetSurvivalPvpAttrTagByTime(Now()));
    };
    popup->listTags->SetSourceList(tags).Renew();
    AccountChanges::Instance().Told.Add(popup, [popup](uint32_t) { popup->listTags->Renew(); });  // midnight, too
}

// ---- a place ----

void UISurvivalPvpNewRankPopup::Show(int32_t rank, Mode mode, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UISurvivalPvpNewRankPopup>("Ui/Popup/SurvivalPvp/SurvivalPvpNewRankPopup", std::move(callback));
    if (!popup) return;
    // A rank below 1 gets the text without a number in either mode.
    Write(popup->labelDesc, rank < 1                   ? Localizer::LT("ui.survival.best")  // nobody is told a place that he doesn't have
                            : mode == Mode::AssignTier ? Localizer::LTFormat("code.uisurvivalpvpnewrankpopup.1", rank)
                                                       : Localizer::LTFormat("code.uisurvivalpvpnewrankpopup.2", rank));
    popup->GetWorld().Start(*popup, popup->Run());
}
// Runs on unscaled time, so a changed game speed doesn't stretch it. With the default times it
// shows Assigning for 1 second and Assigned for 0.8, and after 1.8 seconds sets _done. Until then
// CheckWhenClose answers false.
Routine UISurvivalPvpNewRankPopup::Run() {
    _done = false;
    Switch(switcherByDone, false);
    if (switcherByState) switcherByState->Switch("Assigning");
    co_await UnscaledSeconds(assigningTime);
    if (switcherByState) switcherByState->Switch("Assigned");
    if (effectRoot && !effectPath.empty()) UIEffectUtil::AttachEffect(effectPath, *effectRoot, effectRoot->Layer());
    UISoundTable::PlaySound(UISoundType::Reward);
    co_await UnscaledSeconds(assignedTime);
    Switch(switcherByDone, true);
    _done = true;
}

// ---- rewards ----

void UISurvivalPvpGetRewardPopup::Show(const Ptr<SurvivalPvpEntrySchema>& entry, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UISurvivalPvpGetRewardPopup>("Ui/Popup/SurvivalPvp/SurvivalPvpGetRewardPopup", std::move(callback));
    if (!popup) return;
    popup->_myEntrySchema = entry;
    // A copy, because the entry's rank has to be replaced by the one that the reward is for. The
    // entry itself keeps its present rank.
    const auto then = std::make_shared<SurvivalPvpEntrySchema>(*entry);
    then->rank = entry->rewardRank;
    if (popup->myEntryInfo) popup->myEntryInfo->SetSource(then);
    Write(popup->labelMyRankRate, UIRankingPopupBase::OwnPlace(entry->rewardRank, entry->rewardTotalRank));
    if (popup->listReward) popup->listReward->SetSourceList(popup->Rewards()).Renew();
}
// Both the list on show and the check for bag space come from here, so they speak of the same
// things. The entry must have been set by Show before.
GameResources UISurvivalPvpGetRewardPopup::Rewards() const {
    return StageRows().MakeSurvivalPvpRewards(0, _myEntrySchema->rewardRank, _myEntrySchema->rewardTotalRank);
}
void UISurvivalPvpGetRewardPopup::GetReward() {
    // Without enough space the server isn't asked at all, and the reward stays to be taken later.
    if (GameResources tooMuch; !ViewCommonUtil::CheckBagSpace(Rewards(), tooMuch)) return GameResourceNotAppliablePopupUtil::Show(tooMuch);
    // The answer is applied to the account whether or not the popup still stands; self is checked
    // only for closing it. The result Yes waits until the reward popups have been gone through.
    AskServer<GameRequest::GetSurvivalPvpReward>({}, [self = Ref<UISurvivalPvpGetRewardPopup>(this)](const auto& answer) {
        ApplyAnswer(answer, SurvivalPvpDeals::TakeReward(*Team().survivalPvpEntry));  // midnight has brought another one
        UIRewardPopupUtil::ShowRewardPopupsInSequence(answer.rewards, [self] {
            if (self) self->CloseWithResult(UIPopupResult::Yes);
        });
    });
}

void UISurvivalPvpRewardPopup::Show(int32_t rank, int32_t totalRank) {
    auto* popup = UIPopupBase::Show<UISurvivalPvpRewardPopup>("Ui/Popup/SurvivalPvp/SurvivalPvpRewardPopup");
    if (!popup) return;
    const SurvivalPvpData& rules = SurvivalPvpDeals::Rules();
    // Both lists get the same rank and total, but a table of their own from the rules.
    if (popup->listReward) popup->listReward->ShowFor(rules.rankRewardDatas, rank, totalRank);
    if (popup->listHigherRankReward) popup->listHigherRankReward->ShowFor(rules.higherRankRewardDatas, rank, totalRank);
}

// ---- who stands where ----

void UISurvivalPvpRankingPopup::Show(const Ptr<SurvivalPvpEntrySchema>& entry, int32_t prevRank) {
    auto* popup = UIPopupBase::Show<UISurvivalPvpRankingPopup>("Ui/Popup/SurvivalPvp/SurvivalPvpRankingPopup");
    if (!popup) return;
    // Shared with the caller, not copied: ShowEntries writes a newer rank into it. It is used
    // there without a check, so it has to be set before a tab can ask for a page.
    popup->_myEntrySchema = entry;
    popup->_prevRank = prevRank;
    if (!popup->rankTab) return;
    const bool hasPlace = entry->rank > 0;  // nobody stands around one who has none
    // With no rank the tab Near is hidden and Top is opened instead.
    if (const auto* around = popup->rankTab->GetTabConfigBySource("Near")) game::Show(around->gameObject, hasPlace);
    popup->rankTab->Init(hasPlace ? "Near" : "Top");
}
// The place isn't sent to the server. It is carried along and handed to Arrived with the page.
void UISurvivalPvpRankingPopup::RequestPage(bool isTop, int32_t page, int32_t place) {
    AskServer<GameRequest::GetSurvivalPvpRankingPaged>(
        this, {isTop, page}, [this, place](const Ptr<GameRequest::GetSurvivalPvpRankingPaged::ResponseData>& answer) {
        // The teams come without their heroes and guild, which lie in lists of their own in the
        // answer. They are joined here, before the rows can be drawn; gaps among the teams are
        // skipped.
        for (const auto& team : answer->entryTeams) {
            if (!team) continue;
            team->SetupServerBulkDatas({.actors = answer->entryRepActors});
            team->guild = FindRecord(answer->entryGuilds, &GuildSchema::_id, team->guildId.View());
        }
        // The function that draws the rows holds the answer too, so the page's data live as long
        // as it may be called.
        Arrived(place, PageOf(*answer, [this, answer] { ShowEntries(*answer); }));
    }, Again());
}
void UISurvivalPvpRankingPopup::RequestTrend(int32_t place) {
    // The popup may be gone when this answer arrives, hence the check of self.
    AskServer<GameRequest::GetSurvivalPvpRankingTrend>({}, [self = Ref<UISurvivalPvpRankingPopup>(this), place](const auto& answer) {
        if (self) self->TrendArrived(place, answer.trendRanks);
    }, Again());
}
// The trend begins where the current period between two reward resets began.
int64_t UISurvivalPvpRankingPopup::TrendStart() const {
    return PlanSchemaUtil::GetPeriodStart(SurvivalPvpDeals::Rules().rewardResetPlan, Now());
}
void UISurvivalPvpRankingPopup::ShowEntries(const GameRequest::GetSurvivalPvpRankingPaged::ResponseData& page) {
    const Ptr<TeamSchema>& own = Session::Instance().TeamPtr();
    // An answer without a rank leaves the known one standing. This comes first, because the
    // player's own line and ShowOwnPlace below read the rank from the entry.
    if (page.myRank > 0) _myEntrySchema->rank = page.myRank;  // others have played since
    if (myEntryInfo) myEntryInfo->SetSource(_myEntrySchema, std::make_shared<UISurvivalPvpEntryInfoParam>(own, page.totalRank, _prevRank));
    ShowOwnPlace(_myEntrySchema->rank, page.totalRank, page.pageEntries.empty());
    ShowRows<UISurvivalPvpEntryInfoParam>(listEntries, page);
}

}  // namespace game
