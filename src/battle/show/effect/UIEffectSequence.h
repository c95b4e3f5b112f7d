#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/List.h"
#include "engine/base/Ptr.h"
#include "engine/object/Component.h"
#include "engine/object/Routine.h"

namespace engine {
struct RecordType;
}

namespace game {

/// Switches its parts on one after another, in real time: "Ready", "Go". Then it goes, and tells.
class UIEffectSequence : public Component {
    COMPONENT(UIEffectSequence, Component)
public:
    struct Sequence {
        float delay = 0;  // seconds after the start
        Ref<GameObject> gameObject;
        static const RecordType Type;
    };
    void SetFinishCallback(Func<void()> callback) { finished = std::move(callback); }

    /// "Ready", "Go" over a screen; `done` hears when it may begin. Without a template, at once.
    static void PlayReadyGo(GameObject& screen, Func<void()> done);

protected:
    void OnEnable() override;

private:
    Routine RunSequence();

    List<Ptr<Sequence>> sequences;
    float lasts = 1;  // seconds in all
    Func<void()> finished;
};

}  // namespace game
