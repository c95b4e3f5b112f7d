/*
 * Runs the room of a duel, with one entry shown for each side, and fills the popup that presents
 * another team and its duel record. OnStartup enters the room with the rules in Duel, plays the
 * versus effect and, for the room's creator, sends an invitation to the team named in the view's
 * param. Refresh works out what each side shows from the room's entries, then the buttons and the
 * line about waiting. Touch leads to the same invitation or to the choice of a hero.
 */
#include "screens/duel/DuelRoomView.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/modes/ArenaDescTool.h"
#include "account/modes/ArenaRule.h"
#include "account/team/Session.h"
#include "account/team/SquadDescTool.h"
#include "arena/chat/Chat.h"
#include "arena/net/ArenaExtensions.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/ui/UILabel.h"
#include "screens/chat/ChatDirectMessage.h"
#include "screens/room/UIRoomVoice.h"
#include "server/AskServer.h"
#include "server/requests/ArenaRequests.h"
#include "showcase/UIEffectUtil.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"

namespace game {

RECORD_IN(DuelRoomView, Side, empty, taken, own, choose, chooses, master, ready, light, dark, labelTeamName, labelHeroName, voice)
MEMBERS(DuelRoomView, sides, vsEffectPrefabPath, vsEffectFromRight, effectRoot, rootGuestReady, labelWaits, switcherByIsMaster,
        switcherByIsBtnOn, switcherByIsReady)
METHODS(DuelRoomView, Ready, OnSelectRed, OnSelectBlue)
MEMBERS(UIDuelAnswerPopup, labelLevel, labelTeamName, labelDesc, duelInfo)
MEMBERS(UIDuelRoomExitPopup)

namespace {

const Screen<DuelRoomView> screen(
    {.title = ScreenTitle(String(Empty)), .music = SoundCategory::DuelRoomView, .hasPurses = false, .keepsLines = true});

constexpr ArenaRoom::Kind Duel{
    .chat = "duel-lobby",
    .lost = "code.duelroomview.1",
    .closed = "code.duelroomview.2",
    .wasClosed = "code.duelroomview.6",
    .choice = UIActorSelectionPopup::Type::Duel,
    .preset = 2,
    .mayBeReady =
        [](const ArenaRoom& room) {
    // The master of a custom game must wait until the room is full and HostGoesLast agrees: with a
    // reqEntryNum of 2 and one entry he can't be ready. Others aren't held back here, nor is the
    // master of a matched game.
    const bool isFull = std::ssize(room.Game().entries) >= room.Rule().reqEntryNum;
    return !room.IsMaster() || !room.Game().isCustom || (isFull && ArenaRoom::HostGoesLast(room));
},
    .startsWith = [](const ArenaRoom&) { return -1; },
    .tooLate = "ui.duelroom.toolate",
    .askToLeave = ArenaRoom::AskHost<UIDuelRoomExitPopup>,
};

}  // namespace

void DuelRoomView::OnStartup() {
    ViewBackgroundManager::Instance().ChangeBackground("DuelRoom");
    if (!EnterRoom(Duel)) return;
    const bool isRight = room->Own() && room->Own()->teamFlag == int32_t(TeamFlagType::Blue);
    if (effectRoot) UIEffectUtil::FlashVersus(isRight ? vsEffectFromRight : vsEffectPrefabPath, *effectRoot);
    // Comes after EnterRoom, since the invitation carries the id of the room's game.
    if (room->IsCreator()) SendInvitation();
    Refresh();
}

const Arena_GameEntryInfo* DuelRoomView::EntryOf(int32_t side) const {
    // Side 0 is Red and side 1 the flag after it, so sides must stand in the order of the flags.
    // Only the first entry of a side counts.
    const auto entries = ArenaExtensions::GetEntries(&room->Game(), side + int32_t(TeamFlagType::Red));
    return entries.empty() ? nullptr : entries[0].get();
}

void DuelRoomView::Refresh() {
    List<Ptr<ActorSchema>> heroes = Empty;
    const bool isSomebodyReady = std::ranges::any_of(room->Game().entries, [](const auto& entry) { return entry->isReady; });
    for (int32_t i = 0; i < std::ssize(sides); ++i) {
        const Side& side = *sides[size_t(i)];
        const Arena_GameEntryInfo* entry = EntryOf(i);
        // Pushed before the loop can skip a free side, with null for no entry or no hero, so that
        // an index in heroes stays the index of its side.
        heroes.push_back(entry ? entry->actorInfo : nullptr);
        Show(side.empty, !entry && room->IsCreator());  // only he can ask somebody
        Show(side.taken, entry != nullptr);
        // On one's own place either own or choose is shown, depending on whether there is a hero,
        // and neither once one is ready.
        const bool mayChoose = entry && entry == room->Own() && !entry->isReady;
        Show(side.own, mayChoose && entry->actorInfo);
        Show(side.choose, mayChoose && !entry->actorInfo);
        Show(side.chooses, entry && entry != room->Own() && !entry->actorInfo);
        Show(side.master, entry && entry->id == room->Game().master);
        Show(side.ready, entry && entry->isReady);
        Show(side.light, entry && entry->isReady);
        // Nobody is dark until somebody is ready: then his side is light and the other dark, and
        // with both ready both are light.
        Show(side.dark, isSomebodyReady && entry && !entry->isReady);
        if (side.voice) side.voice->SetSpeaker(entry ? entry->id : String(Empty));
        if (!entry) continue;
        if (side.labelTeamName) side.labelTeamName->SetPlainText(ArenaDescTool::BuildBotName(*entry));
        Write(side.labelHeroName, entry->actorInfo ? ActorDescTool::GetActorName(entry->actorInfo->race) : String(Empty));
    }
    figures.Show(heroes);
    Switch(switcherByIsMaster, room->IsMaster() && room->Game().isCustom);
    Switch(switcherByIsBtnOn, room->CanReady());
    Switch(switcherByIsReady, room->Own() && room->Own()->isReady);
    Show(rootGuestReady, room->Own() && room->Own()->actorInfo);
    const Arena_GameEntryInfo* host = ArenaExtensions::FindEntry(&room->Game(), room->Game().master);
    // Only somebody other than the host is told to wait, and only while the host is there and not
    // ready.
    const bool awaitsHost = host && host != room->Own() && !host->isReady;
    // The name becomes part of a formatted text, so its markup is escaped first.
    Write(labelWaits,
          awaitsHost ? Localizer::LTFormat("ui.duelroom.waits", EscapeMarkup(host->teamName.View())) : Localizer::LT("ui.duelroom.begins"));
}

/// One's own hero, or whoever is still to come.
void DuelRoomView::Touch(int32_t side) {
    if (!room) return;
    const Arena_GameEntryInfo* entry = EntryOf(side);
    // A free place answers only to the creator and a taken one only to its owner; other touches do
    // nothing.
    if (!entry && room->IsCreator()) SendInvitation();
    else if (entry && entry == room->Own()) room->ChooseHero(entry->actorInfo ? entry->actorInfo->_id : String(Empty));
}

void DuelRoomView::SendInvitation() {
    const String target = Param()->targetId;
    if (target.empty()) return;
    // The answer uses the copied target and nothing of the view. The chat message goes out only if
    // the server names somebody as invited.
    AskServer<GameRequest::SendArenaInvitation>({room->Game().id, {target}}, [target](const auto& answer) {
        if (answer.invitedTargetIds.empty()) return UIAlert::Refuse("도전장 전송에 실패하였습니다.");
        UIAlert::Tell("code.duelroomview.5");
        ChatDirectMessage::Invite(ChatDirectMessage::MessageType::DuelInvitation, {target});
    });
}

void UIDuelAnswerPopup::Show(const String& teamId, UIPopupCallback callback, Func<bool()> waits) {
    // The popup opens only once the answer is there, so callback and waits are copied for that
    // later moment.
    AskServer<GameRequest::GetDuelInfo>({teamId}, [callback, waits](const auto& answer) {
        auto* popup = UIPopupBase::Show<UIDuelAnswerPopup>("Ui/Popup/Duel/DuelAnswerPopup", callback);
        if (!popup) return;
        popup->waits = waits;
        Write(popup->labelLevel, Localizer::LTFormat("ui.topbar.level", answer.teamLevel));
        if (popup->labelTeamName) popup->labelTeamName->SetPlainText(answer.teamName);
        if (popup->labelDesc) popup->labelDesc->SetPlainText(TeamDescTool::GetLocalizedDesc(answer.teamDesc));
        // The numbers go in by position: today's wins and losses, then the totals.
        if (popup->duelInfo)
            popup->duelInfo->SetSource(
                std::make_shared<UIDuelInfoSource>(UIDuelInfoSource{answer.todayWin, answer.todayLose, answer.totalWin, answer.totalLose,
                                                                    UIDuelInfoSource::Equip(answer.actorInfo, answer.items)}));
    });
}

}  // namespace game
