/*
 * Chooses the background sound for areas, battles, reports and arena bosses from plain numbers. A
 * battle is judged by its contents first, then by its area if the mode is an ordinary one, and
 * last by the mode itself. Areas 1 to 21 are computed from their number, side areas come from a
 * table. Nothing is stored between calls; the one side effect is the fade speed that SoundOfReport
 * writes through its reference. Most lookups answer None for numbers they don't know.
 */
#include "battle/sound/SoundRules.h"

namespace game {
namespace {

using enum SoundCategory;

// Unscoped, so that these values can be compared with the int32_t facts without casts.
enum Contents { Flag = 2, Mission = 4, AwakeningContents = 6, ManorContents = 12, SurvivalContents = 13 };
// The order of the values matters: SoundOfBattle treats everything from ModeNormal to ModeSurvival
// as one range, including numbers not named here.
enum Mode {
    ModeNormal = 0,
    ModeSurvival = 5,
    ModeReflect = 6,
    ModeFlagNormal = 100,
    ModeFlagGrand = 101,
    ModeGuildWar = 240,
    ModeDominion = 1000,
    ModeDuel = 1001,
    ModeRaid = 1002,
    ModeWorldBoss = 1003,
    ModeIntroTutorial = 3000,
    ModeTest = 9998,
};
enum Report {
    ReportFlagNormal = 2,
    ReportFlagGrand = 3,
    ReportWorldBoss = 4,
    ReportRaid = 5,
    ReportMission = 9,
    ReportDominion = 10,
    ReportAwakening = 11,
    ReportManor = 13,
    ReportTournament = 14,
    ReportGuildWar = 16,
};

struct SideArea {
    int32_t id;
    SoundCategory field, battle;
};
// Searched by exact id. An id without a row, such as 501, ends as None.
constexpr SideArea SideAreas[] = {
    {201, AdventureSub_2, AdventureSubBattle_2}, {301, AdventureSub_3, AdventureSubBattle_3}, {401, AdventureSub_4, AdventureSubBattle_4},
    {601, AdventureSub_6, AdventureSubBattle_6}, {701, AdventureSub_7, AdventureSubBattle_7}, {801, AdventureSub_8, AdventureSubBattle_8},
};

// Relies on the categories of a run being consecutive: number 1 gives `first`, number 5 the fourth
// one after it. An enumerator inserted into such a run would shift all the later areas.
SoundCategory Numbered(SoundCategory first, int32_t number) { return SoundCategory(int32_t(first) + number - 1); }

// The special layouts must be asked first, since areas 10 and 11 also lie in the range 1 to 21.
// Area 10 with layout 110070 gets its variation; with a layout not named here it gets the tenth
// regular battle sound.
SoundCategory SoundOfAreaBattle(const BattleSoundFacts& battle) {
    if (battle.areaId == 10 && (battle.customLayoutId == 110070 || battle.customLayoutId == 110080)) return AdventureBattle_10_Variation1;
    if (battle.areaId == 11 && battle.customLayoutId == 111010) return AdventureBattle_11_111010;
    if (battle.areaId == 11 && battle.customLayoutId == 111020) return AdventureBattle_11_111020;
    if (battle.areaId >= 1 && battle.areaId <= 21) return Numbered(AdventureBattle_1, battle.areaId);
    for (const SideArea& area : SideAreas)
        if (area.id == battle.areaId) return area.battle;
    return None;
}

SoundCategory SoundOfMission(MissionType type) {
    switch (type) {
        case MissionType::PhySurvival:
        case MissionType::MagSurvival:
        case MissionType::Advent_Din:
        case MissionType::Advent_Claire:
        case MissionType::Advent_Corvane:
        case MissionType::Advent_Mavrok:
            return AdventMission;
        case MissionType::Event008:
            return Advent_Event008;
        case MissionType::Event009:
            return Advent_Event009;
        case MissionType::Event010:
            return Advent_Event010;
        default:
            return NormalMission;
    }
}

}  // namespace

SoundCategory SoundOfAdventureArea(int32_t areaId) {
    if (areaId >= 1 && areaId <= 21) return Numbered(Adventure_1, areaId);
    for (const SideArea& area : SideAreas)
        if (area.id == areaId) return area.field;
    return None;
}

// Contents that have a sound of their own win over mode and area: contents 4 with mode 0 plays a
// mission sound whatever the area. The first switch has no default, so other contents, -1 among
// them, go on to the mode.
SoundCategory SoundOfBattle(const BattleSoundFacts& battle) {
    switch (battle.contentsType) {
        case Mission:
            return SoundOfMission(battle.missionType);
        case AwakeningContents:
            return Awakening;
        case ManorContents:
            return ManorDefense;
        case SurvivalContents:
            return SurvivalPvp_Phase1;
    }
    if (battle.modeType >= ModeNormal && battle.modeType <= ModeSurvival) return SoundOfAreaBattle(battle);
    switch (battle.modeType) {
        case ModeReflect:
        case ModeFlagNormal:
        case ModeFlagGrand:
            return Pvp;
        case ModeGuildWar:
            return GuildWarOffense;
        case ModeDominion:
            return Dominion;
        case ModeDuel:
            return Arena;
        case ModeRaid:
            return Raid;
        case ModeWorldBoss:
            return WorldBoss_Phase1;
        case ModeIntroTutorial:
            return IntroTutorial;
        case ModeTest:
            return NormalMission;
        default:
            return None;
    }
}

// The survival report returns before the fade speed is touched, so the caller's value stays. All
// other reports set it to 0, even those that answer None.
SoundCategory SoundOfReport(const ReportSoundFacts& report, float& fadeSpeed) {
    if (report.contentsType == SurvivalContents) return ReportViewSurvivalPvp;
    fadeSpeed = 0;
    // A loss in flag contents is decided before the report type is looked at.
    if (!report.isWin)
        return report.contentsType == Flag ? BattleLoseOfFlagPvp : report.reportType == ReportDominion ? BattleLoseDominion : BattleLose;
    switch (report.reportType) {
        case ReportFlagNormal:
        case ReportFlagGrand:
        case ReportRaid:
        case ReportTournament:
        case ReportGuildWar:
            return BattleWinType1;
        case ReportWorldBoss:
        case ReportManor:
            return BattleWinType2;
        case ReportMission:
            // An unknown mission gets no sound, a normal set the first win sound, any other set
            // the second.
            return !report.missionSet ? None : *report.missionSet == MissionSetType::Normal ? BattleWinType1 : BattleWinType2;
        case ReportDominion:
            return BattleWinDominion;
        case ReportAwakening:
            return None;
        default:
            return BattleWinType3;
    }
}

// Two rows of three races share the phases: 14000 to 14002 and 14003 to 14005, so 14004 is phase 2
// like 14001.
SoundCategory SoundOfArenaBoss(int32_t race) {
    switch (race) {
        case 14000:
        case 14003:
            return WorldBoss_Phase1;
        case 14001:
        case 14004:
            return WorldBoss_Phase2;
        case 14002:
        case 14005:
            return WorldBoss_Phase3;
        default:
            return None;
    }
}

}  // namespace game
