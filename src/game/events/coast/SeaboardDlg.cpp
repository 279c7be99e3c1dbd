/*
 * Shows the coast of the current run with its gift track, and the help pages that go with it. The
 * opener picks a layout by coast, InitUI prepares how the gift stands are dressed, and Refresh
 * redraws the scene, the buttons and the stamina text from the event's state. Nothing about the
 * run is kept here: clicks ask the event again whether it is open before they act.
 */
#include <algorithm>

#include "engine/assets/Layouts.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/calendar/TrackDlg.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/coast/SeaboardBookPanel.h"
#include "game/events/coast/SeaboardEvent.h"
#include "game/events/coast/SeaboardGround.h"
#include "game/events/coast/SeaboardPreview.h"
#include "game/ui/ActButton.h"
#include "game/ui/Guide.h"
#include "game/ui/HelpPages.h"

namespace {
// The coast that is being built, with a gift for each part.
class SeaboardDlg : public TrackDlg {
public:
    void InitUI() override;
    void PanelInit() override;
    void ClickFdjEvent();
    void ClickLetsGoEvent();
    void ClickHelpEvent() { DialogManager::Open("SeaboardDescDlg"); }
    void ClickHandBook() { DialogManager::Open("SeaboardAtlas"); }

protected:
    void Refresh() override;

private:
    Ref<SeaboardView> m_coast = Owner().GetDown<SeaboardView>(true);
    Ref<SeaboardGround> m_ground = Owner().GetDown<SeaboardGround>(true);
};

// With the things of this coast
class SeaboardHelp : public HelpPages {
public:
    void InitUI() override;
};

SeaboardEvent& Coast() { return SeaboardEvent::Instance(); }
}
COMPONENT(SeaboardDlg, TrackDlg, ClickFdjEvent, ClickLetsGoEvent, ClickHelpEvent, ClickHandBook);
COMPONENT(SeaboardHelp, HelpPages);

// Each coast has a layout of its own.
static std::string LayoutOf(const Value&) {
    // The coast kOnce uses the plain name; others add their id, so 1002 opens "SeaboardDlg1002". A
    // new coast needs a layout named that way.
    int coast = Coast().Run().seaboardid;
    return coast == SeaboardEvent::kOnce ? "SeaboardDlg" : "SeaboardDlg" + ToText(coast);
}
static const bool s_opener = DialogManager::Add("OpenSeaboardDlg", {.layout = "SeaboardDlg", .name = "SeaboardDlg",
    .again = DialogManager::Again::Nothing, .sound = "popup_tabs", .choose = LayoutOf});

// A sign stands where the coast's first stretch ends.
void SeaboardDlg::InitUI() {
    if (Coast().HasRun()) {
        const auto parts = SeaboardEvent::GetSeaboardActivityParts(Coast().Run().seaboardid);
        // Counts the basis parts; steps count from 0, so with eight of them the sign belongs to
        // step 7. The function is set before the base InitUI, to be there for whatever stands that
        // dresses.
        const auto first = std::ranges::count(parts, SeaboardRewardInfo::Basis, [](const auto& part) { return part->type; });
        m_gifts->dress = [last = int(first) - 1](int step, Object& stand) {
            Object* sign = stand.Find("line").Get();
            if (step == last && !sign)
                sign = Layouts::Create("SeaboardNewLine", &stand);
            // A stand that already has a sign gets it shown or hidden according to its present
            // step, so one sign can't stay visible at a wrong place.
            if (sign)
                sign->SetActive(step == last);
        };
    }
    TrackDlg::InitUI();
}

void SeaboardDlg::PanelInit() {
    if (Coast().IsOpen())
        Coast().FirstSteps().Begin();
}

void SeaboardDlg::Refresh() {
    constexpr int kStart = 313, kHowMuch = 8117;
    // Without a run there is no coast to draw, and the scene keeps what it had.
    if (!Coast().HasRun())
        return;
    TrackDlg::Refresh();
    m_coast->Show(Coast().Points(), true);
    m_ground->Show(*m_coast, Coast().Points());
    // False both when the time is up and when all parts stand; either way the label says finished
    // and the buttons for going on disappear.
    bool goesOn = Coast().IsOpen() && !Coast().ActivitySeaboardAllPart();
    At<Label>("view/act/text").SetText(Texts::Of(goesOn ? kStart : Texts::finished));
    At<Image>("view/act").SetPicture(goesOn ? "skin/act_green" : "skin/act_blue");
    At<Object>("view/fdjbtn").SetActive(goesOn);
    At<Object>("view/task").SetActive(goesOn && Coast().NeedsStamina());
    At<Object>("view/tujian/redPoint").SetActive(SeaboardBookPanel::GiftWaits());
    At<Label>("view/task/text").SetText(Replace(Texts::Of(kHowMuch), "|param1|", ToText(Coast().NeededTiLi())));
}

void SeaboardDlg::ClickFdjEvent() {
    constexpr int kAllSights = 4;
    // The coast's id is copied into the callback, so the preview doesn't depend on what the run
    // has become by the time it opens.
    if (Coast().IsOpen())
        CloseAction([coast = Coast().Run().seaboardid] { SeaboardPreview::Open("SeaboardPreviewDlg", coast, kAllSights); });
}

void SeaboardDlg::ClickLetsGoEvent() {
    if (Coast().IsOpen() && !Coast().ActivitySeaboardAllPart())
        Coast().FindMine();
    // Closes in either case; only the search for the heap depends on there being something left to
    // build.
    CloseAction();
}

void SeaboardHelp::InitUI() {
    constexpr int kThings = 4;
    HelpPages::InitUI();
    auto parts = SeaboardEvent::GetSeaboardActivityParts(Coast().Run().seaboardid);
    if (parts.empty())
        return;
    auto pages = m_pages->Owner().Find("list/content");
    auto show = [](Object* picture, const std::string& item) { picture->Get<Image>()->SetPicture(ItemRows::IconOf(item)); };
    show(pages->ChildAt(0)->Find("heap"), Coast().GetMineId());
    // Counts up to the item that the first part needs: if that were 105, the four pictures would
    // be 102, 103, 104 and 105. This relies on the ids of a line following one another.
    for (int thing = 1; thing <= kThings; ++thing)
        show(pages->ChildAt(1)->Find("thing" + ToText(thing)), ToText(parts.front()->needitemid - kThings + thing));
}
