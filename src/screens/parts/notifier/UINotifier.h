#pragma once

#include <vector>

#include "engine/base/Hook.h"
#include "engine/object/Component.h"
#include "engine/object/Members.h"
#include "engine/object/Routine.h"
#include "screens/parts/notifier/NotifierManager.h"

namespace engine {
class UILabel;
}

namespace game {

/// A badge that shows while something waits for the player behind its button, and how much.
///
/// Badges on children count towards the one on their parent and show nothing themselves.
class UINotifier : public Component {
    COMPONENT(UINotifier, Component)
public:
    String notifierName;  // by which other badges repeat this one
    /// After a change call Invalidate.
    List<NotifierType> types;
    /// The name of a place behind the button, where much may wait for long: counts only what has come since the button was last pressed.
    String newsOf;
    bool isNewEachDay = false;  // what waits there comes anew each morning

    /// Whether the badge's button leads nowhere now: what nobody can see to is no news. Without it all lead somewhere.
    static inline Hook<bool(const UINotifier&)> leadsNowhere{"UINotifier::leadsNowhere", "the menu"};

    /// Counts anew, soon.
    virtual void Invalidate() {}
    /// Counts now, shows it, and answers it.
    virtual int32_t InvalidateIndirect() { return 0; }
    int32_t NotifyCount() const { return _notifyCount; }
    const List<Ref<UINotifier>>& Children() const { return _children; }
    /// Counts towards the badge around it, and shows nothing itself.
    bool IsNested() const { return bool(_parentNotifier); }
    /// Counts on and shows nothing, as long as others matter more.
    void HoldBack(bool holds);

protected:
    void OnEnable() override;
    void OnDisable() override;
    void Init();
    virtual void OnInited() {}
    int32_t Count(const NotifierContextBase* context);

private:
    int32_t NewsIn(int32_t count) const;

    Ref<GameObject> target;
    Ref<UILabel> countLabel;

    List<Ref<UINotifier>> _children;
    Ref<UINotifier> _parentNotifier;
    int32_t _notifyCount = 0, _waiting = 0;  // of which some may be no news
    bool _inited = false, _isHeldBack = false;
};

/// A badge that asks about something. A screen gives it what it shows; with `useDefaultContext` it asks about everything.
template <class ContextT>
class UINotifierEx : public UINotifier {
    COMPONENT(UINotifierEx, UINotifier)
public:
    UINotifierEx& SetContext(Ptr<ContextT> context) {
        _context = std::move(context);
        Invalidate();
        return *this;
    }
    void Invalidate() override {
        Init();
        NotifierManager::Instance().ScheduleInvalidate(*this);
    }
    int32_t InvalidateIndirect() override {
        Init();
        return Count(_context.get());
    }

protected:
    void OnInited() override {
        if (useDefaultContext) SetContext(std::make_shared<ContextT>());
    }
    bool useDefaultContext = false;

private:
    Ptr<ContextT> _context;
};
TEMPLATE_MEMBERS((class ContextT), UINotifierEx, (ContextT), useDefaultContext)

/// Counts its badges anew again and again while it is switched on: for what changes by time alone. Without targets it means all below it.
class UINotifierInvalidator : public Component {
    COMPONENT(UINotifierInvalidator, Component)
protected:
    void OnEnable() override;

private:
    Routine InvalidateIntervally();
    List<Ref<UINotifier>> targets;
    float interval = 0;  // seconds; 0: never
    std::vector<UINotifier*> _below;
};

}  // namespace game
