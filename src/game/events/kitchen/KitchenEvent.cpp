// A day on which all orders are cooked in half the time

#include "engine/core/Clock.h"
#include "engine/data/Store.h"
#include "game/calendar/TimedEvent.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/SideButtons.h"

constexpr int kId = 42;
// This key holds the whole run: Begin and MoveStart write the start, OpenTime reads it back and
// Forget sets it to zero.
constexpr const char* kStart = "orderSpeedTime";

namespace {
// There is nothing to remember of a run but its start.
class KitchenEvent : public TimedEvent {
public:
    KitchenEvent();
    static KitchenEvent& Instance() {
        static KitchenEvent event;
        return event;
    }

protected:
    int64_t OpenTime() const override { return Store::Int64(kStart); }
    void MoveStart(int64_t now) override { Store::SetInt(kStart, now); }
    void Begin(int64_t start, const ActivityServerInfo& entry) override;
    void Forget() override { Store::SetInt(kStart, 0); }

private:
    void LightStoves() const;
};
}

static const bool s_model = Models::Add<KitchenEvent>();
static const bool s_opener = DialogManager::Add("OpenOrderSpeedDlg", {
    .layout = "OrderSpeedDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

KitchenEvent::KitchenEvent()
    : TimedEvent({.order = 42, .ids = {kId}, .length = Clock::kDay + 1, .window = 82800, .dialog = "OpenOrderSpeedDlg", .popup = 35,
                  .button = "orderSpeed", .place = 42, .begins = EventType::OPENORDERSPEEDEVENT,
                  .ends = EventType::CLOSEORDERSPEEDEVENT}) {
    // Asking every second catches the end of the day as well as its beginning, without either
    // having to call LightStoves.
    Hooks::eachSecond.Add([this] { LightStoves(); });
}

// The server may ask for a day without the announcement.
void KitchenEvent::Begin(int64_t start, const ActivityServerInfo& entry) {
    if (!entry.activity_param.empty())
        KeepQuiet();
    // The two marks are cleared together with the new start, so nothing from an earlier day
    // carries over.
    Store::SetInt(kStart, start);
    Store::SetInt("isBuyOrderSpeed", 0);
    Store::SetInt("orderSpeedState", 0);
}

void KitchenEvent::LightStoves() const {
    // A reference, so the assignment below changes the flag in GameData itself. Any value but zero
    // counts as lit.
    int& lit = GameData::Instance().isOpenOrderSpeed;
    // Stops here while flag and event agree, so the side buttons are updated only when the state
    // changes and not every second.
    if (bool(lit) == IsOpen())
        return;
    lit = IsOpen();
    SideButtons::Update();
}

namespace {
class OrderSpeed : public BaseDialog {
public:
    void InitUI() override {
        // The time left is read once, on opening, and turned into a fixed end; when that is
        // reached the dialog closes itself.
        At<Countdown>("view/time").Until(Clock::Now() + KitchenEvent::Instance().LeftTime(), [this] { CloseAction(); });
    }
};
}
COMPONENT(OrderSpeed, BaseDialog);
