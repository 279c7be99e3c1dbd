/*
 * Sells places in the zoo's bag, four at a time. The opener asks LayoutIfItCanGrow() first, which
 * shows a tip instead once the bag holds 300 or more.
 */
#include "engine/core/Strings.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/maps/zoo/BasePanel.h"
#include "game/maps/zoo/RoleData.h"
#include "game/ui/PayButton.h"
#include "game/ui/UITipsManager.h"

static RoleData& Zoo() { return RoleData::Instance(); }

namespace {
// Four more places in the bag. They cost a little more each fourth time.
class ZooBagPlacePanel : public BasePanel {
public:
    void InitUI() override {
        constexpr int kFirst = 200, kMore = 50, kPlaces = 4, kGrown = 1267;
        // Whole division makes the steps: with 0 to 12 places bought it costs 200, with 16 to 28
        // it costs 250, and with 32 it costs 300.
        int price = kFirst + kMore * (Zoo()._buyBagCapacity / (4 * kPlaces));
        At<PayButton>("view/buyBtn").AskFor({"zoo/bag", "+" + ToText(kPlaces)}, price, [this] {
            Zoo().SetBuyBagCapacity(Zoo()._buyBagCapacity + kPlaces);
            Hooks::showTip(kGrown);
            // The price was worked out when the panel was set up, so the next purchase has to
            // start from a new panel.
            CloseAction();
        });
    }
};
}
COMPONENT(ZooBagPlacePanel, BasePanel);

static std::string LayoutIfItCanGrow(const Value&) {
    constexpr int kMost = 300, kLargest = 1288;
    if (Zoo().CountBagCapacity() < kMost)
        return "ZooBagPlacePanel";
    UITipsManager::ShowUiTips(Texts::Of(kLargest), Tone::No);
    return "";
}
static const bool s_opener = DialogManager::Add("ZooBagPlacePanel", {
    .layout = "ZooBagPlacePanel", .again = DialogManager::Again::Nothing, .sound = "popup_tabs", .choose = LayoutIfItCanGrow});
