#pragma once

#include "screens/boss/BossRoomView.h"

namespace game {

class UIArenaGameInfo;
class UIRaidEntryList;
class UIRaidEntryListElem;

/// The company that comes together for a raid, around a fire: who goes along, and who isn't ready yet.
class RaidRoomView : public BossRoomView {
    COMPONENT(RaidRoomView, BossRoomView)
public:
    void OnRaidEntryListElemSelected(UIRaidEntryListElem& place);

protected:
    void OnStartup() override;
    void ShowPlaces() override;
    List<Ptr<RewardGenData>> Rewards() const override;
    bool IsHost() const override;

private:
    Ref<UIRaidEntryList> listRaidEntry;
    Ref<UIArenaGameInfo> raidInfo;
};

}  // namespace game
