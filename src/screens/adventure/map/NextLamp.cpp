/*
 * Finds the next unlit battle of the road and fills the panel that promises it after a victory.
 * Promise first lets ErrandAfter look for a quest to name. Only when there is none does
 * NextLamp::Find go through the areas with FirstDarkIn, and NewcomerAt and Tale then supply the
 * face and the words for the point found.
 */
#include "screens/adventure/map/NextLamp.h"

#include <algorithm>

#include "account/adventure/AdventureCoreUtil.h"
#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/StoryAhead.h"
#include "account/adventure/WorldMap.h"
#include "account/hero/ActorDescTool.h"
#include "account/modes/StageDescTool.h"
#include "account/team/Session.h"
#include "data/MissionRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/map/AdventureMapUtil.h"
#include "screens/adventure/quests/AdventureQuestNameHelper.h"
#include "screens/adventure/quests/QuestWidgets.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UINextLamp, model, labelPlace, labelTale, labelFoe)

namespace {

// Relies on a running AdventureMainSystem and on the team's adventure, both of which Find checks
// beforehand. Locked points are passed over, so a later open one can be the answer.
NextLamp FirstDarkIn(int32_t areaId) {
    const AdventureSchema& road = *Team().adventure;
    for (const EntityAndQuestRelation* relation : AdventureMapUtil::GetAreaChapterRelations(areaId)) {
        const int32_t uid = relation->actionData->refWorldPointUid;
        const WorldPointData* point = AdventureMainSystem::Instance().GetWorldPointData(uid);
        if (point && !point->locked && !WorldSchemaBaseUtil::IsWorldPointCleared(road.GetWorldPoint(uid).get()))
            return {point, relation->quest};
    }
    return {};
}

/// Whoever asked for the victory waits to hear of it, and a hero goes on with his tale. Between two lamps the story, too, may lead to
/// somebody who asks for something. Null: it leads to a lamp, or `after` stands beside the road.
const Quest* ErrandAfter(int32_t after, const Quest* favour) {
    // The side quest itself is the answer here, since its giver still has to be told.
    if (favour && favour->Group().Data().type == QuestGroupData_Type::SubQuest && favour->GetState() == QuestStateType::WaitComplete)
        return favour;
    // When the chapter has no further quest, the search falls through to the main story.
    if (const Quest* next = favour && favour->Group().IsChapter() ? favour->Group().GetQuestAt(favour->Index() + 1) : nullptr) return next;
    const WorldPointData* last = AdventureMainSystem::HasInstance() ? AdventureMainSystem::Instance().GetWorldPointData(after) : nullptr;
    // A local number other than 0 marks a side area, and from there the main story isn't promised.
    if (!last || AdventureCoreUtil::GetAreaLocal(last->areaId) != 0) return nullptr;
    const QuestManager& quests = AdventureMainSystem::Instance().QuestManager();
    const Quest* story = StoryAhead::Find(quests, Team());
    // A story quest with a battle point is left to NextLamp::Find, which shows it as a lamp.
    // Without a host race there would be no face to show.
    const bool hasLamp = story && !quests.MainSystem().RelationManager().GetWorldPointRelation(*story).empty();
    return story && !hasLamp && HostRaceOf(*story) != 0 ? story : nullptr;
}

}  // namespace

/// Who stands for it: whose tale it is, else whoever waits there.
static int32_t FaceOf(const Quest& errand) {
    // Only chapter quests ask the SpecialQuestManager. Without its instance they, too, fall back
    // to the host.
    const SpecialQuestManager* inn = errand.Group().IsChapter() ? SpecialQuestManager::Instance() : nullptr;
    return inn ? SpecialQuestRows().GetStoryRaceType(inn->GetStoryQuestPackTypeByQuest(&errand)) : HostRaceOf(errand);
}

NextLamp NextLamp::Find(int32_t after) {
    if (!AdventureMainSystem::HasInstance() || !Team().adventure) return {};
    const WorldPointData* last = AdventureMainSystem::Instance().GetWorldPointData(after);
    // The area of `after` is tried first, even a side area. If it has no dark lamp, or the point
    // is unknown, the main areas follow in the map's order, and the first hit stays because of the
    // check on next.point.
    NextLamp next = last ? FirstDarkIn(last->areaId) : NextLamp();
    for (const int32_t areaId : AdventureMapUtil::GetAvailableMapAreaIds())
        if (!next.point && AdventureCoreUtil::GetAreaLocal(areaId) == 0) next = FirstDarkIn(areaId);
    return next;
}

int32_t NextLamp::NewcomerAt(const WorldPointData& point) {
    const StageData* stage = RowOf::Stage(point.stageId);
    if (!stage || stage->enemies.empty()) return 0;
    // A boss settles it at once, whether it was met before or not.
    if (!stage->bosses.empty()) return stage->bosses.front()->raceType;
    // The last of those whom one hasn't met for the longest: the best come last.
    std::vector<const StageData*> before;
    // Gathers the stages that come before this point in the map's order. Side areas are left out,
    // except the point's own.
    for (const int32_t areaId : AdventureMapUtil::GetAvailableMapAreaIds()) {
        if (areaId != point.areaId && AdventureCoreUtil::GetAreaLocal(areaId) != 0) continue;
        for (const EntityAndQuestRelation* relation : AdventureMapUtil::GetAreaChapterRelations(areaId)) {
            const WorldPointData* lamp = AdventureMainSystem::Instance().GetWorldPointData(relation->actionData->refWorldPointUid);
            // This leaves only the inner loop. The check at the end of the outer one stops the
            // areas behind from being counted as met.
            if (lamp == &point) break;
            if (const StageData* its = lamp ? RowOf::Stage(lamp->stageId) : nullptr) before.push_back(its);
        }
        if (areaId == point.areaId) break;
    }
    // Gives the place of the latest earlier stage with that race, counted from 1, and 0 if it was
    // never met. With five stages before, a race last seen in the fourth gives 4, so smaller means
    // longer ago.
    const auto lastMet = [&before](const Ptr<SpawnUnitData>& unit) {
        const auto last = std::find_if(before.rbegin(), before.rend(), [&unit](const StageData* stage) {
            return std::ranges::find(stage->enemies, unit->raceType, &SpawnUnitData::raceType) != stage->enemies.end();
        });
        return before.rend() - last;
    };
    // min_element keeps the first of equals, and walking backwards turns that into the last one
    // listed. For A, B, C with 0, 4, 0 the choice is C. The list can't be empty here, as that case
    // has returned 0 above.
    return (*std::min_element(stage->enemies.rbegin(), stage->enemies.rend(), [&](const auto& a, const auto& b) {
        return lastMet(a) < lastMet(b);
    }))->raceType;
}

String NextLamp::Tale() const {
    const String night = AdventureQuestNameHelper::Instance().GetCommonQuestDesc(*quest);
    const String place = StageDescTool::BuildWorldPointName(point->uid);
    // An empty place name would be found in every text, so it is ruled out first. If the place is
    // "Old Mill" and the night "Battle at Old Mill", the newcomer is described instead.
    const bool onlyNamesIt = !place.empty() && night.View().find(place.View()) != std::string_view::npos;
    return onlyNamesIt ? ActorDescTool::BuildActorDesc(NewcomerAt(*point)) : night;
}

void UINextLamp::Promise(int32_t after, const Quest* favour) {
    constexpr Color InTheDark{0.62f, 0.56f, 0.74f, 1}, AFriend{1, 1, 1, 1};
    const auto show = [this](int32_t race, Color color) {
        if (!model) return;
        model->SetActorRaceType(race, 0).Refresh();
        model->SetColor(color);
    };
    if (const Quest* errand = ErrandAfter(after, favour)) {
        // An earlier call may have hidden the panel.
        Object().SetActive(true);
        show(FaceOf(*errand), AFriend);
        const AdventureQuestNameHelper& names = AdventureQuestNameHelper::Instance();
        const bool isOfHero = errand->Group().IsChapter();
        const String next =  // whoever asked is in the tale
            errand == favour || isOfHero ? names.GetCommonQuestHead(*errand) : PlaceNameOf(*errand);
        Write(labelPlace, Localizer::LTFormat("ui.report.nexterrand", next));
        Write(labelTale, isOfHero ? StoryOfQuest(*errand) : names.GetCommonQuestDesc(*errand));
        // Clears the name that an earlier promise of a lamp may have left here.
        Write(labelFoe, Empty);
        return;
    }
    const NextLamp next = NextLamp::Find(after);
    // With no lamp left the panel is hidden, and its labels keep their old text unseen.
    Object().SetActive(next.point != nullptr);
    if (!next.point) return;
    const int32_t race = NextLamp::NewcomerAt(*next.point);
    show(race, InTheDark);
    Write(labelPlace, Localizer::LTFormat("ui.report.next", StageDescTool::BuildWorldPointName(next.point->uid)));
    Write(labelTale, next.Tale());
    Write(labelFoe, ActorDescTool::GetActorName(race));
}

}  // namespace game
