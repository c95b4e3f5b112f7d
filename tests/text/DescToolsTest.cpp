/*
 * Checks the words and numbers that the description helpers build for players, each test against
 * words and balance rows it writes down itself. GameTexts loads the test's words into the one
 * Localizer and clears them when it goes out of scope, so it has to live as long as the checks
 * that read it. GameData supplies rows where a helper looks them up by id. Language and server
 * time zone are set through static calls and would outlast a test, so tests that change them put
 * them back at their end.
 */
#include "account/modes/ArenaDescTool.h"
#include "account/modes/ChessDescTool.h"
#include "account/modes/ResultCode.h"
#include "account/progress/AchievementDescTool.h"
#include "account/social/MailDescTool.h"
#include "account/team/SquadDescTool.h"
#include "core/SystemLanguageUtil.h"
#include "core/TimeUtil.h"
#include "data/PlanRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/TeamRecords.h"
#include "engine/text/ShortNumber.h"
#include "engine/text/TextLayout.h"
#include "screens/parts/pvp/LeagueDescTools.h"
#include "tests/team/AccountFixture.h"
#include "tests/text/GameTexts.h"
#include "text/GameResourceDescTool.h"
#include "text/PlanDescTool.h"
#include "text/StringResourceManager.h"

namespace game {
namespace {

class DescTools : public AccountFixture {};

TEST_F(DescTools, LapTimesTellTheirHundredths) {
    // One text is for laps of a minute or more, the other for shorter ones. {2:00} pads the
    // hundredths to two digits.
    const GameTexts texts(R"({"code.arenadesctool.38": "{0}m {1}.{2:00}", "code.arenadesctool.39": "{0}.{1:00}"})");
    // The last digits are the lap in hundredths of a second: 12350 is 123.50 s, so 2m 3.50. The
    // digits in front of them must not leak into the time; the same number also yields the
    // difficulty below.
    EXPECT_EQ(ArenaDescTool::GetPlayTimeFromLapTime(198012350), "2m 3.50");
    EXPECT_EQ(ArenaDescTool::GetPlayTimeFromLapTime(53), "0.53");
    // Without the padding, 101 hundredths would read "1.1", which is a tenth and not a hundredth.
    EXPECT_EQ(ArenaDescTool::GetPlayTimeFromLapTime(101), "1.01");
    EXPECT_EQ(ArenaDescTool::GetDifficultyFromLapTime(198012350), "3");
}

TEST_F(DescTools, LargeSumsAreShortenedAndNeverRoundedUp) {
    using enum GameResourceDescOption;
    // The Korean unit 만 is ten thousand, so 129999 is given to this text as 12.
    const GameTexts texts(R"({"code.moneydesctool.1": "{0:N0}만"})");
    // Cut, not rounded: 123456789 is 123,456.789 thousand and shows .7, and 1999999999 stays
    // 1,999.9M instead of becoming 2,000.0M. The pairs around 100 million (Standard) and 100,000
    // (Locale in Korean) show that smaller sums are written out in full.
    const struct {
        int32_t amount;
        GameResourceDescOption option;
        SystemLanguageId language;
        const char* text;
    } cases[] = {{123456789, Standard, SystemLanguageId::English, "123,456.7K"},
                 {99999999, Standard, SystemLanguageId::English, "99,999,999"},
                 {1999999999, Standard, SystemLanguageId::English, "1,999.9M"},
                 {123456789, Default, SystemLanguageId::English, "123,456,789"},
                 {123456, Locale, SystemLanguageId::English, "123,456"},
                 {129999, Locale, SystemLanguageId::Korean, "12만"},
                 {99999, Locale, SystemLanguageId::Korean, "99,999"}};
    for (const auto& c : cases) {
        StringResourceManager::SetLanguage(c.language);
        EXPECT_EQ(GameResourceDescTool::Point(c.amount, c.option), c.text) << c.amount;
    }
    // Korean is still set from the last case of the loop, so the order of the cases matters here.
    // 18,000 is 1.8 times ten thousand, and the plus sign behind the number survives.
    EXPECT_EQ(ShortNumber::In("18,000+"), "1.8만+");  // where a label has no room for it
    StringResourceManager::SetLanguage(SystemLanguageId::English);
    EXPECT_EQ(GameResourceDescTool::Energy(30), "30");
    EXPECT_EQ(GameResourceDescTool::Energy(30, 1200), "30/1,200");
}

TEST_F(DescTools, ArenaServersAnswersHaveWords) {
    // Kicked has words of its own here and NoGame has none, which is what sends NoGame to the
    // general error text.
    const GameTexts texts(
        R"({"ArenaResultCode_Kicked": "Sent out", "code.arenadesctool.33": "Error: {0}", "code.arenadesctool.41": " may come",
        "code.arenadesctool.42": " may not"})");
    EXPECT_EQ(ArenaDescTool::BuildErrorMsg(Arena::ResultCode::Ok), "");
    EXPECT_EQ(ArenaDescTool::BuildErrorMsg(Arena::ResultCode::Kicked), "Sent out");
    EXPECT_EQ(ArenaDescTool::BuildErrorMsg(Arena::ResultCode::NoGame), "Error: NoGame");
    // A code the enum has no name for is told by its number.
    EXPECT_EQ(ArenaDescTool::BuildErrorMsg(Arena::ResultCode(77)), "Error: 77");
    EXPECT_EQ(ArenaDescTool::BuildSquadConstraintDesc({"A", "B"}, {"C"}), "A,B may come / C may not");
    // An empty list takes its half of the sentence and the slash with it.
    EXPECT_EQ(ArenaDescTool::BuildSquadConstraintDesc(Empty, {"C"}), "C may not");
}

TEST_F(DescTools, ChessValuesReadAsShares) {
    EXPECT_EQ(ChessDescTool::GetAbilityValue(1500, 0), "1,500");
    // The third argument stands before the slash and the second in brackets. A second argument of
    // 0, as above, leaves the brackets out.
    EXPECT_EQ(ChessDescTool::GetAbilityValue(1500, 300, 1200), "1,200/1,500(+300)");
    // The effect decides the form. Recovery is a plain number cut to a whole one, MaxHP a share
    // with its sign (zero counts as plus), IncATK a share without a plus. Stun shows a dash even
    // though its value is 3.
    const struct {
        ChessEffect effect;
        float value;
        const char* text;
    } cases[] = {{ChessEffect::Recovery, 1234.9f, "1,234"},
                 {ChessEffect::MaxHP, -5, "-5.0%"},
                 {ChessEffect::MaxHP, 0, "+0%"},
                 {ChessEffect::Stun, 3, "-"},
                 {ChessEffect::IncATK, 30, "30.0%"},
                 {ChessEffect::ShieldOfTargetHp, 0, "-"}};
    for (const auto& c : cases) EXPECT_EQ(ChessDescTool::GetEffectValue(c.effect, c.value), c.text) << int(c.effect);

    const Ptr<ChessSkillData> skill = Read<ChessSkillData>(R"({"actionDatas": [{"id": 3, "chance": 25}]})");
    // The number in brackets is an action's id, not its position. Field names are case-sensitive,
    // so Chance gives NULL where chance gives 25%. An id that no action has gives NOACTIONDATA.
    EXPECT_EQ(ChessDescTool::ParseSkillDesc("<act[3].chance> <act[3].Chance> <act[9].v1> <skill[3].v1>", *skill),
              "25% NULL NOACTIONDATA NULL");
}

TEST_F(DescTools, ASkillOfAKnownPieceTellsNumbersInPlaceOfShares) {
    // The four actions differ in what their coefficient is a share of: attack for the first, life
    // for the second. The last two stay shares even when the piece is known.
    const Ptr<ChessSkillData> skill = Read<ChessSkillData>(
        R"({"actionDatas": [{"id": 1, "action": "Attack", "vCoefficient01": 110}, {"id": 2, "action": "StealHp", "vCoefficient01": 25},
            {"id": 3, "action": "Recovery", "vCoefficient01": 12.5}, {"id": 4, "action": "AddEffect", "vEffect": "IncATK", "vCoefficient01": 12}]})");
    const String text = "<act[1].amount> <act[2].amount> <act[3].amount> <act[4].amount>";
    const ChessStrength strength{.attack = 1890, .life = 3000};
    // 110% of attack 1890 is 2,079, and 25% of life 3000 is 750.
    EXPECT_EQ(ChessDescTool::ParseSkillDesc(text, *skill, &strength), "2,079 750 12.5% 12%");
    // Without a strength there is nothing to multiply, so all four stay percentages.
    EXPECT_EQ(ChessDescTool::ParseSkillDesc(text, *skill), "110% 25% 12.5% 12%");
}

TEST_F(DescTools, SchedulesAreSentences) {
    const GameTexts texts(R"({"code.plandesctool.1": "Daily at", "code.plandesctool.2": "{0}h", "code.plandesctool.3": "Every",
        "code.plandesctool.5": "Monday", "code.plandesctool.7": "Wednesday", "code.plandesctool.11": "."})");
    // For repeat type 1 the starts are milliseconds into the day: 32400000 is 9 hours and 75600000
    // is 21.
    EXPECT_EQ(PlanDescTool::BuildPlanSequence(
                  *Read<PlanSchema>(R"({"repeatType": 1, "timeRanges": [{"start": 32400000}, {"start": 75600000}]})")),
              "Daily at 9h, 21h");
    // For repeat type 2 they are milliseconds into a week that begins on Sunday: one day in is
    // Monday, three days in is Wednesday. The full stop comes from text 11 and closes this form
    // but not the daily one.
    EXPECT_EQ(PlanDescTool::BuildPlanSequence(
                  *Read<PlanSchema>(R"({"repeatType": 2, "timeRanges": [{"start": 86400000}, {"start": 259200000}]})")),
              "Every Monday, Wednesday.");
    EXPECT_EQ(PlanDescTool::BuildPlanSequence(*Read<PlanSchema>(R"({"repeatType": 3})")), "");
}

TEST_F(DescTools, AchievementsAreToldByTheirKindOrByThemselves) {
    // Deeds 1 and 2 are of the same type, so they share the name text of that kind until one has a
    // text under its own id, as deed 2 does. A raceType of -1 stands for anyone.
    const GameData data{{"AchievementBalanceData", R"({"achievementSetDatas": [{"achievementDatas": [
        {"aid": 1, "type": 23, "cond": {"count": 20, "raceType": -1}}, {"aid": 2, "type": 23, "cond": {"count": 5, "raceType": 7}},
        {"aid": 3, "type": 84, "cond": {"count": 4, "raceType": 7, "degree": -1, "missionType": 1}}]}]})"}};
    const GameTexts texts(
        R"({"AchievementName_MonsterKillCount": "{0}: {1}", "AchievementName_2": "Own words, {1}", "ActorName_7": "Snuffer",
        "code.achievementdesctool.3": "Anyone", "code.achievementdesctool.9": "{0}, {1}, {2}", "MissionType_Escort": "Escort"})");
    EXPECT_EQ(AchievementDescTool::BuildName(1), "Anyone: 20");
    // The own text gets the same arguments as the shared one, so {1} is still the count and {0}
    // may be left out.
    EXPECT_EQ(AchievementDescTool::BuildName(2), "Own words, 5");
    EXPECT_EQ(AchievementDescTool::BuildDesc(3), "Snuffer, Escort, 4");
    // No row has id 4, and the answer is an empty string, not a key.
    EXPECT_EQ(AchievementDescTool::BuildName(4), "");
    // Loading this table clears the one before, although texts is still in scope. From here on
    // just these three words exist.
    const GameTexts korean(R"({"code.achievementdesctool.9": "{0}(와)과 함께 {1}", "ActorName_7": "도반", "MissionType_Escort": "수레"})");
    StringResourceManager::SetLanguage(SystemLanguageId::Korean);
    EXPECT_EQ(AchievementDescTool::BuildDesc(3), "도반과 함께 수레") << "the particle follows the name";
    StringResourceManager::SetLanguage(SystemLanguageId::English);
}

TEST_F(DescTools, ADeedWithHoursOfItsOwnNamesThoseOfThePlayersClock) {
    // The deed may be done from 12:00 (43200000 ms) to 14:00 (50400000 ms) on the server's clock.
    // The plan ends in 2100, so it is still running whenever the test is.
    const GameData data{{"AchievementBalanceData", R"({"achievementSetDatas": [{"achievementDatas": [
        {"aid": 1, "type": 34, "cond": {"count": 1}, "limits": [{"type": 2, "timeRangePlan":
            {"endDate": 4102444800000, "repeatType": 1, "timeRanges": [{"start": 43200000, "end": 50400000}]}}]}]}]})"}};
    const GameTexts texts(R"({"AchievementDesc_1": "At noon", "ui.deeds.between": "{0} to {1}", "code.timeformatter.3": "{0} pm"})");
    // The offset of this machine's own clock from UTC, so the test gives the same result in
    // whatever zone it runs.
    const int64_t here = TimeUtil::ConvertTickToDateTimeLocal(Now()).WallMs() - Now();
    TimeUtil::SetServerTimeZoneOffset(here);
    // Server and player share a clock, so the deed's own words are right and are kept.
    EXPECT_EQ(AchievementDescTool::BuildDesc(1), "At noon");
    TimeUtil::SetServerTimeZoneOffset(here - PlanSchemaUtil::OneHour);  // in summer, which servers don't know
    // The server is an hour behind the player, so noon there is 13:00 here and "At noon" would be
    // wrong. The hours are written out instead.
    EXPECT_EQ(AchievementDescTool::BuildDesc(1), "1 pm to 3 pm");
    TimeUtil::SetServerTimeZoneOffset(here - PlanSchemaUtil::OneHour * 11 / 2);  // as from India
    // 12:00 and 14:00 move by five and a half hours. Times off the full hour are written in
    // digits, since the "{0} pm" text has room for an hour alone.
    EXPECT_EQ(AchievementDescTool::BuildDesc(1), "17:30 to 19:30");
    TimeUtil::ClearServerTimeZoneOffset();
}

TEST_F(DescTools, TheGamesOwnMailsAreWrittenHere) {
    const GameData data;
    const GameTexts texts(
        R"({"MailTitle_GuildWarGuildReward": "Season {0}, day {1}", "MailTitle_FriendshipReward": "From {0}", "MailMessage_MiniGameReward": "Place {0}"})");
    MailSchema mail;
    // A title that begins with a dollar sign names a text, and msg then carries its arguments as
    // JSON. The rank goes unused because this text asks for season and day.
    mail.title = "$GuildWarGuildReward";
    mail.msg = R"({"season": 3, "day": 2, "rank": 1})";
    EXPECT_EQ(MailDescTool::BuildTitle(mail), "Season 3, day 2");
    mail.title = "$FriendshipReward";
    mail.msg = R"({"name": "[ff0000]Ann"})";
    // StripMarkup would take a real colour tag away, so its survival shows that the name was
    // escaped before it went into the title.
    EXPECT_EQ(StripMarkup(MailDescTool::BuildTitle(mail).View()), "From [ff0000]Ann") << "other players' names are no mark-up";
    mail.title = "$MiniGameReward";
    mail.msg = "damaged";
    // A message that isn't JSON still gives a sentence, with 0 where the number would be.
    EXPECT_EQ(MailDescTool::BuildMessage(mail), "Place 0");
    // No text has this name, so title and message are shown just as they were written, dollar sign
    // included.
    mail.title = "$Money for nothing";
    EXPECT_EQ(MailDescTool::BuildTitle(mail), "$Money for nothing");
    EXPECT_EQ(MailDescTool::BuildMessage(mail), "damaged");
}

TEST_F(DescTools, OnlyTheGamesOwnDescriptionsOfTeamsAreKeys) {
    const GameData data{{"TeamBalanceData", R"({"defaultTeamDescKeys": ["TeamDescPreset_1"]})"}};
    const GameTexts texts(R"({"TeamDescPreset_1": "Just met", "Cancel": "Stop"})");
    EXPECT_EQ(TeamDescTool::GetLocalizedDesc("TeamDescPreset_1"), "Just met");
    // Cancel is in the table of words but not among defaultTeamDescKeys. A player who types it
    // must see his own word and not "Stop".
    EXPECT_EQ(TeamDescTool::GetLocalizedDesc("Cancel"), "Cancel");
}

TEST_F(DescTools, LeaguesRiseByBattlePowerAndTheBestOnceMore) {
    // The last limits are the largest 32-bit number, so whatever the battle power is, it falls
    // below one of them.
    const GameData data{{"StageBalanceData", R"({"flagPvpNormalData": {
        "battlePowerDatas": [{"criteriaBp": 100}, {"criteriaBp": 200}, {"criteriaBp": 2147483647}], "challengerRankCriteria": 10,
        "tierBpCriterias": [{"x": 1, "y": 150}, {"x": 2, "y": 2147483647}]}})"}};
    // Limits are exclusive: power 99 is below 100 and gives 1, while 100 itself gives 2. The one
    // step above the table, 4, takes the last tier and a rank from 1 to 10: rank 11 stays at 3,
    // rank 0 counts as none, and rank 1 in tier 1 doesn't help. A 0 in the first field gives 0
    // whatever the rest says.
    const struct {
        FlagPvpStanding standing;
        int promotion;
    } cases[] = {{{1, 1, 99, 0, 0}, 1},     {{1, 1, 100, 0, 0}, 2},   {{1, 2, 5000, 0, 0}, 3}, {{1, 2, 5000, 10, 30}, 4},
                 {{1, 2, 5000, 11, 30}, 3}, {{1, 1, 5000, 1, 30}, 3}, {{0, 1, 5000, 1, 30}, 0}};
    for (const auto& c : cases) EXPECT_EQ(FlagPvpDescTool::GetPromotion(c.standing), c.promotion) << c.standing.battlePower;
}

}  // namespace
}  // namespace game
