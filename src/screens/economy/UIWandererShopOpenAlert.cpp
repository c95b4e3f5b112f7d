#include "screens/economy/UIWandererShopOpenAlert.h"

#include "data/tables/SoundTables.h"
#include "data/tables/TextureTables.h"
#include "engine/base/PerWorld.h"
#include "engine/object/Members.h"
#include "ui/Toast.h"

namespace game {

MEMBERS(UIWandererShopOpenAlert, texPortrait)

namespace {
constexpr int32_t Barro = 25029;
constexpr float Reading = 2, Gone = 2.5f;
PerWorld<bool> isPushed;
}  // namespace

void UIWandererShopOpenAlert::Push() { *isPushed = true; }

void UIWandererShopOpenAlert::Show(const Func<void(bool)>& callback) {
    auto* alert = std::exchange(*isPushed, false) ? Toast::Show<UIWandererShopOpenAlert>("Ui/Prefab/Alert/UIWandererShopOpenAlert", Reading)
                                                  : nullptr;
    if (!alert) return callback(false);
    UISoundTable::PlaySound(UISoundType::WandererShopOpen);
    if (alert->texPortrait) alert->texPortrait->SetPicture(PortraitTable::Instance().GetTexture(Barro, 0));
    PopupLayer::Instance()->GetWorld().GetTweens().After(PopupLayer::Instance(), Gone, [callback] { callback(true); });
}

}  // namespace game
