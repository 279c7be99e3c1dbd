#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <string>

#include "PictureMaker.h"
#include "Scene.h"

// A thing's pixels where they stand in a scene.
struct Stamp {
    int x = 0, y = 0;
    Raster pixels;
};

// Everything that can stand in a scene: pictures of the set, whole people, furniture.
class Props {
public:
    Props(const PictureMaker& maker, const std::string& folder);

    // In its size, place, turn and colours. A detail of 2 gives twice as many pixels.
    Stamp Place(const Thing& thing, float detail = 1) const;
    // How wide it stands on the ground; 0 for what casts no shadow there.
    float ShadowOf(const Thing& thing) const;
    // Changes with anything that it is made from.
    uint64_t Mark(const Thing& thing) const;

private:
    // Pixels without empty borders
    struct Art {
        Raster pixels;
        float whole = 1;  // pixels for the thing's size
        Vec2 foot;        // the pixel that stands on the ground
        Vec2 middle;      // around which it turns
    };
    std::shared_ptr<const Art> Find(const Thing& thing) const;
    static Art Standing(::Picture picture);
    Art Person(const Thing& thing) const;
    Art Furniture(const Thing& thing) const;
    std::string FurnitureText(const std::string& name) const;

    const PictureMaker& m_maker;
    std::string m_folder;
    std::map<std::string, std::map<std::string, std::string>> m_people;  // by name: body, arm, legs
    mutable std::mutex m_lock;
    mutable std::map<std::string, std::shared_ptr<const Art>> m_known;
};
