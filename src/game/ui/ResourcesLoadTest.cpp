#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "game/core/Tables.h"

namespace {
// Reads the largest table before the gallery's first frame: the log tells whether it could, and how many rows it has.
class ResourcesLoadTest : public Component {
public:
    void OnCreate() override {
        for (AnyTable* table : AnyTable::All())
            if (table->Name() == "ItemExcel/itemList")
                LogInfo("%s: %zu rows", table->Name().c_str(), table->Records().size());
    }
};
}
COMPONENT(ResourcesLoadTest, Component);
