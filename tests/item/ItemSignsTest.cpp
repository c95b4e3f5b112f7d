/*
 * Shows one option after another in a single widget and reads back the sprite that it picks for
 * the ability. The scene has to be open before the option is instantiated, since it hangs below
 * the scene's root.
 */
#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "engine/object/World.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/item/UIItemBuffOpInfo.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

class ItemSigns : public GameFixture {};

/// "Plain hit damage +7%" is either dealt or taken: only the sign beside it says so at a glance.
TEST_F(ItemSigns, ASwordIsDealtAndAShieldIsTaken) {
    Session::Instance().Init(std::make_shared<TeamSchema>());
    templates["scene/Signs"] = R"({"roots":[{"name":"Root","layer":8,"components":[{"type":"UIRoot"}]}]})";
    Open("Signs");
    // The widget finds its sprite by the name "Sign", so the child must bear the name that
    // sprAbility gives.
    const auto drawn = Template::Read(Json::Parse(R"({"name":"Option","components":[{"type":"UIItemBuffOpInfo","sprAbility":"Sign"}],
        "children":[{"name":"Sign","components":[{"type":"UISprite"}]}]})"),
                                      "ui/Option");
    GameObject& option = drawn->Instantiate(app.GetWorld(), app.GetWorld().FindObject("Root"));
    using enum ActorAbilityType;
    // Words in a name can mislead: DefToAtk is a sword and AtkToDef a shield, and
    // LowHpEnemyAtkRate is no heart although it speaks of Hp.
    const struct {
        ActorAbilityType ability;
        const char* sign;
    } cases[] = {{DefaultAttackAtkRate, "sign-sword"},
                 {DefaultAttackDefRate, "sign-shield"},
                 {AllCCDefenseChance, "sign-shield"},
                 {DefToAtk, "sign-sword"},
                 {AtkToDef, "sign-shield"},
                 {LimitDamageByMaxHp, "sign-shield"},
                 {LowHpEnemyAtkRate, "sign-sword"},
                 {HpRate, "sign-heart"},
                 {MagDefRate, "sign-ward"}};
    for (const auto& c : cases) {
        const auto shown = std::make_shared<ItemBuffOpResultData>();
        shown->abilityType = int32_t(c.ability);
        // No frame passes between this and the check, so the sprite has to change within SetSource
        // itself.
        option.Get<UIItemBuffOpInfo>()->SetSource(shown);
        EXPECT_EQ(option.GetInChildren<UISprite>()->Sprite(), c.sign) << int32_t(c.ability);
    }
    Session::End();
}

}  // namespace
}  // namespace game
