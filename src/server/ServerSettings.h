#pragma once

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

/// What this client and its servers must hold alike. None of it proves who anybody is.
struct ServerSettings {
    String scheme = "http";  // https where the servers offer it
    String entryHost = "127.0.0.1";
    int32_t entryPort = 10000;
    String gameHost = "127.0.0.1";
    int32_t gamePort = 10100;
    String contentUrl;  // where new content comes from; empty: what is built in is all there is
    String keyModulus = "bR4OdEy41UJx6WXrYMdr7F+nWx4ZBBbPDk5P55JlOOK=";
    String validationCode = "standin1";
    int32_t channel = 1;  // the shop that this build came from
    String chatHost = "127.0.0.1";
    int32_t chatPort = 10200;  // where the chat is asked for its rooms

    static ServerSettings& Instance();
    /// From one line of JSON with the ports of servers on this machine: {"entry":1,"game":2,"content":3,"chat":4}. False when it is none.
    bool UseLocalPorts(std::string_view json);
};

}  // namespace game
