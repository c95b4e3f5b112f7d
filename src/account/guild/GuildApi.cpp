/*
 * Answers questions about a house, such as its level, members, titles, belongings and yard, and
 * edits the caller's copy of its records. Limits, prices and durations are read from the balance
 * data at the moment of asking, with a fallback for when that data is absent. No state is kept
 * here: it lives in the guild, team and yard records passed in, mostly lists searched by a key.
 * The Local methods keep double entries out of those lists, and the head counts and joining checks
 * rely on that. ToFound, ToJoin and ToAcceptInvitation combine these questions and return the key
 * of the first objection they meet.
 */
#include "account/guild/GuildApi.h"

#include <algorithm>

#include "account/progress/AchievementContSchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/ExpRecords.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"

namespace game {
namespace {

// May be null, so whoever calls it tests the result and falls back to a value of its own.
const GuildBalanceData* Rules() { return BalanceManager::GetGuildBalanceData(); }
// Null when either the rules or their founding part is absent. The pointer is only borrowed: the
// balance data goes on owning it.
const GuildCreateBalanceData* Founding() { return Rules() ? Rules()->createGuildBalanceData.get() : nullptr; }

// The key is a pointer to the field to compare, so one search serves invitations, applicants,
// members, marks and squares.
template <class T, class Key, class Value>
bool Has(const List<Ptr<T>>& records, Key T::* key, const Value& value) {
    return FindRecord(records, key, value) != nullptr;
}
bool HasId(const List<String>& ids, std::string_view wanted) {
    return std::ranges::any_of(ids, [wanted](const String& id) { return id == wanted; });
}
void PutOnce(List<String>& ids, const String& id) {
    if (!ids.Contains(id)) ids.push_back(id);
}

/// 0: it stays for good.
template <class Row>
int64_t ExpireTime(const Row* row, int64_t timestamp) {
    // A row without a positive duration, or no row at all, gives 0, which IsExpired never takes
    // for expired. With a timestamp of 1000 and a duration of 600 the thing runs out at 1600.
    return row && row->extendDuration > 0 ? timestamp + row->extendDuration : 0;
}
// A record that is already there comes back untouched: adding the same type again doesn't prolong
// it. The result is shared with the list, so a change made through it is a change to the house.
template <class T, class Row>
Ptr<T> FindOrAdd(List<Ptr<T>>& owned, int32_t type, const Row* row, int64_t timestamp) {
    if (const auto known = FindRecord(owned, &T::type, type)) return known;
    const auto made = std::make_shared<T>();
    made->type = type;
    made->expireTime = ExpireTime(row, timestamp);
    owned.push_back(made);
    return made;
}
// 0 has two meanings here: the type isn't in the list, or it is there for good. Whoever must tell
// them apart has to ask for ownership as well.
template <class T>
int64_t ExpiryOf(const List<Ptr<T>>& owned, int32_t type) {
    const auto found = FindRecord(owned, &T::type, type);
    return found ? found->expireTime : 0;
}
// Changes a record that exists and never makes one. For a default mark or square without a record
// of its own this does nothing.
template <class T>
void SetExpiry(const List<Ptr<T>>& owned, int32_t type, int64_t expireTime) {
    if (const auto found = FindRecord(owned, &T::type, type)) found->expireTime = expireTime;
}

// The nine lists are separate fields, so a table of member pointers turns a position into its
// list: position 1 is entry 0, position 9 is entry 8. Position 0 and anything out of range give
// null, which the callers use as "no title". A tenth position needs a new entry here and a higher
// MAX_POSITION.
List<String>* PositionIds(GuildSchema& guild, int32_t position) {
    static constexpr List<String> GuildSchema::* lists[] = {&GuildSchema::posIds1, &GuildSchema::posIds2, &GuildSchema::posIds3,
                                                            &GuildSchema::posIds4, &GuildSchema::posIds5, &GuildSchema::posIds6,
                                                            &GuildSchema::posIds7, &GuildSchema::posIds8, &GuildSchema::posIds9};
    return position >= 1 && position <= GuildApi::MAX_POSITION ? &(guild.*lists[position - 1]) : nullptr;
}

}  // namespace

bool GuildApi::IsValidObjectId(std::string_view id) { return !id.empty() && id != Global::NullObjectId; }
bool GuildApi::IsFormalGuildSchema(const GuildSchema* guild) {
    return guild && IsValidObjectId(guild->masterId.View()) && !guild->members.empty() && guild->mark != 0 && guild->square != 0 &&
           !guild->name.empty();
}

// ---- how it grows ----

int32_t GuildApi::GetGuildLevel(int64_t accumExp) {
    // The table alone may yield a level above the highest one, hence the cap. Without rules or
    // table the level is 0.
    return Rules() && Rules()->expTableData
               ? std::min(Rules()->maxLevel, Rules()->expTableData->CalcLevelAndExpFromAccumulatedExp(accumExp).level)
               : 0;
}
int64_t GuildApi::GetGuildExp(int64_t accumExp) {
    // The remainder comes from the same calculation as the level, but isn't touched by the cap on
    // it.
    return Rules() && Rules()->expTableData ? Rules()->expTableData->CalcLevelAndExpFromAccumulatedExp(accumExp).exp : 0;
}
int64_t GuildApi::GetGuildReqExpToNextLevel(int32_t level) {
    // The fallback is 1 and not 0, so a progress fraction can still be divided by it.
    return Rules() && Rules()->expTableData ? Rules()->expTableData->CalcMaxExp(level) : 1;
}
int32_t GuildApi::GetGuildMaxLevel() { return Rules() ? Rules()->maxLevel : 99; }
// With a base of 20 and 2 per level, a house of level 5 holds 20 + 5 * 2 = 30.
int32_t GuildApi::CalcMaxMemberNum(int32_t level) { return Rules() ? Rules()->memberNumBase + level * Rules()->memberNumPerLevel : level; }
int32_t GuildApi::CalcMaxMemberNumByPosition(int32_t position, int32_t level) {
    const auto* equation = Rules() ? Rules()->FindMaxMemberCountByPositionEquation(position) : nullptr;
    // A position without an equation has room for nobody.
    return equation ? equation->CalcMaxMemberCount(level) : 0;
}

// ---- who belongs to it ----

int32_t GuildApi::GetCurMemberNum(const GuildSchema* guild) { return guild ? int32_t(guild->members.size()) : 0; }
int32_t GuildApi::GetCurApplicantNum(const GuildSchema* guild) { return guild ? int32_t(guild->appls.size()) : 0; }
int32_t GuildApi::GetCurViceMasterNum(const GuildSchema* guild) { return guild ? int32_t(guild->viceMasterIds.size()) : 0; }
int32_t GuildApi::GetCurNormalMemberNum(const GuildSchema* guild) {
    // The 1 is the master, who is in the member list but not among the vice masters. Of 10 members
    // with 2 vice masters, 7 are left. This holds only while the master and the vice masters are
    // members too, and the master isn't listed as a vice master.
    return guild ? GetCurMemberNum(guild) - GetCurViceMasterNum(guild) - 1 : 0;
}
int32_t GuildApi::GetCurInvitationNum(const TeamSchema* team) { return team ? int32_t(team->guildInv.size()) : 0; }
// The limit follows from the experience, so a house that gains a level may have room again.
// Without rules both level and limit are 0, and any house counts as full.
bool GuildApi::IsFull(const GuildSchema& guild) { return GetCurMemberNum(&guild) >= CalcMaxMemberNum(GetGuildLevel(guild.accumExp)); }
int32_t GuildApi::GetMaxApplicantNum() { return Rules() ? Rules()->maxApplicantNum : 1; }
int32_t GuildApi::GetMaxInvitationNum() { return Rules() ? Rules()->maxInvitationNum : 1; }

bool GuildApi::HasInvitation(const TeamSchema* team, std::string_view guildId) {
    return team && Has(team->guildInv, &GuildInvitationSchema::guildId, guildId);
}
bool GuildApi::HasApplicant(const GuildSchema* guild, std::string_view teamId) {
    return guild && Has(guild->appls, &GuildApplicantSchema::teamId, teamId);
}
bool GuildApi::HasMember(const GuildSchema* guild, std::string_view teamId) {
    return guild && Has(guild->members, &GuildMemberSchema::teamId, teamId);
}
bool GuildApi::HasViceMaster(const GuildSchema* guild, std::string_view teamId) { return guild && HasId(guild->viceMasterIds, teamId); }
GuildMemberPrivilegeClass GuildApi::GetMemberPrivilegeClass(const GuildSchema* guild, std::string_view teamId) {
    using enum GuildMemberPrivilegeClass;
    // The id is tested first: an empty one would otherwise match a house whose masterId is empty
    // too, and make nobody its master.
    if (!guild || !IsValidObjectId(teamId)) return Unguileded;
    // From the highest rank down, because a master or vice master is normally a member as well and
    // would be taken for a plain one if members were asked first.
    if (guild->masterId == teamId) return Master;
    if (HasViceMaster(guild, teamId)) return ViceMaster;
    return HasMember(guild, teamId) ? Member : Unguileded;
}

int64_t GuildApi::GetGuildRejoinNormalGuildRemainCooldown(const TeamSchema& team, int64_t now) {
    // A moment that has passed gives 0, not a negative wait. With 1600 allowed and now 1000, 600
    // remain.
    return std::max<int64_t>(0, team.guildJoinAllowTime - now);
}
int64_t GuildApi::GetGuildRejoinTargetGuildRemainCooldown(const GuildSchema* guild, std::string_view teamId, int64_t now) {
    // This wait is kept by the house, in its list of leavers, while the general one above is kept
    // by the team. Who isn't in the list needn't wait.
    const auto left = guild ? FindRecord(guild->leavers, &GuildLeaverSchema::teamId, teamId) : nullptr;
    return left ? std::max<int64_t>(0, left->rejoinAllowTime - now) : 0;
}

// ---- positions ----

const List<String>* GuildApi::GetPositionMembers(const GuildSchema* guild, int32_t position) {
    // The cast lets one lookup serve readers and writers. Nothing is changed through it, and the
    // result is const again.
    return guild ? PositionIds(const_cast<GuildSchema&>(*guild), position) : nullptr;
}
int32_t GuildApi::GetCurPositionCount(const GuildSchema* guild, int32_t position) {
    if (const List<String>* ids = GetPositionMembers(guild, position)) return int32_t(ids->size());
    // Only 0 means "without a title"; other numbers that have no list count nobody.
    if (position != 0) return 0;
    int32_t without = GetCurMemberNum(guild);
    // Starts from all members and takes away the holders of each title: 12 members with 2 and 3
    // holders leave 7. The inner calls use 1 to 9, which have lists, so they return at once and go
    // no deeper. It is right only if each holder is a member and has one title, as
    // SetPositionLocal and RemoveMemberLocal see to.
    for (int32_t other = 1; guild && other <= MAX_POSITION; ++other) without -= GetCurPositionCount(guild, other);
    return without;
}
int32_t GuildApi::GetPosition(const GuildSchema* guild, std::string_view teamId) {
    // Searched from 9 down, so the highest number wins should an id stand in two lists.
    for (int32_t position = MAX_POSITION; position > 0; --position)
        if (HasPosition(guild, position, teamId)) return position;
    return 0;
}
bool GuildApi::HasPosition(const GuildSchema* guild, int32_t position, std::string_view teamId) {
    // Position 0 has no list, so this is false for it even if the team has no title; GetPosition
    // answers that.
    const List<String>* ids = GetPositionMembers(guild, position);
    return ids && HasId(*ids, teamId);
}
void GuildApi::SetPositionLocal(GuildSchema& guild, const String& teamId, int32_t newPosition) {
    if (!IsValidObjectId(teamId.View())) return;
    const int32_t current = GetPosition(&guild, teamId.View());
    // Without this return, setting the same title again would move the team to the end of its
    // list.
    if (current == newPosition) return;
    // Out of the old list before it goes into the new one, so a team holds one title at a time. A
    // new position of 0 has no list, and thus merely takes the title away.
    if (List<String>* ids = PositionIds(guild, current)) std::erase(*ids, teamId);
    if (List<String>* ids = PositionIds(guild, newPosition)) ids->push_back(teamId);
}

// ---- what the server has agreed to ----

void GuildApi::AddMemberLocal(GuildSchema& guild, const String& teamId, int64_t timestamp) {
    // Adding twice keeps the first record and its timestamp. Room isn't checked here; IsFull is
    // for that.
    if (IsValidObjectId(teamId.View()) && !HasMember(&guild, teamId.View()))
        guild.members.push_back(std::make_shared<GuildMemberSchema>(GuildMemberSchema{teamId, timestamp}));
}
void GuildApi::RemoveMemberLocal(GuildSchema& guild, const String& teamId) {
    // Keys and title go along with the member, else GetCurNormalMemberNum and the count for
    // position 0 would subtract somebody who isn't among the members any more. The masterId is
    // left alone; SetMasterLocal hands it on.
    RemoveViceMasterLocal(guild, teamId);
    SetPositionLocal(guild, teamId, 0);
    RemoveRecord(guild.members, &GuildMemberSchema::teamId, teamId);
}
// The former master becomes a plain member unless he is added as a vice master separately.
void GuildApi::SetMasterLocal(GuildSchema& guild, const String& teamId) {
    if (!IsValidObjectId(teamId.View())) return;
    guild.masterId = teamId;
    // Keeps the master out of the vice masters, so that he isn't subtracted twice from the plain
    // members. The house's own copy of the id is passed on, because teamId may refer to an entry
    // of the very list that is being erased from.
    RemoveViceMasterLocal(guild, guild.masterId);
}
void GuildApi::AddViceMasterLocal(GuildSchema& guild, const String& teamId) {
    // A double entry would raise the number of vice masters. Whether the team is a member is up to
    // the caller.
    if (IsValidObjectId(teamId.View())) PutOnce(guild.viceMasterIds, teamId);
}
void GuildApi::RemoveViceMasterLocal(GuildSchema& guild, const String& teamId) { std::erase(guild.viceMasterIds, teamId); }
void GuildApi::AddInvitationLocal(TeamSchema& team, const String& guildId, int64_t timestamp) {
    if (IsValidObjectId(guildId.View()) && !HasInvitation(&team, guildId.View()))
        team.guildInv.push_back(std::make_shared<GuildInvitationSchema>(GuildInvitationSchema{guildId, timestamp}));
}
void GuildApi::RemoveInvitationLocal(TeamSchema& team, const String& guildId) {
    RemoveRecord(team.guildInv, &GuildInvitationSchema::guildId, guildId);
}
// The limit of applicants isn't applied here; ToJoin asks about it beforehand.
void GuildApi::AddApplicantLocal(GuildSchema& guild, const String& teamId, int64_t timestamp) {
    if (IsValidObjectId(teamId.View()) && !HasApplicant(&guild, teamId.View()))
        guild.appls.push_back(std::make_shared<GuildApplicantSchema>(GuildApplicantSchema{teamId, timestamp}));
}
void GuildApi::RemoveApplicantLocal(GuildSchema& guild, const String& teamId) {
    RemoveRecord(guild.appls, &GuildApplicantSchema::teamId, teamId);
}

// ---- rights ----

bool GuildApi::HasCommandPermission(std::string_view command, GuildMemberPrivilegeClass source, GuildMemberPrivilegeClass target) {
    const GuildCommandPermissionData* row = Rules() ? Rules()->FindCommandPermission(command) : nullptr;
    // The row gives a set of bits for the source's rank, one for each rank it may act upon. If it
    // is 6, bits 1 and 2 are set: target 2 gives 6 >> 2 = 1 and is allowed, target 3 gives 0 and
    // is refused. The & 31 keeps the shift within the 32 bits, since a wider one is undefined.
    return row && (uint32_t(row->AllowTargets(source)) >> (uint32_t(target) & 31) & 1) != 0;
}

// ---- what it owns ----

bool GuildApi::IsDefaultGuildMark(int32_t type) { return Rules() && Rules()->defaultGuildMarks.Contains(type); }
bool GuildApi::IsDefaultGuildSquare(int32_t type) { return Rules() && Rules()->defaultGuildSquares.Contains(type); }
// Default marks need no record. The expiry isn't looked at: a mark whose time is over still counts
// until its record is gone, so ask IsExpired as well where that matters.
bool GuildApi::HasGuildMark(const GuildSchema* guild, int32_t type) {
    return IsDefaultGuildMark(type) || (guild && Has(guild->marks, &GuildMarkSchema::type, type));
}
bool GuildApi::HasGuildSquare(const GuildSchema* guild, int32_t type) {
    return IsDefaultGuildSquare(type) || (guild && Has(guild->squares, &GuildSqrSchema::type, type));
}
void GuildApi::AddToSetGuildMark(GuildSchema& guild, int32_t type, int64_t timestamp) {
    FindOrAdd(guild.marks, type, Rules() ? Rules()->FindMarkData(type) : nullptr, timestamp);
}
void GuildApi::AddToSetGuildSquare(GuildSchema& guild, int32_t type, int64_t timestamp) {
    FindOrAdd(guild.squares, type, Rules() ? Rules()->FindSquareData(type) : nullptr, timestamp);
}
void GuildApi::IncGuildOrnament(GuildSchema& guild, int32_t type, int64_t timestamp) {
    // Pieces of one type share a record, and therefore one expiry, which is set with the first
    // piece. Later pieces raise the count only.
    ++FindOrAdd(guild.ornaments, type, Rules() ? Rules()->FindOrnamentData(type) : nullptr, timestamp)->cnt;
}
int32_t GuildApi::GetGuildOrnamentCnt(const GuildSchema* guild, int32_t type) {
    const auto owned = guild ? FindRecord(guild->ornaments, &GuildOrnamentSchema::type, type) : nullptr;
    return owned ? owned->cnt : 0;
}
int64_t GuildApi::GetGuildMarkExpireTime(const GuildSchema* guild, int32_t type) { return guild ? ExpiryOf(guild->marks, type) : 0; }
int64_t GuildApi::GetGuildSquareExpireTime(const GuildSchema* guild, int32_t type) { return guild ? ExpiryOf(guild->squares, type) : 0; }
int64_t GuildApi::GetGuildOrnamentExpireTime(const GuildSchema* guild, int32_t type) {
    return guild ? ExpiryOf(guild->ornaments, type) : 0;
}
void GuildApi::SetGuildMarkExpireTime(GuildSchema& guild, int32_t type, int64_t time) { SetExpiry(guild.marks, type, time); }
void GuildApi::SetGuildSquareExpireTime(GuildSchema& guild, int32_t type, int64_t time) { SetExpiry(guild.squares, type, time); }
void GuildApi::SetGuildOrnamentExpireTime(GuildSchema& guild, int32_t type, int64_t time) { SetExpiry(guild.ornaments, type, time); }

// ---- the yard ----

int32_t GuildApi::GetInitialGuildSquare() { return Rules() ? Rules()->defaultGuildSquares.ValueAt(0) : 0; }
const GuildSquareData* GuildApi::FindGuildSquareData(int32_t type) { return Rules() ? Rules()->FindSquareData(type) : nullptr; }
Ptr<GuildSquareSchema> GuildApi::FindGuildSquare(const List<Ptr<GuildSquareSchema>>& guildSquares, int32_t type) {
    return FindRecord(guildSquares, &GuildSquareSchema::type, type);
}
Ptr<GuildSquareSchema> GuildApi::AddGuildSquare(const String& guildId, int32_t type, List<Ptr<GuildSquareSchema>>& container) {
    // Keeps one plan for each type in the container, and the ornaments already placed on it.
    if (const auto known = FindGuildSquare(container, type)) return known;
    container.push_back(std::make_shared<GuildSquareSchema>(GuildSquareSchema{.guildId = guildId, .type = type}));
    return container.back();
}

// Null both for no yard and for a place on which nothing stands.
static Ptr<GuildSquarePlaceSchema> Place(const GuildSquareSchema* square, int32_t id) {
    return square ? FindRecord(square->places, &GuildSquarePlaceSchema::id, id) : nullptr;
}
bool GuildApi::IsGuildOrnamentSetOnPlace(const GuildSquareSchema* square, int32_t type, int32_t placeId) {
    return square && FirstRecord(square->places, [&](const GuildSquarePlaceSchema& place) {
        // Since 0 stands for anywhere, it can't be used as the id of a real place here.
        return place.type == type && (placeId == 0 || place.id == placeId);
    });
}
int32_t GuildApi::GetGuildOrnamentAtPlace(const GuildSquareSchema* square, int32_t placeId) {
    const auto place = Place(square, placeId);
    return place ? place->type : 0;
}
int32_t GuildApi::GetGuildOrnamentRotAtPlace(const GuildSquareSchema* square, int32_t placeId) {
    const auto place = Place(square, placeId);
    // Three cases: the ornament's own rotation, 180 for a free place in a known yard, and 0 when
    // there is no yard.
    return place ? place->rot : square ? 180 : 0;
}
void GuildApi::SetGuildOrnamentAtPlace(GuildSquareSchema& square, int32_t type, int32_t placeId, int32_t rot) {
    // A free place has no record at all, rather than one of type 0, and the questions above rely
    // on that. Whether the house owns enough pieces isn't checked here.
    if (type == 0) RemoveRecord(square.places, &GuildSquarePlaceSchema::id, placeId);
    else
        PutRecord(square.places, &GuildSquarePlaceSchema::id,
                  std::make_shared<GuildSquarePlaceSchema>(GuildSquarePlaceSchema{placeId, type, rot}));
}

// ---- what it costs and asks ----

List<Ptr<GameResourceData>> GuildApi::GetCreateCosts() { return Founding() ? Founding()->costs : nullptr; }
int32_t GuildApi::GetCreateRequiredTeamLevel() { return Founding() ? Founding()->requiredTeamLevel : 0; }
List<Ptr<GameResourceData>> GuildApi::GetRenameGuildCosts() { return Rules() ? Rules()->renameGuildCosts : nullptr; }
int64_t GuildApi::GetRenameGuildCooldown() { return Rules() ? Rules()->renameGuildCooldown : 0; }
int32_t GuildApi::GetMinDescLength() { return Founding() ? Founding()->minDescLength : 0; }
int32_t GuildApi::GetMaxDescLength() { return Founding() ? Founding()->maxDescLength : 100; }
int32_t GuildApi::GetMinNoticeLength() { return Founding() ? Founding()->minNoticeLength : 0; }
int32_t GuildApi::GetMaxNoticeLength() { return Founding() ? Founding()->maxNoticeLength : 100; }

// The level goes before the wait, so a team that fails both is told of the level.
const char* GuildApi::ToFound(const TeamSchema& team, int64_t now) {
    if (team.level < GetCreateRequiredTeamLevel()) return "code.guildjoinviewcontextcreate.1";
    return GetGuildRejoinNormalGuildRemainCooldown(team, now) > 0 ? "Error_Guild_PenaltyDelayRejoinNormal" : nullptr;
}
static const char* WhatIsMissing(const TeamSchema& team, const GuildSchema& guild) {
    if (team.level < guild.joinReqTeamLv) return "Error_Guild_JoinReqTeamLv";
    // A grade and a count of at most 1 stand for no demand on heroes, so even a team without any
    // passes. A grade of 1 with a count of 2 is a demand, and is counted below.
    if (guild.joinReqActorGrade <= 1 && guild.joinReqActorGradeCnt <= 1) return nullptr;
    // Empty entries are skipped. If two heroes of grade 3 are asked for, a team with grades 4, 3
    // and 2 has two that count and may pass.
    const auto grown =
        std::ranges::count_if(team.actors, [&](const Ptr<ActorSchema>& hero) { return hero && hero->grade >= guild.joinReqActorGrade; });
    return grown < guild.joinReqActorGradeCnt ? "Error_Guild_JoinReqActor" : nullptr;
}
const char* GuildApi::ToJoin(const TeamSchema& team, const GuildSchema& guild, int64_t now) {
    // Only a half-open house takes applications, so the pending application and the full waiting
    // list matter for that kind alone.
    const bool asks = guild.openType == int32_t(GuildOpenType::HalfOpen);
    if (GetGuildRejoinNormalGuildRemainCooldown(team, now) > 0) return "Error_Guild_PenaltyDelayRejoinNormal";
    if (guild.openType == int32_t(GuildOpenType::Closed)) return "Error_Guild_ClosedType";
    // A team can have one application running at a time, whichever house it went to.
    if (asks && IsValidObjectId(team.guildApplId.View())) return "code.guildjoinviewcontextjoin.2";
    if (asks && GetCurApplicantNum(&guild) >= GetMaxApplicantNum()) return "Error_Guild_FullWaiting";
    if (IsFull(guild)) return "Error_Guild_FullMember";
    // The demands come last: a team learns that a house is shut or full before it hears what it
    // lacks itself.
    return WhatIsMissing(team, guild);
}
const char* GuildApi::ToAcceptInvitation(const TeamSchema& team, const GuildSchema& guild, int64_t now) {
    if (GetGuildRejoinNormalGuildRemainCooldown(team, now) > 0) return "Error_Guild_PenaltyDelayRejoinNormal";
    if (IsFull(guild)) return "Error_Guild_FullMember";
    // A closed house lets people in by invitation alone, and its demands are waived for them. In
    // the other kinds they hold for guests as well.
    return guild.openType == int32_t(GuildOpenType::Closed) ? nullptr : WhatIsMissing(team, guild);
}

bool GuildApi::IsCompletedAchievement(const GuildSchema* guild, int32_t aid) {
    // The list is flat and holds pairs: the id packed into the first number, the state in the
    // second. The bound on i + 1 leaves out an unpaired last entry, so of five numbers two pairs
    // are read. The first pair with the id decides.
    for (size_t i = 0; guild && i + 1 < guild->achievements.size(); i += 2)
        if (AchievementContSchemaUtil::GetAidFromHighInt(guild->achievements[i]) == aid)
            return guild->achievements[i + 1] == AchievementContSchemaUtil::Completed;
    return false;
}

}  // namespace game
