#pragma once

#include <string>

#include "game/board/Floating.h"
#include "game/core/EventManager.h"
#include "game/core/rows/ItemInfo.h"

// A parcel that floats over the map with one item. Whoever taps it may buy the item; everybody else sees it drift away.
// It isn't saved.
class Parachute : public Floating {
public:
    // An item has come onto the map, or has been built there: with some luck one more like it drifts by. Then there is a
    // pause for its kind, but not for what was built while the player was away.
    static void AddParachute(const std::string& itemId, Vec3 place, bool built = false, bool atOnce = false);
    static void Built(const std::string& itemId, const std::string& cell, Vec3 place);
    // One sets out, whatever came before; its item costs so many gems.
    static void Launch(const std::string& itemId, int price, Vec3 place);
    // A map begins. The first parcels wait until the player has looked around.
    static void Begin();
    // The player goes: remembers what is being built.
    static void NoteSites();

    void OnShow() override;
    void OnHide() override;
    void OnUpdate() override;

protected:
    void Clicked() override;

private:
    void init(const Rec<ItemInfo>& info, int price, Vec3 position);
    void EventListenerCall(const EventData& event);

    Rec<ItemInfo> m_itemInfo;
    float speedx = 0, speedy = 0;  // world units a second
    double targetTime = 0;         // when it last turned between up and down
    int m_price = 0;
    bool Discount = false;
    bool isUpdate = false;         // it has come down and drifts
    Ref<class ParachutePanel> m_offer;
};
