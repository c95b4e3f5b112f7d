/*
 * Sells chess boxes, from the offer on the counter to the cards that come out, and shows the odds
 * on request. A press on the counter starts GotchaChessSequence, which checks the payment, sends
 * the draw and hands the rewards to the card popup; from there the same box and count can go
 * through the sequence again. What a draw costs the sequence always takes from ChessDeals::Draw.
 * The counter writes its texts anew whenever the account changes, because they depend on both the
 * balance and the pieces owned.
 */
#include "screens/chess/UIChessGotcha.h"

#include <algorithm>

#include "account/economy/AccountChanges.h"
#include "account/economy/GameResourceDataUtil.h"
#include "account/item/ItemDescTool.h"
#include "account/modes/ChessDeals.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "data/tables/ColorTable.h"
#include "data/tables/SoundTables.h"
#include "screens/chess/ChessMgrViewParam.h"
#include "screens/chess/ChessSequences.h"
#include "screens/chess/UIChessPieceInfo.h"
#include "screens/parts/menu/Ways.h"
#include "server/requests/ChessRequests.h"
#include "text/GameResourceDescTool.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"
#include "ui/UIMessagePopup.h"
#include "ui/UINetPicture.h"

namespace game {

MEMBERS(UIChessGotcha, labelName, labelHolds, labelMore, labelCostX1, labelCostX10, sprCostIcon, textureBanner, switcherCanOne,
        switcherCanTen)
METHODS(UIChessGotcha, GotchaX1, GotchaX10, OnInfoBtn)
MEMBERS(UIChessGotchaCardRewardPopup, effectGotcha, labelTitle, labelOneMoreCost, labelUse, sprCostIcon, switcherHasNext, switcherState)
METHODS(UIChessGotchaCardRewardPopup, AutoPickBtn, PickOneMoreBtn, OnSeePieces)
MEMBERS(UIChessGotchaChanceInfoPopup, labelTitle, unitRateInfos)
RECORD_IN(UIChessGotchaChanceInfoPopup, UnitRateInfo, HOLDS(unitType, ChessGotchaUnitType), tier, labelName, labelRate, labelCount)

namespace {

String NameOf(const ChessGotchaData& box) { return Localizer::LT(Format("ChessGotchaName_{0}", box.id)); }
String IconOf(const ChessGotchaData& box) { return GameResourceDescTool::BuildPointSmallSprName(GameResourceType(box.cost->type)); }

}  // namespace

// ---- drawing ----

void GotchaChessSequence::Run(const ChessGotchaData& box, int32_t count, ResultCallback callback) {
    StartFlow<GotchaChessSequence>(std::move(callback), box, count);
}
// A box for ChessPaidCoin can be started even with too few coins, because PreCheck offers to buy
// the missing ones. Any other price must be affordable already.
bool GotchaChessSequence::CanRun(const ChessGotchaData& box, int32_t count) {
    return box.cost->type == int32_t(GameResourceType::ChessPaidCoin) ||
           GameResourceDataUtil::CanPayCosts(ChessDeals::Draw(box, count).costs, Team(), Now());
}
GameResources GotchaChessSequence::Costs() const { return ChessDeals::Draw(_box, _count).costs; }

// Reports once on each path: at once if no coins are missing, otherwise after the popup, either
// here or through the charging sequence that report is passed on to.
void GotchaChessSequence::PreCheck(ResultCallback report) {
    // The total is 0 for a box that costs something else, which lets it pass below. With a price
    // of 10 and 7 coins owned, 3 are lacking, and only those 3 are charged.
    const int32_t slate = GameResourceDataUtil::GetTotalPointCost(Costs(), GameResourceType::ChessPaidCoin),
                  lacking = slate - Team().chessPaidCoin;
    if (slate == 0 || lacking <= 0) return report(true);
    const int32_t amber = GameResourceDataUtil::GetTotalPointCost(ChessDeals::ChargePaidCoin(lacking).costs, GameResourceType::Crystal);
    const bool canPay = Team().crystal >= amber;
    const String question = canPay ? Localizer::LTFormat("code.uichesspaidcoinchargepopup.2", amber, lacking)
                                   : Localizer::LT("code.uichesspaidcoinchargepopup.1");
    // The callback keeps copies and the id, not the sequence, so the answer needs nothing of it
    // whenever it comes.
    UIMessagePopup::Show(Empty, question, Empty, UIMessagePopup::OwnNo, [report, canPay, lacking, id = _box.id](UIPopupResult result) {
        if (result == UIPopupResult::Yes && canPay) return ChargeChessPaidCoinSequence::Run(id, lacking, report);
        // Reached on a refusal, and also on a Yes without enough Crystal; the latter leads on to
        // the shop, but only after this draw has been reported as not done.
        report(false);
        if (result == UIPopupResult::Yes) Ways::specialShop("Crystal", nullptr);
    });
}
void GotchaChessSequence::PostCheck(ResultCallback report) { CheckResources(report, Costs()); }

void GotchaChessSequence::Execute(ResultCallback report) {
    // The first function works out the account change with the same ChessDeals::Draw that gave the
    // costs, so what was checked and what is booked follow one calculation. The second opens the
    // cards before it reports success.
    Send<GameRequest::GotchaChess>(report, {_box.id, _count}, [this](const auto&, int64_t) { return ChessDeals::Draw(_box, _count); },
                                   [report, &box = _box, count = _count](const auto& answer, const auto&) {
        UIChessGotchaCardRewardPopup::Show(box, count, answer.rewards);
        report(true);
    });
}

// ---- the counter ----

void UIChessGotcha::Set(const ChessGotchaData* data) {
    // Stored even when null: the buttons and the account listener test this pointer and then do
    // nothing.
    gotchaData = data;
    Object().SetActive(data != nullptr);
    if (!data) return;
    Write(labelName, NameOf(*data));
    WriteContents();
    WritePrices();
    for (const auto& icon : sprCostIcon) icon->SetSprite(IconOf(*data));
    UINetPicture::Show(textureBanner, data->imageUrl);
}
/// What one box brings, by its own rows, and what it costs in Amber.
void UIChessGotcha::WriteContents() {
    struct Amount {
        int32_t least, most;
        String Text() const { return least >= most ? Format("{0}", most) : Localizer::LTFormat("ui.range", least, most); }
    };
    const auto amount = [](const List<Ptr<ChessGotchaUnitData>>& units, ChessGotchaUnitType type) {
        // Starting values that any matching row replaces: rows of 10 to 20 and 15 to 40 give 10 to
        // 40. If no row matches, least stays above most and Text writes a plain 0.
        Amount amount{INT32_MAX, 0};
        for (const auto& unit : units) {
            if (unit->type != type) continue;
            amount.least = std::min(amount.least, unit->minVal);
            amount.most = std::max(amount.most, unit->maxVal);
        }
        return amount;
    };
    const Amount pegs = amount(gotchaData->basicUnitDatas, ChessGotchaUnitType::ChessToken);
    // An account without chess data is treated as one for which the box still holds pieces. Once
    // it holds none, the fallback pegs are added to both ends: 10 to 20 with a fallback of 5 to 8
    // reads as 15 to 28.
    if (!Team().chess || ChessGotchaSelector::HoldsPieces(*gotchaData, Team().chess->actors))
        Write(labelHolds, Localizer::LTFormat(Team().chess && ChessGotchaSelector::HoldsPegsInstead(*gotchaData, Team().chess->actors)
                                                  ? "ui.chess.boxorpegs"
                                                  : "ui.chess.box",
                                              pegs.Text(), amount(gotchaData->bonusUnitDatas, ChessGotchaUnitType::ChessActorCard).Text()));
    else
        Write(labelHolds,
              Localizer::LTFormat(
                  "ui.chess.pegs",
                  Amount{pegs.least + gotchaData->minFallbackChessToken, pegs.most + gotchaData->maxFallbackChessToken}.Text()));
    // The second line depends on the currency: a box for ChessPaidCoin tells what a single coin
    // costs in Crystal; any other tells that pieces can be raised, as long as one is below the
    // highest level, and is blank after that.
    const bool isForSlate = gotchaData->cost->type == int32_t(GameResourceType::ChessPaidCoin);
    const int32_t amber = GameResourceDataUtil::GetTotalPointCost(ChessDeals::ChargePaidCoin(1).costs, GameResourceType::Crystal);
    const bool canRaise = !Team().chess || std::ranges::any_of(Team().chess->actors, [](const auto& piece) {
        return piece->level < ChessRows().maxChessActorLevel;
    });
    Write(labelMore, isForSlate ? Localizer::LTFormat("ui.chess.rate", amber) : canRaise ? Localizer::LT("ui.chess.raise") : String(Empty));
}
/// Red when it can't be paid.
void UIChessGotcha::WritePrices() {
    if (!gotchaData) return;
    // Colour and switch answer different questions. The colour looks at the balance as it is, the
    // switch at CanRun, so a price in ChessPaidCoin can be red while its button still works.
    const auto write = [this](const List<Ref<UILabel>>& labels, const Ptr<UISwitcherByBool>& canRun, int32_t count) {
        // Ten draws cost ten times one, with no discount: at 30 points each the label reads 300.
        const int32_t price = count * gotchaData->cost->point;
        const auto cost = GameResourceDataUtil::MakePointCost(GameResourceType(gotchaData->cost->type), price);
        const String sum = Format("{0:N0}", price);
        for (const auto& label : labels)
            Write(label, GameResourceDataUtil::CanPayCost(cost, Team(), Now())
                             ? sum
                             : ColorTable::MakeColorString(sum, ColorType::ItemNotEnoughQuantity));
        Switch(canRun, GotchaChessSequence::CanRun(*gotchaData, count));
    };
    write(labelCostX1, switcherCanOne, 1);
    write(labelCostX10, switcherCanTen, 10);
}
void UIChessGotcha::OnStart() {
    // What has changed isn't looked at. The contents are written again along with the prices,
    // since a newly won or raised piece can alter them too.
    AccountChanges::Instance().Told.Add(this, [this](uint32_t) {
        if (!gotchaData) return;
        WriteContents();
        WritePrices();
    });
}
void UIChessGotcha::Draw(int32_t count) {
    if (gotchaData) GotchaChessSequence::Run(*gotchaData, count);
}
void UIChessGotcha::OnInfoBtn() {
    if (gotchaData) UIChessGotchaChanceInfoPopup::Show(gotchaData->id, nullptr);
}

// ---- the cards ----

void UIChessGotchaCardRewardPopup::Show(const ChessGotchaData& box, int32_t count, const GameResources& rewards) {
    // A further draw from the open card popup fills that same popup again instead of stacking a
    // second one on top.
    auto* popup = dynamic_cast<UIChessGotchaCardRewardPopup*>(UIPopupBase::GetLastPopup());
    if (!popup) popup = UIPopupBase::Show<UIChessGotchaCardRewardPopup>("Ui/Popup/Gotcha/ChessGotchaCardRewardPopup");
    if (!popup) return;
    // Only the address is kept, for the next draw, so the box has to outlive the popup.
    popup->chessGotchaData = &box;
    popup->cnt = count;
    popup->TellUse(rewards);
    Write(popup->labelTitle, NameOf(box));
    Write(popup->labelOneMoreCost, Format("{0:N0}", count * box.cost->point));
    Switch(popup->switcherHasNext, GotchaChessSequence::CanRun(box, count));
    for (const auto& icon : popup->sprCostIcon) icon->SetSprite(IconOf(box));
    // The card callbacks can come after the popup has gone, hence the reference that is tested on
    // each call.
    const auto show = [self = Ref<UIChessGotchaCardRewardPopup>(popup)](const char* state) {
        if (self && self->switcherState) self->switcherState->Switch(state);
    };
    show("Start");
    UIEffectGotcha* cards = popup->effectGotcha.Get();
    // Without the card display nothing would ever report that the cards are turned, so the popup
    // goes straight to its last state.
    if (!cards) return show("AllCardTurnComplete");
    // A reused popup still has the handler of the draw before; without clearing, one more would
    // pile up with each draw.
    cards->OnAllCardsTurnComplete.Clear();
    // Added before the cards are laid and played, so that their completion can't be missed.
    cards->OnAllCardsTurnComplete.Add(popup, [show] { show("AllCardTurnComplete"); });
    cards->Lay({.rewards = rewards, .gotchaId = box.id}, [show] { show("AllCardSpreaded"); });
    UISoundTable::PlaySound(UISoundType::GotchaMileageAnim);
    cards->PlayAnim();
}
/// What cards are good for, by the example of whoever needs the fewest more of them.
void UIChessGotchaCardRewardPopup::TellUse(const GameResources& rewards) {
    const ChessBalanceData& rows = ChessRows();
    Ptr<ChessActorSchema> next;
    int32_t lacking = 0;
    for (const auto& reward : rewards) {
        const bool isCard = GameResourceType(reward->type) == GameResourceType::ChessActorCard;
        const Ptr<ChessActorSchema> own = isCard ? Team().FindChessActorByRaceType(reward->chessActorCardRace) : nullptr;
        if (!own || own->level >= rows.maxChessActorLevel) continue;
        // Surplus cards count as lacking 0, which selects the text for a piece that has enough.
        const int32_t lacks = std::max(0, rows.GetReqCardNumByLevel(own->level) - own->cardNum);
        // On a tie the earlier reward stays, so several cards of the same piece don't change the
        // choice.
        if (next && lacks >= lacking) continue;
        next = own;
        lacking = lacks;
    }
    // OnSeePieces hands this on as the piece to start with; -1 stands for none.
    nextToRise = next ? next->race : -1;
    if (!next) return Write(labelUse, Empty);
    const String name = ChessPiece{next->race, next->level}.Name();
    Write(labelUse, lacking > 0 ? Localizer::LTFormat("ui.chess.cards.lacking", lacking, name, next->level + 1)
                                : Localizer::LTFormat("ui.chess.cards.enough", name, next->level + 1));
}
void UIChessGotchaCardRewardPopup::OnSeePieces() {
    const auto param = std::make_shared<ChessMgrViewParam>();
    // Copied before Ok starts the closing, so that opening the next view needs nothing more from
    // the popup.
    param->startupRaceType = nextToRise;
    Ok();
    ViewLoader::Instance().Push(ViewType::ChessMgrView, param);
}
void UIChessGotchaCardRewardPopup::AutoPickBtn() {
    if (effectGotcha) effectGotcha->AutoPick(true);
}
void UIChessGotchaCardRewardPopup::PickOneMoreBtn() {
    // Refused while cards are still face down, because the new draw would lay its cards over ones
    // not yet seen. The count stays as it was: after ten come ten more.
    if (chessGotchaData && (!effectGotcha || effectGotcha->IsAllCardsTurnComplete())) GotchaChessSequence::Run(*chessGotchaData, cnt);
}
// A close with cards still face down turns them and is refused; a later one goes through when all
// are turned. isSeen is read before the turning starts, so the same call can't do both. The cards
// are cleared only when the popup may really close.
void UIChessGotchaCardRewardPopup::CheckWhenClose(UIPopupResult, Func<void(bool)> answer) {
    const bool isSeen = !effectGotcha || effectGotcha->IsAllCardsTurnComplete();
    if (isSeen && effectGotcha) effectGotcha->Clear();
    if (!isSeen) AutoPickBtn();  // first he sees what he has drawn
    answer(isSeen);
}

// ---- the odds ----

void UIChessGotchaChanceInfoPopup::Show(int32_t id, UIPopupCallback callback) {
    using enum ChessGotchaUnitType;
    const ChessBalanceData& rows = ChessRows();
    const ChessGotchaData* box = rows.FindChessGotchaData(id);
    auto* popup = UIPopupBase::Show<UIChessGotchaChanceInfoPopup>("Ui/Popup/ChessGotchaChanceInfoPopup", std::move(callback));
    if (!popup || !box) return;
    Write(popup->labelTitle, NameOf(*box));
    // Chances are weights and not percentages, so their sum is needed first: with weights 1, 3 and
    // 4 the second is 3 of 8 and reads 37.50%. Negative weights count as 0 here and below.
    int64_t all = 0;
    for (const auto& unit : box->bonusUnitDatas) all += std::max(0, unit->chance);
    for (const auto& info : popup->unitRateInfos) {
        const ChessGotchaUnitType type = info->unitType;
        int64_t chance = 0;
        // Kept apart from the chance: a kind that is listed with weight 0 shows 0.00%, one that
        // isn't in the box shows a dash. Only ChessActor rows are also told apart by tier, which
        // they carry in minVal; the other kinds are summed over all their rows.
        bool isThere = false;
        for (const auto& unit : box->bonusUnitDatas)
            if (unit->type == type && (type != ChessActor || unit->minVal == info->tier)) {
                isThere = true;
                chance += std::max(0, unit->chance);
            }
        if (type == ChessToken) Write(info->labelName, Localizer::LT("code.uichessgotchachanceinfopopup.3"));
        if (type == ChessActorCard) Write(info->labelName, Localizer::LT("code.uichessgotchachanceinfopopup.2"));
        if (type == ChessActor) Write(info->labelName, Localizer::LTFormat("code.uichessgotchachanceinfopopup.1", info->tier));
        Write(info->labelRate, isThere && all > 0 ? Format("{0:0.00}%", 100.0 * double(chance) / double(all)) : String("-"));
        // What is still to be gained. For pieces it counts the races of the tier not owned yet: 4
        // of 6 owned leaves 2. For cards it counts the owned pieces that don't have enough to
        // reach the highest level.
        int32_t lacking = 0;
        if (type == ChessActor && rows.GetRacesByTier(info->tier))
            for (const int32_t race : *rows.GetRacesByTier(info->tier)) lacking += !Team().FindChessActorByRaceType(race);
        if (type == ChessActorCard && Team().chess)
            for (const auto& own : Team().chess->actors) lacking += !rows.HasEnoughCardNumForMaxLevel(own->level, own->cardNum);
        // Pegs have no such goal and get a dash, as does a kind that isn't in the box. Otherwise 0
        // selects the text without a number.
        Write(info->labelCount, !isThere || type == ChessToken ? String("-")
                                : lacking > 0                  ? Localizer::LTFormat("code.uichessgotchachanceinfopopup.5", lacking)
                                                               : Localizer::LT("code.uichessgotchachanceinfopopup.4"));
    }
}

}  // namespace game
