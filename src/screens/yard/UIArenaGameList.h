#pragma once

#include "arena/room/LobbyCommands.h"
#include "data/GameType.h"
#include "screens/room/ArenaManager.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UISwitcher.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace engine {
class UITexture;
}

namespace game {

struct RewardGenData;

/// A room that one may go to, from the list of all or because somebody has asked the player along.
struct UIArenaGameListSource {
    ArenaNet::OpenRoom room{};
    int32_t boss = 0;
    bool isInvitation = false, isHelper = false;

    static Ptr<UIArenaGameListSource> Create(const ArenaNet::OpenRoom& room);
    static Ptr<UIArenaGameListSource> Create(const Arena_GameInfo& room);
    /// As hard as its step.
    int32_t Rank() const { return GameType::GetDifficulty(room.type); }
    List<Ptr<RewardGenData>> Rewards() const;
};

class UIArenaGameListElem : public UIInfo<UIArenaGameListSource> {
    COMPONENT(UIArenaGameListElem, UIInfo<UIArenaGameListSource>)
    LAYOUT_ASKS((None, Name, CreatorName, MaxEntry, Deprecated, ReqGold, CreatedTime, RequiredBattlePower, JoinName, GuildName, Difficulty),
                (Always))
public:
    void Join();

protected:
    void OnRefresh() override;
    void OnUpdate() override;

private:
    void Write();
    bool CanJoin() const;
    String Name() const;
    String DifficultyName() const;

    Ptr<UISwitcherByString> switcherByCateogry;
    Ptr<UISwitcherByBool> switcherByIsPrivate, switcherByCanJoin, switcherByIsGuildMember;
    Ref<UIRewardGenList> listRewards;
    Ref<UITexture> texMonster, texHero;
    int64_t second = 0;  // how long they wait is told anew in each
};
class UIArenaGameList : public UIList<UIArenaGameListElem, UIArenaGameListSource> {
    COMPONENT(UIArenaGameList, UIList<UIArenaGameListElem, UIArenaGameListSource>)
};

/// How a list of rooms is narrowed and sorted.
struct ArenaGameListFilterContext {
    bool isAscending = false;
    String sorterType = "Rank";       // or "HunterLevel"
    String channel = "All";           // or "Current"
    int32_t rank = -1, subType = -1;  // any
    bool hasChannel = true;

    List<Ptr<UIArenaGameListSource>> Filter(const List<Ptr<UIArenaGameListSource>>& rooms) const;
    void Sort(List<Ptr<UIArenaGameListSource>>& rooms) const;
};

}  // namespace game
