/*
 * Runs three popups: a chest that opens before it closes, a panel that grows, fades and closes by
 * itself, and a text with one or two buttons. The chest treats the wish to close as the signal to
 * open: CheckWhenClose holds back its answer until the opening has played and the reward popups
 * are done. The panel is driven by tweens alone, and the buttons run functors that the caller
 * handed over.
 */
#include "screens/parts/report/ReportPopups.h"

#include <algorithm>

#include "battle/rules/actor/Character.h"
#include "battle/rules/stage/StageUnits.h"
#include "data/tables/SoundTables.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "showcase/UIEffectUtil.h"
#include "showcase/UIModelViewer.h"
#include "ui/UIBlockerManager.h"

namespace game {

MEMBERS(UIReportChestPopup, modelViewer, openingDuration, openedDuration, waitingTimeForAutoOpen)
MEMBERS(UIReportViewRozoBonusPopup, alphaPanel, duration)
MEMBERS(UIReportRecommendPopup, labelTitle, labelDesc, rootOneBtn, labelOneBtn_Btn1, rootTwoBtn, labelTwoBtn_Btn1, labelTwoBtn_Btn2)
METHODS(UIReportRecommendPopup, OnBtn1, OnBtn2)

namespace {

// A label that the layout leaves out is skipped.
void SetText(const Ref<UILabel>& label, const String& text) {
    if (label) label->SetText(text);
}

}  // namespace

// ---- the chest ----

void UIReportChestPopup::Show(const GameResources& gameResources, UIPopupCallback callback) {
    // One rare thing is enough for the rare chest; null entries are passed over, and an empty list
    // gives the normal one.
    const bool hasRare = std::ranges::any_of(gameResources, [](const auto& thing) { return thing && ChestUtil::IsRare(*thing); });
    Show(gameResources, hasRare ? ChestType::Rare : ChestType::Normal, std::move(callback));
}

void UIReportChestPopup::Show(const GameResources& gameResources, ChestType chestType, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIReportChestPopup>("Ui/Popup/Report/ReportChestPopup", std::move(callback));
    if (!popup) return;
    // Kept in the popup because the rewards are shown only after the opening, long after this call
    // has returned.
    popup->_gameResources = gameResources;
    popup->_chestType = chestType;
    if (popup->modelViewer) popup->modelViewer->SetActorRaceType(ChestUtil::GetChestActorRaceTypeFromChestType(chestType), 0).Refresh();
    // The timer isn't cancelled by a touch. If the player touches at 2.5 seconds, it still fires
    // at 3, in the middle of the opening, and CheckWhenClose turns it down.
    popup->GetWorld().GetTweens().After(popup, popup->waitingTimeForAutoOpen, [popup] { popup->Close(); });
}

void UIReportChestPopup::CheckWhenClose(UIPopupResult, Func<void(bool)> answer) {
    // Reads and sets the flag in one step: the first call goes on, later ones are refused, so the
    // rewards can't be shown twice.
    if (std::exchange(_isOpening, true)) return answer(false);
    UIBlockerManager::HoldFor(*this);
    // Looks for the character anew at each change. Without one the animation is left out, but the
    // timing and the rewards go on.
    const auto change = [this](AnimationStateType state) {
        if (Character* chest = modelViewer ? modelViewer->GetCharacter() : nullptr) chest->AnimationSystem().ForceChangeState(state);
    };
    change(AnimationStateType::Action2);
    Tweens& tweens = GetWorld().GetTweens();
    // Both tweens count from the same moment, which is why the second adds the two durations: by
    // default the lid is up at 0.8 seconds and the rewards follow at 1.3.
    tweens.After(this, openingDuration, [this, change] {
        UISoundTable::PlaySound(UISoundType::BoxOpen);
        if (modelViewer)
            UIEffectUtil::AttachEffect(_chestType == ChestType::Rare
                                           ? "Effect/UX/ResultCommonEffect/Effect_UX_ResultCommonTreasureChest_01Red"
                                           : "Effect/UX/ResultCommonEffect/Effect_UX_ResultCommonTreasureChest_01Blue",
                                       modelViewer->Object(), modelViewer->Object().Layer());
        change(AnimationStateType::Action3);
    });
    tweens.After(this, openingDuration + openedDuration, [this, answer] {
        // Ends the hold taken above, and does so before the reward popups open, so that they don't
        // come up under it.
        UIBlockerManager::ReleaseFor(*this);
        // Only this answer lets the chest close, so it stays open until the reward sequence
        // reports its end.
        UIRewardPopupUtil::ShowRewardPopupsInSequence(_gameResources, [answer] { answer(true); });
    });
}

// ---- more than was promised ----

void UIReportViewRozoBonusPopup::Show(UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIReportViewRozoBonusPopup>("Ui/Popup/RozoSupport/ReportViewRozoBonusPopup", std::move(callback));
    if (popup) popup->PlayAnim();
}

void UIReportViewRozoBonusPopup::PlayAnim() {
    constexpr float Grow = 0.1f, Fade = 1;
    Tweens& tweens = GetWorld().GetTweens();
    // The fade below both uses the panel and closes the popup, so without a panel it has to close
    // here.
    if (!alphaPanel) return Close();
    alphaPanel->Object().SetLocalScale(0.5f);
    tweens.Scale(alphaPanel->Object(), {1, 1, 1}, {.seconds = Grow, .clock = TweenClock::Unscaled});
    // The delay runs from the start, alongside the growing. With the default 1.2 seconds and a
    // fade of 1, the popup closes after about 2.2.
    tweens.Run(this, 1, 0, {.seconds = Fade, .delay = duration, .clock = TweenClock::Unscaled, .done = [this] { Close(); }},
               [this](float alpha) { alphaPanel->SetAlpha(alpha); });
}

// ---- getting stronger ----

void UIReportRecommendPopup::Show(const String& title, const String& desc, Way first, Way second) {
    auto* popup = UIPopupBase::Show<UIReportRecommendPopup>("Ui/Popup/Report/ReportRecommendPopup");
    if (!popup) return;
    SetText(popup->labelTitle, title);
    SetText(popup->labelDesc, desc);
    // Two buttons only if both ways have a label, else the layout with one. The first label is
    // written to both layouts, since just one of them is visible.
    const bool hasTwo = !first.label.empty() && !second.label.empty();
    if (popup->rootOneBtn) popup->rootOneBtn->SetActive(!hasTwo);
    if (popup->rootTwoBtn) popup->rootTwoBtn->SetActive(hasTwo);
    SetText(popup->labelOneBtn_Btn1, first.label);
    SetText(popup->labelTwoBtn_Btn1, first.label);
    SetText(popup->labelTwoBtn_Btn2, second.label);
    popup->_btn1Functor = std::move(first.go);
    popup->_btn2Functor = std::move(second.go);
}

}  // namespace game
