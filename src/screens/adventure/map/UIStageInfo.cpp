/*
 * Fills the panel about one stage before the battle: the foes on their places, the rewards, the
 * star objectives, the energy cost and the lowest level. OnRefresh runs the three Show methods in
 * turn, and each reads the stage from Source(). The UIStageInfoParam may be missing: then the
 * stage doesn't count as told again, no reward boost is applied and the cost is asked for point 0.
 * A touch on a foe writes into labelAbout, and that text lasts until the next refresh.
 */
#include "screens/adventure/map/UIStageInfo.h"

#include <algorithm>

#include "account/adventure/AdventureBattle.h"
#include "account/adventure/AdventureMainSystem.h"
#include "account/hero/ActorDescTool.h"
#include "account/inn/RozoSupportBuffUtil.h"
#include "account/modes/StageRank.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/CommonRecords.h"
#include "data/RewardRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/record/Copy.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UILabel.h"
#include "screens/adventure/map/NextLamp.h"
#include "screens/mission/StartMissionBattleUtil.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

RECORD_IN(UIStageInfo, Foe, root, model, labelName, labelLevel)
MEMBERS(UIStageInfo, foes, labelAbout, labelLevel, labelEnergyCost, labelEnergyEach, rewardGenList, prizeList, rewardRoot, prizeForAll,
        rankObjectiveList, specialRankObjectiveList, objectivesSheet, rankObjectiveListContainsVictoryObjective)
METHODS(UIStageInfo, ToggleObjectives)

List<Ptr<RewardGenData>> UIStageInfo::ConvertRewardGenList(const List<Ptr<RewardGenData>>& rewardGens) {
    // Other kinds are dropped, the rest keep their order. The result holds the same records as the
    // input, so clone one before changing it.
    static constexpr GameResourceType shown[] = {GameResourceType::Gold, GameResourceType::Crystal, GameResourceType::Actor,
                                                 GameResourceType::Item, GameResourceType::Gotcha};
    List<Ptr<RewardGenData>> converted = Empty;
    for (const Ptr<RewardGenData>& gen : rewardGens)
        if (std::ranges::find(shown, GameResourceType(gen->type)) != std::end(shown)) converted.push_back(gen);
    return converted;
}

/// Each kind once before any a second time, bosses in front.
List<const SpawnUnitData*> UIStageInfo::WhoWaits(const StageData& stage, size_t places) {
    // Raw pointers into the stage's own units, good for as long as the stage keeps them.
    List<const SpawnUnitData*> kinds = Empty;
    const auto add = [&](const List<Ptr<SpawnUnitData>>& units) {
        for (const Ptr<SpawnUnitData>& unit : units)
            if (std::ranges::none_of(kinds, [&](const SpawnUnitData* other) { return other->raceType == unit->raceType; }))
                kinds.push_back(unit.get());
    };
    add(stage.bosses);
    // From this index on stand ordinary enemies; one whose race a boss already has was not added.
    const size_t bosses = kinds.size();
    add(stage.enemies);
    if (kinds.size() > places) kinds.resize(places);
    // If a place is free, the first ordinary kind is put in once more, next to itself: boss A,
    // enemies B and C and five places give A, B, B, C. One is added, however many places stay
    // empty; with bosses alone or a full row nothing is doubled.
    if (kinds.size() > bosses && kinds.size() < places) kinds.insert(kinds.begin() + int64_t(bosses), kinds[bosses]);
    return kinds;
}

void UIStageInfo::ShowFoes() {
    const List<const SpawnUnitData*> who = WhoWaits(*Source(), foes.size());
    for (size_t i = 0; i < foes.size(); ++i) {
        const Foe& foe = *foes[i];
        const SpawnUnitData* unit = i < who.size() ? who[i] : nullptr;
        Show(foe.root, unit != nullptr);
        if (!unit) continue;
        if (UICollider* touched = foe.root->Get<UICollider>()) {
            // Each refresh comes through here again; without this, one touch would run several
            // handlers. The new one holds the race by value and needs no unit later.
            touched->Clicked.RemoveAllOf(this);
            touched->Clicked.Add(this, [this, race = unit->raceType] { Write(labelAbout, ActorDescTool::BuildActorDesc(race)); });
        }
        if (foe.model) {
            foe.model->SetActorRaceType(unit->raceType, unit->costumeType).Refresh();
            foe.model->SetColor({0.84f, 0.74f, 0.78f, 1});  // they stand in the dark
        }
        if (foe.labelName) foe.labelName->SetText(ActorDescTool::GetActorName(unit->raceType));
        if (foe.labelLevel && unit->level) foe.labelLevel->SetText(Format(Localizer::LT("ui.missionentry.level"), unit->level->y));
    }
}

/// A story that is told again is fought for its own sake.
bool UIStageInfo::IsToldAgain() const {
    const auto* about = static_cast<const UIStageInfoParam*>(Param().get());
    return about && about->pointUid != 0 && AdventureMainSystem::HasInstance() &&
           AdventureBattle::IsStoryReplay(Team(), AdventureMainSystem::Instance().CoreData(), about->pointUid);
}

void UIStageInfo::ShowRewards() {
    if (!rewardGenList) return;
    const bool isPaid = !IsToldAgain();
    Show(rewardRoot, isPaid);
    if (!isPaid) return;
    // The prize is left while CurRank differs from the perfect rank, provided the stage has one at
    // all.
    const bool isPrizeLeft = CurRank != StageRank::GetPerfectRank(*Source()) && !Source()->rewardGensForPerfectRank.empty();
    List<Ptr<RewardGenData>> rewards = ConvertRewardGenList(Source()->rewardGens), prize = Empty;
    if (isPrizeLeft) {
        // A layout without prizeList gets the prize at the end of the ordinary rewards.
        List<Ptr<RewardGenData>>& list = prizeList ? prize : rewards;
        list.insert(list.end(), Source()->rewardGensForPerfectRank.begin(), Source()->rewardGensForPerfectRank.end());
    }
    const auto* about = static_cast<const UIStageInfoParam*>(Param().get());
    const Ptr<RozoSupportSchema>& support = Team().support;
    // The list comes by value, so taking out hidden rewards leaves the stage's list as it is. The
    // records in it are still shared, hence the clones before the boost.
    const auto show = [&](UIRewardGenList& shown, List<Ptr<RewardGenData>> list) {
        std::erase_if(list, [](const Ptr<RewardGenData>& gen) { return gen->tag == int32_t(GameResourceTag::Hidden); });
        if (about && support) {
            for (Ptr<RewardGenData>& gen : list) gen = Clone(gen);  // the stage keeps its own
            RozoSupportBuffUtil::CheckAndApplyPointRewardBoostForRewardGen(*support, about->rozoSupportContType, Now(), list);
        }
        shown.SetSourceList(list).Renew();
    };
    show(*rewardGenList, std::move(rewards));
    if (prizeList) show(*prizeList, std::move(prize));
    Show(prizeForAll, isPrizeLeft);
}

void UIStageInfo::ShowObjectives() {
    const List<Ptr<UIGameObjectiveSource>> all =
        UIGameObjectiveSource::BuildList(Source()->rankObjectives, CurRank, rankObjectiveListContainsVictoryObjective);
    const auto show = [&](const Ref<UIGameObjectiveList>& list, GameObjectiveType type, bool withVictory) {
        if (!list) return;
        List<Ptr<UIGameObjectiveSource>> lines = Empty;
        for (const auto& line : all) {
            const RankObjectiveData& row = *line->rankObjectiveData;
            const bool isVictory = row.condition == int32_t(GameObjectiveConditionType::StageVictory);
            // The victory line goes by withVictory alone, whatever its objective says; the others
            // go by type. So it may stand in the first list, if the flag is set, but not in the
            // special one.
            if (isVictory ? withVictory : row.objective == int32_t(type)) lines.push_back(line);
        }
        list->SetSourceList(lines).Renew();
    };
    show(rankObjectiveList, GameObjectiveType::Rank, rankObjectiveListContainsVictoryObjective);
    show(specialRankObjectiveList, GameObjectiveType::SpecialRank, false);
}
void UIStageInfo::ToggleObjectives() {
    if (objectivesSheet) objectivesSheet->SetActive(!objectivesSheet->ActiveSelf());
}

void UIStageInfo::OnRefresh() {
    if (!Source()) return;
    ShowFoes();
    ShowRewards();
    ShowObjectives();
    const auto* about = static_cast<const UIStageInfoParam*>(Param().get());
    const int32_t energy = StartBattleCommonUtil::GetEnergyCost(1, *Source(), about ? about->pointUid : 0);
    const WorldPointData* point =
        about && AdventureMainSystem::HasInstance() ? AdventureMainSystem::Instance().GetWorldPointData(about->pointUid) : nullptr;
    const int32_t newcomer = point && point->pointType == WorldPointType::Field ? NextLamp::NewcomerAt(*point) : 0;
    // Written also when nobody is new, which clears what an earlier touch has put there.
    Write(labelAbout, newcomer ? ActorDescTool::BuildActorDesc(newcomer) : String(Empty));
    Write(labelEnergyCost, Format("{0:N0}", energy));
    Write(labelEnergyEach, Localizer::LTFormat("ui.missionentry.each", energy));
    if (labelLevel && !Source()->enemies.empty()) {
        // Takes the x of each enemy's level, and 1 where the level is missing: 12, 9 and one
        // without give Lv.1. Bosses don't count. The list isn't empty here, so INT32_MAX is
        // replaced before it could be shown.
        int32_t lowest = INT32_MAX;
        for (const Ptr<SpawnUnitData>& unit : Source()->enemies) lowest = std::min(lowest, unit->level ? unit->level->x : 1);
        labelLevel->SetText(Format("Lv.{0}", lowest));
    }
}

}  // namespace game
