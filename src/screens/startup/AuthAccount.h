#pragma once

#include "engine/object/Routine.h"
#include "platform/Auth.h"
#include "server/GameClient.h"

namespace game {

struct TeamSchema;

/// An account of one kind, as this device has signed in with it, and what the game server keeps of it.
struct AuthAccount {
    using AuthType = SDK::Auth::AuthType;
    AuthType type = AuthType::None;
    String id = Empty, token = Empty;

    static AuthAccount SignedIn(AuthType type) { return {type, SDK::Auth::GetAuthId(type), SDK::Auth::GetAuthToken(type)}; }
    /// Also shows the player that another company is being waited for. He may give up.
    static void SignIn(AuthType type, Func<void(SDK::Auth::SignInResult)> callback);

    /// One attempt at a time: the flag is up as long as this lives.
    class Turn {
    public:
        explicit Turn(bool& f) : flag(f) { flag = true; }
        ~Turn() { flag = false; }
        Turn(const Turn&) = delete;

    private:
        bool& flag;
    };

    /// Tells the player of a refusal. Calls `read` when he has read it, and answers what a request's callback has to answer.
    using TellError = bool (*)(GameResponseType type, Func<void()> read);
    /// Null when the server refused.
    void RequestTeams(TellError tell, Func<void(List<Ptr<TeamSchema>>)> callback) const;
    /// Moves one of its teams to another account; to none: releases it.
    void BindTeam(const String& teamId, const AuthAccount& to, TellError tell, Func<void(bool)> callback) const;
    /// A deleted team comes back only when the player wants it. The id is that of the team to sign in with; empty: he begins anew. Null: he
    /// has chosen neither, or the server refused.
    static Routine Recover(AuthAccount account, Ptr<TeamSchema> team, TellError tell, Func<void(String)> callback);
};

}  // namespace game
