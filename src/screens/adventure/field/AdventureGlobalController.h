#pragma once

#include "core/Singleton.h"

namespace game {

/// Counts what the whole field waits for: talk, offers, fades, teleports, and the time in which another screen is open. Meanwhile the
/// player leads nobody.
///
/// Ends with the field's scene, and begins with one, until the field is open.
class AdventureGlobalController : public Component, public Singleton<AdventureGlobalController> {
    COMPONENT(AdventureGlobalController, Component)
public:
    static constexpr const char* ObjectName = "~AdventureGlobalController";
    static constexpr bool DiesWithItsScene = true;

    void IncExclusiveAction();
    void DecExclusiveAction();
    /// The field opens: whatever held it up before has ended.
    void Release();
    bool IsInExclusiveAction() const { return _exclusiveActionCnt > 0; }

protected:
    void OnCreate() override { IncExclusiveAction(); }

private:
    int _exclusiveActionCnt = 0;
};

}  // namespace game
