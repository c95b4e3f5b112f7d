#pragma once

#include <memory>
#include <vector>

#include "chess/net/ChessNetClient.h"
#include "engine/object/Component.h"
#include "engine/object/Routine.h"

namespace game {

class UIMessagePopup;

/// A screen's line to the server of duels. There is one at a time: a new one, or a new search for one, ends whatever was before.
class ChessLine : public Component {
    COMPONENT(ChessLine, Component)
public:
    static ChessLine& On(GameObject& screen);

    /// Null while there is none. It may not be the same one a frame later.
    ChessNetClient* Client() const { return _client.get(); }
    /// `callback` hears whether the line stands, unless another one was begun meanwhile.
    void Connect(const String& ip, int32_t port, Func<void(bool)> callback);
    /// Every two seconds. `tell` hears of the first three tries; when they have failed, so does `callback`, and the search goes on while
    /// the player is asked (AskToGoOn): it may hear of success yet.
    void TryAgain(const String& ip, int32_t port, Func<void(int32_t attempt, int32_t of)> tell, Func<void(bool)> callback);
    /// Once the line stands there is nothing left to answer, and the question closes. Whatever the answer is, this search ends with it.
    void AskToGoOn(const char* question, Func<void(bool)> answered);
    void Close();

protected:
    void OnUpdate() override;
    void OnDestroy() override { Close(); }

private:
    Routine Search(String ip, int32_t port, Func<void(int32_t, int32_t)> tell, Func<void(bool)> callback);
    void Open(const String& ip, int32_t port, Func<void(bool)> callback);
    void Drop();
    void CloseQuestion();

    std::unique_ptr<ChessNetClient> _client;
    std::vector<std::unique_ptr<ChessNetClient>> _former;  // one may be speaking right now
    RoutineHandle _search;
    Ref<UIMessagePopup> _question;
};

}  // namespace game
