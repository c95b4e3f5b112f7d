#pragma once

#include "ui/UIPopupBase.h"

namespace engine {
class UILabel;
}

namespace game {

class UIModelViewer;

/// A door has opened: who waits there, and what it is. What opens while a request's results are applied waits, and is shown at a better
/// moment: also by the next sign-in, for whoever has closed the game before.
class UIUnlockPopup : public UIPopupBase {
    COMPONENT(UIUnlockPopup, UIPopupBase)
public:
    /// Who presents which content, and how he stands there.
    struct ModelConfig {
        int32_t unlockId = 0;
        int32_t actorRace = 0;
        String startAni = Empty;
        static const RecordType Type;
    };

    static void Push(int32_t id);
    /// One after the other. A change of the screen ends the row; the rest waits for the next call.
    static void ShowAll();
    /// Once nothing else lies over this screen and nobody speaks: first the player sees what came, then what has opened.
    static void ShowWhenFree();
    /// At once, waiting or not.
    static void ShowImmediately(int32_t id, UIPopupCallback callback);
    /// The last popup of a ShowAll was closed: tutorials may begin.
    static Event<>& onAllClosed();

    void Init(int32_t id);

private:
    static UIUnlockPopup* ShowInternal(int32_t id, UIPopupCallback callback);

    List<Ptr<ModelConfig>> configs;
    Ref<UIModelViewer> modelViewer;
    Ref<UILabel> labelName, labelDesc;
};

}  // namespace game
