/*
 * Keeps the open popups in one stack per world and takes each from its template to its answer.
 * Make hangs the instance into the popup layer or, without one, under the ordinary camera; Start
 * fills in defaults, lifts its panels above the popup beneath, builds the background and puts it
 * on the stack. Closing runs from CloseWithResult through CheckWhenClose, which may refuse, and an
 * optional fade to Leave, which takes it off the stack, tells the callback and destroys the
 * object. DestroyForcefully goes to Leave without asking.
 */
#include "ui/UIPopupBase.h"

#include "core/ByItself.h"
#include "core/VantorHelper.h"
#include "engine/app/Application.h"
#include "engine/base/Guard.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "engine/ui/UIBounds.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UIInput.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UISprite.h"
#include "ui/FadedPanels.h"
#include "ui/PopupLayer.h"
#include "ui/TouchShield.h"
#include "ui/UIBlockerManager.h"
#include "ui/UILoader.h"

namespace game {
namespace {

// What popups take that set nothing of their own.
constexpr float DefaultBgFadeInSec = 0.15f, DefaultBlurFadeInSec = 0.15f, DefaultPopAnimSec = 0.22f;
constexpr Color DefaultBgColor = Color::Rgba(0x0A0E22B8);

const Ptr<Curve>& DefaultPopCurve() {
    // Begins at 0.9 of the size, overshoots to 1.02 at 0.6 of the way and settles at 1.
    static const Ptr<Curve> curve = std::make_shared<Curve>(Curve{{{0, 0.9f, 0.6f, 0.6f}, {0.6f, 1.02f, 0, 0}, {1, 1, 0, 0}}});
    return curve;
}

}  // namespace

RECORD_ENUM(UIPopupResult, None, Ok, Yes, No, Ignore, Cancel, Close)
MEMBERS(UIPopupBase, allowBackTouch, hideBackground, noFrameCollider, useBlurredBackground, outsideTouchResult, uiBlockSec, bgColor,
        bgFadeInSec, blurFadeInSec, usePopAnimation, popAnimCurve, popAnimSec, usePopupFadeOut, popupFadeOutCurve, popupFadeOutSec)
METHODS(UIPopupBase, Ok, Yes, No, Ignore, Cancel, Close, OnClick)

Event<UIPopupBase&>& UIPopupBase::onShowPopup() {
    static Event<UIPopupBase&> event;
    return event;
}
Event<UIPopupBase&>& UIPopupBase::onClosePopup() {
    static Event<UIPopupBase&> event;
    return event;
}

// ---- the stack ----

List<Ref<UIPopupBase>>& UIPopupBase::Popups() {
    static PerWorld<List<Ref<UIPopupBase>>> popups;
    return *popups;
}
void UIPopupBase::RemoveNullPopups() {
    // A popup's object can also be destroyed without passing through Leave, and then nothing else
    // takes it off the stack.
    std::erase_if(Popups(), [](const Ref<UIPopupBase>& p) { return !p || p->IsDying(); });
}
UIPopupBase* UIPopupBase::GetLastPopup() {
    RemoveNullPopups();
    return Popups().empty() ? nullptr : Popups().back().Get();
}

int UIPopupBase::CalcDepth() {
    const UIPopupBase* top = GetLastPopup();
    return top ? top->Object().Get<UIPanel>()->Depth() + 10000 : 20000;
}
int UIPopupBase::CalcSortingOrder() {
    const UIPopupBase* top = GetLastPopup();
    return top ? top->Object().Get<UIPanel>()->SortingOrder() + 1000 : 2000;
}

void UIPopupBase::AddPopup(UIPopupBase& popup) {
    // Whoever has written below it is done there: Enter is meant for the popup now.
    if (auto* field = dynamic_cast<UIInput*>(popup.GetWorld().Service<UISystem>().focus.Get())) field->Unfocus();
    // Those beneath go to the ordinary layer, where the blur covers them.
    UICamera* camera = popup.GetWorld().Service<UISystem>().CameraOf(LayerUi);
    for (const Ref<UIPopupBase>& other : Popups()) {
        if (!other || !camera) continue;
        other->Object().SetParent(&camera->Object());
        VantorHelper::SetLayer(other->Object(), LayerUi);
    }
    // Added after the loop, which would otherwise move the new popup to the ordinary layer as
    // well.
    Popups().push_back(&popup);
}

void UIPopupBase::RemovePopup(UIPopupBase& popup) {
    std::erase(Popups(), Ref<UIPopupBase>(&popup));
    // The reverse of AddPopup: the popup that is now on top goes back to the popup layer, in front
    // of the blur.
    UIPopupBase* top = GetLastPopup();
    if (!top || !PopupLayer::Instance()) return;
    top->Object().SetParent(&PopupLayer::Instance()->Object());
    VantorHelper::SetLayer(top->Object(), LayerPopup);
}

void UIPopupBase::CloseAllPopup() {
    // A copy, because closing takes entries out of the stack while this loop runs.
    const List<Ref<UIPopupBase>> open = Popups();
    // From the top down. Each gets the answer a touch beside it would give, and may still refuse
    // it in CheckWhenClose.
    for (size_t i = open.size(); i-- > 0;)
        if (open[i]) open[i]->CloseWithResult(open[i]->outsideTouchResult);
}

/// What callbacks open goes, too: it belongs to the old view.
void UIPopupBase::ForceDestroyAllPopup() {
    constexpr size_t MostFollowers = 16;  // a question that comes again until it is answered stays
    RemoveNullPopups();
    // With 3 popups open there are 19 rounds: 3 for them and 16 for what their callbacks open.
    // Rounds that find the stack empty do nothing.
    for (size_t i = Popups().size() + MostFollowers; i > 0; --i)
        if (UIPopupBase* top = GetLastPopup()) top->DestroyForcefully();
}

// ---- opening ----

Ptr<const Template> UIPopupBase::LoadTemplate(const String& path, bool builtIn) {
    return builtIn ? UILoader::LoadFromResource(path) : UILoader::LoadPopupPrefab(path);
}

void UIPopupBase::Fail(const String& path, const UIPopupCallback& callback) {
    LogError("popup " + path + " can't be opened");
    // Whoever waits for an answer gets one even though no popup ever appeared.
    if (callback) callback(UIPopupResult::Close);
}

GameObject* UIPopupBase::Make(const Ptr<const Template>& prefab) {
    World& world = Application::Instance()->GetWorld();
    const UICamera* camera = world.Service<UISystem>().CameraOf(LayerUi);
    PopupLayer* layer = PopupLayer::Instance();
    GameObject* parent = layer ? &layer->Object() : camera ? &camera->Object() : nullptr;
    if (!parent) return nullptr;
    GameObject& object = prefab->Instantiate(world, parent);
    // The layer must match the parent chosen above, or the camera that draws there would not show
    // the popup.
    VantorHelper::SetLayer(object, layer ? LayerPopup : LayerUi);
    object.SetLocalPosition({});
    object.SetLocalScale(1);
    return &object;
}

void UIPopupBase::Start(UIPopupCallback callback) {
    // Comes first, since the background and the animation below read the values it fills in.
    SetDefaultValues();
    if (!Object().Get<UIPanel>()) Object().Add<UIPanel>();
    GetWorld().StartPending();
    // Must precede the offset: what is saved here are the template's own values, to which the
    // offset is added.
    SaveOriginalDepth();
    SetPopupDepthOffset();
    SetAllowBackTouch(allowBackTouch);
    // Follows SetAllowBackTouch, so that the frame is measured at full size and the background is
    // already there to be scaled against the popup.
    CheckAndPlayPopAnim();
    _callback = std::move(callback);
    AddPopup(*this);
    if (uiBlockSec > 0) UIBlockerManager::BlockForSeconds(uiBlockSec);
    if (useBlurredBackground && PopupLayer::Instance()) PopupLayer::Instance()->ShowBlurredBackground(blurFadeInSec);
    onShowPopup()(*this);
    if (ByItself::Happens()) TouchShield::Cover(*this);
}

void UIPopupBase::SetDefaultValues() {
    // Negative means not set. A 0 is kept and means no fade.
    if (bgFadeInSec < 0) bgFadeInSec = DefaultBgFadeInSec;
    if (blurFadeInSec < 0) blurFadeInSec = DefaultBlurFadeInSec;
    if (bgColor == Color{0, 0, 0, 0}) bgColor = DefaultBgColor;
    // A curve with fewer than two keys has no course to follow, so it counts as missing.
    if (!popAnimCurve || popAnimCurve->keys.size() < 2) popAnimCurve = DefaultPopCurve();
    if (popAnimSec < 0) popAnimSec = DefaultPopAnimSec;
}

void UIPopupBase::SaveOriginalDepth() {
    _originalOrders.clear();
    std::vector<UIPanel*> panels;
    Object().GetAllInChildren(panels, true);
    for (UIPanel* panel : panels) _originalOrders.push_back({panel, panel->Depth(), panel->SortingOrder()});
}

void UIPopupBase::SetPopupDepthOffset() {
    // Based on the popup beneath, also while this one is the top one itself.
    RemoveNullPopups();
    auto& popups = Popups();
    const auto self = std::find(popups.begin(), popups.end(), Ref<UIPopupBase>(this));
    // A popup not yet on the stack stands above the current top, the lowest one has nothing
    // beneath, and any other stands above its neighbour.
    const UIPopupBase* beneath = self == popups.end() ? GetLastPopup() : self == popups.begin() ? nullptr : (self - 1)->Get();
    const UIPanel* base = beneath ? beneath->Object().Get<UIPanel>() : nullptr;
    // The wide steps leave room for a popup's inner panels. If the roots have a depth of 0 in
    // their templates, the first popup stands at 20000 and the second at 30000; a panel with depth
    // 5 in the second gets 30005.
    const int depth = base ? base->Depth() + 10000 : 20000;
    const int order = (base ? base->SortingOrder() + 1000 : 2000) + (aboveBlocker ? UIBlockerManager::SortingOrder : 0);
    for (const PanelOrder& o : _originalOrders) {
        if (!o.panel) continue;
        o.panel->SetDepth(o.depth + depth);
        o.panel->SetSortingOrder(o.sortingOrder + order);
    }
}

void UIPopupBase::RestoreOriginalDepth() {
    for (const PanelOrder& o : _originalOrders) {
        if (!o.panel) continue;
        o.panel->SetDepth(o.depth);
        o.panel->SetSortingOrder(o.sortingOrder);
    }
}

void UIPopupBase::RefreshDepth() {
    // Without this the offset would be saved as part of the template's values and added twice:
    // 20000 would become 40000. Saving anew also takes in panels that were added since.
    RestoreOriginalDepth();
    SaveOriginalDepth();
    SetPopupDepthOffset();
}

void UIPopupBase::StandAboveBlocker() {
    // Stays set, so later refreshes keep the popup above the blocker.
    aboveBlocker = true;
    RefreshDepth();
}

void UIPopupBase::SetAllowBackTouch(bool allow) {
    const auto child = [this](const char* name) -> GameObject& {
        GameObject& object = GetWorld().Create(name, &Object());
        object.SetLayer(Object().Layer());
        return object;
    };
    if (!_frame && !noFrameCollider) {
        // Measured before the background is made, whose 3160 by 1480 would otherwise count towards
        // the popup's size.
        const UIBounds bounds = BoundsOf(Object());
        _frame = &child("Frame");
        UIWidget& widget = _frame->Add<UIWidget>();
        widget.SetSize(int(bounds.Size().x), int(bounds.Size().y));
        widget.SetDepth(-1);
        // Takes touches that fall between the popup's buttons, which would otherwise reach the
        // large collider and count as touches outside.
        _frame->Add<UICollider>();
    }
    if (allow) {
        // With the collider off and the background gone, touches beside the popup reach what lies
        // beneath.
        if (UICollider* collider = Object().Get<UICollider>()) collider->SetEnabled(false);
        if (_background) _background->Destroy();
        _background = nullptr;
    } else {
        UICollider& collider = Object().GetOrAdd<UICollider>();
        collider.SetEnabled(true);
        collider.fitsWidget = false;
        collider.size = {3000, 2000};
        // This method can run more than once; removing the old handler first keeps one touch to
        // one OnClick.
        collider.Clicked.RemoveAllOf(this);
        collider.Clicked.Add(this, [this] { OnClick(); });
        if (!_background && !hideBackground) {
            _background = &child("Bg");
            UISprite& cover = _background->Add<UISprite>();
            cover.SetSprite("white");
            cover.SetSize(1580 * 2, 740 * 2);  // upright and very wide windows too
            cover.SetDepth(-2);
            cover.SetColor(bgColor);
            if (bgFadeInSec > 0) {
                cover.SetAlpha(0);
                GetWorld().GetTweens().Run(_background.Get(), 0, bgColor.a, {.seconds = bgFadeInSec, .clock = TweenClock::Unscaled},
                                           [&cover](float a) { cover.SetAlpha(a); });
            }
        }
    }
    allowBackTouch = allow;
}

void UIPopupBase::CheckAndPlayPopAnim() {
    if (!usePopAnimation) return;
    // The first size is set at once, so the popup isn't seen at full size before the animation
    // takes its first step.
    SetPopScale(popAnimCurve->At(0));
    // Unscaled time, so the animation doesn't depend on how fast the game's own clock runs.
    GetWorld().GetTweens().Run(this, 0, popAnimCurve->LastTime(), {.seconds = popAnimSec, .clock = TweenClock::Unscaled},
                               [this](float time) { SetPopScale(popAnimCurve->At(time)); });
}

void UIPopupBase::SetPopScale(float scale) {
    // Zero would leave the division below without a usable result.
    if (scale <= 0) scale = 0.000001f;
    Object().SetLocalScale(scale);
    // The background is a child and shrinks with the popup: at 0.9 it gets about 1.11, and the two
    // cancel out.
    if (_background) _background->SetLocalScale(1 / scale);  // goes on covering the screen
}

// ---- closing ----

void UIPopupBase::OnClick() {
    // With None as the outside result, a touch beside the popup is taken but closes nothing.
    if (!allowBackTouch && outsideTouchResult != UIPopupResult::None) CloseWithResult(outsideTouchResult);
}

void UIPopupBase::HideBg(float fadeOutSec) {
    if (UIWidget* cover = _background ? _background->widget : nullptr) {
        if (fadeOutSec <= 0) cover->SetAlpha(0);
        else
            GetWorld().GetTweens().Run(_background.Get(), cover->Alpha(), 0, {.seconds = fadeOutSec, .clock = TweenClock::Unscaled},
                                       [cover](float a) { cover->SetAlpha(a); });
    }
    if (!useBlurredBackground) return;
    // Cleared so that closing the popup later doesn't ask the layer a second time.
    useBlurredBackground = false;
    if (PopupLayer::Instance()) PopupLayer::Instance()->CheckAllPopupsAndHideBlurredBackground(fadeOutSec, nullptr);
}

void UIPopupBase::CloseWithResult(UIPopupResult result) {
    if (_isClosing) return;
    // CheckWhenClose may answer after the popup has gone, so the answer holds a Ref and tests it,
    // not a bare pointer.
    const Ref<UIPopupBase> self = this;
    CheckWhenClose(result, [self, result](bool allow) {
        if (!allow || !self || self->_isClosing) return;  // two answers may come for one popup
        UIPopupBase& popup = *self;
        // Set before the fade, so that further answers during it change nothing.
        popup._isClosing = true;
        if (popup.useBlurredBackground) {
            popup.useBlurredBackground = false;
            // The blur leaves in the same time and along the same curve as the popup itself, or at
            // once if the popup doesn't fade.
            if (PopupLayer* layer = PopupLayer::Instance())
                layer->CheckAllPopupsAndHideBlurredBackground(popup.usePopupFadeOut ? popup.popupFadeOutSec : 0, popup.popupFadeOutCurve);
        }
        if (!popup.usePopupFadeOut || popup.popupFadeOutSec <= 0) return popup.CloseInternal(result);
        FadedPanels panels;
        panels.Add(popup.Object());
        popup.GetWorld().GetTweens().Run(&popup, 1, 0,
                                         {.seconds = popup.popupFadeOutSec,
                                          .ease = popup.popupFadeOutCurve ? Ease::Curve : Ease::Linear,
                                          .curve = popup.popupFadeOutCurve,
                                          .clock = TweenClock::Unscaled,
                                          .done = [self, result] { self->CloseInternal(result); }},
                                         [panels](float share) { panels.Show(share); });
    });
}

void UIPopupBase::CloseInternal(UIPopupResult result) { Leave(result); }

void UIPopupBase::DestroyForcefully() {
    Leave(UIPopupResult::Close);
    if (!useBlurredBackground) return;
    useBlurredBackground = false;
    if (PopupLayer::Instance()) PopupLayer::Instance()->CheckAllPopupsAndHideBlurredBackground(0, nullptr);
}

void UIPopupBase::Leave(UIPopupResult result) {
    _isClosing = true;
    // Off the stack before the callback runs: a popup opened there takes its depth from what
    // really lies beneath, not from this one.
    RemovePopup(*this);
    RestoreOriginalDepth();
    // The callback is taken out before the call, so it runs once even if it leads back here.
    if (const UIPopupCallback callback = std::exchange(_callback, nullptr)) Guarded("popup's callback", [&] { callback(result); });
    onClosePopup()(*this);
    // Destroyed last, because the callback and the listeners may still read from the popup, such
    // as the name in UINicknamePopup.
    Object().Destroy();
}

}  // namespace game
