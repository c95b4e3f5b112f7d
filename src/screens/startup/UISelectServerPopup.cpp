/*
 * Lets the player pick a region from a list. Show opens the popup and hands it to Init, which
 * fills the list from the CDN configuration, sorted by Compare, and starts CheckLatencies. That
 * routine asks one region after another for an answer, writes the times into the rows and marks
 * the fastest. Touching a row stores its region in selected, and the closing callback passes that
 * on for Ok and null for any other result.
 */
#include "screens/startup/UISelectServerPopup.h"

#include <climits>
#include <cstdlib>

#include "content/CdnConfigManager.h"
#include "core/SystemLanguageUtil.h"
#include "core/TimeUtil.h"
#include "engine/base/Sort.h"
#include "engine/net/Http.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIServerListElem, labelNameOn, labelNameOff, labelTimezoneOn, labelTimezoneOff, labelPing, best, switcherStatus)
MAY_LACK(UIServerListElem, labelPing, best, switcherStatus)
MEMBERS(UIServerList)
MEMBERS(UISelectServerPopup, btnClose, listServer, switcherIsChosen)
METHODS(UISelectServerPopup, OnSelectedServerListElem)

namespace {

void SetBoth(const Ref<UILabel>& one, const Ref<UILabel>& other, const String& text) {
    if (one) one->SetText(text);
    if (other) other->SetText(text);
}

}  // namespace

void UIServerListElem::OnRefresh() {
    // A row can be refreshed with another region or with none, so the clock of the previous one
    // must end before a new one starts. Otherwise two routines would write the same labels.
    clock.Stop();
    const CdnRegionConfig* region = Source();
    SetBoth(labelNameOn, labelNameOff, region ? region->region_name : String("N/A"));
    SetBoth(labelTimezoneOn, labelTimezoneOff, "-");
    if (best) best->SetActive(false);
    SetStatus(ServerStatus::Unknown);
    if (region) clock = GetWorld().Start(*this, RefreshTimes());
}

Routine UIServerListElem::RefreshTimes() {
    // Writes the time at once and then every second. The source is looked up anew in each round,
    // so the routine ends by itself when the row has lost its region.
    for (; Source(); co_await Seconds(1))
        SetBoth(labelTimezoneOn, labelTimezoneOff, TimeFormatter::GetServerTimeStringByTimeZone(Source()->timezone));
}

void UIServerListElem::SetStatus(ServerStatus status) {
    // The enum value is the index here, so the names must stay in the order of ServerStatus.
    static constexpr const char* Names[] = {"Good", "Normal", "Unknown"};
    if (switcherStatus) switcherStatus->Switch(Names[int(status)]);
}
void UIServerListElem::SetPing(const String& text) {
    if (labelPing) labelPing->SetText(text);
}
void UIServerListElem::SetAsBest() {
    if (best) best->SetActive(true);
}

void UISelectServerPopup::Show(const CdnRegionConfig* initial, bool cancelable, Func<void(const CdnRegionConfig*)> chosen) {
    // The closing callback is built before ShowFromResource has returned the popup, so it gets a
    // shared holder that is filled afterwards. The holder's Ref is tested again on closing.
    const auto popup = std::make_shared<Ref<UISelectServerPopup>>();
    *popup = ShowFromResource<UISelectServerPopup>("_Prefab/SelectServerPopup", [popup, chosen](UIPopupResult result) {
        chosen(*popup && result == UIPopupResult::Ok ? (*popup)->selected : nullptr);
    });
    if (*popup) (*popup)->Init(initial, cancelable);
}

int64_t UISelectServerPopup::Compare(const CdnRegionConfig& a, const CdnRegionConfig& b, int64_t offsetMs) {
    const auto distance = [offsetMs](const CdnRegionConfig& region) {
        const std::optional<int32_t> hours = TimeFormatter::GetUTCOffsetByTimeZone(region.timezone);
        // For a player at UTC+9, offsetMs is 32400000: a region at +9 has distance 0, one at +1
        // has 28800000, so the first comes earlier. Two regions with unknown zones tie and are
        // told apart by the steps below.
        return hours ? std::abs(offsetMs - *hours * int64_t(3600000)) : INT64_MAX / 2;  // unknown places come last
    };
    const auto speaks = [](const CdnRegionConfig& region) {
        return SystemLanguageUtil::IsRegionIdAndLanguageMatched(region.region_id, Localizer::CurLanguage()) ? 1 : 0;
    };
    // Last tie-break: "kr2" stands before "kr", and both before the rest. With a = kr2 and b = kr
    // the result is 1 - 2 = -1, so a comes first.
    const auto order = [](const CdnRegionConfig& region) { return region.region_name == "kr2" ? 2 : region.region_name == "kr" ? 1 : 0; };
    if (const int64_t by = distance(a) - distance(b)) return by;
    if (const int by = speaks(b) - speaks(a)) return by;
    return order(b) - order(a);
}

void UISelectServerPopup::Init(const CdnRegionConfig* initial, bool cancelable) {
    if (btnClose) btnClose->SetActive(cancelable);
    if (!cancelable) outsideTouchResult = UIPopupResult::None;
    Switch(switcherIsChosen, false);
    config = CdnConfigManager::Instance().Config();
    if (!config || !listServer) return;

    const int64_t offset = Clock::Device().LocalOffsetMs(Clock::Device().UtcMs());
    listServer->customSorter = [offset](List<const CdnRegionConfig*>& regions) {
        Sort(regions, [offset](const CdnRegionConfig* a, const CdnRegionConfig* b) { return Compare(*a, *b, offset) < 0; });
    };
    listServer->postProcessor = [](UIServerListElem& element) { element.SetPing("WAIT"); };
    List<const CdnRegionConfig*> regions = Empty;
    for (const CdnRegionConfig& region : config->RegionList()) regions.push_back(&region);
    listServer->SetSourceList(regions).Renew();
    // Compared by id, so initial need not point into the configuration loaded here.
    if (initial) listServer->SelectAndFocus([initial](UIServerListElem& e) { return e.Source()->region_id == initial->region_id; });
    GetWorld().Start(*this, CheckLatencies());
}

void UISelectServerPopup::OnSelectedServerListElem(UIServerListElem& element) {
    selected = element.Source();
    Switch(switcherIsChosen, true);
}

Routine UISelectServerPopup::CheckLatencies() {
    constexpr float Patience = 3, Pause = 5;  // seconds
    // Never below 1: the factor can shorten a measured time but not lengthen it, and the division
    // below can't meet zero.
    const float factor = std::max(config->PingFactor(), 1.0f);
    int32_t bestPing = INT_MAX;
    Ref<UIServerListElem> best;
    for (bool bestChosen = false, first = true;; first = false) {
        for (UIServerListElem* listed : listServer->ContElems()) {
            // The row may disappear during the wait below. The Ref shows that afterwards, while
            // region stays usable because it lies in config and not in the row.
            const Ref<UIServerListElem> element = listed;
            if (!element || !element->Source()) continue;
            const CdnRegionConfig& region = *element->Source();
            HttpRequest request;
            request.url = Format("http://{0}:{1}/ping", region.entry_server_host, region.entry_server_port);
            request.connectTimeout = request.readTimeout = Patience;
            const int64_t sent = Clock::Device().MonotonicMs();
            const std::shared_ptr<HttpTransfer> transfer = SendHttp(std::move(request));
            // Connecting and reading may take three seconds each, so this wait sets one limit for
            // both. Regions are asked in turn, and a silent one holds up the round for about that
            // long.
            co_await Until(
                [transfer, sent] { return transfer->IsDone() || Clock::Device().MonotonicMs() - sent > int64_t(Patience * 1000); });
            if (!element) continue;
            if (!transfer->IsDone() || transfer->Status() == 0) {  // any answer shows that somebody is there
                element->SetStatus(UIServerListElem::ServerStatus::Unknown);
                element->SetPing("WAIT");
                continue;
            }
            // 240 ms with a factor of 1.5 becomes 160 and counts as Good; with a factor of 1 it
            // would be Normal, which begins at 200. Very short times are shown as 1.
            const auto ping = std::max(int32_t(float(Clock::Device().MonotonicMs() - sent) / factor), 1);
            // Only rounds before the mark is given compete for it, and the region with id "kr"
            // never does. On a tie the earlier row keeps the lead.
            if (!bestChosen && ping < bestPing && !(region.region_id == "kr")) {
                bestPing = ping;
                best = element;
            }
            element->SetStatus(ping > 199 ? UIServerListElem::ServerStatus::Normal : UIServerListElem::ServerStatus::Good);
            element->SetPing(FormatValue(ping).Text("N0"));
        }
        // While nobody has answered, best stays empty and the next round tries again. Once chosen,
        // the same row is marked again after each round for as long as it exists.
        if (best) {
            best->SetAsBest();
            bestChosen = true;
        }
        // The second round follows the first after one frame, later ones after five seconds. Some
        // wait is needed in each round: with an empty list the loop would otherwise never give
        // control back.
        if (!first) co_await Seconds(Pause);
        else co_await NextFrame();
    }
}

}  // namespace game
