/*
 * Reckons the points of four stalls. During a play a manager is told of each success or miss and
 * keeps the sum, with combos where the stall has them. The static functions use the same rules to
 * judge a play from outside: Highest walks through a faultless one at a fixed pace up to a given
 * second, while Replay goes through a log step by step and gives -1 when the steps can't follow
 * each other. The managers only point to their rules, which must outlive them.
 */
#include "account/modes/MiniGameScores.h"

#include <algorithm>
#include <cmath>

#include "core/Numbers.h"
#include "data/CommonRecords.h"

namespace game {
namespace {

// The pace at which both Highest functions let ingredients and knives follow each other.
constexpr float Touch = 0.1f;  // seconds from one to the next, at least

/// Every hundredth of a second that is left.
int32_t TimePoints(float seconds, int32_t timeScore) { return Saturated(int64_t(std::floor(std::max(0.0f, seconds) * 100)) * timeScore); }

template <class Rows>
auto RowOf(const Rows& rows, EllaDefenseActionType type) -> const typename std::remove_cvref_t<decltype(*rows[0])>* {
    // Empty rows are skipped, and the first of the type wins. The pointer leads into the given
    // rows and lasts no longer than they do.
    for (const auto& row : rows)
        if (row && row->type == type) return row.get();
    return nullptr;
}

}  // namespace

// ---- Hot Kitchen ----

void CookingRecipeScoreManager::MaterialSuccess() {
    if (!_data || !_data->scoreData) return;
    const CookingRecipeScoreData& rules = *_data->scoreData;
    // The combo rises before it is paid, so the first ingredient already earns one increment. With
    // 10 by default, 2 for each step and 5 for the material, the first brings 17 and the second
    // 19, until maxComboNum stops the growth.
    _comboCount = std::min(_comboCount + 1, rules.maxComboNum);
    _maxComboCount = std::max(_maxComboCount, _comboCount);
    _totalScore += rules.comboDefaultScore + _comboCount * rules.comboIncrementScore + rules.materialScore;
}
// Pays by the number of ingredients; a number without a row brings nothing. The combo runs on from
// one dish to the next.
void CookingRecipeScoreManager::FoodSuccess(int32_t materialCount) {
    if (!_data || !_data->scoreData) return;
    for (const auto& row : _data->scoreData->foodScore)
        if (row->x == materialCount) _totalScore += row->y;
}
void CookingRecipeScoreManager::CalculationTimeScore(float remainedTime) {
    // Parts of a hundredth are dropped and negative time is 0: 2.5 seconds at a timeScore of 2 are
    // 250 * 2 = 500.
    if (_data && _data->scoreData) _totalScore += TimePoints(remainedTime, _data->scoreData->timeScore);
}
int32_t CookingRecipeScoreManager::Highest(const CookingRecipeData& data, float seconds) {
    CookingRecipeScoreManager best(&data);
    float played = 0;
    for (const auto& recipe : data.recipeDatas)
        for (int32_t served = 0; served < recipe->maxNum; ++served) {
            for (size_t i = 0; i < recipe->materialTypes.size(); ++i) {
                // The time is added before the test, so with 0.25 seconds two ingredients count
                // and the third, at 0.3, ends the play. No time points are due then, as dishes are
                // still waiting.
                if ((played += Touch) > seconds) return best.TotalScore();
                best.MaterialSuccess();
            }
            best.FoodSuccess(int32_t(recipe->materialTypes.size()));
        }
    // Reached only when every dish is served in time. What is left is measured from the whole
    // playTime, not from the seconds asked about.
    best.CalculationTimeScore(data.playTime - played);
    return best.TotalScore();
}

// ---- The Turning Plate ----

int32_t KnifeHitScoreManager::Success(KnifeHitObjectType type) {
    // A knife that hits another knife earns nothing and leaves the sum alone.
    if (!_data || !_data->scoreData || type == KnifeHitObjectType::Knife) return 0;
    const bool isBonus = type == KnifeHitObjectType::Item;
    // An item pays on top of the knife: with 10 and 5, the plate brings 10 and an item 15.
    const int32_t added = _data->scoreData->knifeScore + (isBonus ? _data->scoreData->itemScore : 0);
    _bonusCnt += isBonus;
    _totalScore += added;
    return added;
}
void KnifeHitScoreManager::CalculateTimeScore(float remainTime) {
    if (_data && _data->scoreData) _totalScore += TimePoints(remainTime, _data->scoreData->timeScore);
}
int32_t KnifeHitScoreManager::Highest(const KnifeHitData& data, float seconds) {
    if (!data.scoreData) return 0;
    // Summed in 64 bits and cut to 32 only on return, so large tables can't overflow on the way.
    int64_t best = 0;
    float played = 0;
    for (const auto& round : data.roundDatas) {
        int64_t bestSet = 0;
        int32_t knives = 0;
        for (const auto& set : round->setDatas) {
            // The set worth the most stands for the round: 4 knives at 10 and 3 items at 20 make
            // 100, more than 5 knives alone with 50.
            bestSet = std::max(bestSet, int64_t(set->knifeCnt) * data.scoreData->knifeScore +
                                            int64_t(set->bonusItemAngles.size()) * data.scoreData->itemScore);
            knives = std::max(knives, set->knifeCnt);
        }
        if ((played += float(knives) * Touch) > seconds) return Saturated(best);
        best += bestSet;
    }
    return Saturated(best + TimePoints(data.playTime - played, data.scoreData->timeScore));
}

// ---- Hold the Stall ----

float EllaDefenseScoreManager::RateOf(float x, float rangeMin, float rangeMax) {
    // For a range from 2 to 6 the center is 4 and half the width 2: x = 4 gives 1, x = 5 gives 0.5
    // and x = 7 gives -0.5. Since half is absolute, the ends may be swapped.
    const float center = (rangeMin + rangeMax) * 0.5f, half = std::abs(center - rangeMin);
    return half > 0 ? 1 - std::abs(center - x) / half : -1;  // nobody hits a light without width
}
int32_t EllaDefenseScoreManager::AccuracyOf(EllaDefenseActionType type, float rate) const {
    const EllaDefenseScoreData* row = _data ? RowOf(_data->scoreDatas, type) : nullptr;
    // The first limit reached wins, so the rates must fall from entry to entry. With {0.8, 0.3}, a
    // rate of 0.9 gives 0, 0.5 gives 1 and 0.1 gives -1.
    for (size_t i = 0; row && i < row->accuracyRates.size(); ++i)
        if (rate >= row->accuracyRates[i]) return int32_t(i);
    return -1;
}
int32_t EllaDefenseScoreManager::DamageOf(EllaDefenseActionType type) const {
    const EllaDefenseActionData* row = _data ? RowOf(_data->actionDatas, type) : nullptr;
    return row ? row->damage : 0;
}
float EllaDefenseScoreManager::SpeedOf(EllaDefenseActionType type, float mobHpRate) const {
    const EllaDefenseActionData* row = _data ? RowOf(_data->actionDatas, type) : nullptr;
    // These limits must fall as well: with {0.5, 0} and speeds {1, 2}, a creature at 0.7 of its
    // health gives 1 and at 0.3 gives 2.
    for (size_t i = 0; row && i < row->targetHpRate.size(); ++i)
        if (mobHpRate >= row->targetHpRate[i]) return row->speeds.ValueAt(int64_t(i), 1.0f);
    return 1;
}
EllaDefenseActionType EllaDefenseScoreManager::Next(EllaDefenseActionType type, bool isHit) {
    using enum EllaDefenseActionType;
    // An attack is followed by a defense whether it hit or not. A counterattack comes only after a
    // defense that hit; everything else leads back to an attack.
    return type == Attack ? Defense : type == Defense && isHit ? CounterAttack : Attack;
}
int32_t EllaDefenseScoreManager::Success(EllaDefenseActionType type, float rate) {
    const EllaDefenseScoreData* row = _data ? RowOf(_data->scoreDatas, type) : nullptr;
    if (!row || rate > 1) return 0;
    // A negative rate becomes 0 and would still earn minScore, so misses must be kept away from
    // here, as Replay does. Between 100 and 200, a rate of 0.5 brings 150.
    const float share = std::clamp(rate, 0.0f, 1.0f);
    const int32_t added = RoundHalfToEven(float(row->minScore) + float(row->maxScore - row->minScore) * share);
    _totalScore += added;
    return added;
}
int32_t EllaDefenseScoreManager::Replay(const EllaDefenseData& data, std::span<const int32_t> types, std::span<const float> rates) {
    if (types.size() != rates.size() || types.empty()) return -1;
    EllaDefenseScoreManager play(&data);
    auto turn = EllaDefenseActionType::Attack;
    int32_t mob = data.mobMaxHp, ella = data.ellaMaxHp;
    for (size_t i = 0; i < types.size(); ++i) {
        const bool isHit = rates[i] >= 0;
        // Each step must be the one that Next has named, and none may follow once either side has
        // fallen.
        if (EllaDefenseActionType(types[i]) != turn || rates[i] > 1 || mob < 1 || ella < 1) return -1;
        if (isHit) play.Success(turn, rates[i]);
        // A defense that hits earns points but doesn't hurt the creature. A missed counterattack,
        // in turn, costs ella nothing, while a missed attack or defense does.
        if (isHit && turn != EllaDefenseActionType::Defense) mob -= play.DamageOf(turn);
        if (!isHit && turn != EllaDefenseActionType::CounterAttack) ella -= play.DamageOf(turn);
        turn = Next(turn, isHit);
    }
    // A log that stops while both still stand is no whole play.
    return mob < 1 || ella < 1 ? play.TotalScore() : -1;
}

// ---- Sorting Night ----

int32_t MobDivisionScoreManager::Success() {
    // The combo is counted even without rules, and it isn't capped; only the bonus below is.
    ++_comboCount;
    _maxComboCount = std::max(_maxComboCount, _comboCount);
    if (!_data || !_data->scoreData) return 0;
    const MobDivisionScoreData& rules = *_data->scoreData;
    // With a minimum of 3, a maximum of 10 and a rate of 2, the third in a row has no bonus, the
    // fourth has 2 * 3 = 6, and from the tenth on it stays at 2 * 9 = 18.
    const int32_t bonus = _comboCount > rules.minComboNum ? rules.comboBonusRate * (std::min(_comboCount, rules.maxComboNum) - 1) : 0;
    _totalScore += rules.successValue + bonus;
    return rules.successValue + bonus;
}
int32_t MobDivisionScoreManager::Replay(const MobDivisionData& data, const List<bool>& right, std::span<const int64_t> times) {
    constexpr int64_t Walk = 150;  // ms: the next in the queue isn't there sooner
    if (times.size() != right.size()) return -1;
    MobDivisionScoreManager play(&data);
    int64_t last = 0, ready = 0;
    for (size_t i = 0; i < times.size(); ++i) {
        // Times may not run backwards, and a second is granted beyond the end: a playTime of 60
        // allows presses up to 61000.
        if (times[i] < last || times[i] < ready || times[i] > int64_t(data.playTime * 1000) + 1000) return -1;
        last = times[i];
        // Only a right press makes the next one wait: after one at 1000, nothing counts before
        // 1150. A wrong press can be followed at once.
        if (right[i]) ready = last + Walk;
        right[i] ? void(play.Success()) : play.Fail();
    }
    return play.TotalScore();
}

}  // namespace game
