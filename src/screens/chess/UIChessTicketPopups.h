#pragma once

#include "screens/economy/UIChestPopup.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {

struct ChessActorRewardTicketData;
class UIItemInfo;

/// The ticket's holder says which piece it shall be.
class UIChessActorSelectionRewardTicketPopup : public UIPopupBase {
    COMPONENT(UIChessActorSelectionRewardTicketPopup, UIPopupBase)
public:
    static UIChessActorSelectionRewardTicketPopup* Show(int32_t itemType, bool oneTime, UIPopupCallback callback);
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;
    int32_t Idx() const { return _idx; }  // its place in the ticket's list; -1: what comes in place of one

private:
    struct Ctx {
        int32_t idx = -1;
    };
    void Init(int32_t itemType, bool oneTime);
    bool CanSelect(const RewardGenData& unit, bool showAlert) const;

    Ref<UILabel> labelTitle, labelRemainedTicket;
    Ref<UIRewardGenList> listRewardGens;
    Ptr<UISwitcherByBool> switcherIsOneTime;
    Dict<const RewardGenData*, Ctx> _ctxs;
    int32_t _idx = -1;
    const ChessActorRewardTicketData* _ticketData = nullptr;
};

/// What a ticket has brought, with the next ones at hand.
class UIChessActorRandomRewardTicketPopup : public UIChestPopup {
    COMPONENT(UIChessActorRandomRewardTicketPopup, UIChestPopup)
public:
    static void Show(int32_t itemType, const GameResources& rewards, UIPopupCallback callback);
    void OnOneMoreBtnClicked() { UseMore(1); }
    void OnAutoOpenBtnClicked();

private:
    void Init(int32_t itemType, const GameResources& rewards);
    void UseMore(int32_t count);

    Ref<UILabel> labelTitle, labelRemainedTicket, labelMultipleCntOn;
    Ptr<UISwitcherByBool> switcherHasRemainedTicket, swithcerCanUseMultipleTicket;
    int32_t _itemType = 0;
    UIPopupCallback _popupCallback;
};

/// A chest of pieces that came with something else.
class UIChessActorGotchaRewardPopup : public UIChestPopup {
    COMPONENT(UIChessActorGotchaRewardPopup, UIChestPopup)
public:
    /// One after the other: the n-th chest among the rewards holds the n-th list.
    static void Show(const GameResources& rewards, const List<GameResources>& chessActorGotchaRewardsList, Func<void()> callback);
    static void Show(int32_t itemType, const GameResources& chessActorGotchaRewards, UIPopupCallback callback);

private:
    Ref<UILabel> labelTitle;
};

}  // namespace game
