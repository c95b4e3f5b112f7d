#include "screens/pvp/SurvivalPvpView.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/modes/SurvivalPvpDeals.h"
#include "account/modes/SurvivalPvpEntrySchemaUtil.h"
#include "account/team/ServerBulkDatas.h"
#include "account/team/Session.h"
#include "core/TimeEventSystem.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "data/MissionRecords.h"
#include "data/RankRecords.h"
#include "data/RecordLists.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "screens/progress/UIRewardPopup.h"
#include "screens/pvp/SurvivalPvpRun.h"
#include "screens/team/SquadViewParam.h"
#include "server/ApplyAnswer.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/SurvivalPvpRequests.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UISurvivalPvpEntryPopup, labelCycle, labelBonusScore, labelMaxCycleDesc, switcherIsContinued)
METHODS(UISurvivalPvpEntryPopup, IncreaseCycleCount, DecreaseCycleCount, StartBattle, Restart)
RECORD_IN(SurvivalPvpView, TopRankingConfig, root, labelRank, labelName)
MEMBERS(SurvivalPvpView, labelRank, labelBestScore, labelBestCycle, labelTodayAttrTag, labelRemainedActorNum, labelRemainedBattleCnt,
        labelAtkSquadBattlePower, switcherByState, switcherCanGetDailyReward, topRankingConfigs)
METHODS(SurvivalPvpView, MoveToSquadView, AssignTier, StartBattle, GetDailyReward, NextRankPage, PrevRankPage)

namespace {

const Screen<SurvivalPvpView> screen({.title = "code.uitopbar.51", .music = SoundCategory::SurvivalPvpView, .hasPurses = false});

const StageBalanceData& Stages() { return *BalanceManager::GetStageBalanceData(); }

}  // namespace

// ---- which door first ----

void UISurvivalPvpEntryPopup::Show(const SurvivalPvpEntrySchema& entry, int32_t remainedBattleCnt, Func<void(int32_t)> start,
                                   UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UISurvivalPvpEntryPopup>("Ui/Popup/SurvivalPvp/SurvivalPvpEntryPopup", std::move(callback));
    if (!popup) return;
    popup->_start = std::move(start);
    popup->_remainedBattleCnt = remainedBattleCnt;
    popup->_maxCycleCount = std::max(1, Stages().GetMaxSkipableCycle(entry.bestScore));
    Switch(popup->switcherIsContinued, entry.isBattleStarted);
    Write(popup->labelMaxCycleDesc, Localizer::LTFormat("code.uisurvivalpvpentrypopup.3", popup->_maxCycleCount));
    popup->Choose(popup->_maxCycleCount, "");
}
void UISurvivalPvpEntryPopup::Choose(int32_t cycle, const char* whyNot) {
    if (cycle < 1 || cycle > _maxCycleCount) return UIAlert::Show(Localizer::LT(whyNot));
    _curCycleCount = cycle;
    Write(labelCycle, Localizer::LTFormat("code.uibattlesurvivalpvp.3", cycle));
    Write(labelBonusScore, Localizer::LTFormat("code.uisurvivalpvpentrypopup.4", Stages().GetBonusScoreSkipableCycle(cycle)));
}
void UISurvivalPvpEntryPopup::StartBattle() {
    if (_start) _start(_curCycleCount);
    CloseWithResult(UIPopupResult::Close);
}
void UISurvivalPvpEntryPopup::Restart() {
    if (_remainedBattleCnt < 1) UIAlert::Show(Localizer::LT("code.uisurvivalpvpentrypopup.2"));
    else CloseWithResult(UIPopupResult::No);
}

// ---- coming in ----

void SurvivalPvpView::ResetPrivateVariables() {
    _myEntry = nullptr;
    _deadActorNum = _curRankPage = 0;
    _topRankTeamSchemas = Empty;
}
void SurvivalPvpView::OnStartup() {
    for (const auto& place : topRankingConfigs) Show(place->root, false);
    ViewBackgroundManager::Instance().ChangeBackground("SurvivalPvp");
    TimeEventSystem::Attach(Object())
        .SetPlanStartTime("resetReward", TimeEventPriority::VeryHigh, SurvivalPvpDeals::Rules().rewardResetPlan)
        .SetOnTime([this](int64_t) { return Enter(), TimeEventOnTimeResult::StopRunning; });
    Enter();
}
void SurvivalPvpView::OnCleanup() {
    TimeEventSystem::Attach(Object()).Clear();
    if (!ViewBackgroundManager::HasInstance()) return;
    ViewBackgroundManager::Instance().ClearActors();
    ViewBackgroundManager::Instance().ChangeBackground(Empty);
}

void SurvivalPvpView::Enter() {
    _myEntry = nullptr;
    InvalidateState();
    if (!SurvivalPvpDeals::HasSquads(Team()) || SurvivalPvpDeals::IsPreparing(Now())) return;
    AskServer<GameRequest::EnterSurvivalPvp>({}, [self = Ref<SurvivalPvpView>(this)](const auto& answer) {
        Team().SetupSurvivalPvpEntry(answer.entry);
        if (answer.hasPenalty) SurvivalPvpUtil::ShowPenaltyPopup(answer.newScore - answer.prevScore, nullptr);
        if (!self || !self->IsStarted()) return;
        self->_myEntry = answer.entry;
        self->_deadActorNum = answer.deadActorNum;
        self->InvalidateState();
        self->RequestTopRanking();
    });
}

void SurvivalPvpView::InvalidateState() {
    const bool hasTier = _myEntry && SurvivalPvpEntrySchemaUtil::IsActivelyAssignedTier(*_myEntry, Now());
    if (switcherByState)
        switcherByState->Switch(!SurvivalPvpDeals::HasSquads(Team())   ? "Squads"
                                : SurvivalPvpDeals::IsPreparing(Now()) ? "Preparing"
                                : !_myEntry                            ? "Entering"
                                : hasTier                              ? "Ready"
                                                                       : "NoTier");
    Switch(switcherCanGetDailyReward, _myEntry && _myEntry->rewardRank > 0);
    if (!hasTier) return;
    Write(labelRank, Localizer::LTFormat("code.survivalpvpview.5", _myEntry->rank));
    Write(labelBestScore, Format("{0:N0}", _myEntry->bestScore));
    Write(labelBestCycle, Format("{0}", std::max(1, _myEntry->bestCycle)));
    Write(labelTodayAttrTag, ActorDescTool::BuildRaceAttrTag(Stages().GetSurvivalPvpAttrTagByTime(Now())));
    const int32_t owned = int32_t(Team().actors.size());
    Write(labelRemainedActorNum, Localizer::LTFormat("code.survivalpvpview.2", owned - _deadActorNum, owned));
    Write(labelRemainedBattleCnt, Format("{0}/{1}", std::max(0, SurvivalPvpEntrySchemaUtil::GetRemainedBattleCnt(_myEntry.get(), Now())),
                                         SurvivalPvpDeals::Rules().maxBattleCnt));
    List<String> ids = Empty;
    for (const auto& slot : Team().GetSquad(SquadSchema::SurvivalPvpAtkSquadIdx)->slots)
        if (slot && Team().FindActor(slot->actorId)) ids.push_back(slot->actorId);
    Write(labelAtkSquadBattlePower, Format("{0:N0}", Team().CalcBattlePowerByActorIds(ids, int32_t(EquipPresetIdx::Pvp))));
}

void SurvivalPvpView::MoveToSquadView() {
    const auto param = std::make_shared<SquadViewParam>();
    param->initialSquadIdx = SquadSchema::SurvivalPvpAtkSquadIdx;
    param->allowZero = false;
    ViewLoader::Instance().Push(ViewType::SquadView, param);
}

void SurvivalPvpView::AssignTier() {
    GameRequest::AssignSurvivalPvpTier::Request({}, [self = Ref<SurvivalPvpView>(this)](GameResponseType type, const auto&) {
        if (type == GameResponseType::OK && self && self->IsStarted()) self->Enter();
        return type == GameResponseType::OK;
    });
}

void SurvivalPvpView::GetDailyReward() {
    AskServer<GameRequest::GetSurvivalPvpReward>({}, [self = Ref<SurvivalPvpView>(this), entry = _myEntry](const auto& answer) {
        ApplyAnswer(answer, SurvivalPvpDeals::TakeReward(*entry));
        UIRewardPopupUtil::ShowRewardPopupsInSequence(answer.rewards, nullptr);
        if (self && self->IsStarted()) self->InvalidateState();
    });
}

// ---- the way in ----

void SurvivalPvpView::StartBattle() {
    if (!_myEntry) return;
    const int32_t left = SurvivalPvpEntrySchemaUtil::GetRemainedBattleCnt(_myEntry.get(), Now());
    if (!_myEntry->isBattleStarted && left < 1) return UIAlert::Show(Localizer::LT("code.survivalpvpview.4"));
    const Ref<SurvivalPvpView> self(this);
    UISurvivalPvpEntryPopup::Show(
        *_myEntry, left,
        [self](int32_t cycle) {
            if (self) self->RequestBattle(false, cycle);
        },
        [self](UIPopupResult result) {
            if (self && (result == UIPopupResult::Yes || result == UIPopupResult::No)) self->RequestBattle(result == UIPopupResult::No, 1);
        });
}
void SurvivalPvpView::RequestBattle(bool restart, int32_t cycle) {
    AskServer<GameRequest::StartSurvivalPvpBattle>(
        {.restart = restart, .cycle = cycle}, [self = Ref<SurvivalPvpView>(this), restart, cycle](const auto& answer) {
            if (!self || !self->_myEntry) return;
            SurvivalPvpEntrySchema& entry = *self->_myEntry;
            if (restart || !entry.isBattleStarted) SurvivalPvpDeals::BeginRun(Team(), entry, cycle, GameClient::Instance().LastTimestamp());
            entry.attrTag = answer.attrTag;
            const auto run = std::make_shared<SurvivalPvpRun>();
            run->attrTag = entry.attrTag;
            run->exitCnt = entry.exitCnt;
            ViewLoader::Instance().Push(ViewType::BattleView, SurvivalPvpBattle::ParamOf(run));
        });
}

// ---- who got furthest ----

void SurvivalPvpView::RequestTopRanking() {
    constexpr int32_t Shown = 9;
    AskServer<GameRequest::GetSurvivalPvpTopRanking>(
        {.startRank = 1, .num = Shown}, [self = Ref<SurvivalPvpView>(this)](const auto& answer) {
            for (const auto& team : answer.teams)
                if (team) team->SetupServerBulkDatas({.actors = answer.actors});
            if (!self || !self->IsStarted()) return;
            self->_topRankTeamSchemas = Empty;
            for (const auto& row : answer.ranks)
                if (const Ptr<TeamSchema> team = FindRecord(answer.teams, &TeamSchema::_id, row->m))
                    self->_topRankTeamSchemas.push_back(team);
            self->RefreshTopRankingInfos();
        });
}
void SurvivalPvpView::TurnPage(int32_t by) {
    const int32_t places = int32_t(topRankingConfigs.size());
    const int32_t pages = places ? (int32_t(_topRankTeamSchemas.size()) + places - 1) / places : 0;
    if (pages == 0) return;
    _curRankPage = (_curRankPage + by + pages) % pages;
    RefreshTopRankingInfos();
}
void SurvivalPvpView::RefreshTopRankingInfos() {
    ViewBackgroundManager& stage = ViewBackgroundManager::Instance();
    stage.ClearActors();
    for (size_t i = 0; i < topRankingConfigs.size(); ++i) {
        const TopRankingConfig& place = *topRankingConfigs[i];
        const size_t rank = size_t(_curRankPage) * topRankingConfigs.size() + i;
        const Ptr<TeamSchema> team = _topRankTeamSchemas.ValueAt(int64_t(rank));
        const Ptr<ActorSchema> hero = team ? team->FindActor(team->repActorId) : nullptr;
        Show(place.root, hero != nullptr);
        if (!hero) continue;
        Write(place.labelRank, Localizer::LTFormat("code.survivalpvpview.5", int32_t(rank) + 1));
        if (place.labelName) place.labelName->SetPlainText(team->name);
        stage.CreateActor(int32_t(i), hero, false, TeamFlagType::None, 0);
    }
}

}  // namespace game
