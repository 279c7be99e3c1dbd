#pragma once

#include <map>

#include "engine/world/TileMap.h"
#include "game/core/EventManager.h"
#include "game/core/Hook.h"
#include "game/maps/valley/ExplorTargetCtl.h"

class ExplorSceneItem;

// The valley: its land in parts that come out of the mist one after the other, what stands there, and the ways to what the player
// looks for.
class ExplorSceneView : public Component {
public:
    static constexpr int cloudOrder = 400;  // over all that they hide

    static ExplorSceneView* Instance() { return s_shown; }
    // What was just merged is what this thing waits for.
    static inline Hook<void(ExplorSceneItem& thing)> canBeDone;

    void OnCreate() override;
    void OnFirstFrame() override;
    void OnShow() override { Hear(true); }
    void OnHide() override { Hear(false); }

    ExplorSceneItem* Thing(int index) const;
    // The mist over a part lifts.
    void OpenClound(int area);
    // Also for a moment after it has been won
    bool IsInMist(int area) const { return m_clouds.contains(area); }
    void UpdateTaskFlags();
    // Looks at a thing or a box, which tells what it wants.
    void Show(Object& thing);
    void SearchTask(const ExplorTaskConfig& task);
    const ExplorTargetCtl& Walkers() const { return *m_walkers; }

private:
    void Hear(bool on);
    void CompleteEvent(ExplorNpcInfo& explorer);
    void OnSearchItemEvent(const EventData& event);
    void OnBlanketEvent(const EventData&);
    void OnComposeNewEvent(const EventData& event);
    void LayLand();
    void OpenGround(int part);
    void PlantWoods(const TileMap& ground);
    void PlaceThings();
    void ShowLight(float seconds) const;
    void Frame() const;
    void ShowGains(const ExplorModel::Done& done, Vec3 place, Object& thing) const;
    ExplorSceneItem* Nearest(const std::vector<ExplorModel::Thing>& things) const;
    void Search(const std::vector<int>& objids);
    void LeadIntoMist(int area);
    ExplorSceneItem* CanBeDoneIn(int area) const;

    std::map<int, Ref<ExplorSceneItem>> m_things;
    std::map<int, Ref<TileMap>> m_clouds;
    Ref<ExplorTargetCtl> m_walkers;
    TaskRef m_asking, m_showing;
    static inline Ref<ExplorSceneView> s_shown;
};
