#pragma once

#include "engine/object/Component.h"

namespace game {

class UIModelViewer;
struct SpeechModelAnimationConfig;
struct SpeechParam;

/// Who speaks, alive beside his words, in the place of his portrait.
class SpeechFigure : public Component {
    COMPONENT(SpeechFigure, Component)
public:
    void Show(const SpeechParam& param);
    /// He stays where he is while the same one goes on.
    static void Show(UIModelViewer& viewer, const SpeechModelAnimationConfig& framing, int32_t race, int32_t costume, const String& pose);

private:
    Ref<UIModelViewer> modelViewer;
    float closer = 1, higher = 1;  // than tables frame the whole figure: a small place shows a face
};

}  // namespace game
