/*
 * Feeds the balance archive through the login's own install and load routines, one awaited after
 * the other, and tells the callback whether the rows loaded.
 */
#include "screens/gallery/BuiltInRows.h"

#include "content/ContentFiles.h"
#include "core/Reply.h"
#include "engine/object/World.h"
#include "screens/startup/LoginBalanceData.h"

namespace game {

Routine LoadBuiltInRows(Ref<Component> owner, Func<void(bool)> callback) {
    // An unreadable archive becomes zero bytes instead of ending the routine here, so the load
    // below still decides what the callback hears.
    const std::string archive = ContentFiles::Read("data/balance.zip").value_or("");
    const Reply<LoadServerBalanceDataResult> installed;
    owner->GetWorld().Start(*owner, LoginBalanceData::UpdateBalanceData(List<uint8_t>(archive.begin(), archive.end()), installed));
    co_await installed;
    const Reply<LoadServerBalanceDataResult> loaded;
    owner->GetWorld().Start(*owner, LoginBalanceData::LoadServerBalanceData(loaded));
    const LoadServerBalanceDataResult result = co_await loaded;
    if (!result.success) LogError("no game data: " + result.errorMsg);
    callback(result.success);
}

}  // namespace game
