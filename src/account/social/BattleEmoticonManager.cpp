/*
 * Remembers the pictures used lately as text in the team's saved data, such as "12;7;", and the
 * client tick of the last message for each screen name in memory. Saving a picture reads the list
 * back, changes it and writes it whole.
 */
#include "account/social/BattleEmoticonManager.h"

#include <algorithm>
#include <charconv>

#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "engine/base/Dict.h"
#include "engine/base/PerWorld.h"

namespace game {

static PerWorld<Dict<String, int64_t>> lastTicks;

List<int32_t> BattleEmoticonManager::EmoticonAndEmblemBookmarkList() {
    List<int32_t> types = Empty;
    const TeamSaveData* saved = Session::Instance().TeamSaveData();
    const String text = saved ? saved->EmoticonAndEmblemBookmark() : String(Empty);
    // Pieces that aren't wholly a number, don't fit into 32 bits or are 0 are dropped, and the
    // rest still count.
    for (std::string_view rest = text.View(); !rest.empty();) {
        const std::string_view piece = rest.substr(0, rest.find(';'));
        int32_t type = 0;
        const auto [end, error] = std::from_chars(piece.data(), piece.data() + piece.size(), type);
        if (error == std::errc() && end == piece.data() + piece.size() && type != 0) types.push_back(type);
        // The last piece may have no semicolon behind it; without the min the view would be cut
        // beyond its end.
        rest.remove_prefix(std::min(rest.size(), piece.size() + 1));
    }
    return types;
}

void BattleEmoticonManager::SaveEmoticonAndEmblemBookmark(int32_t itemType) {
    constexpr size_t Most = 12;
    List<int32_t> types = EmoticonAndEmblemBookmarkList();
    // Taken out before it goes to the front, so a picture used again moves up instead of standing
    // there twice.
    std::erase(types, itemType);
    types.insert(types.begin(), itemType);
    std::string text;
    // The limit is applied here, so the pieces that fall off are those used longest ago.
    for (size_t i = 0; i < std::min(Most, types.size()); ++i) text += std::to_string(types[i]) + ";";
    if (TeamSaveData* saved = Session::Instance().TeamSaveData()) saved->SetEmoticonAndEmblemBookmark(text);
}

void BattleEmoticonManager::SaveTickByContentsName(const String& contentsName) {
    (*lastTicks)[contentsName] = TimeUtil::GetCurrentClientTick();
}
int64_t BattleEmoticonManager::GetSendCooldownMs(const String& contentsName) {
    const int64_t last = lastTicks->ValueOf(contentsName);
    // A last tick of 0 means nothing was said there yet. Said at 10000 and asked at 11200, 1800 ms
    // remain, which the header's rounding up turns into 2 seconds.
    return last == 0 ? 0 : std::max<int64_t>(0, last + 1000 * CooldownSeconds - TimeUtil::GetCurrentClientTick());
}

}  // namespace game
