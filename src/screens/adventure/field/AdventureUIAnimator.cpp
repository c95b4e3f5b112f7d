/*
 * Plays a list of small effects on screen parts and tells the caller when the last one is over.
 * PlayFx ends the former play, puts the targets at their first values, then starts each varying at
 * its own time: Vary tweens a position or an alpha, PlaySequence hangs an effect below the first
 * target. Both report to a shared Play, whose count of pending varyings decides when the callback
 * goes out. The number in _session tells the play that counts from an older one, whose tweens run
 * on without touching the targets.
 */
#include "screens/adventure/field/AdventureUIAnimator.h"

#include <algorithm>

#include "battle/show/effect/EffectSequence.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/ui/UIWidget.h"

namespace game {

RECORD_ENUM_NAMED(AdventureUIAnimator::FxMethod, "FxMethod", None, Custom, MoveX, MoveY, Alpha, PlaySequence)
RECORD_IN(AdventureUIAnimator, FxVarying, method, targets, enabled, value1, value2, tween, curve, startTime, duration, fxSequence)
RECORD_IN(AdventureUIAnimator, FxPlaySet, name, varyings)
MEMBERS(AdventureUIAnimator, playFxSets)

Ptr<AdventureUIAnimator::FxPlaySet> AdventureUIAnimator::PlaySets_Find(const PlaySets& playSets, const String& name) {
    const auto found = std::ranges::find(playSets, name, [](const auto& set) { return set->name; });
    return found == playSets.end() ? nullptr : *found;
}
// The first in the order of the varyings, not of the wanted methods; a disabled one is found as
// well.
Ptr<AdventureUIAnimator::FxVarying> AdventureUIAnimator::Varyings_FindMethod(const Varyings& varyings,
                                                                             const List<FxMethod>& findingMethods) {
    const auto found = std::ranges::find_if(varyings, [&](const auto& varying) { return findingMethods.Contains(varying->method); });
    return found == varyings.end() ? nullptr : *found;
}
Ptr<AdventureUIAnimator::FxVarying> AdventureUIAnimator::PlaySets_FindMethod(const PlaySets& playSets,
                                                                             const List<FxMethod>& findingMethods) {
    for (const auto& set : playSets)
        if (const auto found = Varyings_FindMethod(set->varyings, findingMethods)) return found;
    return nullptr;
}

void AdventureUIAnimator::StopFx() {
    // Waiting starts and running tweens are not cancelled here: they compare their own number with
    // this one and then merely count themselves off.
    ++_session;
    RemoveSequences();
}
void AdventureUIAnimator::RemoveSequences() {
    // The list is emptied before the first Destroy. A sequence whose time ran out earlier may
    // still have its Ref in it, hence the test.
    for (const auto& sequence : std::exchange(_playingFxSequences, {}))
        if (sequence) sequence->Destroy();
}

void AdventureUIAnimator::PlayFx(const Varyings& varyings, Func<void()> callback) {
    StopFx();
    const auto play = std::make_shared<Play>(Play{++_session, 0, std::move(callback)});
    Varyings wanted = varyings;
    std::erase_if(wanted, [](const auto& varying) { return !varying->enabled || varying->method == FxMethod::None; });
    // Counted before anything starts, because Start may complete at once: a Custom varying, first
    // of three, brings 3 down to 2, and the callback still waits for the other two.
    play->pending = int(wanted.size());
    for (const auto& varying : wanted) Prepare(*varying);
    for (const auto& varying : wanted) {
        if (varying->startTime <= 0) Start(varying, play);
        else GetWorld().GetTweens().After(this, varying->startTime, [this, varying, play] { Start(varying, play); });
    }
}

static Vec3 Aside(AdventureUIAnimator::FxMethod method, float units) {
    return method == AdventureUIAnimator::FxMethod::MoveX ? Vec3{units, 0, 0} : Vec3{0, units, 0};
}
static void Set(const AdventureUIAnimator::FxVarying& varying, float value) {
    for (size_t i = 0; i < varying.targets.size(); ++i) {
        GameObject* target = varying.targets[i].Get();
        if (!target) continue;
        const Vec3 base = varying.baseValues[i];
        // A move is added to the base, an alpha multiplies it: base x 100 with value -30 stands at
        // 70, base alpha 0.8 with value 0.5 shows 0.4.
        if (varying.method != AdventureUIAnimator::FxMethod::Alpha) target->SetLocalPosition(base + Aside(varying.method, value));
        else if (UIWidget* widget = target->Get<UIWidget>()) widget->SetAlpha(value * base.x);
    }
}

/// All stand where they begin, whatever waits for its time.
void AdventureUIAnimator::Prepare(FxVarying& varying) {
    if (varying.method == FxMethod::Custom || varying.method == FxMethod::PlaySequence) return;
    varying.baseValues = Empty;
    for (const auto& target : varying.targets) {
        const UIWidget* widget = target ? target->Get<UIWidget>() : nullptr;
        const float alpha = widget ? widget->Alpha() : 0;
        // A missing target gets a zero entry, so that baseValues[i] goes on belonging to
        // targets[i].
        varying.baseValues.push_back(!target                             ? Vec3()
                                     : varying.method == FxMethod::Alpha ? Vec3{alpha, alpha, alpha}
                                                                         : target->LocalPosition());
    }
    Set(varying, varying.value1);
}

void AdventureUIAnimator::Start(const Ptr<FxVarying>& varying, const std::shared_ptr<Play>& play) {
    // An outdated play, a sleeping object and Custom have nothing to show, yet they must count
    // themselves off, or the callback would wait forever.
    if (play->session != _session || !Object().IsActive() || varying->method == FxMethod::Custom) play->Complete();
    else if (varying->method == FxMethod::PlaySequence) PlaySequence(*varying, play);
    else Vary(varying, play);
}

void AdventureUIAnimator::Vary(const Ptr<FxVarying>& varying, const std::shared_ptr<Play>& play) {
    TweenOptions options;
    options.seconds = varying->duration;
    options.ease = varying->tween;
    options.done = [play] { play->Complete(); };
    GetWorld().GetTweens().Run(this, 0, 1, options, [this, varying, play](float time) {
        // The tween runs from 0 to 1 and the curve may bend that once more. From -200 to 0 without
        // a curve, a time of 0.25 gives -150.
        const float share = varying->curve ? varying->curve->At(time) : time;
        if (play->session == _session) Set(*varying, varying->value1 + share * (varying->value2 - varying->value1));
    });
}

void AdventureUIAnimator::PlaySequence(const FxVarying& varying, const std::shared_ptr<Play>& play) {
    GameObject* target = varying.targets.empty() ? nullptr : varying.targets.front().Get();
    const Ptr<const Template> sequence = varying.fxSequence.Get();
    if (!target || !sequence) return play->Complete();
    GameObject& shown = sequence->Instantiate(GetWorld(), target);
    if (EffectSequenceBase* parts = shown.Get<EffectSequenceBase>()) {  // whatever it does by itself
        parts->ResetSequence();
        parts->PlaySequence();
    }
    _playingFxSequences.push_back(&shown);
    // The varying's duration decides how long the sequence stays, not the sequence itself. StopFx
    // or OnDisable may have destroyed it by then.
    GetWorld().GetTweens().After(this, varying.duration, [play, kept = Ref<GameObject>(&shown)] {
        if (kept) kept->Destroy();
        play->Complete();
    });
}

}  // namespace game
