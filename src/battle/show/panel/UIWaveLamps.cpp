/*
 * Shows how many of a stage's lamps are lit. OnUpdate polls the stage and calls Show only on a
 * change; since the stored counts begin at -1, the first pass always draws, even without a stage.
 */
#include "battle/show/panel/UIWaveLamps.h"

#include "battle/rules/stage/Stage.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UIGrid.h"
#include "engine/ui/UILabel.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIWaveLamps, gridWaves, waveLamps, waveLights, labelWave)

void UIWaveLamps::OnStart() { OnUpdate(); }
void UIWaveLamps::OnUpdate() {
    const Stage* stage = Stage::Instance();
    const int lit = stage ? stage->LitLamps() : 0, count = stage ? stage->LampCount() : 0;
    if (lit != shownLit || count != shownCount) Show(lit, count);
}

void UIWaveLamps::Show(int lit, int count) {
    shownLit = lit;
    shownCount = count;
    // A single group needs no counting: label and lamps appear from two on.
    Write(labelWave, count > 1 ? Format(Localizer::LT("ui.battle.wave").View(), lit, count) : Empty);
    for (int i = 0; i < int(waveLamps.size()); ++i) waveLamps[size_t(i)]->SetActive(i < count && count > 1);
    for (int i = 0; i < int(waveLights.size()); ++i) waveLights[size_t(i)]->SetActive(i < lit);
    if (gridWaves) gridWaves->Reposition();
}

}  // namespace game
