/*
 * Writes the company's money into whichever labels a layout has and lets gains climb step by step.
 * `Refresh` does the writing; account changes, enabling and a routine that ticks each second all
 * call it. When it finds an amount above the one shown, it sets `_hasMore` and starts `CountUp`,
 * which calls it again with `_counts` set until the labels have caught up. The started bars of a
 * world stand in `_moneys`, through which the static methods reach them to add, remove or call the
 * listeners for purchases.
 */
#include "screens/parts/menu/UIMoney.h"

#include <algorithm>

#include "account/economy/AccountChanges.h"
#include "account/economy/ShopSchemaUtil.h"
#include "account/item/ItemDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/GuildRecords.h"
#include "data/ItemRecords.h"
#include "data/Purses.h"
#include "data/RewardRecords.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/IconTables.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/menu/Ways.h"
#include "text/GameResourceDescTool.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/UIPopupBase.h"

namespace game {
namespace {

PerWorld<List<Ref<UIMoney>>> _moneys;  // started, not yet destroyed

template <class F>
void ForEachActive(F&& visit) {
    // Works on a copy, since a listener called by `visit` may start or destroy a bar, and
    // `OnStart` and `OnDestroy` change the list itself.
    const List<Ref<UIMoney>> all = *_moneys;
    for (const Ref<UIMoney>& money : all)
        if (money && money->IsActive()) visit(*money);
}

}  // namespace

RECORD(EventShopPurse, root, sprEventShopCostItem, labelEventShopCostItemName, labelEventShopCostItemCount)
MEMBERS(UIMoney, labelEnergy, labelGold, labelCrystal, labelHonor, labelMileage, labelGuildCoin, labelBossCoin, labelRaidCoin,
        labelCostumeCoin, labelGloryCoin, labelGotchaCoin, labelPetCoin, labelGCoin, labelChessFreeCoin, labelChessPaidCoin,
        labelChessToken, eventShopPurses, timerSwitchDelay)
MAY_LACK(UIMoney)

struct UIMoney::PurseLabel {
    GameResourceType type;
    // A pointer to member, so that one static table serves every bar: `Refresh` applies it to its
    // own `this`.
    Ref<UILabel> UIMoney::* label;
    GameResourceDescOption option = GameResourceDescOption::Default;
};
/// Oil has a label that also counts down.
constexpr UIMoney::PurseLabel UIMoney::Labels[] = {
    {GameResourceType::Gold, &UIMoney::labelGold, GameResourceDescOption::Standard},
    {GameResourceType::Crystal, &UIMoney::labelCrystal, GameResourceDescOption::Standard},
    {GameResourceType::Honor, &UIMoney::labelHonor},
    {GameResourceType::Mileage, &UIMoney::labelMileage},
    {GameResourceType::GuildCoin, &UIMoney::labelGuildCoin},
    {GameResourceType::BossCoin, &UIMoney::labelBossCoin},
    {GameResourceType::RaidCoin, &UIMoney::labelRaidCoin},
    {GameResourceType::CostumeCoin, &UIMoney::labelCostumeCoin},
    {GameResourceType::GloryCoin, &UIMoney::labelGloryCoin},
    {GameResourceType::GotchaCoin, &UIMoney::labelGotchaCoin},
    {GameResourceType::PetCoin, &UIMoney::labelPetCoin},
    {GameResourceType::ChessFreeCoin, &UIMoney::labelChessFreeCoin},
    {GameResourceType::ChessPaidCoin, &UIMoney::labelChessPaidCoin},
    {GameResourceType::ChessToken, &UIMoney::labelChessToken},
};

METHODS(UIMoney, OnBuyEnergy, OnBuyGold, OnBuyCrystal, OnBuyCostumeCoin)

void UIMoney::AddOnBuyPointSuccessCallback(const Living* owner, Func<void()> callback) {
    ForEachActive([&](UIMoney& money) { money.onBuyPointSuccessCallback.Add(owner, callback); });
}
void UIMoney::RemoveOnBuyPointSuccessCallback(const Living* owner) {
    // Goes through inactive bars too, unlike adding: a bar may have been hidden since the owner
    // was added.
    for (const Ref<UIMoney>& money : *_moneys)
        if (money) money->onBuyPointSuccessCallback.RemoveAllOf(owner);
}
void UIMoney::NotifyOnBuyPointSuccessCallback() {
    ForEachActive([](UIMoney& money) { money.onBuyPointSuccessCallback(); });
}

void UIMoney::OnStart() {
    _showTimer = false;
    _hasStarted = true;
    Refresh();
    _moneys->push_back(this);
    AccountChanges::Instance().Told.Add(this, [this](uint32_t parts) {
        // A hidden bar skips the news and catches up in `OnEnable`.
        if (!IsActive()) return;
        Refresh();
        // `Refresh` has just set `_hasMore`, so listeners hear when a labelled amount stands above
        // what is shown, and not when money was merely spent.
        if (parts & uint32_t(AccountPart::Points) && _hasMore) onBuyPointSuccessCallback();
    });
}
void UIMoney::OnDestroy() { std::erase(*_moneys, Ref<UIMoney>(this)); }

void UIMoney::OnEnable() {
    if (_hasStarted) Refresh();  // what came in while another screen was open
    GetWorld().Start(*this, RenewEachSecond());
}

/// Oil comes by itself, and nobody tells.
Routine UIMoney::RenewEachSecond() {
    for (float elapsed = 0;; ++elapsed) {
        // With a delay of 3 the first switch comes at 3. The reset to 0 becomes 1 in the loop's
        // step, a second later, so the next switch again follows after three seconds. A fraction
        // such as 2.5 also waits for the third tick.
        if (timerSwitchDelay > 0 && elapsed >= timerSwitchDelay) {
            _showTimer = !_showTimer;
            elapsed = 0;
        }
        Refresh();
        co_await Seconds(1);
    }
}

void UIMoney::Refresh() {
    const TeamSchema& team = Team();
    const int64_t now = Now();
    using Tool = GameResourceDescTool;

    if (labelEnergy) {
        // With full energy there is nothing to wait for, so the amount stays even in the
        // countdown's turn.
        const bool countsDown = _showTimer && !team.IsFullEnergy(now);
        labelEnergy->SetText(countsDown ? TimeFormatter::GetMinAndSecString(team.GetRemainedEnergyTime(now))
                                        : Tool::Energy(team.GetCurEnergy(now), team.GetMaxEnergy()));
    }
    constexpr auto HasLabel = [](const Purse& purse) {
        return purse.type == GameResourceType::Energy || std::ranges::find(Labels, purse.type, &PurseLabel::type) != std::end(Labels);
    };
    // A new purse without an entry in `Labels` fails to compile here. Energy is exempt because it
    // is written above.
    static_assert(std::ranges::all_of(Purses, HasLabel), "each money has its label above");
    _counted.resize(std::size(Labels), -1);  // it is enabled before it starts
    _hasMore = false;
    for (size_t i = 0; i < std::size(Labels); ++i) {
        const Ref<UILabel>& label = this->*Labels[i].label;
        if (!label) continue;
        // `FindPurse` tells which field of the team holds this money. The assertion runs from
        // `Purses` to `Labels`, so a new entry in `Labels` needs its purse as well.
        const int32_t amount = team.*FindPurse(Labels[i].type)->amount;
        int32_t& counted = _counted[i];
        const int32_t more = amount - counted;
        // A first value or a loss shows at once. A gain moves only in calls from `CountUp`, by an
        // eighth of the rest and at least 1: from 100 towards 180 it goes to 110, 118, 125. The
        // step is never larger than the rest, so it can't overshoot.
        if (counted < 0 || more < 0) counted = amount;
        else if (_counts && more > 0) counted += std::max(1, more / 8);
        _hasMore |= counted < amount;
        label->SetText(Tool::Point(counted, Labels[i].option));
    }
    // One routine at a time: this line is reached at least each second, and a second routine would
    // make the numbers climb faster.
    if (_hasMore && !_counting.IsRunning()) _counting = GetWorld().Start(*this, CountUp());
    if (labelGCoin) labelGCoin->SetText(Tool::GCoin(team.guild ? team.guild->gcoin : 0));
    if (!eventShopPurses.empty()) RefreshEventShopPurses(now);
}

Routine UIMoney::CountUp() {
    // Checked once, before counting begins; a popup that opens later doesn't stop it.
    co_await Until([] { return !UIPopupBase::GetLastPopup(); });
    while (_hasMore) {
        // Set around this one call, so that refreshes from elsewhere during the pause don't move
        // the count.
        _counts = true;
        Refresh();
        _counts = false;
        co_await Seconds(0.03f);
    }
}

void UIMoney::RefreshEventShopPurses(int64_t now) {
    const List<const ShopRewardGroupData*> shelves = ShopSchemaUtil::FindEventShelves(now);
    TeamCache* cache = Session::Instance().TeamCache();
    for (size_t i = 0; i < eventShopPurses.size(); ++i) {
        const EventShopPurse& purse = *eventShopPurses[i];
        // Purses and shelves are paired by position, and -1 hides a purse: with three purses and
        // one shelf the last two disappear.
        const int32_t money = i < shelves.size() ? ShopSchemaUtil::GetMoneyOf(*shelves[i]) : -1;
        Show(purse.root, money != -1);
        if (money == -1) continue;
        if (purse.sprEventShopCostItem) purse.sprEventShopCostItem->SetSprite(ItemIconTable::Instance().GetSpriteName(money));
        Write(purse.labelEventShopCostItemName, ItemDescTool::GetItemName(money));
        if (cache) Write(purse.labelEventShopCostItemCount, GameResourceDescTool::Point(cache->GetCachedEventShopCostCount(money)));
    }
}

void UIMoney::OnBuyEnergy() { Buy("Energy", GameResourceType::Energy); }
void UIMoney::OnBuyGold() { Buy("Gold", GameResourceType::Gold); }
void UIMoney::OnBuyCrystal() { Buy("Crystal", GameResourceType::Crystal); }
void UIMoney::OnBuyCostumeCoin() { Buy("CostumeCoin", GameResourceType::CostumeCoin); }

void UIMoney::Buy(const char* product, GameResourceType type) {
    const auto amount = [type] {
        const TeamSchema& team = Team();
        return type == GameResourceType::Energy ? team.GetCurEnergy(Now()) : team.GetGameResourcePoint(type);
    };
    // `before` is read while the lambda is made, before the shop opens, and compared when it
    // closes. `self` is empty if the bar was destroyed meanwhile.
    Ways::specialShop(product, [self = Ref<UIMoney>(this), before = amount(), amount] {
        if (self && amount() != before) self->onBuyPointSuccessCallback();
    });
}

}  // namespace game
