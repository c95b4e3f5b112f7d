#pragma once

#include "core/ViewParam.h"

namespace game {

struct TeamSchema;

/// What one login has loaded beside the account.
struct LoginContext {
    /// The story's data, in the form that the adventure rules read it into. Null without them.
    Ptr<void> adventureCoreData;
};

/// Keeps a login while new content is fetched: the login screen goes on with it when it opens again.
struct LoginViewParam : ViewParam {
    String startupLoginMode = Empty;  // empty: nothing to go on with
    Ptr<TeamSchema> startupLoginTeamSchema;
    Ptr<LoginContext> startupLoginContext;

    void ClearLoginState() {
        startupLoginMode = Empty;
        startupLoginTeamSchema = nullptr;
        startupLoginContext = nullptr;
    }
};

}  // namespace game
