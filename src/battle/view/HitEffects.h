#pragma once

#include "battle/actor/ActorSystem.h"
#include "engine/scene/SceneCamera.h"
#include "engine/scenery/Outlines.h"

namespace engine {
class Figure;
}

namespace game {

struct DamageInfo;

/// A burst of paper stars where a blow has landed: one large star that goes at once, and scraps that fly off and fall.
class HitSparks : public Drawable {
    COMPONENT(HitSparks, Drawable)
public:
    ~HitSparks() override;
    void Burst(Vec3 place, float size);  // a later blow replaces the earlier one's stars
    void Step(float seconds) { _age += seconds; }
    void Collect(SceneItems& items) override;

private:
    void AddStar(Vec3 place, float radius, float inner, int points, float turn, Color color);

    Vec3 _place;
    float _size = 1, _age = 100;
    uint32_t _seed = 0;
    Material _paper;
    MeshData _stars;  // kept for its memory
    Renderer* _renderer = nullptr;
    Mesh _mesh;
};

/// Makes blows felt, in the frame in which they land: the struck body lights up, stars burst, and a critical one shakes the camera.
class HitEffects : public ActorSystem {
public:
    void Init(IActor& actor) override;

private:
    void Strike(IActor& actor, const DamageInfo& blow);
    void Step(float seconds);

    Ref<Figure> _figure;
    Ref<HitSparks> _sparks;  // made by the first blow
    float _flash = 0;        // seconds left
};

}  // namespace game
