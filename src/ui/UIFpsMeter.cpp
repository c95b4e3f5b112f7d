/*
 * Counts updates and writes their rate about twice a second; Show creates or destroys the one
 * meter of a world.
 */
#include "ui/UIFpsMeter.h"

#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/object/Template.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "ui/UILoader.h"

namespace game {

MEMBERS(UIFpsMeter, label)

void UIFpsMeter::Show(bool value) {
    static PerWorld<Ref<GameObject>> meter;
    if (value == bool(meter)) return;
    if (!value) return meter->Destroy();
    World& world = Application::Instance()->GetWorld();
    const Ptr<const Template> prefab = UILoader::LoadFromResource("_Prefab/FpsMeter");
    if (!prefab) return;
    meter = &prefab->Instantiate(world);
    world.Keep(*meter);
}

void UIFpsMeter::OnUpdate() {
    const double now = GetWorld().Clock().unscaledTime;
    ++frames;
    if (now - since < 0.5) return;
    // 31 frames in 0.52 seconds are 59.6 a second; adding 0.5 before the cut makes 60.
    if (label) label->SetText(Format("{0} fps", int(frames / (now - since) + 0.5)));
    frames = 0;
    since = now;
}

}  // namespace game
