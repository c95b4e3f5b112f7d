/*
 * Holds the state of a fight between Ella and a creature, and plays what each press does to them.
 * Init puts both figures in place and resets hit points, records and score, so it has to come
 * before the first ExecuteKeyEvent. ExecuteKeyEvent records the press, takes the damage from one
 * side or neither, starts animations and sounds, and returns a Blow. The caller learns from it
 * whether the fight is decided. PlayEndAnim then leaves only the winner.
 */
#include "screens/minigame/EllaDefenseScene.h"

#include "battle/rules/actor/ModelLoader.h"
#include "core/TimeController.h"
#include "data/Keeper.h"
#include "data/tables/SoundTables.h"
#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(EllaDefenseScene, spawnMobPosObj, spawnEllaPosObj)

namespace {

using enum EllaDefenseActionType;

void SoundLater(Component& scene, UISoundType sound, float seconds) {
    scene.GetWorld().GetTweens().After(&scene, seconds, [sound] { UISoundTable::PlaySound(sound); });
}
/// A last blow takes its time, by the clock on the wall.
void SlowDown(float speed, float seconds) { TimeController::Instance().SetTimeScale(TimeLayerType::Action, speed, 0, 0, seconds); }

}  // namespace

EllaDefenseScene* EllaDefenseScene::Instance() { return Application::Instance()->GetWorld().Find<EllaDefenseScene>(); }

Ref<Animator> EllaDefenseScene::SpawnActor(const Ref<GameObject>& place, int32_t raceType) {
    if (!place) return nullptr;
    // Init runs again for each play, so figures left from the one before are cleared away first.
    for (const auto& before : place->Children()) ModelLoader::Despawn(before.get());
    GameObject* figure = ModelLoader::SpawnByType(raceType, 0);
    if (!figure) return nullptr;
    figure->SetParent(place.Get(), true);
    Act(figure->Get<Animator>(), "stay1");
    return figure->Get<Animator>();
}

void EllaDefenseScene::Act(const Ref<Animator>& who, const char* state) {
    if (who) who->CrossFade(state);
}
void EllaDefenseScene::ActLater(const Ref<Animator>& who, const char* state, float seconds) {
    // `state` is kept as a bare pointer until the delay is over, so it has to be a literal or
    // something that lives as long.
    GetWorld().GetTweens().After(this, seconds, [who, state] { Act(who, state); });
}

void EllaDefenseScene::Init(const EllaDefenseData& data) {
    _mob = SpawnActor(spawnMobPosObj, data.mobRaceType);
    _ella = SpawnActor(spawnEllaPosObj, Keeper::Skitta);
    _mobMaxHp = _mobCurHp = data.mobMaxHp;
    _ellaMaxHp = _ellaCurHp = data.ellaMaxHp;
    _recordActTypes = Empty;
    _recordPinRates = Empty;
    _score = EllaDefenseScoreManager(&data);
}

EllaDefenseScene::Blow EllaDefenseScene::ExecuteKeyEvent(EllaDefenseActionType type, float rate) {
    // Misses are recorded too. Both lists grow by one with each press, so the same index in each
    // belongs to the same press.
    _recordActTypes.push_back(int32_t(type));
    _recordPinRates.push_back(rate);
    // A negative rate means that the pin was outside the light.
    Blow blow{.isHit = rate >= 0};
    const int32_t damage = _score.DamageOf(type);
    if (blow.isHit) {
        blow.added = _score.Success(type, rate);
        // A successful defense scores but costs neither side hit points, so it can't end the
        // fight.
        if (type == Defense) {
            Act(_mob, "attack1");
            SoundLater(*this, UISoundType::MiniGame_EllaDefense_MobAttack2, 0.3f);
            return blow;
        }
        // Exactly zero is enough: 30 points left and a damage of 30 give 0, which is below 1.
        blow.isLast = (_mobCurHp -= damage) < 1;
        EllaAttackAnim(blow.isLast);
        // Accuracy 0 is the best grade, and gets the stronger sound.
        const bool isCritical = _score.AccuracyOf(type, rate) == 0;
        if (blow.isLast) UISoundTable::PlaySound(UISoundType::MiniGame_EllaDefense_EllaSlow);
        else
            SoundLater(*this, isCritical ? UISoundType::MiniGame_EllaDefense_EllaAttack2 : UISoundType::MiniGame_EllaDefense_EllaAttack1,
                       0.18f);
        return blow;
    }
    if (type != Defense) {  // her blow goes wide
        Act(_ella, "attack1");
        SoundLater(*this, UISoundType::MiniGame_EllaDefense_Miss, 0.2f);
    }
    // A missed counterattack costs her nothing. A missed attack or defense goes on and takes the
    // damage from her.
    if (type == CounterAttack) return blow;
    blow.isLast = (_ellaCurHp -= damage) < 1;
    EllaDamageAnim(blow.isLast);
    SoundLater(*this, blow.isLast ? UISoundType::MiniGame_EllaDefense_MobSlow : UISoundType::MiniGame_EllaDefense_MobAttack1, 0.3f);
    return blow;
}

void EllaDefenseScene::EllaAttackAnim(bool isLastAttack) {
    if (isLastAttack) SlowDown(0.4f, 1);
    Act(_ella, "attack1");
    ActLater(_mob, isLastAttack ? "die1" : "damage1", 0.2f);
}
void EllaDefenseScene::EllaDamageAnim(bool isLastDamage) {
    if (isLastDamage) SlowDown(0.2f, 1.5f);
    // The creature strikes at 0.2 and she reacts at 0.55, so that the blow is seen before its
    // effect.
    ActLater(_mob, "attack1", 0.2f);
    ActLater(_ella, isLastDamage ? "down1" : "damage1", 0.55f);
    if (_ella) _ella->Player().SetBool("isDown", isLastDamage);  // she doesn't get up for the bill
}
/// The winner has the place to himself, where the bill doesn't cover it.
void EllaDefenseScene::PlayEndAnim(bool isWon) {
    // The loser is removed first, because the winner is then put in Ella's place, whichever of the
    // two it is.
    const Ref<Animator> winner = isWon ? _ella : _mob, loser = isWon ? _mob : _ella;
    if (loser) ModelLoader::Despawn(&loser->Object());
    if (winner && spawnEllaPosObj) {
        winner->Object().SetParent(spawnEllaPosObj.Get(), true);
        winner->Object().SetRotation(Euler({0, 16, 0}));  // towards whoever looks on
    }
    Act(winner, "victory1");
}

}  // namespace game
