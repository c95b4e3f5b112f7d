#pragma once

#include "account/modes/MiniGameScores.h"
#include "engine/model/Animator.h"

namespace game {

/// The square before Skitta's stall: she on one side, the creature that wants a prize on the other, and what a press does to both.
class EllaDefenseScene : public Component {
    COMPONENT(EllaDefenseScene, Component)
public:
    /// Of the world that is loaded; null when it has none.
    static EllaDefenseScene* Instance();

    void Init(const EllaDefenseData& data);
    struct Blow {
        bool isHit = false, isLast = false;
        int32_t added = 0;
    };
    /// Judges a press by how near it was to the middle of the light, and lets them act.
    Blow ExecuteKeyEvent(EllaDefenseActionType type, float rate);

    float MobHpRate() const { return Share(_mobCurHp, _mobMaxHp); }
    float EllaHpRate() const { return Share(_ellaCurHp, _ellaMaxHp); }
    const EllaDefenseScoreManager& Score() const { return _score; }
    // What the server reckons by.
    const List<int32_t>& RecordActTypes() const { return _recordActTypes; }
    const List<float>& RecordPinRates() const { return _recordPinRates; }

    void PlayEntryAnim() { Act(_mob, "skill1"); }
    void PlayEndAnim(bool isWon);

private:
    static float Share(int32_t hp, int32_t most) { return most > 0 ? float(hp) / float(most) : 0; }
    static Ref<Animator> SpawnActor(const Ref<GameObject>& place, int32_t raceType);
    static void Act(const Ref<Animator>& who, const char* state);
    void ActLater(const Ref<Animator>& who, const char* state, float seconds);
    void EllaAttackAnim(bool isLastAttack);
    void EllaDamageAnim(bool isLastDamage);

    Ref<GameObject> spawnMobPosObj, spawnEllaPosObj;
    Ref<Animator> _mob, _ella;
    EllaDefenseScoreManager _score;
    int32_t _mobCurHp = 0, _mobMaxHp = 0, _ellaCurHp = 0, _ellaMaxHp = 0;
    List<int32_t> _recordActTypes = Empty;
    List<float> _recordPinRates = Empty;
};

}  // namespace game
