// Screens of the road, opened by a script: for whoever builds them and doesn't want to walk there first.

#include <stdexcept>
#include <string>

#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/PassedLamps.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "core/VantorHelper.h"
#include "data/TeamRecords.h"
#include "engine/app/Driver.h"
#include "screens/adventure/field/AdventureAutoPathFinder.h"
#include "screens/adventure/field/AdventureField.h"
#include "screens/adventure/field/AdventureLayoutBuilder.h"
#include "screens/adventure/map/UIAdventureEntryPopup.h"
#include "screens/adventure/map/UIAdventureMapContextSwitcher.h"
#include "screens/adventure/packs/UISpecialQuestPackInfo.h"
#include "screens/adventure/packs/UISpecialQuestStoryActorPopup.h"
#include "screens/adventure/quests/UIQuestAcceptancePopup.h"
#include "screens/adventure/quests/UIQuestChasePopup.h"
#include "ui/UILoader.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

AdventureMainSystem& Story() {
    if (!AdventureMainSystem::HasInstance()) throw std::runtime_error("the road belongs to an account: sign in first");
    return AdventureMainSystem::Instance();
}

// lamp POINT [RANK]: the way into its battle, as if that were the best one yet. Signed in, in the camp or on the road.
const DriverStep lamp("lamp", [](const std::vector<std::string>& words) {
    const Ptr<AdventureSchema>& road = Team().adventure;
    const Ptr<WorldPointSchema> point = road ? road->GetWorldPoint(std::stoi(words[1])) : nullptr;
    if (point && words.size() > 2) point->SetRank(std::stoi(words[2]), 0);
    return point && UIAdventureEntryPopup::Show(point, nullptr);
});

void Finish(Quest& quest) {
    quest.AcceptQuest();
    for (int step = 0; quest.GetState() == QuestStateType::InProgress && step < 99; ++step)
        quest.ForEachCurrentObjectiveTargetContexts(
            QuestObjectiveTargetContextQueryOption::OnlyInProgress,
            [&](const QuestObjectiveTargetContext& target) { quest.FinishObjectiveTarget(target); });
    quest.CompleteQuest();
}

// road COUNT: so many of the road's quests are done and their lamps lit, with nobody having fought.
const DriverStep road("road", [](const std::vector<std::string>& words) {
    QuestGroup* group = Story().QuestManager().GetMainQuestGroup();
    const Quest* last = nullptr;
    for (int32_t i = 0; group && i < std::stoi(words[1]); ++i)
        if (Quest* quest = group->GetQuestAt(i)) Finish(*quest), last = quest;
    if (last) PassedLamps::Light(Story().CoreData(), last->Data().name, 1, Now(), *Team().adventure);
    AdventureLayoutBuilder::Invalidate();
    return true;
});

// chapter HERO PACK: that chapter of his story, as the inn tells it.
const DriverStep chapter("chapter", [](const std::vector<std::string>& words) {
    if (words.size() < 3) throw std::runtime_error("chapter HERO PACK");
    UISpecialQuestStoryActorPopup::Show(std::stoi(words[1]), std::stoi(words[2]), nullptr);
    return true;
});

// chapterdone PACK: what it asks for is done, with nobody having fought. It is still to be handed in.
const DriverStep chapterDone("chapterdone", [](const std::vector<std::string>& words) {
    if (words.size() < 2) throw std::runtime_error("chapterdone PACK");
    for (const QuestGroup* group : UISpecialQuestPackInfoSource(std::stoi(words[1])).GetQuestGroups())
        for (Quest* quest : group->Quests()) Finish(*quest);
    AdventureLayoutBuilder::Invalidate();
    return true;
});

// field AREA [X Z]: on the road, the party goes to that field; to where one comes in, or to that place.
const DriverStep field("field", [](const std::vector<std::string>& words) {
    const AreaData* area = Story().AreaManager().GetAreaByAreaId(std::stoi(words[1]));
    if (!area) throw std::runtime_error("there is no field " + words[1]);
    if (ViewLoader::Instance().IsLoading()) return false;
    if (!AdventureField::Current()) throw std::runtime_error("the party is in the camp: open AdventureView first");
    const bool isPlace = words.size() > 3;
    AdventureAutoPathFinder::MoveToArea(area->areaId, isPlace ? std::stof(words[2]) : area->startX,
                                        isPlace ? std::stof(words[3]) : area->startZ, 0);
    return true;
});

// favour QUEST: whoever asks for it asks now.
const DriverStep favour("favour", [](const std::vector<std::string>& words) {
    Quest* quest = Story().QuestManager().GetQuestByName(words[1]);
    if (!quest) throw std::runtime_error("there is no quest " + words[1]);
    UIQuestAcceptancePopup::Show(*quest, [quest](UIPopupResult result) {
        if (result == UIPopupResult::Yes) quest->AcceptQuest();
    });
    return true;
});

// questbook: what there is to do.
const DriverStep book("questbook", [](const std::vector<std::string>&) { return UIQuestChasePopup::Show() != nullptr; });

// map: over whatever is there.
const DriverStep map("map", [](const std::vector<std::string>&) {
    static PerWorld<Ref<UIAdventureMapContextSwitcher>> shown;
    if (!shown) {
        GameObject* made = UILoader::Instantiate("ui/panel/UIAdventureMapContextSwitcher");
        if (!made) throw std::runtime_error("the map has no template");
        made->SetParent(&ViewLoader::Instance().CurrentView()->Object(), true);
        VantorHelper::SetLayer(*made, made->Parent()->Layer());
        shown = made->Get<UIAdventureMapContextSwitcher>();
    }
    shown->Show();
    return true;
});

}  // namespace
}  // namespace game
