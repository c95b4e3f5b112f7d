#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "ui/ViewLoader.h"

namespace game {

/// Behind a button: opens a view, or goes back. For templates that need no code of their own.
class MoveView : public Component {
    COMPONENT(MoveView, Component)
public:
    void OnClick() {
        const uint64_t frame = GetWorld().Clock().frame;
        if (std::exchange(_clickedFrame, frame) == frame) return;  // two events of one click
        Ptr<ViewLoaderParam> options;
        if (fadeDuration != 0) {
            options = std::make_shared<ViewLoaderParam>();
            options->transitionDuration = fadeDuration;
        }
        if (viewType == ViewType::Back) ViewLoader::Instance().BackToPrev(options);
        else ViewLoader::Instance().Push(viewType, nullptr, options);
    }

private:
    ViewType viewType = ViewType::Back;
    float fadeDuration = 0;  // seconds; 0: as the loading screen likes
    uint64_t _clickedFrame = 0;
};
MEMBERS(MoveView, viewType, fadeDuration)
METHODS(MoveView, OnClick)

}  // namespace game
