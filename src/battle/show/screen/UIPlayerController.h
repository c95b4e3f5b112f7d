#pragma once

#include "battle/show/screen/UIAutoSkillController.h"
#include "engine/base/PerWorld.h"

namespace game {

/// The buttons for skills: those of the hero who is led, what he does by himself since his awakening, and one for each of the others. While
/// the battle plays itself they are those of whoever goes ahead.
class UIPlayerController : public Component {
    COMPONENT(UIPlayerController, Component)
public:
    /// The present battle's, or null.
    static UIPlayerController* Controller() { return controller.Get(); }
    /// Binds all buttons anew. Unless forced, whoever still fights by himself keeps his button.
    static void Invalidate(bool force);
    static void Hide();

    const List<Ref<UISkillControllerBase>>& Skills() const { return skills; }
    const List<Ref<UINonControlActorSkillController>>& NonControlHeroSkills() const { return nonControlHeroSkills; }

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    void Switch(IActor* controlActor, bool force);
    game::Skill* SkillFor(IActor& hero);

    static inline PerWorld<Ref<UIPlayerController>> controller;
    List<Ref<UISkillControllerBase>> skills;
    List<Ref<UINonControlActorSkillController>> nonControlHeroSkills;
    List<Ref<UIAutoSkillController>> autoSkills;
    struct Chosen {
        Ref<IActor> hero;
        int32_t skillType;
    };
    std::vector<Chosen> selectedNonControlHeroSkillTypes;
};

}  // namespace game
