/*
 * Runs the page for a single kettle, from choosing the recipe and seating those who stir to
 * lighting the fire and finishing at once. Init has to come first, since it sets the slot by which
 * everything else finds its kettle; Exit takes off the listener and the timers again. The page
 * keeps no copy of the kettle: popups and sequences change the team's data, and their callbacks
 * then redraw from it, mostly through RenewForCraftMode. While the kettle boils, a timer moves the
 * bar and calls the same redraw when it runs out.
 */
#include "screens/inn/InnViewContextModeCraft.h"

#include <algorithm>

#include "account/economy/AccountChanges.h"
#include "account/economy/GameResourceDataUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "screens/inn/AlchemyPopups.h"
#include "screens/inn/AlchemySequences.h"
#include "screens/inn/InnViewContextAlchemy.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/item/CostList.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UIBlockerManager.h"

namespace game {

MEMBERS(InnViewContextModeCraft, listActorSlots, infoAlchemyRecipe, barProgress, labelTotalAmount, labelAmountBonus, labelAmountBonusDesc,
        labelCostPoint, labelProgressInfo, listCosts, switcherSlotIsNull, switcherHasAmountBonus, switcherIsBeforeCraft, switcherCanStart,
        switcherCanDoBetter, switcherHasAnybody)
METHODS(InnViewContextModeCraft, SelectRecipe, OnSelectedActorSlot, AutoSlotAssign, AllSlotEmpty, OnSelectedCostMaterial, StartAlchemy,
        ImmediateComplete)

namespace {

using Phase = KettleState::Phase;

}  // namespace

// Looked up at each call, so it shows what the last request has changed. It can be null, which
// callers have to check unless the phase already rules it out.
Ptr<AlchemySchema> InnViewContextModeCraft::Kettle() const { return Team().FindAlchemySchema(_slotIdx); }
KettleState InnViewContextModeCraft::State() const { return AlchemyDeals::StateOf(Team(), _slotIdx, Now()); }

// ---- coming and going ----

void InnViewContextModeCraft::Init(InnViewContextAlchemy& tab, int32_t slotIdx) {
    _tab = &tab;
    _slotIdx = slotIdx;
    // The material remembered from an earlier visit is taken out, so it is used once; -1 means
    // none.
    _selectedMaterial = std::exchange(tab.Param()->alchemyContextParam.startupMaterialItemType, -1);
    RenewForCraftMode();
    // Init may run again without an Exit between. Removing first keeps the listener from being
    // there twice.
    AccountChanges::Instance().Told.RemoveAllOf(this);
    AccountChanges::Instance().Told.Add(this, [this](uint32_t parts) {  // letters that are opened above it bring things
        // A change of nothing but Seen is ignored. If it comes together with another part, the
        // values differ and the costs are renewed.
        if (parts != uint32_t(AccountPart::Seen)) RenewCostList();
    });
}
void InnViewContextModeCraft::Exit() {
    AccountChanges::Instance().Told.RemoveAllOf(this);
    // The timer's callbacks use this page, so none may be left running after it is closed.
    TimeEventSystem::Attach(Object()).Clear();
}

void InnViewContextModeCraft::RememberForTheWayBack() {
    const Ptr<AlchemySchema> kettle = Kettle();
    if (!kettle || !_tab || !_tab->Param()) return;
    InnViewParam::AlchemyContextParam& back = _tab->Param()->alchemyContextParam;
    back.startupAlchemyGameResourceType = kettle->gameResourceType;
    back.startupAlchemyItemType = kettle->itemType;
    back.startupSlotIdx = _slotIdx;
    // Init takes this out again when the player returns, so the way to the material he was after
    // isn't lost.
    back.startupMaterialItemType = _selectedMaterial;
}

// ---- how it stands ----

void InnViewContextModeCraft::RenewForCraftMode() {
    // The state is taken once, so both switches show the same moment even if a batch ends
    // meanwhile.
    const KettleState state = State();
    // Also reached when the timer runs out or the brew is finished at once. The kettles are shown
    // instead, and nothing below is drawn.
    if (state.phase == Phase::Done) {  // nothing is left to do here
        UIAlert::Tell("code.innviewcontextmodecraft.9");
        if (_tab) _tab->ShowKettles();
        return;
    }
    Switch(switcherSlotIsNull, state.phase == Phase::Empty);
    Switch(switcherIsBeforeCraft, state.phase == Phase::Idle);
    if (infoAlchemyRecipe) infoAlchemyRecipe->SetSource(AlchemyData());
    RenewSlotList();
    RenewCostList();
    RefreshAmountInfo();
    SetTimeEventSystem();
}

void InnViewContextModeCraft::RenewSlotList() {
    if (!listActorSlots) return;
    // Without a recipe the empty list is still set, which clears the places of the one before.
    List<Ptr<UIAlchemyActorSlotInfoSource>> places = Empty;
    if (const game::AlchemyData* recipe = AlchemyData())
        for (const auto& place : recipe->slots)
            places.push_back(std::make_shared<UIAlchemyActorSlotInfoSource>(
                UIAlchemyActorSlotInfoSource{place->x, place->y, Team().GetAlchemySlotActorId(_slotIdx, place->x)}));
    listActorSlots->SetSourceList(places).Renew();
}

void InnViewContextModeCraft::RenewCostList() {
    const game::AlchemyData* recipe = AlchemyData();
    if (!recipe) return;
    // Costs are for one batch, the same number that StartAlchemy sends. Things go into the list
    // and gold onto its own label.
    const GameResources costs = AlchemyDeals::GetCosts(*recipe, 1);
    ListCosts(listCosts, GameResourceDataUtil::GetItemCostsToGameResource(costs));
    WriteGoldCostOrFree(labelCostPoint, costs);
    RefreshStart();
}

/// Buttons that are missing can be bought at a touch; what it boils and who stirs has to be there.
void InnViewContextModeCraft::RefreshStart() {
    const game::AlchemyData* recipe = AlchemyData();
    const GameResources things =
        recipe ? GameResourceDataUtil::GetItemCostsToGameResource(AlchemyDeals::GetCosts(*recipe, 1)) : GameResources(Empty);
    // Only things are weighed here, not the gold. Without a recipe there are none to weigh, and
    // the answer rests on ToStart.
    Switch(switcherCanStart,
           !AlchemyDeals::ToStart(Team(), _slotIdx, 1, Now()) && GameResourceDataUtil::CanPayCosts(things, Team(), Now()));
    // Lights up only if the automatic choice would raise the bonus, the same test by which
    // AutoSlotAssign refuses.
    Switch(switcherCanDoBetter, recipe && IsBetter(AlchemyDeals::ChooseActors(Team(), _slotIdx)));
    // Emptying the seats would change something exactly when somebody sits there.
    Switch(switcherHasAnybody, Changes(EmptySeats()));
}

void InnViewContextModeCraft::RefreshAmountInfo() {
    const game::AlchemyData* recipe = AlchemyData();
    if (!recipe) return;
    const int32_t bonus = AlchemyDeals::GetBonus(Team(), _slotIdx, Now()), amount = AlchemyDeals::GetAmount(*recipe, bonus);
    Write(labelTotalAmount, Format("×{0:N0}", amount));
    // With a maximum of 50, a bonus of 50 reads 50% (MAX) and one of 49 reads 49%.
    Write(labelAmountBonus, Format(bonus >= recipe->maxAmountBonusRate ? "{0}% (MAX)" : "{0}%", bonus));
    // What the bonus adds in pieces: 12 with it and 10 without give 2. The switch goes by this
    // number and not by the percentage, so a bonus that adds no piece isn't shown as one.
    const int32_t more = amount - AlchemyDeals::GetAmount(*recipe, 0);
    Write(labelAmountBonusDesc, Localizer::LTFormat("code.innviewcontextmodecraft.13", more));
    Switch(switcherHasAmountBonus, more > 0);
    RefreshStart();
}

void InnViewContextModeCraft::SetTimeEventSystem() {
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    // Cleared before the phase is looked at, so no old countdown goes on when the kettle no longer
    // boils.
    times.Clear();
    const KettleState state = State();
    if (barProgress) barProgress->Set(state.share);
    if (state.phase != Phase::Boiling) return;
    // `after` is the time of the batches behind the current one. With 1680 left in all, 480 of it
    // for this batch and a craftTime of 600, it is 1200: the bar stands at 1 - 480 / 600 = 0.2 and
    // the label counts 480 + 1200 = 1680. The lower bound of 1 keeps a craftTime of zero from
    // dividing by zero.
    const int64_t after = state.left - state.batchLeft, whole = std::max<int64_t>(1, AlchemyData()->craftTime);
    // The numbers are copied as they are now and stay fixed while the timer runs. The next redraw
    // takes new ones.
    const auto count = [this, after, whole, ready = state.ready, batches = Kettle()->tryCnt](int64_t left) {
        if (barProgress) barProgress->Set(float(1 - double(left) / double(whole)));
        Write(labelProgressInfo,
              ready > 0 ? Localizer::LTFormat("code.innviewcontextmodecraft.4", ready)
                        : Localizer::LTFormat("code.innviewcontextmodecraft.1", batches, TimeFormatter::GetRemainTimeString(left + after)));
    };
    // Drawn once at once, so the label doesn't wait for the timer's first update.
    count(state.batchLeft);
    times.SetTimeout("CurCraftProgressInfo", TimeEventPriority::VeryHigh, state.UntilDone()).SetOnUpdate(count).SetOnTime([this](int64_t) {
        // If the kettle still boils, the redraw sets up a new timer, so this one is told to stop.
        RenewForCraftMode();
        return TimeEventOnTimeResult::StopRunning;
    });
}

// ---- what it shall brew, and who stirs ----

void InnViewContextModeCraft::SelectRecipe() {
    // A recipe that the player came for is offered to the popup. It is dropped once he has chosen,
    // even if the page has been hidden by then, so it isn't offered again.
    const InnViewParam* visit = _tab ? _tab->Param() : nullptr;
    UIAlchemyRecipePopup::Show(_slotIdx, [self = Ref<InnViewContextModeCraft>(this)](UIPopupResult result) {
        if (!self || result != UIPopupResult::Yes) return;
        if (self->_tab && self->_tab->Param()) self->_tab->Param()->alchemyContextParam.wanted = nullptr;  // he has chosen
        if (self->Object().IsActive()) self->RenewForCraftMode();
    }, visit ? visit->alchemyContextParam.wanted : nullptr);
}

void InnViewContextModeCraft::OnSelectedActorSlot(UIAlchemyActorSlotListElem& elem) {
    // Places belong to a recipe, so one has to be chosen first, and nobody changes seats while it
    // boils.
    if (!AlchemyData()) return UIAlert::Refuse("code.innviewcontextmodecraft.10");
    if (State().phase == Phase::Boiling) return UIAlert::Refuse("code.innviewcontextmodecraft.11");
    UIAlchemyActorSlotPopup::Show(_slotIdx, elem.Source()->idx, {this, [this](bool isDone) {
        // The page may have been left while the popup was open. A new hero changes only the seats
        // and the amount, so the costs aren't listed again.
        if (!isDone || !Object().IsActive()) return;
        RenewSlotList();
        RefreshAmountInfo();
    }});
}

void InnViewContextModeCraft::AutoSlotAssign() {
    const List<AlchemyDeals::Seat> seats = AlchemyDeals::ChooseActors(Team(), _slotIdx);
    if (seats.empty()) return UIAlert::Refuse("code.innviewcontextmodecraft.12");
    // A choice that is merely as good is refused too, which spares requests that would bring
    // nothing.
    if (!IsBetter(seats)) return UIAlert::Refuse("code.innviewcontextmodecraft.14");
    ChangeActors(seats, 0);
}
void InnViewContextModeCraft::AllSlotEmpty() {
    const List<AlchemyDeals::Seat> seats = EmptySeats();
    if (!Changes(seats)) return UIAlert::Refuse("code.innviewcontextmodecraft.15");
    ChangeActors(seats, 0);
}

// A plan that puts nobody on each of the kettle's places. Without a kettle it is empty, which
// Changes takes for no change.
List<AlchemyDeals::Seat> InnViewContextModeCraft::EmptySeats() const {
    List<AlchemyDeals::Seat> seats = Empty;
    if (const Ptr<AlchemySchema> kettle = Kettle())
        for (const auto& place : kettle->slots) seats.push_back({place->idx, NilId});
    return seats;
}
bool InnViewContextModeCraft::IsTaken(const AlchemyDeals::Seat& seat) const {
    return Team().GetAlchemySlotActorId(_slotIdx, seat.actorSlotIdx) == seat.actorId;
}
bool InnViewContextModeCraft::Changes(const List<AlchemyDeals::Seat>& seats) const {
    // An empty plan changes nothing, since all_of holds for an empty list.
    return !std::ranges::all_of(seats, [this](const auto& seat) { return IsTaken(seat); });
}
bool InnViewContextModeCraft::IsBetter(const List<AlchemyDeals::Seat>& seats) const {
    // Adds up what each hero brings by grade and awakening; a seat whose hero isn't found adds
    // nothing. The sum has to be greater than the present bonus: 10 + 15 = 25 beats 20, but not
    // 25.
    int32_t bonus = 0;
    for (const auto& seat : seats)
        if (const Ptr<ActorSchema> hero = Team().FindActor(seat.actorId))
            bonus += ItemRows().FindAlchemyAmountBonus(hero->grade, hero->awkLevel);
    return bonus > AlchemyDeals::GetBonus(Team(), _slotIdx, Now());
}

/// One after the other: a refused one doesn't keep the rest from their places.
void InnViewContextModeCraft::ChangeActors(const List<AlchemyDeals::Seat>& seats, size_t next) {
    while (next < seats.size() && IsTaken(seats[next])) ++next;
    // Seats that already hold the right hero have been skipped without a request. At the end of
    // the plan the hold is released and the page redrawn once, not after each seat.
    if (next >= seats.size()) {
        UIBlockerManager::ReleaseFor(*this);
        RenewSlotList();
        RefreshAmountInfo();
        return;
    }
    // Held until the last seat is done, so the player can't change anything while the plan is
    // being worked through.
    UIBlockerManager::HoldFor(*this);
    // The answer comes after this call has returned, so the plan is copied into the callback.
    // Going on with next + 1 whatever the result means that a refused seat isn't tried again and
    // the chain comes to an end.
    ChangeAlchemyActorSlotSequence::Run(_slotIdx, seats[next].actorSlotIdx, seats[next].actorId, false,
                                        {this, [this, seats, next](bool) { ChangeActors(seats, next + 1); }});
}

void InnViewContextModeCraft::OnSelectedCostMaterial(UIGameResourceListElem& elem) {
    // Noted before the popup opens, because the player may leave for another view from there.
    // Costs that aren't items leave the earlier choice as it was.
    if (elem.Source()->item) _selectedMaterial = elem.Source()->item->type;
    UIGameResourceLocationInfoPopup::Show(elem.Source(), InnView::GoForThings, [self = Ref<InnViewContextModeCraft>(this)](UIPopupResult) {
        if (self && self->Object().IsActive()) self->RenewCostList();  // some of it can be had on the spot
    });
}

// ---- the fire ----

void InnViewContextModeCraft::StartAlchemy() {
    const auto unit = std::make_shared<GameRequest::StartAlchemy::RequestUnit>();
    unit->slotIdx = _slotIdx;
    unit->tryCnt = 1;
    // Leaves a note in the inn's parameters that the popup about where to find things is wanted.
    // The tab may be gone by the time it is called, hence the checks.
    const auto goes = [self = Ref<InnViewContextModeCraft>(this)] {
        if (self && self->_tab && self->_tab->Param()) self->_tab->Param()->alchemyContextParam.showGameResourceLocationInfoPopup = true;
    };
    StartAlchemySequence::Run({unit}, true, goes, {this, [this](bool isLit) {
        // A fire that wasn't lit leaves the page as it is. Once it burns there must be a recipe,
        // so AlchemyData() can be used below without a check.
        if (!isLit || !Object().IsActive()) return;
        UISoundTable::PlaySound(UISoundType::InnAlchemyStart);
        UIAlchemyAlert::Show(*AlchemyData());
        RenewForCraftMode();
    }});
}

void InnViewContextModeCraft::ImmediateComplete() {
    UIAlchemyImmediatePopup::Show(_slotIdx, [self = Ref<InnViewContextModeCraft>(this)](UIPopupResult result) {
        // Only Yes changes the kettle. If it is done then, the redraw leads back to the kettles.
        if (self && self->Object().IsActive() && result == UIPopupResult::Yes) self->RenewForCraftMode();
    });
}

}  // namespace game
