/*
 * Signs players in and remembers an id and a token for each kind of account, in memory. A guest's
 * pair is made here and stored in the save data; the other kinds get theirs from ChannelSignIn,
 * whose answer may come later. SignIn fills the entry, GetAuthId and GetAuthToken read it, and
 * SignOut removes it. A failure leaves its message in lastMessage.
 */
#include "platform/Auth.h"

#include <stdexcept>

#include "core/GlobalSaveData.h"
#include "core/crypto/Cipher.h"
#include "engine/base/Dict.h"
#include "engine/base/PerWorld.h"
#include "engine/record/Record.h"
#include "platform/ChannelSignIn.h"
#include "platform/PlatformPlugin.h"

namespace game::SDK {

using AuthType = Auth::AuthType;
RECORD_ENUM_NAMED(Auth::AuthType, "AuthType", None, Dev, Guest, Google, Facebook, Naver, GameCenter, Line, Twitter, Apple)

namespace {

struct AuthData {
    String id, token;
};
PerWorld<Dict<int32_t, AuthData>> signedIn;
PerWorld<String> lastMessage;

// The kinds that SignOutOfProviders goes through. The guest isn't among them and so stays signed
// in.
constexpr AuthType Providers[] = {AuthType::Google, AuthType::Facebook, AuthType::Naver, AuthType::Line, AuthType::Twitter};

ChannelType ChannelOf(AuthType type) {
    switch (type) {
        case AuthType::Google:
            return ChannelType::Google;
        case AuthType::Facebook:
            return ChannelType::Facebook;
        case AuthType::Naver:
            return ChannelType::Naver;
        case AuthType::GameCenter:
            return ChannelType::GameCenter;
        case AuthType::Line:
            return ChannelType::Line;
        case AuthType::Twitter:
            return ChannelType::Twitter;
        case AuthType::Apple:
            return ChannelType::Apple;
        // None, Dev and Guest have no channel and end here, so those kinds have to be sorted out
        // before the call.
        default:
            throw std::logic_error("no company signs in this kind of account");
    }
}

/// In the usual form of 8-4-4-4-12 hexadecimal digits.
String RandomGuid() {
    Bytes bytes = RandomBytes(16);
    // Marks the id as a random one, version 4: the upper half of this byte becomes 4, so 0xAB
    // turns into 0x4B.
    bytes[6] = uint8_t((bytes[6] & 0x0F) | 0x40);
    // The two top bits become 10, the standard variant: 0xFF turns into 0xBF.
    bytes[8] = uint8_t((bytes[8] & 0x3F) | 0x80);
    std::string text;
    for (size_t i = 0; i < bytes.size(); ++i) {
        if (i == 4 || i == 6 || i == 8 || i == 10) text += '-';
        text += "0123456789abcdef"[bytes[i] >> 4];
        text += "0123456789abcdef"[bytes[i] & 15];
    }
    return text;
}

String RandomToken(size_t length) {
    constexpr std::string_view Signs = "0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
    std::string text;
    // There are 62 signs, so bytes from 248 up are thrown away and each sign is left with exactly
    // four byte values. A batch can therefore fall short, and another is drawn until the length is
    // reached.
    while (text.size() < length)
        for (const uint8_t byte : RandomBytes(length))
            if (byte < 4 * Signs.size() && text.size() < length)
                text += Signs[byte % Signs.size()];  // the rest would favour the first signs
    return text;
}

void SignInGuest() {
    if (signedIn->Contains(int32_t(AuthType::Guest))) return;
    GlobalSaveData& save = GlobalSaveData::Instance();
    // Id and token belong together: if either is missing, both are made anew.
    if (save.GuestAuthId().empty() || save.GuestAuthToken().empty()) {
        save.SetGuestAuthId(RandomGuid());
        save.SetGuestAuthToken(RandomToken(16));
    }
    (*signedIn)[int32_t(AuthType::Guest)] = {save.GuestAuthId(), save.GuestAuthToken()};
}

}  // namespace

void Auth::Init() {
    // Only a guest account that already exists is taken up at the start; a new one waits until the
    // player chooses it.
    if (!GlobalSaveData::Instance().GuestAuthId().empty()) SignInGuest();
}

bool Auth::IsOffered(AuthType authType) {
    // Has to come first, as ChannelOf throws for these two.
    if (authType == AuthType::None || authType == AuthType::Dev) return false;
    return authType == AuthType::Guest || PlatformPlugin::Instance().HasSignIn(ChannelOf(authType));
}

void Auth::SignIn(AuthType authType, Func<void(SignInResult)> callback) {
    if (authType == AuthType::Dev) return callback(SignInResult::Failed);
    if (authType == AuthType::Guest) {
        SignInGuest();
        return callback(SignInResult::Ok);
    }
    // The lambda holds its own copy of the callback, because the answer may come after this call
    // has returned.
    ChannelSignIn::SignIn(ChannelOf(authType), [authType, callback](const ChannelSignInResult& result) {
        // A failure leaves an earlier entry of this kind in place, and a success doesn't clear the
        // last message.
        if (result.IsOk()) (*signedIn)[int32_t(authType)] = {result.cid, result.token};
        else *lastMessage = result.errorMessage;
        callback(result.IsOk() ? SignInResult::Ok : SignInResult::Failed);
    });
}

void Auth::SignOut(AuthType authType) {
    // Only kinds that were signed in get as far as ChannelOf, and the guest is excluded, so it
    // doesn't throw here. The guest's stored account remains, and SignIn will find it again.
    if (signedIn->Remove(int32_t(authType)) && authType != AuthType::Guest) ChannelSignIn::ClearCache(ChannelOf(authType));
}
void Auth::SignOutOfProviders() {
    for (const AuthType provider : Providers) SignOut(provider);
}

void Auth::Cancel(AuthType authType) {
    if (authType != AuthType::Dev && authType != AuthType::Guest) ChannelSignIn::Cancel(ChannelOf(authType));
}

// Returns a copy, which outlives a later SignOut.
String Auth::GetAuthId(AuthType authType) {
    const AuthData* data = signedIn->Find(int32_t(authType));
    return data ? data->id : String(Empty);
}
String Auth::GetAuthToken(AuthType authType) {
    const AuthData* data = signedIn->Find(int32_t(authType));
    return data ? data->token : String(Empty);
}
const String& Auth::GetLastMessage() { return *lastMessage; }

}  // namespace game::SDK
