#include <algorithm>

#include "account/guild/GuildWarHours.h"
#include "core/PlanSchemaUtil.h"
#include "core/TimeUtil.h"
#include "data/GuildWarRecords.h"
#include "data/RecordLists.h"
#include "server/requests/GuildRequests.h"
#include "server/requests/GuildWarRequests.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

using namespace GameRequest;

class WarAnswersTest : public ServerFixture {
protected:
    WarAnswersTest() {
        GoTo(3, 12);
        sandbox->Change(teamId, [](TeamSchema& team) { team.level = 40; });
    }
    ~WarAnswersTest() override { TimeUtil::SyncTick(before); }
    /// Hours after midnight of that day of the first season.
    void GoTo(int32_t day, int64_t hour) {
        const GuildWarSeasonData& season = *BalanceManager::GetGuildWarBalanceData()->seasons[0];
        const int64_t first = GuildWarHours::At(season.seasonOpenPlan->startDate + PlanSchemaUtil::OneDay).reset - PlanSchemaUtil::OneDay;
        TimeUtil::SyncTick(first + (day - 1) * PlanSchemaUtil::OneDay + hour * PlanSchemaUtil::OneHour);
    }
    /// Into a house that stands on the road, with an open door.
    String MoveIn() {
        const auto doors = Ask<GetRecommendedGuilds>({});
        for (const auto& guild : doors->guilds)
            if (guild->openType == int32_t(GuildOpenType::Open)) return Ask<RequestGuildJoin>({guild->_id, false})->joinedGuild->_id;
        return Empty;
    }
    const int64_t before = TimeUtil::GetCurrentServerTick();
};

}  // namespace

TEST_F(WarAnswersTest, WhoeverMovesInAttacksTodaysRival) {
    EXPECT_EQ(Refused<EnterGuildWarMainView>({}), "Guild_NotMember");
    const String home = MoveIn();
    const auto war = Ask<EnterGuildWarMainView>({});
    ASSERT_EQ(war->guilds.size(), 1u);
    const String rival = war->guilds[0]->_id;
    const auto own = FindRecord(war->dailies, &GuildWarDailySchema::guildId, home);
    ASSERT_TRUE(own);
    EXPECT_EQ(own->day, 3);
    EXPECT_EQ(own->offForts.size(), 8u);
    EXPECT_EQ(ToJson(*Ask<EnterGuildWarMainView>({})), ToJson(*war)) << "the same question has the same answer";

    const auto target = std::ranges::find_if(own->offForts, [](const auto& fort) { return fort->hp > 0 && !fort->teamId.empty(); });
    ASSERT_NE(target, own->offForts.end());
    const auto begun = Ask<StartGuildWarOffense>({rival, (*target)->type});
    ASSERT_TRUE(begun->fortress && begun->team);
    EXPECT_EQ(begun->actors.size(), 12u);
    EXPECT_EQ(Ask<StartGuildWarOffense>({rival, (*target)->type})->battleSeed, begun->battleSeed) << "left in between, it goes on";
    EXPECT_EQ(Ask<EnterGuildWarMainView>({})->entryState->GetBattleCount(rival.View()), 1);

    EXPECT_EQ(Refused<EndGuildWarOffense>({{-1}, 0, 0, begun->battleSeed}), "BadRequest");
    EXPECT_EQ(Refused<EndGuildWarOffense>({{1, 1, 1, 1, 1}, 0, 0, begun->battleSeed}), "BadRequest") << "there are four rooms";
    const auto result = Ask<EndGuildWarOffense>({{30}, 4, 2, begun->battleSeed});
    EXPECT_EQ(result->score, 206 + 81);
    EXPECT_EQ(Refused<EndGuildWarOffense>({{30}, 4, 2, begun->battleSeed}), "Mission_NoBattle");
    EXPECT_NE(Refused<StartGuildWarOffense>({rival, (*target)->type}), "") << "once each";

    const auto after = Ask<EnterGuildWarMainView>({});
    const auto hit = FindRecord(FindRecord(after->dailies, &GuildWarDailySchema::guildId, home)->offForts,
                                &GuildWarOffenseFortressSchema::type, (*target)->type);
    EXPECT_EQ(hit->hp, (*target)->hp - result->score);
    EXPECT_EQ(hit->records.back()->teamId, teamId);
    EXPECT_TRUE(after->entryState->IsTried(rival.View(), hit->type));
}

}  // namespace game
