/*
 * Sends the servers requests that no honest player would send and checks that they are refused or
 * answered without any other exception, and without making others wait long. The first test builds
 * its texts from the request records themselves, so a new request with an answer is covered
 * without a change here. The others measure the work spent on oversized input and check that mere
 * looking leaves the accounts unchanged.
 */
#include <ctime>
#include <set>

#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "engine/base/Log.h"
#include "server/requests/ArenaRequests.h"
#include "server/requests/TeamRequests.h"
#include "tests/HostileTexts.h"
#include "tests/sandbox/PlainSession.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

/// The record of a request and its path, for all that the servers answer.
std::vector<std::pair<const RecordType*, std::string>> AnsweredRequests() {
    std::vector<std::pair<const RecordType*, std::string>> all;
    for (const RecordType* type : RecordType::All()) {
        // From "LoginTeam.RequestData" the path is "LoginTeam", the part before the first dot.
        // Records of other kinds, and requests without an answer, are passed over.
        const std::string_view name = type->name, path = name.substr(0, name.find('.'));
        if (name.ends_with(".RequestData") && AnswerBase::Find(path)) all.emplace_back(type, path);
    }
    return all;
}

using HostileRequestsTest = ServerFixture;

TEST_F(HostileRequestsTest, WhateverAMemberHoldsTheNextPlayerIsServed) {
    const String company = teamId;
    const Ptr<TeamState> before = Account();
    const auto word = [&](std::string_view member) -> std::string_view {
        // Looks for "tem" so that both "item" and "Item" match. Such members get the id of a real
        // item and the others that of a real hero, which lets requests get past the first lookup.
        return member.find("tem") != member.npos ? before->items[0]->_id.View() : before->actors[0]->_id.View();
    };
    const auto requests = AnsweredRequests();
    EXPECT_GT(requests.size(), 100u);
    for (const auto& [type, path] : requests) {
        // Puts the account back before each request, so that what one of them spent or removed
        // doesn't shape the answers to the next.
        sandbox->GetAccounts().Save(*before);
        std::set<std::string> asked;
        for (const std::string& text : HostileTexts::Of(*type, word)) {
            // The servers know no more of it than what the record takes in.
            const Ptr<void> record = type->create();
            // The text is read into the record and written out again, and the result serves as the
            // key. Texts that differ only in what the record ignores count as one and are asked
            // once.
            ReadJson(*Json::Parse(text), *type, record.get());
            JsonWriter writer;
            WriteJson(writer, *type, record.get());
            if (!asked.insert(writer.Take()).second) continue;
            try {
                // Success and Refusal are both fine here. Any other exception is a failure, so the
                // handler for Refusal has to stand before the general one.
                sandbox->Ask(path, company, text);
            } catch (const Refusal&) {
            } catch (const std::exception& error) {
                ADD_FAILURE() << path << " " << text << ": " << error.what();
            }
        }
    }
}

/// Of this thread alone, so that a busy machine doesn't count.
double Worked() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

TEST_F(HostileRequestsTest, WhatIsTooLargeIsRefusedBeforeOthersHaveToWait) {
    constexpr size_t Many = 100'000;
    std::string list = "0";
    for (size_t i = 1; i < Many; ++i) list += ",0";
    // Three shapes of the same bulk: a string of 100,000 letters, a list of 100,000 zeros, and
    // that string buried in nested lists and an object.
    const std::string text = '"' + std::string(Many, 'x') + '"', of[] = {text, "[" + list + "]", "[[{\"x\":" + text + "}]]"};
    // The settings are shared by the whole process, so a copy is kept and put back once the
    // session has been tried on the sandbox's ports.
    const ServerSettings before = ServerSettings::Instance();
    ServerSettings::Instance().UseLocalPorts(sandbox->Ports());
    const LogCapture quiet;
    PlainSession liar;
    ASSERT_TRUE(liar.Connect());
    // 2 << 20 is 2,097,152 bytes, and a body of that size must not get an answer.
    EXPECT_FALSE(liar.Post("SyncAdventure", 3, std::string(2 << 20, 'x'))) << "nobody looks at what it is";
    ServerSettings::Instance() = before;

    EXPECT_GT(AnswerBase::All().size(), 280u);
    double worked = 0;
    int asked = 0;
    for (const AnswerBase* answer : AnswerBase::All())
        for (const std::string& large : of) {
            const double begin = Worked();
            try {
                sandbox->Ask(answer->path, teamId, "{\"x\":" + large + "}");
                ADD_FAILURE() << answer->path << " takes " << large.substr(0, 10);
            } catch (const Refusal& refusal) {
                const std::string_view why = refusal.what();
                EXPECT_TRUE(why == "BadRequest" || why == "ContentsLocked") << answer->path << ": " << why;
            }
            // Stands after the handler so that the time spent on a refusal is counted too. The
            // limit applies to the mean over all paths and shapes, not to a single request.
            worked += Worked() - begin;
            ++asked;
        }
    EXPECT_LT(worked / asked, 0.1) << "seconds, for which somebody else waits";
}

TEST_F(HostileRequestsTest, LookingAtACompanyWritesNothing) {
    const String other = FromJson<TeamState>(sandbox->Ask(GameRequest::LoginTeam::Path, Empty,
                                                          ToJson(GameRequest::LoginTeam::RequestData{1, "moss", "secret", "", "Moss"})))
                             ->team->_id;
    const int64_t before = sandbox->GetAccounts().TimesChanged();
    String name;
    EXPECT_TRUE(sandbox->See(other, [&](const TeamSchema& team) { name = team.name; }));
    EXPECT_EQ(name, "Moss");
    EXPECT_FALSE(sandbox->See("nobody", [](const TeamSchema&) { ADD_FAILURE(); }));
    EXPECT_TRUE(sandbox->Change(other, [](TeamSchema&) {})) << "and changes nothing";
    EXPECT_EQ(sandbox->GetAccounts().TimesChanged(), before);

    GameRequest::GetArenaUserInfos::RequestData often;
    often.teamIds = Empty;
    // The same id a thousand times over must come back as one team, so the answer doesn't grow
    // with repetition.
    for (int i = 0; i < 1000; ++i) often.teamIds.push_back(other);
    EXPECT_EQ(Ask<GameRequest::GetArenaUserInfos>(often)->teams.size(), 1u);
}

}  // namespace
}  // namespace game
