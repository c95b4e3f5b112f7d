/*
 * Keeps a working copy of where the party stands and who walks in it, apart from the state last
 * taken as sent. The setters change only the working copy. Sync compares the two and, where they
 * differ, puts one clone into the context and another into the adventure's record. AreaManager
 * supplies the starting position when the party enters an area.
 */
#include "account/adventure/PlayContext.h"

#include <algorithm>

#include "account/adventure/AdventureCoreData.h"
#include "account/adventure/AdventureMainSystem.h"
#include "data/AdventureSyncContext.h"
#include "engine/base/Log.h"
#include "engine/record/Copy.h"

namespace game {

// The areas are held by reference, so coreData must outlive this object.
AreaManager::AreaManager(const AdventureCoreData& coreData) : _areas(coreData.areaDatas) {}
const AreaData* AreaManager::GetAreaByAreaId(int32_t areaId) const {
    const auto found = std::ranges::find(_areas, areaId, &AreaData::areaId);
    return found == _areas.end() ? nullptr : &*found;
}

// Without a saved play both copies start from a fresh record. play is cloned from
// _originalPlaySchema, which must therefore stay declared before it.
PlayContext::PlayContext(AdventureMainSystem& mainSystem, const AdventureSchema* adventureSchema)
    : _adventureMainSystem(mainSystem),
      _originalPlaySchema(adventureSchema && adventureSchema->play ? adventureSchema->play : std::make_shared<AdventurePlaySchema>()),
      play(Clone(_originalPlaySchema)) {}

void PlayContext::SetCurrentAreaIdWithDefaultPosition(int32_t areaId) {
    play->areaId = areaId;
    const AreaData* area = _adventureMainSystem.AreaManager().GetAreaByAreaId(areaId);
    // An unknown area's id is set all the same, while position and rotation stay as they were.
    if (!area) return LogError("the story has no area " + std::to_string(areaId));
    play->x = area->startX;
    play->z = area->startZ;
    play->rot = 180;
}

void PlayContext::SetMemberPolicyType(AdventureMemberPolicyType type) {
    play->memberPolicyType = int32_t(type);
    if (type != AdventureMemberPolicyType::AutoRefActorExceptAreas) play->memberPolicyAreaIds = Empty;
}

static int32_t RaceOf(int32_t member) { return RaceTypeUtil::GetRaceType(std::abs(member)); }

// Removal goes by race, whatever the costume, and comes first: a race in both lists ends up as it
// was added.
void PlayContext::ChangeMembers(const List<int32_t>& removeRaceVars, const List<int32_t>& addRaceVars) {
    List<int32_t>& members = play->memberRaceVars;
    for (const int32_t removed : removeRaceVars)
        std::erase_if(members, [&](int32_t member) { return RaceOf(member) == RaceTypeUtil::GetRaceType(removed); });
    for (const int32_t added : addRaceVars) {
        const auto same = std::ranges::find(members, RaceOf(added), RaceOf);
        if (same != members.end()) {
            // In the same costume the member keeps its place and its sign: adding 5 where -5
            // stands changes nothing.
            if (std::abs(*same) == std::abs(added)) continue;
            members.erase(same);  // in another costume
        }
        members.push_back(added);
    }
}
bool PlayContext::ContainsMember(int32_t raceType) const {
    return std::ranges::find(play->memberRaceVars, raceType, RaceOf) != play->memberRaceVars.end();
}
bool PlayContext::ContainsMemberWithCostume(int32_t raceCostume) const {
    return std::ranges::find(play->memberRaceVars, raceCostume, [](int32_t member) { return std::abs(member); }) !=
           play->memberRaceVars.end();
}

bool PlayContext::Sync(AdventureSyncContext& context, AdventureSchema& adventureSchema) {
    // An absent list of areas is as good as an empty one.
    const auto same = [](const AdventurePlaySchema& a, const AdventurePlaySchema& b) {
        return std::tie(a.areaId, a.x, a.z, a.rot, a.memberPolicyType) == std::tie(b.areaId, b.x, b.z, b.rot, b.memberPolicyType) &&
               std::ranges::equal(a.memberRaceVars, b.memberRaceVars) && std::ranges::equal(a.memberPolicyAreaIds, b.memberPolicyAreaIds);
    };
    // The order of the members counts, too: the same ones in another order are a change.
    if (same(*play, *_originalPlaySchema)) return false;
    context.play = Clone(play);
    // The record and the original share one clone, apart from play, so that later changes to play
    // show up as a difference again.
    adventureSchema.play = _originalPlaySchema = Clone(play);
    return true;
}

}  // namespace game
