/*
 * Shows the house last looked at behind the tabs, and the chosen squad before it. Param carries
 * the tab and the selections for the way back; ShowManor writes the house there and the squad to
 * _squadIdx, and PlaceFigures draws from both. Since the background may arrive later than the
 * view, PlaceFigures is also called when it is ready.
 */
#include "screens/manor/ManorDefenseView.h"

#include "account/modes/ManorDefenseDescTool.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/ManorRecords.h"
#include "data/TeamRecords.h"
#include "screens/menu/UITopBar.h"
#include "screens/parts/notifier/NotifierManager.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "ui/Screen.h"
#include "ui/UINpcSpeech.h"

namespace game {

MEMBERS(ManorDefenseView, tabMenu, npcSpeech)
MEMBERS(ManorDefenseViewContext)

namespace {

const Screen<ManorDefenseView> screen({.title = [](const ScreenState& state) -> ScreenTitle {  // the house that is looked at
                                           const auto* param = state.Param<ManorDefenseViewParam>();
                                           if (!param || param->manorType < 0) return "code.uitopbar.44";
                                           return ManorDefenseDescTool::BuildManorName(param->manorType);
                                       }, .music = SoundCategory::ManorDefenseView, .hasPurses = false});

/// The place of each manor, by its scene. The dark comes at night; in its battles one has to see more.
const char* PlaceOf(int32_t manorType) {
    const ManorData* manor = ManorDefenseRows().FindManor(manorType);
    const String level = manor ? manor->levelName : String("");
    // A manor that isn't found, or whose level is neither of these two, gets the yard.
    return level == "Manor_Wood" ? "manor-wood-night" : level == "Manor_Mill" ? "manor-mill-night" : "manor-yard-night";
}

}  // namespace

void ManorDefenseView::OnStartup() {
    _squadIdx = -1;
    ViewBackgroundManager::Instance().ChangeBackground("ManorDefense", [self = Ref<ManorDefenseView>(this)] {
        // The view may be gone, or no longer started, by the time the background is there.
        if (self && self->IsStarted()) self->PlaceFigures();
    });
    if (tabMenu) tabMenu->Init(Param()->startupMode);
    NotifierManager::Instance().InvalidateAll();
}
void ManorDefenseView::OnCleanup() {
    if (tabMenu) Param()->startupMode = tabMenu->Source();
    ViewBackgroundManager::Leave();
}

void ManorDefenseView::OnContextEntered(ViewContext& context) {
    const String& name = context.GetName();
    const char* words = name == "ManorList"       ? "code.manordefenseview.1"
                        : name == "MercenaryList" ? "code.manordefenseview.2"
                                                  : "code.manordefenseview.3";
    if (npcSpeech) npcSpeech->Begin(Localizer::LT(words));
    // A selection is kept while its tab is open, and for the way back to it.
    if (name != "ManorList") Param()->manorType = Param()->degree = Param()->squadSubIdx = -1;
    if (name != "MercenaryList") Param()->mercenaryType = Param()->materialType = -1, Param()->showUpgradePopup = false;
    if (name != "TowerList") Param()->towerType = -1;
    // The list of manors calls ShowManor itself when a squad is selected; on the other tabs nobody
    // stands before the house.
    if (name != "ManorList") ShowManor(ManorType(), -1);
}

void ManorDefenseView::ShowManor(int32_t manorType, int32_t squadIdx) {
    Param()->lastManorType = manorType;
    _squadIdx = squadIdx;
    PlaceFigures();
    // The title is made from Param, so the bar has to read it again.
    if (UITopBarManager::HasInstance() && UITopBarManager::Instance().TopBar()) UITopBarManager::Instance().TopBar()->RefreshCurrent();
}

void ManorDefenseView::PlaceFigures() {
    ViewBackgroundManager& behind = ViewBackgroundManager::Instance();
    ViewBackground* stage = behind.IsChanging() ? nullptr : behind.Current();
    // While the background changes there is no stage to draw on; the callback from OnStartup makes
    // up for it.
    if (!stage) return;
    stage->ShowPlace(PlaceOf(ManorType()));
    stage->ClearActors();
    const Ptr<SquadSchema> squad = _squadIdx < 0 ? nullptr : Team().GetSquad(_squadIdx);
    // Counts figures, not slots: heroes in the first and third slot stand at 0 and 1. One who
    // isn't found leaves no gap either.
    int32_t place = 0;
    for (const auto& slot : squad ? squad->slots : List<Ptr<SquadSlotSchema>>(Empty))
        if (const Ptr<ActorSchema> hero = slot ? Team().FindActor(slot->actorId) : nullptr)
            stage->CreateActor(place++, hero, false, TeamFlagType::None, 0);
}

}  // namespace game
