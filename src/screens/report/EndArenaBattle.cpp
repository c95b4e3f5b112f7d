// What a battle on a live server leads to. The game server has its result from there; of one played alone it hears it here.

#include <algorithm>
#include <cmath>

#include "account/modes/ArenaDeals.h"
#include "account/modes/ArenaDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "arena/battle/DuelRecord.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/NetworkService.h"
#include "arena/room/LiveBattle.h"
#include "arena/server/Actor.h"
#include "arena/solo/Server.h"
#include "battle/show/report/BattleEnd.h"
#include "core/TimeUtil.h"
#include "data/GameType.h"
#include "data/Global.h"
#include "data/TeamRecords.h"
#include "engine/base/PerWorld.h"
#include "platform/FirebaseHelper.h"
#include "screens/boss/WorldBossUtil.h"
#include "screens/duel/DominionEnd.h"
#include "screens/economy/ShopOpenManager.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "screens/parts/startup/EnterMainViewsUtil.h"
#include "screens/raid/ArenaUtil.h"
#include "screens/report/ArenaReports.h"
#include "server/ApplyAnswer.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

using Request = GameRequest::EndArenaBattle;

/// Those who have helped are remembered for it.
void CountHelp(const Request::ResponseData& answer) {
    // Set and not added: the answer brings the total, so taking the same answer twice doesn't
    // count the help twice.
    Session::Instance().TeamCache()->RaidHelpCnt = answer.helpCnt;
    ArenaDeals::TakeHelp(Team(), answer.helpRace, answer.helpCntOfRace);
}

// The player's bot teams count as his own here, which decides both whether he fought alone and who
// stands around the lamp.
bool IsOwn(const Arena_GameEntryInfo& entry) { return entry.id == Team()._id || Global::IsMyHeroBotTeamId(entry.id); }

// Used for a battle that has just ended and for one that is heard of later; the latter comes
// without a game. The result is written in any case, but rewards only for a win that pays.
// CheckUnfinished relies on this: empty rewards make it tell how the game ended.
void Apply(const Request::ResponseData& answer, ReportViewParam& report, const Ptr<Arena_GameInfo>& game) {
    const auto told = std::make_shared<ArenaReportRewardParam>(answer);
    ArenaDeals::TakePractice(Team(), answer.actors);
    told->game = game;
    report.rewardParams = told;
    report.isWin = answer.result == int32_t(Arena::GameResultState::Victory);
    report.score = answer.score;
    if (GameType::IsDuel(answer.gameType)) DuelRecord::Update();
    // Without a game this is false, so a world boss battle heard of later leaves nothing to
    // remember here.
    const bool isAlone = game && std::ranges::all_of(game->entries, [](const auto& entry) { return IsOwn(*entry); });
    if (GameType::IsWorldBoss(answer.gameType) && isAlone)
        WorldBossUtil::Remember(answer.gameType,
                                report.isWin ? 0 : ArenaExtensions::CalcTotalBattlePower(game.get(), int32_t(TeamFlagType::Red)));

    const int64_t now = GameClient::Instance().LastTimestamp();
    // The last value is the server's time less the time played, which is when the battle began:
    // 1000 less 180 gives 820.
    const ArenaDeals::Won won{answer.gameType, answer.sourceId, answer.isHelper, false, now - answer.playTime};
    if (!report.isWin || !ArenaDeals::Pays(won)) return;
    const Deal deal = ArenaDeals::Win(Team(), won, now);
    // The list that is shown and the rewards that are applied come from the same deal, so the page
    // can't show something other than what the account gets.
    told->rewards = GameResourceDataUtil::MergeGameResources(AnswerParts(answer).Resources(deal));
    told->rewardApplyResult = ApplyAnswer(answer, deal);
    // Helpers stop here: no shops are opened for them and no clear is reported.
    if (answer.isHelper) return CountHelp(answer);
    ShopOpenManager::CheckAndOpenShops();
    if (!GameType::IsWorldBoss(answer.gameType)) return;
    FirebaseHelper::UpdateWorldBossClearDegree(GameType::GetDifficulty(answer.gameType));
    FirebaseHelper::PlayWorldBoss(GameType::GetDifficulty(answer.gameType));
}

/// The player's own, who stand around the lamp.
Ptr<SquadSchema> SquadOf(const Arena_GameInfo& game) {
    const auto squad = std::make_shared<SquadSchema>();
    for (const auto& entry : game.entries) {
        if (!IsOwn(*entry)) continue;
        // The flag beside the hero's id is true for the player's own entry and false for his bot
        // teams, so that the two can be told apart when the heroes are placed.
        for (const auto& hero : ArenaExtensions::GetAllActors(*entry))
            squad->slots.push_back(std::make_shared<SquadSlotSchema>(SquadSlotSchema{hero->_id, entry->id == Team()._id}));
    }
    return squad;
}

/// What the player's side has done, by what the server inside this client has seen.
Ptr<Request::ExtraData> ToldOf(const Arena::Virtual::Game& game, const Arena_GameInfo& room) {
    const auto told = std::make_shared<Request::ExtraData>();
    told->gameScore = game.CalcGameScore(Team()._id.View());
    const Arena_GameEntryInfo* own = ArenaExtensions::FindEntry(&room, Team()._id);
    // Without an entry of the player's own only the score is sent; there is no side to report on.
    if (!own) return told;
    told->logData = std::make_shared<Request::LogData>(Request::LogData{Team()._id, Now()});
    // Clamped before the cast, because a float beyond the range of int32_t has no defined result;
    // 2e9 still fits below 2147483647. Parts are rounded up: 12.1 becomes 13, and -3 becomes 0.
    const auto whole = [](float amount) { return int32_t(std::ceil(std::clamp(amount, 0.0f, 2e9f))); };  // as the battle's table counts
    for (const auto& entry : ArenaExtensions::GetEntries(&room, own->teamFlag)) {
        told->entryRecords.push_back(std::make_shared<Request::EntryRecord>(Request::EntryRecord{entry->id, entry->guildId}));
        const auto log = std::make_shared<Request::EntryData>(Request::EntryData{entry->id, entry->guildId, entry->isBot, entry->isHelper});
        told->logData->entries.push_back(log);
        for (const auto& actor : game.GetWorld().Actors()) {
            // Matched by team, so each entry's log holds its own heroes and nothing else that
            // stands in the world.
            if (!actor->IsHero() || actor->TeamId() != entry->id) continue;
            const String& id = actor->Schema()._id;
            const int32_t race = actor->RaceType(), dealt = whole(actor->tally.damageDealt), most = whole(actor->tally.maxDamageDealt);
            log->actors.push_back(std::make_shared<Request::ActorLogData>(Request::ActorLogData{id, race, float(dealt), float(most)}));
            // The log covers everybody on the player's side, but the actor records only the heroes
            // of his own entry.
            if (entry.get() == own)
                told->actorRecords.push_back(
                    std::make_shared<Request::ActorRecord>(Request::ActorRecord{id, race, dealt, whole(actor->tally.damageTaken), most}));
        }
    }
    return told;
}

void Tell(const BattleOutcome& outcome, ReportViewParam& report) {
    // Set before anything can return or fail: the report pages read these parameters even if the
    // player gave up and no answer is ever applied.
    const auto told = std::make_shared<ArenaReportRewardParam>();
    report.rewardParams = told;
    if (const NS_Arena* line = NetworkServiceManager::Find<NS_Arena>(); line && line->GameInfo()) {
        told->game = line->GameInfoPtr();
        report.squadSchema = SquadOf(*line->GameInfo());
    }
    if (outcome.gaveUp) return;
    Request::RequestData data;
    // The same request serves two ends: here it reports a result, while CheckUnfinished sets this
    // flag to ask for a forgotten one.
    data.checkLostAndFound = false;
    data.resultState = outcome.IsWon();
    const NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
    // Only a solo game has its server inside this client, so only then is there anything to tell
    // beyond the result.
    if (const auto* game = arena && arena->IsSolo() && arena->GameInfo() ? Arena::Virtual::Server::Instance().CurrentGame() : nullptr)
        data.extraData = ToldOf(*game, *arena->GameInfo());
    // The callback holds a pointer of its own to the game, since the connection may be gone when
    // the answer comes.
    BattleEnd::Send<Request>(
        report, std::move(data),
        [game = arena ? arena->GameInfoPtr() : nullptr](const auto& answer, ReportViewParam& report) { Apply(*answer, report, game); });
}

PerWorld<bool> awaitsEnd;  // of a game that the player has left before he knew it

/// Wherever he arrives then, until there is something to tell.
void TellOnArrival() {
    // One listener is enough; further calls change nothing until it has told something and cleared
    // the flag.
    if (std::exchange(*awaitsEnd, true)) return;
    ViewLoader& views = ViewLoader::Instance();
    // The handle is known only after Add has returned, yet the listener needs it to remove itself.
    // Sharing it lets the listener read it later.
    const auto arrival = std::make_shared<Subscription>();
    *arrival = views.onCompleteLoadingView.Add(&views, [&views, arrival] {
        const ViewType here = views.CurrentViewType();
        // In a battle, on its report or offline this view is passed over, but the listener stays
        // for the next one.
        if (here == ViewType::BattleView || here == ViewType::ReportView || !Session::Instance().IsOnlineMode) return;
        ArenaReportRewardParam::CheckUnfinished([&views, arrival](bool isTold) {
            // Nothing to tell yet, so it asks again at the next view. Only a real answer ends the
            // listening.
            if (!isTold) return;
            views.onCompleteLoadingView.Remove(*arrival);
            *awaitsEnd = false;
        });
    });
}
const Fills onTheWayHome([] { LiveBattle::missed = TellOnArrival; });

/// A game that still goes on is asked for once he has heard how all others have ended.
const EnterMainViewsUtil::Resumes missed(EnterMainViewsUtil::Unfinished::ArenaBattle, [](Func<void(bool)> done) {
    // The first callback is ignored, because `done` must wait for noMore, which is called when the
    // server has no further game to report.
    ArenaReportRewardParam::CheckUnfinished([](bool) {}, [done] { done(false); });
});

// A lost raid or world boss goes to the common defeat page, while a duel keeps its own page for
// either end, since that page has banners for both.
const BattleEnd raid(BattleContentsType::Raid, Tell, {.won = ReportType::Raid, .lost = ReportType::Defeat}),
    worldBoss(BattleContentsType::WorldBoss, Tell, {.won = ReportType::WorldBoss, .lost = ReportType::Defeat}),
    duel(BattleContentsType::Duel, Tell, {.won = ReportType::Duel, .lost = ReportType::Duel});

}  // namespace

String ArenaReportRewardParam::HowItEnded(int32_t gameType, int32_t result) {
    constexpr const char* How[] = {"code.arenamanager.5", "code.arenamanager.4", "code.arenamanager.6"};  // as GameResultState counts
    // Clamped to the table's three entries, so an unknown result such as 7 is worded like 2
    // instead of reading past the end.
    return Localizer::LTFormat(How[std::clamp(result, 0, 2)], ArenaDescTool::GetCategoryName(gameType));
}
void ArenaReportRewardParam::CheckUnfinished(Func<void(bool)> done, Func<void()> noMore, const String& told) {
    // Asks for one game at a time. After an answer it asks again through tellMore, until the
    // request fails and the second callback ends the chain with noMore.
    AskServer<Request>({.checkLostAndFound = true}, [done, noMore, told](const auto& answer) {
        // Another may wait, from before or after: it is told below what the player is still reading.
        const auto tellMore = [noMore](const String& above = Empty) { CheckUnfinished([](bool) {}, noMore, above); };
        if (GameType::IsDominion(answer.gameType)) return DominionEnd::TellOfMissed(answer, [done, tellMore] { done(true), tellMore(); });
        ReportViewParam report;
        // No game is passed on, so whatever Apply takes from the entries is left out.
        Apply(answer, report, nullptr);
        const GameResources& share = report.rewardParams->rewards;
        if (share.empty()) {
            const String how = HowItEnded(answer.gameType, answer.result);
            // A result still on show stays above the new one: "A" and then "B" becomes "A" with
            // "B" in the line below.
            UIAlert::Show(told.empty() ? how : String(told + "\n" + how));
            // An alert doesn't hold up the next question, whereas the reward popups are given
            // tellMore to call when they are through.
            tellMore(how);
        } else UIRewardPopupUtil::ShowRewardPopupsInSequence(share, {}, {}, tellMore, Localizer::LT("code.arenamanager.3"));
        done(true);
    }, [done, noMore] {  // nearly always: there was none
        // `done` hears false and then noMore is called. In a repeated question `done` is an empty
        // function, so the first caller isn't told false after he has been told true.
        done(false);
        if (noMore) noMore();
        return true;
    });
}

}  // namespace game
