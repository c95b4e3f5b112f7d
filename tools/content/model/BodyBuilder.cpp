/*
 * Builds a figure's bones, sockets, mesh parts and costumes from a JSON table and its recipe.
 * AddSkeleton has to run first, since shapes look up their bones and held things their sockets by
 * name. AddCostumes then makes each costume as a list of part numbers; Wear keeps a map of what is
 * built, so costumes share parts. Vertices store material numbers instead of colours, and each
 * costume gets a palette in that same order once all materials are known. MannerOfMoving reads the
 * finished bones, and its function for the lowest point also needs the first costume.
 */
#include "tools/content/model/BodyBuilder.h"

#include <algorithm>
#include <stdexcept>

#include "engine/model/Pose.h"
#include "engine/render/Renderer.h"
#include "engine/scenery/SceneryParts.h"
#include "engine/shapes/Shape.h"

namespace content {

using namespace engine;

namespace {

// Others follow these: effects hang on them, shots start there, speech rises from the jaw.
constexpr std::string_view ExposedBones[] = {"hips", "Bone001 Spine", "head", "bone001", "hand L", "hand R"};

bool IsOneOf(std::string_view name, std::initializer_list<std::string_view> names) {
    return std::find(names.begin(), names.end(), name) != names.end();
}

// Goes by the start of the name, so "leg L" and "leg R" both count.
bool BelongsToLegs(std::string_view bone) {
    for (const std::string_view start : {"hips", "leg", "shin", "foot", "skirt"})
        if (bone.starts_with(start)) return true;
    return false;
}

}  // namespace

void AddPart(Model& model, const std::string& name, const MeshData& mesh, bool castsShadow) {
    // 65,536 corners have the indexes 0 to 65,535, the most that 16 bits can tell apart.
    if (mesh.vertices.size() > 65536) throw std::runtime_error("the part " + name + " of " + model.name + " has too many corners");
    ModelPart& part = model.parts.emplace_back();
    part.name = name;
    part.castsShadow = castsShadow;
    for (const Vertex& v : mesh.vertices) {
        // Squeezes -1 to 1 into a signed byte: 1 becomes 127, 0.5 becomes 64. Normals must have
        // unit length, or the byte overflows.
        const auto share = [](float n) { return int8_t(std::lround(n * 127)); };
        // Only the first bone is kept: each vertex follows a single bone. The mesh's colour is the
        // material number.
        part.vertices.push_back({v.position, {share(v.normal.x), share(v.normal.y), share(v.normal.z)}, v.bones[0], v.color});
    }
    part.indices.assign(mesh.indices.begin(), mesh.indices.end());
}

BodyBuilder::BodyBuilder(Model& model, const Json& table, std::string_view figure)
    : model(model), table(table), figure(figure), recipe(table, figure) {}

void BodyBuilder::AddSkeleton() {
    const Json& rest = recipe["rest"];
    for (const Json& from : table["skeleton"]) {
        Bone& bone = model.bones.emplace_back();
        bone.name = from["name"].Text();
        // Looks only among the bones added so far, so the table must list parents before their
        // children. MannerOfMoving relies on that order too.
        bone.parent = from["parent"].IsText() ? model.FindBone(from["parent"].Text()) : -1;
        // A figure's own rest place wins over the table's.
        bone.at = Vec3Of(rest.Has(bone.name) ? rest[bone.name.View()] : from["at"]);
        // AddTo widens the trunk by the same factor, so the arms move out with it: at a build of
        // 1.2, an x of 0.2 becomes 0.24.
        if (IsOneOf(bone.name, {"arm L", "arm R"})) bone.at.x *= recipe["build"].Float(1);
        bone.exposed = std::find(std::begin(ExposedBones), std::end(ExposedBones), bone.name.View()) != std::end(ExposedBones);
    }
    for (const Json& from : table["sockets"]) {
        // A socket without a bone gets -1.
        const int bone = from["bone"].IsText() ? model.FindBone(from["bone"].Text()) : -1;
        model.sockets.push_back({String(from.Name()), bone, Vec3Of(from["at"]), Euler(Vec3Of(from["rot"]))});
    }
}

uint8_t BodyBuilder::BoneNumber(std::string_view name) const {
    const int found = model.FindBone(name);
    // A misspelt bone stops the build here instead of tying vertices to a wrong one.
    if (found < 0) throw std::runtime_error("the figure " + figure + " has no bone " + std::string(name));
    return uint8_t(found);
}

void BodyBuilder::AddTo(MeshData& mesh, const Json& shape, std::string_view bone, const Mat4& before) {
    const auto surface = [this](std::string_view name) {
        auto at = std::find(materials.begin(), materials.end(), name);
        // New materials go to the end, because vertices already built hold the earlier numbers:
        // after skin 0 and cloth 1, hair gets 2. The insertion may move the list, so `at` is taken
        // anew.
        if (at == materials.end()) at = materials.insert(at, std::string(name));
        return ShapeSurface{uint32_t(at - materials.begin()), {}};
    };
    const auto add = [&](std::string_view to, const Mat4& place) {
        const float build = IsOneOf(to, {"Bone001 Spine", "hips", "skirt"}) ? recipe["build"].Float(1) : 1;
        // Read from right to left: the shape's own place, then `before`, then the build, which
        // widens x and z but leaves the height. At 1.2, a corner at x 0.5 ends at 0.6.
        AddShape(mesh, shape, Mat4::Compose({}, {}, {build, 1, build}) * before * place, surface, BoneNumber(to));
    };
    add(bone, ShapePlace(shape));
    if (!shape["mirror"].Bool()) return;
    std::string other(bone);
    // "hand L" becomes "hand R". A bone without a side keeps its name, so both halves hang on it.
    if (other.ends_with(" L")) other.back() = 'R';
    add(other, Mirrored(ShapePlace(shape)));
}

BodyBuilder::Indexes BodyBuilder::Keep(const std::string& name, const MeshData& casting, const MeshData& soft) {
    Indexes made;
    const auto add = [&](const MeshData& mesh, bool castsShadow) {
        if (mesh.indices.empty()) return;
        // Taken before the part is added, so it is the number that the part will get. An empty
        // mesh makes no part, and the result has at most two numbers.
        made.push_back(uint16_t(model.parts.size()));
        AddPart(model, name, mesh, castsShadow);
    };
    add(casting, true);
    add(soft, false);
    return made;
}

BodyBuilder::Indexes BodyBuilder::BuildShapes(const std::string& name, const std::vector<const Json*>& shapes, bool castsShadow) {
    MeshData casting, soft;
    for (const Json* shape : shapes)
        AddTo(castsShadow && (*shape)["cast"].Bool(true) ? casting : soft, *shape, (*shape)["bone"].Text(), {});
    return Keep(name, casting, soft);
}

BodyBuilder::Indexes BodyBuilder::BuildHeld(const std::string& socketName, const std::string& group, const std::string& name) {
    const Json& thing = table["parts"]["held"][name];
    if (thing["shapes"].IsNull()) throw std::runtime_error("nothing to hold is called " + name + ", or it has no shapes");
    const Socket& socket = *model.FindSocket(socketName);
    // The thing is first turned by its grip and shifted, then carried to the socket, all in the
    // space of the socket's bone.
    const Mat4 place =
        Mat4::Compose(socket.at, socket.turn, {1, 1, 1}) * Mat4::Compose(Vec3Of(thing["shift"]), Euler(Vec3Of(thing["grip"])), {1, 1, 1});
    MeshData casting, soft;
    for (const Json& shape : thing["shapes"])
        AddTo(shape["cast"].Bool(true) ? casting : soft, shape, model.bones[size_t(socket.bone)].name, place);
    const Indexes made = Keep(group, casting, soft);
    // MannerOfMoving leaves these parts out when it looks for the lowest point.
    held.insert(held.end(), made.begin(), made.end());
    return made;
}

void BodyBuilder::Wear(Costume& costume, const std::string& name, const Func<Indexes()>& build) {
    const auto found = built.find(name);
    // `build` runs only the first time a name is worn; later costumes get the same part numbers.
    // Whatever changes the mesh must therefore be in the name.
    const Indexes& parts = found != built.end() ? found->second : built.emplace(name, build()).first->second;
    costume.parts.insert(costume.parts.end(), parts.begin(), parts.end());
}

void BodyBuilder::WearPiece(Costume& costume, const char* group, std::string_view piece) {
    const Json& shapes = table["parts"][group][piece];
    if (shapes.IsNull()) throw std::runtime_error("no " + std::string(group) + " is called " + std::string(piece));
    Wear(costume, std::string(group) + " " + std::string(piece), [&] {
        std::vector<const Json*> all;
        for (const Json& shape : shapes) all.push_back(&shape);
        return BuildShapes(group, all, std::string_view(group) != "hat");  // a hat's shadow would hide the face
    });
}

/// Another face takes the place of `face`. What lies over it stays: lashes.
void BodyBuilder::AddFacials(Costume& costume, std::string_view face) {
    Costume usual;
    // The costume already wears this face, so this builds nothing and only fetches its part
    // numbers.
    WearPiece(usual, "face", face);
    for (const Json& from : table["facials"]) {
        Costume other;
        WearPiece(other, "face", from.Text());
        Costume::Facial& facial = costume.facials.emplace_back();
        facial.name = from.Name();
        facial.parts = std::move(other.parts);
        // If the costume has parts 0, 1, 2 and 3, its face is 1 and the other face is 7, the
        // facial gets 7, 0, 2 and 3.
        for (const uint16_t part : costume.parts)
            if (std::find(usual.parts.begin(), usual.parts.end(), part) == usual.parts.end()) facial.parts.push_back(part);
    }
}

Costume BodyBuilder::MakeCostume(int number) {
    const Recipe worn(table, figure, number);
    Costume costume;
    costume.number = number;
    costume.scale = worn["height"].Float(1);
    costume.headScale = worn["head"].Float(1);
    for (const char* group : {"body", "face", "outfit", "hair", "beard", "hat", "cloak", "extra"})
        for (const std::string_view piece : worn.Pieces(group)) WearPiece(costume, group, piece);
    Wear(costume, "own", [&] { return BuildShapes("own", worn.OwnShapes(), true); });
    // The socket is part of the name, since the same thing in the other hand stands elsewhere and
    // needs its own mesh.
    for (const auto& [socket, group] : {std::pair("right hand", "weapon"), {"left hand", "offhand"}, {"back", "pack"}})
        for (const std::string_view piece : worn.Pieces(group))
            Wear(costume, std::string(socket) + " " + std::string(piece), [&] { return BuildHeld(socket, group, std::string(piece)); });
    // Must come last: each facial copies the costume's other parts as they are now.
    if (const auto faces = worn.Pieces("face"); !faces.empty()) AddFacials(costume, faces.front());
    return costume;
}

void BodyBuilder::AddCostumes() {
    for (const int number : recipe.Costumes()) model.costumes.push_back(MakeCostume(number));
    // Only now are all materials known: every palette has them all.
    for (Costume& costume : model.costumes) {
        const Recipe worn(table, figure, costume.number);
        // A costume gets entries for materials it doesn't wear as well. If one of its parts uses
        // number 5, 0 to 4 must be filled too.
        for (const std::string& material : materials) costume.palette.push_back(worn.Surface(material));
    }
}

Manner BodyBuilder::MannerOfMoving() const {
    Manner manner;
    const bool ownProportions = recipe["rest"].IsObject();
    const float motion = recipe["motion"].Float(1);
    for (const Bone& bone : model.bones) {
        // Legs keep their angles, so that feet stay on the ground.
        manner.motion.push_back(!ownProportions && BelongsToLegs(bone.name) ? 1 : motion);
        manner.bias.push_back(Vec3Of(recipe["bias"][bone.name.View()]));
    }
    if (!ownProportions) return manner;
    manner.lowest = [this](const std::vector<Quat>& turns) {
        const Costume& costume = model.costumes.front();
        std::vector<Mat4> bones;
        std::vector<BonePlace> places;
        for (size_t b = 0; b < model.bones.size(); ++b) {
            const Bone& bone = model.bones[b];
            const BonePlace local{bone.at, turns[b], bone.name == "head" ? costume.headScale : 1};
            // A parent's place is already in the list, as parents come first.
            places.push_back(bone.parent < 0 ? local : places[size_t(bone.parent)] * local);
            bones.push_back(places.back().Matrix());
        }
        // The start is also the answer when there is nothing to measure.
        float lowest = 9;
        for (const uint16_t part : costume.parts) {
            if (std::find(held.begin(), held.end(), part) != held.end()) continue;
            for (const ModelVertex& v : model.parts[part].vertices) lowest = std::min(lowest, bones[v.bone].Point(v.position).y);
        }
        return lowest;
    };
    return manner;
}

}  // namespace content
