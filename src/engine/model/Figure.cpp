/*
 * Draws a model on its bones and keeps child objects at those that others follow. The Animator's
 * player holds the pose, and its version number shows whether two caches are stale: `placed` for
 * the children, which PlaceBones moves, and `posed` for the matrices that Pose fills for drawing.
 * Figures of equal model, costume, face and held thing share their meshes through a service of the
 * world; a change of any of these drops the reference, and the next Collect fetches another. A
 * FigureCopy takes over meshes and matrices and no longer follows the player.
 */
#include "engine/model/Figure.h"

#include <cmath>

#include "engine/base/Log.h"
#include "engine/model/Pose.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"

namespace engine {

MEMBERS(Figure, model, costume)
MEMBERS(FigureCopy)

/// With one face.
struct FigureMeshes {
    // The destructor needs it, so the renderer has to outlive the last holder of these meshes.
    Renderer& renderer;
    Ptr<const Model> model;
    int costume;
    String facial;
    Held held;
    Mesh casting, soft;  // parts with and without shadow

    FigureMeshes(Renderer& r, Ptr<const Model> m, const Costume& c, const String& face, Held h)
        : renderer(r), model(std::move(m)), costume(c.number), facial(face), held(std::move(h)) {
        const auto make = [&](bool castsShadow) {
            const MeshData data = model->MeshOf(c, castsShadow, facial.View(), held);
            return data.indices.empty() ? Mesh() : renderer.CreateMesh(data);
        };
        casting = make(true);
        soft = make(false);
    }
    FigureMeshes(const FigureMeshes&) = delete;
    ~FigureMeshes() {
        if (casting) renderer.Release(casting);
        if (soft) renderer.Release(soft);
    }
};

namespace {

class SharedMeshes {
public:
    explicit SharedMeshes(World&) {}
    Ptr<const FigureMeshes> Get(Renderer& renderer, const Ptr<const Model>& model, const Costume& costume, const String& facial = Empty,
                                const Held& held = {}) {
        // Dead entries go first: the loop below uses what `lock` returns without a test for null.
        std::erase_if(all, [](const auto& entry) { return entry.expired(); });
        for (const auto& entry : all)
            if (const auto meshes = entry.lock();
                meshes->model == model && meshes->costume == costume.number && meshes->facial == facial && meshes->held == held)
                return meshes;
        const auto made = std::make_shared<const FigureMeshes>(renderer, model, costume, facial, held);
        all.push_back(made);
        return made;
    }

private:
    std::vector<std::weak_ptr<const FigureMeshes>> all;
};

}  // namespace

Ptr<const FigureMeshes> MakeFigureMeshes(World& world, Renderer& renderer, const Ptr<const Model>& model, int32_t costume) {
    return world.Service<SharedMeshes>().Get(renderer, model, model->CostumeOf(costume));
}

void Figure::OnCreate() {
    if (!shown && model) SetModel(model.Get());
}

Animator& Figure::GetAnimator() {
    if (!animator) {
        // Without the link back to the figure, Animator::Step would move no bones.
        animator = &Object().GetOrAdd<Animator>();
        animator->figure = this;
    }
    return *animator;
}

void Figure::SetModel(Ptr<const Model> value) {
    shown = std::move(value);
    meshes = nullptr;
    soft = look;
    bones.assign(shown ? shown->bones.size() : 0, {});
    GetAnimator().player.SetModel(shown.get());
    MakeFollowers();
    PlaceBones();
}

void Figure::SetCostume(int32_t number) {
    if (costume == number) return;
    costume = number;
    meshes = nullptr;
    // Both caches compare only the player's version, which a change of costume leaves as it is,
    // though the places of the bones depend on the costume too. Hence they are set back.
    posed = placed = 0;
    PlaceBones();
}

void Figure::Hold(Held value) {
    if (held == value) return;
    held = std::move(value);
    meshes = nullptr;
}

void Figure::ChangeFacial(std::string_view name) {
    if (facial == name) return;
    if (shown && !name.empty() && !HasFacial(name))
        LogInfo("the figure " + std::string(shown->name.View()) + " has no expression " + std::string(name));
    // An unknown name is kept all the same; MeshOf then finds no expression and takes the
    // costume's usual parts.
    facial = name;
    meshes = nullptr;
}

void Figure::MakeFollowers() {
    // Children that carry components or children of their own stay, and childOf can find them
    // again by name for the new model.
    for (const Follower& follower : followers)
        if (follower.object && follower.object->Components().empty() && follower.object->Children().empty()) follower.object->Destroy();
    followers.clear();
    followed = 0;
    hips = nullptr;
    posed = placed = 0;
    if (!shown) return;
    const auto childOf = [&](const String& name) {
        GameObject* child = Object().Find(name);
        if (!child) {
            child = &GetWorld().Create(name, &Object());
            child->SetLayer(Object().Layer());
        }
        return child;
    };
    for (size_t i = 0; i < shown->bones.size(); ++i) {
        if (!shown->bones[i].exposed) continue;
        followers.push_back({childOf(shown->bones[i].name), int(i)});
        // A bone's ancestors are needed too: bone 5 under 2 under 0 sets bits 5, 2 and 0, which
        // makes 37.
        for (int at = int(i); at >= 0; at = shown->bones[size_t(at)].parent) followed |= uint64_t(1) << at;
    }
    for (const Socket& socket : shown->sockets) {
        if (!socket.exposed) continue;
        GameObject* child = childOf(socket.name);
        child->SetLocalPosition(socket.at * Wears().scale);
        child->SetLocalRotation(socket.turn);
    }
    hips = Object().Find("hips");
}

void Figure::PlaceBones() {
    if (!shown || followers.empty()) return;
    const StatePlayer& player = GetAnimator().player;
    if (placed == player.Version()) return;
    placed = player.Version();
    BonePlace places[MostBones];
    // Only the bones in `followed` are asked for, so other entries of `places` must not be read.
    engine::PlaceBones(player, Wears(), places, followed);
    for (const Follower& follower : followers) {
        if (!follower.object) continue;
        follower.object->SetLocalPosition(places[follower.bone].at);
        follower.object->SetLocalRotation(places[follower.bone].turn);
    }
}

bool Figure::IsFollowed() const { return !followsWhenAsked || !GetWorld().Service<SceneSystem>().Cameras().empty(); }

Vec3 Figure::SocketPosition(std::string_view name) {
    const Socket* socket = shown ? shown->FindSocket(name) : nullptr;
    if (!socket) return Object().Position();
    // Worked out from the player and not from a child, so it holds also while the children are not
    // being moved.
    return Object().WorldMatrix().Point(PlaceOfSocket(GetAnimator().player, Wears(), *socket).at);
}

void Figure::Pose() {
    const StatePlayer& player = GetAnimator().player;
    if (bones.empty() || posed == player.Version()) return;
    posed = player.Version();
    BonePlace places[MostBones];
    engine::PlaceBones(player, Wears(), places);
    for (size_t i = 0; i < bones.size(); ++i) bones[i] = places[i].Matrix();
}

/// As wide as the body is now, be it upright or fallen.
void Figure::AddSpot(SceneItems& items) const {
    // The radius grows with the horizontal spread of the bones. Two bones at x = -1 and 1 give
    // middle 0 and spread 1, so 0.25 + 1.5 = 1.75 at scale 1; bones straight above each other give
    // 0.25. There must be at least one bone, which Collect tests.
    const float share = 1 / float(bones.size());
    Vec3 middle;
    for (const Mat4& bone : bones) middle = middle + bone.Point({}) * share;
    float spread = 0;
    for (const Mat4& bone : bones) {
        const Vec3 away = bone.Point({}) - middle;
        spread += (away.x * away.x + away.z * away.z) * share;
    }
    const Mat4& world = Object().WorldMatrix();
    const float scale = Length(world.Direction({1, 0, 0})) * (1 - look.dissolve);
    items.AddSpot(world.Point({middle.x, 0, middle.z}), (0.25f + 1.5f * std::sqrt(spread)) * scale);
}

void Figure::Collect(SceneItems& items) {
    if (!shown || (hips && !hips->ActiveSelf())) return;
    Pose();
    if (items.HasSpots() && look.castsShadow && !bones.empty()) AddSpot(items);
    // Pose went through GetAnimator, so `animator` is set here. The mark lets an Animator that
    // rests unseen go on.
    animator->seen = true;
    if (!meshes) meshes = GetWorld().Service<SharedMeshes>().Get(items.GetRenderer(), shown, Wears(), facial, held);
    const Mat4& world = Object().WorldMatrix();
    Mat4 place = sway == Vec3{} ? world : Mat4::Compose(sway, {}, {1, 1, 1}) * world;
    if (turn != 0) place = place * Mat4::Compose({}, AxisAngle({0, 1, 0}, turn), {1, 1, 1});
    if (outline.a > 0) {
        shape.lit = shape.castsShadow = false;
        shape.inFront = true;
        shape.fog = 0;
        shape.flash = outline;
        for (const Mesh mesh : {meshes->casting, meshes->soft})
            if (mesh) items.Add({mesh, place, &shape, bones});
    }
    if (meshes->casting) items.Add({meshes->casting, place, &look, bones});
    if (!meshes->soft) return;
    // Copied anew each time so that changes of `look` reach it. The items get its address, so it
    // is a member and not a local.
    soft = look;
    soft.castsShadow = false;
    items.Add({meshes->soft, place, &soft, bones});
}

// ---- a copy ----

void FigureCopy::Take(Figure& figure) {
    shown = figure.shown;
    costume = figure.costume;
    meshes = figure.meshes;  // with the face that he makes, and what he holds; none before he was first seen
    // Brings the matrices up to the player's present version; a figure that was not drawn lately
    // would hand over an old pose.
    figure.Pose();
    bones = figure.bones;
}

void FigureCopy::LetGo() {
    shown = nullptr;
    meshes = nullptr;
}

void FigureCopy::Collect(SceneItems& items) {
    if (!shown) return;
    // Happens when the figure had no meshes at Take. These come with the usual face and empty
    // hands.
    if (!meshes) meshes = MakeFigureMeshes(GetWorld(), items.GetRenderer(), shown, costume);
    for (const Mesh mesh : {meshes->casting, meshes->soft})
        if (mesh) items.Add({mesh, Object().WorldMatrix(), &look, bones});
}

}  // namespace engine
