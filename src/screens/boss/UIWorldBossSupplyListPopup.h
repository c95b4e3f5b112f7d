/*
 * Declares a popup listing the supplies of a great boss, with static Show as its one public way in
 * and rows that draw from sources pairing a supply with whether it is unlocked.
 */
#pragma once

#include "data/WorldBossRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UILabel;
class UITexture;
}  // namespace engine

namespace game {

struct ArenaSupplyData;

/// A trunk that friends of the season put on the great boss's stage once all have earned it.
struct UIWorldBossSupplyListElemSource {
    Ptr<ArenaSupplyData> supply;
    // Stays false unless whoever fills the source sets it, so a supply counts as locked by
    // default.
    bool isUnlocked = false;
};
class UIWorldBossSupplyListElem : public UIInfo<UIWorldBossSupplyListElemSource> {
    COMPONENT(UIWorldBossSupplyListElem, UIInfo<UIWorldBossSupplyListElemSource>)
    LAYOUT_ASKS((None, Step, Name, UnlockScore, Desc), (Always, IsUnlocked))
protected:
    void OnRefresh() override;
};
class UIWorldBossSupplyList : public UIList<UIWorldBossSupplyListElem, UIWorldBossSupplyListElemSource> {
    COMPONENT(UIWorldBossSupplyList, UIList<UIWorldBossSupplyListElem, UIWorldBossSupplyListElemSource>)
};

class UIWorldBossSupplyListPopup : public UIPopupBase {
    COMPONENT(UIWorldBossSupplyListPopup, UIPopupBase)
public:
    static void Show(const Ptr<WorldBossSchema>& worldBoss);

private:
    // Private, and takes the same record as Show, so code outside the class can't fill a popup
    // itself.
    void Init(const Ptr<WorldBossSchema>& worldBoss);

    Ref<UITexture> texBoss;
    Ref<UILabel> labelScore, labelSupplyProgress, labelRemainedRoundTime;
    Ref<UIWorldBossSupplyList> supplyList;
};

}  // namespace game
