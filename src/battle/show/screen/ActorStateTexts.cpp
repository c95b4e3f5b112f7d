/*
 * Keeps a debug label over the actors of ActorManager while the option is on. Each late update
 * first drops stale entries, then adds labels for actors without one, then rewrites every text.
 * The order matters: the last loop dereferences actor and label unchecked, which holds only
 * because the first step has removed entries that lost either.
 */
#include "battle/show/screen/ActorStateTexts.h"

#include <algorithm>

#include "account/team/GameOptionManager.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/mind/BehaviorTree.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "ui/UIFollowTarget.h"
#include "ui/UILoader.h"

namespace game {

MEMBERS(ActorStateTexts)

static String StateOf(const IActor& actor) {
    const auto name = [](AnimationStateType state) { return EnumNames(&state)->NameOf(int32_t(state)); };
    const IAnimationSystem& body = actor.AnimationSystem();
    const BehaviorTree* mind = actor.AISystem().BehaviorTree();
    // Without a behavior tree the part after the colon stays empty, as in "[7] Stay1,Attack1: ".
    return Format("[{0}] {1},{2}: {3}", actor.NetId, name(body.CurState()), name(body.NextState()), mind ? mind->Doing() : "");
}

void ActorStateTexts::OnLateUpdate() {
    const bool isOn = GameOptionManager::Instance().ShowActorState();
    // The predicate also destroys the label's object, since erasing the entry drops only the
    // reference. With the option off every entry goes.
    std::erase_if(texts, [isOn](const Text& text) {
        if (isOn && text.actor && !text.actor->IsDying() && text.label) return false;
        if (text.label) text.label->Object().Destroy();
        return true;
    });
    if (!isOn) return;
    for (const Ref<IActor>& actor : ActorManager::Instance().Actors())
        if (actor && std::ranges::none_of(texts, [&](const Text& text) { return text.actor == actor; })) Add(*actor);
    for (const Text& text : texts) text.label->SetText(StateOf(*text.actor));
}

void ActorStateTexts::Add(IActor& actor) {
    GameObject* object = UILoader::Instantiate("ui/prefab/ActorState");
    UILabel* label = object ? object->GetInChildren<UILabel>() : nullptr;
    if (!label) return;
    // The label floats 0.3 above the actor's own height, so tall and short actors both keep it
    // clear of the head.
    UIFollowTarget::Attach(*object, Object(), 0, actor.Height() + 0.3f).target = &actor.Object();
    texts.push_back({&actor, label});
}

}  // namespace game
