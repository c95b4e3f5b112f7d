#pragma once

#include "data/ArenaGameRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
class UISprite;
}  // namespace engine

namespace game {

class UIActorInfo;
class UIRoomVoice;

/// One place of a raid's room: a hero of somebody's, or nobody.
struct UIRaidEntryListElemSource {
    Ptr<Arena_GameInfo> gameInfo;
    Ptr<Arena_GameEntryInfo> entryInfo;  // null: a free place
    int32_t index = -1;                  // 0: the entry's main hero, then the others

    static Ptr<UIRaidEntryListElemSource> Create(Ptr<Arena_GameInfo> game, Ptr<Arena_GameEntryInfo> entry, int32_t index) {
        return std::make_shared<UIRaidEntryListElemSource>(UIRaidEntryListElemSource{std::move(game), std::move(entry), index});
    }
    bool IsEmpty() const { return !entryInfo; }
    String TeamId() const { return entryInfo ? entryInfo->id : String(Empty); }
    /// Heroes whom somebody brings along are led like bots.
    bool IsBot() const { return entryInfo && (entryInfo->isBot || index > 0); }
    bool IsHelper() const { return entryInfo && entryInfo->isHelper; }
    bool IsReady() const { return entryInfo && entryInfo->isReady; }
    Ptr<game::ActorSchema> ActorSchema() const;
};

class UIRaidEntryListElem : public UIInfo<UIRaidEntryListElemSource> {
    COMPONENT(UIRaidEntryListElem, UIInfo<UIRaidEntryListElemSource>)
protected:
    void OnRefresh() override;

private:
    Ptr<UISwitcherByBool> switcherBySessionIsCreator, switcherByCanUseUserBot, switcherByIsGuildMember, switcherByIsEmpty, switcherByIsSelf,
        switcherByIsMaster, switcherByIsReady, switcherByIsActorSelected, switcherByIsHired;
    Ptr<UISwitcherByString> switcherByEntryType;  // "player", "helper", "bot"
    Ref<UIActorInfo> actorInfo;
    List<Ref<UILabel>> labelTeamNames = Empty, labelGuildNames = Empty;
    Ref<UISprite> sprGuildMark;
    Ref<UIRoomVoice> voice;
};
class UIRaidEntryList : public UIList<UIRaidEntryListElem, UIRaidEntryListElemSource> {
    COMPONENT(UIRaidEntryList, UIList<UIRaidEntryListElem, UIRaidEntryListElemSource>)
};

}  // namespace game
