#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Math.h"
#include "game/board/ItemCreateFactory.h"

// An item's whole family, from the smallest to what it becomes: what has been found is in colour, the next is open, the
// rest still locked. It stands beside the item as long as the finger rests on it.
class ItemShowTips : public Component {
public:
    // None for an item that is in no picture book.
    static Object* Open(const std::string& itemId, Vec3 pos, ItemCreateFactory* board);

    void OnFirstFrame() override;
    void OnUpdate() override;
    // Beside the widget in which a dialog shows an item. It goes by itself, at once when that one is scrolled away.
    void ShowInDialog(std::pair<std::string, Ref<Object>> shown);

    std::string itemId;
    Vec3 pos;
    Ref<ItemCreateFactory> board;  // whose items it counts

private:
    void ShowFamily();
    bool Found(const std::string& id) const;
    void UpdateItem(Object* content, const std::vector<std::string>& itemIds);
    Object* AddRow(Object* content, const std::string& id, bool hasArrow);
    void ShowGift(Object* row, const std::string& id) const;
    void PlayXxAni(Object* sparkle, float side);
    void SetTitemTipsPost();

    Ref<Object> itemObj;
    float m_scale = 1;
    bool m_isOpen = false;
};
