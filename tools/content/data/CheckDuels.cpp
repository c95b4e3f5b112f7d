/*
 * Loads the chess table from its JSON, fills a ChessBalanceData from it and returns a line of text
 * for each thing that would break a duel. Skills are walked first, because the units after them
 * are checked against the map of skills built there. That map holds plain pointers into data,
 * which lives until the checker returns. A file that can't be loaded ends the check with that
 * error alone.
 */
#include <map>

#include "data/ChessSkillDataExtensions.h"
#include "engine/json/Json.h"
#include "engine/record/RecordJson.h"
#include "tools/content/Command.h"

namespace content {
namespace {

using namespace game;

/// What would stop a duel, or let a unit stand there for ever, without a word.
const Checker duels("duels", [](const std::string& source) {
    std::vector<std::string> faults;
    String error;
    const Ptr<const Json> json = Json::Load(source + "/data/ChessBalanceData.json", &error);
    if (!json) return std::vector<std::string>{error};
    ChessBalanceData data;
    ReadJson(*json, ChessBalanceData::Type, &data);
    const auto fault = [&](const char* kind, int32_t id, const std::string& what) {
        faults.push_back("chess " + std::string(kind) + " " + std::to_string(id) + ": " + what);
    };

    std::map<int32_t, const ChessSkillData*> skills;
    for (const Ptr<ChessSkillData>& skill : data.skillDatas) {
        skills[skill->type] = skill.get();
        std::map<int32_t, int32_t> cooltimes;
        for (const Ptr<ChessSkillActionData>& action : skill->actionDatas) {
            try {
                ChessSkillDataExtensions::GetChanceCalcMethod(*action);
            } catch (const std::exception& wrong) {
                fault("skill", skill->type, wrong.what());
            }
            // The first action of a group sets the cooltime, and try_emplace leaves it in place
            // for those that follow. Cooltimes 5, 5 and 8 in one group give one fault, for the
            // third.
            if (cooltimes.try_emplace(action->groupId, action->cooltime).first->second != action->cooltime)
                fault("skill", skill->type,
                      "the actions of group " + std::to_string(action->groupId) + " have different cooltimes; the first one's counts");
        }
    }
    if (!(data.actionGuageFactor > 0)) faults.push_back("chess: actionGuageFactor must be above 0, or nobody ever moves");
    for (const Ptr<ChessRaceData>& race : data.raceDatas) {
        if (race->attackSpeed <= 0) fault("unit", race->race, "without attackSpeed it never has a turn");
        // Zero or less is an empty slot and passes.
        for (const int32_t skill : {race->skill1, race->skill2, race->skill3, race->skill4, race->leaderSkill})
            if (skill > 0 && !skills.contains(skill)) fault("unit", race->race, "there is no skill " + std::to_string(skill));
        // An empty slot doesn't pass here as it does above. A number above zero that has no skill
        // is reported by both tests.
        const auto first = skills.find(race->skill1);
        if (first == skills.end()) {
            fault("unit", race->race, "has no first skill, which is all that is left to the silenced");
            continue;
        }
        const ChessSkillData& blow = *first->second;
        bool isUsed = false, cools = false;
        for (const Ptr<ChessSkillActionData>& action : blow.actionDatas) {
            isUsed |= action->trigger == ChessSkillTrigger::SelectTarget;
            cools |= action->cooltime > 0;
        }
        // One action that selects a target is enough, but a cooltime above 0 on a single action
        // spoils the skill.
        if (ChessSkillDataExtensions::IsPassive(blow) || !isUsed || cools)
            fault("unit", race->race, "its first skill must be one to use, always: it is all that is left to the silenced");
    }
    return faults;
});

}  // namespace
}  // namespace content
