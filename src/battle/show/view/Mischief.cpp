#include <algorithm>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/hud/ActorHud.h"
#include "battle/show/hud/HudRoot.h"
#include "battle/show/speech/CallOut.h"
#include "battle/show/speech/CutsceneEventManager.h"
#include "battle/show/speech/SpeechBalloon.h"
#include "engine/model/Figure.h"
#include "engine/object/Members.h"
#include "engine/object/Routine.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "engine/scenery/PlaceView.h"
#include "sound/SoundManager.h"

namespace game {
namespace {

/// What the villain of a night does to the place: from the moment in which he comes its things are his, one after the other. A blow of the
/// hero whom the player leads gives one back. With a third of his health left he takes them all once more, and with his end they are
/// everybody's again. It is seen and heard, and decides nothing.
class Mischief : public Component {
    COMPONENT(Mischief, Component)
public:
    int32_t by = 0;  // his race, among elites and bosses
    List<Vec3> places;
    float size = 1;
    AssetRef<const Model> ours, his;   // what stands there until he has taken it, and then; either may be nothing
    float ourLight = 0, hisLight = 0;  // how far it shines
    float falls = 0;                   // from so high; else what is his grows out of the ground
    float dark = 0;                    // share of the place's light that goes with the last of them
    String takes = "sfx_lantern_out", gives = "sfx_lantern_light";
    String saysHurt, saysBeaten;

protected:
    void OnUpdate() override {
        if (!HudRoot::Instance()) return;  // nobody sees it
        if (!light) Build();
        if (!villain && !isOver) Await();
        const float seconds = GetWorld().Clock().delta;
        if (villain) Take(seconds);
        for (Thing& thing : things) {
            constexpr float Turns = 2.6f;  // a second
            thing.share = thing.isHis ? std::min(1.0f, thing.share + seconds * Turns) : std::max(0.0f, thing.share - seconds * Turns);
            Place(thing);
        }
    }
    /// Over the place's own light, which may change in each frame. Scenes of the story have theirs.
    void OnLateUpdate() override {
        const PlaceView* place = Object().GetInParent<PlaceView>();
        const SceneLighting* day = place ? place->Object().Get<SceneLighting>() : nullptr;
        if (!light || !day) return;
        light->SetEnabled(!CutsceneEventManager::IsPlaying());
        light->light = day->light;
        light->grade = day->grade;
        light->lamps = day->lamps;
        float taken = 0;  // share of all
        for (const Thing& thing : things) taken += thing.share / float(things.size());
        Dim(light->light, dark * taken);
        if (const IActor* led = Stage::PlayerActor(); led && taken > 0)  // one never loses whom one leads
            light->lamps.push_back({led->Position() + Vec3{0, 2.6f, 1.2f}, 7, {1, 0.84f, 0.64f, 1.4f * dark * taken}});
        for (const Thing& thing : things) ShineFrom(thing);
    }

private:
    struct Thing {
        Vec3 at;
        Ref<GameObject> ours, his;
        bool isHis = false;
        float share = 0;  // of the way from ours to his
    };

    void Build() {
        const auto make = [this](const char* name, const AssetRef<const Model>& model, Vec3 at) -> GameObject* {
            if (!model.IsSet()) return nullptr;
            GameObject& made = GetWorld().Create(name, &Object());
            made.SetLocalPosition(at);
            Figure& figure = made.Add<Figure>();
            figure.SetModel(model.Get());
            figure.GetAnimator().Play("stay1");
            figure.look.rim = {0.55f, 0.6f, 1, 1.2f};  // so that one sees it in the dark
            return &made;
        };
        for (const Vec3 at : places) things.push_back({.at = at, .ours = make("Ours", ours, at), .his = make("His", his, at)});
        light = &GetWorld().Create("Light", &Object()).Add<SceneLighting>();
    }

    void Await() {
        constexpr float Near = 9;
        const ActorGroup* heroes = Stage::PlayerGroup();
        const IActor* hero = heroes ? heroes->Anchor() : nullptr;
        if (!hero) return;
        for (const auto& actor : ActorManager::Instance().Actors())
            if (actor && !actor->IsDead() && actor->Parameter().RaceType() == by && actor->IsEnemyOf(*hero) &&
                (actor->HasTag(EliteActor) || actor->HpBar == HpBarType::BigBoss) &&
                MathHelper::ActorDistanceWithRadius(hero->Position(), *actor) < Near)
                return Come(*actor);
    }
    void Come(IActor& actor) {
        villain = &actor;
        takesAll = true;
        if (IActorHud& hud = IActorHud::Find(actor); hud.GetHpBarType() == HpBarType::Large) {
            hud.SetHpBarType(HpBarType::Boss);
            actor.HpBar = HpBarType::Boss;  // by which the camera knows him
        }
        actor.Events().Damaged.Add(this, [this](IActor&, const DamageInfo& blow) {
            if (blow.attacker && blow.attacker->IsControlled()) GiveBack();
        });
        actor.Events().HpChanged.Add(this, [this](IActor& who) {
            constexpr float Little = 1 / 3.0f;
            if (who.IsDead() || who.CurHpRatio() > Little || std::exchange(wasHurt, true)) return;
            takesAll = true;
            if (!saysHurt.empty()) Proclaim(who, saysHurt);
        });
        actor.Events().Died.Add(this, [this](IActor& who, IActor*) {
            villain = nullptr;
            isOver = true;
            for (Thing& thing : things) thing.isHis = false;
            if (!gives.empty()) SoundManager::Instance().Play3D(gives, who.Position());
            beaten = &who;
            GetWorld().Start(*this, SayLast(beaten));
        });
        // Often the battle ends with him, which silences everybody.
        Stage::Instance()->Decided.Add(this, [this](BattleResult) {
            if (beaten) GetWorld().Start(*this, SayLast(beaten));
        });
    }
    /// While he falls: the story has the word soon.
    Routine SayLast(Ref<IActor> who) {
        constexpr float Breath = 0.15f, Lasts = 1.7f;
        co_await UnscaledSeconds(Breath);
        if (who && !saysBeaten.empty()) Proclaim(*who, saysBeaten);
        co_await UnscaledSeconds(Lasts);
        if (who && SpeechBalloonManager::HasInstance()) SpeechBalloonManager::Instance().RemoveBalloonsByActor(who.Get());
        beaten = nullptr;
    }

    /// All of them when he comes; later one now and then, while he is left alone.
    void Take(float seconds) {
        constexpr float Hurry = 0.32f, Leisure = 1.8f;
        sinceTaken += seconds;
        sinceStruck += seconds;
        if (sinceTaken < (takesAll ? Hurry : Leisure) || (!takesAll && sinceStruck < Leisure)) return;
        Thing* next = Nearest(false);
        if (!next) {
            takesAll = false;
            return;
        }
        sinceTaken = 0;
        next->isHis = true;
        if (!takes.empty()) SoundManager::Instance().Play3D(takes, next->at);
    }
    void GiveBack() {
        constexpr float Least = 1.4f;  // between two of them
        if (takesAll || !villain || sinceStruck < Least) return;
        sinceStruck = 0;
        Thing* next = Nearest(true);
        if (!next) return;
        next->isHis = false;
        if (!gives.empty()) SoundManager::Instance().Play3D(gives, next->at);
    }
    /// To him, so that the player sees it. Null: there is none.
    Thing* Nearest(bool isHis) {
        Thing* nearest = nullptr;
        const auto far = [this](const Thing& thing) { return Length(thing.at - villain->Position()); };
        for (Thing& thing : things)
            if (thing.isHis == isHis && (!nearest || far(thing) < far(*nearest))) nearest = &thing;
        return nearest;
    }

    /// Either ours shines, or his.
    void ShineFrom(const Thing& thing) {
        constexpr Vec3 Lantern{0, 1.9f, 0.7f};
        const float far = std::max(ourLight, hisLight), strength = ourLight > 0 ? 1 - thing.share : thing.share;
        if (far > 0 && strength > 0) light->lamps.push_back({thing.at + Lantern * size, far, {1, 0.72f, 0.38f, strength}});
    }
    void Place(const Thing& thing) const {
        const bool changes = thing.ours && thing.his;  // a lamp that goes out is the same lamp
        if (thing.ours) {
            thing.ours->SetActive(changes ? thing.share < 0.5f : thing.share < 1);
            thing.ours->SetLocalScale(changes ? size : size * (1 - thing.share));
        }
        if (!thing.his) return;
        thing.his->SetActive(changes ? thing.share >= 0.5f : thing.share > 0);
        thing.his->SetLocalScale(changes || falls > 0 ? size : size * EaseAt(Ease::OutBack, thing.share));
        if (falls > 0) thing.his->SetLocalPosition(thing.at + Vec3{0, falls * (1 - EaseAt(Ease::OutBounce, thing.share)), 0});
    }
    /// What glows, and every mark on the ground, is as bright as before.
    static void Dim(SceneLight& light, float share) {
        constexpr Color Ink{0.1f, 0.09f, 0.19f, 1};
        light.strength *= 1 - share;
        for (Color* color : {&light.high, &light.low}) *color = Lerp(*color, Ink, share);
        light.fog = Lerp(light.fog, Ink, share);
    }

    std::vector<Thing> things;
    Ref<SceneLighting> light;
    Ref<IActor> villain, beaten;  // beaten: until he has had his last word
    bool isOver = false, takesAll = false, wasHurt = false;
    float sinceTaken = 0, sinceStruck = 0;
};
MEMBERS(Mischief, by, places, size, ours, his, ourLight, hisLight, falls, dark, takes, gives, saysHurt, saysBeaten)

}  // namespace
}  // namespace game
