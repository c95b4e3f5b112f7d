#pragma once

#include "core/Game.h"
#include "engine/input/InputEvent.h"
#include "engine/object/Component.h"
#include "engine/object/Routine.h"
#include "ui/ViewBase.h"

namespace engine {
class UICamera;
}

namespace game {

/// Every view stands below it. Opens the scene's main view, turns the back key into the right thing, and makes room when memory runs low.
class ViewRoot : public Component {
    COMPONENT(ViewRoot, Component)
public:
    static ViewRoot* Instance();
    bool IsPreloadedView(const ViewBase& view) const;

    /// For films of the game: no interface is drawn, but in a battle that stands still. The back key ends it.
    bool IsRecodingMode() const { return _isRecordingMode; }
    void SetIsRecodingMode(bool value) { _isRecordingMode = value; }
    static inline Func<bool()> isBattlePaused;  // told by the battle screen
    static inline Func<bool()> isHeroLed;       // and whether arrows lead somebody

    /// The first rule that applies decides: popups, then whoever registered below, then one view back.
    void OnBackButton();

    /// Tutorials, speech, chat, quick menu, a page with a way out of its own: asked in this order, before the view is left. True: handled.
    enum class BackOrder { Tutorial, Speech, Chat, QuickMenu, Page, Count };
    static void SetBackHandler(BackOrder order, Func<bool()> handler);
    /// Something forbids going back at all for now.
    static void AddBackLock(Func<bool()> isLocked);

protected:
    void OnStart() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    Routine DoBackButton();
    void OnKey(Key key);
    void Note(Key key);
    void OnLowMemory();
    Routine CleanupMemory();

    ViewType mainViewType = ViewType::NoView;
    List<Ref<ViewBase>> preloadedViews;
    List<Ref<UICamera>> hiddenCameras;
    double _lastLowMemoryCleanupTime = 0;
    bool _isRecordingMode = false, _ignoreKey = false;

    // A key that is pressed twice out of habit means what was there when it was pressed first.
    Key lastKey = Key::None;
    double lastKeyAt = -1, cameAt = -1;  // the latter: what a key may answer
    bool isEcho = false, isStriking = false, wasPaused = false;
    double thumbRestedFor = 0;
};

}  // namespace game
