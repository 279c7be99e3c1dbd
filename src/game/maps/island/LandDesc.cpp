// What an island tells about itself: two pages on what to do there, its stars, its statue, its bombs. Whoever has read the
// first of these on a new island gets what was left of the last one, and sees where to begin.

#include <algorithm>

#include "engine/anim/Figure.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/Slider.h"
#include "game/core/EventManager.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/SpeakerInfo.h"
#include "game/core/rows/StoryRows.h"
#include "game/land/InSight.h"
#include "game/maps/island/IslandFinds.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandTasks.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaItemCreateCtl.h"
#include "game/maps/island/LandEnergy.h"
#include "game/ui/Countdown.h"
#include "game/ui/HelpPages.h"

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

// Text numbers end with the island's.
static std::string TextOf(int kind, const LandActivityInfo& island) {
    // Kind 104 on island 403 gives text 104403.
    return Texts::Of(kind * 1000 + island.activityId);
}

static std::string IconOf(int itemId) { return ItemRows::IconOf(ToText(itemId)); }

// An id of 0 hides the icon, so callers pass 0 for whatever an island doesn't have. A page without
// a child of that name is passed over.
static void ShowIcon(const Object& page, const char* name, int itemId) {
    if (auto icon = page.Find(name)) {
        icon->SetActive(itemId != 0);
        icon->Get<Image>()->SetPicture(IconOf(itemId));
    }
}

// Where it begins: two things in sight that can be felled, and the story of its statue.
static void ShowGuidArrFun() {
    // Pairs of an island's activityId and the number of its story; an island that isn't listed
    // here gets the arrows but no story.
    static constexpr std::pair<int, int> kStories[] = {{401, 2620}, {402, 4021}, {403, 4031}, {404, 4041},
                                                       {405, 4051}, {406, 4061}, {407, 4071}};
    auto island = Data().Island();
    auto board = Scene::Find<IsolaItemCreateCtl>();
    if (!island || !board)
        return;
    auto trees = board->GetItemListByKindType(ItemInfo::Felling);
    const InSight sight(board->Owner());
    // Filtered before counting, so the two arrows go to things on the screen, not to the first two
    // of the whole board. With fewer in sight there are fewer arrows.
    std::erase_if(trees, [&](const Object* tree) { return !sight.Shows(*tree); });
    for (size_t i = 0; i < std::min<size_t>(2, trees.size()); ++i)
        trees[i]->Send("ShowGuidArrowUI");
    auto* story = std::ranges::find(kStories, island->activityId, &std::pair<int, int>::first);
    // LandDialogs hears this event and opens the story.
    if (story != std::end(kStories))
        EventManager::dispatchEvent(EventType::OPENLANDACTIVITYSTORYEVENT, story->second);
}

static void HasRead() {
    constexpr int kHasRead = 2;
    IsolaStateInfo& info = *Data().isolaStateInfo;
    // Marked and saved before anything else opens, so WhatFollows returns nothing from now on and
    // the start isn't played twice.
    info.firstEnter = kHasRead;
    Data().SaveIsolaStateInfo();
    // Leftover stamina gets its dialog first. The guide is handed over as its closing callback, so
    // that arrows and story don't appear beneath it.
    if (info.extendTili > 0)
        LandEnergy::ShowExtendEnergy(ShowGuidArrFun);
    else
        ShowGuidArrFun();
}

// Nothing, for whoever reads it again
static std::function<void()> WhatFollows() {
    constexpr int kEntered = 1;
    // Asked when the dialog closes, not when it opens. Only the value 1 leads to HasRead, which
    // raises it to 2.
    return Data().isolaStateInfo->firstEnter == kEntered ? HasRead : std::function<void()>();
}

namespace {
// On the first page things are felled and merged, on the second people are helped.
class LandTypeCDesc : public HelpPages {
public:
    void InitUI() override;
    void GoOn();
    void ClickClose() { CloseAction(WhatFollows()); }
};

// The introduction for islands whose typindex lies below Costumes. Closing it leads on through
// WhatFollows just as with the two pages.
class LandStarDescDlg : public BaseDialog {
public:
    void InitUI() override;
    void CloseEvent() { CloseAction(WhatFollows()); }
};

// About the statue and the time left. It doesn't ask WhatFollows, so reading it doesn't count as
// the introduction.
class LandTypeBdesc : public BaseDialog {
public:
    void InitUI() override;
    void ClickGoBtnEvent() { ChangToScene(IsolaDataCtl::SceneOf(*Data().Island())); }
};
}
COMPONENT(LandTypeCDesc, HelpPages, GoOn, ClickClose);
COMPONENT(LandStarDescDlg, BaseDialog, CloseEvent);
COMPONENT(LandTypeBdesc, BaseDialog, ClickGoBtnEvent);

// Both openers below choose through this, so asking for "LandTypeCDesc", as the guides do, brings
// up LandStarDescDlg on an island with stars.
static std::string Introduction(const Value&) {
    auto island = Data().Island();
    return !island ? "" : island->typindex >= LandActivityInfo::Costumes ? "LandTypeCDesc" : "LandStarDescDlg";
}

static const bool s_openers =
    DialogManager::Add("OpenLandDesc", {.again = DialogManager::Again::Nothing, .choose = Introduction}) &&
    DialogManager::Add("LandTypeCDesc", {.again = DialogManager::Again::Nothing, .choose = Introduction});

// The first chain of its book, from the smallest on
static std::vector<int> FirstChain(int island) {
    // Takes the rows that share the type of the book's first row, in the book's order. An empty
    // book never reaches front(), because the loop doesn't run.
    std::vector<int> chain;
    auto book = IslandFinds::GetTuJianList(island);
    for (const auto& row : book)
        if (row->type == book.front()->type)
            chain.push_back(ToInt(row->itemId));
    // Callers read the first three entries unchecked. A chain of two becomes {a, b, 0}, and
    // ShowIcon hides the 0.
    chain.resize(std::max<size_t>(3, chain.size()));
    return chain;
}

// What gives the first thing of a chain
static int FirstTree(int itemId) {
    auto item = ItemRows::GetItemInfoById(ToText(itemId));
    // From "12;15" this takes 12. An unknown item gives 0 and so no icon.
    return item ? ToInt(EntryAt(Split(item->dorpparent, ';'), 0)) : 0;
}

void LandTypeCDesc::InitUI() {
    auto island = Data().Island();
    if (!island)
        return CloseAction();
    HelpPages::InitUI();
    At<Label>("view/caitiao/title").SetText(TextOf(104, *island));
    // Island 403 has speaker 4031. If there is none, the figure is left untouched.
    if (auto speaker = StoryRows::GetSpeaker(island->activityId * 10 + 1))
        At<Figure>("view/teller").SetData(speaker->figure);
    const Object& pages = At<Object>("view/pages/list/content");
    std::vector<int> chain = FirstChain(island->activityId);
    auto config = IslandRows::GetLandActivityConfig(island->activityId);
    // The first page tells one merge: the tree gives chain[0], three of those stand beside one
    // chain[1]. The second page has the two people wish for chain[2].
    ShowIcon(*pages.ChildAt(0), "tree", FirstTree(chain[0]));
    for (const char* name : {"small1", "small2", "small3"})
        ShowIcon(*pages.ChildAt(0), name, chain[0]);
    ShowIcon(*pages.ChildAt(0), "large", chain[1]);
    ShowIcon(*pages.ChildAt(1), "wish", chain[2]);
    ShowIcon(*pages.ChildAt(1), "person1", config ? config->npc1id : 0);
    ShowIcon(*pages.ChildAt(1), "person2", config ? config->npc2id : 0);
    // Wide islands have no named traders, so both names are emptied there.
    for (int trader : {1, 2})
        pages.ChildAt(1)->At<Label>("name" + ToText(trader)).SetText(
            island->typindex == LandActivityInfo::Wide ? "" : IslandTasks::NameOf(trader));
    // Only wide islands replace the texts of the pages: kind 113 for the first and 114 for the
    // second, on island 405 numbers 113405 and 114405.
    if (island->typindex == LandActivityInfo::Wide)
        for (int page : {0, 1})
            pages.ChildAt(page)->At<Label>("text").SetText(TextOf(113 + page, *island));
}

void LandTypeCDesc::GoOn() {
    // Pages count from 0: of two, seen = 0 still turns the page, while seen = 1 closes. It closes
    // through ClickClose, so reading to the end also leads to what follows.
    if (m_pages->seen + 1 < m_pages->toatalPage)
        HelpPages::GoOn();
    else
        ClickClose();
}

void LandStarDescDlg::InitUI() {
    auto island = Data().Island();
    if (!island)
        return CloseAction();
    At<Label>("view/caitiao/title").SetText(TextOf(104, *island));
    At<Label>("view/desc").SetText(Texts::WithSprites(103000 + island->activityId, IsolaItemCreateCtl::star));
    // The same chain as on the two pages, here as three icons in a row; FirstChain's padding makes
    // the fixed three safe to read.
    std::vector<int> chain = FirstChain(island->activityId);
    for (int i = 0; i < 3; ++i)
        ShowIcon(At<Object>("view"), ("item" + ToText(i + 1)).c_str(), chain[size_t(i)]);
}

void LandTypeBdesc::InitUI() {
    auto island = Data().Island();
    // Covers both cases at once: without an island there is no config either, and the dialog
    // closes before anything reads them.
    auto config = island ? IslandRows::GetLandActivityConfig(island->activityId) : nullptr;
    if (!config)
        return CloseAction();
    bool isThere = IsolaDataCtl::IsThere();
    At<Label>("view/caitiao/title").SetText(TextOf(106, *island));
    ShowIcon(At<Object>("view"), "part", config->needId);
    ShowIcon(At<Object>("view"), "statue", config->rewardId);
    // The cast comes before the division; with whole numbers the bar would stay at 0 until the
    // last part is found.
    At<Slider>("view/bar").SetValue(float(island->headPieceNum) / LandActivityInfo::kStatueParts);
    At<Label>("view/bar/text").SetText(ToText(island->headPieceNum) + "/" + ToText(LandActivityInfo::kStatueParts));
    At<Countdown>("view/time").Until(island->openTime + island->gameTime);
    // Exactly one button shows: whoever is on the island already can only confirm, others can
    // travel there.
    At<Object>("view/okBtn").SetActive(isThere);
    At<Object>("view/goBtn").SetActive(!isThere);
}
