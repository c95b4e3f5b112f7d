#pragma once

#include "screens/boss/BossRoomView.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace game {

class UIArenaGameInfo;
class UIArenaScoreInfo;
class UIRoomVoice;

/// One company's place before a great boss: a few heroes each, led by one player.
struct UIWorldBossEntryListElemSource {
    Ptr<Arena_GameInfo> gameInfo;
    Ptr<Arena_GameEntryInfo> entryInfo;  // null: a free place
    int32_t actorNum = 0;                // heroes that a company may bring

    Ptr<ActorSchema> HeroAt(int32_t index) const;  // 0: whom the player leads
    /// Bots are when they are complete.
    bool IsReady() const;
};
class UIWorldBossEntryListElem : public UIInfo<UIWorldBossEntryListElemSource> {
    COMPONENT(UIWorldBossEntryListElem, UIInfo<UIWorldBossEntryListElemSource>)
protected:
    void OnRefresh() override;

private:
    Ptr<UISwitcherByBool> switcherBySessionIsCreator, switcherByIsGuildMember, switcherByIsEmpty, switcherByIsSelf, switcherByIsMaster,
        switcherByIsReady, switcherByIsBot, switcherByIsHelper, switcherByIsHired, switcherByLacksFirst, switcherByLacksSecond,
        switcherByIsChoosing;  // somebody else, who has chosen nobody yet
    Ref<UILabel> labelTeamName, labelGuildName, labelHeroes;
    Ref<UISprite> sprGuildMark;
    Ref<UIRoomVoice> voice;
};
class UIWorldBossEntryList : public UIList<UIWorldBossEntryListElem, UIWorldBossEntryListElemSource> {
    COMPONENT(UIWorldBossEntryList, UIList<UIWorldBossEntryListElem, UIWorldBossEntryListElemSource>)
};

/// The companies that come together before a great boss, who waits behind them.
class WorldBossRoomView : public BossRoomView {
    COMPONENT(WorldBossRoomView, BossRoomView)
public:
    void ShowTip();
    /// The first and the second hero of a company were touched.
    void OnFirstHero(UIWorldBossEntryListElem& place) { OnHero(place, 0); }
    void OnSecondHero(UIWorldBossEntryListElem& place) { OnHero(place, 1); }

protected:
    void OnStartup() override;
    void Refresh() override;
    void ShowPlaces() override;
    List<Ptr<RewardGenData>> Rewards() const override;

private:
    void ShowStage();
    void OnHero(UIWorldBossEntryListElem& place, int32_t index);

    Ref<UILabel> labelTotalBotCost;
    Ref<GameObject> rootBotCost;                      // while somebody is to be paid
    Ref<UIWorldBossEntryList> entryList, secondList;  // where the first heroes are touched, and the second ones
    Ref<UIArenaGameInfo> worldBossInfo;
    Ref<UIArenaScoreInfo> scoreInfo;
};

}  // namespace game
