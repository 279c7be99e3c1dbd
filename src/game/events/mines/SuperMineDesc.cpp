// The dialog that tells of a mine, and the buttons that show how long each still stays.

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/mines/MineEvents.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SideButtons.h"

// Has to be the same number as in MineEvents.cpp, which queues and drops the announcements under
// it.
constexpr int kPopup = 700;

static Rec<ItemInfo> ItemOf(const MineEvents::Run& run) { return ItemRows::GetItemInfoById(ToText(run->itemId)); }
static std::string PictureOf(const MineEvents::Run& run) { return ItemRows::IconOf(ToText(run->itemId)); }
// The countdown wants a moment, but a run tells only what is left: at 5000 with 600 left, that is
// 5600.
static int64_t EndOf(const MineEvents::Run& run) { return Clock::Now() + run->GetLeftTime(); }

namespace {
// Shows a single run, which the opener hands over, and closes when that run does.
class SuperMineDesc : public BaseDialog {
public:
    void InitUI() override;
    void ClickFindBtn();

    MineEvents::Run run;
};

// Stands for one mine id and looks up its run anew at each update, so the same button serves one
// run after the other.
class MineBtn : public Component {
public:
    void UpdateView();
    void ClickMine() { DialogManager::Call("OpenSuperMineDlg", mine); }

    int mine = 0;
};
}
COMPONENT(SuperMineDesc, BaseDialog, ClickFindBtn);
COMPONENT(MineBtn, Component, UpdateView, ClickMine);
SETTINGS(MineBtn, mine);

static const bool s_opener = DialogManager::Add("OpenSuperMineDlg", {
    .layout = "SuperMineDesc", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .choose = [](const Value& mineId) {
        // Asked at each call, so a mine that has closed since the button was drawn gets no layout.
        return MineEvents::IsOpen(MineEvents::Instance().GetMineInfoById(mineId.To<int>())) ? "SuperMineDesc" : "";
    },
    .pass = [](Object& dialog, const Value& mineId) {
        // The dialog holds the run and not the id, so it doesn't slip over to the next run of the
        // same mine.
        dialog.Get<SuperMineDesc>()->run = MineEvents::Instance().GetMineInfoById(mineId.To<int>());
        // Whoever opens it by hand has been told, and the queued announcement would only repeat
        // it.
        PopupQueue::DropFromList({kPopup, mineId.To<int>()});
    }});
static const bool s_popup = PopupQueue::AddOpener(kPopup, [](const DlgInfo& info) -> Object* {
    const MineEvents::Run run = MineEvents::Instance().GetMineInfoById(info.data);
    // A mine where work has begun needs no announcement any more.
    return run && MineEvents::HasBegun(run) ? nullptr : DialogManager::Call("OpenSuperMineDlg", info.data);
});
static const bool s_buttons = [] {
    // One button for each id, shown while its run is open. The condition asks the list each time,
    // because a restart puts a new run there.
    for (int mine : MineEvents::all)
        SideButtons::Add({"serverbtn", mine, "mineBtn" + ToText(mine),
                          [mine] { return MineEvents::IsOpen(MineEvents::Instance().GetMineInfoById(mine)); }});
    return true;
}();

void SuperMineDesc::InitUI() {
    if (!run)
        return CloseAction();
    struct Words { int item, what, hurry; };
    static constexpr Words kWords[] = {{1754, 1451, 1452}, {1755, 1459, 1460}, {1756, 1461, 1462}, {1757, 1463, 1464}, {0, 1454, 1455}};
    // The row with item 0 fits everything and has to stay last, so the search always finds one.
    // Item 1756 gets texts 1461 and 1462, while a wonder such as 2265 falls through to 1454 and
    // 1455.
    const Words& words = *std::ranges::find_if(kWords, [&](const Words& row) { return row.item == run->itemId || row.item == 0; });
    At<Label>("view/caitiao/title").SetText(Texts::Of(ToInt(ItemOf(run)->itemName)));
    At<Label>("view/what").SetText(Texts::Of(words.what));
    At<Label>("view/hurry").SetText(Texts::Of(words.hurry));
    At<Image>("view/icon").SetPicture(PictureOf(run));
    At<Countdown>("view/time").Until(EndOf(run));
    // The lambda has its own hold on the run, the same object that End marks as complete, so
    // working out the mine closes the dialog as much as time does.
    LastsWhile([run = run] { return MineEvents::IsOpen(run); });
}

void SuperMineDesc::ClickFindBtn() {
    // Leads there only after closing, with a copy of the run that doesn't depend on the dialog. A
    // mine that hasn't come yet is placed by this.
    CloseAction([run = run] { MineEvents::LeadTo(run); });
}

// Counts on there being a run, which the button's condition makes sure of.
void MineBtn::UpdateView() {
    MineEvents::Run run = MineEvents::Instance().GetMineInfoById(mine);
    At<Image>("icon").SetPicture(PictureOf(run));
    At<Label>("called").SetText(Texts::Of(ToInt(ItemOf(run)->itemName)));
    Countdown& time = At<Countdown>("time");
    time.format = TimeUtil::FormaTimeToEntrance;
    // At zero the conditions are asked again, and the button of the closed mine goes.
    time.Until(EndOf(run), SideButtons::Update);
}
