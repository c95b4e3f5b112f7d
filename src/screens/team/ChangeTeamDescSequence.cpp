/*
 * Changes the team's description in two stages: PreCheck tests the new text and reports whether to
 * go on, and Execute sends it to the server. The local team record is written only in the handler
 * of the answer.
 */
#include "screens/team/ChangeTeamDescSequence.h"

#include "account/team/Session.h"
#include "account/team/SquadDescTool.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "server/requests/TeamRequests.h"
#include "text/TextValidator.h"
#include "ui/UIAlert.h"

namespace game {

void ChangeTeamDescSequence::Run(const String& desc, ResultCallback callback) {
    StartFlow<ChangeTeamDescSequence>(std::move(callback), desc);
}

void ChangeTeamDescSequence::PreCheck(ResultCallback report) {
    const TeamBalanceData& rules = TeamRows();
    if (desc.empty() || (isBannedWord && isBannedWord(desc))) return Refuse(report, "code.chatimpl_pelworth.1");
    // The keys of the game's own words would be read in every language.
    if (!TextValidator::Instance().IsValidString(desc) || rules.defaultTeamDescKeys.Contains(desc))
        return Refuse(report, "code.changeteamdescsequence.5");
    // The stored description may be a key, so the new text is compared with what the player reads.
    // An unchanged text ends here with false and without a message.
    if (desc == TeamDescTool::GetLocalizedDesc(Team().desc)) return report(false);
    const auto length = int32_t(desc.Length16());
    // Both bounds are allowed lengths themselves: with limits of 2 and 20, texts of 2 and of 20
    // pass.
    if (length < rules.minTeamDescLength || length > rules.maxTeamDescLength)
        return Refuse(report, "code.changeteamdescsequence.2", rules.minTeamDescLength, rules.maxTeamDescLength);
    report(true);
}

void ChangeTeamDescSequence::Execute(ResultCallback report) {
    Send<GameRequest::ChangeTeamDesc>(report, {desc}, [this](const auto&, int64_t) {
        Team().desc = desc;
        return Deal{};
    }, [report](const auto&, const auto&) {
        UIAlert::Tell("code.changeteamdescsequence.4");
        report(true);
    });
}

}  // namespace game
