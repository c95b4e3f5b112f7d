/*
 * Declares the season ranking popup, its rows, and the popup that picks a season. What the player
 * does is only noted in a few fields; the drawing happens later in OnUpdate, from pages kept for
 * the popup's lifetime. Rows get ready-made sources and look up no teams or heroes themselves.
 */
#pragma once

#include "account/modes/WorldBossRules.h"
#include "data/ArenaRecords.h"
#include "data/GuildRecords.h"
#include "data/TeamRecords.h"
#include "screens/rank/RankingPages.h"
#include "server/requests/WorldBossRequests.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"

namespace engine {
class UILabel;
class UISprite;
class UITexture;
}  // namespace engine

namespace game {

// One rank with the records that belong to it. OnRefresh needs rank and reads it unchecked once
// the season is found; team, actor and guild may be null, and the row then leaves out what it
// would take from them.
struct UIWorldBossRankingListElemSource {
    int32_t season = 0;
    WorldBossRankingType rankingType{};
    Ptr<RankDataSchema> rank;
    Ptr<TeamSchema> team;
    Ptr<ActorSchema> actor;  // who stands for the company
    Ptr<GuildSchema> guild;
    int32_t actorRank = 0;  // his own, among those of his race
};
class UIWorldBossRankingListElem : public UIInfo<UIWorldBossRankingListElemSource> {
    COMPONENT(UIWorldBossRankingListElem, UIInfo<UIWorldBossRankingListElemSource>)
protected:
    void OnRefresh() override;

private:
    Ptr<UISwitcherByBool> switcherByIsSelf, switcherByHasActor, switcherByHasGuild;
    Ref<UILabel> labelRank, labelName, labelTeamNameNumber, labelGuildName, labelDifficulty, labelScore;
    Ref<UISprite> sprGuildMark, sprActorMedalFrame;
    Ref<UITexture> texRepActor;
};
class UIWorldBossRankingList : public UIList<UIWorldBossRankingListElem, UIWorldBossRankingListElemSource> {
    COMPONENT(UIWorldBossRankingList, UIList<UIWorldBossRankingListElem, UIWorldBossRankingListElemSource>)
};

/// Who has stood before a great boss: by what they have done, of any season that has begun.
class UIWorldBossRankingListPopup : public UIPopupBase {
    COMPONENT(UIWorldBossRankingListPopup, UIPopupBase)
public:
    static void Show(int32_t season);

    // The argument isn't needed: Type and IsNear ask the tabs themselves when the page is drawn.
    void SwitchRankTab(const String&) { changed = true; }
    void SwitchScoreTab(const String&) { changed = true; }
    void ShowPrevPage() { TurnPage(-1); }
    void ShowNextPage() { TurnPage(1); }
    void ShowSeasonSelectPopup();

protected:
    void OnUpdate() override;

private:
    using Page = GameRequest::GetWorldBossRankingList::ResponseData;
    using Pages = RankingPages<Page>;
    void Init(int32_t season);
    // Creates the entry on first use, so the result is never null. It belongs to seen.
    Pages* Current();
    WorldBossRankingType Type() const;
    // Without a tab the top of the ranking is shown.
    bool IsNear() const { return rankTab && rankTab->Source() == "Near"; }
    void TurnPage(int32_t offset);
    // Draws from memory if it can; Request is the way to the server.
    void Invalidate();
    void Request(Pages& pages, int32_t page);
    void Refresh(const Pages& pages);

    Ref<UILabel> labelTitle, labelMyRank, labelMyRankRate, labelSeason, labelNobody;
    Ref<UITabString> rankTab, scoreTab;
    Ref<UIWorldBossRankingList> listRankers;
    Ptr<UISwitcherByBool> switcherByNoRankingList, switcherHasPrevPage, switcherHasNextPage;

    // Entries aren't removed while the popup lives. A waiting request holds a bare pointer to its
    // Pages and relies on that.
    Dict<int32_t, Ptr<Pages>> seen;  // by season, ranking and tab
    int32_t _season = 0;
    bool changed = false;  // drawn once in the next frame, however much has changed
};

// Draws straight from the season's record, with no source type of its own.
class UIWorldBossSeasonListElem : public UIInfo<WorldBossData> {
    COMPONENT(UIWorldBossSeasonListElem, UIInfo<WorldBossData>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelSeason, labelName, labelOpenTime;
    Ref<UITexture> texBoss;
};
class UIWorldBossSeasonList : public UIList<UIWorldBossSeasonListElem, WorldBossData> {
    COMPONENT(UIWorldBossSeasonList, UIList<UIWorldBossSeasonListElem, WorldBossData>)
};

/// Chooses one of the seasons that have begun.
class UIWorldBossSeasonSelectPopup : public UIPopupBase {
    COMPONENT(UIWorldBossSeasonSelectPopup, UIPopupBase)
public:
    static void Show(int32_t curSeason, Func<void(int32_t)> callback);
    void Select();

private:
    Ref<UIWorldBossSeasonList> seasonList;
    // Set by Show after the popup has been opened. It may be empty; Select tests it before
    // calling.
    Func<void(int32_t)> _callback;
};

}  // namespace game
