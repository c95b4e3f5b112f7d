/*
 * Lays drawn rewards face down on a table, deals them from a deck, lights stars as some of them
 * land and lets the player turn them. Lay has to come first: it spawns the cards and picks those
 * that light stars. PlayAnim or Skip then brings them to their places, and either way Finish
 * unblocks touch and calls Lay's callback. Counts of landed and turned cards drive the later
 * steps. Until the last card is turned, the draw is kept as JSON in the team's save data, from
 * where it can be shown after an interruption.
 */
#include "screens/economy/UIEffectGotcha.h"

#include <algorithm>

#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/MersenneTwister.h"
#include "core/VantorHelper.h"
#include "data/HeroRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/record/RecordJson.h"
#include "screens/parts/item/UIItemSheetPopup.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "screens/parts/startup/EnterMainViewsUtil.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UILoader.h"
#include "ui/UISpawnPool.h"

namespace game {

MEMBERS(UIEffectGotcha, middle, deck)

namespace {

constexpr float Step = 160, Row = 206;                              // units
constexpr float Between = 0.09f, BeforeBonus = 0.35f, Turn = 0.2f;  // seconds
constexpr int32_t Gilded = 6;

/// What lies on the table, for whoever is torn away from it.
struct CardsLeft {
    GameResources cards = Empty;
    static const RecordType Type;
};
RECORD(CardsLeft, cards)

const EnterMainViewsUtil::Resumes unseen(EnterMainViewsUtil::Unfinished::Cards, [](Func<void(bool)> done) {
    // This has to be read before KeepInMind({}) below, which empties it. As it is emptied before
    // the popups open, the same cards are not offered again.
    const String kept = Session::Instance().TeamSaveData()->CardsLeft();
    const Ptr<CardsLeft> left = kept.empty() ? nullptr : FromJson<CardsLeft>(kept.View());
    UIEffectGotcha::KeepInMind({});
    if (!left || left->cards.empty()) return done(false);
    UIRewardPopupUtil::ShowRewardPopupsInSequence(left->cards, {}, {}, [done] { done(false); }, Localizer::LT("ui.draw.left"));
});

}  // namespace

void UIEffectGotcha::KeepInMind(const Draw& draw) {
    CardsLeft left{draw.rewards};
    left.cards.insert(left.cards.end(), draw.bonusRewards.begin(), draw.bonusRewards.end());
    // Nothing drawn is stored as an empty string, not as JSON of an empty list; the reader above
    // takes that as nothing left.
    const String cards = left.cards.empty() ? String(Empty) : ToJson(left);
    TeamSaveData* seen = Session::Instance().TeamSaveData();
    if (seen && seen->CardsLeft() != cards) seen->SetCardsLeft(cards);
}

UIEffectGotcha::Place UIEffectGotcha::PlaceOf(size_t index, size_t count, bool isBonus) const {
    if (isBonus) return {{middle - 140 + 120 * float(index), -218, 0}, 0.9f};  // its name is to be read
    if (count == 1) return {{middle, 40, 0}, 1.9f};
    // More than ten cards lie in rows of six, fewer in rows of five, and each row is centred by
    // its own number of cards. Of 11 cards, index 7 is in row 1 with five cards: the row begins at
    // middle - 320, so the card lies at middle - 160, and its height is 172 - 206 = -34.
    const size_t full = count > 10 ? 6 : 5, row = index / full, inRow = std::min(count - row * full, full);
    const float first = middle - Step * float(inRow - 1) / 2, top = count <= 5 ? 60.0f : 172.0f;
    return {{first + Step * float(index % full), top - Row * float(row), 0}, 1};
}

// ---- laying them out ----

void UIEffectGotcha::Lay(const Draw& draw, Func<void()> callback) {
    // Clear also drops the callback and resets the counts, so it has to run before the new draw
    // and callback are stored.
    Clear();
    _draw = draw;
    _callback = std::move(callback);
    KeepInMind(draw);
    // The last star belongs to the last card, and no gilded one carries a star: a lesser one takes its place.
    GameResources& rewards = _draw.rewards;
    const auto rarity = [](const Ptr<GameResourceData>& reward) { return reward && reward->item ? reward->item->rarity : 0; };
    // This matters only when the draw lights every star. The first lesser card moves to the end
    // and the others keep their order: rarities 6, 3, 6 become 6, 6, 3. A reward without an item
    // counts as 0 and can take that place too. If all are gilded, nothing moves.
    if (!starsOn.empty() && _draw.bonusCnt >= int32_t(starsOn.size()) && !rewards.empty() && rarity(rewards.back()) == Gilded) {
        const auto lesser = std::ranges::find_if(rewards, [&rarity](const auto& reward) { return rarity(reward) < Gilded; });
        if (lesser != rewards.end()) std::rotate(lesser, lesser + 1, rewards.end());
    }
    LayCards(rewards, false);
    LayCards(_draw.bonusRewards, true);
    PickStars();
}

void UIEffectGotcha::LayCards(const GameResources& rewards, bool isBonus) {
    const Ptr<const Template> prefab = UILoader::LoadPrefab("ui/prefab/UIEffectGotchaCard");
    for (const auto& reward : rewards) {
        GameObject* object = reward && prefab ? UISpawnPool::Spawn(prefab, &Object()) : nullptr;
        UIEffectGotchaCard* card = object ? object->Get<UIEffectGotchaCard>() : nullptr;
        // A null reward or a failed spawn leaves no card, so the later steps count the cards in
        // the lists and not the rewards of the draw.
        if (!card) continue;
        VantorHelper::SetLayer(*object, Object().Layer());
        card->SetParam({.isBonusGotcha = isBonus, .playHighlightAnim = true});
        card->SetGameResourceData(reward, _draw.gotchaId);
        card->SetTouchBlock(true);
        // Cards come from a pool and may still hold the handlers of an earlier draw; left there,
        // one turn would be counted more than once.
        card->OnTurnEnded.Clear();
        card->OnTurnEnded.Add([this] { CardTurned(); });
        card->OnClickItem.Clear();
        card->OnClickItem.Add(&UIItemSheetPopup::ShowThing);
        object->SetActive(false);
        (isBonus ? _bonusCards : _cards).push_back(card);
    }
}

/// Some of the plain cards light a star each as they land. The last of all stars comes with the last of them.
void UIEffectGotcha::PickStars() {
    for (const auto& star : starsOn) Show(star, false);
    List<size_t> plain = Empty;
    for (size_t i = 0; i < _cards.size(); ++i)
        if (!_cards[i]->IsVeryHighCard()) plain.push_back(i);
    // The smallest of the three limits wins, and a negative count is taken as 0. With 3 asked for,
    // 7 plain cards and 3 stars, wanted is 3: the last plain card gets one and two random others
    // get the rest. With 2 asked for, both are random.
    size_t wanted = std::min({size_t(std::max(0, _draw.bonusCnt)), plain.size(), starsOn.size()});
    const auto mark = [this](size_t index) {
        UIEffectGotchaCardParam param = _cards[index]->Param();
        param.isBonusAnim = true;
        _cards[index]->SetParam(param);
    };
    if (wanted > 0 && wanted == starsOn.size()) {
        mark(plain.back());
        plain.pop_back();
        --wanted;
    }
    Shuffle(MersenneTwister::Instance(), plain);
    for (size_t i = 0; i < wanted; ++i) mark(plain[i]);
}

void UIEffectGotcha::Clear() {
    GetWorld().GetTweens().CancelAllOf(this);
    for (const Cards* cards : {&_cards, &_bonusCards})
        for (const auto& card : *cards)
            if (card) UISpawnPool::Despawn(&card->Object());
    _cards = _bonusCards = Empty;
    _callback = nullptr;
    _landed = _turned = _stars = 0;
    _isLaid = false;
}

// ---- dealing ----

void UIEffectGotcha::PlayAnim() {
    for (size_t i = 0; i < _cards.size(); ++i) {
        const Place place = PlaceOf(i, _cards.size(), false);
        _cards[i]->Object().SetActive(true);
        // Each card starts 0.09 seconds after the one before: the first at 0.09, the tenth at 0.9.
        // The callback holds a Ref and looks at _isLaid, so a late landing does nothing once the
        // table is gone or finished.
        _cards[i]->PlayAppear(deck, place.at, place.size, Between * float(i + 1), [self = Ref<UIEffectGotcha>(this), i] {
            if (self && !self->_isLaid) self->Landed(i);
        });
    }
    // Without cards no landing would ever lead on to the bonus cards, so that step is started
    // here.
    if (_cards.empty()) ShowBonusCards();
}

void UIEffectGotcha::Landed(size_t index) {
    if (_cards[index]->Param().isBonusAnim) LightStar();
    if (++_landed == _cards.size()) ShowBonusCards();
}

void UIEffectGotcha::LightStar() {
    const auto pulse = [this](size_t index, float delay) {
        GameObject* star = starsOn[index].Get();
        if (!star) return;
        star->SetActive(true);
        // The delay is tied to the star and not to the table, which is why Skip cancels the tweens
        // of each star separately.
        GetWorld().GetTweens().After(star, delay, [star = Ref<GameObject>(star)] {
            star->SetLocalScale(1.8f);
            star->GetWorld().GetTweens().Scale(*star, {1, 1, 1}, {.seconds = 0.3f, .ease = Ease::OutBack});
        });
    };
    if (_stars == starsOn.size()) return;
    pulse(_stars++, 0);
    if (_stars < starsOn.size()) return;
    // The star just lit is left out and the others pulse backwards from it. With three stars,
    // index 1 follows after 0.09 seconds and index 0 after 0.18.
    for (size_t i = 1; i < _stars; ++i) pulse(_stars - 1 - i, Between * float(i));  // all of them: the others answer
}

void UIEffectGotcha::ShowBonusCards() {
    OnNotSkippable();
    if (_bonusCards.empty()) return Finish();
    UISoundTable::PlaySound(UISoundType::GotchaAppearBonusCard);
    for (const auto& card : _cards) card->PlayFlinch();
    // Every landing callback holds the same counter, so the last of them to land calls Finish,
    // whichever it is. All bonus cards share one delay and fly together.
    const auto landed = std::make_shared<size_t>(0);
    for (size_t i = 0; i < _bonusCards.size(); ++i) {
        const Place place = PlaceOf(i, _bonusCards.size(), true);
        _bonusCards[i]->Object().SetActive(true);
        _bonusCards[i]->PlayAppear(deck, place.at, place.size, BeforeBonus, [self = Ref<UIEffectGotcha>(this), landed] {
            if (self && !self->_isLaid && ++*landed == self->_bonusCards.size()) self->Finish();
        });
    }
}

void UIEffectGotcha::Skip() {
    if (_isLaid) return;
    GetWorld().GetTweens().CancelAllOf(this);
    const auto lay = [this](const Cards& cards, bool isBonus) {
        for (size_t i = 0; i < cards.size(); ++i) {
            const Place place = PlaceOf(i, cards.size(), isBonus);
            cards[i]->Object().SetActive(true);
            cards[i]->PlaySkipAnim(place.at, place.size);
        }
    };
    lay(_cards, false);
    lay(_bonusCards, true);
    // The stars are set directly from the draw's count, without waiting for landings. A star may
    // have been cut off in mid-pulse, so its scale is put back to 1.
    for (size_t i = 0; i < starsOn.size(); ++i)
        if (starsOn[i]) {
            GetWorld().GetTweens().CancelAllOf(starsOn[i].Get());
            starsOn[i]->SetLocalScale(1);
            starsOn[i]->SetActive(int32_t(i) < _draw.bonusCnt);
        }
    OnNotSkippable();
    Finish();
}

/// All lie there: the player may turn them. Great ones can't quite keep their secret.
void UIEffectGotcha::Finish() {
    // Only the first call gets through, so touch is released and the callback called once for each
    // Lay.
    if (std::exchange(_isLaid, true)) return;
    for (const Cards* cards : {&_cards, &_bonusCards})
        for (const auto& card : *cards) {
            card->SetTouchBlock(false);
            if (card->IsVeryHighCard()) card->PlayTilt();
        }
    // The callback is taken out of its field before it runs, so a Lay called from inside it can
    // store a new one.
    if (const Func<void()> callback = std::exchange(_callback, nullptr)) callback();
    if (Count() == 0) AllTurned();
}

// ---- turning ----

void UIEffectGotcha::AutoPick(bool showsGreat) {
    if (!_isLaid || IsAllCardsTurnComplete()) return;
    UISoundTable::PlaySound(UISoundType::GotchaCradMetal);
    GetWorld().GetTweens().After(this, Turn, [] { UISoundTable::PlaySound(UISoundType::GotchaCradAllOpen); });
    for (const Cards* cards : {&_cards, &_bonusCards})
        for (const auto& card : *cards) {
            // Cards that are turned or still turning are passed over, so mixing single clicks with
            // this counts no card twice.
            if (card->CurState() != UIEffectGotchaCard::State::Back) continue;
            UIEffectGotchaCardParam param = card->Param();
            // Bonus cards turned this way are never shown alone, whatever showsGreat says. They
            // also turn silently, as the two sounds above stand for the whole table.
            param.playHighlightAnim = showsGreat && !param.isBonusGotcha;
            card->SetParam(param);
            card->PlayTurn(false);
        }
}

void UIEffectGotcha::CardTurned() {
    if (++_turned == Count() && _isLaid) AllTurned();
}
void UIEffectGotcha::AllTurned() {
    // The kept draw is emptied before the event goes out; done afterwards, it would erase the
    // record of a new draw laid by a listener.
    KeepInMind({});
    OnAllCardsTurnComplete();
}

}  // namespace game
