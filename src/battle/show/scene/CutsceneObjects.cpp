/*
 * Puts the figures of a story scene in their places and ties them to the battle around it. Cast
 * gives roles to fighters of the player's group who are missing from the scene, and marks figures
 * of the dead with HelpedUp; these rise on their first spoken line, or at the start if they have
 * none. Other components turn a camera after a moving point, fill roles with created characters,
 * and bar the ground with a wall of light. The walls share one list per world, through which their
 * light is shown or hidden together.
 */
#include "battle/show/scene/CutsceneObjects.h"

#include <algorithm>
#include <set>

#include "account/hero/ActorDescTool.h"
#include "account/team/Session.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/IActor.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/ground/Ground.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/effect/PoolingEffect.h"
#include "battle/show/scene/CutsceneItems.h"
#include "core/VantorHelper.h"
#include "data/HeroRecords.h"
#include "data/RaceUtil.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "engine/base/PerWorld.h"
#include "engine/effects/GrowingShape.h"
#include "engine/model/Figure.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "ui/OptionalParts.h"
#include "ui/resource/OwnLook.h"

namespace game {

MEMBERS(CutsceneRaceTypeObject, raceType)
MEMBERS(CompanyRole, raceType)
MEMBERS(HelpedUp, raceType)
MEMBERS(CutsceneTarget)
MEMBERS(CutsceneTargetViewer, target)
MEMBERS(CutsceneCharacterGroup)
MEMBERS(Blocker, deactivateOnAwake)

// ---- who is followed ----

void CutsceneTarget::StartFollow(GameObject* whom, float interpolateTime) {
    _followTarget = whom;
    _interpolateTime = interpolateTime;
    // Unscaled time, so a scene in slow motion doesn't slow the glide. It begins wherever the
    // point stands now.
    _startTime = GetWorld().Clock().unscaledTime;
    _startPosition = Object().Position();
}
Vec3 CutsceneTarget::Place() {
    if (_followTarget) {
        const float passed = float(GetWorld().Clock().unscaledTime - _startTime);
        // With an _interpolateTime of 2, half a second brings the point a quarter of the way to
        // where the followed one is now, not to where he was at the start. From share 1 on it
        // stays on him. A time of 0 gets there at once, without a division.
        const float share = _interpolateTime <= 0 ? 1 : std::min(1.0f, passed / _interpolateTime);
        Object().SetPosition(Lerp(_startPosition, _followTarget->Position(), share));
    }
    return Object().Position();
}
void CutsceneTargetViewer::OnLateUpdate() {
    if (!target) return;
    // Place moves the target as well as returning it, so this call is what drives the glide.
    const Vec3 back = Object().Position() - target->Place();
    if (Length(back) > 0) Object().SetRotation(LookRotation(back));  // cameras look along -z
}

// ---- who has fought ----

/// Before the scene has begun figures only know whom they will show.
static const Model* ModelOf(const Figure& figure) { return figure.GetModel() ? figure.GetModel() : figure.model.Get().get(); }
// Models are compared by pointer, which relies on LoadAsset giving the same shared model for the
// same name.
static bool StandsFor(const Figure& figure, const IActor& fighter) {
    const Model* model = ModelOf(figure);
    return model && model == LoadAsset<const Model>(fighter.ModelData().modelName).get();
}
static std::vector<Figure*> FiguresOf(const GameObject& scene) {
    std::vector<Figure*> cast;
    scene.GetAllInChildren(cast, true);
    return cast;
}

void CompanyRole::Cast(GameObject& scene) {
    const ActorGroup* company = Stage::PlayerGroup();
    const IActor* leader = Stage::PlayerActor();
    if (!company || !leader) return;
    std::vector<CompanyRole*> roles;
    scene.GetAllInChildren(roles, true);
    const std::vector<Figure*> cast = FiguresOf(scene);
    std::vector<const IActor*> others;  // who fought and isn't in the scene, whoever led first
    for (const auto& fighter : company->Actors()) {
        if (!fighter || fighter->IsDead()) continue;
        const bool isThere = std::ranges::find(roles, fighter->Parameter().RaceType(), &CompanyRole::raceType) != roles.end() ||
                             std::ranges::any_of(cast, [&](const Figure* figure) { return StandsFor(*figure, *fighter); });
        // The leader goes to the front, the others keep their order: of A, B and C with B leading,
        // the list is B, A, C.
        if (!isThere) others.insert(fighter.Get() == leader ? others.begin() : others.end(), fighter.Get());
    }
    // Counts the dead, too: a role whose race was in the fight belongs to it, whether he lived or
    // not.
    const auto fought = [&](const CompanyRole* role) {
        return std::ranges::any_of(company->Actors(),
                                   [&](const auto& one) { return one && one->Parameter().RaceType() == role->raceType; });
    };
    // Roles whose race didn't fight are given away first. Stable, so that roles keep the scene's
    // order within both halves.
    std::ranges::stable_partition(roles, [&](const CompanyRole* role) { return !fought(role); });
    for (CompanyRole* role : roles) {
        // A role that did fight is given up only for the leader. If roles 2 and 3 both fought and
        // 5 leads without being in the scene, he takes over 2, and 3 stays. Breaking off is
        // enough, since after the partition all further roles have fought, too.
        if (others.empty() || (fought(role) && others.front() != leader)) break;
        role->Become(*others.front());
        others.erase(others.begin());
    }
    // Comes after the roles are given out: a figure that a living fighter has taken over no longer
    // shows the dead one and isn't laid down.
    for (const auto& fighter : company->Actors())
        for (Figure* figure : cast)
            if (fighter && fighter->IsDead() && StandsFor(*figure, *fighter))
                figure->Object().GetOrAdd<HelpedUp>().raceType = fighter->Parameter().RaceType();
}
void CompanyRole::Dress(GameObject& scene) {
    if (!Session::HasInstance() || !Session::Instance().TeamPtr()) return;
    for (Figure* figure : FiguresOf(scene)) {
        const Model* model = ModelOf(*figure);
        // A costume that the figure already has is kept; only 0 is filled in from the player's
        // team.
        if (!model || figure->costume != 0) continue;
        for (const Ptr<ActorSchema>& hero : Team().actors)
            if (const RaceData* race = RowOf::Race(hero->race); race && race->modelName == model->name) figure->SetCostume(hero->costume);
    }
}
void CompanyRole::Become(const IActor& fighter) {
    Figure* figure = Object().Get<Figure>();
    Ptr<const Model> model = LoadAsset<const Model>(fighter.ModelData().modelName);
    // Checked before anything changes, so that model and raceType stay a pair.
    if (!figure || !model) return;
    figure->SetModel(std::move(model));
    raceType = fighter.Parameter().RaceType();
}

// ---- who has fallen ----

void HelpedUp::OnStart() {
    // If a line has already made him get up, lies is false and his pose is left alone.
    Figure* figure = lies ? Object().Get<Figure>() : nullptr;
    if (!figure) return;
    figure->GetAnimator().Player().SetBool("isDown", true);
    // Almost at the animation's end, so he is seen lying there and not falling.
    figure->GetAnimator().Play("down1", 0.99f);
    Timeline* scene = Object().GetInParent<Timeline>();
    const auto isHis = [this](const TimelineItem* item) {
        const auto* words = dynamic_cast<const ShowSpeechAction*>(item);
        return words && words->IsSaidBy(Object());
    };
    // Usually his first line calls GetUp. If the scene has none for him, he would lie there to the
    // end, so he rises now and the key of his thanks is dropped.
    if (!scene || std::ranges::none_of(scene->Items(), isHis)) GetUp();
}
String HelpedUp::GetUp() {
    // Works once. A second call gives Empty, which tells ShowSpeechAction to go straight to its
    // own words.
    if (!std::exchange(lies, false)) return Empty;
    if (Figure* figure = Object().Get<Figure>()) {
        figure->GetAnimator().Player().SetBool("isDown", false);
        figure->GetAnimator().CrossFade("standup1", 0.12f);
    }
    // Who falls in two fights of one evening doesn't thank twice in the same words.
    static PerWorld<std::set<int32_t>> thanked;
    // The set remembers who has thanked once. The first time adds the race and gives the usual
    // key; the second finds it, takes it out and gives the other key; the third begins anew.
    const bool isSecond = !thanked->insert(raceType).second;
    if (isSecond) thanked->erase(raceType);
    return ActorDescTool::OwnKey(isSecond ? "SpeechBalloon_HelpedUpAgain" : "SpeechBalloon_HelpedUp", raceType);
}

// ---- who plays ----

void CutsceneCharacterGroup::OnStart() {
    // The characters are made for a stage; without one the roles stay empty.
    if (Stage::Instance()) SetupCharacters();
}
void CutsceneCharacterGroup::SetupCharacters() {
    std::vector<CutsceneRaceTypeObject*> roles;
    Object().GetAllInChildren(roles, true);
    for (const CutsceneRaceTypeObject* role : roles) {
        const auto who = RaceTypeUtil::SplitRaceAndCostumeType(role->raceType);
        GameCharacterCreateParam param;
        param.type = ActorType::Npc;
        param.name = role->Object().Name();
        param.schema = std::make_shared<ActorSchema>();
        param.schema->race = who.raceType;
        // As with speech, costume 0 in the combined number means that OwnLook chooses.
        param.schema->costume = who.costumeType != 0 ? who.costumeType : OwnLook::CostumeOf(who.raceType);
        param.tag = CutsceneActor;
        param.teamFlag = TeamFlagType::Yellow;
        param.hpBarType = HpBarType::None;
        param.dontDestroyAfterDie = true;
        param.cantBeTarget = true;
        param.useAI = param.firstCreated = false;
        Character* actor = GameCharacterMaker::Create(param);
        if (!actor) continue;
        actor->ActionSystem().SetDontValidateActionTarget(true);  // he strikes at nobody
        GameObject& body = actor->Object();
        // He hangs below the role's object, at its very place. Timeline items look for their actor
        // among the children, so they can name the role and find him.
        body.SetParent(&role->Object(), false);
        body.SetLocalPosition({});
        body.SetLocalRotation({});
        VantorHelper::SetLayer(body, role->Object().Layer());
    }
}

// ---- the wall of light ----

std::vector<float> Blocker::PlacesAlong(float width) {
    // The pieces that fit between the two borders, but at least one, however narrow the wall is.
    // If Border were 1 and BarrierWidth 4, a width of 15 would give floor(13 / 4) = 3 pieces.
    const int count = std::max(1, int(std::floor((width - 2 * Border) / BarrierWidth)));
    std::vector<float> places;
    // Spread evenly around the middle: 3 pieces with a BarrierWidth of 4 stand at 4, 0 and -4.
    for (int i = 0; i < count; ++i) places.push_back((float(count - 1) * 0.5f - float(i)) * BarrierWidth);
    return places;
}

void Blocker::OnCreate() {
    if (deactivateOnAwake) Object().SetActive(false);
}
void Blocker::OnEnable() {
    constexpr float AboveGround = 0.1f, High = 50;
    _blockers->push_back(this);
    Vec3 place = Object().Position();
    // The wall stands on the ground below it, whatever height the scene gave it. Light and
    // obstacle both use this place.
    place.y = PathFinder::GetBottomHeight(place) + AboveGround;
    Object().SetPosition(place);
    const Quat turn = Object().Rotation();
    const float width = Object().LocalScale().x;
    for (const float aside : PlacesAlong(width)) {
        PoolingEffect* piece = EffectLoader::SpawnPoolingEffectByPath("Effect/Common/Effect_Common_BattleAreaWall_01");
        // Without the effect the wall has no light, but the obstacle below is still added.
        if (!piece) break;
        piece->SetForceLayer(Object().Layer());
        piece->Object().SetPosition(place + Rotate(turn, {aside, 0, 0}));
        piece->Object().SetRotation(turn);
        _effect.push_back(&piece->Object());
    }
    const Vec3 ahead = Rotate(turn, {0, 0, 1});
    // The box takes half sizes, so a scale of 6 along x gives 3. The angle is in degrees around
    // the vertical: a wall that faces along x gives Atan2(1, 0), which is 90.
    if (NavMesh* ground = Ground::Mesh())
        _obstacle =
            ground->AddObstacle({place, {width / 2, High, Object().LocalScale().z / 2}, exact::Atan2(ahead.x, ahead.z) * 180 / Pi, 0});
}
void Blocker::OnDisable() {
    constexpr float GoesOut = 0.5f;
    std::erase(*_blockers, this);
    // The list is emptied as it is read, so the next OnEnable starts with none. Pieces that have
    // already gone back to the pool are left alone.
    for (const auto& piece : std::exchange(_effect, {}))
        if (piece && EffectLoader::IsSpawned(piece.Get())) {
            // SetEffectsActive may have hidden the piece; it has to be active for its beams to be
            // seen fading.
            piece->SetActive(true);
            std::vector<GrowingShape*> beams;
            piece->GetAllInChildren(beams);
            for (GrowingShape* beam : beams) beam->FadeOut(GoesOut);
            PoolingEffect::Stop(*piece, false);
        }
    // 0 stands for no obstacle. The number is cleared first, so it can't be removed twice, and the
    // mesh may be gone before the wall is.
    const uint32_t obstacle = std::exchange(_obstacle, 0);
    if (NavMesh* ground = obstacle ? Ground::Mesh() : nullptr) ground->RemoveObstacle(obstacle);
}
void Blocker::SetEffectsActive(bool active) {
    // Only the light changes; the obstacles stay in the mesh, so the way remains barred while the
    // walls are hidden.
    for (const Blocker* blocker : *_blockers)
        for (const auto& piece : blocker->_effect) Show(piece, active);
}

}  // namespace game
