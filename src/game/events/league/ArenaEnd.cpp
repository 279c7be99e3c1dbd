// What a season of the league ends with: a prize for the place, and the next league.

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/Texts.h"
#include "game/events/league/ArenaEvent.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Rewards.h"

// Draws the two dialogs that close a league season. ArenaRewardDlg shows the prize for the
// player's place, hands it over on closing and opens the dialog that comes next. LevelChangeDlg
// moves the player to the league that follows and shows the result. The state is in ArenaEvent,
// and the prize has to be taken first, because MoveOn ends the claim to it.
static ArenaEvent& League() { return ArenaEvent::Instance(); }

namespace {
class ArenaRewardDlg : public BaseDialog {
public:
    void InitUI() override;
    void ClickClose();
};

class LevelChangeDlg : public BaseDialog {
public:
    void InitUI() override;
};
}
COMPONENT(ArenaRewardDlg, BaseDialog, ClickClose);
COMPONENT(LevelChangeDlg, BaseDialog);

void ArenaRewardDlg::InitUI() {
    constexpr int kBoxes = 4;
    if (!League().HasRun() || !League().HasPrize())
        return CloseAction();
    int place = League().run->curRank;
    // Places 1 to 3 have pictures of their own and the rest share the fourth: place 7 shows
    // league/gift4.
    At<Image>("view/prize/icon").SetPicture("league/gift" + ToText(std::min(place, kBoxes)));
    Rewards::Show(&At<Object>("view/rewards"), League().PrizeOf(place), 0.4f);
}

void ArenaRewardDlg::ClickClose() {
    if (Closing())
        return;
    size_t cell = 0;
    const auto& cells = At<Object>("view/rewards").Children();
    // Rewards beyond the last cell start from that cell: with three cells, the fourth reward uses
    // index 2.
    for (const ItemReawrdInfo& reward : League().TakePrize())
        Give(reward, cells.at(std::min(cell++, cells.size() - 1))->Position());
    CloseAction([] { DialogManager::Open("SegmentChangeDialog"); });
}

void LevelChangeDlg::InitUI() {
    constexpr int kUp = 5022, kStays = 5024, kDown = 5026;
    if (!League().HasRun())
        return CloseAction();
    // MoveOn has to run before Level, which reads the league it stores. It gives the real change,
    // so a winner already in league 7 gets 0 and the text for staying.
    int way = League().MoveOn(), level = ArenaEvent::Level(), title = way > 0 ? kUp : way < 0 ? kDown : kStays;
    At<Label>("view/caitiao/title").SetText(Texts::Of(title));
    At<Label>("view/desc").SetText(Texts::Of(title + 1));
    At<Label>("view/levelName").SetText(Texts::Of(ArenaEvent::LeagueOf(level)->levelName));
    At<Image>("view/levelIcon").SetPicture("UIIcon/arena_level_" + ToText(level));
    At<Object>("view/crown").SetActive(way > 0 && level == ArenaEvent::kLevels);
    PunchScale(&At<Object>("view/levelIcon"), 0.3f, 0.6f);
}
