/*
 * Fills the views of draws from their rows: a single draw, a set under a shared name, and a deck
 * with up to two draws. UIGotchaInfo sets its pictures, cost and notifier, arms a timer for the
 * end of a running boost, and then gives the layout two functions to ask for values and
 * conditions. Sets and decks hand rows down to such views and write the common name. Several
 * answers depend on the time and on the team's picks, so they are as fresh as the last asking.
 */
#include "screens/economy/UIGotchaInfo.h"

#include "account/economy/GotchaDescTool.h"
#include "account/economy/GotchaLastPickTimeUpdater.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "data/tables/IconTables.h"
#include "data/tables/TextureTables.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "screens/economy/GotchaPopups.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIGotchaInfo, sprIcon, texCard, infoCost, notifier, labelNextFreePickTime, labelFormatters, switchers)
MAY_LACK(UIGotchaInfo)
METHODS(UIGotchaInfo, ShowChanceInfoPopup, OnClick)
MEMBERS(UIGotchaListElem)
MEMBERS(UIGotchaList)
MEMBERS(UIGotchaSetListElem, gotchaList, labelSetName, infoCost)
MEMBERS(UIGotchaSetList)
MEMBERS(UISpecialGotchaGroupListElem, infoOne, infoTen, labelName, texCard, rootHanging)
MEMBERS(UISpecialGotchaGroupList)

namespace {

// Null stands for no boost at `now`: BoostDesc then ends as an empty text and IsBoostable as
// false.
const GotchaBoostData* BoostOf(const GotchaData& gotcha, int64_t now) {
    return GotchaRows().FindGotchaBoostDataByGotchaIdInTime(gotcha.gotchaId, now, false);
}

}  // namespace

void UIGotchaInfo::OnRefresh() {
    // ValueOf and Holds dereference Source() without a check of their own, so this has to come
    // before AnswerLayout.
    if (!Source()) return;
    const GotchaData& gotcha = *Source();
    const int64_t now = Now();
    if (sprIcon) sprIcon->SetSprite(GotchaIconTable::Instance().GetSpriteName(gotcha.gotchaId));
    if (texCard) texCard->SetPicture(GotchaAskPopupTextureTable::Instance().GetTexture(gotcha.gotchaId));
    if (infoCost) {
        const bool costs = !gotcha.costs.empty();
        // A draw without costs hides the whole view, so the price of the draw shown before can't
        // stay visible. Of several costs, the first is shown.
        infoCost->Object().SetActive(costs);
        if (costs) infoCost->SetSource(gotcha.costs[0]);
    }
    if (notifier) {
        const auto context = std::make_shared<GotchaContext>();
        context->gotchaIds = {gotcha.gotchaId};
        notifier->SetContext(context);
    }
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    // Each refresh starts without timers; otherwise every refresh would add a timeout, perhaps for
    // a draw that is no longer shown here.
    times.Clear();
    // The timer runs for what is left of the boost: endDate 5000 at now 4200 gives 800. The
    // refresh then looks the boost up again, so that texts and conditions follow.
    if (const GotchaBoostData* boost = BoostOf(gotcha, now); boost && boost->endDate > now)
        times.SetTimeout("Timeout", TimeEventPriority::Medium, boost->endDate - now).SetOnTime([this](int64_t) {
            Refresh();
            return TimeEventOnTimeResult::KeepRunning;
        });
    const auto holds = [this](LabelFormatterConditionType condition) { return Holds(condition); };
    AnswerLayout([this](LabelFormatterValueType value) { return ValueOf(value); }, holds);
}

void UIGotchaInfo::SetNextFreePickTimeLabel(const String& text) { Write(labelNextFreePickTime, text); }
void UIGotchaInfo::ShowChanceInfoPopup() {
    if (Source() && Source()->shouldShowChanceInfo) UIGotchaChanceInfoPopup::Show(Source()->gotchaId, nullptr);
}

FormatValue UIGotchaInfo::ValueOf(LabelFormatterValueType value) const {
    using enum LabelFormatterValueType;
    const GotchaData& gotcha = *Source();
    const auto id = GotchaID(gotcha.gotchaId);
    const int64_t now = Now();
    // A function rather than a value, so the team's picks are looked up only for the two cases
    // that need them.
    const auto used = [&] { return Team().FindGotchaFreePickCnt(gotcha, now); };
    switch (value) {
        case Name:
            return GotchaDescTool::BuildName(id);
        case Desc:
            return GotchaDescTool::BuildDesc(id);
        case GuaranteeDesc:
            return GotchaDescTool::BuildGotchaGuaranteeDesc(id);
        case SubDesc:
            return GotchaDescTool::BuildSubDesc(id);
        case Tag:
            return GotchaDescTool::BuildTag(id);
        case Cost:
            return gotcha.costs.empty() ? 0 : gotcha.costs[0]->point;
        case Count:
            // The y of the range counts: (1, 10) gives 10. A draw without a range counts as 1.
            return gotcha.countRange ? gotcha.countRange->y : 1;
        case FreePickCount:
            return used();
        case FreePickMaxCount:
            return gotcha.freePickNum;
        case FreePickRemainedCount:
            // With freePickNum 5 and 2 already used, 3 remain.
            return gotcha.freePickNum - used();
        case BoostDesc:
            if (const GotchaBoostData* boost = BoostOf(gotcha, now)) return boost->desc;
            break;
        case None:
            break;
    }
    // None, a draw without a running boost and a value without a case end here, as an empty text.
    return String(Empty);
}

bool UIGotchaInfo::Holds(LabelFormatterConditionType condition) const {
    using enum LabelFormatterConditionType;
    const GotchaData& gotcha = *Source();
    const int64_t now = Now();
    switch (condition) {
        case Always:
            return true;
        case IsFreeGotcha:
            // An unlimited draw has INT32_MAX here, so it fulfils both this and
            // IsFreePickNumInfinity.
            return gotcha.freePickNum != 0;
        case IsFreePickableNow:
            return GotchaLastPickTimeUpdater::IsFreePickableNow(Team().gotchas, gotcha.gotchaId, now);
        case HasGuaranteeTable:
            return gotcha.guaranteeTable != nullptr;
        case IsFreePickNumInfinity:
            return gotcha.freePickNum == INT32_MAX;
        case IsBoostable:
            return BoostOf(gotcha, now) != nullptr;
        case IfIsOnlyFreeGotcha:
            return gotcha.isOnlyFreePick;
        case ShouldShowChanceInfo:
            return gotcha.shouldShowChanceInfo;
    }
    return false;
}

// ---- those that belong together ----

void UIGotchaSetListElem::OnRefresh() {
    // The first draw gives the name and the cost for the whole set, so an empty set has to stop
    // here.
    if (!Source() || Source()->empty()) return;
    const GotchaData& first = *(*Source())[0];
    if (gotchaList) gotchaList->SetSourceList(*Source()).Renew();
    Write(labelSetName, GotchaDescTool::BuildGotchaSetName(GotchaID(first.gotchaSetId)));
    if (infoCost && !first.costs.empty()) infoCost->SetSource(first.costs[0]);
}

// ---- a deck ----

void UISpecialGotchaGroupListElem::OnRefresh() {
    if (!Source() || !Source()->groupData) return;
    const SpecialGotchaGroupData& group = *Source()->groupData;
    const List<Ref<UIGotchaInfo>> infos = Gotchas();
    for (size_t i = 0; i < infos.size(); ++i) {
        UIGotchaInfo* info = infos[i].Get();
        if (!info) continue;
        // Views and ids are matched by position. With a single id, infoOne gets its row, while
        // infoTen gets null and is hidden; an id without a row does the same to its view.
        const GotchaData* gotcha = i < group.gotchaIds.size() ? RowOf::Gotcha(group.gotchaIds[i]) : nullptr;
        info->Object().SetActive(gotcha != nullptr);  // it would go on selling the draw of whoever hung here before
        info->SetSource(gotcha);
    }
    Write(labelName, GotchaDescTool::BuildSpecialGotchaGroupName(group.groupId));
    if (texCard && !group.gotchaIds.empty()) texCard->SetPicture(GotchaAskPopupTextureTable::Instance().GetTexture(group.gotchaIds[0]));
}

void UISpecialGotchaGroupListElem::Hang(int place) {
    if (!rootHanging) return;
    static constexpr float Heights[] = {0, 34, 10, 44};
    // The heights repeat after four places: place 5 gives 5 % 4 = 1, so 34.
    const float wanted = Heights[size_t(place) % std::size(Heights)];
    const Vec3 at = rootHanging->LocalPosition();
    // Only the difference to the height already applied is moved, so a reused element doesn't sink
    // further each time. From 34 to 10, y changes by -(10 - 34) = +24; the same place again moves
    // nothing.
    rootHanging->SetLocalPosition({at.x, at.y - (wanted - height), at.z});
    height = wanted;
}

}  // namespace game
