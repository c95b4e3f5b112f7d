// Events that lead to something for sale: a festival's cards and its stall, the wardrobe, packages; and its battles.

#include <algorithm>

#include "account/adventure/MissionSchemaUtil.h"
#include "account/economy/CashShopProductSchemaUtil.h"
#include "account/economy/GameResourceDataUtil.h"
#include "account/economy/GotchaDescTool.h"
#include "account/economy/RewardGenDataUtil.h"
#include "account/economy/ShopSchemaUtil.h"
#include "account/modes/StageDescTool.h"
#include "account/team/Session.h"
#include "core/ByItself.h"
#include "core/SystemLanguageUtil.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/RaceUtil.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "engine/ui/UILabel.h"
#include "platform/PlatformPlugin.h"
#include "screens/economy/GotchaPopups.h"
#include "screens/economy/GotchaSequences.h"
#include "screens/economy/UICashShopProductInfo.h"
#include "screens/event/UIEventGotchaPopup.h"
#include "screens/event/UIUnifiedEventPopup.h"
#include "screens/mission/ChosenMission.h"
#include "screens/mission/MissionUtil.h"
#include "screens/parts/economy/ShopViewParam.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/mission/MissionViewParams.h"
#include "showcase/UIModelViewer.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"
#include "ui/ViewLoader.h"

namespace game::events {
namespace {

using EventType = UIUnifiedEventInfoSource::EventType;

}  // namespace

// ---- what is paid with things that only this festival has ----

class SlipEventContext : public UIUnifiedEventPopupContext {
    // Base for pages whose price is an item: shows one kind of item and how many the player holds.
    // A derived page names the item through SlipType, and its own OnInit must call this one, or
    // RefreshSlips, to keep the count up to date.
    COMPONENT(SlipEventContext, UIUnifiedEventPopupContext)
public:
    void ShowLocations() {
        // The callback holds a Ref and tests it, because the page may be gone by the time the
        // popup answers.
        UIGameResourceLocationInfoPopup::Show(Slip(), [self = Ref<SlipEventContext>(this)] {
            if (self) self->ComeBackHere();
        });
    }
    void OnAccountChanged() override {
        // OnInit is virtual, so a derived page repaints everything it shows and not just the
        // count. With -1 there is no item to count, and the page keeps what it showed last.
        if (SlipType() != -1) OnInit();  // the festival may just have ended
    }

protected:
    // An item type, or -1 for none. It is asked anew at each use, so a derived answer may change
    // while the page is open.
    virtual int32_t SlipType() const { return -1; }
    void OnInit() override { RefreshSlips(); }
    void RefreshSlips() {
        infoSlip->SetSource(Slip());
        labelSlipCount->SetText(FormatValue(Team().CountItemByItemType(SlipType())).Text("N0"));
    }

private:
    // A cost of exactly one item, serving both as the source of the icon and as the thing whose
    // locations are looked up. The 1 is not the number held; RefreshSlips writes that on its own
    // label.
    Ptr<GameResourceData> Slip() const {
        const auto slip = std::make_shared<ItemSchema>();
        slip->type = SlipType();
        slip->count = 1;
        return GameResourceDataUtil::MakeItemCost(slip);
    }

    Ref<UIGameResourceInfo> infoSlip;
    Ref<UILabel> labelSlipCount;
};
MEMBERS(SlipEventContext, infoSlip, labelSlipCount)
METHODS(SlipEventContext, ShowLocations)

class EventGotchaContext : public SlipEventContext {
    // SubType() is a gotchaId here, and the costs, the size of a multiple draw and the slip all
    // come from that one row.
    COMPONENT(EventGotchaContext, SlipEventContext)
public:
    void OnOpenBtnClicked() { Draw(1); }
    void OnMultipleOpenBtnclicked() { Draw(GetMultipleGotchaCnt()); }
    void ShowChanceInfoPopup() { UIGotchaChanceInfoPopup::Show(SubType(), nullptr); }

protected:
    int32_t SlipType() const override {
        // Only the first cost decides. A draw without costs, or whose first cost is no item,
        // answers -1, and then OnAccountChanged leaves the page alone.
        const auto& costs = RowOf::Gotcha(SubType())->costs;
        return !costs.empty() && costs[0]->item ? costs[0]->item->type : -1;
    }
    void OnInit() override {
        SlipEventContext::OnInit();
        labelMultipleGotchaCnt->SetText(Localizer::LTFormat("code.eventgotchacontext.1", GetMultipleGotchaCnt()));
        const auto show = [this](const Ref<UIGameResourceInfo>& info, const Ptr<UISwitcherByBool>& canPay, int32_t count) {
            // The costs are multiplied before both uses, so a cost of 3 with a count of 10 is
            // shown and tested as 30. Only the first cost is displayed, but CanPayCosts is given
            // all of them, so the switch can say no although the displayed one is covered.
            const GameResources costs = GameResourceDataUtil::GetMultipliedResources(RowOf::Gotcha(SubType())->costs, count);
            // Parts that the layout leaves out are skipped, and a draw without costs leaves the
            // panel as it was.
            if (info && !costs.empty()) info->SetSource(costs[0]);
            Switch(canPay, GameResourceDataUtil::CanPayCosts(costs, Team(), Now()));
        };
        show(infoCost, switcherCanDraw, 1);
        show(infoMultipleCost, switcherCanDrawMany, GetMultipleGotchaCnt());
    }

private:
    int32_t GetMultipleGotchaCnt() const { return UIEventGotchaPopup::GetMultipleGotchaCnt(*RowOf::Gotcha(SubType())); }
    void Draw(int32_t count) {
        EventGotchaSequence::Run(RowOf::Gotcha(SubType()), count, {this, [this](bool isDone) {
            // Without a finished draw nothing is repainted. After one, OnInit renews the slip
            // count and both switches, since the slips just spent may no longer pay for another.
            if (!isDone) return;
            OnInit();
        }});
    }

    Ref<UILabel> labelMultipleGotchaCnt;
    Ref<UIGameResourceInfo> infoCost, infoMultipleCost;
    Ptr<UISwitcherByBool> switcherCanDraw, switcherCanDrawMany;
};
MEMBERS(EventGotchaContext, labelMultipleGotchaCnt, infoCost, infoMultipleCost, switcherCanDraw, switcherCanDrawMany)
METHODS(EventGotchaContext, OnOpenBtnClicked, OnMultipleOpenBtnclicked, ShowChanceInfoPopup)

static List<int32_t> RunningDraws(int64_t now) {
    // Both ends belong to the range: 10000 and 19999 are taken, 20000 is not. Draws outside it do
    // not appear as festival cards, however their times stand.
    constexpr int32_t First = 10000, Last = 19999;
    List<int32_t> ids = Empty;
    // The start belongs to the running time and the end does not. A draw from 100 to 200 runs at
    // 100 and at 199, but no longer at 200.
    for (const auto& draw : GotchaRows().gotchas)
        if (First <= draw->gotchaId && draw->gotchaId <= Last && draw->startPickableTime <= now && now < draw->endPickableTime)
            ids.push_back(draw->gotchaId);
    return ids;
}
/// Its cards stay for the slips that are left, when the next festival has begun.
static bool IsFestivalOver(int32_t draw) {
    // A draw is over once another running one began later. If A began at 100 and B at 200 and both
    // still run, A is over and B is not. The comparison is strict, so a draw does not end itself,
    // nor do two that began together end each other.
    return std::ranges::any_of(RunningDraws(Now()), [begun = RowOf::Gotcha(draw)->startPickableTime](int32_t other) {
        return RowOf::Gotcha(other)->startPickableTime > begun;
    });
}
// Each of these functions reads its id as a gotchaId, which is what RunningDraws returns and what
// the page looks up through SubType().
static const UnifiedEventKind draws(EventType::EventGotcha, {.page = "EventGotchaContext", .running = RunningDraws, .name = [](int32_t id) {
                                                                 return GotchaDescTool::BuildEventName(GotchaID(id));
                                                             }, .desc = [](int32_t id) {
                                                                 // The card stays listed until its own
                                                                 // endPickableTime; a newer festival changes only
                                                                 // this text.
                                                                 return IsFestivalOver(id) ? Localizer::LT("ui.eventcards.over")
                                                                                           : GotchaDescTool::BuildEventDesc(GotchaID(id));
                                                             }, .picture = [](int32_t id) {
                                                                 return RowOf::Gotcha(id)->eventPopupBannerUrl;
                                                             }, .end = [](int32_t id) { return RowOf::Gotcha(id)->endPickableTime; }});

class EventShopContext : public SlipEventContext {
    COMPONENT(EventShopContext, SlipEventContext)
public:
    void OnClickEventShopBtn() {
        // Leaving for another view goes in this order on the battle and wardrobe pages too:
        // ComeBackHere first, then Push.
        ComeBackHere();
        const auto param = std::make_shared<ShopViewParam>();
        // The wardrobe page opens the same ShopView with "Costume"; this string is all that tells
        // the two visits apart.
        param->startupMode = "Event";
        ViewLoader::Instance().Push(ViewType::ShopView, param);
    }

protected:
    // The money depends on the time, so it can turn to -1 while the page is open. OnAccountChanged
    // then stops refreshing instead of counting an item of type -1.
    int32_t SlipType() const override { return ShopSchemaUtil::GetEventShopMoney(Now()); }
};
MEMBERS(EventShopContext)
METHODS(EventShopContext, OnClickEventShopBtn)

static String StallWords(const char* key) { return Localizer::LT(Format(key, ShopSchemaUtil::GetEventShopMoney(Now()))); }

// The words depend on the stall's money and not on the id: money of type 7 reads EventShopName_7
// and EventShopDesc_7. Each new money therefore needs its own pair of texts.
static const UnifiedEventKind stall(EventType::EventShop,
                                    {.page = "EventShopContext", .running = [](int64_t now) {
                                         // There is at most one stall at a time, so its id is a
                                         // plain 0, which the other functions ignore. No money at
                                         // this moment means no stall.
                                         return ShopSchemaUtil::GetEventShopMoney(now) == -1 ? List<int32_t>(Empty) : List<int32_t>{0};
                                     }, .name = [](int32_t) { return StallWords("EventShopName_{0}"); }, .desc = [](int32_t) {
                                         return StallWords("EventShopDesc_{0}");
                                     }, .picture = [](int32_t) { return String("poster/festival-stall.jpg"); }, .end = [](int32_t) {
                                         // The shelf is looked up at the present moment, so there
                                         // may be none, and the end is then 0.
                                         const ShopRewardGroupData* shelf = ShopSchemaUtil::FindEventShelf(Now());
                                         return shelf ? shelf->endTime : 0;
                                     }});

// ---- a festival's battles ----

class EventMissionContext : public UIUnifiedEventPopupContext {
    // SubType() is a mission type of the Event set. The page shows what the battles give and leads
    // to the view where they are fought.
    COMPONENT(EventMissionContext, UIUnifiedEventPopupContext)
public:
    void MoveToEventMissionView() {
        ComeBackHere();
        const auto param = std::make_shared<AdventMissionViewParam>();
        param->selectedMissionSetType = MissionSetType::Event;
        param->selectedMissionType = SubType();
        // The degree is picked from the player's own state of this mission, whereas the rewards in
        // OnInit are those of the hardest one. The two need not agree.
        param->selectedDegree = ChosenMission::FittingDegree(Team().GetMission(SubType()));
        ViewLoader::Instance().Push(ViewType::AdventMissionView, param);
    }

protected:
    /// Those of the hardest degree: it has them all.
    void OnInit() override {
        // Degrees are indexes into stageIdsByDegree, ordered with the hardest last: three entries
        // give 2. At least one entry is needed, since none would give -1.
        const int32_t hardest = int32_t(RowOf::Mission(SubType())->stageIdsByDegree.size()) - 1;
        // The order is set before ShowRewards is handed the list.
        listRewards->customSorter = UIRewardGenListSorter::DefaultSorter;
        const Ptr<MissionSchema> mission = Team().GetMission(SubType());
        // The lowest squad index that belongs to this mission, used as the floor for the next
        // line.
        const int32_t first = MissionUtil::MultiSquadIdx(SubType(), 0);
        // An answer below first falls back to first. With first at 4, an answer of 6 stays 6 and
        // an answer of -1 becomes 4. The mission is dereferenced here, so the account must have
        // one for this type.
        const int32_t next = std::max(first, StartMissionBattleUtil::FindNextSquad(*mission, first));  // as the mission's page begins
        ChosenMission{mission, hardest, next}.ShowRewards(*listRewards);
    }

private:
    Ref<UIRewardGenList> listRewards;
};
MEMBERS(EventMissionContext, listRewards)
METHODS(EventMissionContext, MoveToEventMissionView)

static const UnifiedEventKind battles(EventType::EventMission,
                                      {.page = "EventMissionContext", .running = [](int64_t now) {
                                           List<int32_t> types = Empty;
                                           // Without an Event set the list stays empty. A mission
                                           // has to pass two tests, its isLive flag and its active
                                           // time, so one that is switched off stays hidden even
                                           // within its dates.
                                           if (const auto* set = StageRows().FindMissionSetData(MissionSetType::Event))
                                               for (const auto& mission : set->missionDatas)
                                                   if (mission->isLive && mission->IsActiveMission(now))
                                                       types.push_back(mission->missionType);
                                           return types;
                                       }, .name = [](int32_t type) {
                                           return StageDescTool::BuildMissionName(MissionType(type));
                                       }, .desc = [](int32_t type) {
                                           return StageDescTool::BuildMissionDesc(MissionType(type));
                                       }, .picture = [](int32_t type) {
                                           return RowOf::Mission(type)->eventImageUrl;
                                       }, .end = [](int32_t type) { return RowOf::Mission(type)->plan->endDate; }});

// ---- promotions ----

static const PromoData& PromoOf(int32_t id) { return *PromoRows().FindPromoDataById(id); }

/// "poster/wardrobe-2.jpg" has its words below "wardrobe-2". Empty where nobody has written any.
static String BannerWords(const PromoData& promo, const char* which) {
    // Without a slash, rfind gives npos, and adding 1 wraps to 0, so the whole name is kept. In
    // the example the slash is at 6 and "wardrobe-2.jpg" remains.
    std::string name = promo.imageUrl.substr(promo.imageUrl.rfind('/') + 1);
    // Looked for only after the folders are gone, so a dot in a folder's name cannot cut the key
    // short. A name without a dot stays whole.
    if (const size_t dot = name.rfind('.'); dot != name.npos) name.resize(dot);
    // The ending chooses the text: "wardrobe-2" and "_ImageBanner_Title1" make the key
    // "wardrobe-2_ImageBanner_Title1". Renaming a picture therefore loses its words until the keys
    // follow.
    return LTOr(name + which, Empty);
}

// Promotions of one type within their dates. The type is a template argument so that each instance
// is a plain function of the time, as the running field takes it.
template <PromoType type>
static List<int32_t> RunningPromos(int64_t now) {
    // Whether the player may still buy this product now. One never bought has no record and is
    // asked about with zeros for its times and its count.
    const auto canBuy = [now](const String& id) {
        const auto own = Team().FindCashShopProduct(id);
        // These two are copies, so whatever CheckBuyCnt does with them leaves the account's record
        // as it was.
        int64_t resetTime = own ? own->lastBuyCntResetTime : 0;
        int32_t count = own ? own->buyCnt : 0;
        return CashShopProductSchemaUtil::CheckBuyCnt(id, now, own ? own->lastBuyTime : 0, resetTime, count);
    };
    List<int32_t> ids = Empty;
    for (const auto& promo : PromoRows().promoDatas) {
        // The start date counts as running and the end date does not.
        if (PromoType(promo->promoType) != type || now < promo->plan->startDate || now >= promo->plan->endDate) continue;
        // Only packages are tested for purchase. One that can still be bought keeps the whole
        // promotion listed; once the last is used up, or if it names no packages, it is left out.
        if (type != PromoType::Package || std::ranges::any_of(promo->packageIds, canBuy)) ids.push_back(promo->id);
    }
    return ids;
}
template <PromoType type>
static UnifiedEventKind::Facts PromoFacts(const char* page) {
    // The facts shared by the promotion kinds, whose id is that of the PromoData. Both texts are
    // found through the picture's file name, so a new banner needs no change in code.
    return {.page = page, .running = RunningPromos<type>, .name = [](int32_t id) {
        return BannerWords(PromoOf(id), "_ImageBanner_Title1");
    }, .desc = [](int32_t id) { return BannerWords(PromoOf(id), "_ImageBanner_Title2"); }, .picture = [](int32_t id) {
        return PromoOf(id).imageUrl;
    }, .end = [](int32_t id) { return PromoOf(id).plan->endDate; }};
}

/// What is told elsewhere, in the player's language.
class HyperlinkContext : public UIUnifiedEventPopupContext {
    COMPONENT(HyperlinkContext, UIUnifiedEventPopupContext)
public:
    void OnOpenUrl() {
        const Dict<String, String>& addresses = PromoOf(SubType()).urlByLanguage;
        // An address in the player's language goes first, else the first entry of the dictionary,
        // whatever its language. With no addresses at all, the button does nothing.
        const String* own = addresses.Find(SystemLanguageUtil::GetLanguageCodeBySystemLanguage(Localizer::CurLanguage()));
        if (own) OpenAddress(*own);
        else if (!addresses.empty()) OpenAddress(addresses.begin()->value);
    }
};
MEMBERS(HyperlinkContext)
METHODS(HyperlinkContext, OnOpenUrl)
static const UnifiedEventKind news(EventType::Hyperlink, [] {
    UnifiedEventKind::Facts facts = PromoFacts<PromoType::Hyperlink>("HyperlinkContext");
    // This kind takes its description from a text of its own, not from the second title. The facts
    // are changed inside a lambda called on the spot, because the finished object is const.
    facts.desc = [](int32_t id) { return BannerWords(PromoOf(id), "_ImageBanner_Desc"); };
    return facts;
}());

/// New clothes on those who wear them.
class CostumeContext : public UIUnifiedEventPopupContext {
    COMPONENT(CostumeContext, UIUnifiedEventPopupContext)
public:
    void OnActorCostumeSelected(UIRewardGenListElem& elem) {
        // One number carries both the race and the costume. It has to be split with RaceTypeUtil
        // before the viewer can use it.
        const int32_t both = elem.Source()->raceAndCostume;
        modelViewer->SetActorRaceType(RaceTypeUtil::GetRaceType(both), RaceTypeUtil::GetCostumeType(both)).Refresh();
    }
    void MoveToCostumeShop() {
        ComeBackHere();
        const auto param = std::make_shared<ShopViewParam>();
        param->startupMode = "Costume";
        ViewLoader::Instance().Push(ViewType::ShopView, param);
    }

protected:
    void OnInit() override {
        List<Ptr<RewardGenData>> costumes = Empty;
        // The costumes are wrapped as rewards because the list is a reward list; its elements then
        // hand the combined number back to OnActorCostumeSelected.
        for (const int32_t both : PromoOf(SubType()).raceAndCostumeTypes) costumes.push_back(RewardGenDataUtil::CreateCostume(1000, both));
        listActorCostume->SetSourceList(costumes).Renew();
        // Selected after Renew, so that the choice falls on the new sources and not on those of an
        // earlier promotion.
        listActorCostume->SelectIndex(0);
    }

private:
    Ref<UIRewardGenList> listActorCostume;
    Ref<UIModelViewer> modelViewer;
};
MEMBERS(CostumeContext, listActorCostume, modelViewer)
METHODS(CostumeContext, OnActorCostumeSelected, MoveToCostumeShop)
static const UnifiedEventKind wardrobe(EventType::Costume, PromoFacts<PromoType::Costume>("CostumeContext"));

class PackageContext : public UIUnifiedEventPopupContext {
    COMPONENT(PackageContext, UIUnifiedEventPopupContext)
public:
    void OnCashShopProductSelected(UICashShopProductListElem& elem) {
        UICashShopProductPopup::Show(elem.Source()->productId, [self = Ref<PackageContext>(this)](UIPopupResult) {
            // Named so that it lives to the end of the callback and OnInit runs under it; an
            // unnamed one would be gone before the next line.
            const ByItself happens;  // the next one hangs beside it
            // The popup's answer is ignored: the list is rebuilt however it was closed.
            if (self) self->OnInit();
        });
    }

protected:
    void OnInit() override {
        List<const CashShopProductData*> products = Empty;
        // The order is that of the promotion, and ids without a product record are passed over.
        // Unlike RunningPromos, this does not ask whether a product can still be bought, so
        // used-up ones are handed to the list as well.
        for (const String& id : PromoOf(SubType()).packageIds)
            if (const auto* product = ItemRows().FindCashShopProductData(id)) products.push_back(product);
        // The list is given bare pointers into the item records and owns none of the products.
        listCashShopProduct->SetSourceList(products).Renew();
    }

private:
    Ref<UICashShopProductList> listCashShopProduct;
};
MEMBERS(PackageContext, listCashShopProduct)
METHODS(PackageContext, OnCashShopProductSelected)
static const UnifiedEventKind packages(EventType::Package, PromoFacts<PromoType::Package>("PackageContext"));

/// Stalls with an offer for each player. Nobody announces them yet, and the page has nothing of its own.
class SpecialShopContext : public UIUnifiedEventPopupContext {
    COMPONENT(SpecialShopContext, UIUnifiedEventPopupContext)
};
MEMBERS(SpecialShopContext)

}  // namespace game::events
