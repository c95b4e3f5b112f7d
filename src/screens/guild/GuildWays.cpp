// Where the menus lead that are about the player's house. Each asks its server first.

#include "account/guild/GuildApi.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "data/TeamRecords.h"
#include "engine/base/Hook.h"
#include "engine/base/PerWorld.h"
#include "screens/chat/ChatDirectMessage.h"
#include "screens/guild/GuildMgrView.h"
#include "screens/guild/GuildRequestUtil.h"
#include "screens/guild/GuildSyncManager.h"
#include "screens/guild/GuildWeeklyPopups.h"
#include "screens/guild/UIGuildInfoPopup.h"
#include "screens/guild/UIGuildRankingPopup.h"
#include "screens/guildwar/GuildWarFortressRequests.h"
#include "screens/menu/UIQuickMenu.h"
#include "screens/parts/economy/ShopViewParam.h"
#include "screens/parts/guild/HouseBook.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/startup/EnterMainViewsUtil.h"
#include "screens/social/UIMailBoxPopup.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/GuildRequests.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

using enum GuildSyncUnit;

/// `then` runs once the units are up to date.
void Sync(GuildSyncUnit units, Func<void()> then) {
    // On a result other than Success, `then` is dropped without a word from here.
    GuildRequestUtil::RequestSync(units, [then = std::move(then)](GuildRequestUtil::GuildSyncResult result) {
        if (result == GuildRequestUtil::GuildSyncResult::Success) then();
    });
}
/// `needsHouse`: whoever has none hears so.
void AfterSync(bool needsHouse, GuildSyncUnit units, Func<void()> then) {
    // When the check says no, neither the request nor `then` runs.
    if (GuildRequestUtil::CheckGuildRequestAvailability(needsHouse)) Sync(units, std::move(then));
}

/// Whoever has been given other keys, or none, hears it in the camp: at once, or when he comes home. Pages of the house look by themselves.
PerWorld<bool> hasNews;
// Runs when news comes and when a main view is entered. Away from the camp it returns before
// hasNews is touched, so the news waits for the next entering.
void LookFromCamp() {
    if (ViewLoader::Instance().CurrentViewType() != ViewType::CampView) return;
    // The house's letters don't come with him when he signs in.
    const bool lacksLetters =
        GuildApi::IsFormalGuildSchema(game::Team().guild.get()) && !Contains(GuildSyncManager::AccumSyncUnits(), GuildMail);
    // The exchange has to stand first. Were lacksLetters tested before it, a look caused by
    // missing letters would leave the flag set, and the same news would cause a second request
    // later.
    if (!std::exchange(*hasNews, false) && !lacksLetters) return;
    const GameClient::Glance glance;
    // Team is among the units because Apply renews guildId and guildInv only with it. Nothing here
    // waits for the result.
    GuildRequestUtil::RequestSync(Basic | Member | Applicant | GuildMail | GuildSyncUnit::Team, [](auto) {});
}
// What the message carries isn't read; its coming is enough.
const Subscription told = ChatDirectMessage::atDoor.Add([](auto) {
    *hasNews = true;
    LookFromCamp();
});
const Subscription home = EnterMainViewsUtil::onEntered().Add([](const auto&) { LookFromCamp(); });

// The hooks of Ways, HouseBook and MailBoxUtil get their bodies here, so their callers reach the
// guild's screens without naming them.
const Fills open([] {
    Ways::isGuildAvailable = [] { return GuildRequestUtil::CheckGuildRequestAvailability(true); };
    Ways::guild = [] {
        // A player without a house may come this way too, hence false. Which view opens is decided
        // after the sync, since that may have changed guildId.
        AfterSync(false, Basic | Mark | Square | Ornaments | GuildSyncUnit::Team | CurrSquareSchema, [] {
            if (GuildApi::IsValidObjectId(game::Team().guildId.View())) GuildViewUtil::EnterOwnSquare();
            else UIQuickMenu::LoadBaseView(ViewType::GuildJoinView, nullptr);
        });
    };
    Ways::guildInfo = [] {
        // GuildRank has to be asked for: the popup's rank and score come from the cache, and Apply
        // fills them only with that unit.
        AfterSync(true, Basic | Mark | Member | Position | Applicant | Leaver | GuildRank, [] {
            const TeamCache& cache = *Session::Instance().TeamCache();
            UIGuildInfoPopup::Show(game::Team().guild, cache.GuildRank, cache.GuildScore);
        });
    };
    Ways::guildRanking = [] {
        if (GuildRequestUtil::CheckGuildRequestAvailability(true)) UIGuildRankingPopup::Show();
    };
    Ways::guildRankReward = [] {
        if (GuildRequestUtil::CheckGuildRequestAvailability(true))
            AskServer<GameRequest::GetGuildRewardRanking>({game::Team().guildId}, [](const auto& answer) {
                UIGuildRankRewardPopup::Show(answer.myGuildRank, answer.totalGuildRank);
            });
    };
    Ways::guildShop = [] {
        Sync(Basic | Mark | Square | Ornaments | Achievement | Raid | GuildShop | LastSeasonGuildWarRank,
             [] {  // the menu has asked whether he may
            const auto param = std::make_shared<ShopViewParam>();
            param->startupMode = "GuildPub";
            ViewLoader::Instance().Push(ViewType::ShopView, param);
        });
    };
    Ways::guildMail = [] {
        AfterSync(true, Basic | GuildMail, [] {
            UIMailBoxPopup* box = UIMailBoxPopup::Show(MailSchemaType::GuildMail, nullptr);
            if (!box) return;
            // Removing first leaves one listener, even if Show hands out a box that has been
            // through here before. Otherwise each look would refresh its list several times.
            GuildRequestUtil::LookedAgain.RemoveAllOf(box);
            GuildRequestUtil::LookedAgain.Add(box, [box] { box->RefreshMailList(); });
        });
    };
    // Reads the guild at the time of the call, so a right won or lost by a sync counts at once.
    MailBoxUtil::mayConfirmGuildMail = [] { return GuildViewUtil::HasPermission(game::Team().guild.get(), "ConfirmGuildMail"); };
    // openAt is looked up when the menu is used, so it does no harm that it is filled after this
    // line. 0 stands for no particular deed.
    Ways::guildAchievement = [] { HouseBook::openAt(0); };
    HouseBook::openAt = [](int32_t deed) { AfterSync(true, Basic | Achievement, [deed] { UIGuildAchievementPopup::Show(deed); }); };
    Ways::guildMgr = [] {
        AfterSync(true, Basic | Mark | Square | Ornaments | Member | Position | Applicant | GuildRank, [] {
            const auto param = std::make_shared<GuildMgrViewParam>();
            param->rank = Session::Instance().TeamCache()->GuildRank;
            // True by the way it got here: `then` runs only after a sync that succeeded.
            param->isUpToDate = true;
            ViewLoader::Instance().Push(ViewType::GuildMgrView, param);
        });
    };
    Ways::guildSquareMgr = [] {
        // Asks for SquareSchema, where Ways::guild asks for CurrSquareSchema: the whole list of
        // squares is replaced, not just the one in use.
        AfterSync(true, Basic | Mark | Square | Ornaments | SquareSchema,
                  [] { ViewLoader::Instance().Push(ViewType::GuildSquareMgrView); });
    };
    Ways::guildMemberWeeklyAchievement = [] {
        AfterSync(true, Basic | Achievement, [] { UIGuildChallengeAchievementPopup::Show(nullptr); });
    };
    Ways::guildWar = [] { AfterSync(true, Basic | Mark, [] { ViewLoader::Instance().Push(ViewType::GuildWarMainView); }); };
    Ways::guildWarMgr = [] { AfterSync(true, Basic | Member | Position, [] { ViewLoader::Instance().Push(ViewType::GuildWarMgrView); }); };
    Ways::guildWarFortress = [] {
        // No units are synced for this one; it needs the availability check and the team's own
        // _id.
        if (GuildRequestUtil::CheckGuildRequestAvailability(true)) ShowTomorrowsFortress(game::Team()._id);
    };
});

}  // namespace
}  // namespace game
