/*
 * Checks what a battle shows on the screen and how fingers and keys lead the hero, with puppets in
 * place of real fighters. Tests raise events on a puppet, send input events or set options, let
 * some frames pass and then read labels, layers or the orders that a small recording system has
 * kept. ScreenTest brings the stage, the eye, a hero and an enemy; HudTest adds the interface with
 * its templates. Stage, options, session and tables are shared by the whole program, so tests that
 * change them often put them back at their end.
 */
#include <algorithm>

#include "account/team/GameOptionManager.h"
#include "account/team/Session.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/GameOptionExtension.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/hud/ActorHud.h"
#include "battle/show/hud/HudRoot.h"
#include "battle/show/hud/OffScreenIndicator.h"
#include "battle/show/hud/UIHpBar.h"
#include "battle/show/screen/ActorIndicator.h"
#include "battle/show/screen/ActorStateTexts.h"
#include "battle/show/screen/KeyFingers.h"
#include "battle/show/screen/PlayerController.h"
#include "core/VantorHelper.h"
#include "data/TeamRecords.h"
#include "data/tables/BattleTables.h"
#include "engine/input/InputEvent.h"
#include "engine/json/Json.h"
#include "engine/object/Members.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISystem.h"
#include "tests/text/GameTexts.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

// An actor with nothing of its own. DestroyActor does nothing, so a puppet stays until its object
// is destroyed.
struct Puppet : IActor {
    COMPONENT(Puppet, IActor)
public:
    void DestroyActor(float) override {}
};
MEMBERS(Puppet)

/// What the player's hero is told.
struct Orders : IControlSystem {
    // Keeps the latest order and says that it was obeyed. Nobody moves, so the hero's place stays
    // the same for the sums in the tests.
    bool CommandMoveTo(Vec3 place) override {
        goal = place;
        return true;
    }
    bool CommandAttack(IActor& target) override {
        attacked = &target;
        return true;
    }
    // Empty until an order comes; tests empty it again to see whether a new one follows.
    std::optional<Vec3> goal;
    IActor* attacked = nullptr;
};
// Gives back the lock that it was last told, so a test can read what a tap chose or set the lock
// itself.
struct Mind : IAISystem {
    IActor* GetNearestTarget(Vec3) const override { return nearest; }
    bool SetLockOnTarget(IActor* target) override {
        lockedOn = target;
        return true;
    }
    IActor* GetLockOnTarget() const override { return lockedOn; }
    IActor *nearest = nullptr, *lockedOn = nullptr;
};
struct Arms : IActionSystem {
    bool CanExecute(AnimationStateType, bool) const override { return true; }
};

class ScreenTest : public GameFixture {
protected:
    ScreenTest() {
        SceneCamera& eye = app.GetWorld().Create("Eye").Add<SceneCamera>();
        eye.usage = "Battle";
        eye.Object().SetPosition({0, 10, 10});
        // From ten up and ten back, a look 45 degrees downwards meets the origin, where the hero
        // stands.
        eye.Object().SetLocalAngles({-45, 0, 0});
        hero.TeamFlag = TeamFlagType::Red;
        enemy.TeamFlag = TeamFlagType::Blue;
    }

    // Makes the hero the one whom the player leads. The stage gets the control group before the
    // controller follows it, and the controller is made active last. Tests take the group away
    // again with SetControlGroup(nullptr) where it must not outlast them.
    PlayerController& Lead() {
        hero.IsControllable = true;
        const auto team = ActorGroup::Create(true);
        team->Add(hero, true);
        PlayerController& player = PlayerController::Instance();
        stage.SetControlGroup(team);
        player.Follow(stage);
        player.SetIsActive(true);
        return player;
    }
    Puppet& Stand(const char* name, Vec3 place) {
        Puppet& puppet = app.GetWorld().Create(name).Add<Puppet>();
        puppet.Object().SetPosition(place);
        puppet.FixedMaxHp = 100;
        return puppet;
    }

    Stage& stage = app.GetWorld().Create("Stage").Add<Stage>();
    // Made after the stage and before the constructor's body runs, which is why the body can
    // already give them their teams.
    Puppet &hero = Stand("Hero", {}), &enemy = Stand("Enemy", {3, 0, 0});
};

/// The interface in the world, with templates that hold only what is asked after.
class HudTest : public ScreenTest {
protected:
    HudTest() {
        templates.Add("ui/prefab/ActorHud", R"({"name":"ActorHud","layer":8,"components":[{"type":"ActorHud"}]})");
        templates.Add("ui/prefab/FloatingText", R"({"name":"Text","layer":8,"components":[{"type":"FloatingText"},{"type":"UILabel"}]})");
        DamageTextSkinTable::Forget();  // what an earlier test has looked up
        // Two looks, for plain blows on enemies and on the player's side. A critical blow has
        // none, and the first test relies on that.
        DamageTextSkinTable::Instance().datas = {{true, "enemy_normaldmg", {}, {}}, {true, "player_normaldmg", {}, {}}};
        hud.Object().SetLayer(LayerUi);
        app.GetWorld().Create("Screen").Add<UICamera>();
    }
    // The table is shared, so the next test must not find these two rows in it.
    ~HudTest() override { DamageTextSkinTable::Forget(); }
    // The words of the labels directly under the hud, in the order of its children. Labels at x
    // 1000 or beyond count as put away and are left out.
    std::vector<std::string> Numbers() const {
        std::vector<std::string> texts;
        for (const auto& child : hud.Object().Children())
            if (const UILabel* label = child->Get<UILabel>(); label && child->Position().x < 1000) texts.emplace_back(label->Text().View());
        return texts;
    }

    HudRoot& hud = app.GetWorld().Create("Hud").Add<HudRoot>();
};

// Nothing is shown for 0 and for a blow whose kind has no look, so after three blows there is one
// number. Four seconds later it has gone too.
TEST_F(HudTest, ABlowShowsItsNumberAndOneWithoutEffectShowsNone) {
    hud.Attach(enemy);
    enemy.Events().Damaged(enemy, {.attacker = &hero, .amount = 0});
    EXPECT_EQ(Numbers(), std::vector<std::string>{});
    enemy.Events().Damaged(enemy, {.attacker = &hero, .amount = 150});
    EXPECT_EQ(Numbers(), std::vector<std::string>{"150"});
    enemy.Events().Damaged(enemy, {.attacker = &hero, .amount = 999, .isCritical = true});  // a kind without a look
    EXPECT_EQ(Numbers().size(), 1u);
    for (int i = 0; i < 40; ++i) app.Frame(0.1f);
    EXPECT_EQ(Numbers(), std::vector<std::string>{});
}

/// Of three lamps: those that are his are the ones that have gone out.
TEST_F(HudTest, WhatAVillainTakesIsGivenBackByTheLeadersBlowsAndByHisEnd) {
    // Three places at x 4, 5 and 6. The enemy is first put far from them and then beside them.
    constexpr const char* Night =
        R"({"name":"Mischief","components":[{"type":"Mischief","his":"lamp","places":[[4,0,0],[5,0,0],[6,0,0]]}]})";
    const GameObject& place = Template::Read(Json::Parse(Night), "Night")->Instantiate(app.GetWorld());
    // Counts the active children called His, which is how many lamps he has taken.
    const auto his = [&place] {
        return std::ranges::count_if(place.Children(), [](const auto& thing) { return thing->Name() == "His" && thing->IsActive(); });
    };
    const auto pass = [this](int tenths) {
        for (int i = 0; i < tenths; ++i) app.Frame(0.1f);
    };
    Puppet& friendOfHis = Stand("Friend", {1, 0, 0});
    ActorManager::Instance().Add(enemy);
    enemy.SetTag(EliteActor);
    enemy.Object().SetPosition({30, 0, 0});
    Lead();
    pass(20);
    EXPECT_EQ(his(), 0) << "he is far away";
    enemy.Object().SetPosition({3, 0, 0});
    // In 1.6 seconds near them he takes all three, so the steps below start from a full count.
    pass(16);
    EXPECT_EQ(his(), 3);
    // A blow by somebody whom the player does not lead gives nothing back; the same blow by the
    // hero returns one lamp.
    enemy.Events().Damaged(enemy, {.attacker = &friendOfHis, .amount = 1});
    pass(6);
    EXPECT_EQ(his(), 3);
    enemy.Events().Damaged(enemy, {.attacker = &hero, .amount = 1});
    pass(6);
    EXPECT_EQ(his(), 2);
    // Three seconds without a blow are enough for him to take the lost one again.
    pass(30);
    EXPECT_EQ(his(), 3) << "nobody has struck him for a while";
    enemy.Events().Died(enemy, &hero);
    pass(6);
    EXPECT_EQ(his(), 0);
}

/// Of two that would lie over each other the later one is read; one beside them stays.
TEST_F(HudTest, NumbersThatLieOverEachOtherTakeTurns) {
    Frames(1);  // the camera has looked
    FloatingText::Look look;
    look.size = 40;
    const auto add = [&](const char* words, Vec3 place) { hud.AddText(look, words, nullptr, place, {}, 0); };
    add("111", {0, 0, 0});
    add("222", {-6, 0, 0});
    // With 111 ten texts now share one place, while 222 stands alone six units to the left.
    for (const char* more : {"333", "444", "555", "666", "777", "888", "999", "123", "456"}) add(more, {0, 0, 0});
    // The alpha of the label with these words, or -1 if there is none, which is below any real
    // alpha.
    const auto alpha = [&](std::string_view words) {
        for (const auto& child : hud.Object().Children())
            if (const UILabel* label = child->Get<UILabel>(); label && label->Text().View() == words) return label->Alpha();
        return -1.0f;
    };
    // A tenth of a second in all. As 222 is just as old and still clear, 111 has faded because
    // others lie over it and not because of its age.
    for (int i = 0; i < 5; ++i) app.Frame(0.02f);
    EXPECT_LT(alpha("111"), 0.5f);
    EXPECT_GT(alpha("222"), 0.9f);
    EXPECT_GT(alpha("456"), 0.9f);
}

/// Whose clock stands where a test sets it.
struct ClockedMode : GameMode {
    float PlayTime() const override { return 600 - left; }
    float RemainTime() const override { return left; }
    // Static, so a test can set the clock without holding the mode, which the stage makes for
    // itself.
    static inline float left = 600;
};
constexpr auto Clocked = GameModeType(90002);
// Enters the mode under its number; this must have happened before Init asks the stage for it.
const ModeOf<ClockedMode> clocked(Clocked);

TEST_F(HudTest, ARaidTellsHowLittleTimeIsLeftOneLineAfterTheOther) {
    const GameTexts texts(R"({"code.uibattlemissionmessage.1": "{0} s", "code.uibattlemissionmessage.2": "{0} min {1} s",
        "code.uibattlemissionmessage.3": "{0} min"})");
    const Ptr<const Template> line = Template::Read(Json::Parse(R"({"name":"Messages","layer":8,
        "components":[{"type":"UIBattleMissionMessage","root":"Root","label":"Root/Label"}],
        "children":[{"name":"Root","components":[{"type":"UIWidget"}],"children":[{"name":"Label","components":[{"type":"UILabel"}]}]}]})"),
                                                    "Messages");
    GameObject& root = *line->Instantiate(app.GetWorld()).Find("Root");
    stage.Init(Clocked, 0, nullptr);
    // Init has found the clocked mode by its own number; after that it is called a raid, so the
    // messages treat it as one while the clock stays in the test's hand.
    stage.Mode().Type = GameModeType::Raid;
    stage.OnPlayBattle();
    // Sets the clock, lets so many tenths of a second pass and gives the words on show, or nothing
    // if the root cannot be seen.
    const auto read = [&](float left, int tenths) {
        ClockedMode::left = left;
        for (int i = 0; i < tenths; ++i) app.Frame(0.1f);
        return root.Get<UIWidget>()->Alpha() > 0 ? std::string(root.Find("Label")->Get<UILabel>()->Text().View()) : "";
    };
    EXPECT_EQ(read(595, 5), "");
    // 590 seconds are 9 minutes and 50 seconds; at 595 it was still too early.
    EXPECT_EQ(read(590, 5), "9 min 50 s");
    EXPECT_EQ(read(300, 5), "9 min 50 s") << "one at a time";
    // The line for 300 had to wait for the one before it, and comes 2.8 seconds later although the
    // clock has not moved.
    EXPECT_EQ(read(300, 28), "5 min");
    EXPECT_EQ(read(299, 40), "");
    EXPECT_EQ(read(60, 5), "1 min");
    EXPECT_EQ(read(59, 40), "");
    // Parts of a second are dropped: 9.5 is told as 9.
    EXPECT_EQ(read(9.5f, 5), "9 s");
    EXPECT_EQ(read(0, 40), "");
}

/// Places in units, from the middle of a picture of 1280 by 720.
TEST_F(HudTest, WordsStepAsideForStripsAndStayInThePicture) {
    // Hangs a strip 400 wide and 76 high with its middle at this height, given in units from the
    // middle of the picture. Two frames pass before anything is measured against it.
    const auto hang = [this](float y) {
        UIWidget& strip = app.GetWorld().Create("Strip").Add<UIWidget>();
        strip.Object().SetLayer(LayerUi);
        strip.SetSize(400, 76);
        strip.Object().SetLocalScale(1 / UnitsPerWorld);
        strip.Object().SetPosition({0, y / UnitsPerWorld, 0});
        hud.AddCover(&strip);
        Frames(2);
    };
    // It covers the heights from 284 to 360, the upper edge, and reaches from -200 to 200 across.
    hang(322);  // in the middle of the upper edge
    // Words keep 6 units away from what they avoid. Behind the strip their top at 300 goes down to
    // 278, 6 below 284. At the left they stop at -634, with the edge at -640. Above the picture
    // their top goes from 440 to 354; at x 300 they are beside the strip and need not go lower.
    constexpr struct {
        const char* what;
        float x, y, wayX, wayY;  // the lower left corner of 200 by 40
    } cases[] = {
        {"in the open", -100, 0, 0, 0},
        {"behind the strip", -100, 260, 0, -22},
        {"beyond the left edge", -700, 0, 700 - 634, 0},
        {"above the picture, beside the strip", 300, 400, 0, -86},
    };
    for (const auto& c : cases) {
        const Vec3 way = hud.WayOut({c.x / UnitsPerWorld, c.y / UnitsPerWorld, 200 / UnitsPerWorld, 40 / UnitsPerWorld}) * UnitsPerWorld;
        EXPECT_NEAR(way.x, c.wayX, 1) << c.what;
        EXPECT_NEAR(way.y, c.wayY, 1) << c.what;
    }
    // This one covers 208 to 284, so both strips form one block. The top of the words must come
    // from 300 to 202, which is 98 down.
    hang(246);  // a great foe's, below it
    EXPECT_NEAR(hud.WayOut({-100 / UnitsPerWorld, 260 / UnitsPerWorld, 200 / UnitsPerWorld, 40 / UnitsPerWorld}).y * UnitsPerWorld, -98,
                0.1f)
        << "not from behind one strip behind the next";
}

TEST_F(HudTest, ThePlayerChoosesWhoseBlowsHaveNumbers) {
    Lead();
    Puppet& friendly = Stand("Friend", {-3, 0, 0});
    friendly.TeamFlag = TeamFlagType::Red;
    // The options are kept with a session, so there has to be one before the mode is set.
    Session::Instance().Init(std::make_shared<TeamSchema>());
    for (Puppet* actor : {&hero, &enemy}) hud.Attach(*actor);
    // Three blows fall in each round: the hero's, a friend's, and one on the hero by nobody.
    // Control shows the two in which the led hero has a part and leaves out the friend's.
    const struct {
        ShowDamageInfoActorModeType mode;
        size_t numbers;
    } cases[] = {{ShowDamageInfoActorModeType::All, 3}, {ShowDamageInfoActorModeType::Control, 2}, {ShowDamageInfoActorModeType::Off, 0}};
    for (const auto& c : cases) {
        GameOptionManager::Instance().SetShowDamageInfoActorMode(c.mode);
        enemy.Events().Damaged(enemy, {.attacker = &hero, .amount = 1});
        enemy.Events().Damaged(enemy, {.attacker = &friendly, .amount = 1});
        hero.Events().Damaged(hero, {.attacker = nullptr, .amount = 1});
        EXPECT_EQ(Numbers().size(), c.numbers) << int(c.mode);
        // Four seconds clear the numbers, so that the next round counts its own.
        for (int i = 0; i < 40; ++i) app.Frame(0.1f);
    }
    stage.SetControlGroup(nullptr);
}

TEST_F(HudTest, AFighterWhoIsKnownByAMarkIsShownByTheNameOfHisKind) {
    const GameTexts texts(R"({"ActorName_0": "Paper Crow"})");
    templates["ui/prefab/ActorHud"] = R"({"name":"ActorHud","layer":8,"components":[{"type":"ActorHud","labelName":"Name"}],
        "children":[{"name":"Name","components":[{"type":"UILabel"}]}]})";
    // No name, one that begins with a dollar sign and a minion's name with a number are marks and
    // give way to the name of the kind; an ordinary name is shown as it is.
    const struct {
        const char* own;
        int32_t tag;
        const char* shown;
    } cases[] = {
        {"", 0, "Paper Crow"}, {"$boss", 0, "Paper Crow"}, {"Minions2(2)", MinionActor, "Paper Crow"}, {"Odd Socks", 0, "Odd Socks"}};
    for (const auto& c : cases) {
        Puppet& fighter = Stand("Fighter", {});
        fighter.ActorName = c.own;
        fighter.SetTag(c.tag);
        const auto parameter = std::make_shared<ActorParameter>();
        parameter->Setup(std::make_shared<ActorSchema>(), {});
        fighter.SetParameter(parameter);
        // Attached last, when name, tag and parameters are all set.
        hud.Attach(fighter);
        EXPECT_EQ(hud.FindHud(fighter)->Object().Find("Name")->Get<UILabel>()->Text(), c.shown) << c.own;
    }
}

// Death alone must not take the hud away, since he may be revived and needs it again; that is why
// frames pass between the two. Once he is destroyed, Find answers with None as it did before he
// was attached.
TEST_F(HudTest, AFighterKeepsHisHudUntilHeIsDestroyed) {
    EXPECT_EQ(IActorHud::Find(enemy).GetHpBarType(), HpBarType::None) << "nobody shows him yet";
    hud.Attach(enemy);
    enemy.Events().Died(enemy, nullptr);
    Frames(2);
    enemy.Events().Revived(enemy);
    EXPECT_EQ(IActorHud::Find(enemy).GetHpBarType(), HpBarType::Large);
    enemy.Events().Destroyed(enemy);
    Frames(2);
    EXPECT_EQ(IActorHud::Find(enemy).GetHpBarType(), HpBarType::None);
}

// Health 0.8 and shields of 0.4 are too much for one bar. Health is pushed back to 0.6, the usable
// 0.2 end at 0.8 and the rest at 1. On a bar of 0.8, shields of 0.3 leave 0.5 for health, and the
// trail of 1 is cut to 0.8. Where there is room, nothing is moved.
TEST(HpBar, ShieldsStandBeforeHealthAndPushItBackWhenThereIsNoRoom) {
    const UIHpBar::Shares fit = UIHpBar::Fit(0.8f, 0.4f, 0.2f, 1.2f);
    EXPECT_NEAR(fit.hp, 0.6f, 1e-5);
    EXPECT_NEAR(fit.usableShield, 0.8f, 1e-5);
    EXPECT_NEAR(fit.total, 1, 1e-5);
    EXPECT_EQ(UIHpBar::Fit(0.5f, 0, 0, 0.7f), (UIHpBar::Shares{0.5f, 0.5f, 0.5f, 0.7f}));
    const UIHpBar::Shares shorter = UIHpBar::Fit(0.6f, 0.3f, 0.3f, 1, 0.8f);
    EXPECT_FLOAT_EQ(shorter.hp, 0.5f);
    EXPECT_FLOAT_EQ(shorter.total, 0.8f);
    EXPECT_FLOAT_EQ(shorter.trail, 0.8f);
}

// Shares run from 0 to 1 across the picture. What is behind is turned about the middle, so 0.2 on
// the left is shown at the right edge. Exactly in the middle and behind there is no direction, and
// the upper edge is taken.
TEST(OffScreenIndicator, StandsWhereTheWayLeavesThePicture) {
    const struct {
        Vec2 share;
        bool isBehind;
        Vec2 border;
    } cases[] = {
        {{1.5f, 0.5f}, false, {1, 0.5f}}, {{0.2f, 0.5f}, true, {1, 0.5f}}, {{0.5f, -2}, false, {0.5f, 0}}, {{0.5f, 0.5f}, true, {0.5f, 1}}};
    for (const auto& c : cases) {
        const Vec2 at = OffScreenIndicator::OnBorder(c.share, c.isBehind);
        EXPECT_NEAR(at.x, c.border.x, 1e-5) << c.share.x;
        EXPECT_NEAR(at.y, c.border.y, 1e-5) << c.share.x;
    }
}

TEST_F(ScreenTest, DevelopersReadWhatAFighterIsAtWhileTheyWantTo) {
    templates.Add("ui/prefab/ActorState", R"({"name":"ActorState","layer":8,"components":[{"type":"UILabel"}]})");
    const GameObject& hud = app.GetWorld().Create("Hud").Add<ActorStateTexts>().Object();
    ActorManager::Instance().Add(enemy);
    GameOptionManager& options = GameOptionManager::Instance();
    // Nothing may appear before the option is set, though the enemy is already known to the
    // ActorManager.
    Frames(1);
    EXPECT_EQ(hud.Children().size(), 0u);
    options.SetShowActorState(true);
    Frames(2);
    ASSERT_EQ(hud.Children().size(), 1u);
    EXPECT_EQ(hud.Children()[0]->Get<UILabel>()->Text(), "[0] None,None: ");
    // His text has to go with him although the option is still on.
    enemy.Object().Destroy();
    Frames(2);
    EXPECT_EQ(hud.Children().size(), 0u);
    options.SetShowActorState(false);
}

// Pausing changes the trait and playing brings the dragging back; when the controller is not
// active there is none at all.
TEST_F(ScreenTest, FingersLeadOnlyWhileThePlayerMay) {
    PlayerController& player = Lead();
    EXPECT_EQ(player.TraitType(), PlayerControllerTraitType::Drag);
    player.SetControlState(ControlState::Paused);
    EXPECT_EQ(player.TraitType(), PlayerControllerTraitType::Pause);
    player.SetControlState(ControlState::Playing);
    EXPECT_EQ(player.TraitType(), PlayerControllerTraitType::Drag);
    player.SetIsActive(false);
    EXPECT_EQ(player.TraitType(), PlayerControllerTraitType::None);
    stage.SetControlGroup(nullptr);
}

TEST_F(ScreenTest, ADraggedFingerLeadsTheHeroAndATapPointsOutAnEnemy) {
    Orders& orders = hero.AddSystem<Orders>();
    Mind& mind = hero.AddSystem<Mind>();
    ActorManager::Instance().Add(enemy);
    enemy.ModelData().SetupColliders();
    GameObject& floor = app.GetWorld().Create("Floor");
    floor.SetLayer(LayerFloor);
    // Two thick with its middle at -1, so its top lies at height 0, where the touched places are.
    floor.Add<Collider>().Set({0, -1, 0}, {40, 2, 40}, 0);
    Lead();
    const SceneCamera& eye = *app.GetWorld().Service<SceneSystem>().CameraFor("Battle");
    // Sends a touch at the point of the picture where the eye sees this place, always with finger
    // 1, and lets a frame pass so that the controller can answer.
    const auto touch = [&](InputEvent::Kind kind, Vec3 place) {
        InputEvent event;
        event.kind = kind;
        event.finger = 1;
        event.position = eye.FromWorld(place);
        app.GetWorld().Service<UISystem>().Handle(event);
        Frames(1);
    };
    touch(InputEvent::Kind::PointerDown, {-2, 0, 1});
    EXPECT_FALSE(orders.goal);  // not yet a drag
    touch(InputEvent::Kind::PointerMove, {-2, 0, 3});
    ASSERT_TRUE(orders.goal);
    // The finger went from z 1 to z 3, and the hero at the origin is sent the same way: to x 0 and
    // z 2, not to the place under the finger.
    EXPECT_NEAR(orders.goal->x, 0, 1e-3);
    EXPECT_NEAR(orders.goal->z, 2, 1e-3);
    orders.goal.reset();
    // Off and on again with the finger down and no new event: the drag must go on by itself.
    for (const bool leads : {false, true}) PlayerController::Instance().SetIsActive(leads);  // somebody's entrance
    Frames(1);
    EXPECT_TRUE(orders.goal) << "it is held still";
    touch(InputEvent::Kind::PointerUp, {-2, 0, 3});
    // Letting go after a drag is no tap and must not choose a target.
    EXPECT_EQ(mind.lockedOn, nullptr);

    orders.goal.reset();
    const Vec3 chest{3, 1, 0};
    touch(InputEvent::Kind::PointerDown, chest);
    touch(InputEvent::Kind::PointerUp, chest);
    EXPECT_EQ(mind.lockedOn, &enemy);
    // A tap on the enemy chooses him but sends the hero nowhere.
    EXPECT_FALSE(orders.goal);
    mind.lockedOn = nullptr;
    touch(InputEvent::Kind::PointerDown, enemy.Position());
    touch(InputEvent::Kind::PointerUp, enemy.Position());
    EXPECT_EQ(mind.lockedOn, &enemy) << "his foot belongs to him";
    stage.SetControlGroup(nullptr);
}

TEST_F(ScreenTest, AKeyLeadsAsAFingerDoesUntilItIsLetGoOrTheWindowIsLeft) {
    Orders& orders = hero.AddSystem<Orders>();
    Lead();
    app.GetWorld().Create("Screen").Add<UICamera>();
    app.GetWorld().Create("Keys").Add<KeyFingers>();
    // Sends one event for the key D, waits three frames and takes away the order that came of it.
    // The answer is its x, or 0 if there was none, so an order cannot be counted twice.
    const auto tell = [&](InputEvent::Kind kind) {
        InputEvent event;
        event.kind = kind;
        event.key = Key::D;
        app.Handle(event);
        Frames(3);
        return std::exchange(orders.goal, std::nullopt).value_or(Vec3()).x;
    };
    Session::Instance().Init(std::make_shared<TeamSchema>());
    for (const auto fingers : {PlayerControllerType::Drag, PlayerControllerType::Touch}) {
        GameOptionManager::Instance().SetPlayerControllerType(fingers);
        EXPECT_GT(tell(InputEvent::Kind::KeyDown), 1) << int(fingers);
        tell(InputEvent::Kind::KeyUp);
        // Focus serves as an event that presses nothing: an order after it shows that a key is
        // still held to be down.
        EXPECT_EQ(tell(InputEvent::Kind::Focus), 0);
        EXPECT_GT(tell(InputEvent::Kind::KeyDown), 1);
        // Leaving the window lets the key go without a KeyUp, which would never arrive.
        tell(InputEvent::Kind::Unfocus);
        EXPECT_EQ(tell(InputEvent::Kind::Focus), 0) << "nobody holds it";
        EXPECT_GT(tell(InputEvent::Kind::KeyDown), 1);
        PlayerController::Instance().SetIsActive(false);  // somebody's entrance
        EXPECT_EQ(tell(InputEvent::Kind::Focus), 0);
        PlayerController::Instance().SetIsActive(true);
        // The key stayed down while the player could not lead, so the hero goes on as soon as he
        // may again.
        EXPECT_GT(tell(InputEvent::Kind::Focus), 1) << "it is held still";
        tell(InputEvent::Kind::KeyUp);
    }
    Session::End();
    stage.SetControlGroup(nullptr);
}

TEST_F(ScreenTest, AGreatMomentConcernsWhomThePlayerWantsItTo) {
    using Option = GameOptionExtension;
    using enum AIFocusTimeModeType;
    // Just inside and exactly at six units from the hero, to show on which side of the limit each
    // mode puts them.
    Puppet &near = Stand("Near", {5.9f, 0, 0}), &far = Stand("Far", {0, 0, 6});
    near.TeamFlag = far.TeamFlag = TeamFlagType::Red;
    const PlayerController& player = Lead();
    ASSERT_EQ(player.ControlActor(), &hero);
    // The letters of those for whom the question is answered with yes, always in the order h, n,
    // f, e. The enemy is asked as well and appears in none of the expected answers.
    const auto answers = [&](bool (*test)(AIFocusTimeModeType, const IActor&), AIFocusTimeModeType mode) {
        std::string who;
        for (const auto& [name, actor] : {std::pair<char, Puppet*>{'h', &hero}, {'n', &near}, {'f', &far}, {'e', &enemy}})
            if (test(mode, *actor)) who += name;
        return who;
    };
    const struct {
        AIFocusTimeModeType mode;
        const char *camera, *follows, *stops, *light;
    } cases[] = {{Off, "", "", "", ""}, {None, "h", "", "", "hn"}, {Simple, "h", "n", "hn", "hn"}, {Full, "hnf", "nf", "hnf", "hnf"}};
    for (const auto& c : cases) {
        EXPECT_EQ(answers(Option::ShouldDoCameraAnimation, c.mode), c.camera) << int(c.mode);
        EXPECT_EQ(answers(Option::ShouldDoCameraFocus, c.mode), c.follows) << int(c.mode);
        EXPECT_EQ(answers(Option::ShouldStopMotion, c.mode), c.stops) << int(c.mode);
        EXPECT_EQ(answers(Option::ShouldDoFadeFocus, c.mode), c.light) << int(c.mode);
    }
    ActorManager& actors = ActorManager::Instance();
    // An unforced moment of the led hero stops his whole side even in the mode None, but the enemy
    // goes on.
    actors.AddFocusTimeState(hero, false);
    EXPECT_EQ(answers(Option::ShouldStopMotion, None), "hnf");  // his own moment stops them all
    EXPECT_FALSE(actors.ShouldStopByFocusTime(enemy));

    actors.AddFocusTimeState(far, true);  // forced: enemies wait too, but for those who are seen
    EXPECT_TRUE(actors.ShouldStopByFocusTime(enemy));
    EXPECT_FALSE(actors.ShouldStopByFocusTime(hero));
    // Whoever is made a target of the moment may move again, and is put on the focus layer with
    // it.
    actors.AddFocusTimeTarget(far, enemy);
    EXPECT_FALSE(actors.ShouldStopByFocusTime(enemy));
    EXPECT_EQ(enemy.Object().Layer(), LayerFocus);

    // One moment is ended by call and the other by destroying its owner; both ways must leave none
    // behind.
    actors.RemoveFocusTimeState(hero);
    far.Object().Destroy();
    Frames(2);
    EXPECT_EQ(actors.FocusTimeStateCount(), 0u);
}

TEST_F(ScreenTest, CirclesLieUnderTheLedHeroAndWhomHeMeans) {
    // Otherwise effects loaded by an earlier test could be used in place of the templates made
    // here.
    EffectLoader::ClearCache();
    for (const char* name : {"Own", "Target"})
        templates.Add(name, String(R"({"name":")") + name + R"(","components":[{"type":"GrowingShape","loops":true}]})");
    BattleEffectTable& table = BattleEffectTable::Instance();
    table.controlPlayerCircle.prefabPath = "Own";
    table.targetCircle.prefabPath = "Target";
    table.controlPlayerCircle.attachPosition = table.targetCircle.attachPosition = EffectAttachPosition::Ground;
    table.controlPlayerCircle.loop = true;
    Mind& mind = hero.AddSystem<Mind>();
    // The circle is as wide as twice the radius: 1.2 gives a scale of 2.4.
    enemy.ModelData().radius = 1.2f;
    ActorIndicatorManager::Instance().Register(hero);
    // A circle that is there but switched off counts as none.
    const auto circle = [](IActor& actor, const char* name) {
        GameObject* found = actor.Object().Find(name);
        return found && found->IsActive() ? found : nullptr;
    };
    // Being registered is not enough: until the hero is led he has no circle.
    Frames(1);
    EXPECT_FALSE(circle(hero, "Own"));
    Lead();
    mind.lockedOn = &enemy;
    Frames(1);
    EXPECT_TRUE(circle(hero, "Own"));
    ASSERT_TRUE(circle(enemy, "Target"));
    EXPECT_NEAR(circle(enemy, "Target")->LocalScale().x, 2.4f, 1e-5) << "as wide as he is";
    mind.lockedOn = nullptr;
    Frames(1);
    EXPECT_TRUE(circle(hero, "Own"));
    EXPECT_FALSE(circle(enemy, "Target"));
    // No frame passes before the next check, so hiding has to take the circle away at once.
    hero.Hide();
    EXPECT_FALSE(circle(hero, "Own"));
    stage.SetControlGroup(nullptr);
    BattleEffectTable::Forget();
}

}  // namespace
}  // namespace game
