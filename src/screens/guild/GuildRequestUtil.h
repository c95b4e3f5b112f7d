#pragma once

#include "account/guild/GuildPermission.h"
#include "account/guild/GuildSyncUnit.h"
#include "engine/base/Func.h"
#include "engine/object/Event.h"
#include "text/Localizer.h"

namespace game {

class UIModelViewer;

/// What all screens of a house ask its server.
class GuildRequestUtil {
public:
    enum class GuildSyncResult : int32_t { Success, BannedAndBackToCamp, RequestError };
    enum class RequestGuildJoinResult : int32_t { Joined, Requested, Failed };
    using Done = Func<void(bool)>;

    /// May something be asked now? The player hears why not: he has no house (where one is needed), or has just asked.
    static bool CheckGuildRequestAvailability(bool checkGuildIdValidity);

    /// Brings the house up to date. Whoever has been put out hears it and goes back to the camp; other keys or another keyholder are told.
    static void RequestSync(GuildSyncUnit syncUnits, Func<void(GuildSyncResult)> callback);
    /// Somebody else was quicker, and the house is known anew: its screens show how it is now.
    static inline Event<> LookedAgain;
    /// Asks how it is, and tells them. No hand of the player's has done it: lists stay where he has pulled them.
    static void LookAgain(GuildSyncUnit syncUnits);

    static void RequestCreateGuild(const Ptr<GuildSchema>& guildSchema, Done callback);
    static void RequestGuildJoin(const Ptr<GuildSchema>& guildSchema, bool isApplication, Func<void(RequestGuildJoinResult)> callback);
    static void RequestAcceptGuildInvitation(const String& guildId, Done callback);
    static void RequestSetGuildMark(const Ptr<GuildSchema>& guildSchema, int32_t guildMark, Done callback);
    static void RequestSetGuildSquare(const Ptr<GuildSchema>& guildSchema, int32_t guildSquare, Done callback);
};

class GuildViewUtil : public GuildPermission {
public:
    static constexpr std::string_view LineBreaks = "\r\n";
    /// Line breaks and their like go, except those that are allowed.
    static String RemoveControlChars(const String& text, std::string_view allowControlChars = {});
    static String TrimAndRemoveControlChars(const String& text, std::string_view allowControlChars = {});

    static void SetupOrnamentModelViewer(int32_t guildOrnamentType, UIModelViewer* modelViewer);
    /// What houses and their people have earned counts for a week, and so do their places: a screen that shows them asks anew.
    static void WhenWeekBegins(GameObject& screen, Func<void()> then);

    /// The line to the yard's server goes; whoever enters a yard makes a new one.
    static void ShutdownNSGuild();

    /// From wherever he is into the yard of the player's house.
    static void EnterOwnSquare();
    /// After he has moved in: what the yard needs comes first.
    static void EnterNewHouse();
    /// Somebody else's yard, to look around. `leaves` runs when it is found, before the player goes there.
    static void Visit(const String& guildId, Func<void()> leaves = nullptr);
};

}  // namespace game
