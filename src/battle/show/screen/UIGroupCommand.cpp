#include <algorithm>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/screen/BattleView.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/screen/UIBattleHeroList.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"

namespace game {

/// A button that tells the player's whole group what to do. It is there while somebody can hear it.
class UIGroupCommand : public Component {
    COMPONENT(UIGroupCommand, Component)
public:
    enum class CommandType : int32_t { Assemble, ConcentratedAttack };

    void OnClick() {
        PlayerController& player = PlayerController::Instance();
        if (commandType == CommandType::Assemble) player.Assemble();
        else player.ConcentratedAttack();
    }

protected:
    void OnCreate() override { home = Object().LocalPosition(); }
    void OnUpdate() override {
        const ActorGroup* group = Stage::PlayerGroup();
        const UIBattleHeroList* heroes = BattleView::Instance() ? BattleView::Instance()->Heroes() : nullptr;
        const float more = heroes ? heroes->Overhang() : 0;  // friends of other companies have their rows, too
        Object().SetLocalPosition({home.x, home.y - more, home.z});
        const bool canHear = group && group->HearingCount() > 1 && Stage::CurrentMode().SupportAssembleGroupAI();
        if (root && root->ActiveSelf() != canHear) root->SetActive(canHear);
        const bool isLit =
            canHear && commandType == CommandType::ConcentratedAttack && group->HasGroupAI(ActorGroup::AIType::Attack_Concentrate);
        if (lit && lit->ActiveSelf() != isLit) lit->SetActive(isLit);
    }

private:
    CommandType commandType = CommandType::Assemble;
    Vec3 home;
    Ref<GameObject> root, lit;  // lit: what was told holds until it is told again
};
const EnumType* EnumNames(const UIGroupCommand::CommandType*);
RECORD_ENUM_NAMED(UIGroupCommand::CommandType, "UIGroupCommand.CommandType", Assemble, ConcentratedAttack)
MEMBERS(UIGroupCommand, commandType, root, lit)
MAY_LACK(UIGroupCommand, lit)
METHODS(UIGroupCommand, OnClick)

}  // namespace game
