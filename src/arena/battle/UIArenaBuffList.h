#pragma once

#include "arena/battle/ArenaSystem.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
class UILabel;
class UISprite;
}  // namespace engine

namespace game {

/// What strengthens somebody, or a side, in a live battle.
struct UIArenaBuffListSource {
    ArenaSystem::Buff buff;
    int64_t RemainTime() const;  // ms; -1: without end
};
class UIArenaBuffListElem : public UIInfo<UIArenaBuffListSource> {
    COMPONENT(UIArenaBuffListElem, UIInfo<UIArenaBuffListSource>)
public:
    static const char* GetAbilityIconName(int32_t ability);
    void ShowTime();

protected:
    void OnRefresh() override;

private:
    Ref<UISprite> sprIcon;
    Ref<UILabel> labelRemainTime;
    int64_t shown = -1;
};
/// Those that have ended go by themselves.
class UIArenaBuffList : public UIList<UIArenaBuffListElem, UIArenaBuffListSource> {
    COMPONENT(UIArenaBuffList, UIList<UIArenaBuffListElem, UIArenaBuffListSource>)
public:
    /// Null: nobody has any.
    void Show(const std::vector<ArenaSystem::Buff>* buffs);

protected:
    void OnUpdate() override;
};

}  // namespace game
