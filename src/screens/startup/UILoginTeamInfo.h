#pragma once

#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
class UILabel;
}

namespace game {

struct TeamSchema;

/// A team as the login shows it before anybody has signed in: little more than its name is known.
class UILoginTeamInfo : public UIInfo<TeamSchema> {
    COMPONENT(UILoginTeamInfo, UIInfo<TeamSchema>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelName, labelLevel;
};
class UILoginTeamList : public UIList<UILoginTeamInfo, TeamSchema> {
    COMPONENT(UILoginTeamList, UIList<UILoginTeamInfo, TeamSchema>)
};

}  // namespace game
