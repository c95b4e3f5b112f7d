/*
 * Copies a JSON value with everything in it to a writer, calling itself for members and elements
 * in their order. Numbers pass through double, and what is no other kind is written as a bool.
 */
#pragma once

#include "engine/json/Json.h"

namespace content {

inline void CopyJson(engine::JsonWriter& json, const engine::Json& value) {
    if (value.IsObject()) {
        json.BeginObject();
        for (const engine::Json& member : value) CopyJson(json.Name(member.Name()), member);
        json.EndObject();
    } else if (value.IsList()) {
        json.BeginList();
        for (const engine::Json& element : value) CopyJson(json, element);
        json.EndList();
    } else if (value.IsText()) json.Text(value.Text());
    else if (value.IsNumber()) json.Double(value.Double());
    else if (value.IsNull()) json.Null();
    else json.Bool(value.Bool());
}

}  // namespace content
