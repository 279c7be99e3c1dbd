#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Math.h"

// How a figure is bent at one moment: everything is measured at its feet, lengths in parts of its height.
struct Pose {
    Vec2 shift;
    Vec2 scale{1, 1};
    float turn = 0;
    float alpha = 1;
};

// A short motion: each channel a curve through a few marks.
struct Clip {
    struct Mark {
        float at;  // 0 to 1
        float value;
    };
    std::string name;
    float seconds = 1;
    std::map<std::string, std::vector<Mark>> channels;  // x, y, sx, sy, turn, alpha

    Pose At(float part) const;
};

// What a figure is made of: pictures on top of one another, each with motions of its own where it has some.
struct FigureData {
    struct Part {
        std::string name;
        std::string picture;
        Vec2 place;         // of its pivot, from the figure's feet, in units
        Vec2 pivot{0.5f, 0};
        float height = 0;   // units; 0 is the picture's own
        std::string skin;   // shown only in this skin, when it names one
    };
    std::vector<Part> parts;
    std::map<std::string, Clip> clips;  // its own, by name; a part's own as "clip:part"
};

// All motions and figures, as designers write them in content/figures/*.txt. Any name gives a figure: one that nobody
// has described is the picture of its name. Any clip has a length and comes to its end.
class Clips {
public:
    static const Clip& Find(const FigureData& figure, const std::string& clip);
    static bool Has(const FigureData& figure, const std::string& clip);
    static std::shared_ptr<const FigureData> Figure(const std::string& name);
    static void Forget();
};
