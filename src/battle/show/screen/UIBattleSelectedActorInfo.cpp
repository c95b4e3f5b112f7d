/*
 * Fills a card with one fighter's figures and places it away from him, with a pointer at the
 * height of his chest. Show writes texts and bars, activates the object and then has StandBeside
 * choose the place; Close only hides it. The figures and the place are those of the moment of the
 * call, so a fighter who moves or is hurt needs another Show.
 */
#include "battle/show/screen/UIBattleSelectedActorInfo.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/team/GameOptionManager.h"
#include "battle/show/hud/HudRoot.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/StageRecords.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIBattleSelectedActorInfo, labelName, labelLevel, labelHp, labelMp, labelTagName, labelAttack, labelPhyDef, labelMagDef,
        labelBattlePower, sliderHp, sliderMp, texTagIcon, rootContent, pointerLeft, pointerRight)

void UIBattleSelectedActorInfo::Show(IActor& target) {
    const ActorParameter& numbers = target.Parameter();
    const auto write = [](const Ref<UILabel>& label, const String& text) { Write(label, text); };
    // The cast cuts the fraction off instead of rounding: 99.9 shows as 99, and a fighter with 0.5
    // left reads 0.
    const auto number = [](double value) { return Format("{0:N0}", int64_t(value)); };
    if (labelName) labelName->SetPlainText(ActorDescTool::GetActorName(numbers.RaceType()));
    write(labelLevel, Format(Localizer::LT("ui.report.level").View(), numbers.Level()));
    const auto share = [&](double value, double whole) {
        return number(value) + " [5f4c40]" + Format(Localizer::LT("ui.battle.of").View(), number(whole)) + "[-]";
    };
    write(labelHp, share(target.CurHp(), target.MaxHp()));
    write(labelMp, share(target.CurMp(), target.MaxMp()));
    if (sliderHp) sliderHp->Set(target.CurHpRatio());
    if (sliderMp) sliderMp->Set(target.CurMpRatio());

    // Only companies who fight each other feel elements.
    const char* sign = numbers.DoesApplyStrongWeakTagDamage() ? ActorDescTool::GetElementSpriteName(numbers.RaceTag()) : nullptr;
    // Without a sign the text is emptied and the icon hidden, or the element of the fighter shown
    // before would stay on the card.
    write(labelTagName, sign ? ActorDescTool::BuildRaceAttrTag(numbers.RaceTag()) : Empty);
    if (texTagIcon) {
        texTagIcon->Object().SetActive(sign != nullptr);
        if (sign) texTagIcon->SetSprite(sign);
    }
    if (const BattleBalanceData* formulas = BalanceManager::GetBattleBalanceData()) {
        write(labelAttack, number(formulas->CalcAttack(numbers, numbers.DamageType(), false, true, false, 0, nullptr)));
        write(labelPhyDef, number(formulas->CalcDefense(numbers, int32_t(DamageType::Physical), false, true)));
        write(labelMagDef, number(formulas->CalcDefense(numbers, int32_t(DamageType::Magic), false, true)));
        write(labelBattlePower, number(formulas->CalcActorBattlePower(numbers, true)));
    }
    Object().SetActive(true);
    StandBeside(target);
}
void UIBattleSelectedActorInfo::Close() { Object().SetActive(false); }

/// At the left, unless he stands there himself; then beside the live record, where the player has one. The pointer is as high as his chest,
/// as far as the card reaches.
void UIBattleSelectedActorInfo::StandBeside(const IActor& target) {
    const HudRoot* hud = HudRoot::Instance();
    if (!hud || !rootContent) return;
    constexpr float FarSide = 820, BesideRecord = 590, LeftPart = 0.4f, Reach = 170, Chest = 0.6f, Middle = 0.46f, Height = 720;
    const Vec2 at = hud->Sight().Share(target.Position() + Vec3{0, target.Height() * Chest, 0});
    // A fighter at x 0.3 counts as standing at the left, so the card goes to the other side, at
    // 590 with the live record and 820 without; at x 0.4 or more it stays at 0.
    const bool atRight = at.x < LeftPart;
    const bool hasRecord = GameOptionManager::Instance().RealtimeBattleStatMode() != RealtimeBattleStatModeType::None;
    rootContent->SetLocalPosition({!atRight ? 0.0f : hasRecord ? BesideRecord : FarSide, 0, 0});
    // The pointers are opposite to the card: when it stands at the right, the left one shows,
    // since he is on that side.
    for (const auto& [pointer, shown] : {std::pair{pointerLeft, atRight}, std::pair{pointerRight, !atRight}}) {
        if (!pointer) continue;
        pointer->SetActive(shown);
        const Vec3 place = pointer->LocalPosition();
        // Only the height changes. A chest at y 0.36 gives (0.46 - 0.36) * 720 = 72 units; one at
        // 0.1 would give 259 and is held at 170.
        pointer->SetLocalPosition({place.x, std::clamp((Middle - at.y) * Height, -Reach, Reach), place.z});
    }
}

}  // namespace game
