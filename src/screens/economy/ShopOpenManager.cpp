/*
 * Opens shops that have to be set up by an event: some by a throw of the dice, others when a
 * certain quest is completed. Both ways send a request, and the shop from the answer is stored in
 * the team, where the screens find it. The dice are thrown here, before the server is asked. The
 * quest way hangs on a listener that is added to the adventure system by a login service.
 */
#include "screens/economy/ShopOpenManager.h"

#include "account/adventure/AdventureMainSystem.h"
#include "account/economy/ShopSchemaUtil.h"
#include "account/team/Session.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/TeamRecords.h"
#include "screens/economy/UIWandererShopOpenAlert.h"
#include "screens/parts/startup/LoginSteps.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/ShopRequests.h"

namespace game {
namespace {

class StoryListener : public IAdventureEventHandler {
    void OnQuestEvent(AdventureEventType type, int32_t questId) override {
        if (type != AdventureEventType::OnCompleteQuest) return;
        // The event brings an id, but the conditions name their quest by name, so the quest is
        // needed for the comparison. If it isn't found, no shop opens.
        const Quest* quest = AdventureMainSystem::Instance().QuestManager().GetQuestById(questId);
        for (const auto& shop : ItemRows().shopDatas)
            for (const auto& cond : shop->forceOpenConds)
                if (quest && cond->forceOpenCondType == int32_t(ShopForceOpenCondType::CompleteQuest) &&
                    cond->questName == quest->Data().name)
                    ShopOpenManager::ForceOpen(shop->shopType);
    }
} story;

const PlayService begin(PlayService::ShopOpening, [](const Ptr<TeamSchema>&, const LoginContext&) {
    // Without an adventure system there is nobody to listen to, and the listener isn't added.
    if (AdventureMainSystem::HasInstance()) AdventureMainSystem::Instance().AddEventHandler(story);
});

}  // namespace

void ShopOpenManager::CheckAndOpenShops() {
    const int64_t now = Now();
    for (const auto& data : ItemRows().shopDatas) {
        const Ptr<ShopSchema> shop = Team().FindShopByShopType(data->shopType);
        // Chance works for shops that the team has had before; a shop it doesn't have is skipped,
        // as is one with another kind of condition.
        if (!shop || !data->openData || !data->openData->cond || data->openData->cond->condType != int32_t(ShopOpenCondType::Random))
            continue;
        // An open shop isn't thrown for again, nor one whose openings are used up: with openCnt 3
        // and 3 openings counted, it is passed over.
        if (ShopSchemaUtil::IsShopOpened(shop.get(), now) || shop->CalcOpenCnt(now) >= data->openData->openCnt) continue;
        // The chance is in thousandths. With 50, a throw of 50 or less opens the shop; 0 can't be
        // reached by a throw, and 1000 is reached by each.
        if (MersenneTwister::Range(1, 1000) <= data->openData->cond->chance) OpenShopByCond(data->shopType);
    }
}

void ShopOpenManager::OpenShopByCond(int32_t shopType) {
    const GameClient::Glance glance;  // nobody has asked for it: he reads his battle's report, or stops a series there
    AskServer<GameRequest::OpenShop>({Team().guildId, shopType}, [shopType](const auto& answer) {
        Team().SetShop(answer.newShop);
        // The closing time is read from the shop in the answer, as the one known before still
        // carries its earlier opening.
        if (shopType == int32_t(ShopType::Wanderer)) UIWandererShopOpenAlert::Push(ShopSchemaUtil::GetClosingTime(answer.newShop.get()));
    });
}

void ShopOpenManager::ForceOpen(int32_t shopType) {
    TeamSchema& team = Team();
    if (team.FindShopByShopType(shopType)) return;
    const GameClient::Glance glance;
    AskServer<GameRequest::RefreshShop>({team.guildId, shopType}, [](const auto& answer) { Team().SetShop(answer.newShop); });
}

bool ShopOpenManager::IsQuestCompleted(const String& questName) {
    // Without the adventure system, or for a name it doesn't know, the quest counts as not
    // completed.
    if (!AdventureMainSystem::HasInstance()) return false;
    const Quest* quest = AdventureMainSystem::Instance().QuestManager().GetQuestByName(questName.View());
    return quest && quest->GetState() == QuestStateType::Completed;
}

}  // namespace game
