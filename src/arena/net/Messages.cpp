#include "arena/net/Messages.h"

#include <cmath>
#include <unordered_map>
#include <vector>

namespace game::ArenaNet {
namespace {

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::Reflection;

/// What others send may be no message at all: they mustn't fill the log with it.
const auto loud = google::protobuf::SetLogHandler(nullptr);

/// The fields of a message that can hold such numbers, themselves or within.
struct Shape {
    std::vector<const FieldDescriptor*> floats, messages;
};

/// Worked out once for each kind of message, by each thread for itself.
const Shape& ShapeOf(const Descriptor* type) {
    thread_local std::unordered_map<const Descriptor*, Shape> shapes;
    if (const auto known = shapes.find(type); known != shapes.end()) return known->second;
    Shape shape;
    for (int i = 0; i < type->field_count(); ++i) {
        const FieldDescriptor* field = type->field(i);
        if (field->cpp_type() == FieldDescriptor::CPPTYPE_FLOAT) shape.floats.push_back(field);
        else if (field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) {
            const Shape& inner = ShapeOf(field->message_type());
            if (!inner.floats.empty() || !inner.messages.empty()) shape.messages.push_back(field);
        }
    }
    return shapes.emplace(type, std::move(shape)).first->second;
}

}  // namespace

bool IsFinite(const Message& message) {
    const Reflection& fields = *message.GetReflection();
    const Shape& shape = ShapeOf(message.GetDescriptor());
    for (const FieldDescriptor* field : shape.floats) {
        if (!field->is_repeated()) {
            if (!std::isfinite(fields.GetFloat(message, field))) return false;
            continue;
        }
        for (int i = 0, count = fields.FieldSize(message, field); i < count; ++i)
            if (!std::isfinite(fields.GetRepeatedFloat(message, field, i))) return false;
    }
    for (const FieldDescriptor* field : shape.messages) {
        if (!field->is_repeated()) {
            if (fields.HasField(message, field) && !IsFinite(fields.GetMessage(message, field))) return false;
            continue;
        }
        for (int i = 0, count = fields.FieldSize(message, field); i < count; ++i)
            if (!IsFinite(fields.GetRepeatedMessage(message, field, i))) return false;
    }
    return true;
}

}  // namespace game::ArenaNet
