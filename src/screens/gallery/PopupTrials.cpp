// Popups that scripts can open. What only one feature knows how to fill stands beside it.

#include <algorithm>
#include <iterator>
#include <utility>

#include "account/hero/ActorDescTool.h"
#include "account/hero/ActorGrowth.h"
#include "account/hero/CostumeManager.h"
#include "account/item/ItemDescTool.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/team/Session.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/BattleStatRecords.h"
#include "data/EventRecords.h"
#include "data/ExpRecords.h"
#include "data/ForgeRecords.h"
#include "data/GotchaRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/RowOf.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "screens/economy/GotchaPopups.h"
#include "screens/economy/UICashShopProductInfo.h"
#include "screens/economy/UIChestPopup.h"
#include "screens/economy/UIEffectGotchaCard.h"
#include "screens/economy/UIShopProductPopup.h"
#include "screens/event/SeasonPassContext.h"
#include "screens/event/UIEventGotchaPopup.h"
#include "screens/friend/UIInviteFriendPopup.h"
#include "screens/gallery/PopupTrial.h"
#include "screens/hero/AwakeningPopups.h"
#include "screens/hero/GourmetPopups.h"
#include "screens/hero/HeroGrowthPopups.h"
#include "screens/hero/HeroScenes.h"
#include "screens/hero/HeroView.h"
#include "screens/hero/RozoSupportPopups.h"
#include "screens/hero/UIActorRewardPopup.h"
#include "screens/hero/UIRecommendedEquipPopup.h"
#include "screens/inn/InnViewContextCook.h"
#include "screens/item/ItemHeroBonusPopups.h"
#include "screens/item/UIItemUpgradePopup.h"
#include "screens/parts/hero/UIActorFilterPopup.h"
#include "screens/parts/item/BagPopups.h"
#include "screens/parts/item/UIForgeQuickMenuPopup.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/progress/UIUnlockPopup.h"
#include "screens/parts/report/ReportPopups.h"
#include "screens/progress/UIAchievementAlert.h"
#include "screens/progress/UIActorChallengeAchievementPopup.h"
#include "screens/progress/UIDailyRewardPopup.h"
#include "screens/pvp/UIFlagPvpFirstTargetInfoPopup.h"
#include "screens/pvp/UIFlagPvpStatPopup.h"
#include "screens/social/UIMailBoxPopup.h"
#include "screens/team/TeamPopups.h"
#include "screens/team/UITeamLevelUpPopup.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

// Takes the name from the class itself, so that scripts and code can't differ. The constructor
// deduces the arguments from the type of Show, which fails for an overloaded one: that has to be
// cast to a single signature first, as ShowGifts does in the table.
#define TRIAL(C) {#C, &C::Show}
using ShowGifts = void (*)(const GameResources&, UIPopupCallback);

/// Of the first piece of gear that can do more for somebody.
void ShowHeroBonuses() {
    // Returns at the first match, so one popup opens at most. Where no item has bonus types,
    // nothing opens and nothing is thrown.
    for (const auto& item : Team().items)
        if (const ItemData* data = item->CachedItemData(); data && !data->heroBonusTypes.empty())
            return UIItemHeroBonusOptionSelectionPopup::Show(item, 0, item->heroBonus, item->heroes.ValueAt(0), nullptr);
}

// The hero takes no word from the script, so the first word is the tab. An empty one becomes
// "Armor".
void ShowSuitableGear(const Ptr<ActorSchema>& hero, const String& tab) {
    const auto place = std::make_shared<RecommendedEquipPlace>(RecommendedEquipPlace{tab.empty() ? String("Armor") : tab});
    UIRecommendedEquipPopup::Show(hero->race, place, nullptr);
}

void ShowNewHero(const Ptr<ActorSchema>& hero) {
    // Push has to come first, as ShowAll isn't told of the hero.
    UIActorRewardPopup::Push(hero, nullptr);
    UIActorRewardPopup::ShowAll(nullptr);
}

void ShowNewRecipe() {
    const auto& recipes = ItemRows().itemCraftDatas;
    // The rows are pointers, and the projection reads craftType through them; hence the two stars
    // below, one for the iterator and one for the pointer. Without any meal nothing opens.
    const auto meal = std::ranges::find(recipes, int32_t(ItemCraftType::Meal), &ItemCraftData::craftType);
    if (meal != recipes.end()) UICraftItemRecipeUpgradeAlert::Show(**meal);
}

/// The hero has just had a jar of Polish, which was enough for the level that he is seen at.
void ShowNewHeroLevel(const Ptr<ActorSchema>& hero) {
    // The change is made to a clone, so the team's hero keeps his level. One at level 12 is shown
    // from level 11 with no experience, together with all that level 11 asks for; one at level 1
    // stays there.
    const Ptr<ActorSchema> before = hero->Clone();
    before->level = std::max(1, hero->level - 1);
    before->exp = 0;
    UIActorLevelUpPopup::Show(before, ActorRows().expTableData->CalcMaxExp(before->level), nullptr);
}
/// Of somebody whose temple is open. The page turns to him.
void ShowAwakeningBattle() {
    for (const auto& hero : Team().actors) {
        // Stage 0 means that there is nothing to enter yet, so the search goes on to the next
        // hero.
        if (ActorGrowth::GetAwakeningStage(*hero) == 0) continue;
        // The page turns before the popup opens above it. If there is no hero page, the popup
        // opens all the same.
        if (auto* page = ViewLoader::Instance().GetView<HeroView>(ViewType::HeroView)) page->SelectActorByRace(hero->race);
        return UIAwakeningEntryPopup::Show(hero, nullptr);
    }
}
// The level is the script's first word, or 1 without one: "open UIAwakeningResultPopup 3" shows
// the hero at awakening level 3, whatever he has in the account.
void ShowAwakening(Ptr<ActorSchema> hero, int32_t level) {
    const Ptr<ActorSchema> after = hero->Clone();
    after->awkLevel = level;
    UIAwakeningResultPopup::ShowStep(after);
}
// He comes as he is now, and the star before is worked out from him: at grade 4 the popup is told
// of 3.
void ShowNewStar(Ptr<ActorSchema> hero) { UIEvolutionDetailPopup::Show(hero->grade - 1, hero->encLevel, hero, nullptr); }
/// Those of an awakened hero, which nobody begins with.
void ShowNewClothes(const Ptr<ActorSchema>& hero) {
    const Ptr<ActorSchema> dressed = hero->Clone();
    // Only the clone wears the new clothes; what the hero really wears goes along as the second
    // argument.
    dressed->costume = int32_t(CostumeType::Awakening);
    UIEffectUnlockCostume::Play(dressed, hero->costume, [] {});
}
// Of the hero only the race is used. The 2 is fixed, so nobody's limit has to have grown for this.
void ShowNewRuneLimit(const Ptr<ActorSchema>& hero) { UIActorRuneCostLevelUpResultPopup::Show(hero->race, 2); }
void ShowNewPalate(const Ptr<ActorSchema>& hero) { UIGourmetLevelUpPopup::Show(hero->race, 1, 2); }
/// What a week of battles leaves, for the team's own heroes.
void ShowHeroesBattles() {
    auto* popup = UIPopupBase::Show<UIFlagPvpStatPopup>("Ui/Popup/FlagPvp/FlagPvpStatPopup");
    FlagPvpStatSchema stat;
    // With a fixed seed the same heroes in the same order get the same figures at each run. Each
    // call of about() draws the next number, so one more call, or another order, changes all
    // figures after it.
    MersenneTwister random(7);
    // With NextFloat between 0 and 1 this gives 0.6 to 1.4 times the usual: for 4200 something
    // from 2520 to 5880.
    const auto about = [&random](float usual) { return usual * (0.6f + 0.8f * random.NextFloat()); };
    constexpr int32_t battles[] = {31, 31, 29, 28, 24, 9, 6, 4, 2};  // five go along, others come in their place
    for (const auto& hero : Team().actors) {
        // The number of records is also the index into battles, so stopping here keeps it within
        // the array. A smaller team simply gets fewer rows.
        if (stat.records.size() == std::size(battles)) break;
        const auto record = std::make_shared<FlagPvpStatRecordSchema>();
        // Supporters hit and kill less, and they alone get a figure for healing others.
        const bool mends = RowOf::Race(hero->race)->roleType == int32_t(ActorRoleType::Supporter);
        record->race = hero->race;
        record->battleCnt = battles[stat.records.size()];
        record->avgAtk = about(mends ? 900 : 4200);
        record->avgDef = about(2600);
        record->avgHealed = about(700);
        record->avgHeal = mends ? about(2400) : 0;
        record->avgEvd = about(1.2f);
        record->avgCri = about(mends ? 0.8f : 2.6f);
        record->avgKill = about(mends ? 0.2f : 1.2f);
        // The cast to float keeps the fraction: 31 battles give 10.33 and not 10, which becomes 6
        // to 14 deaths once the rest is cut off.
        record->totDeath = int32_t(about(float(record->battleCnt) / 3));
        stat.records.push_back(record);
    }
    // The figures live on this function's stack, so the pointer is good only until ShowStat
    // returns.
    popup->ShowStat(&stat);
}
void ShowSeasonRules() {
    const auto& passes = Team().seasonPasses;
    // Guards front(), which must not be called on an empty list. RefusalTrial knows NotHere by its
    // opening words and leaves the page out at once instead of trying again.
    if (passes.empty()) throw NotHere("its first season begins some days after it has set out");
    UISeasonPassInfoPopup::Show(passes.front()->type, nullptr);
}
void ShowWhoWearsIt() {
    // One id serves both the name in the text and the search for heroes, so that the two speak of
    // the same item.
    constexpr int32_t YardSword = 21;
    UIActorListPopup::Show(Localizer::LT("code.equipcollectionviewcontextcommon.9"),
                           Localizer::LTFormat("code.equipcollectionviewcontextcommon.10", ItemDescTool::GetItemName(YardSword)),
                           ItemSchemaUtil::FindBonusHeroes(YardSword), nullptr);
}
void ShowGrowTicket(const Ptr<ActorSchema>& hero) {
    constexpr int32_t SecondBend = 70002;
    UIActorGrowConfirmPopup::Show(Localizer::LTFormat("code.useactorgrowticketsequence.2", ActorDescTool::GetActorName(hero->race)),
                                  SecondBend, hero->race, nullptr);
}

/// The first festival's deck that is open now.
void ShowFestivalCards() {
    // Read once, so that all draws are measured against the same moment. A draw counts from its
    // start up to, but not including, its end: one from 100 to 200 is open at 199 and closed at
    // 200.
    const int64_t now = Now();
    for (const auto& draw : GotchaRows().gotchas)
        if (!draw->eventPopupBannerUrl.empty() && draw->startPickableTime <= now && now < draw->endPickableTime)
            return UIEventGotchaPopup::Show(draw->gotchaId, nullptr, nullptr);
    throw NotHere("no festival has cards now");
}
/// No shop changes its goods for money so far: that one does for a moment.
void ShowNewGoods(int32_t shopType) {
    const ShopData* shop = RowOf::Shop(shopType);
    // An unknown shop, or one without rules for a reset, opens nothing.
    if (!shop || !shop->resetData) return;
    ShopResetData& rules = *shop->resetData;
    // rules refers to the shared row itself, so this has to be a copy by value: it is what puts
    // the row back after the popup has been shown.
    const ShopResetData real = rules;
    rules.manuallyResetCosts = {GameResourceDataUtil::MakePointCost(GameResourceType::Crystal, 50)};
    rules.manuallyResetCnt = 3;
    // Has to stand between the change and the return to the real rules, since the made-up price is
    // in the row only for the length of this call.
    UIShopResetPopup::Show(shopType, 1, nullptr);
    rules = real;
}

// Constructing the elements is what registers them; nothing reads the array afterwards. The plus
// before a lambda turns it into a plain function pointer, without which the constructor couldn't
// deduce its arguments. Those arguments also decide what a script has to write: numbers and texts
// take a word each, heroes and items none.
const PopupTrial trials[] = {
    TRIAL(UIAchievementAlert),
    {"UIActorChallengeAchievementPopup",
     +[](const Ptr<ActorSchema>& hero) { UIActorChallengeAchievementPopup::Show(hero->race, nullptr); }},
    TRIAL(UIActorEnchantLevelUpPopup),
    TRIAL(UIActorEnchantResultPopup),
    {"UIActorRuneCostLevelUpPopup", +[](const Ptr<ActorSchema>& hero) { UIActorRuneCostLevelUpPopup::Show(hero->race, nullptr); }},
    {"UIAwakeningEntryPopup", &ShowAwakeningBattle},
    TRIAL(UICashShopProductPopup),
    TRIAL(UIChangeTeamCountryPopup),
    TRIAL(UIChangeTeamDescPopup),
    TRIAL(UIChangeTeamNamePopup),
    {"UICookLevelUpPopup",
     +[] {
    // Show is given only the 1, so the team itself has to stand at level 2 during the call. The
    // real level returns right after it.
    const int32_t real = std::exchange(Team().cookLevel, 2);  // the first that brings something
    UICookLevelUpPopup::Show(1);
    Team().cookLevel = real;
}},
    TRIAL(UIFlagPvpFirstTargetInfoPopup),
    {"UIFlagPvpStatPopup", &ShowHeroesBattles},
    TRIAL(UIDailyRewardPopup),
    {"UIEventGotchaPopup", &ShowFestivalCards},
    {"UIEvolutionDetailPopup", &ShowNewStar},
    TRIAL(UIExtendBagSizePopup),
    TRIAL(UIForgeQuickMenuPopup),
    TRIAL(UIGotchaChanceInfoPopup),
    TRIAL(UIInviteFriendPopup),
    {"UIItemSellWarningPopup", +[] { UIItemSellWarningPopup::Show(Localizer::LT("ActorName_1"), nullptr); }},
    TRIAL(UIItemUpgradePopup),
    TRIAL(UIPetSelectionPopup),
    {"UIRecommendedEquipPopup", &ShowSuitableGear},
    TRIAL(UIReportViewRozoBonusPopup),
    TRIAL(UIRozoSupportListPopup),
    TRIAL(UIRozoSupportRewardHistoryPopup),
    {"UISeasonPassInfoPopup", &ShowSeasonRules},
    {"UIShopResetPopup", &ShowNewGoods},
    TRIAL(UITeamRecordPopup),
    {"UIActorRewardPopup", &ShowNewHero},
    {"UIActorGrowConfirmPopup", &ShowGrowTicket},
    {"UIActorLevelUpPopup", &ShowNewHeroLevel},
    {"UIActorListPopup", &ShowWhoWearsIt},
    {"UIActorRuneCostLevelUpResultPopup", &ShowNewRuneLimit},
    {"UIAwakeningResultPopup", &ShowAwakening},
    {"UIGourmetLevelUpPopup", &ShowNewPalate},
    {"UICraftItemRecipeUpgradeAlert", &ShowNewRecipe},
    {"UIEffectActorEvolution", +[](const Ptr<ActorSchema>& hero) { UIEffectActorEvolution::Play(hero, hero->costume, [] {}); }},
    {"UIEffectLevelUpActorAwakeningLevel", &UIEffectLevelUpActorAwakeningLevel::Play},
    {"UIEffectUnlockCostume", &ShowNewClothes},
    {"UIItemHeroBonusOptionSelectionPopup", &ShowHeroBonuses},
    {"UIReportChestPopup", ShowGifts(&UIReportChestPopup::Show)},
    {"UIUnifiedEventPopup", +[](int32_t type, int32_t subType) { Ways::unifiedEvent(type, subType); }},  // numbers as UnifiedEvents.h has
    {"UIUnlockPopup", &UIUnlockPopup::ShowImmediately},
};

}  // namespace
}  // namespace game
