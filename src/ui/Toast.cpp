/*
 * Creates a toast under the popup layer, scales it up from 0.6 and destroys it once it has faded.
 */
#include "ui/Toast.h"

#include "engine/ui/UIPanel.h"

namespace game {

GameObject* Toast::Make(const char* path, float seconds) {
    PopupLayer& layer = *PopupLayer::Instance();
    const Ptr<const Template> prefab = UILoader::LoadPrefab(path);
    if (!prefab) return nullptr;
    GameObject& object = prefab->Instantiate(layer.GetWorld(), &layer.Object());
    Tweens& tweens = layer.GetWorld().GetTweens();
    constexpr float Pop = 0.5f, Fade = 0.5f;
    object.SetLocalScale({0.6f, 0.6f, 1});
    tweens.Scale(object, {1, 1, 1}, {.seconds = Pop, .ease = Ease::OutBack});
    // The delay counts from the start, so with 2 seconds the object is gone after 2.5. Without a
    // panel nothing fades, but the object still goes.
    tweens.Run(&object, 1, 0, {.seconds = Fade, .delay = seconds, .done = [&object] { object.Destroy(); }},
               [panel = Ref<UIPanel>(object.Get<UIPanel>())](float alpha) {
        if (panel) panel->SetAlpha(alpha);
    });
    return &object;
}

}  // namespace game
