/*
 * Keeps a list of the gates in each world and moves them all out of the way at once, either
 * sinking with a sound or immediately.
 */
#include "arena/battle/DominionGate.h"

#include <vector>

#include "battle/rules/stage/Prop.h"
#include "data/tables/SoundTables.h"
#include "engine/base/PerWorld.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(DominionGate, openDuration)

static PerWorld<std::vector<Ref<DominionGate>>> gates;

void DominionGate::OnCreate() {
    // References that have become empty are dropped whenever a gate is added, so the list doesn't
    // grow with gates long gone.
    std::erase_if(*gates, [](const auto& gate) { return !gate; });
    gates->emplace_back(this);
}

void DominionGate::Open() {
    constexpr float Depth = 3;
    for (const auto& gate : *gates) {
        if (!gate) continue;
        GameObject& object = gate->Object();
        if (Prop* way = object.Get<Prop>()) way->PlayAnimation("Open", 1);
        // The tween gives the whole distance so far, not a step, so it is taken from the starting
        // place each time. With InQuad, half the time has brought the gate 0.75 of its 3 units
        // down.
        const Vec3 stood = object.LocalPosition();
        TweenOptions options{.seconds = gate->openDuration, .ease = Ease::InQuad};
        options.done = [&object] { object.SetActive(false); };
        object.GetWorld().GetTweens().Run(&object, 0, Depth, options,
                                          [&object, stood](float down) { object.SetLocalPosition(stood - Vec3{0, down, 0}); });
    }
    UISoundTable::PlaySound(UISoundType::OpenGate);
}
void DominionGate::Hide() {
    for (const auto& gate : *gates) {
        if (!gate) continue;
        if (Prop* way = gate->Object().Get<Prop>()) way->PlayAnimation("Open", 1);
        gate->Object().SetActive(false);
    }
}

}  // namespace game
