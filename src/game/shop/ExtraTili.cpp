// A day on which marked goods of the shop bring stamina too.

#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/data/Store.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/events/TimedEvent.h"
#include "game/shop/DialogShop.h"
#include "game/shop/TimedOffer.h"
#include "game/ui/Countdown.h"

constexpr const char *kStart = "extraTiliTime", *kSeen = "isBuyExtraTili";
constexpr int kPopup = 13;

namespace {
// Keeps the day's start in Store and its open state in GameData, where the shop can read it. Begin
// and Forget are the two ends: both clear the mark of the first visit and redraw a shop that is on
// screen.
class ExtraTiliEvent : public TimedEvent {
public:
    // The length of 86400 seconds is one day; the window of 82800 is 23 hours.
    ExtraTiliEvent() : TimedEvent({.ids = {12}, .length = 86400, .window = 82800}) {
        // Repeated each second, so the flag also falls when the time simply runs out.
        Hooks::eachSecond.Add(51, this, [this] { GameData::Instance().isOpenExtraTili = IsOpen(); });
    }
    static ExtraTiliEvent& Instance() {
        static ExtraTiliEvent event;
        return event;
    }

protected:
    int64_t OpenTime() const override { return Store::Int(kStart); }
    void Begin(int64_t start, const ActivityServerInfo& entry) override {
        Store::SetInt(kStart, int(start));
        // Without the old mark, closing the dialog leads to the shop once more in the new run.
        Store::Delete(kSeen);
        // Any text in activity_param makes this run quiet: it opens as usual, but ShowPopup shows
        // nothing.
        m_quiet = !entry.activity_param.empty();
        ShowInShop(true);
    }
    void ShowPopup() const override {
        if (!m_quiet)
            TimedOffer::Show(kPopup);
    }
    void Forget() override {
        Store::Delete(kStart);
        Store::Delete(kSeen);
        ShowInShop(false);
    }

private:
    static void ShowInShop(bool open) {
        // The flag is set before the redraw so that the wares are built with the new state.
        // Without an open shop, setting it is enough.
        GameData::Instance().isOpenExtraTili = open;
        if (auto* shop = Scene::Find<DialogShop>())
            shop->FreshPanel();
    }
    bool m_quiet = false;
};

// Tells of it, and leads to the shop the first time.
class ExtraTili : public BaseDialog {
public:
    void InitUI() override {
        constexpr int kMarkedGoods = 4035;
        TextAt("view/desc")->SetText(CommonUtils::WithSprites(kMarkedGoods));
        // LeftTime is a span and the countdown wants a moment, so the present is added: 5000 plus
        // 600 closes the dialog at 5600.
        At<Countdown>("view/time").Until(Clock::Now() + ExtraTiliEvent::Instance().LeftTime(), [this] { CloseAction(); });
    }
    void ClickClose() {
        CloseAction([] {
            // The first close leaves the mark and opens the shop at Materials. Later ones find the
            // mark and just close; the mark's presence counts, not its value.
            if (Store::Has(kSeen))
                return;
            Store::SetInt(kSeen, -1);
            DialogManager::Call("OpenShopDialg", int(DialogShop::Materials));
        });
    }
};
}
COMPONENT(ExtraTili, BaseDialog, ClickClose);

static const bool s_model = Models::Add<ExtraTiliEvent>(45);

// While the dialog is open a further call gives null instead of a second copy.
static const bool s_offer = TimedOffer::Add({
    .button = "extraTiliBtn", .place = 33, .popup = kPopup,
    .until = [] { return Clock::Now() + ExtraTiliEvent::Instance().LeftTime(); },
    .open = [] { return DialogManager::IsOpen("ExtraTili") ? nullptr : DialogManager::Open("ExtraTili"); }});
