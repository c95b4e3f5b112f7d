/*
 * Writes a power value into a label and, when it is below the advised one, adds an exclamation
 * mark and a colour suited to the label's own.
 */
#include "screens/team/ShownPower.h"

#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "data/tables/ColorTable.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "text/Localizer.h"

namespace game {

void ShownPower::Write(const Ref<UILabel>& label, int32_t own, int32_t advised) { Write(label, own, advised, "{0:N0}"); }
void ShownPower::Write(const Ref<UILabel>& label, int32_t own, int32_t advised, const String& words) {
    if (!label) return;
    const String power = Format(words, own);
    // Equal power is enough and stays plain.
    if (own >= advised) return label->SetText(power);
    // The red of paper would drown at night, where letters are bright.
    const Color usual = label->GetColor();
    // The sum runs from 0 for black to 3 for white: a grey of 0.7 gives 2.1 and is bright, one of
    // 0.5 gives 1.5 and is not.
    const bool isBright = usual.r + usual.g + usual.b > 1.8f;
    label->SetText(isBright ? Format(Localizer::ResolveColors("[$UI_Etc_2]{0}![-]"), power)
                            : ColorTable::MakeColorString(Format("{0}!", power), ColorType::ItemNotEnoughQuantity));
}

void ShownPower::WriteSquad(const Ref<UILabel>& label, int32_t squadIdx, int32_t advised) {
    Write(label, Team().CalcSquadBattlePower(squadIdx), advised, Localizer::LT("ui.power.squad"));
}

}  // namespace game
