/*
 * Shows and edits how one squad slot fights by itself, in a popup that can be pointed at another
 * slot while it stays open. It shares the slot object with its owner, so a chosen tactic is
 * written straight into it and the owner is told afterwards. Who is controlled is for the owner to
 * decide: the popup asks, then shows what the slot says. Until ChangeSquadSlot has been called,
 * these actions do nothing.
 */
#include "screens/team/UISquadSlotAiSetupPopup.h"

#include "account/hero/ActorDescTool.h"
#include "account/team/Session.h"
#include "account/team/SquadDescTool.h"
#include "data/TeamRecords.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "screens/team/SquadEditor.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UISlide.h"

namespace game {

MEMBERS(UISquadSlotAiSetupPopup, labelTitle, labelTargetTacticsDesc, listTargetTactics, switcherIsControlActor, slidePopup)
METHODS(UISquadSlotAiSetupPopup, SetControlActor, UnsetControlActor, ResetAiSetup, SlideOutPopup, OnSelectedTargetTacticsListElem)

UISquadSlotAiSetupPopup* UISquadSlotAiSetupPopup::Show(UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UISquadSlotAiSetupPopup>("Ui/Popup/SquadSlotAiSetupPopup", std::move(callback));
    if (popup && popup->slidePopup) popup->slidePopup->BeginSlide(true);
    return popup;
}

void UISquadSlotAiSetupPopup::ChangeSquadSlot(const Ptr<SquadSlotSchema>& slot) {
    const Ptr<ActorSchema> hero = Team().FindActor(slot->actorId);
    if (labelTitle)
        labelTitle->SetText(
            Format(Localizer::LT("code.uisquadslotaisetuppopup.1"), hero ? ActorDescTool::GetActorName(hero->race) : String("ERR")));
    // Must come before ShowChosen: selecting an entry can lead to OnSelectedTargetTacticsListElem,
    // which writes into the held slot and would give the former slot the new one's tactic.
    squadSlotSchema = slot;
    if (listTargetTactics) listTargetTactics->ShowChosen(slot->aiTargetTactics);
    if (switcherIsControlActor) switcherIsControlActor->Switch(slot->isControlActor);
}

void UISquadSlotAiSetupPopup::OnSelectedTargetTacticsListElem(UITargetTacticsListElem& element) {
    if (!squadSlotSchema) return;
    squadSlotSchema->aiTargetTactics = element.Source();
    Write(labelTargetTacticsDesc, SquadDescTool::BuildSquadAITargetDesc(element.Source()));
    if (changeTacticsDelegate) changeTacticsDelegate(*squadSlotSchema);
}

void UISquadSlotAiSetupPopup::SetControlActor() { Ask(setControlActorDelegate); }
void UISquadSlotAiSetupPopup::UnsetControlActor() { Ask(unsetControlActorDelegate); }

void UISquadSlotAiSetupPopup::Ask(const Func<void()>& owner) {
    if (!owner || !squadSlotSchema) return;
    owner();
    // Read back from the slot instead of assumed, so an owner that declines leaves the switcher as
    // it was. This needs the owner to have decided by the time it returns.
    if (switcherIsControlActor) switcherIsControlActor->Switch(squadSlotSchema->isControlActor);
}

void UISquadSlotAiSetupPopup::ResetAiSetup() {
    // If TakeOldHabits returns false, neither the owner nor the player is told anything.
    if (!squadSlotSchema || !SquadEditor::TakeOldHabits(*squadSlotSchema)) return;
    if (listTargetTactics) listTargetTactics->ShowChosen(squadSlotSchema->aiTargetTactics);
    if (changeTacticsDelegate) changeTacticsDelegate(*squadSlotSchema);
    UIAlert::Tell("code.uisquadslotaisetuppopup.2");
}

/// However it is closed, it slides out first.
void UISquadSlotAiSetupPopup::CheckWhenClose(UIPopupResult, Func<void(bool)> answer) {
    // Taken out before it is called, so it is told once even if closing is asked for again. It
    // hears of the start of the slide, not its end; the answer that lets the popup close waits for
    // the end.
    if (const Func<void()> told = std::exchange(onSlideOutCallback, nullptr)) told();
    if (!slidePopup) return answer(true);
    slidePopup->BeginSlide(false, [answer] { answer(true); });
}

}  // namespace game
