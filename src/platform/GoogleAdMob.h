#pragma once

#include "core/Singleton.h"
#include "engine/object/Routine.h"

namespace game::SDK {

/// Adverts that pay the player for watching. One at a time; every request is answered once.
class GoogleAdMob : public Component, public Singleton<GoogleAdMob> {
    COMPONENT(GoogleAdMob, Component)
public:
    static constexpr const char* ObjectName = "~GoogleAdMob";

    /// Answers whether the reward was earned. What went wrong is told to the player before.
    void ShowRewardedAd(const String& rewardAdUnitId, Func<void(bool)> callback);
    bool IsShowing() const { return _rewardedAdShowing; }

private:
    Routine Show(String unitId, Func<void(bool)> callback);

    bool _rewardedAdShowing = false;
};

}  // namespace game::SDK
