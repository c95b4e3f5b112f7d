/*
 * Registers the shared plain structs with the record system by naming their fields.
 */
#include "data/CommonRecords.h"

#include "engine/record/Record.h"

namespace game {

// BalanceData has no fields to list; RECORD_OF names it as the base of BalanceVersion.
RECORD(BalanceData)
RECORD_OF(BalanceVersion, BalanceData, version, date)
RECORD(Tuple2f, x, y)
RECORD(Tuple2, x, y)
RECORD(AdmobAdUnit, ios, aos)
RECORD(LocalizedMsgSchema, code, title, msg)

}  // namespace game
