#pragma once

#include "ui/UIInfo.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
}

namespace game {

class UIRewardGenList;
struct RaidCardDegreeData;
struct RewardGenData;
struct WorldBossData;

/// What a boss of a live game leaves to those who bring him down.
struct UIArenaRewardInfoSource {
    virtual ~UIArenaRewardInfoSource() = default;
    virtual List<Ptr<RewardGenData>> GetRewards() const = 0;
};
struct UIRaidRewardInfoSource : UIArenaRewardInfoSource {
    explicit UIRaidRewardInfoSource(int32_t gameType);
    List<Ptr<RewardGenData>> GetRewards() const override;

    const RaidCardDegreeData* data;
};
struct UIWorldBossRewardInfoSource : UIArenaRewardInfoSource {
    UIWorldBossRewardInfoSource(int32_t gameType, bool isHelper);
    List<Ptr<RewardGenData>> GetRewards() const override;

private:
    const WorldBossData* _data;
    int32_t _difficulty;
    bool _isHelper;
};

/// The gear among it by itself: how many pieces of all these come, and for whom they are made.
class UIArenaRewardInfo : public UIInfo<UIArenaRewardInfoSource> {
    COMPONENT(UIArenaRewardInfo, UIInfo<UIArenaRewardInfoSource>)
protected:
    void OnRefresh() override;

private:
    void ShowGear(const List<Ptr<RewardGenData>>& gear);

    Ptr<UISwitcherByBool> switcherByHasEquipReward;
    Ref<UILabel> labelEquipNumRange, labelHeroOps;
    Ref<UIRewardGenList> listEquipmentRewards, listRewards;
};

}  // namespace game
