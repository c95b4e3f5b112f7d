/*
 * Turns a plate and works out by geometry, without physics, what an incoming knife meets. Pieces
 * are parented to the plate and keep the angle they have on it, so its turning carries them along;
 * adding the current turn gives the angle at which they are seen, which Meet and IsFree work with.
 * Sweep hands the pieces to KnifeHitFallen, which moves, fades and despawns them by itself.
 */
#include "screens/minigame/KnifeHitPlate.h"

#include <cmath>

#include "engine/object/Members.h"
#include "engine/object/Tween.h"
#include "engine/object/World.h"
#include "engine/ui/UIWidget.h"
#include "ui/UILoader.h"
#include "ui/UISpawnPool.h"

namespace game {

MEMBERS(KnifeHitPlate, radius, depthOfPoint)
MEMBERS(KnifeHitFallen)

namespace {

constexpr float Rad = Pi / 180;
// Beyond the plate's edge, in units: where pieces have their middle, and where a knife's handle begins and ends.
constexpr float KnifeAt = 20, ItemAt = 35, HandleFrom = 10, HandleTo = 110;
constexpr float HandleHalf = 12.5f, FlyingHalf = 7, ItemHalf = 34;

Vec3 Direction(float degrees) { return {std::cos(degrees * Rad), std::sin(degrees * Rad), 0}; }

}  // namespace

void KnifeHitPlate::Reset() {
    for (const Piece& piece : _pieces) UISpawnPool::Despawn(piece.object.Get());
    _pieces.clear();
    _turned = _curRotSpeed = _targetRotSpeed = _curVelocity = _smoothTime = 0;
    Object().SetLocalAngles({});
}

void KnifeHitPlate::Shake() {
    constexpr float Seconds = 0.5f, Width = 10, Swings = 4;
    GetWorld().GetTweens().Run(&Object(), 0, 1, {.seconds = Seconds},
                               [self = Ref<GameObject>(&Object()), place = Object().LocalPosition()](float share) {
        // Four full swings, 10 units to either side; at a share of 1 the offset is exactly 0, so
        // the plate ends where it began.
        const float x = share < 1 ? Width * std::sin(share * Swings * 2 * Pi) : 0;
        self->SetLocalPosition(place + Vec3{x, 0, 0});
    });
}

void KnifeHitPlate::OnUpdate() {
    const float seconds = GetWorld().Clock().delta;
    if (seconds <= 0) return;
    constexpr float AnySpeed = 1e9f;
    _curRotSpeed = SmoothDamp(_curRotSpeed, _targetRotSpeed, _curVelocity, _smoothTime, AnySpeed, seconds);
    // The remainder keeps its sign, so the turn lies between -360 and 360. Piece angles go through
    // sine and cosine, where either sign will do.
    _turned = std::fmod(_turned + _curRotSpeed * seconds, 360.0f);
    Object().SetLocalAngles({0, 0, _turned});
}

void KnifeHitPlate::Put(KnifeHitObjectType type, float angle) {
    const bool isItem = type == KnifeHitObjectType::Item;
    GameObject* object = UISpawnPool::Spawn(
        UILoader::LoadPrefab(isItem ? "UI/Prefab/MiniGame/KnifeHit/KnifeHitBonusItem" : "UI/Prefab/MiniGame/KnifeHit/KnifeHitKnife"),
        &Object());
    if (!object) return;
    // Seen at 0 on a plate turned by 30, a piece is stored at -30, and SeenAt gives 0 again.
    const float own = angle - _turned;
    object->SetLocalPosition(Direction(own) * (radius + (isItem ? ItemAt : KnifeAt)));
    // The 15 degrees only tilt the picture; the stored angle leaves them out.
    object->SetLocalAngles({0, 0, isItem ? own - 15 : own});
    object->SetLocalScale(1);
    // A pooled object may come back faded out by KnifeHitFallen.
    if (UIWidget* widget = object->GetInChildren<UIWidget>()) widget->SetAlpha(1);
    _pieces.push_back({type, own, object});
}

bool KnifeHitPlate::Meet(float point, KnifeHitObjectType& what) {
    for (size_t i = 0; i < _pieces.size(); ++i) {
        const Piece& piece = _pieces[i];
        const bool isItem = piece.type == KnifeHitObjectType::Item;
        const Vec3 way = Direction(SeenAt(piece));
        const float from = radius + (isItem ? ItemAt - ItemHalf : HandleFrom), to = radius + (isItem ? ItemAt + ItemHalf : HandleTo);
        if (way.x <= 0 || point > to) continue;
        // For a knife this is the handle's closest part not yet passed. With radius 222 and the
        // point at 300, a knife seen at 3 degrees lies 15.7 units off the line, within about 19.5,
        // and is met; at 5 degrees it is 26.1 off and is not.
        const float at = isItem ? radius + ItemAt : std::max(point, from);
        if (at * std::abs(way.y) > (isItem ? ItemHalf : HandleHalf * way.x) + FlyingHalf) continue;
        what = piece.type;
        if (isItem) {
            UISpawnPool::Despawn(piece.object.Get());
            _pieces.erase(_pieces.begin() + int64_t(i));
        }
        return true;
    }
    // Also set when nothing is met, so the type counts only together with a true result.
    what = KnifeHitObjectType::Plate;
    return point <= radius;
}

bool KnifeHitPlate::IsFree(float seconds, float spare) const {
    for (const Piece& piece : _pieces) {
        if (piece.type == KnifeHitObjectType::Item) continue;
        // Looks ahead at the present speed; a change of speed in between is not foreseen.
        const Vec3 way = Direction(SeenAt(piece) + _curRotSpeed * seconds);
        if (way.x > 0 && (radius + HandleFrom) * std::abs(way.y) < HandleHalf + FlyingHalf + spare) return false;
    }
    return true;
}

void KnifeHitPlate::Sweep(bool isLast) {
    const float speed = isLast ? 180 : 1500, fade = isLast ? 1.5f : 0.5f, spin = isLast ? 200 : 0;
    for (const Piece& piece : _pieces) {
        if (!piece.object) continue;
        // Off the plate, its turning no longer carries them.
        piece.object->SetParent(Object().Parent());
        KnifeHitFallen::Let(*piece.object, Direction(SeenAt(piece)) * speed, spin, fade);
    }
    _pieces.clear();
}

void KnifeHitFallen::Let(GameObject& object, Vec3 speed, float spin, float fade) {
    KnifeHitFallen& fallen = object.GetOrAdd<KnifeHitFallen>();
    fallen._speed = speed;
    fallen._spin = spin;
    fallen._fade = fallen._left = fade;
}

void KnifeHitFallen::OnUpdate() {
    // The component stays on the pooled object and idles until the next Let.
    if (_left <= 0) return;
    const float seconds = GetWorld().Clock().delta;
    _left -= seconds;
    Object().SetLocalPosition(Object().LocalPosition() + _speed * seconds);
    Object().SetLocalAngles(Object().LocalAngles() + Vec3{0, 0, _spin * seconds});
    if (UIWidget* widget = Object().GetInChildren<UIWidget>()) widget->SetAlpha(std::max(0.0f, _left / _fade));
    if (_left <= 0) UISpawnPool::Despawn(&Object());
}

}  // namespace game
