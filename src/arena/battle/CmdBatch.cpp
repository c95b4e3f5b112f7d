/*
 * Turns commands into a protobuf batch and back. A command describes its fields once, in Travel,
 * and the archive it is given decides the direction: Writer copies them into a message, Reader
 * fills them from one. Each kind of command has its own repeated field in ExecCmd, while orders
 * holds pairs of kind and index that keep the sequence across those lists. Add appends a pair and
 * its message; Run walks the pairs, takes a command of that kind, fills it and runs it.
 */
#include "arena/battle/CmdBatch.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <unordered_map>

#include "arena/net/Messages.h"
#include "battle/rules/actor/ActorCmd.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/skill/CmdKinds.h"
#include "engine/base/Log.h"

namespace game {
namespace {

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using Type = FieldDescriptor::CppType;

/// In which list of a batch each kind of command lies, by its number.
const FieldDescriptor* ListOf(CmdArgType kind) {
    // The position in this table is the number of the CmdArgType, so the order must follow the
    // enum, and each name must be the one of the field in ExecCmd. Kind 1 is "move", kind 5
    // "damage"; 0 has no list.
    static const char* const names[] = {nullptr,           "move",         "addBuff",        "addCondition", "addStack",
                                        "damage",          "createAoe",    "attachAoe",      "bleeding",     "poisoning",
                                        "reflect",         "drain",        "fireProjectile", "heal",         "nullMove",
                                        "recoveryHp",      "recoveryMp",   "reduceCooldown", "removeBuff",   "removeCondition",
                                        "removeStack",     "stop",         "usePotion",      "summon",       "unsummon",
                                        "executeAction",   "cancelAction", "flashFrag",      "selfDestruct", "ignoreConditionCmd",
                                        "showWarningMark", "showEffect",   "destroyAoe",     "burning",      "returnProjectile",
                                        "addGlobalBuff"};
    // Looked up once, at the first call. The loop begins at 1 because the null name at 0 can't be
    // searched for.
    static const auto lists = [] {
        std::array<const FieldDescriptor*, std::size(names)> found{};
        for (size_t i = 1; i < found.size(); ++i) found[i] = ::Arena::Protocol::ExecCmd::descriptor()->FindFieldByName(names[i]);
        return found;
    }();
    // The cast to size_t turns a negative number from a batch into a huge one, so this one
    // comparison covers both ends.
    return size_t(kind) < lists.size() ? lists[size_t(kind)] : nullptr;
}

/// Commands name their fields by literals, so a name's place in memory stands for it.
const FieldDescriptor& FieldOf(const Descriptor& message, std::string_view name) {
    // Compares the address of the name, not its text. Names must therefore be whole literals that
    // live as long as the program: a buffer reused for another name would find the earlier field.
    // The same text at two addresses merely makes two entries.
    struct Key {
        const Descriptor* message;
        const char* name;
        bool operator==(const Key&) const = default;
    };
    struct Hash {
        size_t operator()(const Key& key) const { return size_t(key.message) * 31 + size_t(key.name); }
    };
    // No lock guards this map, so all reading and writing of commands belongs on one thread.
    static std::unordered_map<Key, const FieldDescriptor*, Hash> known;
    // The reference points into the map, so a found field is remembered by the assignment below. A
    // name that isn't found stays null there, and is searched for and refused again at the next
    // call.
    const FieldDescriptor*& field = known[{&message, name.data()}];
    if (!field) field = message.FindFieldByName(std::string(name));
    if (!field) throw std::logic_error(message.name() + " has no field " + std::string(name));
    return *field;
}

/// The argument, and whatever part of it is being told. Each order has one, so it takes no memory.
template <class Part>
class Path {
public:
    explicit Path(Part& argument) : parts{&argument} {}
    Part& Present() const { return *parts[depth]; }
    // There is room for the argument and three levels of parts within it; at() throws on a fourth.
    // Each Enter needs its Leave, or later fields would be sought in the wrong message.
    void Enter(Part& part) { parts.at(++depth) = &part; }
    void Leave() { --depth; }

private:
    std::array<Part*, 4> parts;
    size_t depth = 0;
};

// Fills the message of one command. Where the present part lies is kept in path, so Field, Enter
// and Leave must come in the order in which the command describes itself.
class Writer final : public CmdArchive {
public:
    explicit Writer(Message& argument) : path(argument) {}
    void Field(std::string_view name, int32_t& value) override { Set(name, value); }
    void Field(std::string_view name, int64_t& value) override { Set(name, value); }
    void Field(std::string_view name, float& value) override { Set(name, value); }
    void Field(std::string_view name, bool& value) override { Set(name, value); }
    void Field(std::string_view name, String& value) override {
        Message& part = path.Present();
        part.GetReflection()->SetString(&part, &FieldOf(*part.GetDescriptor(), name), std::string(value.View()));
    }
    void Field(std::string_view name, Ref<IActor>& value) override { Set(name, value ? value->NetId : 0); }
    // An empty reference is written as 0 instead of being left out, so the others keep their
    // places in the list.
    void Field(std::string_view name, std::vector<Ref<IActor>>& value) override {
        Message& part = path.Present();
        for (const auto& actor : value)
            part.GetReflection()->AddInt32(&part, &FieldOf(*part.GetDescriptor(), name), actor ? actor->NetId : 0);
    }
    // When writing, the command's own number of parts holds; Reader answers with that of the
    // message instead.
    size_t Count(std::string_view, size_t count) override { return count; }
    // The index isn't used: each Enter of a repeated field appends a new element, so parts have to
    // be entered in ascending order, once each.
    void Enter(std::string_view name, size_t) override {
        Message& part = path.Present();
        const FieldDescriptor& field = FieldOf(*part.GetDescriptor(), name);
        path.Enter(field.is_repeated() ? *part.GetReflection()->AddMessage(&part, &field)
                                       : *part.GetReflection()->MutableMessage(&part, &field));
    }
    void Leave() override { path.Leave(); }

private:
    // The type in the message decides, not the one in the command: a float 2.9 in an int32 field
    // becomes 2, and in a bool field anything but zero is true. Types other than these four, enums
    // included, throw.
    template <class T>
    void Set(std::string_view name, T value) {
        Message& part = path.Present();
        const FieldDescriptor& field = FieldOf(*part.GetDescriptor(), name);
        const auto* reflection = part.GetReflection();
        switch (field.cpp_type()) {
            case Type::CPPTYPE_INT32:
                return reflection->SetInt32(&part, &field, int32_t(value));
            case Type::CPPTYPE_INT64:
                return reflection->SetInt64(&part, &field, int64_t(value));
            case Type::CPPTYPE_FLOAT:
                return reflection->SetFloat(&part, &field, float(value));
            case Type::CPPTYPE_BOOL:
                return reflection->SetBool(&part, &field, value != T());
            default:
                throw std::logic_error(field.full_name() + " is no number");
        }
    }
    Path<Message> path;
};

// The counterpart of Writer: it overwrites the command's fields with those of a message, which it
// never changes. Actors come back from their net ids through ActorManager.
class Reader final : public CmdArchive {
public:
    explicit Reader(const Message& argument) : path(argument) {}
    void Field(std::string_view name, int32_t& value) override { value = Get<int32_t>(name); }
    void Field(std::string_view name, int64_t& value) override { value = Get<int64_t>(name); }
    void Field(std::string_view name, float& value) override { value = Get<float>(name); }
    void Field(std::string_view name, bool& value) override { value = Get<int32_t>(name) != 0; }
    void Field(std::string_view name, String& value) override {
        const Message& part = path.Present();
        value = String(part.GetReflection()->GetString(part, &FieldOf(*part.GetDescriptor(), name)));
    }
    void Field(std::string_view name, Ref<IActor>& value) override {
        value = ActorManager::Instance().FindActorByNetId(Get<int32_t>(name));
    }
    void Field(std::string_view name, std::vector<Ref<IActor>>& value) override {
        const Message& part = path.Present();
        const FieldDescriptor& field = FieldOf(*part.GetDescriptor(), name);
        value.clear();
        for (int i = 0; i < part.GetReflection()->FieldSize(part, &field); ++i)
            value.emplace_back(ActorManager::Instance().FindActorByNetId(part.GetReflection()->GetRepeatedInt32(part, &field, i)));
    }
    // The count passed in is ignored. A repeated field gives its size, a single part gives 1 if it
    // is set and 0 if not.
    size_t Count(std::string_view name, size_t) override {
        const Message& part = path.Present();
        const FieldDescriptor& field = FieldOf(*part.GetDescriptor(), name);
        return field.is_repeated() ? size_t(part.GetReflection()->FieldSize(part, &field)) : part.GetReflection()->HasField(part, &field);
    }
    void Enter(std::string_view name, size_t index) override {
        const Message& part = path.Present();
        const FieldDescriptor& field = FieldOf(*part.GetDescriptor(), name);
        const auto* reflection = part.GetReflection();
        if (!field.is_repeated()) path.Enter(reflection->GetMessage(part, &field));
        else if (int(index) < reflection->FieldSize(part, &field)) path.Enter(reflection->GetRepeatedMessage(part, &field, int(index)));
        else path.Enter(*reflection->GetMessageFactory()->GetPrototype(field.message_type()));  // it says less than it should
    }
    void Leave() override { path.Leave(); }

private:
    /// Others' numbers: what is none counts as nothing, and "for ever" is very long.
    template <class T>
    T Get(std::string_view name) const {
        const Message& part = path.Present();
        const FieldDescriptor& field = FieldOf(*part.GetDescriptor(), name);
        const auto* reflection = part.GetReflection();
        switch (field.cpp_type()) {
            case Type::CPPTYPE_INT32:
                return T(reflection->GetInt32(part, &field));
            case Type::CPPTYPE_INT64:
                return T(reflection->GetInt64(part, &field));
            case Type::CPPTYPE_FLOAT: {
                const float number = reflection->GetFloat(part, &field);
                // The limits lie within the range of int32_t, so the conversion to T is defined:
                // 5e9 becomes 1e9, and NaN or infinity becomes 0.
                return std::isfinite(number) ? T(std::clamp(number, -1e9f, 1e9f)) : T();
            }
            case Type::CPPTYPE_BOOL:
                return T(reflection->GetBool(part, &field));
            default:
                throw std::logic_error(field.full_name() + " is no number");
        }
    }
    Path<const Message> path;
};

}  // namespace

// The size is taken before the message is added, which makes it the index of the new one. Two
// moves and a damage give the orders 1, 0, 1, 1, 5, 0. The kind must have a list, as it is used
// without a test.
void CmdBatch::Add(::Arena::Protocol::ExecCmd& batch, ActorCmd& command) {
    const CmdArgType kind = command.Order();
    const FieldDescriptor* list = ListOf(kind);
    const auto* reflection = batch.GetReflection();
    batch.add_orders(int32_t(kind));
    batch.add_orders(reflection->FieldSize(batch, list));
    Writer writer(*reflection->AddMessage(&batch, list));
    command.Travel(writer);
}

void CmdBatch::Run(const ::Arena::Protocol::ExecCmd& batch, IActor& actor) {
    const auto* reflection = batch.GetReflection();
    const Ref<IActor> kept = &actor;
    // The reference is tested before each pair, as a command that has run may have ended the
    // actor. A last number without a partner is ignored.
    for (int i = 0; i + 1 < batch.orders_size() && kept; i += 2) {
        const auto kind = CmdArgType(batch.orders(i));
        const int index = batch.orders(i + 1);
        const FieldDescriptor* list = ListOf(kind);
        if (!list) continue;
        // Ends the whole batch, but the commands before this one have already run and aren't taken
        // back.
        if (index < 0 || index >= reflection->FieldSize(batch, list))
            return LogWarning("a batch names a command that it doesn't have: " + list->name() + " " + std::to_string(index));
        ActorCmd* command = CmdKinds::Pop(kind, &actor);
        if (!command) continue;
        Reader reader(reflection->GetRepeatedMessage(batch, list, index));
        // Travel has to come before Run, as it puts the arrived values into the command.
        command->Travel(reader);
        command->Run();
    }
}

}  // namespace game
