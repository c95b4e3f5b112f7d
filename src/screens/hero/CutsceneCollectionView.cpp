/*
 * Lists the cutscenes by chapter and plays the one that is chosen. OnStartup fills the chapters
 * and selects one, that selection fills the scenes with their locks, and an unlocked scene is
 * handed to the battle view. Chapter and order are written back to the view's parameter, so that
 * the player returns to the place he left.
 */
#include "screens/hero/CutsceneCollectionView.h"

#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/QuestManager.h"
#include "account/team/Session.h"
#include "battle/show/scene/CutsceneEvent.h"
#include "data/AdventureRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SceneTables.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "text/CutsceneDescTool.h"
#include "text/Localizer.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UICutsceneChapterListElem, labelOrder, labelName)
MEMBERS(UICutsceneChapterList)
MEMBERS(UICutsceneListElem, texBanner, labelTitle, switcherIsUnlocked)
MEMBERS(UICutsceneList)
MEMBERS(CutsceneCollectionView, listCutsceneChapter, listCutscene)
METHODS(CutsceneCollectionView, OnSelectedCutsceneChapter, OnSelectedCutscene)

namespace {
const Screen<CutsceneCollectionView> screen({.title = "code.uitopbar.12", .music = SoundCategory::CollectionView});
}

void UICutsceneChapterListElem::OnRefresh() {
    if (!Source()) return;
    if (labelOrder) labelOrder->SetText(Localizer::LT(Format("CutsceneChapterOrder_{0}", Source()->chapter).View()));
    if (labelName) labelName->SetText(CutsceneDescTool::GetCutsceneChapterName(Source()->chapter));
}

void UICutsceneListElem::OnRefresh() {
    if (!Source()) return;
    if (texBanner)
        texBanner->SetPicture(CutsceneCollectionDataTable::Instance().GetCutsceneBannerTexture(Source()->chapter, Source()->order));
    if (labelTitle) labelTitle->SetText(CutsceneDescTool::GetCutsceneTitle(Source()->chapter, Source()->order));
    if (switcherIsUnlocked) switcherIsUnlocked->Switch(Source()->isUnlocked);
}

void CutsceneCollectionView::OnStartup() {
    if (!listCutsceneChapter) return;
    List<Ptr<UICutsceneChapterInfoSource>> chapters = Empty;
    // Here x is the chapter and y the order within it. Only the last chapter is compared, so the
    // table must give each chapter's scenes together: 1, 1, 2 makes two entries, but 1, 2, 1 would
    // make three.
    for (const Tuple2& scene : CutsceneCollectionDataTable::Instance().GetAllStableCutsceneOrders())
        if (chapters.empty() || chapters.back()->chapter != scene.x)
            chapters.push_back(std::make_shared<UICutsceneChapterInfoSource>(UICutsceneChapterInfoSource{scene.x}));
    listCutsceneChapter->SetSourceList(chapters).Renew();
    if (chapters.empty()) return;
    const int32_t wanted = Param()->startupSelectedChapter;
    // A wish of -1 stands for none and opens the first chapter.
    const int32_t chapter = wanted == -1 ? chapters.front()->chapter : wanted;
    listCutsceneChapter->SelectAndFocus([chapter](const UICutsceneChapterListElem& elem) { return elem.Source()->chapter == chapter; });
}
// The banners are loaded through the table, which is shared and outlives this view, so it has to
// be told to let them go.
void CutsceneCollectionView::OnCleanup() { CutsceneCollectionDataTable::Instance().UnloadCutsceneBannerTexture(); }

void CutsceneCollectionView::OnSelectedCutsceneChapter(UICutsceneChapterListElem& elem) {
    if (!listCutscene || !elem.Source()) return;
    Param()->startupSelectedChapter = elem.Source()->chapter;  // whoever comes back finds it open
    List<Ptr<UICutsceneInfoSource>> scenes = Empty;
    for (const Tuple2& scene : CutsceneCollectionDataTable::Instance().GetAllStableCutsceneOrders())
        if (scene.x == elem.Source()->chapter)
            scenes.push_back(
                std::make_shared<UICutsceneInfoSource>(UICutsceneInfoSource{scene.x, scene.y, IsUnlockedCutscene(scene.x, scene.y)}));
    listCutscene->SetSourceList(scenes).Renew();
    // Taken out as it is read, so that the scene is focused once after the return and not again
    // when another chapter is opened.
    if (const int32_t order = std::exchange(Param()->startupFocusedOrder, -1); order != -1)
        listCutscene->Focus([order](const UICutsceneListElem& scene) { return scene.Source()->order == order; });
}

bool CutsceneCollectionView::IsUnlockedCutscene(int32_t chapter, int32_t order) {
    const CutsceneCollectionData* row = CutsceneCollectionDataTable::Instance().GetCutsceneData(chapter, order);
    const TeamSchema& team = Team();
    if (row && row->unlockType == CutsceneUnlockType::PointClear) {
        // Without adventure data, or without the point itself, the scene stays locked.
        const Ptr<WorldPointSchema> point = team.adventure ? team.adventure->GetWorldPoint(row->pointUid) : nullptr;
        return point && point->GetRank(0) > 0;
    }
    // A scene without a row, or with a condition other than these two, is open to everyone.
    if (!row || row->unlockType != CutsceneUnlockType::QuestClear) return true;
    const Quest* quest =
        AdventureMainSystem::HasInstance() ? AdventureMainSystem::Instance().QuestManager().GetQuestByName(row->questName.View()) : nullptr;
    // Two cases end here: no quest, or no adventure system to ask, gives locked; a completed quest
    // gives unlocked. Only a quest that is found and not completed goes on.
    if (!quest || quest->GetState() == QuestStateType::Completed) return quest != nullptr;
    const SpecialQuestManager* inn = SpecialQuestManager::Instance();  // a hero's story that is told anew
    const Ptr<SpecialQuestPackSchema> told = inn ? inn->GetQuestPackSchema(inn->GetStoryQuestPackTypeByQuest(quest)) : nullptr;
    // The quest itself may be unfinished at present; one earlier completion of its pack is enough.
    return told && told->completedCnt > 0;
}

void CutsceneCollectionView::OnSelectedCutscene(UICutsceneListElem& elem) {
    if (!elem.Source()) return;
    if (!elem.Source()->isUnlocked) return UIAlert::Refuse("code.cutscenecollectionview.1");
    const CutsceneCollectionData* row =
        CutsceneCollectionDataTable::Instance().GetCutsceneData(elem.Source()->chapter, elem.Source()->order);
    // A row without the cutscene's or the level's name cannot be played, and the press does
    // nothing.
    if (!row || row->cutsceneName.empty() || row->levelName.empty()) return;
    // Set before the other view is pushed, for OnSelectedCutsceneChapter to focus on the way back.
    Param()->startupFocusedOrder = elem.Source()->order;
    PlayCutscene(row->cutsceneName, row->levelName);
}
void CutsceneCollectionView::PlayCutscene(const String& cutsceneName, const String& sceneName) {
    ViewLoader::Instance().Push(game::ViewType::BattleView, CutsceneOnly::MakeParam(cutsceneName, sceneName), Unasked());
}

}  // namespace game
