#pragma once

#include "data/GuildWarRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

namespace engine {
class UIProgressBar;
class UISprite;
}  // namespace engine

namespace game {

class UIGuildWarOffenseRecordList;

/// One of our forts, and what the rival has left of it.
struct UIGuildWarDefenseFortressListElemSource {
    Ptr<GuildWarDefenseFortressSchema> _fortress;
    Ptr<GuildWarDefenseFortressSchema> _yesterdayFortress;  // of the same defender, whichever it was
    Ptr<TeamSchema> _team;
    int32_t _season = 0;
    Ptr<GuildWarOffenseFortressSchema> _attacked;  // as the rival's day knows it; null: nobody has come

    int32_t MaxHp() const;
    String TeamName() const;  // with markup
    /// In percent. Nobody has come: all of it.
    float DefAvgRate() const;

    static List<Ptr<UIGuildWarDefenseFortressListElemSource>> Create(const String& guildId, int32_t season,
                                                                     const List<Ptr<GuildWarDefenseFortressSchema>>& fortresses,
                                                                     const List<Ptr<GuildWarDefenseFortressSchema>>& yesterdayFortresses,
                                                                     const List<Ptr<TeamSchema>>& teams,
                                                                     const GuildWarDailySchema* oppDaily);
};
class UIGuildWarDefenseFortressListElem : public UIInfo<UIGuildWarDefenseFortressListElemSource> {
    COMPONENT(UIGuildWarDefenseFortressListElem, UIInfo<UIGuildWarDefenseFortressListElemSource>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelTeamName, labelName, labelType, labelDefRate, labelHp;  // labelName: without the company's number
    Ref<UISprite> sprFortress;
    Ref<UIProgressBar> barHp;
    Ptr<UISwitcherByBool> switcherByOccupied, switcherByHasDefender, switcherByIsMine;
};
class UIGuildWarDefenseFortressList : public UIList<UIGuildWarDefenseFortressListElem, UIGuildWarDefenseFortressListElemSource> {
    COMPONENT(UIGuildWarDefenseFortressList, UIList<UIGuildWarDefenseFortressListElem, UIGuildWarDefenseFortressListElemSource>)
};

class UIGuildWarDefenseEntryPopup;

struct GuildWarDefenseViewParam : ViewParam {};

/// How our forts have held today: the rival's table, with our eight on it.
class GuildWarDefenseView : public ViewBaseEx<GuildWarDefenseViewParam> {
    COMPONENT(GuildWarDefenseView, ViewBaseEx<GuildWarDefenseViewParam>)
public:
    enum class State : int32_t { Init, Close, Open };  // Close: too few forts are guarded
    void OnSelectedFortressListElem(UIGuildWarDefenseFortressListElem& elem);

protected:
    void OnStartup() override;
    void OnCleanup() override;

private:
    void Refresh();

    Ref<UILabel> labelNotice, labelGuildName, labelAvgDefRate, labelAssignedFortressCount;
    Ref<UISprite> sprGuildMark;
    Ref<UIGuildWarDefenseFortressList> fortressList;
    Ptr<UISwitcherByString> switcherByState;
    Ptr<UISwitcherByBool> switcherByHasRival, switcherByIsOnGuard;  // the player is

    bool _hasRival = false;
    List<Ptr<TeamSchema>> _oppTeams;
    Ref<UIGuildWarDefenseEntryPopup> _card;  // of the fort that is looked at
};

/// One of our forts: who has come, and what has become of him.
class UIGuildWarDefenseEntryPopup : public UIPopupBase {
    COMPONENT(UIGuildWarDefenseEntryPopup, UIPopupBase)
public:
    static UIGuildWarDefenseEntryPopup* Show(const UIGuildWarDefenseFortressListElemSource& fort, const List<Ptr<TeamSchema>>& oppTeams,
                                             UIPopupCallback callback);
    void Set(const UIGuildWarDefenseFortressListElemSource& fort, const List<Ptr<TeamSchema>>& oppTeams);
    int32_t Type() const { return _type; }

private:
    int32_t _type = 0;
    Ref<UISprite> sprFortress;
    Ref<UILabel> labelType, labelHp, labelTeamName, labelDefRate, labelYesterdayDefRate;
    Ref<UIProgressBar> barHp;
    Ref<UIGuildWarOffenseRecordList> records;
    Ptr<UISwitcherByBool> switcherByHasRecords, switcherByOccupied;
};

}  // namespace game
