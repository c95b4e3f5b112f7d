#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/Ptr.h"
#include "engine/base/String.h"
#include "engine/object/Event.h"
#include "engine/object/Routine.h"

namespace game {

/// How the client of the servers speaks to its player. The interface stands above it and takes this place when the program starts; without
/// one nothing is shown, and nobody wants to try again.
class PlayerVoice {
public:
    virtual ~PlayerVoice() = default;
    /// The player waits and touches nothing. Gives the handle for Release; `message` may change meanwhile.
    virtual int32_t Block(const String& message);
    virtual void Release(int32_t handle);
    virtual void SetMessage(const String& message);
    /// Comes and goes by itself.
    virtual void Alert(const String& message);
    /// Stands above all else until the player has closed it.
    virtual void Tell(const String& message, Func<void()> closed = nullptr);
    /// Ends with the player's answer.
    virtual Routine AskRetry(Ptr<bool> wantsTo);

    static PlayerVoice& Current() { return *current; }

    /// He has heard why the server has refused him something; told by the key of the reason. Whoever keeps a copy of what others change,
    /// too, may be behind.
    static inline Event<const String&> Refused;
    /// An answer got lost, or is late, and is asked for again (true); it has come (false). The servers may have done long ago what he waits
    /// for.
    static inline Event<bool> AnswerIsLate;

protected:
    static PlayerVoice* current;
};

}  // namespace game
