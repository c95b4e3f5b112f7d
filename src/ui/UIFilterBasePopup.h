#pragma once

#include "engine/object/Members.h"
#include "engine/object/Routine.h"
#include "engine/object/World.h"
#include "ui/UIPopupBase.h"
#include "ui/UITab.h"

namespace engine {
class UILabel;
}

namespace game {

/// What both ways are called for what a list is sorted by: "A to Z", "Highest first". A button has two labels, chosen or not.
void NameSortWays(const String& sorterType, const List<Ref<UILabel>>& descending, const List<Ref<UILabel>>& ascending);

/// Sorts and filters the list of whoever opened it, while it is open: both share one context.
///
/// ContextT has `isAscending` and `sorterType`. What the popup's own tabs say while they are set up, and for one frame after that, changes
/// nothing yet: the callback then hears false and must not renew its list.
template <class ContextT>
class UIFilterBasePopup : public UIPopupBase {
    COMPONENT(UIFilterBasePopup, UIPopupBase)
public:
    using CallbackDelegate = Func<void(bool canRenew)>;

    virtual void Init(const Ptr<ContextT>& ctx, CallbackDelegate cb) {
        _callback = std::move(cb);
        _context = ctx;
        _canRenew = false;
        if (sortTypeTab) sortTypeTab->Init(ctx->sorterType);
        ShowOrder();
    }
    virtual void Reset() {
        OnReset();
        ShowOrder();
    }
    void ChangeSorterOrder(bool isAscending) {
        _context->isAscending = isAscending;
        ShowOrder();
        Changed();
    }
    void SortAscending() { ChangeSorterOrder(true); }
    void SortDescending() { ChangeSorterOrder(false); }
    void ChangeSorterType(const String& sorterType) {
        if (!_context) return;
        const String before = std::exchange(_context->sorterType, sorterType);
        if ((sorterType == "Name") != (before == "Name"))
            _context->isAscending = sorterType == "Name";  // the best first, but names from A on
        ShowOrder();
        Changed();
    }
    bool CanRenew() const { return _canRenew; }
    const Ptr<ContextT>& Context() const { return _context; }

protected:
    void OnEnable() override {
        this->GetWorld().Start(*this, Wait(false));  // always: whoever opens it again sets it up after this
    }
    void Changed() {
        if (_callback) _callback(_canRenew);
    }

    Ref<GameObject> sortAscending, sortDescending;
    Ref<UITabString> sortTypeTab;
    List<Ref<UILabel>> labelsDescending, labelsAscending;

private:
    void OnReset() {
        _canRenew = false;
        _context->isAscending = false;
        this->GetWorld().Start(*this, Wait(true));
    }
    void ShowOrder() {
        if (sortAscending) sortAscending->SetActive(_context->isAscending);
        if (sortDescending) sortDescending->SetActive(!_context->isAscending);
        NameSortWays(_context->sorterType, labelsDescending, labelsAscending);
    }
    Routine Wait(bool waitForRenew) {
        co_await NextFrame();
        _canRenew = true;
        if (waitForRenew) Changed();
    }

    CallbackDelegate _callback;
    Ptr<ContextT> _context;
    bool _canRenew = false;
};
TEMPLATE_MEMBERS((class ContextT), UIFilterBasePopup, (ContextT), sortAscending, sortDescending, sortTypeTab, labelsDescending,
                 labelsAscending)

}  // namespace game
