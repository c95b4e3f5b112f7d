/*
 * Checks what is seen and heard when a fighter is struck, healed or animated. The fixture gives
 * one fighter his effects and sounds; the tests raise his events by hand, let time pass by an
 * event as well, and read the flash and sway of his figure. For sounds, the loader's search is
 * replaced by one that notes the name and finds nothing, and is put back before anything is
 * checked. Tables that a test has filled are forgotten at its end, so the next one does not meet
 * them.
 */
#include "battle/rules/actor/HitType.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/show/view/ActorSounds.h"
#include "battle/show/view/HitEffects.h"
#include "data/tables/BattleTables.h"
#include "data/tables/SoundTables.h"
#include "engine/model/Figure.h"
#include "sound/SoundLoader.h"
#include "tests/battle/Fighter.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

class HitEffectsTest : public GameFixture {
protected:
    HitEffectsTest() {
        object.Add<ModelData>();
        actor.AddSystem<HitEffects>();
        actor.AddSystem<ActorSounds>();
    }
    void Strike(int32_t amount) {
        DamageInfo blow;
        blow.amount = amount;
        actor.Events().Damaged(actor, blow);
    }

    // The order matters: members are made in the order of their declaration, and the figure and
    // the fighter are both added to this object.
    GameObject& object = app.GetWorld().Create("Struck");
    Figure& figure = object.Add<Figure>();
    Fighter& actor = object.Add<Fighter>();
};

TEST_F(HitEffectsTest, BlowsAndHealingAreSeenAtOnceAndPass) {
    ShaderConfigTable& lights = ShaderConfigTable::Instance();
    // The two colours differ, so the flash of a blow cannot pass for that of healing.
    lights.hitRim = {0, {1, 0, 0, 2}, 0.2f};
    lights.healRim = {0, {0, 1, 0, 1}, 0.3f};
    // A blow that takes nothing shows nothing. This comes first, while no earlier flash could be
    // mistaken for it.
    Strike(0);
    EXPECT_EQ(figure.look.flash.a, 0);
    Strike(12);
    EXPECT_EQ(figure.look.flash, Color(1, 0, 0, 2));
    actor.Events().TimeUpdate(0.5f, false);  // also for whom no time passes: the dead
    EXPECT_EQ(figure.look.flash.a, 0);
    actor.Events().Healed(actor, HealInfo());
    EXPECT_EQ(figure.look.flash, Color(0, 1, 0, 1));
    ShaderConfigTable::Forget();
}

TEST_F(HitEffectsTest, AStruckBodyTremblesWhereItStands) {
    DamageInfo blow;
    blow.amount = 12;
    // Strike leaves the kind of hit at its default, so this blow is made by hand.
    blow.hitType = HitTypeDefine::Melee;
    actor.Events().Damaged(actor, blow);
    actor.Events().TimeUpdate(0.02f, true);
    EXPECT_GT(Length(figure.sway), 0);
    // The trembling is in the figure alone. The object keeps its position, and after half a second
    // the sway is exactly zero again.
    EXPECT_EQ(object.Position(), Vec3());
    actor.Events().TimeUpdate(0.5f, true);
    EXPECT_EQ(figure.sway, Vec3());
}

TEST_F(HitEffectsTest, AnimationsAreHeard) {
    String asked;
    // The replacement refers to a local of this test, so the old search has to be back before the
    // test returns.
    const auto before = std::exchange(SoundLoader::findSound, [&](const String& path, const String&) {
        asked = path;
        return Ptr<AudioClip>();
    });
    actor.SoundSystem().PlaySound("battle_swing_1", false, true);
    SoundLoader::findSound = before;
    EXPECT_EQ(asked, "battle_swing_1");
}

TEST_F(HitEffectsTest, TheSameStrokeIsAnotherTakeEachTime) {
    BattleSoundTable::Instance().takes = {{{"Sound/Battle/battle_swing", "Sound/Battle/battle_swing_2"}}};
    std::vector<String> asked;
    const auto before = std::exchange(SoundLoader::findSound, [&](const String& path, const String&) {
        asked.push_back(path);
        return Ptr<AudioClip>();
    });
    // There are two takes and none may follow itself, so the nine strokes have to alternate.
    for (int i = 0; i < 9; ++i) actor.SoundSystem().PlaySound("battle_swing", false, false);
    actor.SoundSystem().PlaySound("battle_swing_heavy", false, false);  // has one
    SoundLoader::findSound = before;
    BattleSoundTable::Forget();
    // Nine strokes and the heavy one. Its name begins like the others, but it must be asked for as
    // it is and not be changed for one of their takes.
    ASSERT_EQ(asked.size(), 10u);
    for (size_t i = 1; i < asked.size(); ++i) EXPECT_NE(asked[i], asked[i - 1]) << i;
    EXPECT_EQ(asked.back(), "battle_swing_heavy");
}

TEST_F(HitEffectsTest, WhatBlowsSoundLikeIsLoadedBeforeTheFirstOne) {
    BattleSoundTable::Instance().impactSounds = {{{"battle_hit_axe"}}, {{"battle_hit_bow"}}};
    std::vector<String> asked;
    const auto before = std::exchange(SoundLoader::findSound, [&](const String& path, const String&) {
        asked.push_back(path);
        return Ptr<AudioClip>();
    });
    ActorSounds::Preload();
    SoundLoader::findSound = before;
    BattleSoundTable::Forget();
    // Each sound is asked for once, in the order of the table, and no fighter has to strike for
    // it.
    EXPECT_EQ(asked, (std::vector<String>{"battle_hit_axe", "battle_hit_bow"}));
}

}  // namespace
}  // namespace game
