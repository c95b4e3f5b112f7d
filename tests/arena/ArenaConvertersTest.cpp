/*
 * Checks what survives the trip from the game's records to protobuf messages and back, and who
 * leads whom in an arena room. The converter tests fill a record or a message by hand, send it
 * through ArenaProtocolConverter and compare what arrives. The last test builds a room entry by
 * entry and asks ArenaExtensions who commands each owner, with the host connected and without him.
 */
#include "arena.pb.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/ArenaProtocolConverter.h"
#include "battle/rules/actor/ActorParameter.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "data/LayoutRecords.h"
#include "data/RewardRecords.h"
#include "data/StageRecords.h"
#include "engine/record/Copy.h"
#include "tests/battle/BattleRunner.h"
#include "tests/data/GameData.h"

namespace game {

namespace Pb = ::Arena::Protocol;

TEST(ArenaConverters, AHeroArrivesWithWhatFitsHim) {
    const GameData data;
    ActorSchema hero;
    hero._id = "hero";
    hero.teamId = "team";
    hero.race = 7;
    hero.costume = 2;
    hero.level = 30;
    hero.skills = {std::make_shared<SkillSchema>(SkillSchema{3, 101})};
    // The ids come from the list's size before the push, so the four items are "0" to "3" and
    // their types 110, 111, 110 and 100.
    for (const int32_t slot : {10, 11, 10, 0}) {  // two swords in one hand, and something that nobody has placed
        const auto item = std::make_shared<ItemSchema>();
        item->_id = std::to_string(hero.GetPresetEquips(0)->size());
        item->type = 100 + slot;
        item->ops = {1, -2};
        item->slots = {std::make_shared<ItemSlotSchema>(ItemSlotSchema{0, slot})};
        hero.GetPresetEquips(0)->push_back(item);
    }
    Pb::ActorSchema message;
    ArenaProtocolConverter::ConvertToPb(hero, message);
    const Ptr<ActorSchema> arrived = ArenaProtocolConverter::ConvertTo(message);
    ASSERT_EQ(arrived->GetPresetEquips(0)->size(), 3u);
    // Items "0" and "2" both claim slot 10, and the lookup gives the first.
    EXPECT_EQ(arrived->GetEquipItemSchemaAtSlot(10, 0)->_id, "0");
    EXPECT_EQ(arrived->GetEquipItemSchemaAtSlot(11, 0)->ops, (List<int32_t>{1, -2}));
    // No item above was given an actorId, so this one comes from the hero's _id.
    EXPECT_EQ(arrived->GetEquipItemSchemaAtSlot(11, 0)->actorId, "hero");
    // The equipment differs by now, so the sender's own is put in place and Same can compare the
    // rest.
    arrived->presetEquips = hero.presetEquips;
    EXPECT_TRUE(Same(*arrived, hero));
}

TEST(ArenaConverters, WhatAnItemSaysBeyondItsListsCountsForNothing) {
    const BattleContent rows;
    const auto fighter = [](bool isHostile) {
        Pb::ActorSchema message;
        message.set_race(1);
        message.set_grade(3);
        message.set_level(30);
        int slot = 10;
        // Takes the first four equipment types of the table for slots 10 to 13. The hostile
        // fighter wears the same ones and differs only in ops and sks.
        for (const auto& [type, data] : ItemRows().itemDataMap) {
            if (!ItemTypeUtil::IsEquipment(type) || slot > 13) continue;
            Pb::ItemSchema& item = *message.add_items();
            item.set__id(std::to_string(slot));
            item.set_type(type);
            item.add_slots()->set_slot(slot++);
            if (!isHostile) continue;
            // The category sits in the top byte over 24 set bits: 1 gives 0x01FFFFFF and 255 gives
            // -1. The shift is unsigned because 255 << 24 doesn't fit an int32_t.
            for (const int32_t category : {0, 1, 2, 5, 77, 255}) item.add_ops(int32_t(uint32_t(category) << 24 | 0xFFFFFF));
            for (const int32_t race : {1, 0x7FFF}) item.add_sks(race << 16 | 0xFFFF);
        }
        // With fewer items the two fighters could match for want of anything to compare.
        EXPECT_EQ(slot, 14);
        ActorParameterBase numbers;
        numbers.Setup(ArenaProtocolConverter::ConvertTo(message), {});
        std::vector<float> abilities;
        for (int type = 0; type < 200; ++type) abilities.push_back(numbers.GetFinalAbility(ActorAbilityType(type)));
        return abilities;
    };
    EXPECT_EQ(fighter(true), fighter(false));
}

TEST(ArenaConverters, ARoomKeepsItsEntriesAndHidesItsHouse) {
    const GameData data;
    Arena_GameInfo room;
    room.id = "room";
    room.type = GameType::DominionCustom;
    room.creatorLevel = 40;
    room.bossKillTime = 5'000'000'000;
    room.entries = {std::make_shared<Arena_GameEntryInfo>()};
    room.entries[0]->id = "anna";
    room.entries[0]->actorInfo = std::make_shared<ActorSchema>();
    room.entries[0]->subActorInfos = {std::make_shared<ActorSchema>()};
    Pb::GameInfo message;
    ArenaProtocolConverter::ConvertToPb(room, message);
    EXPECT_EQ(message.creatorlevel(), 40);
    const Ptr<Arena_GameInfo> arrived = ArenaProtocolConverter::ConvertTo(message);
    // The level is in the message, as checked above, but doesn't come back out of it.
    EXPECT_EQ(arrived->creatorLevel, 0);
    EXPECT_EQ(arrived->bossKillTime, room.bossKillTime);
    ASSERT_EQ(arrived->entries.size(), 1u);
    EXPECT_EQ(ArenaExtensions::GetActorCount(*arrived->entries[0]), 2);
    // An unknown id gives INT32_MAX and not -1, so a caller must test for that before using the
    // index.
    EXPECT_EQ(ArenaExtensions::FindEntryIndex(arrived.get(), "bo"), INT32_MAX);
}

TEST(ArenaExtensions, WhoeverHasNoPlayerIsLedByTheRoomsHost) {
    Arena_GameInfo room;
    room.creatorId = "host";
    room.master = "master";
    const auto add = [&room](const char* id, bool isBot, bool isThere) {
        const auto entry = std::make_shared<Arena_GameEntryInfo>();
        entry->id = id;
        entry->isBot = isBot;
        entry->isConnecting = isThere;
        room.entries.push_back(entry);
    };
    add("host", false, true);
    add("master", false, true);
    add("guest", false, true);
    add("bot", true, true);
    add("gone", false, false);
    const auto leaderOf = [&room](const char* owner) {
        // Joins the ids of all who may command, so two leaders would show as "hostmaster" and none
        // as an empty string.
        std::string leaders;
        for (const char* one : {"host", "master", "guest"})
            if (ArenaExtensions::IsCommandedBy(room, one, owner)) leaders += one;
        return leaders;
    };
    const struct {
        // While the host is there he leads the bot and whoever is gone; without him the master
        // does. Owners without an entry, such as "nobody", go to the master both times.
        const char *owner, *withHost, *without;
    } cases[] = {{"host", "host", "master"}, {"guest", "guest", "guest"}, {"bot", "host", "master"},     {"gone", "host", "master"},
                 {"", "master", "master"},   {NilId, "master", "master"}, {"nobody", "master", "master"}};
    for (const auto& c : cases) EXPECT_EQ(leaderOf(c.owner), c.withHost) << c.owner;
    room.entries[0]->isConnecting = false;
    for (const auto& c : cases)
        if (c.owner != room.creatorId) EXPECT_EQ(leaderOf(c.owner), c.without) << c.owner;
}

}  // namespace game
