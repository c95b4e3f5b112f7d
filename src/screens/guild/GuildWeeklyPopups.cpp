/*
 * Shows achievements of the player and his guild, lets their rewards be taken, and starts sets
 * anew when their time is up. The base popup does the work for the weekly set: Refresh rebuilds
 * list, score line, timer and take-all button, and runs again after a taking or a reset. The guild
 * popup steers the same path through its overrides of Kinds, Standing and Refresh, and adds tabs
 * with filters. The alert stands apart and answers GuildSyncManager::WeekReached with the score in
 * TeamCache.
 */
#include "screens/guild/GuildWeeklyPopups.h"

#include <algorithm>

#include "account/guild/GuildApi.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "account/progress/AchievementProgressUpdater.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "core/ByItself.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "screens/guild/GuildRequestUtil.h"
#include "screens/guild/GuildSyncManager.h"
#include "screens/progress/CompleteAchievementSequence.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/AchievementRequests.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/PopupLayer.h"
#include "ui/UILoader.h"

namespace game {

MEMBERS(UIGuildChallengeAchievementPopup, labelHow, labelCurScore, labelResetTime, listAchievements, objTakeAll)
MAY_LACK(UIGuildChallengeAchievementPopup, labelHow, labelResetTime)
METHODS(UIGuildChallengeAchievementPopup, OnCompleteAllAchievement)
MEMBERS(UIGuildAchievementPopup, tabMode, objNothing, objAllDone)
METHODS(UIGuildAchievementPopup, ChangeTab, OnCompleteAllAchievement)
MEMBERS(UIGuildMemberWeeklyAchievementAlert, labelDone)

static const Subscription reached = GuildSyncManager::WeekReached.Add(
    [] { UIGuildMemberWeeklyAchievementAlert::Show(Session::Instance().TeamCache()->GuildMemberWeeklyAchievementScore); });

// Null while there is no balance data, so callers check the result before they use it.
static const AchievementSetData* Find(AchievementSetType kind) {
    const AchievementBalanceData* rules = BalanceManager::GetAchievementBalanceData();
    return rules ? rules->FindAchievementSetData(kind) : nullptr;
}
/// Periods that are over begin anew, here as on the server.
static void BeginPeriods(int64_t now) {
    // The empty command list adds no progress; the calls are made for what the updater does with
    // the time. Team and guild keep separate records, so each has its own call.
    AchievementProgressUpdater::UpdateCmds(Team(), Empty, AchievementProgressUpdaterParamMaker::MakeDefaultParam(now));
    if (Team().guild)
        AchievementProgressUpdater::UpdateGuildCmds(*Team().guild, Empty, AchievementProgressUpdaterParamMaker::MakeDefaultParam(now));
}

// Kinds is asked anew on each call, so in the guild popup this set changes with the tab.
const AchievementSetData* UIGuildChallengeAchievementPopup::Set() const { return Find(Kinds().front()); }
// Sources follow the order of Kinds, and a kind without data is passed over.
AchievementSources UIGuildChallengeAchievementPopup::All() const {
    AchievementSources sources = Empty;
    for (const AchievementSetType kind : Kinds())
        if (const AchievementSetData* set = Find(kind))
            for (const auto& data : set->achievementDatas) sources.push_back(UIAchievementInfoSource::OfTeam(*data));
    return sources;
}

void UIGuildChallengeAchievementPopup::Show(UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIGuildChallengeAchievementPopup>("Ui/Popup/Guild/GuildChallengeAchievementPopup", std::move(callback));
    if (!popup) return;
    // Written only while Raid is locked; otherwise labelHow keeps the text it has.
    if (!UnlockDescTool::IsUnlocked(UnlockId::Raid))  // houses take companies in before the Night Watch does
        Write(popup->labelHow, Localizer::LTFormat("ui.guild.week.later", UnlockDescTool::BuildLockNotice(UnlockId::Raid)));
    popup->Refresh();
}

// ---- what the house has done ----

void UIGuildAchievementPopup::Show(int32_t wanted) {
    auto* popup = UIPopupBase::Show<UIGuildAchievementPopup>("Ui/Popup/Guild/GuildAchievementPopup");
    if (!popup) return;
    // Set before a tab is opened: ChangeTab and RenewAchievementList copy it into their lambdas,
    // which a later change wouldn't reach.
    popup->wantedDeed = wanted;
    BeginPeriods(Now());
    popup->tabMode->Init("Default");
    GuildRequestUtil::LookedAgain.RemoveAllOf(popup);
    // Goes through ChangeTab with the current tab, so filter and list are renewed together.
    GuildRequestUtil::LookedAgain.Add(popup, [popup] { popup->ChangeTab(popup->tabMode->Source()); });
}
std::vector<AchievementSetType> UIGuildAchievementPopup::Kinds() const {
    using enum AchievementSetType;
    const String& tab = tabMode->Source();
    if (tab == "GuildMember") return {GuildMemberAchievement};
    // Under "Complete" GuildAchievement stands first, so the timer and the reset request follow
    // the guild's set there.
    return tab == "Complete" ? std::vector{GuildAchievement, GuildMemberAchievement} : std::vector{GuildAchievement};
}
// The achievement value carries its state as well, which IsCompleted reads from it, so deeds are
// compared by GetAid and not by the whole value.
static bool IsDeed(const Ptr<UIAchievementInfoSource>& source, int32_t deed) {
    return AchievementContSchemaUtil::GetAid(source->achievement) == deed;
}
/// Steps that wait to be taken are all shown, and of those ahead the next one, beside that for which somebody has come.
static AchievementSources WaitingAndNext(const AchievementSources& sources, int32_t wanted) {
    AchievementSources shown = Empty;
    // Relies on the steps of a group lying side by side, in order: groups 3, 5, 3 would show group
    // 3 twice.
    int32_t ahead = -1;  // the group whose next step is shown already
    for (const auto& source : sources) {
        const AchievementData* data = source->CachedAchievementData();
        if (!data || AchievementContSchemaUtil::IsCompleted(source->achievement)) continue;
        const bool isWaiting = AchievementContSchemaUtil::IsWaitComplete(source->achievement, *data);
        // A waiting step, or one with a groupIdx below 0, is shown without touching `ahead`. For
        // the rest the exchange tells whether the group has changed: with groups 3, 3, 5 it
        // returns -1, 3, 3, so the first and third are shown and the second isn't.
        const bool isNext = isWaiting || data->groupIdx < 0 || std::exchange(ahead, data->groupIdx) != data->groupIdx;
        // The wanted deed gets past the rule of one step per group, but not past the test for
        // completed ones above.
        if (!isNext && !IsDeed(source, wanted)) continue;
        shown.push_back(source);
    }
    return shown;
}
void UIGuildAchievementPopup::ChangeTab(const String& tab) {
    if (tab == "Complete") listAchievements->customFilter = UIAchievementListFilter::AfterCompleteFilter;
    else listAchievements->customFilter = [wanted = wantedDeed](const auto& sources) { return WaitingAndNext(sources, wanted); };
    // The filter has to be in place by now, since Refresh renews the list and then counts what it
    // lets through.
    Refresh();
}
void UIGuildAchievementPopup::Refresh() {
    // The base goes first: it renews the list whose filtered sources decide the two notes below,
    // and it sets objTakeAll, which the last line may take back.
    UIGuildChallengeAchievementPopup::Refresh();
    const bool isComplete = tabMode->Source() == "Complete", isEmpty = listAchievements->FilteredSources().empty();
    game::Show(objNothing, isEmpty && isComplete);
    game::Show(objAllDone, isEmpty && !isComplete);
    // CanTake looks at the sources before filtering, so it could show the button here for a step
    // that this tab hides.
    if (isComplete) game::Show(objTakeAll, false);
}
// Not virtual: it hides the base's method, and a call through a base pointer would go past the
// check for the right. That right is needed on the "Default" tab, where the deeds are the house's
// own.
void UIGuildAchievementPopup::OnCompleteAllAchievement() {
    if (tabMode->Source() == "Default" && !GuildViewUtil::HasPermission(Team().guild.get(), "GuildAchievement"))
        return UIAlert::Refuse("code.achievementviewcontextguild.1");
    UIGuildChallengeAchievementPopup::OnCompleteAllAchievement();
}
String UIGuildAchievementPopup::Standing() const {
    const String& tab = tabMode->Source();
    if (tab == "GuildMember") return Localizer::LT("ui.guild.deeds.mine");
    return Localizer::LTFormat(tab == "Default" ? "ui.guild.deeds.house" : "code.uiguildinfopopup.5",
                               GuildApi::GetGuildCoin(Team().guild.get()));
}

// ---- the player's own week ----

String UIGuildChallengeAchievementPopup::Standing() const {
    return Localizer::LTFormat("code.uiguildchallengeachievementpopup.1",
                               Session::Instance().TeamCache()->GuildMemberWeeklyAchievementScore);
}

// The list is renewed first because CanTake reads its sources.
void UIGuildChallengeAchievementPopup::Refresh() {
    RenewAchievementList();
    RefreshCurScoreLabel();
    SetTimeEventSystem();
    game::Show(objTakeAll, CanTake());
}
bool UIGuildChallengeAchievementPopup::CanTake() const {
    return std::ranges::any_of(listAchievements->Sources(), [](const auto& source) {
        const AchievementData* data = source->CachedAchievementData();
        return data && AchievementContSchemaUtil::IsWaitComplete(source->achievement, *data);
    });
}

void UIGuildChallengeAchievementPopup::RenewAchievementList() {
    // Goes by the first kind: without its data the list stays as it was, even if a second kind has
    // some.
    if (!Set()) return;
    listAchievements->customSorter = [wanted = wantedDeed](AchievementSources& sources) {
        UIAchievementListSorter::AchievementDefaultSorter(sources);
        // Being stable, the partition keeps the default order within both parts: 4, 7, 9 with 7
        // wanted becomes 7, 4, 9.
        std::ranges::stable_partition(sources, [wanted](const auto& source) { return IsDeed(source, wanted); });
    };
    listAchievements->postProcessor = [this](UIAchievementListElem& row) { row.onCompleteAchievement = [this] { Taken(); }; };
    listAchievements->SetSourceList(All()).Renew();
}
void UIGuildChallengeAchievementPopup::Taken() {
    const ByItself happens;  // the next one lies beside it
    Refresh();
}
void UIGuildChallengeAchievementPopup::RefreshCurScoreLabel() { Write(labelCurScore, Standing()); }
void UIGuildChallengeAchievementPopup::OnCompleteAllAchievement() {
    List<int64_t> all = Empty;
    // RunAll gets each source, waiting or not, filtered out or not. They are copied because Taken
    // renews the list they come from.
    for (const auto& source : listAchievements->Sources()) all.push_back(source->achievement);
    CompleteAchievementSequence::RunAll(all, {this, [this](bool) { Taken(); }});  // one may be refused, and the others taken
}

void UIGuildChallengeAchievementPopup::SetTimeEventSystem() {
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    // Refresh comes through here each time, so the earlier plan is cleared first. A set without a
    // resetPlan is then left with no timer running.
    times.Clear();
    if (!Set() || !Set()->resetPlan) return;
    times.SetPlanStartTime("resetAchievementSet", TimeEventPriority::VeryHigh, Set()->resetPlan)
        .SetOnUpdate([this](int64_t remaining) {
        Write(labelResetTime, Localizer::LTFormat("commonstring.msg.refreshAfterSometime", TimeFormatter::GetRemainTimeString(remaining)));
    }).SetOnTime([this](int64_t) { return RequestResetAchievementsByTime(), TimeEventOnTimeResult::StopRunning; });
}
void UIGuildChallengeAchievementPopup::RequestResetAchievementsByTime() {
    // The popup may be gone when the answer comes. The periods begin anew all the same, and the
    // steps that need self are passed over.
    const auto begin = [self = Ref(this)] {
        BeginPeriods(GameClient::Instance().LastTimestamp());
        // Stands before Refresh, so that the score line already shows 0.
        if (self && self->Kinds().front() == AchievementSetType::GuildMemberWeeklyAchievement)
            Session::Instance().TeamCache()->GuildMemberWeeklyAchievementScore = 0;
        if (self) self->Refresh();
    };
    // The first kind picks the request: the "Default" and "Complete" tabs reset the guild's
    // achievements, the "GuildMember" tab and the weekly popup the player's.
    if (Kinds().front() == AchievementSetType::GuildAchievement)
        AskServer<GameRequest::ResetGuildAchievementsByTime>({Team().guildId}, begin);
    else AskServer<GameRequest::ResetAchievementsByTime>({}, begin);
}

void UIGuildMemberWeeklyAchievementAlert::Show(int32_t points) {
    // One alert per world is kept and used again; the prefab is loaded only while there is none
    // and a layer to hang it on.
    static PerWorld<Ref<UIGuildMemberWeeklyAchievementAlert>> shown;
    PopupLayer* layer = PopupLayer::Instance();
    const auto made = shown || !layer ? nullptr : UILoader::LoadPrefab("Ui/Prefab/Alert/UIGuildMemberWeeklyAchievementAlert");
    if (made) shown = made->Instantiate(layer->GetWorld(), &layer->Object()).Get<UIGuildMemberWeeklyAchievementAlert>();
    // Still null if there was no layer or no prefab, and then nothing is told.
    if (!shown) return;
    Write(shown->labelDone, Localizer::LTFormat("ui.guild.week", points));
    // A kept alert may have been switched off since its last showing, so it is made active before
    // it plays.
    shown->Object().SetActive(true);
    shown->PlayAnim();
}

}  // namespace game
