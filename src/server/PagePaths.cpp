// Pages for the browser, in the language that the address asks for: "…/privacyPolicy?language=DE".

#include <algorithm>

#include "engine/core/Strings.h"
#include "engine/data/Files.h"
#include "server/Api.h"

namespace {
struct PageText {
    std::string language;  // by its country, as in the news
    std::string lang, title;
    std::vector<std::string> text;
    std::string keeper;  // tells who runs the server; only where somebody wants to know it
    RECORD(PageText, language, lang, title, text, keeper);
};
}

// As it was written, also an address in <>.
static std::string Plain(const std::string& text) { return Replace(Replace(text, "&", "&amp;"), "<", "&lt;"); }

// The first language is everybody's.
template <const char* File>
static ApiPath::Work Page(ApiCall& call) {
    constexpr std::string_view kAsked = "language=";
    std::vector<PageText> texts = call.api.List<PageText>(File);
    auto text = std::ranges::find_if(texts, [&](const PageText& one) { return call.query == std::string(kAsked) + one.language; });
    if (text == texts.end())
        text = texts.begin();
    if (const std::string& keeper = call.api.settings.keeper; text != texts.end() && !text->keeper.empty() && !keeper.empty())
        text->text.push_back(Replace(text->keeper, "|keeper|", Plain(keeper)));
    ApiAnswer page{"", "text/html; charset=utf-8"};
    if (texts.empty() || !ReadFile(call.api.settings.content + "/page.html", page.body))
        page.status = 404;
    else
        page.body = Replace(Replace(Replace(page.body, "|lang|", text->lang), "|title|", text->title), "|text|",
                            "<p>" + Join(text->text, "</p>\n<p>") + "</p>");
    return [page] { return page; };
}

static constexpr char kAgreement[] = "agreement.json", kPrivacy[] = "privacy.json";

static const ApiPaths s_paths{
    {"GET", "v1/index/userAgreement", kLooks, Page<kAgreement>},
    {"GET", "v1/index/privacyPolicy", kLooks, Page<kPrivacy>},
    // The same pages by number
    {"GET", "v1/index/otherGameContent/itemid/126", kLooks, Page<kAgreement>},
    {"GET", "v1/index/otherGameContent/itemid/127", kLooks, Page<kPrivacy>},
};
