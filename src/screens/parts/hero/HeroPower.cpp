/*
 * Works out battle power and remembers it under a hash of the hero's data. Of() hashes the hero
 * with his skills, attributes, food and gear, looks the hash up and calls the full calculation
 * only if it isn't known yet. Nobody has to report a change: a changed hero simply has another
 * hash. OfBest() adds up the highest results of the player's team.
 */
#include "screens/parts/hero/HeroPower.h"

#include <algorithm>
#include <functional>
#include <numeric>

#include "account/hero/ActorSchemaUtil.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "engine/base/Dict.h"

namespace game {
namespace {

/// Everything that battle power follows from, in one number.
class Fingerprint {
public:
    // Each value is mixed into what came before, so the order counts: 1 then 2 gives another hash
    // than 2 then 1.
    void Add(int64_t value) { hash = (hash ^ uint64_t(value)) * 0x9E3779B97F4A7C15ull, hash ^= hash >> 29; }
    void Add(const List<int32_t>& values) {
        for (const int32_t value : values) Add(value);
        // The length marks where a list ends. Without it {1}, {2, 3} and {1, 2}, {3} would feed in
        // the same numbers.
        Add(int64_t(values.size()));
    }
    void Add(const ItemSchema& item) {
        for (const int32_t value : {item.type, item.grade, item.rarity, item.level, item.awkLevel, item.heroBonus, item.setBonus})
            Add(value);
        Add(item.heroes);
        Add(item.ops);
        Add(item.sks);
        // The cast comes before the shift, which would overflow in 32 bits. Preset 1 with slot 3
        // becomes 4294967299.
        for (const auto& slot : item.slots) Add(int64_t(slot->preset) << 32 | slot->slot);
    }
    uint64_t Value() const { return hash; }

private:
    uint64_t hash = 0;
};

// Whatever CalcBattlePower reads of a hero must go in here; a field left out would let an old
// power be returned after it has changed.
uint64_t PrintOf(const ActorSchema& hero, int32_t presetIdx, int32_t flag) {
    Fingerprint print;
    for (const int32_t value : {presetIdx, flag, hero.race, hero.grade, hero.level, hero.encLevel, hero.awkLevel, hero.costume})
        print.Add(value);
    for (const auto& skill : hero.skills) print.Add(int64_t(skill->sid) << 32 | skill->level);
    for (const auto& skill : hero.awkSkills) print.Add(int64_t(skill->sid) << 32 | skill->type);
    for (const auto& attr : hero.attrs) print.Add(int64_t(attr->type) << 32 | attr->level);
    for (const auto& food : hero.foodAbils) print.Add(int64_t(food->abilType) << 32 | food->amount);
    // Preset 0 goes in beside the chosen one. If that is 0 too, its items are hashed twice, which
    // does no harm as it happens each time.
    for (const int32_t preset : {0, presetIdx})
        for (const auto& item : hero.GetPresetEquips(preset)) print.Add(*item);
    return print.Value();
}

}  // namespace

int32_t HeroPower::Of(const ActorSchema& hero, int32_t presetIdx, int32_t equipPresetApplyFlag) {
    constexpr size_t Many = 4096;  // other companies' heroes come and go
    static Dict<uint64_t, int32_t> known;
    static int64_t generation = -1;
    // Entries for outdated heroes are never removed singly, so the whole store is emptied once it
    // holds more than 4096, or when the balance data has a new generation: the same hero may then
    // have another power.
    if (known.size() > Many || generation != int64_t(BalanceManager::Generation())) known.clear();
    generation = int64_t(BalanceManager::Generation());
    const uint64_t print = PrintOf(hero, presetIdx, equipPresetApplyFlag);
    if (const int32_t* power = known.Find(print)) return *power;
    const int32_t power = ActorSchemaUtil::CalcBattlePower(hero, presetIdx, equipPresetApplyFlag);
    known[print] = power;
    return power;
}

int32_t HeroPower::OfBest(size_t heroes, int32_t presetIdx, const List<String>& resting) {
    std::vector<int32_t> powers;
    for (const auto& hero : Team().actors)
        if (!resting.Contains(hero->_id)) powers.push_back(Of(*hero, presetIdx));
    std::ranges::sort(powers, std::greater());
    // With fewer heroes than asked for, those there are count: of 5 wanted and 3 present, 3 are
    // added up. Nobody at all gives 0.
    powers.resize(std::min(powers.size(), heroes));
    return std::reduce(powers.begin(), powers.end());
}

}  // namespace game
