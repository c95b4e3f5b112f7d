#include "battle/rules/actor/IActor.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/panel/UIBattleSubUi.h"
#include "engine/base/Math.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "ui/OptionalParts.h"

namespace game {

/// How long the player's hero has to stand in a door until it lets him through: `BattleSubUi::form` ms. Whoever falls there waits no more.
class UIArenaPortalState : public UIBattleSubUi {
    COMPONENT(UIArenaPortalState, UIBattleSubUi)
public:
    void Init(const BattleSubUi& panel) override {
        if (actor) actor->Events().Died.RemoveAllOf(this);
        actor = panel.about;
        timer = duration = float(panel.form) / 1000;
        if (actor) actor->Events().Died.Add(this, [](IActor&, IActor*) { Stage::Instance()->SubUiHidden("UIArenaPortalState"); });
        OnUpdate();
    }

protected:
    void OnUpdate() override {
        timer -= GetWorld().Clock().delta;
        const float gone = duration > 0 ? 1 - Clamp01(timer / duration) : 1;
        if (progress) progress->Set(gone);
        Write(labelProgress, Format("{0}%", int32_t(gone * 100)));
    }

private:
    Ref<UILabel> labelProgress;
    Ref<UIProgressBar> progress;
    Ref<IActor> actor;
    float timer = 0, duration = 0;  // seconds
};
MEMBERS(UIArenaPortalState, labelProgress, progress)

}  // namespace game
