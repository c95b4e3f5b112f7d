/*
 * Finds where a hero's own achievement can be worked on, says why the player can't go there yet,
 * and takes him there. FindLocation picks the place from the achievement's set and type; the panel
 * then answers its layout from that place and from WhyNot. CheckAndMoveToLocation asks WhyNot once
 * more and calls Go only when it gave null. That order is needed, because Go dereferences the lamp
 * or the mission that WhyNot has found to exist.
 */
#include "screens/progress/UIAchievementLocationInfo.h"

#include "account/adventure/MissionSchemaUtil.h"
#include "account/adventure/WorldMap.h"
#include "account/hero/ActorDescTool.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "account/team/SquadSchemaUtil.h"
#include "core/TimeUtil.h"
#include "data/AdventureRecords.h"
#include "data/MissionRecords.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "screens/adventure/AdventureContextHelper.h"
#include "screens/adventure/map/AdventureMapUtil.h"
#include "screens/adventure/map/UIAdventureEntryPopup.h"
#include "screens/adventure/quests/AdventureQuestNameHelper.h"
#include "screens/parts/mission/MissionViewParams.h"
#include "screens/parts/pvp/FlagPvpViewParam.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIAchievementLocationInfo, labelFormatters, switchers)
METHODS(UIAchievementLocationInfo, CheckAndMoveToLocation)

using Place = UIAchievementLocationType;

namespace {

const MissionData* MissionOf(const AchievementData& achievement) { return RowOf::Mission(achievement.cond->missionType); }

/// The lamp that is meant.
const WorldPointData* LampOf(const AchievementData& achievement) {
    return AdventureContextHelper::GetAreaWorldPoint(achievement.cond->areaId, achievement.cond->order);
}

// Null means nothing stands in the way. No lamp, a lamp without a battle quest and a quest that
// isn't open yet all give the same words; the daily battles are looked at only after that.
String WhyNoLamp(const AchievementData& achievement) {
    const WorldPointData* lamp = LampOf(achievement);
    const auto* battle = lamp ? AdventureQuestNameHelper::Instance().GetBattlePointInfoByPointUid(lamp->uid) : nullptr;
    if (!battle || !battle->quest || !AdventureMapUtil::IsNormalQuestOpen(*battle->quest)) return Localizer::LT("code.uilocationutil.1");
    const AdventureSchema& road = *Team().adventure;
    const Ptr<WorldPointSchema> own = road.GetWorldPoint(lamp->uid);
    // A lamp the team has no record of passes without a count, since the count is asked of that
    // record.
    const bool hasBattles = !own || WorldSchemaBaseUtil::GetRemainedDailyBattleCnt(road, *own, Now()) > 0;
    return hasBattles ? String() : Localizer::LT("code.uiachievementlocationinfo.5");
}

/// Of those who go there now. Without him no victory counts.
bool IsAlong(const AchievementData& achievement, int32_t firstSquad, int32_t lastSquad) {
    // One squad with the hero is enough, and both ends of the range are looked at. A squad that
    // doesn't exist is passed over. If the team has no such hero the loop is skipped and the
    // answer is true, so nobody is reminded to bring a hero he doesn't have.
    const Ptr<ActorSchema> hero = Team().FindActorByRaceType(achievement.cond->raceType);
    for (int32_t idx = firstSquad; hero && idx <= lastSquad; ++idx)
        if (const Ptr<SquadSchema> squad = Team().GetSquad(idx); squad && squad->FindSquadSlotByActorId(hero->_id)) return true;
    return !hero;
}

}  // namespace

Ptr<UIAchievementLocationInfoSource> UIAchievementLocationInfoSource::FindLocation(const AchievementData& achievement) {
    const auto place = std::make_shared<UIAchievementLocationInfoSource>();
    place->achievement = &achievement;
    const AchievementSetData* set = achievement.GetAchievementSetData();
    // An achievement of another set, or of none, keeps the type None, as does a challenge whose
    // type has no case below.
    if (!set || set->type != int32_t(AchievementSetType::ActorChallengeAchievement)) return place;
    switch (AchievementType(achievement.type)) {
        case AchievementType::AdventureClearCountForActor:
            place->type = Place::Adventure;
            break;
        case AchievementType::MissionClearCountForActor:
            place->type = Place::Mission;
            break;
        case AchievementType::NormalFlagPvpVictoryCountForActor:
            place->type = Place::FlagPvp;
            break;
        case AchievementType::GrandFlagPvpVictoryCountForActor:
            place->type = Place::GrandFlagPvp;
            break;
        default:
            break;
    }
    return place;
}

void UIAchievementLocationInfo::OnRefresh() {
    if (!Source()) return;
    const bool hasPlace = Source()->type != Place::None;
    // HasLocation and HasNotLocation share one comparison: the first holds when hasPlace is true,
    // the second when it is false. CanGoThere has to be answered before it, or it would hold just
    // where there is no place.
    const auto holds = [this, hasPlace](LabelFormatterConditionType condition) {
        if (condition == LabelFormatterConditionType::CanGoThere) return hasPlace && Source()->WhyNot().IsNull();
        return condition == LabelFormatterConditionType::Always || hasPlace == (condition == LabelFormatterConditionType::HasLocation);
    };
    AnswerLayout([](LabelFormatterValueType) { return FormatValue(); }, holds);
}

String UIAchievementLocationInfoSource::WhyNot() const {
    // Gives null for unlocked content, so its result can be returned as the answer of WhyNot.
    const auto unlocked = [](UnlockId content) {
        return UnlockDescTool::IsUnlocked(int32_t(content)) ? String() : UnlockDescTool::BuildLockNotice(int32_t(content));
    };
    switch (type) {
        case Place::Adventure:
            return WhyNoLamp(*achievement);
        case Place::FlagPvp:
            return unlocked(UnlockId::FlagPvpNormal);
        case Place::GrandFlagPvp:
            return unlocked(UnlockId::FlagPvpGrand);
        case Place::Mission: {
            const MissionData* mission = MissionOf(*achievement);
            // Only a mission with setType 0 is asked for its own lock. The lock on missions as a
            // whole is still told first, so a player held back by both hears of that one.
            const bool isLocked = mission && mission->setType == 0 && MissionSchemaUtil::IsMissionLocked(*mission, Team());
            if (const String why = unlocked(UnlockId::Mission); !why.IsNull()) return why;
            if (mission) return isLocked ? UnlockDescTool::BuildQuestLockNotice(mission->questName) : String();
            break;
        }
        case Place::None:
            break;
    }
    // Reached without a place, or when the missionType has no record. It must not be null, since
    // null would let Go run.
    return Localizer::LT("code.uiachievementlocationinfo.1");
}

void UIAchievementLocationInfoSource::Go() const {
    // Copies the pointer to the achievement, not this source, so a reminder that comes later
    // doesn't depend on the source still being there.
    const auto remind = [achievement = achievement](int32_t firstSquad, int32_t lastSquad) {
        if (!IsAlong(*achievement, firstSquad, lastSquad))
            UIAlert::Tell("ui.deed.notalong", ActorDescTool::GetActorName(achievement->cond->raceType));
    };
    // The default squads 0 and -1 make an empty range, so a view opened without squads brings no
    // reminder.
    const auto go = [remind](game::ViewType view, const Ptr<ViewParam>& param, int32_t firstSquad = 0, int32_t lastSquad = -1) {
        ViewLoader::Instance().PushAndRemoveCurViewWhenNextPush(view, param, nullptr, [=] {
            if (firstSquad <= lastSquad) remind(firstSquad, lastSquad);
        });
    };
    if (type == Place::Adventure) {
        UIAdventureEntryPopup::Show(Team().adventure->GetWorldPoint(LampOf(*achievement)->uid), nullptr);
        // No view is pushed here, so there is no callback to wait for and the reminder is called
        // directly.
        remind(SquadSchema::MainSquadIdx, SquadSchema::MainSquadIdx);
    } else if (type == Place::Mission) {
        const MissionData& mission = *MissionOf(*achievement);
        const int32_t degree = achievement->cond->degree;  // -1: any
        // Missions of a set have a view of their own. It gets the degree as it is, even -1, and no
        // squads, so no reminder follows.
        if (mission.setType != 0) {
            const auto param = std::make_shared<AdventMissionViewParam>();
            param->selectedMissionSetType = MissionSetType(mission.setType);
            param->selectedMissionType = mission.missionType;
            param->selectedDegree = degree;
            param->beginsWithWhatSuits = true;
            return go(ViewType::AdventMissionView, param);
        }
        const auto param = std::make_shared<NormalMissionEntryViewParam>();
        param->missionSchema = Team().GetMission(mission.missionType);
        // With degree -1, or one that has no higher and lower part, the param keeps its own
        // defaults.
        if (const auto place = mission.GetHigherAndLowerDegree(degree); degree >= 0 && place) {
            param->selectedHigherDegree = place->higher;
            param->selectedLowerDegree = place->lower;
        }
        // Where any step will do, the page chooses one. Others go to the first steps on stage alone than to those after them.
        ViewLoader::Instance().PushAndRemoveCurViewWhenNextPush(ViewType::NormalMissionEntryView, param, nullptr,
                                                                [remind, param, &mission] {
            // Read from the shared param inside the callback, not before the push, so a step that
            // the page has written there decides which squad is looked at. The mission is the
            // record itself, not a local that ends with Go.
            const int32_t chosen = mission.GetDegreeByHigherAndLower(param->selectedHigherDegree, param->selectedLowerDegree);
            const int32_t squad = SquadSchemaUtil::GetSquadIdxFromMissionTypeAndDegree(mission.missionType, chosen);
            remind(squad, squad);
        });
    } else {
        // Only the two flag places get here, because WhyNot has words for None and so keeps it
        // from Go.
        const auto param = std::make_shared<FlagPvpViewParam>();
        param->type = type == Place::FlagPvp ? FlagPvpType::Normal : FlagPvpType::Grand;
        if (type == Place::FlagPvp) go(ViewType::FlagPvpView, param, SquadSchema::FlagPvpAtk1SquadIdx, SquadSchema::FlagPvpAtk3SquadIdx);
        else go(ViewType::FlagPvpView, param, SquadSchema::FlagPvpGrandSquad1Idx, SquadSchema::FlagPvpGrandSquad3Idx);
    }
}

void UIAchievementLocationInfo::CheckAndMoveToLocation() {
    if (!Source()) return;
    // Asked anew at the press, since the answer may have changed after the last refresh, as when
    // the day's battles at a lamp are used up.
    if (const String whyNot = Source()->WhyNot(); !whyNot.IsNull()) return UIAlert::Show(whyNot);
    Source()->Go();
}

}  // namespace game
