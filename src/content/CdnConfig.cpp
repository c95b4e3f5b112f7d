/*
 * Turns the parsed JSON configuration into a CdnConfig and answers lookups in it. ParseCdnConfig
 * puts a Reader around each JSON object it visits; the Reader converts loosely typed values and
 * throws for those it can't, so a config comes back whole or not at all. A null scalar leaves the
 * field's default alone, whereas a list has to be there. The finders return pointers into
 * region_list, which are good only as long as the config itself lives.
 */
#include "content/CdnConfig.h"

#include <charconv>
#include <cmath>
#include <stdexcept>

#include "engine/base/LetterCase.h"
#include "engine/json/Json.h"

namespace game {
namespace {

/// The file is written by hand and by many tools: numbers come as text and the other way round.
class Reader {
public:
    explicit Reader(const Json& o) : object(o) {}

    // A number counts as true unless it is zero. Of texts only "true" and "false" pass, in any
    // case, so the text "1" is refused.
    void Read(const char* key, bool& value) const {
        const Json& json = object[key];
        if (json.IsNull()) return;
        if (json.GetKind() == Json::Kind::Bool) value = json.Bool();
        else if (json.IsNumber()) value = json.Double() != 0;
        else if (json.IsText() && (SameIgnoringCase(json.Text(), "true") || SameIgnoringCase(json.Text(), "false")))
            value = SameIgnoringCase(json.Text(), "true");
        else Refuse(key);
    }
    template <class N>
        requires std::is_arithmetic_v<N>
    void Read(const char* key, N& value) const {
        const Json& json = object[key];
        if (json.IsNull()) return;
        if (json.GetKind() == Json::Kind::Int) {
            // Casting and comparing back finds integers that don't fit: 3000000000 read into an
            // int32_t comes out as -1294967296 and is refused. A floating-point target takes the
            // nearest value without this check.
            value = N(json.Int64());
            if (std::is_integral_v<N> && int64_t(value) != json.Int64()) Refuse(key);
            return;
        }
        double number = json.GetKind() == Json::Kind::Bool ? json.Bool() : json.Double();
        if (json.IsText()) {
            const std::string_view text = json.Text();
            // The whole text has to be a number: "30s" stops at the "s" and is refused. An empty
            // text needs its own test, because there the start is already the end.
            if (std::from_chars(text.data(), text.data() + text.size(), number).ptr != text.data() + text.size() || text.empty())
                Refuse(key);
        } else if (json.IsList() || json.IsObject()) Refuse(key);
        if constexpr (std::is_integral_v<N>) {
            number = std::nearbyint(number);  // halves go to the even neighbour
            // This has to come before the cast, since converting a double that is out of range to
            // an integer is undefined. For int32_t the size must stay below 2^31. The comparison
            // is negated so that NaN, which fails every comparison, is refused too.
            if (!(std::abs(number) < std::ldexp(1.0, sizeof(N) * 8 - 1))) Refuse(key);
        }
        value = N(number);
    }
    void Read(const char* key, String& value) const {
        const Json& json = object[key];
        if (!json.IsNull()) value = Text(key, json);
    }
    // Unlike the scalar overloads this one replaces the default and refuses a null, because Array
    // does. A null among the entries is refused by Text.
    void Read(const char* key, List<String>& value) const {
        value = Empty;
        for (const Json& entry : Array(key)) value.push_back(Text(key, entry));
    }
    // Gives a reference into the JSON being read, so callers may loop over it without a copy while
    // that JSON lives.
    const Json& Array(const char* key) const {
        if (!object[key].IsList()) Refuse(key);
        return object[key];
    }

private:
    // A number is written out again as JSON text, so 82 becomes "82". Booleans become "True" and
    // "False" with a capital, which matters to whoever compares the result.
    String Text(const char* key, const Json& json) const {
        if (json.IsText()) return json.Text();
        if (json.GetKind() == Json::Kind::Bool) return json.Bool() ? "True" : "False";
        if (!json.IsNumber()) Refuse(key);
        JsonWriter writer;
        json.GetKind() == Json::Kind::Int ? writer.Int(json.Int64()) : writer.Double(json.Double());
        return writer.Take();
    }
    [[noreturn]] static void Refuse(const char* key) {
        throw std::runtime_error(std::string("the configuration has no usable \"") + key + "\"");
    }
    // Only a reference: the JSON has to outlive the Reader.
    const Json& object;
};

}  // namespace

Ptr<const CdnConfig> CdnConfig::ParseCdnConfig(const Json& json) {
    const auto config = std::make_shared<CdnConfig>();
    const Reader top(json);
    top.Read("maintenance", config->maintenance);
    // Messages and end time are looked at only during maintenance, so a file without
    // maintenance_msg_list is fine at other times. The server and region lists below are needed in
    // either case.
    if (config->maintenance) {
        config->maintenance_msgs = Empty;
        for (const Json& entry : top.Array("maintenance_msg_list")) {
            CdnConfigMaintenanceMsg& message = config->maintenance_msgs.emplace_back();
            Reader(entry).Read("language", message.language);
            Reader(entry).Read("msg", message.msg);
        }
        top.Read("maintenance_endtime", config->maintenance_endtime);
    }
    top.Read("ping_factor", config->ping_factor);
    top.Read("server_connect_timeout", config->server_connect_timeout);
    top.Read("server_timeout", config->server_timeout);
    top.Read("play_music_video_during_patch", config->play_music_video_during_patch);

    String chosen;
    top.Read("select_server", chosen);
    const Json* set = nullptr;
    for (const Json& entry : top.Array("server_list")) {
        String type;
        Reader(entry).Read("type", type);
        // The first set of the chosen type wins. The loop still goes on, so a later entry with an
        // unusable type makes the whole file fail.
        if (!set && SameIgnoringCase(type, chosen)) set = &entry;
    }
    if (!set) throw std::runtime_error("the configuration has no servers of type \"" + chosen + "\"");

    config->region_list = Empty;
    for (const Json& entry : Reader(*set).Array("region_list")) {
        CdnRegionConfig& r = config->region_list.emplace_back();
        const Reader region(entry);
// The member's name is also the JSON key: renaming a field of CdnRegionConfig changes what is read
// from the file. The lists among them, such as country_list, are required of each region.
#define READ(member) region.Read(#member, r.member)
        READ(region_id);
        READ(region_name);
        READ(timezone);
        READ(country_list);
        READ(name_policy);
        READ(voice);
        READ(entry_server_host);
        READ(entry_server_ips);
        READ(entry_server_port);
        READ(game_server_host);
        READ(game_server_ips);
        READ(game_server_port);
        READ(chat_server_host);
        READ(chat_server_port);
        READ(patch_url);
        READ(patch_url_low);
        READ(patch_type);
        READ(market_url);
        READ(has_required_update);
        READ(has_optional_update);
        READ(show_payment_policy);
#undef READ
        bool isDefault = false;
        region.Read("is_default", isDefault);
        // The region being read is the last in the list, so the third one gives index 2. When
        // several are marked, the last of them wins; when none is, the index stays -1.
        if (isDefault) config->default_region_index = int32_t(config->region_list.size()) - 1;
    }
    return config;
}

String CdnConfig::GetMaintenanceMsg(std::string_view languageCode) const {
    // The list is null only if the file announced no maintenance. An announced maintenance with an
    // empty list gets the fixed sentence at the end instead.
    if (maintenance_msgs.IsNull()) return Empty;
    String english;
    for (const CdnConfigMaintenanceMsg& message : maintenance_msgs) {
        if (message.language == languageCode) return message.msg;
        // English is only remembered here, because the wanted language may still follow. Both
        // comparisons are exact, so "EN" doesn't count as "en".
        if (message.language == "en") english = message.msg;
    }
    return english.empty() ? String("Under maintenance...") : english;
}

const CdnRegionConfig* CdnConfig::FindConfigRegionByRegionId(std::string_view regionId) const {
    for (const CdnRegionConfig& region : region_list)
        if (SameIgnoringCase(region.region_id, regionId)) return &region;
    return nullptr;
}

// When several regions name the same country, the first in the file's order is taken.
const CdnRegionConfig* CdnConfig::FindConfigRegionByCountryCode(std::string_view countryCode) const {
    for (const CdnRegionConfig& region : region_list)
        for (const String& country : region.country_list)
            if (SameIgnoringCase(country, countryCode)) return &region;
    return nullptr;
}

const CdnRegionConfig* CdnConfig::GetDefaultConfigRegion() const {
    // Without a marked default the index is still -1; no region is found for it, and the first one
    // steps in.
    const CdnRegionConfig* chosen = region_list.At(default_region_index);
    return chosen ? chosen : region_list.At(0);
}

}  // namespace game
