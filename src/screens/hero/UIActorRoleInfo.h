#pragma once

#include "data/RewardRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
class UILabel;
class UIProgressBar;
class UISprite;
class UITexture;
}  // namespace engine

namespace game {

class UIModelViewer;

/// Heroes of one part: how many of them travel along.
struct UIActorRoleInfoSource {
    int32_t actorRoleType = 0;
    List<Ptr<ActorSchema>> actors;  // all there are, the company's first; without an id: somebody else's
    int32_t owned = 0;
};
class UIActorRoleListElem : public UIInfo<UIActorRoleInfoSource> {
    COMPONENT(UIActorRoleListElem, UIInfo<UIActorRoleInfoSource>)
public:
    /// He steps out of his picture.
    void ShowModelViewer() { ShowAlive(true); }
    void HideModelViewer() { ShowAlive(false); }

protected:
    void OnRefresh() override;

private:
    Ref<UISprite> sprIcon;
    void ShowAlive(bool isAlive);

    Ref<UITexture> texActorPortrait;  // of the first of them
    Ref<UIModelViewer> modelViewer;   // the same one
    Ref<UILabel> labelName, labelCount;
    Ref<UIProgressBar> barCollectRate;
};

/// One below the other. Where it is animated, the chosen one grows and the others make room.
class UIActorRoleList : public UIList<UIActorRoleListElem, UIActorRoleInfoSource> {
    COMPONENT(UIActorRoleList, UIList<UIActorRoleListElem, UIActorRoleInfoSource>)
protected:
    void OnSelected(UIActorRoleListElem& element) override {
        moves = 1;
        element.ShowModelViewer();
    }
    void OnUnselected(UIActorRoleListElem& element) override { element.HideModelViewer(); }
    void OnRenewed() override;
    void OnUpdate() override;

private:
    void Arrange(bool atOnce);

    bool useAnimation = false;
    float spacing = 10, spacingSelectedTop = 0;
    float refHeight = 64;  // of an element in its own size
    float selectedScale = 1.15f, unselectedScale = 1;
    float smoothSpeed = 0.08f;  // seconds

    struct Motion {
        Vec3 place, scale;  // how fast both change
    };
    std::vector<Motion> motions;
    float top = 0;
    float moves = 0;  // seconds until all stand still
};

}  // namespace game
