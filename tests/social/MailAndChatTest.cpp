/*
 * Checks the rules that mail and chat records carry themselves: the kind and key of a mail, its
 * language and rewards, and the refilling of shout tickets.
 */
#include "account/social/MailSchemaUtil.h"
#include "data/ChatRecords.h"
#include "data/ShopRecords.h"
#include "tests/team/AccountFixture.h"

namespace game {

class MailAndChat : public AccountFixture {};

TEST_F(MailAndChat, AMailsKindFollowsFromItsTagAndThenItsReceiver) {
    struct {
        const char* mail;
        MailSchemaType type;
        const char* key;
        bool isConfirmable;
    } cases[] = {
        {R"({"_id":"a","tag":"Notice","guildId":"#2","rewardGens":[{}]})", MailSchemaType::NoticeMail, "NoticeMail_a", false},
        {R"({"_id":"a","guildId":"#2","teamId":"#1","rewardGens":[{}]})", MailSchemaType::GuildMail, "GuildMail_a", true},
        {R"({"_id":"a","teamId":"#1","subRewards":[{}]})", MailSchemaType::TeamMail, "a", true},
        {R"({"_id":"a","tag":"notice"})", MailSchemaType::None, "a", false},
    };
    for (const auto& c : cases) {
        const auto mail = Read<MailSchema>(c.mail);
        EXPECT_EQ(MailSchemaUtil::GetMailType(*mail), c.type) << c.mail;
        EXPECT_EQ(MailSchemaUtil::GetMailKey(*mail), c.key) << c.mail;
        EXPECT_EQ(MailSchemaUtil::IsConfirmable(*mail), c.isConfirmable) << c.mail;
    }
}

TEST_F(MailAndChat, MailsSpeakThePlayersLanguageAndPayByHisHeroes) {
    const auto team = Read<TeamSchema>(R"({"_id":"#1","actors":[{"_id":"#7","race":3}]})");
    const auto mail = Read<MailSchema>(R"({"title":"Hello","msg":"World","locals":[{"code":"sv","title":"Hej","msg":""}],
        "rewardGens":[{"type":1}],"subRewards":[{"condData":{"condType":0,"race":3},"rewardGens":[{"type":2}]},
        {"condData":{"condType":1,"race":3},"rewardGens":[{"type":3}]},{"condData":{"condType":1,"race":4},"rewardGens":[{"type":4}]}]})");
    EXPECT_EQ(mail->GetTitle("SV"), "Hej");
    // A translation that is there but empty is taken as it is, without falling back to "World".
    EXPECT_EQ(mail->GetMsg("SV"), "");
    EXPECT_EQ(mail->GetTitle("de"), "Hello");
    std::string types;
    for (const auto& reward : mail->GetGainableRewardGens(*team)) types += std::to_string(int32_t(reward->type)) + " ";
    // The team has a hero of race 3. Condition 0 asks for such a hero, so 2 is paid; condition 1
    // asks for none, so 3 is dropped, and 4 is paid because nobody is of race 4.
    EXPECT_EQ(types, "1 2 4 ");
}

TEST_F(MailAndChat, TicketsToShoutComeBackWithTime) {
    const GameData data{{"ChatBalanceData", R"({"freeShoutTicketChargeInterval":60000,"maxFreeShoutTicket":3})"}};
    const auto chat = Read<ChatSchema>(R"({"freeShoutTicketCount":1})");
    EXPECT_EQ(chat->GetFreeShoutTicketChargeElapsed(30000), 30000);
    EXPECT_EQ(chat->GetFreeShoutTicket(150000), 3);
    // Asking for the count also books the tickets earned. Two intervals of 60000 fit into 150000,
    // so the start moves to 120000 and the rest isn't lost.
    EXPECT_EQ(chat->freeShoutTicketChargeStartTime, 120000);
    EXPECT_FALSE(chat->IsFreeShoutTicketCharging(200000));
    EXPECT_EQ(chat->GetFreeShoutTicketChargeElapsed(200000), 0);
    EXPECT_EQ(chat->UseFreeShoutTicket(210000), 2);  // a full stock charges from its first use on
    EXPECT_EQ(chat->GetFreeShoutTicket(269999), 2);
    EXPECT_EQ(chat->GetFreeShoutTicket(10000), 2);  // the clock was set back
    EXPECT_EQ(chat->UseFreeShoutTicket(269999), 1);
    // The start is still 210000: neither the clock set back nor the second use moved it, so the
    // next ticket is due at 270000.
    EXPECT_EQ(chat->GetFreeShoutTicket(270000), 2);
}

}  // namespace game
