#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/core/GameModelManager.h"
#include "game/core/rows/SunShineInfo.h"
#include "game/core/rows/ZooZooInfo.h"
#include "game/land/SunManager.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZoomItemCreateCtl.h"
#include "game/net/Platfrom.h"

static RoleData& Zoo() { return RoleData::Instance(); }

constexpr int kFirstLevel = 5;
constexpr const char* kLastSun = "ZooSunShineTime";

namespace {
// One sun at a time, every ten minutes or so. It has three things to choose from, for a video.
class ZooSunManager : public SunManager {
public:
    void OnFirstFrame() override { m_LastTime = ToInt64(Store::Text(kLastSun)); }
    ItemCreateFactory* Board() const override { return Scene::Find<ZoomItemCreateCtl>().Get(); }
    bool Gives(const SunShineInfo& row) const override;
    const char* VideoPoint() const override { return "84"; }

protected:
    void UpdateSunNengliang() override {}  // those of the main map go on resting
    void UpdateCreateItem() override;
    void CreateSunItem() override { Send(0, SunItem::Video); }
    Way WayOf(int) const override { return {{-0.08f, 0.66f}, {1.12f, 0.5f}}; }

private:
    static int Pause();
    int m_pause = Pause();
};
}
COMPONENT(ZooSunManager, SunManager);

int ZooSunManager::Pause() {
    int least = 0, most = 0;
    Platfrom::Instance().GetZooSunVideoRate(least, most);
    return least + Random::Range(0, std::max(1, most - least));
}

// Animals only of families that the zoo has
bool ZooSunManager::Gives(const SunShineInfo& row) const {
    constexpr int kZoo = 2;
    bool isAnimal = GameModelManager::Instance().ZooZooInfo().Has(ToInt(row.itemIds));
    return row.sceneType == kZoo && row.level <= Zoo().ShownLevel() && (!isAnimal || Zoo().GetItemIsActive(row.itemIds));
}

void ZooSunManager::UpdateCreateItem() {
    if (Zoo()._level < kFirstLevel || Clock::Since(m_LastTime) < m_pause)
        return;
    m_pause = Pause();
    Store::SetText(kLastSun, ToText(Clock::Now()));
    CreateSunItem();
}

// Every other flight over the main map has something for the zoo, too.
static const bool s_red = SunManager::setsOut.Add([](SunManager& sky) {
    constexpr int kChance = 50;
    constexpr Vec3 kAside{0.8f, -0.9f};
    if (Zoo()._level >= kFirstLevel && Random::Range(0, 100) < kChance)
        sky.Send(0, SunItem::Gift, kAside)->SetRed("3110");
});
