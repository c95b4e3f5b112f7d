#pragma once

#include "data/RewardRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
class UILabel;
class UISprite;
}  // namespace engine

namespace game {

/// Heroes of one part: how many of them travel along.
struct UIActorRoleInfoSource {
    int32_t actorRoleType = 0;
    List<Ptr<ActorSchema>> actors;  // all there are, the company's first; without an id: somebody else's
    int32_t owned = 0;
};
class UIActorRoleListElem : public UIInfo<UIActorRoleInfoSource> {
    COMPONENT(UIActorRoleListElem, UIInfo<UIActorRoleInfoSource>)
protected:
    void OnRefresh() override;

private:
    Ref<UISprite> sprIcon;
    Ref<UILabel> labelName, labelCount;
};
class UIActorRoleList : public UIList<UIActorRoleListElem, UIActorRoleInfoSource> {
    COMPONENT(UIActorRoleList, UIList<UIActorRoleListElem, UIActorRoleInfoSource>)
};

}  // namespace game
