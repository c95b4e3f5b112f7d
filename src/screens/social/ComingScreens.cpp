/*
 * Enters FriendView among the coming screens, with the key of its title.
 */
#include "ui/Screen.h"

namespace game {
namespace {

const ComingScreens social({
    {ViewType::FriendView, {.title = "code.uitopbar.33"}},
});

}  // namespace
}  // namespace game
