/*
 * Keeps the tooltips that one opener has shown and supplies their place and template. OnCreate
 * completes param, which Open in the header hands to each tooltip. Through param->opener a touched
 * tooltip reports back, so that it leaves the list and DestroyedSelfEvent is raised.
 */
#include "ui/UITooltipOpener.h"

#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "ui/UILoader.h"

namespace game {

MEMBERS(UITooltipOpener, tooltipTemplate, param, DestroyedSelfEvent)
MAY_LACK(UITooltipOpener, param)
METHODS(UITooltipOpener, HideAllTootips)

void UITooltipOpener::OnCreate() {
    if (!param) {
        param = std::make_shared<UITooltipParam>();
        param->showPosPivot = Pivot::Top;
        param->tooltipPivot = Pivot::Bottom;
        param->offset = {0, 8};
    }
    param->opener = this;
}

Ptr<const Template> UITooltipOpener::TemplateOf(const ComponentType& tooltip) const {
    const Ptr<const Template> own = tooltipTemplate.Get();
    return own ? own : UILoader::LoadPrefab(std::string("ui/prefab/") + tooltip.name);
}

void UITooltipOpener::HideAllTootips() {
    // Emptied before anything is closed, so that nothing set off by a close can change the list
    // while it is walked.
    const List<Ref<UITooltipBase>> open = std::exchange(_tooltips, {});
    for (const Ref<UITooltipBase>& tooltip : open)
        if (tooltip) tooltip->CheckAndDestroy();
}

void UITooltipOpener::OnTooltipIsDestroyedSelf(UITooltipBase& tooltip) {
    if (std::erase(_tooltips, Ref<UITooltipBase>(&tooltip))) DestroyedSelfEvent();
}

}  // namespace game
