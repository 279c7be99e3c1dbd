// What the server decides for everybody: the time, the calendar of timed events, prices, videos and news.

#include <algorithm>
#include <functional>

#include "engine/core/Strings.h"
#include "engine/data/Digest.h"
#include "server/Api.h"
#include "server/Calendar.h"

namespace {
struct ServerTime {
    int64_t current_time = 0;
    RECORD(ServerTime, current_time);
};
}
static ServerTime Time(ApiCall& call) { return {call.api.Now()}; }

namespace {
struct Version {
    std::string version;
    int version_status = 0;
    RECORD(Version, version, version_status);
};
}
static Version Newest(ApiCall& call) { return {call.api.settings.version, call.api.settings.offerUpdate}; }

// Events

namespace {
struct AnnouncedEvent {
    int activity_number = 0, id = 0;
    std::string description;
    int is_always_valid = 0;
    std::string activity_time;
    int status = 1;
    std::string activity_param;
    int scope = 0;
    RECORD(AnnouncedEvent, activity_number, id, description, is_always_valid, activity_time, status, activity_param,
           scope);
};
struct EventList {
    std::vector<AnnouncedEvent> list;
    RECORD(EventList, list);
};
}

static EventList Events(ApiCall& call, const Sender&) {
    EventList events;
    for (const PlannedEvent& event : call.api.List<PlannedEvent>("events.json")) {
        std::vector<std::string> times;
        if (event.ready || call.api.settings.allEvents)
            for (int64_t start : event.Starts(call.api.FirstDay(event.together, call.player), call.api.Now()))
                times.push_back(ToText(start));
        events.list.push_back({event.activity_number, event.activity_number, event.description, 0, Join(times, ","), 1,
                               event.activity_param, event.scope});
    }
    return events;
}

// Prices

namespace {
struct Price {
    double money = 0;
    std::string product_id, drivers, description;
    RECORD(Price, money, product_id, drivers, description);
};
struct PriceList {
    std::vector<Price> list;
    RECORD(PriceList, list);
};
}
static PriceList Prices(ApiCall& call) {
    const ServerSettings& settings = call.api.settings;
    if (!settings.priceKey.empty() && (call.header("appkey") != settings.priceKey
                                       || !SameSecret(call.header("app_secret"), settings.priceSecret)))
        throw Refusal{"unknown app"};
    return {call.api.List<Price>("prices.json")};
}

// Videos

namespace {
struct Video {
    int id = 0, adv_type = 0;
    std::string android_param, ios_param, android_unpay_param, ios_unpay_param;
    int unpay_level = 0;
    std::string remark, ios_frequency, android_frequency;
    int protection_days = 0;
    double frequency_param = 0;
    RECORD(Video, id, adv_type, android_param, ios_param, android_unpay_param, ios_unpay_param, unpay_level, remark,
           ios_frequency, android_frequency, protection_days, frequency_param);
};
struct VideoSettings {
    std::vector<Video> list;
    int is_vip = 0;
    double current_real_frequency_param = 0;
    RECORD(VideoSettings, list, is_vip, current_real_frequency_param);
};
}
static VideoSettings Videos(ApiCall& call, const Sender&) {
    Query purchase = call.Sql("SELECT 1 FROM orders WHERE user = ?", call.player.id);
    return {call.api.List<Video>("videos.json"), purchase.Next()};
}

// News

namespace {
struct NewsText {
    std::string language, title, content;
    RECORD(NewsText, language, title, content);
};
struct PlannedNews {
    std::string img;
    int level = 0;         // of the youngest reader
    double first = 0;      // day on which it appears, counted like those of events
    double days = 0;       // how long it stays
    std::vector<NewsText> msg;
    RECORD(PlannedNews, img, level, first, days, msg);
};
struct News {
    std::string img;
    int level = 0;
    int64_t start = 0, end = 0;
    std::vector<NewsText> msg;
    RECORD(News, img, level, start, end, msg);
};
}
// The game shows them in this order: the newest come first.
static std::vector<News> AllNews(ApiCall& call) {
    constexpr double kDay = 86400;
    std::vector<News> all;
    for (const PlannedNews& news : call.api.List<PlannedNews>("news.json")) {
        int64_t start = call.api.Born() + int64_t(news.first * kDay);
        all.push_back({news.img, news.level, start, start + int64_t(news.days * kDay), news.msg});
    }
    std::ranges::stable_sort(all, std::greater(), &News::start);
    return all;
}

namespace {
struct Reminding {
    int reminds = 0;
    RECORD(Reminding, reminds);
};
}
// There is no service here that could remind a player who is away, and the game is told so: the reminders that come along
// lead nowhere.
static Reminding ComeOrGo(ApiCall&, const Sender&) { return {}; }

static const ApiPaths s_paths{
    Post("v1/index/getCurrentTime", kLooks, Time),
    Post("v1/index/version", kLooks, Newest),
    Post("v2/Activity/index", kGame | kPlayer | kLooks, Events),
    Post("v1/account/vipnew", kLooks, Prices),
    Post("v1/AdAdjust/index", kPlayer | kLooks, Videos),
    Post("/v2/message/index", kGame | kLooks, AllNews),
    Post("v1/user/onlineOrOffline", kGame | kPlayer | kLooks, ComeOrGo),
};
