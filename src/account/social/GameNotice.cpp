/*
 * Tells whether a notice has run out and whether two notices say the same.
 */
#include "account/social/GameNotice.h"

#include <algorithm>

#include "core/TimeUtil.h"
#include "data/CommonRecords.h"
#include "engine/record/Record.h"

namespace game::SDK {

RECORD(GameNotice, _id, type, msg, locals, active, expireTime, duration, revId)

bool GameNotice::IsExpired() const { return expireTime != 0 && Now() >= expireTime; }

bool GameNotice::Equals(const GameNotice* a, const GameNotice* b) {
    if (!a || !b) return a == b;
    if (a->_id != b->_id || a->type != b->type || a->active != b->active || a->revId != b->revId) return false;
    // The numbers are equal by now, so one other than 0 spares comparing the texts.
    if (a->revId != 0) return true;
    const auto textOf = [](const Ptr<LocalizedMsgSchema>& local) { return local ? local->msg : String(); };
    // A null list differs from an empty one, while a null entry counts as an empty text.
    return a->locals.IsNull() == b->locals.IsNull() && std::ranges::equal(a->locals, b->locals, {}, textOf, textOf) && a->msg == b->msg;
}

}  // namespace game::SDK
