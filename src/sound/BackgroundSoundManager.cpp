/*
 * Chooses the music and ambience for where the player is. Screens, battles and stage triggers are
 * turned into a SoundContext; ChangeSoundContext merges it into the current one, holds it back or
 * makes it current. ChangeMusic and ChangeAmbience then start the clips and give them to the
 * fader, which brings them in and sends the old ones out. OnUpdate drives the fader, takes up a
 * context held back and follows up a tune that has run out. Ambiences with a place are gathered by
 * category and destroyed once a scene has loaded.
 */
#include "sound/BackgroundSoundManager.h"

#include <algorithm>

#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/object/Template.h"
#include "sound/SoundLoader.h"
#include "sound/SoundManager.h"
#include "ui/SceneLoader.h"
#include "ui/Screen.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(BackgroundSoundManager)

namespace {

PerWorld<Ref<BackgroundSoundManager>> current;

// Two tags make two groups in the fader, so a new tune doesn't push out the ambience, nor the
// other way round.
constexpr const char *MusicTag = "bgm", *AmbienceTag = "amb";

/// A screen without a sound of its own keeps that of the place where it was opened.
void TakeSoundOfPlaceBelow(BackgroundSoundManager::SoundContext& context) {
    ViewLoader::Instance().TraverseStackFromTopToBottom([&](ViewType below, const Ptr<ViewParam>&) {
        const ScreenFacts& facts = Screens::Of(below);
        // True goes on to the screen below, so whatever lies above the first Base screen is passed
        // over.
        if (facts.ground != ScreenGround::Base) return true;
        context.type = facts.music(Screens::StateOf(below)).category;
        context.isForceStopAmbience = !facts.isHeardAbove;
        return false;
    });
    // A place below that has no music of its own gives the Default sound, with its ambience
    // allowed, rather than silence.
    if (BackgroundSoundTables::Music().IsNonMusic(context.type, context.subType)) {
        context.type = SoundCategory::Default;
        context.isForceStopAmbience = false;
    }
}

BackgroundSoundManager::SoundContext Context(const ScreenMusic& music) {
    BackgroundSoundManager::SoundContext context;
    context.type = music.category;
    context.fadeSpeed = music.fadeSpeed;
    context.subType = music.subType;
    context.retainOnce = music.playsToEnd;
    return context;
}
BackgroundSoundManager::SoundContext Context(SoundCategory type, float fadeSpeed) { return Context({type, fadeSpeed}); }

// The fader calls this after it has stopped a sound. Sounds are started as Manual here, and this
// is where they turn to Auto.
void OnFinishedFadeOut(SoundHandle& handle) { handle.ChangeManageType(SoundSource::ManageType::Auto); }

Ptr<AudioClip> ClipOf(const Ptr<SoundHandle>& handle) { return handle ? handle->Clip() : nullptr; }

}  // namespace

// ---- a context ----

/// A tune that follows itself loops in its source, so that it goes round without a seam.
bool BackgroundSoundManager::SoundContext::PlayMusic(const Ptr<AudioClip>& selected) {
    IMusicTable& table = BackgroundSoundTables::Music();
    // A tune picked by the caller goes before the table, and is always looped. The table is told
    // which clip this context had before.
    const Ptr<AudioClip> clip = selected ? selected : table.GetSound(type, subType, ClipOf(music));
    const Ptr<SoundHandle> played = SoundManager::Instance().Play2D(clip, selected || table.LoopsCurOne(type, subType), 0, false, false, {},
                                                                    SoundSource::ManageType::Manual);
    // When nothing was played the old handle stays, and false tells the caller to leave the fader
    // alone.
    if (played) music = played;
    return played != nullptr;
}

bool BackgroundSoundManager::SoundContext::PlayAmbience() {
    IAmbienceTable& table = BackgroundSoundTables::Ambience();
    const Ptr<AudioClip> clip = table.GetSound(type, subType, ClipOf(ambience));
    const Ptr<SoundHandle> played =
        SoundManager::Instance().Play2D(clip, table.IsLoopSound(type, subType), 0, false, false, {}, SoundSource::ManageType::Manual);
    if (played) ambience = played;
    return played != nullptr;
}

void BackgroundSoundManager::SoundContext::Stop() {
    for (const Ptr<SoundHandle>& handle : {music, ambience})
        if (handle) handle->Stop();
}
void BackgroundSoundManager::SoundContext::Pause() {
    for (const Ptr<SoundHandle>& handle : {music, ambience})
        if (handle) handle->Pause();
}
void BackgroundSoundManager::SoundContext::Resume() {
    for (const Ptr<SoundHandle>& handle : {music, ambience})
        if (handle) handle->Resume();
}
void BackgroundSoundManager::SoundContext::AdjustVolume(float change) {
    const auto adjust = [&](const Ptr<SoundHandle>& handle, float most) {
        AudioSource* audio = handle->IsValid() ? handle->Audio() : nullptr;
        if (!audio || !(audio->IsPlaying() || audio->IsPaused())) return;  // what is held must come back as loud as it was
        // The table's volume for the clip is the ceiling: at 0.4 with a ceiling of 0.6, a change
        // of 0.5 gives 0.6 and one of -0.5 gives 0. The inner max keeps the upper bound from
        // falling below the lower, which std::clamp doesn't allow.
        audio->SetVolume(std::clamp(audio->Volume() + change, 0.0f, std::max(most, 0.0f)));
    };
    if (music) adjust(music, BackgroundSoundTables::Music().GetVolume(type, subType, music->Clip()));
    if (ambience) adjust(ambience, BackgroundSoundTables::Ambience().GetVolume(type, subType, ambience->Clip()));
}

// ---- the instance ----

BackgroundSoundManager& BackgroundSoundManager::Instance() {
    if (HasInstance()) return *current;
    World& world = Application::Instance()->GetWorld();
    const Ptr<const Template> made = LoadAsset<const Template>("Sound/BackgroundSoundManager");
    GameObject& object = made ? made->Instantiate(world) : world.Create("");
    object.SetName("~BackgroundSoundManager");
    world.Keep(object);
    // The template may bring the component along; the plain object made without a template gets it
    // here.
    BackgroundSoundManager& manager = object.GetOrAdd<BackgroundSoundManager>();
    current = &manager;
    return manager;
}
// One that is dying counts as none, so Instance makes a new one instead of handing out the old.
bool BackgroundSoundManager::HasInstance() { return current && !current->IsDying(); }
void BackgroundSoundManager::DestroyInstance() {
    if (HasInstance()) current->Object().Destroy();
    current = nullptr;
}

void BackgroundSoundManager::OnCreate() {
    ViewLoader& views = ViewLoader::Instance();
    views.onAfterStartupView.Add(this, [this](ViewBase& view) { OnAfterStartupView(view); });
    views.onBeforeCleanupView.Add(this, [this](ViewBase& view) { OnBeforeCleanupView(view); });
    SceneLoader::Instance().onSceneLoadComplete.Add(this, [this] { UnloadAll3DAmbience(); });
}

void BackgroundSoundManager::OnDestroy() {
    if (_curContext) _curContext->Stop();
}

// ---- contexts ----

void BackgroundSoundManager::ChangeSoundContext(const SoundContext& context) {
    // None asks for no change, and what plays goes on.
    if (context.type == CategoryType::None) return;
    // A subType of -1 fits whatever subType is current: with 3 playing, a request for -1 is the
    // same place, one for 4 is a new one.
    if (_curContext && _curContext->type == context.type && (context.subType == -1 || context.subType == _curContext->subType)) {
        _curContext->retainOnce = context.retainOnce;
        _nextContext = nullptr;  // whoever came back before its turn
        // The music is left as it is here; only a change in whether ambience is allowed needs
        // work.
        if (_curContext->isForceStopAmbience == context.isForceStopAmbience) return;
        _curContext->isForceStopAmbience = context.isForceStopAmbience;
        return ChangeAmbience();
    }
    const auto next = std::make_shared<SoundContext>(context);
    // While paused, each new context replaces the one waiting. A tune that is to play to its end
    // holds back one change only: if A waits already and B comes, B starts at once and A is
    // dropped.
    if (_isPaused || (_curContext && _curContext->retainOnce && !_nextContext)) {
        _nextContext = next;
        return;
    }
    // The new context has to be current before ChangeMusic and ChangeAmbience run, as both work on
    // _curContext. The last one is kept to see what can be carried over.
    const Ptr<SoundContext> last = std::exchange(_curContext, next);
    _nextContext = nullptr;
    // What plays and belongs to the next place, too, goes on there.
    const auto goesOn = [](const Ptr<SoundHandle>& playing, const Ptr<AudioClip>& wanted) {
        return playing && wanted && playing->IsPlaying() && playing->Clip() == wanted;
    };
    // The same order as when a tune is started: the custom selector first, then the table.
    Ptr<AudioClip> tune = _customMusicSelector ? _customMusicSelector(next->type) : nullptr;
    if (!tune) tune = BackgroundSoundTables::Music().GetSound(next->type, next->subType, nullptr);
    // Handing over the handle avoids a new FadeIn, so the tune neither starts again nor dips.
    if (last && !next->isNonMusic && goesOn(last->music, tune)) next->music = last->music;
    else ChangeMusic();
    if (last && !next->isForceStopAmbience &&
        goesOn(last->ambience, BackgroundSoundTables::Ambience().GetSound(next->type, next->subType, nullptr))) {
        next->ambience = last->ambience;
        // Ambiences with a place belong to the category, so they have to change even though the
        // flat one goes on.
        Play3DAmbiences();
    } else {
        ChangeAmbience();
    }
}

void BackgroundSoundManager::OnUpdate() {
    // Stands before the check for a pause, as it has to be able to end one.
    if (pausers.Tidy() && pausers.IsEmpty()) ResumeSound();
    // The fader stands still as well during a pause, and so does a context that waits.
    if (_isPaused) return;
    if (_nextContext) {
        constexpr float NearEnd = 0.2f;
        const bool mustEnd = _curContext && _curContext->retainOnce && _curContext->music && !_curContext->isNonMusic;
        // Only a tune that plays to its end is waited for: with 3 seconds left the next context
        // waits, with 0.1 left it takes over. Without such a tune it takes over at the first
        // update.
        if (!mustEnd || _curContext->music->RemainLength() < NearEnd) {
            _curContext = std::move(_nextContext);
            _nextContext = nullptr;
            ChangeMusic();
        }
    } else if (_curContext && _curContext->music && _curContext->music->RemainLength() <= 0 &&
               BackgroundSoundTables::Music().IsLoopSound(_curContext->type, _curContext->subType)) {
        // The context stays and only its tune is renewed. PlayMusic passes on the clip that has
        // just ended, so the table can choose what follows it.
        ChangeMusic();
    }
    _soundFader.OnUpdate(GetWorld().Clock().unscaledDelta);  // also while the game stands still
    for (const Ambience3DContext& context : _3DAmbienceContexts)
        if (context.type == CurCategoryType())
            for (const Ref<Ambience3D>& ambience : context.ambiences)
                if (ambience && ambience->IsActive()) ambience->OnUpdateAmbience();
}

void BackgroundSoundManager::ChangeMusic() {
    if (!_curContext || _curContext->type == CategoryType::None) return;
    if (_curContext->isNonMusic) return _soundFader.FadeOut(MusicTag);
    // Read before PlayMusic, which replaces the handle.
    const Ptr<AudioClip> before = ClipOf(_curContext->music);
    if (!_curContext->PlayMusic(_customMusicSelector ? _customMusicSelector(_curContext->type) : nullptr)) return;  // what plays goes on
    const Ptr<AudioClip> now = _curContext->music->Clip();
    // The same clip again comes in at full volume, so a tune that repeats has no fade at the join.
    // Otherwise a speed of 0.2 takes 3 seconds to reach a volume of 0.6.
    _soundFader.FadeIn(_curContext->music, before == now ? 0 : _curContext->fadeSpeed,
                       BackgroundSoundTables::Music().GetVolume(_curContext->type, _curContext->subType, now), MusicTag, OnFinishedFadeOut);
}

void BackgroundSoundManager::ChangeAmbience() {
    if (!_curContext) return;
    if (_curContext->isForceStopAmbience) {
        if (_curContext->ambience) _curContext->ambience->Stop();
        _soundFader.FadeOut(AmbienceTag);  // also that of the place before
        return StopAll3DAmbience();
    }
    // Unlike music, where a failed start lets the old tune go on, a place without ambience sends
    // the old one out.
    if (_curContext->PlayAmbience())
        _soundFader.FadeIn(
            _curContext->ambience, _curContext->fadeSpeed,
            BackgroundSoundTables::Ambience().GetVolume(_curContext->type, _curContext->subType, _curContext->ambience->Clip()),
            AmbienceTag, OnFinishedFadeOut);
    else _soundFader.FadeOut(AmbienceTag);
    Play3DAmbiences();
}

// ---- ambiences with a place ----

void BackgroundSoundManager::Play3DAmbiences() {
    // Needs a current context; both callers have one by then.
    const CategoryType type = _curContext->type;
    // A category is gathered once and then reused until UnloadAll3DAmbience clears the list.
    if (std::none_of(_3DAmbienceContexts.begin(), _3DAmbienceContexts.end(), [&](const auto& c) { return c.type == type; })) {
        Ambience3DContext made{type, {}};
        for (GameObject* object : BackgroundSoundTables::Ambience().Get3DAmbience(type))
            if (Ambience3D* ambience = object->GetInChildren<Ambience3D>(true)) {
                // Init leaves the source at volume 0 and stopped. It is started further down and
                // gets its loudness from OnUpdateAmbience.
                ambience->Init();
                made.ambiences.push_back(ambience);
            }
        // A category in which nothing was found isn't noted, so the table is asked again next
        // time.
        if (!made.ambiences.empty()) _3DAmbienceContexts.push_back(std::move(made));
    }
    for (const Ambience3DContext& context : _3DAmbienceContexts)
        for (const Ref<Ambience3D>& ambience : context.ambiences) {
            AudioSource* audio = ambience ? ambience->Audio() : nullptr;
            if (!audio) continue;
            // Those of other categories are stopped but stay in the list, ready for when their
            // place comes back.
            if (context.type != type) {
                audio->Stop();
                continue;
            }
            SoundManager::Instance().AddNonRecyclableSource(*audio);  // no other sound may take its clip's place
            SoundManager::Instance().Play3D(audio, true);
        }
}

void BackgroundSoundManager::StopAll3DAmbience() {
    for (const Ambience3DContext& context : _3DAmbienceContexts)
        for (const Ref<Ambience3D>& ambience : context.ambiences)
            if (AudioSource* audio = ambience ? ambience->Audio() : nullptr) audio->Stop();
}

void BackgroundSoundManager::UnloadAll3DAmbience() {
    for (const Ambience3DContext& context : _3DAmbienceContexts)
        for (const Ref<Ambience3D>& ambience : context.ambiences) {
            // The sound is stopped before its object is destroyed, since the clip is reached
            // through that object.
            if (AudioSource* audio = ambience ? ambience->Audio() : nullptr) SoundManager::Instance().StopSound(audio->Clip());
            if (ambience) ambience->Object().Destroy();
        }
    // With the list empty, the next call of Play3DAmbiences gathers the ambiences anew.
    _3DAmbienceContexts.clear();
}

// ---- for screens ----

void BackgroundSoundManager::PauseSound() {
    // Without a context there is nothing to hold, and _isPaused stays false.
    if (!_curContext) return;
    _isPaused = true;
    _curContext->Pause();
}
void BackgroundSoundManager::ResumeSound() {
    if (!_curContext) return;
    // A context that came in during the pause isn't started here but by the next OnUpdate.
    _isPaused = false;
    _curContext->Resume();
}
void BackgroundSoundManager::PauseSoundFor(const Living& owner) {
    pausers.Add(owner);
    PauseSound();
}
void BackgroundSoundManager::ResumeSoundFor(const Living& owner) {
    // With two owners the sound comes back when the second one lets go. ResumeSound called
    // directly doesn't ask the owners.
    if (pausers.Remove(owner) && pausers.IsEmpty()) ResumeSound();
}
void BackgroundSoundManager::AdjustVolume(float change) {
    if (_curContext) _curContext->AdjustVolume(change);
}

// Stops nothing by itself: sounds given to the fader stay with it and play on. As no context is
// left, the next request starts afresh even for the same category.
void BackgroundSoundManager::Forget() {
    _curContext = _nextContext = nullptr;
    _isPaused = false;  // nobody could resume what is gone
}

void BackgroundSoundManager::ForceFadeOutAll(float fadeSpeed) {
    Forget();
    // Queued sounds are included, and each takes this speed in place of its own. With 0 those that
    // play fall silent at the fader's next update.
    _soundFader.FadeOutAll(fadeSpeed);
    StopAll3DAmbience();
}

BackgroundSoundManager::SoundContext BackgroundSoundManager::CreateSoundContextByView(ViewType view) const {
    SoundContext context;
    if (const ScreenFacts& facts = Screens::Of(view); facts.music) context = Context(facts.music(Screens::StateOf(view)));
    else TakeSoundOfPlaceBelow(context);
    // Worked out last, because the search below may have changed the type.
    context.isNonMusic = BackgroundSoundTables::Music().IsNonMusic(context.type, context.subType);
    return context;
}

BackgroundSoundManager::SoundContext BackgroundSoundManager::CreateSoundContextByViewContext(const ViewContext& view) const {
    const ViewBase* owner = view.GetOwner<ViewBase>();
    // A part of a screen without music of its own gives a default context.
    const auto music = owner ? Screens::Of(owner->ViewType()).musicOfSubScreen : nullptr;
    return music ? Context(music(view.GetName())) : SoundContext();
}

void BackgroundSoundManager::OnAfterStartupView(ViewBase& view) {
    // A battle's sound comes from its facts, not from its screen. If currentBattle is unset or
    // returns false, the sound stays as it was.
    if (view.ViewType() == ViewType::BattleView) {
        BattleSoundFacts battle;
        bool isCutsceneOnly = false;
        if (currentBattle && currentBattle(battle, isCutsceneOnly)) RefreshSoundContextByGameMode(battle, isCutsceneOnly);
        return;
    }
    RefreshSoundContextByView(view.ViewType());
    // Taken off before it is added, so that a view started twice isn't heard twice.
    view.onAfterEnterViewContext.RemoveAllOf(this);
    view.onAfterEnterViewContext.Add(this, [this](ViewContext& context) { ChangeSoundContext(CreateSoundContextByViewContext(context)); });
}

void BackgroundSoundManager::OnBeforeCleanupView(ViewBase& view) {
    view.onAfterEnterViewContext.RemoveAllOf(this);
    ViewType top = ViewType::NoView;
    ViewLoader::Instance().TraverseStackFromTopToBottom([&](ViewType type, const Ptr<ViewParam>&) {
        top = type;
        // Stopping at the first one gives the top of the stack; an empty stack leaves NoView.
        return false;
    });
    // Closing CampView with AdventureView on top ends all sound at speed 0, as does any cleanup
    // with BattleView on top. In other cases the sound goes on until another context comes.
    if (top == ViewType::BattleView || (top == ViewType::AdventureView && view.ViewType() == ViewType::CampView)) ForceFadeOutAll(0);
}

// ---- for battles ----

bool BackgroundSoundManager::IsInBattleView() const { return ViewLoader::Instance().CurrentViewType() == ViewType::BattleView; }

void BackgroundSoundManager::RefreshSoundContextByGameMode(const BattleSoundFacts& battle, bool isCutsceneOnly) {
    // Each call outdates the starts handed out before. If start 3 still waits for its cutscene
    // when a call makes the turn 4, start 3 does nothing when it comes. Counting before the return
    // lets a cutscene-only call cancel a waiting start, too.
    const int32_t turn = ++introCutsceneTurn;
    if (isCutsceneOnly) return Forget();
    const SoundContext context = Context(SoundOfBattle(battle), 0.2f);
    // The start may be called much later, so it holds a Ref and checks it instead of relying on
    // `this`.
    const Ref<BackgroundSoundManager> self = this;
    const auto start = [self, context, turn] {
        if (self && self->introCutsceneTurn == turn) self->ChangeSoundContext(context);
    };
    // When introCutscene returns true, it has taken over the start; if it is unset or returns
    // false, the music begins right away.
    if (!introCutscene || !introCutscene(start)) start();
}

void BackgroundSoundManager::OnStageTrigger(CategoryType type) {
    if (IsInBattleView()) ChangeSoundContext(Context(type, 0.5f));
}
void BackgroundSoundManager::OnSurvivalPvpPhaseChanged(bool isWorldBossAlarm) {
    ChangeSoundContext(Context(isWorldBossAlarm ? CategoryType::SurvivalPvp_Phase2 : CategoryType::SurvivalPvp_Phase1, 0.5f));
}
void BackgroundSoundManager::OnChessBattleOverStep(bool isWin) {
    ChangeSoundContext(Context(isWin ? CategoryType::ChessBattleWin : CategoryType::ChessBattleLose, 0.5f));
}
void BackgroundSoundManager::OnArenaBossAdded(int32_t race) {
    if (IsInBattleView()) ChangeSoundContext(Context(SoundOfArenaBoss(race), 1));
}

void BackgroundSoundManager::OnActorDied(int32_t modeType, int32_t lost, int32_t alive) {
    constexpr int32_t Dominion = 1000, WorldBoss = 1003;
    const CategoryType type = CurCategoryType();
    // These categories keep their tune to the end, and SurviveAlone needn't be asked for again
    // with each further death.
    if (!IsInBattleView() || !_curContext || type == CategoryType::Pvp || type == CategoryType::SurviveAlone ||
        type == CategoryType::SpawnBoss)
        return;
    // Two lost and one alive brings the tune. None lost and one alive doesn't, as whoever came
    // alone hasn't outlived anybody.
    if (modeType != Dominion && modeType != WorldBoss && lost > 0 && alive == 1)
        ChangeSoundContext(Context(CategoryType::SurviveAlone, 0.2f));
}

void BackgroundSoundManager::OnActorSelectedByCollectionView(int32_t race) {
    SoundContext context = Context(CategoryType::HeroTheme_Base, 1);
    // The race tells the heroes' tunes apart: all share one category, and without it another hero
    // would count as the same place.
    context.subType = race;
    ChangeSoundContext(context);
}

}  // namespace game
