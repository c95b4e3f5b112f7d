#pragma once

#include "core/Game.h"
#include "engine/base/String.h"
#include "engine/object/Component.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
class UIProgressBar;
}  // namespace engine

namespace game {

/// The options' page about what is heard: three volumes, each of which can be silenced, and the language of the voices.
class UIOptionSound : public Component {
    COMPONENT(UIOptionSound, Component)
public:
    void OnChangeMusicVolume();
    void OnChangeEffectVolume();
    void OnChangeVoiceVolume();
    void ToggleMuteMusic();
    void ToggleMuteEffect();
    void ToggleMuteVoice();
    void OnSelectVoiceLanguageCodeButton(const String& code);

protected:
    void OnStart() override;

private:
    struct Group {
        const char* name;
        Ref<UIProgressBar>& bar;
        Ref<UILabel>& label;
        Ptr<UISwitcherByBool>& mute;
    };
    Group Music() { return {"MusicVolume", barMusicVolumeRate, labelMusicVolume, switcherIsMuteMusic}; }
    Group Effect() { return {"EffectVolume", barEffectVolumeRate, labelEffectVolume, switcherIsMuteEffect}; }
    Group Voice() { return {"VoiceVolume", barVoiceVolumeRate, labelVoiceVolume, switcherIsMuteVoice}; }
    void RefreshVolumeInfo(const Group& group);
    void FollowBar(const Group& group);
    void ToggleMute(const Group& group);

    Ref<UIProgressBar> barMusicVolumeRate, barEffectVolumeRate, barVoiceVolumeRate;
    Ref<UILabel> labelMusicVolume, labelEffectVolume, labelVoiceVolume;
    Ptr<UISwitcherByBool> switcherIsMuteMusic, switcherIsMuteEffect, switcherIsMuteVoice;
    Ptr<UISwitcherByString> switcherByVoiceLanguageCode;
    bool showing = false;  // a bar that is being set isn't moved by the player
};

}  // namespace game
