#include "screens/adventure/PickQuestsInSpecialQuestPackSequence.h"

#include "account/team/Session.h"
#include "data/AdventureRecords.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "server/requests/SkillRequests.h"

namespace game {

void PickQuestsInSpecialQuestPackSequence::Run(int32_t questPackType, int64_t clientPickTime, Func<void(bool)> callback) {
    using Answer = GameRequest::PickQuestsInSpecialQuestPack::ResponseData;
    const Ptr<SpecialQuestPackSchema> known = Session::Instance().Team().FindSpecialQuestPackSchema(questPackType);
    if (known && !known->gids.empty() && known->pickTime == clientPickTime) return callback(false);
    GameRequest::PickQuestsInSpecialQuestPack::Request(
        {questPackType, clientPickTime}, [questPackType, clientPickTime, callback](GameResponseType type, const Ptr<Answer>& answer) {
            if (type != GameResponseType::OK || !answer) {
                callback(false);
                return false;
            }
            TeamSchema& team = Session::Instance().Team();
            Ptr<SpecialQuestPackSchema> pack = team.FindSpecialQuestPackSchema(questPackType);
            if (!pack) {
                pack = std::make_shared<SpecialQuestPackSchema>();
                pack->teamId = team._id;
                pack->type = questPackType;
                team.specialQuestPacks.push_back(pack);
            }
            pack->gids = answer->gids;
            pack->rewardIdxs = answer->rewardIdxs;
            pack->completeRewardIdx = answer->completeRewardIdx;
            pack->pickTime = clientPickTime;
            const SpecialQuestBalanceData* rows = BalanceManager::GetSpecialQuestBalanceData();
            const SpecialQuestPackData* data = rows ? rows->FindSpecialQuestPackData(questPackType) : nullptr;
            if (!data || data->questPackCategory != int32_t(SpecialQuestPackCategory::Story))
                pack->rewardedGids = pack->rewardedQids = Empty;
            callback(true);
            return true;
        });
}

}  // namespace game
