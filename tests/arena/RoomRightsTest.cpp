/*
 * Puts the hero list's filter and the server's admission check side by side for a raid room that
 * asks for a certain battle power. Each case dresses a hero in a usual and a raid outfit and
 * computes his power in the raid one. Rooms asking for exactly that and for one more then go to
 * RoomRights::MayJoin, with the schema that ActorInfo made for the raid outfit, and to
 * ArenaExtensions::IsSelectable, with the hero himself.
 */
#include "arena/net/RoomRights.h"

#include <gtest/gtest.h>

#include "account/hero/ActorSchemaUtil.h"
#include "account/modes/ArenaRule.h"
#include "account/modes/ResultCode.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/server/ActorInfo.h"
#include "data/GameType.h"
#include "data/ItemTypeUtil.h"
#include "data/OwnWeapon.h"
#include "data/RewardRecords.h"
#include "tests/data/GameData.h"

namespace game {

/// Heroes have other gear for raids. The list of heroes and the servers go by the same.
TEST(RoomRights, WhomARoomOffersTheServersTake) {
    const GameData data = GameData::World();
    constexpr int32_t Dovan = 1, Outfit = int32_t(EquipPresetIdx::Raid), All = 15;
    const struct {
        int32_t usual, raid;  // levels of his weapons; 0: none
    } cases[] = {{1, 20}, {20, 1}, {20, 0}};
    for (const auto& c : cases) {
        ActorSchema hero;
        hero._id = "hero";
        hero.race = Dovan;
        hero.grade = 3;
        hero.level = 20;
        const auto wear = [&hero](int32_t outfit, int32_t level) {
            const auto weapon = std::make_shared<ItemSchema>();
            weapon->_id = String(std::to_string(outfit));
            weapon->type = OwnWeapon::Of(Dovan)->itemType;
            weapon->rarity = 3;
            weapon->level = level;
            if (level > 0) ActorSchemaUtil::SetEquipItemToActor(hero, int32_t(EquipSlotType::NormalWeapon), weapon, nullptr, outfit);
        };
        wear(0, c.usual);
        wear(Outfit, c.raid);
        const int32_t power = ActorSchemaUtil::CalcBattlePower(hero, Outfit, All);
        // Without this the test could pass while one side looked at the wrong outfit. {1, 20} and
        // {20, 1} must give different powers, while {20, 0} puts nothing into the raid outfit and
        // must come out equal to outfit 0.
        EXPECT_EQ(power == ActorSchemaUtil::CalcBattlePower(hero, 0, All), c.raid == 0) << "the gear makes no difference";
        // The two sides of the limit: a hero with just the power asked for gets in, one point
        // short keeps him out.
        for (const int32_t asked : {power, power + 1}) {
            Arena_GameInfo room;
            room.type = GameType::Make(GameCategoryType::Raid, 1, 1);
            room.reqBattlePower = asked;
            const auto sent = Arena::Virtual::ActorInfo::Create(hero, Outfit)->schema;
            const bool isTaken = RoomRights::MayJoin(room, ArenaRule(), *sent, 1, "") == Arena::ResultCode::Ok;
            EXPECT_EQ(isTaken, asked == power);
            EXPECT_EQ(ArenaExtensions::IsSelectable(&room, hero, Outfit), isTaken) << c.usual << " " << c.raid;
        }
    }
}

}  // namespace game
