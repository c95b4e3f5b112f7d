#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/base/String.h"

namespace game {

class IActor;

/// Somebody says what matters now: for a moment the fight is slow, and whom he speaks of has a mark.
void CallOut(IActor& speaker, const String& key, IActor& about);

/// A villain has the word: nobody else's is heard over it.
void Proclaim(IActor& villain, const String& key);

/// Whom it was said of, while he stands before that hero: what the player asks for without aiming is meant for him. Null: nobody.
IActor* CalledFoe(const IActor& hero);

/// The keys of all that is called out in the battle of that seed, whether somebody came to say it or not: whoever has lost it reads them.
/// Empty for battles before the last one.
List<String> CallsOf(int32_t battleSeed);

}  // namespace game
