/*
 * Finds the name for a pack of special quests, preferring the story's heading for a battle pack
 * that the current team has accepted.
 */
#include "account/progress/SpecialQuestDescTool.h"

#include "account/progress/QuestWords.h"
#include "account/team/Session.h"
#include "data/AdventureRecords.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"

namespace game {

String SpecialQuestDescTool::BuildName(int32_t questPackType) {
    const SpecialQuestBalanceData* data = BalanceManager::GetSpecialQuestBalanceData();
    const SpecialQuestPackData* pack = data ? data->FindSpecialQuestPackData(questPackType) : nullptr;
    if (pack && SpecialQuestPackCategory(pack->questPackCategory) == SpecialQuestPackCategory::Battle) {
        const Ptr<SpecialQuestPackSchema> accepted = Team().FindSpecialQuestPackSchema(questPackType);
        // The first group of the accepted pack gives the name. An unaccepted pack, one without
        // groups or a heading that isn't known leaves this empty, and the pack's own text is used
        // below.
        const String head = accepted && !accepted->gids.empty() ? QuestWords::GroupHead(accepted->gids.front()) : String();
        if (!head.empty()) return head;
    }
    return Localizer::LT(Format("SpecialQuestName_{0}", questPackType));
}

}  // namespace game
