/*
 * Shows in a balloon at a figure whom its slot goes for, and whether it is selected. Create hangs
 * the balloon on the figure, over the head or just above the floor, and leaves it without a slot;
 * Set then supplies one and draws it. The slot is held by pointer, so when its tactics change,
 * Refresh is enough.
 */
#include "screens/team/SquadTacticsBalloonWidget.h"

#include "account/team/SquadDescTool.h"
#include "battle/rules/actor/Character.h"
#include "data/TeamRecords.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/team/UITargetTacticsList.h"
#include "ui/OptionalParts.h"
#include "ui/UIFollowTarget.h"
#include "ui/UILoader.h"

namespace game {

MEMBERS(SquadTacticsBalloonWidget, labelTargetTactics, sprTargetTactics, stateSelected, stateUnselected)
MAY_LACK(SquadTacticsBalloonWidget, labelTargetTactics)

SquadTacticsBalloonWidget* SquadTacticsBalloonWidget::Create(GameObject& parent, const Character& figure, SceneCamera* camera,
                                                             Place place) {
    const bool isOverhead = place == Place::Head;
    GameObject* made =
        UILoader::Instantiate(isOverhead ? "Ui/Prefab/Squad/SquadTacticsBalloonWidget2" : "Ui/Prefab/Squad/SquadTacticsBalloonWidget");
    // Without the prefab there is no balloon, so the caller has to expect null.
    if (!made) return nullptr;
    constexpr float OverTheFloor = 0.3f;  // heads stand close together in the last row
    UIFollowTarget& follow = UIFollowTarget::Attach(*made, parent, 0, isOverhead ? figure.Height() : OverTheFloor);
    follow.target = &const_cast<GameObject&>(figure.Object());
    follow.gameCamera = camera;
    return made->Get<SquadTacticsBalloonWidget>();
}

void SquadTacticsBalloonWidget::Set(Ptr<SquadSlotSchema> slot, bool selected) {
    _slotSchema = std::move(slot);
    _selected = selected;
    Refresh();
}

void SquadTacticsBalloonWidget::Refresh() {
    // Without a slot, text and sign keep what they had, and only the selection below is redrawn.
    if (labelTargetTactics && _slotSchema) labelTargetTactics->SetText(SquadDescTool::BuildSquadAITargetName(_slotSchema->aiTargetTactics));
    if (sprTargetTactics && _slotSchema) sprTargetTactics->SetSprite(UITargetTacticsListElem::SignOf(_slotSchema->aiTargetTactics));
    Show(stateSelected, _selected);
    Show(stateUnselected, !_selected);
}

}  // namespace game
