/*
 * Keeps typed values as encrypted text in a key-value store, under hashed names, with one cache
 * per type in front. A read goes from the cache to the store, then through decryption and parsing;
 * a write goes to the store first and to the cache after. Both drop the caches when the store's
 * count of emptyings has moved.
 */
#include "core/LocalSaveData.h"

#include <charconv>
#include <utility>

#include "engine/base/LetterCase.h"
#include "engine/base/Log.h"

namespace game {

namespace {

// The text that stands for a value. What doesn't parse reads as zero, not as the caller's default.

template <class Integer>
String ToText(Integer value) {
    return std::to_string(value);
}
String ToText(bool value) { return value ? "True" : "False"; }
String ToText(const String& value) { return value.View(); }

template <class Integer>
void Parse(const String& text, Integer& value) {
    const char* const end = text.data() + text.size();
    const auto read = std::from_chars(text.data(), end, value);
    // The whole text must be a number in range: "12x" gives 0, and so does 3000000000 for an
    // int32_t.
    if (read.ec != std::errc() || read.ptr != end) value = 0;
}
void Parse(const String& text, bool& value) { value = SameIgnoringCase(text, "true"); }
void Parse(const String& text, String& value) { value = text; }

}  // namespace

// The prefix is part of what is hashed, so the same key under two prefixes gives two entries.
String LocalSaveData::GetHashedKey(std::string_view key) const { return ToBase64(Md5(BytesOf(Prefix() + std::string(key)))); }

bool LocalSaveData::Has(std::string_view key) const { return store.HasKey(GetHashedKey(key)); }
bool LocalSaveData::GetValue(std::string_view key, String& text) const {
    const String name = GetHashedKey(key);
    if (!store.HasKey(name)) return false;
    const String written = store.GetString(name);
    try {
        text = written.empty() ? String(Empty) : TextOf(DecryptTripleDes(cipherKey, FromBase64(written)));
        return true;
    } catch (const CryptoError& error) {
        LogWarning("setting \"" + std::string(key) + "\" is damaged and counts as absent: " + error.what());
        return false;
    }
}

template <class T>
T LocalSaveData::Get(Dict<String, T>& cache, std::string_view key, const T& defaultValue) const {
    ForgetOldValues();
    if (const T* known = cache.Find(key)) return *known;
    T value = defaultValue;
    if (String text; GetValue(key, text)) Parse(text, value);
    // A default is cached like a stored value, so a later call with another default still gets the
    // first one.
    cache[key] = value;
    return value;
}

template <class T>
void LocalSaveData::Set(Dict<String, T>& cache, std::string_view key, const T& value) {
    store.SetString(GetHashedKey(key), ToBase64(EncryptTripleDes(cipherKey, BytesOf(ToText(value)))));
    store.Flush();
    // Must come before the comparison: a value cached before the store was emptied would otherwise
    // pass for the current one, and OnChanged would be left out.
    ForgetOldValues();
    const T* const known = cache.Find(key);
    if (known && *known == value) return;
    cache[key] = value;
    // Called after the cache holds the new value, so an override that reads the key sees it. A key
    // that wasn't cached counts as changed, even if the store held the same value.
    OnChanged();
}

void LocalSaveData::ForgetOldValues() const {
    // The exchange notes the new count and yields the old one, so the caches are cleared once per
    // change of the count.
    if (std::exchange(emptied, store.TimesEmptied()) == store.TimesEmptied()) return;
    _intValueCaches.clear();
    _longValueCaches.clear();
    _boolValueCaches.clear();
    _stringValueCaches.clear();
}

void LocalSaveData::RemoveKey(std::string_view key) {
    store.DeleteKey(GetHashedKey(key));
    store.Flush();
    // The key may have been read under more than one type, so each cache lets go of it.
    _intValueCaches.Remove(key);
    _longValueCaches.Remove(key);
    _boolValueCaches.Remove(key);
    _stringValueCaches.Remove(key);
}

// The template bodies are in this source file, while the header's accessors call them from
// elsewhere. Another type needs its two lines here, and a ToText and Parse that fit it.
template int32_t LocalSaveData::Get(Dict<String, int32_t>&, std::string_view, const int32_t&) const;
template int64_t LocalSaveData::Get(Dict<String, int64_t>&, std::string_view, const int64_t&) const;
template bool LocalSaveData::Get(Dict<String, bool>&, std::string_view, const bool&) const;
template String LocalSaveData::Get(Dict<String, String>&, std::string_view, const String&) const;
template void LocalSaveData::Set(Dict<String, int32_t>&, std::string_view, const int32_t&);
template void LocalSaveData::Set(Dict<String, int64_t>&, std::string_view, const int64_t&);
template void LocalSaveData::Set(Dict<String, bool>&, std::string_view, const bool&);
template void LocalSaveData::Set(Dict<String, String>&, std::string_view, const String&);

}  // namespace game
