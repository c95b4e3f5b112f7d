#pragma once

#include "ui/UIPopupBase.h"

namespace engine {
class UILabel;
}

namespace game {

class UIModelViewer;
class UITeamInfo;
struct TeamSchema;

/// One milestone further: the company and its new level.
///
/// The player's own levels are remembered until he can be told: after the rewards that brought them, or on the way home from a battle.
class UITeamLevelUpPopup : public UIPopupBase {
    COMPONENT(UITeamLevelUpPopup, UIPopupBase)
public:
    static UITeamLevelUpPopup* Show(const Ptr<TeamSchema>& team, int32_t prevLevel, UIPopupCallback callback);
    /// What he hasn't been told yet. `done` hears at once when that is nothing.
    static void ShowReached(Func<void()> done);

private:
    void Init(const Ptr<TeamSchema>& team, int32_t prevLevel);

    Ref<UITeamInfo> prevTeamInfo, curTeamInfo;
    Ref<UILabel> labelRechargeAmount;
    Ref<UILabel> labelDoors, labelDoorsDesc;  // what the new level opens, and about the first that nobody else announces
    List<Ref<UIModelViewer>> heroes;          // of the first squad
};

}  // namespace game
