#pragma once

#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"

namespace game {

/// What squads are for, as their indexes tell, and how large they may be.
class SquadSchemaUtil {
public:
    static SquadType GetSquadType(int32_t idx);
    static constexpr bool IsMissionMultiSquad(int32_t idx) {
        return idx >= SquadSchema::MissionMultiSqudIdx_Begin && idx <= SquadSchema::MissionMultiSqudIdx_End;
    }
    static constexpr bool IsCustomMainSquad(int32_t idx) {
        return idx >= SquadSchema::CustomMainSquadIdx_Begin && idx <= SquadSchema::CustomMainSquadIdx_End;
    }
    static constexpr bool IsManorDefenseSquad(int32_t idx) {
        return idx >= SquadSchema::ManorDefenseBatleSquadIdx_Begin && idx <= SquadSchema::ManorDefenseBatleSquadIdx_End;
    }
    /// -1 for a manor that has no room in the scheme.
    static int32_t GetManorDefenseSquadIdx(int32_t type, int32_t subIdx);
    /// One for each battle of a period.
    static List<int32_t> GetManorDefenseSquadIdxList(int32_t type);
    static int32_t GetSquadIdxFromMissionTypeAndDegree(int32_t missionType, int32_t degree);

    static constexpr bool IsUsableAiTactics(SquadType) { return false; }
    static constexpr bool IsControllableActor(SquadType type) {
        return type == SquadType::Main || type == SquadType::Mission || type == SquadType::ManorDefense || type == SquadType::SurvivalPvp ||
               type == SquadType::Awakening || type == SquadType::GuildWar;
    }
    static constexpr bool IsFlagPvpLikeType(SquadType type) {
        return type == SquadType::FlagPvp || type == SquadType::FlagPvpGrand || type == SquadType::Tournament;
    }
    static constexpr bool IsUsableGrid(SquadType type) { return IsFlagPvpLikeType(type); }
    static constexpr int32_t GetFlagPvpTypeBySquadType(SquadType type) {  // a FlagPvpType
        return type == SquadType::FlagPvpGrand ? 2 : IsFlagPvpLikeType(type) ? 1 : 0;
    }

    static int32_t GetMinActorNumInSquad(int32_t squadIdx);
    /// A stage may set its own; it may be null.
    static int32_t GetMaxActorNumInSquad(int32_t squadIdx, const StageData* stageData);

    /// Those of `squadSchemas` that are not there yet follow.
    static List<Ptr<SquadSchema>> MergeSquadSchemas(const List<Ptr<SquadSchema>>& sources, const List<Ptr<SquadSchema>>& squadSchemas);
    /// Its places stay, empty.
    static void RemoveActorFromSquad(SquadSchema& squad, std::string_view actorId);
    static bool IsEmptySquad(const SquadSchema& squad) { return squad.GetActorNum() == 0; }
    static bool HasAnyUsedActorInSquad(const SquadSchema& squad, const List<String>& usedActorIds);
    /// Whoever makes room when somebody else is to come: not who leads, and rather not whoever alone stands in front or strikes from afar.
    /// Null: nobody else goes.
    static Ptr<ActorSchema> FindLeastMissed(const SquadSchema& squad, const TeamSchema& team);
    /// A supporter who has stayed in camp while the squad has none. Null: it has one, or nobody who could keep up.
    static Ptr<ActorSchema> FindMissingSupporter(const SquadSchema& squad, const TeamSchema& team);
    /// One hero a place, a blank one where nobody stands.
    static List<Ptr<ActorSchema>> GetAllActorsInSquad(const SquadSchema& squad, const TeamSchema& team);
};

}  // namespace game
