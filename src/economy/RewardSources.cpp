/*
 * Answers reward questions from the registered balance data and installs itself as
 * `RewardSources::current`. Draws and default equipment are passed on with the caller's generator
 * and this device's distributed tables, for equipment only when `param.distribute` is set. The
 * single object holds no state, so whatever it answers comes from its arguments and the tables.
 */
#include "economy/RewardSources.h"

#include "data/BalanceManager.h"
#include "data/GotchaRecords.h"
#include "economy/DistributedTables.h"
#include "economy/GotchaSelector.h"
#include "economy/RewardMaker.h"
#include "item/ItemSchemaUtil.h"

namespace game {
namespace {

const GotchaData* Find(int32_t gotchaId) {
    const GotchaBalanceData* gotchas = BalanceManager::GetGotchaBalanceData();
    return gotchas ? gotchas->FindGotchaData(gotchaId) : nullptr;
}

/// Draws by the registered data. Chess has no tickets yet.
class GameRewards final : public RewardSources {
public:
    Ptr<ItemSchema> CreateDefaultEquipment(const EquipmentParam& param, MersenneTwister& random) const override {
        return ItemSchemaUtil::CreateDefaultEquipment(param, random, param.distribute ? &DistributedTables::OfThisDevice() : nullptr);
    }

    bool HasGotcha(int32_t gotchaId) const override { return Find(gotchaId); }
    List<Ptr<RewardGenData>> SelectGotcha(MersenneTwister& random, int32_t gotchaId, const List<int32_t>* heroes) const override {
        return GotchaSelector::Select(random, gotchaId, {.heroCandidates = heroes}, &DistributedTables::OfThisDevice());
    }
    List<Ptr<GameResourceData>> GetMaxGotchaResources(int32_t gotchaId) const override {
        List<Ptr<RewardGenData>> units = Empty;
        const auto add = [&units](const GotchaData& gotcha) {
            // The guarantee table counts only when there are guarantee chances; otherwise a null
            // stands in its place and is skipped.
            for (const auto& table : {gotcha.table, gotcha.guaranteeChances.empty() ? nullptr : gotcha.guaranteeTable}) {
                if (!table) continue;
                for (const auto& pack : table->groupPacks)
                    if (pack)
                        for (const auto& group : pack->groups)
                            if (group) units.insert(units.end(), group->units.begin(), group->units.end());
            }
        };
        const GotchaData* gotcha = Find(gotchaId);
        if (!gotcha) return Empty;
        add(*gotcha);
        // `Find` has succeeded above, so the balance data is there and needs no check. Bonuses are
        // followed one level deep: `add` doesn't look for bonuses of `more`, so two draws that
        // name each other can't loop.
        if (const auto* bonuses = BalanceManager::GetGotchaBalanceData()->FindSpecialGotchaBonusGroupByGotchaId(gotchaId))
            for (const auto& bonus : bonuses->bonusDatas)
                if (const GotchaData* more = bonus ? Find(bonus->gotchaId) : nullptr) add(*more);
        return RewardMaker::MakeMaxGameResourcesFromRewardGenDatas(units);
    }
};

const GameRewards rewards;

}  // namespace

const RewardSources* RewardSources::current = &rewards;

}  // namespace game
