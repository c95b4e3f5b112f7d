/*
 * Writes the mode's play time into a label as minutes and seconds, and only when the whole second
 * has changed.
 */
#include "battle/rules/stage/Stage.h"
#include "battle/show/panel/UIBattleSubUi.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"

namespace game {

/// How long the battle has lasted.
class UIBattleElapsedTime : public UIBattleSubUi {
    COMPONENT(UIBattleElapsedTime, UIBattleSubUi)
public:
    bool IsCourse() const override { return true; }

protected:
    void OnUpdate() override {
        const int second = int(Stage::CurrentMode().PlayTime());
        if (!labelElapsedTime || second == shown) return;
        shown = second;
        // Minutes don't turn into hours: 3725 seconds read 62:05.
        labelElapsedTime->SetText(Format("{0}:{1:00}", second / 60, second % 60));
    }

private:
    Ref<UILabel> labelElapsedTime;
    // Differs from second 0, so that 0:00 is written too.
    int shown = -1;
};
MEMBERS(UIBattleElapsedTime, labelElapsedTime)

}  // namespace game
