#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/List.h"
#include "engine/base/Ptr.h"
#include "engine/object/Event.h"

namespace game {

struct GameNoticeSchema;

/// The operator's notices, kept with the account: brought up to date, and which of them the player has read.
struct GameNoticeUtil {
    /// The notices that count now. Null when the server doesn't answer.
    static void SyncGameNotices(Func<void(const List<Ptr<GameNoticeSchema>>&)> callback);
    /// Its text in the player's language, fetched once. Null when the server doesn't answer.
    static void GetGameNoticeMsg(const String& id, Func<void(const String&)> callback);

    /// A notice counts as new until it is opened, and again whenever the operator touches it.
    static bool IsNew(const GameNoticeSchema& notice);
    static void MarkRead(const GameNoticeSchema& notice);
    /// For red dots.
    static Event<>& onRead();

    static String LanguageCode();
};

}  // namespace game
