#pragma once

#include "game/core/rows/ShopInfo.h"
#include "game/shop/goods/ShopModel.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Shelves.h"
#include "game/ui/Wallet.h"

// A shop with a tab for each page of goods, which are a BuyCaiLiaoItem each. They last for a period of six hours; then, or
// for gems at once, the shelves are full again. What is bought waits in a plane, which goes on to the map when the shop
// closes. Nothing lies there that isn't for sale. Where its layout has a cat, she sleeps in the first gap.
class GoodsShop : public BaseDialog {
public:
    void InitUI() override;
    void OnResize() override;
    void ChangePage(int page);
    void OnClickFreshTime();
    // Shows its page as it is now.
    void FreshPanel();

    virtual ShopModel::Rows RowsOf(int page) const = 0;
    // How often the player has bought it in this period
    virtual int Bought(const ShopInfo& row) const { return ShopModel::Instance().GetCaiLiaoBuyTime(row); }
    virtual void AddBought(const ShopInfo& row) { ShopModel::Instance().AddBuyTime(row); }
    void WareIsBought(const ShopInfo& row);
    virtual bool CountsForTasks() const { return true; }
    // What it adds to the description of a ware
    virtual std::string Remark(const ShopInfo& /*row*/) const { return ""; }
    // Takes a price that isn't in gems, for a ware.
    virtual void Pay(const ItemReawrdInfo& price, const Component* ware, std::function<void()> give) { Wallet::Pay(price, ware, std::move(give)); }

    int currentPage = 0;  // that of coins, which never run out
    std::string wanted;   // somebody has come for this

protected:
    static constexpr int kRefreshGems = 99;
    static std::string TabOf(int page) { return "view/tabs/row/tab" + std::to_string(page); }
    // What the player is asked before they pay for a refresh; 0 while it would bring nothing, since all is still there. In the last
    // minutes of a period nobody is asked.
    virtual int AsksToRefresh() const { return ShopModel::Instance().shopStateInfo->buyTimeKeyList.empty() ? 0 : kFillUp; }
    static constexpr int kFillUp = 99145, kOtherGoods = 592;
    // The player has paid for it.
    virtual void NewGoods() { ShopModel::Instance().ResetFreshTime(); }
    virtual int64_t PeriodEnds() const;
    // So many wares lie there now.
    virtual void PageShown(int /*wares*/) {}
    // The first place without a ware, which is of this number: nothing lies there but the cat.
    void LeaveGap(int place);
    virtual void PeriodIsOver() { ShopModel::Instance().FreshTime(); }
    // Into which part of the list the ware of this number goes
    virtual Object* PlaceOf(int ware);
    virtual void LeadTo(Object* ware);

private:
    int Question() const;
    void ShowRefresh();
    Object* Place(Object& model, int ware);
    void SpreadOut(int wares, bool few);
    void MakeRoom(Object& place) const;
    void LeaveRoomBeside(Object& ware, int wares);
    void AwaitGoods();
    void TurnToFirst();
    Object* FirstSoldOut() const;
    void LetCatSleep(bool arrives);
    void WakeCat();

    Ref<Shelves> m_shelves;  // of a "stallshop"
    float m_share = 0;       // of its counter, for each ware
    Ref<Object> m_gap;
    Ref<Object> m_cat;
};
