/*
 * Draws, ticket use, purchases of draw currencies and wishes run here as request flows: a static
 * starter makes the sequence, PreCheck settles whether it may go on, and Execute sends the
 * request. Execute hands over a function that turns the answer into a Deal and, where there is
 * something to show, another that presents the rewards. Steps pass their outcome on through the
 * report callback, often from a popup that closes much later. The ticket flow keeps state between
 * steps: its PreCheck looks up the draw and takes the player's choice, and Execute and Present
 * rely on both.
 */
#include "screens/economy/GotchaSequences.h"

#include "account/economy/GotchaDataUtil.h"
#include "account/economy/GotchaLastPickTimeUpdater.h"
#include "account/economy/ShopDeals.h"
#include "account/item/ItemDescTool.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "screens/economy/GotchaPickViewParam.h"
#include "screens/economy/GotchaPopups.h"
#include "screens/parts/economy/ViewCommonUtil.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "screens/parts/report/ReportPopups.h"
#include "server/requests/GotchaRequests.h"
#include "server/requests/ShopRequests.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

using Overflow = GameResourceNotAppliablePopupUtil;

// Entries are appended in order and not merged, so the same resource in both lists stays as two
// entries.
GameResources Together(const GameResources& first, const GameResources& second) {
    GameResources all = first;
    all.insert(all.end(), second.begin(), second.end());
    return all;
}
int32_t AmberOf(const GameResources& resources) { return GameResourceDataUtil::GetTotalPointCost(resources, GameResourceType::Crystal); }

}  // namespace

// ---- Orrela's table ----

void GotchaSequence::Run(const GotchaData* gotchaData, ResultCallback callback) {
    StartFlow<GotchaSequence>(std::move(callback), gotchaData);
}

// Answers at once and doesn't wait for the popup. The popup's result is dropped, so nothing
// resumes the draw after the player has made room; it has to be started again.
bool GotchaSequence::CheckBag(const GotchaData& gotcha) {
    GameResources overflow;
    if (ViewCommonUtil::CheckBagSpace(gotcha, overflow)) return true;
    const bool isAtCards = ViewLoader::Instance().CurrentViewType() == ViewType::GotchaPickView;
    Overflow::Show(overflow, isAtCards ? Overflow::RewardOption::Ok : Overflow::RewardOption::OnlyMoveView, [](Overflow::Result) {});
    return false;
}

// Each path reports exactly once. The bag comes last because its check opens a popup, which makes
// no sense for a draw that is refused anyway.
void GotchaSequence::PreCheck(ResultCallback report) {
    if (!_gotchaData) return report(false);
    const GotchaData& gotcha = *_gotchaData;
    const int64_t now = Now();
    // The window counts only if both ends are set; a 0 in either leaves the draw open. The start
    // is inclusive and the end exclusive: with 100 and 200, 100 and 199 pass while 200 is refused.
    if (gotcha.startPickableTime != 0 && gotcha.endPickableTime != 0 && (now < gotcha.startPickableTime || now >= gotcha.endPickableTime))
        return Refuse(report, "code.eventgotchasequence.1");
    // A free draw that is due skips the costs altogether. Otherwise a draw that can only be free
    // is refused before its costs are looked at, so it can't be paid for instead.
    if (!GotchaLastPickTimeUpdater::IsFreePickableNow(Team().gotchas, gotcha.gotchaId, now)) {
        if (gotcha.isOnlyFreePick) return Refuse(report, "code.gotchasequence.4");
        if (!GameResourceDataUtil::CanPayCosts(gotcha.costs, Team(), now)) return Refuse(report, "code.uigotchacmd.1");
    }
    // No Refuse here, since CheckBag has already told the player why.
    report(CheckBag(gotcha));
}

void GotchaSequence::Execute(ResultCallback report) {
    // Both functions capture the draw's row itself, not this sequence. The Deal needs the answer
    // too, because the bonus count is known only from there.
    Send<GameRequest::Gotcha>(report, {_gotchaData->gotchaId}, [gotcha = _gotchaData](const auto& answer, int64_t now) {
        return ShopDeals::Draw(Team(), *gotcha, answer.bonusCnt, now);
    }, [gotcha = _gotchaData, report](const auto& answer, const auto&) {
        const auto param = std::make_shared<GotchaPickViewParam>();
        param->gotchaData = gotcha;
        param->rewardDatas = answer.rewards;
        param->bonusRewardDatas = answer.bonusRewards;
        param->bonusCnt = answer.bonusCnt;
        param->isOneTime = gotcha->isOnlyFreePick;
        GotchaPickViewParam::Show(param);
        // Reports as soon as the view has been asked for, without waiting for the cards to be
        // turned.
        report(true);
    });
}

// ---- festivals ----

void EventGotchaSequence::Run(const GotchaData* gotchaData, int32_t cnt, ResultCallback callback) {
    StartFlow<EventGotchaSequence>(std::move(callback), gotchaData, cnt);
}
void EventGotchaSequence::PreCheck(ResultCallback report) {
    if (!_gotchaData) return report(false);
    const int64_t now = Now();
    // Unlike a single draw, 0 doesn't mean open here: an end of 0 refuses at any time, so a
    // festival's box needs both ends set.
    if (now < _gotchaData->startPickableTime || now >= _gotchaData->endPickableTime) return Refuse(report, "code.eventgotchasequence.1");
    CheckResources(report, GameResourceDataUtil::GetMultipliedResources(_gotchaData->costs, _cnt));
}
void EventGotchaSequence::Ask(ResultCallback report) {
    // Relies on the row having at least one cost, and on the first one being an item.
    const ItemSchema& slip = *_gotchaData->costs[0]->item;  // only a festival's own slips pay for its box
    // Asks with the total: 3 slips a draw and 10 draws are shown as 30.
    Question(report, "code.eventgotchasequence.2", ItemDescTool::GetItemName(slip.type), slip.count * _cnt);
}
void EventGotchaSequence::Execute(ResultCallback report) {
    Send<GameRequest::EventGotcha>(report, {_gotchaData->gotchaId, _cnt}, [gotcha = _gotchaData, cnt = _cnt](const auto&, int64_t) {
        return ShopDeals::DrawEvent(*gotcha, cnt);
    }, [report](const auto& answer, const auto&) {
        // The flow ends only once the chest popup is closed, so the caller hears of success after
        // the player has seen the rewards.
        UIReportChestPopup::Show(answer.rewards, ChestType::Rare, [report](UIPopupResult) { report(true); });
    });
}

// ---- tickets ----

void UseGotchaTicketSequence::Run(int32_t itemType, int32_t cnt, ResultCallback callback) {
    StartFlow<UseGotchaTicketSequence>(std::move(callback), itemType, cnt);
}
void UseGotchaTicketSequence::RunDeffered(int32_t itemType, int32_t cnt, DefferedExecutionResultCallback callback) {
    StartFlow<UseGotchaTicketSequence>(std::move(callback), itemType, cnt);
}

// Sets _gotchaData, which Choose, Execute's answer and Present use unchecked, so this has to run
// before them.
void UseGotchaTicketSequence::PreCheck(ResultCallback report) {
    _gotchaData = RowOf::Gotcha(ItemTypeUtil::GotchaTicketTypeToGotchaId(_itemType));
    if (!_gotchaData) return Refuse(report, "code.usegotchaticketsequence.1");
    const auto showType = GotchaShowType(_gotchaData->showType);
    // The request carries a single set of chosen indices for all its tickets, so several at once
    // are left to draws that show their rewards straight away.
    if (_cnt >= 2 && showType != GotchaShowType::Straight) return Refuse(report, "code.usegotchaticketsequence.2");
    // Skipped for a deferred run, where the player needn't hold the ticket yet.
    if (!DefferedExecution()) {
        const GameResources lacking =
            GameResourceDataUtil::GetNotAppliableGameResources({GameResourceDataUtil::MakeMaterialCost(_itemType, _cnt)}, Team(), Now());
        if (!lacking.empty()) {
            Overflow::Show(lacking, Overflow::RewardOption::Ok, [](Overflow::Result) {});
            return report(false);
        }
    }
    // Choose reports by itself when the popup answers, so the check for room below concerns the
    // other show types.
    if (showType == GotchaShowType::Select) return Choose(report);
    GameResources overflow;
    // Room is needed for the largest outcome of all tickets together: if one can bring 10 things,
    // 3 tickets need room for 30.
    const GameResources most = GameResourceDataUtil::GetMultipliedResources(ViewCommonUtil::GetMaxGameResources(*_gotchaData), _cnt);
    if (ViewCommonUtil::CheckBagSpace(most, overflow)) return report(true);
    const bool isAtBag = ViewLoader::Instance().CurrentViewType() == ViewType::BagView;
    Overflow::Show(overflow, isAtBag ? Overflow::RewardOption::Ok : Overflow::RewardOption::OnlyMoveView, [](Overflow::Result) {});
    report(false);
}

void UseGotchaTicketSequence::Choose(const ResultCallback& report) {
    // Holding self keeps the sequence alive while the popup is open, as the answer is written into
    // its fields.
    const auto self = std::static_pointer_cast<UseGotchaTicketSequence>(shared_from_this());
    UISelectGotchaPopup::Choose(*_gotchaData, DefferedExecution(), [self, report](UISelectGotchaPopup::Choice chosen) {
        if (chosen.packIdx < 0) return report(false);
        self->_packIdx = chosen.packIdx;
        self->_groupIdx = chosen.groupIdx;
        self->_unitIdx = chosen.unitIdx;
        // A choice carries race 0 where the ticket doesn't ask for a hero. Taking it over only
        // where it does ask keeps the field at -1 otherwise.
        if (self->_gotchaData->canSelectHeroCandidates) self->_selectedRace = chosen.race;
        report(true);
    });
}

void UseGotchaTicketSequence::Execute(ResultCallback report) {
    const auto self = std::static_pointer_cast<UseGotchaTicketSequence>(shared_from_this());
    // For draws without a choice the indices and the race go out as -1, their initial values.
    Send<GameRequest::UseGotchaTicket>(report, {_itemType, _cnt, _packIdx, _groupIdx, _unitIdx, _selectedRace},
                                       [self](const auto&, int64_t) {
        Deal deal{AnalyticsActionType::UseGotchaTicket, {GameResourceDataUtil::MakeMaterialCost(self->_itemType, self->_cnt)}};
        deal.showsHeroes = true;
        return deal;
    }, [self, report](const auto& answer, const auto&) { self->Present(report, answer.rewards, answer.bonusRewards, answer.bonusCnt); });
}

// When success is reported depends on the show type: after the popup closes for Select and the
// default, but before the view opens for Interactive.
void UseGotchaTicketSequence::Present(const ResultCallback& report, const GameResources& rewards, const GameResources& bonusRewards,
                                      int32_t bonusCnt) {
    const GameResources all = Together(rewards, bonusRewards);
    const auto self = std::static_pointer_cast<UseGotchaTicketSequence>(shared_from_this());
    switch (GotchaShowType(_gotchaData->showType)) {
        case GotchaShowType::Select:
            UIRewardPopup::Show(ItemDescTool::GetItemName(_itemType), all, [self, report](UIPopupResult) {
                // Reporting comes first, so that a change of view started by the caller is already
                // seen by the IsLoading check below.
                report(true);
                const bool mayGoOn = !self->DefferedExecution() && !ViewLoader::Instance().IsLoading();
                // PreCheck lets no more than one ticket through for Select, so one left is enough
                // to go on. The next run gets this report as its callback; closing its choice
                // without choosing reports false and ends the chain.
                if (mayGoOn && Team().CountItemByItemType(self->_itemType) > 0) Run(self->_itemType, self->_cnt, report);
            });
            break;
        case GotchaShowType::Interactive: {
            report(true);
            const auto param = std::make_shared<GotchaPickViewParam>();
            param->gotchaData = _gotchaData;
            param->rewardDatas = rewards;
            param->bonusRewardDatas = bonusRewards;
            param->bonusCnt = bonusCnt;
            param->isOneTime = true;
            GotchaPickViewParam::Show(param);
            break;
        }
        default:
            UIGotchaTicketRewardPopup::Show(_itemType, all, DefferedExecution(), [report](UIPopupResult) { report(true); });
    }
}

// ---- their currencies ----

void OfferAmber(const char* question, RequestSequence::ResultCallback callback) {
    UIMessagePopup::Show(Empty, Localizer::LT(question), Empty, UIMessagePopup::OwnNo, [callback](UIPopupResult result) {
        // Hears false even on Yes, since going to the shop hasn't bought anything yet. It comes
        // before the move, so the waiting flow is over by then.
        callback(false);
        if (result == UIPopupResult::Yes) Ways::specialShop("Crystal", nullptr);
    });
}

void ChargeGotchaCoinSequence::Run(int32_t amount, ResultCallback callback) {
    StartFlow<ChargeGotchaCoinSequence>(std::move(callback), amount);
}
// Costs and gain in one list, used by both PreCheck and Execute, so that what is checked is what
// is booked. At 10 a pin, an amount of 5 gives a cost of 50 and 5 pins. Without a price row only
// the pins are listed.
GameResources ChargeGotchaCoinSequence::Resources() const {
    const Ptr<GotchaCoinChargeData>& price = ItemRows().gotchaCoinChargeData;
    return Together(price ? GameResourceDataUtil::GetMultipliedResources(price->costs, _amount) : GameResources(Empty),
                    {GameResourceDataUtil::MakePointReward(GameResourceType::GotchaCoin, _amount)});
}
void ChargeGotchaCoinSequence::Execute(ResultCallback report) {
    Send<GameRequest::ChargeGotchaCoin>(report, {_amount}, [resources = Resources()](const auto&, int64_t) {
        return Deal{AnalyticsActionType::ChargeGotchaCoin, resources};
    });
}

void ChargePetCoinSequence::RunFor(int32_t lacking, ResultCallback callback) {
    const Ptr<PetCoinChargeData>& data = ItemRows().petCoinChargeData;
    if (!data || data->chargeAmount < 1) return callback(false);
    // Rounds up to whole charges: with 10 to a charge, lacking 25 gives (25 + 9) / 10 = 3, and
    // lacking 30 gives 39 / 10 = 3 as well. The guard above also keeps this from dividing by 0.
    StartFlow<ChargePetCoinSequence>(std::move(callback), (lacking + data->chargeAmount - 1) / data->chargeAmount);
}
void ChargePetCoinSequence::PreCheck(ResultCallback report) {
    const GameResources charge = GotchaDataUtil::MakePetCoinCharge(_count);
    // Affordability is tested on the costs alone first, so that a shortage leads to the offer of
    // Amber. The offer then reports false and ends the flow.
    if (GameResourceDataUtil::CanPayCosts(GameResourceDataUtil::GetCosts(charge), Team(), Now())) return CheckResources(report, charge);
    OfferAmber("code.uipetcoinchargepopup.1", report);
}
void ChargePetCoinSequence::Ask(ResultCallback report) {
    const GameResources charge = GotchaDataUtil::MakePetCoinCharge(_count);
    // Names the total of the charges and not what was lacking, as rounding up can bring more than
    // that.
    Question(report, "code.uipetcoinchargepopup.2", AmberOf(charge),
             GameResourceDataUtil::GetTotalPointReward(charge, GameResourceType::PetCoin));
}
void ChargePetCoinSequence::Execute(ResultCallback report) {
    Send<GameRequest::ChargePetCoin>(report, {_count}, [count = _count](const auto&, int64_t) {
        return Deal{AnalyticsActionType::ChargePetCoin, GotchaDataUtil::MakePetCoinCharge(count)};
    });
}

// ---- wishes ----

void SetGotchaItemPickUnitSequence::Run(int32_t gotchaId, const Units& units, ResultCallback callback) {
    StartFlow<SetGotchaItemPickUnitSequence>(std::move(callback), gotchaId, units);
}
void SetGotchaItemPickUnitSequence::PreCheck(ResultCallback report) {
    // Wishes that don't fit the draw are refused before anything is sent.
    if (!GotchaDataUtil::IsValidItemPickUnits(_gotchaId, _units)) return Refuse(report, "code.setgotchaitempickunitsequence.1");
    report(true);
}
void SetGotchaItemPickUnitSequence::Execute(ResultCallback report) {
    Send<GameRequest::SetGotchaItemPickUnit>(report, {_gotchaId, _units}, [id = _gotchaId, units = _units](const auto&, int64_t) {
        // The wishes are entered into the team here, directly. The Deal stays empty because
        // nothing is paid or gained.
        ShopDeals::Wish(Team(), id, units);
        return Deal();
    });
}

}  // namespace game
