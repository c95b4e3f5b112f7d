#pragma once

#include "battle/rules/actor/Character.h"
#include "engine/base/PerWorld.h"

namespace game {

/// The companion in a scene, above its figure: turns, moves and says something when it is greeted.
class Rozo : public Component {
    COMPONENT(Rozo, Component)
public:
    enum class MsgType : int32_t { None, Ballon, Speech };
    struct InteractionConfig {
        String name;
        float angle = 0;
        int32_t msgType = 0;
        String msg;
        int32_t state = int32_t(AnimationStateType::Stay1);
        static const RecordType Type;
    };

    /// On the companion that was made last; nothing for a name that it doesn't know.
    static void DoInteraction(const String& name);
    /// The companion in the scene; null while there is none.
    static Rozo* Instance() { return instance.Get(); }

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    void Do(const InteractionConfig& interaction);
    void Say(const InteractionConfig& interaction);

    static inline PerWorld<Ref<Rozo>> instance;
    float speechBallonHeightOffset = 0.2f;
    float speechBallonStayDuration = 2;  // 0: as long as the line takes to read
    float angleTransitionTime = 0.1f;
    List<Ptr<InteractionConfig>> interactions;
    float _targetAngle = 0, _angleVel = 0;
};

}  // namespace game
