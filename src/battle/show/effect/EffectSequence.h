/*
 * Declares a component that shows its parts by delay, and a plain subclass to put on objects.
 * Creation hides the parts, and enabling may hide and start them again, depending on the two
 * flags.
 */
#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/base/Ptr.h"
#include "engine/object/Component.h"
#include "engine/object/Routine.h"

namespace engine {
struct RecordType;
}

namespace game {

/// Switches its parts on one after another, in real time.
class EffectSequenceBase : public Component {
    COMPONENT(EffectSequenceBase, Component)
public:
    struct Sequence {
        float delay = 0;  // seconds after the start
        Ref<GameObject> gameObject;
        // Set by RunSequence and cleared only by ResetSequence, so playing again without a reset
        // skips these parts.
        bool done = false;
        static const RecordType Type;
    };
    bool resetOnEnable = true, playOnEnable = true;

    void ResetSequence();
    void PlaySequence();

protected:
    void OnCreate() override { ResetSequence(); }
    void OnEnable() override;
    // PlaySequence starts whichever version the subclass has.
    virtual Routine RunSequence();

private:
    List<Ptr<Sequence>> sequences;
    RoutineHandle _running;
};

class EffectSequence : public EffectSequenceBase {
    COMPONENT(EffectSequence, EffectSequenceBase)
};

}  // namespace game
