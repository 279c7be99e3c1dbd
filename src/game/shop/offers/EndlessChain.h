#pragma once

#include <string>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "game/core/Tables.h"
#include "game/ui/BaseDialog.h"

class EndlessPayDlg;

// One gift of a chain.
struct EndlessPayLevelInfo {
    int id = 0;
    std::string level;     // the chain that it belongs to
    std::string itemList;  // "2075,80;1740,1"
    std::string uesImg;    // items whose icons show the goods, where others tell more than their own
    int dangci = 0;        // what it costs, by its place in the price list; 0 for nothing
    RECORD(EndlessPayLevelInfo, id, level, itemList, uesImg, dangci);
};

// A chain of gifts, some free and some sold. A player takes one after another, and each once.
class EndlessChain {
public:
    using Level = Rec<EndlessPayLevelInfo>;
    enum State { Locked, Open, Taken };

    // The name under which its sold gifts are registered as an offer.
    explicit EndlessChain(std::string goods) : m_goods(std::move(goods)) {}
    virtual ~EndlessChain() = default;

    // Those that the player finds in it, in their order
    virtual std::vector<Level> GetLevelList() const = 0;
    virtual bool Has(int id) const = 0;
    // Until when it stands; 0 when it doesn't.
    virtual int64_t EndOfOffer() const = 0;
    virtual State GetItemState(int id) const;
    // Which of its two looks it has
    virtual int Look() const { return 1; }
    virtual std::string PriceKey(int dangci) const;

    // The first one that isn't taken, or none
    Level Next() const;
    const std::string& Goods() const { return m_goods; }

    // The player takes a free one.
    void Take(const EndlessPayLevelInfo& level);
    // A sold one is paid for: what its buyer saw in it comes also when the chain has gone meanwhile, or once more, and then
    // together with the free ones that it opens.
    std::string Ticket(const EndlessPayLevelInfo& level) const;
    void Bought(const std::string& ticket);
    // The chain goes: free ones that its buyer has opened and not taken come by themselves.
    void GiveOpened();

    Ref<EndlessPayDlg> dialog;  // where it can be seen

protected:
    // When this run began, which tells it from others.
    virtual int64_t Start() const = 0;
    virtual void AddReward(int id) = 0;

private:
    void GetReward(int id, const std::vector<ItemReawrdInfo>& goods);
    void HandOver(int id, const std::vector<ItemReawrdInfo>& goods);

    std::string m_goods;
};

// Shows a few gifts of a chain at a time. When the first one is taken, its card pops and the others move up.
class EndlessPayDlg : public BaseDialog {
public:
    // An opener for a chain that is shown in this layout, which has the cards in "view/content". Once the chain has gone it
    // opens nothing.
    static bool AddOpener(const std::string& opener, const std::string& layout, EndlessChain& (*chain)());
    void InitUI() override;
    // What the player has just been given, out of its card if there is one
    void GetReward(int id, const std::vector<ItemReawrdInfo>& goods);

private:
    int FirstRow() const;
    void InitPanel();
    void UpdateItem(Object& card, int row);
    Task DoAni();

    EndlessChain* m_chain = nullptr;
    std::vector<EndlessChain::Level> m_levelList;
    int m_first = 0;  // the row on the first card
    std::vector<Vec3> m_places;
    Ref<Object> m_content = Child("view/content");
    TaskRef m_sliding;
};
