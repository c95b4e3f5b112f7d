// What a battle on a live server leads to. The game server has its result from there; of one played alone it hears it here.

#include "account/modes/ArenaDeals.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "arena/net/NetworkService.h"
#include "arena/solo/Server.h"
#include "battle/show/report/BattleEnd.h"
#include "data/GameType.h"
#include "data/TeamRecords.h"
#include "platform/FirebaseHelper.h"
#include "screens/economy/ShopOpenManager.h"
#include "screens/raid/ArenaUtil.h"
#include "screens/report/ArenaReports.h"
#include "server/ApplyAnswer.h"
#include "server/GameClient.h"

namespace game {
namespace {

using Request = GameRequest::EndArenaBattle;

/// Those who have helped are remembered for it.
void CountHelp(const Request::ResponseData& answer) {
    Session::Instance().TeamCache()->RaidHelpCnt = answer.helpCnt;
    if (const Ptr<ActorSchema> hero = Team().FindActorByRaceType(answer.helpRace)) hero->helpCnt = answer.helpCntOfRace;
}

void Apply(const Request::ResponseData& answer, ReportViewParam& report, const Ptr<Arena_GameInfo>& game) {
    const auto told = std::make_shared<ArenaReportRewardParam>();
    told->game = game;
    told->gameType = answer.gameType;
    told->result = answer.result;
    told->tier = answer.tier;
    told->lp = answer.lp;
    told->promotionSeries = answer.promotionSeries;
    told->demotionSeries = answer.demotionSeries;
    told->actors = answer.actors;
    told->isRewardShared = answer.isRewardShared;
    told->isHelper = answer.isHelper;
    told->helpCnt = answer.helpCnt;
    told->helpCntOfRace = answer.helpCntOfRace;
    told->helpRace = answer.helpRace;
    told->score = answer.score;
    told->myRank = answer.myRank;
    told->huntRank = answer.myHuntRank;
    told->huntScore = answer.myHuntScore;
    report.rewardParams = told;
    report.isWin = answer.result == int32_t(Arena::GameResultState::Victory);
    report.score = answer.score;
    for (const auto& hero : answer.actors)
        if (const Ptr<ActorSchema> own = hero ? Team().FindActor(hero->_id) : nullptr) own->proficiency = hero->proficiency;

    const ArenaDeals::Won won{answer.gameType, answer.sourceId, answer.isHelper};
    if (!report.isWin || !ArenaDeals::Pays(won)) return;
    const Deal deal = ArenaDeals::Win(Team(), won, GameClient::Instance().LastTimestamp());
    told->rewards = GameResourceDataUtil::MergeGameResources(AnswerParts(answer).Resources(deal));
    told->rewardApplyResult = ApplyAnswer(answer, deal);
    if (answer.isHelper) return CountHelp(answer);
    ShopOpenManager::CheckAndOpenShops();
    if (!GameType::IsWorldBoss(answer.gameType)) return;
    FirebaseHelper::UpdateWorldBossClearDegree(GameType::GetDifficulty(answer.gameType));
    FirebaseHelper::PlayWorldBoss(GameType::GetDifficulty(answer.gameType));
}

void Tell(const BattleOutcome& outcome, ReportViewParam& report) {
    report.rewardParams = std::make_shared<ArenaReportRewardParam>();
    if (outcome.gaveUp) return;
    Request::RequestData data;
    data.checkLostAndFound = false;
    data.resultState = outcome.IsWon();
    const NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
    if (const auto* game = arena && arena->IsSolo() ? Arena::Virtual::Server::Instance().CurrentGame() : nullptr) {
        data.extraData = std::make_shared<Request::ExtraData>();
        data.extraData->resultState = data.resultState;
        data.extraData->gameScore = game->CalcGameScore(Team()._id.View());
    }
    BattleEnd::Send<Request>(
        report, std::move(data),
        [game = arena ? arena->GameInfoPtr() : nullptr](const auto& answer, ReportViewParam& report) { Apply(*answer, report, game); });
}

const BattleEnd raid(BattleContentsType::Raid, Tell, {.won = ReportType::Raid, .lost = ReportType::Defeat}),
    worldBoss(BattleContentsType::WorldBoss, Tell, {.won = ReportType::WorldBoss, .lost = ReportType::Defeat}),
    duel(BattleContentsType::Duel, Tell, {.won = ReportType::Duel, .lost = ReportType::Duel});

[[maybe_unused]] const bool filled = (ReportViewContextDefeat::moveToFinaleView = [] { ArenaUtil::MoveToFinaleView(); }, true);

}  // namespace
}  // namespace game
