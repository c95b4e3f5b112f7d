/*
 * Runs the game's servers in one process: it reads the balance archive, opens the entry, game,
 * content, live and chat servers, and turns encrypted client requests into changes of accounts and
 * houses. A call goes from Answer, which keeps order and repeats known answers, to Execute, which
 * decrypts and looks up the handler, and on to Run, which lends the house to the team, runs the
 * handler and saves. Handlers and recurring duties enter themselves in tables through their
 * constructors. Sessions, houses and accounts are shared under one lock; the methods ending in
 * Stored, and Open, FindSession and Run, take no lock themselves and rely on the caller for it.
 * When work fails, what memory holds is dropped and read again from the accounts.
 */
#include "sandbox/Sandbox.h"

#include <charconv>
#include <cstring>
#include <filesystem>
#include <mutex>
#include <thread>

#include "account/adventure/AdventureCoreData.h"
#include "account/team/ServerBulkDatas.h"
#include "content/CdnDecryptor.h"
#include "content/CdnSetting.h"
#include "core/Clock.h"
#include "core/FileUtil.h"
#include "core/TimeUtil.h"
#include "core/crypto/BasicCrypto.h"
#include "core/crypto/Cipher.h"
#include "core/crypto/DiffieHellman.h"
#include "data/AdventureRecords.h"
#include "data/Almanac.h"
#include "data/BalanceDataLoader.h"
#include "data/BalanceDataSerializer.h"
#include "data/Global.h"
#include "data/ItemRecords.h"
#include "data/TeamRecords.h"
#include "engine/base/Log.h"
#include "engine/base/Zip.h"
#include "engine/record/RecordJson.h"
#include "engine/text/Format.h"
#include "sandbox/Locks.h"
#include "sandbox/NewTeams.h"
#include "sandbox/Progress.h"
#include "sandbox/Refusals.h"
#include "sandbox/RoadNames.h"
#include "sandbox/chat/ChatServer.h"
#include "sandbox/chat/Silence.h"
#include "sandbox/live/LiveServer.h"
#include "server/ServerSettings.h"
#include "server/requests/AccountRequests.h"

namespace game {
namespace {

// The table is a static inside the function, so it exists as soon as the first AnswerBase is
// constructed. As a plain global it might not be ready yet when objects in other source files
// enter themselves.
std::vector<const AnswerBase*>& Table() {
    static std::vector<const AnswerBase*> table;
    return table;
}

// Built on first use for the same reason as Table: a Duty may be constructed before the globals of
// this file.
std::vector<void (*)(Caller&)>& Duties() {
    static std::vector<void (*)(Caller&)> duties;
    return duties;
}

// Takes the first entry whose name begins with the story's name, whatever its ending.
Ptr<AdventureCoreData> ReadStory(const std::string& archive) {
    for (const ZipEntry& entry : ReadZip({reinterpret_cast<const uint8_t*>(archive.data()), archive.size()}))
        if (entry.name.starts_with(BalanceDataLoader::AdventureCoreData))
            return AdventureTool::FileHandler::LoadFromServerData(entry.bytes);
    // The constructor of Sandbox takes null for a damaged archive and doesn't start.
    return nullptr;
}

/// Clients get these rows, and may read them: whoever finds the coupon there could use it.
std::string WithoutBuildersCoupon(const std::string& archive) {
    // The archive is unpacked, the one table with coupons is decoded, thinned out and encoded
    // again, and everything is packed anew. The other entries keep the bytes they had.
    std::vector<ZipEntry> files = ReadZip(BytesOf(archive));
    for (ZipEntry& file : files) {
        if (!file.name.starts_with("ItemBalanceData.")) continue;
        const RecordType* type = nullptr;
        // ReadCompiled also tells the record type through the pointer; WriteCompiled needs the
        // same one below, to write the rows as they were read.
        const auto rows = std::static_pointer_cast<ItemBalanceData>(BalanceDataSerializer::ReadCompiled(file.bytes, &type));
        if (!rows) throw std::runtime_error("the game's data are damaged: ItemBalanceData");
        std::erase_if(rows->couponDatas, [](const Ptr<CouponData>& coupon) { return coupon && coupon->type == BuildersCoupon; });
        const List<uint8_t> written = BalanceDataSerializer::WriteCompiled(*type, rows.get());
        file.bytes.assign(written.begin(), written.end());
    }
    const std::vector<uint8_t> packed = WriteZip(files);
    return {packed.begin(), packed.end()};
}

/// `now`: when the server decided what it says.
std::string Envelope(std::string_view error, std::string_view data, int64_t now = TimeUtil::GetCurrentServerTick()) {
    // The outer shape of an answer: an empty error means success. The data are already text here,
    // encrypted for requests within a session.
    HttpResponseData envelope;
    envelope.errMsg = error;
    envelope.data = data;
    envelope.timestamp = now;
    return ToJson(envelope);
}

/// Far more than honest clients send: a full bag has 400 things, and a battle is told in less than a thousand letters. Whoever sends more
/// wants to fill memory, or to keep others waiting.
constexpr size_t MostSent = 1 << 20;  // bytes of a request
// Goes through the whole tree, and each level is measured for itself: a list of 2000 entries
// passes, one of 2001 is refused, however little its entries hold.
void DemandSizes(const Json& sent) {
    constexpr size_t MostLetters = 1000, MostLettersOfProof = 10'000, MostEntries = 2000;
    if (sent.IsText()) {
        // Leaving out the first letter of "oken" lets both "token" and names like "accessToken"
        // match.
        const bool isProof = sent.Name() == "receipt" || sent.Name().ends_with("oken");
        const size_t most = isProof ? MostLettersOfProof : MostLetters;
        // Bytes are compared first because that costs nothing; only a text over the limit is
        // counted in letters. 400 Korean letters take 1200 bytes in UTF-8, more than 1000, but
        // count as 400 and pass.
        if (sent.Text().size() > most && size_t(String(sent.Text()).Length16()) > most) throw Refusal("BadRequest");
    }
    if (sent.size() > MostEntries) throw Refusal("BadRequest");
    for (const Json& each : sent) DemandSizes(each);
}

/// The client sends these requests again under the same number, and each time counts anew.
bool IsPassing(std::string_view answer) {
    // Compares the beginning of the finished JSON, so errMsg has to stay the first field of the
    // envelope. The closing quote keeps a longer error that merely begins alike from matching.
    for (const char* error : {"InvalidBody", "RequestLock", "ServerError"})
        if (answer.starts_with(std::string(R"({"errMsg":")") + error + '"')) return true;
    return false;
}

// "/ValidateKey/12/ab" becomes "ValidateKey", "12" and "ab". The first character is dropped
// unseen, so a path has to begin with a slash. The pieces are views into the path and last no
// longer than its text.
std::vector<std::string_view> Segments(std::string_view path) {
    std::vector<std::string_view> segments;
    while (!path.empty()) {
        path.remove_prefix(1);
        const size_t end = path.find('/');
        segments.push_back(path.substr(0, end));
        // The slash stays at the front of the rest, for the next round to remove. So "/a/" gives
        // "a" and an empty piece.
        path = end == path.npos ? std::string_view() : path.substr(end);
    }
    return segments;
}

}  // namespace

// The table keeps the bare pointer, so an answer has to live as long as requests are served.
AnswerBase::AnswerBase(const char* p, bool e, bool s, std::string (*r)(const AnswerBase&, Caller&, const Json&))
    : path(p), entry(e), isForStrangers(s), run(r) {
    Table().push_back(this);
}
const std::vector<const AnswerBase*>& AnswerBase::All() { return Table(); }
// Paths are compared exactly, capitals included; if two answers had the same path, the one
// registered first would win. Null means that nobody answers it.
const AnswerBase* AnswerBase::Find(std::string_view path) {
    for (const AnswerBase* answer : Table())
        if (path == answer->path) return answer;
    return nullptr;
}
// Sizes are checked before anything is read into the record, so a refused request leaves the
// record untouched.
void AnswerBase::Read(const Json& json, const RecordType& type, void* record) {
    DemandSizes(json);
    ReadJson(json, type, record);
}
// Lists of the record that are null are resized to nothing before writing, which changes the
// record itself. This reaches its direct members only, not lists within nested records.
std::string AnswerBase::Write(const RecordType& type, void* record) {
    for (const Member& member : type.members)
        if (member.type->kind == Kind::List && member.type->list->isNull(member.In(record)))
            member.type->list->resize(member.In(record), 0);
    JsonWriter writer;
    WriteJson(writer, type, record);
    return writer.Take();
}

// Handlers for strangers may run without a team; this turns a missing one into a refusal, so
// whoever gets the reference needn't check.
TeamSchema& Caller::Team() const {
    if (!session.team) throw Refusal("NotAuthorized");
    return *session.team;
}
// Team() is asked first, so a stranger hears NotAuthorized and only a signed-in player without a
// house hears Guild_NotMember.
HouseState& Caller::Home() const {
    const Ptr<HouseState> home = Team().guild ? sandbox.houses.Find(Team().guildId) : nullptr;
    if (!home) throw Refusal("Guild_NotMember");
    return *home;
}
// Other sessions of the account go first, so that one copy of the team is left in memory:
// ChangeStored alters the first it finds and stops. This session is spared, as the running request
// still uses it.
void Caller::SignIn(const String& teamId) const {
    std::erase_if(sandbox.sessions, [&](const auto& other) {
        return other.second.get() != &session && other.second->team && other.second->team->_id == teamId;
    });
    sandbox.Open(session, teamId);
    // Run has lent the house only to a team that was there before the handler, so the newly opened
    // one gets it here. Run takes it back afterwards.
    sandbox.houses.Lend(*session.team);
    // Makes Run store the session again even if nothing else has changed; otherwise the stored one
    // could still belong to the account played before.
    session.isKept = false;
    Live().EndLinesOf(teamId);
}
void Caller::Change(const String& teamId, const Func<void(TeamSchema&)>& change) const {
    if (!sandbox.ChangeStored(teamId, change)) throw Refusal("Team_Gone");
}
// The player's own team is shown as it is, with the house already lent. SeeStored would strip the
// house from it in the middle of the request.
bool Caller::See(const String& teamId, const Func<void(const TeamSchema&)>& look) const {
    if (!session.team || session.team->_id != teamId) return sandbox.SeeStored(teamId, look);
    look(*session.team);
    return true;
}
// The work gets a stop token but no Caller, since this one ends with the request. Whatever is to
// be changed comes back as an Outcome and runs in Do, under the lock; an empty Outcome changes
// nothing.
void Caller::Later(const std::string& name, const Func<Outcome(const std::stop_token&)>& work) const {
    sandbox.chores.Add(name, [&servers = sandbox, work](const std::stop_token& stop) {
        if (const Outcome outcome = work(stop)) servers.Do(outcome);
    });
}
bool Caller::IsUnderWay(const std::string& name) const { return sandbox.chores.Has(name); }
Duty::Duty(void (*look)(Caller&)) { Duties().push_back(look); }

bool Sandbox::Change(const String& teamId, const Func<void(TeamSchema&)>& change) {
    bool isThere = false;
    Do([&](Caller&) { isThere = ChangeStored(teamId, change); });
    return isThere;
}
bool Sandbox::See(const String& teamId, const Func<void(const TeamSchema&)>& look) {
    const std::lock_guard guard(lock);
    return SeeStored(teamId, look);
}
// Prefers the team of an open session over the account on the disk. The house is lent for the look
// and stripped again, and nothing is saved.
bool Sandbox::SeeStored(const String& teamId, const Func<void(const TeamSchema&)>& look) {
    const auto atHome = [&](TeamSchema& team) {
        houses.Lend(team);
        look(team);
        Houses::Strip(team);
        return true;
    };
    for (const auto& [id, other] : sessions)
        if (other->team && other->team->_id == teamId) return atHome(*other->team);
    const Ptr<TeamState> state = accounts.Load(teamId);
    if (!state) return false;
    state->team->SetupServerBulkDatas(TeamSchema::ServerBulkDatas::Of(*state));
    return atHome(*state->team);
}
// An account that is open in a session is changed there, so its player sees it at once; otherwise
// it is loaded, changed and saved. Both ways compare the JSON before and after, and write only if
// it differs. False means that the account can't be read.
bool Sandbox::ChangeStored(const String& teamId, const Func<void(TeamSchema&)>& change) {
    const auto changeAtHome = [&](TeamSchema& team) {
        houses.Lend(team);
        change(team);
        houses.TakeBack(team);
    };
    for (const auto& [id, other] : sessions) {
        if (!other->team || other->team->_id != teamId) continue;
        // Set before the change, so that ForgetChanges also drops this session when the change
        // fails halfway.
        hasChangedOthers = true;
        changeAtHome(*other->team);
        TeamState state;
        TeamSchema::ServerBulkDatas::Spread(*other->team, state);
        std::string changed = ToJson(state);
        if (changed == other->stored) return true;
        // The room is checked before the stored text is replaced: after a refusal it still tells
        // what is on the disk.
        DemandRoom(other->stored, changed);
        other->stored = std::move(changed);
        accounts.Save(*other->team, other->stored, other->battle);
        return true;
    }
    const std::string stored = accounts.LoadText(teamId);
    const Ptr<TeamState> state = Accounts::Read(teamId, stored);
    if (!state) return false;
    const Ptr<TeamSchema> team = state->team;
    // The adventure isn't set up here as Open does it, so the one that was read is set aside and
    // put back after Spread. Changes to the adventure made in this branch are therefore not saved.
    const auto adventure = state->adventure;
    team->SetupServerBulkDatas(TeamSchema::ServerBulkDatas::Of(*state));
    changeAtHome(*team);
    TeamSchema::ServerBulkDatas::Spread(*team, *state);
    state->adventure = adventure;
    const std::string changed = ToJson(*state);
    DemandRoom(stored, changed);
    if (changed != stored) accounts.Save(*team, changed);
    return true;
}
// Runs work that belongs to no player: the Caller has an empty session, so its Team() refuses.
// Errors are passed on once the changes in memory are forgotten.
void Sandbox::Do(const Func<void(Caller&)>& work) {
    const std::lock_guard guard(lock);
    Session nobody;
    Caller caller(*this, nobody, TimeUtil::GetCurrentServerTick());
    Almanac::Turn(caller.Now());
    hasChangedOthers = false;
    try {
        // Houses are saved within the same Together as the accounts, so that what moves between a
        // player and a house is written as one.
        accounts.Together([&] {
            work(caller);
            houses.Save();
        });
    } catch (...) {
        ForgetChanges(nullptr);
        throw;
    }
}
// Kept sessions can be dropped without loss, since FindSession opens them again from the accounts
// at their next request. The asking one stays, because Run still holds it and opens its team anew
// itself.
void Sandbox::ForgetChanges(const Session* asking) {
    houses.Forget();
    if (hasChangedOthers)
        std::erase_if(sessions, [asking](const auto& other) { return other.second.get() != asking && other.second->isKept; });
}
void LoadRules(const std::string& archive) {
    RawBalanceData files;
    for (const ZipEntry& entry : ReadZip({reinterpret_cast<const uint8_t*>(archive.data()), archive.size()})) {
        // The table's name is what stands before the first dot: "ItemBalanceData.x" gives
        // "ItemBalanceData". The story is left out here, as ReadStory loads it on its own.
        const String name = entry.name.substr(0, entry.name.find('.'));
        if (name == BalanceDataLoader::AdventureCoreData) continue;
        files[name] = BalanceDataSerializer::AddCodingHeaderToBytes(entry.bytes, BalanceDataSerializer::Lib::Compiled);
    }
    // Loading may still be going on when LoadMulti returns, so this thread waits, looking every
    // millisecond. The result may be read only once isDone is set.
    const auto request = BalanceDataLoader::LoadMulti(std::move(files));
    while (!request->isDone.load(std::memory_order_acquire)) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    String wrong = request->errorFileName;
    if (request->IsError() || !BalanceManager::RegisterBalanceDatas(request->outDataSet, wrong))
        throw std::runtime_error("the game's data are damaged: " + wrong);
}

// Any sameSeed but 0 is returned every time, which makes runs repeatable; 0 means a random seed.
int32_t NewSeed() {
    if (sameSeed) return sameSeed;
    int32_t seed = 0;
    std::memcpy(&seed, RandomBytes(sizeof seed).data(), sizeof seed);
    // Clears the sign, so seeds lie between 0 and 2147483647: a random -1 becomes 2147483647.
    return seed & INT32_MAX;
}

/// Their days are equally long, whenever they were started: what is paid once a day is kept under the moment at which that began. So in
/// summer midnight comes an hour later.
static void KeepToStandardTime() {
    const Clock& clock = Clock::Device();
    const int year = DateTime::FromWallMs(clock.UtcMs()).Year();
    // Summer time adds to the offset, so the smaller of January's and July's is standard time, in
    // either hemisphere. With 3,600,000 ms in January and 7,200,000 in July, the servers keep
    // 3,600,000 all year.
    TimeUtil::SetServerTimeZoneOffset(
        std::min(clock.LocalOffsetMs(DateTime(year, 1, 1).WallMs()), clock.LocalOffsetMs(DateTime(year, 7, 1).WallMs())));
}

// The order matters: the time zone comes before anything that asks for the day, the data before
// the story and the rules, and the servers last, since requests may arrive as soon as they are
// open.
Sandbox::Sandbox(const Options& o) : options(o), accounts(o.state) {
    KeepToStandardTime();
    balanceData = ReadFile(options.content + "/data/balance.zip").value_or("");
    if (balanceData.empty()) throw std::runtime_error("no data in " + options.content + ": run `content make` first");
    // Taken out before the rules are loaded, so that the servers themselves don't know the coupon
    // either, not just the clients.
    if (options.forStrangers) balanceData = WithoutBuildersCoupon(balanceData);
    // The rules belong to the whole process: if they are loaded already, a further Sandbox goes on
    // with those.
    if (!BalanceManager::IsReady()) LoadRules(balanceData);
    Almanac::Turn(Now());
    // New sessions count on from here, so that they don't get the numbers of sessions kept from an
    // earlier run.
    lastSession = accounts.LastSession();
    story = ReadStory(balanceData);
    if (!story) throw std::runtime_error("the game's story is damaged");
    const auto hasLastQuest = [](const QuestGroupData& group) {
        return std::ranges::any_of(group.quests, [](const QuestData& quest) { return quest.name == NewTeams::lastQuest; });
    };
    // Checked at the start, so that a mistyped quest shows at once and not when somebody begins a
    // new company.
    if (!NewTeams::lastQuest.empty() && std::ranges::none_of(story->questGroupDatas, hasLastQuest))
        throw std::runtime_error(Format("the story has no quest {0}", NewTeams::lastQuest));
    // Live and chat come before the HTTP servers, whose answers use them: SignIn ends live lines,
    // and ContentConfig tells the chat's port.
    live = std::make_unique<LiveServer>(*this, options.livePort);
    chat = std::make_unique<ChatServer>(*this, options.chatPort);
    const HttpServer::Limits limits{.body = MostSent, .isOneByOne = false};
    entryServer = std::make_unique<HttpServer>(options.entryPort, [this](const HttpCall& call) { return Answer(call, true); }, limits);
    gameServer = std::make_unique<HttpServer>(options.gamePort, [this](const HttpCall& call) { return Answer(call, false); }, limits);
    if (std::filesystem::exists(options.content + "/cdn/patch"))
        contentServer = std::make_unique<HttpServer>(options.contentPort, [this](const HttpCall& call) { return Content(call); }, limits);
    // Each duty gets a Do of its own, so it is saved by itself and requests can come in between
    // two of them.
    const auto look = [this](const std::stop_token&) {
        for (void (*duty)(Caller&) : Duties()) Do(duty);
    };
    chores.Begin(options.keepsHours ? Chores::Work(look) : nullptr);
}
Sandbox::~Sandbox() {
    // The HTTP servers go first, so that no new request reaches what is taken down next. The
    // chores end before chat and live, which their work may still use.
    entryServer = nullptr;
    gameServer = nullptr;
    contentServer = nullptr;
    chores.End();
    chat = nullptr;
    live = nullptr;
}

std::string Sandbox::Ports() const {
    JsonWriter writer;
    writer.BeginObject().Name("entry").Int(entryServer->Port());
    writer.Name("game").Int(gameServer->Port()).Name("content").Int(contentServer ? contentServer->Port() : 0);
    writer.Name("live").Int(live->Port()).Name("chat").Int(chat->Port()).EndObject();
    return writer.Take();
}

// With a fault the request is still carried out and only its answer suffers; with Refuse it isn't
// carried out at all. Either replaces an earlier trouble of the same path. For requests the path
// is the first segment, for content the whole path without its leading slash.
void Sandbox::Spoil(const std::string& path, HttpFault fault, int count) {
    const std::lock_guard guard(lock);
    troubles[path] = {fault, "", count};
}
void Sandbox::Refuse(const std::string& path, const std::string& errorKey, int count) {
    const std::lock_guard guard(lock);
    troubles[path] = {HttpFault::None, errorKey, count};
}
// Counts successes only: refused requests, failed ones and answers repeated from memory don't add
// to it.
int Sandbox::TimesExecuted(const std::string& path) const {
    const std::lock_guard guard(lock);
    const auto found = executed.find(path);
    return found == executed.end() ? 0 : found->second;
}

/// No company owns so much, but for one that begins with a bag full of things: somebody fills the disk. Whoever has more already may still
/// give away.
void Sandbox::DemandRoom(const std::string& before, const std::string& after) const {
    constexpr size_t BytesOfAThing = 1000;
    // Two MiB, and 1000 bytes for each piece to begin with: 5000 pieces make 2,097,152 + 5,000,000
    // = 7,097,152 bytes. A negative number of pieces counts as none.
    const size_t most = (2 << 20) + size_t(std::max(0, options.startingPieces)) * BytesOfAThing;
    if (after.size() > most && after.size() > before.size()) throw Refusal("BadRequest");
}

size_t Sandbox::Sessions() const {
    const std::lock_guard guard(lock);
    return sessions.size();
}
/// Whoever has said nothing for a while leaves the memory; those who had signed in are found again in the accounts. Others would have to
/// begin anew, so they stay as long as there are few.
void Sandbox::ForgetIdleSessions(int64_t now) {
    constexpr int64_t Minute = 60'000, Patience = 10 * Minute;
    constexpr std::ptrdiff_t FewStrangers = 1000;
    // Every request comes by here, but the sessions are gone through at most once a minute.
    if (now < lastForgotten + Minute) return;
    lastForgotten = now;
    // Counted once before anything is erased: with 1001 strangers, all who have been silent for
    // more than a minute go, not just the one too many.
    const bool areFew = std::ranges::count_if(sessions, [](const auto& one) { return !one.second->isKept; }) <= FewStrangers;
    std::erase_if(sessions, [&](const auto& one) {
        const int64_t idle = now - one.second->heard;
        return one.second->isKept ? idle > Patience : !areFew && idle > Minute;
    });
}

// Looks in memory first, then among the kept sessions, which it opens again. The number alone
// isn't enough, as numbers are counted up: the random id has to match too. A text that is no
// number is looked up as 0.
Sandbox::Session* Sandbox::FindSession(std::string_view sidText, std::string_view id) {
    int32_t sid = 0;
    std::from_chars(sidText.data(), sidText.data() + sidText.size(), sid);
    const int64_t now = TimeUtil::GetCurrentServerTick();
    if (const auto found = sessions.find(sid); found != sessions.end()) {
        if (found->second->id != id) return nullptr;
        found->second->heard = now;
        return found->second.get();
    }
    const std::optional<KeptSession> kept = accounts.SessionOf(sid, String(id));  // from before these servers have started, or long silent
    if (!kept) return nullptr;
    auto session = std::make_unique<Session>();
    session->sid = kept->sid;
    session->id = kept->id;
    session->key = kept->key;
    session->crypto = std::make_unique<Crypto>(kept->key);
    // Only sessions that passed Execute are kept, and that demands validation, so the key needn't
    // be validated again.
    session->validated = session->isKept = true;
    session->heard = now;
    session->language = kept->language;
    // With the last number and answer restored, a request sent again after a restart gets its old
    // answer and isn't carried out twice.
    session->lastRequest = kept->request;
    session->lastAnswer = kept->answer;
    try {
        // The session enters the map only after the account has opened, so a damaged one leaves no
        // half-built session behind.
        Open(*session, kept->teamId);
    } catch (const Refusal&) {  // told when he signs in anew
        return nullptr;
    }
    return (sessions[sid] = std::move(session)).get();
}

// Copies out what live and chat need, so that they can use it without holding the lock. It also
// counts as a sign of life, since FindSession notes the time.
std::optional<Sandbox::Player> Sandbox::PlayerOf(int32_t sid, std::string_view id) {
    const std::lock_guard guard(lock);
    const Session* session = FindSession(std::to_string(sid), id);
    if (!session || !session->team || !session->validated) return std::nullopt;
    const TeamSchema& team = *session->team;
    const bool isSilenced = Silence::Of(accounts, team._id, TimeUtil::GetCurrentServerTick()).end != 0;
    return Player{team._id, team.name, team.nameNo, team.guildId, session->language, session->key, isSilenced};
}

String Sandbox::NickOf(const String& teamId) {
    const std::lock_guard guard(lock);
    return accounts.NickOf(teamId);
}

HttpAnswer Sandbox::Answer(const HttpCall& call, bool entry) {
    if (call.path.starts_with("/guide/")) return Content(call);
    const std::vector<std::string_view> segments = Segments(call.path);
    const std::string path(segments.empty() ? "" : segments[0]);
    if (path == "test") return {};
    // Parsed before the turn and the lock are taken, so that a long body doesn't hold up the
    // others.
    const Ptr<const Json> body = Json::Parse(call.body);
    // Requests of one session share the key "12/ab"; calls without a session have an empty one.
    // The turn is taken before the lock and, being declared first, given up after it.
    Turns::Turn turn(turns, segments.size() == 3 ? std::string(segments[1]) + "/" + std::string(segments[2]) : std::string());
    const std::lock_guard guard(lock);
    ForgetIdleSessions(TimeUtil::GetCurrentServerTick());
    HttpAnswer answer;

    Trouble trouble;
    // The trouble is used up even if the body turns out to be invalid below.
    if (const auto found = troubles.find(path); found != troubles.end() && found->second.count > 0) {
        --found->second.count;
        trouble = found->second;
    }
    if (!trouble.error.empty()) {
        answer.body = Envelope(trouble.error, "");
        return answer;
    }
    answer.fault = trouble.fault;

    if (!body || !body->IsObject()) {
        answer.body = Envelope("InvalidBody", "");
        return answer;
    }
    const std::string_view dataSet = (*body)["encodedDataSet"].Text();
    if (path == "ExchangeKey" || path == "GetBalanceDataCompiled") {  // in plain text, outside any session
        const Ptr<const Json> plain = Json::Parse(dataSet);
        if (!plain) answer.body = Envelope("InvalidBody", "");
        else if (path == "ExchangeKey") answer.body = entry ? ExchangeKey((*plain)["data"]) : Envelope("StandIn_Unsupported", "");
        else {
            // BalanceData returns a whole new answer, so the fault set above is carried over by
            // hand.
            const HttpFault fault = answer.fault;
            answer = BalanceData(*plain);
            if (!answer.body.empty()) ++executed[path];  // nothing goes out to who has it
            answer.fault = fault;
        }
        return answer;
    }

    Session* session = segments.size() == 3 ? FindSession(segments[1], segments[2]) : nullptr;
    turn.isSignedIn = session && session->team;
    const int32_t request = (*body)["reqId"].Int();
    // The client didn't get the answer and asks again under the same number: it is told the same,
    // and nothing happens twice.
    if (session && request == session->lastRequest) {
        answer.body = session->lastAnswer;
        return answer;
    }
    if (session && request < session->lastRequest) {  // late or copied: it has happened, or never will
        answer.body = Envelope("BadRequest", "");
        return answer;
    }
    answer.body = Execute(path, entry, session, request, dataSet);
    // A passing error doesn't use up the number: request 7 that ended in ServerError is carried
    // out when it comes again as 7, while a refused one hears the same refusal.
    if (session && !IsPassing(answer.body)) {
        session->lastRequest = request;
        session->lastAnswer = answer.body;
    }
    return answer;
}

std::string Sandbox::Execute(const std::string& path, bool entry, Session* session, int32_t request, std::string_view dataSet) {
    if (!session) return Envelope("InvalidatedSession", "");
    Ptr<const Json> sent;
    String plain;
    // A text that can't be decrypted leaves `sent` null and is answered below, together with one
    // that isn't JSON.
    try {
        plain = session->crypto->AESDecrypt(dataSet);
        sent = Json::Parse(plain);
    } catch (const CryptoError&) {
    }
    // Before validation, an unreadable text most likely means that the keys don't agree, so it
    // counts as a failed sign-in and not as a bad body.
    if (!sent || !(*sent)["data"].IsObject()) return Envelope(session->validated ? "InvalidBody" : "NotAuthorized", "");

    if (path == "ValidateKey") {
        // Assigned and not just set to true: a wrong code also takes the validation from a session
        // that had it.
        session->validated = (*sent)["data"]["code"].Text() == ServerSettings::Instance().validationCode.View();
        return session->validated ? Envelope("", session->crypto->AESEncrypt("{}")) : Envelope("NotAuthorized", "");
    }
    if (!session->validated) return Envelope("NotAuthorized", "");
    const AnswerBase* answer = AnswerBase::Find(path);
    // Each answer belongs to either the entry or the game server and is refused at the other;
    // GetBlockInfo alone is answered at both.
    if (!answer || (answer->entry != entry && path != GameRequest::GetBlockInfo::Path)) {
        Refusals::Tell("a request that the servers don't answer yet: " + path);
        return Envelope("StandIn_Unsupported", "");
    }
    const int64_t now = TimeUtil::GetCurrentServerTick();
    // A refusal is an answer that the client can show, so its key goes out. Of any other error the
    // client learns only ServerError; the details go to the log.
    try {
        return Run(*answer, *session, (*sent)["data"], now, request);
    } catch (const Refusal& refusal) {
        // That no game has ended without him is what nearly everybody hears who comes home.
        if (refusal.what() != std::string_view("Arena_NoResult"))
            Refusals::Tell(path + " to " + std::string(session->team ? session->team->_id.View() : "a stranger") + ": " + refusal.what());
        return Envelope(refusal.what(), "");
    } catch (const std::exception& error) {
        LogError(path + ": " + error.what());
        return Envelope("ServerError", "");
    }
}

/// The account comes together as it does at a client that signs in.
void Sandbox::Open(Session& session, const String& teamId) const {
    // Cleared first, so that a session whose account can't be read is left without a team and not
    // with the old one.
    session.team = nullptr;
    // This text is what Run and ChangeStored compare with later to see whether anything has
    // changed.
    session.stored = accounts.LoadText(teamId);
    const Ptr<TeamState> state = Accounts::Read(teamId, session.stored);
    if (!state) {  // kept as it is: somebody may mend it
        LogError("the account " + std::string(teamId.View()) + " can't be read");
        throw Refusal("StandIn_AccountDamaged");
    }
    state->team->SetupServerBulkDatas(TeamSchema::ServerBulkDatas::Of(*state));
    if (state->adventure) {
        // Noted before SetupAdventure, which gets only the story's present places. Those missing
        // afterwards are put back, or the next save would lose the player's progress there.
        const List<Ptr<WorldPointSchema>> points = state->adventure->points;
        state->team->SetupAdventure(state->adventure, story->pointDatas);
        for (const Ptr<WorldPointSchema>& point : points)  // a place that is closed today may open again
            if (!state->adventure->GetWorldPoint(point->pointUid)) state->adventure->points.push_back(point);
    }
    session.team = state->team;
    session.team->quests = std::make_shared<SyncedQuests>(story, session.team);
    session.battle = accounts.BattleOf(teamId);
}

/// What a request does is on the disk, together with its answer, before that goes out: or it has never happened.
std::string Sandbox::Run(const AnswerBase& answer, Session& session, const Json& data, int64_t now, int32_t request) {
    if (!session.team && !answer.isForStrangers) throw Refusal("NotAuthorized");
    Almanac::Turn(now);
    Caller caller(*this, session, now);
    // Remembered before the handler, which may sign in to another account: after a failure the
    // session returns to the one it had.
    const String played = session.team ? String(session.team->_id) : String(Empty);
    const int32_t battle = session.battle.seed;  // not every battle begins with a change of the account
    std::string answered;
    hasChangedOthers = false;
    try {
        accounts.Together([&] {
            const int64_t changes = accounts.TimesChanged();
            // Locks are checked before the house is lent and the handler runs, so a locked request
            // has touched nothing yet.
            if (session.team) Locks::Demand(*session.team, answer.path, data);
            if (session.team) houses.Lend(*session.team);
            answered = answer.run(answer, caller, data);
            if (caller.ReadsKorean()) answered = RoadNames::JsonInKorean(answered);
            // Asked again after the handler, since a stranger may have signed in during it and now
            // has a team to save.
            if (session.team) {
                houses.TakeBack(*session.team);
                constexpr int64_t Minute = 60'000;  // whoever asks for anything is there, and others read so; not each question is kept
                // Someone last seen at 12:00:00 who asks again at 12:00:40 changes nothing; at
                // 12:01:00 the time moves on and the account is written.
                if (int64_t& seen = session.team->lastActiveTime; now >= seen + Minute) seen = now;
                TeamState state;
                TeamSchema::ServerBulkDatas::Spread(*session.team, state);
                std::string changed = ToJson(state);
                DemandRoom(session.stored, changed);
                // A receipt or a new battle is saved even when the account's text is the same,
                // because neither is part of that text.
                if (changed != session.stored || session.battle.seed != battle || !caller.receipt.empty())
                    accounts.Save(*session.team, changed, session.battle, caller.receipt);
                session.stored = std::move(changed);
            }
            houses.Save();
            // Leaves only the lambda: a session made by Ask has no key, so its answer stays plain
            // and the session isn't kept.
            if (!session.crypto) return;
            answered = Envelope("", session.crypto->AESEncrypt(answered), now);
            // The answer is stored whenever the request has written anything, within the same
            // Together, so that after a restart it can be repeated. A request that wrote nothing
            // isn't stored, and would simply run again.
            if (session.team && (!session.isKept || accounts.TimesChanged() != changes)) Keep(session, request, answered);
        });
    } catch (...) {
        // The account is read anew from the disk, as the handler may have left the team half
        // changed. If nobody was signed in before, the session is without a team again.
        ForgetChanges(&session);
        session.team = nullptr;
        if (!played.empty()) Open(session, played);
        throw;
    }
    ++executed[answer.path];
    return answered;
}

void Sandbox::Keep(Session& session, int32_t request, const std::string& answer) {
    accounts.Keep({session.sid, session.id, session.key, session.language, session.team->_id, request, answer});
    session.isKept = true;
}

// Runs a request without HTTP or encryption, in a session of its own that ends here. Refusals
// reach the caller as exceptions, not as envelopes. The path has to be a registered one and the
// data valid JSON.
std::string Sandbox::Ask(const std::string& path, const String& teamId, std::string_view data) {
    const std::lock_guard guard(lock);
    Session session;
    if (!teamId.empty()) Open(session, teamId);
    return Run(*AnswerBase::Find(path), session, *Json::Parse(data), TimeUtil::GetCurrentServerTick(), 0);
}

std::string Sandbox::ExchangeKey(const Json& data) {
    auto session = std::make_unique<Session>();
    String privateKey;
    ExchangeKeyResponseData answer;
    SharedKeyMaker::GenerateClientKey(privateKey, answer.serverPublicKey);
    // The number is counted up only after the keys agree, so a bad public key costs none and
    // leaves no session.
    try {
        session->key = SharedKeyMaker::GetSharedKey(privateKey, data["clientPublicKey"].Text());
        session->crypto = std::make_unique<Crypto>(session->key);
    } catch (const CryptoError&) {
        return Envelope("BadRequest", "");
    }
    session->sid = answer.sessionSid = ++lastSession;
    session->id = answer.sessionId = BasicCrypto::BytesToHexString(RandomBytes(12));
    // In minutes and with the sign turned: nine hours ahead of UTC, 32,400,000 ms, become -540.
    answer.timeZoneOffset = -TimeUtil::ServerTimeZoneOffset() / 60000;
    session->heard = TimeUtil::GetCurrentServerTick();
    sessions[session->sid] = std::move(session);
    return Envelope("", ToJson(answer));
}

// A client that already has this version gets an empty body, unless it forces the download.
HttpAnswer Sandbox::BalanceData(const Json& dataSet) const {
    HttpAnswer answer;
    answer.type = "application/zip";
    if (dataSet["data"]["force"].Bool() || dataSet["header"]["balanceVer"].Int() != BalanceManager::Version()) answer.body = balanceData;
    return answer;
}

HttpAnswer Sandbox::Content(const HttpCall& call) {
    // "/guide/a?x=1" has its question mark at 8, so 7 characters from 1 on give "guide/a". Without
    // a question mark everything after the slash is taken.
    const std::string path = call.path.substr(1, call.path.find('?') - 1);
    HttpAnswer answer{200, "", "application/octet-stream"};
    if (path.starts_with(std::string(CdnSetting::platform) + "/config/config_")) {
        answer.body = ContentConfig();
        return answer;
    }
    std::optional<std::string> file;
    if (path.starts_with("guide/") && IsSafeRelativePath(path)) {  // what the guides of the options open
        // "guide/bag" opens guide/bag.html and "guide/" opens guide/index.html. A guide that isn't
        // there is then looked for under cdn like any other file.
        file = ReadFile(options.content + "/" + path + (path.ends_with('/') ? "index" : "") + ".html");
        if (file) return {200, std::move(*file), "text/html"};
    }
    if (IsSafeRelativePath(path)) file = ReadFile(options.content + "/cdn/" + path);
    if (!file) return {404, "", "text/plain"};
    answer.body = std::move(*file);
    answer.headers = {{"ETag", "\"" + BasicCrypto::BytesToHexString(Md5(BytesOf(answer.body))) + "\""}};
    // The lock is taken only for the troubles, after reading and hashing, so that big downloads
    // don't hold up requests.
    const std::lock_guard guard(lock);
    if (const auto found = troubles.find(path); found != troubles.end() && found->second.count-- > 0) answer.fault = found->second.fault;
    return answer;
}

/// Where the servers' days begin, as regions name it: "UTC+9".
static String ZoneName() {
    // The sign is written apart from the size, so that less than an hour west still shows it: -30
    // gives "UTC-0:30". 540 gives "UTC+9", and -210 gives "UTC-3:30".
    const int64_t minutes = TimeUtil::ServerTimeZoneOffset() / 60000, size = std::abs(minutes);
    return Format(size % 60 == 0 ? "UTC{0}{1}" : "UTC{0}{1}:{2:00}", minutes < 0 ? "-" : "+", size / 60, size % 60);
}

/// One region: this machine.
std::string Sandbox::ContentConfig() const {
    const String host = "127.0.0.1";
    JsonWriter config;
    config.BeginObject().Name("select_server").Text("live").Name("server_list").BeginList();
    config.BeginObject().Name("type").Text("live").Name("region_list").BeginList();
    config.BeginObject().Name("region_id").Text("kr").Name("region_name").Text("Sandbox").Name("timezone").Text(ZoneName());
    config.Name("country_list").BeginList().Text("KR").EndList().Name("name_policy").Text("Wide");
    config.Name("entry_server_host").Text(host).Name("entry_server_port").Int(entryServer->Port());
    config.Name("game_server_host").Text(host).Name("game_server_port").Int(gameServer->Port());
    config.Name("chat_server_host").Text(host).Name("chat_server_port").Int(chat->Port());
    // Leads back to Content, which serves it from cdn/patch/0001. The content server is there
    // whenever this runs, because only calls to it ask for the config.
    config.Name("patch_url").Text("http://127.0.0.1:" + std::to_string(contentServer->Port()) + "/patch/0001");
    config.Name("patch_type").Int(1).Name("is_default").Bool(true).EndObject();
    config.EndList().EndObject().EndList().EndObject();
    // Encrypted as the counterpart of CdnDecryptor's reading; Content sends these bytes as they
    // are.
    const Bytes closed = CdnDecryptor::Encrypt(BytesOf(config.Result()));
    return {closed.begin(), closed.end()};
}

}  // namespace game
