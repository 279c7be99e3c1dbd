// A third worker for a week, for those who want one. There may be one already: then he stays longer.

#include "game/calendar/TimedEvent.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/net/AdManager.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/Sold.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/PayButton.h"
#include "game/ui/Rewards.h"

// Sells a week with an extra worker. The purchase gives one unit of kWorker through Sold::Give,
// and the currency handler registered for kWorker counts such units in weeks. The dialog only
// shows the offer and sells it; it changes nothing about the workers itself.
constexpr int kWorker = 2122, kWorkerDay = 17;

namespace {
class ExtraWorker : public BaseDialog {
public:
    void InitUI() override;
    void ClickExtrWorkBtn();
};
}
COMPONENT(ExtraWorker, BaseDialog, ClickExtrWorkBtn);

static const bool s_currency = Rewards::AddCurrency(kWorker, [](int count) {
    // The controller is handed seconds: a count of 1 is 604800, a count of 2 is 1209600.
    constexpr int kWeek = 7 * 86400;
    GameData::Instance().playInfoCtl.AddExtraWorker(count * kWeek);
});

static const bool s_goods = Purchases::AddGoods("extraWorker", [](const std::string&) {
    Sold::Give({{kWorker, 1}});
    AdManager::GameBuryingPoint("20019");
});

static const bool s_opener =
    DialogManager::Add("OpenExtraWorkerDlg", {
        .layout = "ExtraWorker", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

void ExtraWorker::InitUI() {
    constexpr int kHire = 4052, kHowLong = 4053, kKeepHim = 4092;
    constexpr size_t kWithHim = 3;
    // A list of three workers means that the extra one is here, so the text speaks of keeping him
    // and text3 is hidden.
    bool here = GameData::Instance().playInfo->workers.size() == kWithHim;
    At<Label>("view/text1").SetText(Texts::Of(kHire));
    At<Label>("view/text2").SetText(Texts::Of(here ? kKeepHim : kHowLong));
    Owner().Find("view/text3")->SetActive(!here);
    Owner().Find("view/extraWorkerAct")->SetActive(TimedEvent::Of(kWorkerDay)->IsOpen());
    At<PayButton>("view/ok").Sell("event_surprise_pack_5.99", "extraWorker", [this] { CloseAction(); });
}

void ExtraWorker::ClickExtrWorkBtn() {
    // The event is opened from the callback given to CloseAction, not straight from the click.
    CloseAction([] { TimedEvent::Of(kWorkerDay)->Open(); });
}
