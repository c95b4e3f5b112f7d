#pragma once

#include "data/TeamRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
class UITexture;
}

namespace game {

struct UIFlagPvpGrandSquadListElemParam : UIParam {
    Ptr<TeamSchema> teamSchema;  // whose squad it is
};

/// A squad of the Great Stage in one line. One's own heroes keep their places; of others one sees who is there, the strongest first.
class UIFlagPvpGrandSquadListElem : public UIInfo<SquadSchema> {
    COMPONENT(UIFlagPvpGrandSquadListElem, UIInfo<SquadSchema>)
    LAYOUT_ASKS((None, SquadSubName = 10, BattlePower), (Always, IfIsMySquad = 10, IfIsNotMySquad))
protected:
    void OnRefresh() override;

private:
    List<Ref<UITexture>> myTexPortraits, oppTexPortraits;
};
class UIFlagPvpGrandSquadList : public UIList<UIFlagPvpGrandSquadListElem, SquadSchema> {
    COMPONENT(UIFlagPvpGrandSquadList, UIList<UIFlagPvpGrandSquadListElem, SquadSchema>)
public:
    void ShowSquadsOf(const Ptr<TeamSchema>& team, const List<Ptr<SquadSchema>>& squads);
};

}  // namespace game
