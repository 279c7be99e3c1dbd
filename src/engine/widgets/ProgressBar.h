#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Object.h"

// A bar of equal pieces, one for each part that is still to do; the last of them blinks. Its three children are the
// models: for the first piece, those between, and the end.
class ProgressBar : public Component {
public:
    void OnCreate() override;
    // "5,2": five parts in all, two of them done.
    void updatePressBar(const std::string& str);

private:
    std::vector<Ref<Object>> prefabList;
    std::vector<Ref<Object>> barList;
};
