/*
 * Keeps at most one configured effect alive on a widget. _curEffectConfig is what should play and
 * _effect what does play: Release drops only the effect, Hide drops both, and OnUpdate calls Show
 * each frame to bring a wanted effect back once it can be seen.
 */
#include "showcase/UIEffectTexture.h"

#include "battle/show/effect/EffectHelper.h"
#include "core/MersenneTwister.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "showcase/UIEffectUtil.h"

namespace game {

RECORD_IN(UIEffectTexture, EffectConfig, key, prefabPath, pos, autoStart, autoHide)
MEMBERS(UIEffectTexture, parent, effectConfig)

void UIEffectTexture::OnEnable() {
    // Each Spawn ends the one before, so of several that start by themselves the last remains.
    for (const auto& config : effectConfig)
        if (config && config->autoStart) Spawn(config->key.View());
}

void UIEffectTexture::Spawn(std::string_view key) {
    Hide();
    // Hide has just emptied the choice, so the first record with this key wins.
    for (const auto& config : effectConfig)
        if (config && config->key == key && !_curEffectConfig) _curEffectConfig = config;
    Show();
}
void UIEffectTexture::SpawnRandom() {
    if (!effectConfig.empty()) Spawn(effectConfig[size_t(MersenneTwister::Range(0, int32_t(effectConfig.size()) - 1))]->key.View());
}
void UIEffectTexture::SetEffect(const String& key, const String& prefabPath) {
    for (const auto& config : effectConfig)
        if (config->key == key) return;
    effectConfig.push_back(std::make_shared<EffectConfig>(EffectConfig{key, prefabPath, {}, false, false}));
}

void UIEffectTexture::Show() {
    if (!_curEffectConfig || _effect || !IsActive() || (parent && !parent->IsActive())) return;
    _effect = UIEffectUtil::AttachEffect(_curEffectConfig->prefabPath, Object(), Object().Layer());
    if (!_effect) return;
    _effect->SetLocalPosition(_curEffectConfig->pos * UnitsPerWorld);
    _lifeTime = EffectHelper::GetEffectLifeTime(*_effect);
}
void UIEffectTexture::Hide() {
    _curEffectConfig = nullptr;
    Release();
}
void UIEffectTexture::Release() {
    if (_effect) _effect->Destroy();
    _effect = nullptr;
}

void UIEffectTexture::OnUpdate() {
    if (!_curEffectConfig) return;
    // The choice is kept, so the effect starts afresh when the parent is seen again.
    if (parent && !parent->IsActive()) return Release();
    Show();
    // The time runs down only for effects that hide themselves, because the checks before it cut
    // the expression short.
    if (!_effect || !_curEffectConfig->autoHide || (_lifeTime -= GetWorld().Clock().delta) > 0) return;
    Hide();
}

}  // namespace game
