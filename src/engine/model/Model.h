#pragma once

#include <vector>

#include "engine/base/Ptr.h"
#include "engine/base/String.h"
#include "engine/render/Renderer.h"

namespace engine {

struct Bone {
    String name;  // "Bone001 Spine", "hand R" ...
    int parent = -1;
    Vec3 at;  // from the parent, at rest
    /// Others may follow it: Figure makes an object of this name for it.
    bool exposed = false;
};

/// A place to hang things on: "right hand", "head", "back", "ground", "speech", "camera".
struct Socket {
    String name;
    int bone = -1;  // none: the ground between the feet
    Vec3 at;
    Quat turn;
    bool exposed = false;  // Figure makes an object of this name for it
};

/// Movement of all bones, kept as evenly spaced frames; the last one stands at the end.
struct Clip {
    struct Turn {  // shares of 32767
        int16_t x = 0, y = 0, z = 0, w = 32767;
    };
    struct Track {
        uint32_t first = 0;
        uint32_t still = 1;  // one frame for the whole clip
    };
    int frames = 1;
    std::vector<Track> tracks;  // by bone
    std::vector<Turn> turns;
    std::vector<Vec3> root;  // of the first bone, from its rest; one for each frame, or a single one

    /// `share` runs from 0 to 1 over the clip.
    Quat TurnAt(size_t bone, float share) const;
    Vec3 RootAt(float share) const;
};

/// Something that happens at a moment of a state: the name of what it calls, and its text.
struct ModelEvent {
    float time = 0;  // seconds
    String function, text;
};

/// A way out of a state that nobody asks for.
struct ModelExit {
    int to = 0;
    bool atEnd = false;  // only once the clip has been played
    String parameter;    // and only while this one has the value
    bool value = false;
    float fade = 0.12f;  // seconds
};

/// What a figure can do: "stay1", "attack1" ... Names are in lower case.
struct ModelState {
    String name;
    int clip = -1;  // none: it stands still
    float length = 1;
    bool loop = false;
    float hit = -1;                  // second at which the blow lands; negative: there is none
    std::vector<ModelEvent> events;  // by time
    std::vector<ModelExit> exits;    // the first that applies
    float speed = 1;                 // of its clip
    bool movable = false;            // one may walk in it
    bool interruptable = false;      // something else may begin before it is over
};

struct ModelVertex {
    Vec3 position;  // beside its bone
    int8_t normal[3];
    uint8_t bone;
    uint32_t surface;  // in the costume's palette
};
struct ModelPart {
    String name;  // "hat", "weapon" ...
    bool castsShadow = true;
    std::vector<ModelVertex> vertices;
    std::vector<uint16_t> indices;
};

/// What a figure wears: colours for everything, and which parts it has on.
struct Costume {
    int number = 0;
    float scale = 1, headScale = 1;
    struct Surface {
        uint32_t color;
        std::array<uint8_t, 4> surface;
    };
    struct Facial {  // an expression: the same parts with another face
        String name;
        std::vector<uint16_t> parts;
    };
    std::vector<Surface> palette;
    std::vector<uint16_t> parts;
    std::vector<Facial> facials;

    const Facial* FindFacial(std::string_view name) const;  // null: no such expression; ignores case
};

struct Model;

/// What a figure has in its hands in place of what it was made with.
struct Held {
    Color paint{0, 0, 0, 0};  // over what its right hand holds, which stays as light or dark; lights stay as they are. Clear: none
    /// Another thing. Its parts are called after the sockets that hold them: "right hand", "left hand".
    Ptr<const Model> thing;

    bool operator==(const Held&) const = default;
};

/// A figure, creature or thing as the content tool has built it: skeleton, parts, costumes, clips and states.
/// It stands at 0,0,0, looks along +z and has its true size.
struct Model {
    static constexpr const char* AssetKind = "model";

    String name;
    std::vector<Bone> bones;  // parents before children; none: a thing that never bends
    std::vector<Socket> sockets;
    std::vector<ModelPart> parts;
    std::vector<Costume> costumes;  // the first is the figure as everybody knows it
    std::vector<Clip> clips;
    std::vector<ModelState> states;  // the first is where it starts, and comes back to

    int FindBone(std::string_view name) const;   // -1: none such; ignores case
    int FindState(std::string_view name) const;  // -1: none such; ignores case
    const Socket* FindSocket(std::string_view name) const;
    const Costume& CostumeOf(int number) const;  // an unknown one gives the first

    /// All parts of a costume that do, or do not, cast a shadow, as one mesh. Without an expression it has the face that everybody knows.
    MeshData MeshOf(const Costume& costume, bool castsShadow, std::string_view facial = {}, const Held& held = {}) const;

    std::string Write() const;
    /// Null when the bytes are no model; `error` then says why.
    static Ptr<const Model> Read(std::string_view bytes, String* error = nullptr);
};

/// The shader takes no more.
inline constexpr size_t MostBones = 40;

}  // namespace engine
