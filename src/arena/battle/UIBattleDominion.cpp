/*
 * Keeps the screen of a Dominion battle in step with the server. UIBattleDominion registers once
 * for the arena's messages and passes what they bring to small components for the gauges, the
 * lighting of a lamp and the arrival of creatures. Scores and the lamp's owner change as messages
 * come, while the clock, the player's own record and the disputed sign are looked up every quarter
 * of a second in OnUpdate. Handlers that need the heroes listed anew only set shouldRefresh, and
 * the next OnUpdate does the work. Several widgets remember what they last showed and write their
 * labels only on a change.
 */
#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/modes/ArenaRule.h"
#include "account/team/Session.h"
#include "arena/battle/ActorNotices.h"
#include "arena/battle/ArenaLink.h"
#include "arena/battle/LiveGround.h"
#include "arena/battle/UIArenaBuffList.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/LayoutMarkers.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StageLayout.h"
#include "battle/show/panel/UIBattleSubUi.h"
#include "battle/show/screen/BattleView.h"
#include "battle/show/screen/UIBattleHeroList.h"
#include "core/TimeUtil.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UIProgressBar.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"
#include "ui/UISlide.h"

namespace game {

namespace Protocol = Arena::Protocol;

/// How far a side has come towards the points that win. One's own side is blue, whatever the server calls it.
class UIDominionCaptureGauge : public Component {
    COMPONENT(UIDominionCaptureGauge, Component)
public:
    void Init(bool isEnemy) {
        if (progress) progress->SetSprite(isEnemy ? "Battle_Pvp_TeamGauge_EnemyTeam" : "Battle_Pvp_TeamGauge_MyTeam");
    }
    void Set(float value, float most) {
        // Without a known winning score, most is 0 and the gauge stays empty instead of dividing
        // by zero. With 250 points of 1000 the share is 0.25.
        const float share = most > 0 ? value / most : 0;
        // shown starts at -1, which no share of points equals, so the first call writes even a 0.
        if (std::exchange(shown, share) == share) return;
        Write(labelValue, Format("{0:P1}", share));
        if (progress) progress->SetFillAmount(share);
    }

private:
    Ref<UISprite> progress;
    Ref<UILabel> labelValue;
    float shown = -1;
};
MEMBERS(UIDominionCaptureGauge, progress, labelValue)

/// Somebody is lighting the lamp.
class UIDominionCapturingState : public Component {
    COMPONENT(UIDominionCapturingState, Component)
public:
    // The time has to be in ticks of the client's clock, since OnUpdate subtracts the current
    // client tick from it. The duration is in the same unit, and is kept at 1 or more because it
    // divides there.
    void Show(int64_t completeTime, int32_t duration) {
        _completeTime = completeTime;
        _duration = std::max(1, duration);
        Object().SetActive(true);
        // This sound loops until Hide stops it, so whatever ends the lighting has to go through
        // Hide.
        UISoundTable::PlaySound(UISoundType::CaptureGaugeInc, true);
    }
    void Hide() {
        if (!Object().ActiveSelf()) return;  // what it stands in may be hidden before it
        Object().SetActive(false);
        UISoundTable::StopLoop(UISoundType::CaptureGaugeInc);
    }

protected:
    void OnUpdate() override {
        const int64_t left = _completeTime - TimeUtil::GetCurrentClientTick();
        // When the time is up it closes by itself, without waiting for the server. The lamp's
        // owner isn't touched here; that changes only with the server's message.
        if (left <= 0) return Hide();
        // With a duration of 4000 and 1000 left the share is 0.75. If more is left than the whole
        // duration, the result would be negative and is held at 0.
        const float share = std::max(0.0f, 1 - float(left) / float(_duration));
        if (progress) progress->Set(share);
        const auto percent = int32_t(share * 100);
        // Show doesn't reset shown, and needn't: it still tells what the label holds.
        if (std::exchange(shown, percent) != percent) Write(label, Format("{0}%", percent));
    }

private:
    Ref<UIProgressBar> progress;
    Ref<UILabel> label;
    int64_t _completeTime = 0;
    int32_t _duration = 1, shown = -1;
};
MEMBERS(UIDominionCapturingState, progress, label)

/// A creature of nobody's has come, whoever fells it gains something.
class UIDominionMonsterSpawnAlarm : public Component {
    COMPONENT(UIDominionMonsterSpawnAlarm, Component)
public:
    void Show(const IActor& actor) {
        constexpr float Stays = 3;
        // Treasure boxes come without an alarm, and without the slide there is nothing to show it
        // on.
        if (actor.IsTreasureBox() || !slide) return;
        const int32_t race = actor.Parameter().RaceType();
        Write(label, Localizer::LTFormat("code.uidominionmonsterspawnalarm.2", ActorDescTool::GetActorName(race)));
        if (texPortrait) texPortrait->SetPicture(PortraitTable::Instance().GetTexture(race, 0));
        Tweens& tweens = GetWorld().GetTweens();
        // The timer of an earlier alarm would otherwise close this one too soon.
        tweens.CancelAllOf(this);  // the last one
        // Closed first, so that the opening starts from there even if the alarm is still out for
        // an earlier creature.
        slide->BeginSlideForce(false);
        slide->BeginSlide(true);
        // A plain timer: the step does nothing, and after 3 seconds the end closes the slide.
        tweens.Run(this, 0, 1, {.seconds = Stays, .done = [this] { slide->BeginSlide(false); }}, [](float) {});
    }

private:
    Ref<UISlide> slide;
    Ref<UILabel> label;
    Ref<UITexture> texPortrait;
};
MEMBERS(UIDominionMonsterSpawnAlarm, slide, label, texPortrait)

/// Both sides' points, whose the lamp is, the time, and one's own side. All of it is the server's.
class UIBattleDominion : public UIBattleSubUi {
    COMPONENT(UIBattleDominion, UIBattleSubUi)
public:
    bool IsCourse() const override { return true; }
    void Init(const BattleSubUi&) override {
        NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
        // Leaves before listens is set, so a later Init, when the game's info is there, still does
        // the whole setup.
        if (!arena || !arena->GameInfo()) return;
        shouldRefresh = true;
        if (std::exchange(listens, true)) return UpdateScores();  // others may have come since, while the line was down
        for (const auto& entry : arena->GameInfo()->entries) ArenaExtensions::Create(arena->Record(), entry->id);
        const int32_t own = arena->MyTeamFlag();
        // Gauge 0 belongs to side 1 and gauge 1 to side 2. If the player is on side 2, gauge 0
        // gets the enemy's sprite and gauge 1 his own.
        for (size_t i = 0; i < captureGauges.size(); ++i) captureGauges[i]->Init(own != int32_t(i) + 1);
        // The response keeps the last owner that was told, so the lamp is right even if it changed
        // hands before this panel listened. No sound is played for that, as the sound belongs to
        // the handler below.
        ChangeCaptureState(arena->GetResponse<ArenaNet::OnChangeCaptureState>().owner);
        UpdateScores();

        arena->GetResponse<ArenaNet::OnStartCapture>().Register(this, [this](const Protocol::StartCaptureNotifyMsg& told) {
            // Both sides' displays are closed before one opens, or they could be seen together
            // when the other side takes over the lighting.
            HideCapturing();
            const size_t who = IsOwn(told.teamflag()) ? 0 : 1;
            if (who < capturingStates.size()) capturingStates[who]->Show(told.completetime(), told.duration());
        });
        arena->GetResponse<ArenaNet::OnChangeCaptureState>().Register(this, [this](const Protocol::ChangeCaptureStateNotifyMsg& told) {
            ChangeCaptureState(told.teamflag());
            UISoundTable::PlaySound(told.teamflag() == 0 ? UISoundType::CancelCaptureTeamFlag : UISoundType::ChangeCaptureTeamFlag);
        });
        // The message is only a sign that something has changed; the points themselves are read
        // from the service.
        arena->GetResponse<ArenaNet::OnChangeScore>().Register(this, [this](const auto&) { UpdateScores(); });
        arena->GetResponse<ArenaNet::OnActorAddBuff>().Register(
            this, [this](const auto&) { UpdateBuffs(*NetworkServiceManager::Find<NS_Arena>()); });
        arena->GetResponse<ArenaNet::OnActorAppear>().Register(this, [this](const Protocol::ActorAppearNotifyMsg& told) {
            const IActor* actor = ActorManager::Instance().FindActorByNetId(told.info().id());
            // The creature must already be known to the actor manager when this message is
            // handled, or no alarm comes.
            if (actor && actor->ActorType != ActorType::Hero && actor->TeamFlag == TeamFlagType::Green && spawnAlarm)
                spawnAlarm->Show(*actor);
        });
        arena->GetResponse<ArenaNet::OnActorRevive>().Register(this, [this](const auto&) { shouldRefresh = true; });  // made anew
        arena->GetResponse<ArenaNet::OnActorLevelUp>().Register(this, [this](const auto&) { shouldRefresh = true; });
    }

protected:
    void OnUpdate() override {
        constexpr float AStep = 0.25f;
        // The time is added up on every frame, whatever the flag says. A wanted refresh doesn't
        // wait for the quarter of a second.
        if ((sinceStep += GetWorld().Clock().unscaledDelta) < AStep && !shouldRefresh) return;
        sinceStep = 0;
        const NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
        // This stands before the flag is taken, so a refresh wanted too early isn't lost. It also
        // is the check that ShowHeroes, ShowOwnRecord and IsDisputed rely on when they use the
        // service or the stage without asking again.
        if (!arena || !arena->GameInfo() || !Stage::Instance()) return;
        if (std::exchange(shouldRefresh, false)) {
            ShowHeroes();
            UpdateBuffs(*arena);
        }
        ShowTime(*arena);
        ShowOwnRecord();
        game::Show(stateDisputed, IsDisputed());
    }
    void OnDisable() override { HideCapturing(); }  // and its sound

private:
    static bool IsOwn(int32_t teamFlag) {
        const NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
        return arena && arena->MyTeamFlag() == teamFlag;
    }
    /// Somebody of ours stands at a lamp that isn't ours, and can't light it because of an enemy.
    static bool IsDisputed() {
        NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
        const StageLayout* layout = Stage::Instance()->Layout();
        if (!arena || !layout || IsOwn(arena->GetResponse<ArenaNet::OnChangeCaptureState>().owner)) return false;
        bool isOwnThere = false, isEnemyThere = false;
        // Living heroes are looked for at all capture points together, and each one found sets the
        // flag of his side. Creatures don't count.
        for (const auto& point : layout->All<CapturePoint>())
            for (const auto& actor : ActorManager::Instance().Actors())
                if (point && actor && actor->ActorType == ActorType::Hero && !actor->IsDead() &&
                    LiveGround::IsOn(*point, point->range, *actor))
                    (IsOwn(int32_t(actor->TeamFlag)) ? isOwnThere : isEnemyThere) = true;
        return isOwnThere && isEnemyThere;
    }
    void HideCapturing() {
        for (const auto& state : capturingStates)
            if (state) state->Hide();
    }
    void ChangeCaptureState(int32_t teamFlag) {
        HideCapturing();
        // The order of captureStates: 0 for nobody, 1 for ours, 2 for theirs. If the player is on
        // side 2, a lamp of side 1 gives 2.
        const size_t state = teamFlag == 0 ? 0 : IsOwn(teamFlag) ? 1 : 2;
        for (size_t i = 0; i < captureStates.size(); ++i) game::Show(captureStates[i], i == state);
    }
    void UpdateScores() {
        const NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
        const auto most = float(arena && arena->Rule() ? arena->Rule()->winScore : 0);
        for (size_t i = 0; i < captureGauges.size(); ++i) captureGauges[i]->Set(arena ? arena->GetScore(int32_t(i) + 1) : 0, most);
    }

    /// What a whole side has, each of its heroes has.
    void UpdateBuffs(const NS_Arena& arena) {
        // The side's first entry stands for all of it. With no entry, or while that hero isn't on
        // the ground, an empty list is shown, which also removes what was there before.
        for (size_t i = 0; i < buffList.size(); ++i) {
            const auto entries = ArenaExtensions::GetEntries(arena.GameInfo(), int32_t(i) + 1);
            const Ptr<ActorSchema> hero = entries.empty() ? nullptr : entries[0]->actorInfo;
            const IActor* actor = hero ? ActorManager::Instance().FindActorByActorId(hero->_id) : nullptr;
            const ArenaSystem* system = actor ? ArenaSystem::Of(*actor) : nullptr;
            std::vector<ArenaSystem::Buff> buffs = system ? system->Buffs() : std::vector<ArenaSystem::Buff>();
            // Works on a copy, so dropping the buffs that aren't the team's leaves the hero's own
            // list whole.
            std::erase_if(buffs, [](const auto& buff) { return !buff.isTeams; });
            buffList[i]->Show(&buffs);
        }
    }

    void ShowTime(const NS_Arena& arena) {
        // Whole seconds, cut off: 3900 ms give 3, and in the last second before the start the
        // result is 0 and the sign goes.
        const int64_t wait = (arena.ToClientTick(arena.GameStartTime()) - TimeUtil::GetCurrentClientTick()) / 1000;
        const bool waits = arena.GameStartTime() > 0 && wait > 0;
        // Time that isn't waited for counts as 0. As shownWait starts at -1, the first step gets
        // through even then and hides the sign.
        if (std::exchange(shownWait, waits ? wait : 0) != (waits ? wait : 0)) {
            if (stateWaitForStart) stateWaitForStart->Object().SetActive(waits);
            Write(stateWaitForStart, Localizer::LTFormat("code.uibattledominion.1", wait));
        }
        // 125 seconds are written as 02:05.
        const auto left = int32_t(Stage::CurrentMode().RemainTime());
        if (std::exchange(shownTime, left) != left) Write(labelRemainTime, Format("{0:D2}:{1:D2}", left / 60, left % 60));
    }
    void ShowOwnRecord() {
        NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
        const auto* own = ArenaExtensions::Find(arena->Record(), Team()._id);
        if (!own) return;
        const std::array counts{own->kill(), own->assist(), own->death()};
        // The three are compared together, so a change in one writes all three labels. They start
        // at -1, which lets a record of zeros through the first time.
        if (std::exchange(shownCounts, counts) == counts) return;
        Write(labelKill, Format("{0}", counts[0]));
        Write(labelAssist, Format("{0}", counts[1]));
        Write(labelDeath, Format("{0}", counts[2]));
    }
    void ShowHeroes() {
        if (!heroList) return;
        heroList->Set(ArenaLink::HeroesOf(NetworkServiceManager::Find<NS_Arena>()->MyTeamFlag()));
        // The view is told of this list each time the list is filled anew.
        if (BattleView* view = BattleView::Instance()) view->ShowsHeroesIn(*heroList);
    }

    Ref<UIBattleHeroList> heroList;
    Ref<UILabel> labelRemainTime, labelKill, labelAssist, labelDeath, stateWaitForStart;
    Ref<UIDominionMonsterSpawnAlarm> spawnAlarm;
    Ref<GameObject> stateDisputed;
    List<Ref<GameObject>> captureStates = Empty;                  // the lamp is nobody's, ours, theirs
    List<Ref<UIDominionCapturingState>> capturingStates = Empty;  // we light it, they do
    List<Ref<UIDominionCaptureGauge>> captureGauges = Empty;      // sides 1 and 2
    List<Ref<UIArenaBuffList>> buffList = Empty;                  // sides 1 and 2
    bool listens = false, shouldRefresh = false;
    float sinceStep = 0;
    int64_t shownWait = -1;
    int32_t shownTime = -1;
    std::array<int32_t, 3> shownCounts{-1, -1, -1};
};
MEMBERS(UIBattleDominion, heroList, labelRemainTime, labelKill, labelAssist, labelDeath, stateWaitForStart, spawnAlarm, stateDisputed,
        captureStates, capturingStates, captureGauges, buffList)

}  // namespace game
