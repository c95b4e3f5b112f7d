/*
 * Runs the popups for tickets and chests that give chess pieces or their cards. In the selection
 * popup Init builds one unit for each piece the ticket offers, CheckWhenClose turns the chosen
 * unit into its place in the ticket, and Choose reports that place. The random popup shows one
 * result and can close itself to use further tickets while its caller goes on waiting. The chest
 * popup shows the chests found among other rewards in a chain, each opened when the one before it
 * closes.
 */
#include "screens/chess/UIChessTicketPopups.h"

#include <algorithm>

#include "account/item/ItemDescTool.h"
#include "account/team/PerCompany.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/ChessRecords.h"
#include "data/GotchaRecords.h"
#include "data/TeamRecords.h"
#include "engine/base/Hook.h"
#include "engine/base/Sort.h"
#include "engine/object/Members.h"
#include "screens/chess/ChessSequences.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIChessActorSelectionRewardTicketPopup, labelTitle, labelRemainedTicket, listRewardGens, switcherIsOneTime)
MEMBERS(UIChessActorRandomRewardTicketPopup, labelTitle, labelRemainedTicket, labelMultipleCntOn, switcherHasRemainedTicket,
        swithcerCanUseMultipleTicket)
METHODS(UIChessActorRandomRewardTicketPopup, OnOneMoreBtnClicked, OnAutoOpenBtnClicked)
MEMBERS(UIChessActorGotchaRewardPopup, labelTitle)

namespace {

const Fills opens([] {
    // Gives the reward popup its way to the chests: a call of this function starts the chain at
    // the end of the code below.
    UIRewardPopupUtil::showChessActorGotchas = [](const GameResources& rewards, const List<GameResources>& draws, Func<void()> done) {
        UIChessActorGotchaRewardPopup::Show(rewards, draws, done);
    };
});

}  // namespace

// ---- a choice ----

void UIChessActorSelectionRewardTicketPopup::Choose(int32_t itemType, bool isForOne, Func<void(std::optional<int32_t> idx)> choose) {
    // The callback has to exist before Show returns the popup, so both share this holder, which is
    // filled afterwards. If it holds no popup on closing, the answer is that nothing was chosen,
    // even for Yes.
    const auto popup = std::make_shared<Ref<UIChessActorSelectionRewardTicketPopup>>();
    *popup = Show(itemType, isForOne, [popup, choose](UIPopupResult result) {
        choose(result == UIPopupResult::Yes && *popup ? std::optional((*popup)->_idx) : std::nullopt);
    });
}

using Selection = UIChessActorSelectionRewardTicketPopup;

Selection* Selection::Show(int32_t itemType, bool oneTime, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<Selection>("Ui/Popup/ChessActorSelectionRewardTicketPopup", std::move(callback));
    if (popup) popup->Init(itemType, oneTime);
    return popup;
}

static PerCompany<Dict<int32_t, int32_t>> lastChoices;  // places, by ticket: the next one mostly goes to the same piece

void Selection::Init(int32_t itemType, bool oneTime) {
    _ticketData = ChessRows().FindChessActorRewardTicketData(itemType);
    if (!_ticketData) return;
    Write(labelTitle, ItemDescTool::GetItemName(itemType));
    Write(labelRemainedTicket, Localizer::LTFormat("code.uigotchaticketrewardpopup.1", Team().CountItemByItemType(itemType)));
    Switch(switcherIsOneTime, oneTime);
    const bool givesCards = _ticketData->ticketType == int32_t(ChessActorRewardTicketType::ActorCard);
    // A ticket for whole pieces shows no card count.
    const int32_t cards = givesCards ? _ticketData->rewardAmount : 0;
    List<Ptr<RewardGenData>> units = Empty;
    for (size_t i = 0; i < _ticketData->unitDatas.size(); ++i) {
        const auto unit = std::make_shared<RewardGenData>();
        unit->type = int32_t(GameResourceType::ChessActorCard);
        unit->chance = 1000;
        unit->point = std::make_shared<PointRewardGenData>(PointRewardGenData{cards, cards, _ticketData->unitDatas[i]->race});
        // The unit's address leads back to its place in the ticket, so sorting the list or putting
        // a substitute in front doesn't shift the places.
        _ctxs[unit.get()] = {int32_t(i)};
        units.push_back(unit);
    }
    // The substitute is offered only when none of the pieces can be taken. It gets no entry in
    // _ctxs, which is how it is recognised later.
    if (std::ranges::none_of(units, [this](const auto& unit) { return CanSelect(*unit, false); }) && _ticketData->substituteReward)
        units.insert(units.begin(), _ticketData->substituteReward);
    if (!listRewardGens) return;
    listRewardGens->postProcessor = [this](UIRewardGenListElem& elem) {
        elem.SetTagActive("Disable", !CanSelect(*elem.Source(), false));
        elem.RefreshTags();
    };
    // Asks with the alert on, so that a refused unit says why; tagging and sorting ask the same
    // question silently.
    listRewardGens->selectionValidator = [this](UIRewardGenListElem& elem) { return CanSelect(*elem.Source(), true); };
    listRewardGens->customSorter = [this](List<Ptr<RewardGenData>>& shown) {
        // Units that can be taken go before those that can't; the comparison sets no other order.
        Sort(shown, [this](const auto& a, const auto& b) { return CanSelect(*a, false) && !CanSelect(*b, false); });
    };
    listRewardGens->SetSourceList(units).Renew();
    const int32_t* last = lastChoices->Find(itemType);
    const RewardGenData* same = nullptr;
    // The remembered piece is focused only if it can still be taken. A remembered -1, from a
    // substitute, matches no unit, as places start at 0.
    for (const auto& unit : units)
        if (const Ctx* ctx = _ctxs.Find(unit.get()); ctx && last && ctx->idx == *last && CanSelect(*unit, false)) same = unit.get();
    if (same) listRewardGens->SelectAndFocus([same](UIRewardGenListElem& elem) { return elem.Source().get() == same; });
}

// A ticket for pieces refuses those the team already owns. Other tickets refuse a piece that isn't
// owned, or one that has enough cards for its highest level.
bool Selection::CanSelect(const RewardGenData& unit, bool showAlert) const {
    if (!_ctxs.Find(&unit)) return true;  // what comes in place of a piece
    const Ptr<ChessActorSchema> own = Team().FindChessActorByRaceType(unit.point->raceType);
    const char* why = nullptr;
    if (_ticketData->ticketType == int32_t(ChessActorRewardTicketType::Actor))
        why = own ? "code.uichessactorselectionrewardticketpopup.1" : nullptr;
    else if (!own) why = "code.uichessactorselectionrewardticketpopup.3";
    else if (ChessRows().HasEnoughCardNumForMaxLevel(own->level, own->cardNum)) why = "code.uichessactorselectionrewardticketpopup.2";
    if (why && showAlert) UIAlert::Refuse(why);
    return !why;
}

// Any result but Yes may close at once. Yes needs a chosen unit; without one the player is told
// and the answer is false. Choose reads _idx after this has set it.
void Selection::CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) {
    if (result != UIPopupResult::Yes) return answer(true);
    const Ptr<RewardGenData> chosen = listRewardGens ? listRewardGens->Source() : nullptr;
    if (!chosen) {
        UIAlert::Refuse("code.uichessactorselectionrewardticketpopup.4");
        return answer(false);
    }
    const Ctx* ctx = _ctxs.Find(chosen.get());
    // -1 tells the caller that the substitute was taken.
    _idx = ctx ? ctx->idx : -1;
    (*lastChoices)[_ticketData->costItemType] = _idx;
    answer(true);
}

// ---- by chance ----

using Random = UIChessActorRandomRewardTicketPopup;

void Random::Show(int32_t itemType, const GameResources& rewards, UIPopupCallback callback) {
    const auto opened = std::make_shared<Ref<Random>>();
    auto* popup = UIPopupBase::Show<Random>("Ui/Popup/ChessActorRandomRewardTicketPopup", [opened, callback](UIPopupResult result) {
        // Read from the popup at closing time and not from the capture, because UseMore may have
        // taken the callback away by then. The captured one serves when the holder is empty.
        const UIPopupCallback told = *opened ? (*opened)->_popupCallback : callback;
        if (told) told(result);
    });
    if (!popup) return;
    *opened = popup;
    popup->_popupCallback = callback;
    popup->Init(itemType, rewards);
}

void Random::Init(int32_t itemType, const GameResources& rewards) {
    _itemType = itemType;
    // With 25 tickets and a limit of 10 this is 10; with 7 tickets it is 7. With 1 the switch for
    // several is off, while the label below still counts 2.
    const int32_t held = Team().CountItemByItemType(itemType), several = std::min(held, GotchaRows().maxMultipleGotchaCnt);
    Write(labelTitle, ItemDescTool::GetItemName(itemType));
    Write(labelRemainedTicket, Localizer::LTFormat("code.uigotchaticketrewardpopup.1", held));
    Switch(switcherHasRemainedTicket, held > 0);
    Switch(swithcerCanUseMultipleTicket, several > 1);
    Write(labelMultipleCntOn, Localizer::LTFormat("code.uigotchaticketrewardpopup.3", std::max(several, 2)));
    OpenChest(rewards);
}
void Random::OnAutoOpenBtnClicked() {
    // Counts the tickets anew, with the same limit and the same least number as the label.
    UseMore(std::max(2, std::min(Team().CountItemByItemType(_itemType), GotchaRows().maxMultipleGotchaCnt)));
}
/// Whoever waits for the popup hears when the last one has closed.
void Random::UseMore(int32_t count) {
    // With no ticket left the popup stays open and keeps its callback.
    if (Team().CountItemByItemType(_itemType) < 1) return UIAlert::Refuse("code.uigotchaticketrewardpopup.2");
    // Must come before Close: the closing popup then finds no callback to tell, and the sequence
    // tells it at its end instead. The item type is copied as well, so nothing is read from this
    // popup after it has closed.
    const UIPopupCallback waits = std::exchange(_popupCallback, nullptr);
    const int32_t ticket = _itemType;
    Close();
    UseChessActorRewardTicketSequence::Run(ticket, count, [waits](bool) {
        if (waits) waits(UIPopupResult::Ok);
    });
}

// ---- chests ----

using Chest = UIChessActorGotchaRewardPopup;

// Each step takes the first chest and the first list, and the rest is shown when that chest
// closes. For rewards {other, A, B} and lists {a, b}, A opens with a, then {B} goes on with {b},
// and then the callback runs. Empty entries and other rewards are passed over without using up a
// list; chests beyond the last list aren't shown.
void Chest::Show(const GameResources& rewards, const List<GameResources>& draws, Func<void()> callback) {
    for (size_t i = 0; i < rewards.size() && !draws.empty(); ++i) {
        if (!rewards[i] || rewards[i]->type != int32_t(GameResourceType::ChessActorGotcha)) continue;
        // Both remainders are copies, since the popup closes long after the caller's lists may be
        // gone.
        const GameResources others(rewards.begin() + ptrdiff_t(i) + 1, rewards.end());
        const List<GameResources> lists(draws.begin() + 1, draws.end());
        return Show(rewards[i]->chessActorGotchaItemType, draws[0], [others, lists, callback](UIPopupResult) {
            if (ViewLoader::Instance().IsLoading()) callback();  // it went with its screen
            else Show(others, lists, callback);
        });
    }
    // The end of the chain, reached at once when there is no chest or no list.
    callback();
}
void Chest::Show(int32_t itemType, const GameResources& rewards, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<Chest>("Ui/Popup/ChessActorGotchaRewardPopup", std::move(callback));
    if (!popup) return;
    Write(popup->labelTitle, ItemDescTool::GetItemName(itemType));
    popup->OpenChest(rewards);
}

}  // namespace game
