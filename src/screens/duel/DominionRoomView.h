#pragma once

#include "data/ArenaGameRecords.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "screens/room/ArenaRoomView.h"
#include "screens/room/RoomPlace.h"
#include "ui/UIList.h"
#include "ui/UISwitcher.h"

namespace game {

class UIModelViewer;
class UIRoomVoice;

struct DominionRoomViewParam : ViewParam {};

/// A place on one of the two sides, and who has it.
struct UIDominionEntryListElemSource {
    Ptr<Arena_GameInfo> gameInfo;
    Ptr<Arena_GameEntryInfo> entryInfo;  // null: it is free
    int32_t teamFlag = 0;
    bool isWayOver = false;  // the first free one of the other side says that one can change
    /// Whoever was brought together doesn't know beforehand against whom.
    bool IsHeroSeen() const;
};
class UIDominionEntryListElem : public UIInfo<UIDominionEntryListElemSource> {
    COMPONENT(UIDominionEntryListElem, UIInfo<UIDominionEntryListElemSource>)
protected:
    void OnRefresh() override;

private:
    Ptr<UISwitcherByBool> switcherByIsEmpty, switcherByIsSelf, switcherByIsMaster, switcherByIsBot, switcherByIsReady,
        switcherByIsActorSelected, switcherCanChangeSide;
    Ref<UITexture> texTier, texPortrait;
    Ref<UILabel> labelTeamName, labelHeroName;
    Ref<UIRoomVoice> voice;
};
class UIDominionEntryList : public UIList<UIDominionEntryListElem, UIDominionEntryListElemSource> {
    COMPONENT(UIDominionEntryList, UIList<UIDominionEntryListElem, UIDominionEntryListElemSource>)
};

/// Two sides come together for a game at the Ring of Lamps, and choose their heroes.
class DominionRoomView : public ArenaRoomView<DominionRoomViewParam> {
    COMPONENT(DominionRoomView, ArenaRoomView<DominionRoomViewParam>)
public:
    void Invite();
    void SelectHero();
    void OnEntryListElemSelected(UIDominionEntryListElem& elem);

protected:
    void OnStartup() override;
    void Refresh() override;

private:
    void ShowSide(const Ref<UIDominionEntryList>& list, List<RoomPlace>& places, int32_t side);
    void ShowOwn();

    Ref<UILabel> labelLeftTeam, labelRightTeam;
    Ref<UIDominionEntryList> leftTeamEntryList, rightTeamEntryList;
    Ref<UIModelViewer> myActorViewer;
    Ptr<UISwitcherByBool> stateHeroSelected, btnReady, btnSelectHero, btnInvite, switcherByIsMaster, switcherByIsReady;

    List<RoomPlace> left, right;
    int32_t shownRace = 0;
};

}  // namespace game
