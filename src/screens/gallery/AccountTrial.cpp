#include "screens/gallery/AccountTrial.h"

#include <algorithm>
#include <fstream>
#include <iterator>
#include <stdexcept>
#include <string_view>
#include <utility>
#include <vector>

#include "account/adventure/AdventureCoreData.h"
#include "account/adventure/AdventureMainSystem.h"
#include "account/team/ServerBulkDatas.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "core/GlobalSaveData.h"
#include "data/AchievementRecords.h"
#include "data/ArenaRecords.h"
#include "data/Global.h"
#include "data/ManorRecords.h"
#include "data/MinigameRecords.h"
#include "data/MissionRecords.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "engine/app/Driver.h"
#include "engine/base/PerWorld.h"
#include "engine/record/Copy.h"
#include "engine/record/RecordJson.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/AccountRequests.h"
#include "server/requests/TeamRequests.h"

namespace game {
namespace {

using Account = GameRequest::LoginTeam::ResponseData;

/// Each record of a list stands for itself: their order may differ, and so may null and empty.
std::vector<std::string> Records(const Member& member, const void* record) {
    const auto text = [](const Type& type, const void* value) {
        JsonWriter writer;
        WriteJsonValue(writer, type, value);
        std::string all = writer.Take();
        for (size_t at; (at = all.find("null")) != all.npos;) all.replace(at, 4, "[]");
        return all;
    };
    if (member.type->kind != Kind::List || member.type->element->kind != Kind::RecordPtr) return {text(*member.type, member.In(record))};
    std::vector<std::string> all;
    void* list = const_cast<void*>(member.In(record));
    for (size_t i = 0; i < member.type->list->size(list); ++i) all.push_back(text(*member.type->element, member.type->list->at(list, i)));
    std::ranges::sort(all);
    return all;
}
std::string Differences(const RecordType& type, const void* here, const void* there) {
    std::string all;
    for (const Member& member : type.members) {
        if (member.name == std::string_view("team")) continue;
        const std::vector<std::string> a = Records(member, here), b = Records(member, there);
        std::vector<std::string> onlyHere, onlyThere;
        std::ranges::set_difference(a, b, std::back_inserter(onlyHere));
        std::ranges::set_difference(b, a, std::back_inserter(onlyThere));
        for (const std::string& record : onlyHere) all += std::string(member.name) + ", in memory only: " + record + "\n";
        for (const std::string& record : onlyThere) all += std::string(member.name) + ", at the server only: " + record + "\n";
    }
    return type.base ? all + Differences(*type.base, here, there) : all;
}

}  // namespace

std::string AccountTrial::Difference(const TeamSchema& here, const TeamSchema& there) {
    Account own, kept;
    TeamSchema::ServerBulkDatas::Spread(here, own);
    TeamSchema::ServerBulkDatas::Spread(there, kept);
    own.team->lastActiveTime = kept.team->lastActiveTime;                        // the sign-in itself
    own.team->friendCommonRewardRewards = kept.team->friendCommonRewardRewards;  // friends give at any time; their page asks
    for (const auto& one : kept.team->friends)                                   // whoever was asked says yes at any time, too
        if (!FindRecord(own.team->friends, &FriendSchema::id, one->id)) own.team->friends.push_back(one);
    own.team->gameNotices = kept.team->gameNotices;  // the operator's, told at each arrival in the camp
    own.team->guild = kept.team->guild;              // the house belongs to others, too, and tells its rooms by itself
    own.team->guildMails = kept.team->guildMails;
    own.team->guildSquares = kept.team->guildSquares;
    own.team->guildShops = kept.team->guildShops;
    // What a page makes to show it, and the server when it is used.
    const auto forgetUnused = [](auto& own, const auto& kept, auto type, auto isUsed) {
        std::erase_if(own, [&](const auto& record) { return !isUsed(*record) && !FindRecord(kept, type, (*record).*type); });
    };
    forgetUnused(own.specialQuestPacks, kept.specialQuestPacks, &SpecialQuestPackSchema::type,
                 [](const auto& pack) { return pack.lastAcceptTime != 0; });
    forgetUnused(own.achievementConts, kept.achievementConts, &AchievementContSchema::type,
                 [](const auto& counts) { return !counts.achieves.empty(); });
    constexpr auto Housework = int32_t(AchievementType::GuildMemberWeeklyAchievementScoreAmount);
    if (const auto counted = FindRecord(kept.achievementConts, &AchievementContSchema::type, Housework))  // here, where its list is shown
        PutRecord(own.achievementConts, &AchievementContSchema::type, counted);
    forgetUnused(own.miniGames, kept.miniGames, &MiniGameSchema::type, [](const auto& game) { return game.challengeCnt != 0; });
    for (const Ptr<MiniGameSchema>& game : kept.miniGames) {  // each side begins a day of its own accord
        if (const auto same = FindRecord(own.miniGames, &MiniGameSchema::type, int32_t(game->type)))
            game->ResetByTime((*same).challengeCntResetTime);
    }
    own.chat = kept.chat;  // free shouts come back by themselves, on each side
    if (!kept.raid && own.raid && own.raid->hunterExp == 0) own.raid = nullptr;
    for (Ptr<SquadSchema>& squad : own.squads)  // a new one is known by its place
        if (const Ptr<SquadSchema> same = FindRecord(kept.squads, &SquadSchema::idx, squad->idx)) {
            squad = Clone(squad);
            squad->_id = same->_id;
        }
    forgetUnused(own.squads, kept.squads, &SquadSchema::idx, [](const auto& squad) {
        const bool isForOneBattle =
            squad.idx >= SquadSchema::AwakeningBattleMainSquadIdx_Begin && squad.idx <= SquadSchema::AwakeningBattleMainSquadIdx_End;
        return !isForOneBattle && squad.GetActorNum() > 0;
    });
    forgetUnused(own.missions, kept.missions, &MissionSchema::type, [](const auto& mission) { return mission.battleTime != 0; });
    forgetUnused(own.missionSets, kept.missionSets, &MissionSetSchema::setType, [](const auto& set) { return set.battleCnt != 0; });
    if (own.manorDefense && kept.manorDefense) {
        own.manorDefense = Clone(own.manorDefense);
        forgetUnused(own.manorDefense->manors, kept.manorDefense->manors, &ManorSchema::type,
                     [](const auto& manor) { return manor.resetTime != 0; });
        for (const Ptr<ManorSchema>& manor : own.manorDefense->manors)  // a plan on which nothing stands
            std::erase_if(manor->layouts, [](const auto& plan) { return plan->towers.empty(); });
    }
    return Differences(Account::Type, &own, &kept) + Differences(TeamSchema::Type, own.team.get(), kept.team.get());
}

Ptr<TeamSchema> AccountTrial::AskForCompany() {
    static PerWorld<Ptr<TeamSchema>> kept;
    static PerWorld<bool> isAsked;
    if (GameClient::Instance().HasAnyRequest()) return nullptr;
    if (!std::exchange(*isAsked, true)) {
        const GlobalSaveData& device = GlobalSaveData::Instance();
        using Login = GameRequest::LoginTeam;
        Login::Request({device.AuthType(), device.DevAuthId(), device.DevAuthPw(), Empty, Empty},
                       [](GameResponseType type, const Ptr<Account>& answer) {
            if (type != GameResponseType::OK) return false;
            answer->team->SetupServerBulkDatas(TeamSchema::ServerBulkDatas::Of(*answer));
            answer->team->SetupAdventure(answer->adventure, AdventureMainSystem::Instance().CoreData().pointDatas);
            *kept = answer->team;
            return true;
        });
        return nullptr;
    }
    *isAsked = false;
    const Ptr<TeamSchema> there = std::exchange(*kept, nullptr);
    if (!there) throw std::runtime_error("the servers tell nothing of this company: only those whom a script signs in can be compared");
    return there;
}

bool AccountTrial::Compare(std::string& difference) {
    const Ptr<TeamSchema> there = AskForCompany();
    if (!there) return false;
    const int64_t lastPost = Session::Instance().TeamCache()->LastGetMailsTime;
    std::erase_if(there->mails, [&](const auto& mail) {  // some come with an answer, before the post
        return Global::GetObjectIdTicks(mail->_id) > lastPost && !FindRecord(Team().mails, &MailSchema::_id, mail->_id.View());
    });
    difference = Difference(Team(), *there);
    return true;
}

namespace {

/// account FILE: the signed-in company as it stands on this machine, a record a line. Written before and after another sign-in, two such
/// files tell whether the servers have kept what the player saw.
const DriverStep account("account", [](const std::vector<std::string>& words) {
    if (words.size() < 2) throw std::runtime_error("account needs a file");
    Account state;
    TeamSchema::ServerBulkDatas::Spread(Team(), state);
    std::ofstream file(words[1]);
    file << ToJson(state, "\n") << '\n';
    if (!file) throw std::runtime_error("can't write " + words[1]);
    return true;
});

/// kept: the company is as another sign-in would bring it. Otherwise the script ends with what differs.
const DriverStep kept("kept", [](const std::vector<std::string>&) {
    std::string difference;
    if (!AccountTrial::Compare(difference)) return false;
    if (!difference.empty()) throw std::runtime_error("the servers have another company:\n" + difference);
    return true;
});

/// sparetry: a company that has used up its day has one more of all tries, and oil for one battle; so a script comes into a battle and sees
/// what its report says when nothing is left. Others keep what they have. Best on the way into that battle.
const DriverStep spareTry("sparetry", [](const std::vector<std::string>&) {
    static PerWorld<bool> isAsked;
    if (!std::exchange(*isAsked, true)) AskServer<GameRequest::UseCoupon>({"SPARETRY"}, [](const auto&) {});
    const Ptr<TeamSchema> there = AccountTrial::AskForCompany();
    if (!there) return false;
    *isAsked = false;
    TeamSchema& team = Team();
    team.missions = there->missions;
    team.missionSets = there->missionSets;
    team.manorDefense = there->manorDefense;
    team.raid = there->raid;
    team.worldBossEntries = there->worldBossEntries;
    team.survivalPvpEntry = there->survivalPvpEntry;
    team.energy = there->energy;
    team.lastEnergyTime = there->lastEnergyTime;
    return true;
});

}  // namespace
}  // namespace game
