#pragma once

#include <map>
#include <string>

#include "engine/core/Component.h"
#include "game/core/Hooks.h"

struct EventData;

// The sea around the main map: four borders, each in the look of the season or in a decoration that the player has
// chosen for it.
class MapBgCtl : public Component {
public:
    void OnFirstFrame() override;
    void OnDestroy() override;

    // The decoration of a border, 1 to 4; 0 is none. The coast answers.
    static inline Hook<int(int type)> decoration;

    int previewed = 0;  // the border on which another coast is tried on, or 0
    // The border comes before the items with what swims there, or goes back behind the land. Gives the place that one has to look at.
    Vec3 RaiseBorder(int type, bool raised) const;

    static std::string GetNormalSeaboardUrl(int type);
    // A border of that name takes the place of the one before. `showAll` from 1 on plays its parts from there; a preview
    // is lifted above the board.
    void ChangeSeaboardItem(int type, const std::string& seaboardname, int showAll, bool preview);

private:
    static std::string NameOf(int type, int decorationId);
    void OnDecorationEvent(const EventData& event);

    std::map<int, Ref<Object>> seaboardic;
};
