#pragma once

#include "screens/economy/UIChestPopup.h"
#include "screens/economy/UIGotchaInfo.h"
#include "screens/parts/flow/RequestSequence.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/resource/UIGameResourceList.h"
#include "ui/resource/UIRewardGenInfo.h"

// What Orrela asks, and tells, before and after a draw.

namespace game {

class UIActorInfo;
class UIGotchaContextNotifier;
class UIItemInfo;

/// Is it this draw? Yes pays for it and lays the cards on the table.
class UIGotchaAskPopup : public UIPopupBase {
    COMPONENT(UIGotchaAskPopup, UIPopupBase)
public:
    static UIGotchaAskPopup* Show(const GotchaData* gotchaData, UIPopupCallback callback);
    void ShowChanceInfoPopup();
    void ShowGotchaItemPickPopup();
    /// Heroes come there by themselves, too.
    void MoveToInn();
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;

private:
    void RefreshGotchaInfo();
    void SetTimeEventSystem();

    Ref<UIGotchaInfo> infoGotcha;
    Ref<UIGotchaContextNotifier> gotchaItemPickNotifier;
    Ref<UILabel> labelGotchaSubTitle;
    Ptr<UISwitcherByBool> switcherIsFreeGotcha, switcherCanItemPick, switcherHasHeroes, switcherIsInnOpen;
    const GotchaData* gotchaData = nullptr;
};

/// That cards of this very draw lie in the bag, already paid for; empty without any.
String TellHeldCards(const GotchaData& gotcha);

/// Whether a draw may go ahead. What is lacking of its currency can be had for Amber in the middle of it.
class UIGotchaCoinChargePopup {
public:
    static void CheckAndShow(const GotchaData* gotchaData, RequestSequence::ResultCallback callback);
};

/// The ticket's holder says what it shall be.
class UISelectGotchaPopup : public UIPopupBase {
    COMPONENT(UISelectGotchaPopup, UIPopupBase)
public:
    struct Choice {
        int32_t packIdx = -1, groupIdx = -1, unitIdx = -1;  // -1: nothing was chosen
        int32_t race = 0;                                   // for whom, where the ticket asks
        bool operator==(const Choice&) const = default;
    };
    static void Choose(const GotchaData& gotcha, bool oneTime, Func<void(Choice)> callback);
    /// Somebody comes to the ticket for that thing: the choice begins with it.
    static void BeginWith(const GotchaData& gotcha, int32_t itemType);
    void OnChosen(UIRewardGenListElem& elem);
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;

protected:
    virtual void Init(const GotchaData& gotcha, bool oneTime);
    virtual String WhatFor(const RewardGenData& unit) const;
    /// The last word before the choice counts.
    virtual void Confirm(const RewardGenData&, const Func<void(bool)>& answer) { answer(true); }
    /// What was chosen last, or what somebody has come for; null: neither.
    Ptr<RewardGenData> LastChoice() const;
    /// The next ticket asks with the same button in the same place: whoever collects for one hero mustn't get another one's cards.
    void ChooseSameAgain();

    Ref<UIRewardGenList> listRewardGens;
    Choice _chosen;

private:
    Ref<UILabel> labelGotchaTicketTitle, labelRemainedGotchaTicket, labelWhatFor, labelHeld;  // the last two tell of what is chosen
    Ptr<UISwitcherByBool> switcherIsOneTime;
    Dict<const RewardGenData*, Choice> _ctxs;
    int32_t _gotchaId = 0;
};

/// The same for a thing that somebody shall wear: first for whom, then what suits him.
class UIActorSelectGotchaPopup : public UISelectGotchaPopup {
    COMPONENT(UIActorSelectGotchaPopup, UISelectGotchaPopup)
public:
    void OnSelectHero();

protected:
    void Init(const GotchaData& gotcha, bool oneTime) override;
    /// How much stronger it would make whom it is for.
    String WhatFor(const RewardGenData& unit) const override;
    void Confirm(const RewardGenData& unit, const Func<void(bool)>& answer) override;

private:
    List<int32_t> Candidates() const;
    int32_t WhoGainsMost();
    void ChooseHero(int32_t race);
    /// As it comes out of the ticket, with usual traits.
    Ptr<ItemSchema> ItemOf(const RewardGenData& unit) const;

    Ref<UIActorInfo> infoSelectedActor;
    Ptr<UISwitcherByBool> switcherHasSelectedActor;
    const GotchaData* _gotcha = nullptr;
};

/// This thing, for this hero?
class UIActorSelectGotchaConfirmPopup : public UIPopupBase {
    COMPONENT(UIActorSelectGotchaConfirmPopup, UIPopupBase)
public:
    /// The thing as it comes out of the ticket, with usual traits.
    static void Show(const Ptr<ItemSchema>& item, int32_t race, UIPopupCallback callback);
    void ShowSheet();

private:
    Ref<UIItemInfo> infoItem;
    Ref<UIActorInfo> infoActor;
};

/// What a ticket brought, with the next ones at hand.
class UIGotchaTicketRewardPopup : public UIChestPopup {
    COMPONENT(UIGotchaTicketRewardPopup, UIChestPopup)
public:
    static void Show(int32_t gotchaTicketItemType, const GameResources& gotchaRewards, bool oneTime, UIPopupCallback callback);
    void OnOneMoreBtnClicked() { UseMore(1); }
    void OnAutoOpenBtnClicked();

private:
    void Init(int32_t itemType, const GameResources& rewards, bool oneTime);
    int32_t Held() const;
    void UseMore(int32_t count);

    Ref<UILabel> labelTitle, labelRemainedGotchaTicket, labelMultipleGotchaCntOn;
    Ptr<UISwitcherByBool> switcherHasRemainedGotchaTicket, swithcerCanUseMultipleGotcha, switcherIsOneTime;
    int32_t gotchaTicketItemType = 0;
    UIPopupCallback popupCallback;
};

/// One line of the odds.
struct UIGotchaChanceInfoSource {
    int32_t infoType = 0, type = 0, count = 0;  // a GotchaChanceInfoType; a rarity, rank or number of stars; how many different things
    float chance = 0;                           // in percent
};
class UIGotchaChanceInfoListElem : public UIInfo<UIGotchaChanceInfoSource> {
    COMPONENT(UIGotchaChanceInfoListElem, UIInfo<UIGotchaChanceInfoSource>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelName, labelChance, labelCount;
};
class UIGotchaChanceInfoList : public UIList<UIGotchaChanceInfoListElem, UIGotchaChanceInfoSource> {
    COMPONENT(UIGotchaChanceInfoList, UIList<UIGotchaChanceInfoListElem, UIGotchaChanceInfoSource>)
};

/// The odds of a draw: of each rarity, of each rank of potential, and of what comes along.
class UIGotchaChanceInfoPopup : public UIPopupBase {
    COMPONENT(UIGotchaChanceInfoPopup, UIPopupBase)
public:
    static void Show(int32_t gotchaId, UIPopupCallback callback);

private:
    void Init(const GotchaData& gotcha);
    Ref<UILabel> labelTitle, labelDesc, labelOfWhich;
    Ref<UIRewardGenList> listThings;  // where no section has anything to tell: all that can come
    // One for each section. A section without odds isn't there.
    List<Ref<UIGotchaChanceInfoList>> listChances;
    List<Ref<GameObject>> rootSections;
};

}  // namespace game
