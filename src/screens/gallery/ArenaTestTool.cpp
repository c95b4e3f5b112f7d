/*
 * Makes heroes out of the bots that are set on the component, and names the fields that belong to
 * its records.
 */
#include "screens/gallery/ArenaTestTool.h"

#include "data/Global.h"
#include "data/HeroRecords.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"

namespace game {

RECORD_IN(ArenaTestTool, Rule, enabled, reviveDuration)
RECORD_IN(ArenaTestTool, BotInfo, teamFlag, race, level, grade)
MEMBERS(ArenaTestTool, rule, bots)

List<Ptr<ActorSchema>> ArenaTestTool::GetBots(int32_t flagType) const {
    List<Ptr<ActorSchema>> heroes = Empty;
    for (const auto& bot : bots) {
        // Empty entries are passed over like those of the other side; a side without bots gets an
        // empty list.
        if (!bot || bot->teamFlag != flagType) continue;
        const auto hero = std::make_shared<ActorSchema>();
        hero->_id = Global::CreateObjectId();
        hero->teamId = Global::CreateObjectId();
        hero->race = bot->race;
        hero->level = bot->level;
        hero->grade = bot->grade;
        heroes.push_back(hero);
    }
    return heroes;
}

}  // namespace game
