#pragma once

#include "ui/UIInfo.h"

namespace game {

struct AchievementData;

enum class UIAchievementLocationType : int32_t { None = 0, Adventure = 1, FlagPvp = 3, GrandFlagPvp = 6, Mission = 24 };

/// Where something can be done for an achievement.
struct UIAchievementLocationInfoSource {
    UIAchievementLocationType type{};
    const AchievementData* achievement = nullptr;
    /// Of a hero's own list; all others name no place.
    static Ptr<UIAchievementLocationInfoSource> FindLocation(const AchievementData& achievement);
    /// Null: he can go there. Else the words that say why not.
    String WhyNot() const;
    void Go() const;
};

class UIAchievementLocationInfo : public UIInfo<UIAchievementLocationInfoSource> {
    COMPONENT(UIAchievementLocationInfo, UIInfo<UIAchievementLocationInfoSource>)
    LAYOUT_ASKS((), (Always, HasLocation = 13, HasNotLocation, CanGoThere))
public:
    void CheckAndMoveToLocation();

protected:
    void OnRefresh() override;
};

}  // namespace game
