#include "game/ui/WaitPrice.h"

#include "engine/sound/Sounds.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/ui/BaseDialog.h"

constexpr int kCoinsForGem = 5;

bool WaitPrice::InCoins() { return GameData::Instance().isOpenGoldAct == 1; }

int WaitPrice::Of(int seconds) { return CommonUtils::GetCostByTime(seconds) * (InCoins() ? kCoinsForGem : 1); }

static void Take(int cost, bool coins) {
    auto& game = GameData::Instance();
    if (coins) {
        game.playInfo->gold -= cost;
        game.playInfo.Save();
        game.playInfoCtl.AddCoin(-cost);
    } else if (cost > 0) {
        game.playInfoCtl.AddPlayInfoDiamond(-cost);
        game.playInfoCtl.AddDiamond(-cost);
    }
    Sounds::Play("time_boost");
}

void WaitPrice::Pay(BaseDialog& asks, int seconds, std::function<void()> paid) {
    const PlayInfo& player = *GameData::Instance().playInfo;
    int cost = Of(seconds);
    auto pay = [cost, coins = InCoins(), asks = Ref<BaseDialog>(&asks), paid = std::move(paid)] {
        if (!asks || asks->Closing())
            return;
        Take(cost, coins);
        paid();
    };
    if (InCoins() ? player.CoinIsEngough(cost, pay) : player.MoneyIsEngough(cost))
        pay();
}
