/*
 * Makes login answers and teams of any wanted size, with the same content on each call for the
 * same rows. Id turns numbers into ids, MakeAnswer spreads them over heroes, squads and items, and
 * MakeTeam picks one team out of such an answer by its id.
 */
#pragma once

#include "account/team/ServerBulkDatas.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "server/requests/TeamRequests.h"

// Accounts as large as those of players who have been there for years. Need a BattleContent.

namespace game {

using LoginAnswer = GameRequest::LoginTeam::ResponseData;

// Eight fixed characters and 16 hex digits make 24, and the closing zero fills the 25th place.
// Id(255) ends in 00000000000000FF.
inline String Id(int64_t number) {
    char text[25];
    std::snprintf(text, sizeof text, "65920080%016llX", static_cast<unsigned long long>(number));
    return text;
}

/// What a server tells of one or more teams. Every third item is worn, all others are in the bag.
inline LoginAnswer MakeAnswer(int teams, int heroes, int items) {
    LoginAnswer answer;
    const List<int32_t>& races = ActorRows().CachedHeroRaceType();
    for (int t = 0; t < teams; ++t) {
        // Each team has 100000 numbers: heroes from first, items from first + 50000. More than
        // 50000 of either would make ids collide.
        const int64_t first = int64_t(t) * 100000;
        for (int i = 0; i < heroes; ++i) {
            answer.actors.push_back(std::make_shared<ActorSchema>());
            ActorSchema& hero = *answer.actors.back();
            hero._id = Id(first + i);
            hero.teamId = Id(first);
            hero.race = races[size_t(i) % races.size()];
            hero.grade = 5;
            hero.level = 50;
        }
        answer.squads.push_back(std::make_shared<SquadSchema>());
        answer.squads.back()->teamId = Id(first);
        // The squad names the first five heroes, so heroes should be at least 5.
        for (int i = 0; i < 5; ++i) {
            answer.squads.back()->slots.push_back(std::make_shared<SquadSlotSchema>());
            answer.squads.back()->slots.back()->actorId = Id(first + i);
        }
        for (int i = 0; i < items; ++i) {
            answer.items.push_back(std::make_shared<ItemSchema>());
            ItemSchema& item = *answer.items.back();
            item._id = Id(first + 50000 + i);
            item.teamId = Id(first);
            item.type = 1 + i % 5000;
            item.rarity = 3;
            item.count = 1;
            item.ops = {0x10203, 0x20405, 0x30607};
            // Eight worn items go to each hero, until no hero is left. Item 27 is the tenth worn
            // one: 27 / 3 = 9, so it belongs to hero 9 / 8 = 1 in slot 10 + 9 % 8 = 11.
            if (i % 3 || i / 3 / 8 >= heroes) continue;
            item.actorId = Id(first + i / 3 / 8);
            item.slots.push_back(std::make_shared<ItemSlotSchema>());
            item.slots.back()->slot = 10 + i / 3 % 8;
        }
    }
    return answer;
}
inline Ptr<TeamSchema> MakeTeam(const TeamSchema::ServerBulkDatas& bulk, int64_t id = 0) {
    const auto team = std::make_shared<TeamSchema>();
    // Set before the setup, since a bulk can hold many teams and only the id tells which one is
    // meant.
    team->_id = Id(id);
    team->SetupServerBulkDatas(bulk);
    return team;
}
inline Ptr<TeamSchema> MakeTeam(int heroes, int items) { return MakeTeam(TeamSchema::ServerBulkDatas::Of(MakeAnswer(1, heroes, items))); }

}  // namespace game
