/*
 * Plays the chosen sound when the object's collider, added if it lacks one, is clicked while this
 * component is active.
 */
#include "ui/UIButtonSound.h"

#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UICollider.h"

namespace game {

MEMBERS(UIButtonSound, soundType)

void UIButtonSound::OnStart() {
    Object().GetOrAdd<UICollider>().Clicked.Add(this, [this] {
        if (IsActive() && soundType && UIButton::playSound) UIButton::playSound(soundType);
    });
}

}  // namespace game
