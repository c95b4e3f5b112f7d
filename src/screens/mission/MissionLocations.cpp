// Missions, as places where things can be got.

#include <algorithm>
#include <climits>

#include "account/adventure/MissionSchemaUtil.h"
#include "account/modes/StageDescTool.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/GotchaRecords.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "screens/mission/ChosenMission.h"
#include "screens/parts/economy/Locations.h"
#include "screens/parts/mission/MissionViewParams.h"
#include "text/Localizer.h"
#include "ui/ViewType.h"

namespace game {
namespace {

// Two sources count: the rewards of the stage itself, and the gotchas attached to this degree. A
// degree without a stage row gives nothing, even if it has gotchas.
bool Gives(const MissionData& mission, int32_t degree, const LocationWish& wish) {
    const StageData* stage = RowOf::Stage(mission.GetStageIdByDegree(degree));
    if (!stage) return false;
    if (wish.IsIn(stage->rewardGens)) return true;
    // Null when the degree has no gotchas; single entries may be null too, so both are tested.
    const List<Ptr<GotchaData>>* gotchas = mission.gotchaDatasByDegree.At(degree);
    return gotchas && std::ranges::any_of(*gotchas, [&](const auto& gotcha) { return gotcha && wish.IsInGotcha(gotcha->gotchaId); });
}

/// The hardest open degree that the company is up to; without one the easiest of all.
int32_t BestDegree(const MissionData& mission, const LocationWish& wish) {
    const Ptr<MissionSchema> own = Team().GetMission(mission.missionType);
    const int32_t count = int32_t(mission.stageIdsByDegree.size());
    // Goes down from the fitting degree. If that is 4 and the wish is met at 2 and 6, the answer
    // is 2; if only at 6, this loop finds nothing and the next one returns 6. A mission the team
    // doesn't have starts at -1 and skips the loop.
    for (int32_t degree = own ? ChosenMission::FittingDegree(own) : -1; degree >= 0; --degree)
        if (Gives(mission, degree, wish)) return degree;
    for (int32_t degree = 0; degree < count; ++degree)
        if (Gives(mission, degree, wish)) return degree;
    // No degree gives it, and Find leaves the mission out.
    return -1;
}

void Find(const LocationWish& wish, LocationKind::Places& places) {
    if (wish.type != GameResourceType::Item) return;
    const int64_t now = Now();
    for (const MissionData* mission : StageRows().GetAllMissionDatas()) {
        if (MissionSetType(mission->setType) == MissionSetType::Event) {
            const auto range = PlanSchemaUtil::GetLastTimeRangeOfPlan(mission->plan.get(), now);
            // Start belongs to the range, end doesn't. Only events are tested for time here; other
            // missions are listed regardless, and Look tells whether they can be fought now.
            if (now < range.start || now >= range.end) continue;
        }
        const int32_t degree = BestDegree(*mission, wish);
        // One place for each mission at most, with the degree already chosen, so the same mission
        // doesn't fill the list with all its degrees.
        if (degree >= 0) LocationKind::Add(places, mission->missionType, degree);
    }
}

/// How many battles are left: the mission's own, or those that all of its set share.
void LookAtBattles(const MissionData& mission, const MissionSchema& own, LocationContext& context) {
    const int64_t now = Now();
    const TeamSchema& team = Team();
    const MissionSetData* setData = StageRows().FindMissionSetData(MissionSetType(mission.setType));
    const bool isShared = setData && setData->maxSetBattleCnt > 0;
    // A set without a shared limit never holds a mission back: the test for more than 0 below then
    // passes.
    int32_t leftOfSet = INT_MAX;
    if (isShared) {
        // The full number holds until the team has an entry for this set.
        leftOfSet = setData->maxSetBattleCnt;
        for (const auto& set : team.missionSets)
            if (set->setType == mission.setType) leftOfSet = TeamSchema::GetRemainedMissionSetBattleCnt(*set, now);
    }
    const int32_t left = TeamSchema::GetRemainedMissionBattleCnt(own, now, true);
    const bool isOn = mission.IsActiveMission(now) && leftOfSet > 0;
    // A mission without battles is still worth a visit while more can be charged. With 0 left and
    // 1 of 3 charges used, isActable is true but canGetNow is false. An exhausted set rules out
    // both, whatever the mission has left.
    context.isActable = isOn && (left > 0 || own.CalcChargeCnt(now) < mission.GetMaxChargeCnt());
    if (!context.isActable) context.whyNot = Localizer::LT("code.startmissionbattleutil.1");
    context.canGetNow = isOn && left > 0;
    // Outside its time the mission gets no desc here, and Look puts a general one in.
    if (mission.IsActiveMission(now))
        context.desc = isShared ? Localizer::LTFormat("ui.where.triesofall", leftOfSet, setData->maxSetBattleCnt)
                                : Localizer::LTFormat("ui.where.tries", left, mission.maxBattleCnt);
}

LocationContext Look(const UILocationInfoSource& place) {
    LocationContext context;
    const MissionData* mission = RowOf::Mission(place.id);
    // An id without a mission row yields the untouched context.
    if (!mission) return context;
    const auto type = MissionType(place.id);
    const auto set = MissionSetType(mission->setType);
    context.name = Format("{0}: {1}", StageDescTool::BuildMissionName(type), StageDescTool::BuildMissionDegree(type, place.degree));
    // Events need no unlocking of their own, so for them only the mission's lock counts.
    const UnlockId content = set == MissionSetType::Event    ? UnlockId::None
                             : set == MissionSetType::Advent ? UnlockId::AdventMission
                                                             : UnlockId::Mission;
    const bool isContentOpen = content == UnlockId::None || UnlockDescTool::IsUnlocked(int32_t(content));
    context.isUnlocked = isContentOpen && !MissionSchemaUtil::IsMissionLocked(type, Team());
    // The two locks are reported differently: closed content by its unlockId, a locked mission by
    // the quest that opens it. The content goes first, as the quest would mislead while the whole
    // mode is closed.
    if (!isContentOpen) context.unlockId = content;
    else if (!context.isUnlocked) context.whyNot = UnlockDescTool::BuildQuestLockNotice(mission->questName);
    const Ptr<MissionSchema> own = context.isUnlocked ? Team().GetMission(place.id) : nullptr;
    // True also without a mission of the team's own, so that a lock isn't reported as a degree
    // still to be reached. With an own degree of 3, place degree 3 is reached and 4 isn't, unless
    // all degrees are forced open.
    const bool isReached = !own || mission->forceUnlockAllDegrees || own->degree >= place.degree;
    if (own && isReached) LookAtBattles(*mission, *own, context);
    else if (own) context.whyNot = Localizer::LT("code.startmissionbattleutil.2");
    // Only fills a gap: the count of battles from LookAtBattles takes precedence.
    if (context.desc.empty())
        context.desc = Localizer::LT(!context.isUnlocked ? "code.uilocationinfo.21"
                                     : isReached         ? "code.uilocationinfo.20"
                                                         : "code.uilocationinfo.19");
    return context;
}

void Go(const UILocationInfoSource& place, const LocationCallback& callback) {
    // Needs an id that has a mission row, as the places from Find do; unlike Look it doesn't test
    // for one.
    const MissionData& mission = *RowOf::Mission(place.id);
    const auto set = MissionSetType(mission.setType);
    // Guests and events share a view that takes the degree as it is. The view for other missions
    // wants it split into a higher and a lower part.
    if (set == MissionSetType::Advent || set == MissionSetType::Event) {
        const auto param = std::make_shared<AdventMissionViewParam>();
        param->selectedMissionSetType = set;
        param->selectedMissionType = place.id;
        param->selectedDegree = place.degree;
        UILocationUtil::GoToView(ViewType::AdventMissionView, param, callback);
    } else {
        const auto param = std::make_shared<NormalMissionEntryViewParam>();
        param->missionSchema = Team().GetMission(place.id);
        // If the degree can't be split, both selections keep the defaults of the parameters.
        if (const auto degree = mission.GetHigherAndLowerDegree(place.degree)) {
            param->selectedHigherDegree = degree->higher;
            param->selectedLowerDegree = degree->lower;
        }
        UILocationUtil::GoToView(ViewType::NormalMissionEntryView, param, callback);
    }
}

// The functions above are local to this file, so this object is the only way by which others reach
// them.
const LocationKind missions(
    {.type = UILocationType::Mission, .order = 102, .sprite = "Main_Icon_Camp_Challenge", .find = Find, .look = Look, .go = Go});

}  // namespace
}  // namespace game
