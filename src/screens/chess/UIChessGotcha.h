#pragma once

#include "data/ChessRecords.h"
#include "engine/ui/UISprite.h"
#include "screens/economy/UIEffectGotcha.h"
#include "screens/parts/flow/RequestSequence.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace game {

/// Opens boxes of pieces. What is lacking of their currency can be had for Amber in the middle of it.
class GotchaChessSequence : public RequestSequence {
public:
    static void Run(const ChessGotchaData& box, int32_t count, ResultCallback callback = {});
    GotchaChessSequence(const ChessGotchaData& box, int32_t count) : _box(box), _count(count) {}
    /// Whether a touch leads on. What is lacking of Slate can be had for Amber, Chalk can't.
    static bool CanRun(const ChessGotchaData& box, int32_t count);

protected:
    void PreCheck(ResultCallback report) override;
    void PostCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    GameResources Costs() const;
    const ChessGotchaData& _box;
    int32_t _count;
};

/// A box of pieces on the counter.
class UIChessGotcha : public Component {
    COMPONENT(UIChessGotcha, Component)
public:
    void Set(const ChessGotchaData* gotchaData);  // null: there is none
    void GotchaX1() { Draw(1); }
    void GotchaX10() { Draw(10); }
    void OnInfoBtn();

protected:
    void OnStart() override;

private:
    void WriteContents();
    void WritePrices();
    void Draw(int32_t count);
    Ref<UILabel> labelName, labelHolds, labelMore;
    List<Ref<UILabel>> labelCostX1, labelCostX10;
    Ptr<UISwitcherByBool> switcherCanOne, switcherCanTen;
    List<Ref<UISprite>> sprCostIcon;
    Ref<UITexture> textureBanner;
    const ChessGotchaData* gotchaData = nullptr;
};

/// What was in the boxes, as cards. The next ones are at hand.
class UIChessGotchaCardRewardPopup : public UIPopupBase {
    COMPONENT(UIChessGotchaCardRewardPopup, UIPopupBase)
public:
    /// While one is open, it lays out the new cards.
    static void Show(const ChessGotchaData& chessGotchaData, int32_t cnt, const GameResources& rewards);
    void AutoPickBtn();
    void PickOneMoreBtn();
    void OnSeePieces();
    /// Not before every card has been turned.
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;

private:
    Ref<UIEffectGotcha> effectGotcha;
    void TellUse(const GameResources& rewards);

    Ref<UILabel> labelTitle, labelOneMoreCost, labelUse;
    List<Ref<UISprite>> sprCostIcon;
    Ptr<UISwitcherByBool> switcherHasNext;
    Ptr<UISwitcherByString> switcherState;  // "Start", "AllCardSpreaded", "AllCardTurnComplete"
    const ChessGotchaData* chessGotchaData = nullptr;
    int32_t cnt = 0, nextToRise = -1;  // a race
};

/// The odds of what comes along with the Pegs, and how much of it the player still lacks.
class UIChessGotchaChanceInfoPopup : public UIPopupBase {
    COMPONENT(UIChessGotchaChanceInfoPopup, UIPopupBase)
public:
    static void Show(int32_t id, UIPopupCallback callback);

    struct UnitRateInfo {
        ChessGotchaUnitType unitType{};
        int32_t tier = 0;
        Ref<UILabel> labelName, labelRate, labelCount;
        static const RecordType Type;
    };

private:
    Ref<UILabel> labelTitle;
    List<Ptr<UnitRateInfo>> unitRateInfos;
};

}  // namespace game
