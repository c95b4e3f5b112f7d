/*
 * Runs three pages of the hero screen that spend resources on a hero: refining with cards and
 * gold, raising his stars, and levelling his skills or choosing those that waking brings. Each
 * page works out prices from the balance data, writes them on its labels and sets switchers that
 * say what can be done now. The buttons hand the hero to a sequence, and for stars and skills a
 * callback plays the celebration once it reports success. Wishes that must outlast a page, such as
 * the skill tab to open, travel in Param(). A callback registered in OnStartup has to be removed
 * in OnCleanup, since it holds a bare pointer to the page.
 */
#include "screens/hero/HeroViewContextGrowth.h"

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/hero/ActorGrowth.h"
#include "account/hero/GrowthAdvice.h"
#include "account/hero/SkillDescTool.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/team/Session.h"
#include "content/CdnSetting.h"
#include "core/GlobalSaveData.h"
#include "core/Reply.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ExpRecords.h"
#include "data/GuideUtil.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/SkillRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UIGrid.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "screens/chat/ChatUtil.h"
#include "screens/hero/HeroGrowthPopups.h"
#include "screens/hero/HeroScenes.h"
#include "screens/hero/HeroSequences.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/item/CostList.h"
#include "screens/parts/item/UIItemInfo.h"
#include "screens/parts/menu/UIContentsNoticePopup.h"
#include "screens/parts/menu/UIMoney.h"
#include "showcase/UIEffectUtil.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIBlockerManager.h"

namespace game {

RECORD_IN(HeroViewContextEnchant, Offer, labelGoldCost, labelActorCardCost, labelEnchantBtn)
MEMBERS(HeroViewContextEnchant, row, all, infoActor, barExp, gridLevel, infoActorCard, switcherIsMaxLevel, switcherCanEnchant,
        switcherCanEnchantMore)
METHODS(HeroViewContextEnchant, OnEnchant, OnEnchantAsMuchAsCanPay, ShowCardPlaces)
MEMBERS(HeroViewContextEvolution, stars, infoActor, listItemForEvolution, labelCost, labelGain, switcherIsMaxGrade, switcherIsMaxEnchant,
        switcherCanEvolution)
METHODS(HeroViewContextEvolution, OnEvolve)
RECORD_IN(HeroViewContextSkill, Offer, labelGoldCost, labelActorCardCost, labelNextLevel)
MEMBERS(HeroViewContextSkill, one, all, listActorSkill, listEquippedAwkSkill, infoSkillTooltip, tabSkill, labelActorCardCnt,
        labelSkillSelect, labelAwkSkillUnlockCond, awkSkillSelection, switcherCanSkillLevelUp, switcherCanAllSkillLevelUp,
        switcherIsMaxLevel, switcherIsUnlocked, switcherAwkSkillUnlocked, switcherIsFixedAwkSkill)
METHODS(HeroViewContextSkill, OnTabSkill, OnSelectedSkill, OnSelectedEquippedAwkSkill, OnSkillLevelUp, OnAllSkillLevelUp,
        ShowAwkSkillSelectionTooltipWidget)
MEMBERS(UIAwkSkillCategoryInfo, labelName, labelDesc)
MEMBERS(UIAwkSkillCategoryListElem)
MEMBERS(UIAwkSkillCategoryList)
MEMBERS(AwkSkillSelectionTooltipWidget, listAwkCategory, listCandidateAwkSkill, infoSelectedAwkCategory, switcherIsSlotUnlocked)
METHODS(AwkSkillSelectionTooltipWidget, Hide, SelectAwkSkill, OnAwkCategorySelected, OnCandidateAwkSkillSelected)

namespace {

// Both accessors dereference without a check, so the balance data has to be loaded before a page
// here refreshes.
const ActorBalanceData& Rules() { return *BalanceManager::GetActorBalanceData(); }
const SkillBalanceData& SkillRules() { return *BalanceManager::GetSkillBalanceData(); }

int32_t GoldOf(const GameResources& costs) { return GameResourceDataUtil::GetTotalPointCost(costs, GameResourceType::Gold); }
/// None yet: an empty one of its kind.
Ptr<ItemSchema> CardsOf(const ActorSchema& hero) {
    // The card type follows from the hero's race. Callers read the count straight from the result,
    // so it has to be an item even when the team owns none.
    const int32_t type = ItemTypeUtil::ToActorCardType(hero.race);
    const Ptr<ItemSchema> own = Team().FindItemByItemType(type);
    return own ? own : ItemSchemaUtil::CreateMaterial(type, 0);
}
// A hero without race data counts as an ordinary one.
bool IsDummy(const ActorSchema& hero) { return hero.CachedRaceData() && hero.CachedRaceData()->HasTag(int32_t(RaceTag::Dummy)); }
bool CanPay(const GameResources& costs) { return GameResourceDataUtil::CanPayCosts(costs, Team(), TimeUtil::GetCurrentServerTick()); }

}  // namespace

// ---- refining ----

void HeroViewContextEnchant::OnStartup() {
    // The full width of the level row is taken once, before RefreshByChange overwrites cellWidth;
    // measured again later, it would start from an already changed cell. Eleven marks at a cell
    // width of 30 enclose ten gaps, so levelWidth is 300.
    if (gridLevel && levelWidth == 0) levelWidth = gridLevel->cellWidth * float(gridLevel->Object().Children().size() - 1);
    UIMoney::AddOnBuyPointSuccessCallback(this, [this] {
        // Buying currency changes what can be paid, so the prices and buttons are worked out
        // again, but only while this page is showing.
        if (Object().IsActive()) RefreshByChange();
    });
}
void HeroViewContextEnchant::OnCleanup() { UIMoney::RemoveOnBuyPointSuccessCallback(this); }

void HeroViewContextEnchant::OnSelectedActor(const Ptr<ActorSchema>& hero) {
    if (infoActor) infoActor->SetSource(hero, UIActorInfoParam::Own());
    RefreshByChange();
    // The flag is read and cleared in one go, so the popup with the card places comes back once
    // and not at each later choice of a hero.
    if (std::exchange(Param()->startupSelectedActorCard, false)) ShowCardPlaces();
}
void HeroViewContextEnchant::ShowCardPlaces() {
    // The callback keeps Param() and not the page, so it can still leave its wish when the page
    // itself is gone. OnSelectedActor picks the flag up and calls this method again.
    if (Hero())
        UIGameResourceLocationInfoPopup::Show(GameResourceDataUtil::MakeItemCost(CardsOf(*Hero())),
                                              [param = Param()] { param->startupSelectedActorCard = true; });
}

void HeroViewContextEnchant::RefreshByChange() {
    const Ptr<ActorSchema> hero = Hero();
    // Dummies, and grades without refining data, end here: the page keeps what it showed before.
    const ActorEnchantData* grain = hero && !IsDummy(*hero) ? Rules().GetEnchantData(hero->grade) : nullptr;
    if (!grain) return;
    if (barExp) barExp->Set(UIActorEnchantResultPopup::ShareOf(*grain, hero->encLevel, hero->encExp));
    if (gridLevel) {
        // Spreads this grade's levels over the fixed width. With levelWidth 300 and a maximum of 5
        // a cell becomes 60 wide; the max() keeps a maximum of 0 from dividing by zero.
        gridLevel->cellWidth = levelWidth / float(std::max(grain->maxEnchantLevel, 1));
        const auto& marks = gridLevel->Object().Children();
        // One mark more than there are levels stays on, because the marks stand at both ends of
        // each gap: a maximum of 5 keeps marks 0 to 5.
        for (size_t i = 0; i < marks.size(); ++i) marks[i]->SetActive(int32_t(i) <= grain->maxEnchantLevel);
        gridLevel->RepositionLater();
    }
    if (infoActorCard) infoActorCard->SetSource(CardsOf(*hero));
    const int32_t times = Rules().CalcEnchantTimesByCosts(*hero, Team(), TimeUtil::GetCurrentServerTick());
    const bool isMax = hero->encLevel >= grain->maxEnchantLevel;
    Switch(switcherIsMaxLevel, isMax);
    Switch(switcherCanEnchant, times > 0 && !isMax);
    Switch(switcherCanEnchantMore, times > grain->enchantTimes);
    // The first offer is capped at enchantTimes, the second is not. If enchantTimes is 10 and the
    // team can pay 23 times, they show 10 and 23; if it can pay for none, both still show the
    // price of a single time while switcherCanEnchant is off.
    Show(row, std::min(std::max(times, 1), grain->enchantTimes));
    Show(all, std::max(times, 1));
    if (infoActor) infoActor->Refresh();
}

void HeroViewContextEnchant::Show(const Ptr<Offer>& offer, int32_t times) const {
    if (!offer) return;
    // Relies on RefreshByChange having found data for this grade. Costs grow in a straight line: 3
    // cards a time make 30 for ten times.
    const ActorEnchantData& grain = *Rules().GetEnchantData(Hero()->grade);
    WriteGoldCost(offer->labelGoldCost, GoldOf(grain.costs) * times);
    Write(offer->labelActorCardCost, Format("{0:N0}", times * grain.reqCardNum));
    Write(offer->labelEnchantBtn, Localizer::LTFormat("code.heroviewcontextenchant.1", times));
}

void HeroViewContextEnchant::Enchant(bool asMuchAsCanPay) {
    const Ptr<ActorSchema> hero = Hero();
    // The same heroes that RefreshByChange leaves out are turned away here, so a press on a page
    // with old figures does nothing for them.
    if (!hero || IsDummy(*hero)) return;
    EnchantActorSequence::Run(hero, asMuchAsCanPay, {});
}

// ---- stars ----

void HeroViewContextEvolution::OnStartup() {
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
    if (!race) return;
    // No costs for this grade and role means null: the list is then empty, the gold shows 0 and
    // the button stays off.
    const auto* costs = Rules().GetEvolutionCosts(hero->grade, race->roleType);
    Switch(switcherIsMaxGrade, hero->grade >= Rules().GetActorMaxGrade());
    Switch(switcherIsMaxEnchant, hero->encLevel >= Rules().GetActorMaxEnchantLevel(hero->grade));
    // ToEvolve answers with what stands in the way, so it has to be empty here as well as the
    // costs being payable.
    Switch(switcherCanEvolution, costs && CanPay(*costs) && !ActorGrowth::ToEvolve(*hero));
    ListCosts(listItemForEvolution, costs ? *costs : GameResources(Empty));
    WriteGoldCost(labelCost, costs ? GoldOf(*costs) : 0);
    ShowGain(*hero);
    if (infoActor) infoActor->Refresh();
}

/// Before he pays, nobody should take the refining for granted that he has now.
void HeroViewContextEvolution::ShowGain(const ActorSchema& hero) const {
    if (!labelGain) return;
    // Clears the text instead of just leaving, or the gain of the hero shown before would stay on
    // the label.
    if (ActorGrowth::ToEvolve(hero)) return labelGain->SetText(Empty);
    const StarGain gain = StarGain::Of(hero, Team(), TimeUtil::GetCurrentServerTick());
    // A negative number brings its own minus, so only the others get a sign written: 120 becomes
    // +120 and -35 stays -35.
    const auto write = [](int32_t power) { return Format(power < 0 ? "{0:N0}" : "+{0:N0}", power); };
    // The wording with cards is chosen only when spending them would bring more than the evolution
    // alone.
    const char* words = gain.withCards > gain.atOnce ? "ui.star.gainwithcards" : "ui.star.gain";
    labelGain->SetText(Localizer::LTFormat(words, write(gain.atOnce), write(gain.withCards)));
}

void HeroViewContextEvolution::OnEvolve() {
    const Ptr<ActorSchema> hero = Hero();
    if (!hero) return;
    // Copied before the sequence runs, because the hero is the same object afterwards and then
    // carries the new grade, level and costume. Celebrate needs both sides to compare.
    const int32_t grade = hero->grade, grain = hero->encLevel, costume = hero->costume;
    EvolveActorSequence::Run(hero, {this, [this, hero, grade, grain, costume](bool done) {
                                        if (done && View()) GetWorld().Start(*this, Celebrate(hero, grade, grain, costume));
                                    }});
}

Routine HeroViewContextEvolution::Celebrate(Ptr<ActorSchema> hero, int32_t oldGrade, int32_t oldEncLevel, int32_t oldCostume) {
    // The hero comes in by value on purpose: this routine goes on over many frames, and a
    // reference to the caller's pointer would not last across the first co_await. Each step waits
    // for the one before it, so effect, popup, costume and stars never overlap.
    const Done isSeen;
    UIEffectActorEvolution::Play(hero, oldCostume, isSeen);
    co_await isSeen;
    const Reply<UIPopupResult> closed;
    UIEvolutionDetailPopup::Show(oldGrade, oldEncLevel, hero, closed);
    co_await closed;
    // Not each new star brings a costume. The figure in the background is exchanged only after the
    // unlocking effect has ended.
    if (hero->costume != oldCostume) {
        const Done isDressed;
        UIEffectUnlockCostume::Play(hero, oldCostume, isDressed);
        co_await isDressed;
        View()->ChangeBackgroundActor(hero, false, true);
    }
    // The channel hears of grade 6 and above, while the request for a store review belongs to
    // grade 5 alone. Going from 4 to 5 may ask for a review and tells nobody; going from 5 to 6
    // does the reverse.
    constexpr int32_t WorthTelling = 6, HappyMoment = 5;
    if (hero->grade >= WorthTelling)
        ChatUtil::TellChannel(Format("onActorGrade{0}", hero->grade), Format("raceType={0};actorGrade={1}", hero->race, hero->grade));
    co_await LightStars(oldGrade, hero->grade);
    // Last of all, so that the request opens after the stars have been lit. It also needs the
    // guide data, the CDN in use and the consent of GuideUtil for this region.
    const GuideBalanceData* guide = BalanceManager::GetGuideBalanceData();
    if (hero->grade == HappyMoment && guide && CdnSetting::UseCdn() &&
        GuideUtil::ShouldShowWriteStoreReview(*guide, GlobalSaveData::Instance().RegionId()))
        UIWriteToStoreReviewPopup::Show(nullptr);
}

/// A light hops from the last star that he had to the new ones, and each flares up. Nobody can touch anything while it is there, and it
/// goes with the tab.
Routine HeroViewContextEvolution::LightStars(int32_t oldGrade, int32_t newGrade) {
    // Serves as both the flight time of the light and the wait between stars, so the light arrives
    // just as the next star comes on.
    constexpr float Hop = 0.35f;
    co_await NextFrame();  // the row finds its places
    const size_t end = std::min(size_t(newGrade), stars.size());
    // Starts at the last old star, counted from 0. From grade 4 to 6, i is 3 and end is 6: star 3
    // comes back without a burst, then stars 4 and 5 flare up. A hero who had none starts at star
    // 0, which flares at once.
    size_t i = size_t(std::max(oldGrade - 1, 0));
    if (i >= end || !infoActor) co_return;
    // The starting star is hidden too, but the first pass of the loop below turns it on again
    // without a wait.
    for (size_t next = i; next < end; ++next) stars[next]->SetActive(false);
    const Ref<GameObject> light = UIEffectUtil::AttachEffect("Effect/Ui/StarLight", infoActor->Object(), infoActor->Object().Layer());
    if (light) {
        UIEffectUtil::DestroyOnDisable(*light);
        // Touch is held back for as long as the light exists, so whatever ends this routine has to
        // take the light with it. That is why it is also destroyed when disabled.
        UIBlockerManager::HoldFor(*light);
        light->SetPosition(stars[i]->Position());
    }
    for (;; ++i) {
        GameObject& star = *stars[i];
        star.SetActive(true);
        if (int32_t(i) >= oldGrade) {
            UIEffectUtil::AttachEffect("Effect/Ui/StarBurst", star, star.Layer());
            UIEffectUtil::PushMotion(star, 1.6f, Hop, Ease::OutBack);
        }
        // Leaves before the sound, the hop and the wait: there is no next star to fly to, and
        // stars[i + 1] would lie outside the range.
        if (i + 1 == end) break;
        UISoundTable::PlaySound(UISoundType::ActorEvolutionStar);
        if (light) GetWorld().GetTweens().MoveInWorld(*light, stars[i + 1]->Position(), {.seconds = Hop});
        co_await Seconds(Hop);
    }
    // If the effect could not be attached, the stars have still come on one after the other, only
    // without the light.
    if (light) light->Destroy();
}

// ---- skills ----

void HeroViewContextSkill::OnStartup() {
    UIMoney::AddOnBuyPointSuccessCallback(this, [this] {
        if (Object().IsActive()) Refresh();
    });
    if (!awkSkillSelection) return;
    awkSkillSelection->OnCandidateAwkElemSelected = [this](UISkillListElem& element) {
        if (infoSkillTooltip) infoSkillTooltip->SetSourceOf(&element);
    };
    // The choice made in the widget, or the lack of one, shows up in the list of places only once
    // the widget is hidden.
    awkSkillSelection->OnHide = [this] { RenewAwkSkills(); };
    // Hands over a way to find the disc, not the disc itself: the widget hides right after this
    // call, and RenewAwkSkills then refills the list.
    awkSkillSelection->OnSelected = [this] { Celebrate([list = listEquippedAwkSkill] { return ChosenDisc(list); }); };
    // Switched off directly and not through Hide(), so OnHide doesn't fire and no list is filled.
    // OnExit and OnSelectedActor do the same.
    awkSkillSelection->Object().SetActive(false);
}
void HeroViewContextSkill::OnCleanup() { UIMoney::RemoveOnBuyPointSuccessCallback(this); }

void HeroViewContextSkill::OnEnter() {
    const String wanted = std::exchange(Param()->startupSkillTab, Empty);
    // The tab has to be settled before the base class enters, since OnSelectedActor reads it to
    // decide which list to fill. The wish in Param() is used up here; without one the normal
    // skills open.
    if (tabSkill) tabSkill->Init(wanted.empty() ? String("NormalSkill") : wanted);
    HeroViewContext::OnEnter();
}
void HeroViewContextSkill::OnExit() {
    // Left for the next OnEnter, which opens the same tab again.
    if (tabSkill) Param()->startupSkillTab = tabSkill->Source();
    if (awkSkillSelection) awkSkillSelection->Object().SetActive(false);
}

void HeroViewContextSkill::OnSelectedActor(const Ptr<ActorSchema>&) {
    // The widget still holds the hero it was opened for, so it must not stay open over another
    // one.
    if (awkSkillSelection) awkSkillSelection->Object().SetActive(false);
    OnTabSkill(tabSkill ? tabSkill->Source() : String("NormalSkill"));
}
void HeroViewContextSkill::OnTabSkill(const String& tab) {
    if (!Hero()) return;
    // Any other name, an empty one included, leads to the normal skills.
    if (tab == "AwkSkill") RenewAwkSkills();
    else RenewSkills();
}

void HeroViewContextSkill::RenewSkills() {
    if (!listActorSkill) return;
    // The old skill belongs to the list that is about to be replaced. It is set again by
    // OnSelectedSkill, and if the hero has no skills it stays null and Refresh() does nothing.
    skill = nullptr;
    listActorSkill->SetSourceListFromActorSchema(Hero());
    const int count = int(listActorSkill->ContElems().size());
    // The place in the list is kept across heroes and level-ups, so the same skill stays chosen
    // after paying. Index 4 in a list of 4 falls back to 0.
    if (selectedSkillIdx >= count) selectedSkillIdx = 0;
    if (count > 0) listActorSkill->SelectIndex(selectedSkillIdx);
}

void HeroViewContextSkill::OnSelectedSkill(UISkillListElem& element) {
    skill = element.Source();
    // Kept in a local so that the search and begin() run over the same list; their difference is
    // the index that RenewSkills restores.
    const auto elements = listActorSkill->ContElems();
    selectedSkillIdx = int32_t(std::ranges::find(elements, &element) - elements.begin());
    if (infoSkillTooltip) infoSkillTooltip->SetSourceOf(&element);
    Refresh();
}

int32_t HeroViewContextSkill::CountPayable() const {
    const Ptr<ActorSchema> hero = Hero();
    // At least 1, so that the offer for many levels always has a price to show. Whether that one
    // level can be paid is decided in Show().
    return !hero || !skill ? 1
                           : std::max(1, SkillRules().GetMaxSkillLevelUpCount(Team(), *hero, skill->GetSkillType(hero->race),
                                                                              TimeUtil::GetCurrentServerTick()));
}

void HeroViewContextSkill::Refresh() {
    const Ptr<ActorSchema> hero = Hero();
    // Waking skills are chosen, not levelled, so there is no price to show for them.
    if (!hero || !skill || skill->IsAwkSkill()) return;
    Switch(switcherIsMaxLevel, SkillSchemaUtil::IsMaxActorSkillLevel(skill->sid(), skill->level(), *hero));
    Switch(switcherIsUnlocked, SkillSchemaUtil::IsActorSkillSlotUnlocked(skill->sid(), hero->race, hero->grade, hero->level));
    // Show() does two things here: it writes the price on the offer and returns whether the button
    // may be used.
    Switch(switcherCanSkillLevelUp, Show(one, 1));
    Switch(switcherCanAllSkillLevelUp, Show(all, CountPayable()));
    Write(labelActorCardCnt, Format("{0:N0}", CardsOf(*hero)->count));
    if (infoSkillTooltip) infoSkillTooltip->Refresh();
}

/// Whether that can be done and paid.
bool HeroViewContextSkill::Show(const Ptr<Offer>& offer, int32_t count) const {
    const Ptr<ActorSchema> hero = Hero();
    // Adds up the costs of count levels from the present one: at level 3 with a count of 2 the
    // label shows 5. Without a price the old labels stay and the button goes off.
    const Ptr<SkillLevelUpCostData> price = SkillRules().MakeMergedActorSkillLevelUpCostData(skill->level(), count);
    if (!price) return false;
    if (offer) {
        WriteGoldCost(offer->labelGoldCost, GoldOf(price->costs));
        Write(offer->labelActorCardCost, Format("{0:N0}", price->reqActorCardNum));
        Write(offer->labelNextLevel, Format("{0}", skill->level() + count));
    }
    // Comes after the labels are written, so the player sees the price even when something stands
    // in the way of the level-up.
    if (ActorGrowth::ToLevelUpSkill(*hero, skill->sid(), count)) return false;
    // The cards are a number of their own beside the costs, so CanPay alone would not notice that
    // they are short.
    return CanPay(price->costs) && CardsOf(*hero)->count >= price->reqActorCardNum;
}

void HeroViewContextSkill::LevelUp(int32_t count) {
    const Ptr<ActorSchema> hero = Hero();
    // AsSkillSchema() has to give something, because that is what the sequence raises.
    if (!hero || !skill || !skill->AsSkillSchema()) return;
    LevelUpActorSkillSequence::Run(hero, skill->AsSkillSchema(), count,
                                   {this, [this](bool done) {
                                        if (!done || !View()) return;
                                        // Looks for the chosen disc only when the effect asks for
                                        // it, as the list may have been filled anew by
                                        // OnAccountChanged.
                                        Celebrate([list = listActorSkill] { return ChosenDisc(list); });
                                    }});
}
void HeroViewContextSkill::OnAccountChanged() {
    // While the player is choosing, a new list would select a place again and draw the tooltip
    // away from the candidate. Nothing is lost: hiding the widget renews the list through OnHide.
    const bool isChoosing = awkSkillSelection && awkSkillSelection->Object().IsActive();
    if (!isChoosing) OnTabSkill(tabSkill ? tabSkill->Source() : String("NormalSkill"));
}

// ---- what waking has taught him ----

/// One for each place: what every such hero has there, what this one has chosen, or nothing yet.
void HeroViewContextSkill::RenewAwkSkills() {
    const Ptr<ActorSchema> hero = Hero();
    if (!listEquippedAwkSkill || !hero) return;
    List<Ptr<UnifiedSkillSchema>> skills = Empty;
    for (const auto& place : SkillRules().awkSkillUnlockDatas) {
        // A fresh schema for display, so that blanking a place below doesn't touch what the hero
        // really has.
        const auto shown = std::make_shared<AwkSkillSchema>();
        shown->sid = place->sid;
        const Ptr<AwkSkillSchema> own = hero->FindAwkSkillById(place->sid);
        // A fixed place ignores the hero's own choice and takes the default of his race. For the
        // others, a chosen skill that has no data or is deactivated is passed over, and the place
        // looks as if nothing had been chosen.
        if (place->isFixed) shown->type = hero->CachedRaceData() ? hero->CachedRaceData()->GetDefaultAwkSkillType(place->sid) : 0;
        else if (const SkillData* data = own ? SkillRules().FindSkillData(own->type) : nullptr;
                 data && !data->HasTag(int32_t(SkillTagType::Deactivate)))
            shown->type = own->type;
        skills.push_back(UnifiedSkillSchemaUtil::ToUnified(shown));
    }
    // Asked for before SetSkills replaces the elements. The same place is then chosen again by its
    // sid, or the first one when nothing was chosen yet.
    const Ptr<UnifiedSkillSchema> before = listEquippedAwkSkill->Source();
    listEquippedAwkSkill->SetSkills(hero, skills);
    const int32_t sid = before ? before->sid() : skills.empty() ? 0 : skills[0]->sid();
    listEquippedAwkSkill->Select([sid](UISkillListElem& element) { return element.Source()->sid() == sid; });
}

void HeroViewContextSkill::OnSelectedEquippedAwkSkill(UISkillListElem& element) {
    const Ptr<ActorSchema> hero = Hero();
    skill = element.Source();
    if (infoSkillTooltip) infoSkillTooltip->SetSourceOf(&element);
    const AwkSkillUnlockData* place = SkillRules().FindAwkSkillUnlockData(skill->sid());
    if (!hero || !place) return;
    Write(labelAwkSkillUnlockCond, SkillDescTool::BuildAwkSkillUnlockCond(place->sid, hero->race));
    // A type of 0 marks an empty place, which gets other words on its button than one that already
    // holds a skill.
    Write(labelSkillSelect,
          Localizer::LT(skill->GetSkillType(hero->race) != 0 ? "code.heroviewcontextskill.2" : "code.heroviewcontextskill.3"));
    Switch(switcherAwkSkillUnlocked, hero->awkLevel >= place->reqAwkLevel);
    Switch(switcherIsFixedAwkSkill, place->isFixed);
}

void HeroViewContextSkill::ShowAwkSkillSelectionTooltipWidget() {
    if (awkSkillSelection && skill && skill->IsAwkSkill() && Hero()) awkSkillSelection->Show(skill->sid(), Hero());
}

void UIAwkSkillCategoryInfo::OnRefresh() {
    if (!Source()) return;
    Write(labelName, SkillDescTool::BuildAwkSkillCategoryName(Source()->type));
    Write(labelDesc, SkillDescTool::BuildAwkSkillCategoryDesc(Source()->type));
}

void AwkSkillSelectionTooltipWidget::Show(int32_t sid, const Ptr<ActorSchema>& actor) {
    Object().SetActive(true);
    // Both have to be set before a category is selected below, because OnAwkCategorySelected
    // builds its candidates from them.
    _selectedSid = sid;
    _selectedActor = actor;
    Switch(switcherIsSlotUnlocked, SkillSchemaUtil::IsAwkSkillSlotUnlocked(sid, actor->awkLevel));
    constexpr int32_t Permanent = 100;  // AwkSkillCategoryType
    List<const AwkSkillCategoryData*> categories = SkillRules().MakeActivatedAwkSkillCategoryDatas();
    // The permanent category is not offered for choosing.
    std::erase_if(categories, [](const AwkSkillCategoryData* category) { return category->type == Permanent; });
    // Emptied here because the method may end without selecting a category, and the candidates of
    // the place opened before would then still be there.
    listCandidateAwkSkill->Clear();
    listAwkCategory->SetSourceList(categories).Renew();

    const Ptr<AwkSkillSchema> own = actor->FindAwkSkillById(sid);
    const AwkSkillCategoryData* category = own ? SkillRules().FindAwkCategoryDataBySkillType(own->type) : nullptr;
    if (!category) return;
    // The category comes first: selecting it fills the candidate list, and only then can the
    // hero's present skill be found and marked in it.
    listAwkCategory->Select([category](UIAwkSkillCategoryListElem& element) { return element.Source() == category; });
    listCandidateAwkSkill->Select([&](UISkillListElem& element) { return element.SkillType() == own->type; });
}

void AwkSkillSelectionTooltipWidget::OnAwkCategorySelected(UIAwkSkillCategoryListElem& element) {
    List<Ptr<UnifiedSkillSchema>> candidates = Empty;
    for (const int32_t type : element.Source()->skillTypes) {
        const SkillData* data = SkillRules().FindSkillData(type);
        // Deactivated skills are left out here just as RenewAwkSkills blanks them, so the player
        // can't pick one that would then show as empty.
        if (!data || data->HasTag(int32_t(SkillTagType::Deactivate))) continue;
        const auto candidate = std::make_shared<AwkSkillSchema>();
        // Each candidate carries the sid of the place it would go to; only the type tells them
        // apart.
        candidate->sid = _selectedSid;
        candidate->type = type;
        candidates.push_back(UnifiedSkillSchemaUtil::ToUnified(candidate));
    }
    listCandidateAwkSkill->SetSkills(_selectedActor, candidates);
    if (infoSelectedAwkCategory) infoSelectedAwkCategory->SetSource(element.Source());
}
void AwkSkillSelectionTooltipWidget::OnCandidateAwkSkillSelected(UISkillListElem& element) {
    if (OnCandidateAwkElemSelected) OnCandidateAwkElemSelected(element);
}

void AwkSkillSelectionTooltipWidget::SelectAwkSkill() {
    const auto chosen = listCandidateAwkSkill->SelectedElems();
    // Pressed with nothing chosen, this does nothing and the widget stays open.
    if (chosen.empty() || !chosen[0]) return;
    SelectActorAwkSkillSequence::Run(_selectedActor->_id, _selectedSid, chosen[0]->SkillType(), {this, [this](bool done) {
                                                                                                     if (!done) return;
                                                                                                     // Told before hiding, so the celebration is under
                                                                                                     // way when OnHide renews the list. After a failure
                                                                                                     // neither happens, and the player can choose again.
                                                                                                     if (OnSelected) OnSelected();
                                                                                                     Hide();
                                                                                                 }});
}
void AwkSkillSelectionTooltipWidget::Hide() {
    // A second call finds the widget already off and leaves, so OnHide fires once for each
    // showing.
    if (!Object().ActiveSelf()) return;
    Object().SetActive(false);
    if (OnHide) OnHide();
}

}  // namespace game
