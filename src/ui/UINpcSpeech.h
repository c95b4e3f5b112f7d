#pragma once

#include "core/Game.h"
#include "engine/base/String.h"
#include "engine/object/Component.h"

namespace engine {
class UILabel;
}

namespace game {

/// Somebody beside a screen talks: letter by letter on the label here, page by page when the text is longer than that, then from the
/// beginning again.
class UINpcSpeech : public Component {
    COMPONENT(UINpcSpeech, Component)
public:
    void Begin(const String& text);

protected:
    void OnCreate() override;

private:
    void ShowPage(String text);
    void OnTyped();

    float delay = 2;  // seconds between a written page and the next
    float charactersPerSecond = 30;
    Ref<UILabel> _label;
    String _fullText = Empty, _nextText = Empty;
    bool hasPages = false;
};

}  // namespace game
