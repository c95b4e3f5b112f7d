/*
 * Fills a tile's widgets from a ResourceLook and, for kinds of resource that have registered a
 * panel, puts that panel in place of the usual picture. Panels register by resource type when they
 * are constructed and are found again by ShowOwnPanel. That method fits the pooled panel to the
 * tile's frame and returns it, and the caller passes it back as `last` the next time.
 */
#include "ui/resource/UIResourceInfo.h"

#include <algorithm>
#include <climits>

#include "core/VantorHelper.h"
#include "engine/object/MayLack.h"
#include "engine/ui/UIBounds.h"
#include "engine/ui/UILabel.h"
#include "ui/UILoader.h"
#include "ui/UISpawnPool.h"

namespace game {

MAY_LACK(UIResourceInfo)

namespace {

// A static inside a function is built at its first use, so panels may register while other statics
// are still being set up.
Dict<int32_t, const ResourcePanelBase*>& Panels() {
    static Dict<int32_t, const ResourcePanelBase*> panels;
    return panels;
}

void Set(UILabel* label, const String& text) {
    if (label) label->SetText(text);
}

/// Into the tile's own order: over what lies under the frame, and under the amount.
void Raise(const GameObject& panel, int lowest, UILabel* amount) {
    std::vector<UIWidget*> widgets;
    panel.GetAllInChildren(widgets, true);
    int from = INT_MAX, highest = lowest;
    // The lowest depth moves to `lowest` and the gaps stay: depths 3 and 5 with a lowest of 10
    // become 10 and 12, and the amount is lifted to at least 13.
    for (const UIWidget* widget : widgets) from = std::min(from, widget->Depth());
    for (UIWidget* widget : widgets) {
        widget->SetDepth(widget->Depth() - from + lowest);
        highest = std::max(highest, widget->Depth());
    }
    if (amount) amount->SetDepth(std::max(amount->Depth(), highest + 1));
}

}  // namespace

ResourcePanelBase::ResourcePanelBase(GameResourceType type, const char* templatePath) : path(templatePath) {
    // Keeps a bare pointer, so the panel must live as long as anyone may look it up.
    Panels().Add(int32_t(type), this);
}
const ResourcePanelBase* ResourcePanelBase::Find(int32_t resourceType) {
    const auto* found = Panels().Find(resourceType);
    return found ? *found : nullptr;
}

void ResourceWidgets::Show(const ResourceLook& look) const {
    look.ShowPicture(icon, face);
    if (frame) frame->SetSprite(Format("tile-{0}", look.rarity));
    Set(name, look.name);
    Set(amount, look.amount);
    Set(about, look.about);
    if (rootAbout) rootAbout->SetActive(!look.about.empty());
}

GameObject* ResourceWidgets::ShowOwnPanel(const GameResourceData& resource, GameObject* last) const {
    const ResourcePanelBase* kind = frame ? ResourcePanelBase::Find(resource.type) : nullptr;
    const Ptr<const Template> wanted = kind ? UILoader::LoadPrefab(kind->path) : nullptr;
    // A panel made from the same template is used again. Any other goes back to the pool, also
    // when this resource needs none.
    if (last && last->Get<UIPooled>()->prefab != wanted) {
        UISpawnPool::Despawn(last);
        last = nullptr;
    }
    if (frame) frame->Object().SetActive(!wanted);
    if (!wanted) return nullptr;
    GameObject* panel = last ? last : UISpawnPool::Spawn(wanted, frame->Object().Parent());
    if (!panel) return nullptr;
    VantorHelper::SetLayer(*panel, frame->Object().Layer());
    kind->Show(*panel, resource);
    const UIBounds own = BoundsOf(*panel);
    const Rect place = frame->LocalRect();
    // The panel is scaled to the frame's height: a frame of 100 and a panel of 50 give 2. A panel
    // without height keeps scale 1, which avoids a division by zero.
    const float scale = own.Size().y > 0 ? place.height / own.Size().y : 1;
    const Vec3 at = frame->Object().LocalPosition();
    panel->SetLocalScale({scale, scale, 1});
    panel->SetLocalPosition(
        {at.x + place.x + place.width / 2 - own.Center().x * scale, at.y + place.y + place.height / 2 - own.Center().y * scale, at.z});
    Raise(*panel, frame->Depth(), amount);
    for (UIWidget* covered : {static_cast<UIWidget*>(icon), static_cast<UIWidget*>(face)})
        if (covered) covered->Object().SetActive(false);
    return panel;
}

}  // namespace game
