/*
 * Runs the office screen, where heroes are lent to slots and their pay is collected. The screen
 * sets up the background and picks a page by tab; the slot page draws itself from the session's
 * raid record, asks the server to enter the office, and draws again once the answer has updated
 * that record. Lending and pay go the same way: ask the server, change the raid record in the
 * answer, then RefreshAll. RefreshInfo also sets up the countdown to the office reset, which must
 * be cleared on leaving because its callbacks use the page by plain pointer.
 */
#include "screens/office/RaidOfficeView.h"

#include "account/hero/ActorSchemaUtil.h"
#include "account/modes/RaidOfficeDeals.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/ItemTypeUtil.h"
#include "data/Keeper.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "engine/object/Members.h"
#include "engine/scenery/PlaceView.h"
#include "engine/ui/UIProgressBar.h"
#include "screens/parts/hero/UIActorSelectionPopup.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "server/ApplyAnswer.h"
#include "server/AskServer.h"
#include "server/requests/RaidRequests.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/GameResourceDescTool.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UINpcSpeech.h"

namespace game {

MEMBERS(RaidOfficeView, tabMenu)
METHODS(RaidOfficeView, OnClickModel)
MEMBERS(UIRaidOfficeSlotListElem, actorInfo, notifier, labelFormatters, switchers)
MEMBERS(UIRaidOfficeSlotList)
MEMBERS(RaidOfficeViewContextSlot, labelHunterLevel, labelHunterExp, labelAssignedCount, labelResetTime, labelGold, barHunterExp,
        switcherCanGetReward, officeSlotList, npcSpeech)
METHODS(RaidOfficeViewContextSlot, OnGetReward, OnSelectedRaidOfficeSlotListElem)

namespace {

const Screen<RaidOfficeView> screen({.title = "code.uitopbar.35", .keepsLines = true});

// Needs a team that has a raid, since the pointer is dereferenced at once. The reference leads
// into the session's own record, so what an answer writes through it is seen by the next refresh.
RaidSchema& Raid() { return *Team().GetRaid(); }

// A slot the raid has no record of gives the empty text, so callers need not check for null.
String ActorIn(int32_t slotId) {
    const Ptr<RaidOfficeSlotSchema> slot = Raid().FindOfficeSlot(slotId);
    return slot ? slot->actorId : String(Empty);
}

}  // namespace

// ---- the room ----

void RaidOfficeView::OnStartup() {
    // The callback captures nothing of the view, so it can run whether or not the view still
    // exists. Old actors are cleared before the keeper is created, or the keeper would go with
    // them.
    ViewBackgroundManager::Instance().ChangeBackground("RaidOffice", [] {
        ViewBackgroundManager& stage = ViewBackgroundManager::Instance();
        stage.ClearActors();
        if (stage.Current())
            if (PlaceView* place = stage.Current()->Object().Get<PlaceView>()) place->Show("stage-watch");
        const auto keeper = std::make_shared<ActorSchema>();
        keeper->race = Keeper::Ledga;
        stage.CreateActor(0, keeper, false, TeamFlagType::None, int32_t(EquipPresetIdx::Default));
    });
    if (tabMenu) tabMenu->Init(Param()->startupMode);
}
void RaidOfficeView::OnCleanup() {
    // The open tab is written back to the param, so a later OnStartup with the same param begins
    // there instead of on the first default.
    if (tabMenu) Param()->startupMode = tabMenu->Source();
    ViewBackgroundManager::Leave();
}
void RaidOfficeView::OnClickModel() { ViewBackgroundManager::Instance().PlayGesture(Keeper::Ledga); }

// ---- a place in the book ----

void UIRaidOfficeSlotListElem::OnRefresh() {
    const Value slot = Source();
    if (!slot) return;
    // Two lookups: slot to actor id in the raid record, then id to hero in the team. If either
    // finds nothing, hero is null and the row counts as not assigned.
    const Ptr<ActorSchema> hero = Team().FindActor(ActorIn(slot->slotId));
    if (actorInfo && hero) actorInfo->SetSource(hero, UIActorInfoParam::Own(int32_t(EquipPresetIdx::Raid)));
    if (notifier) {
        const auto about = std::make_shared<RaidOfficeSlotContext>();
        about->slotIds = {slot->slotId};
        notifier->SetContext(about);
    }
    const bool isOpen = RaidOfficeDeals::IsOpen(Raid(), *slot);
    using Holds = LabelFormatterConditionType;
    // Being open and being assigned are judged apart. An open slot without a hero says yes to
    // Always, IsNotLocked and IsNotAssigned, and no to IsLocked and IsAssigned.
    const auto holds = [&](Holds condition) {
        switch (condition) {
            case Holds::Always:
                return true;
            case Holds::IsLocked:
                return !isOpen;
            case Holds::IsNotLocked:
                return isOpen;
            case Holds::IsAssigned:
                return hero != nullptr;
            case Holds::IsNotAssigned:
                return !hero;
        }
        return false;
    };
    const auto valueOf = [&](LabelFormatterValueType value) -> FormatValue {
        if (value == LabelFormatterValueType::ReqHunterLv) return slot->reqHunterLv;
        return String();
    };
    AnswerLayout(valueOf, holds);
}

// ---- the page ----

void RaidOfficeViewContextSlot::OnEnter() {
    // Draws what the session already knows, so the page has content while the request is under
    // way; the answer then draws it again.
    RefreshAll();
    RequestEnterRaidOffice();
    if (npcSpeech) npcSpeech->Begin(Localizer::LT("URaidOfficeView_NpcSpeech.Lb"));
}
// The countdown's callbacks hold a plain this, so they must not stay behind once the page is left.
void RaidOfficeViewContextSlot::OnExit() { TimeEventSystem::Attach(Object()).Clear(); }

void RaidOfficeViewContextSlot::RequestEnterRaidOffice() {
    AskServer<GameRequest::EnterRaidOffice>({}, [self = Ref<RaidOfficeViewContextSlot>(this)](const auto& answer) {
        // The raid record belongs to the session, so it is updated even if the page has gone; only
        // the redraw depends on self.
        Raid().lastOfficeResetTime = answer.lastOfficeResetTime;
        Raid().lastOfficeSlotNum = answer.lastOfficeSlotNum;
        // CountHired is an argument, so it has looked at the team before ApplyAnswer starts its
        // work.
        ApplyAnswer(answer, RaidOfficeDeals::CountHired(Team(), answer.actors));
        if (self) self->RefreshAll();
    });
}

void RaidOfficeViewContextSlot::RefreshAll() {
    RefreshInfo();
    if (officeSlotList) officeSlotList->SetSourceList(ArenaRows().raidOfficeSlotDatas).Renew();
}

void RaidOfficeViewContextSlot::RefreshInfo() {
    const RaidSchema& raid = Raid();
    const bool isAtTop = raid.hunterLv >= ArenaRows().maxHunterLv;
    // At least 1, because the bar divides by it. With 30 of 120 the label reads "30/120" and the
    // bar stands at 0.25; a calculated need of 0 would become 1. At the top level the bar is full
    // whatever the experience is.
    const int32_t needed = std::max(1, ArenaRows().CalcMaxHunterExp(raid.hunterLv));
    Write(labelHunterLevel, Format("{0}", raid.hunterLv));
    Write(labelHunterExp, isAtTop ? String("MAX") : Format("{0}/{1}", raid.hunterExp, needed));
    if (barHunterExp) barHunterExp->Set(isAtTop ? 1 : float(raid.hunterExp) / float(needed));
    Write(labelAssignedCount, Format("{0}/{1}", RaidOfficeDeals::CountLent(raid), RaidOfficeDeals::CountOpen(raid)));
    // One reading of the clock serves both the reward switch and the gold, so they cannot disagree
    // when a reset falls between them.
    const int64_t now = Now();
    Switch(switcherCanGetReward, raid.CanGetOfficeReward(now));
    Write(labelGold, GameResourceDescTool::Point(RaidOfficeDeals::Pay(raid, now)));
    WaitForPay();
}

/// The book is closed once a day, also while one looks at it.
void RaidOfficeViewContextSlot::WaitForPay() {
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    // RefreshInfo comes through here each time, so the plan from the former refresh is dropped and
    // only one countdown runs.
    times.Clear();
    times.SetPlanStartTime("reset", TimeEventPriority::VeryHigh, ArenaRows().raidOfficeResetPlan)
        .SetOnUpdate([this](int64_t remaining) {
        Write(labelResetTime, Localizer::LTFormat("code.raidofficeview.2", TimeFormatter::GetRemainTimeString(remaining)));
    }).SetOnTime([this](int64_t) {
        // This plan ends here. The answer leads through RefreshAll and RefreshInfo back to
        // WaitForPay, which sets up the next one.
        RequestEnterRaidOffice();
        return TimeEventOnTimeResult::StopRunning;
    });
}

// ---- lending ----

void RaidOfficeViewContextSlot::OnSelectedRaidOfficeSlotListElem(UIRaidOfficeSlotListElem& elem) {
    const auto slot = elem.Source();
    if (!slot || !RaidOfficeDeals::IsOpen(Raid(), *slot)) return;
    const String current = ActorIn(slot->slotId);
    UIActorSelectionPopup::ShowParam param;
    param.type = UIActorSelectionPopup::Type::RaidOffice;
    param.canBeNone = true;
    param.curActorId = current;
    param.equipPresetIdx = int32_t(EquipPresetIdx::Raid);
    // Marks heroes who have a place in another slot, but not the one already in this slot. Lend
    // deals with a marked hero who is picked all the same.
    param.assignedStateDelegate = [current](const Ptr<ActorSchema>& hero) {
        return hero->_id != current && Raid().FindOfficeSlotByActorId(hero->_id.View());
    };
    // The popup may outlast the page, hence the Ref and the copied ids. Picking nobody becomes
    // NullObjectId, and picking the hero who is already there sends nothing.
    param.selectCallback = [self = Ref<RaidOfficeViewContextSlot>(this), id = slot->slotId, current](const Ptr<ActorSchema>& hero,
                                                                                                     const String&) {
        const String chosen = hero ? hero->_id : String(Global::NullObjectId);
        if (self && chosen != current) self->Lend(id, chosen);
        return true;
    };
    UIActorSelectionPopup::Show(std::move(param), nullptr);
}

/// Who is in another place leaves it first.
void RaidOfficeViewContextSlot::Lend(int32_t slotId, const String& actorId) {
    // One request changes one slot, so a move takes two. To bring a hero from slot 2 to slot 5,
    // the first call sends slot 2 with NullObjectId; its answer calls Lend again, which now finds
    // no other slot and sends slot 5 with the hero.
    const Ptr<RaidOfficeSlotSchema> other = Raid().FindOfficeSlotByActorId(actorId.View());
    const int32_t now = other ? other->slotId : slotId;
    // The conditional makes a new String in both cases, and the reference keeps it alive to the
    // end of the method. The lambda takes its own copy for the answer.
    const String& sent = other ? String(Global::NullObjectId) : actorId;
    AskServer<GameRequest::AssignActorToRaidOfficeSlot>(
        {now, sent}, [self = Ref<RaidOfficeViewContextSlot>(this), now, sent, slotId, actorId](const auto&) {
        Raid().AssignActorToOfficeSlot(now, sent);
        if (!self) return;
        // The two differ only after the first half of a move, so the page is redrawn once, when
        // the hero has arrived.
        if (sent != actorId) self->Lend(slotId, actorId);
        else self->RefreshAll();
    });
}

void RaidOfficeViewContextSlot::OnGetReward() {
    // Judged by the local record first, so no request goes out while nothing is due.
    if (!Raid().CanGetOfficeReward(Now())) return UIAlert::Refuse("code.raidofficeview.1");
    AskServer<GameRequest::GetRaidOfficeReward>({}, [self = Ref<RaidOfficeViewContextSlot>(this)](const auto& answer) {
        // An answer that was not applied ends here, with neither popup nor redraw. The popup does
        // not need the page, so it comes before the check of self.
        if (!ApplyAnswer(answer, RaidOfficeDeals::TakePay(Raid())).isApplied) return;
        UIRewardPopupUtil::ShowRewardPopupsInSequence(answer.rewards, nullptr);
        if (self) self->RefreshAll();
    });
}

}  // namespace game
