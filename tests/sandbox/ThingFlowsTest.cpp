/*
 * Runs the flows that change items through the shared FlowsTest. A Give function fills the
 * TeamState with pieces whose ids come from IdOf, and the row's action finds them again by the
 * same numbers through Own, so both sides must agree on how many there are. SellItem and
 * DisassembleItems also name GiveLocked, where the same pieces exist but are locked.
 */
#include "account/economy/RewardSources.h"
#include "account/item/ItemSchemaUtil.h"
#include "core/MersenneTwister.h"
#include "data/ForgeRecords.h"
#include "sandbox/FilledBag.h"
#include "screens/item/ItemGrowthSequences.h"
#include "screens/item/ItemMakingSequences.h"
#include "screens/parts/item/BagSequences.h"
#include "tests/sandbox/FlowFixture.h"

namespace game {
namespace {

constexpr int32_t Weapon = 27;

// Fixed ids let an action name a piece without searching the bag: the id of piece 3 ends in 0003.
String IdOf(int number) { return Format("5f000000000000000000{0:0000}", number); }
Ptr<ItemSchema> Own(int number) { return Team().FindItemById(IdOf(number)); }

/// A bag with a stack of everything, all purses, and so many pieces of one type.
void GiveThings(TeamState& state, int32_t type, int count, int32_t rarity, int32_t level) {
    TeamSchema& team = *state.team;
    team.gold = team.crystal = 1'000'000;
    team.level = 50;
    // Replaces the whole bag, so the numbered pieces must be added after it.
    state.items = MakeFilledBag(0, team._id);
    for (int i = 1; i <= count; ++i) {
        // Seeded by the piece's number, so the rolls of piece 2 are the same on each run.
        MersenneTwister random(i);
        const Ptr<ItemSchema> item =
            ItemSchemaUtil::CreateDefaultEquipment({.itemType = type, .rarity = rarity, .level = level, .awkLevel = 1}, random);
        item->_id = IdOf(i);
        item->teamId = team._id;
        item->heroes = Empty;
        state.items.push_back(item);
    }
}
void GiveWeapons(TeamState& state) { GiveThings(state, Weapon, 4, 4, 1); }
// A single piece, already at the highest level that its rarity 4 allows.
void GiveUpgradable(TeamState& state) { GiveThings(state, Weapon, 1, 4, ItemRows().FindEnchantMaxLevel(4, Weapon)); }

const ItemMixData& Mix() { return *ItemRows().itemMixDatas[0]; }
void GiveMixable(TeamState& state) {
    const ItemBalanceData& rules = ItemRows();
    // Type, rarity, count and level all follow from the first mix rule, so Mixable can name the
    // pieces 1 to reqMatNum without knowing what they are.
    const int32_t type = rules.FindItemDatasByKindType(ItemKindType(Mix().kindType))[0]->itemType, rarity = Mix().rarityDatas[0]->matRarity;
    GiveThings(state, type, Mix().rarityDatas[0]->reqMatNum, rarity, rules.FindEnchantMaxLevel(rarity, type));
}
List<Ptr<ItemSchema>> Mixable() {
    List<Ptr<ItemSchema>> items = Empty;
    for (int i = 1; i <= Mix().rarityDatas[0]->reqMatNum; ++i) items.push_back(Own(i));
    return items;
}

/// What is locked is never used up.
void GiveLocked(TeamState& state) {
    GiveWeapons(state);
    for (const auto& item : state.items) item->locked = true;
}

/// The first new option that is kept fixes all others: the player is asked once more.
void GiveOffer(TeamState& state) {
    GiveWeapons(state);
    const Ptr<ItemSchema> item = FindRecord(state.items, &ItemSchema::_id, IdOf(1));
    // Looks for the lowest option that has something to change into. If none from 0 to 4 has, the
    // search stops at 5.
    int32_t idx = 0;
    while (idx < 5 && ItemSchemaUtil::GetOpChangeCandidateIdxs(Weapon, item->heroBonus, item->ops, idx).empty()) ++idx;
    MersenneTwister random(1);
    item->opChange = std::make_shared<ItemOpChangeSchema>();
    // The new options wait in opChange while ops keeps the old ones, which is the state that
    // ConfirmItemOp starts from.
    item->opChange->changedOps = ItemSchemaUtil::ChangeOps(random, Weapon, item->rarity, item->heroBonus, item->ops, idx);
    item->opChange->lastTargetIdx = idx;
}

const FlowCase thingFlows[] = {
    {"LockItem", GiveWeapons, [](auto report) { LockItemSeqeunce::Run(IdOf(1), true, report); }},
    {"SellItem", GiveWeapons, [](auto report) { SellItemInEquipSequence::Run({Own(3), Own(4)}, report); }, true, GiveLocked},
    {"ExtendBagSize", GiveWeapons, [](auto report) { ExtendBagSizeSequence::Run(1, "Equip", report); }, true},
    {"EnchantItem", GiveWeapons, [](auto report) { EnchantItemSequence::Run(Own(1), {Own(2), Own(3)}, report); }},
    {"UpgradeItem", GiveUpgradable, [](auto report) { UpgradeItemSequence::Run(Own(1), report); }},
    {"LevelUpItemAwakeningLevel", GiveWeapons, [](auto report) { LevelUpItemAwakeningLevelSequence::Run(Own(1), Own(2), report); }},
    {"EnchantItemPotential", GiveWeapons,
     [](auto report) {
    // The report wants a bool, so the result is translated: whatever isn't Error passes, whether
    // or not the option got stronger.
    EnchantItemPotentialSequence::Run(Own(1), Own(2), 0,
                                      [report](auto result) { report(result != EnchantItemPotentialSequence::ResultType::Error); });
}},
    {"TryItemOpChangeSpecial", GiveWeapons,
     [](auto report) {
    // The same search as in GiveOffer, but on the piece that the client holds.
    int32_t idx = 0;
    while (idx < 5 && ItemSchemaUtil::GetOpChangeCandidateIdxs(Weapon, Own(1)->heroBonus, Own(1)->ops, idx).empty()) ++idx;
    TryItemOpChangeSpecialSequence::Run(Own(1), idx, report);
}},
    {"ConfirmItemOp", GiveOffer, [](auto report) { ConfirmItemOpSequence::Run(Own(1), true, report); }, true, [](TeamState&) {}},
    {"ChargeItemOpDur", GiveWeapons, [](auto report) { ChargeItemOpDurSequence::Run(Own(1), report); }},
    {"ChargeItemPotenEncDur", GiveWeapons, [](auto report) { ChargeItemPotenEncDurSequence::Run(Own(1), report); }},
    {"CraftItem", GiveWeapons, [](auto report) { CraftItemSequence::Run(Weapon, 0, 0, nullptr, 1, {}, report); }, true},
    {"MixItem", GiveMixable,
     [](auto report) {
    MixItemSequence::Run(Mixable(), MixItemSequence::MixKindType::Talisman, [report](bool done, auto) { report(done); });
}},
    {"DisassembleItems", GiveWeapons, [](auto report) { DisassembleItemsSequence::Run({Own(3), Own(4)}, {}, report); }, false, GiveLocked},
};
INSTANTIATE_TEST_SUITE_P(Things, FlowsTest, testing::ValuesIn(thingFlows), FlowsTest::Name);

}  // namespace
}  // namespace game
