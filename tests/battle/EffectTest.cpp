/*
 * Checks how battle effects live and end: the loader hands out pooled instances, the effect system
 * of an actor starts and stops them by loop rule, and spawners place them by the actor's measures.
 * Templates are written as JSON in the fixture, with times short enough to follow by hand. Time
 * moves only through Seconds and app.Frame, so each expectation can be worked out from the
 * template's numbers.
 */
#include "battle/rules/actor/ModelData.h"
#include "battle/show/effect/BattleEffectPool.h"
#include "battle/show/effect/ChainEffect.h"
#include "battle/show/effect/EffectHelper.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/effect/EffectSequence.h"
#include "battle/show/effect/EffectSystem.h"
#include "battle/show/effect/PoolingEffect.h"
#include "engine/effects/GrowingShape.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/effects/Trail.h"
#include "engine/model/Figure.h"
#include "engine/scene/SceneCamera.h"
#include "tests/battle/Fighter.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

using LoopOption = ActionArg::Effect::LoopOption;

class EffectTest : public GameFixture {
protected:
    EffectTest() {
        // The loader's cache is shared by all tests, so it is emptied before this one puts its own
        // templates and instances there.
        EffectLoader::ClearCache();
        // Without an enabled camera the loader spawns nothing and returns null, and most tests
        // here use the result unchecked.
        app.GetWorld().Create("Camera").Add<SceneCamera>();
        object.Add<ModelData>();
        // Half a second, and something that goes on for as long as it may.
        templates.Add("Short", R"({"name":"Short","components":[{"type":"GrowingShape","time":0.3,"stays":0.2}]})");
        templates.Add("Sparks", R"({"name":"Sparks","components":[{"type":"ParticleSystem","burst":4,"duration":0.1,"life":[0.8,0.8]}]})");
        templates.Add("Ribbon", R"({"name":"Ribbon","components":[{"type":"Trail","lasts":0.4}]})");
        actor.AddSystem<EffectSystem>();
    }
    // The switch is global; left on, it would reach into the next test.
    ~EffectTest() override { EffectHelper::SetHideAndPauseAll(false); }

    void Seconds(float seconds) {
        // Frames of 0.05 seconds. The 0.01 taken off keeps rounding in the sum from adding a
        // frame: 0.4 seconds are eight frames, the last begun at about 0.35.
        for (float done = 0; done < seconds - 0.01f; done += 0.05f) app.Frame(0.05f);
    }
    // Counts what is playing and not what is merely spawned, in the whole scene and by the
    // beginning of the object's name.
    size_t Playing(std::string_view kind) {
        std::vector<PoolingEffect*> found;
        size_t count = 0;
        for (const auto& root : app.GetWorld().ActiveScene().Roots()) root->GetAllInChildren(found);
        for (const PoolingEffect* effect : found) count += effect->IsPlaying() && effect->Object().Name().starts_with(kind);
        return count;
    }
    // Every call reuses the one argument object, so what a test sets on it before, such as
    // multiStates, goes along.
    void Loop(LoopOption option, float lifeTime = 0) {
        looping.resourcePath = "Ribbon";
        looping.loop = true;
        looping.loopOption = option;
        looping.lifeTime = lifeTime;
        actor.EffectSystem().PlayEffect(looping);
    }
    // Only tells the listeners of a change; no animation runs, and the former state is given as
    // None each time.
    void ChangeState(AnimationStateType next) { actor.Events().AnimationStateChanged(actor, AnimationStateType::None, next); }

    // Must stay above the actor, which is added to this object while the members are being
    // initialised.
    GameObject& object = app.GetWorld().Create("Actor");
    Fighter& actor = object.Add<Fighter>();
    ActionArg::Effect looping;
};

TEST_F(EffectTest, AnEffectEndsWhenItsPartsAreSpentAndItsInstanceServesAgain) {
    PoolingEffect* shape = EffectLoader::SpawnPoolingEffectByPath("Short");
    int ended = 0;
    shape->OnDespawn.Add([&](PoolingEffect&) { ++ended; });
    GameObject* first = &shape->Object();
    // The shape grows for 0.3 and stays for 0.2, so it lives 0.5 seconds: still there after 0.4,
    // back in the pool after 0.6.
    Seconds(0.4f);
    EXPECT_TRUE(EffectLoader::IsSpawned(first));
    Seconds(0.2f);
    EXPECT_FALSE(EffectLoader::IsSpawned(first));
    EXPECT_EQ(ended, 1);

    PoolingEffect* again = EffectLoader::SpawnPoolingEffectByPath("Short");
    EXPECT_EQ(&again->Object(), first);
    // Stopped twice on purpose: the listener was added in the first life and must hear of neither
    // stop in the second.
    again->StopForcefully();
    again->StopForcefully();
    EXPECT_EQ(ended, 1) << "it belongs to the first life";

    PoolingEffect* sparks = EffectLoader::SpawnPoolingEffectByPath("Sparks");
    // The burst is over after 0.1 seconds, but each spark lives 0.8. At 0.7 some are still in the
    // air, at 1.2 none can be.
    Seconds(0.7f);
    EXPECT_TRUE(EffectLoader::IsSpawned(&sparks->Object())) << "sparks still fly";
    Seconds(0.5f);
    EXPECT_FALSE(EffectLoader::IsSpawned(&sparks->Object()));
}

TEST_F(EffectTest, AStoppedEffectWaitsForItsTrail) {
    PoolingEffect* ribbon = EffectLoader::SpawnPoolingEffectByPath("Ribbon");
    ribbon->SetLoop(true);
    Seconds(0.5f);
    // The ribbon takes 0.4 seconds to fade, so the instance must still be held 0.2 after the stop
    // and be given back by 0.6.
    ribbon->Stop(true);
    Seconds(0.2f);
    EXPECT_TRUE(EffectLoader::IsSpawned(&ribbon->Object()));
    Seconds(0.4f);
    EXPECT_FALSE(EffectLoader::IsSpawned(&ribbon->Object()));
}

TEST_F(EffectTest, AChainFollowsBothEndsAndEndsWhereItArrives) {
    GameObject &from = app.GetWorld().Create("From"), &to = app.GetWorld().Create("To");
    const auto send = [&] {
        PoolingEffect& chain = *EffectLoader::SpawnPoolingEffectByPath("Ribbon");
        chain.SetLoop(true);
        chain.Object().GetOrAdd<ChainEffect>().Play(from, to, {.pathSpeed = 2, .followSpeed = 30, .aside = {}, .up = {}});
        return Ref<PoolingEffect>(&chain);
    };
    to.SetPosition({4, 0, 0});
    const Ref<PoolingEffect> chain = send();
    Seconds(1);
    // At a speed of 2 it is halfway along the 4 after one second.
    EXPECT_NEAR(chain->Object().Position().x, 2, 0.2f);
    // The target moves while the chain is under way, which shows that the end is followed and not
    // fixed at the start.
    to.SetPosition({4, 0, 4});
    Seconds(2);
    EXPECT_NEAR(chain->Object().Position().z, 4, 0.2f);
    // One more second leaves time for the arrival and for the ribbon's 0.4 seconds of fading.
    Seconds(1);
    EXPECT_FALSE(chain->IsPlaying());
    // Both ends are now at the origin. A way of no length must count as arrived, or the loop would
    // never end.
    to.SetPosition({});
    const Ref<PoolingEffect> nowhere = send();
    Seconds(1);
    EXPECT_FALSE(nowhere->IsPlaying()) << "both ends in one place";
}

TEST_F(EffectTest, LoopsEndByTheirOwnRule) {
    Loop(LoopOption::CurState);
    Loop(LoopOption::CurState);
    EXPECT_EQ(Playing("Ribbon"), 1u) << "the same one isn't played twice";
    ChangeState(AnimationStateType::Run1);
    EXPECT_EQ(Playing("Ribbon"), 0u);

    // A change to a listed state keeps the loop going; Run1 isn't listed and ends it.
    looping.multiStates = {AnimationStateType::Attack1, AnimationStateType::Attack2};
    Loop(LoopOption::MultiState);
    ChangeState(AnimationStateType::Attack2);
    EXPECT_EQ(Playing("Ribbon"), 1u);
    ChangeState(AnimationStateType::Run1);
    EXPECT_EQ(Playing("Ribbon"), 0u);

    Loop(LoopOption::LifeTime, 0.5f);
    Seconds(0.4f);
    Loop(LoopOption::LifeTime, 0.5f);  // begins its time anew
    Seconds(0.4f);
    // 0.8 seconds since the first call, more than the 0.5 allowed, but only 0.4 since the second.
    // The next 0.2 make it 0.6 and end it.
    EXPECT_EQ(Playing("Ribbon"), 1u);
    Seconds(0.2f);
    EXPECT_EQ(Playing("Ribbon"), 0u);

    // Neither a new state nor the passing of time ends this one; the death of its actor does.
    Loop(LoopOption::Persistent);
    ChangeState(AnimationStateType::Run1);
    Seconds(2);
    EXPECT_EQ(Playing("Ribbon"), 1u);
    actor.Dead(nullptr);
    EXPECT_EQ(Playing("Ribbon"), 0u);
}

TEST_F(EffectTest, NobodySeesEffectsOfTheHiddenAndTheSilenced) {
    Loop(LoopOption::Persistent);
    actor.Hide();
    EXPECT_EQ(Playing("Ribbon"), 0u);
    // A hidden actor gets null instead of an effect that plays unseen, so callers have to expect
    // it.
    EXPECT_EQ(actor.EffectSystem().PlayEffect("Short", true), nullptr);
    actor.Show();
    EXPECT_NE(actor.EffectSystem().PlayEffect("Short", true), nullptr);
    // Switching the system off also ends what is already playing, here the effect started just
    // before.
    actor.EffectSystem().SetEnabled(false);
    EXPECT_EQ(Playing("Short"), 0u);
}

TEST_F(EffectTest, AStormOfBlowsShowsOnlyTheLatestOfEachKind) {
    // Two spawners share one path. The limit of 5 holds for each spawner: six blows of the first
    // leave five playing, and one of the second makes six.
    BattleEffectSpawner melee, range;
    melee.prefabPath = range.prefabPath = "Sparks";
    for (int i = 0; i < 6; ++i) BattleEffectPool::Spawn(actor, melee, true, 5);
    EXPECT_EQ(Playing("Sparks"), 5u);
    BattleEffectPool::Spawn(actor, range, true, 5);
    EXPECT_EQ(Playing("Sparks"), 6u);
}

TEST_F(EffectTest, AnEffectStandsWhereItsTableSays) {
    object.SetPosition({3, 0, 4});
    actor.ModelData().height = 2;
    actor.ModelData().radius = 3;
    BattleEffectSpawner spawner;
    spawner.prefabPath = "Short";
    spawner.attachPosition = EffectAttachPosition::HeadTop;
    spawner.offset = {0, 0.5f, 0};
    spawner.worldSpace = spawner.follow = spawner.autoScale = true;
    spawner.minAutoScale = 0.5f;
    spawner.maxAutoScale = 2;
    const PoolingEffect* effect = BattleEffectUtil::Spawn(spawner, actor);
    // The head is at the height of 2, and the offset adds 0.5, hence 2.5.
    EXPECT_EQ(effect->Object().Position(), (Vec3{3, 2.5f, 4}));
    // The radius of 3 would ask for more, but maxAutoScale holds the scale at 2.
    EXPECT_EQ(effect->Object().LocalScale().x, 2);
    object.SetPosition({5, 0, 4});
    app.Frame(0.05f);
    EXPECT_EQ(effect->Object().Position(), (Vec3{5, 2.5f, 4}));
}

TEST_F(EffectTest, SequencesKeepRealTimeAndGoOnlyOnceUntilTheyAreReset) {
    templates.Add("Row", R"({"name":"Row","components":[{"type":"EffectSequence","resetOnEnable":false,"sequences":[
        {"delay":0,"gameObject":"One"},{"delay":0.5,"gameObject":"Two"}]}],"children":[{"name":"One"},{"name":"Two"}]})");
    GameObject& row = LoadAsset<const Template>("Row")->Instantiate(app.GetWorld());
    GameObject &one = *row.Find("One"), &two = *row.Find("Two");
    // At half speed the game's clock shows only 0.3 after both waits, short of Two's delay of 0.5.
    // Real time has reached 0.6, so Two is on.
    app.GetWorld().SetTimeScale(0.5f);
    Seconds(0.3f);
    EXPECT_TRUE(one.ActiveSelf());
    EXPECT_FALSE(two.ActiveSelf());
    Seconds(0.3f);
    EXPECT_TRUE(two.ActiveSelf());
    one.SetActive(false);
    auto& sequence = *row.Get<EffectSequenceBase>();
    // Playing again without a reset does nothing, so One stays off. The reset switches the steps
    // off and lets the sequence run once more.
    sequence.PlaySequence();
    EXPECT_FALSE(one.ActiveSelf());
    sequence.ResetSequence();
    EXPECT_FALSE(two.ActiveSelf());
    sequence.PlaySequence();
    Seconds(0.1f);
    EXPECT_TRUE(one.ActiveSelf());
}

TEST_F(EffectTest, WhatDissolvesShinesInItsOwnColourAndComesBackPlain) {
    templates.Add("ShaderConfigTable",
                  R"({"components":[{"type":"ShaderConfigTable","datas":[{"type":"die","duration":1,"from":0,"to":1}]}]})");
    templates.Add("Thing", R"({"name":"Thing","components":[{"type":"Figure"}]})");
    PoolingEffect* thing = EffectLoader::SpawnPoolingEffectByPath("Thing");
    // A reference into the figure itself. It is still good at the end only because the same
    // instance comes back, which the assertion there makes sure of.
    const Material& look = thing->Object().Get<Figure>()->look;
    const Color red{1, 0, 0, 1};
    thing->Dissolve("die", 0, red);
    Seconds(0.5f);
    EXPECT_EQ(look.rim, red);
    // Now 1.5 seconds after the start, past the duration of 1, so the thing has gone back to the
    // pool.
    Seconds(1);
    ASSERT_EQ(EffectLoader::SpawnPoolingEffectByPath("Thing"), thing);
    EXPECT_EQ(look.rim.a, 0);
}

TEST_F(EffectTest, WhereNobodyLooksThereAreNone) {
    app.GetWorld().Find<SceneCamera>()->SetEnabled(false);
    EXPECT_EQ(EffectLoader::SpawnPoolingEffectByPath("Short"), nullptr);
}

}  // namespace
}  // namespace game
