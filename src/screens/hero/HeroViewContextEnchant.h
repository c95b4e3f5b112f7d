#pragma once

#include "screens/hero/HeroView.h"

namespace game {

class UIItemInfo;

/// The hero's own cards refine him: level by level, and one of them in a while counts for more.
class HeroViewContextEnchant : public HeroViewContext {
    COMPONENT(HeroViewContextEnchant, HeroViewContext)
public:
    void OnSelectedActor(const Ptr<ActorSchema>& hero) override;
    void OnAccountChanged() override { RefreshByChange(); }
    bool ShowAppearAnim() const override { return false; }
    bool UseActorSelectVoice() const override { return true; }
    void RefreshByTutorialReward() { RefreshByChange(); }
    void OnEnchant() { Enchant(false); }
    void OnEnchantAsMuchAsCanPay() { Enchant(true); }
    /// Once there is nothing left to refine: to what makes him stronger now.
    void LeadOn();
    /// Where this hero's cards are found. Whoever comes back from there finds the same places open.
    void ShowCardPlaces();

    /// One of the two buttons: how many times, and what that takes.
    struct Offer {
        Ref<UILabel> labelGoldCost, labelActorCardCost, labelEnchantBtn;
        static const RecordType Type;
    };

protected:
    void OnStartup() override;
    void OnCleanup() override;

private:
    void Enchant(bool asMuchAsCanPay);
    void RefreshByChange();

    Ptr<Offer> row, all;
    void Show(const Ptr<Offer>& offer, int32_t times) const;
    static String WhatItBrings(const ActorSchema& hero, int32_t inARow, int32_t atMost);

    Ref<UIActorInfo> infoActor;
    Ref<UIProgressBar> barExp;
    Ref<UIGrid> gridLevel;
    Ref<UIItemInfo> infoActorCard;
    Ref<UILabel> labelGain;
    Ptr<UISwitcherByBool> switcherIsMaxLevel, switcherCanEnchant, switcherCanEnchantMore;  // more than one row of cards
    Ptr<UISwitcherByBool> switcherCanGoOn;
    Ptr<UISwitcherByString> switcherLeadsOn;  // what makes him stronger once he is refined
    float levelWidth = 0;                     // of the whole scale; the page is kept, and its marks stay where they were last
};

}  // namespace game
