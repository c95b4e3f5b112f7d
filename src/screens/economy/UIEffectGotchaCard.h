#pragma once

#include "data/RewardRecords.h"
#include "engine/object/Event.h"
#include "engine/object/Tween.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace game {

/// A drawn thing as the face of a card: in the frame of its rarity, with its name.
class UIGotchaCardFace : public UIInfo<GameResourceData> {
    COMPONENT(UIGotchaCardFace, UIInfo<GameResourceData>)
protected:
    void OnRefresh() override;

private:
    Ref<UISprite> sprFrame, sprIcon, sprRarity;
    Ref<UITexture> texFace;
    Ref<UILabel> labelName, labelAmount;
};

/// What a card does beside turning.
struct UIEffectGotchaCardParam {
    bool isBonusGotcha = false;      // it came along with the others
    bool isBonusAnim = false;        // it lights a star as it lands
    bool playHighlightAnim = false;  // a great one is shown by itself
};

/// One card on Orrela's table: lands face down, and turns over when it is touched or when all are turned.
class UIEffectGotchaCard : public Component {
    COMPONENT(UIEffectGotchaCard, Component)
public:
    enum class State : int32_t { Back, Turning, Front };

    void SetParam(const UIEffectGotchaCardParam& param) { _param = param; }
    void SetGameResourceData(const Ptr<GameResourceData>& data, int32_t gotchaId);
    void SetTouchBlock(bool block) { _touchBlocked = block; }
    const UIEffectGotchaCardParam& Param() const { return _param; }
    const Ptr<GameResourceData>& ResourceData() const { return _res; }
    State CurState() const { return _state; }
    /// It deserves to be looked at alone.
    bool IsVeryHighCard() const;

    /// From the deck to its place. `landed` hears once.
    void PlayAppear(Vec3 deck, Vec3 place, float size, float delay, Func<void()> landed);
    /// It lies there.
    void PlaySkipAnim(Vec3 place, float size);
    void PlayTurn(bool playSound);
    /// Restless, until it is turned.
    void PlayTilt();
    void CancleTilt();
    /// Others are coming: it makes room for a moment.
    void PlayFlinch();
    void OnClick();

    Event<> OnTurnBegan, OnTurnEnded;
    Event<const Ptr<GameResourceData>&> OnClickItem;

protected:
    void OnDisable() override;

private:
    void ShowFront();
    void Ended();
    float Size() const { return _size; }

    Ref<GameObject> rootBack, rootFront, rootGlow, rootShine;
    Ref<UITexture> texBack;
    Ref<UIGotchaCardFace> face;

    Ptr<GameResourceData> _res;
    UIEffectGotchaCardParam _param;
    State _state = State::Back;
    bool _touchBlocked = false;
    float _size = 1;
    TweenHandle _tilt;
};

/// A great card alone, with the lights down. Each close shows the next one.
class UIGotchaCardHighlightPopup : public UIPopupBase {
    COMPONENT(UIGotchaCardHighlightPopup, UIPopupBase)
public:
    static void Show(const Ptr<GameResourceData>& reward, UIPopupCallback callback);

private:
    void Init(const Ptr<GameResourceData>& reward);
    Ref<UIGotchaCardFace> face;
    Ref<UILabel> labelName, labelRarity, labelDesc;
    Ref<GameObject> rootCard;
};

}  // namespace game
