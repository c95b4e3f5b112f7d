#pragma once

#include "engine/base/List.h"
#include "engine/base/Ptr.h"
#include "engine/object/GameObject.h"
#include "ui/ViewType.h"

namespace engine {
struct RecordType;
}

namespace game {

class ViewBase;
class ViewContext;

/// A view, or with a name only that of its sub-screens whose object is called so.
struct UISwitcherByViewType {
    ViewType value = ViewType::NoView;
    String filterContextName;
    static const RecordType Type;
};

/// Objects that belong to some views.
struct UISwitcherByViewTypeConfig {
    List<Ptr<UISwitcherByViewType>> values;
    List<Ref<GameObject>> targets;
    static const RecordType Type;
};

/// Shows what belongs to the view that is open, by itself: for what stands around all views, like bars and menus.
///
/// When a view opens, the first group that names it is shown and those before it are hidden; later ones stay as they are. Groups for
/// a sub-screen wait until one is entered. The default group is shown when no other is.
class UIAutoSwitcherByViewType : public Component {
    COMPONENT(UIAutoSwitcherByViewType, Component)
protected:
    void OnStart() override;

private:
    void OnAfterStartupView(ViewBase& view);
    void OnAfterEnterViewContext(ViewContext& context);
    void Switch(ViewType value);
    void Switch(ViewType viewType, const String& contextName);

    Ptr<UISwitcherByViewTypeConfig> defaultConfig;
    List<Ptr<UISwitcherByViewTypeConfig>> configs;
};

}  // namespace game
