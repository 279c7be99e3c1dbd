#pragma once

#include "game/core/rows/BookRows.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/LandRows.h"
#include "game/core/rows/PlayerRows.h"
#include "game/core/rows/ProducerRows.h"
#include "game/core/rows/SeasonRows.h"
#include "game/core/rows/ShopRows.h"
#include "game/core/rows/StarRows.h"
#include "game/core/rows/StoryRows.h"
#include "game/core/rows/TaskRows.h"
#include "game/core/rows/TextRows.h"
#include "game/core/rows/ZooRows.h"

// All lookups over the design tables, for those who need many kinds of them. Whoever needs one includes its own header and
// asks by its name: ItemRows::IconOf("60").
class GameModelManager : public ItemRows, public TextRows, public LandRows, public BookRows, public ProducerRows,
                         public DropRows, public PlayerRows, public StoryRows, public TaskRows, public ShopRows,
                         public StarRows, public SeasonRows, public ZooRows {
public:
    static GameModelManager& Instance();
    // Forgets all rows, for tests and for other content folders.
    static void Reset() { AnyTable::ForgetAll(); }
};
