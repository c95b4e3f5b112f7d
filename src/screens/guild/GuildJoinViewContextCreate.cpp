/*
 * Lets a player without a house draft one and found it. Entering puts a fresh draft into Param;
 * the handlers change that draft and call Refresh, which redraws the controls from it. The name in
 * the draft is a checked one: it is filled in after the server's yes and emptied as soon as the
 * typed text differs, and an empty name blocks founding through WhyNot. From the click, founding
 * passes the costs and a question before the request goes out. Draft() dereferences
 * Param()->guildSchema, so the draft has to exist before anything calls it.
 */
#include <algorithm>

#include "account/guild/GuildApi.h"
#include "account/guild/GuildDeals.h"
#include "account/team/Session.h"
#include "core/MersenneTwister.h"
#include "core/Numbers.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "engine/ui/UIInput.h"
#include "engine/ui/UIProgressBar.h"
#include "screens/guild/GuildJoinView.h"
#include "screens/guild/GuildRequestUtil.h"
#include "screens/parts/flow/RequestSequence.h"
#include "screens/parts/guild/UIGuildMarkInfo.h"
#include "server/AskServer.h"
#include "server/requests/GuildRequests.h"
#include "text/TimeFormatter.h"
#include "ui/AskPlayer.h"
#include "ui/LessAndMore.h"
#include "ui/UIAlert.h"
#include "ui/UINoticePopup.h"

namespace game {

MEMBERS(GuildJoinViewContextCreate, guildInfo, nameInput, joinReqTeamLevelSlider, labelWait, maxTeamLevel, switcherCanBuild,
        switcherHasWords)
METHODS(GuildJoinViewContextCreate, OnEvent_ShowCreationPrerequisiteClick, OnEvent_NameChange, OnEvent_NameCheckClick,
        OnEvent_TypeOpenClick, OnEvent_TypeHalfOpenClick, OnEvent_TypeClosedClick, OnEvent_JoinReqTeamLevelSpinDownClick,
        OnEvent_JoinReqTeamLevelSpinUpClick, OnEvent_JoinReqTeamLevelSliderChange, OnEvent_GuildMarkChangeClick, OnEvent_CreateClick)

void GuildJoinViewContextCreate::OnEnter() {
    const GuildBalanceData& rules = GuildRows();
    const auto draft = Param()->guildSchema = std::make_shared<GuildSchema>();
    const auto words = int32_t(rules.descPresetLocalizeKeys.size());
    // The guard keeps an empty preset list from being indexed; the draft then simply has no
    // description.
    if (words > 0) draft->desc = rules.descPresetLocalizeKeys[size_t(MersenneTwister().Next(0, words - 1))];
    draft->openType = int32_t(GuildOpenType::Open);
    draft->joinReqTeamLv = draft->joinReqActorGrade = draft->joinReqActorGradeCnt = 1;
    draft->mark = rules.defaultGuildMarks.ValueAt(0);
    draft->square = GuildApi::GetInitialGuildSquare();
    name.Forget();
    nameInput->SetText(Empty);
    nameInput->limit = name.MaxLength();
    // At least 2, because Refresh divides by maxTeamLevel - 1. With a limit of 99, records that
    // end at 60 give 60 and records that end at 120 give 99. The result is stored back, so a later
    // visit can lower the limit but not raise it.
    maxTeamLevel = std::clamp(TeamRows().maxLevel, 2, maxTeamLevel);  // a house that asks for more stays empty
    Refresh();
    WaitAfterMovingOut();
}
// The countdown's callbacks hold a bare this and write to the label, so they end with the visit.
void GuildJoinViewContextCreate::OnExit() { TimeEventSystem::Attach(Object()).Clear(); }

/// Whoever has just left a house can think of a new one meanwhile.
void GuildJoinViewContextCreate::WaitAfterMovingOut() {
    const int64_t left = GuildApi::GetGuildRejoinNormalGuildRemainCooldown(Team(), Now());
    if (left <= 0) return;
    TimeEventSystem::Attach(Object())
        .SetTimeout("MovedOut", TimeEventPriority::Medium, left)
        .SetOnUpdate([this](int64_t remaining) {
        Write(labelWait, Localizer::LTFormat("ui.guild.buildlater", TimeFormatter::GetRemainTimeString(remaining)));
    }).SetOnTime([this](int64_t) {
        // WhyNot depends on the clock, and nothing else redraws when the wait ends; without this
        // Refresh the switcher would stay as it was.
        Write(labelWait, Empty);
        Refresh();
        return TimeEventOnTimeResult::StopRunning;
    });
}

/// Null: the house can be built, once it is paid for.
const char* GuildJoinViewContextCreate::WhyNot() const {
    // Reasons that lie with the team come before the missing name, so the player isn't sent to
    // pick a name for a house he can't found yet.
    if (const char* whyNot = GuildApi::ToFound(Team(), Now())) return whyNot;
    return Draft().name.empty() ? "code.guildviewcontextcreate.2" : nullptr;
}

void GuildJoinViewContextCreate::Refresh() {
    if (!Param() || !Param()->guildSchema) return;
    if (guildInfo) guildInfo->SetSource(Param()->guildSchema);
    Switch(switcherCanBuild, !WhyNot());
    Switch(switcherHasWords, !name.Cleaned(nameInput->Text()).empty());
    // Level 1 lies at 0 and maxTeamLevel at 1: with a maximum of 99, level 50 gives 49 / 98 = 0.5.
    if (joinReqTeamLevelSlider) joinReqTeamLevelSlider->Set(float(Draft().joinReqTeamLv - 1) / float(maxTeamLevel - 1));
    ShowEnds(Object(), Draft().joinReqTeamLv > 1, Draft().joinReqTeamLv < maxTeamLevel);
}

void GuildJoinViewContextCreate::OnEvent_ShowCreationPrerequisiteClick() {
    UINoticePopup::Show(Localizer::LTFormat("ui.guild.founding", GuildApi::GetCreateRequiredTeamLevel()));
}

// ---- its name: whatever is changed in it has to be asked for anew ----

void GuildJoinViewContextCreate::OnEvent_NameChange() {
    nameInput->SetText(GuildViewUtil::RemoveControlChars(nameInput->Text()));
    // The cleaned text is compared, so a change that cleaning takes out again doesn't cost the
    // player his checked name.
    if (name.Cleaned(nameInput->Text()) != Draft().name) Draft().name = Empty;
    Refresh();
}
// Empties the draft's name and the field together. Null for the reason means that no words of our
// own are shown.
void GuildJoinViewContextCreate::ForgetName(const char* why) {
    Draft().name = Empty;
    nameInput->SetText(Empty);
    Refresh();
    if (why) UIAlert::Refuse(why);
}
void GuildJoinViewContextCreate::OnEvent_NameCheckClick() {
    const String wanted = name.Cleaned(nameInput->Text());
    if (wanted.empty()) return ForgetName("code.guildviewcontextcreate.8");
    // What can be judged here is turned away without a request; the server is asked about the
    // rest.
    switch (name.Judge(wanted)) {
        case HouseWords::Invalid:
            return ForgetName("code.guildviewcontextcreate.1");
        case HouseWords::Undrawable:
            return ForgetName("code.uichatcontextmsg.19");
        case HouseWords::RefusedBefore:
            return ForgetName("code.guildviewcontextcreate.3");
        case HouseWords::Fine:
            break;
    }
    if (wanted == Draft().name) return UIAlert::Tell("code.guildviewcontextcreate.4");
    AskServer<GameRequest::CheckGuildName>(this, {wanted}, [this, wanted] {
        if (!Param()) return;
        Draft().name = wanted;
        Refresh();
        UIAlert::Tell("code.guildviewcontextcreate.5");
    }, [this, wanted] {
        if (!Param()) return;
        // Kept in name, which is where Judge finds the names that were refused before.
        name.Refused(wanted);
        ForgetName(nullptr);
    });
}

// ---- who may come in ----

void GuildJoinViewContextCreate::SetOpenType(GuildOpenType type) {
    Draft().openType = int32_t(type);
    Refresh();
}
void GuildJoinViewContextCreate::SetLevel(int32_t level) {
    // The spin buttons pass the level plus or minus one unchecked; the range from 1 to
    // maxTeamLevel is kept here.
    Draft().joinReqTeamLv = std::clamp(level, 1, maxTeamLevel);
    Refresh();
}
void GuildJoinViewContextCreate::OnEvent_JoinReqTeamLevelSliderChange() {
    if (!Param() || !Param()->guildSchema) return;
    // The reverse of the formula in Refresh: with a maximum of 99, 0.5 * 98 + 1 = 50. An unchanged
    // level ends here, so a slider that Refresh has set can't start another round.
    const int32_t level = std::clamp(RoundHalfToEven(joinReqTeamLevelSlider->Value() * float(maxTeamLevel - 1) + 1), 1, maxTeamLevel);
    if (level != Draft().joinReqTeamLv) SetLevel(level);
}
void GuildJoinViewContextCreate::OnEvent_GuildMarkChangeClick() {
    // The callback is made before Show returns the popup, so both share a holder that is filled in
    // afterwards. Capturing the Ref itself would copy it while still empty.
    const auto popup = std::make_shared<Ref<UIGuildMarkSelectPopup>>();
    *popup = UIGuildMarkSelectPopup::Show(Param()->guildSchema, OwnedCallback<UIPopupResult>{this, [this, popup](UIPopupResult result) {
        if (result != UIPopupResult::Yes || !*popup) return;
        Draft().mark = (*popup)->GuildMark();
        Refresh();
    }});
}

// ---- hanging up the sign ----

void GuildJoinViewContextCreate::OnEvent_CreateClick() {
    // Asked again at the click, as time has passed since the switcher was last set.
    if (const char* whyNot = WhyNot()) return UIAlert::Refuse(whyNot);
    using Missing = GameResourceNotAppliablePopupUtil;
    const GameResources missing = GameResourceDataUtil::GetNotAppliableGameResources(GuildApi::GetCreateCosts(), Team(), Now());
    if (missing.empty()) return RequestCreateGuild();
    Missing::Show(missing, Missing::RewardOption::Ok, [self = Ref(this)](Missing::Result result) {
        // The popup can outlive this context, hence the Ref. Ok goes on to the same question as
        // when nothing is missing.
        if (self && result == Missing::Result::Ok) self->RequestCreateGuild();
    });
}
void GuildJoinViewContextCreate::RequestCreateGuild() {
    AskPlayer(*this, Localizer::LT("code.guildviewcontextcreate.6"), [this] {
        GuildRequestUtil::RequestCreateGuild(Param()->guildSchema, [self = Ref(this)](bool worked) {
            if (!worked && self && self->Param()) {  // somebody may have been quicker with that name
                // The typed text stays in the field, unlike in ForgetName, but it has to be
                // checked again before the next try.
                self->Draft().name = Empty;
                self->Refresh();
            }
            if (!worked) return;
            UINoticePopup::Show(Localizer::LT("code.guildviewcontextcreate.7"), [](UIPopupResult) { GuildViewUtil::EnterNewHouse(); });
        });
    });
}

}  // namespace game
