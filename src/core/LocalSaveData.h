#pragma once

#include "core/KeyValueStore.h"
#include "core/crypto/Cipher.h"

namespace game {

/// Typed settings on this device, each kept apart by a prefix: what is the device's, what is one account's.
///
/// The store shows neither names nor values at a glance, no more: secrets are sealed under a key of their own (Cipher.h).
/// Reading a key again costs a look-up. Every change goes to the device at once. A damaged entry is logged and
/// reads as absent.
class LocalSaveData {
public:
    virtual ~LocalSaveData() = default;

protected:
    /// What was written under one secret is read only under the same.
    LocalSaveData(KeyValueStore& store, std::string_view secret) : store(store), cipherKey(Md5(BytesOf(secret))) {}

    virtual String Prefix() const = 0;
    /// A value is another one now.
    virtual void OnChanged() {}

    bool Has(std::string_view key) const;
    /// The default of an absent key holds, for this object, until the key is set or removed.
    int32_t GetInt(std::string_view key, int32_t defaultValue) const { return Get(_intValueCaches, key, defaultValue); }
    int64_t GetLong(std::string_view key, int64_t defaultValue) const { return Get(_longValueCaches, key, defaultValue); }
    bool GetBool(std::string_view key, bool defaultValue) const { return Get(_boolValueCaches, key, defaultValue); }
    String GetString(std::string_view key) const { return Get(_stringValueCaches, key, String(Empty)); }

    void SetInt(std::string_view key, int32_t value) { Set(_intValueCaches, key, value); }
    void SetLong(std::string_view key, int64_t value) { Set(_longValueCaches, key, value); }
    void SetBool(std::string_view key, bool value) { Set(_boolValueCaches, key, value); }
    void SetString(std::string_view key, const String& value) { Set(_stringValueCaches, key, value); }  // null is kept as empty

    void RemoveKey(std::string_view key);

    /// The same by the type of the default, for the accessors of the stores. Enumerations are kept as their numbers.
    template <class T>
    T Read(std::string_view key, const T& defaultValue) const {
        if constexpr (std::is_enum_v<T>) return T(GetInt(key, int32_t(defaultValue)));
        else if constexpr (std::is_same_v<T, bool>) return GetBool(key, defaultValue);
        else if constexpr (std::is_same_v<T, int32_t>) return GetInt(key, defaultValue);
        else if constexpr (std::is_same_v<T, int64_t>) return GetLong(key, defaultValue);
        else return GetString(key);
    }
    template <class T>
    void Write(std::string_view key, const T& value) {
        if constexpr (std::is_enum_v<T>) SetInt(key, int32_t(value));
        else if constexpr (std::is_same_v<T, bool>) SetBool(key, value);
        else if constexpr (std::is_same_v<T, int32_t>) SetInt(key, value);
        else if constexpr (std::is_same_v<T, int64_t>) SetLong(key, value);
        else SetString(key, value);
    }

private:
    template <class T>
    T Get(Dict<String, T>& cache, std::string_view key, const T& defaultValue) const;
    template <class T>
    void Set(Dict<String, T>& cache, std::string_view key, const T& value);

    String GetHashedKey(std::string_view key) const;
    bool GetValue(std::string_view key, String& text) const;

    void ForgetOldValues() const;  // after the store was emptied

    KeyValueStore& store;
    mutable uint32_t emptied = 0;
    Digest16 cipherKey;
    mutable Dict<String, int32_t> _intValueCaches;
    mutable Dict<String, int64_t> _longValueCaches;
    mutable Dict<String, bool> _boolValueCaches;
    mutable Dict<String, String> _stringValueCaches;
};

}  // namespace game
