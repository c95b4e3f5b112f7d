#pragma once

#include <vector>

#include "account/modes/MiniGameScores.h"
#include "engine/object/Component.h"

namespace game {

/// The plate that turns, and all that sits in it: knives that were thrown, knives that were there, plums.
///
/// Angles are degrees from the side at which knives arrive, turning up and to the left. Nothing is ever pushed: a knife that flies in along
/// its line meets the first thing on it.
class KnifeHitPlate : public Component {
    COMPONENT(KnifeHitPlate, Component)
public:
    /// A new game: empty, and at rest.
    void Reset();
    void StartRotation(float speed) { Turn(speed, 0.1f); }  // degrees a second
    void StopRotation() { Turn(0, 0.5f); }
    void ChangeRotation(float speed) { Turn(speed, 1.0f); }
    void Shake();

    /// `angle`: where it is seen now.
    void Put(KnifeHitObjectType type, float angle);
    /// What a knife meets whose point is so far from the middle. An item is gone then.
    bool Meet(float point, KnifeHitObjectType& what);
    /// Whether a knife that comes in after so many seconds would meet another one, with some room to spare.
    bool IsFree(float seconds, float spare) const;
    /// Everything flies off; with the last round more slowly.
    void Sweep(bool isLast);

    /// In units of the interface. A knife's point goes a little way into the wood.
    float radius = 222, depthOfPoint = 55;

protected:
    void OnUpdate() override;

private:
    struct Piece {
        KnifeHitObjectType type;
        float angle;  // on the plate
        Ref<GameObject> object;
    };
    void Turn(float speed, float smoothTime) { _targetRotSpeed = speed, _smoothTime = smoothTime; }
    float SeenAt(const Piece& piece) const { return piece.angle + _turned; }

    std::vector<Piece> _pieces;
    float _turned = 0;
    float _curRotSpeed = 0, _targetRotSpeed = 0, _curVelocity = 0, _smoothTime = 0;
};

/// On knives and plums. Once swept off or bounced back, they go their way, spin, fade and are gone.
class KnifeHitFallen : public Component {
    COMPONENT(KnifeHitFallen, Component)
public:
    /// Units and degrees a second.
    static void Let(GameObject& object, Vec3 speed, float spin, float fade);

protected:
    void OnUpdate() override;

private:
    Vec3 _speed;
    float _spin = 0, _fade = 1, _left = 0;
};

}  // namespace game
