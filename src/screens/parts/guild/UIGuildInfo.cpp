/*
 * Answers what a guild's layout asks for its labels and switches, from the guild set as source and
 * the player's own team. OnRefresh hands two answerers to AnswerLayout: one turns a key into a
 * value, the other a condition into yes or no. Runs of consecutive keys are answered by arithmetic
 * on their numbers, so the order in the header is part of the logic here. Conditions without a
 * case of their own end in HasPermission, which reads a table of commands.
 */
#include "screens/parts/guild/UIGuildInfo.h"

#include <algorithm>

#include "account/guild/GuildApi.h"
#include "account/guild/GuildPermission.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/object/MayLack.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/guild/UIGuildMarkInfo.h"
#include "screens/parts/menu/Ways.h"
#include "text/TimeFormatter.h"

namespace game {

MEMBERS(UIGuildInfo, guildMarkInfo, labelFormatters, switchers)
MAY_LACK(UIGuildInfo, guildMarkInfo)
METHODS(UIGuildInfo, ShowHouse)
MEMBERS(UIGuildListElem, windows)
MEMBERS(UIGuildList)

namespace {

using Key = UIGuildInfo::LabelFormatterValueType;
using Condition = UIGuildInfo::LabelFormatterConditionType;

// The level is worked out from the gathered experience each time; the limits below that depend on
// it follow at once when accumExp changes.
int32_t LevelOf(const GuildSchema& guild) { return GuildApi::GetGuildLevel(guild.accumExp); }
// Only the first cost is shown; an empty list or a null first entry counts as 0.
int32_t FirstPoint(const List<Ptr<GameResourceData>>& costs) { return costs.empty() || !costs[0] ? 0 : costs[0]->point; }

// Two waits can hold at once, one for any guild and one for this guild, and the longer one counts:
// 5000 and 2000 give 5000.
int64_t Penalty(const GuildSchema& guild) {
    const int64_t now = Now();
    return std::max(GuildApi::GetGuildRejoinNormalGuildRemainCooldown(Team(), now),
                    GuildApi::GetGuildRejoinTargetGuildRemainCooldown(&guild, Team()._id.View(), now));
}

/// The number in a name like "CurPosition3Count", when the key is one of that row.
template <class K>
bool IsOneOf(K key, K first, int32_t count, int32_t& number) {
    // The subtraction is signed, so a key before the row gives a negative number and fails. With
    // CurPosition0Count = 50, key 53 gives 3, while 60 gives 10 and is outside a row of 10. The
    // number is written even when the answer is no, so use it only after true.
    number = int32_t(key) - int32_t(first);
    return number >= 0 && number < count;
}

}  // namespace

String UIGuildInfo::GetNoRequirementText() { return Localizer::LT("code.uiguildinfo.3"); }

// A closed guild refuses at once, an open one skips the applicant rules, and any other type must
// pass them. All that are left then need a free member place and the right to ask.
bool UIGuildInfo::CanRequestJoin(const GuildSchema& guild, const TeamSchema& team) {
    if (guild.openType == int32_t(GuildOpenType::Closed)) return false;
    if (guild.openType != int32_t(GuildOpenType::Open)) {
        // Counts the applicants as they would be with the player among them. With 4 on the list he
        // makes 5, but if he is already one of the 4 it stays 4.
        const int32_t withTeam = GuildApi::GetCurApplicantNum(&guild) + !GuildApi::HasApplicant(&guild, team._id.View());
        // One pending application, to whatever guild, is enough to refuse. The list may be filled
        // exactly to its maximum, hence > and not >=.
        if (GuildApi::IsValidObjectId(team.guildApplId.View()) || withTeam > GuildApi::GetMaxApplicantNum()) return false;
    }
    return GuildApi::GetCurMemberNum(&guild) < GuildApi::CalcMaxMemberNum(LevelOf(guild)) &&
           GuildPermission::HasPermission(&guild, "RequestGuildJoin", GuildMemberPrivilegeClass::Unguileded);
}

// Without a source, or for a key that has no answer, the value is empty.
FormatValue UIGuildInfo::LabelFormatterValueProvider(Key value) const {
    if (!Source()) return {};
    const GuildSchema& guild = *Source();
    int32_t position = 0;
    // The position keys have no cases in the switch, so both rows are tried before it. The
    // position runs from 0 to 9.
    if (IsOneOf(value, Key::CurPosition0Count, 10, position)) return GuildApi::GetCurPositionCount(&guild, position);
    if (IsOneOf(value, Key::MaxPosition0Count, 10, position)) return GuildApi::CalcMaxMemberNumByPosition(position, LevelOf(guild));
    switch (value) {
        case Key::OpenType:
            // Types 1 to 3 use the texts 4 to 6, so type 2 reads "code.uiguildinfo.5". Any other
            // type gives an empty text instead of a key that may not exist.
            return guild.openType >= 1 && guild.openType <= 3 ? Localizer::LT(Format("code.uiguildinfo.{0}", 3 + guild.openType))
                                                              : String();
        case Key::Name:
            // Text typed by players is escaped, so that markup in it shows as plain characters;
            // the description and the notice get the same.
            return EscapeMarkup(guild.name.View());
        case Key::Desc:
            return guild.desc.empty() ? Localizer::LT("ui.guild.nomotto") : EscapeMarkup(guild.GetLocalizedDesc().View());
        case Key::Level:
            return LevelOf(guild);
        case Key::ExpCurrent:
            return GuildApi::GetGuildExp(guild.accumExp);
        case Key::ExpRequire:
            return GuildApi::GetGuildReqExpToNextLevel(LevelOf(guild));
        case Key::JoinReqTeamLevel:
            return guild.joinReqTeamLv;
        case Key::JoinReqActorGrade:
        case Key::JoinReqActorGradeCnt:
            // Grade 1 stands for no requirement, and then the count means nothing either, so both
            // keys give the same text.
            if (guild.joinReqActorGrade == 1) return GetNoRequirementText();
            return value == Key::JoinReqActorGrade ? guild.joinReqActorGrade : guild.joinReqActorGradeCnt;
        case Key::Notice:
            return guild.notice.empty() ? Localizer::LT("code.uiguildinfo.7") : String(EscapeMarkup(guild.notice.View()));
        case Key::GuildCoin:
            return GuildApi::GetGuildCoin(&guild);
        case Key::CurMemberCount:
            return GuildApi::GetCurMemberNum(&guild);
        case Key::MaxMemberCount:
            return GuildApi::CalcMaxMemberNum(LevelOf(guild));
        case Key::ViceMasterClassCount:
            return GuildApi::GetCurViceMasterNum(&guild);
        case Key::NormalMemberClassCount:
            return GuildApi::GetCurNormalMemberNum(&guild);
        case Key::CurApplicantCount:
            return GuildApi::GetCurApplicantNum(&guild);
        case Key::MaxApplicantCount:
            return GuildApi::GetMaxApplicantNum();
        case Key::PenaltyRemainTime:
            return TimeFormatter::GetRemainTimeString(Penalty(guild));
        case Key::CurInvitationCount:
            // Invitations are counted for the player's team, not for the guild on show.
            return GuildApi::GetCurInvitationNum(&Team());
        case Key::MaxInvitationCount:
            return GuildApi::GetMaxInvitationNum();
        case Key::CreateCost:
            // The costs do not depend on the guild, yet they too are answered only while a source
            // is set.
            return FirstPoint(GuildApi::GetCreateCosts());
        case Key::RenameCost:
            return FirstPoint(GuildApi::GetRenameGuildCosts());
        default:
            return {};
    }
}

/// Rights, in the order of their conditions: the command, and to whom it is done.
bool UIGuildInfo::HasPermission(Condition condition) const {
    using enum GuildMemberPrivilegeClass;
    // A marker outside the real classes, for commands that are not done to a member. It selects
    // the call without a target below and is never passed on.
    constexpr auto Own = GuildMemberPrivilegeClass(-1);
    // Entry i belongs to the condition TeamHasPermissionRemoveGuild + i. Whoever adds, removes or
    // moves an entry must do the same in the header, or all later conditions ask for the wrong
    // right. SetGuildViceMaster stands twice: on a Member it appoints, on a ViceMaster it takes
    // the rank away.
    constexpr struct {
        const char* command;
        GuildMemberPrivilegeClass target;
    } rights[] = {{"RemoveGuild", Own},
                  {"SendGuildInvitation", Unguileded},
                  {"AcceptGuildJoin", Unguileded},
                  {"RejectGuildJoin", Unguileded},
                  {"RemoveGuildMember", Member},
                  {"LeaveGuild", Member},
                  {"SetGuildName", Own},
                  {"SetGuildDesc", Own},
                  {"SetGuildOpenType", Own},
                  {"SetGuildMemberPosition", Member},
                  {"SetGuildViceMaster", Member},
                  {"SetGuildViceMaster", ViceMaster},
                  {"SetGuildMaster", Member},
                  {"RequestGuildJoin", Unguileded},
                  {"SetGuildMark", Own},
                  {"SetGuildJoinRequirements", Own},
                  {"SetGuildNotice", Own}};
    // The subtraction is unsigned, so a condition before the first one wraps to a huge number and
    // one test covers both ends. TeamHasPermissionSetPermission is 140 and gives entry 10;
    // TeamIsPosition1 is 151, gives 21 and is refused.
    const size_t at = size_t(condition) - size_t(Condition::TeamHasPermissionRemoveGuild);
    if (at >= std::size(rights)) return false;
    // The source is not tested again, because LabelFormatterConditionChecker has already turned
    // away an empty one.
    const GuildSchema* guild = Source().get();
    return rights[at].target == Own ? GuildPermission::HasPermission(guild, rights[at].command)
                                    : GuildPermission::HasPermission(guild, rights[at].command, rights[at].target);
}

bool UIGuildInfo::LabelFormatterConditionChecker(Condition condition) const {
    if (!Source()) return false;
    const GuildSchema& guild = *Source();
    const TeamSchema& team = Team();
    // The player's class within the guild on show, so a member of another guild does not pass for
    // a member here.
    const auto keys = GuildApi::GetMemberPrivilegeClass(&guild, team._id.View());
    const auto isType = [&guild](GuildOpenType type) { return guild.openType == int32_t(type); };
    int32_t position = 0;
    // This row starts at position 1, hence the + 1: IsFullPosition3 is 33, gives the number 2 and
    // asks about position 3. TeamIsPosition1 and its row work the same way.
    if (IsOneOf(condition, Condition::IsFullPosition1, 9, position))
        return GuildApi::GetCurPositionCount(&guild, position + 1) >= GuildApi::CalcMaxMemberNumByPosition(position + 1, LevelOf(guild));
    if (IsOneOf(condition, Condition::TeamIsPosition1, 9, position)) return GuildApi::HasPosition(&guild, position + 1, team._id.View());
    switch (condition) {
        case Condition::Always:
            return true;
        case Condition::IsTypeOpen:
            return isType(GuildOpenType::Open);
        case Condition::IsTypeHalfOpen:
            return isType(GuildOpenType::HalfOpen);
        case Condition::IsTypeClosed:
            return isType(GuildOpenType::Closed);
        case Condition::CanSetRequirements:
            // Names the two types instead of excluding Closed, so an unknown type gives false
            // here, although NotTypeClosed is true for it.
            return isType(GuildOpenType::Open) || isType(GuildOpenType::HalfOpen);
        case Condition::NotTypeOpen:
            return !isType(GuildOpenType::Open);
        case Condition::NotTypeHalfOpen:
            return !isType(GuildOpenType::HalfOpen);
        case Condition::NotTypeClosed:
            return !isType(GuildOpenType::Closed);
        case Condition::IsMaxLevel:
            return LevelOf(guild) == GuildApi::GetGuildMaxLevel();
        case Condition::IsNotMaxLevel:
            return LevelOf(guild) < GuildApi::GetGuildMaxLevel();
        case Condition::IsZeroMember:
            return guild.members.empty();
        case Condition::IsFullMember:
            return GuildApi::GetCurMemberNum(&guild) >= GuildApi::CalcMaxMemberNum(LevelOf(guild));
        case Condition::IsFullApplicant:
            return GuildApi::GetCurApplicantNum(&guild) >= GuildApi::GetMaxApplicantNum();
        case Condition::TeamIsMaster:
            return keys == GuildMemberPrivilegeClass::Master;
        case Condition::TeamIsViceMaster:
            return keys == GuildMemberPrivilegeClass::ViceMaster;
        case Condition::TeamIsNormalMember:
            return keys == GuildMemberPrivilegeClass::Member;
        case Condition::TeamIsMember:
            // The master and the vice master count as members too; only TeamIsNormalMember leaves
            // them out.
            return keys != GuildMemberPrivilegeClass::Unguileded;
        case Condition::TeamIsNotMember:
            return keys == GuildMemberPrivilegeClass::Unguileded;
        case Condition::TeamInOtherGuild:
            // Both halves are needed: a team without a guild also has an id that differs from this
            // one.
            return GuildApi::IsValidObjectId(team.guildId.View()) && team.guildId != guild._id;
        case Condition::TeamIsUnguilded:
            return !GuildApi::IsValidObjectId(team.guildId.View());
        case Condition::TeamHasInvitation:
            return GuildApi::HasInvitation(&team, guild._id.View());
        case Condition::TeamIsApplicant:
            return GuildApi::HasApplicant(&guild, team._id.View());
        case Condition::TeamIsFullInvitation:
            return GuildApi::GetCurInvitationNum(&team) >= GuildApi::GetMaxInvitationNum();
        case Condition::TeamInPenaltyTime:
            return Penalty(guild) > 0;
        case Condition::TeamHasPermissionSendInvitation:
            return HasPermission(condition) && !GuildApi::HasInvitation(&team, guild._id.View());
        // Both conditions ask the full joining rule, not just the right. The RequestGuildJoin
        // entry in the table is therefore not reached from here, but it keeps the later entries in
        // their places.
        case Condition::TeamHasPermissionRequestJoin:
        case Condition::CanRequestJoin:
            return CanRequestJoin(guild, team);
        case Condition::HasBed:
            return !GuildApi::IsFull(guild);
        case Condition::CanVisit:
            // An empty guild has nobody to visit, and the player's own is not visited this way.
            return !guild.members.empty() && keys == GuildMemberPrivilegeClass::Unguileded;
        default:
            // Takes the remaining TeamHasPermission conditions; whatever lies outside the table
            // comes back false.
            return HasPermission(condition);
    }
}

void UIGuildInfo::OnRefresh() {
    // Without a source the layout is left as it was, not cleared.
    if (!Source()) return;
    AnswerLayout([this](Key value) { return LabelFormatterValueProvider(value); },
                 [this](Condition condition) { return LabelFormatterConditionChecker(condition); });
    // A layout may do without the mark, so it is tested first.
    if (guildMarkInfo) guildMarkInfo->SetSource(Source()->mark);
}

void UIGuildInfo::ShowHouse() {
    if (Source()) Ways::guildOf(Source()->_id);
}

void UIGuildListElem::ShowAtWindows(const List<int32_t>& heroes) {
    // Goes by the windows, not by the heroes: with three windows and two heroes the third is
    // hidden, and heroes beyond the last window are ignored.
    for (size_t i = 0; i < windows.size(); ++i) {
        // A missing window still uses up its index, so the hero of that index is skipped and does
        // not move to the next window.
        if (!windows[i]) continue;
        windows[i]->Object().SetActive(i < heroes.size());
        // The test keeps the index within the list, as a hidden window has no hero to read.
        if (i < heroes.size()) windows[i]->SetPicture(IllustTable::Instance().GetTexture(heroes[i]));
    }
}

}  // namespace game
