#include "ui/Screen.h"

namespace game {
namespace {

ScreenTitle InnTitle(const ScreenState& state) {
    enum { ActorScout = 1, SpecialQuest, AlchemyAndCook, StoryQuest };
    switch (state.tab) {
        case ActorScout:
            return "code.uitopbar.25";
        case SpecialQuest:
            return "code.uitopbar.52";
        case AlchemyAndCook:
            return "code.uitopbar.53";
        case StoryQuest:
            return "code.uitopbar.55";
        default:
            return "code.uitopbar.31";
    }
}

const ComingScreens inn({
    {ViewType::InnView, {.title = InnTitle, .music = SoundCategory::InnView}},
    {ViewType::InnInteractionView, {.title = "code.uitopbar.25", .music = SoundCategory::InnView}},
    {ViewType::InnInteractionEventView, {.music = SoundCategory::InnView, .bar = Bar::None}},
});

}  // namespace
}  // namespace game
