/*
 * Runs the forge: it finds the tab group for a mode name, sets up the stage with whoever works
 * there, moves the camera, and passes one thing on from mode to mode. OnStartup takes the mode out
 * of the ForgeViewParam and OnCleanup puts the open one back, so the param carries what has to
 * outlive a visit. The thing in hand travels as prevContextEquipId, which TakeTarget reads and
 * empties. ChooseThing sets isChoosing, which makes the shelf "CommonEquip" the target context,
 * and WorkOn clears it again. The stage arrives by callback; until then cameraPlace is empty and
 * the camera is left alone.
 */
#include "screens/item/ForgeView.h"

#include <algorithm>

#include "account/economy/AccountChanges.h"
#include "account/hero/ActorDescTool.h"
#include "account/item/ItemDescTool.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/RozoAndPetUtil.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/Keeper.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/scene/SceneCamera.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "screens/item/ForgeViewContextCommonEquip.h"
#include "screens/item/UIForgeScenePopup.h"
#include "screens/item/UIItemBuffOpConfirmPopup.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/item/UIForgeQuickMenuPopup.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "ui/AskPlayer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/TabRow.h"
#include "ui/UINpcSpeech.h"
#include "ui/ViewLoader.h"

namespace game {

using Group = ForgeView::TabMenuType;

RECORD_ENUM_NAMED(ForgeView::TabMenuType, "TabMenuType", None, EquipCraft, EquipEnchant, RuneCraft, RuneEnchant, ElStoneEnchant, PetEnchant,
                  ElStoneMix, PetMix)
RECORD_IN(ForgeView, TabConfig, tabMenuType, tab)
MEMBERS(ForgeView, tabConfigs, switcherByTabMenu, labelNpcName, npcSpeech, npcSpeechRoot)
METHODS(ForgeView, ChangeBench)
MEMBERS(ForgeViewContext)
METHODS(ForgeViewContext, OnChangeBtn)

namespace {

bool IsAtPetsBench(Group group) { return group == Group::PetEnchant || group == Group::PetMix; }
// Leans on the order of the enum: the span from RuneCraft to ElStoneMix also holds PetEnchant,
// which is why the pets' bench is taken out again. A new group put inside that span becomes the
// astrologer's.
bool IsAtAstrologer(Group group) { return group >= Group::RuneCraft && group <= Group::ElStoneMix && !IsAtPetsBench(group); }

/// What whoever works here does while nobody asks.
AnimationStateType WayToWait(Group group) {
    return IsAtPetsBench(group) || IsAtAstrologer(group) ? AnimationStateType::Stay1 : AnimationStateType::Action1;
}

ScreenTitle Title(const ScreenState& state) {
    const auto group = Group(state.tab);
    // The rune groups are the astrologer's too, so they have to be tested before IsAtAstrologer;
    // the other way round they would get his general title.
    return IsAtPetsBench(group)                                       ? "code.uitopbar.62"
           : group == Group::RuneCraft || group == Group::RuneEnchant ? "code.uitopbar.50"
           : IsAtAstrologer(group)                                    ? "code.uitopbar.61"
                                                                      : "code.uitopbar.49";
}
ScreenMusic Music(const ScreenState& state) {
    const auto group = Group(state.tab);
    return IsAtPetsBench(group)    ? SoundCategory::ForgeViewRozo
           : IsAtAstrologer(group) ? SoundCategory::ForgeViewAstrologer
                                   : SoundCategory::ForgeViewSmith;
}

const Screen<ForgeView> screen({.title = Title, .music = Music, .keepsLines = true});

}  // namespace

Group ForgeView::GetTabMenuTypeByContextName(const String& name) {
    // Names are compared whole, so "Upgrade" belongs to EquipEnchant and "RuneUpgrade" to
    // RuneEnchant. A new mode for strengthening, runes, stones or pets needs its name here.
    static const struct {
        Group group;
        std::vector<const char*> modes;
    } groups[] = {
        {Group::EquipEnchant, {"Enchant", "Upgrade", "Awakening", "OpChange", "PotenEnchant"}},
        {Group::RuneCraft, {"RuneCraft", "RuneDisassemble"}},
        {Group::RuneEnchant, {"RuneEnchant", "RuneUpgrade", "RuneAwakening", "RuneOpChange", "RunePotenEnchant"}},
        {Group::ElStoneEnchant, {"ElStoneEnchant"}},
        {Group::PetEnchant, {"PetEnchant"}},
        {Group::ElStoneMix, {"ElStoneMix"}},
        {Group::PetMix, {"PetMix"}},
    };
    for (const auto& group : groups)
        if (std::ranges::any_of(group.modes, [&](const char* mode) { return name == mode; })) return group.group;
    // Whatever the table doesn't know counts as making equipment: "Exclusive", the default of
    // OnStartup, and "NormalWeapon", which ChangeBench asks for, both end here.
    return Group::EquipCraft;
}

// ---- coming and going ----

void ForgeView::ResetPrivateVariables() {
    _curTabMenuType = Group::None;
    isChoosing = false;
    focus = 0;
    cameraPlace.reset();
    otherBench = nullptr;
}

void ForgeView::OnStartup() {
    ForgeViewParam& param = *Param();
    String mode = std::exchange(param.startupMode, Empty);
    if (mode.empty()) mode = "Exclusive";
    HideNpcSpeech();
    const Group group = GetTabMenuTypeByContextName(mode);
    // A group that the caller names outright wins over the one found from the mode. Both wishes
    // are taken out of the param, so they hold for this one start.
    const auto wanted = Group(std::exchange(param.startupTabMenuType, 0));
    _curTabMenuType = wanted == Group::None ? group : wanted;
    SetupViewBackground(group);
    Switch(switcherByTabMenu, FormatValue(_curTabMenuType).Text(""));
    if (UITabString* tab = FindCurTab()) tab->Init(mode);
    AccountChanges::Instance().Told.Add(this, [this](uint32_t parts) {
        // Skipped only when Seen is the sole part that changed; together with another part the
        // value differs, and the open mode is told.
        if (parts == uint32_t(AccountPart::Seen)) return;
        if (auto* open = GetCurrentViewContext<ForgeViewContext>()) open->OnAccountChanged();
    });
    UIItemBuffOpConfirmPopup::SettleAll();
}

void ForgeView::OnCleanup() {
    // The listener holds a bare pointer to this view, so it has to go before the view does.
    AccountChanges::Instance().Told.RemoveAllOf(this);
    // The next start with the same param opens the tab that was open last.
    Param()->startupMode = OpenMode();
    // Set only when the player changes benches. The thing being strengthened waits in
    // strengthenedId while he makes something: leaving strengthening with thing A puts A into the
    // new param's strengthenedId, and leaving EquipCraft again moves A to prevContextEquipId,
    // where the shelf or a mode picks it up.
    if (const Ptr<ForgeViewParam> next = std::exchange(otherBench, nullptr)) {
        if (_curTabMenuType == Group::EquipCraft) next->prevContextEquipId = Param()->strengthenedId;
        else next->strengthenedId = Param()->prevContextEquipId;
    }
    // The move has to stop before the camera is put back, or it would go on pulling the camera
    // away from its own place.
    GetWorld().GetTweens().Cancel(cameraMove);
    if (SceneCamera* camera = cameraPlace ? StageCamera() : nullptr) camera->Object().SetLocalPosition(*cameraPlace);  // stages are kept
    ViewBackgroundManager::Leave();
}

void ForgeView::OnContextEntered(ViewContext& context) {
    auto* mode = dynamic_cast<ForgeViewContext*>(&context);
    // The wish is emptied even if the context is no forge mode, so it is answered at most once.
    // ShowPlacesOf sets it again when the player leaves through its popup, and then the popup
    // opens anew on his return.
    if (const int32_t sought = std::exchange(Param()->startupMatType, 0); sought != 0 && mode) mode->ShowPlacesOf(sought);
}

void ForgeView::ChangeBench() {
    const auto param = std::make_shared<ForgeViewParam>();
    // These names decide the group through GetTabMenuTypeByContextName: "Enchant" gives
    // EquipEnchant, "NormalWeapon" falls through to EquipCraft. From any group but EquipCraft the
    // way leads to making.
    param->startupMode = _curTabMenuType == Group::EquipCraft ? "Enchant" : "NormalWeapon";
    // Has to be set before the view changes, because OnCleanup fills the new param through it.
    otherBench = param;
    ViewLoader::Instance().ChangeCurrent(ViewType::ForgeView, param, Unasked());
}

UITabString* ForgeView::FindCurTab() const {
    for (const auto& config : tabConfigs)
        if (config && config->tabMenuType == _curTabMenuType) return config->tab.Get();
    return nullptr;
}
String ForgeView::OpenMode() const {
    const UITabString* tab = FindCurTab();
    return tab ? tab->Source() : String(Empty);
}
String ForgeView::GetTargetViewContextName() const { return isChoosing ? String("CommonEquip") : OpenMode(); }

/// From what is being made the way back leads to the recipes, unless the player came for that one thing from his bag or a hero. Whoever
/// only looked whether there is another thing goes on with the one he had.
void ForgeView::CheckWhenBack(Func<void(bool)> callback) {
    // GoOnAsBefore doesn't just answer: when it returns true it has already sent the view back to
    // work on the earlier thing, so the forge must stay open.
    if (auto* shelf = GetCurrentViewContext<ForgeViewContextCommonEquip>(); shelf && shelf->GoOnAsBefore()) return callback(false);
    bool cameForOneThing = false;
    ViewLoader::Instance().TraverseStackFromTopToBottom([&cameForOneThing](game::ViewType type, const Ptr<ViewParam>&) {
        // Overwritten at each view that is visited, so the last one visited decides.
        cameForOneThing = type == game::ViewType::BagView || type == game::ViewType::HeroView;
        return type == game::ViewType::ForgeView;
    });
    auto* mode = GetCurrentViewContext<ForgeViewContext>();
    // True lets the player leave. ChangeSelectMode acts as well as answers, so it stands last and
    // is reached only if leaving isn't settled yet; when it has gone back to the recipes, the
    // forge stays.
    callback((cameForOneThing && !Param()->hasSeenRecipes) || !mode || !mode->ChangeSelectMode());
}

// ---- whoever works here ----

void ForgeView::SetupViewBackground(Group group) {
    const char* stage = IsAtPetsBench(group) ? "ForgePet" : IsAtAstrologer(group) ? "Gotcha" : "Forge";
    // The stage may be ready only after the forge has been left, so the callback holds a Ref and
    // gives up when the view is gone.
    ViewBackgroundManager::Instance().ChangeBackground(stage, [view = Ref<ForgeView>(this), group] {
        if (!view) return;
        ViewBackgroundManager& background = ViewBackgroundManager::Instance();
        const auto place = [&background](int32_t spot, const Ptr<ActorSchema>& who, bool appears) {
            return background.CreateActor(spot, who, appears, TeamFlagType::None, int32_t(EquipPresetIdx::Default));
        };
        const auto somebody = [](int32_t race) {
            const auto schema = std::make_shared<ActorSchema>();
            schema->race = race;
            return schema;
        };
        if (IsAtPetsBench(group)) {
            place(2, RozoAndPetUtil::CreateRozoActorSchema(), false);
            place(3, RozoAndPetUtil::CreatePetActorSchema(), false);
        } else if (IsAtAstrologer(group)) {
            // Has to agree with AstrologersCamera in StageCamera; otherwise Focus would move a
            // camera that is switched off.
            constexpr int32_t ForgeCamera = 3;
            place(1, somebody(Keeper::Orrela), false);
            // Goes on until GetCamera finds no more, and leaves only the forge's own camera
            // active.
            for (int32_t i = 0; SceneCamera* camera = background.GetCamera(i); ++i) camera->Object().SetActive(i == ForgeCamera);
        } else if (Character* smith = place(0, somebody(Keeper::Rivetta), true)) {
            smith->AnimationSystem().ChangeState(WayToWait(group));
        }
        if (SceneCamera* camera = view->StageCamera()) {
            // The camera's own place is noted before the offset is added, since Focus and
            // OnCleanup both count from it. An offset asked for earlier is made up for here: a
            // camera whose own x is 5 stands at 2.4 if Focus(-2.6) came before the stage.
            view->cameraPlace = camera->Object().LocalPosition();
            camera->Object().SetLocalPosition(*view->cameraPlace + Vec3{view->focus, 0, 0});
        }
        // Comes last, so that the mode finds the actors placed and the camera standing where it
        // should.
        if (auto* mode = view->GetCurrentViewContext<ForgeViewContext>()) mode->OnViewBackgroundChanged();
    });
}

void ForgeView::ShowNpcSpeech(const String& msg) {
    Show(npcSpeechRoot, true);
    const List<Ref<Character>>* actors = ViewBackgroundManager::Instance().GetActors();
    // Without somebody in the first place the name stays as it was, but the speech is still shown.
    if (labelNpcName && actors && !actors->empty() && (*actors)[0])
        labelNpcName->SetText(ActorDescTool::GetActorName((*actors)[0]->Parameter().Schema()->race));
    if (npcSpeech) npcSpeech->Begin(msg);
}
void ForgeView::HideNpcSpeech() { Show(npcSpeechRoot, false); }

// ---- the camera ----

SceneCamera* ForgeView::StageCamera() const {
    constexpr int AstrologersCamera = 3;
    return ViewBackgroundManager::Instance().GetCamera(IsAtAstrologer(_curTabMenuType) ? AstrologersCamera : 0);
}

void ForgeView::Focus(float offset, Func<void()> callback) {
    // Noted even when there is no camera yet, because SetupViewBackground adds it once the stage
    // stands.
    focus = offset;
    SceneCamera* camera = cameraPlace ? StageCamera() : nullptr;
    if (!camera) {  // the stage is still being set up, and will stand right
        if (callback) callback();
        return;
    }
    Tweens& tweens = GetWorld().GetTweens();
    tweens.Cancel(cameraMove);
    // Reckoned from the camera's own place and not from where it is now, so offsets don't add up:
    // from -1.4 to -2.6 it moves 1.2 and not 2.6.
    const Vec3 place = *cameraPlace + Vec3{offset, 0, 0};
    // Offsets change only x, so x alone tells whether the camera is there already. Then the
    // callback comes at once, before Focus returns; callers can't count on a delay.
    if (camera->Object().LocalPosition().x == place.x) {
        if (callback) callback();
        return;
    }
    cameraMove = tweens.Move(camera->Object(), place, {.seconds = 0.45f, .ease = Ease::InOutCubic, .done = [view = Ref(this), callback] {
        if (view && callback) callback();
    }});
}

// ---- work ----

ForgeView::Worker ForgeView::StartWork() {
    const List<Ref<Character>>* actors = ViewBackgroundManager::Instance().GetActors();
    if (actors && !actors->empty() && (*actors)[0])
        (*actors)[0]->AnimationSystem().ChangeState(IsAtPetsBench(_curTabMenuType) ? AnimationStateType::Action1
                                                                                   : AnimationStateType::Action4);
    // Has to be kept before the next line, which overwrites focus. Work begun beside a list at
    // -1.4 goes to -2.6, and EndWork returns to -1.4. A second StartWork without EndWork between
    // them would keep -2.6 instead.
    focusBeforeWork = focus;
    BackgroundCameraFocusCenter();
    if (IsAtPetsBench(_curTabMenuType)) return {{0.8f, 1.4f}, {1, 0.8f, 0.4f}};
    if (IsAtAstrologer(_curTabMenuType)) return {{1.5f}, {0.2f, 1.3f, 0.5f}};
    return {{0.9f, 1.7f, 2.43f}, {-0.08f, 1, 1.2f}};
}
void ForgeView::EndWork() {
    const List<Ref<Character>>* actors = ViewBackgroundManager::Instance().GetActors();
    if (actors && !actors->empty() && (*actors)[0]) (*actors)[0]->AnimationSystem().ChangeState(WayToWait(_curTabMenuType));
    Focus(focusBeforeWork, nullptr);
}

// ---- one thing through all tabs ----

using Menu = UIForgeQuickMenuPopup;

static bool CanRise(const ItemSchema& item) {
    return ItemRows().CanUpgradeItem(item.type, item.rarity, item.level) == ItemBalanceData::CanUpgradeItemResult::Ok;
}
// A thing that has been awakened before counts without a twin. Otherwise there must be another of
// the same type that nobody wears; the ids are compared so that the thing isn't taken for its own
// twin.
static bool HasTwin(const ItemSchema& item) {
    return item.awkLevel > 0 || std::ranges::any_of(Team().items, [&item](const auto& other) {
        return other->type == item.type && other->_id != item._id && !other->IsEquipped();
    });
}

/// Where things grow, and which of them. Runes have tabs of their own, with "Rune" before the name. Whoever comes for the first time finds
/// one bench; the others come with the company's level (rows of UnlockBalanceData), or with a thing that needs them sooner.
static const struct {
    // The order of the rows matters: WorkOn falls back on the first that suits, so "Enchant" is
    // preferred to the others.
    const char* name;
    bool (*suits)(const ItemSchema&);
    int32_t unlock;
    // May be null; then the unlock alone decides. Otherwise it shows the tab early: a thing with
    // awkLevel 1 has "Awakening" even before 32620 is unlocked.
    bool (*needsIt)(const ItemSchema&);
} growth[] = {{"Enchant", Menu::IsEnchantAvalilable, 0, nullptr},
              {"Upgrade", Menu::IsUpgradeAvailable, 32610, CanRise},
              {"Awakening", Menu::IsAwakeningAvailable, 32620, HasTwin},
              {"PotenEnchant", Menu::IsPotentialEnchantAvailable, 32630, nullptr},
              {"OpChange", Menu::IsOpChangeAvailable, 32640, nullptr}};

bool ForgeView::HasWorkFor(const ItemSchema& item) const {
    const int32_t type = item.type;
    // Only the strengthening groups come out of this, so in the groups for making and mixing the
    // answer is always false.
    const Group group = ItemTypeUtil::IsRune(type)      ? Group::RuneEnchant
                        : ItemTypeUtil::IsElStone(type) ? Group::ElStoneEnchant
                        : ItemTypeUtil::IsPet(type)     ? Group::PetEnchant
                                                        : Group::EquipEnchant;
    // Unlocks aren't asked here. A thing is accepted for a mode that is still locked, and
    // RefreshTabMenuActives keeps such a tab visible while it is open.
    return ItemTypeUtil::IsEquipment(type) && group == _curTabMenuType &&
           std::ranges::any_of(growth, [&item](const auto& mode) { return mode.suits(item); });
}

void ForgeView::ChooseThing() {
    isChoosing = true;
    if (UITabString* tab = FindCurTab()) tab->Object().SetActive(false);
}
void ForgeView::WorkOn(const ItemSchema& item) {
    isChoosing = false;
    UITabString* tab = FindCurTab();
    if (!tab) return;
    tab->Object().SetActive(true);
    // The prefix is kept so that the tab stays within its family. With "RuneAwakening" open, the
    // row "Awakening" is found; if it doesn't suit the rune but "Enchant" does, "RuneEnchant"
    // opens.
    const String open = tab->Source(), kind = open.View().starts_with("Rune") ? "Rune" : "";
    const auto* mode = std::ranges::find_if(growth, [&](const auto& one) { return open == kind + one.name; });
    // "ElStoneEnchant" and "PetEnchant" match no row, so their tabs stay as they are.
    if (mode == std::end(growth) || mode->suits(item)) return;
    // The thing must suit at least one row, for the result is used without a test against the end;
    // HasWorkFor tells whether it does.
    tab->SetSource(kind + std::ranges::find_if(growth, [&item](const auto& one) { return one.suits(item); })->name);
}

void ForgeView::RefreshTabMenuActives(const ItemSchema& item) {
    UITabString* tab = FindCurTab();
    if (!tab) return;
    for (const auto& mode : growth) {
        const bool isOfUse = UnlockDescTool::IsUnlocked(mode.unlock) || (mode.needsIt && mode.needsIt(item));
        // A tab row needn't know both names; those it has no config for are passed over.
        for (const char* kind : {"", "Rune"}) {
            const String name = String(kind) + mode.name;
            if (const auto* config = tab->GetTabConfigBySource(name); config && config->gameObject)
                config->gameObject->SetActive(mode.suits(item) && (isOfUse || tab->Source() == name));
        }
    }
    CloseRanks(tab->Object());
}

void ForgeViewContext::ShowWork(const Ptr<ItemSchema>& item, UISoundType sound, Func<void()> result, const GameResources& costs) {
    // Here, as in the callback, `result` is dropped and not put off, so nothing that must happen
    // in any case belongs in it.
    if (!Object().IsActive()) return;
    UIForgeScenePopup::Play(*View(), item, sound, [mode = Ref(this), result] {
        if (mode && mode->Object().IsActive()) result();
    }, costs);
}

void ForgeViewContext::ShowPlacesOf(int32_t itemType) {
    // The callback holds the param and not the mode, because the param is all that it writes to.
    // Closing the popup without leaving sets 0, so nothing opens on the next entry.
    UIGameResourceLocationInfoPopup::ShowItem(itemType,
                                              [param = Param(), itemType](bool leaves) { param->startupMatType = leaves ? itemType : 0; });
}

GameResources ForgeViewContext::AsCosts(const List<Ptr<ItemSchema>>& things) {
    GameResources costs = Empty;
    // One cost for each thing, without adding up equal ones; nulls are left out.
    for (const auto& thing : things)
        if (thing) costs.push_back(GameResourceDataUtil::MakeItemCost(thing));
    return costs;
}

void ForgeViewContext::AskAboutDear(const char* question, const List<Ptr<ItemSchema>>& dear, Func<void()> goOn) {
    if (dear.empty()) return goOn();
    // With three dear things the question names the first and says 2; with a single one it says 0.
    AskPlayer(*this, Localizer::LTFormat(question, ItemDescTool::GetItemName(dear[0]->type), int32_t(dear.size()) - 1), std::move(goOn));
}
Ptr<ItemSchema> ForgeViewContext::TakeTarget(String& startupId) {
    // A reference, so that emptying it below changes the param itself.
    String& previous = Param()->prevContextEquipId;
    const String id = previous != NilId ? previous : startupId;
    // Both are emptied, also the one that wasn't used: with A from the tab before and B from the
    // start, A is taken and B is forgotten. Otherwise B would come back at the next entry.
    previous = startupId = NilId;
    return id == NilId ? nullptr : Team().FindItemById(id);
}

}  // namespace game
