/*
 * Opens the mail box on a running game with a sandbox server, and checks which letters it shows,
 * what it says when empty, and when it closes by itself.
 */
#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "screens/social/UIMailBoxPopup.h"
#include "tests/startup/RoadFixture.h"

namespace game {
namespace {

using LettersRoad = RoadFixture;

TEST_F(LettersRoad, WhoIsntToldOfNewLettersStillHasTheOthersAndNeverAnEmptyBox) {
    GoToCampAsNewGuest();
    List<Ptr<MailSchema>>& mails = Team().mails;
    mails = Empty;
    const auto letter = std::make_shared<MailSchema>();
    letter->_id = "000000010000000000000001";
    letter->teamId = Team()._id;
    letter->title = "The cat is back";
    mails.push_back(letter);
    // The server refuses to list the letters, so the box has to show what the team already holds.
    // Once that is empty too, a refresh closes the box.
    sandbox->Refuse("GetMails", "ContentsLocked", 2);
    const Ref<UIMailBoxPopup> box = UIMailBoxPopup::Show(MailSchemaType::TeamMail, nullptr);
    ASSERT_TRUE(box);
    EXPECT_EQ(Do("wait \"The cat is back\""), "");
    mails = Empty;
    box->RefreshMailList();
    EXPECT_TRUE(FramesUntil([&] { return !box; }));
}

TEST_F(LettersRoad, AnEmptyBoxSaysWhoseItIs) {
    GoToCampAsNewGuest();
    // Do returns an empty string when its script succeeds, so empty means the words were found.
    const auto isSaid = [this](const char* words) { return Do("wait \"" + std::string(words) + "\" 1").empty(); };
    Team().guildMails = Empty;
    const Ref<UIMailBoxPopup> house = UIMailBoxPopup::Show(MailSchemaType::GuildMail, nullptr);
    EXPECT_TRUE(isSaid("No letters for the house"));
    EXPECT_FALSE(isSaid("See your friends"));
    house->Close();
    // The first box must be gone before the second opens, or words found later could belong to
    // either.
    ASSERT_TRUE(FramesUntil([&] { return !house; }));
    Team().mails = Empty;
    UIMailBoxPopup::Show(MailSchemaType::TeamMail, nullptr);
    EXPECT_TRUE(isSaid("See your friends"));
}

}  // namespace
}  // namespace game
