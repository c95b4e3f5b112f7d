#pragma once

#include "data/GuildWarRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

namespace engine {
class UIProgressBar;
class UISprite;
}  // namespace engine

namespace game {

class UIGuildInfo;

/// A fort of the rival house, as one of ours sees it.
struct UIGuildWarOffenseFortressListElemSource {
    int32_t _season = 0;
    Ptr<GuildWarOffenseFortressSchema> _fortress;
    Ptr<TeamSchema> _team;  // null: nobody guards it
    bool _inCombat = false, _tried = false;

    int32_t MaxHp() const;
    bool HasFallen() const { return _fortress->hp < 1; }
    /// A fallen fort owes something to everybody once.
    bool HasReward() const;

    /// Each member sees them in an order of his own, which holds for the day: so not everybody tries the same one first.
    static List<Ptr<UIGuildWarOffenseFortressListElemSource>> Create(const GuildWarEntryStateSchema& entryState, int32_t season,
                                                                     const List<Ptr<GuildWarOffenseFortressSchema>>& fortresses,
                                                                     const List<Ptr<TeamSchema>>& teams);
};
class UIGuildWarOffenseFortressListElem : public UIInfo<UIGuildWarOffenseFortressListElemSource> {
    COMPONENT(UIGuildWarOffenseFortressListElem, UIInfo<UIGuildWarOffenseFortressListElemSource>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelType, labelName, labelGuard, labelHp, labelAttackCount;  // labelGuard: without the company's number
    Ref<UISprite> sprIcon;
    Ref<UIProgressBar> barHp;
    Ptr<UISwitcherByBool> switcherByOccupied, switcherByHasRecords, switcherByInCombat, switcherByHasReward, switcherByTried;
};
class UIGuildWarOffenseFortressList : public UIList<UIGuildWarOffenseFortressListElem, UIGuildWarOffenseFortressListElemSource> {
    COMPONENT(UIGuildWarOffenseFortressList, UIList<UIGuildWarOffenseFortressListElem, UIGuildWarOffenseFortressListElemSource>)
};

struct GuildWarOffenseViewParam : ViewParam {
    String guildId;      // the rival house
    int32_t chosen = 0;  // a fort's type: whoever has gone to choose heroes for it comes back to it
};

/// Today's rival: eight forts on a table. What has fallen and still owes a reward shines; the rest says only whether one may try.
class GuildWarOffenseView : public ViewBaseEx<GuildWarOffenseViewParam> {
    COMPONENT(GuildWarOffenseView, ViewBaseEx<GuildWarOffenseViewParam>)
public:
    void Refresh();
    void OnSelectedFortressListElem(UIGuildWarOffenseFortressListElem& elem);

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override;
    void OnCleanup() override;

private:
    List<UIGuildWarOffenseFortressListElem*> Rows() const;
    void ShowWhatIsLeft();
    void ShowFort(UIGuildWarOffenseFortressListElem& elem);
    void TakeReward(const Ptr<UIGuildWarOffenseFortressListElemSource>& fort);

    Ref<UILabel> labelScore, labelOccupyCount, labelBattleCount;
    Ref<UIGuildInfo> infoTargetGuild;
    Ref<UIGuildWarOffenseFortressList> fortressList;
    Ptr<UISwitcherByBool> switcherIsKnown, switcherHasReward, switcherCanAttack;  // any of them

    Ptr<GuildWarDailySchema> _daily;
    Ptr<GuildWarEntryStateSchema> _entryState;
    List<Ptr<TeamSchema>> _teams = Empty;
};

}  // namespace game
