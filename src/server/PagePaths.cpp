// Pages for the browser.

#include "engine/data/Files.h"
#include "server/Api.h"

template <const char* File>
static ApiAnswer Page(ApiCall& call) {
    std::string text;
    if (!ReadFile(call.api.settings.content + "/" + File, text))
        return {"", "text/plain", 404};
    return {text, "text/html; charset=utf-8"};
}

static constexpr char kAgreement[] = "agreement.html", kPrivacy[] = "privacy.html";

static const ApiPaths s_paths{
    {"GET", "v1/index/userAgreement", kNothing, Page<kAgreement>},
    {"GET", "v1/index/privacyPolicy", kNothing, Page<kPrivacy>},
};
