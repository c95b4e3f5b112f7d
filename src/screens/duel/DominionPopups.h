#pragma once

#include "screens/duel/DominionLists.h"
#include "screens/room/UIRoomExitPopup.h"

namespace game {

struct Arena_GameInfo;

/// Against whom one wants to play: companies of one's own lamp, or friends, in a room of one's own or in theirs.
class UIDominionModeSelectPopup : public UIPopupBase {
    COMPONENT(UIDominionModeSelectPopup, UIPopupBase)
public:
    static void Show();
    void StartRank();
    void StartNormal();
    void ShowRooms();

protected:
    void OnStart() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    Routine WatchRooms();

    Ref<UILabel> labelRooms;
    Ptr<UISwitcherByBool> switcherHasRooms, switcherMayBeRanked;
    bool hasRooms = false;
};

/// Leaving the room costs a while of waiting where people were brought together.
class UIDominionRoomExitPopup : public UIRoomExitPopup {
    COMPONENT(UIDominionRoomExitPopup, UIRoomExitPopup)
public:
    static void Show(const Arena_GameInfo& gameInfo, UIPopupCallback callback);

private:
    Ref<UILabel> labelAskMsg, labelPenalty;
};

/// Games that decide about one's lamp begin.
class UIDominionNoticePopup : public UIPopupBase {
    COMPONENT(UIDominionNoticePopup, UIPopupBase)
public:
    enum class Type : int32_t { PromotionSeries, WarningDemotion };
    static void Show(Type type, UIPopupCallback callback);

private:
    Ref<UILabel> labelTitle, labelBigContext, labelSmallContext;
};

/// Another lamp than before, or not the one that was hoped for.
class UIDominionTierPopup : public UIPopupBase {
    COMPONENT(UIDominionTierPopup, UIPopupBase)
public:
    enum class Type : int32_t { Promoted, NotPromoted, Demoted };
    static void Show(Type type, int32_t tier, UIPopupCallback callback);

private:
    Ref<UITexture> texTier;
    Ref<UILabel> labelTier;
    Ptr<UISwitcherByInt> switcherByResult;
};

/// Who has done what in the game so far. The battle opens it.
class UIDominionBattleRecordPopup : public UIPopupBase {
    COMPONENT(UIDominionBattleRecordPopup, UIPopupBase)
protected:
    void OnStart() override;

private:
    Ref<UIDominionBattleRecordList> recordList;
};

}  // namespace game
