#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/json/Json.h"
#include "tools/content/photo/Photographer.h"

namespace content {

/// What makes one thing of the table look different from its plain form.
struct Variant {
    std::string series;                           // "Yard" to "Lamp": colours, some shapes and a sign; empty: none
    int rarity = 0;                               // 1 to 8: duller or richer, with carvings, bands, stones; 0: as the table has it
    std::map<std::string, engine::Color> colors;  // over the table's own: "main", "second" ..., or of a material: "oak"
    std::string garnish;                          // on a meal: "onion", "plum" ...
    std::string sign;                             // a thing that stands at the socket "sign", of things without a series
};

/// Things, skill images and their pieces, from content/look/items.json.
class ItemTable {
public:
    /// The table must outlive it.
    explicit ItemTable(const engine::Json& table) : table(table) {}

    struct Item {
        engine::MeshData mesh;
        Pose pose;
    };
    /// Throws when there is no such thing, material or piece.
    Item Make(const std::string& name, const Variant& variant = {}) const;

    /// All names of a group, or of every group but one.
    std::vector<std::string> Names(std::string_view group) const;
    std::vector<std::string> NamesWithout(std::string_view group) const;

private:
    struct Palette {
        std::map<std::string, engine::Color> colors;
        float grain = 1;

        void Take(const engine::Json& named);
    };

    const engine::Json& Find(const std::string& name) const;
    void Add(Item& item, const engine::Json& shape, const engine::Mat4& place, const Palette& palette, const Variant& variant) const;
    void AddPiece(Item& item, const engine::Json& thing, const char* socket, const std::string& piece, const Palette& palette,
                  const Variant& variant) const;
    void AddUsed(Item& item, const std::string& name, const engine::Json& with, const engine::Mat4& place, const Palette& palette,
                 const Variant& variant) const;

    const engine::Json& table;
};

}  // namespace content
