#include "game/land/BuyLandDiaLog.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/LandInfo.h"
#include "game/core/rows/LandRows.h"
#include "game/net/Purchases.h"
#include "game/ui/PaidTwice.h"
#include "game/ui/RewardCell.h"
#include "game/ui/Wallet.h"

COMPONENT(BuyLandDiaLog, BaseDialog, ClickBuyBtn, OpenDescDlg);
COMPONENT(LandDescDlg, BaseDialog);

constexpr const char* kGoods = "island";

// From now on things can be sent there, which a hand shows once.
static void Own(int mapType) {
    if (Store::Int("helpdropguide") == 0)
        Store::SetInt("helpdropguide", 1);
    GameData::Instance().playInfoCtl.AddBuyLandType(mapType);
    EventManager::dispatchEvent(EventType::RESTORYBUYSATTE, mapType);
    EventManager::dispatchEvent(EventType::BUYLANDSUCCESS);
}

static const bool s_goods = Purchases::AddOffer(kGoods, [](const std::string& data) {
    int mapType = ToInt(data);
    if (GameData::Instance().playInfoCtl.LandIsOpen(mapType))
        GiveGemsFor(BuyLandDiaLog::PriceKeyOf(mapType));
    else
        Own(mapType);
});

int BuyLandDiaLog::NameOf(int mapType) { return mapType == 25 ? 1070 : mapType == 26 ? 1090 : 1110; }

// The row says what players read, its key what the store takes.
static bool HasOnePrice(const MapUnLockInfo& island) {
    const std::string read = ToText(island.needMoney), taken = BuyLandDiaLog::PriceKeyOf(island.mapType);
    if (read != taken)
        LogWarn("island %d isn't sold: its row says %s, and the store takes %s", island.mapType, read.c_str(), taken.c_str());
    return read == taken;
}

void BuyLandDiaLog::OpenUpDateDlg(const Rec<MapUnLockInfo>& info) {
    m_info = info;
    int type = info->mapType, name = NameOf(type), description = name + 10;
    bool forGems = info->needGem > 0;
    TextAt("view/nameTf")->SetText(Texts::Of(name));
    TextAt("view/descTf")->SetText(Texts::Of(description));
    Owner().Find("view/icon")->Get<Image>()->SetPicture("isle/" + ToText(type));
    Owner().Find("view/gemBtn")->SetActive(forGems);
    const bool forMoney = !forGems && HasOnePrice(*info);
    Owner().Find("view/moneyBtn")->SetActive(forMoney);
    if (forGems)
        TextAt("view/gemBtn/row/text")->SetText(ToText(info->needGem));
    else if (forMoney)
        Owner().Find("view/moneyBtn")->Get<PayButton>()->Sell(PriceKeyOf(type), kGoods, [this] { CloseAction(); }, ToText(type));
}

void BuyLandDiaLog::ClickBuyBtn() {
    Wallet::Pay({ItemIds::kGems, m_info->needGem}, this, [this] {
        Own(m_info->mapType);
        CloseAction();
    });
}

void BuyLandDiaLog::OpenDescDlg() {
    if (auto dialog = DialogManager::Open<LandDescDlg>("LandDescDlg"))
        dialog->UpdateDescItem(m_info->mapType);
}

void LandDescDlg::UpdateDescItem(int mapType) {
    TextAt("view/caitiao/title")->SetText(Texts::Of(BuyLandDiaLog::NameOf(mapType)));
    if (Object* island = At<Object>("view").Find(ToText(mapType)))
        island->SetActive(true);
    Rec<LandInfo> land = First(LandRows::landInfoList(), [=](const auto& row) { return row->mapType == mapType; });
    for (size_t i = 0; land && i < std::min(land->nameList.size(), land->itemList.size()); ++i) {
        auto& place = At<Object>("view/" + ToText(int(i)));
        place.Find("sign/text")->Get<Text>()->SetText(Texts::Of(ToInt(land->nameList[i])));
        Object* cell = place.Find("items")->ChildAt(0);
        for (const std::string& entry : Split(land->itemList[i], ';'))
            if (auto pair = Split(entry, ','); pair.size() == 2)
                cell->Copy(cell->Parent())->Get<RewardCell>()->Show({ToInt(pair[0]), ToInt(pair[1])});
        cell->Destroy();
    }
}
