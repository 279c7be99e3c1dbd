#pragma once

#include <any>
#include <atomic>
#include <filesystem>
#include <functional>
#include <initializer_list>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "engine/data/Json.h"
#include "engine/data/Record.h"
#include "server/Accounts.h"
#include "server/ApiServer.h"
#include "server/Database.h"
#include "server/TeamPoints.h"
#include "server/WebServer.h"

// Guests need no proof, so that somebody could make accounts without end: each address has a few at once, then one from
// time to time.
class Newcomers {
public:
    bool MayCome(const std::string& address, int64_t now);

private:
    std::map<std::string, int64_t> m_busy;  // until when, by address
};

// Lists that designers edit. Each is read once, and again when its file has changed. A mistake in it is told, and what was read
// before still counts; at the server's start that is an empty list. A row with a slip of its own is told and kept back, and the
// others go on.
class DesignedLists {
public:
    // Some are asked for once a week: this tells the mistakes of all in a folder now.
    static void Check(const std::string& folder);
    template <class T>
    std::vector<T> Read(const std::string& path) {
        using List = std::shared_ptr<const std::vector<T>>;
        const Edition newest = EditionOf(path);
        List list;
        if (std::lock_guard lock(m_mutex); m_read[path].edition == newest)
            if (const List* known = std::any_cast<List>(&m_read[path].list))
                list = *known;
        if (!list) {
            auto read = std::make_shared<std::vector<T>>();
            bool isSound = false;
            if constexpr (requires(const T& row) { row.Slip(); }) {
                std::set<size_t> misspelt;
                isSound = Fill(path, KindOf<std::vector<T>>(), read.get(), &misspelt);
                KeepBack(path, *read, misspelt);
            } else {
                isSound = Fill(path, KindOf<std::vector<T>>(), read.get());
            }
            std::lock_guard lock(m_mutex);
            Known& known = m_read[path];
            const List* before = std::any_cast<List>(&known.list);
            list = isSound || !before ? std::move(read) : *before;
            known = {newest, list};
        }
        return *list;
    }

private:
    using Edition = std::pair<std::filesystem::file_time_type, uintmax_t>;  // when it was written, and its size
    struct Known {
        Edition edition;
        std::any list;
    };
    static Edition EditionOf(const std::string& path);
    // Rows with a member that nobody knows, or a text where a number belongs, are kept back where somebody asks for them.
    static bool Fill(const std::string& path, const Kind& kind, void* list, std::set<size_t>* misspelt = nullptr);
    static void TellOfRow(const std::string& path, size_t row, const std::string& slip);
    template <class T>
    static void KeepBack(const std::string& path, std::vector<T>& rows, const std::set<size_t>& misspelt) {
        std::vector<T> sound;
        std::set<std::string> names;
        for (size_t row = 0; row < rows.size(); ++row) {
            if (misspelt.contains(row))
                continue;
            std::string slip = rows[row].Slip();
            if (slip.empty() && !names.insert(rows[row].Name()).second)
                slip = "\"" + rows[row].Name() + "\" stands there already";
            if (slip.empty())
                sound.push_back(std::move(rows[row]));
            else
                TellOfRow(path, row, slip);
        }
        rows = std::move(sound);
    }

    std::mutex m_mutex;
    std::map<std::string, Known> m_read;
};

// What all paths of the API share.
struct Api {
    ServerSettings settings;
    std::string address;  // under which players find it, with a "/" at its end
    Database database;
    Accounts accounts{database};
    Newcomers newcomers;  // used inside transactions only
    TeamPoints points{database};

    int64_t Now() const;
    // The last of the disk is for those who have played here before, and before that no picture comes any more. Asked inside
    // transactions only.
    enum class For { Newcomers, Pictures };
    bool HasRoom(For what = For::Newcomers);
    void FindBorn();
    int64_t Born() const { return born; }
    // From when the days of an event are counted for a player
    int64_t FirstDay(bool together, const Accounts::User& player) const {
        return together || player.born == 0 ? born : player.born / 3600 * 3600;
    }
    int64_t born = 0;  // the server's first hour, Unix seconds
    std::atomic<double> leaversRest = 0;  // until then nothing large of theirs is deleted
    DesignedLists lists;
    template <class T>
    std::vector<T> List(const std::string& file) {
        return lists.Read<T>(settings.content + "/" + file);
    }
};

// Why a request isn't granted; the game reads both.
struct Refusal {
    std::string msg;
    int error = 1;
};

// Thrown by what finds that it takes much to answer. It is asked again when there is time for it, after so many seconds.
struct TakesMuch {
    double rest = 0;
};
constexpr int64_t kMuch = 2 << 20;  // bytes; a progress in which all is reached has less

// Thrown by a look that finds something to write after all. It is asked again inside a transaction.
struct Writes {};

constexpr size_t kLargestProgress = 4 << 20;

// A request on its way to its answer.
struct ApiCall {
    Api& api;
    Accounts::User player;  // on paths that need one, and after a sign-in
    std::string body;
    bool isLarge = false;   // there is time for something large
    std::string rest;       // what the "(.+)" at a path's end stands for
    std::string query;      // what stands behind the path's "?"
    std::string address;    // from which it comes
    std::string token;      // that its answer hands out
    std::function<std::string(const char* name)> header;
    Database* database = nullptr;  // while the work is done

    template <class... Values>
    Query Sql(const char* sql, const Values&... values) {
        return Query(*database, sql, values...);
    }
    void MustWrite() const {
        if (database != &api.database)
            throw Writes();
    }
};

using ApiAnswer = WebAnswer;

// Data that is JSON already.
struct JsonText {
    std::string text = "{}";
};

// The record of requests that say no more than who sends them.
struct Sender {
    int userid = 0;
    RECORD(Sender, userid);
};

// What a request must prove before it is read.
enum ApiNeed {
    kNothing = 0,
    kGame = 1,    // a digest that only this game can make
    kPlayer = 2,  // the token of a signed-in player
    kLooks = 4,   // nothing more, and it changes nothing, or seldom: it waits for nobody who writes
};

struct ApiPath {
    std::string method, path;
    int needs;
    // Reads what the request carries while others are served. What it gives does the rest, inside a transaction.
    using Work = std::function<ApiAnswer()>;
    std::function<Work(ApiCall&)> read;
};

ApiAnswer Refused(const Refusal& refusal);
ApiAnswer Good(JsonText data);
template <class Data>
ApiAnswer Good(const Data& data) {
    JsonWriter json;
    KindOf<Data>().Write(json, &data);
    return Good(JsonText{json.Text()});
}

// One group of paths. It stands in the source that answers them:
//     static const ApiPaths s_paths{Post("v1/index/version", kNothing, Version), …};
class ApiPaths {
public:
    ApiPaths(std::initializer_list<ApiPath> paths) { All().insert(All().end(), paths); }
    static std::vector<ApiPath>& All() {
        static std::vector<ApiPath> paths;
        return paths;
    }
};

// A path whose handler gives the answer's data, or throws a Refusal.
template <class Data>
ApiPath Post(const char* path, int needs, Data (*handler)(ApiCall&)) {
    return {"POST", path, needs, [handler](ApiCall& call) { return [&call, handler] { return Good(handler(call)); }; }};
}

// The same with the record that the request carries. Players speak for themselves only. What takes long to make out of
// the record belongs in its AfterLoad() or, when it needs the call, its Prepare(): others are served meanwhile.
template <class Body, class Data>
ApiPath Post(const char* path, int needs, Data (*handler)(ApiCall&, const Body&)) {
    return {"POST", path, needs, [handler](ApiCall& call) {
        Rec<Body> body = FromJson<Body>(call.body);
        if (!body)
            throw Refusal{"not understood"};
        if constexpr (requires { body->userid; })
            if (call.player.id != 0 && body->userid != call.player.id)
                throw Refusal{"not yours"};
        if constexpr (requires { body->Prepare(call); })
            body->Prepare(call);
        return [&call, handler, body] { return Good(handler(call, *body)); };
    }};
}
