/*
 * Keeps a screen's chess client and, when asked, searches for a server in a routine that tries
 * every two seconds. Connect and TryAgain begin with Close, which stops the search and then drops
 * the client; the search itself uses Open, since Close would stop it. A dropped client waits in
 * _former until the next update destroys it, so it may be dropped from inside its own callback.
 */
#include "screens/chess/ChessLine.h"

#include "chess/net/ChessVirtualClient.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "text/Localizer.h"
#include "ui/UIMessagePopup.h"

namespace game {

MEMBERS(ChessLine)

ChessLine& ChessLine::On(GameObject& screen) { return screen.GetOrAdd<ChessLine>(); }

void ChessLine::Drop() {
    if (!_client) return;
    _client->Shutdown();
    _former.push_back(std::move(_client));
}
void ChessLine::Close() {
    _search.Stop();
    Drop();
}
void ChessLine::CloseQuestion() {
    if (_question) _question->CloseWithResult(UIPopupResult::Ignore);
}
void ChessLine::AskToGoOn(const char* question, Func<void(bool)> answered) {
    _question = UIMessagePopup::Show(Empty, Localizer::LT(question), Empty, UIMessagePopup::OwnNo,
                                     [self = Ref(this), answered = std::move(answered)](UIPopupResult result) {
        if (!self || result == UIPopupResult::Ignore) return;
        self->Close();
        answered(result == UIPopupResult::Yes);
    });
}
void ChessLine::Open(const String& ip, int32_t port, Func<void(bool)> callback) {
    Drop();
    _client = MakeChessClient(ip);
    _client->Connect(ip, port, std::move(callback));
}
void ChessLine::Connect(const String& ip, int32_t port, Func<void(bool)> callback) {
    Close();
    Open(ip, port, std::move(callback));
}
void ChessLine::TryAgain(const String& ip, int32_t port, Func<void(int32_t, int32_t)> tell, Func<void(bool)> callback) {
    Close();
    _search = GetWorld().Start(*this, Search(ip, port, std::move(tell), std::move(callback)));
}

Routine ChessLine::Search(String ip, int32_t port, Func<void(int32_t, int32_t)> tell, Func<void(bool)> callback) {
    constexpr int32_t Tries = 3;
    constexpr float Between = 2;
    // Attempts are counted past Tries: after the third failure `callback` hears false once, and
    // the loop goes on with a fourth and a fifth until one succeeds or the routine is stopped.
    for (int32_t attempt = 1;; ++attempt) {
        if (attempt <= Tries) tell(attempt, Tries);
        co_await UnscaledSeconds(Between);
        const auto answer = std::make_shared<int>(-1);
        Open(ip, port, [answer](bool success) { *answer = success; });
        co_await Until([answer] { return *answer >= 0; });
        if (*answer == 1) {
            // Let go first, for `callback` may call Close, which would stop the routine that is
            // calling it.
            _search = {};
            CloseQuestion();
            callback(true);
            co_return;
        }
        if (attempt != Tries) continue;
        CloseQuestion();  // of a search before this one
        callback(false);
    }
}

void ChessLine::OnUpdate() {
    _former.clear();
    if (_client) _client->Update(GetWorld().Clock().unscaledDelta);
}

}  // namespace game
