/*
 * Shows a season pass as a row of ranks with a free and a premium gift each, lets the player take
 * gifts, and sells points and the premium side. OnInit fetches the record and the player's pass,
 * on which everything else on the page relies, and builds one source per rank. Refresh then works
 * out points, price and switches, and ShowInFront puts one rank forward and the others in the
 * list. Each rank panel works out its own state from the shared pass and its rank, so gifts and
 * purchases end in another refresh. A separate popup counts the day's deeds that earn points.
 */
#include "screens/event/SeasonPassContext.h"

#include <algorithm>

#include "account/economy/AccountChanges.h"
#include "account/progress/SeasonPassUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/EventRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/TeamRecords.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UIScrollView.h"
#include "screens/economy/UICashShopProductInfo.h"
#include "screens/progress/EventRewardSequences.h"
#include "showcase/UIEffectUtil.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UISeasonPassRankInfo, infoFreeReward, infoPremiumReward, barPt, labelFormatters, switchers)
METHODS(UISeasonPassRankInfo, OnGetReward)
MEMBERS(UISeasonPassRankListElem)
MEMBERS(UISeasonPassRankList)
MEMBERS(UISeasonPassInfoPopup, deeds)
RECORD_IN(UISeasonPassInfoPopup, Deed, root, labelPoints, labelCount)

static const SeasonPassData* DataOf(int32_t type) { return SeasonPassRows().FindSeasonPassData(type); }
// Null when the account has no such pass, just as DataOf is null for an unknown type. The popup
// tests both, while the page expects them to exist.
static Ptr<SeasonPassSchema> PassOf(int32_t type) { return Team().FindSeasonPass(type); }

// ---- a lamp ----

const SeasonPassData& UISeasonPassRankInfo::Data() const { return *DataOf(Source()->seasonPass->type); }

// The position in rewardDatas is the gift's identity: gained gifts are stored by it and claims are
// sent with it, so reordering the rows would change what counts as taken. -1 means that the rank
// has no such gift.
int32_t UISeasonPassRankInfo::IdxOf(bool isPremium) const {
    const auto& rewards = Data().rewardDatas;
    const auto it = std::ranges::find_if(
        rewards, [&](const auto& reward) { return reward->reqRank == Source()->rank && reward->isPremium == isPremium; });
    return it == rewards.end() ? -1 : int32_t(it - rewards.begin());
}
bool UISeasonPassRankInfo::CanGet(bool isPremium) const {
    // The index is passed on untested, so for a rank without this gift the check receives -1 and
    // has to refuse it.
    return SeasonPassUtil::CanGetReward(*Source()->seasonPass, IdxOf(isPremium), Now());
}
bool UISeasonPassRankInfo::IsGained(bool isPremium) const { return Source()->seasonPass->gainedRewardIdxs.Contains(IdxOf(isPremium)); }

bool UISeasonPassRankInfo::Holds(LabelFormatterConditionType condition) const {
    using Condition = LabelFormatterConditionType;
    const SeasonPassSchema& pass = *Source()->seasonPass;
    const int32_t reached = Data().CalcRankByPt(pass.pt);
    switch (condition) {
        case Condition::Always:
            return true;
        case Condition::IsMainRank:
            // Ranks 10, 20, 30 and so on.
            return Source()->rank % 10 == 0;
        case Condition::IsUnlocked:
            return pass.isUnlocked;
        case Condition::IsFreeRewardGained:
            return IsGained(false);
        case Condition::IsPremiumRewardGained:
            return IsGained(true);
        case Condition::CanGetFreeReward:
            return CanGet(false);
        case Condition::CanGetPremiumReward:
            return CanGet(true);
        case Condition::IsRankReached:
            return reached >= Source()->rank;
        case Condition::IsNextRank:
            // With rank 4 reached this holds for 5 alone, and for no rank once the season is
            // closed.
            return reached + 1 == Source()->rank && SeasonPassUtil::IsOpened(pass.type, Now());
        case Condition::HasAnyReward:
            return CanGet(false) || CanGet(true);
        case Condition::IsPremiumLocked:
            // A rank without a premium gift shows no lock, even while the premium side is closed.
            return !pass.isUnlocked && IdxOf(true) >= 0;
    }
    // Reached for a condition that the switch does not name, which then counts as not met.
    return false;
}

void UISeasonPassRankInfo::OnRefresh() {
    if (!Source()) return;
    const SeasonPassData& data = Data();
    const auto show = [&](const Ref<UIRewardGenInfo>& panel, bool isPremium) {
        // A rank may lack either gift. Its panel is then hidden and gets no source, since there is
        // no row to read.
        const int32_t idx = IdxOf(isPremium);
        if (!panel) return;
        panel->Object().SetActive(idx >= 0);
        if (idx >= 0) panel->SetSource(data.rewardDatas[size_t(idx)]->rewardGen);
    };
    show(infoFreeReward, false);
    show(infoPremiumReward, true);

    // Points within this rank alone. With 100 needed and 450 in all, rank 5 has 450 - 400 = 50,
    // rank 4 is capped at 100 and rank 6 is raised to 0.
    const int32_t needed = data.reqPtForRankUp, pt = std::clamp(Source()->seasonPass->pt - needed * (Source()->rank - 1), 0, needed);
    // If a rank needs no points the bar is full, which also avoids dividing by zero.
    if (barPt) barPt->Set(needed > 0 ? float(pt) / float(needed) : 1);
    // Takes pt and needed by reference, so it must not be kept beyond this call.
    const auto valueOf = [&](LabelFormatterValueType value) -> FormatValue {
        switch (value) {
            case LabelFormatterValueType::None:
                break;
            case LabelFormatterValueType::Rank:
                return Source()->rank;
            case LabelFormatterValueType::Pt:
                return pt;
            case LabelFormatterValueType::ReqPt:
                return needed;
        }
        return String();
    };
    const auto holds = [this](LabelFormatterConditionType condition) { return Holds(condition); };
    AnswerLayout(valueOf, holds);
}

void UISeasonPassRankInfo::OnGetReward() {
    // The free gift goes first. A rank with both gifts waiting takes two presses, one for each.
    const bool isPremium = !CanGet(false);
    // If the free gift is not to be had, isPremium is merely assumed, so it is tested here. The
    // flag is set only after that test has passed; a refused press thus cannot block later ones,
    // and a second press during a claim is dropped.
    if (!CanGet(isPremium) || std::exchange(isTaking, true)) return;
    GetSeasonPassRewardSequence::Run(Source()->seasonPass->type, IdxOf(isPremium), {this, [this](bool isTaken) {
        // Cleared whatever the outcome, so that a failed claim can be tried again.
        isTaking = false;
        if (!isTaken) return;
        Refresh();
        // Called after the panel's own repaint, and only if someone has set it; the page sets it
        // for the rank in front.
        if (onGetReward) onGetReward();
    }});
}

void UISeasonPassRankInfo::GlowIfOpen() {
    constexpr float Seconds = 3;
    // Only a premium gift that can be taken now glows, so the page may call this on each panel
    // without choosing among them.
    if (!Source() || !infoPremiumReward || !CanGet(true)) return;
    GameObject& gift = infoPremiumReward->Object();
    if (GameObject* glow = UIEffectUtil::AttachEffect("Effect/Ui/RewardGlow", gift, gift.Layer()))
        GetWorld().GetTweens().After(glow, Seconds, [glow = Ref<GameObject>(glow)] {
            if (glow) glow->Destroy();
        });
}

// ---- where points come from ----

void UISeasonPassInfoPopup::Show(int32_t type, UIPopupCallback callback) {
    // With either missing, no popup opens and the callback is dropped without being called.
    if (!DataOf(type) || !PassOf(type)) return;
    auto* popup = UIPopupBase::Show<UISeasonPassInfoPopup>("Ui/Popup/SeasonPassInfoPopup", std::move(callback));
    if (!popup) return;
    popup->Count(type);
    // The handler keeps the bare popup pointer, so it must not outlive the popup, under which it
    // is registered.
    AccountChanges::Instance().Told.Add(popup, [popup, type](uint32_t) { popup->Count(type); });  // midnight begins them anew
}

void UISeasonPassInfoPopup::Count(int32_t type) {
    const SeasonPassData* data = DataOf(type);
    const Ptr<SeasonPassSchema> pass = PassOf(type);
    // Asked again on each call, since this also runs on account changes long after Show made its
    // test.
    if (!data || !pass) return;
    // Counts are those of the day on which they were made.
    const bool isToday = PlanSchemaUtil::GetPeriodStart(data->actionResetPlan, pass->lastDailyActResetTime) ==
                         PlanSchemaUtil::GetPeriodStart(data->actionResetPlan, Now());
    // The rows are matched to actions by position: deeds[0] is EnergyCost, deeds[2] the action two
    // values later. Their order in the layout must follow the enum.
    for (size_t i = 0; i < deeds.size(); ++i) {
        const Deed& deed = *deeds[i];
        const auto action = SeasonPassDailyActionType(int32_t(SeasonPassDailyActionType::EnergyCost) + int32_t(i));
        const int32_t most = data->GetMaxActionCnt(action);
        // Written with game:: because the popup's own static Show would hide the helper. A limit
        // of 0 hides the row.
        game::Show(deed.root, most != 0);
        Write(deed.labelPoints, Localizer::LTFormat("ui.season.points", data->GetIncPtByActionType(action)));
        // A limit of -1 shows a fixed text instead of a count. Otherwise, 3 deeds of 5 read 3/5,
        // and after the reset 0/5, even while the account still holds the old 3.
        Write(deed.labelCount, most == -1 ? Localizer::LT("code.uiseasonpassinfopopup.1")
                                          : Format("{0}/{1}", isToday ? pass->GetActionCnt(action) : 0, most));
    }
}

// ---- the page ----

namespace events {

MEMBERS(SeasonPassContext, labelCurPt, labelBuyPtCost, listRank, infoRank, infoNextMainRank, switcherIsUnlocked, switcherIsThrough)
METHODS(SeasonPassContext, OnRankSelected, OnNextMainRank, OnRankUpBtn, OnBuyPackageBtn, OnInfoBtn)

static const UnifiedEventKind seasons(UIUnifiedEventInfoSource::EventType::SeasonPass,
                                      {.page = "SeasonPassContext", .running = [](int64_t now) {
                                           List<int32_t> types = Empty;
                                           // A season must be open and the account must have its
                                           // pass, because the page uses PassOf without a test.
                                           for (const auto& data : SeasonPassRows().seasonPassDatas)
                                               if (PassOf(data->type) && SeasonPassUtil::IsOpened(data->type, now))
                                                   types.push_back(data->type);
                                           return types;
                                       }, .name = [](int32_t type) {
                                           return Localizer::LT(Format("SeasonPassName_{0}", type));
                                       }, .desc = [](int32_t) { return Localizer::LT("ui.season.about"); }, .picture = [](int32_t type) {
                                           return DataOf(type)->imageUrl;
                                       }, .end = [](int32_t type) { return DataOf(type)->plan->endDate; }});

// The rank reached with all the points that the season can give; the page uses it as its upper
// end.
static int32_t LastRank(const SeasonPassData& data) { return data.CalcRankByPt(data.GetMaxPt()); }

void SeasonPassContext::OnInit() {
    _seasonPassData = DataOf(SubType());
    _seasonPass = PassOf(SubType());
    List<Ptr<UISeasonPassRankInfoSource>> ranks = Empty;
    // Only ranks with a free gift get a place in the list. All sources share the one pass, so new
    // points or gains in it are seen without building them again.
    for (int32_t rank = 1; rank <= LastRank(*_seasonPassData); ++rank)
        if (std::ranges::any_of(_seasonPassData->rewardDatas, [rank](const auto& one) { return one->reqRank == rank && !one->isPremium; }))
            ranks.push_back(std::make_shared<UISeasonPassRankInfoSource>(UISeasonPassRankInfoSource{_seasonPass, rank}));
    // Taking the front gift can change which rank should be shown, so the whole page is refreshed
    // and not just that panel.
    infoRank->onGetReward = [this] { Refresh(); };
    _ranks = ranks;
    Refresh();
}

/// The first under which something waits, else the next to be lit.
int32_t SeasonPassContext::RankToShow() const {
    const int32_t reached = _seasonPassData->CalcRankByPt(_seasonPass->pt);
    // Capped, because after the last rank there is no next one.
    int32_t first = std::min(reached + 1, LastRank(*_seasonPassData));
    // The smallest rank wins, so the rows need not be sorted. With 7 reached and gifts waiting
    // under 5 and 3 this gives 3; with none waiting, 8.
    for (int32_t i = 0; i < int32_t(_seasonPassData->rewardDatas.size()); ++i)
        if (SeasonPassUtil::CanGetReward(*_seasonPass, i, Now())) first = std::min(first, _seasonPassData->rewardDatas[size_t(i)]->reqRank);
    return first;
}

void SeasonPassContext::Refresh(int32_t inFront) {
    const SeasonPassData& data = *_seasonPassData;
    const int32_t reached = data.CalcRankByPt(_seasonPass->pt);
    labelCurPt->SetText(reached >= LastRank(data) ? Localizer::LT("code.seasonpasscontext.2")
                                                  : Localizer::LTFormat("ui.season.total", FormatValue(_seasonPass->pt).Text("N0")));
    const bool isOver = !SeasonPassUtil::IsOpened(data.type, Now());
    Switch(switcherIsThrough, isOver || reached >= LastRank(data));
    // Points up to the next rank: with 4 reached, 100 per rank and 450 points, 500 - 450 = 50.
    // OnRankUpBtn asks for the same amount, so the two formulas must change together or the price
    // shown would not fit the purchase.
    const int32_t missing = (reached + 1) * data.reqPtForRankUp - _seasonPass->pt;
    labelBuyPtCost->SetText(FormatValue(data.CalcRankUpCrystalCost(missing)).Text("N0"));
    switcherIsUnlocked->Switch(_seasonPass->isUnlocked || isOver);  // nothing is sold after its end
    ShowInFront(inFront);
}

void SeasonPassContext::ShowInFront(int32_t rank) {
    infoRank->SetSource(std::make_shared<UISeasonPassRankInfoSource>(UISeasonPassRankInfoSource{_seasonPass, rank}));
    // OnLateUpdate gives it a new source only when its rank or pass changes, so a change inside
    // the same pass has to be repainted here.
    infoNextMainRank->Refresh();  // its gift may just have been taken
    // A copy, so that _ranks stays whole and the rank taken out now returns when another comes to
    // the front.
    List<Ptr<UISeasonPassRankInfoSource>> others = _ranks;
    std::erase_if(others, [rank](const auto& other) { return other->rank == rank; });
    listRank->SetSourceList(others).Renew();
    // The list moves to the rank after the one in front. With 5 in front of 30 that is 6; with 30
    // in front the last one left is 29, so it goes there.
    const int32_t following = others.empty() ? rank : std::min(rank + 1, others.back()->rank);
    listRank->Focus([following](UISeasonPassRankListElem& elem) { return elem.Source()->rank == following; });
}

/// Beside those in sight stands the next great one, wherever they are drawn to.
void SeasonPassContext::OnLateUpdate() {
    const auto* panel = listRank->ScrollView() ? listRank->ScrollView()->Object().Get<UIPanel>() : nullptr;
    // Stays 0 when nothing is visible or there is no panel, and the next great rank is then 10.
    int32_t lastInSight = 0;
    for (const UISeasonPassRankListElem* elem : listRank->ContElems())
        if (panel && elem && panel->IsVisible(elem->Object().Position())) lastInSight = elem->Source()->rank;
    // The next multiple of ten beyond the last visible rank: 17 gives 20, and 20 gives 30. In a
    // season of 36 ranks, 34 gives 36 and not 40.
    const int32_t next = std::min((lastInSight / 10 + 1) * 10, LastRank(*_seasonPassData));
    // Hidden when the list already shows the end, or when that rank stands in front, so that it
    // does not appear twice. This reads the front panel's source, so ShowInFront must have run
    // before.
    infoNextMainRank->Object().SetActive(next > lastInSight && next != infoRank->Source()->rank);
    const auto shown = infoNextMainRank->Source();
    // A new source is set only on a change, which spares a repaint at every update. The pass is
    // compared too, because OnInit may have fetched another object.
    if (!shown || shown->rank != next || shown->seasonPass != _seasonPass)
        infoNextMainRank->SetSource(std::make_shared<UISeasonPassRankInfoSource>(UISeasonPassRankInfoSource{_seasonPass, next}));
}

// Choosing a rank changes neither points nor prices, so the labels and switches are left as they
// are.
void SeasonPassContext::OnRankSelected(UISeasonPassRankListElem& elem) { ShowInFront(elem.Source()->rank); }

void SeasonPassContext::OnRankUpBtn() {
    // Worked out before the purchase and kept for the callback; afterwards the same sum would
    // point one rank further. The callback ignores its result, so this rank comes to the front
    // even if nothing was bought.
    const int32_t next = _seasonPassData->CalcRankByPt(_seasonPass->pt) + 1;
    BuySeasonPassPtSequence::Run(SubType(), next * _seasonPassData->reqPtForRankUp - _seasonPass->pt,
                                 {this, [this, next](bool) { Refresh(next); }});  // whose gift he has been after
}

void SeasonPassContext::OnBuyPackageBtn() {
    const bool wasOpen = _seasonPass->isUnlocked;
    UICashShopProductPopup::Show(_seasonPassData->cashShopProductId, [self = Ref<SeasonPassContext>(this), wasOpen](UIPopupResult) {
        // The pass itself tells whether the purchase went through, not the popup's answer. If it
        // is locked or unlocked as before, there is nothing to repaint.
        if (!self || wasOpen == self->_seasonPass->isUnlocked) return;
        self->Refresh();
        self->GetWorld().Start(*self, self->GlowWhenSeen());
    });
}
/// What was paid for is shown first, over all this.
Routine SeasonPassContext::GlowWhenSeen() {
    // Waits until the popup that holds this page is the topmost again. Glows started earlier would
    // run out their three seconds unseen.
    co_await Until([this] { return UIPopupBase::GetLastPopup() == Object().GetInParent<UIPopupBase>(); });
    infoRank->GlowIfOpen();
    infoNextMainRank->GlowIfOpen();
    // Only the panels that the list holds at this moment are asked, and empty places are skipped.
    for (UISeasonPassRankListElem* rank : listRank->ContElems())
        if (rank) rank->GlowIfOpen();
}

void SeasonPassContext::OnInfoBtn() { UISeasonPassInfoPopup::Show(SubType(), nullptr); }

}  // namespace events
}  // namespace game
