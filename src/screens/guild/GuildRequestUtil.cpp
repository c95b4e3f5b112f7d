/*
 * Sends the player's house requests to the server and applies the answers to the local records. A
 * sync notes how he stands before it asks; when the answer is in, TellWhatChanged compares that
 * with the present, shows at most one notice and then calls back. Founding, joining and accepting
 * an invitation all end in MoveIn when he gets into a house. Counters kept per world hold back
 * requests that come too fast and notices already given. The second half serves the screens:
 * cleaning typed text, showing ornaments, waiting for the new week and opening squares.
 */
#include "screens/guild/GuildRequestUtil.h"

#include <algorithm>

#include "account/guild/GuildApi.h"
#include "account/guild/GuildDeals.h"
#include "account/guild/GuildDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "arena/net/NetworkService.h"
#include "core/ByItself.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "data/tables/SceneTables.h"
#include "engine/base/PerWorld.h"
#include "platform/FirebaseHelper.h"
#include "screens/chat/ChatDirectMessage.h"
#include "screens/guild/GuildSquareViewParam.h"
#include "screens/guild/GuildSyncManager.h"
#include "screens/menu/UIQuickMenu.h"
#include "screens/parts/flow/RequestSequence.h"
#include "server/ApplyAnswer.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/PlayerVoice.h"
#include "server/requests/GuildRequests.h"
#include "server/requests/GuildSquareRequests.h"
#include "showcase/UIModelViewer.h"
#include "ui/UIAlert.h"
#include "ui/UINoticePopup.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

using Result = GuildRequestUtil::GuildSyncResult;

PerWorld<int64_t> lastRequest;  // by the device's clock, which nobody can set back

// Shared end of every way into a house; guild must not be null. The team has to move in first,
// because the calls after it work on Team() as it then stands.
void MoveIn(const Ptr<GuildSchema>& guild) {
    GuildDeals::MoveIn(Team(), guild);
    GuildSyncManager::SetAccumSyncUnits(GuildSyncUnit::AllGuildSchemaUnits);
    FirebaseHelper::UpdateGuildJoined(Team());
    ChatDirectMessage::BroadcastToGuildMembers(ChatDirectMessage::MessageType::HouseNewcomer, *guild, Team()._id);
}

/// Whoever may open the door hears it.
void Knock(const GuildSchema& guild) {
    // Empty places in the member list are passed over, and the right is looked up for each member
    // by his own class, so it isn't only the master who hears it.
    List<String> keyholders = Empty;
    for (const auto& member : guild.members)
        if (member && GuildApi::HasCommandPermission("AcceptGuildJoin", GuildApi::GetMemberPrivilegeClass(&guild, member->teamId.View()),
                                                     GuildMemberPrivilegeClass::Unguileded))
            keyholders.push_back(member->teamId);
    ChatDirectMessage::Send(ChatDirectMessage::MessageType::HouseKnock, keyholders);
}

// Counts the notices given. Each Standing keeps the count from when it was taken, and a difference
// later shows that a notice came in between.
PerWorld<int32_t> changesTold;

/// How the player stands in his house, so that he can be told what has changed.
struct Standing {
    // These initializers read Team() when a Standing is made, so making one is taking a snapshot.
    // It must be made before the sync changes anything.
    String guildId = Team().guildId;
    bool wasComplete = GuildApi::IsFormalGuildSchema(Team().guild.get());
    String masterId = Team().guild ? Team().guild->masterId : String(Empty);
    GuildMemberPrivilegeClass keys = GuildApi::GetMemberPrivilegeClass(Team().guild.get(), Team()._id.View());
    int32_t told = *changesTold;
};
// Null until the first notice. It is read only when the count has moved on, and the count moves
// only where this is set too.
PerWorld<Ptr<const Standing>> lastTold;

/// Several questions may have been on their way when it changed. He is told once: for the others it counts from there.
void TellWhatChanged(const Standing& asked, const Func<void(Result)>& callback) {
    // Say two syncs start at count 0 and the player's class changes. The first answer tells him,
    // makes the count 1 and stores the new standing. The second still carries 0, so it compares
    // from the stored standing, finds no difference and stays quiet.
    const Standing now, before = asked.told == *changesTold ? asked : **lastTold;
    const auto hasHouse = [](const Standing& one) { return GuildApi::IsValidObjectId(one.guildId.View()); };
    // No house to compare with: if he had one when this was asked, an earlier notice has already
    // told him he is out, and the caller still has to learn it. Otherwise he never had one, and
    // all is well.
    if (!hasHouse(before)) return callback(hasHouse(asked) ? Result::BannedAndBackToCamp : Result::Success);
    const bool isOut = before.guildId != now.guildId;
    // One notice at most, the weightiest first: being out, then a new class, then a new master.
    // The last two count only if the earlier record was complete, since a partial one would make
    // things look changed that had merely not been loaded.
    String words = Empty;
    const bool isAtHome = ViewLoader::Instance().CurrentViewType() == ViewType::CampView;
    if (isOut) words = Localizer::LT(isAtHome ? "ui.guild.movedout" : "code.guildsquareview.2");
    else if (before.wasComplete && before.keys != now.keys)
        words = Localizer::LTFormat("code.guildrequestutil.3", GuildDescTool::BuildGuildMemberPrivilegeClassName(int32_t(now.keys)));
    else if (before.wasComplete && before.masterId != now.masterId) words = Localizer::LT("code.guildrequestutil.4");
    if (words.empty()) return callback(Result::Success);
    // Counted before the popup opens, not when it closes, so that answers arriving while it stands
    // don't open another.
    ++*changesTold;
    *lastTold = std::make_shared<Standing>(now);
    const ByItself happens;
    UINoticePopup::Show(words, [callback, isOut](UIPopupResult) {
        // The caller hears the result only after the notice has been closed, and after the way
        // back to the camp if he was elsewhere.
        if (isOut && ViewLoader::Instance().CurrentViewType() != ViewType::CampView) ViewLoader::Instance().BackTo(ViewType::CampView);
        callback(isOut ? Result::BannedAndBackToCamp : Result::Success);
    });
}

/// Whoever is refused something in his house doesn't know yet what others have changed there.
const Subscription looksAgain = PlayerVoice::Refused.Add([](const String& reason) {
    // Only these refusals hint that the local record is out of date; others, and a player without
    // a house, cause no sync.
    const std::string_view changed[] = {"Guild_NotMember", "Guild_NoPermission", "Guild_Changed"};
    if (std::ranges::find(changed, reason.View()) == std::end(changed) || !GuildApi::IsValidObjectId(Team().guildId.View())) return;
    using enum GuildSyncUnit;
    const auto units =
        Basic | Mark | Square | Ornaments | Member | Position | Applicant | SquareSchema | GuildShop | GuildMail | Achievement;
    // Has to be reset before LookAgain, whose units include the letters.
    Session::Instance().TeamCache()->LastCloneGuildMailsTime = 0;  // all letters
    GuildRequestUtil::LookAgain(units);
});

// The report of success comes after MoveIn, so whoever waits for this flow finds the player
// already in his house.
class FoundHouse final : public RequestSequence {
public:
    explicit FoundHouse(const Ptr<GuildSchema>& plan) : draft(plan) {}

protected:
    void Execute(ResultCallback report) override {
        Send<GameRequest::CreateGuild>(report,
                                       {draft->name, draft->GetLocalizedDesc(), draft->mark, draft->openType, draft->joinReqTeamLv,
                                        draft->joinReqActorGrade, draft->joinReqActorGradeCnt},
                                       [](const auto&, int64_t) { return GuildDeals::Found(); }, [report](const auto& answer, const auto&) {
            // He moves into the house the server sent back, not into the draft.
            MoveIn(answer.guild);
            report(true);
        });
    }

private:
    const Ptr<GuildSchema> draft;
};

}  // namespace

// Call it once for each request, because a pass is recorded: a second call straight after it would
// be refused. Last passed at 1000, a call at 1300 is refused and one at 1400 passes. Refusals
// aren't recorded, so impatient tapping doesn't lengthen the wait.
bool GuildRequestUtil::CheckGuildRequestAvailability(bool checkGuildIdValidity) {
    constexpr int64_t Delay = 400;
    const int64_t now = TimeUtil::GetCurrentClientTick();
    const char* whyNot = checkGuildIdValidity && !GuildApi::IsValidObjectId(Team().guildId.View()) ? "code.guildrequestutil.1"
                         : now - *lastRequest < Delay                                              ? "code.guildrequestutil.2"
                                                                                                   : nullptr;
    if (whyNot) UIAlert::Refuse(whyNot);
    else *lastRequest = now;
    return !whyNot;
}

void GuildRequestUtil::RequestSync(GuildSyncUnit syncUnits, Func<void(Result)> callback) {
    // The snapshot is taken while the callback is being built, before the sync can touch Team().
    // If the sync fails nothing is compared, and the caller gets RequestError.
    GuildSyncManager::SoftSync(syncUnits, [before = Standing(), callback = std::move(callback)](bool worked) {
        if (worked) TellWhatChanged(before, callback);
        else callback(Result::RequestError);
    });
}
void GuildRequestUtil::LookAgain(GuildSyncUnit syncUnits) {
    RequestSync(syncUnits, [](Result result) {
        const ByItself happens;
        // Not after an error, where nothing new is known, nor when he is out, where the screens of
        // that house have nothing left to show.
        if (result == Result::Success) LookedAgain();
    });
}

void GuildRequestUtil::RequestCreateGuild(const Ptr<GuildSchema>& draft, Done callback) {
    StartFlow<FoundHouse>(std::move(callback), draft);
}

void GuildRequestUtil::RequestGuildJoin(const Ptr<GuildSchema>& guild, bool isApplication, Func<void(RequestGuildJoinResult)> callback) {
    AskServer<GameRequest::RequestGuildJoin>({guild->_id, isApplication}, [guild, callback](const auto& answer) {
        // The answer decides, not isApplication: whoever is a member now moves in, and anybody
        // else has only applied.
        if (answer.isMember) {
            MoveIn(answer.joinedGuild);
            callback(RequestGuildJoinResult::Joined);
            return;
        }
        // The application is noted locally in both places, with the player and with the house, so
        // that screens show it without another sync. Only then are the keyholders told.
        Team().guildApplId = guild->_id;
        GuildApi::AddApplicantLocal(*guild, Team()._id, GameClient::Instance().LastTimestamp());
        Knock(*guild);
        callback(RequestGuildJoinResult::Requested);
    }, [callback] { callback(RequestGuildJoinResult::Failed); });
}

void GuildRequestUtil::RequestAcceptGuildInvitation(const String& guildId, Done callback) {
    AskServer<GameRequest::AcceptGuildInvitation>({guildId}, [callback](const auto& answer) {
        // An answer without a house counts as failure, just like a request that didn't get
        // through.
        if (answer.joinedGuild) MoveIn(answer.joinedGuild);
        callback(answer.joinedGuild != nullptr);
    }, [callback] { callback(false); });
}

// Sets one number of the house through the request R. The record is changed only once the server
// has agreed, so a sign going from 3 to 7 stays 3 on failure. The callbacks hold their own pointer
// to the house, which keeps it alive until then.
template <class R>
static void SetThing(const Ptr<GuildSchema>& guild, int32_t GuildSchema::* member, int32_t value, GuildRequestUtil::Done callback) {
    AskServer<R>({guild->_id, value}, [=] {
        (*guild).*member = value;
        callback(true);
    }, [callback] { callback(false); });
}
void GuildRequestUtil::RequestSetGuildMark(const Ptr<GuildSchema>& guild, int32_t mark, Done callback) {
    SetThing<GameRequest::SetGuildMark>(guild, &GuildSchema::mark, mark, std::move(callback));
}
void GuildRequestUtil::RequestSetGuildSquare(const Ptr<GuildSchema>& guild, int32_t square, Done callback) {
    SetThing<GameRequest::SetGuildSquare>(guild, &GuildSchema::square, square, std::move(callback));
}

// ---- for their screens ----

String GuildViewUtil::RemoveControlChars(const String& text, std::string_view allowed) {
    // Null stays null and doesn't become an empty text.
    if (text.IsNull()) return text;
    std::string kept;
    const std::string_view all = text.View();
    for (size_t i = 0; i < all.size(); ++i) {
        const auto byte = uint8_t(all[i]);
        // U+0080 to U+009F are written as C2 followed by 80 to 9F, and both bytes are dropped,
        // whatever allowed says. C2 A0, the no-break space, is kept.
        if (byte == 0xC2 && i + 1 < all.size() && uint8_t(all[i + 1]) < 0xA0) ++i;  // those beyond ASCII, in UTF-8
        else if ((byte >= 0x20 && byte != 0x7F) || allowed.find(all[i]) != allowed.npos) kept += all[i];
    }
    return kept;
}
String GuildViewUtil::TrimAndRemoveControlChars(const String& text, std::string_view allowed) {
    // Kept as strings, not single characters, because the last two take two and three bytes in
    // UTF-8.
    constexpr std::string_view spaces[] = {" ", "\r", "\n", "\u00A0", "\u3000"};
    const String kept = RemoveControlChars(text, allowed);
    std::string_view rest = kept.View();
    // Takes at most one space off each end and says whether it did; the loop below goes on until
    // no kind of space can be cut. From "\n a" it takes the line break, then the blank, and stops
    // at "a".
    const auto cut = [&rest](std::string_view space) {
        const size_t before = rest.size();
        if (rest.starts_with(space)) rest.remove_prefix(space.size());
        if (rest.ends_with(space)) rest.remove_suffix(space.size());
        return rest.size() < before;
    };
    while (std::ranges::any_of(spaces, cut));
    // rest only looks into kept, so it has to be copied out before kept goes.
    return kept.IsNull() ? kept : String(rest);
}

// Without a viewer, a config or a race for the model's name, the viewer is left as it was. If
// several races fit, the first is used.
void GuildViewUtil::SetupOrnamentModelViewer(int32_t ornamentType, UIModelViewer* viewer) {
    const GuildOrnamentConfig* config = viewer ? GuildOrnamentConfigTable::Instance().GetGuildOrnamentConfig(ornamentType) : nullptr;
    const ActorBalanceData* races = BalanceManager::GetActorBalanceData();
    const auto found = config && races ? races->FindRaceDatasByModelName(config->modelName) : List<const RaceData*>();
    if (found.empty()) return;
    viewer->SetActorRaceType(found[0]->type, 0);
    viewer->SetActorScale(config->scale);
    viewer->Refresh();
}

// The week is that of the weekly member achievements. If they have no reset plan, then is never
// called; otherwise the event keeps running, so it is called anew at every reset.
void GuildViewUtil::WhenWeekBegins(GameObject& screen, Func<void()> then) {
    const AchievementSetData* week = AchievementRows().FindAchievementSetData(AchievementSetType::GuildMemberWeeklyAchievement);
    if (!week || !week->resetPlan) return;
    TimeEventSystem::Attach(screen).SetPlanStartTime("NewWeek", TimeEventPriority::Medium, week->resetPlan).SetOnTime([then](int64_t) {
        const GameClient::Glance glance;
        return then(), TimeEventOnTimeResult::KeepRunning;
    });
}

void GuildViewUtil::ShutdownNSGuild() { NetworkServiceManager::Shutdown<NS_Guild>(); }

// Shows whatever Team() holds at this moment, so the square has to be synced beforehand, as
// EnterNewHouse does.
void GuildViewUtil::EnterOwnSquare() {
    UIQuickMenu::LoadBaseView(ViewType::GuildSquareView, std::make_shared<GuildSquareViewParam>(Team().guild, Team().guildSquares));
}
void GuildViewUtil::EnterNewHouse() {
    using enum GuildSyncUnit;
    GuildRequestUtil::RequestSync(Mark | Square | Ornaments | CurrSquareSchema, [](Result result) {
        // Success alone isn't enough: a sync also succeeds for a player who has no house.
        if (result == Result::Success && GuildApi::IsValidObjectId(game::Team().guildId.View())) EnterOwnSquare();
    });
}
void GuildViewUtil::Visit(const String& guildId, Func<void()> leaves) {
    constexpr int32_t GuildSquareViewVisitGuild = 1;
    AskServer<GameRequest::FindGuildById>({guildId, GuildSquareViewVisitGuild}, [leaves](const auto& answer) {
        // A house that can't be found ends the visit here, before leaves has run or the connection
        // has been closed, so the player stays where he was.
        if (!answer.guild) return UIAlert::Refuse("ui.guild.gone");
        // Called once the visit is certain and before the new view is pushed; it may be empty.
        if (leaves) leaves();
        ShutdownNSGuild();
        ViewLoader::Instance().Push(ViewType::GuildSquareView, std::make_shared<GuildSquareViewParam>(answer.guild, answer.guildSquares));
    });
}

}  // namespace game
