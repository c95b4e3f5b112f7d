#include "screens/adventure/map/UIAdventureEntryPopup.h"

#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/WorldMap.h"
#include "account/modes/StageDescTool.h"
#include "account/team/Session.h"
#include "account/team/SuggestedTeamBattlePowerCalculator.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIAdventureEntryPopup, labelTitleName, labelSuggestedTeamBattlePower)
METHODS(UIAdventureEntryPopup, DoBattle, MoveToSquadView)

UIAdventureEntryPopup* UIAdventureEntryPopup::Show(const Ptr<WorldPointSchema>& point, const QuestObjectiveTargetContext* context,
                                                   AdventureEntryOption option, UIPopupCallback callback) {
    const WorldPointData* data = AdventureMainSystem::Instance().GetWorldPointData(point->pointUid);
    const StageData* stage = data ? BalanceManager::GetStageBalanceData()->FindStageData(data->stageId) : nullptr;
    if (!stage) {
        if (callback) callback(UIPopupResult::Close);
        return nullptr;
    }
    auto* popup = UIPopupBase::Show<UIAdventureEntryPopup>("Ui/Popup/BattleEntryPopup/AdventureEntryPopup", std::move(callback));
    if (!popup) return nullptr;
    popup->_pointSchema = point;
    popup->_pointData = data;
    popup->_curStageData = stage;
    if (context) popup->_questObjectiveTargetContext = *context;
    popup->_option = option;
    if (popup->labelTitleName) popup->labelTitleName->SetText(StageDescTool::BuildWorldPointName(data->uid));
    if (popup->labelSuggestedTeamBattlePower)
        popup->labelSuggestedTeamBattlePower->SetText(
            String(std::to_string(SuggestedTeamBattlePowerCalculator::Calc(popup->SquadIdx(), *stage))));
    UISoundTable::PlaySound(UISoundType::OpenAdventureEntryPopup);
    return popup;
}

int32_t UIAdventureEntryPopup::SquadIdx() const { return SquadSchema::MainSquadIdx; }

bool UIAdventureEntryPopup::CanDoBattle(bool showAlert) const {
    const Ptr<AdventureSchema>& adventure = Session::Instance().Team().adventure;
    if (WorldSchemaBaseUtil::GetRemainedDailyBattleCnt(*adventure, *_pointSchema, TimeUtil::GetCurrentServerTick()) > 0) return true;
    if (showAlert) UIAlert::Show(Localizer::LT("code.uiadventureentrypopup.11"));
    return false;
}

}  // namespace game
