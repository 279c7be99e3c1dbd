/*
 * Sells an island for gems or for money and shows what waits on it. OpenUpDateDlg has to come
 * first: it keeps the row in m_info, which both the gem purchase and the description read. Gems
 * lead from the question to Own and PullOver. Money is delivered by the offer registered under
 * kGoods, which works from the data of the purchase alone and needs no open dialog; the pay button
 * only gets PullOver to play. LandDescDlg fills its view with the same ShowIsland and begins its
 * movement where the sale's view stands.
 */
#include "game/land/BuyLandDiaLog.h"

#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/widgets/FillRow.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/core/rows/LandInfo.h"
#include "game/core/rows/LandRows.h"
#include "game/net/Purchases.h"
#include "game/ui/PaidTwice.h"
#include "game/ui/RewardCell.h"
#include "game/ui/Rewards.h"

COMPONENT(BuyLandDiaLog, BaseDialog, ClickBuyBtn, OpenDescDlg);
COMPONENT(LandDescDlg, BaseDialog);

// The offer and the pay button must use the same word, or a purchase finds nobody to deliver it.
constexpr const char* kGoods = "island";

// From now on things can be sent there, which a hand shows once.
static void Own(int mapType) {
    // Goes from 0 to 1 only, so that a second island doesn't set a later value back.
    if (Store::Int("helpdropguide") == 0)
        Store::SetInt("helpdropguide", 1);
    // The profile comes before the events, so whoever hears them finds the island already owned.
    GameData::Instance().playInfoCtl.AddBuyLandType(mapType);
    EventManager::dispatchEvent(EventType::RESTORYBUYSATTE, mapType);
    EventManager::dispatchEvent(EventType::BUYLANDSUCCESS);
}

// The data is the map type as text, just as OpenUpDateDlg hands it to the pay button. Rows whose
// needRole is 0 or more aren't for sale and end in the exception. An island that is open already
// isn't given again; gems make up for its price.
static const bool s_goods = Purchases::AddOffer(kGoods, [](const std::string& data) {
    const int mapType = ToInt(data);
    if (LandRows::GetMainUnLock(mapType)->needRole >= 0)
        throw std::out_of_range("no such island is sold: " + data);
    if (GameData::Instance().playInfoCtl.LandIsOpen(mapType))
        GiveGemsFor(BuyLandDiaLog::PriceKeyOf(mapType));
    else
        Own(mapType);
});

int BuyLandDiaLog::NameOf(int mapType) { return mapType == 25 ? 1070 : mapType == 26 ? 1090 : 1110; }

// The row says what players read, its key what the store takes.
static bool HasOnePrice(const MapUnLockInfo& island) {
    // Both are compared as text. If the row of island 25 says anything but "4.99", the money
    // button stays hidden, so that nobody reads one price and pays another.
    const std::string read = ToText(island.needMoney), taken = BuyLandDiaLog::PriceKeyOf(island.mapType);
    if (read != taken)
        LogWarn("island %d isn't sold: its row says %s, and the store takes %s", island.mapType, read.c_str(), taken.c_str());
    return read == taken;
}

// Gives the row of what waits there.
static Rec<LandInfo> ShowIsland(const Object& view, int mapType, bool counted) {
    view.At<Label>("caitiao/title").SetText(Texts::Of(BuyLandDiaLog::NameOf(mapType)));
    // This only switches parts on and none off, so a view serves a single island. A part may have
    // nothing for this island.
    for (const char* part : {"sea", "isle", "guest"})
        if (auto island = view.Find(part)->Find(ToText(mapType)))
            island->SetActive(true);
    // Empty when no row has this map type; the callers and the loop below test for that.
    Rec<LandInfo> land = First(LandRows::landInfoList(), [=](const auto& row) { return row->mapType == mapType; });
    for (size_t i = 0; land && i < land->itemList.size(); ++i) {
        auto row = view.Find("isle/" + ToText(int(i)));
        // Items go to the rows isle/0, isle/1 and so on; at the first number the layout lacks, the
        // rest are left out.
        if (!row)
            break;
        FillRow(*row, Rewards::Read(land->itemList[i]), [=](Object& cell, const ItemReawrdInfo& reward) {
            cell.Find("num")->SetActive(counted);
            cell.Get<RewardCell>()->Show(reward);
        });
    }
    return land;
}

void BuyLandDiaLog::OpenUpDateDlg(const Rec<MapUnLockInfo>& info) {
    m_info = info;
    // The description's text stands ten after the name's: 1070 leads to 1080, 1090 to 1100.
    const int type = info->mapType, description = NameOf(type) + 10;
    // Gems win where a row has both prices. If neither way is open, both buttons stay hidden.
    const bool forGems = info->needGem > 0, forMoney = !forGems && HasOnePrice(*info), byNight = type == 27;
    ShowIsland(*m_baseView, type, false);
    At<Image>("view/shore/sand").SetPicture(byNight ? "sale/shore_night" : "sale/shore");
    At<Object>("view/doves").SetActive(!byNight);
    At<Object>("view/purse").SetActive(forGems);
    const Object& board = At<Object>("view/shore/board");
    board.At<Label>("descTf").SetText(Texts::Of(description));
    board.Find("gemBtn")->SetActive(forGems);
    board.Find("moneyBtn")->SetActive(forMoney);
    if (forGems)
        board.At<Label>("gemBtn/row/text").SetText(ToText(info->needGem));
    else if (forMoney)
        board.At<PayButton>("moneyBtn").Sell(PriceKeyOf(type), kGoods, [this] { PullOver(); }, ToText(type));
}

void BuyLandDiaLog::ClickBuyBtn() {
    // Keeps the map type by value, since the question goes on asking after this method has
    // returned.
    auto isForSale = [type = m_info->mapType] { return !GameData::Instance().playInfoCtl.LandIsOpen(type); };
    if (!isForSale())
        return;  // it is on its way
    const CostDiamond::Ware island{"sale/isle_" + ToText(m_info->mapType), "", Texts::Of(NameOf(m_info->mapType))};
    auto question = CostDiamond::Ask(island, m_info->needGem, this, [this] {
        Own(m_info->mapType);
        PullOver();
    });
    // The question ends once the island is the player's by another way, so that nobody pays gems
    // for it a second time.
    if (question)
        question->LastsWhile(isForSale);
}

// The island comes to the player's shore; then one sees it on the map.
void BuyLandDiaLog::PullOver() {
    constexpr float kSeconds = 0.5f, kNearer = 1.12f;
    constexpr Vec3 kWay{-60, -24};
    // The buttons go first, so that nothing can be bought again while the island moves.
    for (const char* button : {"gemBtn", "moneyBtn"})
        At<Object>("view/shore/board/" + std::string(button)).SetActive(false);
    for (const char* part : {"isle", "pulled", "guest"}) {
        Object& pulled = At<Object>("view/" + std::string(part));
        // The parts share one way and one duration and so stay together: one at x = 100 ends at
        // 40, and a scale of 1 grows to 1.12.
        MoveLocal(&pulled, pulled.LocalPosition() + kWay, kSeconds).SetEase(Ease::InOutSine);
        ScaleTo(&pulled, pulled.LocalScale().x * kNearer, kSeconds).SetEase(Ease::InOutSine);
    }
    After(&Owner(), kSeconds, [this] { CloseAction(); });
}

void BuyLandDiaLog::OpenDescDlg() {
    auto dialog = DialogManager::Open<LandDescDlg>("LandDescDlg");
    dialog->UpdateDescItem(m_info->mapType);
    dialog->GoNearer(*m_baseView);
}

void LandDescDlg::UpdateDescItem(int mapType) {
    Rec<LandInfo> land = ShowIsland(*m_baseView, mapType, true);
    // The names are numbers of texts, put on sign0, sign1 and so on; a name without a sign is
    // passed over.
    for (size_t i = 0; land && i < land->nameList.size(); ++i)
        if (auto sign = m_baseView->Find("sign" + ToText(int(i))))
            sign->At<Label>("text").SetText(Texts::Of(ToInt(land->nameList[i])));
}

void LandDescDlg::GoNearer(const Object& question) {
    constexpr float kSeconds = 0.5f;
    for (const char* part : {"isle", "guest"}) {
        Object& island = At<Object>("view/" + std::string(part));
        const Object& before = *question.Find(part);
        // From() turns the movement round: the part starts where the question has it and ends
        // where this layout puts it.
        MoveLocal(&island, before.LocalPosition(), kSeconds).From();
        ScaleTo(&island, before.LocalScale(), kSeconds).From();
    }
    for (const char* path : {"view/sign0", "view/sign1"}) {
        Object& sign = At<Object>(path);
        sign.SetLocalScale(0);
        // Each sign waits 0.3 seconds and grows for 0.3, so it is complete at 0.6, just after the
        // island has arrived at 0.5.
        ScaleTo(&sign, 1, 0.3f).SetEase(Ease::OutBack).SetDelay(0.3f);
    }
}
