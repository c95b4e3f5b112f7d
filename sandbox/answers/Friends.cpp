// Friends among the teams of these servers, and among the companies that everybody meets on the road: those agree to everything, greet
// back, and come by themselves.

#include <algorithm>

#include "account/economy/RewardMaker.h"
#include "account/progress/ActorChallenges.h"
#include "account/social/FriendDeals.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/Global.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "engine/json/Json.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Payment.h"
#include "sandbox/Progress.h"
#include "sandbox/RoadNames.h"
#include "sandbox/Victories.h"
#include "server/requests/FriendRequests.h"
#include "text/StringUtil.h"

namespace game {
namespace {

/// The player hears the reason: those who said yes at once may have filled his book before he has seen them there.
void Demand(FriendDeals::Obstacle obstacle) {
    constexpr std::string_view Error = "Error_";
    // No obstacle means no refusal. One that begins with "Error_" is passed on without these six
    // characters, so "Error_X" is refused as "X"; any other is told as "Friend_AlreadyFriend".
    if (obstacle) throw Refusal(std::string_view(obstacle).starts_with(Error) ? obstacle + Error.size() : "Friend_AlreadyFriend");
}

// ---- how others look ----

/// One record for each team that is still there: whoever is counted is seen, too.
template <class Answer>
void ShowAll(const Caller& caller, Answer& answer, List<Ptr<FriendSchema>>& records, List<Ptr<FriendSchema>>& shown) {
    for (const Ptr<FriendSchema>& record : records) Neighbours::Show(caller, answer, record->id);
    // Whoever Show didn't put into answer.teams is struck from the records. They are the team's
    // own list, not a copy, so the entry is gone from the player's book as well. Hence all the
    // teams have to be shown before this line, and the list for the client is taken after it.
    std::erase_if(records, [&](const auto& record) { return !FindRecord(answer.teams, &TeamSchema::_id, record->id.View()); });
    shown = records;
}

const Answers<GameRequest::GetFriends> getFriends([](Caller& caller, const auto&, auto& answer) {
    ShowAll(caller, answer, caller.Team().friends, answer.friends);
    // Counted after ShowAll, so that friends whose teams are gone don't add to the achievement.
    Count(caller, {AchievementProgressUpdater::CreateTotalFriendCount(int32_t(answer.friends.size()))});
});

const Answers<GameRequest::GetInviters> getInviters([](Caller& caller, const auto&, auto& answer) {
    // The room is measured before the visitor is written down. If the book is full he isn't let
    // in, and LetIn isn't called either.
    const bool isFull = int32_t(caller.Team().inviters.size()) >= TeamRows().maxInviterNum;
    if (const String visitor = Neighbours::AtTheDoor(caller); !visitor.empty() && !isFull) {
        FriendDeals::BeInvited(caller.Team(), visitor, caller.Now());
        Neighbours::LetIn(caller);
    }
    // Comes after the visitor has been entered, so he is seen in this same answer.
    ShowAll(caller, answer, caller.Team().inviters, answer.inviters);
});

const Answers<GameRequest::GetRecommendedFriends> getRecommended([](Caller& caller, const auto&, auto& answer) {
    const TeamSchema& own = caller.Team();
    const auto& all = Neighbours::All();
    // Others each time that somebody asks anew.
    const int64_t turn = caller.Now() / std::max<int64_t>(TeamRows().recommendFriendRefreshInterval, 1);
    // Friends and those who have asked already are passed over without using up a place, so the
    // search goes on until enough are shown or everybody has been looked at once.
    for (size_t i = 0; i < all.size() && int32_t(answer.teams.size()) < TeamRows().recommendFriendNum; ++i) {
        // Each turn starts seven places further on and wraps round at the end. Of 20 companies,
        // turn 1 begins at place 7, turn 2 at 14, and turn 3 at 21, which is 1 again.
        const String& id = all[(i + size_t(turn) * 7) % all.size()]->_id;
        if (!own.FindFriend(id.View()) && !FindRecord(own.inviters, &FriendSchema::id, id.View())) Neighbours::Show(caller, answer, id);
    }
});

const Answers<GameRequest::FindNewFriends> find([](Caller& caller, const auto& sent, auto& answer) {
    const String typed = StringUtil::Trimmed(sent.name);
    // Only what stands before '#' is searched for, and a number behind it is ignored. Both views
    // point into typed, which must outlive them.
    const std::string_view wanted = typed.View(), name = wanted.substr(0, wanted.find('#'));
    for (const String& id : caller.GetAccounts().TeamsNamedLike(String(name))) Neighbours::Show(caller, answer, id);
    // The sought form of the name is made once, when the lambda is. An empty one has to be ruled
    // out, because find would discover it in every name.
    const auto has = [part = RoadNames::Sought(name)](const String& own) {
        return !part.empty() && RoadNames::Sought(own).find(part) != std::string::npos;
    };
    // A company is found by its name as it stands or by its Korean form, and is shown once even if
    // both fit.
    for (const Ptr<TeamSchema>& team : Neighbours::All())
        if (has(team->name) || has(RoadNames::InKorean(team->name))) Neighbours::Show(caller, answer, team->_id);
    if (answer.teams.empty()) throw Refusal("Friend_Gone");
});

const Answers<GameRequest::GetFriendTeamInfo> getTeam([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<TeamSchema> team = Neighbours::Find(caller, sent.friendTeamId);
    if (!team) throw Refusal("Friend_Gone");
    answer.team = Neighbours::Card(*team);
    answer.guild = Neighbours::HouseOf(caller, *team);
    // The card's guildId is set from the house that was found, so that the card and answer.guild
    // can't disagree. Without a house it is empty.
    answer.team->guildId = answer.guild ? answer.guild->_id : String();
    // The two lists grow together: the same place in both belongs to the same hero.
    for (const Ptr<ActorSchema>& hero : team->actors) {
        answer.actorIds.push_back(hero->_id);
        answer.raceTypes.push_back(hero->race);
    }
    // If nobody represents the team, these fields are left as they are.
    if (const Ptr<ActorSchema> hero = Neighbours::Representative(*team)) {
        answer.repActorRaceType = hero->race;
        answer.team->repActorId = hero->_id;
    }
});

const Answers<GameRequest::GetFriendActorInfo> getHero([](Caller& caller, const auto& sent, auto& answer) {
    Neighbours::With(sent.raceType);
    const Ptr<TeamSchema> team = Neighbours::Find(caller, sent.friendTeamId);
    const Ptr<ActorSchema> hero = team ? team->FindActorByRaceType(sent.raceType) : nullptr;
    // A team that is gone and a hero who isn't in it are told alike.
    if (!hero) throw Refusal("Actor_Gone");
    answer.actor = Neighbours::Card(*hero);
    answer.actor->teamId = team->_id;
    answer.items = hero->GetAllPresetEquips();  // also when it isn't shown: his power comes of it
    answer.actorRank = Neighbours::RankOf(caller, team->_id, hero->race);
    answer.challengeProgress = int32_t(GetActorChallengeProgress(*team, hero->race));
});

// ---- becoming friends, and parting ----

const Answers<GameRequest::InviteFriend> invite([](Caller& caller, const auto& sent, auto&) {
    Demand(FriendDeals::ToInvite(caller.Team(), sent.targetTeamId));
    // If they have asked already, the player is told so and no second invitation goes the other
    // way.
    if (caller.Team().FindInviter(sent.targetTeamId.View())) throw Refusal("Friend_TheyHaveAsked");
    // A neighbouring company says yes at once: only the player's own book is written, and the
    // steps for real teams below are skipped.
    if (Neighbours::Find(sent.targetTeamId)) return FriendDeals::BeAccepted(caller.Team(), sent.targetTeamId, caller.Now());
    // The other team is first only read. All the refusals fall here, before Change writes the
    // invitation into its book.
    caller.See(sent.targetTeamId, [&](const TeamSchema& other) {
        if (FindRecord(other.inviters, &FriendSchema::id, caller.Team()._id.View())) throw Refusal("Friend_AlreadyInvited");
        if (FriendDeals::IsFull(other)) throw Refusal("Friend_TheyAreFullOfFriends");
        if (int32_t(other.inviters.size()) >= TeamRows().maxInviterNum) throw Refusal("Friend_ManyAskThem");
    });
    caller.Change(sent.targetTeamId, [&](TeamSchema& other) { FriendDeals::BeInvited(other, caller.Team()._id, caller.Now()); });
});

const Answers<GameRequest::AcceptFriendInvitation> accept([](Caller& caller, const auto& sent, auto& answer) {
    // The invitation must still be in the book, or anybody could be made a friend by sending an
    // id.
    if (!FindRecord(caller.Team().inviters, &FriendSchema::id, sent.inviterId.View())) throw Refusal("Friend_NotInvited");
    Demand(FriendDeals::ToAccept(caller.Team(), sent.inviterId));
    Agree(caller, answer, FriendDeals::Accept(caller.Team(), sent.inviterId, caller.Now()));
    // A neighbouring company has no book that would have to be changed.
    if (Neighbours::Find(sent.inviterId)) return;
    caller.See(sent.inviterId, [](const TeamSchema& other) {
        if (FriendDeals::IsFull(other)) throw Refusal("Friend_TheyAreFullOfFriends");
    });
    // Friendship is written down on both sides; this is the other one.
    caller.Change(sent.inviterId, [&](TeamSchema& other) { FriendDeals::BeAccepted(other, caller.Team()._id, caller.Now()); });
});

const Answers<GameRequest::RejectFriendInvitation> reject([](Caller& caller, const auto& sent, auto&) {
    // Only the player's own book is touched, and the one who asked gets no message from here.
    FriendDeals::Reject(caller.Team(), sent.inviterId);
});

const Answers<GameRequest::RemoveFriend> remove([](Caller& caller, const auto& sent, auto&) {
    // A result above zero is time still to wait. At zero or less they may part.
    if (FriendDeals::GetTimeToRemove(caller.Team(), sent.friendId, caller.Now()) > 0) throw Refusal("Friend_TooEarly");
    FriendDeals::Remove(caller.Team(), sent.friendId);
    if (Neighbours::Find(sent.friendId)) return;
    // The other side is removed as well, or the player would stay in the friend's book.
    // Neighbouring companies have been left out by the line before.
    caller.Change(sent.friendId, [&](TeamSchema& other) { FriendDeals::Remove(other, caller.Team()._id); });
});

// ---- greetings: they arrive as letters ----

void Greet(TeamSchema& to, const String& from, int64_t now) {
    const auto letter = std::make_shared<MailSchema>();
    // Month and day are taken in server time, so they don't depend on where the reader is.
    const DateTime::Day day = TimeUtil::GetServerDateTime(now).GetDay();
    letter->sender = from;
    letter->title = "$FriendshipReward";
    JsonWriter words;
    // The message carries values and not a finished sentence, for instance
    // {"name":"Bram","month":5,"date":3}.
    words.BeginObject().Name("name").Text(from.View()).Name("month").Int(day.month).Name("date").Int(day.day).EndObject();
    letter->msg = String(words.Take());
    letter->expire = now + 7 * PlanSchemaUtil::OneDay;
    letter->rewardGens = TeamRows().rewardGensForFriendship;
    PutIntoBox(to, letter);
}

const Answers<GameRequest::SendFriendships> greet([](Caller& caller, const auto& sent, auto&) {
    TeamSchema& own = caller.Team();
    const int64_t now = caller.Now();
    // Returns those whom the greeting really goes to, which can be fewer than were asked for. Only
    // they get a letter below.
    const List<String> greeted = FriendDeals::SendFriendships(own, sent.friendTeamIds, now);
    const auto isFriend = [&own](const String& id) { return own.FindFriend(id.View()) != nullptr; };
    // If no one was greeted there are two possible reasons, and this one is tested first: nobody
    // on the list is a friend any more. An empty list ends here too, as none_of is true for it. If
    // there is a friend among them but nobody was greeted, the next line speaks.
    if (std::ranges::none_of(sent.friendTeamIds, isFriend)) throw Refusal("Friend_Parted");
    if (greeted.empty()) throw Refusal("Friend_AlreadySent");
    for (const String& id : greeted) {
        // A neighbouring company has no box to fill. Its greeting comes straight back into the
        // player's own, signed with the company's name, while a real friend gets the letter in his
        // box, signed with the player's.
        if (const Ptr<TeamSchema> neighbour = Neighbours::Find(id)) Greet(own, neighbour->name, now);  // back again
        else caller.Change(id, [&](TeamSchema& other) { Greet(other, own.name, now); });
    }
});

// ---- what friends share of their hunts ----

const Answers<GameRequest::GetFriendCommonRewards> getShared([](Caller& caller, const auto&, auto& answer) {
    // Comes first, so that what is added to the team's list now is already in this answer.
    BeGivenAShare(caller);
    answer.rewards = caller.Team().friendCommonRewardRewards;
});

const Answers<GameRequest::RemoveExpiredFriendCommonRewards> removeExpired([](Caller& caller, const auto&, auto& answer) {
    auto& gifts = caller.Team().friendCommonRewardRewards;
    // A gift is over at the very moment of its expireTime: with 1000 it is gone at 1000 and still
    // there at 999. The receiving below draws the line at the same place, so the two must be
    // changed together.
    std::erase_if(gifts, [&](const auto& gift) { return gift->expireTime <= caller.Now(); });
    answer.rewards = gifts;
});

const Answers<GameRequest::ReceiveFriendCommonRewards> receive([](Caller& caller, const auto& sent, auto& answer) {
    auto& gifts = caller.Team().friendCommonRewardRewards;
    const RaidCardData* hunt = ArenaRows().FindRaidCardData(1);
    MersenneTwister random(NewSeed());
    answer.rewards = Empty;
    for (const String& id : sent.rewardIds) {
        const auto gift = FindRecord(gifts, &FriendCommonRewardRewardSchema::id, id.View());
        // One gift that is missing or over refuses the whole request, not only itself.
        if (!gift || gift->expireTime <= caller.Now()) throw Refusal("Friend_InvalidCommonRewards");
        // The record leaves the list, but gift still holds it, so its gameType can be read below.
        RemoveRecord(gifts, &FriendCommonRewardRewardSchema::id, id.View());  // given twice it isn't found
        const List<int32_t> races = Anybody(caller.Team());
        // These shares are made by MakeClearRewards with a seed of their own. The continue keeps
        // such a gift from being looked up among the degrees of the hunt as well.
        if (GameType::IsWorldBoss(gift->gameType)) {
            const GameResources share = ArenaRows().MakeClearRewards(gift->gameType, NewSeed(), &races, false, true, false, 0);
            answer.rewards.insert(answer.rewards.end(), share.begin(), share.end());
            continue;
        }
        // The lowest byte of gameType is a degree counted from one, and the list counts from zero:
        // 0x0203 leaves 3 and asks for place 2. If there is no hunt or no such degree, the gift
        // adds nothing.
        const auto degree = hunt ? hunt->degrees.ValueAt((gift->gameType & 0xff) - 1) : nullptr;
        if (degree) RewardMaker::MakeGameResourcesFromRewardGenDatas(degree->rewards, &races, random, answer.rewards);
    }
    // Drawn once, after the loop, from the rewards of all the gifts together, and before Agree is
    // handed the answer.
    answer.gotchaRewards = DrawGotchas(answer.rewards);
    Agree(caller, answer, FriendDeals::ReceiveShared());
});

}  // namespace
}  // namespace game
