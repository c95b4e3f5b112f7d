/*
 * Shows and sets the volumes of music, effects and voices, and lets the player choose the language
 * of the voices. A Group ties the name of a volume to its bar, label and mute switcher, so all
 * three share the same code. SoundManager keeps the volume in whole percent, and silence is simply
 * volume 0. Each change is written there first and then read back to redraw the group.
 */
#include "screens/option/UIOptionSound.h"

#include <cmath>

#include "core/GlobalSaveData.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/LastClick.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "server/GameClient.h"
#include "sound/SoundManager.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIMessagePopup.h"

namespace game {

MEMBERS(UIOptionSound, barMusicVolumeRate, barEffectVolumeRate, barVoiceVolumeRate, labelMusicVolume, labelEffectVolume, labelVoiceVolume,
        switcherIsMuteMusic, switcherIsMuteEffect, switcherIsMuteVoice, switcherByVoiceLanguageCode)
METHODS(UIOptionSound, OnChangeMusicVolume, OnChangeEffectVolume, OnChangeVoiceVolume, ToggleMuteMusic, ToggleMuteEffect, ToggleMuteVoice,
        OnSelectVoiceLanguageCodeButton)

void UIOptionSound::OnStart() {
    for (const Group& group : {Music(), Effect(), Voice()}) RefreshVolumeInfo(group);
    Switch(switcherByVoiceLanguageCode, GlobalSaveData::Instance().VoiceLanguageCode());
}

void UIOptionSound::RefreshVolumeInfo(const Group& group) {
    const int32_t volume = SoundManager::Instance().GetUserVolume(group.name);
    // Setting the bar can call the handler for its change. Without the flag FollowBar would take
    // that for the player's hand, write the volume and come back here.
    showing = true;
    if (group.bar) group.bar->Set(float(volume) / 100);
    showing = false;
    Write(group.label, Format("{0}%", volume));
    Switch(group.mute, volume < 1);
}

void UIOptionSound::FollowBar(const Group& group) {
    if (showing || !group.bar) return;
    // Rounded to the nearest percent: a bar at 0.456 gives 46, and the refresh then puts it at
    // 0.46.
    SoundManager::Instance().SetUserVolume(group.name, int32_t(std::lround(group.bar->Value() * 100)));
    RefreshVolumeInfo(group);
}
void UIOptionSound::OnChangeMusicVolume() { FollowBar(Music()); }
void UIOptionSound::OnChangeEffectVolume() { FollowBar(Effect()); }
void UIOptionSound::OnChangeVoiceVolume() { FollowBar(Voice()); }

void UIOptionSound::ToggleMute(const Group& group) {
    SoundManager& sound = SoundManager::Instance();
    // The former volume isn't remembered: 35 becomes 0, and the next toggle makes it 100.
    sound.SetUserVolume(group.name, sound.GetUserVolume(group.name) < 1 ? 100 : 0);
    RefreshVolumeInfo(group);
    GetWorld().Service<LastClick>().isDone = true;  // a double click silences, and doesn't sound again at once
}
void UIOptionSound::ToggleMuteMusic() { ToggleMute(Music()); }
void UIOptionSound::ToggleMuteEffect() { ToggleMute(Effect()); }
void UIOptionSound::ToggleMuteVoice() { ToggleMute(Voice()); }

void UIOptionSound::OnSelectVoiceLanguageCodeButton(const String& code) {
    if (code == GlobalSaveData::Instance().VoiceLanguageCode()) return;
    // The choice is shown at once but saved only on a yes. Any other answer switches back to the
    // saved code, if the page is still there; a yes doesn't need the page.
    Switch(switcherByVoiceLanguageCode, code);
    UIMessagePopup::Show(Empty, Localizer::LT("code.uioptionsound.1"), Empty, UIMessagePopup::OwnNo,
                         [self = Ref<UIOptionSound>(this), code](UIPopupResult result) {
        if (result == UIPopupResult::Yes) {
            GlobalSaveData::Instance().SetVoiceLanguageCode(code);
            GameClient::Instance().Disconnect();  // the login fetches those voices
        } else if (self && self->switcherByVoiceLanguageCode) {
            self->switcherByVoiceLanguageCode->Switch(GlobalSaveData::Instance().VoiceLanguageCode());
        }
    });
}

}  // namespace game
