#pragma once

#include <optional>
#include <span>
#include <unordered_map>
#include <vector>

#include "core/Game.h"
#include "core/crypto/Bytes.h"

namespace game {

/// A file of many assets: "LRBUNDL1", the header's length in 4 bytes, a header in JSON, then the assets one after the other.
///
///     {"name":"ui/prefab","assets":[{"path":"template/ui/prefab/CampView.json","offset":0,"length":812,"sum":2774567231}, ...]}
///
/// The file is mapped, not read: opening costs its header, an asset costs itself. `sum` is its CRC-32, tested whenever it is read.
class AssetBundle {
public:
    struct Source {
        String path;
        std::string bytes;
    };
    static Bytes Write(const String& name, std::span<const Source> assets);

    /// Throws std::runtime_error for a file that isn't whole.
    explicit AssetBundle(const String& path);
    ~AssetBundle();
    AssetBundle(const AssetBundle&) = delete;
    AssetBundle& operator=(const AssetBundle&) = delete;

    const std::vector<String>& AssetNames() const { return names; }
    /// By path or file name, with or without its extension, in any case. The first that fits.
    bool Contains(std::string_view asset) const { return Find(asset) != nullptr; }
    /// Throws std::runtime_error when its bytes have changed on the device.
    std::optional<std::string> Read(std::string_view asset) const;

private:
    const uint32_t* Find(std::string_view asset) const;

    ByteView file;
    std::vector<String> names;
    std::vector<ByteView> contents;
    std::vector<int64_t> sums;  // -1 in bundles that were made without
    std::unordered_map<std::string, uint32_t> index;
};

}  // namespace game
