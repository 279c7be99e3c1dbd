#include "game/maps/zoo/ZooStories.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "game/board/BaseMoveCtl.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/SpeakerInfo.h"
#include "game/core/rows/StoryRows.h"
#include "game/core/rows/ZooMapUnLockInfo.h"
#include "game/maps/zoo/RoleData.h"
#include "game/story/Stories.h"

constexpr int kOfLands = 23200, kBetween = 10;
constexpr int kLastLand = 30;

static int s_merges = kBetween;  // since the last one

bool ZooStories::IsTold(int story) { return Holds(GameData::Instance().playInfo->storyList, story); }

static bool LastHouseStands() {
    auto area = GameModelManager::Instance().GetZooMapUnLockInfo(kLastLand);
    return area && RoleData::Instance().GetHandbookInfo(std::to_string(area->unLocalAnimal)) > 0;
}

// A friend who is still to be found doesn't talk yet.
static bool IsStillToCome(int speakId) {
    Rec<SpeakerInfo> speaker = StoryRows::GetSpeaker(speakId);
    for (int number = GameData::Instance().playInfo->roleLevel + 1;; ++number) {
        Rec<ItemInfo> role = ItemRows::GetItemInfoById(CommonUtils::GetRoleItemIdByRoleLv(number));
        if (!role || !role->IsFriend())
            return false;
        if (speaker && role->itemName == ToText(speaker->nameId))
            return true;
    }
}

static bool AllAreHere(int story) {
    return std::ranges::none_of(StoryRows::listStory(), [=](const auto& line) { return line->id == story && IsStillToCome(line->speakId); });
}

// What happened where the fog has lifted. The stories of the lands are told in order, each at a quiet moment and never two within
// ten merges; one whose speaker is still missing lets the others pass, and the Great Day waits for the last house.
static int NextStory() {
    for (const auto& area : GameModelManager::Instance().GetZooMapUnLockList())
        if (int story = kOfLands + area->maptype; !ZooStories::IsTold(story) && Stories::IsWritten(story) && AllAreHere(story))
            return RoleData::Instance().MapTypeIsOpen(area->maptype) ? story : 0;
    return LastHouseStands() && !ZooStories::IsTold(ZooStories::behindTheEar) ? ZooStories::behindTheEar : 0;
}

static const bool s_told = BaseMoveCtl::merged.Add(MapKind::Other, [](const BaseMoveCtl::Merge&, ItemCreateFactory&) {
    if (Scene::Name() != "ZoomScene" || ++s_merges < kBetween)
        return;
    if (int story = NextStory()) {
        s_merges = 0;
        EventManager::dispatchEvent(EventType::PLAYSTORY, story);
    }
});
