#pragma once

#include "account/economy/Deal.h"
#include "data/MissionRecords.h"

namespace game {

struct SquadSchema;
struct StageData;

enum class ExpeditionState : int32_t { Ready, Started, WaitComplete, Complete };

/// Squads that know the way go by themselves, and are fetched home with what they have won. All battles of an everyday mission are fought
/// on one road; a guest is met, and a manor held, once by each squad.
struct ExpeditionUtil {
    static ExpeditionState GetExpeditionState(TeamSchema& team, const ExpeditionSchema& expedition, int64_t now);
    /// Of the mission, or of its set where that counts them; of all manors together. -1: there is no such mission or manor.
    static int32_t GetRemainedExpeditionCnt(TeamSchema& team, const ExpeditionSchema& expedition, int64_t now);
    static int32_t GetMaxExpeditionCnt(const ExpeditionSchema& expedition);
    static int32_t GetExpeditionEnergyCost(TeamSchema& team, const ExpeditionSchema& expedition, int64_t now);
    static int32_t GetSquadIdx(const ExpeditionSchema& expedition);
    /// What is fought on the way, again and again. Null: there is no such degree.
    static const StageData* GetStage(const ExpeditionSchema& expedition);
    /// Each of several squads fights there once.
    static bool UsesSquads(const ExpeditionSchema& expedition);
    /// How many battles are fought on the way.
    static int32_t GetRepeatCnt(TeamSchema& team, const ExpeditionSchema& expedition, int64_t now);
    /// How long it will take; 0: the kind isn't sent out.
    static int64_t GetDuration(const ExpeditionSchema& expedition, int32_t repeatCnt);

    /// Who is out, and who could go, of one kind: the running ones first, then the hardest roads; no more than may be out together. Copies:
    /// each names the highest degree that its squad is more than strong enough for.
    static List<Ptr<ExpeditionSchema>> FindExpeditions(TeamSchema& team, ExpeditionType type, int64_t now);

    /// Why a squad can't set out: the key of the words that say so. Null: nothing speaks against it.
    static const char* WhyNot(TeamSchema& team, const ExpeditionSchema& expedition, int64_t now);
    static constexpr const char* NoEnergy = "code.expeditionutil.1";

    /// Counts the battles, and who has fought where everybody fights once. What the server tells.
    static void CountBattles(TeamSchema& team, const ExpeditionSchema& expedition, int32_t repeatCnt, int64_t now);
    /// They are on the way, and their oil is paid.
    static Deal Start(TeamSchema& team, int32_t uid, int32_t squadIdx, int32_t degree, int32_t repeatCnt, int64_t now);
    /// They are home. The answer brings what they won.
    static Deal Collect(TeamSchema& team, ExpeditionSchema& expedition, int64_t now);
};

}  // namespace game
