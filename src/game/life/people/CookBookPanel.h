#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"

// Every meal that friends may ask for, with the level at which they begin to. A tap tells what goes into one.
class CookBookPanel : public Component {
public:
    void OnFirstFrame() override;
    void OnClickEvent(int meal);

private:
    Ref<Object> selectTrans;
};
