/*
 * Registers three hooks that let tutorials and the guide read and steer the field. The first two
 * give tutorials the defeat flag of the field's view and the lamp behind the open entry popup. The
 * third, LockPicking, stops the leader and puts a filter before the field's picking, so that a tap
 * gets through only on the wanted object. Filter and returned function share one state, and
 * whichever comes first ends the lock.
 */
#include "battle/show/screen/PlayerController.h"
#include "data/AdventureRecords.h"
#include "engine/base/Hook.h"
#include "screens/adventure/field/AdventureEntityObject.h"
#include "screens/adventure/field/AdventureViewContextNew.h"
#include "screens/adventure/field/AdventureViewParam.h"
#include "screens/adventure/map/UIAdventureEntryPopup.h"
#include "screens/lesson/UIGuide.h"
#include "screens/parts/menu/Tutorials.h"
#include "ui/ViewLoader.h"

// What lessons ask of the road.

namespace game {
namespace {

/// Who stands still: the finger that picks would lead him away.
struct HeldLeader {
    bool wasActive = false, isHeld = false;
    void Hold() {
        if (!PlayerController::HasInstance()) return;
        wasActive = PlayerController::Instance().IsActive();
        isHeld = true;
        PlayerController::Instance().SetIsActive(false);
    }
    void Release() {
        // The exchange makes a second call harmless: after a pick has released him, the unlocking
        // function can't write the old state over a newer one.
        if (std::exchange(isHeld, false) && PlayerController::HasInstance()) PlayerController::Instance().SetIsActive(wasActive);
    }
};

/// Nobody else can be picked until he has been, or until the lesson points elsewhere.
Func<void()> LockPicking(GameObject& target, Func<void()> picked) {
    // A target without an entity object, or no current field, gives an empty function and leaves
    // the leader untouched.
    const auto* wanted = target.Get<AdventureEntityObject>();
    AdventureViewContextNew* field = wanted ? AdventureViewContextNew::GetCurrentContext() : nullptr;
    if (!field) return nullptr;
    const auto leader = std::make_shared<HeldLeader>();
    const auto isOver = std::make_shared<bool>(false);
    leader->Hold();
    field->AddPickingAdventureEntityObjectFilter([wanted = Ref<const AdventureEntityObject>(wanted), leader, isOver,
                                                  picked = std::move(picked)](const AdventureEntityObject& object) {
        // An ended lock lets the tap through, and a filter that returns true is taken off the list
        // by OnTouchEnd. Unlocking therefore needn't remove it.
        if (*isOver || !wanted) return true;
        if (&object != wanted.Get()) return false;
        *isOver = true;
        leader->Release();
        picked();
        return true;
    });
    return [leader, isOver] {
        *isOver = true;
        leader->Release();
    };
}

const Fills hooks([] {
    Tutorials::defeatToExplain = []() -> bool* {
        // The hook hands out the address of the flag itself, so the caller works on the view's own
        // value; null without a view parameter.
        auto* road = ViewLoader::Instance().GetViewParam<AdventureViewParam>(ViewType::AdventureView);
        return road ? &road->battleDefeatAndRequiresGuide : nullptr;
    };
    Tutorials::lampOfEntry = [] {
        const auto* entry = dynamic_cast<const UIAdventureEntryPopup*>(UIPopupBase::GetLastPopup());
        return entry ? std::pair{entry->PointData().areaId, entry->PointData().openOrder} : std::pair{-1, -1};
    };
    UIGuide::lockPicking = LockPicking;
});

}  // namespace
}  // namespace game
