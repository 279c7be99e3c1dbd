#pragma once

#include "game/ui/BaseDialog.h"

// Tells of a newer build, and leads to the store.
class VersionDialog : public BaseDialog {
public:
    void ClickGoToLoad();
};
