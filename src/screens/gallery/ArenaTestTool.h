#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/base/PerWorld.h"
#include "engine/object/Component.h"

namespace game {

struct ActorSchema;

/// Put on an object of a scene, it holds a rule and bots with which live battles can be tried. The game itself doesn't ask it.
class ArenaTestTool : public Component {
    COMPONENT(ArenaTestTool, Component)
public:
    struct Rule {
        bool enabled = false;
        int32_t reviveDuration = 0;
        static const RecordType Type;
    };
    struct BotInfo {
        int32_t teamFlag = 0, race = 0, level = 0, grade = 0;
        static const RecordType Type;
    };

    /// The latest one. Null without any.
    static ArenaTestTool* Instance() { return _instance.Get(); }
    /// A new hero for each bot of that side, each of a team of his own.
    List<Ptr<ActorSchema>> GetBots(int32_t flagType) const;

    Ptr<Rule> rule = std::make_shared<Rule>();
    List<Ptr<BotInfo>> bots;

protected:
    void OnCreate() override { _instance = this; }

private:
    static inline PerWorld<Ref<ArenaTestTool>> _instance;
};

}  // namespace game
