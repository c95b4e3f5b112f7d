#include "screens/mission/ExpeditionView.h"

#include <algorithm>

#include "account/adventure/ExpeditionUtil.h"
#include "account/adventure/MissionSchemaUtil.h"
#include "account/modes/StageDescTool.h"
#include "account/team/Session.h"
#include "core/TimeEventSystem.h"
#include "core/TimeUtil.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/camp/Rozo.h"
#include "screens/guide/NotifierManager.h"
#include "screens/mission/ExpeditionSequences.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIExpeditionListElem, labelDesc, labelDegree, labelTime, labelEnergy, textureLeader, rootLeader, switcherIsStarted)
METHODS(UIExpeditionListElem, ClickStartExpedition)
MEMBERS(UIExpeditionList)
MEMBERS(ExpeditionView, tabMode, listStarted, listReady, labelBack, labelBackDesc, switcherIsBack, switcherHasMoreBack, switcherHasStarted,
        switcherHasReady)
METHODS(ExpeditionView, ChangeTab, ClickComplete, ClickCompleteAll, ClickStartAllExpedition)

namespace {

const Screen<ExpeditionView> screen({.title = "code.uitopbar.54"});

TeamSchema& Team() { return Session::Instance().Team(); }
int64_t Now() { return TimeUtil::GetCurrentServerTick(); }

String NameOf(const ExpeditionSchema& expedition) {
    const MissionData& mission = *expedition.GetCachedMissionData();
    const String name = StageDescTool::BuildMissionName(MissionType(mission.missionType));
    const int32_t squad = ExpeditionSchemaUtil::GetMissionSquadNum(expedition.uid);
    return mission.useMultiSquad ? Localizer::LTFormat("code.uiexpeditioninfo.11", name, squad) : name;
}
String DegreeOf(const ExpeditionSchema& expedition) {
    return StageDescTool::BuildMissionDegree(MissionType(expedition.GetCachedMissionData()->missionType), expedition.degree);
}

/// Who goes, or went.
List<Ptr<ActorSchema>> HeroesOf(const ExpeditionSchema& expedition) {
    List<String> ids = expedition.curActorIds;
    if (expedition.endTime == 0) {
        ids = Empty;
        if (const auto squad = Team().GetSquad(ExpeditionUtil::GetSquadIdx(expedition)))
            for (const auto& slot : squad->slots)
                if (slot) ids.push_back(slot->actorId);
    }
    List<Ptr<ActorSchema>> heroes = Empty;
    for (const String& id : ids)
        if (const auto hero = Team().FindActor(id)) heroes.push_back(hero);
    return heroes;
}

}  // namespace

// ---- a squad ----

void UIExpeditionListElem::OnRefresh() {
    if (!Source()) return;
    const ExpeditionSchema& expedition = *Source();
    const int64_t now = Now();
    const bool isStarted = expedition.endTime != 0;
    switcherIsStarted->Switch(isStarted);
    labelDesc->SetText(NameOf(expedition));
    const int32_t battles = isStarted ? expedition.repeatCnt : ExpeditionUtil::GetRepeatCnt(Team(), expedition, now);
    const String span = TimeFormatter::GetSpecifiedTimeString(ExpeditionUtil::GetDuration(expedition, battles), 2);
    labelDegree->SetText(isStarted ? DegreeOf(expedition) : Format("{0}, {1}", DegreeOf(expedition), span));
    labelEnergy->SetText(FormatValue(ExpeditionUtil::GetExpeditionEnergyCost(Team(), expedition, now)).Text("N0"));
    const auto heroes = HeroesOf(expedition);
    if (!heroes.empty()) textureLeader->SetPicture(PortraitTable::Instance().GetTexture(heroes[0]->race, heroes[0]->costume));
    RefreshTime(now);
}

void UIExpeditionListElem::RefreshTime(int64_t now) {
    constexpr float Way = 300;  // from the road's end to home
    const ExpeditionSchema& expedition = *Source();
    if (expedition.endTime == 0) return;
    const int64_t left = std::max<int64_t>(0, expedition.endTime - now),
                  all = std::max<int64_t>(1, expedition.endTime - expedition.startTime);
    labelTime->SetText(TimeFormatter::GetRemainTimeString(left));
    const Vec3 place = rootLeader->LocalPosition();
    rootLeader->SetLocalPosition({-Way / 2 + Way * float(double(left) / double(all)), place.y, place.z});
}

void UIExpeditionListElem::ClickStartExpedition() {
    if (Source() && onStartExpedition) onStartExpedition(*Source());
}

// ---- the screen ----

void ExpeditionView::OnStartup() {
    shownBack = 0;
    ViewBackgroundManager::Instance().ChangeBackground("Expedition", [self = Ref<ExpeditionView>(this)] {
        if (self) self->ShowBack();
    });
    const int64_t uid = std::exchange(Param()->startupExpeditionUid, 0);
    const auto kind = ExpeditionSchemaUtil::GetExpeditionType(int32_t(uid));
    tabMode->Init(kind == ExpeditionType::NormalMission   ? "NormalMission"
                  : kind == ExpeditionType::AdventMission ? "AdventMission"
                                                          : "All");
}

void ExpeditionView::OnCleanup() {
    TimeEventSystem::Attach(Object()).Clear();
    ViewBackgroundManager::Instance().ClearActors();
    ViewBackgroundManager::Instance().ChangeBackground(Empty);
}

void ExpeditionView::ChangeTab(const String& tabName) {
    const int64_t now = Now();
    List<Ptr<ExpeditionSchema>> started = Empty, ready = Empty;
    back = Empty;
    for (const ExpeditionType type : {ExpeditionType::NormalMission, ExpeditionType::AdventMission})
        for (const auto& expedition : ExpeditionUtil::FindExpeditions(Team(), type, now)) {
            const ExpeditionState state = ExpeditionUtil::GetExpeditionState(Team(), *expedition, now);
            if (state == ExpeditionState::WaitComplete) back.push_back(expedition);  // whatever tab is open
            else if (tabName == "All" || (tabName == "NormalMission") == (type == ExpeditionType::NormalMission))
                (state == ExpeditionState::Started ? started : ready).push_back(expedition);
        }
    std::ranges::sort(started, {}, [](const auto& expedition) { return expedition->endTime; });

    listReady->postProcessor = [this](UIExpeditionListElem& elem) {
        elem.onStartExpedition = [this](ExpeditionSchema& expedition) { Start({std::make_shared<ExpeditionSchema>(expedition)}); };
    };
    listStarted->SetSourceList(started).Renew();
    listReady->SetSourceList(ready).Renew();
    switcherHasStarted->Switch(!started.empty());
    switcherHasReady->Switch(!ready.empty());
    ShowBack();
    WatchTimes();
}

void ExpeditionView::Renew() {
    ChangeTab(tabMode->Source());
    NotifierManager::Instance().InvalidateAll();
}

/// The first who came back stand on the stage.
void ExpeditionView::ShowBack() {
    switcherIsBack->Switch(!back.empty());
    switcherHasMoreBack->Switch(back.size() > 1);
    if (!back.empty()) {
        labelBack->SetText(Localizer::LT("ui.expedition.back"));
        labelBackDesc->SetText(Localizer::LTFormat("ui.expedition.after", NameOf(*back[0]), DegreeOf(*back[0]), back[0]->repeatCnt));
    }
    ViewBackgroundManager& stage = ViewBackgroundManager::Instance();
    const int32_t wanted = back.empty() ? -1 : back[0]->uid;
    if (!stage.Current() || shownBack == wanted) return;
    shownBack = wanted;
    stage.ClearActors();
    const auto place = [&stage](int32_t spot, const Ptr<ActorSchema>& who) {
        stage.CreateActor(spot, who, false, TeamFlagType::None, int32_t(EquipPresetIdx::Default));
    };
    if (back.empty()) return place(1, RozoAndPetUtil::CreateRozoActorSchema());
    constexpr int32_t Places = 3;
    const auto heroes = HeroesOf(*back[0]);
    for (int32_t i = 0; i < std::min(Places, int32_t(heroes.size())); ++i) place(i + 1, heroes[size_t(i)]);
}

void ExpeditionView::WatchTimes() {
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    times.Clear();
    const List<UIExpeditionListElem*> rows = listStarted->ContElems();
    for (size_t i = 0; i < rows.size(); ++i)
        times
            .SetTimeout(Format("RemainedExpeditionCompleteTime_{0}", rows[i]->Source()->uid), TimeEventPriority::High,
                        std::max<int64_t>(1, rows[i]->Source()->endTime + 1 - Now()))
            .SetOnUpdate([row = Ref<UIExpeditionListElem>(rows[i])](int64_t) {
                if (row) row->RefreshTime(Now());
            })
            .SetOnTime([this](int64_t) {
                Renew();
                return TimeEventOnTimeResult::StopRunning;
            });
    // New battles open new roads.
    const auto* set = BalanceManager::GetStageBalanceData()->FindMissionSetData(MissionSetType::Normal);
    times.SetPlanStartTime("NewBattles", TimeEventPriority::Medium, set->resetSetBattleCntPlan).SetOnTime([this](int64_t) {
        Renew();
        return TimeEventOnTimeResult::StopRunning;
    });
}

// ---- the buttons ----

void ExpeditionView::Start(const List<Ptr<ExpeditionSchema>>& expeditions) {
    StartExpeditionSequence::Run(expeditions, {this, [this](bool isStarted) {
                                                   if (!isStarted) return;
                                                   UIAlert::Show(Localizer::LT("code.expeditionviewcontextexpeditionlist.2"));
                                                   Renew();
                                               }});
}
void ExpeditionView::ClickStartAllExpedition() {
    if (StartExpeditionSequence::Startable(listReady->Sources()).empty())
        return UIAlert::Show(Localizer::LT("code.expeditionviewcontextexpeditionlist.5"));
    Start(listReady->Sources());
}

void ExpeditionView::Collect(const List<Ptr<ExpeditionSchema>>& expeditions) {
    GetExpeditionRewardSequence::Run(expeditions, {this, [this](bool) { Renew(); }});
}
void ExpeditionView::ClickComplete() {
    if (!back.empty()) Collect({back[0]});
}
void ExpeditionView::ClickCompleteAll() { Collect(back); }

}  // namespace game
