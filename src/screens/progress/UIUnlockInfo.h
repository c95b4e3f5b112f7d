#pragma once

#include "ui/UIInfo.h"

namespace game {

struct UnlockData;

/// Which content a panel speaks of.
struct UIUnlockInfoSource {
    int32_t id = 0;
    const UnlockData* CachedUnlockData() const;  // null when the data has no such content
};

/// Shows whether a content is open, and says why it isn't.
class UIUnlockInfo : public UIInfo<UIUnlockInfoSource> {
    COMPONENT(UIUnlockInfo, UIInfo<UIUnlockInfoSource>)
    LAYOUT_ASKS((None), (Always, IfIsLocked, IfIsUnlocked))
public:
    void ShowLockedAlert();

protected:
    void OnRefresh() override;
};

}  // namespace game
