/*
 * Covers the screen while views change. LoadingScreen::Begin picks one context, keeps it in `_ctx`
 * and lets it cover the screen and start the load; progress and errors then go to that context
 * until End. Without a context these calls do nothing, except that errors are still logged. The
 * context and the mark of the first change are kept per world, while the choosers are shared by
 * all worlds and survive Reset.
 */
#include "ui/LoadingScreen.h"

#include <charconv>

#include "core/MersenneTwister.h"
#include "data/tables/TextureTables.h"
#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "text/Localizer.h"
#include "ui/Screen.h"
#include "ui/UIBlockerManager.h"
#include "ui/UIScreenFade.h"

namespace game {
namespace {

PerWorld<bool> _shownBefore;
PerWorld<Ref<LoadingScreenContext>> _ctx;

// A static inside the function is built on first use, so choosers can be added even while other
// files' static objects are being constructed.
List<Func<LoadingScreenContext*(const LoadingScreen::Change&)>>& Choosers() {
    static List<Func<LoadingScreenContext*(const LoadingScreen::Change&)>> choosers;
    return choosers;
}

template <class T>
T& Make() {
    return Application::Instance()->GetWorld().Create("LoadingScreen").Add<T>();
}

String RandomTip() {
    const String count = Localizer::LT("Tip_Num");
    int n = 0;
    // Text without a leading number leaves `n` at 0, and there is no tip.
    std::from_chars(count.data(), count.data() + count.size(), n);
    return n < 1 ? String(Empty) : Localizer::LT("Tip_" + std::to_string(MersenneTwister::Range(0, n - 1)));
}

}  // namespace

MEMBERS(LoadingScreenContext)
MEMBERS(LoadingScreenContextEmpty)
MEMBERS(LoadingScreenContextFirst)
MEMBERS(LoadingScreenContextFade)

void LoadingScreenContext::OnCreate() { GetWorld().Keep(Object()); }

void LoadingScreen::AddChooser(Func<LoadingScreenContext*(const Change&)> chooser) { Choosers().push_back(std::move(chooser)); }
void LoadingScreen::Reset() {
    *_shownBefore = false;
    _ctx = nullptr;
}

void LoadingScreen::Begin(ViewType prev, ViewType target, Ptr<ViewParam> param, const List<String>& scenes, bool additive, float duration,
                          Func<void()> startLoad) {
    // A change that begins before the last one ended removes the old context without calling its
    // End, so the old cover isn't faded in from here.
    if (_ctx) _ctx->Object().Destroy();
    const Change change{prev, target, std::move(param), scenes, additive};
    const Cover cover = Screens::Of(target).cover;
    LoadingScreenContext* context = nullptr;
    // The order of these choices matters. The first change takes its own context whatever the
    // target, then a target without a cover decides, and only then are the choosers asked.
    if (!std::exchange(*_shownBefore, true)) context = &Make<LoadingScreenContextFirst>();
    else if (cover == Cover::Nowhere || cover == Cover::NowhereAndBack) context = &Make<LoadingScreenContextEmpty>();
    for (size_t i = 0; i < Choosers().size() && !context; ++i) context = Choosers()[i](change);
    // Leaving a NowhereAndBack view goes without a cover too, unless the way leads to Road or
    // Battle. A chooser's answer comes before this.
    if (!context && Screens::Of(prev).cover == Cover::NowhereAndBack && cover != Cover::Road && cover != Cover::Battle)
        context = &Make<LoadingScreenContextEmpty>();
    if (!context) {
        auto& fade = Make<LoadingScreenContextFade>();
        // Must be set before Begin, which reads the target and the scenes from it.
        fade.change = change;
        context = &fade;
    }
    // Stored before Begin, because some kinds call `startLoad` at once and the load may already
    // report progress or an error.
    _ctx = context;
    context->Begin(std::move(startLoad), duration);
}

void LoadingScreen::SetProgress(float value) {
    if (_ctx) _ctx->SetProgress(value);
}
void LoadingScreen::SetErrorMsg(const String& value) {
    LogError(value);
    if (_ctx) _ctx->SetErrorMsg(value);
}
void LoadingScreen::End() {
    if (_ctx) _ctx->End();
    _ctx = nullptr;
}

// ---- kinds ----

void LoadingScreenContextEmpty::Begin(Func<void()> startLoad, float) {
    UIBlockerManager::HoldFor(*this);
    startLoad();
}
void LoadingScreenContextEmpty::End() { Object().Destroy(); }  // which gives the block back

// The cover is put up with a duration of 0 and the load starts in the same call, without waiting
// for a fade.
void LoadingScreenContextFirst::Begin(Func<void()> startLoad, float) {
    UIBlockerManager::HoldFor(*this);
    _screenFade = UIScreenFade::Create(UIScreenFade::Type::Empty, true);
    if (_screenFade) _screenFade->FadeOut(nullptr, 0, 1);
    startLoad();
}
void LoadingScreenContextFirst::End() {
    if (_screenFade) _screenFade->FadeIn(nullptr);
    Object().Destroy();
}
void LoadingScreenContextFirst::SetErrorMsg(const String& value) {
    if (_screenFade) _screenFade->SetErrorMsg(value);
}

void LoadingScreenContextFade::Begin(Func<void()> startLoad, float duration) {
    using Type = UIScreenFade::Type;
    using Place = LoadingScreenBgTable::Place;
    struct Look {
        Type type = Type::Simple;
        Place picture = Place::Void;
        bool tip = false;
    } look;
    UIBlockerManager::HoldFor(*this);
    // Only a load that replaces scenes gets a picture, a tip and a bar. With no scenes, or with
    // scenes added to those present, the fade is of type Empty, but input is still held and the
    // load still starts through it.
    const bool covers = !change.sceneNamesToLoad.empty() && !change.isAdditiveSceneLoad;
    switch (Screens::Of(change.targetViewType).cover) {
        case Cover::Camp:
            look = {Type::Full, Place::Camp, true};
            break;
        case Cover::Road:
            look = {Type::Full, Place::Adventure, true};
            break;
        case Cover::Plaza:
            look = {Type::Full, Place::Plaza, true};
            break;
        case Cover::Battle:  // the first one of all comes before there is anything to give tips about
            if (Screens::Of(change.prevViewType).isBeforeGame) look.type = Type::SimpleWithProgress;
            else look = {Type::Full, Place::Battle, true};
            break;
        case Cover::BattleWithoutTip:
            look = {Type::Full, Place::Battle, false};
            break;
        default:
            break;
    }
    _screenFade = UIScreenFade::Create(covers ? look.type : Type::Empty, true);
    if (!_screenFade) return startLoad();  // without a cover the load goes on all the same
    if (covers) {
        _screenFade->SetBgTexture(LoadingScreenBgTable::Instance().GetTexture(look.picture));
        _screenFade->SetTip(look.tip ? RandomTip() : String(Empty));
        _screenFade->SetProgress(0);
    }
    // `startLoad` is handed to the fade, not called here: this is the one path on which the load
    // depends on the cover.
    _screenFade->FadeOut(std::move(startLoad), duration, 1);
}
void LoadingScreenContextFade::End() {
    // Given to FadeIn, not run here, since the picture is still in view while the cover goes. It
    // captures nothing because this object is destroyed right after, and it checks for the table,
    // which may be gone by then.
    const auto letGo = [] {
        if (LoadingScreenBgTable::HasInstance()) LoadingScreenBgTable::Instance().UnloadAll();
    };
    if (_screenFade) _screenFade->FadeIn(letGo);
    Object().Destroy();
}
void LoadingScreenContextFade::SetProgress(float value) {
    // A change without scenes has no load to measure, so its progress is dropped.
    if (_screenFade && !change.sceneNamesToLoad.empty()) _screenFade->SetProgress(value);
}
void LoadingScreenContextFade::SetErrorMsg(const String& value) {
    if (_screenFade) _screenFade->SetErrorMsg(value);
}

}  // namespace game
