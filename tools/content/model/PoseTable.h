#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Func.h"
#include "engine/json/Json.h"
#include "engine/model/Model.h"

namespace content {

/// How far a figure follows its poses.
struct Manner {
    std::vector<float> motion;       // by bone: factor on the angles
    std::vector<engine::Vec3> bias;  // by bone: degrees added to every pose
    /// For bodies with proportions of their own: the height of the lowest point in a pose. Absent: the table's heights fit.
    engine::Func<float(const std::vector<engine::Quat>& turns)> lowest;
};

/// The key poses of content/look/poses.json, and the movement between them.
class PoseTable {
public:
    PoseTable(const engine::Json& table, const engine::Json& skeleton);

    /// The state that a figure with this way of fighting plays; empty when there is none.
    std::string StateFor(std::string_view way, std::string_view state) const;
    bool Has(std::string_view state) const { return Find(state) != nullptr; }
    float Length(std::string_view state) const;
    bool Loops(std::string_view state) const;

    /// 30 frames a second. Throws when there is no such state.
    engine::Clip MakeClip(std::string_view state, const Manner& manner) const;

private:
    struct Key {
        float time, air;
        std::string_view ease;
        engine::Vec3 root;
        std::vector<engine::Vec3> angles;  // by bone
    };
    struct State {
        std::string_view name;
        float length;
        bool loop, lags;
        std::vector<Key> keys;
    };
    const State* Find(std::string_view name) const;

    const engine::Json& table;
    std::vector<State> states;
    std::vector<float> lags;  // by bone: seconds
};

}  // namespace content
