#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"
#include "engine/object/Routine.h"

namespace game {

class IActor;
struct WarningInfo;

/// The mark on the ground where a blow is about to land.
class WarningMarkEffect : public Component {
    COMPONENT(WarningMarkEffect, Component)
public:
    void Play(const IActor& actor, const WarningInfo& info);
    void Stop();  // it fades for a second

private:
    Routine FadeOut();
};

}  // namespace game
