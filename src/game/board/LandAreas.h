#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/world/TileMap.h"
#include "game/core/rows/MapTileInfo.h"

class ItemCreateFactory;
struct EventData;

// The land of one map. It lies under clouds and opens area by area, or cell by cell: then its cells become cells of the
// board, with what stands on them. Each map has a class of its own, on the object with the tile maps "ground" and "fog",
// that tells which cells there are and remembers which areas are open.
class LandAreas : public Component {
public:
    using Cells = std::vector<Rec<MapTileInfo>>;
    using Areas = std::map<int, Cells>;

    // Whatever rises out of the clouds adds this to its order.
    static constexpr int aboveClouds = 500;
    // So many seconds after it was asked for all of an area lies free.
    static constexpr float cloudsPart = 1.3f;
    // Until then nothing points at anything.
    static bool ArePartingClouds();

    void OnShow() override;
    void OnHide() override;

    // The clouds over an area part.
    void OpenMapByType(int type);
    // Those over single cells, whatever they wait for.
    void OpenCells(const Cells& cells);
    // Something has changed for an area that opens cell by cell: what is the player's now opens, the rest shows how it waits.
    void Refresh(int type);
    // Those over an area that may be opened grow thin: one sees what waits there. The bus asks for it with
    // OPENWAITTILEEVENT.
    void ShowWaitOpenMap(int type);

protected:
    // The map's own
    virtual const Areas& Land() const = 0;
    virtual bool HasOpened(int type) const = 0;
    virtual void Remember(int type) = 0;
    virtual int OpenState() const { return 4; }     // the open type of a cell that is the player's,
    virtual int WaitingState() const { return 3; }  // and of one that is only seen
    // What a cell is that isn't on the board yet: hidden under thick clouds, the player's, or one that waits in a way that the
    // map knows. It is asked whenever the map is shown, so a cell that was added later finds its state too.
    static constexpr int hidden = -1;
    virtual int StateOf(const MapTileInfo& row) const;
    // What covers one that waits
    virtual std::string CloudOf(int /*state*/) const { return "mist"; }
    virtual Look WaitingLook() const { return Look::Normal; }
    // Some areas aren't shown with the others.
    virtual bool IsShown(int type) const { return type >= 0; }
    virtual bool IsLocked(const MapTileInfo& row) const { return row.isMove == 1; }  // until something near is cleared
    // What stands on a cell when it opens
    virtual std::string ItemOn(const MapTileInfo& row) const { return row.itemId; }
    virtual void Entered(const MapTileInfo&) {}  // a cell has become one of the board
    virtual void Opened(int) {}                  // an area has

    // The saved board comes back; a new player gets the first area.
    void Begin(int firstArea);
    void ShowLand();
    const Cells& CellsOf(int type) const { return In(Land(), type); }
    // What stands under clouds is seen as soon as they let it free.
    Object* Open(const Rec<MapTileInfo>& row, bool isClouded = false);

    // Of an area's own ground, also when the area is bent about another.
    static Vec3 Middle(const Cells& cells);
    static const Cells& In(const Areas& land, int type);

    Ref<TileMap> m_ground = Child("ground");
    Ref<TileMap> m_fog = Child("fog");

private:
    void Hear(bool on);
    static ItemCreateFactory& Board();
    Rec<MapTileInfo> CellFrom(const MapTileInfo& row, int state) const;
    Rec<MapTileInfo> AddCell(const Rec<MapTileInfo>& row);
    void CatchUp();
    Cells UnderCloudsOf(int type) const;
    struct Freed {
        float when;
        Ref<Object> thing;
    };
    struct Wind;
    void Open(const Cells& cells, const Cells& clouded);
    void PartClouds(const Cells& cells, const Wind& wind);
    Task ShowFreed(std::vector<Freed> things);
    void ShowWaiting(const MapTileInfo& row, int state);
    void OnWaitOpen(const EventData& event);
    void OnUnlocked(const EventData& event);

    std::set<int> waitOpenMapTypes;
};
