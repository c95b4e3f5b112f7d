#pragma once

#include "data/MissionRecords.h"

namespace game {

struct Deal;
struct KillDesc;
struct TeamSchema;

/// What the end of a mission's battle tells.
struct MissionBattleResult {
    bool isWon;
    List<String> survivorIds;  // only they learn
    List<int32_t> heroRaces;
    List<Ptr<KillDesc>> kills;
};

class MissionSchemaUtil {
public:
    /// Of the battles that a set of missions counts together some are left, or it counts none. Without any, more tries would help nobody.
    static bool HasSetBattles(TeamSchema& team, const MissionData& data, int64_t curServerTick);
    /// Buys tries. Some must be left to buy.
    static Deal Charge(MissionSchema& mission, const MissionData& data, int64_t curServerTick);
    /// The answer brings the records of the mission and its set.
    static Deal EndBattle(TeamSchema& team, const MissionData& mission, int32_t degree, const MissionBattleResult& result,
                          int64_t curServerTick);
    /// Of the strongest, as many as may go there together.
    static int32_t CalcCompanyPower(const TeamSchema& team, const MissionData& mission);
    /// The highest degree that is open after a victory. Whoever comes late wins no nine easy ones first: all that ask for no more than the
    /// company has are open then.
    static int32_t GetOpenDegree(const TeamSchema& team, const MissionData& mission, int32_t wonDegree);
    /// All guests ask for the same, step by step: whoever has won against one finds as many steps open at the others. After a victory,
    /// once the record of `mission` is up to date.
    static void OpenAsFarForOthers(TeamSchema& team, const MissionData& mission);
    /// Missions open with a quest of the adventure.
    static bool IsMissionLocked(MissionType missionType, const TeamSchema& team);
    static bool IsMissionLocked(const MissionData& data, const TeamSchema& team);
    static constexpr bool IsEventMission(MissionType type) { return type >= MissionType::Event_Start && type <= MissionType::Event_End; }
};

/// An expedition's number: its kind, the mission or manor, and which of its squads went.
class ExpeditionSchemaUtil {
public:
    static constexpr ExpeditionType GetExpeditionType(int32_t uid) { return ExpeditionType(uint32_t(uid) >> 24); }
    static constexpr int32_t GetMissionType(int32_t uid) { return uid >> 8 & 0xFFFF; }
    static constexpr int32_t GetManorType(int32_t uid) { return uid >> 8 & 0xFFFF; }
    static constexpr int32_t GetMissionSquadNum(int32_t uid) { return uid & 0xFF; }
    static constexpr int32_t GetManorDefenseSquadNum(int32_t uid) { return uid & 0xFF; }
    static constexpr int32_t MakeUidOfMission(int32_t expeditionType, int32_t missionType, int32_t squadNum) {
        return int32_t(uint32_t(expeditionType) << 24 | (uint32_t(missionType) & 0xFFFF) << 8 | (uint32_t(squadNum) & 0xFF));
    }
    static constexpr int32_t MakeUidOfManorDefense(int32_t manorType, int32_t squadNum) {
        return MakeUidOfMission(int32_t(ExpeditionType::ManorDefense), manorType, squadNum);
    }
    static constexpr bool IsManorDefense(const ExpeditionSchema& expedition) {
        return GetExpeditionType(expedition.uid) == ExpeditionType::ManorDefense;
    }
    static constexpr bool IsMission(const ExpeditionSchema& expedition) {
        const ExpeditionType type = GetExpeditionType(expedition.uid);
        return type == ExpeditionType::NormalMission || type == ExpeditionType::AdventMission;
    }

    /// The highest degree up to `maxDegree` for which the battle power is more than enough. -1: none, or the data lack one on the way.
    static int32_t GetMissionExpeditionDegree(int32_t missionType, int32_t maxDegree, int32_t battlePower);
    static int32_t GetManorDefenseExpeditionDegree(int32_t manorType, int32_t maxDegree, int32_t battlePower);
};

}  // namespace game
