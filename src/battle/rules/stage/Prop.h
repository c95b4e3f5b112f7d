#pragma once

#include "battle/rules/actor/IActor.h"

namespace game {

/// Scenery that takes part in a battle: a crate that breaks at a blow, a door that opens. Blows and shots meet it, nobody goes for it by
/// himself, and as long as it stands one walks around its collider.
class Prop : public IActor {
    COMPONENT(Prop, IActor)
public:
    enum class EventType : int32_t { OnCreate, OnHit, OnDestroy };
    enum class ActionType : int32_t { None, PlayEffect = 4, PlaySound };
    enum class InteriorType : int32_t { Wood, Stone, None };

    struct AnimationSound {
        String name, clipPath;  // of the animation, of the sound
        static const RecordType Type;
    };
    struct Action {
        EventType eventType = EventType::OnCreate;
        ActionType actionType = ActionType::None;
        String strParameter;  // the effect, or the sound
        static const RecordType Type;
    };

    String modelName;                                // its figure; empty: what stands below its object
    bool isBreakable = false;                        // what isn't counts as dead from the start
    InteriorType interiorType = InteriorType::Wood;  // what flies when it breaks
    List<AnimationSound> animationSounds = Empty;
    List<Action> actions = Empty;
    bool useDefaultTintColor = false;
    Color defaultTintColor;

    /// "Open" lets walkers through, "Close" no longer.
    void PlayAnimation(const String& clipName, float speed);
    void SetTintColor(Color color) { Tinted(color); }
    /// Once. The larger who strikes, and the greater the blow, the further it flies.
    void Break(const IActor* attacker, int32_t hitType);
    void Shatter(float force);

    bool IsDead() const override { return _breaked || !isBreakable; }
    Vec3 CenterPos() const override;
    void DestroyActor(float) override {}  // it belongs to its stage

    // ---- for whoever shows it ----
    Event<EventType> Happened;
    Event<const String&, float> Animated;  // the clip and its speed
    Event<Color> Tinted;
    Event<float> Broken;  // by what force

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    void StandInTheWay(bool stands);

    bool _breaked = false;
    uint32_t _obstacle = 0;  // on the ground; 0: none
};
const EnumType* EnumNames(const Prop::EventType*);
const EnumType* EnumNames(const Prop::ActionType*);
const EnumType* EnumNames(const Prop::InteriorType*);

}  // namespace game
