/*
 * Keeps the battle scene in use after the fight: it sets the actors up again, lets the player lead
 * his own heroes and talk, and offers another try at a lost raid. OnStartup takes hold of the
 * arena service and listens for revived and vanished actors; OnUpdate then rebuilds the heroes
 * when something has changed. OnCleanup undoes this and shuts the service down. The static
 * questions about company, lost card and free places read the current arena service through Line()
 * and not the held `line`, so they work without an instance of the screen.
 */
#include "screens/raid/RaidFinaleView.h"

#include <algorithm>

#include "account/team/Session.h"
#include "arena/battle/ActorNotices.h"
#include "arena/battle/ArenaLink.h"
#include "arena/battle/YardStage.h"
#include "arena/chat/Chat.h"
#include "arena/net/NetworkService.h"
#include "arena/net/RoomRights.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/camera/ColorCorrectionEffect.h"
#include "battle/show/hud/ActorHud.h"
#include "battle/show/panel/UIBattleSubUi.h"
#include "battle/show/screen/UIBattleHeroList.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "core/VantorHelper.h"
#include "data/ArenaGameRecords.h"
#include "data/ArenaRecords.h"
#include "data/GameType.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "screens/chat/UIChatNotification.h"
#include "screens/raid/ArenaUtil.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UILoader.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"
#include "ui/ViewSceneSelector.h"

namespace game {

MEMBERS(RaidFinaleView, heroList, latency, controller, switcherCanTryAgain)
METHODS(RaidFinaleView, Exit, TryAgain)

namespace {

const Screen<RaidFinaleView> screen({.scene = [](const ScreenState&) {
                                         return ViewSceneSelector::LoadedSceneNames();
                                     }, .bar = Bar::None, .glows = false, .keepsLines = true});

NS_Arena* Line() { return NetworkServiceManager::Find<NS_Arena>(); }

}  // namespace

void RaidFinaleView::OnStartup() {
    NS_Arena* arena = Line();
    if (latency) latency->Init({.name = "UIBattleNetworkLatency", .form = ArenaNet::AtArena});
    if (latency) latency->Object().SetActive(!arena || !arena->IsSolo());  // alone there is no way to measure
    BattleRandom::InitSeed(MersenneTwister::Range(1, 99999998));
    ColorCorrectionEffect::StopBlackAndWhite();
    if (CameraController* camera = CameraController::Instance()) {
        camera->ChangeType(CameraType::Game);
        camera->ForcedCameraTarget = nullptr;
    }
    ShowHeroes();
    AddTalk();
    Switch(switcherCanTryAgain, LostCard() != nullptr);
    // Everything above works without an arena service too. What follows needs one, and OnUpdate
    // leaves the screen when `line` is null.
    line = arena ? arena->shared_from_this() : nullptr;
    if (!arena) return;
    // Those who stay longest are sent home by their server.
    arena->DisconnectedEvent.Add(this, [](NetworkService&) { ViewLoader::Instance().BackToPrev(Unasked()); });
    // The notices only set a flag, so several of them between two updates cost one ShowHeroes, and
    // the actors aren't gone through in the middle of a notice.
    const auto notice = [this](const auto&) { haveChanged = true; };
    arena->GetResponse<ArenaNet::OnActorRevive>().Register(this, notice);
    arena->GetResponse<ArenaNet::OnActorDisappear>().Register(this, notice);
}

void RaidFinaleView::OnUpdate() {
    // Whoever has been to the market meanwhile, as Barro asked, finds nobody here any more.
    if (!line && !ViewLoader::Instance().IsLoading()) return ViewLoader::Instance().BackToPrev(Unasked());
    if (haveChanged) ShowHeroes();
    if (!ViewLoader::Instance().IsLoading()) UIChatNotification::TellMissed();  // said while he still read how it went
}
void RaidFinaleView::ShowHeroes() {
    // Cleared before the work, so that a notice coming in during it brings another round.
    haveChanged = false;
    // Without a service there is no team flag to ask for, and side 1 is taken.
    const std::vector<IActor*> heroes = Gather(Line() ? Line()->MyTeamFlag() : 1);
    if (heroList) heroList->Set(heroes);
    Lead(heroes);
}

/// Everybody stands there as before the last blow. Gives the heroes of one side, the player's own first.
std::vector<IActor*> RaidFinaleView::Gather(int32_t side) {
    std::vector<IActor*> heroes;
    for (const auto& actor : ActorManager::Instance().Actors()) {
        if (!actor) continue;
        actor->SetLayer(LayerActor);
        IActorHud::Find(*actor).Activate(false);  // whoever gets up now comes with one, the others without
        actor->RenderingSystem().SetTintColor(Color{1, 1, 1, 1});
        actor->AnimationSystem().SetNormalState(AnimationNormalState::Battle);
        if (!actor->IsDead()) actor->AnimationSystem().ChangeState(AnimationStateType::Stay1);  // whoever cheers doesn't walk
        // The own ones have celebrated elsewhere, and nobody else has seen it.
        ArenaLink* link = ArenaLink::Of(*actor);
        // The place is taken out of the link as it is read. Gather runs again after each revival
        // or disappearance, and a place left there would throw heroes back who have walked on
        // since.
        const auto place = link ? std::exchange(link->placeAtEnd, std::nullopt) : std::nullopt;
        if (place && ArenaLink::IsOwned(*actor)) actor->SetPosition(*place);
        if (actor->ActorType == ActorType::Hero && int32_t(actor->TeamFlag) == side) heroes.push_back(actor.Get());
    }
    const auto isFriend = [](const IActor* hero) { return hero->Parameter().TeamId() != Team()._id; };
    // False sorts before true, so the own team comes first, and NetId orders each part. With own
    // heroes 7 and 9 and another team's hero 3, the order is 7, 9, 3.
    std::ranges::sort(heroes, std::less(), [&](const IActor* hero) { return std::pair(isFriend(hero), hero->NetId); });
    return heroes;
}

/// The first of the player's own who still stands.
void RaidFinaleView::Lead(const std::vector<IActor*>& heroes) {
    Stage* stage = Stage::Instance();
    if (!stage) return;
    const std::shared_ptr<ActorGroup> group = ActorGroup::Create(true);
    // All living heroes the player owns join the group. The second argument is true only as long
    // as the group has no control actor, so the first one added gets the lead and later ones don't
    // take it away.
    for (IActor* hero : heroes)
        if (ArenaLink::Of(*hero) && ArenaLink::IsOwned(*hero) && !hero->IsDead()) group->Add(*hero, !group->ControlActor());
    const bool leads = group->ControlActor();
    // With nobody left to lead, the stage gets null and not an empty group.
    stage->SetControlGroup(leads ? group : nullptr);
    YardStage::Lead(*this, controller, leads);
    // This is the first hero of the sorted list, dead or alive, so the camera has a centre even
    // when the player leads nobody.
    if (CameraController* camera = CameraController::Instance(); camera && !heroes.empty()) camera->Center = heroes[0]->Position();
}

void RaidFinaleView::AddTalk() {
    for (const char* name : {"UIBattleQuickChat", "UIBattleQuickEmoticon"}) {
        GameObject* object = UILoader::Instantiate(name);
        if (!object) continue;
        object->SetParent(&Object(), true);
        // Kept even if no panel is found on it below, because OnCleanup destroys the objects
        // through this list.
        talk.emplace_back(object);
        for (const auto& component : object->Components())
            if (auto* panel = dynamic_cast<UIBattleSubUi*>(component.get())) panel->Init({.name = name});
    }
}

void RaidFinaleView::OnCleanup() {
    for (const auto& object : talk)
        if (object) object->Destroy();
    talk.clear();
    YardStage::Close(*this);
    SDK::Chat::LeaveFromRoomOfType(ChatRoomType::Custom);
    // The member is emptied first and the service lives on in `former`. The handlers have to go
    // before Shutdown: a disconnect raised by it would otherwise call BackToPrev for a screen that
    // is already being left.
    const auto former = std::exchange(line, nullptr);
    if (!former) return;
    former->DisconnectedEvent.RemoveAllOf(this);
    former->GetResponse<ArenaNet::OnActorRevive>().Unregister(this);
    former->GetResponse<ArenaNet::OnActorDisappear>().Unregister(this);
    NetworkServiceManager::Shutdown(*former);
}

// ---- once more ----

List<Ptr<Arena_GameEntryInfo>> RaidFinaleView::Others() {
    const Arena_GameInfo* game = Line() ? Line()->GameInfo() : nullptr;
    // Also serves as the empty range when there is no game. The loop then has no rounds, so the
    // list isn't changed while it is being walked.
    List<Ptr<Arena_GameEntryInfo>> others = Empty;
    for (const auto& entry : game ? game->entries : others)
        if (!entry->isBot && entry->id != Team()._id) others.push_back(entry);
    return others;
}
Ptr<RaidCardSchema> RaidFinaleView::LostCard() {
    const Arena_GameInfo* game = Line() ? Line()->GameInfo() : nullptr;
    // A bossKillTime above 0 means the boss fell, so there is nothing to repeat. The card looked
    // up below must also be neither done nor expired, which can change while the screen is open.
    if (!game || !GameType::IsRaid(game->type) || game->bossKillTime > 0) return nullptr;
    const Ptr<RaidCardSchema> card = Team().GetRaid()->FindCard(game->sourceId);
    return card && !card->done && card->expireTime > Now() ? card : nullptr;
}
/// A great boss can be called out again. Whoever still stands here isn't left behind.
bool RaidFinaleView::MayHuntAgain() {
    const Arena_GameInfo* game = Line() ? Line()->GameInfo() : nullptr;
    // Only the creator may do this, and only once none of the other players is connected any more.
    return game && GameType::IsWorldBoss(game->type) && game->creatorId == Team()._id && game->bossKillTime <= 0 && !HasCompany();
}
int32_t RaidFinaleView::PlacesLeftEmpty() {
    // Either condition implies that the service and its game info exist, so both can be
    // dereferenced here. A room filled beyond its rule counts as 0 free places, not as a negative
    // number.
    return (LostCard() || MayHuntAgain()) && Line()->Rule() ? std::max(0, RoomRights::FreePlaces(*Line()->GameInfo(), *Line()->Rule())) : 0;
}
void RaidFinaleView::TryAgain() { LostCard() ? SetOutAgain() : Exit(); }
void RaidFinaleView::SetOutAgain() {
    const Ptr<RaidCardSchema> card = LostCard();
    // A lost raid card goes before the hunt. With neither, or when the own entry isn't found,
    // nothing happens.
    const Arena_GameEntryInfo* own = !card && MayHuntAgain() ? Line()->FindEntry(Team()._id) : nullptr;
    if (own) return ArenaUtil::SetOut(Line()->GameType(), own->isHelper, Line()->IsSolo());
    if (!card) return;
    List<String> companions = Empty;
    // The ids are copied now, with the card and the solo flag, because the check answers later,
    // when the arena service may already be gone.
    for (const auto& other : Others()) companions.push_back(other->id);
    ArenaUtil::PreCheckCreateRaid(card->id, [card, companions, isSolo = Line()->IsSolo()](bool may) {
        if (may) ArenaUtil::SetOut(*card, isSolo, companions);
    });
}

// ---- home ----

bool RaidFinaleView::HasCompany() {
    // Those who have left stay in the entries, so the connection decides and not the length of the
    // list.
    return std::ranges::any_of(Others(), [](const auto& other) { return other->isConnecting; });
}
bool RaidFinaleView::HasReason() { return HasCompany() || LostCard(); }

void RaidFinaleView::CheckWhenBack(Func<void(bool)> answer) {
    UIMessagePopup::Show(Empty, Localizer::LT(HasCompany() ? "code.raidfinaleview.1" : "code.raidfinaleview.2"), Empty,
                         UIMessagePopup::OwnNo, [answer](UIPopupResult result) { answer(result == UIPopupResult::Yes); });
}
void RaidFinaleView::Exit() { ViewLoader::Instance().BackToPrev(); }

}  // namespace game
