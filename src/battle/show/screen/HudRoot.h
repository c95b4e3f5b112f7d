#pragma once

#include "battle/rules/actor/IActor.h"

namespace engine {
class UILabel;
class UIProgressBar;
class UITexture;
}  // namespace engine

namespace game {

/// Keeps an object of the interface over a place in the world.
class UIFollowWorld : public Component {
    COMPONENT(UIFollowWorld, Component)
public:
    Ref<GameObject> target;
    Vec3 place;  // without a target, or from it

protected:
    void OnLateUpdate() override;

private:
    float roomAbove = 0;  // units that it leaves free below the upper edge
};

/// An enemy's health.
class ActorHud : public Component {
    COMPONENT(ActorHud, Component)
public:
    void Set(IActor& actor);

protected:
    void OnLateUpdate() override;

private:
    Ref<UIProgressBar> barHp, barLate;  // the second one follows slowly: what the last blows took
    Ref<IActor> actor;
    float late = 1, unseen = 0;
};

/// What the interface of a battle shows in the world itself: health, and the numbers that fly.
class HudRoot : public Component {
    COMPONENT(HudRoot, Component)
public:
    static HudRoot* Instance();
    void Attach(IActor& actor);
    /// Everything at once; time goes on for what isn't seen.
    void SetShown(bool on);

    /// Looks as DamageTextSkinTable says of its kind; a kind without a row isn't shown.
    void ShowText(const IActor& actor, const String& text, std::string_view kind);

protected:
    void OnCreate() override;

private:
    struct Recent {
        Vec3 place;
        double time;
    };
    GameObject* Put(const char* prefab, Vec3 place, float seconds);
    Vec3 FreePlace(Vec3 place);

    std::vector<Recent> recent;  // numbers that came up a moment ago
    static inline Ref<HudRoot> instance;
};

}  // namespace game
