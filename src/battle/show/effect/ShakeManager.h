#pragma once

#include <vector>

#include "core/Singleton.h"
#include "engine/object/Component.h"

namespace engine {
struct RecordType;
}

namespace game {

struct ShakeConfig {
    float intensity = 0.1f;  // how far it jumps, in the object's own measure
    float decay = 0.1f;      // less of that each second
    float duration = 0.1f;
    static const RecordType Type;
};

/// Jiggles objects for a moment and puts them back: a gauge that runs out, a thing that is struck. It only shows: nothing that a battle
/// decides may stand on what is shaken.
class ShakeManager : public Component, public Singleton<ShakeManager> {
    COMPONENT(ShakeManager, Component)
public:
    static constexpr const char* ObjectName = "~ShakeManager";

    /// Whatever is shaking already goes on as it does.
    void Shake(GameObject& target, const ShakeConfig& config);
    void UpdateByTime(float seconds);

protected:
    void OnUpdate() override;

private:
    struct Descr {
        Ref<GameObject> target;
        Vec3 position;  // where it stood, and will stand again
        ShakeConfig config;
        float timer = 0;
    };
    std::vector<Descr> _descrs;
};

}  // namespace game
