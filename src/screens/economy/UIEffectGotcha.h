#pragma once

#include "account/economy/GameResourceDataUtil.h"
#include "screens/economy/UIEffectGotchaCard.h"

namespace game {

/// What was drawn, as cards on a table: they land face down one after the other, and the player turns them.
///
/// Only cards that really lie there are counted. Without any, all are turned.
class UIEffectGotcha : public Component {
    COMPONENT(UIEffectGotcha, Component)
public:
    struct Draw {
        GameResources rewards = Empty, bonusRewards = Empty;  // those that came along lie smaller, below the others
        int32_t bonusCnt = 0;                                 // so many cards light a star as they land
        int32_t gotchaId = 0;                                 // whose backs they have
    };

    /// Has them ready, still unseen. `callback` hears when all lie there.
    void Lay(const Draw& draw, Func<void()> callback);
    void PlayAnim();
    /// They lie there at once.
    void Skip();
    /// Turns all that lie face down. `showsGreat`: a great one among them is looked at alone all the same.
    void AutoPick(bool showsGreat);
    void Clear();

    /// What lies face down, for whoever is torn away from it: he reads it when he is back. Nothing: all has been seen.
    static void KeepInMind(const Draw& draw);

    size_t Count() const { return _cards.size() + _bonusCards.size(); }
    bool IsLaid() const { return _isLaid; }
    bool IsAllCardsTurnComplete() const { return _isLaid && _turned == Count(); }

    Event<> OnNotSkippable, OnAllCardsTurnComplete;

    float middle = 0;               // of the rows, from the middle of the table
    Vec3 deck{-330, -60, 0};        // whence they come
    List<Ref<GameObject>> starsOn;  // light up one after the other

private:
    using Cards = List<Ref<UIEffectGotchaCard>>;
    struct Place {
        Vec3 at;
        float size;
    };
    Place PlaceOf(size_t index, size_t count, bool isBonus) const;
    void LayCards(const GameResources& rewards, bool isBonus);
    void PickStars();
    void Landed(size_t index);
    void LightStar();
    void ShowBonusCards();
    void Finish();
    void CardTurned();
    void AllTurned();

    Cards _cards, _bonusCards;
    Draw _draw;
    Func<void()> _callback;
    size_t _landed = 0, _turned = 0, _stars = 0;
    bool _isLaid = false;
};

}  // namespace game
