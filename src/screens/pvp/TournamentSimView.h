#pragma once

#include "ui/ViewBase.h"

namespace engine {
class UILabel;
}

namespace game {

struct TournamentSimViewParam : ViewParam {};

/// Nothing leads here, and nothing happens here yet: a bare board, which only whoever opens it can close.
class TournamentSimView : public ViewBaseEx<TournamentSimViewParam> {
    COMPONENT(TournamentSimView, ViewBaseEx<TournamentSimViewParam>)
protected:
    void CheckWhenBack(Func<void(bool)> callback) override { callback(false); }

private:
    List<Ref<UILabel>> gridLabels;
    Ref<UILabel> labelProto;
};

}  // namespace game
