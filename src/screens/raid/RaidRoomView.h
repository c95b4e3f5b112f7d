#pragma once

#include "screens/room/RoomFigures.h"
#include "screens/room/RoomPlace.h"
#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

namespace engine {
class UIInput;
class UILabel;
}  // namespace engine

namespace game {

class ArenaRoom;
class UIArenaGameInfo;
class UIRaidEntryList;
class UIRaidEntryListElem;
class UIRewardGenList;

struct RaidRoomViewParam : ViewParam {};

/// The company that comes together for a raid, around a fire: who goes along, and who isn't ready yet.
class RaidRoomView : public ViewBaseEx<RaidRoomViewParam> {
    COMPONENT(RaidRoomView, ViewBaseEx<RaidRoomViewParam>)
public:
    game::ViewType ViewType() const override { return game::ViewType::RaidRoomView; }
    void CheckWhenBack(Func<void(bool)> answer) override;

    void Ready();
    void ChangeRequiredBattlePower();
    void ChangeVisilbity();
    void OnRaidEntryListElemSelected(UIRaidEntryListElem& place);

protected:
    void OnStartup() override;
    void OnCleanup() override;

private:
    void ShowGame();
    void ShowPlaces();
    void ShowReadyState();
    void ShowTerms();

    Ref<UILabel> labelReadyState;
    Ref<UIRaidEntryList> listRaidEntry;
    Ref<UIArenaGameInfo> raidInfo;
    Ref<UIRewardGenList> listRewards;
    Ref<UIInput> inputRequiredBattlePower;
    Ptr<UISwitcherByBool> switcherByIsSolo, switcherByIsMaster, switcherByIsBtnOn, switcherByIsReady, switcherByIsPrivate,
        switcherByIsHelper;

    Ref<ArenaRoom> room;  // null: no connection, and nothing to see
    List<RoomPlace> places;
    RoomFigures figures;
};

}  // namespace game
