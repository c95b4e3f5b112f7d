#pragma once

#include <optional>

#include "core/Game.h"
#include "engine/object/Asset.h"
#include "engine/object/Component.h"
#include "engine/object/Routine.h"
#include "engine/object/Template.h"

namespace game {

class PoolingEffect;

/// A light that shows the way once nobody is left to fight: it glides from the player's heroes to the goal, and waits when they fall
/// behind.
class Navigator : public Component {
    COMPONENT(Navigator, Component)
public:
    static void Preload();
    /// One at a time: where there is one, nothing happens. A goal is marked; without one it leads to where
    /// the next enemies will come from.
    static void Create(float delay, std::optional<Vec3> goal = {});
    static void DestroyInstance();

protected:
    void OnUpdate() override;

private:
    static bool MayLead();
    void Stop();
    Routine Lead();
    /// The corners of the way from a point; false when there is none. A path that the mesh cuts short isn't whole.
    bool Repath(Vec3 from, std::vector<Vec3>& path, bool& isWhole) const;
    void Show(Vec3 from);
    /// They have walked another way and see it no more: it begins anew beside them.
    bool HasLostThem() const;
    /// One frame's way towards a corner. False: it is reached, or nobody follows.
    bool Glide(Vec3 corner);
    void RemoveEffects();
    /// Tells whoever stands before the light for a while how to walk: taps on the sword don't lead there.
    void RemindToWalk(Vec3 anchor);
    /// The hand draws from the leader to the light, again and again; whoever leads by taps sees it at the light.
    void ShowDrag(Vec3 anchor);
    void RemoveHand();

    AssetRef<const Template> guideTemplate, dissolveTemplate, followTemplate;  // the light, where it vanishes, and what lies below it
    AssetRef<const Template> goalTemplate;
    float heightOffset = 0.3f;
    Vec2 reduceSpeedRange{3, 6};  // ahead of the heroes: from where it slows down, and where it stops

    float _delay = 0;
    std::optional<Vec3> _goal;
    std::optional<Vec3> _start;  // of the leader when it lit up; none: he has followed it since
    float _waited = 0;
    bool _running = false, _hasLed = false;
    RoutineHandle _run;
    Ref<PoolingEffect> _effect, _followEffect, _goalMark;
    Ref<GameObject> _hand;
};

}  // namespace game
