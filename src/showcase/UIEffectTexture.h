#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/object/Component.h"
#include "engine/record/Record.h"
#include "engine/ui/UIWidget.h"

namespace game {

/// An effect among the widgets: a glow around a prize, sparks over a button. Its template is measured in units of the world, of which one
/// covers 360 of the interface.
///
///     glow->Spawn("default");
class UIEffectTexture : public Component {
    COMPONENT(UIEffectTexture, Component)
public:
    struct EffectConfig {
        String key, prefabPath;
        Vec3 pos;  // from the widget's middle
        bool autoStart = false;
        bool autoHide = false;  // once it has played out
        static const RecordType Type;
    };

    /// Ends what played before. An unknown key shows nothing.
    void Spawn(std::string_view key);
    void SpawnRandom();
    void Hide();
    /// For effects that code adds.
    void SetEffect(const String& key, const String& prefabPath);

    Ref<UIWidget> parent;  // while this one isn't seen there is no effect

protected:
    void OnEnable() override;
    void OnDisable() override { Release(); }  // it comes back with its widget
    void OnUpdate() override;

private:
    void Show();
    void Release();

    List<Ptr<EffectConfig>> effectConfig;
    Ptr<EffectConfig> _curEffectConfig;
    Ref<GameObject> _effect;
    float _lifeTime = 0;
};

}  // namespace game
