#pragma once

#include <cstdint>
#include <functional>
#include <future>
#include <memory>
#include <string>
#include <vector>

#include "engine/draw/Atlas.h"
#include "engine/draw/Visual.h"

// Red, green, blue and alpha, not premultiplied.
struct PixelSheet {
    int width = 0, height = 0;
    std::vector<uint8_t> rgba;
};

// A large picture that comes and goes: its pixels are made beside the running game, lie on a texture of their own, and
// are gone with the last who holds it.
class Plate {
public:
    explicit Plate(std::function<PixelSheet()> make);
    ~Plate();
    Plate(const Plate&) = delete;
    Plate& operator=(const Plate&) = delete;

    // One that lies as a file among the prepared scenes. Empty when there is none.
    static PixelSheet Read(const std::string& name);

    // Where every picture must be complete, as in a film, it waits.
    bool Ready();
    // None until it is ready.
    const TexturePlace& Place();

private:
    void Fill();

    std::future<PixelSheet> m_making;
    PixelSheet m_pixels;  // as textures take them
    TexturePlace m_place;
    uint32_t m_life = 0;  // of the textures when it was put there
    int m_filled = 0;     // rows of it
    long m_frame = -1;    // that has filled some
};

// Shows a plate, or a part of it, in its object's rectangle. Until that is ready, a small picture takes its place.
class PlateImage : public Visual {
public:
    void OnShow() override;

    void SetPlate(std::shared_ptr<Plate> plate, const std::string& meanwhile = "");
    // A file among the prepared scenes
    void SetPicture(const std::string& name, const std::string& meanwhile = "");
    // As fractions of the plate, from its upper left
    void SetPart(Rect part);
    bool touch = true;
    bool StopsTouch() const override { return touch; }

protected:
    void Paint(Painter& painter) override;

private:
    Task Await();

    std::shared_ptr<Plate> m_plate;
    std::string m_meanwhile;
    Rect m_part{0, 0, 1, 1};
    TaskRef m_awaiting;
};
