/*
 * Answers questions about achievement balance data from an index built out of the set lists: sets
 * by type, achievements by id, one list in id order, and the challenges of each race. Lookups on
 * AchievementBalanceData go through Index(), which supplies the cached tables, while
 * AchievementSetData searches its own rows. The index holds raw pointers into rows that the set
 * lists own, so it is dropped when a set is added and when PostProcess runs. Two sets of one type
 * or two achievements with one id stop the build with an exception.
 */
#include <stdexcept>

#include "data/AchievementRecords.h"
#include "data/Rows.h"
#include "engine/base/Sort.h"
#include "engine/record/Type.h"

namespace game {

struct AchievementIndex {
    Dict<int32_t, const AchievementSetData*> sets;
    Dict<int32_t, const AchievementData*> byId;
    List<const AchievementData*> sorted = Empty;
    Dict<int32_t, AchievementBalanceData::ActorChallenge> challenges = Empty;
};

const AchievementIndex& AchievementBalanceData::Index() const {
    return index.Get([this] {
        AchievementIndex made;
        for (const Ptr<AchievementSetData>& set : achievementSetDatas) {
            if (!made.sets.Add(set->type, set.get())) throw std::runtime_error("two achievement sets of type " + std::to_string(set->type));
            for (const Ptr<AchievementData>& achievement : set->achievementDatas) {
                if (!made.byId.Add(achievement->aid, achievement.get()))
                    throw std::runtime_error("two achievements with the id " + std::to_string(achievement->aid));
                // The back link is written during the build. FindAchievementSetDataById reaches
                // its row through Index(), so the link is in place by the time it is read.
                achievement->SetAchievementSetData(set.get());
                made.sorted.push_back(achievement.get());
            }
        }
        // Ids are unique by now, so no two rows tie and the order doesn't depend on how the sets
        // were listed.
        Sort(made.sorted, [](const AchievementData* a, const AchievementData* b) { return a->aid < b->aid; });

        const AchievementSetData* challenges = made.sets.ValueOf(int32_t(AchievementSetType::ActorChallengeAchievement));
        // Without a challenge set the other three tables are still complete; only the challenges
        // stay empty.
        if (!challenges) return made;
        const auto challengeOf = [&](int32_t race) -> ActorChallenge& {
            // The first use of a race creates its entry, which is why the race number is written
            // in on each call.
            ActorChallenge& challenge = made.challenges[race];
            challenge.raceType = race;
            return challenge;
        };
        for (const Ptr<AchievementData>& achievement : challenges->achievementDatas) {
            if (!achievement->cond) continue;
            // Rows of other types name their race themselves, and 0 means they belong to none.
            if (achievement->type != int32_t(AchievementType::CompletedAchievementCount)) {
                if (achievement->cond->raceType != 0)
                    challengeOf(achievement->cond->raceType).achievementDatas.push_back(achievement.get());
                continue;
            }
            for (const int32_t aid : achievement->cond->completedAchievementIds) {  // the first that is about a hero tells whose it is
                // The counted ids may lie in any set, so this needs byId filled by the whole first
                // pass. With ids 5, 6 and 7, where 5 is unknown, 6 has race 0 and 7 has race 3,
                // the row is filed under race 3.
                const AchievementData* counted = made.byId.ValueOf(aid);
                if (!counted || !counted->cond || counted->cond->raceType == 0) continue;
                challengeOf(counted->cond->raceType).completeAchievementData.push_back(achievement.get());
                break;
            }
        }
        return made;
    });
}

// Builds at once instead of at the first lookup, so duplicate rows make this call throw.
void AchievementBalanceData::PostProcess() {
    index.Drop();
    Index();
}

// The reference points into the cached index, so don't keep it across a call that drops the index.
const List<const AchievementData*>& AchievementBalanceData::GetCachedSortedAchievementDatas() const { return Index().sorted; }
const Dict<int32_t, AchievementBalanceData::ActorChallenge>& AchievementBalanceData::GetCachedActorChallengeAchievementDataMap() const {
    return Index().challenges;
}
const AchievementSetData* AchievementBalanceData::FindAchievementSetData(AchievementSetType type) const {
    return Index().sets.ValueOf(int32_t(type));
}
const AchievementData* AchievementBalanceData::FindAchievementDataById(int32_t aid) const { return Index().byId.ValueOf(aid); }
const AchievementSetData* AchievementBalanceData::FindAchievementSetDataById(int32_t aid) const {
    const AchievementData* achievement = FindAchievementDataById(aid);
    return achievement ? achievement->GetAchievementSetData() : nullptr;
}

// Compares ids within this set only; the same id in two different sets is caught when the index is
// built.
void AchievementSetData::AddAchievementData(Ptr<AchievementData> achievementData) {
    if (FindAchievementData(achievementData->aid)) throw std::runtime_error(std::to_string(achievementData->aid) + " aid가 이미 추가됨");
    achievementDatas.push_back(std::move(achievementData));
}
const AchievementData* AchievementSetData::FindAchievementData(int32_t aid) const {
    return FindRow(achievementDatas, &AchievementData::aid, aid);
}

const AchievementData* AchievementBalanceData::FindWorldPointClearAchievementData(int32_t areaId, int32_t openOrder,
                                                                                  int32_t clearCount) const {
    // A missing set ends the search with null, the same answer as when no row matches.
    const AchievementSetData* hidden = FindAchievementSetData(AchievementSetType::HiddenAchievement);
    if (!hidden) return nullptr;
    for (const Ptr<AchievementData>& row : hidden->achievementDatas)
        if (row->cond && row->type == int32_t(AchievementType::WorldPointClear) && row->cond->areaId == areaId &&
            row->cond->order == openOrder && row->cond->count == clearCount)
            return row.get();
    return nullptr;
}

List<const AchievementData*> AchievementBalanceData::FindTotalStarInAreaAchievementDatas(int32_t areaId) const {
    List<const AchievementData*> found = Empty;
    if (const AchievementSetData* hidden = FindAchievementSetData(AchievementSetType::HiddenAchievement))
        for (const Ptr<AchievementData>& row : hidden->achievementDatas)
            if (row->cond && row->type == int32_t(AchievementType::TotalStarInAreaCount) && row->cond->areaId == areaId)
                found.push_back(row.get());
    return found;
}

// Collected anew on each call. Achievements with an empty service id are left out, so they can't
// collide with each other.
Dict<String, const AchievementData*> AchievementBalanceData::GetGameServiceAchievementDataMap() const {
    Dict<String, const AchievementData*> map = Empty;
    for (const auto& [aid, achievement] : Index().byId)
        if (!achievement->googleGameAid.empty() && !map.Add(achievement->googleGameAid, achievement))
            throw std::runtime_error("two achievements for " + achievement->googleGameAid);
    return map;
}

void AchievementBalanceData::AddAchievementSetData(Ptr<AchievementSetData> set) {
    if (FindRow(achievementSetDatas, &AchievementSetData::type, set->type)) {
        // The null pointer only selects the EnumNames overload by its type.
        const char* name = EnumNames(static_cast<const AchievementSetType*>(nullptr))->NameOf(set->type);
        // A type number without a name is shown as the number itself.
        throw std::runtime_error((name ? name : std::to_string(set->type)) + " 타입의 업적 세트가 이미 추가됨");
    }
    achievementSetDatas.push_back(std::move(set));
    index.Drop();
}

const UnlockData* UnlockBalanceData::FindUnlockData(int32_t id) const { return FindRow(unlockDatas, &UnlockData::id, id); }

}  // namespace game
