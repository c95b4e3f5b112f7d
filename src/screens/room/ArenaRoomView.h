#pragma once

#include "screens/room/ArenaRoom.h"
#include "screens/room/RoomFigures.h"
#include "showcase/ViewBackgroundManager.h"
#include "ui/ViewBase.h"

namespace game {

/// What the screens of all rooms do: they draw themselves anew whenever something has changed there, and the room ends with them.
template <class ParamT>
class ArenaRoomView : public ViewBaseEx<ParamT> {
    COMPONENT(ArenaRoomView, ViewBaseEx<ParamT>)
public:
    void CheckWhenBack(Func<void(bool)> answer) override { room ? room->Leave(std::move(answer)) : answer(true); }
    void Ready() {
        if (room) room->Ready();
    }

protected:
    /// False when there is nothing to see: no connection, or a room that has closed on the way there, which the player hears.
    bool EnterRoom(const ArenaRoom::Kind& kind) {
        room = ArenaRoom::Enter(*this, kind);
        if (!room || !room->GamePtr()) return false;
        room->Changed.Add(this, [this](const ArenaRoom::Change&) { Refresh(); });
        room->Entering.Add(this, [this] { Refresh(); });
        return true;
    }
    virtual void Refresh() = 0;

    void OnCleanup() override {
        if (room) {
            room->Changed.RemoveAllOf(this);
            room->Entering.RemoveAllOf(this);
            room->End();
        }
        room = nullptr;
        figures.Clear();
        ViewBackgroundManager::Leave();
    }

    Ref<ArenaRoom> room;
    RoomFigures figures;
};
TEMPLATE_MEMBERS((class ParamT), ArenaRoomView, (ParamT))

}  // namespace game
