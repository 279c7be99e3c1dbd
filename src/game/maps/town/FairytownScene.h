#pragma once

#include <map>
#include <vector>

#include "engine/core/Component.h"
#include "engine/world/TileMap.h"
#include "game/core/EventManager.h"

class FairytownPartItem;

// The fairy town, as high as a thimble. It lays the streets' grounds and the clouds over those that are still closed, and
// shows one after the other what building has brought: a task that is done, a street, its costume, and the next one.
class FairytownScene : public Component {
public:
    // Popups
    static constexpr int kStreetDone = 1305, kStreetOpen = 1311, kStatueHelp = 1312;

    void OnCreate() override;
    void OnFirstFrame() override;
    void OnDestroy() override { Hear(false); }

    static FairytownScene* Instance() { return s_shown; }
    Sought<FairytownPartItem> Street(int areaId) const;
    // What happens while a house is built is told when it stands.
    void HoldNews(bool held);
    // The clouds over a street part.
    void OpenClouds(int areaId);

private:
    void LayLand();
    void Hear(bool on);
    void ShowSnail() const;
    void Welcome();
    void OnTask(const EventData& event);
    void OnStory(const EventData& event);
    void OnStreetDone(const EventData& event) { Tell(kStreetDone, event.data.To<int>()); }
    void OnCostume(const EventData& event);
    void OnStreetOpen(const EventData& event) { Tell(kStreetOpen, event.data.To<int>()); }

    void Tell(int popup, int data);
    void TellAll();

    struct News {
        int popup, data;
    };
    std::vector<News> m_news;
    bool m_held = false;
    std::map<int, Ref<TileMap>> m_clouds;
    static inline Ref<FairytownScene> s_shown;
};
