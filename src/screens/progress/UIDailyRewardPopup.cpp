/*
 * Shows the daily gifts week by week, hung along a string, and lets the player take today's. Init
 * fixes the opening time, by which today and the right to its gift are judged from then on. A week
 * tab runs RenewDailyRewardGensByWeek, which fills the panels and calls Hang to place them, and
 * Hang ends with LookOn for the two figures. Refresh then sets the button and, when nothing can be
 * taken, starts the countdown.
 */
#include "screens/progress/UIDailyRewardPopup.h"

#include "account/progress/DailyRewardUtil.h"
#include "account/team/RozoAndPetUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/EventRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "engine/base/Hook.h"
#include "screens/item/TouchTooltip.h"
#include "screens/parts/menu/Ways.h"
#include "screens/progress/ReceiveDailyRewardSequence.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"

namespace game {

RECORD_IN(UIDailyRewardPopup, WeekConfig, lastRewards, switcherWeek)
MEMBERS(UIDailyRewardPopup, listDailyReward, infoToday, labelRemainedNextRewardTime, switcherCanGetTodayReward, tooltipOpener, tabWeek,
        weekConfigs, companion, pet)
METHODS(UIDailyRewardPopup, OnChangeWeekTab, OnSelectedDailyReward, RequestReceiveDailyReward)

namespace {

constexpr int32_t Days = DailyRewardUtil::DaysOfWeek;

// Gives Ways a function that opens this popup, so a caller can reach it through Ways alone.
const Fills joins([] { Ways::dailyReward = [] { UIDailyRewardPopup::Show(nullptr); }; });

}  // namespace

UIDailyRewardPopup* UIDailyRewardPopup::Show(UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIDailyRewardPopup>("Ui/Popup/DailyReward/DailyRewardPopup", std::move(callback));
    if (popup) popup->Init();
    return popup;
}

void UIDailyRewardPopup::Init() {
    _openTime = Now();
    _curWeek = DailyRewardUtil::GetWeek(DailyRewardUtil::GetTodayIdx(Team(), _openTime));
    for (size_t i = 0; i < weekConfigs.size(); ++i) {
        // FindReward counts from 0, so the last day of a week is one less than the multiple: with
        // seven days, 6 for the first week and 13 for the second.
        const Ptr<RewardGenData> best = DailyRewardRows().FindReward(int32_t(i + 1) * Days - 1);
        for (const auto& panel : weekConfigs[i]->lastRewards)
            if (best) panel->SetSource(best);
        if (weekConfigs[i]->switcherWeek) weekConfigs[i]->switcherWeek->Switch(_curWeek);
    }
    companion->SetActorRaceType(RozoAndPetUtil::RozoRaceType, RozoAndPetUtil::RozoCostumeType()).Refresh();
    if (const Ptr<ActorSchema> own = RozoAndPetUtil::CreatePetActorSchema()) pet->SetActorRaceType(own->race, own->costume).Refresh();
    tabWeek->Init(_curWeek);
}

bool UIDailyRewardPopup::CanGetTodayReward() const { return DailyRewardUtil::CanGetTodayReward(Team(), _openTime); }

void UIDailyRewardPopup::OnChangeWeekTab(int32_t week) {
    // An open tooltip belongs to a gift of the week that is about to be replaced.
    tooltipOpener->HideAllTootips();
    RenewDailyRewardGensByWeek(week);
    Refresh();
}

void UIDailyRewardPopup::RenewDailyRewardGensByWeek(int32_t week) {
    const auto& all = DailyRewardRows().rewards;
    // Indices from 0, with end left out. With seven days, week 2 runs from 7 to 14; if there are
    // only 10 rewards it ends at 10 and shows three.
    const int32_t first = (week - 1) * Days, end = std::min(int32_t(all.size()), first + Days);
    _todayIdx = DailyRewardUtil::GetTodayIdx(Team(), _openTime);
    // Days up to this one count as taken, so today is left out while its gift still waits.
    const int32_t taken = CanGetTodayReward() ? _todayIdx - 1 : _todayIdx;

    List<Ptr<RewardGenData>> gifts = Empty;
    for (int32_t i = first; i < end; ++i) gifts.push_back(all[size_t(i)]);
    listDailyReward->SetSourceList(gifts).Renew();
    int32_t idx = first;
    for (UIDailyRewardListElem* elem : listDailyReward->ContElems()) {
        // Raised before use, which turns the index from 0 into a day from 1: the first panel of
        // week 2 is day 8. The params must be set before Hang, which reads the day from them.
        elem->SetParamOnly(std::make_shared<UIDailyRewardParam>(++idx, taken, _todayIdx));
        elem->Refresh();
    }
    // Today's panel is filled whichever week is shown; Hang decides whether it is seen.
    infoToday->SetSourceOnly(DailyRewardRows().FindReward(_todayIdx - 1),
                             std::make_shared<UIDailyRewardParam>(_todayIdx, taken, _todayIdx));
    infoToday->Refresh();
    Hang();
}

/// The string sags, today's gift needs the room of several, and the last of a week is larger than the rest.
void UIDailyRewardPopup::Hang() {
    constexpr float Left = 78, Right = 1250, Room = 112, RoomOfLast = 172, RoomOfToday = 396;
    const auto hang = [](GameObject& gift, float x) {
        // The sag is a parabola: nothing at x = -10 and x = 1290, and deepest in the middle, where
        // x = 640 gives 100 * 0.5 * 0.5 = 25. Subtracting 640 makes the middle the origin.
        const float along = (x + 10) / 1300;
        gift.SetLocalPosition({x - 640, 360 - 96 - 100 * along * (1 - along), 0});
    };
    const auto gifts = listDailyReward->ContElems();
    const auto roomOf = [this](const UIDailyRewardListElem& gift) {
        const int32_t idx = gift.GetParamAs<UIDailyRewardParam>()->idx;
        return idx == _todayIdx ? RoomOfToday : idx % Days == 0 ? RoomOfLast : Room;
    };
    float spare = Right - Left;
    // What the gifts leave over is shared out evenly. Seven gifts with today's and the week's last
    // among them need 5 * 112 + 172 + 396 = 1128 of 1172, so each gets 44 / 7 more.
    for (const auto* gift : gifts) spare -= roomOf(*gift);

    // Stays off unless today's gift is in the shown week; there it takes the place of the small
    // panel, which is hidden.
    infoToday->Object().SetActive(false);
    float x = Left, today = 0;
    for (UIDailyRewardListElem* gift : gifts) {
        const float room = roomOf(*gift) + spare / float(gifts.size());
        const bool isToday = gift->GetParamAs<UIDailyRewardParam>()->idx == _todayIdx;
        gift->Object().SetActive(!isToday);
        if (isToday) infoToday->Object().SetActive(true);
        if (isToday) today = x + room / 2;
        hang(isToday ? infoToday->Object() : gift->Object(), x + room / 2);
        x += room;
    }
    // Still 0 when today isn't in this week. A real position can't be 0, as the gifts begin at
    // Left.
    LookOn(today);
}

/// The companion and the pet stand where nothing hangs before them.
void UIDailyRewardPopup::LookOn(float today) {
    constexpr float Sides[] = {210, 1130, 740, 470}, Reach = 270;
    const auto free = [today](float side) { return today == 0 || std::abs(today - side) > Reach; };
    const auto place = [](UIModelViewer& viewer, float x) {
        const Vec3 at = viewer.Object().LocalPosition();
        viewer.Object().SetLocalPosition({x - 640, at.y, at.z});
        viewer.RotateModel(x < 640 ? 16.0f : -24.0f, true);
    };
    // Sides are tried in order of preference, and the second search starts after the first find so
    // the two never share one. With today at 634 they stand at 210 and 1130; at 279 the side 210
    // is covered, so they take 1130 and 740. Both results are dereferenced untested, so a change
    // to the widths in Hang or to Sides and Reach must leave two sides free for each position of
    // today's gift.
    const float* first = std::ranges::find_if(Sides, free);
    const float* second = std::find_if(first + 1, std::end(Sides), free);
    place(*companion, *first);
    place(*pet, *second);
}

void UIDailyRewardPopup::Refresh() {
    switcherCanGetTodayReward->Switch(CanGetTodayReward());
    // Drops the countdown of an earlier call, since each change of week comes through here.
    TimeEventSystem::Attach(Object()).Clear();
    if (!CanGetTodayReward()) CountDown();
}

void UIDailyRewardPopup::CountDown() {
    // A copy, so neither the call below nor the increment changes the team's own count.
    int32_t next = Team().dailyRewardCnt;
    DailyRewardRows().InvalidateDailyRewardCnt(next);
    ++next;
    const auto tellItIsHere = [this, next] {
        labelRemainedNextRewardTime->SetText(Localizer::LTFormat("code.uidailyrewardpopup.2", next));
    };
    // The wait is measured from when the last gift was taken to the end of that plan period, and
    // against the present time, not the opening time.
    const int64_t end = PlanSchemaUtil::GetLastTimeRangeOfPlan(DailyRewardRows().dailyRewardPlan.get(), Team().dailyRewardTime).end;
    const int64_t left = end - Now();
    if (left <= 0) return tellItIsHere();  // the page has stayed open, and another week was looked at since
    TimeEventSystem::Attach(Object())
        .SetTimeout("EventGotchaRemainedTime", TimeEventPriority::Medium, left)
        .SetOnUpdate([this, next](int64_t remaining) {
        labelRemainedNextRewardTime->SetText(
            Localizer::LTFormat("code.uidailyrewardpopup.1", TimeFormatter::GetRemainTimeString(remaining), next));
    }).SetOnTime([tellItIsHere](int64_t) {
        tellItIsHere();
        return TimeEventOnTimeResult::StopRunning;
    });
}

void UIDailyRewardPopup::OnSelectedDailyReward(UIDailyRewardListElem& elem) { tooltipOpener->ShowRewardGenInfoTooltip(*elem.RewardInfo()); }

void UIDailyRewardPopup::RequestReceiveDailyReward() {
    // The result isn't looked at: either way the panels are filled again before the button, from
    // what the team holds now.
    ReceiveDailyRewardSequence::Run({this, [this](bool) {
        RenewDailyRewardGensByWeek(_curWeek);
        Refresh();
    }});
}

}  // namespace game
