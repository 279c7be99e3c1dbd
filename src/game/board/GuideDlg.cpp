/*
 * Leads the player through three merges by cutting a hole around the items concerned and letting a
 * hand show the move. PlayBuyStep sets up the step that GameData names, or closes the dialog when
 * there is none or too few items are left. MosueUpFun waits a little after a finger is lifted,
 * goes one step on if something was merged, and calls PlayBuyStep again. Progress is kept in
 * GameData and written to the Store at each change.
 */
#include "game/board/GuideDlg.h"

#include <algorithm>
#include <array>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Label.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/ItemCreateManager.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"

COMPONENT(GuideDlg, Component, HideHandGuide, MosueUpFun);

struct Step {
    const char* itemId;
    int textId;
    Cell start, end;
};
static const std::array<Step, 3> kSteps{{{"60", 880, {-3, -1}, {-2, -2}},
                                         {"70", 890, {-2, -2}, {-3, -3}},
                                         {"80", 91101, {-3, -3}, {-1, -3}}}};

static const Step* Current() {
    const GameData& game = GameData::Instance();
    // Null as soon as the guide's id is no longer 0 or the step lies outside 0 to 2, which tells
    // PlayBuyStep to close.
    bool running = game.guidId == 0 && game.guidStep >= 0 && game.guidStep < int(kSteps.size());
    return running ? &kSteps[size_t(game.guidStep)] : nullptr;
}

void GuideDlg::Open() {
    Object* canvas = Scene::Find("Canvas");
    if (canvas && GameData::Instance().guidId == 0 && !canvas->Find("guideDlg"))
        Layouts::Create("GuideDlg", canvas)->SetName("guideDlg");
}

static std::vector<Object*> ItemsOf(const std::string& itemId) {
    std::vector<Object*> items;
    for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic)
        if (tile->itemId == itemId)
            if (Object* item = ItemCreateManager::Instance()->GetItemByLocal(key))
                items.push_back(item);
    return items;
}

static Cell CellOf(Object* item) { return Cell::Of(item->Get<BaseMoveCtl>()->Tile()->localPos); }

// The move that merges: the third onto one of two neighbours, or any two until there are neighbours.
static std::pair<Object*, Object*> Move(const Step& step, const std::vector<Object*>& items) {
    auto at = [&](Cell cell) {
        auto item = std::find_if(items.begin(), items.end(), [&](Object* item) { return CellOf(item) == cell; });
        return item == items.end() ? nullptr : *item;
    };
    if (at(step.start) && at(step.end))
        return {at(step.start), at(step.end)};
    // Looking to one side and upwards is enough, as each pair is then met from one of its ends.
    // With items on (0, 0), (1, 0) and (5, 5), the first two are neighbours, and the hand goes
    // from (5, 5) to (0, 0).
    for (Object* end : items)
        for (Cell way : {Cell{1, 0}, Cell{0, 1}})
            if (Object* neighbour = at(CellOf(end) + way))
                for (Object* start : items)
                    if (start != end && start != neighbour)
                        return {start, end};
    // Needs two items; PlayBuyStep has made sure of three.
    return {items[0], items[1]};
}

void GuideDlg::PlayBuyStep() {
    const Step* step = Current();
    auto items = step ? ItemsOf(step->itemId) : std::vector<Object*>();
    if (items.size() < 3)
        return CloseView();
    auto [start, end] = Move(*step, items);
    m_start = start->Position();
    m_end = end->Position();
    ShowHole(step->itemId);
    Owner().Find("box/text")->Get<Label>()->SetText(CommonUtils::WithSprites(step->textId));
    // A hand that is already running isn't started again: it reads m_start and m_end anew in each
    // round and so takes up the new move.
    if (!m_IenumerHander.Running())
        m_IenumerHander = Start(ShowHandGuide());
}

// Around all items of the step.
void GuideDlg::ShowHole(const std::string& itemId) {
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (Object* item : ItemsOf(itemId)) {
        Vec2 place = m_veil->Owner().ToLocal(item->Position());
        low = {std::min(low.x, place.x), std::min(low.y, place.y)};
        high = {std::max(high.x, place.x), std::max(high.y, place.y)};
    }
    constexpr float kAround = 110;
    // Places are the middles of items, so room is added on both sides: items at 0 and 200 give a
    // width of 200 + 220 = 420 around 100.
    Vec2 size = high - low + Vec2(2 * kAround, 2 * kAround);
    m_veil->SetHole(Veil::Hole{Veil::Shape::Circle, (low + high) * 0.5f, size});
}

Task GuideDlg::ShowHandGuide() {
    while (true) {
        showIcon->SetActive(true);
        showIcon->SetPosition(m_start);
        // The last round has faded the hand out.
        showIcon->SetAlpha(1);
        ::MoveTo(showIcon, m_end, 1).OnEnd([hand = showIcon] { FadeTo(hand, 0, 0.5f); });
        co_await Seconds(2);
    }
}

void GuideDlg::HideHandGuide() {
    m_DelayShow.Stop();
    // The task is stopped before the tweens are killed, so that it can't start another. Stopping
    // m_DelayShow also drops a step that is still waiting.
    m_IenumerHander.Stop();
    Tweens::Kill(showIcon);
    showIcon->SetActive(false);
}

void GuideDlg::MosueUpFun(bool merged) {
    // While one wait is running, further lifts are ignored, so a step is counted once.
    if (m_DelayShow.Running())
        return;
    // The values are handed over as parameters, which live on in the coroutine. Captures would be
    // lost with the lambda, which is gone before the wait ends.
    m_DelayShow = Start([](GuideDlg* self, bool merged) -> Task {
        co_await Seconds(merged ? 1 : 3);
        GameData& game = GameData::Instance();
        if (merged) {
            // After the last step this becomes 3, Current finds nothing, and PlayBuyStep closes
            // the dialog.
            ++game.guidStep;
            Store::SetInt("GuideStep", game.guidStep);
        }
        self->PlayBuyStep();
    }(this, merged));
}

void GuideDlg::CloseView() {
    GameData& game = GameData::Instance();
    game.guidStep = 0;
    // With the id raised, Open doesn't make the dialog again.
    ++game.guidId;
    Store::SetInt("GuideStep", 0);
    Store::SetInt("GuideId", game.guidId);
    Owner().Destroy();
}
