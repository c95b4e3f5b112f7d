/*
 * Drives the changing looks and the long press of a skill button: stacks, gradation, ready flash,
 * glow, and the words about a skill that is held down. OnUpdate works these out from the skill's
 * present state, while remembered values such as _lastStackCount and _showsLoop keep texts and
 * effects from being set again without a change. Set resets them and ends a reading in progress. A
 * press goes through Hold, which notes the time, and Read, which switches the cancel flag, the
 * time scale and the words together.
 */
#include <cmath>

#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/skill/MoveCmd.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/screen/SkillButtons.h"
#include "battle/show/screen/UISkillWords.h"
#include "core/TimeController.h"
#include "data/tables/LookTables.h"
#include "engine/effects/GrowingShape.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "showcase/UIEffectUtil.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIControlActorSkillControllerBase, rootStackCount, rootStackSector, gradationRoot, effectRoot, labelStackCount, sliderStackSector,
        lineStackSectors, sliderGradation)
MAY_LACK(UIControlActorSkillControllerBase, rootStackCount, rootStackSector, gradationRoot, effectRoot, labelStackCount, sliderStackSector,
         lineStackSectors, sliderGradation)

namespace {

// Names under which the two effects hang below effectRoot, so that each can be switched off by
// itself.
constexpr const char *Ready = "Ready", *Loop = "Loop";

/// Each skill may have colours of its own: of the light, and of the ring around it.
void Colour(GameObject& root, int32_t skillType) {
    const SkillButtonEffectColorConfig* colors = SkillButtonEffectColorTable::Instance().GetColor(skillType);
    if (!colors) return;
    std::vector<GrowingShape*> shapes;
    root.GetAllInChildren(shapes, true);
    for (GrowingShape* shape : shapes) {
        const Color& own = shape->shape == EffectShape::Ring ? colors->outlineColor : colors->flowColor;
        // Only red, green and blue are replaced. Start and end keep their own alpha, so a shape
        // fades as it did before.
        for (Color* color : {&shape->color, &shape->endColor}) *color = {own.r, own.g, own.b, color->a};
    }
}

}  // namespace

void UIControlActorSkillControllerBase::Set(game::Skill* skill) {
    // Comes before the skill is exchanged: a reading of the old one would otherwise leave time
    // standing and the cancel flag set.
    Hold(false);
    UISkillControllerBase::Set(skill);
    // One that has to gather first flashes once it has; any other only after its next rest.
    _showReadyEffect = skill && skill->Data().requireStackType != 0 && !skill->CanUse();
    _readyStep = skill ? skill->NextAnimation() : AnimationStateType::None;
    // Differs even from a count of 0, so the label is written on the next update.
    _lastStackCount = -1;
    _showsLoop = false;
    if (effectRoot)
        for (const char* name : {Ready, Loop}) UIEffectUtil::DisableUIEffectTexture(*effectRoot, name);
}

bool UIControlActorSkillControllerBase::Cancel() {
    const game::Skill* skill = Skill();
    if (!skill || !skill->IsCancelable()) return false;
    Body()->Exec(&CancelActionCmd::Create(*Body(), skill->NextAnimation(), false));
    return true;
}

void UIControlActorSkillControllerBase::OnUpdate() {
    UISkillControllerBase::OnUpdate();
    const game::Skill* skill = Skill();
    if (!skill) return Hold(false);  // he has gone, and nobody reads what he could do
    UpdateStacks(*skill);
    UpdateEffects(*skill);
    constexpr double Moment = 0.8;  // seconds; whoever knows the skill has aimed by then
    if (_heldSince < 0) return;
    if (IsPushed()) return Hold(false);
    // Unscaled time, as the reading itself may bring the scaled clock to a stop.
    const game::Skill* meant = GetWorld().Clock().unscaledTime - _heldSince > Moment ? Meant() : nullptr;
    if (!meant) return;
    // Reached again in each frame while the hold lasts. Read ignores the repeats; Show gets
    // whatever is meant by now.
    Read(true);
    UISkillWords::Show(*meant);
}

void UIControlActorSkillControllerBase::Hold(bool pressed) {
    Read(false);
    _heldSince = pressed ? GetWorld().Clock().unscaledTime : -1;
}

void UIControlActorSkillControllerBase::Read(bool reads) {
    // Only a change gets past this line, so a Hold(false) without a reading touches neither the
    // time scale nor the words.
    if (std::exchange(_reads, reads) == reads) return;
    if (PlayerController::HasInstance()) PlayerController::Instance().ForceCancelSkill = reads;
    // Time stands only where the mode can be paused and BattleManualUpdator isn't activating.
    // Elsewhere the words appear while the battle runs on at full speed.
    const bool stands = reads && Stage::CurrentMode().Pausable() && !BattleManualUpdator::IsActivating();
    TimeController::Instance().SetTimeScaleFor(*this, TimeLayerType::System, stands ? 0.0f : 1.0f);
    if (!reads) UISkillWords::Leave();
}

void UIControlActorSkillControllerBase::UpdateStacks(const game::Skill& skill) {
    const SkillData& data = skill.Data();
    const bool lives = !Body()->IsDead();
    // Type 0 stands for no stack at all and counts as nothing gathered.
    const auto gathered = [this](int32_t type) { return type ? Body()->Parameter().GetStackCount(ActorStackType(type)) : 0; };
    const int32_t count = gathered(data.showStackCount);
    Show(rootStackCount, lives && count > 0);
    if (labelStackCount && std::exchange(_lastStackCount, count) != count) labelStackCount->SetText(String(std::to_string(count)));

    const int32_t needed = data.requireStackCount, has = gathered(data.requireStackType);
    const bool gathers = lives && data.requireStackType && has < needed && CanActivate(false);
    Show(rootStackSector, gathers);
    if (gathers && sliderStackSector) {
        // The shade covers what is still lacking: with 5 needed and 2 there it fills 0.6, and 3 go
        // to ShowStackLines. The test for has < needed above also keeps a needed of 0 out of this
        // division, as long as has isn't negative.
        sliderStackSector->SetFillAmount(1 - float(has) / float(needed));
        ShowStackLines(needed, needed - has);
    }

    const float left = lives ? skill.GradationTimeLeft() : 0;
    Show(gradationRoot, left > 0);
    if (sliderGradation) sliderGradation->SetFillAmount(left);
}

/// Across the shade, each as long as the round button is wide there.
void UIControlActorSkillControllerBase::ShowStackLines(int32_t needed, int32_t missing) {
    const float radius = float(sliderStackSector->Width()) / 2;
    const Vec3 middle = sliderStackSector->Object().LocalPosition();
    for (int32_t i = 0; i < int32_t(lineStackSectors.size()); ++i) {
        UISprite& line = *lineStackSectors[size_t(i)];
        const int32_t below = i + 1;
        const bool shown = below < needed && below <= missing;
        line.Object().SetActive(shown);
        if (!shown) continue;
        const float up = radius * (2 * float(below) / float(needed) - 1);
        line.SetWidth(int(2 * std::sqrt(radius * radius - up * up)));
        line.Object().SetLocalPosition({middle.x, middle.y + up, middle.z});
    }
}

/// It flashes when it gets ready, and glows on as long as a combo waits or what it has gathered is there to be spent; or while somebody who
/// isn't led is using it.
void UIControlActorSkillControllerBase::UpdateEffects(const game::Skill& skill) {
    if (!effectRoot) return;
    constexpr float Flash = 0.6f;
    // Counts down unscaled, so a flash ends even while the game's time stands.
    if (_flashes > 0 && (_flashes -= GetWorld().Clock().unscaledDelta) <= 0) UIEffectUtil::DisableUIEffectTexture(*effectRoot, Ready);
    const bool ready = CanActivate(), combo = skill.IsGradatingCombo(), gathers = skill.Data().requireStackType != 0;
    // The exchange stands first so that the new step is stored whether or not the skill can be
    // used. Another next step, or a time of not being usable, arms the flash again.
    if (std::exchange(_readyStep, skill.NextAnimation()) != skill.NextAnimation() || !skill.CanUse()) _showReadyEffect = true;
    // ready is tested first: as long as it is false the exchange doesn't run, and the flash stays
    // armed.
    if (ready && std::exchange(_showReadyEffect, false)) {
        UIEffectUtil::AttachUIEffectTexture(combo     ? "Effect/Ui/SkillComboReady"
                                            : gathers ? "Effect/Ui/SkillStackReady"
                                                      : "Effect/Ui/SkillReady",
                                            *effectRoot, Ready);
        Colour(*effectRoot, skill.Type());
        _flashes = Flash;
    }
    // Categories are compared and not states, so a later animation of the same category still
    // counts as using this skill.
    const bool usesItHimself =
        Body() != PlayerController::Instance().ControlActor() && !Body()->IsDead() &&
        AnimationStateUtility::Category(Body()->AnimationSystem().CurState()) == AnimationStateUtility::Category(skill.FirstAnimation());
    const bool loops = Waits() || usesItHimself || (ready && (combo || gathers));
    if (loops == std::exchange(_showsLoop, loops)) return;
    if (!loops) return UIEffectUtil::DisableUIEffectTexture(*effectRoot, Loop);
    UIEffectUtil::AttachUIEffectTexture("Effect/Ui/SkillLoop", *effectRoot, Loop);
    Colour(*effectRoot, skill.Type());
}

}  // namespace game
