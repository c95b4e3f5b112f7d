/*
 * Runs the shop tab for draws: one card for a free draw or a held ticket, and a list of draw
 * groups whose entries open a popup. OnRefresh fills both and ends with SetTimes, which counts
 * down to the next free turn of a draw; when a countdown runs out, the server is asked and its
 * answer leads to OnRefresh again. The two card actions share isDrawing, which holds off a second
 * touch until the first draw has answered or the tab is entered anew. The timers hold the tab
 * itself and are cleared on exit.
 */
#include "screens/economy/ShopViewContextSpecialGotcha.h"

#include "account/economy/GotchaLastPickTimeUpdater.h"
#include "account/item/ItemDescTool.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/GotchaRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/PlanSchemaUtil.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "engine/object/Members.h"
#include "screens/economy/GotchaPopups.h"
#include "screens/economy/GotchaSequences.h"
#include "screens/economy/Orrela.h"
#include "screens/economy/UISpecialShopPopup.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/GotchaRequests.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(ShopViewContextSpecialGotcha, rootFreeCard, listSpecialGotchaGroup, infoFree, labelFreeSubTitle, labelHeldCard, labelRate,
        switcherHasFreeCard, switcherHasHeldCard, switcherAdmobShop)
METHODS(ShopViewContextSpecialGotcha, TurnFreeCard, TurnHeldCard, OnAdmobShopClicked)

namespace {

/// The first draw that costs nothing now.
const GotchaData* FreeDraw() {
    // The first hit in group and id order wins. ShowFreeCard and TurnFreeCard each search anew, so
    // a touch goes by the state of that moment, not by what was drawn.
    for (const auto& group : GotchaRows().specialGotchaGroups)
        for (const int32_t id : group->gotchaIds)
            if (GotchaLastPickTimeUpdater::IsFreePickableNow(Team().gotchas, id, Now())) return GotchaRows().FindGotchaData(id);
    return nullptr;
}

/// A ticket from the bag that is turned at this table, too.
Ptr<ItemSchema> HeldCard() {
    // Entries with a count of 0 are passed over, and a ticket counts only if its draw exists and
    // is of the Interactive kind.
    for (const auto& item : Team().items) {
        const ItemData* data = item->count > 0 ? RowOf::Item(item->type) : nullptr;
        if (!data || data->kindType != int32_t(ItemKindType::GotchaTicket)) continue;
        const GotchaData* draw = GotchaRows().FindGotchaData(ItemTypeUtil::GotchaTicketTypeToGotchaId(item->type));
        if (draw && draw->showType == int32_t(GotchaShowType::Interactive)) return item;
    }
    return nullptr;
}

/// Until the next free one; null without free ones.
std::optional<int64_t> UntilFree(const GotchaData& gotcha) {
    const int64_t now = Now();
    if (gotcha.freePickNum == 0 || !gotcha.freePickCntResetPlan) return std::nullopt;
    // A new day has begun: the pause after yesterday's last one counts no more.
    if (GotchaLastPickTimeUpdater::IsFreePickableNow(Team().gotchas, gotcha.gotchaId, now)) return std::nullopt;
    const int64_t period = PlanSchemaUtil::GetNextTimeRangeOfPlan(gotcha.freePickCntResetPlan.get(), now).start - now;
    if (Team().FindGotchaFreePickCnt(gotcha, now) >= gotcha.freePickNum) return period;
    // With now 1000, the next period at 1600, the last pick at 900 and a pause of 300, this gives
    // min(600, 200) = 200. Had the free picks been used up, the 600 would have been returned
    // already.
    return std::min(period, Team().FindGotchaLastPickTimeById(gotcha.gotchaId) + gotcha.freePickInterval - now);
}

}  // namespace

void ShopViewContextSpecialGotcha::OnEnter() {
    isDrawing = false;
    RefreshAdmobShopButton();
    // Built only to read what one coin costs; it is not run here. The rate is the Crystal part of
    // that cost.
    const GameResources onePin = ChargeGotchaCoinSequence(1).Resources();
    Write(labelRate, Localizer::LTFormat("ui.gotcha.rate", GameResourceDataUtil::GetTotalPointCost(onePin, GameResourceType::Crystal)));
    Orrela::Enter(Orrela::BesideCards, AnimationStateType::Appear1);
    // Somebody was making his wishes, and went to look at a hero.
    const int32_t pending = std::exchange(Param()->specialGotchaContextParam.selectedItemPickGotchaId, -1);
    // The exchange has put -1 back, so the popup opens once and not on the next visit; an id
    // without data opens nothing.
    if (const GotchaData* gotcha = pending != -1 ? GotchaRows().FindGotchaData(pending) : nullptr)
        if (UIGotchaAskPopup* popup = UIGotchaAskPopup::Show(gotcha, nullptr)) popup->ShowGotchaItemPickPopup();
}
void ShopViewContextSpecialGotcha::OnExit() {
    Orrela::Leave();
    TimeEventSystem::Attach(Object()).Clear();
}
void ShopViewContextSpecialGotcha::OnClear() { TimeEventSystem::Attach(Object()).Clear(); }

void ShopViewContextSpecialGotcha::OnRefresh() {
    ShowFreeCard();
    if (!listSpecialGotchaGroup) return;
    List<Ptr<UISpecialGotchaGroupInfoSource>> groups = Empty;
    for (const auto& group : GotchaRows().specialGotchaGroups)
        groups.push_back(std::make_shared<UISpecialGotchaGroupInfoSource>(UISpecialGotchaGroupInfoSource{group}));
    listSpecialGotchaGroup->postProcessor = [this](UISpecialGotchaGroupListElem& elem) {
        for (const auto& info : elem.Gotchas()) {
            if (!info) continue;
            // An element can come through here at each renewal. Without Clear, handlers would pile
            // up and one touch would open several popups.
            info->clicked.Clear();
            info->clicked.Add(this, [this](UIGotchaInfo& one) { OnGotchaClicked(one); });
        }
    };
    listSpecialGotchaGroup->SetSourceList(groups).Renew();
    int place = 0;
    for (UISpecialGotchaGroupListElem* elem : listSpecialGotchaGroup->ContElems())
        if (elem) elem->Hang(place++);
    // Needs the filled elements, and reads the list without a test, so it must stay behind the
    // null check above.
    SetTimes();
}

void ShopViewContextSpecialGotcha::ShowFreeCard() {
    const GotchaData* free = FreeDraw();
    // A free draw goes before a ticket, which is then not even looked for; with neither, both
    // switches are off.
    const Ptr<ItemSchema> held = free ? nullptr : HeldCard();
    Switch(switcherHasFreeCard, free != nullptr);
    Switch(switcherHasHeldCard, held != nullptr);
    if (held) Write(labelHeldCard, Format("{0} ×{1}", ItemDescTool::GetItemName(held->type), held->count));
    if (!free) return;
    if (infoFree) infoFree->SetSource(free);
    if (rootFreeCard) rootFreeCard->SetLocalAngles({-34, 4, 3});
    Write(labelFreeSubTitle, Localizer::LT(Format("GotchaSubTitle_{0}", free->gotchaId)));
}

void ShopViewContextSpecialGotcha::ForcePlayModelAction(const String&) { Orrela::TurnCard(); }

void ShopViewContextSpecialGotcha::TurnFreeCard() {
    const GotchaData* free = FreeDraw();
    // The order matters: with nothing to draw, the function leaves before the flag is set, or both
    // cards would stay locked. The exchange returns the old value, so a second touch during a draw
    // stops here.
    if (!free || std::exchange(isDrawing, true)) return;
    GotchaSequence::Run(free, {this, [this](bool) { isDrawing = false; }});
}

void ShopViewContextSpecialGotcha::TurnHeldCard() {
    const Ptr<ItemSchema> held = HeldCard();
    if (!held || std::exchange(isDrawing, true)) return;
    UseGotchaTicketSequence::Run(held->type, 1, {this, [this](bool) { isDrawing = false; }});
}

void ShopViewContextSpecialGotcha::OnGotchaClicked(UIGotchaInfo& info) {
    if (info.Source()) UIGotchaAskPopup::Show(info.Source(), nullptr);
}

void ShopViewContextSpecialGotcha::RefreshAdmobShopButton() {
    Switch(switcherAdmobShop, UIAdmobShopPopup::HasOffers(GameResourceType::GotchaCoin));
}
void ShopViewContextSpecialGotcha::OnAdmobShopClicked() {
    // Offers may be used up while the popup is open, hence the new check when it closes, if the
    // tab still exists.
    UIAdmobShopPopup::Show([tab = Ref<ShopViewContextSpecialGotcha>(this)](UIPopupResult) {
        if (tab) tab->RefreshAdmobShopButton();
    });
}

// ---- the next free ones ----

void ShopViewContextSpecialGotcha::SetTimes() {
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    times.Clear();
    for (const UISpecialGotchaGroupListElem* elem : listSpecialGotchaGroup->ContElems())
        for (const auto& info : elem ? elem->Gotchas() : List<Ref<UIGotchaInfo>>()) {
            if (!info) continue;
            // Blanked first, so that a draw that is free now or has no free turns shows no old
            // countdown.
            info->SetNextFreePickTimeLabel(Empty);
            const auto left = info->Source() ? UntilFree(*info->Source()) : std::nullopt;
            if (!left || *left <= 0) continue;
            times.SetTimeout(Format("Gotcha.ResetPickCnt{0}", info->Source()->gotchaId), TimeEventPriority::VeryHigh, *left)
                .SetOnUpdate([info](int64_t remaining) {
                if (info)
                    info->SetNextFreePickTimeLabel(
                        Localizer::LTFormat("code.shopviewcontextspecialgotcha.1", TimeFormatter::GetRemainTimeString(remaining)));
            }).SetOnTime([this](int64_t) {
                // The timer need not repeat: the refresh after the answer sets new ones.
                RequestResetFreeGotchasByTime();
                return TimeEventOnTimeResult::StopRunning;
            });
        }
}

void ShopViewContextSpecialGotcha::RequestResetFreeGotchasByTime() {
    AskServer<GameRequest::ResetFreeGotchasByTime>({}, [tab = Ref<ShopViewContextSpecialGotcha>(this)](const auto&) {
        // The account is brought up to date even if the tab is gone, and before OnRefresh, which
        // reads it. The redraw itself is for an active tab only.
        GotchaLastPickTimeUpdater::UpdateResetFreeGotchasByTime(Team().gotchas, GameClient::Instance().LastTimestamp());
        if (tab && tab->Object().IsActive()) tab->OnRefresh();
    });
}

}  // namespace game
