#include "ui/UITooltipOpener.h"

#include "engine/object/Members.h"

namespace game {

MEMBERS(UITooltipOpener, tooltipTemplate, param, DestroyedSelfEvent)
METHODS(UITooltipOpener, HideAllTootips)

void UITooltipOpener::OnCreate() {
    if (!param) param = std::make_shared<UITooltipParam>();
    param->opener = this;
}

void UITooltipOpener::HideAllTootips() {
    const List<Ref<UITooltipBase>> open = std::exchange(_tooltips, {});
    for (const Ref<UITooltipBase>& tooltip : open)
        if (tooltip) tooltip->CheckAndDestroy();
}

void UITooltipOpener::OnTooltipIsDestroyedSelf(UITooltipBase& tooltip) {
    if (std::erase(_tooltips, Ref<UITooltipBase>(&tooltip))) DestroyedSelfEvent();
}

}  // namespace game
