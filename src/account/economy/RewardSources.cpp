/*
 * Answers RewardSources from the registered game data and passes draws on to the equipment, gacha
 * and chess code. The one object here keeps no state of its own; luck comes from the caller's
 * generator and, where draws are evened out, from the tables of this device. `current` points to
 * it from constant initialization on, before any dynamic initializer runs.
 */
#include "account/economy/RewardSources.h"

#include "account/economy/DistributedTables.h"
#include "account/economy/GotchaDataUtil.h"
#include "account/economy/GotchaSelector.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/modes/ChessDeals.h"
#include "data/BalanceManager.h"
#include "data/ChessRecords.h"
#include "data/GotchaRecords.h"
#include "data/RowOf.h"

namespace game {
namespace {

const ChessActorRewardTicketData* FindTicket(int32_t itemType) {
    const ChessBalanceData* chess = BalanceManager::GetChessBalanceData();
    return chess ? chess->FindChessActorRewardTicketData(itemType) : nullptr;
}

/// Draws by the registered data.
class GameRewards final : public RewardSources {
public:
    Ptr<ItemSchema> CreateDefaultEquipment(const EquipmentParam& param, MersenneTwister& random) const override {
        // The tables of this device join in only when the caller asks for distribution; gacha
        // draws below get them each time.
        return ItemSchemaUtil::CreateDefaultEquipment(param, random, param.distribute ? &DistributedTables::OfThisDevice() : nullptr);
    }

    bool HasGotcha(int32_t gotchaId) const override { return RowOf::Gotcha(gotchaId); }
    List<Ptr<RewardGenData>> SelectGotcha(MersenneTwister& random, int32_t gotchaId, const List<int32_t>* heroes) const override {
        return GotchaSelector::Select(random, gotchaId, {.heroCandidates = heroes}, &DistributedTables::OfThisDevice());
    }
    List<Ptr<GameResourceData>> GetMaxGotchaResources(int32_t gotchaId) const override {
        const GotchaData* gotcha = RowOf::Gotcha(gotchaId);
        return gotcha ? GotchaDataUtil::GetMaxGameResources(*gotcha) : List<Ptr<GameResourceData>>(Empty);
    }

    bool HasChessTicket(int32_t itemType) const override { return FindTicket(itemType); }
    List<Ptr<GameResourceData>> SelectChessTicket(MersenneTwister& random, int32_t itemType, int32_t count,
                                                  List<Ptr<ChessActorSchema>>& actors) const override {
        // The ticket is dereferenced unchecked, so callers have to ask HasChessTicket first: it is
        // false for other items and while there is no chess data.
        return ChessDeals::SelectRewards(*FindTicket(itemType), -1, count, random, actors);
    }
};

const GameRewards rewards;

}  // namespace

const RewardSources* RewardSources::current = &rewards;

}  // namespace game
