/*
 * Shows what the next star costs and brings, and plays the scenes after it is won. RefreshByChange
 * sets the whole page from the current hero and is called for a new choice, a changed account, a
 * tutorial reward and bought points. OnEvolve notes how the hero was, runs EvolveActorSequence
 * and, once that reports success, starts Celebrate. Celebrate is a coroutine that plays one scene
 * after the other, each waiting for the one before, and ends with LightStars and perhaps a request
 * for a store review.
 */
#include "screens/hero/HeroViewContextEvolution.h"

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/hero/ActorGrowth.h"
#include "account/hero/GrowthAdvice.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "content/CdnSetting.h"
#include "core/GlobalSaveData.h"
#include "core/Reply.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/GuideUtil.h"
#include "data/HeroRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "screens/chat/ChatUtil.h"
#include "screens/hero/HeroGrowthPopups.h"
#include "screens/hero/HeroScenes.h"
#include "screens/hero/HeroSequences.h"
#include "screens/parts/item/CostList.h"
#include "screens/parts/menu/UIContentsNoticePopup.h"
#include "screens/parts/menu/UIMoney.h"
#include "showcase/UIEffectUtil.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIBlockerManager.h"

namespace game {

MEMBERS(HeroViewContextEvolution, stars, infoActor, listItemForEvolution, labelCost, labelGain, switcherIsMaxGrade, switcherIsMaxAwakening,
        switcherIsMaxEnchant, switcherCanEvolution, switcherCanAwaken)
METHODS(HeroViewContextEvolution, OnEvolve, RefineFirst, AwakenNext)

namespace {

bool CanPay(const GameResources& costs) { return GameResourceDataUtil::CanPayCosts(costs, Team(), Now()); }

}  // namespace

void HeroViewContextEvolution::OnStartup() {
    // Registered under this page and removed under it in OnCleanup, as the callback uses the page.
    // While the page is hidden it does nothing.
    UIMoney::AddOnBuyPointSuccessCallback(this, [this] {
        if (Object().IsActive()) RefreshByChange();
    });
}

void HeroViewContextEvolution::OnCleanup() { UIMoney::RemoveOnBuyPointSuccessCallback(this); }

void HeroViewContextEvolution::OnSelectedActor(const Ptr<ActorSchema>& hero) {
    if (infoActor) infoActor->SetSource(hero, UIActorInfoParam::Own());
    RefreshByChange();
}

void HeroViewContextEvolution::RefreshByChange() {
    const Ptr<ActorSchema> hero = Hero();
    const RaceData* race = hero ? hero->CachedRaceData() : nullptr;
    // Without race data there is no role to look the costs up by, so the page stays as it was.
    if (!race) return;
    // May be null when there is no row of costs for this grade and role; the lists below then get
    // an empty set, and the button stays off.
    const auto* costs = ActorRows().GetEvolutionCosts(hero->grade, race->roleType);
    Switch(switcherIsMaxGrade, hero->grade >= ActorRows().GetActorMaxGrade());
    Switch(switcherIsMaxAwakening, hero->awkLevel >= ActorRows().maxAwakeningLevel);
    Switch(switcherIsMaxEnchant, hero->encLevel >= ActorRows().GetActorMaxEnchantLevel(hero->grade));
    // Three things must agree: there is a price, the team can pay it, and ToEvolve has nothing to
    // object. ShowGain asks ToEvolve too, so a hero who isn't ready sees no promise of gain.
    Switch(switcherCanEvolution, costs && CanPay(*costs) && !ActorGrowth::ToEvolve(*hero));
    Switch(switcherCanAwaken, UnlockDescTool::IsUnlocked(UnlockId::ActorAwaken));
    ListCosts(listItemForEvolution, costs ? *costs : GameResources(Empty));
    WriteGoldCost(labelCost, costs ? *costs : GameResources(Empty));
    ShowGain(*hero);
    if (infoActor) infoActor->Refresh();
}

/// Before he pays, nobody should take the refining for granted that he has now.
void HeroViewContextEvolution::ShowGain(const ActorSchema& hero) const {
    if (!labelGain) return;
    if (ActorGrowth::ToEvolve(hero)) return labelGain->SetText(Empty);
    const StarGain gain = StarGain::Of(hero, Team(), Now());
    // A negative number brings its own minus, so only the others get a sign: 1200 becomes +1,200,
    // and 0 becomes +0.
    const auto write = [](int32_t power) { return Format(power < 0 ? "{0:N0}" : "+{0:N0}", power); };
    // The longer text is used just when refining with his cards would bring more than the star
    // alone. Both numbers are passed either way.
    const char* words = gain.withCards > gain.atOnce ? "ui.star.gainwithcards" : "ui.star.gain";
    labelGain->SetText(Localizer::LTFormat(words, write(gain.atOnce), write(gain.withCards)));
}

void HeroViewContextEvolution::RefineFirst() { View()->OpenTab("Enchant"); }
void HeroViewContextEvolution::AwakenNext() { View()->OpenTab("Awakening"); }

void HeroViewContextEvolution::OnEvolve() {
    const Ptr<ActorSchema> hero = Hero();
    if (!hero) return;
    // Copied before the sequence runs, because Celebrate compares them with the same hero object
    // afterwards, when it already holds the new values.
    const int32_t grade = hero->grade, grain = hero->encLevel, costume = hero->costume;
    EvolveActorSequence::Run(hero, {this, [this, hero, grade, grain, costume](bool done) {
        // The answer may come after the page has lost its view, and the scenes need one.
        if (done && View()) GetWorld().Start(*this, Celebrate(hero, grade, grain, costume));
    }});
}

// Takes the hero as a pointer of its own, by value, so that he outlives the waits in between.
Routine HeroViewContextEvolution::Celebrate(Ptr<ActorSchema> hero, int32_t oldGrade, int32_t oldEncLevel, int32_t oldCostume) {
    const Done isSeen;
    UIEffectActorEvolution::Play(hero, oldCostume, isSeen);
    co_await isSeen;
    const Reply<UIPopupResult> closed;
    UIEvolutionDetailPopup::Show(oldGrade, oldEncLevel, hero, closed);
    co_await closed;
    // A new star doesn't always change the costume. If it does, the figure in the background is
    // exchanged after the scene has been seen, not during it.
    if (hero->costume != oldCostume) {
        const Done isDressed;
        UIEffectUnlockCostume::Play(hero, oldCostume, isDressed);
        co_await isDressed;
        View()->ChangeBackgroundActor(hero, false, true);
    }
    constexpr int32_t WorthTelling = 6, HappyMoment = 5;
    if (hero->grade >= WorthTelling)
        ChatUtil::TellChannel(Format("onActorGrade{0}", hero->grade), Format("raceType={0};actorGrade={1}", hero->race, hero->grade));
    // Waits for the last star, as touches are held while the light is there and the popup below
    // needs them.
    co_await LightStars(oldGrade, hero->grade);
    const GuideBalanceData* guide = BalanceManager::GetGuideBalanceData();
    if (hero->grade == HappyMoment && guide && CdnSetting::UseCdn() &&
        GuideUtil::ShouldShowWriteStoreReview(*guide, GlobalSaveData::Instance().RegionId()))
        UIWriteToStoreReviewPopup::Show(nullptr);
}

/// A light hops from the last star that he had to the new ones, and each flares up. Nobody can touch anything while it is there, and it
/// goes with the tab.
Routine HeroViewContextEvolution::LightStars(int32_t oldGrade, int32_t newGrade) {
    constexpr float Hop = 0.35f;
    co_await NextFrame();  // the row finds its places
    const size_t end = std::min(size_t(newGrade), stars.size());
    // The index of the last star he had. From grade 3 to 4, i is 2 and end is 4: the light starts
    // on the third star and hops once. A grade of 0 starts at the first star.
    size_t i = size_t(std::max(oldGrade - 1, 0));
    // Nothing new to light, or no place to hang the light: the stars stay as they are.
    if (i >= end || !infoActor) co_return;
    // The last old star goes out too; the loop switches it on again as its first step.
    for (size_t next = i; next < end; ++next) stars[next]->SetActive(false);
    const Ref<GameObject> light = UIEffectUtil::AttachEffect("Effect/Ui/StarLight", infoActor->Object(), infoActor->Object().Layer());
    // The effect may be missing. The stars are then lit at the same pace, without light or
    // blocker.
    if (light) {
        UIEffectUtil::DestroyOnDisable(*light);
        UIBlockerManager::HoldFor(*light);
        light->SetPosition(stars[i]->Position());
    }
    for (;; ++i) {
        GameObject& star = *stars[i];
        star.SetActive(true);
        // Stars he already had only come back on. Index 2 is such a star for an old grade of 3,
        // index 3 is the first new one.
        if (int32_t(i) >= oldGrade) {
            UIEffectUtil::AttachEffect("Effect/Ui/StarBurst", star, star.Layer());
            UIEffectUtil::PushMotion(star, 1.6f, Hop, Ease::OutBack);
        }
        // Checked before the hop, since there is no star after the last one to fly to.
        if (i + 1 == end) break;
        UISoundTable::PlaySound(UISoundType::ActorEvolutionStar);
        // The flight takes exactly as long as the wait that follows, so the next star lights up
        // when the light arrives.
        if (light) GetWorld().GetTweens().MoveInWorld(*light, stars[i + 1]->Position(), {.seconds = Hop});
        co_await Seconds(Hop);
    }
    if (light) light->Destroy();
}

}  // namespace game
