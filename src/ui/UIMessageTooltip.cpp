/*
 * Builds a tooltip from its template, fills in both texts, places it at a target and then watches
 * that target from update to update, asking to be closed once the target is destroyed or inactive.
 */
#include "ui/UIMessageTooltip.h"

#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "ui/OptionalParts.h"
#include "ui/UILoader.h"

namespace game {

MEMBERS(UIMessageTooltip, labelTitle, labelMsg)

UIMessageTooltip* UIMessageTooltip::Show(GameObject& target, const String& title, const String& msg, const Ptr<UITooltipParam>& option) {
    UIMessageTooltip* tooltip = Create<UIMessageTooltip>(UILoader::LoadPrefab("UI/Prefab/Tooltip/UIMessageTooltip"), option);
    if (!tooltip) return nullptr;
    tooltip->SetSource(title, msg);
    tooltip->SetTarget(target);
    // OnUpdate takes an unset target for one that has gone, so this must be set before the first
    // update.
    tooltip->_target = &target;
    return tooltip;
}

void UIMessageTooltip::OnUpdate() {
    if (!_target || !_target->IsActive()) CheckAndDestroy();
}

void UIMessageTooltip::SetSource(const String& title, const String& msg) {
    Write(labelTitle, title);
    Write(labelMsg, msg);
}

}  // namespace game
