/*
 * Makes links in a label open on a touch. The static method adds the component only to labels
 * whose text holds a link tag, and OnStart turns markup on and listens for clicks.
 */
#include "screens/menu/UILabelLinkOpener.h"

#include "engine/object/Members.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISystem.h"
#include "platform/PlatformPlugin.h"

namespace game {

MEMBERS(UILabelLinkOpener)

bool UILabelLinkOpener::AddComponentWhenIncludeURL(UILabel& label) {
    if (label.Text().find("[url=") == std::string::npos) return false;
    // Asking twice for the same label doesn't add a second opener.
    label.Object().GetOrAdd<UILabelLinkOpener>();
    return true;
}

void UILabelLinkOpener::OnStart() {
    if (UILabel* label = Object().Get<UILabel>()) label->SetMarkup(true);
    UICollider& collider = Object().GetOrAdd<UICollider>();
    collider.fitsWidget = true;
    collider.Clicked.Add(this, [this] { Open(); });
}

void UILabelLinkOpener::Open() {
    const UILabel* label = Object().Get<UILabel>();
    const UITouch* touch = GetWorld().Service<UISystem>().CurrentTouch();
    if (!label || !touch || !touch->camera) return;
    // LinkAt is asked in the label's own space, so the touch goes from screen to world and then
    // back through the object's matrix.
    const Vec3 place = Object().WorldMatrix().Inverted().Point(touch->camera->ToWorld(touch->position));
    if (const std::string_view address = label->LinkAt({place.x, place.y}); !address.empty()) OpenAddress(address);
}

}  // namespace game
