#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

#include "game/core/ItemReawrdInfo.h"
#include "game/ui/BaseDialog.h"

// The boards that an event plays one after another: the first ones once, then the last few again and again.
//     constexpr Boards kBoards{5, 3};
//     …
//     ++run->level;
//     run.Save();
//     PrizeDlg::Win("IceWonDlg", run->level, prize, [this] { LayOut(kBoards.RowOf(run->level)); });
struct Boards {
    int once = 0, again = 0;

    // The row of the table, when so many boards are won
    int RowOf(int won) const { return won < once || again < 1 ? std::min(won, once + again - 1) : once + (won - once) % again; }
    // The next one is the first of those that come again: the player is told.
    bool BeginsAgain(int won) const { return again > 0 && won == once; }
};

// Shows what the player has won. It is theirs already, and flies off when the dialog closes. Its layout is one of the template
// "grandprize", with the event's own words; "|param1|" in the title is the level.
class PrizeDlg : public BaseDialog {
public:
    // Pays the prize and shows it; then goes on, unless the player has left for another map.
    static Object* Win(const std::string& layout, int level, const std::vector<ItemReawrdInfo>& prize, std::function<void()> then = {});
    // The same for one that is paid already
    static Object* Show(const std::string& layout, int level, const std::vector<ItemReawrdInfo>& prize, std::function<void()> then = {});
    void InitUI() override;
    void OnDestroy() override;
    void ClickClose();

private:
    int m_level = 0;
    std::vector<ItemReawrdInfo> m_prize;
    std::function<void()> m_then;
};
