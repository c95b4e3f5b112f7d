#include <algorithm>
#include <cstdlib>
#include <stdexcept>

#include "account/economy/GameResourceDataUtil.h"
#include "account/team/Session.h"
#include "arena/net/ArenaExtensions.h"
#include "battle/show/report/ReportViewParam.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/MissionRecords.h"
#include "data/TeamRecords.h"
#include "engine/app/Driver.h"
#include "screens/duel/DominionEnd.h"
#include "screens/parts/report/ReportPopups.h"
#include "screens/progress/UIAchievementAlert.h"
#include "ui/ViewLoader.h"

// What one seldom sees of reports. Somebody has signed in.

namespace game {
namespace {

/// chest [THING]: one with Buttons and, if it is named, a thing in it.
const DriverStep chest("chest", [](const std::vector<std::string>& words) {
    GameResources found = {GameResourceDataUtil::MakePointReward(GameResourceType::Gold, 500)};
    if (words.size() > 1) found.push_back(GameResourceDataUtil::MakeMaterialReward(std::atoi(words[1].c_str()), 1));
    UIReportChestPopup::Show(found, nullptr);
    return true;
});

/// deed ID: the notice that it is done, as soon as nothing lies over the screen.
const DriverStep deed("deed", [](const std::vector<std::string>& words) {
    if (words.size() < 2) throw std::runtime_error("which deed?");
    UIAchievementAlert::Push(std::atoi(words[1].c_str()));
    return true;
});

// bonus: Kew has found something more.
const DriverStep bonus("bonus", [](const std::vector<std::string>&) {
    UIReportViewRozoBonusPopup::Show(nullptr);
    return true;
});

/// awake RACE [STEP]: the report of the battle in which this hero has awoken, for the first time or that far.
const DriverStep awake("awake", [](const std::vector<std::string>& words) {
    const Ptr<ActorSchema> hero = Team().FindActorByRaceType(words.size() > 1 ? std::atoi(words[1].c_str()) : 1);
    if (!hero) throw std::runtime_error("the company has no such hero");
    hero->awkLevel = words.size() > 2 ? std::atoi(words[2].c_str()) : 1;
    const auto report = std::make_shared<ReportViewParam>();
    report->reportType = ReportType::Awakening;
    report->contentsType = BattleContentsType::Awakening;
    report->isWin = true;
    report->oldCostume = std::exchange(hero->costume, 2);
    report->squadSchema = std::make_shared<SquadSchema>();
    report->squadSchema->idx = SquadSchema::AwakeningBattleMainSquadIdx_Begin + hero->race;
    report->squadSchema->slots = {std::make_shared<SquadSlotSchema>(SquadSlotSchema{.actorId = hero->_id})};
    ViewLoader::Instance().Push(ViewType::ReportView, report, Unasked());
    return true;
});

/// finds COUNT: the report of a mission that has brought so many different things.
const DriverStep finds("finds", [](const std::vector<std::string>& words) {
    const auto report = std::make_shared<ReportViewParam>();
    report->reportType = ReportType::Mission;
    report->contentsType = BattleContentsType::Mission;
    report->missionType = int32_t(MissionType::Escort);
    report->isWin = true;
    report->squadSchema = Team().GetSquad(SquadSchema::MainSquadIdx);
    size_t left = words.size() > 1 ? size_t(std::atoi(words[1].c_str())) : 12;
    for (const auto& [type, item] : ItemRows().itemDataMap) {
        if (!ItemTypeUtil::IsMaterial(type)) continue;
        if (left-- == 0) break;
        report->rewardParams->rewards.push_back(GameResourceDataUtil::MakeMaterialReward(type, 2));
    }
    ViewLoader::Instance().Push(ViewType::ReportView, report, Unasked());
    return true;
});

/// beaten: the report of a battle on the road that the company has lost.
const DriverStep beaten("beaten", [](const std::vector<std::string>&) {
    const auto report = std::make_shared<ReportViewParam>();
    report->reportType = ReportType::DefeatRecommend;
    report->contentsType = BattleContentsType::Adventure;
    report->squadSchema = Team().GetSquad(SquadSchema::MainSquadIdx);
    ViewLoader::Instance().Push(ViewType::ReportView, report, Unasked());
    return true;
});

/// lampreport: of a game at the Ring of Lamps for which the player has changed his hero.
const DriverStep lampReport("lampreport", [](const std::vector<std::string>&) {
    using Hero = ArenaReportRewardParam::ActorData;
    const auto game = std::make_shared<DominionReportRewardParam>();
    game->gameType = GameType::DominionRank;
    game->result = int32_t(Arena::GameResultState::Victory);
    const auto now = std::make_shared<DominionSchema>(*Team().dominion);
    now->tier = std::max(now->tier, 3);
    now->lp += 40;
    game->before = std::make_shared<DominionSchema>(*now);
    now->lp += 24;
    Team().dominion = now;
    constexpr int32_t Deeds[][4] = {{1, 3, 1, 4}, {2, 2, 2, 5}, {1, 1, 0, 2}};  // hero, and how often he felled, fell and helped
    for (const auto& [race, kill, death, assist] : Deeds) {
        const auto hero = std::make_shared<Hero>();
        hero->race = race;
        hero->kill = kill;
        hero->death = death;
        hero->assist = assist;
        game->actors.push_back(hero);
    }
    const auto report = std::make_shared<ReportViewParam>();
    report->reportType = ReportType::Dominion;
    report->contentsType = BattleContentsType::Dominion;
    report->isWin = true;
    report->rewardParams = game;
    ViewLoader::Instance().Push(ViewType::ReportView, report, Unasked());
    return true;
});

}  // namespace
}  // namespace game
