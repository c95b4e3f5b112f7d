#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/String.h"

namespace engine {
struct EnumType;
}

namespace game::SDK {

/// The one door through which players prove who they are: as this device's guest, or with another company's account. Keeps what each
/// kind has given in this run; the game server asks for it. A developer signs in at the game server alone.
class Auth {
public:
    /// Stored, and sent to the server.
    enum class AuthType : int32_t { None, Dev, Guest, Google, Facebook, Naver, GameCenter, Line, Twitter, Apple };
    enum class SignInResult : int32_t { Ok, Failed };

    static void Init();
    /// Whether players can choose this kind here. Everybody can be a guest; the others need their company's kit on the device.
    static bool IsOffered(AuthType authType);
    /// A guest is answered before the call returns, and never fails: his account is made at first use and stays with the installation.
    static void SignIn(AuthType authType, Func<void(SignInResult)> callback);
    static void SignOut(AuthType authType);
    /// All kinds that are offered, so that the next player doesn't find the last one's account.
    static void SignOutOfProviders();
    /// Ends an attempt, which then has failed.
    static void Cancel(AuthType authType);

    // Empty while not signed in.
    static String GetAuthId(AuthType authType);
    static String GetAuthToken(AuthType authType);
    /// Why the last attempt failed, in that company's words.
    static const String& GetLastMessage();
};
const EnumType* EnumNames(const Auth::AuthType*);

}  // namespace game::SDK
