// What the road still has for whoever has come to the end of its story: dark lamps, and people who ask for something.

#include <algorithm>

#include "account/adventure/AdventureMainSystem.h"
#include "account/modes/StageDescTool.h"
#include "account/team/Session.h"
#include "data/MissionRecords.h"
#include "data/TeamRecords.h"
#include "screens/adventure/field/QuestLead.h"
#include "screens/adventure/map/AdventureMapUtil.h"
#include "screens/adventure/map/DarkLamp.h"
#include "screens/adventure/map/UIAdventureEntryPopup.h"
#include "screens/adventure/quests/AdventureQuestNameHelper.h"
#include "screens/adventure/quests/QuestWidgets.h"
#include "screens/parts/menu/NextStep.h"
#include "text/Localizer.h"

namespace game {
namespace {

NextStep ToLamp() {
    const WorldPointData* lamp = DarkLamp::Find(0);
    if (!lamp) return {};
    return {StageDescTool::BuildWorldPointName(lamp->uid),
            Localizer::LTFormat("ui.next.lamp", StageDescTool::BuildWorldAreaName(lamp->areaId)), 0,
            [uid = lamp->uid] { UIAdventureEntryPopup::Show(Session::Instance().Team().adventure->GetWorldPoint(uid), nullptr); }};
}

/// The last field pays best.
NextStep ToQuest() {
    if (!AdventureMainSystem::HasInstance()) return {};
    const AdventureQuestNameHelper& names = AdventureQuestNameHelper::Instance();
    const auto open = AdventureMapUtil::GetAreaLiveSubQuestRelations(0, true);
    const auto best = std::ranges::max_element(open, {}, [&](const auto* relation) { return names.GetQuestAreaId(*relation->quest); });
    if (best == open.end()) return {};
    const Quest& quest = *(*best)->quest;
    return {names.GetCommonQuestHead(quest), PlaceNameOf(quest), HostRaceOf(quest), [id = quest.Data().questId] {
                if (Quest* asked = AdventureMainSystem::Instance().QuestManager().GetQuestById(id)) QuestLead::Begin(*asked);
            }};
}

const NextStep::Offers lamp(NextStep::Kind::Lamp, ToLamp), quest(NextStep::Kind::Quest, ToQuest);

}  // namespace
}  // namespace game
