/*
 * Plays the component's own clip on each click of its object, adding a collider if there is none;
 * without a clip it stays silent.
 */
#include "screens/menu/UIButtonSoundClip.h"

#include "data/tables/SoundTables.h"
#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/ui/UICollider.h"

namespace game {

MEMBERS(UIButtonSoundClip, clip)

void UIButtonSoundClip::OnStart() {
    Object().GetOrAdd<UICollider>().Clicked.Add(this, [this] {
        if (IsActive() && clip && SoundOutput::play) SoundOutput::play(clip.Get(), false, false);
    });
}

}  // namespace game
