#include <set>

#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "engine/base/Log.h"
#include "tests/HostileTexts.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

/// The record of a request and its path, for all that the servers answer.
std::vector<std::pair<const RecordType*, std::string>> AnsweredRequests() {
    std::vector<std::pair<const RecordType*, std::string>> all;
    for (const RecordType* type : RecordType::All()) {
        const std::string_view name = type->name, path = name.substr(0, name.find('.'));
        if (name.ends_with(".RequestData") && AnswerBase::Find(path)) all.emplace_back(type, path);
    }
    return all;
}

using HostileRequestsTest = ServerFixture;

TEST_F(HostileRequestsTest, WhateverAMemberHoldsTheNextPlayerIsServed) {
    const String company = teamId;
    const Ptr<TeamState> before = Account();
    const auto word = [&](std::string_view member) -> std::string_view {
        return member.find("tem") != member.npos ? before->items[0]->_id.View() : before->actors[0]->_id.View();
    };
    const auto requests = AnsweredRequests();
    EXPECT_GT(requests.size(), 100u);
    for (const auto& [type, path] : requests) {
        sandbox->GetAccounts().Save(*before);
        std::set<std::string> asked;
        for (const std::string& text : HostileTexts::Of(*type, word)) {
            // The servers know no more of it than what the record takes in.
            const Ptr<void> record = type->create();
            ReadJson(*Json::Parse(text), *type, record.get());
            JsonWriter writer;
            WriteJson(writer, *type, record.get());
            if (!asked.insert(writer.Take()).second) continue;
            try {
                sandbox->Ask(path, company, text);
            } catch (const Refusal&) {
            } catch (const std::exception& error) {
                ADD_FAILURE() << path << " " << text << ": " << error.what();
            }
        }
    }
}

}  // namespace
}  // namespace game
