/*
 * Opens a card about the team of a touched hero and, when asked, brings the player into a duel
 * room with that team. A touch leads to Show, which asks the server first; Init then fills the
 * card from the answer. SendChallenge looks for a duel that the same team has already offered and
 * joins it through GoTo, or makes a new room through OpenRoom, to which GoTo also turns when
 * joining fails. Answers come later than the calls, so the callbacks hold the popup by Ref and
 * test it before they use it.
 */
#include "screens/room/UIArenaSelectedHeroInfoPopup.h"

#include "account/team/Session.h"
#include "account/team/SquadDescTool.h"
#include "arena/net/NetworkService.h"
#include "arena/room/RoomCommands.h"
#include "battle/rules/actor/IActor.h"
#include "battle/show/screen/PlayerController.h"
#include "data/ArenaGameRecords.h"
#include "data/GameType.h"
#include "data/TeamRecords.h"
#include "engine/base/Hook.h"
#include "engine/object/Members.h"
#include "screens/parts/item/UIItemList.h"
#include "screens/raid/ArenaUtil.h"
#include "screens/room/ArenaManager.h"
#include "server/AskServer.h"
#include "server/requests/ArenaRequests.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIArenaSelectedHeroInfoPopup, labelLevel, labelTeamName, labelTeamNameNumber, labelTeamDesc, duelInfo, modelViewer, listEquip,
        switcherBySelf, switcherCanChallenge)
METHODS(UIArenaSelectedHeroInfoPopup, SendChallenge)

namespace {

/// By which one asks for a duel here; null: nowhere near a yard.
NetworkService* YardHere() {
    // The view that is open decides which service carries the request. WhyNoDuel takes null as a
    // reason to refuse, and OpenRoom asks once more because the view may have changed while an
    // answer was on its way.
    switch (ViewLoader::Instance().CurrentViewType()) {
        case ViewType::GuildSquareView:
            return NetworkServiceManager::Find<NS_Guild>();
        case ViewType::PlazaView:
            return NetworkServiceManager::Find<NS_Lobby>();
        default:
            return nullptr;
    }
}

// PlayerController calls this hook on a touch, so it need not know the popup. Actors other than
// heroes are passed over.
const Fills filled([] {
    PlayerController::touched = [](IActor& actor) {
        if (actor.ActorType == ActorType::Hero) UIArenaSelectedHeroInfoPopup::Show(actor.Parameter().TeamId());
    };
});

}  // namespace

void UIArenaSelectedHeroInfoPopup::Show(const String& teamId) {
    // No card opens during a raid's finale, nor for an actor without a team: an empty id and NilId
    // both count as none.
    if (ViewLoader::Instance().CurrentViewType() == ViewType::RaidFinaleView || teamId.empty() || teamId == NilId) return;
    // The earlier card goes as soon as another team is asked for, not when the answer comes. One
    // that is already dying is left to finish.
    if (_instance && !_instance->IsDying()) _instance->Close();
    AskServer<GameRequest::GetDuelInfo>({teamId}, [teamId](const auto& told) {
        if (!told.actorInfo) UIAlert::Refuse("code.uiarenaselectedheroinfopopup.1");
        else if (auto* popup = UIPopupBase::Show<UIArenaSelectedHeroInfoPopup>("ui/popup/ArenaSelectedHeroInfoPopup"))
            popup->Init(teamId, told);
    }, Silently());
}

void UIArenaSelectedHeroInfoPopup::Init(const String& teamId, const Told& told) {
    _instance = this;
    // Has to be set before WhyNoDuel is called below, which compares it with the player's own
    // team.
    _targetId = teamId;
    Write(labelLevel, Localizer::LTFormat("ui.topbar.level", told.teamLevel));
    if (labelTeamName) labelTeamName->SetPlainText(told.teamName);
    Write(labelTeamNameNumber, Format("#{0}", told.teamNameNo));
    if (labelTeamDesc) labelTeamDesc->SetPlainText(TeamDescTool::GetLocalizedDesc(told.teamDesc));
    // Built once from the answer's actor and items: the duel record, the equipment list and the
    // model all draw on this one hero.
    const Ptr<ActorSchema> hero = UIDuelInfoSource::Equip(told.actorInfo, told.items);
    if (duelInfo)
        duelInfo->SetSource(
            std::make_shared<UIDuelInfoSource>(UIDuelInfoSource{told.todayWin, told.todayLose, told.totalWin, told.totalLose, hero}));
    if (listEquip) listEquip->SetSourceList(*hero->GetPresetEquips(0)).Renew();
    if (modelViewer) modelViewer->SetActorRaceType(hero->race, hero->costume).Refresh();
    Switch(switcherBySelf, teamId == Team()._id);
    Switch(switcherCanChallenge, !WhyNoDuel());
}

// The order decides which reason is told when several hold: his own team first, then a duel view
// that can't be shown yet, then a place without a service.
const char* UIArenaSelectedHeroInfoPopup::WhyNoDuel() const {
    return _targetId == Team()._id                                   ? "code.uiarenaselectedheroinfopopup.2"
           : !ViewLoader::Instance().CanShow(ViewType::DuelRoomView) ? "ui.viewloader.notyet"
           : !YardHere()                                             ? "code.uiarenaselectedheroinfopopup.3"
                                                                     : nullptr;
}

void UIArenaSelectedHeroInfoPopup::SendChallenge() {
    // Asked again at the press, because the answer that Init got may be out of date by now.
    if (const char* whyNot = WhyNoDuel()) return UIAlert::Refuse(whyNot);
    // Both may have the same thought: then each would wait for the other in a room of his own.
    AskServer<GameRequest::GetArenaInvitationList>({}, [self = Ref<UIArenaSelectedHeroInfoPopup>(this)](const auto& asked) {
        if (!self) return;
        // Only a duel created by the target counts. An invitation to a raid from him is passed
        // over, and so is a duel from somebody else.
        for (const auto& room : asked.list)
            if (GameType::IsDuel(room->type) && room->creatorId == self->_targetId) return self->GoTo(*room);
        self->OpenRoom();
    });
}

void UIArenaSelectedHeroInfoPopup::GoTo(const Arena_GameInfo& room) {
    // The id is copied for the callback, because `room` refers into the server's answer, which
    // need not live until the join is decided.
    ArenaManager::Join({room.type, room.id, room.arenaServerIp, room.arenaServerPort, room.creatorId}, false,
                       [self = Ref<UIArenaSelectedHeroInfoPopup>(this), id = room.id](Arena::ResultCode entered) {
        const bool isThere = entered == Arena::ResultCode::Ok;
        // Stands before the test of `self`: an invitation that led nowhere is rejected even when
        // the popup has gone meanwhile.
        if (!isThere) ArenaManager::Instance().RejectInvitation(id);
        if (!self) return;
        if (isThere) self->Close();
        else self->OpenRoom();  // he has given up waiting
    });
}

// Two steps follow one another: the yard's service makes the room and answers with a token, then
// the arena at the token's address is connected. The view changes only after both, and a failure
// in either is told and leaves the popup open.
void UIArenaSelectedHeroInfoPopup::OpenRoom() {
    NetworkService* yard = YardHere();
    if (!yard) return UIAlert::Refuse("code.uiarenaselectedheroinfopopup.3");
    using Arena::ResultCode;
    yard->GetCommand<ArenaNet::CreateCustomGame>().Request(
        GameType::Duel, true, 0, false, false,
        [self = Ref<UIArenaSelectedHeroInfoPopup>(this)](ResultCode result, const Ptr<Arena_GameToken>& token) {
        if (!self) return;
        if (result != ResultCode::Ok || !token) return ArenaUtil::TellWhy("code.uiarenaselectedheroinfopopup.4", result);
        NS_Arena::ConnectByToken(token->ip, token->port, [self](NS_Arena* arena, ResultCode entered) {
            if (!arena) return ArenaUtil::TellWhy("code.uiplazaselectedheroinfo.1", entered);
            const auto param = std::make_shared<DuelRoomViewParam>();
            if (self) {
                param->targetId = self->_targetId;
                self->Close();
            }
            ViewLoader::Instance().Push(ViewType::DuelRoomView, param);
        });
    });
}

}  // namespace game
