#pragma once

#include "data/GuildWarRecords.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
class UIProgressBar;
class UISprite;
}  // namespace engine

namespace game {

class UIGuildWarOffenseRecordList;
class UISquadInfo;

/// One fort of the rival house: how it stands, who has tried it, and who would go.
class UIGuildWarOffenseEntryPopup : public UIPopupBase {
    COMPONENT(UIGuildWarOffenseEntryPopup, UIPopupBase)
public:
    /// `onRefresh` hears when the fort has been taken without a battle.
    static void Show(const Ptr<GuildWarEntryStateSchema>& entryState, int32_t season, const Ptr<GuildWarOffenseFortressSchema>& fortress,
                     const Ptr<TeamSchema>& team, const List<Ptr<TeamSchema>>& teams, Func<void()> onRefresh, UIPopupCallback callback);
    void MoveToSquadView();
    void StartOffense();

private:
    void Init(const TeamSchema* team, const List<Ptr<TeamSchema>>& teams);
    void RefreshSquadInfo();
    const char* WhyNot() const;
    void EndWithoutBattle(int32_t battleSeed);

    Ref<UISprite> sprFortress;
    Ref<UILabel> labelType, labelHp, labelTeamName, labelAttackCount;
    Ref<UIProgressBar> barHp;
    Ref<UISquadInfo> squadInfo;
    Ref<UIGuildWarOffenseRecordList> records;
    Ptr<UISwitcherByBool> switcherByHasRecords, switcherByOccupied, switcherHasSquad, switcherByCanBattle, switcherIsBegun;

    int32_t _season = 0;
    Ptr<GuildWarEntryStateSchema> _entryState;
    Ptr<GuildWarOffenseFortressSchema> _fortress;
    Func<void()> _onRefresh;
};

}  // namespace game
