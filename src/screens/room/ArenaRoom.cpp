/*
 * Runs the time a player spends in an arena room, from the moment the screen finds a network line
 * until he goes into battle or away. Begin takes the line and listens to it; Hear turns the room's
 * notices into flags, and OnUpdate passes them on once a frame. What the player does is checked
 * here first and then sent as a command, whose effect comes back as a notice. AllAreReady closes
 * the room to changes and leads to StartBattle, and every end goes through Finish. A line that
 * isn't null marks a visit that still lasts, so whatever needs the game's data must read it before
 * Finish lets go of the line.
 */
#include "screens/room/ArenaRoom.h"

#include <algorithm>

#include "account/modes/ArenaDescTool.h"
#include "account/modes/ArenaRule.h"
#include "account/team/Session.h"
#include "arena/battle/StartArenaBattleUtil.h"
#include "arena/chat/Chat.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/NetworkService.h"
#include "arena/net/RoomRights.h"
#include "arena/room/RoomCommands.h"
#include "core/TimeUtil.h"
#include "data/Global.h"
#include "data/TeamRecords.h"
#include "engine/base/Sort.h"
#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/text/TextLayout.h"
#include "screens/chat/ChatUtil.h"
#include "screens/chat/UIChatMsgManager.h"
#include "screens/room/ArenaManager.h"
#include "screens/room/UIArenaInvitePopup.h"
#include "screens/room/UIRoomCountdown.h"
#include "screens/room/UIRoomExitPopup.h"
#include "server/GameClient.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewBase.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(ArenaRoom)
MEMBERS(UIRoomExitPopup)
MEMBERS(UIArenaPvERoomExitPopup)

using Arena::GameState;
using Arena::ResultCode;

// ---- coming in ----

ArenaRoom* ArenaRoom::Enter(ViewBase& view, const Kind& kind) {
    // Null tells the calling view that there is no room to show; the popup then takes the player
    // back.
    NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
    if (!arena || !arena->GameInfo()) {  // he comes back from where no line is kept: a mission, or his friends
        UIMessagePopup::Show(Localizer::LT(kind.wasClosed), view.Here([](auto) { ViewLoader::Instance().BackToPrev(Unasked()); }));
        return nullptr;
    }
    ArenaRoom& room = view.Object().GetOrAdd<ArenaRoom>();
    // The component is kept on the view's object, so it may still hold the line of an earlier
    // visit. End takes the listeners off that one; on a new component it does nothing.
    room.End();
    room.Begin(view, kind, arena->shared_from_this());
    return &room;
}

void ArenaRoom::Begin(ViewBase& of, const Kind& newKind, const std::shared_ptr<NetworkService>& newLine) {
    view = &of;
    kind = &newKind;
    // Enter hands over an NS_Arena here, and the static_cast in Line() rests on that.
    line = newLine;
    // Nothing is left over from an earlier visit: an old `goes` would start a battle at the first
    // update, and an old `isEntering` would make AllAreReady do nothing.
    isEntering = goes = hasChanged = hasOwnChanged = false;
    lastReadyChange = 0;
    countdown = view->Object().GetInChildren<UIRoomCountdown>(true);
    line->DisconnectedEvent.Add(this, [this](NetworkService&) { Finish(Why::Lost); });
    RoomNews::Listen(*line, *this, Here([this](RoomNews::What what, const String& teamId) { Hear(what, teamId); }));
    JoinChat();
    // Asked before the connection, so that a room which is destroyed and has lost its line too is
    // told as closed, not as a lost line.
    if (Line().GameState() == GameState::Destroy) return Finish(Why::WasClosed);
    if (!line->IsConnected()) return Finish(Why::Lost);
    StartCountdown();
    // AllAreReady also stops the countdown that has just been started.
    if (Line().GameState() > GameState::Prepare) AllAreReady();  // the player was elsewhere when it happened
}

// Notices that end the room or begin the battle return at once. The others only raise hasChanged,
// so five of them between two updates lead to one call of Changed.
void ArenaRoom::Hear(RoomNews::What what, const String& teamId) {
    const bool isOwn = Team()._id == teamId;
    switch (what) {
        case RoomNews::What::AllReady:
            return AllAreReady();
        case RoomNews::What::Closed:
            return Finish(Why::Closed);
        case RoomNews::What::ShownOut:
            if (isOwn) return Finish(Why::ShownOut);
            if (RoomRights::KeepsOut(Game())) line->GameInfo()->kickList.push_back(teamId);
            break;
        case RoomNews::What::Came:
            // Where the clock doesn't run from creation, each arrival sets it back to the full
            // prepareDuration. Not while entering: the same countdown may then be measuring the
            // time until the battle.
            if (!kind->countsFromCreation && !isEntering) StartCountdown();
            break;
        case RoomNews::What::Heroes:
            // Added to the flag, not assigned: a notice about another team's heroes right after
            // must not wipe out the player's own change.
            hasOwnChanged |= isOwn;
            break;
        case RoomNews::What::Ready:
            // Ready() measures readyPause from here, so the pause counts from the room's notice
            // and not from the player's click.
            if (isOwn) lastReadyChange = TimeUtil::GetCurrentClientTick();
            break;
        default:
            break;
    }
    hasChanged = true;
}

/// Sides that the league has brought together talk apart.
void ArenaRoom::JoinChat() {
    List<String> values{Game().id, Format("{0}", Game().type)};
    if (Rule().isPvp && !Game().isCustom && Own()) values.push_back(Format("{0}", TeamFlagType(Own()->teamFlag)));
    SDK::Chat::LeaveFromRoomOfType(ChatRoomType::Custom);
    // "Here" is this room: what was said in the last one goes, and of this one he is told again.
    if (UIChatMsgManager::HasInstance()) UIChatMsgManager::Instance().ClearMessage(ChatRoomType::Custom);
    SDK::Chat::JoinToCustomRoom(ChatRoomType::Custom, ChatUtil::MakeCustomChannelRoomId(kind->chat, values), true, true);
}

void ArenaRoom::StartCountdown() {
    if (!countdown) return;
    if (IsSolo()) return countdown->Stop();
    // Friends' rooms of the lamps begin when all are ready, however long that takes: a clock would run down to nothing there.
    const bool endsNothing = kind->countsFromCreation && Game().isCustom;
    // Counted from createdTime, whoever comes later has less time left; counted from now, the
    // whole duration.
    countdown->Run(kind->countsFromCreation ? Game().createdTime : Now(), endsNothing ? 0 : Rule().prepareDuration);
}

// ---- what there is ----

NS_Arena& ArenaRoom::Line() const { return static_cast<NS_Arena&>(*line); }
// Gives an empty record when there is no line or no game, so callers may read fields without
// asking first. The reference is into the line's own data: whoever needs the game after Finish
// takes GamePtr() or a copy.
const Arena_GameInfo& ArenaRoom::Game() const {
    static const Arena_GameInfo none;
    return line && line->GameInfo() ? *line->GameInfo() : none;
}
Ptr<Arena_GameInfo> ArenaRoom::GamePtr() const { return line ? line->GameInfoPtr() : nullptr; }
const ArenaRule& ArenaRoom::Rule() const {
    static const ArenaRule none;
    return line && line->Rule() ? *line->Rule() : none;
}
// Null without a line and also when the player has no entry in the game, so it is checked before
// use.
const Arena_GameEntryInfo* ArenaRoom::Own() const { return line ? line->FindEntry(Team()._id) : nullptr; }
bool ArenaRoom::IsSolo() const { return line && line->IsSolo(); }
bool ArenaRoom::IsMaster() const { return line && Game().master == Team()._id; }
bool ArenaRoom::IsCreator() const { return line && Game().creatorId == Team()._id; }
// Tells only whether he may become ready. For one who is ready it is false, though Ready() still
// accepts his call. The kind's own test comes last, when an entry is certain to exist.
bool ArenaRoom::CanReady() const {
    return !isEntering && Own() && !Own()->isReady && !RoomRights::AwaitedBy(Game(), Team()._id.View()) &&
           (!kind->mayBeReady || kind->mayBeReady(*this));
}

void ArenaRoom::OnUpdate() {
    if (!line) return;
    // Both flags are cleared before Changed runs, so what is raised during that call is kept for
    // the next update.
    if (std::exchange(hasChanged, false)) Changed({std::exchange(hasOwnChanged, false)});
    // The battle waits here until no view is loading any more.
    if (goes && !ViewLoader::Instance().IsLoading()) StartBattle();
}

// ---- what the player does ----

void ArenaRoom::Tell(const char* key, int32_t result) {
    // Whoever handles a lost line speaks.
    if (const auto code = ResultCode(result); code != ResultCode::Ok && code != ResultCode::CantConnect)
        UIMessagePopup::Show(Localizer::LTFormat(key, ArenaDescTool::BuildErrorMsg(code)), {});
}

void ArenaRoom::ChooseHero(const String& current) {
    if (!Own() || isEntering) return;
    if (Own()->isReady) return UIAlert::Refuse("code.raidroomview.6");
    UIActorSelectionPopup::ShowParam param;
    param.type = kind->choice;
    param.curActorId = current;
    param.equipPresetIdx = kind->preset;
    param.actors = kind->heroes ? kind->heroes(*this) : Team().actors;
    if (kind->isSelectable) param.checkSelectCallback = [this](const Ptr<ActorSchema>& hero) { return IsSelectable(*hero); };
    // Who is here already stands first, who can't come last.
    param.customSorter = [this](const ActorFilterContext& filter) -> UIActorListSorter::Sorter {
        return [this, sort = UIActorFilterPopup::Sorter(filter)](List<Ptr<ActorSchema>>& heroes) {
            const auto place = [this](const ActorSchema& hero) {
                return ArenaExtensions::IsSelected(&Game(), hero) ? 0 : IsSelectable(hero) ? 1 : 2;
            };
            sort(heroes);
            // Has to follow the filter's sort, which would undo it otherwise. A hero who is in the
            // game gets 0 even if IsSelectable refuses him, so ranks 2, 0, 1 come out as 0, 1, 2.
            Sort(heroes, [&place](const auto& a, const auto& b) { return place(*a) < place(*b); });
        };
    };
    // These callbacks hold a bare `this`; Finish closes the popup so that it doesn't outlast the
    // visit.
    param.selectCallback = [this](const Ptr<ActorSchema>& hero, const String& was) { return Select(hero, was); };
    UIActorSelectionPopup::Show(std::move(param), {});
}

/// True: he is asked for, and the notice will show him.
bool ArenaRoom::Select(const Ptr<ActorSchema>& hero, const String& current) {
    if (!hero || !Own()) return false;
    // Choosing the one who stands there already sends nothing. It is asked before IsSelectable,
    // whose refusal would make no sense for him.
    if (hero->_id == current) return true;
    if (!IsSelectable(*hero)) {
        UIAlert::Show(kind->whyNot ? kind->whyNot(*this, *hero) : Localizer::LT("code.raidroomview.8"));
        return false;
    }
    // A lent hero has no id of his own, so he is asked for by game type and race, and `current`
    // isn't sent along.
    const bool isLent = hero->_id.empty() || hero->_id == NilId;
    const auto told = Here([this, isLent](ResultCode result) {
        // Needs a text from the kind; without one this result is told by Tell like other failures.
        if (result == ResultCode::SameHeroSelected && kind->taken) UIAlert::Refuse(kind->taken);
        else Tell(isLent ? kind->lentNotChosen : kind->notChosen, int32_t(result));
    });
    if (isLent) line->GetCommand<ArenaNet::SelectRotationHero>().Request(Game().type, hero->race, told);
    else line->GetCommand<ArenaNet::SelectHero>().Request(hero->_id, current, kind->preset, told);
    // Says only that the request is on its way. A refusal comes later, through `told`.
    return true;
}

void ArenaRoom::Release(const String& actorId) {
    if (!Own() || isEntering) return;
    if (Own()->isReady) return UIAlert::Refuse("code.raidroomview.6");
    UIMessagePopup::Show(Empty, Localizer::LT("code.raidroomview.17"), Empty, UIMessagePopup::OwnNo,
                         Here([this, actorId](UIPopupResult answer) {
        if (answer != UIPopupResult::Yes) return;
        line->GetCommand<ArenaNet::UnSelectHero>().Request(
            actorId, Here([this](ResultCode result) { Tell("code.raidroomview.18", int32_t(result)); }));
    }));
}

// Bots don't count: nobody has to be told for their sake, and leaving them needs no question.
static bool IsSomebodyElse(const Ptr<Arena_GameEntryInfo>& entry) { return !entry->isBot && entry->id != Team()._id; }

// Goes in two steps: PreReady asks the room, and only after its Ok is Ready sent, with the ids of
// the other players. Someone without a hero gets the choice of heroes instead.
void ArenaRoom::Ready() {
    if (!line || isEntering) return;
    if (!Own()) return UIAlert::Refuse("code.raidroomview.14");
    if (!Own()->actorInfo) return ChooseHero(Empty);
    // Only one who is about to get ready has to wait for somebody; who is ready already passes.
    if (const Arena_GameEntryInfo* awaited = Own()->isReady ? nullptr : RoomRights::AwaitedBy(Game(), Team()._id.View()))
        return UIAlert::Refuse("ui.room.awaits", EscapeMarkup(awaited->teamName.View()));
    // In milliseconds. With a pause of 5000 and the last change 2000 ago, `wait` is 3000 and the
    // alert says 3. Exactly 0 is still refused, and below 1000 the alert says 0. A readyPause of 0
    // turns the rule off.
    const int64_t wait = kind->readyPause - (TimeUtil::GetCurrentClientTick() - lastReadyChange);
    if (Own()->isReady && kind->readyPause > 0 && wait >= 0) return UIAlert::Refuse("code.raidroomview.15", wait / 1000);
    List<String> others = Empty;
    for (const auto& entry : Game().entries)
        if (IsSomebodyElse(entry)) others.push_back(entry->id);
    line->GetCommand<ArenaNet::PreReady>().Request(Here([this, others](ResultCode result) {
        if (result == ResultCode::Ok) line->GetCommand<ArenaNet::Ready>().Execute(others);
        else Tell(kind->notReady, int32_t(result));
    }));
}

void ArenaRoom::ShowOut(const String& teamId) {
    if (!line || !RoomRights::MayShowOut(Game(), Team()._id, teamId)) return;
    const Arena_GameEntryInfo& entry = *ArenaExtensions::FindEntry(&Game(), teamId);
    // The name goes into a text with markup, so it is escaped lest its characters be read as
    // formatting.
    const String name = EscapeMarkup(ArenaDescTool::BuildNameWithHero(entry).View());
    UIMessagePopup::Show(Empty, Localizer::LTFormat(entry.isBot ? kind->sendHome : kind->showOut, name), Empty, UIMessagePopup::OwnNo,
                         Here([this, teamId](UIPopupResult answer) {
        if (answer == UIPopupResult::Yes) line->GetCommand<ArenaNet::KickPlayer>().Request(teamId);
    }));
}

void ArenaRoom::Invite(const String& botTeamId) {
    if (!line) return;
    // The order decides what is told: in a DominionRank game even somebody who isn't the host
    // hears that it is ranked.
    if (RoomRights::MayAddBots(Game(), Team()._id)) UIArenaInvitePopup::Show(GamePtr(), botTeamId);
    else if (Game().type == GameType::DominionRank) UIAlert::Refuse("ui.room.ranked");
    else if (!RoomRights::IsHost(Game(), Team()._id.View())) UIAlert::Refuse("ui.room.hostinvites");
}

void ArenaRoom::ChangeVisibility(bool isPrivate) {
    if (!line) return;
    if (!RoomRights::MayChangeTerms(Game(), Team()._id)) return UIAlert::Refuse("code.raidroomview.7");
    line->GetCommand<ArenaNet::ChangeGameVisibility>().Request(isPrivate, {});
}
void ArenaRoom::ChangeRequiredBattlePower(int32_t power) {
    // Negative values count as 0, so -5 where nothing is required is no change and sends nothing.
    if (!line || std::max(0, power) == Game().reqBattlePower) return;  // else all would have to say again that they are ready
    if (!RoomRights::MayChangeTerms(Game(), Team()._id)) return UIAlert::Refuse("code.raidroomview.7");
    line->GetCommand<ArenaNet::ChangeGameRequiredBattlePower>().Request(std::max(0, power), {});
}

// ---- into the battle ----

void ArenaRoom::AllAreReady() {
    // Begin and the notice may both come here; only the first call does anything. From now on
    // ChooseHero, Release, Ready and Leave refuse or do nothing.
    if (std::exchange(isEntering, true)) return;
    hasChanged = true;
    if (countdown) countdown->Stop();
    Entering();
    // Somebody without an entry in the game stays behind, with isEntering set.
    if (!line || !Own()) return;
    // Only raises the flag; OnUpdate starts the battle.
    auto go = Here([this] { goes = true; });
    if (kind->entering > 0) {
        if (countdown) return countdown->Run(Now(), kind->entering, go);
        // Milliseconds become seconds: 3000 gives 3. The tween belongs to `this`, by which Finish
        // cancels it.
        GetWorld().GetTweens().After(this, float(kind->entering) / 1000, go, TweenClock::Unscaled);
        return;
    }
    // Whoever has opened the room has begun the battle when he got ready.
    if (!kind->startsWith || IsCreator()) return go();
    // Finish(Why::Back) neither speaks nor changes the view, so the way back has to be taken here.
    StartArenaBattleUtil::Begin(Line(), kind->startsWith(*this), go, Here([this] {  // the others go, and the room has no way out
        Finish(Why::Back);
        ViewLoader::Instance().BackToPrev(Unasked());
    }));
}

void ArenaRoom::StartBattle() {
    goes = false;
    if (Rule().levelName.empty()) return Finish(Why::Closed);  // there is no such place to fight in
    // Held by its own pointer, because Finish lets go of the line and Game() would be empty
    // afterwards.
    const Ptr<Arena_GameInfo> game = line->GameInfoPtr();
    Finish(Why::Battle);
    StartArenaBattleUtil::EnterLevel(*game, false);
}

// ---- the way out ----

bool ArenaRoom::IsHostBeforeBattle() const { return IsMaster() && Game().state == int32_t(GameState::Prepare); }
// True for whoever isn't the master. The master needs a hero and has to wait for each other entry:
// with one ready and one not, it is false. His own readiness isn't asked. He must have an entry,
// as Own() is dereferenced.
bool ArenaRoom::HostGoesLast(const ArenaRoom& room) {
    if (!room.IsMaster()) return true;
    const auto& entries = room.Game().entries;
    return room.Own()->actorInfo &&
           std::all_of(entries.begin(), entries.end(), [&room](const auto& entry) { return entry.get() == room.Own() || entry->isReady; });
}

// A bot that is neither the room's creator nor one of the player's own hero bots.
bool ArenaRoom::IsHired(const Arena_GameInfo& game, const Arena_GameEntryInfo& entry) {
    return entry.isBot && entry.id != game.creatorId && !Global::IsMyHeroBotTeamId(entry.id);
}

// `answer` hears true at once without a line, and false while the battle is being entered.
// Otherwise the kind asks, and after a yes the room is finished before `answer` is called.
void ArenaRoom::Leave(Func<void(bool)> answer) {
    if (!line) return answer(true);
    if (isEntering) {
        UIAlert::Refuse("code.dominionroomviewcontext.19");
        return answer(false);
    }
    kind->askToLeave(*this, [here = Here([this] { Finish(Why::Back); }), answer](bool goes) mutable {
        if (goes) here();
        answer(goes);
    });
}

// Only asks: unlike Leave it doesn't finish the room, and after a no `goes` is simply not called.
// With nobody but bots and himself there, he goes unasked.
void ArenaRoom::AskBeforeGoing(Func<void()> goes) const {
    if (!line || std::ranges::none_of(Game().entries, IsSomebodyElse)) return goes();
    kind->askToLeave(*this, [goes = std::move(goes)](bool may) {
        if (may) goes();
    });
}

// Why::View takes the room off the line but neither shuts the line down, nor touches invitations,
// nor shows a message.
void ArenaRoom::End() { Finish(Why::View); }

/// The first reason wins; later ones come to nothing.
void ArenaRoom::Finish(Why why) {
    if (!line) return;
    // Worked out now, since Game() is empty once the line is gone, while the text is chosen at the
    // end.
    const bool isTooLate = kind->tooLate && ArenaExtensions::FindEntry(&Game(), Game().creatorId);  // else he has gone
    // Others may wait for whoever has lost his line, and who is ready may have left a battle that began before he heard of it.
    const bool mayComeBack = Own() && (why == Why::Lost || (why == Why::Back && Own()->isReady));
    if (ArenaManager::HasInstance()) {
        ArenaManager& invitations = ArenaManager::Instance();
        // Companies without a player ask once, and wait for whoever has gone out for a moment; others can ask anew.
        const Arena_GameEntryInfo* host = ArenaExtensions::FindEntry(&Game(), Game().creatorId);
        const bool isAwaited = why == Why::Back && host && host->isBot;
        // Battle, View, Closed and WasClosed leave the invitations as they are, and so does a
        // creator who goes back from a room of his own.
        if (why == Why::Lost || isAwaited) invitations.ReserveInvitationSync();  // by his invitation he may come again
        else if ((why == Why::Back || why == Why::ShownOut) && !IsCreator()) invitations.RejectInvitation(Game().id);
    }
    // The line can live on after Battle or View. A listener left on it would later finish another
    // visit of this same component.
    line->DisconnectedEvent.RemoveAllOf(this);
    RoomNews::Forget(*line, *this);
    if (countdown) countdown->Stop();
    // Drops a battle start that is still being waited for; it could otherwise raise `goes` in a
    // later visit.
    GetWorld().GetTweens().CancelAllOf(this);
    UIActorSelectionPopup::CloseForcefully();
    UIPopupBase::CloseSpecifiedPopups<UIRoomExitPopup>();
    UIPopupBase::CloseSpecifiedPopups<UIArenaInvitePopup>();
    SDK::Chat::LeaveFromRoomOfType(ChatRoomType::Custom);
    // From here on a nested Finish returns at once, while `former` keeps the service alive for
    // Shutdown.
    const std::shared_ptr<NetworkService> former = std::exchange(line, nullptr);
    // Battle, View and ShownOut aren't named here and leave the service running.
    if (why == Why::Back || why == Why::Lost || why == Why::Closed || why == Why::WasClosed) NetworkServiceManager::Shutdown(*former);
    if (mayComeBack && ArenaManager::HasInstance()) {
        const GameClient::Glance glance;
        ArenaManager::Instance().CheckPlayingGame();
    }

    const char* told = why == Why::Lost        ? kind->lost
                       : why == Why::Closed    ? (isTooLate ? kind->tooLate : kind->closed)
                       : why == Why::WasClosed ? kind->wasClosed
                                               : nullptr;
    // Back, ShownOut, Battle and View have no text, so for them neither the popup nor the way back
    // comes from here.
    if (!told) return;
    // The player may have moved on before he answers; BackToPrev would then take him out of
    // another screen, hence the question whether this one is active.
    UIMessagePopup::Show(Localizer::LT(told), view->Here([this](auto) {
        if (IsActive()) ViewLoader::Instance().BackToPrev(Unasked());
    }));
}

}  // namespace game
