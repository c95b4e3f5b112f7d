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
#include "account/social/MailSchemaUtil.h"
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

namespace game {
namespace {

#define TRIAL(C) {#C, &C::Show}

const TeamSchema& Team() { return Session::Instance().Team(); }

Ptr<ItemSchema> FirstItem(bool (*is)(int32_t type)) {
    const auto item = std::ranges::find_if(Team().items, [is](const auto& one) { return is(one->type); });
    return item == Team().items.end() ? nullptr : *item;
}
const ItemCraftData* FirstRecipe(ItemCraftType type) {
    const auto& recipes = BalanceManager::GetItemBalanceData()->itemCraftDatas;
    const auto found = std::ranges::find(recipes, int32_t(type), &ItemCraftData::craftType);
    return found == recipes.end() ? nullptr : found->get();
}

/// The post has been, for whoever had no letter.
Ptr<MailSchema> Letter() {
    if (Team().mails.empty()) {
        const auto mail = std::make_shared<MailSchema>();
        mail->_id = Global::CreateObjectId();
        mail->title = "$CouponReward";
        mail->msg = R"({"type": "WORKBENCH"})";
        mail->rewardGens = {RewardGenDataUtil::CreatePoint(GameResourceType::Crystal, 300),
                            RewardGenDataUtil::CreatePoint(GameResourceType::Gold, 12000)};
        Session::Instance().Team().mails.push_back(mail);
    }
    return Team().mails.front();
}
/// Words for everybody, and many of them.
void ShowNotice() {
    const auto mail = std::make_shared<MailSchema>();
    mail->_id = Global::CreateObjectId();
    mail->tag = "Notice";
    mail->title = Localizer::LT("CsFaq_Stronger");
    mail->msg =
        Localizer::LT("CsFaq_Stronger_Text") + "\n\n" + Localizer::LT("CsFaq_House_Text") + "\n\n" + Localizer::LT("CsFaq_NewDevice_Text");
    UIMailPopup::Show(mail, nullptr);
}
void ShowLetters() {
    Letter();
    UIMailBoxPopup::Show(MailSchemaType::TeamMail, nullptr);
}
/// Another company has dressed him with what lies in this one's bag.
void ShowWhoseHero(const Ptr<ActorSchema>& hero) {
    const Ptr<ActorSchema> theirs = hero->Clone();
    for (const auto& piece : OutfitChoice::ToBest("Equip", *hero, Team().items, 0).on)
        ActorSchemaUtil::SetEquipItemToActor(*theirs, piece.slot, Clone(piece.item), nullptr, 0);
    UIActorRankingDetailPopup::Show(Team(), 3, theirs, nullptr);
}
void ShowRequest(int32_t race) {
    const int32_t ownWeapon = ItemTypeUtil::ToExcWeaponType(race, ItemRarityType(4));
    UIItemHeroBonusOptionConfirmPopup::Show(Localizer::LT("code.craftitemsequence.8"), ownWeapon, 1, race, nullptr);
}
void ShowFullDisk() {
    UICdnDiskFullWarningPopup::Show(Format(Localizer::LT("Cdn_DiskFullWarning").View(), 240), [] {});
}
void ShowMaintenance() {
    UIMaintenancePopup::Show(Localizer::LT("ui.gallery.maintenance"), TimeUtil::GetCurrentServerTick() + 7'200'000, nullptr);
}
void ShowPotions(const Ptr<ActorSchema>& hero) {
    List<Ptr<ItemSchema>> potions = Empty;
    for (const auto& item : Team().items)
        if (ItemTypeUtil::IsExpPotion(item->type) && item->count > 0) potions.push_back(item);
    UIUseActorExpPotionPopup::Show(hero, potions, int32_t(potions.size()) - 1, nullptr, nullptr);  // the last does most
}
/// Somebody whom the company doesn't have yet.
void ShowGuest() {
    for (const auto& guest : BalanceManager::GetInnBalanceData()->relationDatas) {
        if (Team().FindActorByRaceType(guest->race) || !InnDeals::WouldCome(*guest, Team())) continue;
        const auto relation = std::make_shared<InnRelationSchema>();
        relation->race = guest->race;
        return UIActorScoutPopup::Show(*relation, nullptr);
    }
    UIAlert::Show("Nobody would come along now");
}
void ShowGrownPet() {
    const Ptr<ItemSchema> pet = FirstItem(ItemTypeUtil::IsPet);
    if (!pet) return;
    const Ptr<ItemSchema> grown = Clone(*pet);
    ++grown->level;
    UIPetEnchantEffectPopup::Show(pet, grown, nullptr);
}
void ShowNewLevel(int32_t) { UITeamLevelUpPopup::Show(Session::Instance().TeamPtr(), Team().level - 1, nullptr); }
void ShowRewards() {
    UIRewardPopup::Show(
        Empty,
        {GameResourceDataUtil::MakePointReward(GameResourceType::Crystal, 300),
         GameResourceDataUtil::MakePointReward(GameResourceType::Gold, 12000), GameResourceDataUtil::MakeActorReward(7, 3)},  // Nibbo
        nullptr);
}
Quest& Favour() {
    constexpr const char* Name = "Side_30101";
    Quest* quest = AdventureMainSystem::Instance().QuestManager().GetQuestByName(Name);
    if (!quest) throw std::runtime_error("nobody asks for " + std::string(Name));
    return *quest;
}

void PutInBag(int32_t type, int32_t count) {
    const auto item = std::make_shared<ItemSchema>();
    item->_id = Format("sample{0}", type);
    item->type = type;
    item->count = count;
    if (!Team().FindItemByItemType(type)) Session::Instance().Team().AddItem(item);
}

/// Three kettles with something on, as if they had been lit that long ago.
List<int32_t> Kettles(int64_t since) {
    List<int32_t> slots = {0, 1, 2};
    for (const int32_t slot : slots) {
        const AlchemyData& recipe = *BalanceManager::GetItemBalanceData()->alchemyDatas[size_t(slot)];
        AlchemyDeals::ChangeRecipe(Session::Instance().Team(), slot, recipe.gameResourceType, recipe.itemType);
        const Ptr<AlchemySchema> kettle = Team().FindAlchemySchema(slot);
        kettle->tryCnt = 3;
        for (const auto& cost : recipe.costs)
            if (cost->item) PutInBag(cost->item->type, 30);
        kettle->lastCraftStartTime = since;
    }
    return slots;
}
void ShowKettlesToLight() { UIAlchemyAllStartPopup::Show(Kettles(0), nullptr); }
void ShowWaitingKettle() { UIAlchemyImmediatePopup::Show(Kettles(TimeUtil::GetCurrentServerTick()).front(), nullptr); }

/// A trait has become another one, or "same": the same again. If that thing has none which can, one in the bag does.
void ShowNewTrait(const Ptr<ItemSchema>& thing, const String& outcome) {
    using Util = ItemSchemaUtil;
    MersenneTwister random(7);
    List<Ptr<ItemSchema>> things = {thing};
    for (const auto& owned : Team().items) things.push_back(owned);
    for (const auto& owned : things)
        for (int32_t i = 0; owned && i < int32_t(owned->ops.size()); ++i) {
            if (!Util::CanChangeItemOpSpecial(*owned, i) ||
                Util::GetOpChangeCandidateIdxs(owned->type, owned->heroBonus, owned->ops, i).empty())
                continue;
            const auto isAnother = [&, i](const List<int32_t>& ops) {
                return Util::GetItemOpIdx(ops[size_t(i)]) != Util::GetItemOpIdx(owned->ops[size_t(i)]);
            };
            List<int32_t> ops = owned->ops;
            while (outcome != "same" && !isAnother(ops))
                ops = Util::ChangeOps(random, owned->type, owned->rarity, owned->heroBonus, owned->ops, i);
            const Ptr<ItemSchema> item = Clone(owned);
            ItemGrowth::OfferOps(*item, ops, i, false);
            return UIItemBuffOpConfirmPopup::Show(item);
        }
}
/// Whoever is better with it than others.
void ShowHeroesForGear() {
    if (const Ptr<ItemSchema> gear = FirstItem([](int32_t type) { return ItemSchemaUtil::FindBonusHeroes(type).size() > 3; }))
        UIItemActorCardSelectionPopup::Show(ItemSchemaUtil::FindBonusHeroes(gear->type), [](int32_t) {},
                                            UIItemActorCardSelectionPopup::TitleFor(gear->type));
}
/// Of the kind that the company has most of.
void ShowSpareThings() {
    const Ptr<ItemSchema> item =
        FirstItem([](int32_t type) { return std::ranges::count(Team().items, type, [](const auto& one) { return one->type; }) > 1; });
    if (item) UIItemSelectionPopup::Show(item->type, Empty, item, nullptr, Localizer::LT("ui.forge.gives.Awakening"), nullptr);
}

/// What a draw may bring.
GameResources Drawn(int32_t gotcha) {
    const auto draw = std::make_shared<GameResourceData>();
    draw->type = int32_t(GameResourceType::Gotcha);
    draw->gotchaId = gotcha;
    const List<GameResources> rewards = GameRequest::GameRequestUtil::MakeGotchaRewardsList({draw}, 7, nullptr, nullptr);
    return rewards.empty() ? GameResources(Empty) : rewards[0];
}
void ShowDrawnCard(int32_t gotcha) {
    constexpr int32_t Pet = 2012;
    const GameResources cards = Drawn(gotcha);
    UIGotchaCardHighlightPopup::Show((cards.empty() ? Drawn(Pet) : cards)[0], nullptr);
}
void ShowThingsToSell() {
    List<Ptr<ItemSchema>> things = Empty;
    for (const auto& one : Team().items)
        if (things.size() < 3 && ItemTypeUtil::IsEquipment(one->type) && one->rarity < 3 && !one->locked && !one->IsEquipped())
            things.push_back(one);
    UIItemSellPopup::Show(int32_t(ItemDeals::PriceOf(things)), things, nullptr);
}
void ShowChoice(int32_t ticket) {
    const GotchaData* gotcha = RowOf::Gotcha(ItemTypeUtil::GotchaTicketTypeToGotchaId(ticket));
    if (gotcha) UISelectGotchaPopup::Choose(*gotcha, false, [](const auto&) {});
}
void ShowBlock() {
    const int64_t now = TimeUtil::GetCurrentServerTick();
    UIBlockInfoPopup::Show(Team().name, now, now + 3 * PlanSchemaUtil::OneDay,
                           Localizer::CurLanguage() == SystemLanguageId::Korean ? "거친 말" : "Rude words", nullptr);
}

/// What lies at that place of a counter.
Ptr<GameResourceData> Goods(int32_t shopType, int32_t place) {
    const Ptr<ShopSchema> shop = Team().FindShopByShopType(shopType);
    return !shop || shop->products.empty() ? nullptr : shop->products[std::min(size_t(place), shop->products.size() - 1)];
}
void ShowGoods(int32_t shopType, int32_t place) {
    const Ptr<GameResourceData> product = Goods(shopType, place);
    if (!product) return UIAlert::Show("Nothing is sold there: begin with `cart " + Format("{0}`", shopType));
    if (product->type == int32_t(GameResourceType::Costume)) UIShopCostumeProductPopup::Show(product, false, nullptr, nullptr);
    else UIShopProductPopup::Show(shopType, Clone(product), 0, [](auto...) {}, nullptr);
}

void ShowPromo() {
    const auto promo = std::make_shared<PromoActionData>();
    promo->imageUrl = BalanceManager::GetPromoBalanceData()->promoDatas.front()->imageUrl;
    promo->action = "CostumeShop";
    UIPromoPopup::ShowSequentially({promo}, [](bool) {});
}
void ShowAdvice() {
    const auto text = [](const char* what) { return Localizer::LT(Format("ReportRecommend{0}_Forge", what).View()); };
    UIReportRecommendPopup::Show(text("Title"), text("Desc"), {text("Btn1"), [] {}}, {text("Btn2"), [] {}});
}

/// Its tasks are drawn first, as when one takes it from the board.
void ShowInnList(int32_t pack) {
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

const PopupTrial trials[] = {
    TRIAL(UIAccessTermsPopup),
    {"UIActorFilterPopup", &ShowHeroFilter},
    TRIAL(UIActorRatingInfoPopup),
    TRIAL(UIActorSelectGotchaConfirmPopup),
    {"UIActorStrongWeakPopup",
     +[](const Ptr<ActorSchema>& hero) {
    const auto elements = UIActorRaceTagInfoSource::Of(hero->CachedRaceData()->tag);
    UIActorStrongWeakPopup::Show(elements.front()->tag, hero->race, nullptr);
}},
    TRIAL(UIAdmobShopPopup),
    TRIAL(UIAdventureAreaFilterPopup),
    TRIAL(UIAdventureAreaSelectPopup),
    {"UIAlchemyLevelUpPopup",
     +[] {
    const int32_t real = std::exchange(Session::Instance().Team().alcLevel, 2);  // the first that brings something
    UIAlchemyLevelUpPopup::Show();
    Session::Instance().Team().alcLevel = real;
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
    {"UIAlchemyRecipePopup", +[] { UIAlchemyRecipePopup::Show(3, nullptr); }},  // a kettle with nothing on
    {"UIBlockInfoPopup", &ShowBlock},
    {"UICdnDiskFullWarningPopup", &ShowFullDisk},
    {"UIContinuousBattleNoticePopup", &UIContinuousBattleNoticePopup::ShowCommonPopup},
    {"UIFoodCraftPopup", +[] { UIFoodCraftPopup::Show(*FirstRecipe(ItemCraftType::Meal), nullptr, 0, nullptr); }},
    {"UIGameResourceLocationInfoPopup",
     +[](int32_t money) {  // without its number for a material
    UIGameResourceLocationInfoPopup::Show(GameResourceDataUtil::IsPointType(money)
                                              ? GameResourceDataUtil::MakePointCost(GameResourceType(money), 1)
                                              : GameResourceDataUtil::MakeMaterialCost(25101, 1));
}},
    {"UIGotchaAskPopup", +[](int32_t id) { UIGotchaAskPopup::Show(RowOf::Gotcha(id), nullptr); }},
    {"UIGotchaItemPickPopup", &UIGotchaItemPickPopup::Show},
    {"UIBagSellPopup", +[] { UIBagSellPopup::Show(FirstItem(ItemTypeUtil::IsEvolutionMaterial), nullptr); }},
    {"UIGotchaCardHighlightPopup", &ShowDrawnCard},
    {"UIGotchaRewardPopup", +[](int32_t gotcha) { UIGotchaRewardPopup::Show(gotcha, Drawn(gotcha), nullptr); }},
    {"UIGotchaTicketRewardPopup",
     +[](int32_t ticket) {
    UIGotchaTicketRewardPopup::Show(ticket, Drawn(ItemTypeUtil::GotchaTicketTypeToGotchaId(ticket)), false, nullptr);
}},
    {"UIItemHeroBonusOptionConfirmPopup", &ShowRequest},
    {"UIItemActorCardSelectionPopup", &ShowHeroesForGear},
    {"UIItemBuffOpConfirmPopup", &ShowNewTrait},
    {"UIItemSelectionPopup", &ShowSpareThings},
    {"UIItemSellPopup", &ShowThingsToSell},
    {"UIItemPreviewPopup", &UIItemPreviewPopup::ShowCollected},
    {"UIJumpingEventPopup",  // it keeps the row
     +[](int32_t step) {
    UIJumpingEventPopup::Show(*BalanceManager::GetJumpingEventBalanceData()->jumpingEventDatas.front(), step, nullptr, nullptr);
}},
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
