/*
 * Runs the screen where the player puts squads together: who stands where, who leads and whom each
 * hero goes for. Cards, tabs, popups and touches on the stage turn into calls to `editor`, which
 * holds the squads and answers a refused change with a text key; the view then redraws itself from
 * the editor. `selected` ties the cards, the figures on the stage and the popups together. Begin
 * must have run before the player's input means anything, which `isInited` records. Changes are
 * saved in a pause after the last touch, and when the player leaves or goes on to another screen.
 */
#include "screens/team/SquadView.h"

#include <algorithm>
#include <utility>

#include "account/hero/ActorDescTool.h"
#include "account/modes/SurvivalPvpDeals.h"
#include "account/team/Session.h"
#include "account/team/SquadDescTool.h"
#include "account/team/SquadSchemaUtil.h"
#include "core/TimeUtil.h"
#include "data/TimeEventSystem.h"
#include "data/tables/SoundTables.h"
#include "engine/input/DoubleClick.h"
#include "engine/object/MayLack.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISystem.h"
#include "screens/parts/hero/UIActorInfoDetailPopup.h"
#include "screens/parts/team/UISquadInfo.h"
#include "screens/team/SquadTacticsBalloonWidget.h"
#include "screens/team/SquadUtil.h"
#include "screens/team/UISquadSlotAiSetupPopup.h"
#include "server/GameClient.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "ui/AskPlayer.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UIFollowTarget.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(SquadView, crown, listSquadActor, listBreakIntoActors, infoSelectedActor, infoSquad, actorDetailPopup, labelTitle,
        labelSquadConstraintDesc, labelUsedSquadDesc, labelAway, labelTargetTacticsDesc, listTargetTactics, tabDefAtkType, tabSquads,
        switcherByDefSquadIdx, switcherShowDefAtkTab, switcherIsFlagPvpSquad, switcherIsDefSquad, switcherIsSelectedDefSquad,
        switcherHasBreakIntoSlots, switcherEmptySquad, switcherIsUnfinished, switcherSelectedActorInfo, switcherHasAnyUsedActorInSquad,
        switcherIsExpeditionSquad, switcherUnsetControlActor, switcherIsControlActor, switcherVisibleActorDetailPopup, switcherCanChange,
        switcherCanFill, switcherHasRoom, switcherHasNextSquad, switcherIsOnStage, switcherLeavesOutReserves)
MAY_LACK(SquadView, listTargetTactics)
MEMBERS(FlagPvpSquadView)
MEMBERS(UISquadTabs)
METHODS(SquadView, OnChangeSquadIdx, OnChangeDefAtkType, OnSetDefSquadIdx, OnSelectedSquadActor, OnUnselectedSquadActor,
        ShowActorSelectionPopup, OnRemoveSelectedSquadActor, SetAutoAssignSquad, SetControlActor, UnsetControlActor,
        OnSelectedTargetTacticsListElem, SetTactics, DoAutoAiSetup, ShowSelectedActorDetailPopup, HideSelectedActorDetailPopup,
        OpenNextSquad, Done)

namespace {

using enum SquadType;

const Screen<SquadView> screen({.title = "code.uitopbar.3", .music = SoundCategory::None, .hasPurses = false});
const Screen<FlagPvpSquadView> leagueScreen({.title = "code.uitopbar.3.stage", .music = SoundCategory::None, .hasPurses = false});

// An empty place on the lists holds a hero with no id rather than null, so both have to count as
// nobody.
bool IsBlank(const Ptr<ActorSchema>& hero) { return !hero || hero->_id == NilId; }

// Empty words hide the whole label, and a layout without the label is accepted.
void Say(const Ref<UILabel>& label, const String& words) {
    if (!label) return;
    label->Object().SetActive(!words.empty());
    label->SetText(words);
}

}  // namespace

// ---- coming and going ----

void SquadView::ResetPrivateVariables() {
    // With `refusals` back at 0, the first failed try to leave is turned down again instead of
    // leading to the question.
    editor.End();
    selected = nullptr;
    refusals = 0;
    pause.End();
    isInited = false;
}

void SquadView::OnStartup() {
    // The background may arrive after the view has gone or stopped, hence both tests before
    // anything is touched.
    ViewBackgroundManager::Instance().ChangeBackground("Squad", [self = Ref<SquadView>(this)] {
        if (self && self->IsStarted()) self->Begin();
    });
}

void SquadView::Begin() {
    const int32_t first = Param()->initialSquadIdx;
    const SquadType type = SquadSchemaUtil::GetSquadType(first);
    // The editor has to begin first: the switches below and OpenSquad already ask it about its
    // squads.
    editor.Begin(*Param(), Rules());
    Switch(switcherShowDefAtkTab, type == FlagPvp || type == SurvivalPvp);
    Switch(switcherLeavesOutReserves, type == FlagPvp || type == SurvivalPvp || type == Tournament);
    Switch(switcherByDefSquadIdx, editor.DefSquadIdx());
    Switch(switcherVisibleActorDetailPopup, false);
    UISystem& touches = GetWorld().Service<UISystem>();
    // The handlers hold a bare `this`. They are registered under it as their owner, so that
    // OnCleanup can take them off again by the same key.
    touches.AnyPressed.Add(this, [this](const UITouch& touch) { OnTouched(touch); });
    touches.AnyDragged.Add(this, [this](const UITouch& touch) { OnCarried(touch); });
    // Each release starts the pause from the beginning, so OnUpdate doesn't save while the player
    // is still busy touching things.
    touches.AnyReleased.Add(this, [this](const UITouch& touch) {
        pause.BeginAnew();
        grid.LetGo(touch);
    });
    // `isInited` is still false while the first squad opens. If the tabs report a change
    // meanwhile, OnChangeDefAtkType ignores it, and RefreshLayout doesn't yet warn about a running
    // round.
    OpenSquad(first);
    isInited = true;
    OfferActor();
}

/// Somebody was advised: whoever is missed least stands ready to make room, and he who goes alone.
void SquadView::OfferActor() {
    // An unknown hero, or one who already stands in the squad, needs no offer.
    const Ptr<ActorSchema> offered = Team().FindActor(Param()->offeredActorId);
    if (!offered || editor.CurrentSquad()->FindSquadSlotByActorId(offered->_id)) return;
    Ptr<ActorSchema> least = SquadSchemaUtil::FindLeastMissed(*editor.CurrentSquad(), Team());
    const auto& slots = editor.CurrentSquad()->slots;
    // If nobody can be named as least missed, the hero in the first place is taken instead; if
    // that place has nobody either, nothing is offered.
    if (!least && !slots.empty()) least = Team().FindActor(slots.front()->actorId);
    if (!least) return;
    // Selecting his card makes him `selected`, and the next hero picked in the popup goes to the
    // place of whoever is selected.
    listSquadActor->Select([&least](UIActorListElem& element) { return element.Source() == least; });
    UIAlert::Tell("ui.squad.offered", ActorDescTool::GetActorName(offered->race), ActorDescTool::GetActorName(least->race));
}

void SquadView::OnUpdate() {
    ViewBaseEx<SquadViewParam>::OnUpdate();
    if (_squadSlotAiSetupPopup && !SelectedSlot()) CloseTactics();  // not at once: another hero may be chosen in the same touch
    // The time that has passed is counted only once the view has begun; until the pause is over
    // nothing is saved.
    if (!isInited || !pause.IsOver(GetWorld().Clock().delta)) return;
    // An unfinished squad isn't saved in passing, nor one from which somebody was sent away. Both
    // wait until the player leaves the screen or moves on.
    if (editor.HasSentAnybodyAway() || !editor.WhyNotDone().IsNull()) return;  // he may still want it as it was
    const GameClient::Glance glance;
    editor.Save([](bool) {});
}

void SquadView::OnCleanup() {
    // The parameter remembers the squad last shown, so a new Begin with it opens that one. Without
    // a Begin the editor has no current squad to ask for.
    if (isInited) Param()->initialSquadIdx = editor.CurrentSquadIdx();
    UISystem& touches = GetWorld().Service<UISystem>();
    for (const auto* event : {&touches.AnyPressed, &touches.AnyDragged, &touches.AnyReleased})
        const_cast<Event<const UITouch&>*>(event)->RemoveAllOf(this);
    grid.LetGo();
    UIActorSelectionPopup::CloseForcefully();
    if (_squadSlotAiSetupPopup) _squadSlotAiSetupPopup->DestroyForcefully();
    for (const auto& list : {listSquadActor, listBreakIntoActors})
        if (list) list->Clear();
    figures.Clear();
    // The member is emptied before the balloons are destroyed, so nothing that runs meanwhile
    // finds half of them gone.
    for (const auto& balloon : std::exchange(_gridTargetTacticses, {}))
        if (balloon) balloon->Object().Destroy();
    ViewBackgroundManager::Leave();
    editor.End();
    isInited = false;
}

void SquadView::CheckWhenBack(Func<void(bool)> callback) {
    if (!isInited) return callback(false);
    // The first step back closes the hero's details and leaves the player on this screen.
    if (actorDetailPopup && actorDetailPopup->Object().IsActive()) {
        HideSelectedActorDetailPopup();
        return callback(false);
    }
    if (const String why = editor.WhyNotDone(); !why.IsNull()) return LeaveUnsaved(why, callback);
    editor.Save([self = Ref<SquadView>(this), callback](bool isSaved) {
        // The counter goes up only when the save failed and the view is still there. The first
        // failure finds 0 and keeps the player here; the second finds 1 and leads to the question.
        // RefreshLayout sets it back to 0, so after a change of heroes the count begins again.
        if (isSaved || !self || self->refusals++ == 0) return callback(isSaved);  // the servers' reason may be mended
        self->AskToLeaveUnsaved(Empty, callback);
    });
}

/// Whoever has no hero for it can't finish the squad: from the second time on he may leave it as it was.
void SquadView::LeaveUnsaved(const String& why, Func<void(bool)> callback) {
    if (refusals == 0) {
        // The first refusal also brings up the squad that lacks something, which may be another
        // than the one on view. -1 means that no squad could be named.
        if (const int32_t lacking = editor.FirstLackingSquadIdx(); lacking != -1) OpenSquad(lacking);
        refusals = 1;  // only now: another squad begins anew
        UIAlert::Show(why);
        return callback(false);
    }
    AskToLeaveUnsaved(why, callback);
}
void SquadView::AskToLeaveUnsaved(const String& why, Func<void(bool)> callback) {
    UIMessagePopup::Show(why, Localizer::LT("ui.squad.leaveunsaved"), Localizer::LT("ui.squad.leave"), UIMessagePopup::OwnNo,
                         [self = Ref<SquadView>(this), callback](UIPopupResult result) {
        // If the view is gone by the time the player answers, the answer is no, since there is no
        // editor left to take anything back.
        const bool leaves = self && result == UIPopupResult::Yes;
        // The changes are taken back before the callback runs, because leaving may end the editor.
        if (leaves) self->editor.TakeBack();
        callback(leaves);
    });
}

/// Elsewhere the squad goes on waiting: a finished one is saved on the way, another one when its player comes back.
void SquadView::CheckWhenPush(Func<void(bool)> callback) {
    // The way onward isn't held up: the answer is given at once, whatever becomes of the save.
    if (isInited && editor.WhyNotDone().IsNull()) editor.Save([](bool) {});
    callback(true);
}

void SquadView::Done() { ViewLoader::Instance().BackToPrev(); }
/// Whoever needs several finds the one that still waits for its heroes.
void SquadView::OpenNextSquad() {
    if (const int32_t lacking = editor.FirstLackingSquadIdx(); lacking != -1) OpenSquad(lacking);
}

// ---- which squad ----

/// Whether it attacks or defends has a tab of its own.
void SquadView::OpenSquad(int32_t squadIdx) {
    const SquadType type = SquadSchemaUtil::GetSquadType(squadIdx);
    // The comparison parts the league's attack squads from its defence; the survival attack squad
    // is named separately. For other types the result goes unused, as they don't have this tab.
    const bool isAttack = squadIdx == SquadSchema::SurvivalPvpAtkSquadIdx || squadIdx < SquadSchema::FlagPvpDef1SquadIdx;
    // This comes before ShowTabs so that the squad asked for has the last word. A change of the
    // tab by itself leads to the first squad of its side, through OnChangeDefAtkType.
    if (tabDefAtkType && (type == FlagPvp || type == SurvivalPvp)) tabDefAtkType->Init(isAttack ? "Atk" : "Def");
    ShowTabs(squadIdx);
}

/// Squads beside each other have a row of tabs, which then opens this one.
void SquadView::ShowTabs(int32_t squadIdx) {
    const List<int32_t> row = editor.GetSquadsBeside(squadIdx);
    if (tabSquads) tabSquads->Object().SetActive(row.size() > 1);
    if (tabSquads && row.size() > 1) tabSquads->Show(row, squadIdx);
    else OnChangeSquadIdx(squadIdx);
}

void UISquadTabs::Show(const List<int32_t>& squadIdxs, int32_t chosen, bool (*isOpen)(int32_t squadIdx)) {
    for (size_t i = 0; i < tabConfigs.size(); ++i) {
        UITabConfig<int32_t>& tab = *tabConfigs[i];
        // The tabs are fixed and are reused for every row. With five tabs and three squads, the
        // last two are hidden and get the type -1. Squads beyond the number of tabs don't get one.
        tab.gameObject->SetActive(i < squadIdxs.size());
        tab.type = squadIdxs.ValueAt(int64_t(i), -1);
        // Without `isOpen` no tab is locked. With it, hidden tabs are asked about too, so it must
        // cope with -1.
        tab.isLocked = isOpen && !isOpen(tab.type);
    }
    // Choosing comes last because the tabs must already carry their new types.
    Init(chosen);
}

void SquadView::OnChangeSquadIdx(int32_t squadIdx) {
    // The details and the tactics popup belong to a hero of the old squad, so they close before
    // the editor moves on.
    HideSelectedActorDetailPopup();
    CloseTactics();
    // Everything below reads the editor's current squad and would show the old one if it came
    // earlier.
    editor.ChangeSquadIdx(squadIdx);
    Switch(switcherIsFlagPvpSquad, SquadSchemaUtil::IsFlagPvpLikeType(editor.CurrentType()));
    Switch(switcherHasBreakIntoSlots, !editor.CurrentSquad()->breakIntoSlots.empty());
    // There may be no background at the moment; the squad still changes, only the stage keeps its
    // look.
    if (ViewBackground* stage = ViewBackgroundManager::Instance().Current())
        stage->ShowPlace(editor.UsesGrid() ? "stage-grid" : "stage-boards");
    RefreshWords();
    RefreshLayout(nullptr);
}

void SquadView::OnChangeDefAtkType(const String& type) {
    // While Begin sets the tabs up, the squad is chosen by OpenSquad and not by this.
    if (!isInited) return;
    const bool isAttack = type == "Atk";
    // The type comes from the squad open until now. Survival has one squad on either side and
    // opens it directly, while the league goes through its row of tabs: "Def" there leads to the
    // first defence squad.
    if (editor.CurrentType() == SurvivalPvp)
        OnChangeSquadIdx(isAttack ? SquadSchema::SurvivalPvpAtkSquadIdx : SquadSchema::SurvivalPvpDefSquadIdx);
    else if (editor.CurrentType() == FlagPvp) ShowTabs(isAttack ? SquadSchema::FlagPvpAtk1SquadIdx : SquadSchema::FlagPvpDef1SquadIdx);
}

void SquadView::OnSetDefSquadIdx() {
    if (!SaysNothing(editor.SetDefSquadIdx())) return;
    RefreshDefence();
    UIAlert::Show(Format(Localizer::LT("code.squadview.17"), SquadDescTool::BuildSquadSubName(editor.CurrentSquadIdx())), false);
}

void SquadView::RefreshDefence() {
    const int32_t idx = editor.CurrentSquadIdx();
    Switch(switcherByDefSquadIdx, editor.DefSquadIdx());
    // This relies on the defence squads having consecutive indices from Def1 to Def3, both ends
    // included.
    Switch(switcherIsDefSquad, idx >= SquadSchema::FlagPvpDef1SquadIdx && idx <= SquadSchema::FlagPvpDef3SquadIdx);
    Switch(switcherIsSelectedDefSquad, idx == editor.DefSquadIdx());
}

/// False: the player has been told why not.
bool SquadView::SaysNothing(const char* refusal) {
    // The editor's call stands in the argument, so the change has already been made or refused
    // when this runs. Callers stop on false and redraw only on true.
    if (refusal) UIAlert::Refuse(refusal);
    return !refusal;
}

// ---- who goes ----

/// Null for nobody, and for the reserve.
Ptr<SquadSlotSchema> SquadView::SelectedSlot() const {
    return IsBlank(selected) ? nullptr : editor.CurrentSquad()->FindSquadSlotByActorId(selected->_id);
}

/// Places as the editor counts them; -1 for nobody.
int32_t SquadView::GetActorListIdx(const Ptr<ActorSchema>& hero) const {
    const auto find = [&hero](const Ref<UIActorList>& list) {
        if (!list) return -1;
        // Heroes are compared by pointer, not by id. Empty places would all look alike by id, but
        // each has an object of its own and so can be told from the next.
        const auto found = std::ranges::find(list->Sources(), hero);
        return found == list->Sources().end() ? -1 : int32_t(found - list->Sources().begin());
    };
    if (const int32_t place = find(listSquadActor); place >= 0) return place;
    const int32_t reserve = find(listBreakIntoActors);
    // Reserve places are counted on from FirstReserve: the second one, at position 1, becomes
    // FirstReserve + 1. That lets a single number say both the list and the place.
    return reserve < 0 ? -1 : SquadEditor::FirstReserve + reserve;
}

void SquadView::OnSelectedSquadActor(UIActorListElem& element) {
    selected = element.Source();
    RefreshSelectedSquadActorInfo();
    // Touching an empty place is taken as a wish to fill it. The rest of the view is refreshed
    // first, so it already shows nobody behind the popup.
    if (IsBlank(selected)) ShowActorSelectionPopup();
}

void SquadView::OnUnselectedSquadActor(UIActorListElem& element) {
    // The old card may be unselected after the new one was chosen. Its event must not wipe out the
    // new choice.
    if (selected != element.Source()) return;
    selected = nullptr;
    RefreshSelectedSquadActorInfo();
}

void SquadView::ShowActorSelectionPopup() {
    const int32_t place = GetActorListIdx(selected);
    // -1 means that no card is selected, so there would be no place to put anybody.
    if (place < 0 || !SaysNothing(editor.WhyLocked())) return;
    HideSelectedActorDetailPopup();
    const String current = IsBlank(selected) ? String(Empty) : selected->_id;
    const bool isReserve = place >= SquadEditor::FirstReserve;
    // The popup may call these functions long after this method has returned, so they copy what
    // they need and ask again whether the view is running. The search covers the whole group of
    // squads, either on the stage or in the reserve.
    const auto stands = [this, current](const Ptr<ActorSchema>& hero, bool inReserve) {
        if (!hero || !isInited) return false;
        const int32_t idx = editor.CurrentSquadIdx();
        return inReserve ? SquadUtil::ExistsBreakIntoActorInSquads(editor.Param(), idx, hero->_id)
                         : SquadUtil::ExistsActorInSquads(editor.Param(), idx, hero->_id);
    };
    // Of the same squad two trade places, whether they go at once or wait.
    const auto isHere = [this](const Ptr<ActorSchema>& hero) {
        const Ptr<SquadSchema>& squad = editor.CurrentSquad();
        return hero && isInited && (squad->FindSquadSlotByActorId(hero->_id) || squad->breakIntoSlots.Contains(hero->_id));
    };
    UIActorSelectionPopup::ShowParam about;
    about.canBeNone = true;
    about.curActorId = current;
    if (!editor.CurrentSquad()->FindSquadSlotByActorId(Param()->offeredActorId)) about.offeredId = Param()->offeredActorId;
    about.selectCallback = [this](const Ptr<ActorSchema>& hero, const String&) { return OnAssignNewActor(hero); };
    // Marks heroes who already stand in the same kind of place anywhere in the group, or anywhere
    // in this squad. The one who holds the place now isn't marked.
    about.assignedStateDelegate = [=](const Ptr<ActorSchema>& hero) {
        return hero && hero->_id != current && (stands(hero, isReserve) || isHere(hero));
    };
    // When a place on the stage is filled, a hero in the reserve of another squad in the group
    // can't be used, while one in this squad's own reserve can, as the two trade places. Whoever
    // has had his turn or is still away is barred in either case.
    about.cantUseStateDelegate = [=, this](const Ptr<ActorSchema>& hero) {
        return hero && ((stands(hero, !isReserve) && !isHere(hero)) || editor.Param().usedActorIds.Contains(hero->_id) ||
                        editor.TimeAwayOf(hero->_id) > 0);
    };
    about.whyCantUse = [this](const ActorSchema& hero) {
        // Being away is named first because it comes with a time to wait; a finished fight comes
        // next, and standing elsewhere is what remains.
        if (const int64_t away = editor.TimeAwayOf(hero._id); away > 0)
            return Localizer::LTFormat("ui.squad.out", ActorDescTool::GetActorName(hero.race), SquadDescTool::BuildTimeAway(away));
        const bool hasFought = editor.Param().usedActorIds.Contains(hero._id);
        return Localizer::LTFormat(hasFought ? "ui.squad.fought" : "ui.squad.elsewhere", ActorDescTool::GetActorName(hero.race));
    };
    // The mode All keeps barred heroes in the list, so the player sees them with the reason above
    // instead of missing them.
    about.actors = SquadUtil::GetAssignableActors(editor.CurrentSquadIdx(), editor.Param(), SquadUtil::GetAssignableActorsMode::All);
    about.equipPresetIdx = editor.EquipPreset();
    if (isReserve) about.breakIntoDesc = Localizer::LT(editor.CurrentType() == Tournament ? "ui.squad.noreserves" : "ui.squad.reserves");
    UIActorSelectionPopup::Show(std::move(about), [self = Ref<SquadView>(this)](UIPopupResult) {
        // If the place stayed empty, its card loses the selection. It can then be selected anew,
        // which is what opens this popup.
        if (!self || !self->isInited || !IsBlank(self->selected)) return;
        for (const auto& list : {self->listSquadActor, self->listBreakIntoActors})
            if (list) list->UnselectAll();
    });
}

bool SquadView::OnAssignNewActor(const Ptr<ActorSchema>& hero) {
    // The answer is true on every path, after a refusal too. Choosing the hero who already stands
    // there changes nothing.
    if (hero == selected) return true;
    if (IsBlank(hero)) {
        OnRemoveSelectedSquadActor();
        return true;
    }
    // The place is looked up through `selected` before the layout is refreshed, since that chooses
    // anew. Here `hero` is handed on so that he is the one selected afterwards.
    if (!SaysNothing(editor.Assign(GetActorListIdx(selected), hero))) return true;
    UISoundTable::PlaySound(UISoundType::SquadAssign);
    RefreshLayout(hero);
    return true;
}

/// The next one stands under the same button: a double click is for the first.
void SquadView::OnRemoveSelectedSquadActor() {
    const double now = GetWorld().Clock().unscaledTime;
    // The time of each click is kept, even of one that is ignored. If DoubleClick were 0.3, clicks
    // at 10.0, 10.2 and 10.4 would remove one hero, because every click is measured from the one
    // before. Removing through the popup passes here as well.
    if (now - std::exchange(removedAt, now) < DoubleClick) return;
    if (IsBlank(selected) || !SaysNothing(editor.Remove(selected->_id))) return;
    UISoundTable::PlaySound(UISoundType::SquadDismiss);
    RefreshLayout(nullptr);
}

void SquadView::SetAutoAssignSquad() {
    // Lists the reserve first and then the stage, in order. A mere change of places therefore
    // counts as a difference when the two lists are compared below.
    const auto whoGoes = [this] {
        const SquadSchema& squad = *editor.CurrentSquad();
        std::vector<String> heroes(squad.breakIntoSlots.begin(), squad.breakIntoSlots.end());
        for (const auto& slot : squad.slots) heroes.push_back(slot->actorId);
        return heroes;
    };
    if (!isInited) return;
    // This has to be read before the editor fills the squad, or there would be nothing to compare
    // with.
    const std::vector<String> before = whoGoes();
    if (!SaysNothing(editor.SetAutoAssignSquad())) return;
    UISoundTable::PlaySound(UISoundType::SquadAssign);
    RefreshLayout(nullptr);
    const Ptr<ActorSchema> supporter = editor.FindMissingSupporter();
    if (!supporter) {  // among the strongest
        // Room left over is reported first. Otherwise, if the same heroes stand in the same
        // places, the player learns that the squad was already at its best; a real change needs no
        // words.
        if (editor.HasRoom()) UIAlert::Tell("ui.squad.sharedout");
        else if (whoGoes() == before) UIAlert::Tell("ui.squad.best");
        return;
    }
    // From now on he is the offered one, so the selection popup puts him forward as long as he
    // isn't on the stage.
    Param()->offeredActorId = supporter->_id;
    UIAlert::Tell("ui.squad.nobodymends");
}

void SquadView::SetControlActor() {
    // The heroes stay the same, so the cards are merely refreshed instead of going through
    // RefreshLayout, which would select anew and reset the count of refusals.
    if (IsBlank(selected) || !SaysNothing(editor.SetControlActor(selected->_id))) return;
    UIAlert::Tell(editor.UsesGrid() ? "code.squadview.16" : "code.squadview.10");
    RefreshState();  // without a leader no squad is done
    RefreshSelectedSquadActorInfo();
    listSquadActor->RefreshAllElems();
}

void SquadView::UnsetControlActor() {
    // Nobody in the reserve can lead, so there is nothing to take from him.
    if (IsBlank(selected) || GetActorListIdx(selected) >= SquadEditor::FirstReserve) return;
    if (!SaysNothing(editor.UnsetControlActor(selected->_id))) return;
    UIAlert::Tell("code.squadview.19");
    RefreshState();
    RefreshSelectedSquadActorInfo();
    listSquadActor->RefreshAllElems();
}

/// On the stage a hero is chosen as by his card. In the league his place is changed there, too.
void SquadView::OnTouched(const UITouch& touch) {
    if (touch.pressed) return;
    // With the grid, touching a figure also picks it up, to be carried by OnCarried and let go on
    // release. Elsewhere the touch just tells who stands there.
    const String actorId = editor.UsesGrid() ? grid.Take(touch, figures) : figures.At(touch.position);
    if (actorId.empty()) {
        // In the league a touch beside the figures clears the choice; under other rules it stays.
        if (Rules() == SquadEditor::Rules::League) listSquadActor->UnselectAll();
        return;
    }
    UISoundTable::PlaySound(UISoundType::ClickBattleHero);
    // The choice goes through the card, so OnSelectedSquadActor does the rest just as for a touch
    // on the card itself.
    listSquadActor->Select([&actorId](UIActorListElem& element) { return element.Source()->_id == actorId; });
}

// ---- where he stands in the league, and whom he goes for ----

void SquadView::OnCarried(const UITouch& touch) {
    const auto cell = grid.CellUnder(touch);
    // The figures are arranged again only when the editor accepted the move. With no cell under
    // the finger, or after a refusal, they stay where they were.
    if (cell && editor.MoveTo(grid.Carried(), *cell)) grid.Arrange(*editor.CurrentSquad(), figures);
}

void SquadView::OnSelectedTargetTacticsListElem(UITargetTacticsListElem& element) {
    if (IsBlank(selected)) return;
    // After a refusal the list still shows what was touched, so RefreshTactics sets it back to
    // what the slot really holds.
    if (!SaysNothing(editor.SetTargetTactics(selected->_id, element.Source()))) return RefreshTactics();
    if (labelTargetTacticsDesc) labelTargetTacticsDesc->SetText(SquadDescTool::BuildSquadAITargetDesc(element.Source()));
    TacticsHaveChanged();
}

/// Beside the squad: whoever is touched next is who it is about.
void SquadView::SetTactics() {
    // One popup at a time, and only for a hero on the stage: the reserve has no slot whose tactics
    // could be set.
    if (_squadSlotAiSetupPopup || !SelectedSlot()) return;
    if (!SaysNothing(editor.WhyLocked())) return;
    UISquadSlotAiSetupPopup* popup = UISquadSlotAiSetupPopup::Show();
    if (!popup) return;
    _squadSlotAiSetupPopup = popup;
    const Ref<SquadView> self = this;
    // Wraps a method for the popup, which may call back when the view has already ended; then the
    // call does nothing.
    const auto ask = [self](void (SquadView::*what)()) {
        return [self, what] {
            if (self && self->isInited) (*self.*what)();
        };
    };
    popup->SetOnSetControlActor(ask(&SquadView::SetControlActor));
    popup->SetOnUnsetControlActor(ask(&SquadView::UnsetControlActor));
    popup->SetOnChangeTargetTactics([changed = ask(&SquadView::TacticsHaveChanged)](const SquadSlotSchema&) { changed(); });
    popup->SetOnSlideOutCallback([self] {
        if (!self || !self->isInited) return;
        // The pointer is cleared first because ShowsGridTargetTacticses looks at it: the balloons
        // then go away, unless the view has a tactics list of its own.
        self->_squadSlotAiSetupPopup = nullptr;
        self->CreateGridTargetTacticses();
    });
    // The popup is already remembered here, so the balloons appear. RefreshTactics then hands the
    // popup the slot it is about.
    CreateGridTargetTacticses();
    RefreshTactics();
}
void SquadView::CloseTactics() {
    // This only sends the popup off. The pointer is cleared by the callback given to it in
    // SetTactics.
    if (_squadSlotAiSetupPopup) _squadSlotAiSetupPopup->SlideOutPopup();
}
void SquadView::TacticsHaveChanged() {
    // The balloons keep their slots, so a refresh is enough to show the new tactics without
    // building them again.
    for (const auto& balloon : _gridTargetTacticses)
        if (balloon) balloon->Refresh();
}

void SquadView::DoAutoAiSetup() {
    // Nothing is reset until the player has agreed; a refusal by the editor then leaves the
    // tactics as they are.
    AskPlayer(*this, Localizer::LT("code.squadview.24"), [this] {
        if (!SaysNothing(editor.ResetTactics())) return;
        UIAlert::Tell("code.squadview.25");
        RefreshTactics();
    });
}

/// What each of them goes for is read at his feet, while the player thinks about it.
bool SquadView::ShowsGridTargetTacticses() const { return editor.UsesGrid() && (listTargetTactics || _squadSlotAiSetupPopup); }

void SquadView::CreateGridTargetTacticses() {
    // The old balloons go before the question whether new ones are wanted, so the same call also
    // serves to hide them.
    for (const auto& balloon : std::exchange(_gridTargetTacticses, {}))
        if (balloon) balloon->Object().Destroy();
    if (!ShowsGridTargetTacticses()) return;
    SceneCamera* camera = ViewBackgroundManager::Instance().GetCamera(0);
    for (const auto& slot : editor.CurrentSquad()->slots) {
        const Character* figure = figures.Find(slot->actorId);
        SquadTacticsBalloonWidget* balloon = figure ? SquadTacticsBalloonWidget::Create(Object(), *figure, camera) : nullptr;
        // A hero without a figure, or a layout without the template, gets no balloon. The list can
        // thus be shorter than the squad, which is why each balloon is asked for its own slot
        // instead of being matched by position.
        if (!balloon) continue;
        balloon->Set(slot, selected && selected->_id == slot->actorId);
        _gridTargetTacticses.push_back(balloon);
    }
}

void SquadView::RefreshTactics() {
    // The balloons come before the early return, so that their highlight also goes out when nobody
    // is selected.
    for (const auto& balloon : _gridTargetTacticses)
        if (balloon) balloon->Set(balloon->Slot(), selected && selected->_id == balloon->Slot()->actorId);
    const Ptr<SquadSlotSchema> slot = SelectedSlot();
    if (!slot || !editor.UsesGrid()) return;
    if (_squadSlotAiSetupPopup) _squadSlotAiSetupPopup->ChangeSquadSlot(slot);
    if (listTargetTactics) listTargetTactics->ShowChosen(slot->aiTargetTactics);
}

// ---- what is seen ----

void SquadView::RefreshLayout(const Ptr<ActorSchema>& chosen) {
    // The squad has changed or another one is shown, so the next failed try to leave counts as the
    // first.
    refusals = 0;
    // The order matters: the cards come first because the figures are made from their sources,
    // then the figures are placed, and the balloons are hung on them. The selected hero is
    // refreshed last, since the light and the crown need the new figures.
    RefreshActorList(chosen);
    const auto source = std::make_shared<UISquadInfoSource>();
    source->squadIdx = editor.CurrentSquadIdx();
    source->squadSchema = editor.CurrentSquad();
    if (infoSquad) infoSquad->SetSource(source);
    RefreshDefence();
    RefreshState();
    figures.Show(listSquadActor->Sources());
    if (editor.UsesGrid()) grid.Arrange(*editor.CurrentSquad(), figures);
    CreateGridTargetTacticses();
    RefreshSelectedSquadActorInfo();
    // Whoever changes them in the middle of a round finds the old ones at its door.
    const Ptr<SurvivalPvpEntrySchema>& round = Team().survivalPvpEntry;
    // This also appears when the player turns back to the attack squad by its tab, as that passes
    // through here too.
    if (isInited && source->squadIdx == SquadSchema::SurvivalPvpAtkSquadIdx && round && SurvivalPvpDeals::IsInRun(*round, Now()))
        UIAlert::Tell("ui.survival.nextsquad");
}

/// `chosen` is selected again; without him the first one who is there.
void SquadView::RefreshActorList(const Ptr<ActorSchema>& chosen) {
    const auto about = UIActorInfoParam::Own(editor.EquipPreset());
    const auto fill = [&](const Ref<UIActorList>& list, const List<Ptr<ActorSchema>>& heroes) {
        if (!list) return;
        // The function asks the editor whenever a card is filled, so RefreshAllElems picks up
        // later changes without a new list. It is set before Renew, which needs it for the first
        // filling.
        list->postProcessor = [this, about](UIActorListElem& element) {
            const Ptr<ActorSchema> hero = element.Source();
            element.squadIdx = editor.CurrentSquadIdx();
            element.SetParamOnly(about);
            element.SetTagActive("Dead", SquadUtil::IsDeadActor(editor.Param().deadActorIds, hero->_id));
            element.SetTagActive("Empty", IsBlank(hero));
            // Only heroes on the stage have a slot and with it tactics; cards of the reserve and
            // of empty places are left without.
            if (const auto slot = IsBlank(hero) ? nullptr : editor.CurrentSquad()->FindSquadSlotByActorId(hero->_id)) {
                element.AIAggressionTactics = slot->aiAggressionTactics;
                element.AITargetTactics = slot->aiTargetTactics;
            }
        };
        list->SetSourceList(heroes).Renew();
    };
    const auto heroOf = [](const String& id) {
        const Ptr<ActorSchema> hero = Team().FindActor(id);
        // An empty place gets a blank hero of its own. That keeps the places in number and order,
        // and lets GetActorListIdx tell one empty place from another.
        return hero ? hero : std::make_shared<ActorSchema>();
    };
    List<Ptr<ActorSchema>> heroes = Empty, reserve = Empty;
    for (const auto& slot : editor.CurrentSquad()->slots) heroes.push_back(heroOf(slot->actorId));
    for (const String& id : editor.CurrentSquad()->breakIntoSlots) reserve.push_back(heroOf(id));
    // Selecting below sets this again through OnSelectedSquadActor. If nobody can be selected it
    // stays null, instead of pointing to a hero of the old list.
    selected = nullptr;
    fill(listSquadActor, heroes);
    fill(listBreakIntoActors, reserve);
    // Without `chosen`, blank cards are passed over, because selecting one would open the
    // selection popup. An empty squad therefore starts with nobody selected.
    const auto isWanted = [&](UIActorListElem& element) { return chosen ? element.Source() == chosen : !IsBlank(element.Source()); };
    if (chosen && reserve.Contains(chosen)) listBreakIntoActors->Select(isWanted);
    else listSquadActor->Select(isWanted);
}

void SquadView::RefreshSelectedSquadActorInfo() {
    const bool isSomebody = !IsBlank(selected);
    Switch(switcherSelectedActorInfo, isSomebody);
    figures.Light(isSomebody ? selected->_id : String(Empty));
    if (crown) {
        // The crown belongs to the leader, whoever is selected. Without a leader, or without a
        // figure for him, it loses its target and is hidden.
        const Ptr<SquadSlotSchema> leader = editor.CurrentSquad()->GetControlActor();
        const Character* figure = leader ? figures.Find(leader->actorId) : nullptr;
        crown->target = figure ? &figure->Object() : nullptr;
        crown->heightOffset = figure ? figure->Height() : 0;
        crown->gameCamera = ViewBackgroundManager::Instance().GetCamera(0);
        crown->Object().SetActive(figure != nullptr);
    }
    const Ptr<SquadSlotSchema> slot = SelectedSlot();
    const bool leads = slot && slot->isControlActor;
    Switch(switcherIsOnStage, slot != nullptr);  // whoever waits can't lead, and goes for whom he likes
    Switch(switcherIsControlActor, leads);
    // Leading isn't enough for this button; the view's parameters must also allow a squad to give
    // up its leader.
    Switch(switcherUnsetControlActor, leads && editor.Param().canUnsetControlActor);
    RefreshTactics();
    if (!isSomebody) return HideSelectedActorDetailPopup();
    const auto about = UIActorInfoParam::Own(editor.EquipPreset());
    if (infoSelectedActor) {
        infoSelectedActor->squadIdx = editor.CurrentSquadIdx();
        infoSelectedActor->SetSource(selected, about);
    }
    // An open popup follows the selection to the next hero, while a closed one isn't filled.
    if (!actorDetailPopup || !actorDetailPopup->Object().IsActive()) return;
    actorDetailPopup->SetActorInfoParamOnly(about);
    actorDetailPopup->Refresh(selected);
}

void SquadView::RefreshState() {
    const bool isEmpty = SquadSchemaUtil::IsEmptySquad(*editor.CurrentSquad());
    // The states exclude one another in this order: an empty squad is neither away nor used, and
    // one that is away isn't also shown as used, even if some of its heroes were.
    const bool isAway = !isEmpty && editor.IsSquadInExpedition(), isUsed = !isEmpty && !isAway && editor.HasAnyUsedActor();
    Switch(switcherEmptySquad, isEmpty);
    Switch(switcherIsUnfinished, !editor.WhyNotDone().IsNull());  // a second squad may stay empty
    const int32_t lacking = editor.FirstLackingSquadIdx();
    // The button leads to another squad, so it stays hidden if the first one that lacks something
    // is this one. An empty squad doesn't show it either.
    Switch(switcherHasNextSquad, !isEmpty && lacking != -1 && lacking != editor.CurrentSquadIdx());
    Switch(switcherIsExpeditionSquad, isAway);
    Switch(switcherCanChange, !editor.WhyLocked());
    Switch(switcherCanFill, !editor.WhyNotFilled());
    // An empty squad counts as having room, even if the editor couldn't fill it any further.
    Switch(switcherHasRoom, isEmpty || editor.WouldGrow());
    Switch(switcherHasAnyUsedActorInSquad, isUsed);
    // A squad may have words of its own: number 5 looks for "UsedSquadDesc_5" and falls back to
    // the common text if there is none.
    const String own = Format("UsedSquadDesc_{0}", editor.CurrentSquadIdx());
    if (isUsed) Say(labelUsedSquadDesc, Localizer::LT(Localizer::Contains(own) ? own : "UsedSquadDesc_Common"));
    WatchRoad();
}

/// A squad that comes home can be changed.
void SquadView::WatchRoad() {
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    // RefreshState comes here again and again, so the earlier timer is cleared first; otherwise
    // several would run side by side.
    times.Clear();
    const int64_t away = editor.TimeAway();
    // A squad at home needs no timer, and by now the old one has been cleared.
    if (away <= 0) return;
    times.SetTimeout("Road", TimeEventPriority::Medium, away)
        .SetOnUpdate([this](int64_t left) {
        Write(labelAway, Localizer::LTFormat("ui.squad.away", SquadDescTool::BuildTimeAway(left)));
    }).SetOnTime([this](int64_t) {
        // The refresh asks the editor afresh and comes back to WatchRoad, which sets a new timer
        // if somebody is still away. This one has done its work and stops.
        RefreshState();
        return TimeEventOnTimeResult::StopRunning;
    });
}

void SquadView::RefreshWords() {
    const int32_t idx = editor.CurrentSquadIdx();
    const SquadType type = editor.CurrentType();
    const bool attacksOrDefends = type == FlagPvp || type == SurvivalPvp;  // as a tab there says
    Say(labelTitle, attacksOrDefends ? String(Empty) : SquadDescTool::BuildSquadName(idx));
    const SquadViewParam& asked = editor.Param();
    // Any limit on who may go comes before the hint about a race that earns a reward. With
    // neither, the words are empty and Say hides the label.
    const bool isNarrowed = asked.raceTagFilter != 0 || asked.damageTypeFilter != 0 || !asked.raceTypesFilter.empty() ||
                            !asked.roleTypesFilter.empty() || !asked.bannedRaceTypes.empty() || !asked.bannedRoleTypes.empty();
    Say(labelSquadConstraintDesc, isNarrowed ? SquadDescTool::BuildSquadConstraintDesc(idx)
                                  : asked.reqRaceTypeForReward > 0
                                      ? SquadDescTool::BuildReqRaceForRewardConstraintDesc(asked.reqRaceTypeForReward)
                                      : String(Empty));
}

// ---- all of his numbers ----

void SquadView::ShowSelectedActorDetailPopup() {
    if (IsBlank(selected)) return;
    // The popup must be visible before the refresh at the end, because
    // RefreshSelectedSquadActorInfo fills it only while it is active.
    Switch(switcherVisibleActorDetailPopup, true);
    if (!actorDetailPopup) return;
    actorDetailPopup->OnHideBtnPressed = [this] { HideSelectedActorDetailPopup(); };
    actorDetailPopup->InitTabMode("All");
    RefreshSelectedSquadActorInfo();
}
void SquadView::HideSelectedActorDetailPopup() { Switch(switcherVisibleActorDetailPopup, false); }

}  // namespace game
