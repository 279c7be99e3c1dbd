/*
 * Shows a house of windows that the player opens for a price, and the jar whose filling is also
 * shown beside the map. Progress lives in the event object, from which Refresh redraws. A tap on a
 * free window opens it at once, while one with a price goes through CandySprintReward; either way
 * the gift ends in Opened, which hands it out with a small show. Once all windows are open,
 * OpenRoof gives the roof's prize and then brings up CandySprintAgain, whose end starts a new
 * house.
 */
#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Slider.h"
#include "game/calendar/PrizeDlg.h"
#include "game/calendar/ChainRow.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/Host.h"
#include "game/calendar/PassTrackDlg.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/WhatHelps.h"
#include "game/events/candy/CandySprintEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/ActButton.h"
#include "game/ui/HelpPages.h"
#include "game/ui/ProgressPicture.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"
#include "game/ui/UITipsManager.h"

using Window = CandySprintRewardInfo;
static CandySprintEvent& Run() { return CandySprintEvent::Instance(); }
constexpr const char* kHelp = "CandySprintShowDlg";

static const bool s_opener = DialogManager::Add("ClickOpenCandySprintDlg", {
    .layout = "CandySprintDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// His house with its windows, the jar, and the road on which he runs away
class CandySprintDlg : public PassTrackDlg {
public:
    void InitUI() override;
    void OnDestroy() override;
    void ClickWindow(int place);
    void ClickNext();
    void ClickJar() { EventItems::Help(kHelp, 0); }
    // What has come out of a window
    void Opened(const Window& window, const std::vector<ItemReawrdInfo>& gift);

protected:
    void Refresh() override;

private:
    Object& Pane(size_t place) const { return *m_windows->ChildAt(int(place)); }
    void BuildWindows();
    void ShowWindow(size_t place);
    void OpenRoof();
    Task Arrive();

    Ref<Object> m_windows = Child("view/house/windows");
    Ref<ActButton> m_next = Child("view/act");
    // m_leads lets OnDestroy point to the mill, and ClickNext clears it when it leads elsewhere.
    // m_arrived keeps Arrive to one showing per dialog.
    bool m_leads = true, m_arrived = false;
};

// What a window smells of, and its price
class CandySprintReward : public BaseDialog {
public:
    void InitUI() override;
    void ClickLinquBtn();
    void ClickFindBtn();

    Rec<Window> window;
    // May be unset, so both clicks test it: the gift is then paid without the show.
    Ref<CandySprintDlg> house;
};

// The jar beside the map, which every merge fills
class CandySprintJfBtn : public Component {
public:
    void OnCreate() override {
        GiftTrack::changed.Add(this, [this] { UpdateView(); });
    }
    void UpdateView();
    void ClickBtn() { EventItems::Help(kHelp, 0); }
};

// All windows are open. Whoever has seen it gets a new house.
class CandySprintAgain : public BaseDialog {
public:
    // Tied to the end of the dialog and not to a button, so it does not matter how the player
    // closes it.
    void OnDestroy() override { Run().BakeNewHouse(); }
};
}
COMPONENT(CandySprintDlg, PassTrackDlg, ClickWindow, ClickNext, ClickJar);
COMPONENT(CandySprintReward, BaseDialog, ClickLinquBtn, ClickFindBtn);
COMPONENT(CandySprintAgain, BaseDialog);
COMPONENT(CandySprintJfBtn, Component, UpdateView, ClickBtn);

namespace {
// The last help page shows what lies there for this player.
class CandyRoofHelp : public HelpPages {
public:
    void InitUI() override {
        constexpr int kSurprise = 172003, kRoof = 3;
        HelpPages::InitUI();
        // Without a run, or before headkIsGet is set, the page keeps the look it has in the
        // layout.
        if (!Run().HasRun() || !Run().run->headkIsGet)
            return;
        const Object& roof = *m_pages->Owner().Find("list/content")->ChildAt(kRoof)->Find("roof");
        roof.At<Image>("picture").SetPicture(ItemRows::IconOf(ToText(Run().Roof().itemId)));
        roof.At<Label>("said/text").SetText(Texts::Of(kSurprise));
    }
};
}
COMPONENT(CandyRoofHelp, HelpPages);

static const bool s_jar = SideButtons::Add({"activitynode", -CandySprintEvent::kId, "candySprintJf", [] { return Run().IsOpen(); }});

static float FullJar() {
    auto [merged, needed] = Run().Jar();
    // A share from 0 to 1: 30 merged of 120 gives 0.25, more than needed stays at 1, and a need of
    // zero gives 0 instead of a division by zero.
    return needed ? std::min(1.f, float(merged) / float(needed)) : 0;
}

static void ShowJar(Object& bar) {
    bar.Get<Slider>()->SetValue(FullJar());
    // The cast cuts off the fraction, so 199 of 200 reads 99% and a jar just short of full does
    // not claim 100%.
    bar.At<Label>("text").SetText(ToText(int(FullJar() * 100)) + "%");
}

void CandySprintJfBtn::UpdateView() { ShowJar(*Owner().Find("bar")); }

void CandySprintDlg::InitUI() {
    constexpr int kWhatToDo = 8059;
    // Refresh finds the panes by their index, so they have to stand before it first runs.
    BuildWindows();
    At<Host>("view/road/host").hasNothing = !Run().CanOpenWindow();
    PassTrackDlg::InitUI();
    if (!Run().HasRun())
        return;
    // The hint is for a player who has neither a lolly nor an open window yet; the icon is set
    // into its text.
    if (const auto& run = *Run().run; Run().IsOpen() && !run.changeItemNum && run.getChangePro.empty())
        At<Host>("view/road/fox").stays = Replace(Texts::Of(kWhatToDo), "|icon|", Texts::Sprite(CandySprintEvent::kLolly));
    Run().FirstLolly().Done(CandySprintEvent::ButtonWaits);
    // A house finished in an earlier showing still gets its roof here, or the offer of a new house
    // if the roof was already taken.
    if (Run().IsHouseOpen())
        OpenRoof();
}

// Who goes back to the map is shown the mill.
void CandySprintDlg::OnDestroy() {
    auto* board = ItemCreateManager::Instance();
    // Leads only if there is a board, the event still runs and ClickNext has not chosen another
    // way. Without a mill on the board nothing happens.
    Object* mill = board && m_leads && Run().IsOpen() ? board->GetItemByItemType(CandySprintEvent::kMills) : nullptr;
    if (mill)
        EventItems::LeadBackTo(mill);
}

void CandySprintDlg::Refresh() {
    constexpr int kOpen = 1190;
    PassTrackDlg::Refresh();
    if (!Run().HasRun())
        return;
    for (size_t place = 0; place < Run().Windows().size(); ++place)
        ShowWindow(place);
    At<Label>("view/house/door").SetText(ToText(int(Run().run->getChangePro.size())) + "/" + ToText(int(Run().Windows().size())));
    At<RewardCell>("view/house/roof").Show(Run().Roof(), Run().run->isGetFinReward ? RewardCell::Taken : RewardCell::Waiting);
    At<ChainRow>("view/trees").Show(Run().trees);
    At<ProgressPicture>("view/jar/sweets").Show(FullJar());
    ShowJar(At<Object>("view/jar/bar"));
    m_next->Owner().SetActive(Run().IsOpen());
    m_next->Show(Run().CanOpenWindow() ? kOpen : Texts::find, ItemRows::IconOf(CandySprintEvent::kLolly), Run().run->changeItemNum);
    // exchange sets the flag and returns its old value, so later calls of Refresh do not start the
    // scene again. The flag stays untouched until all levels are passed.
    if (Run().AllPassed() && !std::exchange(m_arrived, true))
        Start(Arrive());
}

// He stands at the river.
Task CandySprintDlg::Arrive() {
    constexpr int kGoOn = 92422, kCompany = 92423;
    co_await Seconds(2);
    At<Host>("view/road/host").Say(Texts::Of(kGoOn));
    co_await Seconds(2.4f);
    // The fox stops 96 short of the host: with the host at x 200 it ends at 104.
    MoveLocalX(&At<Object>("view/road/fox"), At<Object>("view/road/host").LocalPosition().x - 96, 0.8f).SetEase(Ease::InOutSine);
    At<Host>("view/road/fox").Say(Texts::Of(kCompany));
}

// Windows

// Under the roof they are fewer, and the door stands between the lowest ones.
void CandySprintDlg::BuildWindows() {
    // The rows add up to 23 panes. Refresh asks for a pane for each window, so a longer list of
    // windows needs more room here.
    constexpr int kRows[] = {2, 3, 4, 5, 5, 4};
    constexpr float kPitch = 71, kTop = 207, kRoof = 6, kDoor = 36;
    size_t place = 0;
    for (int row = 0; row < int(std::size(kRows)); ++row)
        for (int i = 0; i < kRows[row] && place < Run().Windows().size(); ++i, ++place) {
            // The pane from the layout serves as the first window and as the pattern for the rest.
            // The order of the children has to match the order of Windows(), as Pane() goes by
            // index alone.
            Object* pane = place ? Pane(0).Copy(m_windows) : &Pane(0);
            pane->SetName(Run().Windows()[place]->id);
            pane->Get<Button>()->argument = ToText(int(place));
            // Each row is centred on x 0. The top row of two lies at -35.5 and 35.5, at y 207 + 6
            // = 213. In the lowest row of four the inner pair moves from 35.5 to 71.5 on either
            // side to clear the door, at y 207 - 5 * 71 = -148.
            float x = (float(i) - float(kRows[row] - 1) / 2) * kPitch, y = kTop - float(row) * kPitch;
            bool last = row + 1 == int(std::size(kRows));
            pane->SetLocalPosition({x + (last ? (x < 0 ? -kDoor : kDoor) : 0), y + (row < 3 ? kRoof : 0)});
        }
}

void CandySprintDlg::ShowWindow(size_t place) {
    constexpr int kIcings = 4;
    const Window& window = *Run().Windows()[place];
    Object& pane = Pane(place);
    bool open = Run().IsWindowOpen(window), next = !open && Run().IsReachable(window), free = window.type == Window::Free;
    std::string look = next ? "open" : free ? "free" : "dark";
    // The icing follows from the place, so a window keeps it at each redraw. Places 0 to 4 get 1,
    // 4, 3, 2, 1, so neighbours in a row differ.
    if (open)
        look = ToText(int(place * 3) % kIcings + 1);
    pane.Get<Image>()->SetPicture("candy/pane_" + look);
    Image& icon = pane.At<Image>("icon");
    icon.Owner().SetActive(open || next || free);
    // The first gift stands for the whole window. This is read even while the icon is hidden, so a
    // window that is not free needs at least one gift.
    icon.SetPicture(free ? window.icon : ItemRows::IconOf(ToText(Run().GiftOf(window).front().itemId)));
    // A free window shows its icon from afar, but faintly until it can be reached.
    icon.SetLook(open || next ? Look::Normal : Look::SeeThrough);
    pane.Find("light")->SetActive(Run().IsOpen() && Run().CanOpen(window));
    pane.Find("price")->SetActive(next && !free);
    pane.At<Label>("price/num").SetText(ToText(Run().PriceOf(window)));
}

void CandySprintDlg::ClickWindow(int place) {
    constexpr int kBesideFirst = 8081;
    const Rec<Window>& window = Run().Windows().at(size_t(place));
    // An open window stays silent, while the refusals below tell the player why. The end of the
    // event is told before the reach, since then no window opens at all.
    if (Closing() || Run().IsWindowOpen(*window))
        return;
    if (!Run().IsOpen())
        return Hooks::showTip(Texts::finished);
    if (!Run().IsReachable(*window))
        return UITipsManager::ShowUiTips(Texts::Of(kBesideFirst), Tone::Locked);
    if (window->type == Window::Free)
        return Opened(*window, Run().OpenWindow(*window));
    // A second tap while the dialog is up gets nullptr and changes nothing.
    if (auto dialog = DialogManager::IsOpen("CandySprintReward") ? nullptr : DialogManager::Open<CandySprintReward>("CandySprintReward", "popup_open")) {
        // Both fields have to be set before the dialog's InitUI runs, which closes it again if it
        // finds no window.
        dialog->window = window;
        dialog->house = this;
        Run().FirstLolly().Done(CandySprintEvent::WindowWaits);
    }
}

// Judged by what the merge makes, not by the items that go into it.
static bool FillsJar(const ItemInfo& merged) { return CandySprintEvent::WorthOf(merged.composeId) > 0; }

// Without a lolly it leads to the mill, and without a mill to what fills the jar, or grows that.
void CandySprintDlg::ClickNext() {
    if (Closing() || !Run().IsOpen())
        return;
    // The window is turned back into its place so that it passes the same checks as a tap.
    // NextWindow has to return a row of Windows(), or the index would lie past the end.
    if (Rec<Window> next = Run().NextWindow())
        return ClickWindow(int(std::ranges::find(Run().Windows(), next) - Run().Windows().begin()));
    if (!ItemCreateManager::Instance())
        return EventItems::Help(kHelp, 0);
    auto ways = WhatHelps{.taken = {CandySprintEvent::kLolly}, .missing = {CandySprintEvent::kTree}}.All();
    ways.insert(ways.end(), {Way::Item(CandySprintEvent::kMill), Way::ThreeThat(FillsJar), Way::Kind(ItemInfo::Felling)});
    // Cleared before closing, or OnDestroy would point to the mill while the chosen way leads
    // somewhere else.
    m_leads = false;
    CloseAction([next = Ways(ways)] { next.Lead(); });
}

void CandySprintDlg::Opened(const Window& window, const std::vector<ItemReawrdInfo>& gift) {
    // Compares addresses, so the caller has to pass the very row held by Windows(); a copy with
    // the same contents would not be found.
    auto place = std::ranges::find_if(Run().Windows(), [&](const auto& row) { return row.get() == &window; }) - Run().Windows().begin();
    Object& pane = Pane(size_t(place));
    for (const ItemReawrdInfo& reward : gift)
        Give(reward, pane.Position());
    Sounds::Play("role_jihuo");
    PunchScale(&pane, 0.25f, 0.5f);
    // Works on a copy, which rises by 60, fades and is destroyed at the end, so the original is
    // there for the next window.
    Object* draught = At<Object>("view/house/draught").CopyLook(m_baseView);
    draught->SetActive(true);
    draught->SetPosition(pane.Position());
    MoveLocalY(draught, draught->LocalPosition().y + 60, 0.9f);
    FadeTo(draught, 0, 0.9f).OnEnd([draught] { draught->Destroy(); });
    At<Host>("view/road/host").React(Host::Joy);
    // The second's wait lets the draught, which takes 0.9 seconds, finish before another dialog
    // covers the house.
    if (Run().IsHouseOpen())
        After(&Owner(), 1, [this] { OpenRoof(); });
}

void CandySprintDlg::OpenRoof() {
    auto again = [] { DialogManager::Open("CandySprintAgain", "popup_open"); };
    // An empty list means there is no prize to hand out, so the offer of a new house comes
    // straight away; otherwise it is passed on to the prize dialog.
    auto roof = Run().TakeRoof();
    if (roof.empty())
        again();
    else
        PrizeDlg::Win("CandySprintRoof", 0, roof, again);
}

// One window

void CandySprintReward::InitUI() {
    if (!window || !Run().HasRun())
        return CloseAction();
    bool enough = Run().CanOpen(*window);
    Rewards::Show(&At<Object>("view/rewards"), Run().GiftOf(*window));
    At<Label>("view/price/num").SetText(ToText(Run().run->changeItemNum) + "/" + ToText(Run().PriceOf(*window)));
    At<Object>("view/linqubtn").SetActive(enough);
    At<Object>("view/findbtn").SetActive(!enough);
}

void CandySprintReward::ClickLinquBtn() {
    if (Closing())
        return;
    auto gift = Run().OpenWindow(*window);
    CloseAction();
    // The gift is handed out on just one of the two ways: Opened gives it from the pane, and
    // without a house it is given directly.
    if (house && !gift.empty())
        house->Opened(*window, gift);
    else
        Rewards::Give(gift);
}

void CandySprintReward::ClickFindBtn() {
    if (Closing())
        return;
    CloseAction();
    // With no next window to open, this may close the house as well and lead the player to where
    // lollies come from.
    if (house)
        house->ClickNext();
}
