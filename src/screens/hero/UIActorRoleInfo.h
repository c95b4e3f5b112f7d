#pragma once

#include "data/RewardRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
class UILabel;
class UIProgressBar;
class UISprite;
}

namespace game {

/// A part that heroes play, as a tab of a list of them.
struct UIActorRoleInfoSource {
    int32_t actorRoleType = 0;  // an ActorRoleType
};
/// Who of them a company has.
struct UIActorRoleInfoParam : UIParam {
    List<Ptr<ActorSchema>> myActors = Empty, totalActors = Empty;
};

class UIActorRoleInfo : public UIInfo<UIActorRoleInfoSource> {
    COMPONENT(UIActorRoleInfo, UIInfo<UIActorRoleInfoSource>)
protected:
    void OnRefresh() override;

private:
    Ref<UISprite> spriteRoleIcon;
    Ref<UILabel> labelName, labelCount;
    Ref<UIProgressBar> barCollectRate;
};
class UIActorRoleListElem : public UIActorRoleInfo {
    COMPONENT(UIActorRoleListElem, UIActorRoleInfo)
public:
    using UIActorRoleInfo::SetSourceOnly;
    UISource<UIActorRoleInfoSource>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        ResetTags();
        return UIActorRoleInfo::SetSourceOnly(source, param);
    }
};
class UIActorRoleList : public UIList<UIActorRoleListElem, UIActorRoleInfoSource> {
    COMPONENT(UIActorRoleList, UIList<UIActorRoleListElem, UIActorRoleInfoSource>)
};

}  // namespace game
