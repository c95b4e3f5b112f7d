#include "battle/show/screen/BattleView.h"
#include "engine/object/GameObject.h"
#include "engine/object/Members.h"

namespace game {

/// Parts of the battle's interface that aren't there while this is switched on: a lesson brings them one after the other.
class HiddenButtons : public Component {
    COMPONENT(HiddenButtons, Component)
protected:
    void OnUpdate() override { Show(false); }
    void OnDisable() override { Show(true); }

private:
    void Show(bool on) {
        const BattleView* view = BattleView::Instance();
        if (!view || view->Object().IsDying()) return;
        for (const String& name : names)
            if (GameObject* part = view->Object().FindDeep(name); part && part->ActiveSelf() != on) part->SetActive(on);
    }

    List<String> names = Empty;
};
MEMBERS(HiddenButtons, names)

}  // namespace game
