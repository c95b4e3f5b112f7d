/*
 * Plays a change of costume as a coroutine on the stage that is current. The screen goes dark, the
 * hero is put there in the old costume and turns to the front in the light; then it goes dark
 * again, and he is put there in his present costume with an effect and a victory pose. Input
 * blocking is held for the whole run, and the callback comes last, or at once without a stage or a
 * hero.
 */
#include "screens/hero/UIEffectUnlockCostume.h"

#include "account/hero/CostumeManager.h"
#include "core/Reply.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/tables/SoundTables.h"
#include "engine/object/World.h"
#include "showcase/ViewBackgroundManager.h"
#include "ui/UIBlockerManager.h"
#include "ui/UIScreenFade.h"

namespace game {
namespace {

constexpr float Dusk = 0.35f;

/// Behind the dark; it is gone soon after.
struct Cover {
    const Ref<UIScreenFade> fade = UIScreenFade::Create(UIScreenFade::Type::Empty, false);
    // With no fade to wait for, `closed` is told at once, so the routine that awaits it goes on
    // either way.
    void Close(const Done& closed) const {
        const Func<void()> tell = closed;
        fade ? fade->FadeOut(tell, Dusk) : tell();
    }
    void Open() const {
        if (fade) fade->FadeIn(nullptr, Dusk);
    }
};

Character* Place(ViewBackground& stage, const ActorSchema& hero, int32_t costume) {
    // The costume is set on a clone, so the hero's own record keeps the one he has.
    const Ptr<ActorSchema> shown = hero.Clone();
    shown->costume = costume;
    stage.ClearActors();
    return stage.CreateActor(0, shown, false, TeamFlagType::None, int32_t(EquipPresetIdx::Default));
}

}  // namespace

void UIEffectUnlockCostume::Play(const Ptr<ActorSchema>& hero, int32_t oldCostume, Func<void()> callback) {
    ViewBackground* stage = ViewBackgroundManager::Instance().Current();
    if (!stage || !hero) return callback();
    stage->GetWorld().Start(*stage, PlayOn(stage, hero, oldCostume, std::move(callback)));
}

// Stage, hero and callback are taken by value: the coroutine keeps them across its waits, when the
// caller has long returned.
Routine UIEffectUnlockCostume::PlayOn(Ref<ViewBackground> stage, Ptr<ActorSchema> hero, int32_t oldCostume, Func<void()> callback) {
    constexpr float Away = 150, Turns = 0.9f, Looks = 0.5f, Shows = 1.6f;
    UIBlockerManager::HoldFor(*stage);
    if (hero->costume == int32_t(CostumeType::Grade5)) UISoundTable::PlaySound(UISoundType::UnlockCostumeGrade5);
    if (hero->costume == int32_t(CostumeType::Awakening)) UISoundTable::PlaySound(UISoundType::UnlockCostumeAwakening);

    const Cover first;
    const Done isDark;
    first.Close(isDark);
    co_await isDark;
    if (Character* before = Place(*stage, *hero, oldCostume)) {
        const float faces = before->Object().LocalAngles().y;
        before->Object().SetLocalAngles({0, faces + Away, 0});
        stage->GetWorld().GetTweens().Turn(before->Object(), {0, faces, 0}, {.seconds = Turns, .delay = Dusk, .ease = Ease::InOutQuad});
    }
    first.Open();
    // 0.35 + 0.9 + 0.5 = 1.75 seconds: the turn is delayed until the light is back, then runs, and
    // half a second is left to look.
    co_await Seconds(Dusk + Turns + Looks);

    const Cover second;
    const Done isDarkAgain;
    second.Close(isDarkAgain);
    co_await isDarkAgain;
    if (Character* now = Place(*stage, *hero, hero->costume)) {
        stage->AttachEffectToActor(hero->_id, "Effect/Common/Effect_Common_LevelUp_01");
        now->AnimationSystem().ForceChangeState(AnimationStateType::Victory1);
    }
    second.Open();
    co_await Seconds(Shows);
    UIBlockerManager::ReleaseFor(*stage);
    callback();
}

}  // namespace game
