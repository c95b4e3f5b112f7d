/*
 * Chooses what a hero's list entry does in a battle: actors tied to an arena link get the
 * networked trait, the rest get the plain one. A touch on the networked entry either goes on to
 * the plain behaviour, is refused, or turns the camera to that hero. Update then refreshes the
 * room marks and keeps the camera on the watched hero, with `watched` as the memory between the
 * two.
 */
#include "arena/battle/ArenaLink.h"
#include "arena/battle/ArenaSystem.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/NetworkService.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/screen/UIBattleHeroList.h"
#include "data/ArenaGameRecords.h"
#include "engine/base/Hook.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"

namespace game {
namespace {

/// In live battles friends stand in the list, too. Whoever leads nobody watches the one whose face he touches.
class UIBattleHeroListElemNetworkTrait : public UIBattleHeroListElemTrait {
public:
    // An owned hero goes to the base class if he can be sent in, or if he lives and the mode isn't
    // FullAuto. Anyone else can be watched, but only once the player's own actor is missing or
    // dead.
    void OnSelected(UIBattleHeroListElem& elem) override {
        IActor* hero = elem.Actor();
        if (!hero) return;
        const bool playsItself = Stage::CurrentMode().AutoBattleMode() == AutoBattleModeType::FullAuto;
        if (ArenaLink::IsOwned(*hero) && (CanSendIn(*hero) || (!hero->IsDead() && !playsItself)))
            return UIBattleHeroListElemTrait::OnSelected(elem);
        if (const IActor* led = Stage::PlayerActor(); led && !led->IsDead())
            return UIAlert::Refuse("code.uibattleherolistelemnetworktrait.1");
        Watch(*hero);
    }
    void Update(UIBattleHeroListElem& elem) override {
        const IActor& hero = *elem.Actor();
        const NetworkService* line = ArenaLink::ServiceOf(hero);
        const Arena_GameInfo* room = line ? line->GameInfo() : nullptr;
        const Arena_GameEntryInfo* entry = line ? line->FindEntry(hero.Parameter().TeamId()) : nullptr;
        // The system is looked up for the dead only, so the living pass a revive time of 0.
        const ArenaSystem* system = hero.IsDead() ? ArenaSystem::Of(hero) : nullptr;
        elem.ShowCompany(room && entry && room->master == entry->id, entry && ArenaExtensions::IsAway(*entry),
                         system ? system->ReviveDuration() : 0);
        FollowIntoNewBody(*elem.Actor());
    }

private:
    // Sets the camera's target and `watched` together: FollowIntoNewBody compares the two to learn
    // whether the camera still obeys this entry.
    void Watch(IActor& hero) {
        CameraController* camera = CameraController::Instance();
        if (camera) camera->ForcedCameraTarget = &hero.Object();
        watched = &hero.Object();
    }
    /// Whoever gets up is made anew.
    void FollowIntoNewBody(IActor& hero) {
        const CameraController* camera = watched.IsSet() ? CameraController::Instance() : nullptr;
        if (!camera) return;
        // `watched` was set once but no longer points to an object: the old body is gone. If the
        // camera has no other target either, it turns to the hero's present body.
        if (!watched && !camera->ForcedCameraTarget) Watch(hero);
        else if (!(camera->ForcedCameraTarget == watched)) watched = nullptr;  // the player looks elsewhere
    }
    Ref<GameObject> watched;
};

const Fills filled([] {
    UIBattleHeroListElem::MakeTrait = [](const IActor& actor) -> std::unique_ptr<UIBattleHeroListElemTrait> {
        if (ArenaLink::Of(actor)) return std::make_unique<UIBattleHeroListElemNetworkTrait>();
        return std::make_unique<UIBattleHeroListElemTrait>();
    };
});

}  // namespace
}  // namespace game
