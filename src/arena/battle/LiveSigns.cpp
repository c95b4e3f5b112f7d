/*
 * Sends the emoticons and medals that players show over their heroes, and displays those that the
 * server passes on. A request names the hero by his NetId; the notify finds him by it, calls the
 * hook that draws the sign and removes his speech balloons. The start of sudden death is shown
 * here too, as smoke on the actors.
 */
#include "arena/battle/LiveSigns.h"

#include "account/team/Session.h"
#include "arena/battle/ArenaLink.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "arena/room/LiveBattle.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/show/speech/SpeechBalloon.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/MedalUtil.h"
#include "data/TeamRecords.h"

namespace game {

IActor* LiveSigns::OwnHero() {
    if (!ActorManager::HasInstance()) return nullptr;
    // Heroes without a link to a server are passed over before ownership is asked.
    return ActorManager::Instance().FindActorByFilter(
        [](const IActor& actor) { return actor.ActorType == ActorType::Hero && ArenaLink::Of(actor) && ArenaLink::IsOwned(actor); });
}
void LiveSigns::ShowBestMedal(NetworkService& service) {
    const IActor* own = OwnHero();
    if (!own) return;
    List<int32_t> medals = MedalRows().GetAvailableMedals(Now(), Team().medals);
    // The order depends on the hero's race, so he has to be on the stage before the first of the
    // list can be taken as the best. With no medal available nothing is sent.
    MedalUtil::Sort(medals, own->Parameter().RaceType());
    if (!medals.empty()) service.GetCommand<ArenaNet::ShowMedal>().Request(*own, medals.front());
}

namespace ArenaNet {

namespace Protocol = Arena::Protocol;

const Known<ShowEmoticon> showEmoticon(Everywhere);
const Known<ShowMedal> showMedal(Everywhere);
const Known<OnShowEmoticon> onShowEmoticon(Everywhere);
const Known<OnShowMedal> onShowMedal(Everywhere);
// Unlike the signs, sudden death is known at the arena alone.
const Known<OnStartSuddenDeath> onStartSuddenDeath(AtArena);

void ShowEmoticon::Request(const IActor& actor, int32_t itemType) {
    Protocol::ShowEmoticonMsg message;
    message.set_id(actor.NetId);
    message.set_type(itemType);
    Emit(message);
}
void ShowMedal::Request(const IActor& actor, int32_t medalType) {
    Protocol::ShowMedalMsg message;
    message.set_id(actor.NetId);
    message.set_type(medalType);
    Emit(message);
}

/// A sign takes the place of what he is saying.
static void Show(const Hook<void(IActor&, int32_t)>& sign, int32_t id, int32_t type) {
    // Someone who has left before the notify came is skipped without a word.
    IActor* actor = ActorManager::HasInstance() ? ActorManager::Instance().FindActorByNetId(id) : nullptr;
    if (!actor) return;
    // With nobody on the hook no sign is drawn, but the balloons below still go.
    if (sign) sign(*actor, type);
    if (SpeechBalloonManager::HasInstance()) SpeechBalloonManager::Instance().RemoveBalloonsByActor(actor);
}
void OnShowEmoticon::Process(const Protocol::ShowEmoticonNotifyMsg& told) { Show(LiveSigns::emoticon, told.id(), told.type()); }
void OnShowMedal::Process(const Protocol::ShowMedalNotifyMsg& told) { Show(LiveSigns::medal, told.id(), told.type()); }

void OnStartSuddenDeath::Process(const Protocol::StartSuddenDeathNotifyMsg&) {
    if (!ActorManager::HasInstance()) return;
    // Covers everybody on the stage, whoever leads him. The smoke is null if the effect can't be
    // played, and is otherwise raised by half a unit.
    for (const auto& actor : ActorManager::Instance().Actors())
        if (GameObject* smoke =
                actor ? actor->EffectSystem().PlayEffect("Effect/Common/Effect_Common_SuddenDeathSmoke_01", false) : nullptr)
            smoke->SetLocalPosition({0, 0.5f, 0});
}

}  // namespace ArenaNet
}  // namespace game
