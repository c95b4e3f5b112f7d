#pragma once

#include "core/Singleton.h"
#include "engine/object/Component.h"

namespace engine {
class SceneCamera;
}

namespace game {

/// Sees what the battle's camera sees, but draws only who stands on the layer of great moments, over all else: those whom the moment
/// concerns stay in the light. The others go dark, or behind a cloth.
class FocusCamera : public Component, public Singleton<FocusCamera> {
    COMPONENT(FocusCamera, Component)
public:
    static constexpr const char* ObjectName = "~FocusCamera";
    static constexpr bool DiesWithItsScene = true;

    /// As long as `who` lives, or until he turns it off. `shade` lies over everybody else, by its alpha; the last one's counts. It comes
    /// and goes softly, unless it is to be there at once.
    void TurnOn(const Living& who, Color shade, bool atOnce = false);
    void TurnOff(const Living& who);
    /// Null while it is off.
    SceneCamera* Eye() const;

protected:
    void OnLateUpdate() override;

private:
    struct Wish {
        Ref<Living> who;
        Color shade;
    };
    Ref<SceneCamera> cam;
    std::vector<Wish> wishes;
};

}  // namespace game
