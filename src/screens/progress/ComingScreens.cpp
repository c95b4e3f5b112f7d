/*
 * Enters the achievement screen's title key in a ComingScreens table.
 */
#include "ui/Screen.h"

namespace game {
namespace {

const ComingScreens progress({
    {ViewType::AchievementView, {.title = "code.uitopbar.6"}},
});

}  // namespace
}  // namespace game
