/*
 * Registers script steps and popup entries that put the chess screens on show with made-up
 * companies. Both ways into a duel, at once or after the choice of a leader, end in BeginTrial,
 * which draws the companies from the seed, seats them at a local table and pushes the battle view
 * with the game id it got there. The step that breaks the line works on whatever view is current,
 * if that carries a ChessLine.
 */
#include <algorithm>
#include <cstdlib>
#include <stdexcept>

#include "chess/net/ChessVirtualClient.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "engine/app/Driver.h"
#include "engine/text/Format.h"
#include "screens/chess/ChessBattleView.h"
#include "screens/chess/ChessLine.h"
#include "screens/chess/ChessSequences.h"
#include "screens/chess/UIChessLeaguePopups.h"
#include "screens/chess/UIChessPiecePopups.h"
#include "screens/chess/UIChessTicketPopups.h"
#include "screens/gallery/BattleTrial.h"
#include "screens/gallery/PopupTrial.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

/// Five pieces by chance.
ChessServer::Company CompanyOf(const char* teamId, const String& name, MersenneTwister& random) {
    ChessServer::Company company{.teamId = teamId, .teamName = name, .lp = 1000, .rank = 412, .leagueTier = 2};
    List<Ptr<ChessRaceData>> races = ChessRows().raceDatas;
    // Shuffles its own copy, so the shared rows keep their order. Taking from the front makes the
    // five races come from different rows; with fewer than five rows the company is smaller.
    Shuffle(random, races);
    for (size_t i = 0; i < 5 && i < races.size(); ++i) company.pieces.push_back({0, races[i]->race, 5, races[i]->attr});
    return company;
}

void BeginTrial(int32_t seed, bool isByHand, const Ptr<ChessGameActor>& leader) {
    // Static, so that the table outlives this call while the view plays on it. The next trial
    // replaces it.
    static std::shared_ptr<ChessHomeTable> table;
    MersenneTwister random(seed);
    table = ChessHomeTable::Open(seed);
    // Both companies draw from the same generator, own first. Changing the order or adding a draw
    // between them gives other pieces for the same seed.
    auto own = CompanyOf("KR|trial", Format("{0}#1#KR#1#0", Samples::CompanyName(3)), random);
    const auto other = CompanyOf("KR|AI:trial", Format("{0}#2#CA#3#0", Samples::CompanyName(2)), random);
    // The chosen leader takes the first place but keeps the level drawn for it.
    if (leader && leader->race) own.pieces[0] = {0, leader->race, own.pieces[0].level, leader->attr};
    const auto param = std::make_shared<ChessBattleViewParam>();
    param->battleServerGuid = param->battleServerIp = ChessHomeTable::Address;
    param->gameId = table->Server().SetTable(own, other, seed);
    param->teamId = own.teamId;
    param->aiTeamId = other.teamId;
    param->isTrial = true;
    param->playsItself = !isByHand;
    MakeWayForTrial();
    ViewLoader::Instance().Push(ViewType::ChessBattleView, param, Unasked());
}

/// chess SEED [hand] [choose]: a duel that the computer plays for both sides, or against the player, who may choose his leader first. No
/// server and no account hears of it.
const DriverStep chess("chess", [](const std::vector<std::string>& words) {
    // False means not yet: the step is asked again.
    if (!IsReadyForTrial()) return false;
    // Looks through all words, so "hand" and "choose" may come in either order. The seed has to be
    // the second word: "chess hand" plays by hand with seed 0.
    const auto says = [&](const char* word) { return std::ranges::find(words, word) != words.end(); };
    const int32_t seed = words.size() > 1 ? std::atoi(words[1].c_str()) : 0;
    const bool isByHand = says("hand");
    if (!says("choose")) {
        BeginTrial(seed, isByHand, nullptr);
        return true;
    }
    // The callback needs the popup that Show has yet to return, so both share a holder that is
    // filled afterwards. It runs when this step is long over, hence the captures by value.
    const auto popup = std::make_shared<Ref<UIChessGameActorListPopup>>();
    *popup = UIChessGameActorListPopup::Show(
        [=](UIPopupResult) { BeginTrial(seed, isByHand, *popup ? (*popup)->SelectedGameActor() : nullptr); });
    return bool(*popup);
});

/// cutline: the line to the table breaks, as lines do.
const DriverStep cutLine("cutline", [](const std::vector<std::string>&) {
    const ViewBase* view = ViewLoader::Instance().CurrentView();
    const ChessLine* line = view ? view->Object().Get<ChessLine>() : nullptr;
    if (!line) return false;
    if (!line->Client()) throw std::runtime_error("there is no line any more");
    line->Client()->Disconnect();
    return true;
});

/// `open UIChessActorRandomRewardTicketPopup 80001`, and of ten tickets `80001 10`.
void ShowTicketsPieces(int32_t itemType, int32_t count) {
    GameResources pieces = TrialWords::Pieces();
    // Counted before the list grows, so that it repeats in order: of three pieces, the fourth is
    // the first again. A count below the list's size cuts nothing off.
    const auto kinds = int64_t(pieces.size());
    while (int64_t(pieces.size()) < count) pieces.push_back(pieces[size_t(int64_t(pieces.size()) % kinds)]);
    UIChessActorRandomRewardTicketPopup::Show(itemType, pieces, nullptr);
}
void ShowChest(int32_t itemType) { UIChessActorGotchaRewardPopup::Show(itemType, TrialWords::Pieces(), nullptr); }
void ShowChoice(int32_t itemType) { UIChessActorSelectionRewardTicketPopup::Show(itemType, true, nullptr); }
void ShowTier(bool isPromotion, int32_t lp) {
    const auto entry = std::make_shared<ChessRankEntrySchema>();
    entry->lp = lp;
    // Taken from the points, so that tier and points agree.
    entry->leagueTier = ChessRows().GetLeagueTierFromLp(lp);
    UIChessLeagueTierChangedPopup::Show(isPromotion, entry);
}
const PopupTrial popups[] = {
    {"UIChessActorSelectionRewardTicketPopup", &ShowChoice},
    {"UIChessActorRandomRewardTicketPopup", &ShowTicketsPieces},
    {"UIChessActorGotchaRewardPopup", &ShowChest},
    {"UIChessLeagueTierChangedPopup", &ShowTier},
    {"UIChessGameActorListPopup", &UIChessGameActorListPopup::Show},
};

}  // namespace
}  // namespace game
