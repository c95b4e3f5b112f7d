/*
 * Puts a marker for a place in the world under the battle HUD. Both calls share one static
 * reference, so a new marker replaces the last.
 */
#include "battle/intro/Navigator.h"

#include "battle/screen/HudRoot.h"
#include "engine/object/GameObject.h"
#include "ui/UILoader.h"

namespace game {

static Ref<GameObject> shown;

void Navigator::Create(Vec3 destination) {
    DestroyInstance();
    HudRoot* hud = HudRoot::Instance();
    shown = hud ? UILoader::Instantiate("Ui/Prefab/Navigator") : nullptr;
    if (!shown) return;
    shown->SetParent(&hud->Object(), true);
    shown->GetOrAdd<UIFollowWorld>().place = destination;
}
void Navigator::DestroyInstance() {
    // The reference is emptied first, so a second call finds nothing to destroy.
    if (const Ref<GameObject> last = std::exchange(shown, nullptr)) last->Destroy();
}

}  // namespace game
