#pragma once

#include "core/Game.h"
#include "core/ViewParam.h"
#include "engine/object/Asset.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "engine/object/Template.h"
#include "ui/ViewType.h"

namespace game {

class ViewBase;

/// A sub-screen of a view: one tab, one mode. Its object is active only while it is current.
class ViewContext : public Component {
    COMPONENT(ViewContext, Component)
public:
    void SetOwner(ViewBase& owner, const String& name);
    template <class T>
    T* GetOwner() const {
        return dynamic_cast<T*>(_owner.Get());
    }
    const String& GetName() const { return _name; }
    uint32_t Visit() const;  // of its view

    virtual void Startup();
    virtual void Enter() { OnEnter(); }
    virtual void Exit() { OnExit(); }
    virtual void Cleanup() { OnCleanup(); }

protected:
    virtual void ResetPrivateVariables() {}
    virtual void OnStartup() {}
    virtual void OnEnter() {}
    virtual void OnExit() {}
    virtual void OnCleanup() {}

private:
    Ref<ViewBase> _owner;
    String _name;
};

/// One sub-screen as a view's template names it. Without an instance it is loaded from a template of its own when first needed.
struct ViewContextConfig {
    String name;
    Ref<ViewContext> context;
    AssetRef<Template> prefab;
    static const RecordType Type;
};

/// A screen. The loader starts it with its parameter, then keeps the sub-screen that it names current, and cleans it up when it is left.
class ViewBase : public Component {
    COMPONENT(ViewBase, Component)
public:
    /// That of its class, or of the nearest one that is a declared screen.
    virtual game::ViewType ViewType() const;
    virtual Ptr<ViewParam> NewViewParam() const { return nullptr; }

    bool IsStarted() const { return _isStarted; }
    double LastStartedTime() const { return _lastStartedTime; }
    /// Views are kept and entered again: each visit has its number, and there is one for the time between two of them.
    uint32_t Visit() const { return _visit; }
    /// For whatever is answered later: `then` comes to nothing once the player has left, also when he has come back meanwhile.
    template <class Then>
    auto Here(Then then) {
        return [self = Ref<ViewBase>(this), of = _visit, then = std::move(then)](auto&&... args) mutable {
            if (self && self->_visit == of) then(args...);
        };
    }
    template <class T>
    T* GetViewParam() const {
        return dynamic_cast<T*>(_param.get());
    }

    void Startup(const Ptr<ViewParam>& param);
    void Cleanup();
    /// Leaves the current sub-screen and enters the one of that name, if there is one.
    void ChangeContext(const String& name);
    template <class T>
    T* GetCurrentViewContext() const {
        return _currentContextConfig ? dynamic_cast<T*>(_currentContextConfig->context.Get()) : nullptr;
    }
    const String& CurrentContextName() const;
    /// Views with tabs whose title depends on the open one answer its number.
    virtual int32_t GetCurTabMenuType() const { return 0; }
    void UpdateContext();

    /// May the view be left? Answer once, now or later.
    virtual void CheckWhenBack(Func<void(bool)> callback) { callback(true); }
    virtual void CheckWhenPush(Func<void(bool)> callback) { callback(true); }

    Event<ViewContext&> onBeforeEnterViewContext, onAfterEnterViewContext, onBeforeExitViewContext, onAfterExitViewContext;

protected:
    virtual void ResetPrivateVariables() {}
    virtual void OnStartup() {}
    virtual void OnCleanup() {}
    virtual void OnContextLoaded(ViewContext&) {}
    virtual void OnContextStartedUp(ViewContext&) {}
    virtual void OnContextEntered(ViewContext&) {}
    virtual void OnContextExited(ViewContext&) {}
    virtual void OnContextCleanedUp(ViewContext&) {}
    /// Views with tabs answer the chosen tab's key.
    virtual String GetTargetViewContextName() const { return Empty; }
    void OnUpdate() override;

    List<Ptr<ViewContextConfig>> contextConfigs;

private:
    void Bind(ViewContextConfig& config);
    void CheckAndLoadDynamicViewContext(ViewContextConfig& config);

    Ptr<ViewParam> _param;
    Ptr<ViewContextConfig> _currentContextConfig;
    double _lastStartedTime = 0;
    uint32_t _visit = 0;
    bool _isStarted = false, _updateContext = false;
};

/// A view whose parameter has a type.
template <class ParamT>
class ViewBaseEx : public ViewBase {
    COMPONENT(ViewBaseEx, ViewBase)
public:
    using ParamType = ParamT;
    Ptr<ViewParam> NewViewParam() const override { return std::make_shared<ParamT>(); }
    ParamT* Param() const { return GetViewParam<ParamT>(); }
};

/// A sub-screen that knows its view's type.
template <class ViewT, class ParamT>
class ViewContextEx : public ViewContext {
    COMPONENT(ViewContextEx, ViewContext)
public:
    ViewT* View() const { return GetOwner<ViewT>(); }
    ParamT* Param() const {
        const ViewT* view = View();
        return view ? view->Param() : nullptr;
    }
};

}  // namespace game

#include "engine/object/Members.h"

namespace game {
TEMPLATE_MEMBERS((class ParamT), ViewBaseEx, (ParamT))
TEMPLATE_MEMBERS((class ViewT, class ParamT), ViewContextEx, (ViewT, ParamT))
}  // namespace game
