/*
 * Brings the player from a stall into its game. StartMiniGame picks the request that fits the
 * type, Start sends it and books the try when the answer is there, and Open shows the screen with
 * the seed from that answer. TopPercent and GetMiniGameTitle stand apart from this path and keep
 * no state.
 */
#include "screens/minigame/MiniGameUtil.h"

#include <algorithm>

#include "account/modes/MiniGameDeals.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "data/TeamRecords.h"
#include "screens/minigame/MiniGameView.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/MinigameRequests.h"
#include "text/Localizer.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

/// The try counts as soon as the server has agreed. Who has left the page meanwhile isn't called back to it.
template <class R>
void Start(MiniGameType type) {
    // Taken before the request goes out, so that the answer can tell whether the player is still
    // on the view he asked from.
    const ViewType from = ViewLoader::Instance().CurrentViewType();
    AskServer<R>({int32_t(type)}, [type, from](const auto& answer) {
        MiniGameSchema& own = MiniGameDeals::RecordOf(Team(), int32_t(type));
        MiniGameDeals::Start(own, GameClient::Instance().LastTimestamp());
        const MiniGameData* rules = MiniGameDeals::FindData(int32_t(type));
        // Below 0 the game has no limit, and 0 is noted instead of the type. With 0 left it still
        // counts as a game that costs a try, so the last one is noted as well.
        const bool costsTry = rules && MiniGameDeals::TriesLeft(*rules, own) >= 0;
        if (TeamSaveData* saved = Session::Instance().TeamSaveData()) saved->SetStallsGameGoingOn(costsTry ? int32_t(type) : 0);
        if (ViewLoader::Instance().CurrentViewType() == from) MiniGameUtil::Open(type, answer.minigameSeed);
    });
}

}  // namespace

void MiniGameUtil::StartMiniGame(MiniGameType type) {
    switch (type) {
        case MiniGameType::MobDivision:
            return Start<GameRequest::StartMiniGameMobDivision>(type);
        case MiniGameType::EllaDefense:
            return Start<GameRequest::StartMiniGameEllaDefense>(type);
        case MiniGameType::CookingRecipe:
            return Start<GameRequest::StartMiniGameCookingRecipe>(type);
        case MiniGameType::KnifeHit:
            return Start<GameRequest::StartMiniGameKnifeHit>(type);
        case MiniGameType::None:
            return;
    }
}

void MiniGameUtil::Open(MiniGameType type, int32_t seed) {
    constexpr std::pair<MiniGameType, ViewType> views[] = {{MiniGameType::MobDivision, ViewType::MobDivisionView},
                                                           {MiniGameType::EllaDefense, ViewType::EllaDefenseView},
                                                           {MiniGameType::CookingRecipe, ViewType::CookingRecipeView},
                                                           {MiniGameType::KnifeHit, ViewType::KnifeHitView}};
    // The view reads type and seed from here; the seed goes back with the score.
    const auto param = std::make_shared<MiniGameViewParam>();
    param->miniGameType = type;
    param->miniGameSeed = seed;
    ViewLoader& loader = ViewLoader::Instance();
    for (const auto& [game, view] : views)
        if (game == type) loader.CurrentViewType() == view ? loader.ChangeCurrent(view, param, Unasked()) : loader.Push(view, param);
}

int32_t MiniGameUtil::TopPercent(int32_t rank, int32_t all) {
    constexpr int64_t Half = 50;
    // Without a rank or without anybody else there is no share to tell. This also keeps the
    // divisor below from being 0.
    if (rank < 1 || all < 2) return 0;
    const int64_t better = rank - 1, others = all - 1;  // as prizes count
    // The share of the others who are better, rounded up and at least 1. Rank 3 of 50 gives (200 +
    // 48) / 49, so 5; rank 1 gives 0 and is raised to 1. The 64 bits keep the product with 100
    // from overflowing.
    const int64_t percent = std::max<int64_t>(1, (better * 100 + others - 1) / others);
    return percent <= Half ? int32_t(percent) : 0;
}

String MiniGameUtil::GetMiniGameTitle(MiniGameType type) { return Localizer::LT(Format("MiniGameTitle_{0}", type).View()); }

}  // namespace game
