#include <algorithm>
#include <set>

#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "engine/input/Collider.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/MergeRule.h"
#include "game/core/EventManager.h"
#include "game/core/GameModelManager.h"

static BaseMoveCtl* MoveOf(Object* object) { return PartOf<BaseMoveCtl>(object); }

// What is joined to the target edge to edge and equals it. The item in hand may be its like or the wildcard.
void BaseMoveCtl::FindGroup(Object* target) {
    isCheck.clear();
    BaseMoveCtl* first = MoveOf(target);
    if (!first || !first->m_itemInfo)
        return;
    const std::string& wanted = first->m_tileInfo->itemId;
    bool wild = m_tileInfo->itemId == MergeRule::wildcard && first->m_itemInfo->kindType != 6;
    if (wanted != m_tileInfo->itemId && !wild)
        return;
    std::set<Object*> seen{&Owner(), target};
    if (target != &Owner())
        isCheck.emplace_back(target);
    std::vector<Object*> work{target};
    while (!work.empty()) {
        Object* member = work.front();
        work.erase(work.begin());
        for (Object* near : m_itemFactory->GetItemAroundItem(Cell::Of(MoveOf(member)->m_tileInfo->localPos))) {
            BaseMoveCtl* move = MoveOf(near);
            if (!move || !move->IscanCompos || move->isInCompose || move->m_tileInfo->itemId != wanted || !seen.insert(near).second)
                continue;
            isCheck.emplace_back(near);
            work.push_back(near);
        }
    }
}

bool BaseMoveCtl::CheckCanCompose() {
    if (!IscanCompos || !m_itemFactory)
        return false;
    FindGroup(&Owner());
    bool can = isCheck.size() >= 2;
    isCheck.clear();
    return can;
}

void BaseMoveCtl::checkCompose(Cell cell) {
    Object* target = m_itemFactory ? m_itemFactory->GetItemByLoacl(cell) : nullptr;
    if (targetItem.Get() == target)
        return;
    removeCheckList();
    targetItem = target;
    BaseMoveCtl* move = MoveOf(target);
    if (!move || target == &Owner() || !move->IscanCompos || move->isInCompose || move->m_tileInfo->limit)
        return;
    FindGroup(target);
    ShowGroup(isCheck.size() >= 2);
}

// The members lean towards their target, and from five on a bubble tells how many they are.
void BaseMoveCtl::ShowGroup(bool shown) {
    if (m_bubble)
        m_bubble->Destroy();
    if (!shown)
        return;
    Vec3 centre = Target()->Position();
    for (Object* member : isCheck) {
        if (auto* sprite = member->Get<Sprite>())
            sprite->SetLook(Look::Glow);
        Vec3 way = centre - member->Position();
        if (member != Target())
            ::MoveTo(member, member->Position() + way * (0.15f / way.Length()), 0.3f).SetEase(Ease::InQuad).SetLoops(-1, Loop::BackAndForth).SetId("board", member);
    }
    int count = int(isCheck.size()) + 1;
    if (count < 5)
        return;
    m_bubble = Object::Create("composetips", Owner().Parent());
    m_bubble->SetPosition(centre + Vec3(0, 0.75f));
    m_bubble->SetSize({44, 44});
    m_bubble->Add<Canvas>().onScreen = false;
    m_bubble->Add<Image>().SetPicture("skin/disc");
    Object* text = Object::Create("Text", m_bubble);
    text->SetSize({40, 34});
    text->Add<Label>().SetText(ToText(count));
    m_bubble->SetLocalScale(0);
    ScaleTo(m_bubble, View::unit, 0.3f).SetEase(Ease::OutBack);
}

void BaseMoveCtl::removeCheckList() {
    for (Object* member : isCheck)
        if (BaseMoveCtl* move = MoveOf(member)) {
            move->MoveToEndPos(false);
            if (auto* sprite = member->Get<Sprite>())
                sprite->SetLook(Look::Normal);
        }
    isCheck.clear();
    ShowGroup(false);
}

void BaseMoveCtl::ConfigCompose() { StartCompose(); }

void BaseMoveCtl::CancelComp() {
    removeCheckList();
    MoveToEndPos(true);
}

// All fly onto the target. The merge itself is done and saved before anything moves, but for what it shows.
void BaseMoveCtl::StartCompose() {
    ShowGroup(false);
    Vec3 centre = MoveOf(Target())->m_tileInfo->GetWorldVec3() + Vec3(0, 0.53f);
    std::vector<Ref<Object>> all = isCheck;
    all.emplace_back(&Owner());
    for (Object* member : all) {
        MoveOf(member)->isInCompose = true;
        Object* ghost = member->CopyLook(member->Parent());
        ::MoveTo(ghost, centre, 0.16f).SetEase(Ease::InQuad);
        ghost->Destroy(0.17f);
    }
    ActionEnd();
}

std::vector<std::string> BaseMoveCtl::CreateItemPos(Cell cell, int num1, int num2) const {
    int need = num1 + num2;
    std::vector<std::string> chosen;
    std::set<std::string> centres;
    std::string centre = cell.Key();
    while (need > 0) {
        centres.insert(centre);
        Cell at = Cell::Of(centre);
        std::vector<std::string> around{Cell{at.x - 1, at.y}.Key(), Cell{at.x + 1, at.y}.Key(), Cell{at.x, at.y + 1}.Key(), Cell{at.x, at.y - 1}.Key()};
        for (size_t i = around.size(); i > 1; --i)
            std::swap(around[i - 1], around[size_t(Random::Range(0, int(i)))]);
        around.insert(around.begin(), centre);
        for (const std::string& key : around)
            if (need > 0 && Map().IsInIdleList(key) >= 0 && std::find(chosen.begin(), chosen.end(), key) == chosen.end()) {
                chosen.push_back(key);
                --need;
            }
        auto next = std::find_if(chosen.begin(), chosen.end(), [&](const std::string& key) { return !centres.contains(key); });
        if (next == chosen.end())
            break;
        centre = *next;
    }
    // Cut off from every other free cell: the nearest anywhere take the rest.
    for (const auto& tile : Map().GetNearTile(cell, Map().ManyCellsLeft()))
        if (need > 0 && std::find(chosen.begin(), chosen.end(), tile->localPos) == chosen.end()) {
            chosen.push_back(tile->localPos);
            --need;
        }
    return chosen;
}

void BaseMoveCtl::ActionEnd() {
    int count = int(isCheck.size()) + 1;
    int made = MergeRule::MadeOf(count), left = MergeRule::LeftOf(count);
    auto& tables = GameModelManager::Instance();
    BaseMoveCtl* target = MoveOf(Target());
    std::string targetId = target->m_tileInfo->itemId;
    Cell cell = Cell::Of(target->m_tileInfo->localPos);
    Vec3 place = target->m_tileInfo->GetWorldVec3();
    bool wildStays = left == 1 && m_tileInfo->itemId == MergeRule::wildcard;
    Rec<ItemInfo> oldInfo = wildStays ? m_itemInfo : tables.GetItemInfoById(targetId);
    Rec<ItemInfo> newInfo = tables.GetItemInfoById(tables.GetItemInfoById(targetId)->composeId);
    if (!newInfo)
        return CancelComp();
    ComposeNewInfo(newInfo);
    Rec<ItemInfo> dragged = m_itemInfo;
    for (Object* member : std::vector<Ref<Object>>(std::exchange(isCheck, {})))
        MoveOf(member)->DestroyItem();
    PlayHeChengSound();
    DestroyItem();
    if (count == 5)
        m_itemFactory->ShowFiveToTwo(place);
    m_itemFactory->CreateComposeEvent(oldInfo, newInfo, CreateItemPos(cell, made, left), made, left);
}

void BaseMoveCtl::PlayHeChengSound() const {
    struct Row { int kindType; const char *itemType, *itemId, *sound; };
    static const Row kSounds[] = {{4, "", "", "merge_chest"},       {5, "22", "", "merge_gold"},  {0, "", "1959", "merge_gold"},
                                  {5, "23", "", "merge_gem"},       {0, "", "2019", "merge_gem"}, {0, "", "2110", "merge_crystal_parts"},
                                  {6, "", "", "merge_crystal_parts"}, {0, "", "2090", "merge_crystal_parts"},
                                  {0, "", "2100", "merge_crystal_parts"}, {0, "", "2080", "merge_crystal_parts"}, {0, "2003", "", "merge_chest"}};
    auto fits = [](const char* wanted, const std::string& value) { return !*wanted || value == wanted; };
    for (const Row& row : kSounds)
        if ((!row.kindType || row.kindType == m_itemInfo->kindType) && fits(row.itemType, m_itemInfo->itemType) && fits(row.itemId, m_itemInfo->itemId))
            return Sounds::Play(row.sound);
    Sounds::Play("merge_main");
}
