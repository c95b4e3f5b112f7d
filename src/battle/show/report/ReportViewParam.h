#pragma once

#include <memory>
#include <typeinfo>

#include "account/economy/GameRequestUtil.h"
#include "battle/rules/stage/BattleViewParam.h"

namespace game {

struct BattleStat;
struct KillDesc;
struct QuestObjectiveTargetContext;
struct SquadSchema;
struct TeamSchema;

/// Which page tells of a battle. Each has the name of its kind.
enum class ReportType : int32_t {
    Adventure = 0,
    FlagPvpNormal = 2,
    FlagPvpGrand,
    WorldBoss,
    Raid,
    Defeat,
    DefeatRecommend,  // with ways to get stronger
    Mission = 9,
    Dominion,
    Awakening,
    Duel,
    ManorDefense,
    Tournament,
    SurvivalPvp,
    GuildWarOffense
};
const EnumType* EnumNames(const ReportType*);

/// Why battles no longer begin again by themselves.
enum class ContinuousBattleBrokenType : int32_t {
    None,
    Defeat,
    NoEnergy,
    NoBagSpace,
    NoBattleCount,
    NotOpenTime,
    NoUsableSquad,
    NoRozoSupport,
    NoOpponents,
    Error = 100
};

/// What a battle gave, and whom it taught. Kinds of battles that tell more derive from it.
struct ReportRewardParam {
    virtual ~ReportRewardParam() = default;
    GameResources rewards = Empty;
    GameResourceApplyResult rewardApplyResult;
};

/// What the report shows of a battle. BattleEnd fills in what it knows of every battle; its kind adds the rest.
struct ReportViewParam : ViewParam, std::enable_shared_from_this<ReportViewParam> {
    // ---- every battle ----
    ReportType reportType = ReportType::Defeat;
    BattleContentsType contentsType = BattleContentsType::None;
    bool isWin = false;
    Ptr<BattleViewParam> battle;  // what was fought
    Ptr<const StageData> stageData;
    Ptr<SquadSchema> squadSchema;  // who fought
    Ptr<TeamSchema> winners;       // of a game between others; null: the squad is the player's
    bool ShowsWinners() const { return isWin || winners; }
    List<Ptr<SquadSchema>> squadSchemas = Empty;  // where several took turns
    Ptr<BattleViewOutput> battleViewOutput;
    int32_t clearRank = 0;     // a bit for each objective of the stage that was reached
    int32_t earlierStars = 0;  // of these, what only earlier victories reached
    void KeepStars(int32_t before) {
        earlierStars = before & ~clearRank;
        clearRank |= before;
    }
    bool isPerfectRank = false;
    Ptr<ReportRewardParam> rewardParams = std::make_shared<ReportRewardParam>();
    List<Ptr<KillDesc>> enemyKillDescs = Empty;
    float playTime = 0;                        // seconds
    List<Ptr<BattleStat>> statistics = Empty;  // of the player's heroes
    List<String> fallen = Empty;               // of them: the battle's own go with the page, and the player may come back to it
    bool opens = true;                         // false: the server is still to answer, or the way leads elsewhere
    struct Told {
        bool level = false, chest = false, kewsGift = false;
    } told;  // once each: a notice may lead away from the page, and back

    // ---- battles that begin again by themselves ----
    bool doContinuousBattle = false;
    ContinuousBattleBrokenType continuousBattleBrokenType = ContinuousBattleBrokenType::None;

    // ---- missions and the road ----
    int32_t missionType = 0;
    int32_t pointUid = 0;
    Dict<String, List<int32_t>> actorBuffOpsMap;  // by hero, for the next try
    Ptr<const QuestObjectiveTargetContext> questObjectiveTargetContext;
    Ptr<BattleViewParam> cutsceneOnVictoryParam;  // a scene that is played on the way back
    int32_t oldCostume = 0;                       // of a hero who has just awoken

    // ---- manors and house wars; leagues and live games keep theirs in battle->As<T>() ----
    int32_t score = 0;
    int32_t manorType = 0, manorNewRank = 0;
    struct GuildWarOffenseParam {
        String guildName, teamName;
        int32_t score = 0, maxArea = 0;
        List<float> areaClearTimes = Empty;  // seconds
    };
    Ptr<GuildWarOffenseParam> guildWarOffense;

    /// Null when there are none. Throws for those of another kind of battle.
    template <class T>
    T* Reward() const {
        T* own = dynamic_cast<T*>(rewardParams.get());
        if (rewardParams && !own) throw std::bad_cast();
        return own;
    }
};

}  // namespace game
