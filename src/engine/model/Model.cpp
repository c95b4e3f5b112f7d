/*
 * Stores a model as bytes, reads it back with checks, and works out turns, root positions and
 * meshes from it. One set of Put functions walks the members for both Writer and Reader, so the
 * two keep the same order. Read tests the mark, takes in the members, and hands out a model only
 * if the bytes were used up exactly and HoldsTogether found the indexes in range; TurnAt, RootAt
 * and MeshOf rely on that and index without tests. MeshOf picks the parts for a costume, face and
 * held thing, and Add turns them into vertices.
 */
#include "engine/model/Model.h"

#include <algorithm>
#include <cstring>

#include "engine/base/LetterCase.h"
#include "engine/render/Renderer.h"

namespace engine {
namespace {

template <class T>
int Find(const std::vector<T>& things, std::string_view name) {
    for (size_t i = 0; i < things.size(); ++i)
        if (SameIgnoringCase(things[i].name, name)) return int(i);
    return -1;
}

// The file holds bare values without names of members, so bytes written for another order of
// members would be misread; this mark is what tells them apart.
constexpr std::string_view Mark = "model 3\n";

// One list of members serves reading and writing. Numbers stand as in memory, which is little-endian everywhere we run.

class Writer {
public:
    static constexpr bool Reads = false;
    std::string out;

    template <class T>
    void Raw(const T* data, size_t count) {
        out.append(reinterpret_cast<const char*>(data), count * sizeof(T));
    }
    void Size(size_t& count) {
        const auto number = uint32_t(count);
        Raw(&number, 1);
    }
};

class Reader {
public:
    static constexpr bool Reads = true;
    std::string_view rest;
    bool sound = true;

    template <class T>
    void Raw(T* data, size_t count) {
        // Dividing keeps `count * sizeof(T)` from overflowing. On failure the target stays as it
        // was and reading goes on; Read looks at `sound` at the end.
        if (rest.size() / sizeof(T) < count) {
            sound = false;
            return;
        }
        // An empty vector may give a null pointer, which memcpy must not get even for 0 bytes.
        if (count) std::memcpy(data, rest.data(), count * sizeof(T));
        rest.remove_prefix(count * sizeof(T));
    }
    void Size(size_t& count) {
        uint32_t number = 0;
        Raw(&number, 1);
        // Every element takes a byte at least, so a damaged count can't ask for more memory than the file has.
        if (number > rest.size()) sound = false;
        // Once `sound` is false each later count is 0, so the remaining lists come out empty and
        // reading soon ends.
        count = sound ? number : 0;
    }
};

// Written as it lies in memory, so a change to the layout of such a type changes the file too.
template <class F, class T>
    requires std::is_trivially_copyable_v<T>
void Put(F& file, T& value) {
    file.Raw(&value, 1);
}
template <class F>
void Put(F& file, bool& value) {
    // Goes through a byte since a damaged file may hold 7, say, which is no valid bool; here it
    // becomes true.
    uint8_t byte = value;
    file.Raw(&byte, 1);
    value = byte != 0;
}
template <class F>
void Put(F& file, String& text) {
    size_t size = text.size();
    file.Size(size);
    if constexpr (F::Reads) text = String(std::string(size, ' '));
    file.Raw(text.data(), size);
}
template <class F>
void Put(F& file, Bone& v);
template <class F>
void Put(F& file, Socket& v);
template <class F>
void Put(F& file, Clip& v);
template <class F>
void Put(F& file, ModelEvent& v);
template <class F>
void Put(F& file, ModelExit& v);
template <class F>
void Put(F& file, ModelState& v);
template <class F>
void Put(F& file, ModelPart& v);
template <class F>
void Put(F& file, Costume& v);

template <class F, class T>
void Put(F& file, std::vector<T>& list) {
    size_t size = list.size();
    file.Size(size);
    if constexpr (std::is_trivially_copyable_v<T>) {
        if constexpr (F::Reads) {
            // Size compared the count with bytes, not with elements: 100 elements of 4 bytes pass
            // it with 150 bytes left, but 150 / 4 = 37 turns them away here, before memory is
            // taken.
            if (file.rest.size() / sizeof(T) < size) {
                file.sound = false;
                return;
            }
            list.resize(size);
        }
        file.Raw(list.data(), size);
    } else {
        if constexpr (F::Reads) list.resize(size);
        for (T& value : list) Put(file, value);
    }
}

template <class F, class... T>
void All(F& file, T&... values) {
    (Put(file, values), ...);
}

template <class F>
void Put(F& file, Bone& v) {
    All(file, v.name, v.parent, v.at, v.exposed);
}
template <class F>
void Put(F& file, Socket& v) {
    All(file, v.name, v.bone, v.at, v.turn, v.exposed);
}
template <class F>
void Put(F& file, Clip& v) {
    All(file, v.frames, v.tracks, v.turns, v.root);
}
template <class F>
void Put(F& file, ModelEvent& v) {
    All(file, v.time, v.function, v.text);
}
template <class F>
void Put(F& file, ModelExit& v) {
    All(file, v.to, v.atEnd, v.parameter, v.value, v.fade);
}
template <class F>
void Put(F& file, ModelState& v) {
    All(file, v.name, v.clip, v.length, v.loop, v.hit, v.events, v.exits, v.speed, v.movable, v.interruptable);
}
template <class F>
void Put(F& file, ModelPart& v) {
    All(file, v.name, v.castsShadow, v.vertices, v.indices);
}
template <class F>
void Put(F& file, Costume::Facial& v) {
    All(file, v.name, v.parts);
}
template <class F>
void Put(F& file, Costume& v) {
    All(file, v.number, v.scale, v.headScale, v.palette, v.parts, v.facials);
}
template <class F>
void Put(F& file, Model& v) {
    All(file, v.name, v.bones, v.sockets, v.parts, v.costumes, v.clips, v.states);
}

bool Below(int index, size_t count) { return index >= 0 && size_t(index) < count; }

/// Whether everything that is named by its number exists, so that nobody else has to look.
bool HoldsTogether(const Model& m) {
    if (m.bones.size() > MostBones || m.costumes.empty() || m.states.empty()) return false;
    // A parent comes before its children, which rules out circles: bone 3 may hang on 0, 1, 2 or
    // on none (-1). Walks up the parents, as in Figure::MakeFollowers, end because of this.
    for (size_t i = 0; i < m.bones.size(); ++i)
        if (m.bones[i].parent != -1 && !Below(m.bones[i].parent, i)) return false;
    for (const Socket& s : m.sockets)
        if (s.bone != -1 && !Below(s.bone, m.bones.size())) return false;
    for (const Clip& c : m.clips) {
        if (c.frames < 1 || c.tracks.size() != m.bones.size() || (c.root.size() != 1 && c.root.size() != size_t(c.frames))) return false;
        // A still track has one turn, a moving one a turn per frame: with `first` 90 and 30 frames
        // the clip needs 120 turns. The sum is taken in 64 bits so that it can't wrap round.
        for (const Clip::Track& t : c.tracks)
            if (uint64_t(t.first) + (t.still ? 1 : uint64_t(c.frames)) > c.turns.size()) return false;
    }
    for (const ModelState& s : m.states) {
        // `!(s.length > 0)` refuses NaN as well, which `s.length <= 0` would let through.
        if ((s.clip != -1 && !Below(s.clip, m.clips.size())) || !(s.length > 0)) return false;
        for (const ModelExit& e : s.exits)
            if (!Below(e.to, m.states.size())) return false;
    }
    // Parts are not tied to one costume, so their surfaces have to exist even in the smallest
    // palette.
    size_t colors = ~size_t(0);
    for (const Costume& c : m.costumes) {
        colors = std::min(colors, c.palette.size());
        const auto exist = [&](const std::vector<uint16_t>& parts) {
            return std::all_of(parts.begin(), parts.end(), [&](uint16_t part) { return part < m.parts.size(); });
        };
        if (!exist(c.parts)) return false;
        for (const Costume::Facial& facial : c.facials)
            if (!exist(facial.parts)) return false;
    }
    for (const ModelPart& p : m.parts) {
        // In a model without bones a vertex may still name bone 0.
        for (const ModelVertex& v : p.vertices)
            if (v.surface >= colors || v.bone >= std::max(m.bones.size(), size_t(1))) return false;
        for (const uint16_t i : p.indices)
            if (i >= p.vertices.size()) return false;
    }
    return true;
}

}  // namespace

// Mixes the two stored turns around `share`, which runs from 0 to 1 over the clip. With 5 frames,
// 0.6 gives frame 2.4: turn 2 weighs 0.6 and turn 3 weighs 0.4. At 1 the frame is 4, but `before`
// stops at 3 so that a second turn exists, which then has the full weight. A single frame is mixed
// with itself.
Quat Clip::TurnAt(size_t bone, float share) const {
    const Track& track = tracks[bone];
    constexpr float Unit = 1.0f / 32767;
    const Turn* at = turns.data() + track.first;
    if (track.still) return {float(at->x) * Unit, float(at->y) * Unit, float(at->z) * Unit, float(at->w) * Unit};
    const float frame = Clamp01(share) * float(frames - 1);
    const int before = std::min(int(frame), std::max(frames - 2, 0));
    at += before;
    const Turn& a = at[0];
    const Turn& b = at[frames > 1 ? 1 : 0];
    // Neighbours lie close together and on the same side, so the straight way between them will do.
    const float wb = (frame - float(before)) * Unit, wa = Unit - wb;
    const Quat q{float(a.x) * wa + float(b.x) * wb, float(a.y) * wa + float(b.y) * wb, float(a.z) * wa + float(b.z) * wb,
                 float(a.w) * wa + float(b.w) * wb};
    // A straight mix of two different unit quaternions is shorter than 1, so it is stretched back.
    const float scale = 1 / std::sqrt(q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w);
    return {q.x * scale, q.y * scale, q.z * scale, q.w * scale};
}

Vec3 Clip::RootAt(float share) const {
    // From two entries on there is one per frame, so `frames - 2` below is not negative.
    if (root.size() < 2) return root.empty() ? Vec3() : root[0];
    const float frame = Clamp01(share) * float(frames - 1);
    const int before = std::min(int(frame), frames - 2);
    return Lerp(root[size_t(before)], root[size_t(before) + 1], frame - float(before));
}

int Model::FindBone(std::string_view wanted) const { return Find(bones, wanted); }
int Model::FindState(std::string_view wanted) const { return Find(states, wanted); }
const Socket* Model::FindSocket(std::string_view wanted) const {
    const int found = Find(sockets, wanted);
    return found < 0 ? nullptr : &sockets[size_t(found)];
}

const Costume& Model::CostumeOf(int number) const {
    for (const Costume& costume : costumes)
        if (costume.number == number) return costume;
    // An unknown number gives the first costume; HoldsTogether refuses a model without any.
    return costumes.front();
}

const Costume::Facial* Costume::FindFacial(std::string_view wanted) const {
    const int found = Find(facials, wanted);
    return found < 0 ? nullptr : &facials[size_t(found)];
}

/// As light or dark as it was, in another colour.
static uint32_t Painted(uint32_t packed, Color paint) {
    constexpr float Middle = 0.62f, Covers = 0.8f;  // how light wood and steel are, and how much of them the paint hides
    const auto part = [packed](int shift) { return float(packed >> shift & 255) / 255; };
    const Color own{part(0), part(8), part(16), part(24)};
    // Lightness is measured against Middle and carried over to the paint. A grey of 0.31 has light
    // 0.5; under red paint (1, 0, 0) its red becomes 0.31 + (0.5 - 0.31) * 0.8 = 0.462, and its
    // green and blue 0.062.
    const float light = (own.r * 0.3f + own.g * 0.59f + own.b * 0.11f) / Middle;
    const auto mixed = [&](float from, float to) { return Clamp01(from + (to * light - from) * Covers); };
    return Color{mixed(own.r, paint.r), mixed(own.g, paint.g), mixed(own.b, paint.b), own.a}.Packed();
}

static void Add(MeshData& mesh, const ModelPart& part, const Costume& costume, Color paint) {
    // A part's indices count from its own first vertex: with 100 vertices already in the mesh,
    // index 3 becomes 103.
    const auto first = uint32_t(mesh.vertices.size());
    for (const ModelVertex& v : part.vertices) {
        const Costume::Surface& surface = costume.palette[v.surface];
        const bool shines = surface.surface[0] > 0;  // paint covers wood and steel, and never a light
        Vertex& to = mesh.vertices.emplace_back();
        to.position = v.position;
        to.normal = {float(v.normal[0]) / 127, float(v.normal[1]) / 127, float(v.normal[2]) / 127};
        to.color = paint.a > 0 && !shines ? Painted(surface.color, paint) : surface.color;
        to.surface = surface.surface;
        to.bones[0] = v.bone;
    }
    for (const uint16_t i : part.indices) mesh.indices.push_back(first + i);
}

/// Whoever takes something else lays down what he had, in the left hand, too, if that is needed.
static bool IsLaidDown(const ModelPart& part, const Held& held) {
    return held.thing && (part.name == "weapon" || (part.name == "offhand" && Find(held.thing->parts, "left hand") >= 0));
}

MeshData Model::MeshOf(const Costume& costume, bool castsShadow, std::string_view facial, const Held& held) const {
    MeshData mesh;
    const Costume::Facial* expression = costume.FindFacial(facial);
    // An expression replaces the costume's part list as a whole; what it leaves out is not drawn.
    for (const uint16_t index : expression ? expression->parts : costume.parts) {
        const ModelPart& part = parts[index];
        if (part.castsShadow != castsShadow || IsLaidDown(part, held)) continue;
        Add(mesh, part, costume, part.name == "weapon" ? held.paint : Color{0, 0, 0, 0});
    }
    if (!held.thing) return mesh;
    for (const ModelPart& part : held.thing->parts) {
        // Parts of a held thing are matched by name to sockets of this model, and those without a
        // socket on a bone are left out.
        const Socket* hand = FindSocket(part.name);
        if (part.castsShadow != castsShadow || !hand || hand->bone < 0) continue;
        const size_t first = mesh.vertices.size();
        Add(mesh, part, held.thing->costumes.front(), {0, 0, 0, 0});
        // Only the vertices just added are moved to the socket and bound to its bone, so they
        // follow the hand whatever bones the thing itself has.
        for (size_t i = first; i < mesh.vertices.size(); ++i) {
            Vertex& v = mesh.vertices[i];
            v.position = hand->at + Rotate(hand->turn, v.position);
            v.normal = Rotate(hand->turn, v.normal);
            v.bones[0] = uint8_t(hand->bone);
        }
    }
    return mesh;
}

std::string Model::Write() const {
    Writer file;
    file.out = Mark;
    Put(file, const_cast<Model&>(*this));  // writing changes nothing
    return std::move(file.out);
}

Ptr<const Model> Model::Read(std::string_view bytes, String* error) {
    const auto refuse = [&](const char* why) {
        if (error) *error = why;
        return nullptr;
    };
    if (!bytes.starts_with(Mark)) return refuse("not a model, or of another version");
    Reader file;
    file.rest = bytes.substr(Mark.size());
    const auto model = std::make_shared<Model>();
    Put(file, *model);
    // Bytes left over count as damage too. This comes before HoldsTogether, since a read that
    // broke off leaves empty lists, which would be refused for the wrong reason.
    if (!file.sound || !file.rest.empty()) return refuse("the model's file is cut short or damaged");
    if (!HoldsTogether(*model)) return refuse("the model names bones, clips or parts that it does not have");
    return model;
}

}  // namespace engine
