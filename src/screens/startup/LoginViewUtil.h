#pragma once

#include "engine/base/Func.h"
#include "engine/base/List.h"
#include "engine/object/Event.h"
#include "platform/Auth.h"
#include "server/requests/AccountRequests.h"

namespace game {

struct AdventureSchema;
struct LoginContext;
struct TeamSchema;
struct WorldPointData;

/// The login's requests, and the one place where their failures are shown.
class LoginViewUtil {
public:
    using AuthType = SDK::Auth::AuthType;
    /// The signed-in team with its whole account, or null: the player has then been told why.
    using TeamCallback = Func<void(const Ptr<TeamSchema>& team, bool isCreated)>;

    /// An empty team id signs in the account's only team, or makes one.
    static void RequestLoginTeam(const Ptr<LoginContext>& context, AuthType authType, const String& authId, const String& authToken,
                                 const String& authTeamId, const String& name, TeamCallback callback);
    static void SetupServerWorldDatas(TeamSchema& team, const LoginContext& context, const Ptr<AdventureSchema>& adventure);

    /// Shows what went wrong. What can't be mended here ends the connection, which leads to a fresh login screen; after an ordinary error
    /// `callback` runs when the player has read it, unless `disconnectAlways`. The answer is what a request's callback has to answer.
    static bool LoginGameRequestErrorHandler(GameResponseType type, const String& error, bool disconnectAlways,
                                             Func<void()> callback = nullptr);
    /// The same for what the player may try again.
    static bool TellError(GameResponseType type, Func<void()> read);
    /// The same for a request without which no login goes on.
    static bool Refused(GameResponseType type);
    static void LoginGameRequestErrorHandler_Block(const String& localizedMsg, GameRequest::BlockType blockType);

    /// Makes the team the one who plays, and starts what features do for it.
    static void PrepareToPlayGame(const Ptr<TeamSchema>& team, const LoginContext& context);

    /// The places of the world that the loaded story has. Set by the adventure rules; none without them.
    static inline Func<List<Ptr<WorldPointData>>(const LoginContext& context)> worldPoints;
    /// A team was made by this login: its first heroes count for achievements. With the server's time.
    static Event<TeamSchema&, int64_t>& onTeamCreated();
};

}  // namespace game
