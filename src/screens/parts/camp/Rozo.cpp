/*
 * Lets a companion turn, change its animation and speak, by an interaction that is looked up by
 * name. DoInteraction is static and reaches the component through `instance`, which OnCreate sets.
 * Do starts the animation and the words at once, but only notes the target angle; OnUpdate makes
 * the turn over the following frames.
 */
#include "screens/parts/camp/Rozo.h"

#include <limits>

#include "account/team/RozoAndPetUtil.h"
#include "battle/show/speech/Speech.h"
#include "battle/show/speech/SpeechBalloon.h"
#include "battle/show/speech/SpeechConfig.h"
#include "engine/object/Members.h"
#include "engine/object/Tween.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "text/Localizer.h"

namespace game {

RECORD_IN(Rozo, InteractionConfig, name, angle, msgType, msg, state)
MEMBERS(Rozo, speechBallonHeightOffset, speechBallonStayDuration, angleTransitionTime, interactions)

void Rozo::OnCreate() {
    instance = this;
    // Its present angle is the first target, so it stands still until an interaction asks for
    // another.
    _targetAngle = Object().LocalAngles().y;
}

void Rozo::DoInteraction(const String& name) {
    if (!instance) return;
    // Empty entries are passed over, and the first of several with the same name wins.
    for (const auto& interaction : instance->interactions)
        if (interaction && interaction->name == name) return instance->Do(*interaction);
}

void Rozo::Do(const InteractionConfig& interaction) {
    // Without an actor below this object nothing happens at all, not even the turn.
    IActor* actor = Object().GetInChildren<IActor>();
    if (!actor) return;
    _targetAngle = interaction.angle;
    IAnimationSystem& animation = actor->AnimationSystem();
    const auto state = AnimationStateType(interaction.state);
    // A state that is already running is left alone.
    if (animation.CurState() != state) animation.ChangeState(state);
    if (!interaction.msg.empty()) Say(interaction);
}

void Rozo::Say(const InteractionConfig& interaction) {
    // With any other type, None included, nothing is said even if there is a message.
    if (interaction.msgType == int32_t(MsgType::Speech)) {
        SpeechManager::Instance().Show({.race = RozoAndPetUtil::RozoRaceType,
                                        .costume = RozoAndPetUtil::RozoCostumeType(),
                                        .localKey = interaction.msg,
                                        .waitForInput = true,
                                        .animationStateName = "camp2",
                                        .customActorName = "code.rozo.1"});
    } else if (interaction.msgType == int32_t(MsgType::Ballon)) {
        GameObject* head = Object().FindDeep("bone001 head");
        // Without a head bone the balloon follows the object itself. A stay of 0 or less is
        // replaced by one worked out from the localized text, not from its key.
        SpeechBalloonParam words;
        words.followTransform = head ? head : &Object();
        words.msg = interaction.msg;
        words.heightOffset = speechBallonHeightOffset;
        words.stayDuration = speechBallonStayDuration > 0 ? speechBallonStayDuration
                                                          : SpeechConfig::GetBalloonDurationInAdventure(Localizer::LT(interaction.msg));
        SpeechBalloonManager::Instance().Show(std::move(words));
    }
}

void Rozo::OnUpdate() {
    const float angle = Object().LocalAngles().y;
    if (angle == _targetAngle) return;
    const float turned = SmoothDampAngle(angle, _targetAngle, _angleVel, angleTransitionTime, std::numeric_limits<float>::infinity(),
                                         GetWorld().Clock().delta);
    // Smoothing only comes near its target, so the last 0.01 degrees are skipped: with target 90,
    // 89.995 becomes exactly 90. Only then does the comparison above hold and end the turn. The
    // other two angles are set to 0 on the way.
    Object().SetLocalAngles({0, std::abs(turned - _targetAngle) < 0.01f ? _targetAngle : turned, 0});
}

}  // namespace game
