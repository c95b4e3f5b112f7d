/*
 * Runs the life of a view and of its contexts, of which at most one is current. Startup binds and
 * starts the contexts that are there; from then on OnUpdate compares the wanted name with the
 * current one, and ChangeContext leaves the old context and enters the new. One that has only a
 * prefab is made when it is first entered. Cleanup leaves the current context, cleans up them all,
 * and allows another Startup.
 */
#include "ui/ViewBase.h"

#include "engine/base/Guard.h"
#include "engine/object/MayLack.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/ui/UIWidget.h"
#include "ui/UILoader.h"

namespace game {

RECORD(ViewContextConfig, name, context, prefab)
MEMBERS(ViewContext)
MEMBERS(ViewBase, contextConfigs)
MAY_LACK(ViewBase, contextConfigs)

void ViewContext::SetOwner(ViewBase& owner, const String& name) {
    _owner = &owner;
    _name = name;
}

uint32_t ViewContext::Visit() const { return _owner ? _owner->Visit() : 0; }
void ViewContext::Startup() {
    ResetPrivateVariables();
    OnStartup();
}

game::ViewType ViewBase::ViewType() const {
    // Goes from the view's own type up through its bases, so a class whose name is not in the enum
    // takes the type of its nearest base that is.
    for (const ComponentType* type = &GetType(); type; type = type->base)
        for (const EnumType::Name& known : EnumTypeOf<game::ViewType>()->names)
            if (std::string_view(known.name) == type->name) return game::ViewType(known.value);
    return game::ViewType::NoView;
}

const String& ViewBase::CurrentContextName() const {
    static const String none;
    return _currentContextConfig ? _currentContextConfig->name : none;
}

void ViewBase::Bind(ViewContextConfig& config) {
    config.context->Object().SetActive(false);
    config.context->SetOwner(*this, config.name);
    OnContextLoaded(*config.context);
}

void ViewBase::Startup(const Ptr<ViewParam>& param) {
    if (_isStarted) return;
    _param = param;
    // Rises here and again in Cleanup, so the number differs between one opening, the time after
    // it and the next opening.
    ++_visit;
    _isStarted = true;  // before anything can fail: what was begun is put away again
    for (const auto& config : contextConfigs)
        if (config->context) Bind(*config);
    // What the template has just made is ready before the view's own start-up asks for it.
    GetWorld().StartPending();
    ResetPrivateVariables();
    OnStartup();
    for (const auto& config : contextConfigs) {
        // One that has only a prefab is passed over here; CheckAndLoadDynamicViewContext starts it
        // later.
        if (!config->context) continue;
        config->context->Startup();
        OnContextStartedUp(*config->context);
    }
    // Set last, so that OnUpdate enters no context before all of them have started.
    _updateContext = true;
    _lastStartedTime = GetWorld().Clock().unscaledTime;
}

void ViewBase::Cleanup() {
    if (!_isStarted) return;
    ++_visit;
    _updateContext = false;
    // Null only leaves the current context. The flag above is off by then, so no update enters
    // another.
    ChangeContext(nullptr);
    for (const auto& config : contextConfigs) {
        if (!config->context) continue;
        Guarded(config->context->GetType().name, [&] { config->context->Cleanup(); });
        OnContextCleanedUp(*config->context);
    }
    Guarded(GetType().name, [&] { OnCleanup(); });
    _isStarted = false;
}

void ViewBase::ChangeContext(const String& name) {
    // A copy of the pointer, which still holds the old config when the member is cleared below.
    if (const Ptr<ViewContextConfig> old = _currentContextConfig) {
        if (!name.IsNull() && old->name == name) return;
        if (old->context) {
            ViewContext& context = *old->context;
            onBeforeExitViewContext(context);
            Guarded(context.GetType().name, [&] { context.Exit(); });
            onAfterExitViewContext(context);
            OnContextExited(context);
            context.Object().SetActive(false);
        }
        // Cleared before the search, so an unknown name or a prefab that cannot be loaded leaves
        // the view without a context.
        _currentContextConfig = nullptr;
    }
    if (name.IsNull()) return;
    for (const auto& config : contextConfigs) {
        if (!(config->name == name)) continue;
        CheckAndLoadDynamicViewContext(*config);
        if (!config->context) return;
        // Set before Enter, so that CurrentContextName already gives the new name there.
        _currentContextConfig = config;
        ViewContext& context = *config->context;
        context.Object().SetActive(true);
        GetWorld().StartPending();
        onBeforeEnterViewContext(context);
        context.Enter();
        onAfterEnterViewContext(context);
        OnContextEntered(context);
        return;
    }
}

void ViewBase::CheckAndLoadDynamicViewContext(ViewContextConfig& config) {
    if (config.context) return;
    Ptr<const Template> prefab = config.prefab.Get();
    if (!prefab) {
        const std::string view = NameOf(ViewType());
        // For a view named Shop and a context named Main this is
        // Ui/Prefab/View/Shop/ShopContextMain.
        prefab = UILoader::LoadPrefab("Ui/Prefab/View/" + view + "/" + view + "Context" + config.name);
    }
    if (!prefab) return;
    GameObject& object = prefab->Instantiate(GetWorld(), &Object());
    object.SetLocalPosition({});
    object.SetLocalScale(1);
    config.context = object.Get<ViewContext>();
    if (!config.context) {
        LogError(prefab->Path() + ": no view context on its root");
        object.Destroy();
        return;
    }
    if (object.widget) object.widget->AnchorTo(&Object(), 0, 0, 0, 0);
    // A late context goes through the same steps, in the same order, as those in Startup.
    Bind(config);
    config.context->Startup();
    OnContextStartedUp(*config.context);
}

void ViewBase::UpdateContext() {
    const String target = GetTargetViewContextName();
    // A null target is replaced by Empty, since null would make ChangeContext leave without
    // looking for a context to enter.
    if (!_currentContextConfig || !(_currentContextConfig->name == target)) ChangeContext(target.IsNull() ? String(Empty) : target);
}

void ViewBase::OnUpdate() {
    if (_updateContext) UpdateContext();
}

}  // namespace game
