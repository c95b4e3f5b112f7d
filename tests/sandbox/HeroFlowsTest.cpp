/*
 * Runs the sequences behind the hero screens against a sandboxed server. A FlowCase names a
 * request, prepares the stored account so that the step is affordable and allowed, and starts the
 * sequence with the report that the fixture hands in. The cases become parameters of FlowsTest, so
 * its tests run once for each of them. The last test stands apart: there the server refuses one
 * half of a change of outfit, and the other half must still be carried out.
 */
#include "screens/hero/HeroSequences.h"

#include "account/economy/RewardSources.h"
#include "account/hero/ActorGrowth.h"
#include "account/hero/FoodDataUtil.h"
#include "core/MersenneTwister.h"
#include "data/InnRecords.h"
#include "screens/team/ChangeTeamDescSequence.h"
#include "tests/sandbox/FlowFixture.h"
#include "tests/sandbox/HeroRecords.h"

namespace game {
namespace {

constexpr int32_t Strike = 11, FirstTicket = 70001, FirstPlace = 41, SecondPlace = 42, Sword = 21,
                  Hand = int32_t(EquipSlotType::NormalWeapon);
constexpr int32_t Endure = 940001, EndureLonger = 940002;  // of one category

// The hero as the signed-in player holds it, whereas FirstHero takes the one in the stored state
// that is being prepared. The reference points into the list of actors, so don't keep it across a
// change of that list.
const Ptr<ActorSchema>& Hero() { return Team().actors.at(0); }
// Leaves the account as it is. The two cases about awakening skills pass a function of their own
// in its place, which sets awkLevel back to 0.
void StaysForbidden(TeamState&) {}

Ptr<ItemSchema> Give(TeamState& state, int32_t type) {
    // The generator starts from 1 at each call, so the same numbers are drawn in every run. Two
    // things of one type are told apart by the _id that they get below.
    MersenneTwister random(1);
    const Ptr<ItemSchema> thing = ItemSchemaUtil::CreateDefaultEquipment({.itemType = type, .rarity = 1, .level = 1}, random);
    thing->_id = Global::CreateObjectId();
    thing->teamId = state.team->_id;
    state.items.push_back(thing);
    return thing;
}
Ptr<ItemSchema> GiveSword(TeamState& state) { return Give(state, Sword); }
// Used on the stored actors while preparing and on the player's actors while running. Both
// searches have to end at the same hero, or a sword would be taken from somebody who doesn't wear
// it.
Ptr<ActorSchema> Fighter(const List<Ptr<ActorSchema>>& heroes, const ItemSchema& sword) {
    return FirstRecord(heroes, [&sword](const ActorSchema& hero) { return ItemSchemaUtil::CanEquip(sword, hero); });
}

// Many cases find their price by taking the step on a clone with the game's own rules and
// affording the costs that come back. The clone leaves the stored hero where it was, so the step
// still lies ahead when the sequence runs.
const FlowCase heroFlows[] = {
    {"EnchantActor", [](TeamState& state) { Afford(state, ActorGrowth::GetEnchantCosts(FirstHero(state), 4)); },
     [](auto report) { EnchantActorSequence::Run(Hero(), true, report); }, false, StaysForbidden},
    {"EvolveActor",
     [](TeamState& state) {
    ActorSchema& hero = FirstHero(state);
    // Set before the clone is taken, so that Evolve sees a hero at the top enchant level of its
    // grade.
    hero.encLevel = ActorRows().GetActorMaxEnchantLevel(hero.grade);
    Afford(state, ActorGrowth::Evolve(*hero.Clone()).costs);
}, [](auto report) { EvolveActorSequence::Run(Hero(), report); }, false, StaysForbidden},
    {"EatFood",
     [](TeamState& state) {
    // The clone below copies this level, so the meal is priced for the same hero that will eat it.
    FirstHero(state).awkLevel = 1;
    Afford(state, FoodDataUtil::Eat(*FirstHero(state).Clone(), 0, 0, 0).costs);
}, [](auto report) { EatFoodSequence::Run(Hero()->race, 0, report); }, false, StaysForbidden},
    {"UseActorGrowTicket", [](TeamState& state) { Afford(state, {GameResourceDataUtil::MakeMaterialCost(FirstTicket, 2)}); },
     [](auto report) { UseActorGrowTicketSequence::Run(Hero(), FirstTicket, report); }, true, StaysForbidden},
    {"LevelUpActorSkill",
     [](TeamState& state) {
    // The level has to be raised before pricing, for the costs of seven steps of Strike are worked
    // out on a clone of this hero.
    FirstHero(state).level = 10;
    Afford(state, ActorGrowth::LevelUpSkill(*FirstHero(state).Clone(), Strike, 7).costs);
}, [](auto report) { LevelUpActorSkillSequence::Run(Hero(), std::make_shared<SkillSchema>(SkillSchema{1, Strike}), 7, report); }, false,
     StaysForbidden},
    {"LevelUpActorRuneCostLevel", [](TeamState& state) { Afford(state, ActorGrowth::LevelUpRuneCost(*FirstHero(state).Clone()).costs); },
     [](auto report) { LevelUpActorRuneCostLevelSequence::Run(Hero()->race, report); }, true, StaysForbidden},
    {"OpenAwakeningTemple",
     [](TeamState& state) {
    MakeReadyToAwaken(FirstHero(state));
    Afford(state, ActorGrowth::OpenTemple(*FirstHero(state).Clone()).costs);
}, [](auto report) { OpenAwakeningTempleSequence::Run(Hero()->_id, report); }, false, StaysForbidden},
    {"LevelUpActorAwakeningLevel",
     [](TeamState& state) {
    ActorSchema& hero = FirstHero(state);
    MakeReadyToAwaken(hero);
    hero.awkLevel = 1;  // the next step needs no battle
    // Index 1 holds the conditions for a hero at awkLevel 1. Afford covers costs alone, so the
    // deeds have to be entered separately.
    for (const auto& condition : hero.CachedRaceData()->awakeningData->condsByLevel[1]) Reach(state, condition->aid);
    Afford(state, ActorGrowth::LevelUpAwakening(*hero.Clone()).costs);
}, [](auto report) { LevelUpActorAwakeningLevelSequence::Run(Hero()->_id, report); }, false, StaysForbidden},
    {"SelectActorAwkSkill",
     [](TeamState& state) {
    FirstHero(state).awkLevel = 2;
    // Endure already sits in the second place, and the sequence asks for EndureLonger in the
    // first. The request therefore meets a category that is in use elsewhere.
    FirstHero(state).awkSkills = {std::make_shared<AwkSkillSchema>(AwkSkillSchema{SecondPlace, Endure})};
}, [](auto report) { SelectActorAwkSkillSequence::Run(Hero()->_id, FirstPlace, EndureLonger, report); }, true,
     [](TeamState& state) { FirstHero(state).awkLevel = 0; }},
    {"UnselectActorAwkSkill",
     [](TeamState& state) {
    FirstHero(state).awkLevel = 2;
    FirstHero(state).awkSkills = {std::make_shared<AwkSkillSchema>(AwkSkillSchema{SecondPlace, Endure})};
}, [](auto report) { UnselectActorAwkSkillSequence::Run(Hero()->_id, SecondPlace, report); }, false,
     [](TeamState& state) { FirstHero(state).awkLevel = 0; }},
    {"EquipItem", [](TeamState& state) { GiveSword(state); },
     [](auto report) {
    // The sword's _id is made during preparation and isn't known here, so it is found by its type.
    const Ptr<ItemSchema> sword = Team().FindItemByItemType(Sword);
    EquipItemSequence::Run(Fighter(Team().actors, *sword), sword, Hand, 0, 15, report);
}},
    {"UnequipItem",
     [](TeamState& state) {
    const Ptr<ItemSchema> sword = GiveSword(state);
    // Wearing is recorded on the item alone, by the wearer's id and a slot entry. The 0 in that
    // entry is the one later passed to GetEquipItemSchemaAtSlot.
    sword->actorId = Fighter(state.actors, *sword)->_id;
    sword->slots = {std::make_shared<ItemSlotSchema>(ItemSlotSchema{0, Hand})};
},
     [](auto report) {
    const Ptr<ItemSchema> sword = Team().FindItemByItemType(Sword);
    UnequipItemSequence::Run(Fighter(Team().actors, *sword), sword, 0, 15, report);
}},
    {"ChangeCostume", [](TeamState& state) { FirstHero(state).awkLevel = 1; },
     [](auto report) { ChangeCostumeSequence::Run(Hero(), Hero()->costume == 0 ? 2 : 0, report); }},
    {"UseRozoSupport", [](TeamState&) {}, [](auto report) { UseRozoSupportSequence::Run(int32_t(RozoSupportType::MegapHone), report); },
     false, StaysForbidden},
    {"ChangeTeamDesc", [](TeamState&) {}, [](auto report) { ChangeTeamDescSequence::Run("We walk by lamplight.", report); }, false,
     StaysForbidden},
};
INSTANTIATE_TEST_SUITE_P(Heroes, FlowsTest, testing::ValuesIn(heroFlows), FlowsTest::Name);

const FlowCase changeOfOutfit = {"UnequipItem",  // first the old one comes off, then the new one goes on
                                 [](TeamState& state) {
    const Ptr<ItemSchema> worn = GiveSword(state), spare = GiveSword(state);
    worn->actorId = Fighter(state.actors, *worn)->_id;
    worn->slots = {std::make_shared<ItemSlotSchema>(ItemSlotSchema{0, Hand})};
}, [](auto report) {
    const Ptr<ItemSchema> spare = FirstRecord(Team().items, [](const ItemSchema& item) { return item.type == Sword; });
    const Ptr<ActorSchema> hero = Fighter(Team().actors, *spare);
    ChangeOutfitSequence::Run(hero, {{hero->GetEquipItemSchemaAtSlot(Hand, 0), Hand}}, {{spare, Hand}}, 0, 15, report);
}};
INSTANTIATE_TEST_SUITE_P(Outfits, FlowsTest, testing::Values(changeOfOutfit), FlowsTest::Name);

class OutfitsTest : public FlowFixture {};
TEST_F(OutfitsTest, WhatCantComeOffStaysAndTheOthersFindTheirPlaces) {
    constexpr int32_t First = int32_t(EquipSlotType::RuneSub1), Second = int32_t(EquipSlotType::RuneSub2);
    // It is static because the lambda given to Prepare captures nothing and could not reach an
    // ordinary local variable.
    static int32_t rune;
    rune = ItemRows().FindItemDatasByKindType(ItemKindType::RuneSub).at(0)->itemType;
    Prepare([](TeamState& state) {
        const Ptr<ItemSchema> worn = Give(state, rune);
        worn->actorId = FirstHero(state)._id;
        worn->slots = {std::make_shared<ItemSlotSchema>(ItemSlotSchema{0, First})};
        Give(state, rune);
        Give(state, rune);
    });
    SignIn();
    const Ptr<ItemSchema> worn = Hero()->GetEquipItemSchemaAtSlot(First, 0);
    ASSERT_TRUE(worn);
    // From here on taking the worn rune off is refused, while putting others on is not.
    sandbox->Refuse("UnequipItem", "Shop_Changed");
    EXPECT_TRUE(Run({"EquipItem", nullptr, [](auto report) {
        List<ChangeOutfitSequence::Piece> on = Empty;
        // The first match is meant for First and the later ones for Second, so the three runes
        // given above make the list First, Second, Second.
        for (const auto& item : Team().items)
            if (item->type == rune) on.push_back({item, on.empty() ? First : Second});
        ChangeOutfitSequence::Run(Hero(), {{Hero()->GetEquipItemSchemaAtSlot(First, 0), First}}, on, 0, 15, report);
    }}));
    // The pointer is compared, not just the type, because all the runes here are of one type and a
    // spare in this slot would look the same.
    EXPECT_EQ(Hero()->GetEquipItemSchemaAtSlot(First, 0), worn);
    EXPECT_TRUE(Hero()->GetEquipItemSchemaAtSlot(Second, 0));
    EXPECT_EQ(Difference(), "");
}

}  // namespace
}  // namespace game
