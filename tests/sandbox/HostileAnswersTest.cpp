#include "tests/HostileTexts.h"
#include "tests/sandbox/FlowFixture.h"
#include "tests/server/Forger.h"

namespace game {

TEST_P(FlowsTest, WhateverItsAnswerHoldsThePlayerGoesOn) {
    // Rewards and what else several answers hold lie deeper: one letter with all kinds of them stands for all.
    const FlowCase& flow = GetParam();
    const int deepest = flow.request == std::string_view("ConfirmMail") ? 5 : 1;
    Prepare(flow.prepare);
    Forger forger;
    SignIn();
    forger.answers["LoginTeam"] = forger.Heard("LoginTeam").View();
    ASSERT_TRUE(Run(flow));
    const Ptr<const Json> honest = Json::Parse(forger.Heard(flow.request));
    ASSERT_TRUE(honest);
    std::vector<std::string> texts = HostileTexts::Of(*honest, deepest);
    texts.insert(texts.end(), {"", "null", "[]"});
    for (const std::string& text : texts) {
        SignIn();
        forger.answers[flow.request] = text;
        EXPECT_TRUE(Ends(flow)) << text;
    }
}

}  // namespace game
