/*
 * Holds four popups around raids: the choice between alone and together, the offer to return to a
 * running game, the automatic search for a room, and the news of a new hunter level. Each Show
 * creates its popup from a prefab and fills it. The room search is the one with a course of its
 * own: Init fetches a key, then Try and Knock take turns until a room answers or the list is
 * empty. `knocking` names the popup that may go on, and both steps check it after their waits.
 */
#include "screens/raid/RaidPopups.h"

#include <algorithm>
#include <set>

#include "account/modes/ArenaDescTool.h"
#include "account/team/Session.h"
#include "arena/net/NetworkService.h"
#include "core/TimeUtil.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "screens/raid/ArenaUtil.h"
#include "server/AskServer.h"
#include "server/requests/ArenaRequests.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIArenaNetworkModeSelectPopup, switcherByIsEnoughAlone)
METHODS(UIArenaNetworkModeSelectPopup, Solo, Multi)
MEMBERS(UIArenaAskJoingPlayingGamePopup, labelDesc, labelElapsed)
MEMBERS(UIArenaAutoJoinPopup, labelGameName, labelCount)
METHODS(UIArenaAutoJoinPopup, Stop)
MEMBERS(UIHunterLevelUpPopup, labelHunterLv, labelNews)

// ---- alone, or with others ----

void UIArenaNetworkModeSelectPopup::Show(bool isEnoughAlone, Func<void(bool)> callback) {
    auto* popup = UIPopupBase::Show<UIArenaNetworkModeSelectPopup>("Ui/Popup/Arena/ArenaNetworkModeSelectPopup");
    if (!popup) return;
    Switch(popup->switcherByIsEnoughAlone, isEnoughAlone);
    popup->_callback = std::move(callback);
}
void UIArenaNetworkModeSelectPopup::Choose(bool isSolo) {
    // Moved into a local, so that a second press finds no callback, and the call after Close
    // doesn't touch the popup any more.
    const auto tell = std::exchange(_callback, nullptr);
    Close();
    if (tell) tell(isSolo);
}

// ---- back into a game ----

UIPopupBase* UIArenaAskJoingPlayingGamePopup::Show(const Ptr<Arena_GameToken>& token, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIArenaAskJoingPlayingGamePopup>("Ui/Popup/Arena/ArenaAskJoinPlayingGamePopup", std::move(callback));
    if (!popup) return nullptr;
    popup->_token = token;
    Write(popup->labelDesc, Localizer::LTFormat("code.uiarenaaskjoingplayinggamepopup.2", ArenaDescTool::GetGameName(*token)));
    return popup;
}
void UIArenaAskJoingPlayingGamePopup::OnUpdate() {
    // A creation time ahead of the local clock would give a negative span; it counts as 0.
    const int64_t elapsed = _token ? std::max<int64_t>(0, Now() - _token->createdTime) : 0;
    // The label is written when the whole second changes, not at each update: 61500 gives 61, and
    // nothing is written again until 62000. `shown` starts at -1, so the very first 0 is written
    // as well.
    if (std::exchange(shown, elapsed / 1000) != elapsed / 1000) Write(labelElapsed, TimeFormatter::GetMinAndSecString(elapsed));
}

// ---- into the first room that has a place ----

static PerWorld<Ref<UIArenaAutoJoinPopup>> knocking;

void UIArenaAutoJoinPopup::Show(Rooms rooms, bool isHelper) {
    // One search at a time: the former popup is closed before the new one takes over `knocking`.
    if (knocking) knocking->Close();
    auto* popup = UIPopupBase::Show<UIArenaAutoJoinPopup>("Ui/Popup/Arena/ArenaAutoJoinPopup");
    knocking = popup;
    if (popup) popup->Init(std::move(rooms), isHelper);
}
void UIArenaAutoJoinPopup::Forget() {
    // By the time an old popup is destroyed a newer one may stand here, and that one has to stay.
    // Being called twice, on closing and on destruction, does no harm for the same reason.
    if (knocking == this) knocking = nullptr;
}
/// While it fades it knocks nowhere any more.
void UIArenaAutoJoinPopup::CheckWhenClose(UIPopupResult, Func<void(bool)> answer) {
    Forget();
    answer(true);
}

void UIArenaAutoJoinPopup::Init(Rooms rooms, bool isHelper) {
    _gameList = std::move(rooms);
    _gameCount = int32_t(_gameList.size());
    _isHelper = isHelper;
    Write(labelGameName, Localizer::LTFormat("code.uiarenaautojoinpopup.1", _gameCount));
    // The first Try waits for the key. The answer may outlive the popup, so the key is stored in
    // any case and the search goes on only if the popup still exists.
    AskServer<GameRequest::GetArenaAuthKey>({}, [self = Ref<UIArenaAutoJoinPopup>(this)](const auto& answer) {
        Session::Instance().ArenaAuthKey = answer.authKey;
        if (self) self->Try();
    });
}

void UIArenaAutoJoinPopup::Try() {
    // A failed connection leads back here, perhaps after the player has stopped. The closed popup
    // is no longer the one in `knocking`, and the chain ends.
    if (knocking.Get() != this) return;
    if (_gameList.empty()) {
        UIAlert::Refuse("code.uiarenaautojoinpopup.2");
        return Close();
    }
    // Counts the rooms already given up: with 5 at the start and 3 left it shows 2 and 5, and the
    // first time 0 and 5.
    Write(labelCount, Localizer::LTFormat("code.uiarenaautojoinpopup.3", _gameCount - int32_t(_gameList.size()), _gameCount));
    GetWorld().GetTweens().After(this, 0.1f, [this] {
        // Asked once more, because the popup can be closed during the short wait.
        if (knocking == this) Knock();
    });
}
void UIArenaAutoJoinPopup::Knock() {
    // A copy, since the next line removes the element. Taking the room out before connecting means
    // that it is tried once and that the search comes to an end.
    const ArenaNet::OpenRoom room = _gameList.front();
    _gameList.erase(_gameList.begin());
    NS_Arena::ConnectByGameId(room.ip, room.port, room.id, true, false, _isHelper,
                              [self = Ref<UIArenaAutoJoinPopup>(this), type = room.type](NS_Arena* arena, Arena::ResultCode) {
        // No arena means this room didn't work out, whatever the result code says, and the next
        // one has its turn.
        if (!arena) return self ? self->Try() : void();
        if (self) self->Close();
        ViewLoader::Instance().Push(ArenaUtil::RoomViewOf(type));
    });
}

// ---- a new level of the hunt ----

/// Harder raids, room at the office; or else when the next raid opens.
static String NewsOfTheWatch(int32_t level) {
    const ArenaBalanceData& rules = ArenaRows();
    // Sets, because several cards can ask for the same level in the same degree: each degree is
    // told once, in rising order.
    std::set<int32_t> now, later;  // degrees
    int32_t next = INT32_MAX;
    for (const auto& card : rules.raidCards)
        for (const auto& degree : card->degrees)
            for (const auto& asked : degree->requirements)
                if (asked->type == RaidRequirementData_Type::HunterLv) {
                    if (asked->hunterLv == level) now.insert(degree->degree);
                    // The lowest level above this one. If requirements ask for 5, 8 and 12, level
                    // 5 tells of its degrees, while level 6 has no raid news and, if no office
                    // slot asks for 6 either, names 8. INT32_MAX stays when nothing higher is
                    // asked, and the text is then empty.
                    if (asked->hunterLv > level) next = std::min(next, asked->hunterLv);
                }
    List<String> news = Empty;
    for (const int32_t degree : now) news.push_back(Localizer::LTFormat("ui.watch.raids", degree));
    if (std::ranges::any_of(rules.raidOfficeSlotDatas, [level](const auto& slot) { return slot->reqHunterLv == level; }))
        news.push_back(Localizer::LT("ui.watch.office"));
    if (news.empty() && next < INT32_MAX) news.push_back(Localizer::LTFormat("ui.watch.next", next));
    return Joined(news, "\n");
}

void UIHunterLevelUpPopup::Show(int32_t level, bool playSound, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIHunterLevelUpPopup>("Ui/Popup/Arena/Raid/HunterLevelUpPopup", std::move(callback));
    if (popup) {
        Write(popup->labelHunterLv, Format("{0}", level));
        Write(popup->labelNews, NewsOfTheWatch(level));
    }
    if (playSound) UISoundTable::PlaySound(UISoundType::OpenHunterLevelupPopup);
}

}  // namespace game
