// Pages for the browser.

#include "engine/data/Files.h"
#include "server/Api.h"

template <const char* File>
static ApiPath::Work Page(ApiCall& call) {
    ApiAnswer page{"", "text/html; charset=utf-8"};
    if (!ReadFile(call.api.settings.content + "/" + File, page.body))
        page.status = 404;
    return [page] { return page; };
}

static constexpr char kAgreement[] = "agreement.html", kPrivacy[] = "privacy.html";

static const ApiPaths s_paths{
    {"GET", "v1/index/userAgreement", kLooks, Page<kAgreement>},
    {"GET", "v1/index/privacyPolicy", kLooks, Page<kPrivacy>},
    // The same pages by number
    {"GET", "v1/index/otherGameContent/itemid/126", kLooks, Page<kAgreement>},
    {"GET", "v1/index/otherGameContent/itemid/127", kLooks, Page<kPrivacy>},
};
