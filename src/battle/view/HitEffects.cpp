#include "battle/view/HitEffects.h"

#include "battle/actor/GameCharacterMaker.h"
#include "battle/actor/ModelData.h"
#include "battle/camera/CameraController.h"
#include "engine/model/Figure.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(HitSparks)

namespace {

constexpr float StarSeconds = 0.14f, ScrapSeconds = 0.4f, FlashSeconds = 0.16f, FlashFade = 0.1f;
constexpr float FlashStrength = 2.5f;  // above 1 the whole body lights up, not only its edges: it is seen from above

struct Effects {
    Effects() {
        GameCharacterMaker::addEffects = [](IActor& actor) { actor.AddSystem<HitEffects>(); };
    }
} const effects;

}  // namespace

// ---- stars ----

HitSparks::~HitSparks() {
    if (_mesh) _renderer->Release(_mesh);
}

void HitSparks::Burst(Vec3 place, float size) {
    _place = place;
    _size = size;
    _age = 0;
    ++_seed;
    _paper.queue = Queue::Overlay;
    _paper.lit = _paper.castsShadow = _paper.takesShadow = false;
    _paper.twoSided = _paper.faceCamera = _paper.inFront = true;
    _paper.fog = 0;
}

void HitSparks::AddStar(Vec3 place, float radius, float inner, int points, float turn, Color color) {
    const uint32_t middle = uint32_t(_stars.vertices.size()), corners = uint32_t(points) * 2;
    const auto add = [&](Vec3 offset) { _stars.vertices.push_back({place, offset, color.Packed(), {}, {}, {255, 0, 0, 0}, {}}); };
    add({});
    for (uint32_t i = 0; i < corners; ++i) {
        const float angle = turn + Pi * float(i) / float(points), reach = i % 2 ? radius * inner : radius;
        add({exact::Cos(angle) * reach, exact::Sin(angle) * reach, 0});
        for (const uint32_t k : {middle, middle + 1 + i, middle + 1 + (i + 1) % corners}) _stars.indices.push_back(k);
    }
}

void HitSparks::Collect(SceneItems& items) {
    if (_age >= ScrapSeconds) return;
    constexpr int Scraps = 12;
    constexpr float Gravity = 9;
    static const Color Papers[] = {Color::Rgb(0xfff4d8), Color::Rgb(0xffc65c), Color::Rgb(0xf08a4b)};

    _stars.vertices.clear();
    _stars.indices.clear();
    Chance chance(_seed * 7919);
    const float left = 1 - _age / ScrapSeconds;
    for (int i = 0; i < Scraps; ++i) {
        const float angle = (float(i) + chance()) * 2 * Pi / Scraps, speed = (2.2f + chance() * 2.2f) * _size;
        const Vec3 way{exact::Cos(angle) * speed, exact::Sin(angle) * speed + 1, chance.Around(1)};
        const Vec3 place = way * (_age + 0.03f) - Vec3{0, Gravity * _age * _age / 2, 0};
        AddStar(place, (0.07f + chance() * 0.06f) * _size * std::sqrt(left), 0.45f, 5, angle + _age * 9, Papers[i % 3]);
    }
    if (_age < StarSeconds) {
        const float share = _age / StarSeconds, radius = Lerp(0.36f, 0.58f, share) * _size, turn = chance() * Pi;
        const float inner = 0.38f * (1 - share);
        AddStar({}, radius, inner, 11, turn, Papers[1]);
        AddStar({}, radius * 0.62f, inner, 11, turn, Papers[0]);
    }

    _renderer = &items.GetRenderer();
    if (_mesh) _renderer->UpdateMesh(_mesh, _stars);
    else _mesh = _renderer->CreateMesh(_stars);
    items.Add({_mesh, Mat4::Compose(_place, {}, {1, 1, 1}), &_paper, {}, false});
}

// ---- blows ----

void HitEffects::Init(IActor& actor) {
    _figure = actor.Object().Get<Figure>();
    actor.Events().Damaged.Add([this](IActor& who, const DamageInfo& blow) {
        if (blow.amount > 0) Strike(who, blow);
    });
    actor.Events().TimeUpdate.Add([this](float seconds, bool) { Step(seconds); });
}

void HitEffects::Strike(IActor& actor, const DamageInfo& blow) {
    _flash = FlashSeconds;
    if (_figure) {
        _figure->look.flash = Color::Rgb(0xffedbd);
        _figure->look.flash.a = FlashStrength;
    }

    Vec3 place = actor.Position() + Vec3{0, actor.Height() * 0.55f, 0};
    if (blow.attacker) {
        const Vec3 towards = blow.attacker->Position() - actor.Position();
        if (Length(towards) > 0.01f) place += Normalized(towards) * actor.Radius();
    }
    if (!_sparks) _sparks = &actor.Object().Add<HitSparks>();
    _sparks->Burst(place, blow.isCritical ? 1.5f : 1.0f);

    CameraController* camera = CameraController::Instance();
    if (blow.isCritical && camera) camera->Shake(0.07f, 0.3f, 0.22f);
}

void HitEffects::Step(float seconds) {
    if (_sparks) _sparks->Step(seconds);
    if (_flash <= 0) return;
    _flash -= seconds;
    if (_figure) _figure->look.flash.a = FlashStrength * Clamp01(_flash / FlashFade);
}

}  // namespace game
