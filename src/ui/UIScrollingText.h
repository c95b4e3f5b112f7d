#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/base/Math.h"
#include "engine/object/Asset.h"
#include "engine/object/Component.h"
#include "engine/object/Routine.h"
#include "engine/object/Template.h"

namespace engine {
class UILabel;
}

namespace game {

/// Lines that rise one after another and fade: who has made the game, or a tale.
class UIScrollingText : public Component {
    COMPONENT(UIScrollingText, Component)
public:
    static constexpr Vec2 DefaultRange{-250, 200};   // heights: where a line appears, and where it fades
    static constexpr float DefaultScrollSpeed = 50;  // units a second
    static constexpr float DefaultFadeOutTime = 1, DefaultFadeInTime = 1, DefaultSpawnDelay = 1;

    struct Param {
        Vec2 range = DefaultRange;
        float scrollSpeed = DefaultScrollSpeed;
        float fadeOutTime = DefaultFadeOutTime, fadeInTime = DefaultFadeInTime;
        float spawnDelay = DefaultSpawnDelay;  // between two lines
        String text;
    };

    /// Made at first use; null when its template is missing.
    static UIScrollingText* Instance();
    /// Lines of an earlier text go on; those that haven't appeared yet don't come any more.
    void Play(const Param& param);

protected:
    void OnUpdate() override;

private:
    Routine Spawn();
    void FadeOut(UILabel& label);

    AssetRef<const Template> textPrefab;
    Param _param;
    List<Ref<UILabel>> _labels;  // still moving
    List<String> _texts;         // still to appear
    RoutineHandle spawning;
};

}  // namespace game
