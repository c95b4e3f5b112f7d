/*
 * Puts at most one letter per call into the caller's box, from a fixed table of coupons. A letter
 * is due when enough mornings have been seen, its quest is completed and its code isn't spent yet;
 * spending the code is what keeps it from coming again.
 */
#include "sandbox/FriendsLetters.h"

#include "account/adventure/AdventureQuests.h"
#include "account/progress/Mornings.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Payment.h"

namespace game {
namespace {

struct FriendsLetter {
    // Names the coupon that holds the letter's content, and is also the mark under which it is
    // spent.
    const char* code;
    const char* from;
    int64_t morning;    // the earliest: every few evenings somebody has written
    const char* quest;  // what was done for him
};
// Goes by mornings, and the first letter that is due wins, so earlier friends come before later
// ones.
constexpr FriendsLetter Letters[] = {
    {"LETTER_RIVETTA", "$ActorName_25025", 1, "MainQuest_1_12"}, {"LETTER_SNUFFER", "$ActorName_10013", 4, "MainQuest_2_15"},
    {"LETTER_POSSET", "$ActorName_25026", 6, "MainQuest_3_5"},   {"LETTER_FOOLSCAP", "$ActorName_10002", 9, "MainQuest_3_15"},
    {"LETTER_ORRELA", "$ActorName_25031", 12, "MainQuest_4_3"},  {"LETTER_BARRO", "$ActorName_25029", 16, "MainQuest_4_6"},
    {"LETTER_SKITTA", "$ActorName_25035", 19, "MainQuest_5_2"},  {"LETTER_LEDGA", "$ActorName_25028", 21, "MainQuest_5_3"},
    {"LETTER_SKUPP", "$ActorName_10087", 22, "MainQuest_5_5"},   {"LETTER_GAVLA", "$ActorName_25032", 24, "MainQuest_5_6"},
    {"LETTER_OVATO", "$ActorName_25030", 25, "MainQuest_6_1"},   {"LETTER_COAT", "$ActorName_25025", 27, "MainQuest_6_2"},
    {"LETTER_BRAMBLE", "$ActorName_14003", 29, "MainQuest_6_3"},
};

}  // namespace

void DeliverFriendsLetter(Caller& caller) {
    TeamSchema& team = caller.Team();
    // The rows are asked for first: while they aren't loaded, the question about today isn't even
    // put.
    if (!BalanceManager::GetItemBalanceData() || !Neighbours::IsFirstToday(caller, "letter of a friend")) return;
    const int64_t mornings = Mornings::SeenBy(team, caller.Now());
    for (const FriendsLetter& letter : Letters) {
        if (mornings < letter.morning || !AdventureQuests::Of(team).IsQuestCompleted(letter.quest) ||
            caller.GetAccounts().HasSpent(team._id, letter.code))
            continue;
        const Ptr<MailSchema> mail = LetterOfCoupon(letter.code);
        // The code stays unspent, so the letter can still come later; meanwhile the next one gets
        // its chance.
        if (!mail) continue;  // the content is older than these servers
        // Replaces whatever sender the coupon's letter came with.
        PutIntoBox(team, mail)->sender = letter.from;
        return caller.Spent(letter.code);
    }
}

}  // namespace game
