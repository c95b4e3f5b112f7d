// The team's own page, its progress, and what the main screens ask for on arrival.

#include <algorithm>
#include <chrono>
#include <filesystem>

#include "account/hero/CostumeManager.h"
#include "account/team/RozoAndPetUtil.h"
#include "account/team/TeamDeals.h"
#include "core/FileUtil.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "data/PlanRecords.h"
#include "data/RaceUtil.h"
#include "data/RecordLists.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "engine/base/Log.h"
#include "engine/record/RecordJson.h"
#include "sandbox/ChessLeague.h"
#include "sandbox/FriendsLetters.h"
#include "sandbox/GreatBosses.h"
#include "sandbox/HouseWar.h"
#include "sandbox/MidnightPlaces.h"
#include "sandbox/Neighbours.h"
#include "sandbox/NewTeams.h"
#include "sandbox/Payment.h"
#include "sandbox/Progress.h"
#include "sandbox/PublicWords.h"
#include "sandbox/Victories.h"
#include "server/requests/AccountRequests.h"
#include "server/requests/InnRequests.h"
#include "server/requests/NoticeRequests.h"

namespace game {
namespace {

/// What the operator has to say: notices.json in the folder of the servers' state, a list as accounts keep it. It is read at each question,
/// so whoever writes into it is heard at once. A notice without times of its own is as new as the file.
List<Ptr<GameNoticeSchema>> NoticesSince(const Caller& caller, int64_t time) {
    namespace fs = std::filesystem;
    const fs::path file = fs::path(caller.StateFolder()) / "notices.json";
    List<Ptr<GameNoticeSchema>> all = Empty, newer = Empty;
    std::error_code none;
    const fs::file_time_type written = fs::last_write_time(file, none);
    // A file that isn't there or can't be asked for its time means no notices, not a failure: the
    // list is still empty here.
    if (none) return all;
    // The file's clock has an epoch of its own, so the time goes over to the system clock first.
    // Only then can its milliseconds stand beside the times in the notices.
    const int64_t writtenTick =
        std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::file_clock::to_sys(written).time_since_epoch()).count();
    // A text that doesn't parse is logged with the parser's words, and the list stays empty, so
    // the question is still answered.
    String problem;
    if (const Ptr<const Json> json = Json::Parse(ReadFile(file.string()).value_or(""), &problem))
        ReadJsonValue(*json, *TypeOf<List<Ptr<GameNoticeSchema>>>(), &all);
    else LogError(file.string() + ": " + std::string(problem.View()));
    for (const Ptr<GameNoticeSchema>& notice : all) {
        if (!notice) continue;
        // All notices without a time share the moment the file was written. Saving it again
        // therefore makes them new once more, even for those who have already seen them.
        if (notice->lastUpdateTime == 0) notice->lastUpdateTime = writtenTick;
        // This has to follow the line above: a notice with neither time takes the file's time for
        // both.
        if (notice->lastNotifyTime == 0) notice->lastNotifyTime = notice->lastUpdateTime;
        // Strictly later, so a notice whose time equals the one sent isn't delivered twice. Asking
        // with 0 brings every notice whose time is above 0.
        if (notice->lastUpdateTime > time) newer.push_back(notice);
    }
    return newer;
}

const Answers<GameRequest::EnterMainViews> enterMainViews([](Caller& caller, const auto& sent, auto& answer) {
    answer.newGameNotices = NoticesSince(caller, sent.lastGetGameNoticesTime);
    // One moment is taken for the whole answer, so events, house score and the beginning of the
    // day can't fall on two sides of midnight.
    const int64_t now = caller.Now();
    DeliverForgottenRewards(caller, now);
    const BegunEvents begun(caller, 0, now);
    answer.newSpDailyRewards = begun.attendance;
    answer.newSpGrowRewards = begun.growth;
    answer.newDailyAchievementEvents = begun.achievements;
    answer.newSeasonPasses = begun.passes;
    answer.newJumpingEvents = begun.jumps;
    // Without a house both fields keep what a new answer holds.
    if (caller.Team().guild) {
        answer.canGetGuildWarOccupyReward = HouseWar(caller).OwesSomething();  // and its letters go out
        answer.guildMemberWeeklyAchievementScore = int32_t(caller.Houses().EarnedBy(caller.Team()._id, now));
    }
    if (sent.checkFriendCommonReward) {
        BeGivenAShare(caller);
        // Counted after the giving, so a share that came in this very call already shows.
        answer.canGetFriendCommonReward = CountShares(caller) > 0;
    }
    answer.promos = PromosOfToday(caller);
    caller.Team().lastActiveTime = now;  // others see how long he has been away
    answer.friendNum = int32_t(caller.Team().friends.size());
    // Those at the door add one at most: 3 inviters and two neighbours waiting make 4, not 5.
    answer.inviterNum = int32_t(caller.Team().inviters.size()) + !Neighbours::AtTheDoor(caller).empty();
    // Needs the friend number set above, since the achievements of an arrival are counted from it
    // as well as from what the new day returns.
    Count(caller, AchievementEvents::OfArrival(TeamDeals::BeginDay(caller.Team(), now), answer.friendNum));
    if (Neighbours::IsFirstToday(caller, "homecoming")) {  // whoever stays signed in over midnight misses no letter
        DeliverGamePrizes(caller);
        GreatBosses::DeliverPrizes(caller);
        ChessLeague(caller.GetAccounts(), now).SettleLastSeason(caller.Team());
        MidnightPlaces::PayAll(caller);
        DeliverFriendsLetter(caller);
    }
    // Purchases are delivered before the shop's products are copied into the answer, so the copy
    // shows the team as it stands after the delivery.
    answer.newMails = DeliverPurchases(caller);
    answer.cashShopProducts = caller.Team().cashShopProducts;
    answer.medals = caller.Team().GetMedals();
});
const Answers<GameRequest::GetGameNotices> getGameNotices([](Caller& caller, const auto& sent, auto& answer) {
    answer.newGameNotices = NoticesSince(caller, sent.lastGetGameNoticesTime);
});
const Answers<GameRequest::GetGameNoticeMsg> getGameNoticeMsg([](Caller& caller, const auto& sent, auto& answer) {
    // Asks from time 0, so that a notice the player received long ago is still found. One that has
    // left the file since gives an empty answer, not a refusal. If two share an id, the later one
    // in the file wins, because the loop goes on.
    for (const Ptr<GameNoticeSchema>& notice : NoticesSince(caller, 0))
        if (notice->_id == sent._id) {
            answer.title = notice->title;
            answer.msg = notice->msg;
            answer.locals = notice->locals;
        }
});

const Answers<GameRequest::SetTeamProgress> setTeamProgress([](Caller& caller, const auto& sent, auto&) {
    // Progress only rises, and anything else is passed over without a refusal: at 12, a sent 9 or
    // 12 changes nothing and a 15 is taken.
    if (sent.progress <= caller.Team().progress) return;
    caller.Team().progress = sent.progress;
});
const Answers<GameRequest::CompleteTutorial> completeTutorial([](Caller& caller, const auto& sent, auto&) {
    List<int32_t>& done = caller.Team().tutorials;
    constexpr size_t Most = 1000;  // more than there are lessons
    // A lesson reported twice is kept once. The number comes from the sender, so the limit keeps
    // the list in the team's record from growing on and on; what exceeds it is dropped silently.
    if (!done.Contains(sent.tid) && done.size() < Most) done.push_back(sent.tid);
});

const Answers<GameRequest::VerifyTeamName> verifyTeamName([](Caller& caller, const auto& sent, auto& answer) {
    // The same judge as for the change of name below, so both follow one rule. Whatever is neither
    // free nor taken counts as invalid.
    const PublicWords::Name verdict = PublicWords::JudgeForCompany(caller, sent.name);
    answer.result = verdict == PublicWords::Name::Free ? "ok" : verdict == PublicWords::Name::Taken ? "used" : "invalid";
}, ForStrangers);
const Answers<GameRequest::ChangeTeamName> changeTeamName([](Caller& caller, const auto& sent, auto& answer) {
    // Judged again although the game can ask beforehand: somebody else may have taken the name in
    // between.
    if (PublicWords::JudgeForCompany(caller, sent.name) != PublicWords::Name::Free) throw Refusal("Team_NameNotPossible");
    // Drawn once and used twice, so the number in the answer is the one the team's name is changed
    // with.
    answer.nameNo = NewNameNumber();
    Agree(caller, answer, TeamDeals::ChangeName(caller.Team(), sent.name, answer.nameNo));
});
const Answers<GameRequest::ChangeTeamDesc> changeTeamDesc([](Caller& caller, const auto& sent, auto&) {
    const TeamBalanceData& rules = TeamRows();
    // The lower limit is at least 1: even if the tables say 0, an empty text is refused. The keys
    // of the default descriptions are refused too, so that none is stored as a team's own words.
    if (!PublicWords::Are(sent.desc, std::max(1, rules.minTeamDescLength), rules.maxTeamDescLength) ||
        rules.defaultTeamDescKeys.Contains(sent.desc))
        throw Refusal("Team_DescNotPossible");
    caller.Team().desc = sent.desc;
});
const Answers<GameRequest::ChangeTeamCountry> changeTeamCountry([](Caller& caller, const auto& sent, auto&) {
    const CountryData* country = TeamRows().GetCountryDataByCode(sent.country.View());
    // Finding a row isn't enough, its code must equal the one sent, because it is the sent text
    // that gets stored.
    if (!country || country->code != sent.country) throw Refusal("BadRequest");
    caller.Team().country = sent.country;
});
const Answers<GameRequest::ChangeTeamRepActor> changeTeamRepActor([](Caller& caller, const auto& sent, auto&) {
    for (const auto& actor : caller.Team().actors)
        if (actor->_id == sent.actorId) {
            caller.Team().repActorId = sent.actorId;
            return;
        }
    // Reached only when none of the team's own actors has that id; the old choice then stays.
    throw Refusal("Actor_Gone");
});
const Answers<GameRequest::ChangeTeamRepPet> changeTeamRepPet([](Caller& caller, const auto& sent, auto&) {
    // NilId means that no pet is shown, and is stored without a search. Any other id must belong
    // to a thing the team has, and that thing must be a pet.
    const Ptr<ItemSchema> pet = sent.itemId == NilId ? nullptr : caller.Team().FindItemById(sent.itemId);
    if (sent.itemId != NilId && (!pet || !ItemTypeUtil::IsPet(pet->type))) throw Refusal("Item_Gone");
    caller.Team().repPetId = sent.itemId;
});
const Answers<GameRequest::ChangeTeamHideActorRankDetail> changeTeamHideActorRankDetail([](Caller& caller, const auto& sent, auto&) {
    caller.Team().hideActorRankDetail = sent.hideActorRankDetail;
});

// ---- what the companion wears, and who walks with it ----

void DemandWearable(const TeamSchema& team, int32_t raceAndCostume) {
    // Throws instead of returning a verdict, so the callers below never reach their assignment
    // with something the team can't wear.
    if (!CostumeManager::IsWearable(team, raceAndCostume, true)) throw Refusal("Costume_Gone");
}
const Answers<GameRequest::ChangeRozoCostume> changeRozoCostume([](Caller& caller, const auto& sent, auto&) {
    // The game sends the bare costume. It is joined with Rozo's race for the check only, and
    // stored bare.
    DemandWearable(caller.Team(), RaceTypeUtil::BuildRaceAndCostumeType(RozoAndPetUtil::RozoRaceType, sent.costumeType));
    caller.Team().curRozoCos = sent.costumeType;
});
const Answers<GameRequest::ChangeRozoPet> changeRozoPet([](Caller& caller, const auto& sent, auto&) {
    // Here race and costume arrive already joined. 0 stands for nobody walking along and needs no
    // check.
    if (sent.raceAndCostumeType != 0) DemandWearable(caller.Team(), sent.raceAndCostumeType);
    caller.Team().curRozoPet = sent.raceAndCostumeType;
});

}  // namespace
}  // namespace game
