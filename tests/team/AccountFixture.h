#pragma once

#include <unistd.h>

#include <filesystem>

#include "account/team/ServerBulkDatas.h"
#include "account/team/Session.h"
#include "core/AppPath.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/ArenaRecords.h"
#include "data/ChessRecords.h"
#include "data/GuildRecords.h"
#include "data/MissionRecords.h"
#include "data/PvpRecords.h"
#include "data/RewardRecords.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "tests/data/GameData.h"

namespace game {

/// Accounts as a test writes them down, and a device of its own that remembers things.
class AccountFixture : public testing::Test {
protected:
    AccountFixture() { AppPath::SetHome(home.string()); }
    ~AccountFixture() override {
        Session::End();
        TimeUtil::Reset();
    }

    /// Ids of 24 digits whose last ones are given; their time is the first second of 2024.
    static String Id(int number) {
        char text[25];
        std::snprintf(text, sizeof text, "65920080%016X", number);
        return text;
    }
    /// "#7" stands for Id(7), "##" for nobody.
    static std::string WithIds(std::string_view json) {
        std::string text;
        for (size_t i = 0; i < json.size(); ++i) {
            if (json[i] != '#') {
                text += json[i];
            } else if (json[i + 1] == '#') {
                text += NilId;
                ++i;
            } else {
                int number = 0;
                while (isdigit(json[i + 1])) number = number * 10 + json[++i] - '0';
                text += Id(number);
            }
        }
        return text;
    }
    template <class T>
    static Ptr<T> Read(std::string_view json) {
        String error;
        const Ptr<T> record = FromJson<T>(WithIds(json), &error);
        EXPECT_TRUE(record) << error;
        return record;
    }
    /// The records of a server's answer, written like a team's lists.
    static TeamSchema::ServerBulkDatas Answer(std::string_view json) {
        const auto lists = Read<TeamSchema>(json);
        TeamSchema::ServerBulkDatas bulk;
        bulk.actors = lists->actors;
        bulk.squads = lists->squads;
        bulk.items = lists->items;
        bulk.flagPvpEntries = lists->flagPvpEntries;
        bulk.missions = lists->missions;
        bulk.shops = lists->shops;
        bulk.raid = lists->raid;
        bulk.chess = lists->chess;
        return bulk;
    }
    static Ptr<TeamSchema> Team(int number, std::string_view lists) {
        const auto team = std::make_shared<TeamSchema>();
        team->_id = Id(number);
        team->SetupServerBulkDatas(Answer(lists));
        return team;
    }

    /// The device's own store is open as long as the program runs, and so long its folder stays.
    struct Home : std::filesystem::path {
        Home() : path(std::filesystem::temp_directory_path() / ("account-test" + std::to_string(getpid()))) {}
        ~Home() { std::filesystem::remove_all(*this); }
    };
    static inline const Home home;
};

}  // namespace game
