/*
 * Lets the player change his own house from one page: its name and description, who may join, its
 * sign, and leaving it or taking it down. Name and description are tried in the input boxes, but a
 * tried level is written straight into the shared house record, with the server's last agreed
 * values kept in accepted. OnEnter has to run first, as it fills accepted and the boxes; LookAgain
 * merges later news without losing what was typed, and OnExit puts the agreed values back into the
 * record. Changes go out through HouseChange, except the sign, which goes through
 * GuildRequestUtil.
 */
#include <algorithm>

#include "account/guild/GuildApi.h"
#include "account/guild/GuildDeals.h"
#include "account/team/Session.h"
#include "core/Numbers.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "engine/ui/UIInput.h"
#include "engine/ui/UIProgressBar.h"
#include "platform/FirebaseHelper.h"
#include "screens/chat/ChatDirectMessage.h"
#include "screens/guild/GuildMgrView.h"
#include "screens/guild/HouseChange.h"
#include "screens/parts/guild/UIGuildMarkInfo.h"
#include "screens/parts/menu/Ways.h"
#include "server/GameClient.h"
#include "server/requests/GuildRequests.h"
#include "server/requests/GuildSquareRequests.h"
#include "text/TimeFormatter.h"
#include "ui/LessAndMore.h"
#include "ui/OptionalParts.h"
#include "ui/UINoticePopup.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(GuildMgrViewContextConfig, guildInfo, nameInput, descInput, joinReqTeamLevelSlider, maxTeamLevel, rankLabel, switcherNewName,
        switcherNewDesc, switcherNewLevel)
METHODS(GuildMgrViewContextConfig, OnEvent_NameChange, OnEvent_NameChangeClick, OnEvent_DescChange, OnEvent_DescChangeClick,
        OnEvent_TypeOpenClick, OnEvent_TypeHalfOpenClick, OnEvent_TypeClosedClick, OnEvent_JoinReqTeamLevelSpinDownClick,
        OnEvent_JoinReqTeamLevelSpinUpClick, OnEvent_JoinReqTeamLevelSliderChange, OnEvent_SetGuildJoinRequirementsClick,
        OnEvent_GuildMarkChangeClick, OnEvent_RankingClick, OnEvent_RemoveGuildClick, OnEvent_LeaveGuildClick)

static constexpr const char* NotAllowed = "code.guildmgrviewcontextconfig.1";
// Asks silently, for callers such as the slider that must not raise an alert.
static bool May(const char* command) { return GuildViewUtil::HasPermission(Team().guild.get(), command); }
static bool IsAllowed(const char* command) {
    if (!May(command)) UIAlert::Refuse(NotAllowed);
    return May(command);
}

// The order matters: the limits are set before text is put into the boxes, and triedLevel is zero
// before LookAgain, so that the level in the record is taken as the agreed one and no earlier
// trial is written over it.
void GuildMgrViewContextConfig::OnEnter() {
    if (!GuildSchema()) return;
    names.Forget();
    descriptions.Forget();
    // Never below 2, because Refresh divides by maxTeamLevel - 1: a table that ends at level 1
    // still gives 2, and so a divisor of 1.
    maxTeamLevel = std::clamp(TeamRows().maxLevel, 2, maxTeamLevel);  // a house that asks for more stays empty
    nameInput->limit = names.MaxLength();
    descInput->limit = descriptions.MaxLength();
    ResetName();
    ResetDesc();
    triedLevel = 0;
    LookAgain();
}
void GuildMgrViewContextConfig::LookAgain() {
    if (!GuildSchema()) return;
    accepted.openType = GuildSchema()->openType;
    // A level equal to triedLevel is taken for the player's own trial still lying in the record,
    // not for news. With 10 agreed and 15 tried, a record showing 15 leaves accepted at 10; a
    // record that now says 12 makes accepted 12, and the next line puts 15 back on show.
    if (GuildSchema()->joinReqTeamLv != triedLevel) accepted.joinReqTeamLv = GuildSchema()->joinReqTeamLv;
    if (triedLevel != 0) GuildSchema()->joinReqTeamLv = triedLevel;
    // A box that still holds what was last put there hasn't been touched, so it may take the new
    // name. Anything else is the player's own writing and stays.
    if (nameInput->Text() == shownName) ResetName();
    if (descInput->Text() == shownDesc) ResetDesc();
    Refresh();
}
/// What was only tried is forgotten.
void GuildMgrViewContextConfig::OnExit() {
    if (!GuildSchema()) return;
    // The other tabs read the same record, so a level that was never saved must not stay in it.
    GuildSchema()->openType = accepted.openType;
    GuildSchema()->joinReqTeamLv = accepted.joinReqTeamLv;
}
// Leaves the input boxes alone, so it can run after any answer without wiping what is being typed.
void GuildMgrViewContextConfig::Refresh() {
    if (!Param() || !GuildSchema()) return;
    if (guildInfo) guildInfo->SetSource(GuildSchema());
    const int32_t rank = Param()->rank;
    Write(rankLabel,
          rank < 1 ? Localizer::LT("code.guildmgrviewcontextconfig.6") : Localizer::LTFormat("code.guildmgrviewcontextconfig.5", rank));
    // Levels 1 to maxTeamLevel are spread over 0 to 1: with a maximum of 99, level 50 gives 49 /
    // 98 = 0.5. The slider's change handler does the reverse, so both must be changed together.
    if (joinReqTeamLevelSlider) joinReqTeamLevelSlider->Set(float(GuildSchema()->joinReqTeamLv - 1) / float(maxTeamLevel - 1));
    ShowEnds(Object(), GuildSchema()->joinReqTeamLv > 1, GuildSchema()->joinReqTeamLv < maxTeamLevel);
    LightNews();
}
// The texts are compared in their cleaned form, the same one the click handlers send. They are
// held against the record, but the level against accepted, because the record already carries the
// tried level and would never differ from itself.
void GuildMgrViewContextConfig::LightNews() {
    if (!GuildSchema()) return;
    Switch(switcherNewName, names.Cleaned(nameInput->Text()) != GuildSchema()->name);
    Switch(switcherNewDesc, descriptions.Cleaned(descInput->Text()) != GuildSchema()->GetLocalizedDesc());
    Switch(switcherNewLevel, GuildSchema()->joinReqTeamLv != accepted.joinReqTeamLv);
}
// shownName must be set together with the box, since LookAgain compares the two to find out
// whether the player has typed.
void GuildMgrViewContextConfig::ResetName() {
    nameInput->SetText(shownName = GuildSchema()->name);
    LightNews();
}
void GuildMgrViewContextConfig::ResetDesc() {
    descInput->SetText(shownDesc = GuildSchema()->GetLocalizedDesc());
    LightNews();
}

// ---- its name and what it says about itself ----

/// The others' pages name the house, and show its sign.
static void HaveOthersLookAgain(const game::GuildSchema& guild) {
    ChatDirectMessage::BroadcastToGuildMembers(ChatDirectMessage::MessageType::HouseKeys, guild, Team()._id);
}

// Text that has been stripped once comes out the same the second time, so a further change event
// caused by SetText would settle at once.
void GuildMgrViewContextConfig::OnEvent_NameChange() {
    nameInput->SetText(GuildViewUtil::RemoveControlChars(nameInput->Text()));
    LightNews();
}
void GuildMgrViewContextConfig::OnEvent_DescChange() {
    descInput->SetText(GuildViewUtil::RemoveControlChars(descInput->Text()));
    LightNews();
}

// Checks run from cheap to costly: the right to do it, whether the name is new at all, its
// wording, the waiting time, and only then the question with its price.
void GuildMgrViewContextConfig::OnEvent_NameChangeClick() {
    if (!GuildSchema() || !IsAllowed("SetGuildName")) return;
    const String name = names.Cleaned(nameInput->Text());
    if (name == GuildSchema()->name) return UIAlert::Refuse("code.guildviewcontextconfig.3");
    // A name that doesn't pass is taken out of the box. The two verdicts named here have their own
    // messages, and whatever else is not Fine shares the last one.
    if (const auto verdict = names.Judge(name); verdict != HouseWords::Fine) {
        ResetName();
        return UIAlert::Refuse(verdict == HouseWords::RefusedBefore ? "code.guildviewcontextconfig.2"
                               : verdict == HouseWords::Undrawable  ? "code.uichatcontextmsg.19"
                                                                    : "code.guildviewcontextconfig.1");
    }
    // What is left of the wait since the last renaming: renamed at 1000 with a cooldown of 500, at
    // 1200 there are 300 left, and at 1500 the way is free. The box keeps the new name here, as
    // nothing is wrong with it.
    if (const int64_t wait = GuildSchema()->renamedAt + GuildApi::GetRenameGuildCooldown() - Now(); wait > 0)
        return UIAlert::Show(Format("{0}\n{1}", Localizer::LT("Error_Guild_PenaltyDelayRenameGuild"),
                                    Localizer::LTFormat("ui.guild.renamelater", TimeFormatter::GetSpecifiedTimeString(wait, 2))));
    // The question names the points of the first cost only, or 0 when the list is empty;
    // HouseChange gets the whole list.
    const auto costs = GuildApi::GetRenameGuildCosts();
    HouseChange<GameRequest::SetGuildName>::Run(
        {.command = "SetGuildName",
         .refused = NotAllowed,
         .question = Localizer::LTFormat("code.guildviewcontextconfig.6", costs.empty() ? 0 : costs[0]->point,
                                         TimeFormatter::GetSpecifiedTimeString(GuildApi::GetRenameGuildCooldown(), 1)),
         .done = "code.guildviewcontextconfig.7",
         .failed =
             [self = Ref(this), name] {
        // The page may be closed or the house lost before the refusal comes, so both are looked at
        // again.
        if (!self || !GuildSchema()) return;
        self->names.Refused(name);
        self->ResetName();
    },
         .costs = costs},
        {GuildSchema()->_id, name}, [name](game::GuildSchema& guild, int64_t time) {
        // The name was captured when the player clicked; the box may hold other text by now.
        HaveOthersLookAgain(guild);
        return GuildDeals::Rename(guild, name, time);
    }, {this, [this](bool) { Refresh(); }});
}

void GuildMgrViewContextConfig::OnEvent_DescChangeClick() {
    if (!GuildSchema() || !IsAllowed("SetGuildDesc")) return;
    const String words = descriptions.Cleaned(descInput->Text());
    // The cleaned words go back into the box, so that the player sees exactly what would be sent.
    descInput->SetText(words);
    if (words == GuildSchema()->GetLocalizedDesc()) return UIAlert::Refuse("code.guildviewcontextconfig.5");
    // Words equal to a default description's key are turned away before Judge sees them, and
    // unlike words that Judge rejects they stay in the box.
    if (GuildRows().defaultGuildDescKeys.Contains(words)) return UIAlert::Refuse("code.guildmgrviewcontextconfig.7");
    if (const auto verdict = descriptions.Judge(words); verdict != HouseWords::Fine) {
        ResetDesc();
        return UIAlert::Refuse(verdict == HouseWords::Undrawable ? "code.guildmgrviewcontextconfig.7" : "code.guildviewcontextconfig.4");
    }
    HouseChange<GameRequest::SetGuildDesc>::Run({.command = "SetGuildDesc",
                                                 .refused = NotAllowed,
                                                 .question = Localizer::LT("code.guildviewcontextconfig.8"),
                                                 .done = "code.guildviewcontextconfig.9",
                                                 .failed =
                                                     [self = Ref(this), words] {
        if (!self || !GuildSchema()) return;
        self->descriptions.Refused(words);
        self->ResetDesc();
    }},
                                                {GuildSchema()->_id, words}, [words](game::GuildSchema& guild, int64_t) {
        guild.desc = words;
    }, {this, [this](bool) { Refresh(); }});
}

// ---- who may come in ----

void GuildMgrViewContextConfig::SetOpenType(GuildOpenType wanted) {
    // Measured against accepted, so choosing the type the server already has sends nothing.
    const auto type = int32_t(wanted);
    if (!GuildSchema() || type == accepted.openType) return;
    HouseChange<GameRequest::SetGuildOpenType>::Run(
        {.command = "SetGuildOpenType", .refused = NotAllowed, .done = "code.guildmgrviewcontextconfig.3"}, {GuildSchema()->_id, type},
        [type](game::GuildSchema& guild, int64_t) { guild.openType = type; }, {this, [this, type](bool done) {
        // Without this, OnExit would put the former type back into the record although the server
        // has the new one.
        if (done) accepted.openType = type;
        Refresh();
    }});
}
// Callers check that there is a house. With 10 agreed, a step to 11 makes triedLevel 11, and the
// step back to 10 makes it 0 again, so LookAgain has nothing left to preserve.
void GuildMgrViewContextConfig::SetLevel(int32_t level) {
    level = GuildSchema()->joinReqTeamLv = std::clamp(level, 1, maxTeamLevel);
    triedLevel = level == accepted.joinReqTeamLv ? 0 : level;
    Refresh();
}
// A step past the end needs no check here: from level 1 it asks for 0, and SetLevel clamps that to
// 1.
void GuildMgrViewContextConfig::OnEvent_JoinReqTeamLevelSpinDownClick() {
    if (GuildSchema() && IsAllowed("SetGuildJoinRequirements")) SetLevel(GuildSchema()->joinReqTeamLv - 1);
}
void GuildMgrViewContextConfig::OnEvent_JoinReqTeamLevelSpinUpClick() {
    if (GuildSchema() && IsAllowed("SetGuildJoinRequirements")) SetLevel(GuildSchema()->joinReqTeamLv + 1);
}
void GuildMgrViewContextConfig::OnEvent_JoinReqTeamLevelSliderChange() {
    if (!Param() || !GuildSchema()) return;
    // The reverse of Refresh: with a maximum of 99, a slider at 0.504 gives 50.39 and so level 50.
    const int32_t level = std::clamp(RoundHalfToEven(joinReqTeamLevelSlider->Value() * float(maxTeamLevel - 1) + 1), 1, maxTeamLevel);
    // Without the right to change it, the present level is set again, which makes Refresh move the
    // handle back. Skipping an unchanged level also keeps the handler from answering its own
    // Refresh over and over.
    if (level != GuildSchema()->joinReqTeamLv) SetLevel(May("SetGuildJoinRequirements") ? level : GuildSchema()->joinReqTeamLv);
}
void GuildMgrViewContextConfig::OnEvent_SetGuildJoinRequirementsClick() {
    if (!GuildSchema() || !IsAllowed("SetGuildJoinRequirements")) return;
    const game::GuildSchema& guild = *GuildSchema();
    if (guild.joinReqTeamLv == accepted.joinReqTeamLv) return UIAlert::Refuse("code.guildmgrviewcontextconfig.4");
    // The hero grade and count go along unchanged, as the request carries all the requirements at
    // once. Nothing is applied to the record on success, because SetLevel has already written the
    // level there.
    HouseChange<GameRequest::SetGuildJoinRequirements>::Run(
        {.command = "SetGuildJoinRequirements", .refused = NotAllowed, .done = "code.guildviewcontextconfig.10"},
        {guild._id, guild.joinReqTeamLv, guild.joinReqActorGrade, guild.joinReqActorGradeCnt}, [](game::GuildSchema&, int64_t) {},
        {this, [this, level = guild.joinReqTeamLv](bool done) {
        // The level that was sent becomes the agreed one, even if the player has moved on since.
        // After a failure the trial stays, and with it the lit switch, so he can try again.
        if (done) accepted.joinReqTeamLv = level, triedLevel = 0;
        Refresh();
    }});
}

// ---- the sign, the ladder, and out ----

void GuildMgrViewContextConfig::OnEvent_GuildMarkChangeClick() {
    if (!GuildSchema() || !IsAllowed("SetGuildMark")) return;
    // The callback needs the popup, but Show returns it only after the callback has been made. The
    // shared holder is filled afterwards, and a result that came earlier would find it empty and
    // be dropped.
    const auto popup = std::make_shared<Ref<UIGuildMarkSelectPopup>>();
    *popup = UIGuildMarkSelectPopup::Show(GuildSchema(), OwnedCallback<UIPopupResult>{this, [this, popup](UIPopupResult result) {
        if (result != UIPopupResult::Yes || !*popup || !GuildSchema()) return;
        if ((*popup)->GuildMark() == GuildSchema()->mark) return;  // it hangs there already
        // The house is captured as well as the page: the members of the house whose sign was
        // changed are told even if this page has closed meanwhile.
        GuildRequestUtil::RequestSetGuildMark(GuildSchema(), (*popup)->GuildMark(), [self = Ref(this), guild = GuildSchema()](bool done) {
            if (done) {
                HaveOthersLookAgain(*guild);
                UIAlert::Tell("code.guildmgrviewcontextconfig.2");
            }
            if (self) self->Refresh();
        });
    }});
}
void GuildMgrViewContextConfig::OnEvent_RankingClick() { Ways::guildRanking(); }

// Both callers pass literals for command and notice; notice is kept as a bare pointer until the
// answer comes, so it must live that long.
template <class R>
void GuildMgrViewContextConfig::Leave(const char* command, std::optional<GuildMemberPrivilegeClass> among, const String& question,
                                      const char* notice) {
    if (!GuildSchema()) return;
    HouseChange<R>::Run({.command = command, .refused = NotAllowed, .question = question, .among = among}, {GuildSchema()->_id},
                        [](game::GuildSchema& guild, int64_t time) {
        // The others are told while the player still belongs to the house; MoveOut ends that.
        HaveOthersLookAgain(guild);
        GuildDeals::MoveOut(Team(), time);
    }, {[notice](bool done) {
        // Holds no page, only the notice, so the way back to the camp doesn't depend on this page
        // still being there.
        if (!done) return;
        GuildViewUtil::ShutdownNSGuild();
        FirebaseHelper::UpdateGuildJoined(Team());
        UINoticePopup::Show(Localizer::LT(notice), [](UIPopupResult) { ViewLoader::Instance().BackTo(game::ViewType::CampView); });
    }});
}
static String Span(int64_t wait) { return TimeFormatter::GetSpecifiedTimeString(wait, 1); }
// The house is checked here already, because the question counts its members: with 12 in it, it
// names 11, leaving out the player himself.
void GuildMgrViewContextConfig::OnEvent_RemoveGuildClick() {
    if (!GuildSchema()) return;
    Leave<GameRequest::RemoveGuild>("RemoveGuild", std::nullopt,
                                    Localizer::LTFormat("code.guildviewcontextconfig.12",
                                                        Span(GuildRows().rejoinGuildBalanceData->leavedMemberRejoinNormalGuildCooldown),
                                                        GuildApi::GetCurMemberNum(GuildSchema().get()) - 1),
                                    "code.guildviewcontextconfig.13");
}
// No check for a house is needed before Leave, which makes its own; the question is built from the
// balance tables alone.
void GuildMgrViewContextConfig::OnEvent_LeaveGuildClick() {
    const GuildRejoinBalanceData& waits = *GuildRows().rejoinGuildBalanceData;
    Leave<GameRequest::LeaveGuild>("LeaveGuild", GuildMemberPrivilegeClass::Member,
                                   Localizer::LTFormat("code.guildviewcontextconfig.15", Span(waits.leavedMemberRejoinNormalGuildCooldown),
                                                       Span(waits.leavedMemberRejoinTargetGuildCooldown)),
                                   "code.guildviewcontextconfig.16");
}

}  // namespace game
