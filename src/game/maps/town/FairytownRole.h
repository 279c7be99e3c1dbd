#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/input/Touch.h"
#include "game/core/EventManager.h"

// The friend who looks after a street, in whatever costume they wear, with a word for whoever taps them.
class FairytownRole : public Component, public Touchable {
public:
    void OnFirstFrame() override;
    void OnDestroy() override;
    void OnClick(const Touch& touch) override;

private:
    void OnDress(const EventData& event);
    Task Remark();

    int m_areaId = 0;
    std::string m_roleId;
    TaskRef m_remark;
    Ref<Object> m_qipao = Child("wcanvas/qipao");
};
