#pragma once

#include <optional>

#include "screens/economy/UIChestPopup.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {

struct ChessActorRewardTicketData;
class UIItemInfo;

/// The ticket's holder says which piece it shall be.
class UIChessActorSelectionRewardTicketPopup : public UIPopupBase {
    COMPONENT(UIChessActorSelectionRewardTicketPopup, UIPopupBase)
public:
    /// `choose` hears its place in the ticket's list, -1 for what comes when none is left, or nothing when the player keeps the ticket.
    static void Choose(int32_t itemType, bool isForOne, Func<void(std::optional<int32_t> idx)> choose);
    static UIChessActorSelectionRewardTicketPopup* Show(int32_t itemType, bool oneTime, UIPopupCallback callback);
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;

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
