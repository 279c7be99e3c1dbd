#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/core/DropTypeInfo.h"
#include "game/core/rows/BoxInfo.h"
#include "game/ui/BaseDialog.h"

// Shows what a chest may hold and lets the player open it, or lets them choose one of several offers. The chest's owner
// does what follows.
class OpenBoxDlgNew : public BaseDialog {
public:
    void UpdateBoxInfo(const std::string& itemId, const std::string& localPos);
    // A chest from which the player chooses one of these. Where chance decides how many it is, `range` tells what to expect.
    void Offer(const std::string& itemId, const std::vector<DropTypeInfo>& offers, const std::string& range = "");
    // A chest that holds so many of something, as "3-4"
    struct Guess { std::string picture, count; };
    void Expect(const std::string& itemId, std::vector<Guess> guesses);
    // Behind a "?"
    void Explain(std::function<void()> more);
    void InitUI() override;
    void ClickOpenEvent();
    void ClickChest();
    // The chest can also be given away for so much of something.
    void OfferTrade(const std::string& icon, int num, std::function<void()> trade);
    void ClickChangeBtn();
    void ClickSelectEvent(int offer);
    void ClickHelp() { m_more(); }

    std::function<std::vector<std::string>()> callBackOpen;  // opened: tells what was inside
    std::function<void()> callBackOpens;                     // traded
    std::function<void(int itemId, int num)> ClickCallBack;
    bool isShow = false;  // only to look at

private:
    bool Chooses() const { return BoxInfo::Offers(type); }
    void ShowStage();
    void Say(const std::string& text);
    void HideLead();
    void InitHeader();
    void ShowExplained(Object* cell, const std::string& itemId);
    bool Waits() const { return !m_closed.empty(); }
    void InitContents();
    void InitGuesses();
    void InitOffers();
    Task ShowWhatCame(std::vector<std::string> items);
    std::string CountOf(int num) const { return "x" + (m_range.empty() ? std::to_string(num) : m_range); }

    std::string boxitemId;
    std::string m_localPos;
    std::string m_closed;  // why it doesn't open yet
    Rec<BoxInfo> m_boxInfo;
    int type = 0;
    std::vector<DropTypeInfo> m_given;  // otherwise the chest's kind tells
    std::string m_range;
    std::vector<Guess> m_guesses;
    std::function<void()> m_more;
    std::vector<std::pair<int, int>> m_offers;  // item, count
};

// Asks before something is chosen for good.
class SelectBoxConfig : public BaseDialog {
public:
    void InitPanel(const std::string& itemId, const std::string& count);
    void ClickOkBtn();

    std::function<void()> okCallBack;
};
