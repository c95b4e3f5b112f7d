/*
 * Turns action records as authors write them into the text the game reads, in which an action's
 * value becomes a single string. ActionsForGame reads a file, checks its actions and lets ValueOf
 * fold key, clip and value together. LoadActions parses that same text into Json, and the maker
 * writes it out for a whole folder. Faults travel as exceptions with the path in front.
 */
#include "tools/content/ActionFiles.h"

#include <filesystem>
#include <stdexcept>

#include "core/FileUtil.h"
#include "tools/content/Command.h"
#include "tools/content/JsonText.h"
#include "tools/content/WriteFile.h"

namespace content {
namespace {

/// The game's text of one action: its key, and what it does with which clip.
std::string ValueOf(const JsonText& action) {
    // Compact gives a member with its name, so `"value":{` is cut off and the clip takes its
    // place: key "hit", clip "slash" and value {"power":3} become
    // "hit@{\"clipName\":\"slash\",\"power\":3}". An empty value leaves just the closing bracket,
    // and then no comma follows the clip.
    std::string record = action["value"].Compact();
    record.erase(0, std::string_view("\"value\":{").size());
    record.insert(0, "{" + action["clipName"].Compact() + (record == "}" ? "" : ","));
    std::string value(action["key"].text.substr(0, action["key"].text.size() - 1));
    value += '@';
    for (const char c : record) {
        if (c == '"' || c == '\\') value += '\\';
        value += c;
    }
    return value + '"';
}

}  // namespace

std::string ActionsForGame(const std::string& path) {
    const std::optional<std::string> source = game::ReadFile(path);
    if (!source) throw std::runtime_error(path + " can't be read");
    try {
        const JsonText file = JsonText::Read(*source);
        std::string text = "{\"modelName\": " + std::string(file["modelName"].text) + ", \"datas\": [";
        for (const JsonText& action : file["datas"].members) {
            for (const char* needed : {"key", "type", "clipName", "time"})
                if (action[needed].text.empty()) throw std::runtime_error("an action has no " + std::string(needed));
            // ValueOf relies on these checks: it drops the key's closing quote, and cuts a fixed
            // length off the value that fits a record only.
            if (action["value"].bracket != '{') throw std::runtime_error(std::string(action["key"].text) + ": its value is no record");
            text += &action == &file["datas"].members.front() ? "\n{" : ",\n{";
            for (const char* member : {"key", "type", "clipName", "time"})
                text.append("\"").append(member).append("\": ").append(action[member].text).append(", ");
            text += "\"value\": " + ValueOf(action) + "}";
        }
        return text + "\n]}\n";
    } catch (const std::runtime_error& error) {
        // The throw for an unreadable file stands before the try, so its path isn't put in front
        // twice.
        throw std::runtime_error(path + ": " + error.what());
    }
}
engine::Ptr<const engine::Json> LoadActions(const std::string& path) {
    if (!std::filesystem::exists(path)) return nullptr;
    engine::String error;
    if (auto json = engine::Json::Parse(ActionsForGame(path), &error)) return json;
    throw std::runtime_error(path + ": " + std::string(error));
}

namespace {

const Maker actions("actiondata", {"actiondata"}, [](const std::string& source, const std::string& output) {
    for (const auto& file : std::filesystem::directory_iterator(source + "/actiondata"))
        WriteFile(output + "/" + file.path().filename().string(), ActionsForGame(file.path().string()));
});

}  // namespace
}  // namespace content
