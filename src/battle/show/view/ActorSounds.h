#pragma once

#include "battle/rules/actor/ActorSystem.h"
#include "engine/object/Event.h"

namespace game {

class SoundHandle;

/// What is heard of one fighter: the sounds that his animations name, and the blows that he takes or evades.
class ActorSounds : public ISoundSystem {
public:
    /// What blows sound like, before the first one lands.
    static void Preload();
    /// One of the takes of a clip that an action names, and another than last time.
    static String TakeOf(const String& clip);

    void Init(IActor& actor) override;
    void PlaySound(const String& clipName, bool loop, bool use2D) override;
    void StopAllLoopSound() override;

private:
    IActor* _body = nullptr;
    std::vector<Ptr<SoundHandle>> _loops;
    bool _follows = false;  // his steps are heard from the first sound that loops
};

}  // namespace game
