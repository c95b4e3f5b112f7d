/*
 * Lists PackageShopView as a coming screen, with its title's text key.
 */
#include "ui/Screen.h"

namespace game {
namespace {

const ComingScreens shops({
    {ViewType::PackageShopView, {.title = "code.uitopbar.36"}},
});

}  // namespace
}  // namespace game
