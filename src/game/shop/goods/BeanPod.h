#pragma once

#include <cstdint>

#include "engine/core/Component.h"

// The shop's period as a pod: its children are beans that ripen one after another. When all are ripe there are new goods.
class BeanPod : public Component {
public:
    void OnShow() override;
    // A period began then and lasts so many seconds. Beans that still grow for an earlier one ripen at once, and the pod bursts.
    void Grow(int64_t since, int seconds);
    // How many are ripe; the next one is partly so.
    float Ripe() const;

private:
    Task Ripen();
    void Burst();
    void Show(int bean, float ripe) const;

    int64_t m_since = 0;
    int m_seconds = 0;
    TaskRef m_ripening;
};
