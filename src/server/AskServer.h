#pragma once

#include <type_traits>
#include <utility>

#include "engine/object/Ref.h"
#include "server/GameRequestDesc.h"

namespace game {

/// For AskServer: who was refused is told by the client, or needn't hear of it.
struct ClientTells {
    void operator()() const {}
};
struct Silently {
    bool operator()() const { return true; }
};

/// How AskServer's handlers are called: with what they want to know.
struct Asked {
    template <class Act, class Answer>
    static void Agreed(Act& act, const Ptr<Answer>& answer) {
        if constexpr (std::is_invocable_v<Act&, Answer&>) act(*answer);
        else if constexpr (std::is_invocable_v<Act&, const Ptr<Answer>&>) act(answer);
        else act();
    }
    /// True: the client says nothing more.
    template <class Refused>
    static bool Denied(Refused& refused, GameResponseType type) {
        const auto call = [&] {
            if constexpr (std::is_invocable_v<Refused&, GameResponseType>) return refused(type);
            else return refused();
        };
        if constexpr (std::is_void_v<decltype(call())>) return call(), false;
        else return call();
    }
};

/// Whoever has asked. A page that the player has left isn't there any more, also when he has come back meanwhile.
template <class Owner>
class Asker {
public:
    explicit Asker(Owner* owner) : owner(owner) {
        if constexpr (HasVisits) visit = owner->Visit();
    }
    explicit operator bool() const {
        if constexpr (HasVisits) return owner && owner->Visit() == visit;
        else return bool(owner);
    }

private:
    static constexpr bool HasVisits = requires(const Owner& page) { page.Visit(); };
    Ref<Owner> owner;
    uint32_t visit = 0;
};

/// Sends the request R. `act` hears what the server has agreed to: the answer, the Ptr to it when it is to be kept, or nothing.
///
///     AskServer<GameRequest::EnterTournament>({}, [](const auto& answer) { ... });
///
/// Of errors the client tells the player. `refused` hears of them before that; when it returns true, it has told him itself:
///
///     AskServer<GameRequest::GetFriends>({}, act, [callback] { callback(false); });
///     AskServer<GameRequest::GetDuelInfo>({teamId}, act, Silently());
///
/// What a player does is a flow instead (screens/parts/flow/RequestSequence.h).
template <class R, class Act, class Refused = ClientTells>
void AskServer(typename R::RequestData data, Act act, Refused refused = {}) {
    R::Request(std::move(data), [act = std::move(act), refused = std::move(refused)](GameResponseType type, const auto& answer) mutable {
        if (type != GameResponseType::OK || !answer) return Asked::Denied(refused, type);
        Asked::Agreed(act, answer);
        return true;
    });
}

/// The same for a screen. When it has gone or was left meanwhile, neither handler is called:
///
///     AskServer<GameRequest::GetInviters>(this, {}, [this](const auto& answer) { Show(answer.teams); });
template <class R, class Owner, class Act, class Refused = ClientTells>
void AskServer(Owner* owner, typename R::RequestData data, Act act, Refused refused = {}) {
    AskServer<R>(std::move(data), [asker = Asker<Owner>(owner), act = std::move(act)](const Ptr<typename R::ResponseData>& answer) mutable {
        if (asker) Asked::Agreed(act, answer);
    }, [asker = Asker<Owner>(owner), refused = std::move(refused)](GameResponseType type) mutable {
        return asker ? Asked::Denied(refused, type) : std::is_same_v<Refused, Silently>;
    });
}

}  // namespace game
