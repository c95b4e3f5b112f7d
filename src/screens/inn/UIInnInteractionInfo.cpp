/*
 * Shows one way of treating a guest, with its cost, its remaining uses and the closeness it may
 * bring, and a passing toast for the change. OnRefresh draws the parts and then answers the layout
 * through ValueOf and Holds, which both work out the closeness range and the counts afresh from
 * the source. The guest comes from the parameter, the number of uses from the team's relation with
 * that guest. The waiting time is pushed in separately through SetRemainedDelayTimeLabel, which
 * shares a switcher with OnRefresh.
 */
#include "screens/inn/UIInnInteractionInfo.h"

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/inn/InnDeals.h"
#include "account/inn/InnDescTool.h"
#include "account/team/Session.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/item/UIItemInfo.h"
#include "text/GameResourceDescTool.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Toast.h"

namespace game {

MEMBERS(UIInnInteractionInfo, spriteInteraction, spriteCost, labelPointCost, labelRemainedDelayTime, infoItemCost, switcherCanInteraction,
        switcherIsDelayTime, switcherIsPointCost, notifier, labelFormatters, switchers)
MEMBERS(UIInnInteractionListElem)
MEMBERS(UIInnInteractionList)
MEMBERS(UIInnInteractionAlert, label)

int32_t UIInnInteractionInfo::CurCount() const {
    // Without a parameter, an inn or a relation with this guest the count is 0, so the full number
    // of uses is left. Source is read unchecked, so it must be set before this or GetRemaiendCount
    // is called.
    const auto* with = GetParamAs<UIInnInteractionInfoParam>();
    const Ptr<InnRelationSchema> guest = with && Team().inn ? Team().inn->FindRelation(with->race) : nullptr;
    return guest ? guest->CalcInteractionCnt(Source()->type, Now()) : 0;
}
// A maxCnt of -1 means no limit and gives a fixed 1, which passes the callers' test for more than
// 0. Otherwise a limit of 3 with 1 use gives 2.
int32_t UIInnInteractionInfo::GetRemaiendCount() const { return Source()->maxCnt == -1 ? 1 : Source()->maxCnt - CurCount(); }

void UIInnInteractionInfo::GetCloseness(int32_t& min, int32_t& max) const {
    min = max = 0;
    // The first range sets both ends, since comparing with the initial 0 would spoil the minimum:
    // 3 to 5 and 4 to 9 give 3 and 9, not 0 and 9. Chances without a range are skipped, and if
    // none has one both ends stay 0.
    bool isFirst = true;
    for (const auto& chance : Source()->closenessChances) {
        if (!chance->deltaRange) continue;
        min = isFirst ? chance->deltaRange->x : std::min(min, chance->deltaRange->x);
        max = isFirst ? chance->deltaRange->y : std::max(max, chance->deltaRange->y);
        isFirst = false;
    }
}

void UIInnInteractionInfo::OnRefresh() {
    if (!Source()) return;
    if (spriteInteraction) spriteInteraction->SetSprite(Format("Inn_Interaction_{0}", Source()->type));
    ShowCosts();
    Switch(switcherCanInteraction, GetRemaiendCount() > 0);
    // Without a parameter there is no race to watch, and the notifier keeps the context it had.
    if (const auto* with = GetParamAs<UIInnInteractionInfoParam>(); with && notifier) {
        const auto context = std::make_shared<InnFreeInteractionContext>();
        context->raceTypes = {with->race};
        context->interTypes = {Source()->type};
        notifier->SetContext(context);
    }
    const auto holds = [this](LabelFormatterConditionType condition) { return Holds(condition); };
    AnswerLayout([this](LabelFormatterValueType value) { return ValueOf(value); }, holds);
}

/// A thing as it lies in the bag, or a sum.
void UIInnInteractionInfo::ShowCosts() {
    const GameResources& costs = Source()->costs;
    const List<Ptr<ItemSchema>> things = GameResourceDataUtil::GetItemCosts(costs);
    // Things go before points: if the costs hold a thing, only the first one is shown. A free
    // interaction costs no things either, so it falls on the point side.
    Switch(switcherIsPointCost, things.empty());
    if (!things.empty()) {
        if (!infoItemCost) return;
        const auto owned = std::make_shared<ItemSchema>();
        owned->type = things[0]->type;
        owned->count = Team().CountItemByItemType(things[0]->type);
        infoItemCost->SetSourceOnly(owned);
        // Set between handing over the item and the Refresh, so that the refresh has both the
        // owned and the required number.
        infoItemCost->RequiredQuantity = things[0]->count;
        infoItemCost->Refresh();
    } else if (!costs.empty()) {
        // The first cost picks the point type to add up, while CanPayCosts is asked about the
        // whole list. If it can't be paid, the sum is wrapped in a colour tag.
        const auto type = GameResourceType(costs[0]->type);
        const String sum = Format("{0:N0}", GameResourceDataUtil::GetTotalPointCost(costs, type));
        const bool canPay = GameResourceDataUtil::CanPayCosts(costs, Team(), Now());
        if (labelPointCost) labelPointCost->SetText(canPay ? sum : Format("[C63A00FF]{0}[-]", sum));
        if (spriteCost) spriteCost->SetSprite(GameResourceDescTool::BuildPointSmallSprName(type));
    }
}

bool UIInnInteractionInfo::Holds(LabelFormatterConditionType condition) const {
    int32_t min = 0, max = 0;
    GetCloseness(min, max);
    const bool isAdvert = Source()->type == int32_t(InnInteractionType::Admob);
    switch (condition) {
        case LabelFormatterConditionType::Always:
            return true;
        case LabelFormatterConditionType::IfIsChanceRange:
            return min != max;
        case LabelFormatterConditionType::IfIsNotChanceRange:
            return min == max;
        case LabelFormatterConditionType::IfIsFree:
            return Source()->costs.empty();
        case LabelFormatterConditionType::IfIsNotFree:
            return !Source()->costs.empty();
        case LabelFormatterConditionType::IfIsAdmob:
            return isAdvert;
        case LabelFormatterConditionType::IfIsNotAdmob:
            return !isAdvert;
        case LabelFormatterConditionType::IfCountsAgain:
            // Holds only for a limited interaction with uses left: a limit of 3 with 1 used does,
            // no limit doesn't, although GetRemaiendCount gives 1 there.
            return Source()->maxCnt != -1 && GetRemaiendCount() > 0;
    }
    return false;
}

FormatValue UIInnInteractionInfo::ValueOf(LabelFormatterValueType value) const {
    int32_t min = 0, max = 0;
    GetCloseness(min, max);
    switch (value) {
        case LabelFormatterValueType::None:
            break;
        case LabelFormatterValueType::Desc:
            return InnDescTool::BuildInnInteractionDesc(Source()->type);
        case LabelFormatterValueType::Closeness:
            // Drawn from the shared random generator at each ask, unlike the fixed ends of the
            // range below.
            return InnDeals::DrawCloseness(*Source(), MersenneTwister::Instance());
        case LabelFormatterValueType::MinCloseness:
            return min;
        case LabelFormatterValueType::MaxCloseness:
            return max;
        case LabelFormatterValueType::CurCount:
            return CurCount();
        case LabelFormatterValueType::MaxCount:
            return Source()->maxCnt;
        case LabelFormatterValueType::RemainedCount:
            return GetRemaiendCount();
    }
    return String(Empty);
}

// While a delay is active the interaction is shown as not possible, even with uses left. OnRefresh
// sets the same switcher from the count alone, so during a delay this has to be called again after
// a refresh.
void UIInnInteractionInfo::SetRemainedDelayTimeLabel(const String& timeMsg, bool active) {
    Write(labelRemainedDelayTime, Localizer::LTFormat("code.uiinninteractioninfo.1", timeMsg));
    Switch(switcherIsDelayTime, active);
    Switch(switcherCanInteraction, !active && GetRemaiendCount() > 0);
}

// ---- how much closer ----

void UIInnInteractionAlert::Show(int32_t value) {
    UISoundTable::PlaySound(UISoundType::Unable);
    auto* toast = Toast::Show<UIInnInteractionAlert>("Ui/Prefab/Alert/UIInnInteractionAlert", 1);
    // A gain of 5 reads +5 in its own colour. A loss of 3 brings its own minus sign and reads -3,
    // and 0 reads +0 in the colour of a loss.
    if (toast && toast->label)
        toast->label->SetText(value > 0 ? Format("[58B3FF]+{0}", value) : Format(value < 0 ? "[FD9364]{0}" : "[FD9364]+0", value));
}
void UIInnInteractionAlert::Destroy() { Toast::Destroy<UIInnInteractionAlert>(); }

}  // namespace game
