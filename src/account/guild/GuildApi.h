#pragma once

#include "data/GuildRecords.h"

namespace game {

struct TeamSchema;

/// The rules of houses, for the client and the servers alike. Questions may be asked of no house (null): it has nothing, and allows
/// nothing.
class GuildApi {
public:
    static constexpr int32_t MAX_POSITION = 9;

    /// Neither empty nor the one that stands for none.
    static bool IsValidObjectId(std::string_view objectId);
    /// One that is complete: a keyholder, a member, a sign, a yard and a name. Null isn't.
    static bool IsFormalGuildSchema(const GuildSchema* guild);

    // ---- how it grows ----
    static int32_t GetGuildLevel(int64_t accumExp);
    static int64_t GetGuildExp(int64_t accumExp);  // within the level
    static int64_t GetGuildReqExpToNextLevel(int32_t level);
    static int32_t GetGuildMaxLevel();
    static int32_t CalcMaxMemberNum(int32_t level);
    static int32_t CalcMaxMemberNumByPosition(int32_t position, int32_t level);

    // ---- who belongs to it ----
    static int32_t GetCurMemberNum(const GuildSchema* guild);
    static int32_t GetCurApplicantNum(const GuildSchema* guild);
    static int32_t GetCurViceMasterNum(const GuildSchema* guild);
    static int32_t GetCurNormalMemberNum(const GuildSchema* guild);
    static int32_t GetCurInvitationNum(const TeamSchema* team);
    static bool IsFull(const GuildSchema& guild);
    static int32_t GetMaxApplicantNum();
    static int32_t GetMaxInvitationNum();
    static bool HasInvitation(const TeamSchema* team, std::string_view guildId);
    static bool HasApplicant(const GuildSchema* guild, std::string_view teamId);
    static bool HasMember(const GuildSchema* guild, std::string_view teamId);
    static bool HasViceMaster(const GuildSchema* guild, std::string_view teamId);
    static GuildMemberPrivilegeClass GetMemberPrivilegeClass(const GuildSchema* guild, std::string_view teamId);

    /// What is left to wait for whoever has left a house: for any other one, and for that one.
    static int64_t GetGuildRejoinNormalGuildRemainCooldown(const TeamSchema& team, int64_t now);
    static int64_t GetGuildRejoinTargetGuildRemainCooldown(const GuildSchema* guild, std::string_view teamId, int64_t now);

    // ---- positions: titles, beside the keys that somebody has ----
    /// Null for no position, and no house.
    static const List<String>* GetPositionMembers(const GuildSchema* guild, int32_t position);
    static int32_t GetCurPositionCount(const GuildSchema* guild, int32_t position);  // 0: of those who have none
    static int32_t GetPosition(const GuildSchema* guild, std::string_view teamId);   // 0: none
    static bool HasPosition(const GuildSchema* guild, int32_t position, std::string_view teamId);
    static void SetPositionLocal(GuildSchema& guild, const String& teamId, int32_t newPosition);

    // ---- what the server has agreed to ----
    static void AddMemberLocal(GuildSchema& guild, const String& teamId, int64_t timestamp);
    static void RemoveMemberLocal(GuildSchema& guild, const String& teamId);  // with his keys and his position
    static void SetMasterLocal(GuildSchema& guild, const String& teamId);
    static void AddViceMasterLocal(GuildSchema& guild, const String& teamId);
    static void RemoveViceMasterLocal(GuildSchema& guild, const String& teamId);
    static void AddInvitationLocal(TeamSchema& team, const String& guildId, int64_t timestamp);
    static void RemoveInvitationLocal(TeamSchema& team, const String& guildId);
    static void AddApplicantLocal(GuildSchema& guild, const String& teamId, int64_t timestamp);
    static void RemoveApplicantLocal(GuildSchema& guild, const String& teamId);

    // ---- rights ----
    /// A command without a row is refused to everybody.
    static bool HasCommandPermission(std::string_view command, GuildMemberPrivilegeClass source, GuildMemberPrivilegeClass target);

    // ---- what it owns. Some of it is lent for a time, which begins at `timestamp`; an expiry of 0 or less never comes ----
    static int64_t GetGuildCoin(const GuildSchema* guild) { return guild ? guild->gcoin : 0; }
    static bool IsDefaultGuildMark(int32_t type);
    static bool IsDefaultGuildSquare(int32_t type);
    static bool HasGuildMark(const GuildSchema* guild, int32_t type);  // those of every house count, too
    static bool HasGuildSquare(const GuildSchema* guild, int32_t type);
    static void AddToSetGuildMark(GuildSchema& guild, int32_t guildMarkType, int64_t timestamp);
    static void AddToSetGuildSquare(GuildSchema& guild, int32_t guildSquareType, int64_t timestamp);
    static void IncGuildOrnament(GuildSchema& guild, int32_t guildOrnamentType, int64_t timestamp);
    static int32_t GetGuildOrnamentCnt(const GuildSchema* guild, int32_t type);
    static int64_t GetGuildMarkExpireTime(const GuildSchema* guild, int32_t type);
    static int64_t GetGuildSquareExpireTime(const GuildSchema* guild, int32_t type);
    static int64_t GetGuildOrnamentExpireTime(const GuildSchema* guild, int32_t type);
    static void SetGuildMarkExpireTime(GuildSchema& guild, int32_t type, int64_t expireTime);
    static void SetGuildSquareExpireTime(GuildSchema& guild, int32_t type, int64_t expireTime);
    static void SetGuildOrnamentExpireTime(GuildSchema& guild, int32_t type, int64_t expireTime);
    static bool IsExpired(int64_t expireTime, int64_t now) { return expireTime > 0 && expireTime <= now; }

    // ---- the yard: which ornament stands where ----
    static int32_t GetInitialGuildSquare();
    static const GuildSquareData* FindGuildSquareData(int32_t type);
    static Ptr<GuildSquareSchema> FindGuildSquare(const List<Ptr<GuildSquareSchema>>& guildSquares, int32_t type);
    /// The house's plan of that yard; a new one when there is none.
    static Ptr<GuildSquareSchema> AddGuildSquare(const String& guildId, int32_t type, List<Ptr<GuildSquareSchema>>& container);
    /// With `placeId` 0: anywhere.
    static bool IsGuildOrnamentSetOnPlace(const GuildSquareSchema* square, int32_t ornamentType, int32_t placeId);
    static int32_t GetGuildOrnamentAtPlace(const GuildSquareSchema* square, int32_t placeId);
    static int32_t GetGuildOrnamentRotAtPlace(const GuildSquareSchema* square, int32_t placeId);  // 180 where nothing stands
    static void SetGuildOrnamentAtPlace(GuildSquareSchema& square, int32_t ornamentType, int32_t placeId, int32_t rot);  // 0: takes it away

    // ---- what it costs and asks ----
    static List<Ptr<GameResourceData>> GetCreateCosts();
    static int32_t GetCreateRequiredTeamLevel();
    static List<Ptr<GameResourceData>> GetRenameGuildCosts();
    static int64_t GetRenameGuildCooldown();
    static int32_t GetMinDescLength();
    static int32_t GetMaxDescLength();
    static int32_t GetMinNoticeLength();
    static int32_t GetMaxNoticeLength();

    /// Why this company may not found a house yet: the key of what it is told. Null: it may, once it pays.
    static const char* ToFound(const TeamSchema& team, int64_t now);
    /// Why this company may not join that house: the key of what it is told. Null: it may.
    static const char* ToJoin(const TeamSchema& team, const GuildSchema& guild, int64_t now);
    /// Who was invited needn't ask, but there must be room, and a level where the house isn't shut.
    static const char* ToAcceptInvitation(const TeamSchema& team, const GuildSchema& guild, int64_t now);

    static bool IsCompletedAchievement(const GuildSchema* guild, int32_t aid);
};

}  // namespace game
