#pragma once

#include "engine/base/Hook.h"
#include "engine/object/Asset.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UILabel;
}

namespace game {

/// Celebrates a content that has just opened. What opens while a request's results are applied waits, and is shown together at a
/// better moment.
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
    static void ShowAll();
    /// At once, waiting or not.
    static void ShowImmediately(int32_t id, UIPopupCallback callback);
    /// The last popup of a ShowAll was closed: tutorials may begin.
    static Event<>& onAllClosed();
    /// Shows a hero in a place of the popup; set by whoever draws heroes.
    static inline Hook<void(GameObject& place, int32_t actorRace, const String& startAni)> showModel{"UIUnlockPopup::showModel",
                                                                                                     "heroes on panels"};

    void Init(int32_t id);

private:
    static UIUnlockPopup* ShowInternal(int32_t id, UIPopupCallback callback);

    List<Ptr<ModelConfig>> configs;
    Ref<GameObject> modelViewer, objEffectRoot;
    Ref<UILabel> labelName, labelDesc;
    AssetRef<const Template> objEffectPrefabPath;
};

}  // namespace game
