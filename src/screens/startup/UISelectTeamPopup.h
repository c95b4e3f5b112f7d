#pragma once

#include "engine/base/List.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UILabel;
}

namespace game {

struct TeamSchema;
class UILoginTeamInfo;
class UILoginTeamList;

/// Which of an account's teams plays.
class UISelectTeamPopup : public UIPopupBase {
    COMPONENT(UISelectTeamPopup, UIPopupBase)
public:
    /// Null when the player has chosen none.
    static void Show(const List<Ptr<TeamSchema>>& teams, Func<void(Ptr<TeamSchema>)> chosen);
    void OnSelectedTeamListElem(UILoginTeamInfo& element);

private:
    Ref<UILoginTeamList> teamList;
    Ptr<Ptr<TeamSchema>> selected;  // outlives the popup
};

/// Whether a deleted team comes back.
class UIRecoverTeamPopup : public UIPopupBase {
    COMPONENT(UIRecoverTeamPopup, UIPopupBase)
public:
    static void Show(const TeamSchema& team, UIPopupCallback callback);

private:
    Ref<UILabel> labelTeamName;
};

}  // namespace game
