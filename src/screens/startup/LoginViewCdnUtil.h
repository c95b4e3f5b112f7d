#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/String.h"

namespace engine {
class Component;
}

namespace game {

class LoginView;
struct CdnRegionConfig;

/// What the login does with the content network and the regions that it names. Without a content network everything is built in, and
/// there is one region: the servers that this program was set up with.
class LoginViewCdnUtil {
public:
    /// Storage, configuration, region and updates. False: the player has been told what is wrong, and it begins again.
    static void DoCdnSequence(LoginView& view, Func<void(bool)> callback);
    /// The region, and what has to be read before buying there.
    static void SelectServerFirstTime(Func<void()> callback);

    enum class ServerKind { Entry, Game };
    /// Finds an address that answers and gives it to the game's client. False: none does.
    static void FindServer(ServerKind kind, Func<void(bool)> callback);

    enum class DoPatchResult { DontRequirePatch, WillMoveToPatchView, HasError };
    /// Looks whether all that the camp needs is here, and goes to fetch it when it isn't.
    static void DoPatch(Func<void(DoPatchResult)> callback);

    /// What the login screen shows of it. Null where there is no choice.
    static const CdnRegionConfig* ShownRegion();
    static void ChangeServer();
    /// Whose terms count.
    static String TermsRegion();
    /// Both texts in the player's language. Tries until they are here: without them nobody can agree. Ends with its owner.
    static void FetchTerms(Component& owner, Func<void(const String& terms, const String& privacy)> callback);
};

}  // namespace game
