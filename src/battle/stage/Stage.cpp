/*
 * Finds the world's stage and its rules; without a stage, callers share one static default
 * GameMode.
 */
#include "battle/stage/Stage.h"

#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(Stage)

Stage* Stage::Instance() { return Application::Instance()->GetWorld().Find<Stage>(); }

GameMode& Stage::CurrentMode() {
    static GameMode none;
    Stage* stage = Instance();
    return stage ? stage->Mode() : none;
}

}  // namespace game
