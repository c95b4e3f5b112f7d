/*
 * Lets the player pick one hero for a place, or empty it, and reports the choice through callbacks
 * the opener supplies. Init stores these in _param, builds the filter context, hooks into the list
 * and has it filled; Renew then filters, sorts and preselects. Taps reach OnSelectedActor and
 * OnUnselectedActor, which keep _selectedActor and bring the switchers into line through
 * SwitchByChoice. Closing with Yes leads through CheckWhenClose, where WhyNot can still refuse
 * before selectCallback hears of the choice. Init has to run before the other methods, since they
 * read _param and _filterCtx.
 */
#include "screens/parts/hero/UIActorSelectionPopup.h"

#include <algorithm>

#include "account/team/Session.h"
#include "data/Global.h"
#include "data/TeamRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "engine/ui/UIToggle.h"
#include "screens/parts/hero/UIActorInfoDetailPopup.h"
#include "screens/parts/hero/UIActorRaceTagInfo.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"

namespace game {

RECORD_ENUM_NAMED(UIActorSelectionPopup::Type, "Type", Raid, Dominion, RaidOffice, TeamView, SquadView, BreakInto, Duel, WorldBoss,
                  SurvivalPvp, GuildWarOffense, Kettle)
RECORD_ENUM_NAMED(UIActorSelectionPopup::ActionButtonType, "ActionButtonType", None, Unselect, SetAsLeader)
MEMBERS(UIActorSelectionPopup, listActor, tabRoleFilter, infoDetail, infoAllDetailPopup, texIllust, labelBlockReason, labelActionButton,
        labelBreakIntoDesc, switcherByIsBlocked, switcherByIsSelected, switcherByShowDetail, switcherByHasActionButton,
        switcherByIsRotation, switcherByType, switcherByChoice, switcherCanTake, switcherCanAct)
METHODS(UIActorSelectionPopup, OnChangeRoleFilter, ShowNotExistActorAlert, OnSelectedActor, OnUnselectedActor, ShowFilterPopup,
        ShowActorDetail, HideActorDetail, Action)

static PerWorld<Ref<UIActorSelectionPopup>> _instance;

// A delegate the opener left unset answers with `otherwise`. Callers pass the answer that
// restricts nobody: false for "can't be used" and "assigned", true for "may be chosen".
static bool Says(const UIActorSelectionPopup::ActorSchemaDelegate& ask, const Ptr<ActorSchema>& hero, bool otherwise) {
    return ask ? ask(hero) : otherwise;
}
/// A hero whom the player doesn't own: lent for this place.
static bool IsLent(const ActorSchema& hero) { return hero._id.empty() || hero._id == NilId || Global::IsTempObjectId(hero._id); }

// While one popup is open, a second call changes nothing in it, and the new param and callback are
// dropped without being called.
UIActorSelectionPopup* UIActorSelectionPopup::Show(ShowParam param, UIPopupCallback callback) {
    if (_instance) return nullptr;
    auto* popup = UIPopupBase::Show<UIActorSelectionPopup>("Ui/Popup/ActorSelectionPopup", std::move(callback));
    _instance = popup;
    if (popup) popup->Init(std::move(param));
    return popup;
}
void UIActorSelectionPopup::CloseForcefully() {
    if (_instance) _instance->Close();
}

// The order counts: the filter context and the final button type must stand before the labels, the
// list hooks and the first fill read them.
void UIActorSelectionPopup::Init(ShowParam param) {
    _param = std::move(param);
    _selectedActor = nullptr;
    _filterCtx = std::make_shared<ActorFilterContext>();
    _filterCtx->sorterType = "Power";
    _filterCtx->equipPresetIdx = _param.equipPresetIdx;
    _filterCtx->actorRoleValidityPredicate = [this](const String& role) { return HasRole(role); };
    // Only a button type left at None is replaced, and only where somebody can be taken out. With
    // canBeNone and curActorId "a1", None becomes Unselect; with an empty curActorId it stays
    // None.
    if (_param.canBeNone && IsFilled() && _param.actionButtonType == ActionButtonType::None)
        _param.actionButtonType = ActionButtonType::Unselect;
    Switch(switcherByIsBlocked, !_param.blockReason.empty());
    Write(labelBlockReason, _param.blockReason);
    Write(labelBreakIntoDesc, _param.breakIntoDesc);
    Switch(switcherByType, Format("{0}", _param.type));
    if (labelActionButton && _param.actionButtonType != ActionButtonType::None)
        labelActionButton->SetText(Localizer::LT(Format("ActorSelectionPopup_ActionButton_{0}", _param.actionButtonType)));
    Switch(switcherByShowDetail, false);
    // Runs for each list element and marks it for this place, from the same delegates that later
    // decide whether the hero can be taken.
    listActor->postProcessor = [this](UIActorListElem& element) {
        const Ptr<ActorSchema> hero = element.Source();
        // Who holds the place already is excused from checkSelectCallback, but not from
        // cantUseStateDelegate.
        const bool staysHere = IsFilled() && hero->_id == _param.curActorId && !Says(_param.cantUseStateDelegate, hero, false);
        const bool cantUse = !staysHere && !CanUse(hero);  // a room won't take twice who is in it
        element.SetTagActive("CantUse", cantUse);
        // "CantUse" goes before "Assigned", so an element never carries both marks.
        element.SetTagActive("Assigned", !cantUse && Says(_param.assignedStateDelegate, hero, false));
        element.SetTagActive("Lent", IsLent(*hero));
        element.SetTagActive("Kettle", _param.type == Type::Kettle);
        element.SetParamOnly(About(*hero));
        if (auto* toggle = element.Object().Get<UIToggle>()) toggle->canBeNone = _param.canBeNone;
        if (auto* fares = element.Object().GetInChildren<UIActorStrongWeakInfoForTarget>(true))
            fares->SetSource(std::make_shared<UIActorStrongWeakInfoForTargetSource>(
                UIActorStrongWeakInfoForTargetSource{hero->CachedRaceData(), _param.enemyRaceTag}));
    };
    // Refuses a tap only if the opener can say why. A hero who fails checkSelectCallback alone can
    // still be looked at; SwitchByChoice then turns switcherCanTake off for him.
    listActor->selectionValidator = [this](UIActorListElem& element) {  // whoever was chosen before stays so
        const bool isInPlace = IsFilled() && element.Source()->_id == _param.curActorId;
        if (isInPlace || !_param.whyCantUse || !Says(_param.cantUseStateDelegate, element.Source(), false)) return true;
        UIAlert::Show(_param.whyCantUse(*element.Source()));
        return false;
    };
    // Without role tabs nothing else here would start the first fill, so Renew is called directly.
    if (!tabRoleFilter) return Renew();
    UIActorFilterPopup::LockRoles(*tabRoleFilter, *_filterCtx);
    tabRoleFilter->Init(_filterCtx->role);  // fills the list
}

// The test is for null, not for emptiness. The result is a reference into _param or the team, so
// it must not outlive them.
const List<Ptr<ActorSchema>>& UIActorSelectionPopup::Actors() const { return _param.actors.IsNull() ? Team().actors : _param.actors; }
Ptr<UIActorInfoParam> UIActorSelectionPopup::About(const ActorSchema& hero) const {
    const auto about = UIActorInfoParam::Own(_param.equipPresetIdx);
    about->isRotation = IsLent(hero);
    about->alchemySlotIdx = _param.alchemySlotIdx;
    about->alchemyActorSlotIdx = _param.alchemyActorSlotIdx;
    return about;
}
// Asks about the whole choice from Actors(), not about what the present filter leaves in the list.
bool UIActorSelectionPopup::HasRole(const String& role) const { return UIActorFilterPopup::HasRole(*_filterCtx, role, Actors()); }

// Does nothing until Init has made the context, so an early call from the tabs does no harm.
void UIActorSelectionPopup::OnChangeRoleFilter(const String& role) {
    if (!_filterCtx) return;
    _filterCtx->role = role;
    Renew();
}

void UIActorSelectionPopup::ShowNotExistActorAlert(const String&) { UIAlert::Refuse("code.uiactorfilterpopup.1"); }

// Rebuilds the list under the present filter, then restores the choice or makes a first one.
// Filter and sorter are set before SetSourceList, because the list is renewed with them.
void UIActorSelectionPopup::Renew() {
    listActor->customFilter = UIActorFilterPopup::Filter(*_filterCtx);
    const auto sorter = UIActorFilterPopup::Sorter(*_filterCtx);
    // An opener's customSorter counts only together with checkSelectCallback; without that
    // callback the plain sorter is used.
    if (!_param.checkSelectCallback) listActor->customSorter = sorter;
    else if (_param.customSorter) listActor->customSorter = _param.customSorter(*_filterCtx);
    else
        listActor->customSorter = [this, sorter](List<Ptr<ActorSchema>>& heroes) {
            // Splits the heroes so that those who may be chosen come first in sorted order. The
            // others follow in the reverse of their incoming order: from A, B, C, D with B and D
            // refused, the result is A and C sorted, then D, B.
            List<Ptr<ActorSchema>> can = Empty, cannot = Empty;
            for (const auto& hero : heroes) (_param.checkSelectCallback(hero) ? can : cannot).push_back(hero);
            sorter(can);
            for (size_t i = cannot.size(); i-- > 0;) can.push_back(cannot[i]);
            heroes = std::move(can);
        };
    // Kept aside so that the choice can be put back even if _selectedActor changes while the list
    // is rebuilt.
    const Ptr<ActorSchema> before = _selectedActor;
    listActor->SetSourceList(Actors()).Renew();
    if (before && listActor->SelectedElems().empty())  // another order is no other choice
        listActor->SelectAndFocus([&before](UIActorListElem& element) { return element.Source() == before; });
    // Nor is another role. For a free place its best is offered.
    if (before && IsFilled() && !listActor->FilteredSources().Contains(before)) {
        // The chosen hero is filtered out of sight, but for a filled place he remains the choice.
        // No element is selected then, so the details are shown from here instead of by a
        // selection.
        _selectedActor = before;
        ShowSelected();
    } else if (listActor->SelectedElems().empty()) {
        // First choice: the offered hero if he is in the list and usable. Failing that, a free
        // place gets the first usable hero without a place, in sorted order, and a filled one gets
        // its present holder if he is listed.
        const auto elements = listActor->ContElems();
        const auto offered = std::ranges::find_if(elements, [&](UIActorListElem* element) {
            return element && !_param.offeredId.empty() && element->Source()->_id == _param.offeredId && CanUse(element->Source());
        });
        const auto first = offered != elements.end() ? offered : std::ranges::find_if(elements, [&](UIActorListElem* element) {
            if (!element) return false;
            const Ptr<ActorSchema> hero = element->Source();
            return !IsFilled() ? !Says(_param.assignedStateDelegate, hero, false) && CanUse(hero) : hero->_id == _param.curActorId;
        });
        if (first != elements.end()) {
            // The index counts null elements too, which is why the searches step over them instead
            // of removing them.
            listActor->SelectIndex(int(first - elements.begin()));
            listActor->Focus([hero = (*first)->Source()](UIActorListElem& element) { return element.Source() == hero; });
        }
    }
    // Needed even when nothing could be selected: with an empty list no selection handler would
    // set the switchers.
    SwitchByChoice(_selectedActor != nullptr);
}

void UIActorSelectionPopup::OnSelectedActor(UIActorListElem& element) {
    _selectedActor = element.Source();
    SwitchByChoice(true);
    ShowSelected();
}
void UIActorSelectionPopup::OnUnselectedActor(UIActorListElem& element) {
    // When the choice passes from A to B, word that A was let go may come after B was chosen. It
    // must not wipe out B.
    if (element.Source() != _selectedActor) return;
    _selectedActor = nullptr;
    SwitchByChoice(false);
    if (texIllust) texIllust->Object().SetActive(false);
}

// Both delegates must agree. If neither is set, every hero can be used.
bool UIActorSelectionPopup::CanUse(const Ptr<ActorSchema>& hero) const {
    return !Says(_param.cantUseStateDelegate, hero, false) && Says(_param.checkSelectCallback, hero, true);
}

// The first reason that applies wins: the block on the whole popup, then the hero's own state,
// then his having a place already. With nobody chosen and no block there is no reason, so a place
// can be emptied.
String UIActorSelectionPopup::WhyNot() const {
    if (!_param.blockReason.empty() || !_selectedActor) return _param.blockReason;
    if (Says(_param.cantUseStateDelegate, _selectedActor, false)) return Localizer::LT("code.uiactorselectionpopup.4");
    // In a Raid with asksAboutAssigned set, an assigned hero is refused here. In SquadView he
    // passes, and CheckWhenClose asks the player instead.
    const bool staysWhereHeIs = _param.type != Type::SquadView && _param.asksAboutAssigned;
    return staysWhereHeIs && Says(_param.assignedStateDelegate, _selectedActor, false) ? Localizer::LT("code.uiactorselectionpopup.3")
                                                                                       : Empty;
}

// Reads _selectedActor as well as its argument, so the handlers must change that field first.
void UIActorSelectionPopup::SwitchByChoice(bool isSelected) {
    Switch(switcherByIsSelected, isSelected);
    const bool staysHere = _selectedActor && _selectedActor->_id == _param.curActorId;
    // The present holder needn't pass CanUse, yet any reason from WhyNot still holds against him.
    Switch(switcherCanTake, WhyNot().empty() && (!_selectedActor || staysHere || CanUse(_selectedActor)));
    // Beside somebody else "Take out" would read as if he were meant.
    Switch(switcherByHasActionButton, _param.actionButtonType == ActionButtonType::SetAsLeader ||
                                          (_param.actionButtonType == ActionButtonType::Unselect && staysHere));
    // A leader has to be somebody in this place or with a place already. For other button types
    // switcherCanAct stays on.
    const bool goesAlong = _selectedActor && (staysHere || Says(_param.assignedStateDelegate, _selectedActor, false));
    Switch(switcherCanAct, _param.actionButtonType != ActionButtonType::SetAsLeader || goesAlong);
    Switch(switcherByChoice, String(isSelected ? "Hero" : _param.canBeNone && IsFilled() ? "Nobody" : "None"));
}

void UIActorSelectionPopup::ShowSelected() {
    if (!_selectedActor) return;
    const Ptr<UIActorInfoParam> about = About(*_selectedActor);
    Switch(switcherByIsRotation, about->isRotation);
    if (infoDetail) infoDetail->SetSource(_selectedActor, about);
    if (texIllust) {
        texIllust->Object().SetActive(_param.showModel);
        if (_param.showModel) texIllust->SetPicture(IllustTable::Instance().GetTexture(_selectedActor->race, _selectedActor->costume));
    }
    // The full details are refreshed only while they are open; ShowActorDetail catches up on
    // opening.
    if (!infoAllDetailPopup || !infoAllDetailPopup->Object().IsActive()) return;
    infoAllDetailPopup->SetActorInfoParamOnly(about);
    infoAllDetailPopup->Refresh(_selectedActor);
}

void UIActorSelectionPopup::ShowActorDetail() {
    if (!_selectedActor) return;
    // Switched first, because ShowSelected passes over the detail popup while its object is
    // inactive.
    Switch(switcherByShowDetail, true);
    if (infoAllDetailPopup) infoAllDetailPopup->InitTabMode("All");
    ShowSelected();
}
void UIActorSelectionPopup::HideActorDetail() { Switch(switcherByShowDetail, false); }

void UIActorSelectionPopup::ShowFilterPopup() {
    // The filter popup works on the same context that Renew reads. This popup may be gone when the
    // answer comes, hence the Ref. A role that differs from the tab's is handed to the tabs;
    // otherwise the list is renewed directly.
    UIActorFilterPopup::Show(_filterCtx, [self = Ref<UIActorSelectionPopup>(this)](bool canRenew) {
        if (!self || !canRenew) return;
        if (self->tabRoleFilter && self->tabRoleFilter->Source() != self->_filterCtx->role)
            self->tabRoleFilter->SetSourceOnly(self->_filterCtx->role);
        else self->Renew();
    });
}

void UIActorSelectionPopup::Action() {
    if (_param.actionButtonType == ActionButtonType::SetAsLeader) {
        const bool done = _selectedActor && Says(_param.setAsLeaderDelegate, _selectedActor, false);
        UIAlert::Show(Localizer::LT(done ? "code.uiactorselectionpopup.5" : "code.uiactorselectionpopup.6"), !done);
    } else if (_param.actionButtonType == ActionButtonType::Unselect) {
        // Cleared before Yes(), so that closing hands selectCallback a null hero and curActorId,
        // which empties the place.
        _selectedActor = nullptr;
        Yes();
    }
}

// Answers true to let the popup close and false to keep it open. The answer may come later, after
// the player has replied to a question.
void UIActorSelectionPopup::CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) {
    if (result == UIPopupResult::Cancel && infoAllDetailPopup && infoAllDetailPopup->Object().IsActive()) {
        HideActorDetail();  // back to the faces
        return answer(false);
    }
    // Holds its own copy of `answer`, since it may run after this method has returned. The
    // illustrations are unloaded only when the popup really closes.
    const auto leave = [answer] {
        IllustTable::Instance().UnloadAll();
        answer(true);
    };
    const auto refuse = [answer](const String& words) {
        UIAlert::Show(words);
        answer(false);
    };
    if (result != UIPopupResult::Yes) return leave();
    if (const String why = WhyNot(); !why.empty()) return refuse(why);
    // Without a selectCallback the choice counts as accepted; if the callback returns false, the
    // popup stays open.
    const auto take = [this, leave, answer] {
        if (_param.selectCallback && !_param.selectCallback(_selectedActor, _param.curActorId)) answer(false);
        else leave();
    };
    if (!_selectedActor || !_param.asksAboutAssigned || !Says(_param.assignedStateDelegate, _selectedActor, false)) return take();
    UIMessagePopup::Show(Empty, Localizer::LT("code.uiactorselectionpopup.1"), Localizer::LT("PopupBtn_Yes"), UIMessagePopup::OwnNo,
                         [self = Ref<UIActorSelectionPopup>(this), take, answer](UIPopupResult yes) {
        // `take` uses this popup's fields, so `self` is tested before it runs. Any reply but Yes
        // leaves the popup open with the choice unchanged.
        if (self && yes == UIPopupResult::Yes) take();
        else answer(false);
    });
}

}  // namespace game
