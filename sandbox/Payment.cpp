/*
 * Carries out deals on the server's copy of a team. Agree and PayFor in the header lead here:
 * rewards are drawn first, then ChangeTwins replaces what the team already has, and Settle checks
 * the costs and applies the answer. Nothing may be drawn or exchanged after that, because the
 * client applies the same answer. What can't be done ends in a Refusal.
 */
#include "sandbox/Payment.h"

#include "account/adventure/AdventureCoreData.h"
#include "account/adventure/WorldMap.h"
#include "account/economy/ShopSchemaUtil.h"
#include "account/guild/GuildApi.h"
#include "account/progress/AchievementProgressUpdater.h"
#include "account/progress/SeasonPassUtil.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/ChessRecords.h"
#include "data/GameResourceApplyParam.h"
#include "data/ItemRecords.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "sandbox/GuildGrowth.h"
#include "sandbox/Progress.h"

namespace game {

/// Null: no shop has it.
static Ptr<GameResourceData> PriceOf(const GameResourceData& thing) {
    // The first product that fits decides, in the order of the rows. The kind of item is compared
    // only if the thing has one.
    for (const auto& shop : ItemRows().shopDatas)
        for (const auto& group : shop->groups)
            for (const auto& table : group->productCandidateTables)
                for (const auto& product : table->products)
                    if (product->type == thing.type && product->raceAndCostume == thing.raceAndCostume &&
                        (!thing.item || product->item->itemType == thing.item->type))
                        return product->price;
    return nullptr;
}
void ChangeTwins(const TeamSchema& team, GameResources& rewards) {
    for (Ptr<GameResourceData>& reward : rewards) {
        const bool isCostume = reward && reward->type == int32_t(GameResourceType::Costume);
        if (!reward || !(isCostume ? team.costumes.Contains(reward->raceAndCostume) : ShopSchemaUtil::HasForShow(*reward, team))) continue;
        // What no shop sells stays in the rewards as it is.
        if (const Ptr<GameResourceData> price = PriceOf(*reward))
            reward = GameResourceDataUtil::MakePointReward(GameResourceType(price->type), price->point);
    }
}

// The answer is a copy, so its applyParam has to be returned for Agree to put into the real one.
Ptr<GameResourceApplyParam> Settle(Caller& caller, AnswerParts answer, const Deal& deal) {
    // Comes before the costs are checked and before the deal changes any progress.
    DeliverForgottenRewards(caller, caller.Now());
    const GameResources all = answer.Resources(deal), costs = GameResourceDataUtil::GetCosts(all);
    if (!GameResourceDataUtil::CanPayCosts(costs, caller.Team(), caller.Now())) {
        // Others may have spent meanwhile what the house has.
        const bool isFromHouse = FindRecord(costs, &GameResourceData::type, int32_t(GameResourceType::GCoin)) != nullptr;
        throw Refusal(isFromHouse ? "Guild_Changed" : "NotEnoughResource");
    }
    // Made from the team as it is before the deal, and needed by ApplyAnswer below.
    answer.applyParam =
        std::make_shared<GameResourceApplyParam>(GameRequest::GameRequestUtil::MakeApplyParam(all, caller.Team(), caller.Now()));
    const Ptr<GuildSchema> house = caller.Team().guild;
    // Taken before ApplyAnswer, which may add to accumExp; Raised needs the level from before.
    const int32_t level = house ? GuildApi::GetGuildLevel(house->accumExp) : 0;
    if (!ApplyAnswer(caller.Team(), answer, deal, caller.Now()).isApplied) throw Refusal("InvalidResources");
    if (house) GuildGrowth::Raised(*house, level, caller.Now());
    return answer.applyParam;
}

void DemandNothingToTell(const GameResourceApplyParam& param) {
    // A logic_error and no Refusal: the type of the answer is wrong for the deal, whatever the
    // player did. An energy of 0 is news as well, only a negative one means none.
    if (param.newEnergy >= 0 || param.usedEnergy > 0 || !param.addedActorIds.empty() || !param.addedItemIds.empty())
        throw std::logic_error("the answer has no applyParam for what is new");
}

// A chosenRace of 0 means no hero, and then no list of heroes is passed on.
List<GameResources> DrawGotchas(const GameResources& rewards, int32_t chosenRace) {
    const List<int32_t> heroes{chosenRace};
    MersenneTwister random(NewSeed());
    return GameRequest::GameRequestUtil::MakeGotchaRewardsList(rewards, random.Next(), nullptr, chosenRace != 0 ? &heroes : nullptr);
}

List<GameResources> DrawPieces(const GameResources& rewards, const TeamSchema& team) {
    MersenneTwister random(NewSeed());
    // A team without chess draws like one that owns no pieces.
    const List<Ptr<ChessActorSchema>> own = team.chess ? team.chess->actors : List<Ptr<ChessActorSchema>>(Empty);
    return GameRequest::GameRequestUtil::MakeChessActorGotchaRewardsList(rewards, random.Next(), own);
}

}  // namespace game
