#include "screens/hero/UIActorRoleInfo.h"

#include "account/hero/ActorDescTool.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"

namespace game {

MEMBERS(UIActorRoleInfo, spriteRoleIcon, labelName, labelCount, barCollectRate)
MEMBERS(UIActorRoleListElem)
MEMBERS(UIActorRoleList)

void UIActorRoleInfo::OnRefresh() {
    if (!Source()) return;
    const int32_t role = Source()->actorRoleType;
    if (spriteRoleIcon) spriteRoleIcon->SetSprite(ActorDescTool::GetRoleTypeSpriteName(role, ActorDescTool::RoleIconType::Default));
    if (labelName) labelName->SetText(ActorDescTool::BuildRoleName(role));
    const auto* company = GetParamAs<UIActorRoleInfoParam>();
    const auto own = int32_t(company ? company->myActors.size() : 0), all = int32_t(company ? company->totalActors.size() : 0);
    if (labelCount) labelCount->SetText(Format("{0}/{1}", own, all));
    if (barCollectRate) barCollectRate->Set(all > 0 ? float(own) / float(all) : 0);
}

}  // namespace game
