/*
 * Copies chosen parts of one guild record into another, a block of fields for each unit. Fields of
 * units not asked for keep what the target had.
 */
#include "account/guild/GuildSyncUnit.h"

#include "engine/base/ForEach.h"

namespace game {

#define COPY(member) to.member = from.member;
// Uses units, from and to by name, so it works just where these exist.
#define UNIT(unit, ...)                         \
    if (Contains(units, GuildSyncUnit::unit)) { \
        ENGINE_FOR_EACH(COPY, __VA_ARGS__)      \
    }

// Units above Raid have no block here and copy nothing.
void CopyGuildUnits(GuildSyncUnit units, const GuildSchema& from, GuildSchema& to) {
    UNIT(Basic, deletedAt, openType, name, renamedAt, desc, notice, gcoin, accumExp, joinReqTeamLv, joinReqActorGrade, joinReqActorGradeCnt,
         creatorId)
    UNIT(Mark, mark, marks)
    UNIT(Square, square, squares)
    UNIT(Ornaments, ornaments)
    UNIT(Achievement, achievementSets, achievements)
    UNIT(Member, masterId, viceMasterIds, members)
    UNIT(Position, posIds1, posIds2, posIds3, posIds4, posIds5, posIds6, posIds7, posIds8, posIds9)
    UNIT(Applicant, appls)
    UNIT(Leaver, leavers)
    UNIT(Raid, raidStats)
}

#undef UNIT
#undef COPY

}  // namespace game
