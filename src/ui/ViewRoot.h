#pragma once

#include "core/Game.h"
#include "engine/input/InputEvent.h"
#include "engine/object/Component.h"
#include "engine/object/Routine.h"
#include "ui/ViewBase.h"

namespace game {

/// Every view stands below it. Opens the scene's main view, and turns the back key into the right thing.
class ViewRoot : public Component {
    COMPONENT(ViewRoot, Component)
public:
    static ViewRoot* Instance();
    bool IsPreloadedView(const ViewBase& view) const;

    /// The first rule that applies decides: popups, then whoever registered below, then one view back.
    void OnBackButton();

    /// Tutorials, speech, chat, quick menu: asked in this order, before the view is left. True: handled.
    enum class BackOrder { Tutorial, Speech, Chat, QuickMenu, Count };
    static void SetBackHandler(BackOrder order, Func<bool()> handler);
    /// Something forbids going back at all for now.
    static void AddBackLock(Func<bool()> isLocked);

protected:
    void OnStart() override;
    void OnDestroy() override;

private:
    Routine DoBackButton();
    void OnKey(Key key);

    ViewType mainViewType = ViewType::NoView;
    List<Ref<ViewBase>> preloadedViews;
    bool _ignoreKey = false;
};

}  // namespace game
