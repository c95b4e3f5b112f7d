#pragma once

#include "arena/room/RoomNews.h"
#include "data/ArenaGameRecords.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "screens/parts/hero/UIActorSelectionPopup.h"
#include "ui/ViewBase.h"

namespace game {

class NS_Arena;
class NetworkService;
class UIRoomCountdown;
struct ArenaRule;

/// What every room of a live game does before the battle. Whatever it has begun ends with it, however it ends.
///
/// A room's view enters in OnStartup, draws its places when it hears `Changed`, asks Leave in CheckWhenBack and calls End in OnCleanup.
/// What somebody may do in a room is told by RoomRights, for the server, too.
class ArenaRoom : public Component {
    COMPONENT(ArenaRoom, Component)
public:
    /// What differs between the modes: one constant row each. What is told by a key has {0} where it says so.
    struct Kind {
        const char *chat, *lost, *closed, *wasClosed;  // the chat room's name; keys of what the player is told
        UIActorSelectionPopup::Type choice;
        int32_t preset;                                                        // of the heroes offered
        bool (*isSelectable)(const ArenaRoom&, const ActorSchema&) = nullptr;  // null: everybody
        bool (*mayBeReady)(const ArenaRoom&) = nullptr;                        // the player, who isn't yet; null: always
        int32_t readyPause = 0;                                                // ms between two changes of one's own mark
        bool countsFromCreation = false;                                       // otherwise whole, whenever somebody comes
        int32_t entering = 0;                                                  // ms from "all are ready" to the battle
        int32_t (*startsWith)(const ArenaRoom&) = nullptr;       // race that other members name to StartArenaBattle; null: they don't
        const char* tooLate = nullptr;                           // told where the time for choosing closes the room; null: `closed`
        void (*askToLeave)(const ArenaRoom&, Func<void(bool)>);  // answers true at once where there is no question

        List<Ptr<ActorSchema>> (*heroes)(const ArenaRoom&) = nullptr;                    // offered; null: the company's own
        String (*whyNot)(const ArenaRoom&, const ActorSchema&) = nullptr;                // about a hero who isn't selectable
        const char* notChosen = "code.raidroomview.5";                                   // {0}: why
        const char* lentNotChosen = notChosen;                                           // the same of a borrowed hero
        const char* taken = nullptr;                                                     // somebody was quicker; null: `notChosen`
        const char* notReady = "code.raidroomview.9";                                    // {0}: why
        const char *showOut = "code.raidroomview.3", *sendHome = "code.raidroomview.4";  // questions; {0}: a company's name; a bot's
    };
    /// Null without a connection to a room.
    static ArenaRoom* Enter(ViewBase& view, const Kind& kind);

    const Arena_GameInfo& Game() const;  // kept up to date by the connection
    Ptr<Arena_GameInfo> GamePtr() const;
    const ArenaRule& Rule() const;
    const Arena_GameEntryInfo* Own() const;  // null: no place here
    bool IsSolo() const;
    bool IsMaster() const;
    bool IsCreator() const;
    bool CanReady() const;
    /// All are ready: nobody goes back any more.
    bool IsEntering() const { return isEntering; }
    bool IsSelectable(const ActorSchema& hero) const { return !kind->isSelectable || kind->isSelectable(*this, hero); }

    struct Change {
        bool isOwn = false;  // it was about the player's own place: scroll there
    };
    Event<const Change&> Changed;  // once a frame, however many notices came
    Event<> Entering;              // all are ready; the room itself starts the battle

    /// In place of `current`, who may be nobody.
    void ChooseHero(const String& current);
    /// Asks whether he shall go.
    void Release(const String& actorId);
    void Ready();
    /// Asks, too.
    void ShowOut(const String& teamId);
    /// People and heroes; with a bot's id one more hero for that one.
    void Invite(const String& botTeamId = Empty);
    void ChangeVisibility(bool isPrivate);
    void ChangeRequiredBattlePower(int32_t power);

    /// For CheckWhenBack.
    void Leave(Func<void(bool)> answer);
    /// Somebody has asked him elsewhere. While other people are here, he hears first what becomes of this room.
    void AskBeforeGoing(Func<void()> goes) const;
    /// In OnCleanup: views are kept, so nothing ends by itself.
    void End();

    // ---- what several kinds have in common ----
    /// Whoever has called the others sees to it that they can begin.
    static bool HostGoesLast(const ArenaRoom& room);
    /// Somebody's hero who has come for money, and without him.
    static bool IsHired(const Arena_GameInfo& game, const Arena_GameEntryInfo& entry);
    /// Before the battle the host is asked by that popup, and nobody else.
    template <class Popup>
    static void AskHost(const ArenaRoom& room, Func<void(bool)> answer) {
        if (!room.IsHostBeforeBattle()) return answer(true);
        Popup::Show([answer](UIPopupResult result) { answer(result == UIPopupResult::Yes); });
    }

protected:
    void OnUpdate() override;
    void OnDestroy() override { End(); }

private:
    bool IsHostBeforeBattle() const;
    enum class Why { Battle, Back, Lost, Closed, WasClosed, ShownOut, View };
    void Finish(Why why);
    void Begin(ViewBase& of, const Kind& kind, const std::shared_ptr<NetworkService>& line);
    void Hear(RoomNews::What what, const String& teamId);
    void JoinChat();
    void StartCountdown();
    void AllAreReady();
    void StartBattle();
    bool Select(const Ptr<ActorSchema>& hero, const String& current);
    void Tell(const char* key, int32_t result);
    NS_Arena& Line() const;
    /// What is answered once the player has left the room comes to nothing.
    template <class Then>
    auto Here(Then then) {
        return view->Here([this, then = std::move(then)](auto&&... args) mutable {
            if (line) then(args...);
        });
    }

    Ref<ViewBase> view;
    const Kind* kind = nullptr;
    std::shared_ptr<NetworkService> line;  // null: not in a room
    Ref<UIRoomCountdown> countdown;
    bool isEntering = false, goes = false;
    bool hasChanged = false, hasOwnChanged = false;
    int64_t lastReadyChange = 0;  // client time
};

}  // namespace game
