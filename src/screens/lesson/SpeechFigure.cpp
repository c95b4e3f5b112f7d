/*
 * Puts a speaker's live model into a viewer and frames it for the speech. The hook at the end of
 * the file takes a speech sheet, finds the figure in it and hands over the parameters. The figure
 * picks a framing row, adapts it to its own place, and has the static Show load and pose the model
 * before face and side kicks are set.
 */
#include "screens/lesson/SpeechFigure.h"

#include "battle/rules/actor/Character.h"
#include "battle/show/speech/Speech.h"
#include "data/tables/SceneTables.h"
#include "engine/base/Hook.h"
#include "engine/object/Members.h"
#include "showcase/UIModelViewer.h"

namespace game {

MEMBERS(SpeechFigure, modelViewer, closer, higher)

void SpeechFigure::Show(const SpeechParam& param) {
    if (!modelViewer) return;
    const SpeechModelTableBase& table = param.type == SpeechType::ModelMini
                                            ? static_cast<const SpeechModelTableBase&>(SpeechModelMiniTable::Instance())
                                            : SpeechModelTable::Instance();
    // Kept as a reference, since the test below compares its address with that of the default row;
    // only the copy is changed.
    const SpeechModelAnimationConfig& row = table.GetAnimationConfig(param.race, param.animationStateName.View());
    SpeechModelAnimationConfig framing = row;
    framing.distance /= closer;
    framing.height *= higher;
    Show(*modelViewer, framing, param.race, param.costume, param.animationStateName);
    if (&row == &table.GetDefaultAnimationConfig()) {  // made for heroes: a king's face is higher up
        constexpr float HeroTall = 1.6f;
        // Needs the model that Show has just set. A body 2.0 high gives 2.0 / 1.6 = 1.25, while
        // anything up to 1.6 stays at 1.
        const float taller = std::max(1.0f, modelViewer->BodyHeight() / HeroTall);
        framing.distance *= taller;
        framing.height *= taller;
        modelViewer->SetSpeechModelAnimationConfig(framing);
    }
    modelViewer->ChangeCharacterFacial(param.facialName);
    modelViewer->ShowSideKicks(param.type != SpeechType::ModelNoSideKick);
}

void SpeechFigure::Show(UIModelViewer& viewer, const SpeechModelAnimationConfig& framing, int32_t race, int32_t costume,
                        const String& pose) {
    viewer.SetSpeechModelAnimationConfig(framing);
    // Only another race or a missing character reloads the model; a new costume alone doesn't.
    if (viewer.GetActorRaceType() != race || !viewer.GetCharacter()) viewer.SetActorRaceType(race, costume).Refresh();
    const Character* shown = viewer.GetCharacter();
    // A character without "nstay1" rests in "stay1"; other poses are passed on unchecked.
    const bool canRest = !shown || shown->HasState(AnimationStateType::NStay1);
    viewer.ChangeCharacterState(pose == "nstay1" && !canRest ? String("stay1") : pose);
}

namespace {

const Fills joined([] {
    SpeechContext::showSpeaker = [](GameObject& sheet, const SpeechParam& param) {
        SpeechFigure* figure = sheet.GetInChildren<SpeechFigure>();
        if (figure) figure->Show(param);
        return figure != nullptr;
    };
});

}  // namespace
}  // namespace game
