/*
 * Runs the stage behind a screen: a picture drawn across a camera's whole view, and heroes
 * parented to numbered places. OnLateUpdate holds off cameras that don't see the stage's layer,
 * and OnDisable lets them go. CreateActor enters each hero in _actors, the list that the searches
 * and the destroying methods work on. ChangeBgMatBlendVlaue hands pictures and a blend value to
 * the backdrop, which builds its meshes later, in Collect, once it knows the renderer and the
 * shape of the view.
 */
#include "showcase/ViewBackground.h"

#include "battle/rules/actor/ModelData.h"
#include "core/VantorHelper.h"
#include "data/HeroRecords.h"
#include "engine/json/Json.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/scene/SceneCamera.h"
#include "engine/scenery/PaperSheet.h"
#include "engine/scenery/PlaceLook.h"
#include "engine/scenery/PlaceView.h"
#include "engine/ui/UISprite.h"
#include "showcase/CampCharacterMaker.h"
#include "ui/OptionalParts.h"

namespace game {

RECORD(ViewBgConfig, key, tex)
MEMBERS(ViewBackdrop, camera)
MEMBERS(ViewBackground, cameras, actorPositions, bgRenderer, lightOfPlace, bgMatBlendDuration, bgConfigs)
MAY_LACK(ViewBackground, actorPositions, bgRenderer)

// ---- the backdrop ----

Rect ViewBackdrop::VisiblePart(float frameAspect, float pictureAspect) {
    // A frame of shape 1 and a picture of shape 2 give 0.5: the middle half of the width, from x
    // 0.25. The other way round, share is 2 and the middle half of the height remains.
    const float share = frameAspect / pictureAspect;
    if (share < 1) return {(1 - share) / 2, 0, share, 1};
    return {0, (1 - 1 / share) / 2, 1, 1 / share};
}

void ViewBackdrop::SetPictures(Ptr<TextureAsset> basePicture, Ptr<TextureAsset> blendPicture) {
    base.picture = std::move(basePicture);
    blend.picture = std::move(blendPicture);
    // No frame has shape 0, so Fit rebuilds each mesh for its new picture even if the view hasn't
    // changed.
    base.aspect = blend.aspect = 0;
}

void ViewBackdrop::Fit(Sheet& sheet, float aspect) {
    if (sheet.aspect == aspect) return;
    sheet.aspect = aspect;
    sheet.material.texture = sheet.picture->texture;
    sheet.material.queue = Queue::Background;
    sheet.material.lit = sheet.material.castsShadow = false;
    sheet.material.fog = 0;
    const Rect part = VisiblePart(aspect, sheet.picture->size.x / sheet.picture->size.y);
    MeshData mesh;
    AddQuad(mesh, {1, 1}, {}, {});
    for (Vertex& v : mesh.vertices) v.uv = {part.x + v.uv.x * part.width, part.y + v.uv.y * part.height};
    if (sheet.mesh) renderer->Release(sheet.mesh);
    sheet.mesh = renderer->CreateMesh(mesh);
}

void ViewBackdrop::Collect(SceneItems& items) {
    if (!camera || !base.picture) return;
    renderer = &items.GetRenderer();
    // Upright in the world, and large enough for a camera that is turned about its own axis.
    const Quat turn = camera->Object().Rotation();
    const Vec3 ahead = Rotate(turn, {0, 0, -1}), up = Rotate(turn, {0, 1, 0});
    const Vec3 right = Normalized(Cross(ahead, {0, 1, 0})), upright = Cross(right, ahead);
    const float cosine = std::abs(Dot(up, upright)), sine = std::abs(Dot(up, right));
    // The 0.9 keeps the sheet in front of the far plane. fieldOfView is the full vertical angle,
    // and Pi / 360 gives half of it in radians.
    const float distance = camera->farthest * 0.9f, half = camera->fieldOfView * Pi / 360;
    const float height = 2 * distance * exact::Sin(half) / exact::Cos(half), width = height * camera->Aspect();
    // The upright box around the rolled view: 200 by 100 stays so without a roll, becomes 100 by
    // 200 at 90 degrees, and about 212 square at 45.
    const Vec2 size{width * cosine + height * sine, width * sine + height * cosine};
    const Mat4 place = Mat4::Compose(camera->Object().Position() + ahead * distance, LookRotation(-ahead, upright), {size.x, size.y, 1});

    Fit(base, size.x / size.y);
    items.Add({base.mesh, place, &base.material, {}});
    if (!blend.picture || blendValue <= 0) return;
    Fit(blend, size.x / size.y);
    blend.material.tint.a = blendValue;
    items.Add({blend.mesh, place, &blend.material, {}});
}

void ViewBackdrop::OnDestroy() {
    // A sheet has a mesh only after Collect has set renderer, so the pointer needs no check of its
    // own.
    for (Sheet* sheet : {&base, &blend})
        if (sheet->mesh) renderer->Release(sheet->mesh);
}

// ---- the stage ----

void ViewBackground::OnCreate() {
    if (bgRenderer && !bgConfigs.empty()) bgRenderer->SetPictures(bgConfigs[0]->tex.Get(), nullptr);
    if (lightOfPlace.empty() || !PlaceView::table) return;
    const PlaceLook look((*PlaceView::table)[lightOfPlace]);
    SceneLighting& lighting = Object().Add<SceneLighting>();
    lighting.light = look.light;
    lighting.lamps = look.lamps;
    lighting.grade = look.grade;
}

void ViewBackground::ShowPlace(const String& place, int32_t view) {
    PlaceView* scenery = Object().Get<PlaceView>();
    SceneCamera* camera = GetCamera(0);
    if (!scenery || !camera || !PlaceView::table) return;
    scenery->Show(place);
    // A view is a list: where the camera stands, the point it looks at, and its field of view.
    const Json& look = (*PlaceView::table)[place]["play"]["cameras"][size_t(view)];
    const auto point = [](const Json& from) { return Vec3{from[0].Float(), from[1].Float(), from[2].Float()}; };
    // The scenery has changed by now; a place without this view leaves the camera as it was.
    if (look.IsNull()) return;
    camera->Object().SetPosition(point(look[0]));
    camera->Object().SetRotation(LookRotation(point(look[0]) - point(look[1])));
    camera->fieldOfView = look[2].Float();
}

void ViewBackground::OnEnter() { _lastEnteredTime = GetWorld().Clock().unscaledTime; }

void ViewBackground::OnLateUpdate() {
    // Repeated every frame to catch cameras that turn up later. Those that draw into a target of
    // their own go on.
    for (SceneCamera* camera : GetWorld().Service<SceneSystem>().Cameras())
        if (!(camera->mask >> LayerShowcase & 1) && !camera->target) camera->heldOff.Add(*this);
}

void ViewBackground::OnDisable() {
    // Asks every camera, not just those that pass the test now: mask or target may have changed
    // since it was held off.
    for (SceneCamera* camera : GetWorld().Service<SceneSystem>().Cameras()) camera->heldOff.Remove(*this);
}

void ViewBackground::SetModelsActive(bool on) {
    // Switches the places, and the heroes parented to them go along.
    for (const Ref<GameObject>& place : actorPositions) Show(place, on);
}

// ---- heroes ----

Character* ViewBackground::CreateActor(int32_t i, const Ptr<ActorSchema>& actorSchema, bool showAppear, TeamFlagType teamFlag,
                                       int32_t equipPresetIdx) {
    GameObject* place = GetActorPosition(i);
    if (!place || !actorSchema) return nullptr;
    CampActorCreateParam param = CampActorCreateParam::CreateCampParam(actorSchema);
    param.playTacticsStateOnStart = showAppear;
    param.teamFlag = teamFlag;
    param.equipPresetIdx = equipPresetIdx;
    Character* actor = CampCharacterMaker::Create(param);
    if (!actor) return nullptr;
    GameObject& object = actor->Object();
    object.SetParent(place, true);
    object.SetLocalScale(actor->ModelData().scale);
    object.SetLocalRotation({});
    object.SetLocalPosition({});
    actor->SetLayer(LayerShowcase);
    _actors.push_back(actor);
    return actor;
}

void ViewBackground::DestroyActor(const Character* actor) {
    for (size_t i = 0; i < _actors.size(); ++i) {
        // Null matches nobody, not even an entry whose hero is already gone.
        if (!actor || _actors[i].Get() != actor) continue;
        _actors[i]->DestroyActor(0);
        _actors.erase(_actors.begin() + ptrdiff_t(i));
        return;
    }
}

void ViewBackground::ReparentActor(Character& actor, int32_t i) {
    if (GameObject* place = GetActorPosition(i)) actor.Object().SetParent(place);
}

void ViewBackground::ClearActors() {
    // The list is emptied first, so whatever a hero's end sets off finds no half-destroyed entries
    // and can't disturb this loop.
    for (const Ref<Character>& actor : std::exchange(_actors, Empty))
        if (actor) actor->DestroyActor(0);
}

void ViewBackground::AttachEffectToActor(const String& actorId, const String& effectPath) {
    Character* actor = FindActorById(actorId);
    if (GameObject* effect = actor ? actor->EffectSystem().PlayEffect(effectPath, false) : nullptr)
        VantorHelper::SetLayer(*effect, LayerShowcase);
}

Character* ViewBackground::FindActorById(const String& id) const {
    for (const Ref<Character>& actor : _actors)
        if (actor && actor->Parameter().Schema()->_id == id) return actor.Get();
    return nullptr;
}

Character* ViewBackground::FindActorByRaceType(int32_t raceType) const {
    for (const Ref<Character>& actor : _actors)
        if (actor && actor->Parameter().Schema()->race == raceType) return actor.Get();
    return nullptr;
}

// ---- pictures ----

void ViewBackground::ChangeBgMatBlendVlaue(float value, bool force, const String& baseTextureKey, const String& blendTextureKey) {
    if (!bgRenderer) return;
    // A blend still running would go on writing over the new value.
    GetWorld().GetTweens().Cancel(_ltBgMatBlendValue);
    Ptr<TextureAsset> base, blend;
    for (const auto& config : bgConfigs) {
        if (config->key == baseTextureKey) base = config->tex.Get();
        if (config->key == blendTextureKey) blend = config->tex.Get();
    }
    // The blend value stays as it is, so with new pictures at 1 the second one shows at once.
    if (base && blend) bgRenderer->SetPictures(base, blend);
    if (force) return bgRenderer->SetBlend(value);
    // Starts from the blend shown now, so a change halfway doesn't jump. The time is the same
    // however short the way: from 0.8 to 1 takes the full bgMatBlendDuration.
    _ltBgMatBlendValue =
        GetWorld().GetTweens().Run(this, bgRenderer->Blend(), value, {.seconds = bgMatBlendDuration, .ease = Ease::OutQuad},
                                   [this](float step) { bgRenderer->SetBlend(step); });
}

}  // namespace game
