#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"

// What may come out of something that is bought, and how likely each is. The template "chances" has one:
//     At<ChanceRow>("view/chances").Show({{"itemIcon/12001", 0.45f}, …});
class ChanceRow : public Component {
public:
    struct Chance {
        std::string picture;
        float part = 0;         // of all
        std::string name = {};  // what stands on the picture
    };
    void Show(const std::vector<Chance>& chances);
};
