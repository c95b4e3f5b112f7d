/*
 * Turns squad numbers, AI settings and team data into text for the player. Most builders put a
 * number into a string key and look that up. A squad's name first needs the type behind its index
 * and, for mission squads, the mission type worked out from the same index.
 */
#include "account/team/SquadDescTool.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/team/SquadSchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/TeamRecords.h"
#include "text/TimeFormatter.h"
#include "text/Words.h"

namespace game {
namespace {

/// Squads for missions count on from here, and those of expeditions have ten places for each mission.
constexpr int32_t FirstMissionSquad = 10'000, FirstExpeditionSquad = 100'000;

// A name's place in the array is the enum's number, so the order has to follow SquadType. Numbers
// outside 0 to 12 give "None".
const char* NameOf(SquadType type) {
    constexpr const char* names[] = {"Main",   "FlagPvp",      "FlagPvpGrand", "__Explorer",  "Mission",   "__WorldBoss", "__Infinity",
                                     "Repeat", "ManorDefense", "Tournament",   "SurvivalPvp", "Awakening", "GuildWar"};
    const int32_t index = int32_t(type);
    return index >= 0 && index < int32_t(std::size(names)) ? names[index] : "None";
}

MissionType MissionOf(int32_t squadIdx) {
    // Tested first, since these indices also lie above FirstMissionSquad. 100,057 gives 57 / 10,
    // which is mission type 5, as do all from 100,050 to 100,059.
    if (squadIdx >= FirstExpeditionSquad) return MissionType((squadIdx - FirstExpeditionSquad) / 10);
    // 100 and 101 are solo squads outside the range; otherwise 10,003 gives type 3. Lower indices
    // would come out negative, so this is meant for mission squads only.
    return squadIdx == 100 || squadIdx == 101 ? MissionType::Solo : MissionType(squadIdx - FirstMissionSquad);
}

}  // namespace

String SquadDescTool::BuildSquadName(int32_t squadIdx) {
    const SquadType type = SquadSchemaUtil::GetSquadType(squadIdx);
    // All types beyond Event_Start share one name; Event_Start itself still gets a key of its own.
    if (type == SquadType::Mission && MissionOf(squadIdx) > MissionType::Event_Start) return Localizer::LT("SquadType_Mission_Event");
    return Localizer::LT(type == SquadType::Mission ? Format("SquadType_{0}_{1}", NameOf(type), MissionOf(squadIdx))
                                                    : Format("SquadType_{0}", NameOf(type)));
}
String SquadDescTool::BuildSquadSubName(int32_t squadIdx) {
    const SquadType type = SquadSchemaUtil::GetSquadType(squadIdx);
    const bool isLeague = type == SquadType::FlagPvp || type == SquadType::FlagPvpGrand || type == SquadType::SurvivalPvp;
    // The key ends in the squad index itself, so each stage of a league has a separate text.
    return isLeague ? Localizer::LT(Format("SquadType_{0}_{1}", NameOf(type), squadIdx)) : String(Empty);
}
String SquadDescTool::BuildSquadAIAggressionName(int32_t aggression) { return LTOf("AIAggressionName_{0}", aggression); }
String SquadDescTool::BuildSquadAIAggressionDesc(int32_t aggression) { return LTOf("AIAggressionDesc_{0}", aggression); }
String SquadDescTool::BuildSquadAITargetName(int32_t target) { return LTOf("AITargetName_{0}", target); }
String SquadDescTool::BuildSquadAITargetDesc(int32_t target) { return LTOf("AITargetDesc_{0}", target); }
String SquadDescTool::BuildSquadAIOptionName(int32_t option) { return LTOf("AIOptionName_{0}", option); }
String SquadDescTool::BuildSquadConstraintDesc(int32_t squadIdx) { return LTOf("SquadConstraintDesc_{0}", squadIdx); }
String SquadDescTool::BuildSquadConstraintSimpleDesc(int32_t squadIdx) { return LTOf("SquadConstraintSimpleDesc_{0}", squadIdx); }
String SquadDescTool::BuildReqRaceForRewardConstraintDesc(int32_t raceType) {
    // The localized text is itself the format, with a place for the actor's name, so each language
    // can put it where it fits.
    return Format(Localizer::LT("code.squaddesctool.1"), ActorDescTool::GetActorName(raceType));
}
String SquadDescTool::BuildTimeAway(int64_t left, int units) {
    constexpr int64_t Second = 1000;
    // Whatever is below one second is raised to it: 200 left, or a negative rest, is told as 1000
    // milliseconds.
    return TimeFormatter::GetSpecifiedTimeString(std::max(left, Second), units);
}

String TeamDescTool::BuildTeamLevelName(int32_t level, const String& name) { return Format("[62d0e4]Lv.{0}[-] {1}", level, name); }
String TeamDescTool::BuildTurn(int32_t turn) { return Format("{0} 턴", turn); }
String TeamDescTool::BuildSquadBattlePower(int32_t battlePower) { return std::to_string(battlePower); }
String TeamDescTool::GetLocalizedDesc(const String& desc) {
    const TeamBalanceData* data = BalanceManager::GetTeamBalanceData();
    // Only a text listed among the default keys is looked up. Anything else, or everything while
    // the balance data is absent, comes back unchanged.
    return data && data->defaultTeamDescKeys.Contains(desc) ? Localizer::LT(desc) : desc;
}

}  // namespace game
