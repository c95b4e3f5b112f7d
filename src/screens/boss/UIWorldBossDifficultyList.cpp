/*
 * Draws the rows from which a boss difficulty is picked: the name goes through the label
 * formatters, the look through a switcher, and the list moves the mark of selection from row to
 * row.
 */
#include "screens/boss/UIWorldBossDifficultyList.h"

#include "account/modes/ArenaDescTool.h"
#include "data/ArenaRecords.h"
#include "engine/object/Members.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIWorldBossDifficultyListElem, labelFormatters, switchers, switcherBySelected, switcherByDifficulty)
MEMBERS(UIWorldBossDifficultyList)

void UIWorldBossDifficultyListElem::OnRefresh() {
    if (!Source()) return;
    AnswerLayout([this](LabelFormatterValueType value) -> FormatValue {
        if (value == LabelFormatterValueType::None) return String();
        return ArenaDescTool::GetWorldBossDifficultyTypeName(Source()->Type());
    }, [](LabelFormatterConditionType) { return true; });
    // The switcher goes by text, so type 2 becomes the key "2".
    if (switcherByDifficulty) switcherByDifficulty->Switch(Format("{0}", Source()->Type()));
}

void UIWorldBossDifficultyList::OnSelected(UIWorldBossDifficultyListElem& elem) { Switch(elem.switcherBySelected, true); }
void UIWorldBossDifficultyList::OnUnselected(UIWorldBossDifficultyListElem& elem) { Switch(elem.switcherBySelected, false); }

}  // namespace game
