/*
 * Makes a large picture's pixels on another thread, uploads them over several frames and shows
 * them in a component. Ready drives it all: it collects the finished pixels, and through Fill it
 * uploads the next rows, so it must be called until it says true. PlateImage does so from its
 * Await task and from Paint, and draws a small picture meanwhile.
 */
#include "engine/draw/Plate.h"

#include <SDL_image.h>

#include <algorithm>
#include <chrono>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/data/Files.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Pictures.h"

COMPONENT(PlateImage, Visual);
SETTINGS(PlateImage, touch);

Plate::Plate(std::function<PixelSheet()> make) {
    // Readers of picture files must not begin their work side by side.
    [[maybe_unused]] static const int s_readers = IMG_Init(IMG_INIT_JPG);
    // The future waits for this work when it is destroyed, so a Plate dropped early holds up its
    // owner until make is done.
    m_making = std::async(std::launch::async, [make = std::move(make)] {
        PixelSheet made = make();
        Atlas::Turn(made.rgba);
        return made;
    });
}

Plate::~Plate() {
    // After a new life of the textures the old index may belong to something else, so it must not
    // be removed.
    if (m_place.texture >= 0 && m_life == Atlas::Life())
        Atlas::Remove(m_place.texture);
}

PixelSheet Plate::Read(const std::string& name) {
    using Surface = std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)>;
    Surface read(IMG_Load((AssetFolder() + "/scenes/" + name + ".jpg").c_str()), SDL_FreeSurface);
    Surface pixels(read ? SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0) : nullptr, SDL_FreeSurface);
    if (!pixels)
        return {};
    auto* first = static_cast<const uint8_t*>(pixels->pixels);
    return {pixels->w, pixels->h, {first, first + pixels->pitch * pixels->h}};
}

bool Plate::Ready() {
    // get() leaves the future invalid, which from then on marks that the pixels are here. With
    // patience 0 it blocks until they are.
    if (m_making.valid() &&
        (Drawing::patience == 0 || m_making.wait_for(std::chrono::seconds(0)) == std::future_status::ready))
        m_pixels = m_making.get();
    if (!m_making.valid())
        Fill();
    return !m_making.valid() && m_filled == m_pixels.height;
}

// Some rows in each frame: all at once would hold it up. One that has been seen already is there again at once.
void Plate::Fill() {
    constexpr int kAtOnce = 1 << 18;  // pixels
    // The pixels are kept after the upload so that they can be put again when the textures have a
    // new life.
    const bool whole = Drawing::patience == 0 || (m_life > 0 && m_life != Atlas::Life());
    if (m_life != Atlas::Life()) {
        m_life = Atlas::Life();
        m_place = Atlas::PlaceAlone(m_pixels.width, m_pixels.height);
        // Without a texture all rows count as filled, or Ready would never become true.
        m_filled = m_place.texture < 0 ? m_pixels.height : 0;
    }
    const int left = m_pixels.height - m_filled;
    // Several calls in one frame fill once.
    if (left == 0 || (!whole && std::exchange(m_frame, Clock::Frame()) == Clock::Frame()))
        return;
    // At a width of 1920 this is 262144 / 1920 + 1 = 137 rows, so 1080 rows take 8 frames. The
    // added 1 keeps even a very wide plate moving.
    const int rows = whole ? left : std::min(left, kAtOnce / m_pixels.width + 1);
    Atlas::Fill(m_place.texture, &m_pixels.rgba[size_t(m_filled) * size_t(m_pixels.width) * 4], m_filled, rows);
    m_filled += rows;
}

const TexturePlace& Plate::Place() {
    Ready();
    return m_place;
}

void PlateImage::OnShow() {
    Visual::OnShow();
    if (m_plate)
        m_awaiting = Start(Await());
}

void PlateImage::SetPicture(const std::string& name, const std::string& meanwhile) {
    // The name is copied into the closure, which runs on another thread and may outlast this call.
    SetPlate(std::make_shared<Plate>([=] { return Plate::Read(name); }), meanwhile);
}

void PlateImage::SetPlate(std::shared_ptr<Plate> plate, const std::string& meanwhile) {
    m_plate = std::move(plate);
    m_meanwhile = meanwhile;
    // The task for the plate before must end, or two would wait. An object that isn't running
    // starts its own in OnShow.
    m_awaiting.Stop();
    if (Running())
        m_awaiting = Start(Await());
    Repaint();
}

void PlateImage::SetPart(Rect part) {
    m_part = part;
    Repaint();
}

// A whole from u 10 to 210 with a part at x 0.25 and w 0.5 gives 60 to 160.
static TexturePlace PartOf(const TexturePlace& whole, Rect part) {
    float w = whole.u1 - whole.u0, h = whole.v1 - whole.v0;
    return {whole.texture, whole.u0 + part.x * w, whole.v0 + part.y * h, whole.u0 + (part.x + part.w) * w, whole.v0 + (part.y + part.h) * h};
}

Task PlateImage::Await() {
    if (!m_plate->Ready())
        co_await Until([this] { return m_plate->Ready(); });
    Repaint();
}

void PlateImage::Paint(Painter& painter) {
    if (m_plate && m_plate->Ready())
        painter.Draw(PartOf(m_plate->Place(), m_part), Owner().Box(), {});
    else if (const Picture* small = Pictures::Find(m_meanwhile))
        painter.Draw(*small, Owner().Box());
}
