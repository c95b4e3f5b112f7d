#include "screens/economy/ShopOpenManager.h"

#include "account/adventure/AdventureMainSystem.h"
#include "account/economy/ShopSchemaUtil.h"
#include "account/team/Session.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/object/World.h"
#include "screens/startup/LoginSteps.h"
#include "server/AskServer.h"
#include "server/requests/ShopRequests.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/ViewBase.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

constexpr float AfterTheReport = 2.5f;  // what was won has been read by then

/// Barro's cart has stopped: told once the report of the battle stands there.
void Announce() {
    ViewLoader& views = ViewLoader::Instance();
    if (views.CurrentViewType() == ViewType::BattleView || !views.CurrentView()) {
        const auto waits = std::make_shared<Subscription>();
        *waits = views.onAfterStartupView.Add([waits](ViewBase&) {
            ViewLoader::Instance().onAfterStartupView.Remove(*waits);
            Announce();
        });
        return;
    }
    views.GetWorld().GetTweens().After(views.CurrentView(), AfterTheReport, [] {
        UISoundTable::PlaySound(UISoundType::WandererShopOpen);
        UIAlert::Show(Localizer::LT("ui.market.cart"), false);
    });
}

class StoryListener : public IAdventureEventHandler {
    void OnQuestEvent(AdventureEventType type, int32_t questId) override {
        if (type != AdventureEventType::OnCompleteQuest) return;
        const Quest* quest = AdventureMainSystem::Instance().QuestManager().GetQuestById(questId);
        for (const auto& shop : BalanceManager::GetItemBalanceData()->shopDatas)
            for (const auto& cond : shop ? shop->forceOpenConds : List<Ptr<ShopForceOpenCond>>())
                if (quest && cond->forceOpenCondType == int32_t(ShopForceOpenCondType::CompleteQuest) &&
                    cond->questName == quest->Data().name)
                    ShopOpenManager::ForceOpen(shop->shopType);
    }
} story;

const PlayService begin(PlayService::ShopOpening, [](const Ptr<TeamSchema>&, const LoginContext&) {
    if (AdventureMainSystem::HasInstance()) AdventureMainSystem::Instance().AddEventHandler(story);
});

}  // namespace

void ShopOpenManager::CheckAndOpenShops() {
    const int64_t now = TimeUtil::GetCurrentServerTick();
    for (const auto& data : BalanceManager::GetItemBalanceData()->shopDatas) {
        const Ptr<ShopSchema> shop = data ? Session::Instance().Team().FindShopByShopType(data->shopType) : nullptr;
        if (!shop || !data->openData || !data->openData->cond || data->openData->cond->condType != int32_t(ShopOpenCondType::Random))
            continue;
        if (ShopSchemaUtil::IsShopOpened(shop.get(), now) || shop->CalcOpenCnt(now) >= data->openData->openCnt) continue;
        if (MersenneTwister::Range(1, 1000) <= data->openData->cond->chance) OpenShopByCond(data->shopType);
    }
}

void ShopOpenManager::OpenShopByCond(int32_t shopType) {
    AskServer<GameRequest::OpenShop>({Session::Instance().Team().guildId, shopType}, [shopType](const auto& answer) {
        Session::Instance().Team().SetShop(answer.newShop);
        if (shopType == int32_t(ShopType::Wanderer)) Announce();
    });
}

void ShopOpenManager::ForceOpen(int32_t shopType) {
    TeamSchema& team = Session::Instance().Team();
    if (team.FindShopByShopType(shopType)) return;
    AskServer<GameRequest::RefreshShop>({team.guildId, shopType},
                                        [](const auto& answer) { Session::Instance().Team().SetShop(answer.newShop); });
}

bool ShopOpenManager::IsQuestCompleted(const String& questName) {
    if (!AdventureMainSystem::HasInstance()) return false;
    const Quest* quest = AdventureMainSystem::Instance().QuestManager().GetQuestByName(questName.View());
    return quest && quest->GetState() == QuestStateType::Completed;
}

}  // namespace game
