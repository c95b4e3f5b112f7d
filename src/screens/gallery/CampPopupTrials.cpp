// Popups around heroes, things, the inn, the market and the account, as somebody sees them who has come that far.

#include <algorithm>
#include <stdexcept>
#include <string>
#include <utility>

#include "account/adventure/AdventureMainSystem.h"
#include "account/economy/GameRequestUtil.h"
#include "account/economy/RewardGenDataUtil.h"
#include "account/hero/ActorSchemaUtil.h"
#include "account/hero/OutfitChoice.h"
#include "account/inn/AlchemyDeals.h"
#include "account/inn/InnDeals.h"
#include "account/item/ItemDeals.h"
#include "account/item/ItemGrowth.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/progress/JumpingEventUtil.h"
#include "account/team/Session.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/EventRecords.h"
#include "data/ForgeRecords.h"
#include "data/Global.h"
#include "data/GotchaRecords.h"
#include "data/HeroRecords.h"
#include "data/InnRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/PlanRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RowOf.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "engine/record/Copy.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/map/UIAdventureAreaSelectPopup.h"
#include "screens/adventure/packs/UISpecialQuestPackPopup.h"
#include "screens/adventure/packs/UISpecialQuestStoryActorPopup.h"
#include "screens/adventure/quests/UIQuestAcceptancePopup.h"
#include "screens/adventure/quests/UIQuestChasePopup.h"
#include "screens/adventure/quests/UISubQuestDetailPopup.h"
#include "screens/chat/UIChat.h"
#include "screens/chat/UIChatBlacklistPopups.h"
#include "screens/chat/UIChatContextRoom.h"
#include "screens/chat/UIChatEquipSelectPopup.h"
#include "screens/chat/UIChatPaidShoutPopup.h"
#include "screens/economy/GotchaPopups.h"
#include "screens/economy/UIChestPopup.h"
#include "screens/economy/UIEffectGotchaCard.h"
#include "screens/economy/UIGotchaItemPickPopup.h"
#include "screens/economy/UIPromoPopup.h"
#include "screens/economy/UIShopCostumeProductPopup.h"
#include "screens/economy/UIShopProductPopup.h"
#include "screens/economy/UISpecialShopPopup.h"
#include "screens/event/UIJumpingEventPopup.h"
#include "screens/event/UnifiedEvents.h"
#include "screens/friend/FriendUtil.h"
#include "screens/friend/UIFriendCommonRewardPopup.h"
#include "screens/friend/UIFriendInfo.h"
#include "screens/gallery/PopupTrial.h"
#include "screens/hero/ActorRatings.h"
#include "screens/hero/GourmetPopups.h"
#include "screens/hero/HeroGrowthPopups.h"
#include "screens/hero/RozoSupportPopups.h"
#include "screens/hero/UIActorRankingDetailPopup.h"
#include "screens/hero/UIUseActorExpPotionPopup.h"
#include "screens/inn/AlchemyPopups.h"
#include "screens/inn/InnViewContextCook.h"
#include "screens/inn/InnViewContextGuests.h"
#include "screens/item/CraftPopups.h"
#include "screens/item/ItemGrowthSequences.h"
#include "screens/item/ItemHeroBonusPopups.h"
#include "screens/item/ItemSelectionPopups.h"
#include "screens/item/UIItemBuffOpConfirmPopup.h"
#include "screens/item/UIItemDurChargePopup.h"
#include "screens/item/UIItemPreviewPopup.h"
#include "screens/item/UIMaterialFilterPopup.h"
#include "screens/item/UIPetEnchantEffectPopup.h"
#include "screens/option/UICouponPopup.h"
#include "screens/option/UICustomerSupportPopup.h"
#include "screens/option/UIOption.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/hero/UIActorFilterPopup.h"
#include "screens/parts/hero/UIActorRaceTagInfo.h"
#include "screens/parts/hero/UIActorSelectionPopup.h"
#include "screens/parts/item/BagPopups.h"
#include "screens/parts/item/UIEquipFilterPopup.h"
#include "screens/parts/item/UIItemSheetPopup.h"
#include "screens/parts/menu/UIContentsNoticePopup.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "screens/parts/report/ReportPopups.h"
#include "screens/social/Emoticons.h"
#include "screens/social/UIGameNoticePopup.h"
#include "screens/social/UIMailBoxPopup.h"
#include "screens/startup/UIAccessTermsPopup.h"
#include "screens/startup/UIAppPermissionPopup.h"
#include "screens/startup/UIAuthCancelPopup.h"
#include "screens/startup/UIAuthList.h"
#include "screens/startup/UIBlockInfoPopup.h"
#include "screens/startup/UICdnExceptionPopup.h"
#include "screens/startup/UIMaintenancePopup.h"
#include "screens/startup/UIOptionAuthPopup.h"
#include "screens/startup/UIPaymentPolicyPopup.h"
#include "screens/startup/UISelectLanguagePopup.h"
#include "screens/startup/UISelectTeamPopup.h"
#include "screens/team/UITeamLevelUpPopup.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/UIClosePopup.h"
#include "ui/UINetworkErrorPopup.h"
#include "ui/UINicknamePopup.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

// Makes a row from a class alone: its name becomes the text and its static Show the function.
// Default arguments don't survive taking an address, so this fits only where Show's full parameter
// list is one that PopupTrial accepts; other popups get a function of their own.
#define TRIAL(C) {#C, &C::Show}

// Searches in the bag's order and throws NotHere instead of returning null, so callers may use the
// result unchecked. The test is a plain function pointer: a lambda passed here can't capture
// anything, though it may call Team().
Ptr<ItemSchema> FirstItem(bool (*is)(int32_t type)) {
    const auto item = std::ranges::find_if(Team().items, [is](const auto& one) { return is(one->type); });
    if (item == Team().items.end()) throw NotHere("nothing of the kind lies in the bag");
    return *item;
}
// Null when no recipe has that craft type. The pointer is borrowed from the rows' own list, so
// callers mustn't delete it or keep it beyond those rows.
const ItemCraftData* FirstRecipe(ItemCraftType type) {
    const auto& recipes = ItemRows().itemCraftDatas;
    const auto found = std::ranges::find(recipes, int32_t(type), &ItemCraftData::craftType);
    return found == recipes.end() ? nullptr : found->get();
}

/// Those that the server doesn't know couldn't be opened.
Ptr<MailSchema> Letter() {
    if (Team().mails.empty()) throw NotHere("the box is empty");
    return Team().mails.front();
}
/// Words for everybody, and many of them.
void ShowNotice() {
    // This letter is built on the spot and isn't added to the team's mails, so the popup can be
    // seen with an empty box too.
    const auto mail = std::make_shared<MailSchema>();
    mail->_id = Global::CreateObjectId();
    mail->tag = "Notice";
    mail->title = Localizer::LT("CsFaq_Stronger");
    mail->msg =
        Localizer::LT("CsFaq_Stronger_Text") + "\n\n" + Localizer::LT("CsFaq_House_Text") + "\n\n" + Localizer::LT("CsFaq_NewDevice_Text");
    UIMailPopup::Show(mail, nullptr);
}
void ShowLetters() { UIMailBoxPopup::Show(MailSchemaType::TeamMail, nullptr); }
/// Another company has dressed him with what lies in this one's bag.
void ShowWhoseHero(const Ptr<ActorSchema>& hero) {
    // Both the hero and each piece are cloned before dressing. What SetEquipItemToActor writes
    // then lands on the copies, and neither the company's hero nor the things in its bag appear to
    // be worn by somebody else.
    const Ptr<ActorSchema> theirs = hero->Clone();
    for (const auto& piece : OutfitChoice::ToBest("Equip", *hero, Team().items, 0).on)
        ActorSchemaUtil::SetEquipItemToActor(*theirs, piece.slot, Clone(piece.item), nullptr, 0);
    UIActorRankingDetailPopup::Show(Team(), 3, theirs, nullptr);
}
void ShowRequest(int32_t race) {
    // The race picks the weapon, and everything else follows from that weapon's type. A weapon
    // without a row gets bonus type 0, and one without a recipe gets an empty list of costs, so a
    // race with incomplete rows still opens the popup.
    const int32_t ownWeapon = ItemTypeUtil::ToExcWeaponType(race, ItemRarityType(4));
    const ItemData* data = RowOf::Item(ownWeapon);
    const ItemCraftData* recipe = ItemRows().FindCraftData(ownWeapon);
    UIItemHeroBonusOptionConfirmPopup::Show(Localizer::LT("code.craftitemsequence.8"), ownWeapon,
                                            data ? data->heroBonusTypes.ValueAt(0) : 0, race,
                                            recipe ? recipe->GetCosts({0, race}, nullptr, 1) : GameResources(Empty), nullptr);
}
void ShowFullDisk() {
    UICdnDiskFullWarningPopup::Show(Format(Localizer::LT("Cdn_DiskFullWarning").View(), 240), [] {});
}
void ShowMaintenance() { UIMaintenancePopup::Show(Localizer::LT("ui.gallery.maintenance"), Now() + 7'200'000, nullptr); }
void ShowPotions(const Ptr<ActorSchema>& hero) {
    if (hero->level >= hero->MaxLevel()) throw NotHere("everybody is at the highest level");
    List<Ptr<ItemSchema>> potions = Empty;
    // Used-up stacks may still lie in the bag with a count of 0, hence the second test.
    for (const auto& item : Team().items)
        if (ItemTypeUtil::IsExpPotion(item->type) && item->count > 0) potions.push_back(item);
    if (potions.empty()) throw NotHere("no Polish is left");
    // The popup wants an index and not a potion: with three stacks that is 2. The check for an
    // empty list above keeps it from becoming -1.
    UIUseActorExpPotionPopup::Show(hero, potions, int32_t(potions.size()) - 1, nullptr, nullptr);  // the last does most
}
void ShowGuest() {
    // The order matters: a company may have no inn at all, and only after that test can its
    // relations be looked at. An empty list has to stop here as well, because the first relation
    // is dereferenced below.
    if (!Team().inn || Team().inn->relations.empty()) throw NotHere("nobody sits at the company's table");
    UIActorScoutPopup::Show(*Team().inn->relations.front(), nullptr);
}
/// The first step of the long night that nobody has taken yet.
void ShowPractice() {
    for (const auto& own : Team().jumpingEvents) {
        // An event that the company has but the rows don't gives null here. The loop below then
        // runs over an empty list and goes on to the next event.
        const JumpingEventData* event = JumpingEventRows().FindJumpingEventData(own->type);
        // The two branches of the condition have different value categories, so the result is a
        // temporary copy of the list, which the range-for keeps alive until the loop ends. The
        // units themselves are shared pointers and aren't copied.
        for (const auto& unit : event ? event->unitDatas : List<Ptr<JumpingEventUnitData>>(Empty))
            if (JumpingEventUtil::CanReceiveReward(Team(), *own, unit->idx))
                return UIJumpingEventPopup::Show(*event, unit->idx, 0, nullptr, nullptr);
    }
    throw NotHere("no night of practice waits");
}
void ShowGrownPet() {
    const Ptr<ItemSchema> pet = FirstItem(ItemTypeUtil::IsPet);
    // The popup compares two states of one pet. Raising the level on a clone gives it the later
    // one, say 4 after 3, while the pet in the bag keeps its level.
    const Ptr<ItemSchema> grown = Clone(*pet);
    ++grown->level;
    UIPetEnchantEffectPopup::Show(pet, grown, nullptr);
}
// The number is accepted but not used. The popup gets the real team together with the level below
// its present one: a team at level 12 passes 11.
void ShowNewLevel(int32_t) { UITeamLevelUpPopup::Show(Session::Instance().TeamPtr(), Team().level - 1, nullptr); }
// The rewards are put together by hand, two sums and one hero, so no quest or draw has to be
// finished before the popup can be seen.
void ShowRewards() {
    UIRewardPopup::Show(
        Empty,
        {GameResourceDataUtil::MakePointReward(GameResourceType::Crystal, 300),
         GameResourceDataUtil::MakePointReward(GameResourceType::Gold, 12000), GameResourceDataUtil::MakeActorReward(7, 3)},  // Nibbo
        nullptr);
}
// Returns a reference into the quest manager, so the popups work on the real quest and not on a
// copy. A missing quest throws runtime_error rather than NotHere, which sets it apart from things
// that the company merely doesn't have yet.
Quest& Favour() {
    constexpr const char* Name = "Side_30101";
    Quest* quest = AdventureMainSystem::Instance().QuestManager().GetQuestByName(Name);
    if (!quest) throw std::runtime_error("nobody asks for " + std::string(Name));
    return *quest;
}

/// Those of the company's kettles for which that is so.
template <class Is>
List<int32_t> Kettles(Is is, const char* none) {
    // Kettles are counted from 0 up to the number unlocked at the company's alchemy level. With
    // three unlocked and the middle one failing the test, the result is 0 and 2. It is never
    // empty, because that case throws with the caller's words; callers rely on this when they take
    // the front or the back.
    List<int32_t> kettles = Empty;
    for (int32_t i = 0; i < ItemRows().GetUnlockedAlchemySlotCount(Team().alcLevel); ++i)
        if (is(i, Now())) kettles.push_back(i);
    if (kettles.empty()) throw NotHere(none);
    return kettles;
}
void ShowKettlesToLight() {
    // ToStart answers with an objection, so a kettle counts when there is none. All the kettles
    // found go to the popup, unlike in the two functions below, which pick a single one.
    UIAlchemyAllStartPopup::Show(
        Kettles([](int32_t kettle, int64_t now) { return !AlchemyDeals::ToStart(Team(), kettle, 1, now); }, "no kettle waits for a light"),
        nullptr);
}
void ShowWaitingKettle() {
    // Of several boiling kettles, the one with the lowest number is shown.
    const auto boils = [](int32_t kettle, int64_t now) { return AlchemyDeals::IsBrewing(Team(), kettle, now); };
    UIAlchemyImmediatePopup::Show(Kettles(boils, "no kettle boils").front(), nullptr);
}
void ShowRecipes() {
    // The comparison leans on the order of the phases: whatever is declared before Boiling counts
    // as cold. A new phase has to be placed in the enum with that in mind. Of the cold kettles,
    // the last one is taken.
    const auto isCold = [](int32_t kettle, int64_t now) {
        return AlchemyDeals::StateOf(Team(), kettle, now).phase < KettleState::Phase::Boiling;
    };
    UIAlchemyRecipePopup::Show(Kettles(isCold, "all kettles boil").back(), nullptr);
}

/// A trait has just become another one. Where no piece waits for its answer yet, one is tried.
void ShowNewTrait() {
    // The cast also gives null when no popup is open, so that case simply goes on.
    if (dynamic_cast<const UIItemBuffOpConfirmPopup*>(UIPopupBase::GetLastPopup())) return;  // the forge asks by itself
    const auto show = [](const Ptr<ItemSchema>& item) { UIItemBuffOpConfirmPopup::Show(item); };
    // An opChange alone isn't enough: it must also hold changed traits, otherwise there would be
    // nothing to compare with the present ones.
    const auto waits = [](const Ptr<ItemSchema>& item) { return item->opChange && !item->opChange->changedOps.IsNull(); };
    // A piece that already waits for its answer comes first. That way opening this popup again
    // doesn't start another change while one is still undecided.
    if (const auto item = std::ranges::find_if(Team().items, waits); item != Team().items.end()) return show(*item);
    // Tries each trait of each piece in the bag's order. A trait qualifies if it may be changed,
    // if there is at least one other trait it could become, and if the team can pay for it now.
    // The first that passes starts the sequence and ends the search, so one call starts no more
    // than one change.
    for (const auto& item : Team().items)
        for (int32_t i = 0; i < int32_t(item->ops.size()); ++i)
            if (ItemSchemaUtil::CanChangeItemOpSpecial(*item, i) &&
                !ItemSchemaUtil::GetOpChangeCandidateIdxs(item->type, item->heroBonus, item->ops, i).empty() &&
                GameResourceDataUtil::CanPayCosts(ItemRows().itemOpChangeData->GetSpecialCosts(item->type, item->heroes), Team(), Now()))
                return TryItemOpChangeSpecialSequence::Run(item, i, [item, show](bool done) {
                    // This runs when the sequence reports back, possibly after the function has
                    // returned, which is why the piece and the show function are captured by
                    // value. Without success no popup appears.
                    if (done) show(item);
                });
    throw NotHere("no trait can be changed");
}
/// Whoever is better with it than others.
void ShowHeroesForGear() {
    // Asks for at least four heroes with a bonus, so that the popup has several cards to lay out.
    // The lambda captures nothing, as FirstItem requires. Picking a card has no effect here.
    const Ptr<ItemSchema> gear = FirstItem([](int32_t type) { return ItemSchemaUtil::FindBonusHeroes(type).size() > 3; });
    UIItemActorCardSelectionPopup::Show(ItemSchemaUtil::FindBonusHeroes(gear->type), [](int32_t) {},
                                        UIItemActorCardSelectionPopup::TitleFor(gear->type));
}
/// For the first thing into which one of the company's own goes.
void ShowMainPieces() {
    // The order of the recipes decides, not that of the bag: the first recipe for which any piece
    // can serve as the main one wins, even if a later recipe would fit more pieces.
    for (const auto& recipe : ItemRows().itemCraftDatas)
        if (std::ranges::any_of(Team().items, [&recipe](const auto& item) { return ItemDeals::IsMainPiece(*item, *recipe); }))
            return UIItemCraftCustomItemCostSelectPopup::Choose(recipe->targetItemType, Empty, {});
    throw NotHere("nothing goes into another");
}
/// Of the kind that the company has most of.
void ShowSpareThings() {
    // Takes the first piece in the bag whose type occurs at least twice. In a bag with the types
    // A, B, B, C, C, C that is the first B, as the search stops there. A type with a single piece
    // would leave nothing else to choose.
    const Ptr<ItemSchema> item =
        FirstItem([](int32_t type) { return std::ranges::count(Team().items, type, [](const auto& one) { return one->type; }) > 1; });
    UIItemSelectionPopup::Show(item->type, Empty, item, nullptr, Localizer::LT("ui.forge.gives.Awakening"), nullptr);
}

/// What a draw may bring.
GameResources Drawn(int32_t gotcha) {
    // Wraps the draw's id in a resource of type Gotcha, the form in which MakeGotchaRewardsList
    // takes its sources. It returns a list of rewards for each draw; just one goes in, so the
    // first list is the answer. An unsuccessful draw gives an empty list and not an exception, and
    // callers have to expect that.
    const auto draw = std::make_shared<GameResourceData>();
    draw->type = int32_t(GameResourceType::Gotcha);
    draw->gotchaId = gotcha;
    const List<GameResources> rewards = GameRequest::GameRequestUtil::MakeGotchaRewardsList({draw}, 7, nullptr, nullptr);
    return rewards.empty() ? GameResources(Empty) : rewards[0];
}
void ShowDrawnCard(int32_t gotcha) {
    constexpr int32_t Pet = 2012;
    // Drawn once and kept, since a second call could bring other cards than the ones tested for
    // emptiness. If the wanted draw brings nothing, the pet draw takes its place; it has to yield
    // at least one card, because the first is read directly.
    const GameResources cards = Drawn(gotcha);
    UIGotchaCardHighlightPopup::Show((cards.empty() ? Drawn(Pet) : cards)[0], nullptr);
}
void ShowThingsToSell() {
    List<Ptr<ItemSchema>> things = Empty;
    // Collects up to three pieces in the bag's order, leaving out what a player would hardly part
    // with: rarity 3 and above, locked pieces and worn ones. One or two are enough for the popup;
    // only none at all throws.
    for (const auto& one : Team().items)
        if (things.size() < 3 && ItemTypeUtil::IsEquipment(one->type) && one->rarity < 3 && !one->locked && !one->IsEquipped())
            things.push_back(one);
    if (things.empty()) throw NotHere("nothing in the bag is to be sold");
    UIItemSellPopup::Show(int32_t(ItemDeals::PriceOf(things)), things, nullptr);
}
void ShowChoice(int32_t ticket) {
    // The argument is a ticket's item type and not a draw's id, so it is translated first. A
    // ticket without a draw opens nothing and throws nothing.
    const GotchaData* gotcha = RowOf::Gotcha(ItemTypeUtil::GotchaTicketTypeToGotchaId(ticket));
    if (gotcha) UISelectGotchaPopup::Choose(*gotcha, false, [](const auto&) {});
}
void ShowBlock() {
    // Read once, so that the block lasts exactly three days from its beginning; two calls could
    // differ.
    const int64_t now = Now();
    UIBlockInfoPopup::Show(Team().name, now, now + 3 * PlanSchemaUtil::OneDay,
                           Localizer::CurLanguage() == SystemLanguageId::Korean ? "거친 말" : "Rude words", nullptr);
}

/// What lies at that place of a counter, or the next thing that is still for sale.
Ptr<GameResourceData> Goods(int32_t shopType, int32_t place) {
    // A counter that was never opened and one without goods are reported alike, while goods that
    // have all run out get their own message below.
    const Ptr<ShopSchema> shop = Team().FindShopByShopType(shopType);
    if (!shop || shop->products.empty()) throw NotHere("nothing is sold there, unless `cart` has opened it");
    // Starts at the wanted place and goes once around the counter. With five products and place 3
    // the order is 3, 4, 0, 1, 2; place 7 wraps around to 2. Only a stock of exactly 0 counts as
    // sold out, so a negative one is still for sale.
    for (size_t i = 0; i < shop->products.size(); ++i)
        if (const auto& product = shop->products[(size_t(place) + i) % shop->products.size()]; product->stock != 0) return product;
    throw NotHere("all of it is sold out");
}
void ShowGoods(int32_t shopType, int32_t place) {
    const Ptr<GameResourceData> product = Goods(shopType, place);
    // Costumes have a popup of their own. Other goods are cloned, so that whatever the product
    // popup changes on its copy doesn't reach the counter.
    if (product->type == int32_t(GameResourceType::Costume)) UIShopCostumeProductPopup::Show(product, false, nullptr, nullptr);
    else UIShopProductPopup::Show(shopType, Clone(product), 0, [](auto...) {}, nullptr);
}

void ShowPromo() {
    // The kind is dereferenced at once, so Costume must stay among the registered event kinds.
    const auto& costumes = *UnifiedEventKind::Find(UIUnifiedEventInfoSource::EventType::Costume);
    const List<int32_t> sales = costumes.running(Now());
    if (sales.empty()) throw NotHere("no costumes are on sale today");
    const auto promo = std::make_shared<PromoActionData>();
    // Only the first running sale lends its picture, and the list for ShowSequentially has this
    // one entry, so a single promo follows however many sales there are.
    promo->imageUrl = costumes.picture(sales[0]);
    promo->action = "CostumeShop";
    UIPromoPopup::ShowSequentially({promo}, [](bool) {});
}
void ShowAdvice() {
    // Builds the key from its middle part: "Title" becomes ReportRecommendTitle_Forge. Renaming a
    // text therefore means looking for the pattern and not for the whole key.
    const auto text = [](const char* what) { return Localizer::LT(Format("ReportRecommend{0}_Forge", what).View()); };
    const auto toHeroes = [] { ViewLoader::Instance().Push(ViewType::HeroView); };
    UIReportRecommendPopup::Show(text("Title"), text("Desc"), {text("Btn1"), toHeroes}, {text("Btn2"), toHeroes});
}

/// Its tasks are drawn first, as when one takes it from the board.
void ShowInnList(int32_t pack) {
    // The answer arrives through a callback, so the pack's id is captured by value. If no tasks
    // could be picked, the popup stays closed.
    SpecialQuestManager::EnsureQuestPackPicked(pack, [pack](bool isPicked) {
        if (isPicked) UISpecialQuestPackPopup::Show(pack, nullptr);
    });
}
/// As a guest sees it where the platform has all kinds of accounts. A builder's can't be moved.
void ShowOtherAccounts() {
    using enum SDK::Auth::AuthType;
    const auto* popup = UIPopupBase::Show<UIOptionAuthPopup>("Ui/Popup/OptionAuthPopup", nullptr);
    std::vector<UIAuthList*> lists;
    if (popup) popup->Object().GetAllInChildren(lists, true);
    // A popup that couldn't be opened leaves the vector empty, and then this loop does nothing.
    // Otherwise every list found below the popup gets the same guest's view and the same five
    // kinds of accounts.
    for (UIAuthList* list : lists) {
        list->ShowOffered(Guest);
        list->SetSourceList({Google, Facebook, Naver, Line, Twitter}).Renew();
    }
}

void ShowHeroFilter() {
    const auto filter = std::make_shared<ActorFilterContext>();
    filter->sorterType = "Power";
    UIActorFilterPopup::Show(filter, nullptr);
}

// Each row pairs a name with the function that opens the popup. The functions differ in what they
// ask for: nothing, a number or two, a hero, or a hero with a rating. The plus sign before a
// lambda turns it into a plain function pointer, like the addresses in the other rows, so such a
// lambda can't capture. A suffix as in UIMailPopup-Notice gives a second view of the same class
// its own name.
const PopupTrial trials[] = {
    TRIAL(UIAccessTermsPopup),
    {"UIActorFilterPopup", &ShowHeroFilter},
    TRIAL(UIActorRatingInfoPopup),
    TRIAL(UIActorSelectGotchaConfirmPopup),
    {"UIActorStrongWeakPopup",
     +[](const Ptr<ActorSchema>& hero) {
    // A hero's race tag can stand for several elements; the popup opens on the first, so the tag
    // has to yield at least one.
    const auto elements = UIActorRaceTagInfoSource::Of(hero->CachedRaceData()->tag);
    UIActorStrongWeakPopup::Show(elements.front()->tag, hero->race, nullptr);
}},
    TRIAL(UIAdmobShopPopup),
    TRIAL(UIAdventureAreaFilterPopup),
    TRIAL(UIAdventureAreaSelectPopup),
    {"UIAlchemyLevelUpPopup",
     +[] {
    // The popup gets the old level as its argument, while the team has to stand at the new one. A
    // team at level 5 is therefore set to 2 during Show and put back to 5 right after it. Whatever
    // reads the level later sees the real one.
    const int32_t real = std::exchange(Team().alcLevel, 2);  // the first that brings something
    UIAlchemyLevelUpPopup::Show(1);
    Team().alcLevel = real;
}},
    TRIAL(UIAppPermissionPopup),
    TRIAL(UIAuthCancelPopup),
    TRIAL(UIChannelChangePopup),
    TRIAL(UIChatBlacklistAddPopup),
    TRIAL(UIChatBlacklistManagePopup),
    TRIAL(UIChatCreateRoomPopup),
    TRIAL(UIChatEquipSelectPopup),
    TRIAL(UIChatPaidShoutPopup),
    TRIAL(UIChatPopup),
    TRIAL(UIClosePopup),
    TRIAL(UICouponPopup),
    TRIAL(UICustomerSupportPopup),
    TRIAL(UIFriendCommonRewardPopup),
    TRIAL(UIEmoticonSelectionPopup),
    TRIAL(UIEquipFilterPopup),
    TRIAL(UIFriendFilterPopup),
    TRIAL(UIGameNoticePopup),
    TRIAL(UIGourmetLevelUpConditionPopup),
    TRIAL(UIItemCraftEffectPopup),
    TRIAL(UIItemDurChargePopup),
    TRIAL(UIItemSheetPopup),
    TRIAL(UIMaterialFilterPopup),
    TRIAL(UIOption),
    TRIAL(UIPaymentPolicyPopup),
    TRIAL(UIQuestChasePopup),
    TRIAL(UIQuestFilterPopup),
    TRIAL(UIRecoverTeamPopup),
    TRIAL(UIRozoSupportDetailPopup),
    TRIAL(UIRozoSupportStartPopup),
    {"UISetActorRatingPopup",
     +[](const Ptr<ActorSchema>& hero, const Ptr<ActorRatingContext>& known) { UISetActorRatingPopup::Show(hero->race, known, nullptr); }},
    {"UISpecialQuestPackPopup", &ShowInnList},
    TRIAL(UISpecialQuestStoryActorPopup),
    TRIAL(UISpecialShopPopup),
    TRIAL(UIWriteToStoreReviewPopup),
    {"UIActorRankingDetailPopup", &ShowWhoseHero},
    {"UIActorScoutPopup", &ShowGuest},
    {"UIActorSelectionPopup", +[] { UIActorSelectionPopup::Show({}, nullptr); }},
    {"UIAlchemyAllStartPopup", &ShowKettlesToLight},
    {"UIAlchemyImmediatePopup", &ShowWaitingKettle},
    {"UIAlchemyRecipePopup", &ShowRecipes},
    {"UIBlockInfoPopup", &ShowBlock},
    {"UICdnDiskFullWarningPopup", &ShowFullDisk},
    {"UIContinuousBattleNoticePopup", &UIContinuousBattleNoticePopup::ShowCommonPopup},
    {"UIFoodCraftPopup", +[] { UIFoodCraftPopup::Show(*FirstRecipe(ItemCraftType::Meal), nullptr, 0, nullptr); }},
    {"UIGameResourceLocationInfoPopup",
     +[](int32_t which) {  // a money or a thing
    // One number covers both kinds: a point type becomes a cost of one of that money, anything
    // else is looked up as an item. An id without a row falls back to item 25101, so this row
    // always has a thing to show.
    UIGameResourceLocationInfoPopup::Show(GameResourceDataUtil::IsPointType(which)
                                              ? GameResourceDataUtil::MakePointCost(GameResourceType(which), 1)
                                              : GameResourceDataUtil::MakeMaterialCost(RowOf::Item(which) ? which : 25101, 1));
}},
    {"UIGotchaAskPopup",
     +[](int32_t id) {
    // An id typed wrongly gives null here and ends in a message, before the popup gets to see it.
    const GotchaData* draw = RowOf::Gotcha(id);
    if (!draw) throw NotHere("there is no such draw");
    UIGotchaAskPopup::Show(draw, nullptr);
}},
    {"UIGotchaItemPickPopup", &UIGotchaItemPickPopup::Show},
    {"UIBagSellPopup", +[] { UIBagSellPopup::Show(FirstItem(ItemTypeUtil::IsEvolutionMaterial), nullptr); }},
    {"UIGotchaCardHighlightPopup", &ShowDrawnCard},
    {"UIGotchaRewardPopup", +[](int32_t gotcha) { UIGotchaRewardPopup::Show(gotcha, Drawn(gotcha), nullptr); }},
    {"UIGotchaTicketRewardPopup",
     +[](int32_t ticket) {
    // The popup is given the ticket itself, but the rewards have to come from the draw that
    // belongs to it, hence the translation for Drawn alone.
    UIGotchaTicketRewardPopup::Show(ticket, Drawn(ItemTypeUtil::GotchaTicketTypeToGotchaId(ticket)), false, nullptr);
}},
    {"UIItemHeroBonusOptionConfirmPopup", &ShowRequest},
    {"UIItemActorCardSelectionPopup", &ShowHeroesForGear},
    {"UIItemBuffOpConfirmPopup", &ShowNewTrait},
    {"UIItemCraftCustomItemCostSelectPopup", &ShowMainPieces},
    {"UIItemSelectionPopup", &ShowSpareThings},
    {"UIItemSellPopup", &ShowThingsToSell},
    {"UIItemPreviewPopup", &UIItemPreviewPopup::ShowCollected},
    {"UIJumpingEventPopup", &ShowPractice},
    {"UIMailBoxPopup", &ShowLetters},
    {"UINicknamePopup", +[] { UINicknamePopup::Show(true, nullptr); }},
    {"UIMailPopup", +[] { UIMailPopup::Show(Letter(), nullptr); }},
    {"UIMailPopup-Notice", &ShowNotice},
    {"UIMaintenancePopup", &ShowMaintenance},
    {"UINetworkErrorPopup", +[] { UINetworkErrorPopup::Show(nullptr); }},
    {"UIOptionAuthPopup", &ShowOtherAccounts},
    {"UIPetEnchantEffectPopup", &ShowGrownPet},
    {"UIQuestAcceptancePopup", +[] { UIQuestAcceptancePopup::Show(Favour(), nullptr); }},
    {"UIFriendTeamInfoPopup", +[] { FriendUtil::ShowTeam(Team()._id); }},
    {"UIPromoPopup", &ShowPromo},
    {"UIReportRecommendPopup", &ShowAdvice},
    {"UIRewardPopup", &ShowRewards},
    {"UISelectGotchaPopup", &ShowChoice},
    {"UISelectTeamPopup",
     +[] {
    // The company's own team stands first, beside two made-up ones, so that there is something to
    // choose between. The choice is dropped: the empty callback leaves the session with the team
    // it has.
    UISelectTeamPopup::Show({Session::Instance().TeamPtr(), Samples::MadeUp<TeamSchema>(), Samples::MadeUp<TeamSchema>()},
                            [](const auto&) {});
}},
    {"UISelectLanguagePopup", +[] { UISelectLanguagePopup::Show(Localizer::CurLanguage(), true, nullptr); }},
    {"UIShopProductPopup", &ShowGoods},
    {"UISubQuestDetailPopup", +[] { UISubQuestDetailPopup::Show(Favour()); }},
    {"UITeamLevelUpPopup", &ShowNewLevel},
    {"UIUseActorExpPotionPopup", &ShowPotions},
};

}  // namespace
}  // namespace game
