#pragma once

#include <vector>

#include "account/modes/MiniGameScores.h"
#include "engine/model/Animator.h"

namespace game {

/// The path in the forest: creatures queue up, and each goes through the gate of its kind.
class MobDivisionScene : public Component {
    COMPONENT(MobDivisionScene, Component)
public:
    /// Of the world that is loaded; null when it has none.
    static MobDivisionScene* Instance();

    /// A new queue.
    void Init(const MobDivisionData& data);
    enum class Answer { Ignored, Right, Wrong };
    /// A press, which counts while the first one stands still.
    Answer ExecuteKeyEvent(MobDivisionKindType type);
    /// Of the first in the queue, when it can be sorted.
    bool IsWaiting(MobDivisionKindType& kind) const;
    /// Everybody stands still.
    void Stop();

protected:
    void OnUpdate() override;

private:
    struct Mob {
        Ref<GameObject> figure;
        Ref<Animator> animator;
        MobDivisionKindType kind;
        Vec3 goal;
        float size = 1;  // there: the first in the queue stands out
        bool walks = false;
    };
    void SpawnMob(const GameObject& place);
    void MoveNextPoint();
    static void Walk(Mob& mob, const GameObject& place);
    bool Step(Mob& mob, float seconds) const;  // true: it has arrived
    static bool Flinches(const Mob& mob);

    Ref<GameObject> spawnPosObj;
    List<Ref<GameObject>> movePoints;  // the last one is the head of the queue
    List<Ref<GameObject>> gates;       // by MobDivisionKindType

    const MobDivisionData* _data = nullptr;
    std::vector<Mob> _mobs;    // the first is the head
    std::vector<Mob> _sorted;  // on their way through a gate
};

}  // namespace game
