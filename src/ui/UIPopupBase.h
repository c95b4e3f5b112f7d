#pragma once

#include "core/Game.h"
#include "engine/base/Log.h"
#include "engine/object/Ease.h"
#include "engine/object/Event.h"
#include "engine/object/GameObject.h"
#include "engine/object/Template.h"

namespace engine {
class UIPanel;
class UITexture;
}  // namespace engine

namespace game {

enum class UIPopupResult : int32_t { None = -1, Ok, Yes, No, Ignore, Cancel, Close };
const EnumType* EnumNames(const UIPopupResult*);

/// Told once how a popup was closed. A popup that can't open tells Close at once.
using UIPopupCallback = Func<void(UIPopupResult)>;

/// The base of every popup: a stack of them, each above the one beneath, the top one on a layer of its own over a dimmed or blurred screen.
class UIPopupBase : public Component {
    COMPONENT(UIPopupBase, Component)
public:
    /// By the file name at the end of the path, from the popups' bundle. Null when there is no such template; the callback then hears
    /// Close.
    template <class T>
    static T* Show(const String& prefabPath, UIPopupCallback callback = nullptr) {
        return Open<T>(LoadTemplate(prefabPath, false), prefabPath, std::move(callback));
    }
    /// From what is built in: usable before any content is there.
    template <class T>
    static T* ShowFromResource(const String& prefabPath, UIPopupCallback callback = nullptr) {
        return Open<T>(LoadTemplate(prefabPath, true), prefabPath, std::move(callback));
    }
    template <class T>
    static void CloseSpecifiedPopups() {
        const List<Ref<UIPopupBase>> open = Popups();
        for (size_t i = open.size(); i-- > 0;)
            if (T* popup = dynamic_cast<T*>(open[i].Get())) popup->CloseWithResult(popup->outsideTouchResult);
    }

    static List<Ref<UIPopupBase>>& Popups();
    static UIPopupBase* GetLastPopup();
    static void RemoveNullPopups();
    static int CalcDepth();
    static int CalcSortingOrder();
    static void CloseAllPopup();
    /// No question, no fading: the view changes. Callbacks hear Close.
    static void ForceDestroyAllPopup();

    // ---- what buttons are bound to ----
    void Ok() { CloseWithResult(UIPopupResult::Ok); }
    void Yes() { CloseWithResult(UIPopupResult::Yes); }
    void No() { CloseWithResult(UIPopupResult::No); }
    void Ignore() { CloseWithResult(UIPopupResult::Ignore); }
    void Cancel() { CloseWithResult(UIPopupResult::Cancel); }
    void Close() { CloseWithResult(UIPopupResult::Close); }
    void OnClick();  // a touch beside the popup
    void CloseWithResult(UIPopupResult result);

    /// Answer once, now or later; false leaves the popup open.
    virtual void CheckWhenClose(UIPopupResult, Func<void(bool)> answer) { answer(true); }

    /// Panels were added since: puts all of them above the popup beneath again.
    void RefreshDepth();
    void SetAllowBackTouch(bool allow);
    void HideBg(float fadeOutSec);
    void DestroyForcefully();
    /// The client's own prompts stay touchable while input is blocked.
    void StandAboveBlocker();

    static Event<UIPopupBase&>& onShowPopup();
    static Event<UIPopupBase&>& onClosePopup();

    bool allowBackTouch = false, hideBackground = false, noFrameCollider = false, useBlurredBackground = false;
    UIPopupResult outsideTouchResult = UIPopupResult::Close;

protected:
    float uiBlockSec = 0;
    Color bgColor{0, 0, 0, 0};
    float bgFadeInSec = -1, blurFadeInSec = -1;
    bool usePopAnimation = true;
    Ptr<Curve> popAnimCurve;
    float popAnimSec = -1;
    bool usePopupFadeOut = true;
    Ptr<Curve> popupFadeOutCurve;
    float popupFadeOutSec = 0.12f;

private:
    static Ptr<const Template> LoadTemplate(const String& path, bool builtIn);
    static GameObject* Make(const Ptr<const Template>& prefab);
    static void Fail(const String& path, const UIPopupCallback& callback);
    void Start(UIPopupCallback callback);

    template <class T>
    static T* Open(const Ptr<const Template>& prefab, const String& path, UIPopupCallback callback) {
        GameObject* object = prefab ? Make(prefab) : nullptr;
        T* popup = object ? object->Get<T>() : nullptr;
        if (!popup) {
            if (object) object->Destroy();
            Fail(path, callback);
            return nullptr;
        }
        popup->UIPopupBase::Start(std::move(callback));
        return popup;
    }

    void SetDefaultValues();
    void SaveOriginalDepth();
    void SetPopupDepthOffset();
    void RestoreOriginalDepth();
    void CheckAndPlayPopAnim();
    void SetPopScale(float scale);
    void CloseInternal(UIPopupResult result);
    void Leave(UIPopupResult result);
    static void AddPopup(UIPopupBase& popup);
    static void RemovePopup(UIPopupBase& popup);

    struct PanelOrder {
        Ref<UIPanel> panel;
        int depth, sortingOrder;
    };
    List<PanelOrder> _originalOrders;
    UIPopupCallback _callback;
    Ref<GameObject> _background, _frame;
    bool _isClosing = false, aboveBlocker = false;
};

}  // namespace game
