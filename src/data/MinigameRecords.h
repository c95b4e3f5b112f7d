/*
 * Declares the balance data of four minigames, the state kept for a team in one of them, and the
 * enums that tell games, recipes and actions apart. MiniGameBalanceData owns one record for each
 * game, and all four derive from MiniGameData, so code that needs only the shared fields can take
 * whatever GetMiniGameData returns. The game records lead down to smaller ones, as from
 * KnifeHitData through its rounds to the sets of a round. The static Type of each struct is
 * defined in the source file by a list of its fields, so a new field has to be added in both
 * places.
 */
#pragma once

#include "core/RecordBasics.h"
#include "data/CommonRecords.h"
#include "data/Enums.h"

namespace game {

// Foods run without a gap from 1 to 25 and materials from 50 to 61. The numbers between are free,
// so new foods can be added at the end without moving the materials.
enum class CookingRecipeType : int32_t {
    Food_101 = 1,
    Food_102,
    Food_103,
    Food_104,
    Food_105,
    Food_201,
    Food_202,
    Food_203,
    Food_204,
    Food_205,
    Food_206,
    Food_207,
    Food_208,
    Food_301,
    Food_302,
    Food_303,
    Food_304,
    Food_305,
    Food_306,
    Food_307,
    Food_308,
    Food_309,
    Food_310,
    Food_311,
    Food_312,
    Material_01 = 50,
    Material_02,
    Material_03,
    Material_04,
    Material_05,
    Material_06,
    Material_07,
    Material_08,
    Material_09,
    Material_10,
    Material_11,
    Material_12,
    // These bounds are inclusive and aliases of real entries: a value is a food if Food_Start <=
    // value && value <= Food_End. They are written by hand, so Food_End and Material_End must be
    // raised when an entry is added.
    Food_Start = 1,
    Food_End = 25,
    Material_Start = 50,
    Material_End = 61
};
const EnumType* EnumNames(const CookingRecipeType*);

enum class EllaDefenseActionType : int32_t { Attack, Defense, CounterAttack };
const EnumType* EnumNames(const EllaDefenseActionType*);

// Only MobDivision has a number of its own; the others count on from it, so KnifeHit is 13.
// Inserting a game between them would shift those after it.
enum class MiniGameType : int32_t { None = -1, MobDivision = 10, EllaDefense, CookingRecipe, KnifeHit };
const EnumType* EnumNames(const MiniGameType*);

enum class MobDivisionKindType : int32_t { Yellow, Blue, Dark };
const EnumType* EnumNames(const MobDivisionKindType*);

struct CookingRecipeData;
struct CookingRecipeFoodData;
struct CookingRecipeScoreData;
struct EllaDefenseActionData;
struct EllaDefenseData;
struct EllaDefenseScoreData;
struct KnifeHitData;
struct KnifeHitRoundData;
struct KnifeHitScoreData;
struct KnifeHitSetData;
struct MiniGameData;
struct MobDivisionData;
struct MobDivisionScoreData;
struct MobDivisionTargetData;
struct PlanSchema;
struct RankRewardData;
struct RewardGenData;
struct Tuple2;
struct Tuple2f;

struct MiniGameBalanceData : BalanceData {
    // Starts as None, for which GetMiniGameData returns null.
    MiniGameType curMiniGameType = MiniGameType(-1);
    Ptr<MobDivisionData> mobDivision;
    Ptr<EllaDefenseData> ellaDefense;
    Ptr<CookingRecipeData> cookingRecipe;
    Ptr<KnifeHitData> knifeHit;

    MiniGameBalanceData();
    static const RecordType Type;

    // The pointer belongs to this record: don't delete it, and don't keep it after the record is
    // gone or its data is replaced.
    const MiniGameData* GetMiniGameData(MiniGameType type) const;
    static List<MiniGameType> GetAllMiniGameTypes();
};

struct MiniGameData {
    // An int32_t rather than the enum; -1 is MiniGameType::None. Cast it before passing it to
    // GetMiniGameData.
    int32_t miniGameType = -1;
    Ptr<PlanSchema> miniGamePlan;
    int32_t maxChallengeCnt = -1;
    Ptr<PlanSchema> rankResetPlan;
    List<Ptr<RankRewardData>> rankRewards = Empty;
    List<Ptr<RewardGenData>> dailyJoinRewards = Empty;
    String imageUrl;

    static const RecordType Type;
};

struct MobDivisionData : MiniGameData {
    // Starts at 0, while the playTime of CookingRecipeData and KnifeHitData starts at -1, so one
    // test for "not set" doesn't fit all three.
    float playTime = 0;
    float timeScale = 1.0f;
    float moveSpeed = -1.0f;
    List<Ptr<MobDivisionTargetData>> targetDatas = Empty;
    Ptr<MobDivisionScoreData> scoreData;

    MobDivisionData();
    static const RecordType Type;
};

struct EllaDefenseData : MiniGameData {
    int32_t mobRaceType = -1;
    int32_t mobMaxHp = 0;
    int32_t ellaMaxHp = 0;
    int32_t maxRepeatNum = 0;
    List<Ptr<EllaDefenseActionData>> actionDatas;
    List<Ptr<EllaDefenseScoreData>> scoreDatas;

    static const RecordType Type;
};

struct CookingRecipeData : MiniGameData {
    float playTime = -1.0f;
    List<Ptr<CookingRecipeFoodData>> recipeDatas = Empty;
    Ptr<CookingRecipeScoreData> scoreData;

    CookingRecipeData();
    static const RecordType Type;
};

struct KnifeHitData : MiniGameData {
    float playTime = -1.0f;
    float knifeForce = -1.0f;
    List<Ptr<KnifeHitRoundData>> roundDatas = Empty;
    Ptr<KnifeHitScoreData> scoreData;

    KnifeHitData();
    static const RecordType Type;
};

struct MiniGameSchema {
    String _id;
    String teamId;
    // The default 0 is no MiniGameType, not even None, which is -1; it has to be set before the
    // type means anything.
    int32_t type = 0;
    int32_t challengeCnt = 0;
    int64_t challengeCntResetTime = 0;
    bool isJoinRewardGained = false;

    enum class CanGetDailyJoinRewardResultType : int32_t { Ok, NoData, NotChallenged, AlreadyGained };
    /// Begins a new period if there is one. Before the counts are read.
    void ResetByTime(int64_t curServerTick);
    // Const, so it only reports the result and leaves isJoinRewardGained as it is.
    CanGetDailyJoinRewardResultType CanGetDailyJoinRewards() const;

    static const RecordType Type;
};

struct MobDivisionTargetData {
    // Value-initialised to 0, which is Yellow; a target whose kind was not given can't be told
    // from a yellow one.
    MobDivisionKindType type = MobDivisionKindType();
    int32_t race = 0;

    static const RecordType Type;
};

struct MobDivisionScoreData {
    int32_t successValue = 0;
    int32_t comboBonusRate = 0;
    int32_t minComboNum = 0;
    int32_t maxComboNum = 0;

    static const RecordType Type;
};

struct EllaDefenseActionData {
    EllaDefenseActionType type = EllaDefenseActionType();
    List<float> speeds;
    List<float> targetHpRate;
    int32_t damage = 0;

    static const RecordType Type;
};

struct EllaDefenseScoreData {
    EllaDefenseActionType type = EllaDefenseActionType();
    int32_t minScore = 0;
    int32_t maxScore = 0;
    List<float> accuracyRates;

    static const RecordType Type;
};

struct CookingRecipeFoodData {
    // Value-initialised to 0, which lies outside both the food and the material range, so an unset
    // food can be recognised.
    CookingRecipeType foodType = CookingRecipeType();
    List<CookingRecipeType> materialTypes;
    int32_t maxNum = 0;

    static const RecordType Type;
};

struct CookingRecipeScoreData {
    int32_t materialScore = 0;
    List<Ptr<Tuple2>> foodScore;
    int32_t comboDefaultScore = 0;
    int32_t comboIncrementScore = 0;
    int32_t maxComboNum = 0;
    int32_t timeScore = 0;

    static const RecordType Type;
};

struct KnifeHitRoundData {
    int32_t roundNum = 0;
    List<Ptr<KnifeHitSetData>> setDatas;

    static const RecordType Type;
};

struct KnifeHitScoreData {
    int32_t knifeScore = 0;
    int32_t itemScore = 0;
    int32_t timeScore = 0;

    static const RecordType Type;
};

struct KnifeHitSetData {
    int32_t knifeCnt = 0;
    float rotSpeed = 0;
    List<Ptr<Tuple2f>> rotChangeDataList;
    List<float> bonusItemAngles;
    List<float> obstacleItemAngles;

    static const RecordType Type;
};

}  // namespace game
