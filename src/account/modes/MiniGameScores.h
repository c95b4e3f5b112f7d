#pragma once

#include <span>

#include "data/MinigameRecords.h"
#include "engine/base/List.h"

namespace game {

// What a play of Skitta's stalls is worth. The stand-in servers reckon by the same rules: a score that no play can reach is refused.

/// Hot Kitchen: every right ingredient, more for those in a row; finished dishes; time that is left.
class CookingRecipeScoreManager {
public:
    explicit CookingRecipeScoreManager(const CookingRecipeData* data = nullptr) : _data(data) {}

    void MaterialSuccess();
    void FoodSuccess(int32_t materialCount);
    void Fail() { _comboCount = 0; }
    void CalculationTimeScore(float remainedTime);

    int32_t TotalScore() const { return _totalScore; }
    int32_t ComboCount() const { return _comboCount; }
    int32_t MaxComboCount() const { return _maxComboCount; }

    /// The most that anybody has so many seconds after the beginning: all dishes without a miss, as fast as fingers are.
    static int32_t Highest(const CookingRecipeData& data, float seconds);

private:
    const CookingRecipeData* _data;
    int32_t _comboCount = 0, _maxComboCount = 0, _totalScore = 0;
};

/// What a thrown knife touches first.
enum class KnifeHitObjectType : int32_t { Knife, Plate, Item };

/// The Turning Plate: every knife that sticks, more through a plum; time that is left after the last round.
class KnifeHitScoreManager {
public:
    explicit KnifeHitScoreManager(const KnifeHitData* data = nullptr) : _data(data) {}

    /// The points that it added.
    int32_t Success(KnifeHitObjectType type);
    void CalculateTimeScore(float remainTime);

    int32_t TotalScore() const { return _totalScore; }
    int32_t BonusCnt() const { return _bonusCnt; }

    static int32_t Highest(const KnifeHitData& data, float seconds);  // the same

private:
    const KnifeHitData* _data;
    int32_t _totalScore = 0, _bonusCnt = 0;
};

/// Hold the Stall: the nearer to the middle of the light, the more. The rate is 1 there, 0 at its edges and below 0 beside it.
class EllaDefenseScoreManager {
public:
    explicit EllaDefenseScoreManager(const EllaDefenseData* data = nullptr) : _data(data) {}

    static float RateOf(float x, float rangeMin, float rangeMax);
    /// The first accuracy that the rate reaches: 0 "Perfect", 1 "Good"; -1 none.
    int32_t AccuracyOf(EllaDefenseActionType type, float rate) const;
    int32_t DamageOf(EllaDefenseActionType type) const;
    /// Bars a second: the weaker the creature, the faster.
    float SpeedOf(EllaDefenseActionType type, float mobHpRate) const;
    static EllaDefenseActionType Next(EllaDefenseActionType type, bool isHit);

    /// The points that it added.
    int32_t Success(EllaDefenseActionType type, float rate);
    int32_t TotalScore() const { return _totalScore; }

    /// Of a whole play, by its log; -1 when it can't have been played so.
    static int32_t Replay(const EllaDefenseData& data, std::span<const int32_t> types, std::span<const float> rates);

private:
    const EllaDefenseData* _data;
    int32_t _totalScore = 0;
};

/// Sorting Night: every creature through its gate, more for those in a row.
class MobDivisionScoreManager {
public:
    explicit MobDivisionScoreManager(const MobDivisionData* data = nullptr) : _data(data) {}

    /// The points that it added.
    int32_t Success();
    void Fail() { _comboCount = 0; }

    int32_t TotalScore() const { return _totalScore; }
    int32_t ComboCount() const { return _comboCount; }
    int32_t MaxComboCount() const { return _maxComboCount; }

    /// Of a whole play, by its log: each press with its time in ms. -1 when nobody can have pressed so.
    static int32_t Replay(const MobDivisionData& data, const List<bool>& right, std::span<const int64_t> times);

private:
    const MobDivisionData* _data;
    int32_t _comboCount = 0, _maxComboCount = 0, _totalScore = 0;
};

}  // namespace game
