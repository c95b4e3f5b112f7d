/*
 * Sets a model's bones to a moment of a movement, builds one mesh of what the costume shows there,
 * chooses what part of it the picture holds, and hands both to Photograph. TakeMoment uses a fixed
 * window, TakePortrait one that depends on the framing and the figure's shape. A half that is
 * still 0 at the end means that Photograph fits the whole mesh. Each call has its own player,
 * bones and mesh.
 */
#include "tools/content/photo/Portrait.h"

#include <algorithm>
#include <stdexcept>
#include <string>

#include "engine/model/Pose.h"
#include "engine/render/Renderer.h"
#include "tools/content/photo/Photographer.h"

namespace content {

using namespace engine;

namespace {

/// A long thread has few corners: where nearly all of them stand much closer together, they alone fill the picture.
void LeaveOutThreads(const MeshData& mesh, Pose& pose) {
    std::vector<float> heights;
    Vec3 low{1e9f, 1e9f, 1e9f}, high = -low;
    for (const Vertex& v : mesh.vertices) heights.push_back(v.position.y);
    // Leaves the pose to be fitted as a whole. It also keeps the index for top in range: below 20
    // vertices, size / 20 would be 0 and the index one past the end.
    if (heights.size() < 100) return;
    std::sort(heights.begin(), heights.end());
    // Of 1000 sorted heights these are number 20 and number 950, so the lowest 2 and the highest 5
    // hundredths don't count.
    const float bottom = heights[heights.size() / 50], top = heights[heights.size() - heights.size() / 20];
    if (top - bottom > (heights.back() - heights.front()) * 0.5f) return;
    for (const Vertex& v : mesh.vertices) {
        if (v.position.y < bottom || v.position.y > top) continue;
        low = {std::min(low.x, v.position.x), bottom, std::min(low.z, v.position.z)};
        high = {std::max(high.x, v.position.x), top, std::max(high.z, v.position.z)};
    }
    pose.center = (low + high) * 0.5f;
    // The longest side fills 68 hundredths of the picture: a side of 1.36 gives a half of 1.
    pose.half = std::max({high.x - low.x, high.y - low.y, high.z - low.z}) * 0.5f / 0.68f;  // cards are narrower than they are high
}

constexpr float SmallHead = 0.8f;  // whose head is no higher than that can wear a hat as large as himself

/// Moves the upper edge up until nothing is cut off there.
void MakeRoomAbove(const MeshData& mesh, Pose& pose) {
    constexpr float Outline = 0.04f;
    float top = 0;
    for (const Vertex& v : mesh.vertices) top = std::max(top, v.position.y);
    // Centre and half each grow by half of what is missing, so the lower edge stays. With centre
    // 0.5, half 0.57 and a hat up to 1.23, 0.2 is missing: the picture then reaches from -0.07 to
    // 1.27.
    const float missing = std::max(top + Outline - (pose.center.y + pose.half), 0.0f);
    pose.center.y += missing / 2;
    pose.half += missing / 2;
}

// Starts inside out, so the first point sets both corners. A box that took no point has a negative
// side, which GoNearToFace uses to tell that no vertex hangs on the head.
struct Box {
    Vec3 low{1e9f, 1e9f, 1e9f}, high{-1e9f, -1e9f, -1e9f};

    void Take(Vec3 p) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
    }
    float Side() const { return std::max({high.x - low.x, high.y - low.y, high.z - low.z}); }
};

/// In a list a long body makes the face too small to be known.
void GoNearToFace(const MeshData& mesh, int head, Pose& pose) {
    constexpr float Small = 0.7f, Around = 0.72f, Least = 0.3f;  // of the face, and of the body
    Box face, body;
    for (const Vertex& v : mesh.vertices) {
        body.Take(v.position);
        if (v.bones[0] == head) face.Take(v.position);
    }
    // Leaves half at 0, by which TakePortrait knows that it has to frame the whole creature
    // instead.
    if (face.Side() <= 0 || face.Side() > body.Side() * Small) return;
    pose.tilt = {8, -18, 0};
    pose.half = std::max(face.Side() * Around, body.Side() * Least);
    pose.center = (face.low + face.high) * 0.5f;
    // With a face of 0.5 and a body of 2, half is 0.6 and the centre sinks by 0.6 - 0.28 = 0.32,
    // which brings the top of the face close to the upper edge.
    pose.center.y -= std::max(pose.half - face.Side() * 0.56f, 0.0f);  // what there is room for is chest, not air
}

/// All that a costume shows, where the bones have it.
MeshData Posed(const Model& model, const Costume& worn, const std::vector<BonePlace>& places) {
    MeshData mesh = model.MeshOf(worn, true);
    const MeshData soft = model.MeshOf(worn, false);
    const auto first = uint32_t(mesh.vertices.size());
    mesh.vertices.insert(mesh.vertices.end(), soft.vertices.begin(), soft.vertices.end());
    // The second mesh counts its vertices from 0, so its indices move up by the number already
    // there.
    for (const uint32_t index : soft.indices) mesh.indices.push_back(first + index);
    if (!places.empty())
        for (Vertex& v : mesh.vertices) {
            const BonePlace& bone = places[v.bones[0]];
            // Scale, turn and shift have to come in this order. Only a vertex's first bone moves
            // it, and normals are turned but not shifted.
            v.position = bone.at + Rotate(bone.turn, v.position * bone.scale);
            v.normal = Rotate(bone.turn, v.normal);
        }
    return mesh;
}

}  // namespace

Pixels TakeMoment(const Model& model, const char* state, float seconds, int pixels) {
    const Costume& costume = model.CostumeOf(0);
    StatePlayer player(&model);
    if (!player.Play(state)) throw std::runtime_error(std::string("a figure can't do ") + state);
    player.Step(seconds);
    std::vector<BonePlace> places(model.bones.size());
    PlaceBones(player, costume, places);
    Pose pose;
    pose.tilt = {6, 52, 0};
    // The window isn't fitted to the mesh, so the figure keeps its size and place from one moment
    // of a movement to the next. At scale 1 it reaches from -0.25 to 2.45 in height.
    pose.center = Vec3{0, 1.1f, 0} * costume.scale;
    pose.half = 1.35f * costume.scale;
    return Photograph(Posed(model, costume, places), pose, pixels);
}

Pixels TakePortrait(const Model& model, int number, Framing framing, int pixels) {
    const Costume& costume = model.CostumeOf(number);
    StatePlayer player(&model);
    player.Step(0.4f);
    std::vector<BonePlace> places(model.bones.size());
    PlaceBones(player, costume, places);

    // A copy, because the weapons are taken out of it for a face while the model's own costume has
    // to stay whole.
    Costume worn = costume;
    if (framing == Framing::Face)
        std::erase_if(worn.parts, [&](uint16_t part) { return model.parts[part].name == "weapon" || model.parts[part].name == "offhand"; });
    const MeshData mesh = Posed(model, worn, places);

    Pose pose;
    pose.tilt = {14, -30, 0};
    const int head = model.FindBone("head");
    if (framing == Framing::Creature) {
        if (head >= 0) GoNearToFace(mesh, head, pose);
    } else if (framing != Framing::Whole && head >= 0) {
        pose.tilt = {5, -16, 0};
        pose.center = places[size_t(head)].at + Vec3{0, 0.17f, 0} * costume.scale;
        // At scale 1 half is 0.57 for a card and about 0.39 for a face, which is thus shown 1.45
        // times as large.
        pose.half = 0.57f * costume.scale / (framing == Framing::Face ? 1.45f : 1.0f);
        if (framing == Framing::Card && places[size_t(head)].at.y < SmallHead) MakeRoomAbove(mesh, pose);
    }
    if (framing == Framing::Whole || (framing == Framing::Creature && pose.half == 0)) LeaveOutThreads(mesh, pose);
    return Photograph(mesh, pose, pixels);
}

}  // namespace content
