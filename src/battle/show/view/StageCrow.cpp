#include "battle/show/screen/BattleView.h"
#include "battle/show/view/LookArg.h"
#include "core/MersenneTwister.h"
#include "engine/json/Json.h"
#include "engine/model/Animator.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/RecordJson.h"
#include "sound/SoundManager.h"

namespace game {

/// Of clips that were made for fighters, things only have the sounds.
class NonActorAnimationEventListener : public Component, public AnimationListener {
    COMPONENT(NonActorAnimationEventListener, Component)
public:
    void OnAnimationEvent(const AnimationEvent& event) override {
        if (event.function != "playSound" || !BattleView::Instance()) return;  // under the battle's report nobody sees who flaps there
        const Ptr<const Json> members = Json::Parse(event.text.substr(event.text.find('@') + 1));
        if (!members) return;
        ActionArg::PlaySound sound;
        ReadJson(*members, ActionArg::PlaySound::Type, &sound);
        if (sound.clips.empty()) return;
        const auto& clip = sound.clips[size_t(MersenneTwister::Range(0, int32_t(sound.clips.size()) - 1))];
        if (clip.name.empty() || MersenneTwister::Range(0, 99) > clip.rate) return;
        if (clip.use2D) SoundManager::Instance().Play2D(clip.name, clip.loop);
        else SoundManager::Instance().Play3D(clip.name, Object().Position(), clip.loop);
    }
};
MEMBERS(NonActorAnimationEventListener)

/// It sits there and minds nobody. Now and then it pecks at something, or flies up for no reason.
class StageCrow : public Component {
    COMPONENT(StageCrow, Component)
public:
    bool isOnGround = false;

protected:
    void OnEnable() override {
        Object().GetOrAdd<NonActorAnimationEventListener>();
        Animator* animator = Object().Get<Animator>();
        if (!animator) return;
        animator->Play("stay1", MersenneTwister::Instance().NextFloat());  // no two of a flock do the same
        GetWorld().Start(*this, Idle());
    }

private:
    Routine Idle() {
        constexpr float Least = 4, OnGround = 6, AboveIt = 11;
        while (true) {
            co_await Seconds(Least + MersenneTwister::Instance().NextFloat() * (isOnGround ? OnGround : AboveIt));
            Animator* animator = Object().Get<Animator>();
            const ModelState* state = animator ? animator->Player().Current() : nullptr;
            if (!state || state->name == "die1") co_return;
            animator->CrossFade(isOnGround ? "action2" : "action1");
        }
    }
};
MEMBERS(StageCrow, isOnGround)

}  // namespace game
