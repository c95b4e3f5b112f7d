#include "screens/hero/UIActorRoleInfo.h"

#include "account/hero/ActorDescTool.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"

namespace game {

MEMBERS(UIActorRoleListElem, sprIcon, labelName, labelCount)
MEMBERS(UIActorRoleList)

void UIActorRoleListElem::OnRefresh() {
    if (!Source()) return;
    if (labelName) labelName->SetText(ActorDescTool::BuildRoleName(Source()->actorRoleType));
    if (labelCount) labelCount->SetText(Format("{0} / {1}", Source()->owned, Source()->actors.size()));
    if (sprIcon) sprIcon->SetSprite(ActorDescTool::GetRoleTypeSpriteName(Source()->actorRoleType));
}

}  // namespace game
