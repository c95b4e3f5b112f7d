/*
 * Fills a list with the missions of the Normal set and leads from a chosen card to its entry
 * screen. On startup the list is filled first, because the timers set afterwards are hung on the
 * cards it has made. A choice passes the lock check, holds input while the card swells, and then
 * pushes the next view with its parameters. Cleanup gives back the input hold, the timers, the
 * textures and the background.
 */
#include "screens/mission/NormalMissionView.h"

#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "screens/mission/ChosenMission.h"
#include "screens/mission/MissionWidgets.h"
#include "screens/mission/StartMissionBattleUtil.h"
#include "showcase/ViewBackgroundManager.h"
#include "ui/Screen.h"
#include "ui/UIBlockerManager.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(NormalMissionView, missionList)
METHODS(NormalMissionView, OnSelectedMissionElem)

static const Screen<NormalMissionView> screen({.title = "code.uitopbar.13"});

void NormalMissionView::OnStartup() {
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    const MissionSetData* set = stages ? stages->FindMissionSetData(MissionSetType::Normal) : nullptr;
    if (!missionList || !set) return;
    List<Ptr<MissionSchema>> missions = Empty;
    for (const auto& mission : set->missionDatas) missions.push_back(Team().GetMission(mission->missionType));
    missionList->SetSourceList(missions).Renew();
    ViewBackgroundManager::Instance().ChangeBackground("Mission");
    WatchPlans();
}

/// Missions open and close while one looks at them.
void NormalMissionView::WatchPlans() {
    TimeEventSystem& events = TimeEventSystem::Attach(Object());
    // Names and timers start afresh here, so a second call leaves none behind for cards that are
    // gone.
    events.Clear();
    const List<UIMissionListElem*> elements = missionList->ContElems();
    for (size_t i = 0; i < elements.size(); ++i) {
        // Cards without a mission day today get no timer, since neither start nor end can change
        // them now.
        if (!elements[i] || !elements[i]->Source()->IsMissionDay(Now())) continue;
        const MissionData* data = MissionUtil::DataOf(*elements[i]->Source());
        // The timer may outlive the card, so it holds a Ref and asks it before each refresh.
        const auto refresh = [element = Ref<UIMissionListElem>(elements[i])](int64_t) {
            if (element) element->Refresh();
            return TimeEventOnTimeResult::KeepRunning;
        };
        // The index keeps the names apart: the first card gets MissionStart_0, the second
        // MissionStart_1.
        events.SetPlanStartTime(Format("MissionStart_{0}", i), TimeEventPriority::VeryHigh, data->plan).SetOnTime(refresh);
        events.SetPlanEndTime(Format("MissionEnd_{0}", i), TimeEventPriority::VeryHigh, data->plan).SetOnTime(refresh);
    }
}

void NormalMissionView::OnSelectedMissionElem(UIMissionListElem& element) {
    constexpr float UntilItOpens = 0.4f;  // the card is seen to be chosen
    if (!StartMissionBattleUtil::CheckMissionUnlocked(*element.Source(), true)) return;
    // Until the view is pushed a second tap would push it again, so input is held for the whole
    // wait.
    UIBlockerManager::HoldFor(*this);
    // Two passes of 0.4 / 2 = 0.2 seconds, up and back, fill the wait exactly.
    GetWorld().GetTweens().Scale(element.Object(), {1.04f, 1.04f, 1}, {.seconds = UntilItOpens / 2, .times = 2, .thereAndBack = true});
    // The mission is taken now, so the callback needs nothing from the card.
    GetWorld().GetTweens().After(this, UntilItOpens, [this, mission = element.Source()] {
        UIBlockerManager::ReleaseFor(*this);
        const auto param = std::make_shared<NormalMissionEntryViewParam>();
        param->missionSchema = mission;
        const TeamSaveData* saved = Session::Instance().TeamSaveData();
        // A mission never fought opens at the degree that fits the player; otherwise the
        // parameters keep their defaults.
        if (saved && !saved->HasFoughtNormalMission(mission->type))
            if (const auto suits = MissionUtil::DataOf(*mission)->GetHigherAndLowerDegree(ChosenMission::FittingDegree(mission))) {
                param->selectedHigherDegree = suits->higher;
                param->selectedLowerDegree = suits->lower;
            }
        ViewLoader::Instance().Push(ViewType::NormalMissionEntryView, param);
    });
}

void NormalMissionView::OnCleanup() {
    // The view can close before the wait is over, and then the callback can't be relied on to
    // release the hold.
    UIBlockerManager::ReleaseFor(*this);
    TimeEventSystem::Attach(Object()).Clear();
    MissionTypeTextureTable::Instance().UnloadAll();
    ViewBackgroundManager::Leave();
}

}  // namespace game
