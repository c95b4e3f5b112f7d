/*
 * Declares the view of one guild, a list row built on it, and the list of such rows. The layout
 * asks by numbered keys, and UIGuildInfo answers them from its source whenever it is refreshed.
 * The row adds pictures of heroes, which are set by a call of their own after the source. The list
 * shows or hides its fixed places by the number of guilds that pass the filter.
 */
#pragma once

#include "data/GuildRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
class UITexture;
}

namespace game {

class UIGuildMarkInfo;
struct TeamSchema;

/// A house: the player's own, another's, or one that is only being thought of.
class UIGuildInfo : public UIInfo<GuildSchema> {
    // The numbers matter. CurPosition0Count, MaxPosition0Count, IsFullPosition1 and
    // TeamIsPosition1 each begin a run that is read by subtraction, so its names must stay
    // consecutive: 50 to 59 for the first. The TeamHasPermission run from 130 to 146 must also
    // match the table in HasPermission entry by entry. A new key belongs outside these runs, or in
    // the table as well.
    COMPONENT(UIGuildInfo, UIInfo<GuildSchema>)
    LAYOUT_ASKS((None = 0, OpenType = 11, Name, Desc, Level, ExpCurrent, ExpRequire, JoinReqTeamLevel = 20, JoinReqActorGrade,
                 JoinReqActorGradeCnt, Notice, GuildCoin = 25, CurMemberCount = 30, MaxMemberCount, ViceMasterClassCount,
                 NormalMemberClassCount, CurApplicantCount, MaxApplicantCount, PenaltyRemainTime = 40, CurPosition0Count = 50,
                 CurPosition1Count, CurPosition2Count, CurPosition3Count, CurPosition4Count, CurPosition5Count, CurPosition6Count,
                 CurPosition7Count, CurPosition8Count, CurPosition9Count, MaxPosition0Count = 70, MaxPosition1Count, MaxPosition2Count,
                 MaxPosition3Count, MaxPosition4Count, MaxPosition5Count, MaxPosition6Count, MaxPosition7Count, MaxPosition8Count,
                 MaxPosition9Count, CurInvitationCount = 90, MaxInvitationCount, CreateCost = 100, RenameCost),
                (Always = 0, IsTypeOpen = 10, IsTypeHalfOpen, IsTypeClosed, CanSetRequirements, NotTypeOpen, NotTypeHalfOpen, NotTypeClosed,
                 IsMaxLevel, IsNotMaxLevel, IsZeroMember, IsFullMember, IsFullApplicant, IsFullPosition1 = 31, IsFullPosition2,
                 IsFullPosition3, IsFullPosition4, IsFullPosition5, IsFullPosition6, IsFullPosition7, IsFullPosition8, IsFullPosition9,
                 TeamIsMaster = 100, TeamIsViceMaster, TeamIsNormalMember, TeamIsMember, TeamIsNotMember, TeamInOtherGuild, TeamIsUnguilded,
                 TeamHasInvitation = 110, TeamIsApplicant, TeamIsFullInvitation, TeamInPenaltyTime, TeamHasPermissionRemoveGuild = 130,
                 TeamHasPermissionSendInvitation, TeamHasPermissionAcceptAppliant, TeamHasPermissionRejectApplicant,
                 TeamHasPermissionRemoveMember, TeamHasPermissionLeaveGuild, TeamHasPermissionSetGuildName, TeamHasPermissionSetGuildDesc,
                 TeamHasPermissionSetGuildOpenType, TeamHasPermissionSetPosition, TeamHasPermissionSetPermission,
                 TeamHasPermissionUnsetPermission, TeamHasPermissionSetMaster, TeamHasPermissionRequestJoin, TeamHasPermissionSetGuildMark,
                 TeamHasPermissionSetGuildJoinRequirements, TeamHasPermissionSetGuildNotice, TeamIsPosition1 = 151, TeamIsPosition2,
                 TeamIsPosition3, TeamIsPosition4, TeamIsPosition5, TeamIsPosition6, TeamIsPosition7, TeamIsPosition8, TeamIsPosition9,
                 CanRequestJoin = 170, CanVisit = 180, HasBed))
public:
    // Reads the guild, the team and the clock afresh at each call. PenaltyRemainTime is thus as
    // old as the last time the layout asked.
    FormatValue LabelFormatterValueProvider(LabelFormatterValueType value) const;
    // Without a source each condition is false, even the negative ones, so IsTypeOpen and
    // NotTypeOpen can both be false.
    bool LabelFormatterConditionChecker(LabelFormatterConditionType condition) const;

    /// Somebody has touched its name.
    void ShowHouse();

    /// Whether its door can be knocked at. Why a company is turned down all the same is GuildApi::ToJoin's to say.
    static bool CanRequestJoin(const GuildSchema& guild, const TeamSchema& team);
    // Also what the label shows for the grade and its count when the guild asks for nothing.
    static String GetNoRequirementText();

protected:
    void OnRefresh() override;

private:
    // Knows only the TeamHasPermission run and needs a source; other conditions give false.
    bool HasPermission(LabelFormatterConditionType condition) const;
    Ref<UIGuildMarkInfo> guildMarkInfo;
};

class UIGuildListElem : public UIGuildInfo {
    COMPONENT(UIGuildListElem, UIGuildInfo)
public:
    using UIGuildInfo::SetSourceOnly;
    // The tags are reset before the new source goes in, so those of the house shown before do not
    // stay on the row.
    UISource<GuildSchema>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        ResetTags();
        return UIGuildInfo::SetSourceOnly(source, param);
    }
    // ShowAtWindows does not use this number but goes by the size of the list of windows.
    static constexpr size_t Windows = 3;
    /// Heroes by their races. Without one a window is empty.
    void ShowAtWindows(const List<int32_t>& heroes);

private:
    // Window i shows hero i. An entry may be empty and is then passed over.
    List<Ref<UITexture>> windows;
};
class UIGuildList : public UIList<UIGuildListElem, GuildSchema> {
    COMPONENT(UIGuildList, UIList<UIGuildListElem, GuildSchema>)
protected:
    /// Where houses have places of their own, some may stay empty.
    void OnRenewed() override {
        // With five places and three houses, places 0 to 2 are shown and 3 and 4 hidden. Each
        // place is set both ways, so a hidden one comes back when the list grows.
        for (size_t i = 0; i < predefinedElems.size(); ++i)
            if (predefinedElems[i]) predefinedElems[i]->Object().SetActive(int(i) < FilteredSourceCount());
    }
};

}  // namespace game
