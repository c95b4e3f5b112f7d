// What the road still has for whoever has come to the end of its story: dark lamps, heroes who have a story of their own, and people who
// ask for something.

#include <algorithm>

#include "account/adventure/AdventureMainSystem.h"
#include "account/hero/ActorDescTool.h"
#include "account/modes/StageDescTool.h"
#include "account/progress/SpecialQuestDescTool.h"
#include "data/MissionRecords.h"
#include "data/TeamRecords.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/field/QuestLead.h"
#include "screens/adventure/map/AdventureMapUtil.h"
#include "screens/adventure/map/DarkLamp.h"
#include "screens/adventure/packs/SpecialQuestRunner.h"
#include "screens/adventure/quests/AdventureQuestNameHelper.h"
#include "screens/adventure/quests/QuestWidgets.h"
#include "screens/parts/menu/NextStep.h"
#include "text/Localizer.h"

namespace game {
namespace {

// One lamp serves two offers. DarkLamp::Find(0) names it, and the step comes back filled just when
// IsWorthTheWalk equals the flag, so the other caller gets an empty step for the same lamp.
NextStep ToLamp(bool isWorthTheWalk) {
    const WorldPointData* lamp = DarkLamp::Find(0);
    if (!lamp || DarkLamp::IsWorthTheWalk(*lamp) != isWorthTheWalk) return {};
    // The link keeps the uid and not the row, and leads there by it when the step is followed.
    return {StageDescTool::BuildWorldPointName(lamp->uid),
            Localizer::LTFormat("ui.next.lamp", StageDescTool::BuildWorldAreaName(lamp->areaId)), 0,
            [uid = lamp->uid] { QuestLead::BeginAt(uid); }};
}

/// The last field pays best.
NextStep ToQuest() {
    if (!AdventureMainSystem::HasInstance()) return {};
    const AdventureQuestNameHelper& names = AdventureQuestNameHelper::Instance();
    const auto open = AdventureMapUtil::GetAreaLiveSubQuestRelations(0, true);
    // The highest area id wins; among equals max_element keeps the first, so with areas 3, 5, 5 it
    // is the second entry.
    const auto best = std::ranges::max_element(open, {}, [&](const auto* relation) { return names.GetQuestAreaId(*relation->quest); });
    if (best == open.end()) return {};
    const Quest& quest = *(*best)->quest;
    // The quest is looked up again by its id when the step is followed, because it may be gone by
    // then; in that case nothing happens.
    return {PlaceNameOf(quest), names.GetCommonQuestHead(quest), HostRaceOf(quest), [id = quest.Data().questId] {
        if (Quest* asked = AdventureMainSystem::Instance().QuestManager().GetQuestById(id)) QuestLead::Begin(*asked);
    }};
}

NextStep ToChapter(bool isBegun) {
    const SpecialQuestManager* inn = SpecialQuestManager::Instance();
    const SpecialQuestManager::Chapter next = inn ? inn->GetNextChapter() : SpecialQuestManager::Chapter();
    // A packType of 0 means that no chapter is to be had. Otherwise the chapter goes to the caller
    // whose flag fits its state.
    if (next.packType == 0 || next.isBegun != isBegun) return {};
    return {SpecialQuestDescTool::BuildName(next.packType),
            Localizer::LTFormat("code.uispecialqueststoryactorpopup.1", ActorDescTool::GetActorName(next.race)), next.race,
            [type = next.packType] { SpecialQuestWay::Tell(type); }};
}

using enum NextStep::Kind;
// Tale and chapter ask the same function with opposite flags, as do lamp and easyLamp, so of each
// pair one at most has a step at a time.
const NextStep::Offers tale(Tale, [] { return ToChapter(true); }), lamp(Lamp, [] { return ToLamp(true); }),
    chapter(Chapter, [] { return ToChapter(false); }), quest(Quest, ToQuest), easyLamp(EasyLamp, [] { return ToLamp(false); });

}  // namespace
}  // namespace game
