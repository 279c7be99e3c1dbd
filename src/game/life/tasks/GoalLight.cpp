#include "game/life/tasks/GoalLight.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/draw/Image.h"
#include "engine/world/Grid.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/MergeRule.h"
#include "game/board/ThreeAlike.h"
#include "game/core/GameData.h"
#include "game/core/TaskModel.h"
#include "game/land/ItemCreateManager.h"
#include "game/life/tasks/TaskDialog.h"

COMPONENT(GoalLight, Component);

void GoalLight::OnShow() {
    Hooks::eachSecond.Add(this, [this] { Refresh(); });
    ItemCreateManager::arrived.Add(this, kNew, [this](const ItemInfo&, Object*) { m_changed = true; });
}

void GoalLight::ShowGoalOf(int taskId) {
    m_changed |= taskId != m_taskId;
    m_taskId = taskId;
}

// With those of its kind to which it goes, if they can be merged and nobody waits for one.
static std::vector<Object*> WithItsLikes(Object* goal) {
    const BaseItem& item = *goal->Get<BaseItem>();
    const ThreeAlike likes = ThreeAlike::Like(item);
    const int count = item.CanMerge() && !item.IsWanted() ? MergeRule::BestOf(*item.Info(), likes.Count()) : 0;
    if (count == 0)
        return {goal};
    std::vector<Object*> things;
    for (const std::string& cell : likes.With(item.Tile()->localPos, count))
        things.push_back(item.Board().GetItemByLocal(cell));
    return things;
}

static Object* LightUp(Object* item) {
    constexpr int kAboveGround = 19;
    Object* light = Object::Create("goalLight", item);
    light->SetPosition(Grid::Centre(Cell::Of(item->Get<BaseMoveCtl>()->Tile()->localPos)));
    auto& picture = light->Add<Sprite>();
    picture.SetPicture("world/goal");
    picture.SetHeight(118);
    picture.SetLayer(Layer::zuidiceng);
    picture.SetOrder(kAboveGround);
    FadeTo(light, 0.6f, 1.1f).Sway();
    return light;
}

static bool TeachesTrees() {
    constexpr int kFirstTrees = 3, kMoreTrees = 9;  // the lessons' numbers
    const int lesson = GameData::Instance().guidId;
    return lesson == kFirstTrees || lesson == kMoreTrees;
}

// Chests are opened, though three of them merge, too.
static bool WantsTap(const Object& thing) {
    const BaseItem& item = *thing.Get<BaseItem>();
    return !item.CanMerge() || item.Info()->kindType == ItemInfo::Chest;
}

static Object* PointedTree() {
    auto trees = ItemCreateManager::Instance()->Where([](const MapTileInfo&, const ItemInfo& info) { return info.kindType == ItemInfo::Felling; });
    auto pointed = std::ranges::find_if(trees, [](Object* tree) { return tree->Find("jianTou") != nullptr; });
    return pointed == trees.end() ? nullptr : *pointed;
}

// The first lesson about trees points at one of a new land. While a wish is about something else that wants a tap, the arrow
// stands there, and afterwards at the tree again. What is lent ends with the lesson.
void GoalLight::TakeArrowAlong(Object* goal) {
    if (!TeachesTrees())
        return;
    Object* from = m_lent ? m_lent->Parent() : PointedTree();  // none when it has gone with a chest
    if (from && !m_lent)
        m_tree = from;
    Object* to = goal && WantsTap(*goal) ? goal : m_tree.Get();
    if (!m_tree || from == to)
        return;
    if (from)
        from->Send("HideJianTou");
    to->Send("ShowJianTouGuid");
    m_lent = to->Find("jianTou").Get();
}

void GoalLight::Refresh() {
    if (m_lent && !TeachesTrees())
        m_lent->Destroy();
    if (!m_changed && std::ranges::all_of(m_lights, [](const auto& light) { return bool(light); }))
        return;
    m_changed = false;
    for (const auto& light : std::exchange(m_lights, {}))
        if (light)
            light->Destroy();
    Rec<TaskInfo> task = TaskModel::RowOf(m_taskId);
    std::string cell = task ? TaskDialog::GoalOf(*task) : "";
    Object* goal = cell.empty() ? nullptr : ItemCreateManager::Instance()->GetItemByLoacl(Cell::Of(cell));
    TakeArrowAlong(goal);
    if (!goal)
        return;
    for (Object* item : WithItsLikes(goal))
        m_lights.push_back(LightUp(item));
}
