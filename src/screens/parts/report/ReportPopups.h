#pragma once

#include "account/economy/GameResourceDataUtil.h"
#include "data/LayoutRecords.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UILabel;
}

namespace game {

class UIModelViewer;

/// A chest from the battle. It opens by itself, or as soon as somebody touches it, and then shows what was in it.
class UIReportChestPopup : public UIPopupBase {
    COMPONENT(UIReportChestPopup, UIPopupBase)
public:
    /// As fine a chest as the best thing in it.
    static void Show(const GameResources& gameResources, UIPopupCallback callback);
    static void Show(const GameResources& gameResources, ChestType chestType, UIPopupCallback callback);
    /// Closing it is opening it, once.
    void CheckWhenClose(UIPopupResult, Func<void(bool)> answer) override;

private:
    Ref<UIModelViewer> modelViewer;
    float openingDuration = 0.8f, openedDuration = 0.5f;  // until the lid is up, and then until things are shown
    float waitingTimeForAutoOpen = 3;
    GameResources _gameResources = Empty;
    bool _isOpening = false;
    ChestType _chestType = ChestType::Normal;
};

/// "Kew found something more": what a companion's support has added. Comes and goes by itself, in real time.
class UIReportViewRozoBonusPopup : public UIPopupBase {
    COMPONENT(UIReportViewRozoBonusPopup, UIPopupBase)
public:
    static void Show(UIPopupCallback callback);

private:
    void PlayAnim();
    Ref<UIPanel> alphaPanel;
    float duration = 1.2f;
};

/// After a defeat: one way to get stronger, or two.
class UIReportRecommendPopup : public UIPopupBase {
    COMPONENT(UIReportRecommendPopup, UIPopupBase)
public:
    struct Way {
        String label = Empty;
        Func<void()> go;
    };
    static void Show(const String& title, const String& desc, Way first, Way second);
    void OnBtn1() { Go(_btn1Functor); }
    void OnBtn2() { Go(_btn2Functor); }

private:
    static void Go(const Func<void()>& way) {
        if (way) way();
    }
    Ref<UILabel> labelTitle, labelDesc, labelOneBtn_Btn1, labelTwoBtn_Btn1, labelTwoBtn_Btn2;
    Ref<GameObject> rootOneBtn, rootTwoBtn;
    Func<void()> _btn1Functor, _btn2Functor;
};

}  // namespace game
