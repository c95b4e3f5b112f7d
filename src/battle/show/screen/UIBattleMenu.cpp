/*
 * Brings the battle's buttons in line with the current mode and look, in one pass over the
 * configured entries. For each entry it works out whether the button can be used and whether it is
 * on, and these two answers switch its locked and unlocked parts and its on and off parts. Nothing
 * is remembered between calls, so a change of mode, camera or auto battle shows only after the
 * next Invalidate.
 */
#include "battle/show/screen/UIBattleMenu.h"

#include <algorithm>

#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraController.h"
#include "ui/OptionalParts.h"

#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(BattleMenuButtonType, Camera, SemiAuto, FullAuto, Pause, Exit, Chat, Option, Play, ExitInPlay, ChatInPlay, Record,
            CameraInPause)
RECORD_IN(UIBattleMenu, ButtonConfig, type, root, locked, unlocked, on, off)
MAY_LACK(UIBattleMenu.ButtonConfig, on, locked, unlocked, off)
MEMBERS(UIBattleMenu, buttonConfigs)

void UIBattleMenu::Invalidate(bool canRest) {
    using enum BattleMenuButtonType;
    const GameMode& mode = Stage::CurrentMode();
    const ModeLook& look = ModeLook::Current();
    CameraController* camera = CameraController::Instance();
    const auto show = [](const Ref<GameObject>& object, bool on) { Show(object, on); };
    for (const auto& button : buttonConfigs) {
        const auto has = [&there = look.menuButtonTypes](BattleMenuButtonType type) {
            return std::ranges::find(there, type) != there.end();
        };
        // A rest has more room. Where nobody can have one, both stand beside the fight.
        const bool isElsewhere =
            (button->type == Camera && has(CameraInPause)) || ((button->type == Option || button->type == Record) && has(Pause));
        // With Option and Pause both in the look, the Option entry is hidden here; without Pause
        // it shows.
        show(button->root, look.shouldShowMenuButtons && has(button->type) && !isElsewhere);
        // Types without a branch below, such as Exit or Chat, keep these values and so show as
        // unlocked and off.
        bool can = true, isOn = false;
        if (button->type == Camera || button->type == CameraInPause) {
            can = look.CanChangeCameraDistance();
            isOn = camera && camera->Context().DistanceType() == CameraDistanceModeType::Close;
        } else if (button->type == SemiAuto || button->type == FullAuto) {
            const auto itself = button->type == SemiAuto ? AutoBattleModeType::SemiAuto : AutoBattleModeType::FullAuto;
            can = mode.CanUseAutoBattleMode(itself);
            isOn = mode.AutoBattleMode() == itself;
        } else if (button->type == Pause) {
            can = canRest;
        }
        // The two pairs don't depend on each other: a mode that runs in full auto but doesn't
        // allow the player to use it shows locked and on together.
        show(button->locked, !can);
        show(button->unlocked, can);
        show(button->on, isOn);
        show(button->off, !isOn);
    }
}

}  // namespace game
