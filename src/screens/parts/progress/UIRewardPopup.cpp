/*
 * Shows what the player has received, in one popup that lifts the worthiest reward out of the
 * list, and leads through the views that follow it. A Sequence goes from the popup to the gotchas,
 * the chess gotchas, the heroes, the team level and then `complete`; a step after the popup is
 * passed over if its hook isn't set. ShowInPassing puts an alert in the popup's place when there
 * are no draws. The Sequence is kept alive by the callbacks, which hold it through shared_ptr.
 */
#include "screens/parts/progress/UIRewardPopup.h"

#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/tables/SoundTables.h"
#include "engine/audio/AudioClip.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "screens/parts/item/UIItemSheetPopup.h"
#include "screens/parts/progress/UIRewardAlert.h"
#include "showcase/UIEffectTexture.h"
#include "showcase/UIModelViewer.h"
#include "sound/BackgroundSoundManager.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIRewardPopup, labelTitle, labelMessage, infoBest, gameResourceList, fewResources, bestHero, bestThing)
METHODS(UIRewardPopup, ShowLocations, ShowLocationsOfBest)

namespace {

/// Somebody new before a thing to wear, a rare thing before a plain one, and sums last.
int Worth(const GameResourceData& reward) {
    const auto type = GameResourceType(reward.type);
    // A hero with awkLevel 2 and grade 3 weighs 100 + 20 + 3 = 123, an equipment of rarity 4 only
    // 24. A hero without his record still weighs 100.
    if (type == GameResourceType::Actor) return 100 + (reward.actor ? reward.actor->awkLevel * 10 + reward.actor->grade : 0);
    // An item reward without its record goes on to the last line.
    if (type == GameResourceType::Item && reward.item) {
        const int32_t item = reward.item->type;
        if (ItemTypeUtil::IsEventGotchaMat(item) || ItemTypeUtil::IsEventShopCost(item)) return 2;  // only paid with at the festival
        return (ItemTypeUtil::IsEquipment(item) ? 20 : 10) + reward.item->rarity;
    }
    if (type == GameResourceType::Crystal) return 9;
    // Points come last with 1. A type that isn't named above weighs 50, more than an equipment of
    // a rarity below 30.
    return GameResourceDataUtil::IsPointType(reward.type) ? 1 : 50;
}

}  // namespace

void UIRewardPopupUtil::PlayRewardSound(World& world, UISoundType type) {
    constexpr float Lower = 0.2f;
    const Ptr<AudioClip> clip = UISoundTable::Instance().GetAudioClip(type);
    // Must come before the music is lowered: without a clip there is no length after which to
    // raise it again.
    if (!clip) return;
    UISoundTable::PlaySound(type);
    BackgroundSoundManager::Instance().AdjustVolume(-Lower);
    // Gives back the same step that was taken off above. The unscaled clock keeps the wait as long
    // as the clip even when game time is slowed or stopped.
    world.GetTweens().After(nullptr, clip->Length(), [] { BackgroundSoundManager::Instance().AdjustVolume(Lower); }, TweenClock::Unscaled);
}

void UIRewardPopupUtil::ShowHeroesNext() {
    // Nothing follows the heroes here, so what they call at the end is empty.
    if (showHeroes && !ViewLoader::Instance().IsLoading()) showHeroes([] {});
}

UIRewardPopup* UIRewardPopup::Show(const String& title, const GameResources& rewards, const String& message, UIPopupCallback callback) {
    UIRewardPopup* popup = UIPopupBase::Show<UIRewardPopup>("Ui/Popup/RewardPopup", std::move(callback));
    if (popup) popup->Init(title, rewards, message);
    return popup;
}

void UIRewardPopup::Init(const String& title, const GameResources& rewards, const String& message) {
    // An empty title leaves the label as the layout has it, whereas an empty message hides its
    // label.
    if (!title.empty()) Write(labelTitle, title);
    if (labelMessage) {
        labelMessage->Object().SetActive(!message.empty());
        labelMessage->SetText(message);
    }
    // A copy, because the best reward is taken out of it below.
    GameResources others = rewards;
    if (infoBest) {
        // Of equals the first wins. Without rewards this is end(), and the block for the best one
        // is hidden.
        const auto best = std::ranges::max_element(others, {}, [](const auto& reward) { return Worth(*reward); });
        infoBest->Object().SetActive(best != others.end());
        if (best != others.end()) {
            infoBest->SetSource(*best);
            // Null if the best reward is no hero, if its record is lacking or if the layout has no
            // bestHero; bestThing shows in each of these cases.
            const Ptr<ActorSchema> hero = bestHero && GameResourceType((*best)->type) == GameResourceType::Actor ? (*best)->actor : nullptr;
            if (bestHero) bestHero->Object().SetActive(hero != nullptr);
            // Qualified, because the class's own Show would hide this one.
            game::Show(bestThing, !hero);
            if (hero) bestHero->SetActorRaceType(hero->race, hero->costume).Refresh();
            // Only now, since `best` points into the list and is read up to here.
            others.erase(best);
        }
    }
    constexpr size_t Few = 5;
    // Counts what is left after the best one: with infoBest, 6 rewards leave 5 and go to
    // fewResources if the layout has it, while 7 leave 6 and go to gameResourceList.
    if (const auto& list = fewResources && others.size() <= Few ? fewResources : gameResourceList) {
        list->SetSourceList(others).Renew();
        for (UIGameResourceListElem* element : list->ContElems()) {
            GameObject* glow = element ? element->RewardGlowTexture() : nullptr;
            if (!glow) continue;
            glow->SetActive(true);
            if (UIEffectTexture* effect = glow->Get<UIEffectTexture>()) effect->Spawn("rewardGlow");
        }
    }
    UIRewardPopupUtil::PlayRewardSound(GetWorld(), UISoundType::Reward);
}

void UIRewardPopup::ShowLocations(UIGameResourceInfo& info) { UIItemSheetPopup::ShowThing(info.Source()); }
void UIRewardPopup::ShowLocationsOfBest() {
    // There is no source to show if the popup came without rewards.
    if (infoBest && infoBest->Source()) ShowLocations(*infoBest);
}

// ---- one after the other ----

namespace {

struct Sequence : std::enable_shared_from_this<Sequence> {
    using Util = UIRewardPopupUtil;
    GameResources rewards;
    Util::Draws gotchas, chessGotchas;
    Func<void()> complete;
    String reason = Empty;

    void Begin() {
        const bool isOneHero = rewards.size() == 1 && rewards[0]->type == int32_t(GameResourceType::Actor);
        // A single hero goes straight to the hero view, past the list and the steps for the draws.
        if (isOneHero && Util::showHeroes) return ShowHeroes();
        // A copy, so that the views of the draws still get `rewards` without the draws mixed in.
        GameResources shown = rewards;
        const auto add = [&shown](const Util::Draws& draws) {
            for (const GameResources& draw : draws) shown.insert(shown.end(), draw.begin(), draw.end());
        };
        // Draws that have no view of their own go into the list, or the player would never see
        // them.
        if (!Util::showGotchas) add(gotchas);
        if (!Util::showChessActorGotchas) add(chessGotchas);
        const auto next = Next(&Sequence::ShowGotchas);
        UIRewardPopup::Show(Localizer::LT("commonstring.word.rewardReceive"), shown, reason, [next](UIPopupResult) { next(); });
    }
    void ShowGotchas() { Open(Util::showGotchas, gotchas, &Sequence::ShowChessGotchas); }
    void ShowChessGotchas() { Open(Util::showChessActorGotchas, chessGotchas, &Sequence::ShowHeroes); }
    void ShowHeroes() {
        // The hook has to call what it is given; the chain goes on to End only through that.
        if (Util::showHeroes) Util::showHeroes(Next(&Sequence::End));
        else End();
    }
    void End() {
        const auto end = [self = shared_from_this()] {
            if (self->complete) self->complete();
        };
        // `complete` is handed on to the team level's hook, so it comes after that view and not
        // beside it.
        Util::showTeamLevel ? Util::showTeamLevel(end) : end();
    }

private:
    using Step = void (Sequence::*)();
    template <class Show>
    void Open(const Show& show, const Util::Draws& draws, Step next) {
        // Without a view the next step runs directly. Next is needed only where time passes, as a
        // screen may begin to load meanwhile.
        if (show && !draws.empty()) show(rewards, draws, Next(next));
        else (this->*next)();
    }
    /// A popup that went with its screen is followed by none: it would lie over the next screen.
    Func<void()> Next(Step step) {
        // Loading is looked at when the callback runs, not when it is made. The chain then jumps
        // to End instead of breaking off, because the caller may be waiting for `complete`.
        return [self = shared_from_this(), step] { (*self.*(ViewLoader::Instance().IsLoading() ? &Sequence::End : step))(); };
    }
};

}  // namespace

// It has to be owned by a shared_ptr before a step runs: Next and End call shared_from_this, which
// throws otherwise.
static Ptr<Sequence> MakeSequence(const GameResources& rewards, const UIRewardPopupUtil::Draws& gotchas,
                                  const UIRewardPopupUtil::Draws& chessGotchas, Func<void()> complete) {
    const auto sequence = std::make_shared<Sequence>();
    sequence->rewards = rewards;
    sequence->gotchas = gotchas;
    sequence->chessGotchas = chessGotchas;
    sequence->complete = std::move(complete);
    return sequence;
}

void UIRewardPopupUtil::ShowRewardPopupsInSequence(const GameResources& rewards, const Draws& gotchaRewardsList,
                                                   const Draws& chessActorGotchaRewardsList, Func<void()> complete, const String& reason) {
    const auto sequence = MakeSequence(rewards, gotchaRewardsList, chessActorGotchaRewardsList, std::move(complete));
    sequence->reason = reason;
    sequence->Begin();
}

// A reward named Gold with the amount 100 and a Sword without one give "Gold +100, Sword"; no
// rewards give an empty line.
String UIRewardPopupUtil::InALine(const GameResources& rewards) {
    std::string line;
    for (const auto& reward : rewards) {
        const ResourceLook look = ResourceLook::Of(*reward);
        line += (line.empty() ? "" : ", ") + std::string(look.name.View());
        if (!look.amount.empty()) line += " +" + std::string(look.amount.View());
    }
    return line;
}

void UIRewardPopupUtil::ShowInPassing(const String& text, const GameResources& rewards, const Draws& gotchaRewardsList,
                                      const Draws& chessActorGotchaRewardsList, Func<void()> complete) {
    const auto sequence = MakeSequence(rewards, gotchaRewardsList, chessActorGotchaRewardsList, std::move(complete));
    // Draws are too much for an alert: with any of them the whole chain runs, and `text` isn't
    // used.
    if (!gotchaRewardsList.empty() || !chessActorGotchaRewardsList.empty()) return sequence->Begin();
    const String came = InALine(GameResourceDataUtil::MergeGameResources(rewards));
    // `text` is shown only when there is no reward to name.
    UIRewardAlert::Show(came.empty() ? text : came, true);
    // Doesn't wait for the alert, which reports no end; from here the chain goes on to End and
    // `complete` as usual.
    sequence->ShowHeroes();
}

}  // namespace game
