#pragma once

#include "core/Game.h"
#include "data/SoundCategory.h"
#include "engine/base/Dict.h"
#include "engine/base/List.h"
#include "engine/base/Ptr.h"
#include "ui/ViewType.h"

namespace game {

class ViewParam;

/// How a screen is open: its title, music or world may depend on it.
struct ScreenState {
    const ViewParam* param = nullptr;  // null: it isn't open
    int32_t tab = 0;                   // what its view answers to GetCurTabMenuType
    template <class T>
    const T* Param() const {
        return dynamic_cast<const T*>(param);
    }
};

/// One thing about a screen: always the same, or told by a function whenever somebody asks.
template <class T>
class ScreenFact {
public:
    using Tell = T (*)(const ScreenState& state);
    ScreenFact() = default;
    template <class F>
    ScreenFact(F fact) : isKnown(true) {
        if constexpr (std::is_convertible_v<F, Tell>) tell = fact;
        else always = T{fact};
    }
    explicit operator bool() const { return isKnown; }
    T operator()(const ScreenState& state) const { return tell ? tell(state) : always; }
    /// Null: it isn't said, or changes.
    const T* Always() const { return isKnown && !tell ? &always : nullptr; }

private:
    T always{};
    Tell tell = nullptr;
    bool isKnown = false;
};

/// A literal is the key of a text, a String is the text.
struct ScreenTitle {
    const char* key = nullptr;
    String text;
    ScreenTitle() = default;
    ScreenTitle(const char* key) : key(key) {}
    ScreenTitle(String text) : text(std::move(text)) {}
};

struct ScreenMusic {
    SoundCategory category = SoundCategory::None;  // None: what plays goes on
    float fadeSpeed = 0.2f;                        // 0: at once
    int32_t subType = -1;                          // a language; -1: any
    bool playsToEnd = false;                       // before another screen's music begins
    ScreenMusic() = default;
    ScreenMusic(SoundCategory category, float fadeSpeed = 0.2f) : category(category), fadeSpeed(fadeSpeed) {}
};

/// What stands at the top of a screen: nothing, who plays, or the way back and the title.
enum class Bar : int32_t { None, Portrait, Backable, GuildPortrait };

/// What hides a screen while its world is loaded: a plain cover, or a picture and a tip. Nowhere: it just appears, and with
/// NowhereAndBack the one after it does, too.
enum class Cover : uint8_t { Plain, Camp, Road, Plaza, Battle, BattleWithoutTip, Nowhere, NowhereAndBack };

/// What a screen is to those that are opened over it: nothing, the world that they stand in, or a base, whose music goes on, too, and
/// which stays on the way back whatever is pushed.
enum class ScreenGround : uint8_t { None, World, Base };

/// Everything that others want to know of a screen. What isn't said is as most screens have it.
struct ScreenFacts {
    int32_t number = 0;                   // a new screen's own, which stays: it is stored. ViewType has those of older ones
    Ptr<ViewParam> (*param)() = nullptr;  // when it is opened without one. A Screen makes its class's own
    bool needsParam = false;              // it can't be opened without one
    ScreenFact<ScreenTitle> title{};      // otherwise the game's name
    ScreenFact<ScreenMusic> music{};      // otherwise that of the base below
    bool isHeardAbove = true;             // its ambience, on screens that keep its music
    ScreenMusic (*musicOfSubScreen)(const String& name) = nullptr;
    ScreenFact<List<String>> scene{};  // otherwise the world of the screen below
    bool loadsSceneAnew = false;       // though it is there already
    Cover cover = Cover::Plain;
    Bar bar = Bar::Backable;
    bool hasPurses = true;  // in the bar
    ScreenGround ground = ScreenGround::None;
    bool glows = true;                              // lamps and fire in its world. In battles bright effects must be told apart
    bool isBeforeGame = false;                      // nobody has signed in, and content may be missing
    List<ViewType> beneath = {ViewType::CampView};  // when a scene opens with it
    bool fillsWideWindows = true;                   // otherwise its picture stays 16:9
    bool keepsLines = false;                        // the one to the yard, or to a room: from here one goes back there
    bool isQuiet = false;                           // notices of deeds wait until it is left
};

struct Screens {
    static const ScreenFacts& Of(ViewType type);
    /// How it is open now, or was last.
    static ScreenState StateOf(ViewType type);

    using Facts = Dict<int32_t, ScreenFacts>;  // by ViewType
    static Facts& Declared();
    static void Declare(const char* view, ScreenFacts facts);
};

/// Declares a screen, beside its class:
///
///     const Screen<ForgeView> screen({.title = "ui.forge.title", .music = SoundCategory::ForgeViewSmith});
///     const Screen<LanternLogView> screen({.number = 290, .title = "ui.lanternlog.title"});
template <class ViewT>
struct Screen {
    explicit Screen(ScreenFacts facts = {}) {
        using ParamT = typename ViewT::ParamType;
        if (!facts.param && !facts.needsParam) facts.param = [] { return Ptr<ViewParam>(std::make_shared<ParamT>()); };
        Screens::Declare(ViewT::StaticType().name, std::move(facts));
    }
};

}  // namespace game
