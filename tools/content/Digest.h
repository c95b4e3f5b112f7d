#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

struct evp_md_ctx_st;

namespace content {

/// Tells whether something is the same as before.
class Digest {
public:
    Digest();
    ~Digest();
    Digest(const Digest&) = delete;

    void Add(std::string_view text);
    /// Plain values without gaps between them.
    template <class T>
        requires std::is_trivially_copyable_v<T>
    void AddValue(const T& value) {
        Add({reinterpret_cast<const char*>(&value), sizeof value});
    }
    template <class T>
        requires std::is_trivially_copyable_v<typename T::value_type>
    void AddValues(const T& values) {
        Add({reinterpret_cast<const char*>(values.data()), values.size() * sizeof(typename T::value_type)});
    }
    std::string Finish();  // 32 letters

private:
    evp_md_ctx_st* context;
};

}  // namespace content
