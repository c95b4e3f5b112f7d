/*
 * Asks the server what is new for the player, merges the answer into the team and its caches, and
 * then lets registered handlers take up unfinished battles and greet him. RequestEnterMainViews
 * starts a routine on the current view; the reply is applied by a callback that doesn't need the
 * routine, which only waits for it to go on. Handlers enter themselves in two tables through
 * Greets and Resumes objects and are called in the order of their enums, one at a time, each
 * answering with a bool. Flags kept per world remember the last arrival, whether the player has
 * been out and whether battles were looked for.
 */
#include "screens/parts/startup/EnterMainViewsUtil.h"

#include "account/economy/CashShopProductSchemaUtil.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "account/team/TeamDeals.h"
#include "account/team/TeamSaveData.h"
#include "core/Reply.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/EventRecords.h"
#include "data/LiveEventRecords.h"
#include "data/PlanRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "engine/app/Application.h"
#include "engine/base/PerWorld.h"
#include "engine/object/World.h"
#include "engine/ui/UISystem.h"
#include "platform/Push.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "ui/ProgressBlock.h"
#include "ui/TouchShield.h"
#include "ui/UIPopupBase.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

constexpr int64_t CheckInterval = 1800000;  // the server looks for these rewards at most so often
using Show = void (*)(const EnterMainViewsUtil::Answer&, Func<void(bool)>);

// Static inside the function, so the table is there for a Greets object built during static
// initialization, in whatever order the files come. Places that nobody has taken stay null and are
// skipped.
Show* Greetings() {
    static Show all[int(EnterMainViewsUtil::Greeting::Count)] = {};
    return all;
}

using Check = void (*)(Func<void(bool)>);
Check* UnfinishedBattles() {
    static Check all[int(EnterMainViewsUtil::Unfinished::Count)] = {};
    return all;
}

// Set when a request finds the player in the adventure view, and needed before anything greets him
// in the camp.
PerWorld<bool> hasBeenOut;  // on the road, since the sign-in
// Reset by the first arrival after a sign-in, so that Resume is started once for each.
PerWorld<bool> hasResumed;  // what a lost connection left undecided
PerWorld<int64_t> lastArrival;

// A time of 0 means never asked. The difference has to be greater than the interval; exactly
// 1800000 isn't due yet.
bool IsDue(int64_t last, int64_t now) { return last == 0 || now - last > CheckInterval; }

/// For whoever has stayed signed in for a year, one takes the place of last year's.
template <class T>
void Begin(List<Ptr<T>>& events, int32_t T::* which, const List<Ptr<T>>& fresh) {
    for (const Ptr<T>& event : fresh) PutRecord(events, which, event);
}

}  // namespace

EnterMainViewsUtil::Greets::Greets(Greeting place, void (*show)(const Answer&, Func<void(bool)>)) { Greetings()[int(place)] = show; }
EnterMainViewsUtil::Resumes::Resumes(Unfinished which, void (*check)(Func<void(bool)>)) { UnfinishedBattles()[int(which)] = check; }

Event<const EnterMainViewsUtil::Arrival&>& EnterMainViewsUtil::onEntered() {
    static Event<const Arrival&> event;
    return event;
}

// The earliest moment after `now` at which a new arrival would count: the nearer of the two
// midnights, or an edge in the time plan of a login achievement if that comes sooner.
int64_t EnterMainViewsUtil::NextArrivalThatCounts(int64_t now) {
    // Days end at the servers' midnight, seasons at that of UTC.
    constexpr int64_t Day = PlanSchemaUtil::OneDay;
    const int64_t zone = TimeUtil::ServerTimeZoneOffset();
    // Shifts into the servers' time, rounds up to the next day and shifts back. With a zone of +9
    // hours at 10:00 UTC, the servers have 19:00 and their midnight is at 15:00 UTC, before the
    // 24:00 of UTC.
    int64_t next = std::min((now / Day + 1) * Day, ((now + zone) / Day + 1) * Day - zone);
    for (const auto& set : AchievementRows().achievementSetDatas)
        for (const auto& data : set->achievementDatas) {
            if (data->type != int32_t(AchievementType::LoginCount)) continue;
            for (const auto& limit : data->limits) {
                const PlanSchema* hours = limit->timeRangePlan.get();
                if (!hours) continue;
                const int64_t end = PlanSchemaUtil::GetLastTimeRangeOfPlan(hours, now).end;  // then comes by letter what wasn't taken
                next = std::min(next, now < end ? end : PlanSchemaUtil::GetNextTimeRangeOfPlan(hours, now).start);
            }
        }
    return next;
}

bool EnterMainViewsUtil::IsArrivalDue() {
    constexpr int64_t Moment = 2000;  // the servers have to be there first
    // Reckoned from the last arrival, not from now: the result from now would lie ahead and never
    // be due. Before the first request lastArrival is 0, and nothing is due.
    return *lastArrival > 0 && NextArrivalThatCounts(*lastArrival) <= Now() - Moment;
}

// Stays true until Apply sets that time, so it has to be read before the answer is applied.
bool EnterMainViewsUtil::IsFirstArrival() { return Session::Instance().TeamCache()->LastGetMailsTime == 0; }

void EnterMainViewsUtil::RequestEnterMainViews(bool isDelayed, Func<void()> callback) {
    *lastArrival = Now();
    // The routine belongs to the view; without a current view no request goes out.
    if (ViewBase* view = ViewLoader::Instance().CurrentView())
        view->GetWorld().Start(*view, DoRequestEnterMainViews(isDelayed, std::move(callback)));
}

namespace {

/// Whether the player has touched anything since: then he knows what he has come for.
class TouchWatch {
public:
    explicit TouchWatch(World& world)
        : ui(world.Service<UISystem>()), pressed(ui.AnyPressed.Add([this](const UITouch&) { hasTouched = true; })) {}
    // The handler holds `this`, so the object can't be copied and has to take the handler out when
    // it goes.
    TouchWatch(const TouchWatch&) = delete;
    ~TouchWatch() { ui.AnyPressed.Remove(pressed); }
    bool HasTouched() const { return hasTouched; }

private:
    // Declared before `pressed`, whose initializer already uses it.
    UISystem& ui;
    Subscription pressed;
    bool hasTouched = false;
};

}  // namespace

Routine EnterMainViewsUtil::DoRequestEnterMainViews(bool isDelayed, Func<void()> callback) {
    // Begins before the first wait, so a touch during the request counts as well as one during the
    // look around.
    const TouchWatch touches(Application::Instance()->GetWorld());
    TeamCache& cache = *Session::Instance().TeamCache();
    // Forgetting that the registration was sent makes the request below carry it again.
    if (SDK::Push::FollowPermission()) {
        cache.UpdatedPushRegistrationId = false;
        const ProgressBlock block(Empty);
        co_await Seconds(1);  // until the platform has a new registration
    }
    // Stays empty if the server already has it, and `arrive` then leaves the flag alone.
    const String registration = cache.UpdatedPushRegistrationId ? String(Empty) : SDK::Push::GetRegistrationId();
    const int64_t now = Now();
    // Kept now, because the listeners of onEntered hear it after Apply has set the time it rests
    // on.
    const bool isFirst = IsFirstArrival();
    if (isFirst) *hasResumed = false;
    *hasBeenOut = (*hasBeenOut && !isFirst) || ViewLoader::Instance().CurrentViewType() == ViewType::AdventureView;
    const bool asksFriends = IsDue(cache.LastCheckFriendCommonReward, now);
    const bool asksGuildWar = IsDue(cache.LastCheckGuildWarOccupyReward, now);

    const Reply<Ptr<Answer>> answered;
    const Func<void(Ptr<Answer>)> take = answered;
    // Whoever is on another page by then has come home all the same: the servers have counted it, and his letters are here.
    const auto arrive = [=](const Ptr<Answer>& answer) {
        // The routine may be gone when this runs, so it works on copies and fetches the cache
        // anew. One time is used for all that follows.
        const int64_t time = GameClient::Instance().LastTimestamp();
        TeamCache& own = *Session::Instance().TeamCache();
        if (!registration.empty()) own.UpdatedPushRegistrationId = true;
        // Stamped only if it was asked for; otherwise each arrival would put the next check off by
        // another interval.
        if (asksFriends) {
            own.CanGetFriendCommonReward = answer->canGetFriendCommonReward;
            own.LastCheckFriendCommonReward = time;
        }
        if (asksGuildWar) own.LastCheckGuildWarOccupyReward = time;
        // The order matters: the team is up to date before listeners hear of the arrival, and the
        // waiting routine goes on last.
        Apply(*answer, time);
        onEntered()({*answer, time, isFirst, TeamDeals::BeginDay(Team(), time)});
        take(answer);
    };
    AskServer<GameRequest::EnterMainViews>({cache.LastGetMailsTime, cache.LastGetGameNoticesTime, asksFriends, asksGuildWar, registration},
                                           arrive);
    const Ptr<Answer> answer = co_await answered;

    // The view is tested first, so without one the flag stays unset and the next arrival tries
    // again. Resume isn't waited for and runs beside the greeting.
    if (ViewBase* view = ViewLoader::Instance().CurrentView(); view && !std::exchange(*hasResumed, true))
        view->GetWorld().Start(*view, Resume());

    // What comes by itself comes to whoever looks around, never in answer to a touch that meant something else.
    constexpr float Look = 1;
    // Asked again after the look, since a popup, a menu or another view may have come up in that
    // second. The callback is run by Greet if it starts, and here otherwise.
    if (!isDelayed && IsGreetingDue()) co_await UnscaledSeconds(Look);
    if (!isDelayed && IsGreetingDue() && !touches.HasTouched()) co_await Greet(answer, callback);
    else if (callback) callback();
}

bool EnterMainViewsUtil::IsGreetingDue() {
    const bool isIdle =
        ViewLoader::Instance().CurrentViewType() == ViewType::CampView && !UIPopupBase::GetLastPopup() && !(isInMenu && isInMenu());
    return isIdle && *hasBeenOut && Session::Instance().TeamSaveData()->ShouldGreetToday();
}

void EnterMainViewsUtil::Apply(const Answer& answer, int64_t now) {
    TeamSchema& team = Team();
    TeamCache& cache = *Session::Instance().TeamCache();
    // These times go out with the next request.
    cache.LastGetMailsTime = cache.LastGetGameNoticesTime = now;
    for (const auto& product : answer.cashShopProducts) team.SetCashShopProduct(product);
    CashShopAccumEventSchemaUtil::Renew(team, now);
    // Old notices go before the new mails are added, so that notices among the new ones stay.
    team.RemoveNoticeMails();
    team.AddNewMails(answer.newMails);
    team.RemoveOldMails(now);
    team.AddNewGameNotices(answer.newGameNotices);
    team.RemoveOldGameNotices(now);
    team.medals = answer.medals;
    Begin(team.spDailyRewards, &SpecialDailyRewardSchema::type, answer.newSpDailyRewards);
    Begin(team.spGrowRewards, &SpecialGrowRewardSchema::type, answer.newSpGrowRewards);
    Begin(team.seasonPasses, &SeasonPassSchema::type, answer.newSeasonPasses);
    Begin(team.jumpingEvents, &JumpingEventSchema::type, answer.newJumpingEvents);
    // Told apart by setType, where the four lists above go by type.
    Begin(team.dailyAchievementEvents, &DailyAchievementEventSchema::setType, answer.newDailyAchievementEvents);

    cache.FriendTeamsCache.SetDataNumInServer(answer.friendNum);
    cache.InviterTeamsCache.SetDataNumInServer(answer.inviterNum);
    cache.SetShopEvents(answer.newShopEvents);
    // No guild can be an empty id or NilId; in both cases the cached score is left as it is.
    if (!team.guildId.empty() && !(team.guildId == NilId))
        cache.GuildMemberWeeklyAchievementScore = answer.guildMemberWeeklyAchievementScore;
    if (answer.canGetGuildWarOccupyReward) Session::Instance().TeamSaveData()->EnableGuildWarOffenseNotifier();
}

namespace {

/// Nobody has asked for what greets him.
class GreetingWatch {
public:
    GreetingWatch() {
        shown = UIPopupBase::onShowPopup().Add([this](UIPopupBase& popup) {
            // Covers only the first popup; those that follow from it are left as they are.
            if (!std::exchange(hasCome, true)) TouchShield::Cover(popup);
        });
    }
    GreetingWatch(const GreetingWatch&) = delete;
    ~GreetingWatch() { UIPopupBase::onShowPopup().Remove(shown); }
    bool HasCome() const { return hasCome; }

private:
    Subscription shown;
    bool hasCome = false;
};

}  // namespace

// Holds the answer by pointer, because the handlers get a reference to it and may take a long time
// to reply.
Routine EnterMainViewsUtil::Greet(Ptr<Answer> answer, Func<void()> callback) {
    for (int i = 0; i < int(Greeting::Count); ++i) {
        if (!Greetings()[i]) continue;
        // Made anew for each handler, so HasCome speaks of this greeting alone.
        const GreetingWatch watch;
        const Reply<bool> done;
        Greetings()[i](*answer, done);
        const bool goesOn = co_await done;
        // Used up only if a popup has really come. When no handler had anything to show, a later
        // arrival on the same day may still greet.
        if (watch.HasCome()) Session::Instance().TeamSaveData()->DisableGreetingToday();
        // A popup ends the round even if the handler would go on, so at most one handler's
        // greeting is seen on an arrival. The callback still runs after the loop.
        if (!goesOn || watch.HasCome() || ViewLoader::Instance().CurrentViewType() != ViewType::CampView) break;
    }
    if (callback) callback();
}

Routine EnterMainViewsUtil::Resume() {
    for (int i = 0; i < int(Unfinished::Count); ++i) {
        if (!UnfinishedBattles()[i]) continue;
        const Reply<bool> done;
        UnfinishedBattles()[i](done);
        // Here true ends the search, the reverse of the greetings, where true lets the next one
        // have its turn.
        if (co_await done) break;
    }
}

}  // namespace game
