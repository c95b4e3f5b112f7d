// What Kew has to tell whoever comes into the camp: where the story stands, whether a squad is back, somebody has a chapter of his own to
// tell, a lamp is dark beside the road, or the next one waits.

#include <algorithm>
#include <array>
#include <map>
#include <string>

#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/QuestManager.h"
#include "account/adventure/StoryAhead.h"
#include "account/hero/ActorDescTool.h"
#include "account/modes/ManorDefenseDescTool.h"
#include "account/modes/StageDescTool.h"
#include "account/progress/SpecialQuestDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/AdventureRecords.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "engine/base/PerWorld.h"
#include "engine/text/Format.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/field/QuestLead.h"
#include "screens/adventure/map/DarkLamp.h"
#include "screens/adventure/map/NextLamp.h"
#include "screens/adventure/packs/SpecialQuestRunner.h"
#include "screens/manor/ManorDefenseView.h"
#include "screens/mission/ExpeditionPopups.h"
#include "screens/parts/camp/CompanionNews.h"
#include "screens/parts/menu/NextStep.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/mission/MissionViewParams.h"
#include "text/Localizer.h"
#include "ui/ViewLoader.h"
#include "ui/ViewType.h"

namespace game {
namespace {

Func<void()> WayTo(const MissionData& mission) {
    const auto set = MissionSetType(mission.setType);
    return [type = mission.missionType, set] {
        if (set == MissionSetType::Normal) {
            const auto page = std::make_shared<NormalMissionEntryViewParam>();
            page->missionSchema = Team().GetMission(type);
            return ViewLoader::Instance().Push(ViewType::NormalMissionEntryView, page);
        }
        const auto page = std::make_shared<AdventMissionViewParam>();
        page->selectedMissionSetType = set;
        page->selectedMissionType = type;
        ViewLoader::Instance().Push(ViewType::AdventMissionView, page);
    };
}

/// Whoever was torn out of a battle finds a try gone, and out of a game at the stalls, too.
CompanionNews OfLostNight() {
    TeamSaveData& saved = *Session::Instance().TeamSaveData();
    if (const int32_t manor = saved.ManorGoingOn()) {
        saved.SetManorGoingOn(0);
        return {Localizer::LTFormat("ui.hub.lostnight", ManorDefenseDescTool::BuildManorName(manor)), [manor] {
            const auto page = std::make_shared<ManorDefenseViewParam>();
            page->manorType = manor;
            ViewLoader::Instance().Push(ViewType::ManorDefenseView, page);
        }};
    }
    if (const int32_t game = saved.StallsGameGoingOn()) {
        saved.SetStallsGameGoingOn(0);
        constexpr int32_t StallsEvent = 4;
        return {Localizer::LTFormat("ui.hub.lostgame", Localizer::LT(Format("MiniGameName_{0}", game))),
                [game] { Ways::unifiedEvent(StallsEvent, game); }};
    }
    const MissionData* mission = RowOf::Mission(saved.MissionGoingOn());
    if (!mission) return {};
    saved.SetMissionGoingOn(0);
    return {Localizer::LTFormat("ui.hub.lostnight", StageDescTool::BuildMissionName(MissionType(mission->missionType))), WayTo(*mission)};
}

/// Their bags stay full until somebody fetches them.
CompanionNews OfSquads() {
    const auto isBack = [](const auto& squad) { return squad->endTime != 0 && squad->endTime <= Now(); };
    const auto squad = std::ranges::find_if(Team().expeditions, isBack);
    if (squad == Team().expeditions.end()) return {};
    return {Localizer::LTFormat("ui.hub.squadback", PlaceOfExpedition(**squad)),
            [] { ViewLoader::Instance().Push(ViewType::ExpeditionView, std::make_shared<ExpeditionViewParam>()); }};
}

CompanionNews OfChapter() {
    const SpecialQuestManager* inn = SpecialQuestManager::Instance();
    const SpecialQuestManager::Chapter next = inn ? inn->GetNextChapter() : SpecialQuestManager::Chapter();
    if (next.packType == 0) return {};
    return {Localizer::LTFormat("ui.hub.chapter", ActorDescTool::GetActorName(next.race), SpecialQuestDescTool::BuildName(next.packType)),
            [type = next.packType] { SpecialQuestWay::Tell(type); }};
}

/// To the lamp itself: what is said there belongs to its night, and on the road it goes on afterwards.
Func<void()> WayTo(const Quest& story) {
    return [id = story.Data().questId] { QuestLead::SetOutFor(id); };
}

Func<void()> WayTo(const WorldPointData& lamp) {
    return [uid = lamp.uid] { QuestLead::BeginAt(uid); };
}

CompanionNews OfLamp() {
    const WorldPointData* lamp = DarkLamp::FindBesideTheStory();
    if (!lamp) return {};
    return {Localizer::LTFormat("ui.hub.darklamp", StageDescTool::BuildWorldAreaName(lamp->areaId)), WayTo(*lamp)};
}

/// Whom one meets there: what it is called stands on the slip.
CompanionNews OfNextLamp() {
    const NextLamp next = NextLamp::Find();
    if (!next.point) return {};
    return {Localizer::LTFormat("ui.hub.nextlamp", ActorDescTool::GetActorName(NextLamp::NewcomerAt(*next.point))), WayTo(*next.quest)};
}

/// "SoFar_MainQuest_1_8" is told as long as that quest is the next one, and goes on being told until another quest of its field has words.
String SoFar(const Quest& quest) {
    const std::string name(quest.Data().name.View());
    const size_t number = name.rfind('_') + 1;
    for (int at = std::atoi(name.c_str() + number); at > 0; --at)
        if (const String key = "SoFar_" + name.substr(0, number) + std::to_string(at); Localizer::Contains(key)) return Localizer::LT(key);
    return Empty;
}

/// Whoever has been away for longer than a few evenings hears that nothing was lost, and what there is to do.
StorySoFar AfterItsEnd(int64_t away) {
    constexpr int64_t Long = 3 * PlanSchemaUtil::OneDay;
    const NextStep tonight = away > Long ? NextStep::Find() : NextStep();
    if (!tonight.go) return {};
    return {Localizer::LTFormat("SoFar_End", tonight.title), [tonight] { tonight.Follow(); }};
}

StorySoFar TellSoFar() {
    TeamSaveData& seen = *Session::Instance().TeamSaveData();
    const int64_t now = Now(), away = now - seen.LastArrival();
    seen.SetLastArrival(now);
    if (CompanionNews lost = OfLostNight(); !lost.words.empty()) return {lost.words, lost.way};  // before he counts his tries
    const Quest* quest =
        AdventureMainSystem::HasInstance() ? AdventureMainSystem::Instance().QuestManager().GetPlayingMainQuest() : nullptr;
    if (!quest || quest->GetState() == QuestStateType::Completed) return AfterItsEnd(away);
    return {SoFar(*StoryAhead::Find(quest->Manager(), Team())), WayTo(*quest)};
}

PerWorld<std::map<std::string, int>> told;  // how often, by company

/// Something may cover the camp before he has read it. A third time he has heard it, unless it has ended since: squads come back each hour.
const Fills kew([] {
    StorySoFar::ask = TellSoFar;
    CompanionNews::latest = []() -> CompanionNews {
        constexpr int Enough = 2;
        if (CompanionNews lost = OfLostNight(); !lost.words.empty()) return lost;
        const std::array present{OfSquads(), OfChapter(), OfLamp(), OfNextLamp()};
        const auto keyOf = [](const CompanionNews& news) { return std::string(Team()._id + news.words); };
        std::erase_if(*told, [&](const auto& each) { return std::ranges::find(present, each.first, keyOf) == present.end(); });
        for (const CompanionNews& news : present)
            if (!news.words.empty() && (*told)[keyOf(news)]++ < Enough) return news;
        return {};
    };
});

}  // namespace
}  // namespace game
