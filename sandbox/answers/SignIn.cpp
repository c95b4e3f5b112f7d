// From the first contact to the signed-in team.

#include <algorithm>

#include "account/adventure/AdventureCoreData.h"
#include "account/adventure/PassedLamps.h"
#include "account/adventure/WorldMap.h"
#include "account/guild/GuildApi.h"
#include "account/progress/UnlockManager.h"
#include "account/social/FriendDeals.h"
#include "account/social/ShoutDeals.h"
#include "account/team/ServerBulkDatas.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/MedalUtil.h"
#include "data/RewardRecords.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "engine/record/Copy.h"
#include "engine/text/Format.h"
#include "sandbox/BuildersCompany.h"
#include "sandbox/ChessLeague.h"
#include "sandbox/CompanyPast.h"
#include "sandbox/FilledBag.h"
#include "sandbox/FriendsLetters.h"
#include "sandbox/GreatBosses.h"
#include "sandbox/HouseWar.h"
#include "sandbox/MidnightPlaces.h"
#include "sandbox/NewTeams.h"
#include "sandbox/Payment.h"
#include "sandbox/Progress.h"
#include "sandbox/PublicWords.h"
#include "sandbox/answers/Dominion.h"
#include "server/requests/AccountRequests.h"
#include "server/requests/ChatRequests.h"

namespace game {
namespace {

const Answers<GameRequest::CheckMaintenance> checkMaintenance([](Caller&, const auto&, auto& answer) { answer.message = Empty; },
                                                              ForStrangers);
const Answers<GameRequest::SetupUser> setupUser([](Caller& caller, const auto& sent, auto&) {
    constexpr size_t LongestCode = 10;
    if (sent.languageCode.size() > LongestCode) throw Refusal("BadRequest");
    caller.Language() = sent.languageCode;
}, ForStrangers);
const Answers<GameRequest::SetUserProgress> setUserProgress([](Caller&, const auto&, auto&) {}, ForStrangers);

/// As a player leaves it who has lit that lamp: its people have had their say, and what follows by itself has begun.
void PlayStoryUntil(const String& lastQuest, const AdventureCoreData& story, AdventureSchema& adventure) {
    for (const QuestGroupData& group : story.questGroupDatas)
        for (size_t i = 0; i < group.quests.size(); ++i) {
            const QuestData& quest = group.quests[i];
            if (lastQuest.empty() || !(quest.name == lastQuest)) continue;
            adventure.RemoveQuestGroupSchemaById(group.groupId);
            const auto record = std::make_shared<QuestGroupSchema>();
            record->gid = group.groupId;
            record->curQid = record->propagatedQid = quest.questId;
            record->curStepId = QuestGroupSchema::StepIdAsCompleted;
            if (const QuestData* next = group.quests.At(int64_t(i) + 1); next && !next->steps.empty()) {
                record->curQid = next->questId;
                record->curStepId = next->steps[0].id;
                record->randSeed = NewSeed();
            }
            adventure.AddQuestGroupSchema(record);
        }
}

}  // namespace

String NewNameNumber() {
    MersenneTwister random(NewSeed());
    return Format("{0}", random.Next(1000, 9999));
}

namespace {

/// "Lamplighter 7". However many there are, a free number is found by halves.
String FreeName(const Caller& caller) {
    const auto named = [&caller](int number) {  // the first has none: beside a level it would read as one
        return String(caller.ReadsKorean() ? "등불지기" : "Lamplighter") + (number > 1 ? " " + std::to_string(number) : "");
    };
    const auto isTaken = [&](int number) { return !caller.GetAccounts().TeamNamed(named(number)).empty(); };
    int free = 1, taken = 0;
    while (isTaken(free)) free = 2 * (taken = free);
    while (free - taken > 1) {
        const int between = taken + (free - taken) / 2;
        (isTaken(between) ? taken : free) = between;
    }
    return named(free);
}

/// A team as every player begins: the data's first team, with ids of its own.
Ptr<TeamState> MakeTeam(const Caller& caller, const String& wantedName) {
    const auto state = std::make_shared<TeamState>();
    TeamSchema& team = *(state->team = Clone(TeamRows().initialTeamData));
    team._id = Global::CreateObjectId();
    team.createdTime = caller.Now();
    const bool isFree = PublicWords::JudgeForCompany(caller, wantedName) == PublicWords::Name::Free &&
                        !caller.GetAccounts().HasNameLike(wantedName, Empty);  // whoever asks may still play another company of that name
    team.name = isFree ? wantedName : FreeName(caller);
    team.nameNo = NewNameNumber();
    if (const List<String>& words = TeamRows().defaultTeamDescKeys; !words.empty())
        team.desc = words[size_t(MersenneTwister(NewSeed()).Next(0, int32_t(words.size()) - 1))];
    team.lastEnergyTime = team.createdTime;
    team.level = std::max(team.level, NewTeams::level);

    Dict<String, String> ids;  // of the data's heroes
    for (const auto& actor : team.actors) {
        const String id = Global::CreateObjectId();
        ids[actor->_id] = id;
        actor->_id = id;
        actor->teamId = team._id;
        actor->level = std::max(actor->level, NewTeams::level);
    }
    const auto own = [&ids](String& id) {
        if (const String* made = ids.Find(id)) id = *made;
    };
    own(team.repActorId);
    for (const auto& squad : team.squads) {
        squad->_id = Global::CreateObjectId();
        squad->teamId = team._id;
        for (const auto& slot : squad->slots) own(slot->actorId);
    }
    for (const auto& item : team.items) {
        item->_id = Global::CreateObjectId();
        item->teamId = team._id;
    }
    // They travel beside the team, not in it.
    state->actors = std::move(team.actors);
    state->squads = std::move(team.squads);
    state->items = std::move(team.items);
    team.actors = Empty;
    team.squads = Empty;
    team.items = Empty;

    state->adventure = WorldProcessor::CreateNewAdventure(caller.Story());
    state->adventure->teamId = team._id;
    PlayStoryUntil(NewTeams::lastQuest, caller.Story(), *state->adventure);
    return state;
}

/// After all gifts: no letter has room in such a bag.
void FillBag(TeamSchema& team, int pieces) {
    const List<Ptr<ItemSchema>> bag = MakeFilledBag(pieces, team._id);
    for (const auto& item : bag) {
        const Ptr<ItemSchema> owned = ItemTypeUtil::IsStackable(item->type) ? team.FindItemByItemType(item->type) : nullptr;
        if (owned) owned->count = std::max(owned->count, item->count);
        else team.items.push_back(item);
    }
    constexpr int32_t ForWhateverComes = 100;
    team.bagExtendCnts = Empty;
    for (const int32_t bagId : ItemRows().GetBagIds())
        team.bagExtendCnts.push_back(std::make_shared<BagExtendSchema>(BagExtendSchema{bagId, ForWhateverComes}));
    team.gold = 10'000'000;
    team.crystal = 100'000;
    team.level = std::max(team.level, 40);  // the forge is open
}

/// With all their stars: guests of the inn ask for some, and what lies there can be found.
void LightPassedLamps(const Caller& caller, const String& lastQuest) {
    constexpr int32_t AllStars = 7;
    PassedLamps::Light(caller.Story(), lastQuest, AllStars, caller.Now(), *caller.Team().adventure);
}

/// They are won in a week at the earliest; whoever builds a page that shows them needn't wait.
void GiveMedals(TeamSchema& team, int64_t now) {
    const WorldBossData* season = ArenaRows().GetLastWorldBossData(now);
    const auto give = [&](MedalCategoryType category, int32_t about) {
        const auto medal = std::make_shared<MedalSchema>();
        medal->type = MedalUtil::Make(int32_t(category), about, 1);
        medal->rank = 1;
        medal->expires = now + MedalRows().keepTime;
        team.medals.push_back(medal);
    };
    if (season) give(MedalCategoryType::WorldBoss, season->season);
    give(MedalCategoryType::ActorRank, 1);
    give(MedalCategoryType::FlagPvp, 0);
}

/// It has come far, so that nearly every screen opens to it.
void MakeBuilder(Caller& caller, BuildersCompany::Need need) {
    constexpr int32_t Level = 40;
    TeamSchema& team = caller.Team();
    team.level = std::max(team.level, Level);
    const String lastQuest = NewTeams::lastQuest.empty() ? BuildersCompany::StoryOf(need, caller.Story()) : NewTeams::lastQuest;
    PlayStoryUntil(lastQuest, caller.Story(), *team.adventure);
    LightPassedLamps(caller, lastQuest);
    GivePast(caller);
    try {
        UnpackCoupon(caller, BuildersCoupon);
    } catch (const Refusal&) {  // a full bag: the letter waits in the box
    }
    SendOut(team, caller.Now());  // heroes who came with the coupon
    TakePastRewards(team, caller.Now());
    GiveMedals(team, caller.Now());
    MeetWithWeeks(caller);
    BuildersCompany::Bring(caller, need);
}

/// A shop can only open by chance for a team that knows it. Barro doesn't stop where nobody may buy from him yet.
void PutUpRandomShops(TeamSchema& team) {
    for (const auto& data : ItemRows().shopDatas) {
        const bool isRandom = data->openData && data->openData->cond && data->openData->cond->condType == int32_t(ShopOpenCondType::Random);
        const bool isLocked = data->shopType == int32_t(ShopType::Wanderer) && !UnlockManager::IsUnlock(team, UnlockId::WandererShop);
        if (!isRandom || isLocked || team.FindShopByShopType(data->shopType)) continue;
        const auto shop = std::make_shared<ShopSchema>();
        shop->teamId = team._id;
        shop->type = data->shopType;
        team.shops.push_back(shop);
    }
}

const Answers<GameRequest::LoginTeam> loginTeam([](Caller& caller, const auto& sent, auto& answer) {
    Accounts& accounts = caller.GetAccounts();
    if (sent.authId.empty() || sent.authToken.empty() || !accounts.Prove(sent.authType, sent.authId, sent.authToken))
        throw Refusal("NotAuthorized");
    const String bound = accounts.TeamOf(sent.authType, sent.authId);
    if (!sent.authTeamId.empty() && sent.authTeamId != bound) throw Refusal("NotAuthorized");
    const bool isFirstTime = bound.empty(), hasPast = isFirstTime && !caller.IsForStrangers() && BuildersCompany::IsCalled(sent.authId);
    if (isFirstTime) {
        const Ptr<TeamState> made = MakeTeam(caller, sent.name);
        accounts.Found(*made, sent.authType, sent.authId);
        caller.SignIn(made->team->_id);
        if (hasPast) MakeBuilder(caller, BuildersCompany::NeedOf(sent.authId));
        else LightPassedLamps(caller, NewTeams::lastQuest);
        if (caller.StartingPieces() > 0) FillBag(caller.Team(), caller.StartingPieces());
    } else {
        caller.SignIn(bound);
    }
    TeamSchema& team = caller.Team();
    const int64_t now = caller.Now();
    ForgetYesterdaysDuels(accounts, now, team);
    std::erase_if(team.friendCommonRewardRewards, [now](const auto& gift) { return gift->expireTime <= now; });  // too late for them
    LowerToTargets(team);  // before it is said what was reached yesterday
    DeliverForgottenRewards(caller, now);
    BegunEvents(caller, isFirstTime ? 0 : now - team.lastActiveTime, now);
    PutUpRandomShops(team);
    if (team.guild) HouseWar{caller};
    HouseWar::JoinLetters(team);
    DeliverGamePrizes(caller);
    DeliverFriendsLetter(caller);
    GreatBosses::DeliverPrizes(caller);
    ChessLeague(accounts, now).SettleLastSeason(team);
    MidnightPlaces::PayAll(caller);
    if (team.chat && team.chat->paidShoutStep == ShoutDeals::Shouted) try {  // heard by all, and then the line was cut
            GameRequest::UseChatPaidShoutToken::ResponseData paid;
            Agree(caller, paid, ShoutDeals::Pay(*team.chat));
        } catch (const Refusal&) {  // the purse is empty now: nobody is kept out for a shout
        }
    team.lastActiveTime = now;
    team.deletedAt = 0;  // signing in takes a deletion back
    TeamSchema::ServerBulkDatas::Spread(team, answer);
    Houses::Strip(*answer.team);
    answer.guild = team.guild;
    answer.isCreated = isFirstTime && !hasPast;                                      // whose heroes have been counted with it
    if (answer.isCreated) Count(caller, AchievementEvents::OfNewTeam(team.actors));  // the client does it, too: this answer doesn't hold it
}, ForStrangers);

/// Only what the choice of a team shows: the client has proved nothing yet.
const Answers<GameRequest::GetTeamsByAuthId> getTeamsByAuthId([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<TeamState> state = caller.GetAccounts().Load(caller.GetAccounts().TeamOf(sent.authType, sent.authId));
    if (!state) return;
    const auto team = std::make_shared<TeamSchema>();
    team->_id = state->team->_id;
    team->name = state->team->name;
    team->level = state->team->level;
    team->repActorId = state->team->repActorId;
    team->lastActiveTime = state->team->lastActiveTime;
    team->deletedAt = state->team->deletedAt;
    answer.teams.push_back(team);
    for (const auto& actor : state->actors)
        if (actor->_id == team->repActorId) answer.actors.push_back(actor);
}, ForStrangers);

/// Nobody will ever play it again: its friends and its house don't wait for it. Its keys are passed on like those of others who are away.
void SayGoodbye(const Caller& caller, const String& teamId) {
    List<String> friends = Empty;
    caller.Change(teamId, [&](TeamSchema& gone) {
        for (const auto& one : gone.friends) friends.push_back(one->id);
        if (gone.guild && gone.guild->masterId != teamId) GuildApi::RemoveMemberLocal(*gone.guild, teamId);
    });
    for (const String& id : friends)
        if (caller.See(id, [](const TeamSchema&) {})) caller.Change(id, [&](TeamSchema& other) { FriendDeals::Remove(other, teamId); });
}

const Answers<GameRequest::BindTeam> bindTeam([](Caller& caller, const auto& sent, auto&) {
    Accounts& accounts = caller.GetAccounts();
    if (!accounts.Exists(sent.oldAuthType, sent.oldAuthId) || !accounts.Prove(sent.oldAuthType, sent.oldAuthId, sent.oldAuthToken) ||
        accounts.TeamOf(sent.oldAuthType, sent.oldAuthId) != sent.oldTeamId)
        throw Refusal("NotAuthorized");
    if (sent.newAuthType != 0 && !accounts.Prove(sent.newAuthType, sent.newAuthId, sent.newAuthToken)) throw Refusal("NotAuthorized");
    accounts.Bind(sent.oldAuthType, sent.oldAuthId, Empty);  // first: both may be the same account
    if (sent.newAuthType != 0) accounts.Bind(sent.newAuthType, sent.newAuthId, sent.oldTeamId);
    else SayGoodbye(caller, sent.oldTeamId);  // whoever released it begins anew
}, ForStrangers);

const Answers<GameRequest::DeleteTeam> deleteTeam([](Caller& caller, const auto&, auto&) { caller.Team().deletedAt = caller.Now(); });

}  // namespace
}  // namespace game
