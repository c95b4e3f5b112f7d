#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"
#include "engine/object/Tween.h"
#include "text/Localizer.h"

namespace engine {
class UILabel;
class UIPanel;
}  // namespace engine

namespace game {

/// A short message that pops in, drifts up a little and fades, without taking touches. A new one replaces the old. Runs in real time.
class UIAlertBase : public Component {
    COMPONENT(UIAlertBase, Component)
public:
    /// `callback` hears once when nothing moves any more.
    void PlayAnim(Func<void()> callback = nullptr);
    bool IsPlayingAnim() const;
    void HideImmediately();

protected:
    Ref<UIPanel> alphaPanel;
    float duration = 2;

private:
    void Ended();
    TweenHandle _alphaDesc, _moveDesc, _scaleDesc;
    Func<void()> _callback;
};

/// The notice that every screen uses. One object in each scene.
class UIAlert : public UIAlertBase {
    COMPONENT(UIAlert, UIAlertBase)
public:
    static void Show(const String& text, bool useSound = true);
    /// Says the words of this key, with the sound of what can't be done.
    template <class... Values>
    static void Refuse(std::string_view key, const Values&... values) {
        Show(Words(key, values...));
    }
    /// The same without a sound: nothing was refused.
    template <class... Values>
    static void Tell(std::string_view key, const Values&... values) {
        Show(Words(key, values...), false);
    }
    static void Close();
    void SetText(const String& text);

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    template <class... Values>
    static String Words(std::string_view key, const Values&... values) {
        if constexpr (sizeof...(values) == 0) return Localizer::LT(key);
        else return Localizer::LTFormat(key, values...);
    }

    Ref<UILabel> label;
};

}  // namespace game
