#pragma once

#include "screens/room/ArenaRoomView.h"
#include "screens/room/RoomPlace.h"
#include "ui/UISwitcher.h"

namespace engine {
class UIInput;
class UILabel;
}  // namespace engine

namespace game {

class UIRewardGenList;
struct RewardGenData;

struct BossRoomViewParam : ViewParam {};

/// What the rooms before a raid and before a great boss have in common: who is ready, who may come, and what may be won.
class BossRoomView : public ArenaRoomView<BossRoomViewParam> {
    COMPONENT(BossRoomView, ArenaRoomView<BossRoomViewParam>)
public:
    void ChangeRequiredBattlePower();
    void ChangeVisilbity();
    /// How friends share what is won here.
    void ShowCommonRewardRule();

protected:
    /// What is said about the power that guests need: while none is written, and to whoever may not change it.
    struct Terms {
        const char *any, *notYours;
    };
    bool EnterRoom(const ArenaRoom::Kind& kind, const Terms& terms);
    void Refresh() override;
    virtual void ShowPlaces() = 0;
    virtual List<Ptr<RewardGenData>> Rewards() const = 0;
    /// He has called the others, and begins when they are ready.
    virtual bool IsHost() const { return room->IsMaster(); }

    List<RoomPlace> places;

private:
    void ShowRequiredBattlePower();

    Ref<UILabel> labelReadyState, labelRequiredBattlePower;  // the latter for guests, who can't change it
    Ref<UIRewardGenList> listRewards;
    Ref<UIInput> inputRequiredBattlePower;
    String anyPower;
    Ptr<UISwitcherByBool> switcherByIsSolo, switcherByIsMaster, switcherByIsBtnOn, switcherByIsReady, switcherByIsPrivate,
        switcherMayChangeTerms, switcherByIsHelper, switcherByLacksHero;  // of one's own
};

}  // namespace game
