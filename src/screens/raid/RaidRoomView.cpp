#include "screens/raid/RaidRoomView.h"

#include <charconv>

#include "account/modes/ArenaRule.h"
#include "account/team/Session.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/RoomRights.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/HeroRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UIInput.h"
#include "engine/ui/UILabel.h"
#include "screens/raid/ArenaUtil.h"
#include "screens/raid/UIRaidEntryList.h"
#include "screens/room/ArenaRoom.h"
#include "screens/room/UIArenaGameInfo.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UIFollowTarget.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {

MEMBERS(RaidRoomView, labelReadyState, listRaidEntry, raidInfo, listRewards, inputRequiredBattlePower, switcherByIsSolo, switcherByIsMaster,
        switcherByIsBtnOn, switcherByIsReady, switcherByIsPrivate, switcherByIsHelper)
METHODS(RaidRoomView, Ready, ChangeRequiredBattlePower, ChangeVisilbity, OnRaidEntryListElemSelected)

namespace {

const Screen<RaidRoomView> screen({.title = ScreenTitle(String(Empty)),  // whom they go for stands there
                                   .music = ScreenMusic(SoundCategory::RaidRoomViewContextPrepare, 1),
                                   .hasPurses = false});

constexpr ArenaRoom::Kind Raid{
    .chat = "raid-lobby",
    .lost = "code.raidroomview.1",
    .closed = "code.raidroomview.2",
    .wasClosed = "code.raidroomview.16",
    .choice = UIActorSelectionPopup::Type::Raid,
    .preset = 1,
    .isSelectable = [](const ArenaRoom& room, const ActorSchema& hero) { return ArenaExtensions::IsSelectable(&room.Game(), hero); },
    // Whoever has called the others sees to it that they can begin.
    .mayBeReady =
        [](const ArenaRoom& room) {
            if (!room.IsMaster() || !room.Game().isCustom) return true;
            for (const auto& entry : room.Game().entries)
                if (entry.get() != room.Own() && !entry->isReady) return false;
            return room.Own()->actorInfo != nullptr;
        },
    .readyPause = 3000,
    .startsWith = [](const ArenaRoom& room) { return room.Own()->actorInfo ? room.Own()->actorInfo->race : 0; },
    .askToLeave = ArenaRoom::AskHost,
};

}  // namespace

void RaidRoomView::OnStartup() {
    ViewBackgroundManager::Instance().ChangeBackground("RaidRoomPrepare");
    places = List<RoomPlace>();
    room = ArenaRoom::Enter(*this, Raid);
    if (!room) return;
    room->Changed.Add(this, [this](const ArenaRoom::Change&) {
        ShowPlaces();
        ShowReadyState();
        ShowTerms();
    });
    ShowGame();
    ShowPlaces();
    ShowReadyState();
    ShowTerms();
}
void RaidRoomView::CheckWhenBack(Func<void(bool)> answer) { room ? room->Leave(std::move(answer)) : answer(true); }
void RaidRoomView::OnCleanup() {
    if (room) room->End();
    room = nullptr;
    figures.Clear();
    ViewBackgroundManager::Instance().ChangeBackground(Empty);
}

/// What stays as it is.
void RaidRoomView::ShowGame() {
    const Arena_GameInfo& game = room->Game();
    Switch(switcherByIsSolo, room->IsSolo());
    Switch(switcherByIsHelper, room->Own() && room->Own()->isHelper);
    if (raidInfo) raidInfo->SetSource(std::make_shared<UIArenaGameInfoSource>(room->GamePtr()));
    if (listRewards) {
        const RaidCardData* card = BalanceManager::GetArenaBalanceData()->FindRaidCardData(GameType::GetSubType(game.type));
        const RaidCardDegreeData* degree = card ? card->GetDegreeData(GameType::GetDifficulty(game.type)) : nullptr;
        listRewards->SetSourceList(degree ? ArenaUtil::GetVisibleRewards(*degree) : List<Ptr<RewardGenData>>()).Renew();
    }
    if (!inputRequiredBattlePower) return;
    inputRequiredBattlePower->wholeNumbers = true;
    inputRequiredBattlePower->SetPlaceholder(Localizer::LT("code.uiraidcreatepopup.6"));
    inputRequiredBattlePower->mayFocus = [this] {
        if (room && RoomRights::MayChangeTerms(room->Game(), Team()._id)) return true;
        UIAlert::Show(Localizer::LT("code.raidroomview.7"));
        return false;
    };
}

void RaidRoomView::ShowPlaces() {
    List<RoomPlace> present = Empty;
    for (const auto& entry : room->Game().entries)
        for (int32_t i = 0; i < std::max(1, ArenaExtensions::GetActorCount(*entry)); ++i) present.push_back({entry->id, i});
    places.resize(std::max(places.size(), size_t(std::max(0, room->Rule().maxEntryNum))));
    places = AssignSlots(std::move(places), present);

    List<Ptr<UIRaidEntryListElemSource>> sources = Empty;
    List<Ptr<ActorSchema>> heroes = Empty;
    for (const RoomPlace& place : places) {
        const int32_t index = ArenaExtensions::FindEntryIndex(&room->Game(), place.teamId);
        const auto entry = place.teamId.empty() ? nullptr : room->Game().entries.ValueAt(index);
        sources.push_back(UIRaidEntryListElemSource::Create(room->GamePtr(), entry, entry ? place.hero : -1));
        heroes.push_back(sources.back()->ActorSchema());
    }
    figures.Show(heroes);
    if (raidInfo) raidInfo->RefreshBattlePower();
    if (!listRaidEntry) return;
    listRaidEntry->SetSourceList(sources).Renew();
    // Each place is where its hero stands.
    const auto elements = listRaidEntry->ContElems();
    for (size_t i = 0; i < elements.size(); ++i)
        if (auto* spot = elements[i] ? elements[i]->Object().GetInParent<UIFollowTarget>() : nullptr) {
            spot->gameCamera = ViewBackgroundManager::Instance().GetCamera(0);
            spot->target = ViewBackgroundManager::Instance().GetActorPosition(int32_t(i));
        }
}

void RaidRoomView::ShowReadyState() {
    const auto& entries = room->Game().entries;
    const auto ready = std::count_if(entries.begin(), entries.end(), [](const auto& entry) { return entry->isReady; });
    Write(labelReadyState, Localizer::LTFormat("code.raidroomview.13", int32_t(ready), int32_t(entries.size())));
    Switch(switcherByIsMaster, room->IsMaster() && room->Game().isCustom);
    Switch(switcherByIsBtnOn, room->CanReady());
    Switch(switcherByIsReady, room->Own() && room->Own()->isReady);
}

void RaidRoomView::ShowTerms() {
    const int32_t power = room->Game().reqBattlePower;
    if (inputRequiredBattlePower && !inputRequiredBattlePower->HasFocus())
        inputRequiredBattlePower->SetText(power > 0 ? Format("{0}", power) : String(Empty));
    Switch(switcherByIsPrivate, room->Game().isPrivate);
}

// ---- what the player touches ----

void RaidRoomView::OnRaidEntryListElemSelected(UIRaidEntryListElem& place) {
    if (!room || !place.Source()) return;
    const UIRaidEntryListElemSource& touched = *place.Source();
    const Ptr<ActorSchema> hero = touched.ActorSchema();
    if (touched.IsEmpty()) room->Invite();
    else if (touched.TeamId() != Team()._id) room->ShowOut(touched.TeamId());
    else if (touched.index == 0) room->ChooseHero(hero ? hero->_id : String(Empty));
    else if (hero) room->Release(hero->_id);
}

void RaidRoomView::Ready() {
    if (room) room->Ready();
}
void RaidRoomView::ChangeRequiredBattlePower() {
    const std::string_view text = inputRequiredBattlePower->Text().View();
    int32_t power = 0;  // nothing written: any
    const auto read = std::from_chars(text.data(), text.data() + text.size(), power);
    if (room && (text.empty() || (read.ec == std::errc() && read.ptr == text.data() + text.size()))) room->ChangeRequiredBattlePower(power);
    inputRequiredBattlePower->Unfocus();
}
void RaidRoomView::ChangeVisilbity() {
    if (room) room->ChangeVisibility(!room->Game().isPrivate);
}

}  // namespace game
