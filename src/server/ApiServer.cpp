/*
 * Answers the game's requests over HTTP, from the path table to the database. The web server hands
 * a request to Impl::Answer, which finds its path, applies a planned fault, and lets Serve check
 * the caller, unpack the body and run the path's work inside a read or a transaction. Refusals and
 * exceptions become answers there, and most requests end in the log. Start must open the database
 * and listen before requests are served, and Stop must wake delayed requests before it stops the
 * web server. The rest limits newcomers, measures disk room and reads designed JSON lists.
 */
#include "server/ApiServer.h"

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <ctime>
#include <filesystem>
#include <map>
#include <mutex>

#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "engine/data/Digest.h"
#include "engine/data/Files.h"
#include "server/Api.h"
#include "server/RequestLog.h"
#include "server/ServiceRecords.h"

// Keeps one time for each address, up to which its calls are paid for; each admitted call moves it
// 3 seconds on, at most 600 ahead of now. A new address thus gets 200 calls at once, the 201st
// would reach now + 603 and is refused, and 3 seconds later one more passes.
bool Newcomers::MayCome(const std::string& address, int64_t now) {
    constexpr int kAtOnce = 200;
    constexpr int64_t kPause = 3;  // seconds for each one more
    constexpr size_t kMostAddresses = 100000;
    // Entries whose time has passed would be lifted to now anyway, so forgetting them changes no
    // answer. Those still ahead stay, even beyond the limit.
    if (m_busy.size() > kMostAddresses)
        std::erase_if(m_busy, [now](const auto& entry) { return entry.second <= now; });
    int64_t& busy = m_busy[address];
    // The upper bound matters when the clock is set back: an old time far ahead would otherwise
    // shut the address out until the clock caught up.
    busy = std::clamp(busy, now, now + kAtOnce * kPause);
    if (busy + kPause > now + kAtOnce * kPause)
        return false;
    busy += kPause;
    return true;
}

// Bytes on the disk that holds it; without such a file there is no end of them.
static uintmax_t RoomBeside(const std::string& file) {
    std::error_code isMissing;
    return std::filesystem::space(file, isMissing).available;
}

// What was deleted has left it there.
static uintmax_t RoomInside(Database& database) {
    Query room(database, "SELECT freelist_count * page_size FROM pragma_freelist_count, pragma_page_size");
    return room.Next() ? uintmax_t(room.Number(0)) : 0;
}

// All that comes goes through the journal beside the file first.
bool Api::HasRoom(For what) {
    // With the default reserve of 64 MB, pictures want 128 MB. Then 20 MB on the disk and 110 MB
    // of free pages are enough, but 10 MB on the disk never are, however many pages are free.
    constexpr uintmax_t kPictures = 64 << 20, kJournal = 16 << 20;
    const uintmax_t beside = RoomBeside(settings.database), wanted = settings.reserve + (what == For::Pictures ? kPictures : 0);
    // An endless disk passes the first test, so its huge number is never added to the free pages,
    // where it would overflow.
    return beside >= wanted || (beside >= kJournal && beside + RoomInside(database) >= wanted);
}

// Needs the database open and the settings in place, since Now reads them. A birth at or before
// the current hour stands, and so does a missing row, which counts as 0.
void Api::FindBorn() {
    const int64_t hour = Now() / 3600 * 3600;
    Query found(database, "SELECT born FROM server");
    born = found.Next() ? found.Number(0) : 0;
    if (born <= hour)
        return;
    if (accounts.ClockIsBehind(Now()))
        return LogWarn("the clock is behind: players have been here on later days");
    // It was ahead at the first start.
    Query(database, "UPDATE server SET born = ?", hour).Run();
    // Days are counted from 1970, as hour / 86400; those after today can only come from the wrong
    // clock.
    Query(database, "DELETE FROM days WHERE day > ?", hour / 86400).Run();
    born = hour;
}

int64_t Api::Now() const { return settings.now ? settings.now() : std::time(nullptr); }

// For a missing file both calls give their fixed error values instead of throwing, so it has an
// edition too, unlike that of a file that is there.
DesignedLists::Edition DesignedLists::EditionOf(const std::string& path) {
    std::error_code isMissing;
    return {std::filesystem::last_write_time(path, isMissing), std::filesystem::file_size(path, isMissing)};
}

// Reads each list only for the warnings that this logs: the objects and the vector that take the
// rows are thrown away.
void DesignedLists::Check(const std::string& folder) {
    std::vector<int> nothing;  // is in them
    for (const auto& file : std::filesystem::directory_iterator(folder))
        if (file.path().filename() == "mails.json")
            DesignedLists().Read<MailInfo>(file.path());
        else if (file.path().filename() == "codes.json")
            DesignedLists().Read<ExchangLiHeBackInfo>(file.path());
        else if (file.path().extension() == ".json")
            Fill(file.path(), KindOf<std::vector<int>>(), &nothing);
}

static void Warn(const std::string& path, std::string_view before, const std::string& what) {
    LogWarn("%s:%td: %s", path.c_str(), 1 + std::ranges::count(before, '\n'), what.c_str());
}

constexpr const char* kWaits = "; until it is mended nobody gets this";

void DesignedLists::TellOfRow(const std::string& path, size_t row, const std::string& slip) {
    std::string text;
    ReadFile(path, text);
    const auto rows = JsonMembers(text);
    const size_t at = row < rows.size() ? size_t(rows[row].second.data() - text.data()) : 0;
    Warn(path, std::string_view(text).substr(0, at), slip + kWaits);
}

// False when it can't be read.
bool DesignedLists::Fill(const std::string& path, const Kind& kind, void* list, std::set<size_t>* misspelt) {
    std::string text;
    if (!ReadFile(path, text)) {
        LogWarn("%s is missing", path.c_str());
        return false;
    }
    auto tell = [&](size_t at, const std::string& what) {
        Warn(path, std::string_view(text).substr(0, at), what);
    };
    JsonReader json(text);
    std::vector<JsonReader::Slip> slips;
    json.slips = &slips;
    if (json.Failed())
        tell(json.FailedAt(), "a mistake here or just before, such as a comma too many; until it is mended nothing of this file counts that is new");
    else if (json.Peek() != JsonReader::BeginArray)
        tell(0, "a mistake: it should be a list");
    else {
        // Slips don't stop the reading: they are gathered, told one by one, and the result is
        // still true. The caller learns of the rows they are in through misspelt.
        kind.Read(json, list);
        const auto rows = misspelt ? JsonMembers(text) : decltype(JsonMembers(text))();
        for (const auto& [what, at] : slips) {
            // The row with the slip is the one before the first that begins after it. With rows at
            // 1, 40 and 90, a slip at 55 finds the third, and index 1 is noted; a slip in the last
            // row finds the end.
            const auto after = std::ranges::find_if(rows, [&, at = at](const auto& row) { return row.second.data() > text.data() + at; });
            if (misspelt)
                misspelt->insert(size_t(after - rows.begin()) - 1);
            tell(at, misspelt ? what + kWaits : what);
        }
        return true;
    }
    return false;
}

// Some answers are long: none is copied.
ApiAnswer Good(JsonText data) {
    data.text.insert(0, R"({"error":0,"msg":"","data":)");
    data.text += '}';
    return {std::move(data.text)};
}

ApiAnswer Refused(const Refusal& refusal) {
    JsonWriter json;
    // The message goes through the writer so that quotes in it can't break the JSON around it.
    json.Put(std::string_view(refusal.msg));
    return {R"({"error":)" + ToText(refusal.error) + R"(,"msg":)" + json.Text() + R"(,"data":null})"};
}

// Whoever hasn't signed in has little to say. No progress comes near the limit, and photographs have their own.
static size_t LargestBody(const ApiPath* path) {
    // An unknown path gets the small limit too. The web server asks for it by path, and Serve
    // gives the same limit to Unpack.
    constexpr size_t kPhoto = 8 << 20, kSmall = 64 << 10;
    return path && path->method == "PUT" ? kPhoto : path && path->needs & kPlayer ? kLargestProgress : kSmall;
}

// The game asks for one path with two, and a proxy may join them.
static std::string_view WithoutSlash(std::string_view path) {
    // A path of nothing but slashes becomes empty: find_first_not_of gives npos, which the minimum
    // brings down to the length.
    return path.substr(std::min(path.find_first_not_of('/'), path.size()));
}

// The path that a request asks for, and what stands for the "(.+)" at its end.
static const ApiPath* Find(const WebRequest& request, std::string* rest = nullptr) {
    constexpr std::string_view kAnything = "(.+)";
    // The first match in the table's order wins. A path "a/(.+)" takes "a/5" and leaves "5" in
    // rest, but not "a/", since something must follow; after an exact match rest stays as it was.
    for (const ApiPath& path : ApiPaths::All()) {
        if (path.method != request.method)
            continue;
        std::string_view begin = WithoutSlash(path.path), asked = WithoutSlash(request.path);
        if (asked == begin)
            return &path;
        if (!begin.ends_with(kAnything))
            continue;
        begin.remove_suffix(kAnything.size());
        if (asked.starts_with(begin) && asked.size() > begin.size()) {
            if (rest)
                *rest = asked.substr(begin.size());
            return &path;
        }
    }
    return nullptr;
}

// An unknown path counts as looking, since nothing is run for it.
static bool OnlyLooks(const WebRequest& request) {
    const ApiPath* path = Find(request);
    return !path || path->needs & kLooks;
}

struct ApiServer::Impl {
    std::unique_ptr<Api> api;
    RequestLog log;
    // Guards ends and faults, which request threads share with Break, Mend and Stop.
    std::mutex mutex;
    std::condition_variable ending;
    bool ends = false;
    std::map<std::string, Fault> faults;
    WebServer web;  // ends first

    ApiAnswer Answer(WebRequest& request) {
        auto begun = std::chrono::steady_clock::now();
        ApiCall call{.api = *api, .isLarge = request.isLarge, .query = request.query, .address = request.Address(),
                     .header = [&](const char* name) { return request.Header(name); }};
        const ApiPath* path = Find(request, &call.rest);
        ApiAnswer answer{"", "", 404};
        std::string refusal = "nothing there";
        const Fault fault = path ? NextFault(path->path) : Fault();
        if (fault.waits)
            fault.waits(false);
        if (path && !Breaks(fault, answer)) {
            // Serve replaces the whole answer, so the mark of a line that breaks after the work is
            // kept here and put back.
            bool isLost = answer.breaksOff;
            refusal = Serve(*path, request, call, answer);
            answer.breaksOff = isLost;
            answer.isKnown = call.player.id != 0;
            // A guest is known but has the number 0 in the answer; the log below still gets the
            // real one.
            answer.player = call.player.IsGuest() ? 0 : call.player.id;
            answer.token = call.token;
        }
        if (fault.waits)
            fault.waits(true);
        // Serve has put the body back into the request in this case, and nothing is logged for it.
        if (answer.isLarge)
            return answer;
        std::chrono::duration<double> time = std::chrono::steady_clock::now() - begun;
        log.Note(path ? path->path : "elsewhere", call.player.id, refusal, time.count());
        return answer;
    }

    // Gives the reason when it refuses.
    std::string Serve(const ApiPath& path, WebRequest& request, ApiCall& call, ApiAnswer& answer) {
        try {
            // Comes before the unpacking, so whoever is refused costs no more than the headers and
            // a lookup.
            Admit(path.needs, call);
            answer.status = request.Unpack(LargestBody(&path));
            call.body = std::move(request.body);
            if (answer.status == 200) {
                // The body is read before the database is touched; what comes back is the work
                // alone, which may run twice: a look that turns out to write is given up and begun
                // again in a transaction. It must therefore keep no effects outside the database
                // from the first run.
                ApiPath::Work work = path.read(call);
                auto answered = [&](Database& database) {
                    call.database = &database;
                    answer = work();
                };
                if (!(path.needs & kLooks) || !Looks(answered))
                    api->database.Transaction([&] { answered(api->database); });
            }
            return answer.status == 200 ? "" : "status " + ToText(answer.status);
        } catch (const TakesMuch& much) {
            request.body = std::move(call.body);
            answer.isLarge = true;
            answer.rest = much.rest;
            return "";
        } catch (const Refusal& refusal) {
            answer = Refused(refusal);
            return refusal.msg;
        } catch (const Accounts::Damaged& damage) {  // whoever has it elsewhere sends all of it again
            LogWarn("%s", damage.what());
            answer = Refused({"damaged"});
            return "damaged";
        } catch (const std::exception& error) {
            LogWarn("%s: %s", path.path.c_str(), error.what());
            // The caller gets a general message, while the details go to the log. Unlike the
            // refusals above, this one also sets an HTTP error.
            answer = Refused({"the server is in trouble"});
            answer.status = 500;
            return error.what();
        }
    }

    // False when there is something to write.
    bool Looks(const std::function<void(Database&)>& work) const {
        try {
            api->database.Look(work);
            return true;
        } catch (const Writes&) {
            return false;
        }
    }

    void Admit(int needs, ApiCall& call) const {
        const ServerSettings& settings = api->settings;
        // The game must send the same digest: its timestamp header followed by the MD5 of key and
        // secret, hashed again. The secret itself never has to travel.
        std::string digest = Md5(call.header("timestamp") + Md5(settings.appkey + settings.appSecret));
        if (needs & kGame && (!SameSecret(call.header("apptoken"), digest) || call.header("appkey") != settings.appkey))
            throw Refusal{"unknown app"};
        if (needs & kPlayer) {
            std::string token = call.header("accesstoken");
            api->database.Look([&](Database& database) { call.player = Accounts(database).Find(token, api->Now()); });
            if (call.player.id == 0)
                throw Refusal{"sign in first"};
        }
    }

    Fault NextFault(const std::string& path) {
        std::unique_lock lock(mutex);
        auto at = faults.find(path);
        // With times at 2, two calls get the fault and the third gets none.
        if (at == faults.end() || at->second.times-- <= 0)
            return {};
        // Copied before the wait, which lets go of the mutex: Break or Mend may change or erase
        // the entry meanwhile.
        const Fault fault = at->second;
        ending.wait_for(lock, std::chrono::duration<float>(fault.delay), [this] { return ends; });
        return fault;
    }

    // Whether a fault answers in place of the path.
    static bool Breaks(const Fault& fault, ApiAnswer& answer) {
        // Fills the answer even when it returns false. A delay, a wait or a lost line alone leaves
        // the work to be done; a drop, a status or a text takes its place, with 200 when no status
        // is set.
        answer = {fault.body, "application/json", fault.status ? fault.status : 200, fault.drop || fault.lose};
        return fault.drop || fault.status || !fault.body.empty();
    }
};

ApiServer::ApiServer() : m_impl(std::make_unique<Impl>()) {}
ApiServer::~ApiServer() { Stop(); }

bool ApiServer::Start(const ServerSettings& settings) {
    // Ends an earlier run before its Api is replaced, since request threads use that one.
    Stop();
    Impl& impl = *m_impl;
    impl.ends = false;
    impl.api = std::make_unique<Api>();
    impl.api->settings = settings;
    try {
        Database& database = impl.api->database;
        settings.diskIsFull ? database.OpenCopy(settings.database) : database.Open(settings.database, settings.isInGame);
        impl.api->FindBorn();
    } catch (const std::exception& error) {
        constexpr uintmax_t kToBegin = 1 << 20;
        const bool isFull = RoomBeside(settings.database) < kToBegin;
        LogWarn("the server can't use %s: %s%s", settings.database.c_str(), isFull ? "the disk is full; " : "", error.what());
        return false;
    }
    if (!impl.web.Listen(settings.port)) {
        LogWarn("the server's port is taken");
        return false;
    }
    // Has to follow Listen: with port 0 the number is known only then. It precedes Serve so that
    // the first request finds the address set.
    impl.api->address = settings.address.empty() ? Address() : settings.address;
    impl.web.Serve({settings.patience, [](const WebRequest& request) { return LargestBody(Find(request)); },
                    [&impl](WebRequest& request) { return impl.Answer(request); }, "accesstoken", OnlyLooks});
    return true;
}

void ApiServer::Stop() {
    {
        // Set under the mutex, or a request that has just checked ends and is about to sleep could
        // miss the call and wait out its delay.
        std::lock_guard lock(m_impl->mutex);
        m_impl->ends = true;
    }
    m_impl->ending.notify_all();
    m_impl->web.Stop();
}

int ApiServer::Port() const { return m_impl->web.Port(); }

std::string ApiServer::Address() const { return "http://127.0.0.1:" + std::to_string(Port()) + "/"; }

// The path must be written just as in the table, "(.+)" included, because faults are looked up by
// that text. A second fault for it replaces the first and its count.
void ApiServer::Break(const std::string& path, const Fault& fault) {
    std::lock_guard lock(m_impl->mutex);
    m_impl->faults[path] = fault;
}

// Requests already in a delay keep their copy of the fault and finish it.
void ApiServer::Mend() {
    std::lock_guard lock(m_impl->mutex);
    m_impl->faults.clear();
}
