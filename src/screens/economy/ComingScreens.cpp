#include "screens/economy/ShopViewParam.h"
#include "ui/Screen.h"

namespace game {
namespace {

ScreenTitle ShopTitle(const ScreenState& state) {
    const auto* param = state.Param<ShopViewParam>();
    return param && param->startupMode == "GuildPub" ? "code.uitopbar.37" : "code.uitopbar.4";
}

const ComingScreens shops({
    {ViewType::ShopView, {.title = ShopTitle, .music = SoundCategory::ShopView}},
    {ViewType::PackageShopView, {.title = "code.uitopbar.36"}},
    {ViewType::GotchaPickView, {.music = SoundCategory::None, .bar = Bar::None}},
});

}  // namespace
}  // namespace game
