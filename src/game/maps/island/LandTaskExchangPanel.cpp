/*
 * Shows what the island's two traders want and give, in a dialog with two tabs and in two buttons
 * beside the map. Traders are numbered 1 and 2, but tabs 0 and 1, so the code adds or takes off
 * one wherever it passes between them. HasWish decides whether a trader appears at all. The panel
 * only starts an exchange or leads to what is missing; the trader's item on the island does the
 * rest. A trader who still owes something is reached through the button, which then moves the
 * camera instead of opening the panel.
 */
#include "game/maps/island/LandTaskExchangPanel.h"

#include <algorithm>

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/FillRow.h"
#include "engine/widgets/Toggle.h"
#include "game/core/Texts.h"
#include "game/maps/island/IslandCells.h"
#include "game/maps/island/IslandSources.h"
#include "game/maps/island/IslandTasks.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/LandNpcItem.h"
#include "game/ui/RewardCell.h"
#include "game/ui/SideButtons.h"

COMPONENT(LandTaskExchangPanel, BaseDialog, OnValueChanged, ClickExchangeBtn, ClickSearchBtn);

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

// True only if the trader has a task and that task has a row. ShowPage and UpdateView use both
// without a further check, so they must come after this test.
static bool HasWish(int trader) {
    auto island = Data().Island();
    const auto& task = island ? island->TaskOf(trader) : nullptr;
    return task && IslandTasks::GetLandExchangTaskInfo(task->taskid);
}

// What is passed is a tab's index, not a trader's number. It is held to 0 or 1, so that currIndex
// + 1 stays a trader.
static const bool s_opener = DialogManager::Add("OpenLandExchangePanel", {
    .layout = "LandNpcExchangPanel", .again = DialogManager::Again::Nothing,
    .choose = [](const Value&) { return HasWish(1) || HasWish(2) ? "LandNpcExchangPanel" : ""; },
    .pass = [](Object& dialog, const Value& index) { dialog.Get<LandTaskExchangPanel>()->currIndex = std::clamp(index.To<int>(), 0, 1); }});

void LandTaskExchangPanel::InitUI() {
    // A trader without a wish gives way to the other one, 1 - 0 = 1; if that one has none either,
    // the dialog closes.
    if (!HasWish(currIndex + 1))
        currIndex = 1 - currIndex;
    if (!HasWish(currIndex + 1))
        return CloseAction();
    for (int i : {0, 1}) {
        Object& tab = At<Object>("view/tabs/tab" + ToText(i));
        tab.SetActive(HasWish(i + 1));
        for (const char* state : {"on/text", "off/text"})
            tab.At<Label>(state).SetText(IslandTasks::NameOf(i + 1));
    }
    At<Toggle>("view/tabs/tab" + ToText(currIndex)).SetQuietly(true);
    ShowPage();
}

void LandTaskExchangPanel::OnValueChanged(int index) {
    Sounds::Play("window_qieye");
    currIndex = index;
    ShowPage();
}

// Seen once with all that it needs, a wish isn't announced again.
void LandTaskExchangPanel::ShowPage() {
    int trader = currIndex + 1;
    auto task = Data().Island()->TaskOf(trader);
    auto row = IslandTasks::GetLandExchangTaskInfo(task->taskid);
    At<Image>("view/figure").SetPicture(IslandTasks::PictureOf(trader));
    At<Label>("view/said/text").SetText(Texts::WithSprites(trader == 1 ? row->npcdes1 : row->npcdes2));
    At<Label>("view/wants/title").SetText(Texts::Of(row->needitemName));
    At<Label>("view/gives/title").SetText(Texts::Of(row->exchangName));
    FillRow(At<Object>("view/wants/cells"), row->GetNeedItems(), [](Object& cell, const ItemReawrdInfo& need) {
        // Cut off at what is wanted: 7 of 5 reads "5/5", and being equal then means that there is
        // enough.
        int have = std::min(IslandCells::HowMany(ToText(need.itemId)), need.itemNum);
        cell.Get<RewardCell>()->Show(need);
        cell.At<Label>("num").SetText(ToText(have) + "/" + ToText(need.itemNum));
        cell.Find("check")->SetActive(have == need.itemNum);
    });
    FillRow(At<Object>("view/gives/cells"), row->GetRewardItems(),
            [](Object& cell, const ItemReawrdInfo& reward) { cell.Get<RewardCell>()->Show(reward); });
    bool iscomplete = IslandTasks::UpdateNpcTaskByType(trader);
    At<Object>("view/exchangbtn").SetActive(iscomplete);
    At<Object>("view/searchbtn").SetActive(!iscomplete);
    // This has to be read before isOpened is set below: the arrow is for the first look at a wish
    // that can be met, and only for tasks with a sortindex of at most 1.
    At<Object>("view/arrowui").SetActive(iscomplete && !task->isOpened && task->sortindex <= 1);
    // The exchange sets the flag and returns its old value, so the state is saved just once. While
    // something is missing, the flag isn't touched.
    if (iscomplete && !std::exchange(task->isOpened, true))
        Data().SaveIsolaStateInfo();
}

// A second tap while the dialog closes must not start the exchange again.
void LandTaskExchangPanel::ClickExchangeBtn() {
    if (Closing())
        return;
    if (auto trader = LandNpcItem::Find(currIndex + 1))
        trader->StartExchange();
    CloseAction();
}

// To what is missing; or to them, who still owe something.
void LandTaskExchangPanel::ClickSearchBtn() {
    if (Closing())
        return;
    const auto trader = LandNpcItem::Find(currIndex + 1);
    if (std::string missing = trader ? trader->Missing() : ""; !missing.empty())
        IslandSources::LeadTo(missing);
    else if (trader)
        IslandSources::Show(&trader->Owner());
    CloseAction();
}

// Their buttons beside the map

namespace {
class NpcBtnShow : public Component {
public:
    void OnShow() override { Hear(true); }
    void OnHide() override { Hear(false); }
    void UpdateView();
    void ClickBtnEvent(int trader);

private:
    void Hear(bool on) {
        // The same list serves for both, so whatever is heard from OnShow on is dropped again in
        // OnHide.
        EventManager::Hear(on, this, {
            {EventType::RECYCLETASKFRESH, &NpcBtnShow::OnNews},
            {EventType::UPDATEFRESHNPCTASKEVENT, &NpcBtnShow::OnNews},
            {EventType::OPENLOCKTILE, &NpcBtnShow::OnNews},
            {EventType::INITMAINITEMCOMPLETE, &NpcBtnShow::OnNews},
        });
    }
    void OnNews(const EventData&) { UpdateView(); }
};
}
COMPONENT(NpcBtnShow, Component, UpdateView, ClickBtnEvent);

// This asks only whether there is a task at all; UpdateView then hides the button of a trader
// without a row.
static const bool s_button = SideButtons::Add({"landpeople", 1, "landnpcbtn", [] {
    auto island = Data().Island();
    return island && (island->npconetask || island->npctwotask);
}});

// "2/5": of all things that they want. Then the island tells whose wish can be met.
void NpcBtnShow::UpdateView() {
    constexpr int kCollect = 940;
    for (int trader : {1, 2}) {
        auto button = Owner().Find("npc" + ToText(trader));
        button->SetActive(HasWish(trader));
        if (!button->Active())
            continue;
        auto task = Data().Island()->TaskOf(trader);
        int have = 0, need = 0;
        // Each thing is cut off by itself, so that too many of one don't make up for another. With
        // 3 and 2 wanted, and 5 and 1 there, it reads "4/5".
        for (const ItemReawrdInfo& thing : IslandTasks::GetLandExchangTaskInfo(task->taskid)->GetNeedItems()) {
            need += thing.itemNum;
            have += std::min(thing.itemNum, IslandCells::HowMany(ToText(thing.itemId)));
        }
        button->At<Image>("icon").SetPicture(IslandTasks::PictureOf(trader));
        // As long as dropList holds something, a text stands in place of the count, and the red
        // point is lit whatever the count is.
        button->At<Label>("text").SetText(task->dropList.empty() ? ToText(have) + "/" + ToText(need) : Texts::Of(kCollect));
        button->Find("redPoint")->SetActive(have == need || !task->dropList.empty());
    }
    IslandTasks::UpdateNpcTaskComplete();
}

// Whoever still owes something is shown.
void NpcBtnShow::ClickBtnEvent(int trader) {
    auto person = LandNpcItem::Find(trader);
    // Relies on the button being shown only for a trader with a task, since the task is used
    // unchecked.
    if (Data().Island()->TaskOf(trader)->dropList.empty())
        DialogManager::Call("OpenLandExchangePanel", trader - 1);
    else if (person)
        EventManager::dispatchEvent(EventType::MOVECAMERA, person->Owner().Position());
}
