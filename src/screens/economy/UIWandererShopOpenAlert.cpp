/*
 * Keeps the news that a travelling shop has opened until it may be told, then shows it as a toast.
 * Push stores the closing time for the current company, Show uses it up and answers its callback,
 * and Visit leads from the toast to the shop.
 */
#include "screens/economy/UIWandererShopOpenAlert.h"

#include "account/team/PerCompany.h"
#include "core/TimeUtil.h"
#include "data/Keeper.h"
#include "data/tables/SoundTables.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "screens/parts/economy/ShopViewParam.h"
#include "ui/Toast.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIWandererShopOpenAlert, texPortrait)
METHODS(UIWandererShopOpenAlert, Visit)

namespace {
constexpr float Reading = 8, Told = 2.5f;  // whoever has read it still has to decide
PerCompany<int64_t> closing;               // 0: nothing to tell
}  // namespace

void UIWandererShopOpenAlert::Push(int64_t closingTime) { *closing = closingTime; }

void UIWandererShopOpenAlert::Show(const Func<void(bool)>& callback) {
    // The stored time is emptied even if it has passed, so the same news isn't told twice. An
    // empty slot holds 0, which Now() is never below.
    auto* alert = Now() < std::exchange(*closing, 0)
                      ? Toast::Show<UIWandererShopOpenAlert>("Ui/Prefab/Alert/UIWandererShopOpenAlert", Reading)
                      : nullptr;
    if (!alert) return callback(false);
    UISoundTable::PlaySound(UISoundType::WandererShopOpen);
    if (alert->texPortrait) alert->texPortrait->SetPicture(PortraitTable::Instance().GetTexture(Keeper::Barro, 0));
    ViewLoader::Instance().onBeginChangeView.Add(alert, [](ViewType, const auto&, ViewType next, const auto&) {
        if (next == ViewType::BattleView) Toast::Destroy<UIWandererShopOpenAlert>();  // nobody leaves a fight by a slip of the finger
    });
    // The timer belongs to the popup layer, not the toast, so the callback is still answered when
    // Visit or a battle has destroyed the toast.
    PopupLayer::Instance()->GetWorld().GetTweens().After(PopupLayer::Instance(), Told, [callback] { callback(true); });
}

void UIWandererShopOpenAlert::Visit() {
    const auto market = std::make_shared<ShopViewParam>();
    market->startupMode = "Wanderer";
    Toast::Destroy<UIWandererShopOpenAlert>();
    ViewLoader::Instance().Push(ViewType::ShopView, market);
}

}  // namespace game
