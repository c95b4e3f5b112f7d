#pragma once

#include <array>

#include "core/Singleton.h"
#include "sound/SoundHandle.h"

namespace game {

enum class VoiceLayer : int32_t { Speech, System, Max };

/// Plays spoken lines by the keys of their texts: one at a time on each layer. They end with the screen.
class VoicePlayer : public Component, public Singleton<VoicePlayer> {
    COMPONENT(VoicePlayer, Component)
public:
    static constexpr const char* ObjectName = "~VoicePlayer";

    /// Null when nobody has recorded the line; the layer's last one then goes on.
    Ptr<SoundHandle> Play(VoiceLayer layer, const String& key);
    /// Nothing but full stops: there is one recording for all of them.
    static bool IsEllipsis(std::string_view text);

protected:
    void OnCreate() override;

private:
    std::array<Ptr<SoundHandle>, size_t(VoiceLayer::Max)> _handles;
};

}  // namespace game
