#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/MergeRule.h"
#include "game/board/UseBaoshi.h"
#include "game/core/EventManager.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/DescDialogTwo.h"
#include "game/ui/FlyingReward.h"

constexpr float kMeeting = 0.12f;  // seconds in which they fly together
constexpr float kSeen = 0.5f;      // by then one has seen what they have become

bool BaseMoveCtl::IsWildcard() const { return m_itemInfo && m_itemInfo->itemId == ItemIds::wildcard; }

// An open chest or a building site can't merge just now.
std::vector<std::string> BaseMoveCtl::GroupAt(const std::string& start, const std::string& leftCell) const {
    auto joins = [this](const std::string& key) {
        BaseMoveCtl* item = ItemAt(Cell::Of(key));
        return item && item->IscanCompos;
    };
    return MergeRule::Group(Map(), start, m_tileInfo->itemId, leftCell, joins);
}

bool BaseMoveCtl::CheckCanCompose() const { return GroupAt(m_tileInfo->localPos, "").size() >= 3; }

std::vector<BaseMoveCtl*> BaseMoveCtl::MergesWith(Cell cell) const {
    std::vector<BaseMoveCtl*> group;
    for (const std::string& key : GroupAt(cell.Key(), m_tileInfo->localPos))
        group.push_back(ItemAt(Cell::Of(key)));
    if (group.size() < 2)
        group.clear();
    return group;
}

// Preview

void BaseMoveCtl::checkCompose(Cell cell) {
    BaseMoveCtl* target = ItemAt(cell);
    if (m_preview.Target() == target)
        return;
    const auto group = MergesWith(cell);
    m_preview.Show(target, {group.begin(), group.end()}, m_marks);
}

void BaseMoveCtl::EndPreview() {
    m_preview.End();
    if (m_marks)
        m_marks->Owner().Destroy();
}

void BaseMoveCtl::CancelComp() {
    EndPreview();
    MoveToEndPos(true);
}

// The merge

bool BaseMoveCtl::AsksForWildcard(const Merge& merge) const { return IsWildcard() && merge.newInfo && merge.left == 0; }

// While the player thinks, the item waits over its target.
void BaseMoveCtl::ConfigCompose() {
    constexpr int kConfirm = 1911, kTwoMoreWouldDouble = 1298;
    if (!m_preview.isCheck.front())  // it has just left, with its event
        return CancelComp();
    const Merge outcome = Outcome();
    const std::string& composeId = m_preview.isCheck.front()->m_itemInfo->composeId;
    auto merge = [self = Ref<BaseMoveCtl>(this)] { self->StartCompose(); };
    auto cancel = [self = Ref<BaseMoveCtl>(this)] { self->CancelComp(); };
    if (AsksForWildcard(outcome)) {
        auto question = DialogManager::Open<UseBaoshi>("UseBaoshi");
        question->itemId = composeId;
        question->closeCallBack = merge;
        question->closeCallBack1 = cancel;
    } else if (outcome.count % 5 >= 3 && CheckIsOpenExtraTips(composeId)) {
        auto question = DialogManager::Open<DescDialogTwo>("DialogDecTwo");
        question->UpdateDesc(kConfirm, kTwoMoreWouldDouble);
        question->okCallBack = merge;
        question->cancelCallBack = cancel;
    } else
        StartCompose();
}

// The merge is done and saved before anything moves; what flies onto the target only shows it.
void BaseMoveCtl::StartCompose() {
    const MergePreview::Group& group = m_preview.isCheck;
    bool complete = Merges() && std::ranges::all_of(group, [](const auto& member) { return bool(member); });
    Merge merge = complete ? Outcome() : Merge();
    if (!merge.newInfo) {
        if (complete)
            Refused();
        return CancelComp();
    }
    Vec3 centre = group.front()->Home();
    std::vector<Object*> all;
    if (!WildcardStays(merge))
        all.push_back(&Owner());
    for (BaseMoveCtl* member : group)
        all.push_back(&member->Owner());
    for (Object* member : all) {
        Object* ghost = member->CopyLook(member->Parent());
        MoveTo(ghost, centre, kMeeting).SetEase(Ease::InQuad);
        ScaleTo(ghost, 0.6f, kMeeting).SetEase(Ease::InQuad);
        ghost->Destroy(kMeeting);
    }
    ActionEnd(merge);
}

void BaseMoveCtl::ComeOutOf(Vec3 place, bool isNew) {
    Owner().SetPosition(place);
    Owner().SetLocalScale(0);
    After(&Owner(), kMeeting, [=, this] {
        Owner().SetLocalScale(1);
        if (isNew)
            Owner().Get<BaseItem>()->PlayComoseEffect();
        MoveToEndPos(true);
    });
}

// Where something is over, the others do without it.
bool BaseMoveCtl::WildcardStays(const Merge& merge) const { return IsWildcard() && merge.left > 0; }

BaseMoveCtl::Merge BaseMoveCtl::Outcome() const {
    int count = int(m_preview.isCheck.size()) + 1;
    return {count, MergeRule::MadeOf(count), MergeRule::LeftOf(count),
            ItemRows::GetItemInfoById(m_preview.isCheck.front()->m_itemInfo->composeId)};
}

void BaseMoveCtl::ActionEnd(const Merge& merge) {
    const FlyingReward::Later later(kSeen);
    ComposeNewInfo(merge);
    MergePreview::Group group = m_preview.Take();
    Rec<MapTileInfo> target = group.front()->m_tileInfo;
    Rec<ItemInfo> oldInfo = group.front()->m_itemInfo;
    for (BaseMoveCtl* member : group)
        member->DestroyItem();
    PlayHeChengSound(merge.made);
    EndPreview();
    const bool flewHome = WildcardStays(merge);
    if (flewHome)
        MoveToEndPos(true);
    else
        DestroyItem();
    if (merge.count == 5 && merge.made == 2)  // some give one, however many there are
        m_itemFactory->ShowFiveToTwo(target->GetWorldVec3());
    const int left = merge.left - flewHome;
    auto positions = CreateItemPos(Cell::Of(target->localPos), merge.made + left);
    m_itemFactory->CreateComposeEvent(oldInfo, merge.newInfo, positions, merge.made, left);
    Composed(merge);
    merged(m_itemFactory->Kind(), merge, *m_itemFactory);
}

void BaseMoveCtl::Composed(const Merge&) {
    EventManager::dispatchEvent(EventType::ZOOCOMPLETEGUIDE, true);
    m_itemFactory->CountMerge();
    Hooks::monthlyPassTask(7, 1);
}

// The free ones among a cell and those at its edges: itself first, the others in any order.
static std::vector<std::string> GetRoundVec(const GameMapInfoManager& map, Cell cell) {
    std::vector<Cell> around{cell, cell + Cell{-1, 0}, cell + Cell{1, 0}, cell + Cell{0, 1}, cell + Cell{0, -1}};
    for (int i = 4; i > 1; --i)
        std::swap(around[size_t(i)], around[size_t(Random::Range(1, i + 1))]);
    std::vector<std::string> keys;
    for (Cell place : around)
        if (map.IsInIdleList(place.Key()) >= 0)
            keys.push_back(place.Key());
    return keys;
}

// Cells for what a merge makes: the target's own first, then free ones around it, ever further out. Cut off from every
// other free cell, the nearest anywhere take the rest.
std::vector<std::string> BaseMoveCtl::CreateItemPos(Cell cell, int num) const {
    std::vector<std::string> chosen;
    auto choose = [&](const std::string& key) {
        if (int(chosen.size()) < num && !Holds(chosen, key))
            chosen.push_back(key);
    };
    for (const std::string& key : GetRoundVec(Map(), cell))
        choose(key);
    for (size_t i = 0; i < chosen.size(); ++i)
        for (const std::string& key : GetRoundVec(Map(), Cell::Of(chosen[i])))
            choose(key);
    if (int(chosen.size()) < num)
        for (const auto& tile : Map().GetNearTile(cell, Map().ManyCellsLeft()))
            choose(tile->localPos);
    return chosen;
}

// The higher in its chain, the higher it sounds: G A C D E G A, which fit every chord of the tunes.
static int HalfTones(size_t place) {
    static constexpr int kScale[] = {-5, -3, 0, 2, 4, 7, 9};
    return kScale[std::min(place, std::size(kScale) - 1)];
}

static size_t PlaceInChain(const ItemInfo& info) {
    auto chain = ItemRows::GetItemInfoListByType(info.itemType);
    auto place = std::find_if(chain.begin(), chain.end(), [&](const auto& item) { return item->itemId == info.itemId; });
    return size_t(place - chain.begin());
}

// Each thing that is made is heard, one note above the last; more than three would be noise.
void BaseMoveCtl::PlayHeChengSound(int made) const {
    struct Row {
        int kindType;
        const char *itemType, *itemId, *sound;
    };
    static const Row kSounds[] = {
        {ItemInfo::Chest, "", "", "merge_chest"},
        {ItemInfo::Pickup, FamilyIds::coins, "", "merge_gold"},
        {0, "", ItemIds::coinChip, "merge_gold"},
        {ItemInfo::Pickup, FamilyIds::gems, "", "merge_gem"},
        {0, "", ItemIds::gemChip, "merge_gem"},
        {0, "", ItemIds::wildcard, "merge_crystal_parts"},
        {ItemInfo::Crystal, "", "", "merge_crystal_parts"},
        {0, "", "2090", "merge_crystal_parts"},
        {0, "", "2100", "merge_crystal_parts"},
        {0, "", "2080", "merge_crystal_parts"},
        {0, "2003", "", "merge_chest"},
        {0, "", "", "merge_main"},
    };
    auto fits = [](const char* wanted, const std::string& value) { return !*wanted || value == wanted; };
    const char* sound = std::find_if(std::begin(kSounds), std::end(kSounds), [&](const Row& row) {
        return (!row.kindType || row.kindType == m_itemInfo->kindType) && fits(row.itemType, m_itemInfo->itemType)
            && fits(row.itemId, m_itemInfo->itemId);
    })->sound;
    size_t place = PlaceInChain(*m_itemInfo);
    Sounds::Play(sound, HalfTones(place));
    for (int more = 1; more < std::min(made, 3); ++more)
        After(Owner().Parent(), 0.14f * float(more), [=] { Sounds::Play(sound, HalfTones(place + size_t(more))); });
}
