#pragma once

#include "core/Game.h"
#include "engine/base/String.h"
#include "engine/object/Component.h"

namespace engine {
class UILabel;
}

namespace game {

/// Gives the label beside it, or the empty field, the words of a key, in the player's language, from its start and after every change of
/// language.
class UILabelLocalString : public Component {
    COMPONENT(UILabelLocalString, Component)
public:
    String key;

    void Localize();
    /// Somebody else writes this label now.
    void DontLocalize() { _dontLocalize = true; }
    /// Writes a label for good: no change of language brings the template's words back.
    static void Replace(engine::UILabel& label, const String& text);

protected:
    void OnStart() override { Localize(); }

private:
    bool _dontLocalize = false;
};

}  // namespace game
