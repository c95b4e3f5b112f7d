/*
 * Asks the server to draw the quests and rewards of one pack for one period and enters the answer
 * in the team's record. Run starts the flow with pack type and pick time; PreCheck decides whether
 * a request is needed, and Execute sends it and hands the draw to SpecialQuestSchemaUtil.
 */
#include "screens/adventure/PickQuestsInSpecialQuestPackSequence.h"

#include "account/adventure/SpecialQuestSchemaUtil.h"
#include "account/team/Session.h"
#include "data/AdventureRecords.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "server/requests/SpecialQuestRequests.h"

namespace game {

void PickQuestsInSpecialQuestPackSequence::Run(int32_t questPackType, int64_t clientPickTime, ResultCallback callback) {
    StartFlow<PickQuestsInSpecialQuestPackSequence>(std::move(callback), questPackType, clientPickTime);
}

void PickQuestsInSpecialQuestPackSequence::PreCheck(ResultCallback report) {
    if (const Ptr<SpecialQuestPackSchema> pack = Team().FindSpecialQuestPackSchema(questPackType)) {
        // Both must hold: with gids still empty, the same pick time doesn't stop another request.
        if (!pack->gids.empty() && pack->pickTime == clientPickTime) return report(false);
        pack->pickTime = clientPickTime;  // asked for once a period, whatever comes of it
    }
    report(SpecialQuestRows().FindSpecialQuestPackData(questPackType) != nullptr);
}

void PickQuestsInSpecialQuestPackSequence::Execute(ResultCallback report) {
    using Request = GameRequest::PickQuestsInSpecialQuestPack;
    Send<Request>(report, {questPackType, clientPickTime}, [this](const Request::ResponseData& drawn, int64_t) {
        // PreCheck reports false for a type without a row, so the row can be dereferenced here.
        const SpecialQuestPackData& data = *SpecialQuestRows().FindSpecialQuestPackData(questPackType);
        SpecialQuestSchemaUtil::Offer(Team(), data, {drawn.gids, drawn.rewardIdxs, drawn.completeRewardIdx}, clientPickTime);
        return Deal{};
    });
}

}  // namespace game
