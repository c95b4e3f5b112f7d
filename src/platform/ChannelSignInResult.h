#pragma once

#include "core/Game.h"
#include "engine/base/String.h"

namespace engine {
struct EnumType;
struct RecordType;
}  // namespace engine

namespace game {

/// Companies with whose accounts players can sign in.
enum class ChannelType : int32_t { Google, Facebook, GameCenter, Naver, Line, Twitter, Apple };
const EnumType* EnumNames(const ChannelType*);

/// What came of one attempt. It succeeded when it gave an account.
struct ChannelSignInResult {
    String cid;    // the account's id there
    String token;  // by which the game server asks whether that is true
    String errorMessage;
    bool IsOk() const { return !cid.empty(); }
    static const RecordType Type;
};

}  // namespace game
