/*
 * Shows the season to the player: its row of gifts, the popups for a thing made and a season
 * ended, the dialogs that explain it, and the sale of its pass. They all read the one Season
 * instance and hold next to no state of their own. SeasonDlg ties its RewardTrack to Season by
 * callbacks and builds the row anew when gifts change or the time is up. The popup openers fill in
 * a dialog's fields after Open has returned, and InitUI reads them later. Closing
 * SeasonRewardComplete leads back to SeasonDlg, with a flag that makes it point at the new column.
 */
#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/FillRow.h"
#include "engine/widgets/Slider.h"
#include "game/calendar/GiftTrack.h"
#include "game/calendar/LatePass.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/SeasonRewardInfo.h"
#include "game/core/rows/SeasonUnLockInfo.h"
#include "game/life/tasks/Ways.h"
#include "game/shop/passes/Season.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/ButtonArrow.h"
#include "game/ui/Countdown.h"
#include "game/ui/PayButton.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/RewardTrack.h"
#include "game/ui/Rewards.h"
#include "game/ui/UITipsManager.h"
#include "game/core/rows/SeasonRows.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/Texts.h"

static Season& Now() { return Season::Instance(); }
static std::string IconOf(const std::string& item) { return ItemRows::IconOf(item); }

namespace {
// The season's things in a row, each with what it gives.
class SeasonDlg : public BaseDialog {
public:
    void InitUI() override;
    void PanelInit() override;
    void ClickBuyBtn();
    void ClickShowBtn() { DialogManager::Open("SeasonHelpDlg"); }
    void ClickOverview() { DialogManager::Open("SeasonRewardDlg", "popup_tabs"); }
    void ClickQuanBtn() { DialogManager::Open("SeasonQuanDescDlg", "popup_tabs"); }
    void ClickFindBtn();

    bool isShowJiantou = false;  // at the column that has just opened

private:
    void Refresh();
    void ShowGold();
    void OfferPass();

    Ref<RewardTrack> m_track = Owner().GetDown<RewardTrack>(true);
    // Set by Refresh and handed to Season::Take, so that what is taken agrees with the number on
    // the screen, even if the count has grown since.
    int m_daily = 0;  // gifts that the golden row's first cell shows
};

// Something of the season has been made for the first time.
class SeasonRewardComplete : public BaseDialog {
public:
    void InitUI() override;
    void ClickCloseEvent();

    // Item id as text. The opener of kMade sets it once the dialog exists, so nothing may read it
    // before InitUI.
    std::string thing;
};

// A season is over.
class SeasonActivityEnd : public BaseDialog {
public:
    void InitUI() override;

    // Number of the season that is over, not of the running one; it picks the row that InitUI
    // shows.
    int stage = 0;
};

// Where the season's things come from, and those that the player has
class SeasonDescDlg : public BaseDialog {
public:
    void InitUI() override;
};

// The season at a glance, and how it leads on to where its things come from
class SeasonRewardDlg : public BaseDialog {
public:
    void InitUI() override;
    void ClickShowBtn() { DialogManager::Open("SeasonHelpDlg", "popup_tabs"); }
};

// What its things are for, shown with the first of them
class SeasonShowDlg : public BaseDialog {
public:
    void InitUI() override;
};

// Behind which cloud of the garden the next surprise waits
class SeasonShowPanel : public BaseDialog {
public:
    void ClickShowBtn() { DialogManager::Open("SeasonDescShow", "popup_tabs"); }
};

// What its pass gives. Whoever has the avatar from an earlier year gets something else.
class SeasonQuanDescDlg : public BaseDialog {
public:
    // The avatar line stays unless the player had the avatar before. HasRun is asked first because
    // seasonInfo is read only when there is a run.
    void InitUI() override { At<Object>("view/lines/avatar").SetActive(!Now().HasRun() || !Now().seasonInfo->hadAvatar); }
};

// Sells the season's pass: late in the season, and when it is over, for the gifts of what the player has made.
class SeasonBuyQuan : public BaseDialog {
public:
    void InitUI() override;
};

// The emblem of the season, or its gold, wherever it is shown
class SeasonEmblem : public Component {
public:
    // Chosen again at each showing, so an emblem follows a change of season. In stage 2 the gold
    // picture is "itemIcon/season_gold2". Without a row the picture stays as it was.
    void OnShow() override {
        if (Rec<SeasonRewardInfo> row = Now().Row())
            Owner().Get<Image>()->SetPicture(gold ? "itemIcon/season_gold" + ToText(row->stateId) : IconOf(row->icon));
    }

    bool gold = false;
};
}
COMPONENT(SeasonDlg, BaseDialog, ClickBuyBtn, ClickShowBtn, ClickOverview, ClickQuanBtn, ClickFindBtn);
COMPONENT(SeasonRewardComplete, BaseDialog, ClickCloseEvent);
COMPONENT(SeasonActivityEnd, BaseDialog);
SETTINGS(SeasonActivityEnd, stage);
COMPONENT(SeasonDescDlg, BaseDialog);
COMPONENT(SeasonRewardDlg, BaseDialog, ClickShowBtn);
COMPONENT(SeasonShowDlg, BaseDialog);
COMPONENT(SeasonShowPanel, BaseDialog, ClickShowBtn);
COMPONENT(SeasonQuanDescDlg, BaseDialog);
COMPONENT(SeasonBuyQuan, BaseDialog);
COMPONENT(SeasonEmblem, Component);
SETTINGS(SeasonEmblem, gold);

// Each season has a layout of its own: with stateId 3 the choice is "SeasonDlg3". Without a row
// the choice is an empty name.
static const bool s_opener = DialogManager::Add("OpenSeasonDlg", {
    .layout = "SeasonDlg1", .name = "SeasonDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .choose = [](const Value&) { return Now().Row() ? "SeasonDlg" + ToText(Now().Row()->stateId) : ""; }});
// A thing made is announced only while the season is open. A null result tells the queue that no
// dialog came of it.
static const bool s_made = PopupQueue::AddOpener(Season::kMade, [](const DlgInfo& info) -> Object* {
    auto dialog = Now().IsOpen() ? DialogManager::Open<SeasonRewardComplete>("SeasonRewardComplete", "quest_completed") : nullptr;
    if (!dialog)
        return nullptr;
    dialog->thing = ToText(info.data);
    return &dialog->Owner();
});
// The number of the ended season travels in info.data and is part of the layout's name, so 2 opens
// "SeasonEndDlg2". A number without a row opens nothing.
static const bool s_ended = PopupQueue::AddOpener(Season::kEnded, [](const DlgInfo& info) -> Object* {
    return SeasonRows::GetSeasonRewardList(info.data) ? DialogManager::Open("SeasonEndDlg" + ToText(info.data)) : nullptr;
});

// Gives the track its callbacks before the first Refresh fills it, since the cells ask Season for
// their state through them. Without a run there is nothing to show and the dialog closes at once.
void SeasonDlg::InitUI() {
    if (!Now().HasRun())
        return CloseAction();
    m_track->state = [](int column, bool paid) { return Now().StateOf(column, paid); };
    m_track->take = [this](int column, bool paid) {
        constexpr float kAboard = 0.9f;
        Now().Take(column, paid, m_daily);
        // The offer waits until the taken gift has had time to fly. OfferPass checks everything
        // again by then, as the dialog may be closing or another gift may be ready.
        After(&Owner(), kAboard, [this] { OfferPass(); });
    };
    m_track->unlock = [this] { ClickBuyBtn(); };
    m_track->explain = [](int column) {
        constexpr int kMakeIt = 1058;
        // Only a free cell that still waits for its thing gets the hint; for cells in other states
        // the tap explains nothing.
        if (Now().StateOf(column, false) == RewardCell::Waiting)
            UITipsManager::ShowTextTips(Texts::Of(kMakeIt), 2);
    };
    // At the end of the time Refresh runs once more, which hides the find button because the
    // season is no longer open.
    At<Countdown>("view/plate/time").Until(Clock::Now() + Now().LeftTime(), [this] { Refresh(); });
    GiftTrack::changed.Add(this, [this] { Refresh(); });
    Refresh();
    ShowGold();
}

void SeasonDlg::PanelInit() {
    // The flag is set from outside after Open has returned the dialog, so it is looked at here and
    // not in InitUI. With nothing made the list has no last entry, hence the second condition.
    if (isShowJiantou && Now().ThingsMade() > 0) {
        auto columns = Now().Columns();
        // The last entry of seasonRewardList counts as the newest thing. Its column's position in
        // Columns() is also its position in the track, as Refresh adds one step per column in the
        // same order.
        auto opened = std::ranges::find(columns, Now().seasonInfo->seasonRewardList.back(), &Season::Column::thing);
        After(&Owner(), 1, [this, column = int(opened - columns.begin())] { PointAtButton(m_track->ShownGift(column, false)); });
    }
    OfferPass();
}

// Who has made most of the season's things, and has taken what is free, hears once more what the pass would have given.
void SeasonDlg::OfferPass() {
    constexpr int kMany = 5;
    if (!Closing() && Now().IsOver() && !Now().HasPass() && Now().ThingsMade() >= kMany && !m_track->AnyReady() &&
        !DialogManager::IsOpen("SeasonVoucher"))
        DialogManager::Open("SeasonVoucher");
}

// Builds the whole track from Season's present state and can be called at any time. It also runs
// from the countdown and from GiftTrack::changed, when the run may have ended, hence the check at
// the top.
void SeasonDlg::Refresh() {
    if (!Now().HasRun())
        return;
    m_daily = Now().DailyShown();
    std::vector<TrackStep> steps;
    // The first column needs no thing and counts as reached from the start, so progress is never
    // below 1.
    int open = 1;
    for (const Season::Column& column : Now().Columns()) {
        bool made = Holds(Now().seasonInfo->seasonRewardList, column.thing);
        // The column without a thing shows the season's gold instead, in stage 2 the sprite
        // "season_gold2".
        steps.push_back({column.free, column.paid, "<sprite name=\"" + (column.thing.empty() ? "season_gold" + ToText(Now().seasonInfo->stage) : column.thing) + "\">"});
        // Holds the place of the last made column, not the number of things made. If the second
        // and the fourth column are made and the third is not, progress is 4.
        if (made)
            open = int(steps.size());
    }
    m_track->SetSteps(std::move(steps));
    m_track->SetProgress(float(open));
    At<Object>("view/btns/passBtn").SetActive(!Now().HasPass());
    At<Object>("view/btns/pass").SetActive(Now().HasPass());
    At<Object>("view/findBtn").SetActive(Now().IsOpen());
}

// Fills the bar towards the next cloud of the garden. With 30 gold and a needPoint of 120 the bar
// stands at 0.25 and reads "30/120". When no cloud is left the whole part is hidden, and the
// return keeps the missing row from being read.
void SeasonDlg::ShowGold() {
    Rec<SeasonUnLockInfo> cloud = SeasonRows::GetCurOpenSeason();
    At<Object>("view/cloud").SetActive(cloud != nullptr);
    if (!cloud)
        return;
    int gold = GameData::Instance().playInfo->seasonGold;
    At<Slider>("view/cloud/bar").SetValue(float(gold) / float(cloud->needPoint));
    At<Label>("view/cloud/bar/text").SetText(ToText(gold) + "/" + ToText(cloud->needPoint));
}

// Serves the button and the locked cells of the track alike. A nonzero LatePass::Words means the
// late offer, which has a layout of its own.
void SeasonDlg::ClickBuyBtn() {
    if (!Closing() && !Now().HasPass())
        DialogManager::Open(LatePass::Words(Now()) ? "SeasonVoucher" : "SeasonBuyQuan");
}

// The season's things come out of its chests, wait for a builder, or merge. Chests of other seasons can be traded for its gold.
static Ways WaysToThings() {
    const int stage = Now().seasonInfo->stage;
    const auto& things = Now().Row()->itemList;
    std::vector<Way> ways, others;
    // One pass sorts the chests into two lists, so that those of other seasons can go to the very
    // end while both keep their order by id.
    for (int chest = Season::kFirstChest; chest <= Season::kLastChest; ++chest)
        (Season::StageOfChest(chest) == stage ? ways : others).push_back(Way::Item(ToText(chest)));
    ways.push_back(Way::Aboard([=](const ItemInfo& item) { return Season::StageOfChest(ToInt(item.itemId)) == stage; }));
    ways.push_back(Way::SiteOf(things));
    // The capture by value copies the list of things, so the test still works after this function
    // has returned.
    ways.push_back(Way::ThreeThat([=](const ItemInfo& item) { return Holds(things, item.itemId); }));
    ways.insert(ways.end(), others.begin(), others.end());
    return ways;
}

// Without any of these the player hears where they come from.
void SeasonDlg::ClickFindBtn() {
    const Ways ways = WaysToThings();
    // The lead starts from the close callback, when the dialog no longer covers the board. The
    // callback holds its own copy of the ways, because the local one is gone by then.
    if (ways.Exist())
        CloseAction([ways] { ways.Lead(); });
    else
        ClickShowBtn();
}

// Everything shown is looked up by the item id in thing; an id without an item closes the dialog.
// The item's name and description are ids of texts kept as strings, hence ToInt.
void SeasonRewardComplete::InitUI() {
    Rec<ItemInfo> item = ItemRows::GetItemInfoById(thing);
    if (!item)
        return CloseAction();
    At<Image>("view/thing").SetPicture(IconOf(thing));
    At<Label>("view/name").SetText(Texts::Of(ToInt(item->itemName)));
    At<Label>("view/line").SetText(Texts::Of(ToInt(item->itemDes)));
    At<Label>("view/stamina/num").SetText("+" + ToText(Now().StaminaFor(thing)));
    Spin(Owner().Find("view/rays"), 24);
    ScaleTo(Owner().Find("view/thing"), 0.2f, 0.3f).From().SetEase(Ease::OutBack);
}

// The stamina is the player's already. Then they see the column that has opened, or all of them after the last such reward.
void SeasonRewardComplete::ClickCloseEvent() {
    // A second tap during closing would let the stamina fly again.
    if (Closing())
        return;
    Rewards::Fly({{ItemIds::kStamina, Now().StaminaFor(thing)}}, At<Object>("view/stamina").Position());
    CloseAction([] {
        // When several things were made at once, the next popup of this kind comes first and the
        // season opens only after the last. The season may also refuse to open, so its result is
        // checked before the flag is set.
        auto queue = Scene::Find<PopupQueue>();
        if (!queue || !queue->IsInDlgList(Season::kMade))
            if (Object* season = Now().Open())
                season->Get<SeasonDlg>()->isShowJiantou = true;
    });
}

void SeasonActivityEnd::InitUI() {
    constexpr int kIsOver = 938;
    Rec<SeasonRewardInfo> row = SeasonRows::GetSeasonRewardList(stage);
    // The season that ended is looked up by its own number, because Season::Row() speaks of the
    // current one.
    if (!row)
        return CloseAction();
    At<Image>("view/garden/icon").SetPicture(IconOf(row->icon));
    At<Label>("view/garden/over").SetText(Texts::Of(row->titleId) + Texts::Of(kIsOver));
}

void SeasonDescDlg::InitUI() {
    Rec<SeasonRewardInfo> row = Now().Row();
    if (!row)
        return CloseAction();
    At<Image>("view/chest").SetPicture(IconOf(row->boxId));
    FillRow(At<Object>("view/things"), row->itemList, [](Object& cell, const std::string& thing) {
        bool made = Holds(Now().seasonInfo->seasonRewardList, thing);
        // The cell wants an amount, so it gets 1, and the number is hidden because it means
        // nothing here.
        cell.Get<RewardCell>()->Show({ToInt(thing), 1}, made ? RewardCell::Taken : RewardCell::Waiting);
        cell.Find("num")->SetActive(false);
    });
}

// The same things as in SeasonDescDlg, but as plain pictures: made ones in full, the others at
// half alpha with their "wenhao" shown.
void SeasonRewardDlg::InitUI() {
    constexpr float kStillToMake = 0.5f;
    Rec<SeasonRewardInfo> row = Now().Row();
    if (!row)
        return CloseAction();
    At<Label>("view/caitiao/title").SetText(Texts::Of(row->titleId));
    At<Label>("view/desc").SetText(Texts::Of(row->descId));
    At<Image>("view/icon").SetPicture(IconOf(row->icon));
    // Nothing happens at the end of the time; the dialog stays open until the player closes it.
    At<Countdown>("view/time").Until(Clock::Now() + Now().LeftTime(), {});
    FillRow(At<Object>("view/things"), row->itemList, [](Object& cell, const std::string& thing) {
        const bool made = Holds(Now().seasonInfo->seasonRewardList, thing);
        cell.At<Image>("icon").SetPicture(IconOf(thing));
        cell.Find("icon")->SetAlpha(made ? 1 : kStillToMake);
        cell.Find("wenhao")->SetActive(!made);
    });
}

void SeasonShowDlg::InitUI() {
    Rec<SeasonRewardInfo> row = Now().Row();
    if (!row)
        return CloseAction();
    for (Object* cell : At<Object>("view/icons").Children())
        cell->At<Image>("icon").SetPicture(IconOf(row->itemList.front()));
}

// Everything hangs on late, which is 0 during the normal sale and otherwise the id of the text to
// show. It decides which gifts are listed, which text appears and how long the dialog stays valid.
void SeasonBuyQuan::InitUI() {
    const int late = LatePass::Words(Now());
    std::vector<ItemReawrdInfo> gifts;
    auto columns = Now().Columns();
    for (size_t i = 0; i < columns.size(); ++i)
        if (!late || i == 0 || Holds(Now().seasonInfo->seasonRewardList, columns[i].thing))
            gifts.insert(gifts.end(), columns[i].paid.begin(), columns[i].paid.end());
    if (gifts.empty())
        return CloseAction();
    Rewards::Show(&At<Object>("view/rewards"), gifts);
    // The gifts and the text were chosen for this value of late. If the sale turns from normal to
    // late while the dialog is open, they no longer fit, so it must not outlast the change.
    LastsWhile([late] { return Now().HasRun() && LatePass::Words(Now()) == late; });
    if (late) {
        At<Label>("view/desc").SetText(Texts::Of(late));
    } else {
        At<Object>("view/lines/avatar").SetActive(!Now().seasonInfo->hadAvatar);
        At<Countdown>("view/time").Until(Clock::Now() + Now().LeftTime());
    }
    At<PayButton>("view/buyBtn").Sell("4.99", "seasonPass", [this] { CloseAction(); });
}
