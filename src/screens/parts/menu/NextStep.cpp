#include "screens/parts/menu/NextStep.h"

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UISprite.h"
#include "ui/OptionalParts.h"
#include "ui/resource/OwnLook.h"

namespace game {

MEMBERS(UINextStep, slip, sign, labelTitle, labelPlace, textureFace, isOnRoad)
METHODS(UINextStep, Go)

using Finder = NextStep (*)();
static Finder* Finders() {
    static Finder all[size_t(NextStep::Kind::Count)] = {};
    return all;
}

NextStep::Offers::Offers(Kind kind, NextStep (*find)()) { Finders()[size_t(kind)] = find; }

NextStep NextStep::Find(Kind first) {
    const auto find = [](size_t kind) { return Finders()[kind] ? Finders()[kind]() : NextStep(); };
    NextStep step = find(size_t(first));
    for (size_t kind = 0; kind < size_t(Kind::Count) && !step.go; ++kind) step = find(kind);
    return step;
}

void UINextStep::OnEnable() {
    Show(slip, false);
    GetWorld().Start(*this, Follow());
}

Routine UINextStep::Follow() {
    constexpr float Pause = 5;
    for (;;) {
        step = NextStep::Find(isOnRoad ? NextStep::Kind::Quest : NextStep::Kind::Lamp);
        Show(slip, bool(step.go));
        Write(labelTitle, step.title);
        Write(labelPlace, step.place);
        if (textureFace) textureFace->SetPicture(step.race != 0 ? OwnLook::Face(step.race) : nullptr);
        Show(sign, step.race == 0);
        co_await Seconds(Pause);
    }
}

void UINextStep::Go() {
    if (step.go) step.go();
}

}  // namespace game
