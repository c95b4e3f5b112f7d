#pragma once

#include <cstdlib>

#include "account/adventure/AdventureForEachStack.h"
#include "account/adventure/QuestData.h"
#include "data/AdventureRecords.h"
#include "data/RaceUtil.h"

namespace game {

class AdventureMainSystem;
struct AdventureCoreData;
struct AdventureSyncContext;

/// The fields, and where the party begins on each.
class AreaManager {
public:
    explicit AreaManager(const AdventureCoreData& coreData);
    // Null when there is none.
    const AreaData* GetAreaByAreaId(int32_t areaId) const;
    const AreaData* GetAreaAt(int32_t index) const { return _areas.At(index); }
    int32_t GetAreaCount() const { return int32_t(_areas.size()); }

private:
    const List<AreaData>& _areas;
};

/// Where the party is, and who walks in it.
class PlayContext {
public:
    PlayContext(AdventureMainSystem& mainSystem, const AdventureSchema* adventureSchema);
    AdventureMainSystem& MainSystem() const { return _adventureMainSystem; }

    int32_t CurrentAreaId() const { return play->areaId; }
    float CurrentPositionX() const { return play->x; }
    float CurrentPositionZ() const { return play->z; }
    float CurrentRotation() const { return play->rot; }
    void SetCurrentAreaId(int32_t areaId) { play->areaId = areaId; }
    void SetCurrentAreaIdWithDefaultPosition(int32_t areaId);
    void SetCurrentPosition(float x, float z) { play->x = x, play->z = z; }
    void SetCurrentRotation(float rot) { play->rot = rot; }

    AdventureMemberPolicyType GetMemberPolicyType() const { return AdventureMemberPolicyType(play->memberPolicyType); }
    void SetMemberPolicyType(AdventureMemberPolicyType type);
    const List<int32_t>& GetMemberPolicyAreaIds() const { return play->memberPolicyAreaIds; }
    void SetMemberPolicyAreaIds(const List<int32_t>& areaIds) { play->memberPolicyAreaIds = {areaIds.begin(), areaIds.end()}; }

    // A member is a race with its costume in one number; below 0 it keeps that costume. No race is there twice.
    void ChangeMembers(const List<int32_t>& removeRaceVars, const List<int32_t>& addRaceVars);
    void SetNewMembers(const List<int32_t>& raceVars) { play->memberRaceVars = {raceVars.begin(), raceVars.end()}; }
    bool ContainsMember(int32_t raceType) const;
    bool ContainsMemberWithCostume(int32_t raceCostume) const;
    /// Their races. The callback may change the members.
    template <class F>
    void ForEachMembers(F&& each) {
        ForEachMembersWithCostume([&](int32_t member) { each(RaceTypeUtil::GetRaceType(std::abs(member))); });
    }
    template <class F>
    void ForEachMembersWithCostume(F&& each) {
        _memberForEachStack.ForEach(play->memberRaceVars, each);
    }

    /// Notes what changed, and takes it as sent.
    bool Sync(AdventureSyncContext& context, AdventureSchema& adventureSchema);

private:
    AdventureMainSystem& _adventureMainSystem;
    Ptr<AdventurePlaySchema> _originalPlaySchema;  // as the server has it
    Ptr<AdventurePlaySchema> play;
    AdventureForEachStack<int32_t> _memberForEachStack;
};

}  // namespace game
