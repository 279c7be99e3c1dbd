#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Math.h"
#include "game/board/ItemCreateFactory.h"
#include "game/core/rows/TuJianInfo.h"

// An item's whole family, from the smallest to what it becomes: what has been found is in colour, the next is open, the
// rest still locked. It stands beside the item as long as the finger rests on it.
class ItemShowTips : public Component {
public:
    // None for an item that is in no picture book.
    static Object* Open(const std::string& itemId, Vec3 pos, ItemCreateFactory* board);

    void OnFirstFrame() override;
    // Beside an item that a dialog shows; it goes by itself.
    void ShowInDialog(const std::string& itemId);

    std::string itemId;
    Vec3 pos;
    Ref<ItemCreateFactory> board;  // whose items it counts

private:
    static std::vector<Rec<TuJianInfo>> ChainOf(const std::string& itemId);
    void UpdateItem(const std::vector<Rec<TuJianInfo>>& chain);
    void PlayXxAni(Object* sparkle, float side);
    void SetTitemTipsPost();

    float m_scale = 1;
};
