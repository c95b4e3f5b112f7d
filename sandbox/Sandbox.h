#pragma once

#include <memory>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/Func.h"
#include "engine/json/Json.h"
#include "engine/net/HttpServer.h"
#include "sandbox/Accounts.h"
#include "sandbox/Chores.h"
#include "sandbox/Houses.h"
#include "sandbox/Turns.h"
#include "server/Envelope.h"

namespace game {

class Caller;
class ChatServer;
class LiveServer;
struct AdventureCoreData;
struct AnswerBase;

/// An error of the game, by its key. The client shows its text.
class Refusal : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// Gives a builder's company what it needs.
constexpr const char* BuildersCoupon = "WORKBENCH";

/// The rules and rows that the servers judge by are those that they give away.
void LoadRules(const std::string& archive);
/// For each draw a seed of its own, so that all results can come.
int32_t NewSeed();
/// Not 0: the seed of each draw, for tests that compare what has come. One draw more changes no other.
inline int32_t sameSeed = 0;

/// The game's servers for one machine: entry, game and content. For playing without any other server, and for tests.
class Sandbox {
public:
    struct Options {
        std::string state = "home/server";      // what the servers remember
        std::string content = "build/content";  // what they give away; new content only once `content publish` has packed it
        int startingPieces = 0;                 // new teams find so much equipment in their bags, and all that stacks
        int entryPort = 0, gamePort = 0, contentPort = 0, livePort = 0, chatPort = 0;  // 0: a free one
        bool keepsHours = false;                                                       // does what is due before anybody asks for it
        bool forStrangers = false;  // what builders have for themselves is shut: see docs/trying.md
    };
    explicit Sandbox(const Options& options);
    ~Sandbox();

    /// One line of JSON, as the client takes it.
    std::string Ports() const;

    /// What the next answers of a path have to suffer; `count` times. An error key in place of a fault is answered as such.
    /// Files of the content server have their whole path: "patch/0001/list.json.zip2".
    void Spoil(const std::string& path, HttpFault fault, int count = 1);
    void Refuse(const std::string& path, const std::string& errorKey, int count = 1);
    int TimesExecuted(const std::string& path) const;
    size_t Sessions() const;  // in memory

    Accounts& GetAccounts() { return accounts; }
    Ptr<const AdventureCoreData> Story() const { return story; }
    LiveServer& Live() { return *live; }
    ChatServer& Chat() { return *chat; }
    const Options& GetOptions() const { return options; }
    /// Whoever plays by that session, for servers beside these. None: it has ended, or nobody has signed in.
    struct Player {
        String teamId, name, nameNo, guildId, language, key;
        bool isSilenced = false;  // in the chat
    };
    std::optional<Player> PlayerOf(int32_t sid, std::string_view id);
    /// Of a team that may be away, as the chat knows it. Empty when there is none.
    String NickOf(const String& teamId);
    /// Does something to a team, whether it is being played or not, and stores it. False when there is none. Never from within an answer.
    bool Change(const String& teamId, const Func<void(TeamSchema&)>& change);
    /// Looks at a team as it is now. Costs no write. False when there is none. Never from within an answer.
    bool See(const String& teamId, const Func<void(const TeamSchema&)>& look);

    /// Like an answer that nobody has asked for: all of it is stored, or nothing. Never from within an answer.
    void Do(const Func<void(Caller&)>& work);

    /// Waits for all that answers have left to be done later.
    void Rest() { chores.Rest(); }
    /// What the servers answer a team, without a connection; JSON both ways. Throws the Refusal. For tests of the answers.
    std::string Ask(const std::string& path, const String& teamId, std::string_view data);

private:
    friend class Caller;
    struct Session {
        int32_t sid = 0;
        String id, key;
        std::unique_ptr<Crypto> crypto;
        bool validated = false;
        String language;       // its code, once the client has told
        Ptr<TeamSchema> team;  // null before the sign-in
        std::string stored;    // the team as the accounts have it
        OpenBattle battle;
        int32_t lastRequest = 0;
        std::string lastAnswer;  // given again when the client repeats itself: nothing happens twice
        bool isKept = false;     // by the accounts, since the sign-in
        int64_t heard = 0;       // when it was last asked for
    };
    struct Trouble {
        HttpFault fault = HttpFault::None;
        std::string error;
        int count = 0;
    };

    HttpAnswer Answer(const HttpCall& call, bool entry);
    std::string Execute(const std::string& path, bool entry, Session* session, int32_t request, std::string_view body);
    std::string Run(const AnswerBase& answer, Session& session, const Json& data, int64_t now, int32_t request);
    void Keep(Session& session, int32_t request, const std::string& answer);
    void Open(Session& session, const String& teamId) const;
    std::string ExchangeKey(const Json& data);
    HttpAnswer BalanceData(const Json& dataSet) const;
    HttpAnswer Content(const HttpCall& call);
    std::string ContentConfig() const;
    Session* FindSession(std::string_view sid, std::string_view id);
    void ForgetIdleSessions(int64_t now);
    void DemandRoom(const std::string& before, const std::string& after) const;
    bool ChangeStored(const String& teamId, const Func<void(TeamSchema&)>& change);
    bool SeeStored(const String& teamId, const Func<void(const TeamSchema&)>& look);
    /// Nothing of it has happened: houses and other teams are read again when somebody next asks.
    void ForgetChanges(const Session* asking);

    Options options;
    Turns turns;  // whoever asks by HTTP waits here first
    Accounts accounts;
    Houses houses{accounts};
    std::string balanceData;
    Ptr<const AdventureCoreData> story;
    std::unordered_map<int32_t, std::unique_ptr<Session>> sessions;
    int32_t lastSession = 0;
    int64_t lastForgotten = 0;
    bool hasChangedOthers = false;  // teams that others play, by the request that runs
    std::unordered_map<std::string, Trouble> troubles;
    std::unordered_map<std::string, int> executed;
    mutable std::mutex lock;  // of everything above: two servers call
    std::unique_ptr<LiveServer> live;
    std::unique_ptr<ChatServer> chat;
    Chores chores;
    std::unique_ptr<HttpServer> entryServer, gameServer, contentServer;  // last, so that they end first
};

/// Who asks, and when. Handlers change the account that they find here. It is stored before the answer goes out; after a refusal it is as
/// if nothing had been tried.
class Caller {
public:
    Caller(Sandbox& s, Sandbox::Session& i, int64_t time) : sandbox(s), session(i), now(time) {}

    /// The signed-in team with all of its records, as the client has it: the rules find the same on both sides. Refuses who isn't signed
    /// in.
    TeamSchema& Team() const;
    bool IsSignedIn() const { return session.team != nullptr; }
    /// The moment by which all is decided. The client hears it with the answer, and reckons from it.
    int64_t Now() const { return now; }
    /// The receipt or coupon is used up, if the answer goes out.
    void Spent(const String& used) { receipt = used; }
    Accounts& GetAccounts() const { return sandbox.accounts; }
    /// The caller's own is `Team().guild`; all others, and what each of its people has earned, are found here.
    game::Houses& Houses() const { return sandbox.houses; }
    /// The caller's. Refuses who has none.
    HouseState& Home() const;
    const AdventureCoreData& Story() const { return *sandbox.story; }
    int StartingPieces() const { return sandbox.options.startingPieces; }
    bool IsForStrangers() const { return sandbox.options.forStrangers; }
    /// The player's, as a code: "kr".
    String& Language() const { return session.language; }
    bool ReadsKorean() const { return session.language == "kr"; }
    const std::string& StateFolder() const { return sandbox.options.state; }
    const std::string& ContentFolder() const { return sandbox.options.content; }
    LiveServer& Live() const { return *sandbox.live; }
    /// Its seed is 0 while none is being fought.
    OpenBattle& CurrentBattle() const { return session.battle; }
    /// Does something to another team, whether it is being played or not. Refuses when there is none.
    void Change(const String& teamId, const Func<void(TeamSchema&)>& change) const;
    /// Looks at any team as it is now; for whoever changes nothing. False when there is none.
    bool See(const String& teamId, const Func<void(const TeamSchema&)>& look) const;
    /// For what takes longer than an answer may. `work` runs beside the servers and touches nothing of theirs; what it returns is done
    /// afterwards, by a caller without a team. Dropped when the same already waits.
    using Outcome = Func<void(Caller&)>;
    void Later(const std::string& name, const Func<Outcome(const std::stop_token&)>& work) const;
    /// Ask where it takes long to say what is to be done.
    bool IsUnderWay(const std::string& name) const;
    /// One team is played by one session: a new one ends the older.
    void SignIn(const String& teamId) const;

private:
    friend class Sandbox;
    Sandbox& sandbox;
    Sandbox::Session& session;
    int64_t now;
    String receipt = Empty;
};

/// What the servers do by themselves when its time has come: they look every minute. Made as a static object, like the answers.
struct Duty {
    explicit Duty(void (*look)(Caller&));
};

/// How the servers answer one request. Made as a static object, in answers/:
///
///     static const Answers<GameRequest::ChangeTeamDesc> changeTeamDesc([](Caller& caller, const auto& sent, auto& answer) { ... });
///
/// Throw Refusal("Shop_SoldOut") for what the game doesn't allow. Lists that are left null reach the client empty. What is larger than any
/// client sends never comes to a handler (`Read`).
/// Whoever hasn't signed in is refused, unless an answer says otherwise by its last word: `}, ForStrangers);`.
constexpr bool ForStrangers = true;
struct AnswerBase {
    const char* path;
    bool entry, isForStrangers;
    std::string (*run)(const AnswerBase& self, Caller& caller, const Json& data);
    static const AnswerBase* Find(std::string_view path);
    static const std::vector<const AnswerBase*>& All();

protected:
    AnswerBase(const char* path, bool entry, bool isForStrangers, std::string (*run)(const AnswerBase&, Caller&, const Json&));
    static void Read(const Json& json, const RecordType& type, void* record);
    static std::string Write(const RecordType& type, void* record);
};

template <class R>
struct Answers : AnswerBase {
    using Handler = void (*)(Caller& caller, const typename R::RequestData& sent, typename R::ResponseData& answer);
    Handler handler;

    explicit Answers(Handler h, bool isForStrangers = false)
        : AnswerBase(R::Path, (int32_t(R::Option) & int32_t(GameRequestOption::RouteToEntryServer)) != 0, isForStrangers,
                     [](const AnswerBase& self, Caller& caller, const Json& data) {
                         typename R::RequestData sent;
                         typename R::ResponseData answer;
                         Read(data, R::RequestData::Type, &sent);
                         static_cast<const Answers&>(self).handler(caller, sent, answer);
                         return Write(R::ResponseData::Type, &answer);
                     }),
          handler(h) {}
};

}  // namespace game
