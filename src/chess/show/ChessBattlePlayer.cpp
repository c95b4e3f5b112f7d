/*
 * Plays the log of a duel on the pieces. Each Advance first lets the world go on and hands its new
 * events to the builder, then runs the action root if playing, and last moves the bodies and
 * effects. The world therefore goes on even while the showing is stopped. _bodies and _stats are
 * parallel lists: a piece has the same index in both, so they must grow and shrink together.
 * Pieces spawned beforehand outlast a duel, while those the duel itself made go with it.
 */
#include "chess/show/ChessBattlePlayer.h"

#include <algorithm>

#include "battle/show/effect/EffectLoader.h"
#include "chess/net/ChessGame.h"
#include "chess/show/ChessAction.h"
#include "chess/show/ChessBattleScene.h"
#include "chess/show/ChessCameraController.h"
#include "chess/show/ChessHudRoot.h"
#include "data/tables/SoundTables.h"
#include "engine/base/Log.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "sound/SoundManager.h"

namespace game {

MEMBERS(ChessBattlePlayer)

ChessBattlePlayer::ChessBattlePlayer() = default;
// Defined here, where ChessAction.h is included: the header only declares the action classes, and
// unique_ptr needs the whole type to delete them.
ChessBattlePlayer::~ChessBattlePlayer() = default;

// Common effects and battle sounds are loaded ahead, before the first duel asks for them.
ChessBattlePlayer& ChessBattlePlayer::Create(engine::World& world) {
    for (const char* common :
         {"Effect/State/Effect_State_Down_02", "Effect/State/Effect_State_Taunt_01", "Effect/Skill/Common/Effect_Common_Heal_Strong",
          "Effect/Chess/Common/Effect_Chess_common_Sleep_01", "Effect/Chess/Common/Effect_Chess_common_Bomb_01",
          "Effect/Chess/Common/Effect_Chess_common_ContinuousDamage_01", "Effect/Chess/Common/Effect_Chess_common_resurrection_01"})
        EffectLoader::Preload(common, 1);
    for (const String& name : BattleSoundTable::Instance().GetClipsToPreload(true)) SoundManager::Instance().Load(name);
    return world.Create("~ChessBattlePlayer").Add<ChessBattlePlayer>();
}

void ChessBattlePlayer::OnDestroy() {
    while (!_bodies.empty()) DespawnBodyAt(_bodies.size() - 1);
    _fxManager.Clear();
    if (ChessHudRoot* hud = ChessHudRoot::Instance()) hud->Clear();
}

// ---- the duel ----

void ChessBattlePlayer::SetupWorld(std::unique_ptr<ChessBattleWorld> world, int32_t jumpEventIdx) {
    if (_world) ClearWorld();
    _world = std::move(world);
    _isPlaying = false;
    _actionRoot = std::make_unique<ChessActionRoot>(*this);
    _builder = std::make_unique<ChessActionBuilder>(*this, *_actionRoot);
    // The world may come with a log already; Advance builds only what is added later, so the
    // earlier events are built here.
    BuildFrom(0);
    _actionRoot->RunInit();
    if (jumpEventIdx > 0) {
        // No time passes in this run; the jump index says how far to go. Settle then puts the dead
        // and the effect lists right.
        _actionRoot->Run(0, jumpEventIdx);
        Settle();
    }
    const auto& events = _world->Events();
    // If the log already ends with a piece that must choose, the choice is asked for here.
    if (!events.empty() && events.back().type == ChessBattleEventType::SelectSkillPrepare) SelectSkillEvent(events.back().invokerId);
}

void ChessBattlePlayer::BuildFrom(int32_t eventIdx) { _builder->Build(_world->Events(), eventIdx); }

void ChessBattlePlayer::ClearWorld() {
    // The builder was made with a reference to the action root, so it goes first.
    _builder = nullptr;
    _actionRoot = nullptr;
    _world = nullptr;
    _isPlaying = false;
    ChessHudRoot* hud = ChessHudRoot::Instance();
    ChessCameraController* camera = ChessCameraController::Instance();
    // Backwards, because DespawnBodyAt erases from both lists and would shift the places still to
    // be visited.
    for (size_t i = _bodies.size(); i-- > 0;) {
        ChessActorBody& body = *_bodies[i];
        if (body.ExternalId() == ChessActorBody::NoExternalId) {
            DespawnBodyAt(i);
            continue;
        }
        if (camera) camera->RemoveTarget(body.Object());
        // The piece returns to the place of its order, and its row keeps who it is but loses the
        // numbers of the duel.
        ResetBodyTransform(body);
        body.Clear();
        _stats[i].ClearByClearWorld();
    }
    if (hud) hud->Clear();
    _fxManager.Clear();
}

int32_t ChessBattlePlayer::CurEventIdx() const { return _actionRoot ? _actionRoot->CurEventIdx() : -1; }
// Either nothing is left to show, which is a negative index, or the showing has reached the end of
// the log. Without a world it is false.
bool ChessBattlePlayer::IsUpToDate() const {
    const int32_t shown = CurEventIdx();
    return _world && (shown < 0 || shown == int32_t(_world->Events().size()));
}

// No winner is told while the showing runs, though the world may already know him.
int32_t ChessBattlePlayer::WinClientId() const { return _isPlaying || !_world ? -1 : WinnerOf(*_world); }
// Deaths are counted, not pieces: one that is revived and dies again counts twice. An id the world
// doesn't know is left out.
int32_t ChessBattlePlayer::KillCount() const {
    if (!_world) return 0;
    return int32_t(std::ranges::count_if(_world->Events(), [this](const ChessBattleEvent& event) {
        const ChessBattleActor* dead = event.type == ChessBattleEventType::Died ? _world->FindBattleActorById(event.targetId) : nullptr;
        return dead && dead->ClientId() != _myClientId;
    }));
}

void ChessBattlePlayer::Bow(int32_t clientId) {
    for (const auto& body : _bodies)
        if (body->ClientId() == clientId && body->Hp > 0) body->Bow();
}

void ChessBattlePlayer::OnUpdate() { Advance(GetWorld().Clock().delta); }

void ChessBattlePlayer::Advance(float dt) {
    auto result = ChessBattleWorld::AdvanceResult::Processing;
    if (_world && !_world->HasFailed()) {
        // The size before the step marks where the new events begin: with 10 before and 13 after,
        // the builder starts at index 10.
        const int32_t before = int32_t(_world->Events().size());
        try {
            result = _world->Advance();
        } catch (const std::exception& error) {
            LogError(std::string("this duel can't go on: ") + error.what());
        }
        // A failed world isn't advanced again, so the stop and the event come in the step where it
        // failed.
        if (_world->HasFailed()) {
            _isPlaying = false;
            FailedEvent();
        } else if (int32_t(_world->Events().size()) > before) {
            BuildFrom(before);
        }
    }
    // Asked anew, since a handler of FailedEvent may have cleared the world.
    if (_isPlaying && _actionRoot) {
        // The action root learns here that the world has finished its part.
        if (result == ChessBattleWorld::AdvanceResult::Done) _actionRoot->SetAdvanceDone();
        if (_actionRoot->Run(dt, ChessAction::NoJump)) {
            // Must come before the event: WinClientId gives -1 as long as _isPlaying is set.
            _isPlaying = false;
            BattleDoneEvent(WinClientId());
        }
    }
    // Pieces move on even when the duel is stopped, so they still breathe and turn. The size is
    // read anew each round, as something called from a body may add pieces.
    for (size_t i = 0; i < _bodies.size(); ++i) _bodies[i]->Advance(dt);
    _fxManager.Advance(dt);
}

// Goes by the Hp on the bodies, which is what has been shown, while SyncStats reads the world.
void ChessBattlePlayer::Settle() {
    ChessHudRoot* hud = ChessHudRoot::Instance();
    for (const auto& body : _bodies) {
        if (body->Hp < 1) body->SetToDieForcefully();
        else if (hud) hud->RefreshEffectList(*body);
    }
    SyncStats();
}

// ---- the pieces ----

ChessActorBody& ChessBattlePlayer::SpawnBody(int32_t externalId, int32_t clientId, int32_t order, int32_t race, int32_t level,
                                             ChessAttr attr, bool isLeader) {
    ChessActorBody& body = GetWorld().Create("Piece", &Object()).Add<ChessActorBody>();
    body.Init(_fxManager, externalId, clientId, order, race, attr);
    // Needs the model from Init, as it puts the figure into its standing pose.
    body.Clear();
    _bodies.emplace_back(&body);
    _stats.push_back({.externalId = externalId, .clientId = clientId, .race = race, .level = level, .attr = attr, .isLeader = isLeader});
    // The place depends on the client id and order that Init has stored. Without a scene the piece
    // stays where it is.
    ResetBodyTransform(body);
    return body;
}
void ChessBattlePlayer::ResetBodyTransform(ChessActorBody& body) const {
    const ChessBattleScene* scene = ChessBattleScene::Instance();
    if (!scene) return;
    const auto place = scene->GetBodyPosAndRot(body.ClientId(), body.Order());
    body.SetInitialPosAndRot(place.position, place.rotation);
}
// Takes the piece to its new place at once, without a walk; an unknown id is ignored.
void ChessBattlePlayer::ChangeBodyOrder(int32_t externalId, int32_t order) {
    ChessActorBody* body = FindBodyByExternalId(externalId);
    if (!body) return;
    body->ChangeOrder(order);
    ResetBodyTransform(*body);
}
void ChessBattlePlayer::DespawnBodyAt(size_t index) {
    // The reference may already be empty when its object is gone; the two rows are erased all the
    // same, or the lists would no longer match.
    if (ChessActorBody* body = _bodies[index].Get()) {
        if (ChessHudRoot* hud = ChessHudRoot::Instance()) {
            hud->RemoveActorHud(*body);
            hud->RemoveResurrectionMark(*body);
        }
        if (ChessCameraController* camera = ChessCameraController::Instance()) camera->RemoveTarget(body->Object());
        body->Object().Destroy();
    }
    _bodies.erase(_bodies.begin() + ptrdiff_t(index));
    _stats.erase(_stats.begin() + ptrdiff_t(index));
}
// Pieces made by the duel have the id -1, so they go too unless the list contains it.
void ChessBattlePlayer::DespawnAllBodyNotIn(const List<int32_t>& externalIds) {
    for (size_t i = _bodies.size(); i-- > 0;)
        if (!externalIds.Contains(_stats[i].externalId)) DespawnBodyAt(i);
}

ChessActorBody* ChessBattlePlayer::FindBodyByExternalId(int32_t id) const {
    for (const auto& body : _bodies)
        if (body->ExternalId() == id) return body.Get();
    return nullptr;
}
ChessActorBody* ChessBattlePlayer::FindBodyByBattleActorId(int32_t id) const {
    for (const auto& body : _bodies)
        if (body->BattleActorId == id) return body.Get();
    return nullptr;
}
// The pointer leads into _stats and must not be kept across a spawn or despawn, which can move the
// rows.
ChessActorStat* ChessBattlePlayer::FindStatByBattleActorId(int32_t id) {
    const auto found = std::ranges::find(_stats, id, &ChessActorStat::battleActorId);
    return found == _stats.end() ? nullptr : &*found;
}

// Reads the world as it is now, which can be ahead of the showing. A row whose actor isn't found
// keeps its numbers.
void ChessBattlePlayer::SyncStats() {
    for (ChessActorStat& stat : _stats) {
        const ChessBattleActor* actor = _world ? _world->FindBattleActorById(stat.battleActorId) : nullptr;
        if (!actor) continue;
        stat.hp = actor->Hp();
        stat.baseAbilitySet = actor->BaseAbilitySet();
        stat.finalAbilitySet = actor->FinalAbilitySet();
    }
}

// Ties an actor of the duel to a piece: one with its external id is taken if there is one,
// otherwise a new piece is spawned from the event.
void ChessBattlePlayer::NotifyCreateBattleActor(const ChessBattleEvent& event) {
    const ChessBattleActor* actor = _world ? _world->FindBattleActorById(event.invokerId) : nullptr;
    if (!actor) return;
    ChessActorBody* body = FindBodyByExternalId(actor->ExternalId());
    if (!body)
        body = &SpawnBody(ChessActorBody::NoExternalId, event.clientId, event.order, event.race, event.level, event.attr, event.isLeader);
    body->BattleActorId = event.invokerId;
    body->ActionGauge = 0;
    body->Hp = body->MaxHp = body->OrgMaxHp = event.hp;
    for (size_t i = 0; i < _bodies.size(); ++i)
        if (_bodies[i].Get() == body) _stats[i].battleActorId = event.invokerId;
    SyncStats();
    if (ChessHudRoot* hud = ChessHudRoot::Instance()) hud->AddActorHud(*body, body->ClientId() == _myClientId);
}
// Only the display over the piece goes. The body and its row stay, so NotifyRevived can find the
// piece by the same id and put the display back.
void ChessBattlePlayer::NotifyDied(int32_t id) {
    const ChessActorBody* body = FindBodyByBattleActorId(id);
    ChessHudRoot* hud = ChessHudRoot::Instance();
    if (body && hud) hud->RemoveActorHud(*body);
}
void ChessBattlePlayer::NotifyRevived(int32_t id) {
    ChessActorBody* body = FindBodyByBattleActorId(id);
    ChessHudRoot* hud = ChessHudRoot::Instance();
    if (body && hud) hud->AddActorHud(*body, body->ClientId() == _myClientId);
}

}  // namespace game
