#pragma once

#include <string_view>
#include <vector>

#include "engine/base/Dict.h"
#include "engine/base/Math.h"
#include "engine/base/Ptr.h"
#include "engine/base/String.h"

namespace engine {

class Json;

/// What lies under a text: night for lists over a scene, paper for what is read and decided.
enum class Ground : uint8_t { Night, Paper };

struct GroundColors {
    Color surface, raised, hollow, line;
    Color text, muted, accent, good, danger, info;
};

struct RarityLook {
    String name;
    Color light, deep, text;
    String mark;  // the sign that is repeated: "diamond" or "star"
    int marks = 0;
};

struct ShadowLook {
    float y = 0, blur = 0, alpha = 0;
};

/// A movement of the interface, in seconds.
struct MotionLook {
    float time = 0;  // in, down, or once
    float back = 0;  // out, up; 0 where nothing returns
    float each = 0;  // from one list entry to the next
    int most = 0;    // so many entries move at all; 0 is every one
    String ease = "out";
};

/// The one place for colours, sizes, distances and times of the interface. Lengths are units.
class Theme {
public:
    /// Reads theme.json. Null, with the reason logged, when it is missing or broken.
    static Ptr<Theme> Load(const String& path);
    static Ptr<Theme> Read(const Json& json);

    const GroundColors& On(Ground ground) const { return grounds[size_t(ground)]; }
    const RarityLook& Rarity(int no) const;  // 1 to 8; others read as the nearest

    /// Any colour by its way through the file: "paper.accent", "onButton.primary", "element.fire", "dim". White for an unknown one.
    Color GetColor(std::string_view path) const;
    /// Any number likewise: "space.screenMargin", "shape.radius.panel", "type.line.body". 0 for an unknown one.
    float Number(std::string_view path) const;
    /// "title", "body", ...
    int TextSize(std::string_view use) const;

    const ShadowLook& Shadow(std::string_view name) const;
    const MotionLook& Motion(std::string_view name) const;
    /// How far a movement is after the share `t` (0 to 1) of its time; "back" swings past 1 and returns.
    float Ease(std::string_view ease, float t) const;

private:
    void ReportOnce(std::string_view what, std::string_view name) const;

    GroundColors grounds[2];
    std::vector<RarityLook> rarities;
    Dict<String, Color> colors;
    Dict<String, float> numbers;
    Dict<String, ShadowLook> shadows;
    Dict<String, MotionLook> motions;
    Dict<String, Vec4> easings;
    mutable Dict<String, bool> reported;
};

}  // namespace engine
