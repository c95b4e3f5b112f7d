#include "battle/show/screen/UIBattleMenu.h"

#include <algorithm>

#include "battle/rules/stage/Stage.h"

#include "engine/object/Members.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(BattleMenuButtonType, Camera, SemiAuto, FullAuto, Pause, Exit, Chat, Option, Play, ExitInPlay, ChatInPlay, Record,
            CameraInPause)
RECORD_IN(UIBattleMenu, ButtonConfig, type, root, locked, unlocked, on, off)
MEMBERS(UIBattleMenu, buttonConfigs)

void UIBattleMenu::Invalidate() {
    using enum BattleMenuButtonType;
    const GameMode& mode = Stage::CurrentMode();
    const auto show = [](const Ref<GameObject>& object, bool on) {
        if (object) object->SetActive(on);
    };
    for (const auto& button : buttonConfigs) {
        const auto& there = mode.MenuButtonTypes();
        show(button->root, mode.ShouldShowMenuButtons() && std::ranges::find(there, button->type) != there.end());
        bool can = true, isOn = false;
        if (button->type == Camera || button->type == CameraInPause) {
            can = mode.CanUseCameraDistance();
            isOn = mode.CameraDistance() == CameraDistanceModeType::Close;
        } else if (button->type == SemiAuto || button->type == FullAuto) {
            const auto itself = button->type == SemiAuto ? AutoBattleModeType::SemiAuto : AutoBattleModeType::FullAuto;
            can = mode.CanUseAutoBattleMode(itself);
            isOn = mode.AutoBattleMode() == itself;
        }
        show(button->locked, !can);
        show(button->unlocked, can);
        show(button->on, isOn);
        show(button->off, !isOn);
    }
}

}  // namespace game
