/*
 * Fetches chosen units of the guild from the server, writes them into the team's record and cache,
 * and remembers which have arrived. SoftSync widens what is wanted by GetRequiredSyncUnits, Sync
 * sends the request, and Apply works through the answer before the callback hears true; a failed
 * request reports false and applies nothing. The known units and the two letter times in TeamCache
 * outlive each request and decide what the next one asks for.
 */
#include "screens/guild/GuildSyncManager.h"

#include "account/guild/GuildApi.h"
#include "account/progress/AchievementProgressUpdater.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "core/TimeUtil.h"
#include "data/RecordLists.h"
#include "engine/base/PerWorld.h"
#include "platform/FirebaseHelper.h"
#include "screens/parts/notifier/NotifierManager.h"
#include "screens/parts/startup/LoginSteps.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/GuildSquareRequests.h"

namespace game {
namespace {

using enum GuildSyncUnit;
using Answer = GameRequest::SyncGuild::ResponseData;

// Apply adds to these flags; they are emptied on Init, on a change of house and when the answer
// names no house.
PerWorld<GuildSyncUnit> known;
TeamSchema& Own() { return game::Team(); }

/// What must come together: the sign with the name, those who left with those who are there.
struct Policy {
    GuildSyncUnit unit, brings = None;
};
constexpr Policy policies[] = {{Basic, Mark},
                               {Mark},
                               {Square},
                               {Ornaments},
                               {Achievement},
                               {Member, Leaver},
                               {Position},
                               {Applicant},
                               {Leaver, Member},
                               {Raid},
                               {SquareSchema},
                               {GuildShop},
                               {GuildMail},
                               {Team, Basic},
                               {GuildRank},
                               {LastSeasonGuildWarRank},
                               {CurrSquareSchema, Square}};

// Adds the unit and, by recursion, what its policy brings. Team brings Basic and Basic brings
// Mark, so Take(Team) yields all three.
void Take(GuildSyncUnit unit, GuildSyncUnit& taken) {
    // Member and Leaver bring each other; without this check the recursion would not end.
    if (Contains(taken, unit)) return;
    taken |= unit;
    for (const Policy& policy : policies)
        if (policy.unit == unit && policy.brings != None) Take(policy.brings, taken);
}

// The known units go together with the records: flags kept from the old house would make data of
// the new one look present.
void LeaveOldHouse(TeamSchema& team) {
    team.guildId = nullptr;
    team.SetupGuild(nullptr);
    team.SetupGuildSquares(nullptr);
    team.SetupGuildShops(nullptr);
    team.guildMails = Empty;
    *known = None;
}

void TakeSquares(const Answer& answer, const GuildSchema& guild) {
    TeamSchema& team = Own();
    const auto units = GuildSyncUnit(answer.units);
    const bool isAll = Contains(units, SquareSchema), hasSome = !team.guildSquares.IsNull();
    // A SquareSchema answer replaces the list, and CurrSquareSchema does so only while there is no
    // list. Otherwise just the current square is put in by its type, and the others stay.
    if (isAll || (Contains(units, CurrSquareSchema) && !hasSome)) team.SetupGuildSquares(answer.guildSquares);
    else if (Contains(units, CurrSquareSchema))
        if (const auto current = GuildApi::FindGuildSquare(answer.guildSquares, guild.square))
            PutRecord(team.guildSquares, &GuildSquareSchema::type, current);
}

void TakeLetters(const Answer& answer, int64_t now) {
    TeamCache& cache = *Session::Instance().TeamCache();
    // Zero is what Sync sets to ask for all letters, so the old ones go before these are added.
    // The clone time starts the interval anew after which Sync asks for all again.
    if (cache.LastGetGuildMailsTime == 0) {  // these are all: others have taken the rest
        cache.LastCloneGuildMailsTime = now;
        Own().guildMails = Empty;
    }
    cache.LastGetGuildMailsTime = now;
    Own().AddNewGuildMails(answer.newGuildMails);
    Own().RemoveOldGuildMails(now);
}

/// The week's standing counts for the player's own achievements.
void CountWeek(int64_t now) {
    const int32_t score = Session::Instance().TeamCache()->GuildMemberWeeklyAchievementScore;
    bool isFirst = true;
    // One update may complete several achievements, yet WeekReached and the notifier are to fire
    // once: the exchange lets the first call through and turns the later ones away.
    const Subscription reached = AchievementProgressUpdater::onCompleteAchievement.Add([&isFirst](int32_t) {
        if (!std::exchange(isFirst, false)) return;
        GuildSyncManager::WeekReached();
        NotifierManager::Instance().Invalidate({NotifierType::AchievementGuildMemberWeeklyAchievementScore});
    });
    AchievementProgressUpdater::UpdateCmds(Own(), {AchievementProgressUpdater::CreateGuildMemberWeeklyAchievementScoreAmount(score)},
                                           AchievementProgressUpdaterParamMaker::MakeDefaultParam(now));
    // The listener holds isFirst, a local, by reference, so it has to be gone before this returns.
    AchievementProgressUpdater::onCompleteAchievement.Remove(reached);
}

void Apply(const Answer& answer) {
    const int64_t now = GameClient::Instance().LastTimestamp();
    TeamSchema& team = Own();
    TeamCache& cache = *Session::Instance().TeamCache();
    // What is read below goes by the units named in the answer, not by those that were asked for.
    const auto units = GuildSyncUnit(answer.units);
    const bool hasHouse = GuildApi::IsValidObjectId(answer.guildId.View());

    // This comes before the new data, because it compares with the previous guildId, which the
    // Team unit overwrites below.
    if (!hasHouse || answer.guildId != team.guildId) LeaveOldHouse(team);
    Ptr<GuildSchema> guild = team.guild;
    // A complete record is updated in place. An incomplete one is replaced by a new object, which
    // joins the team only at SetupGuild, when the units have been copied into it.
    if (!GuildApi::IsFormalGuildSchema(guild.get())) {
        guild = std::make_shared<GuildSchema>();
        if (answer.guild) guild->_id = answer.guildId;
    }
    if (answer.guild) CopyGuildUnits(units, *answer.guild, *guild);
    if (Contains(units, GuildSyncUnit::Team) && answer.team) {
        team.guildId = answer.team->guildId;
        team.guildApplId = answer.team->guildApplId;
        team.guildInv = answer.team->guildInv;
        team.guildJoinAllowTime = answer.team->guildJoinAllowTime;
    }
    *known = hasHouse ? *known | units : None;
    if (hasHouse && !GuildApi::IsFormalGuildSchema(team.guild.get())) team.SetupGuild(guild);

    // Has to follow CopyGuildUnits, since the current square is looked up by guild.square. The
    // policies let CurrSquareSchema bring Square along.
    TakeSquares(answer, *guild);
    if (Contains(units, GuildShop)) team.SetupGuildShops(answer.guildShops);
    if (Contains(units, GuildMail)) TakeLetters(answer, now);
    if (Contains(units, GuildRank)) {
        cache.GuildRank = answer.guildRank;
        cache.GuildScore = answer.guildScore;
    }
    if (Contains(units, LastSeasonGuildWarRank) && team.guild) team.guild->lastSeasonGuildWarRank = answer.lastSeasonGuildWarRank;
    if (Contains(units, Achievement)) {
        // Written first, because CountWeek reads it back from the cache, as does the alert that
        // hears WeekReached.
        cache.GuildMemberWeeklyAchievementScore = answer.guildMemberWeeklyAchievementScore;
        CountWeek(now);
    }
    FirebaseHelper::UpdateGuildJoined(team);
}

const PlayService begin(PlayService::GuildSync, [](const Ptr<TeamSchema>&, const LoginContext&) { GuildSyncManager::Init(); });

}  // namespace

void GuildSyncManager::Init() { *known = None; }
GuildSyncUnit GuildSyncManager::AccumSyncUnits() { return *known; }
void GuildSyncManager::SetAccumSyncUnits(GuildSyncUnit units) { *known = units; }

GuildSyncUnit GuildSyncManager::GetRequiredSyncUnits(GuildSyncUnit wanted) {
    if (!GuildApi::IsFormalGuildSchema(Own().guild.get())) return AllUnits;
    GuildSyncUnit taken = None;
    for (const Policy& policy : policies) {
        // Units of AllTempUnits that have never arrived are added even when nobody wants them.
        // Once they are known, wanting None gives None, and Sync then reports true without a
        // request.
        const bool isMissing = Contains(AllTempUnits, policy.unit) && !Contains(*known, policy.unit);
        if (Contains(wanted, policy.unit) || isMissing) Take(policy.unit, taken);
    }
    return taken;
}

void GuildSyncManager::Sync(GuildSyncUnit units, Func<void(bool)> callback) {
    if (units == None) return callback(true);
    TeamCache& cache = *Session::Instance().TeamCache();
    const bool isOld = Now() - cache.LastCloneGuildMailsTime >= TeamCache::GUILDMAIL_CLONE_INTERVAL_MS;
    // This happens even if GuildMail isn't among the units. The zero then stays until an answer
    // with letters comes, so the next request that includes them still gets the full set.
    if (isOld || !Contains(*known, GuildMail)) cache.LastGetGuildMailsTime = 0;  // asks for all letters
    AskServer<GameRequest::SyncGuild>({Own().guildId, int32_t(units), cache.LastGetGuildMailsTime}, [callback](const auto& answer) {
        Apply(answer);
        callback(true);
    }, [callback] { callback(false); });
}

}  // namespace game
