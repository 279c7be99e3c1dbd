#pragma once

#include <map>

#include "engine/core/Component.h"
#include "engine/core/Math.h"
#include "game/core/rows/ZooMapUnLockInfo.h"

struct EventData;

// The signs over the zoo's clouds: the level at which an area opens, or the animal that has to grow up first. A tap on the clouds
// answers too.
class ZoomMapOpen : public Component {
public:
    void OnShow() override;
    void OnFirstFrame() override { InitMapOpen(); }
    void OnUpdate() override;
    void OnHide() override;

private:
    void Hear(bool on);
    void InitMapOpen();
    void UpdateMapTrans(const ZooMapUnLockInfo& area);
    Rec<ZooMapUnLockInfo> SignAt(Vec3 world) const;
    void ClickMouseEvent(const ZooMapUnLockInfo& area);
    void OnCheckOpenEvent(const EventData&);
    void OnUnLockEvent(const EventData&) { InitMapOpen(); }
    void OpenYun(const ZooMapUnLockInfo& area);

    std::map<int, Ref<Object>> m_signs;
};
