#include "game/land/GuideDlg.h"

#include <algorithm>
#include <map>

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Button.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/ItemPanel.h"
#include "game/core/BuildModel.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/net/AdManager.h"
#include "game/story/Stories.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/SideButtons.h"

COMPONENT(GuideDlg, Component, HideHandGuide, MosueUpFun, PlaySevenStep, ClickNext, ClickNextBtn, onClickedResumeBtn, TapDark);

using enum GuideDlg::Lesson;

// What the player does in a step: carries an item from one cell to another, taps one, or listens.
struct GuideStep {
    int guidId, guidStep;
    const char* itemId;
    Cell start, end;
    int textId;
    std::vector<Cell> others = {};  // where the item may lie as well
    int buttonId = 0;               // a talk's button and what it does
    const char* click = "";
    int titleId = 0, moreId = 0;  // above the text, and what it goes on with

    bool IsTalk() const { return buttonId != 0; }
    // Where it is said: the paper grows upwards, and has a title above it and a button beside it.
    static constexpr float kFoot = 70;  // so far below the box's middle
    Vec2 Paper() const { return {430, moreId ? 220.f : 150.f}; }
    Rect Speech(Vec2 box) const {
        constexpr float kTitle = 27, kButton = 156;
        return {box.x - Paper().x / 2, box.y - kFoot, Paper().x + (IsTalk() ? kButton : 0), Paper().y + (titleId ? kTitle : 0)};
    }
};
constexpr Cell kSite{-2, 6};  // for the red worker
static const std::vector<GuideStep> kSteps{
    {FirstMerges, 0, "60", {-3, -1}, {-2, -2}, 880},
    {FirstMerges, 1, "70", {-2, -2}, {-3, -3}, 890, {{-1, -2}}},
    {FirstMerges, 2, "80", {-3, -3}, {-1, -3}, 91101, {{-2, -3}, {-2, -2}}, 0, "", 900, 910},
    {FiveIntoTwo, 0, "320", {-7, -10}, {-6, -10}, 361, {}, 0, "", 363},
    {FiveIntoTwo, 1, "", {-6, -10}, {-6, -10}, 365, {}, 369, "ClickNext", 362},
    {Wildcard, 0, "2100", {-7, 0}, {-6, -1}, 366},
    {Wildcard, 1, ItemIds::wildcard, {-6, -1}, {-6, 0}, 367, {{-5, -1}, {-5, 0}}},
    {RedWorkers, 0, ItemIds::redWorker, {-2, 7}, {-2, 7}, 1401},
    {RedWorkers, 1, "", {-2, 7}, {-2, 7}, 1402, {}, 1403, "ClickNextBtn"},
    {RedWorkers, 2, ItemIds::redWorker, {-2, 7}, kSite, 1404},
};
static const std::map<int, int> kLessonOfLand{{4, FiveIntoTwo}, {6, Wildcard}, {9, RedWorkers}};
constexpr int kStoryAfterFive = 110;
constexpr double kOutOfReach = 1;  // seconds
constexpr float kPatience = 3;     // until the hand shows the way again

bool GuideDlg::IsLesson(int guidId) {
    return std::any_of(kSteps.begin(), kSteps.end(), [=](const GuideStep& step) { return step.guidId == guidId; });
}

static const bool s_listening = GameCameraCtl::lessonRuns.Add([] {
    return Scene::Name() == "MainScene" && GuideDlg::IsLesson(GameData::Instance().guidId);
});

static const GuideStep* Current() {
    const GameData& game = GameData::Instance();
    auto step = std::find_if(kSteps.begin(), kSteps.end(), [&](const GuideStep& step) {
        return step.guidId == game.guidId && step.guidStep == game.guidStep;
    });
    return step == kSteps.end() ? nullptr : &*step;
}

// Opening

static Object* OpenOverlay() {
    auto canvas = Scene::Find("Canvas");
    if (!canvas || canvas->Find("guideDlg"))
        return nullptr;
    Object* overlay = Layouts::Create("GuideDlg", canvas);
    overlay->SetName("guideDlg");
    // What is open already, such as the offer of an update, stays above it.
    const auto& parts = canvas->Children();
    auto open = std::ranges::find_if(parts, [](Object* part) { return part->Get<BaseDialog>(); });
    if (open != parts.end())
        overlay->SetSiblingIndex(int(open - parts.begin()));
    return overlay;
}

void GuideDlg::Open() {
    GameData& game = GameData::Instance();
    if (game.guidId == FirstMerges)
        OpenOverlay();
    else if (IsLesson(game.guidId))
        Store::SetInt("GuideId", ++game.guidId);
}

Sought<Object> GuideDlg::Shown() { return Scene::Find("Canvas/guideDlg"); }

bool GuideDlg::HasLesson(int mapType) { return kLessonOfLand.contains(mapType); }

Object* GuideDlg::OpenFor(int mapType) {
    GameData::Instance().guidId = kLessonOfLand.at(mapType);
    GameData::Instance().guidStep = 0;
    return OpenOverlay();
}

bool GuideDlg::MayTouch(const std::string& itemId) {
    const GuideStep* step = Current();
    return !step || step->guidId == RedWorkers || step->IsTalk() || step->itemId == itemId;
}

bool GuideDlg::AsksToTap(const std::string& itemId) {
    const GuideStep* step = Current();
    return step && step->itemId == itemId && step->start == step->end;
}

// Who does it before being told knows what leads there.
void GuideDlg::StepDone(int guidId, int guidStep) {
    GameData& game = GameData::Instance();
    if (game.guidId != guidId || game.guidStep > guidStep)
        return;
    game.guidStep = guidStep + 1;
    if (auto overlay = Shown())
        overlay->Send("PlaySevenStep");
}

void GuideDlg::OnFirstFrame() {
    m_zoom = View::Main()->Owner().Get<GameCameraCtl>()->Camersize();
    m_place = Start(ShowPlace());
}

// The camera goes there first; meanwhile nothing can be touched.
Task GuideDlg::ShowPlace() {
    co_await Until([] { return ItemCreateManager::Instance()->Count() > 0; });
    m_aimed = Current();
    ItemPanel::CloseAny();  // it could lie over what is to be touched, and would call the map back to itself
    if (m_aimed)
        View::Main()->Owner().Send("MoveWithNoCtl", Grid::Centre(m_aimed->end));
    co_await Seconds(0.9f);
    FadeTo(&Owner(), 1, 0.3f);
    PlayBuyStep();
}

// Steps

static Object* ItemAt(Cell cell) { return ItemCreateManager::Instance()->GetItemByLoacl(cell); }
static const std::string& IdOf(Object* item) { return item->Get<BaseMoveCtl>()->Tile()->itemId; }

static Object* ItemOf(const GuideStep& step) {
    std::vector<Cell> cells = step.others;
    cells.insert(cells.begin(), step.start);
    for (Cell cell : cells)
        if (Object* item = ItemAt(cell); item && IdOf(item) == step.itemId)
            return item;
    return nullptr;
}

// The first lesson may have been broken off between a merge and the next step: what is done is passed over. The others
// end where something is missing.
void GuideDlg::PlayBuyStep() {
    GameData& game = GameData::Instance();
    while (const GuideStep* step = Current()) {
        if (ShowStep(*step))
            return;
        if (game.guidId != FirstMerges)
            break;
        ++game.guidStep;
    }
    CloseView();
}

bool GuideDlg::ShowStep(const GuideStep& step) {
    if (step.guidId == FiveIntoTwo && !Store::Has(fiveGiveTwo))
        Store::SetInt(fiveGiveTwo, Told);
    StopHand();
    m_reached = Clock::Time();
    if (step.guidId == RedWorkers && !BuildModel::Instance().GetBuildinfoByLocalPos(kSite.Key()))
        return false;
    m_dark->throughHole = !step.IsTalk();
    if (step.IsTalk())
        ShowAround(step.start);
    else if (!ShowMove(step))
        return false;
    if (m_aimed != &step && step.Speech(Owner().Find("box")->LocalPosition().XY()).Touches(m_dark->Shown())) {
        StopHand();
        m_place = Start(ShowPlace());
        return true;
    }
    ShowBox(step);
    if (step.guidId == FirstMerges && step.guidStep > 0)
        AdManager::Report("guide_finish_node", {{"guide_step" + ToText(step.guidStep), ToText(step.guidStep)}});
    return true;
}

// So many lie together for it. Where a land has just opened, a quick finger may have moved one of them.
static size_t Needed(const GuideStep& step) { return step.guidId == RedWorkers ? 1 : step.guidId == FiveIntoTwo ? 5 : 3; }

bool GuideDlg::ShowMove(const GuideStep& step) {
    Object *start = ItemOf(step), *end = ItemAt(step.end);
    if (!start || !end)
        return false;
    m_start = start->Position();
    m_end = end->Position();
    const auto likes = start->Get<BaseMoveCtl>()->MergesWith(step.end);
    if (likes.size() + 1 < Needed(step))
        return false;
    std::vector<Vec3> places{m_start, m_end};
    for (const BaseMoveCtl* like : likes)
        places.push_back(like->Owner().Position());
    m_dark->ShowAround(std::move(places));
    bool carries = start != end;
    showIcon->At<Image>("item").SetPicture(carries ? ItemRows::IconOf(step.itemId) : "");
    m_IenumerHander = Start(ShowHandGuide());
    return true;
}

// What is talked about, with the panel that hangs over it.
void GuideDlg::ShowAround(Cell cell) {
    std::vector<Vec3> places{Grid::Centre(cell + Cell{-1, 1}), Grid::Centre(cell + Cell{1, -1})};
    if (Object* item = ItemAt(cell))
        for (auto* panel : item->AllDown<ItemPanel>())
            places.push_back(panel->Owner().Position());
    m_dark->ShowAround(std::move(places));
}

bool GuideDlg::IsInSight(const GuideStep& step) const {
    const Rect shown = View::ShownNow();
    return step.IsTalk() || (ItemOf(step) && ItemAt(step.end) && shown.Holds(m_start.XY()) && shown.Holds(m_end.XY()));
}

void GuideDlg::OnUpdate() {
    const GuideStep* step = Current();
    if (!step || m_place.Running() || m_next.Running() || IsInSight(*step))
        m_reached = Clock::Time();
    else if (Clock::Time() - m_reached > kOutOfReach)
        m_place = Start(ShowPlace());
}

void GuideDlg::ShowBox(const GuideStep& step) {
    constexpr Vec2 kRim{50, 54};
    constexpr float kGrows = 0.2f;
    const Vec2 size = step.Paper();
    auto paper = Owner().Find("box/paper"), title = Owner().Find("box/title");
    SizeTo(paper, size, kGrows).SetEase(Ease::OutSine);
    MoveLocalY(paper, size.y / 2 - GuideStep::kFoot, kGrows).SetEase(Ease::OutSine);
    for (const auto& words : {paper->Find("text"), title}) {
        words->SetAlpha(0);
        FadeTo(words, 1, kGrows).SetDelay(kGrows / 2);  // when there is room for them
    }
    paper->Find("text")->SetSize(size - kRim);
    paper->At<Label>("text").SetText(Texts::WithSprites(step.textId) + (step.moreId ? "\n" + Texts::Of(step.moreId) : ""));
    title->SetActive(step.titleId != 0);
    title->SetLocalPosition({0, size.y - GuideStep::kFoot + 6});
    if (step.titleId)
        title->At<Label>("text").SetText(Texts::Of(step.titleId));
    auto next = Owner().Find("box/next");
    next->SetActive(step.IsTalk());
    if (step.IsTalk()) {
        next->Get<Button>()->click = step.click;
        next->At<Label>("row/text").SetText(Texts::Of(step.buttonId));
    }
    Owner().Find("resumeBtn")->SetActive(step.guidId == FirstMerges);
    PunchScale(Owner().Find("box"), 0.06f, 0.3f);
    auto fairy = Owner().Find("fairy")->Get<Figure>();
    fairy->Play(0, "talk", false);
    fairy->OnClipEnd(this, [fairy](const std::string&) { fairy->Play(0, "stand2", true); });
    Sounds::Play("quest_hint");
}

// It presses, carries a picture of the item over, and lets go.
Task GuideDlg::ShowHandGuide() {
    while (true) {
        showIcon->SetActive(true);
        showIcon->SetPosition(m_start);
        showIcon->SetAlpha(1);
        showIcon->SetLocalScale(1.3f);
        ScaleTo(showIcon, 1, 0.25f);
        ::MoveTo(showIcon, m_end, 1).SetDelay(0.25f).OnEnd([hand = showIcon] { FadeTo(hand, 0, 0.5f); });
        co_await Seconds(2.25f);
    }
}

void GuideDlg::StopHand() {
    m_DelayShow.Stop();
    m_IenumerHander.Stop();
    Tweens::Kill(showIcon);
    showIcon->SetActive(false);
}

// Where nothing merges nobody tells how it went: the step begins again by itself, unless its site has been finished.
void GuideDlg::HideHandGuide() {
    bool pointed = m_IenumerHander.Running();
    StopHand();
    if (pointed && GameData::Instance().guidId == RedWorkers)
        m_DelayShow = Start(DelayShowStep());
}

void GuideDlg::MosueUpFun(bool merged) {
    if (m_next.Running())
        return;
    if (merged)
        m_next = Start(DelayShowNext());
    else if (!m_DelayShow.Running())
        m_DelayShow = Start(DelayShowHand());
}

// Another finger may still carry what it shows. One that only lies there holds nothing up.
Task GuideDlg::DelayShowHand() {
    for (double free = Clock::Time(); Clock::Time() - free < kPatience; co_await NextFrame())
        if (!GameCameraCtl::canmove())
            free = Clock::Time();
    if (!m_IenumerHander.Running())
        m_IenumerHander = Start(ShowHandGuide());
}

Task GuideDlg::DelayShowStep() {
    co_await Seconds(kPatience);
    PlayBuyStep();
}

Task GuideDlg::DelayShowNext() {
    co_await Seconds(1);
    Store::SetInt("GuideStep", ++GameData::Instance().guidStep);
    PlayBuyStep();
}

// Buttons

// The player has had enough of it: what is to be merged does so by itself.
void GuideDlg::TapDark() {
    const GuideStep* step = Current();
    if (m_place.Running() || m_next.Running())
        return;
    if (!step)
        return CloseView();
    if (step->IsTalk())
        return At<Button>("box/next").Click();
    StopHand();
    if (Object* item = step->guidId == RedWorkers ? nullptr : ItemOf(*step))
        item->Get<BaseMoveCtl>()->CarryTo(step->end);
    if (!m_next.Running())  // nothing has merged
        CloseView();
}

void GuideDlg::ClickNext() {
    Stories::Play(kStoryAfterFive);
    CloseView();
}

void GuideDlg::ClickNextBtn() {
    ++GameData::Instance().guidStep;
    PlayBuyStep();
}

void GuideDlg::onClickedResumeBtn() { DialogManager::Call("OpenAccount"); }

// The lesson about the first order goes on where a land's has interrupted it.
static int NextLesson(int current) {
    constexpr int kOrderBegins = 5, kOrderEnds = 8;
    int saved = Store::Int("GuideId");
    return saved >= kOrderBegins && saved <= kOrderEnds ? saved : current + 1;
}

void GuideDlg::CloseView() {
    constexpr float kWithinReach = 4.6f;  // of a thumb
    constexpr float kFade = 0.18f;
    GameData& game = GameData::Instance();
    if (game.guidId == FirstMerges)
        m_zoom = std::min(m_zoom, kWithinReach);
    game.guidStep = 0;
    Store::SetInt("GuideStep", 0);
    game.guidId = NextLesson(game.guidId);
    Store::SetInt("GuideId", game.guidId);
    SideButtons::Update();
    Drawing::GoOver(kFade);
    View::Main()->Owner().Send("SetCamersize", m_zoom);
    Owner().Destroy();
}
