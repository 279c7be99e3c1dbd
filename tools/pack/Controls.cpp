/*
 * Paints the interface's controls from a table: a row gives size, build and colours, and one
 * routine turns it into a picture. DrawControl looks the name up, and Draw paints layer over
 * layer, from the shadow up to the light edge, so that of the side and the rims only a band stays
 * visible. At last it marks the borders that must not stretch when the picture is resized, except
 * on discs.
 */
#include <algorithm>

#include "Canvas.h"
#include "Drawings.h"

namespace {
// Rows whose build has no side or no rim leave those colours out. They are 0 then, and Draw skips
// the layers that would read them.
struct Colors {
    uint32_t above, below;  // the fill, from top to bottom
    uint32_t rim, side;
};

// How a control is built, from its back to its front: a soft shadow, a side below (the height by which it sinks when
// pressed), a rim, a golden rim within it, and a fill with a light edge above and a dark one below. Sizes in units.
struct Build {
    // Draw unpacks these by position, so a member that is added or moved here has to be added or
    // moved there as well.
    float radius, rim = 4, side = 0, inner = 0;
    float light = 0, shade = 0, shadow = 0;  // how strong, 0 to 1
    bool tall = false;                       // the fill's colours run mostly over the part that stretches
    bool window = false;                     // nothing but the rim and its shadow on what is seen through it
};

struct ControlLook {
    std::string_view name;
    // The front is lower than this by the side: btn_main is 74 high with a side of 6, so its front
    // has 68.
    float width, height;  // native size, the side included
    Build build;
    Colors colors;
};
}

static constexpr Colors cream = {0xFFF8E9, 0xFFE6BD, 0xA9713A, 0x7D4E22};
static constexpr Colors pale = {0xFFFDF6, 0xFFE9C6, 0xA9713A, 0x7D4E22};
static constexpr Colors green = {0xB6F06A, 0x5CC22F, 0x3A8A1B, 0x2F7714};
static constexpr Colors orange = {0xFFD86B, 0xFF9F1F, 0xB8660E, 0x9A5208};
static constexpr Colors gold = {0xFFE08A, 0xFFB53B, 0xB0661C, 0x834812};
static constexpr Colors blue = {0x9BE1FF, 0x43A9EC, 0x1F6BA5, 0x174F7C};
static constexpr Colors violet = {0xF3B2FF, 0xB766EA, 0x7434A5, 0x55227C};
static constexpr Colors red = {0xFF9D8A, 0xE8452F, 0xA82D1C, 0x861F11};
static constexpr Colors grey = {0xE4E2DE, 0xB4B0AA, 0x807A73, 0x655F58};

static constexpr Build panel = {.radius = 44, .rim = 6, .side = 10, .inner = 6, .shadow = 0.4f, .tall = true};
static constexpr Build card = {.radius = 24, .side = 5, .tall = true};
static constexpr Build button = {.radius = 28, .side = 6, .light = 0.75f, .shade = 0.15f, .shadow = 0.3f};
static constexpr Build feature = {.radius = 25, .side = 6, .light = 0.85f, .shade = 0.16f, .shadow = 0.32f};
static constexpr Build act = {.radius = 84, .rim = 6, .side = 10, .light = 0.8f, .shade = 0.14f, .shadow = 0.4f};
static constexpr Build token = {.radius = 42, .rim = 5, .side = 6, .light = 0.9f, .shade = 0.08f, .shadow = 0.3f};
static constexpr Build cell = {.radius = 24, .side = 6, .light = 0.9f, .shade = 0.08f};
static constexpr Build slot = {.radius = 20};
static constexpr Build pill = {.radius = 23, .side = 4, .light = 0.9f, .shadow = 0.3f};
static constexpr Build hollow = {.radius = 22};
static constexpr Build filling = {.radius = 11, .rim = 0, .light = 0.7f, .shade = 0.12f};
static constexpr Build disc = {.radius = 22, .light = 0.5f, .shade = 0.1f, .shadow = 0.25f};

static constexpr ControlLook controls[] = {
    {"panel", 176, 180, panel, cream},
    {"speech", 176, 180, panel, pale},
    {"bubble", 120, 84, {.radius = 28, .rim = 5, .side = 6, .shadow = 0.3f, .tall = true}, pale},
    {"signboard", 120, 60, {.radius = 13, .rim = 4, .side = 6, .light = 0.3f, .shade = 0.14f, .shadow = 0.3f}, {0xE6AC72, 0xCB8650, 0x6E3F26, 0x55301B}},
    {"notice", 120, 66, {.radius = 24, .rim = 3, .light = 0.1f}, {0x54402E, 0x3A2A1C, 0xFFE0A0}},
    {"name_plate",
     140,
     56,
     {.radius = 20, .rim = 5, .light = 0.45f, .shade = 0.1f, .shadow = 0.25f},
     {0xF9779A, 0xE94F7B, 0xB63A5C}},
    {"counter", 120, 46, pill, cream},
    {"card", 120, 84, card, {0xFFFEFA, 0xFFF0D3, 0xD9A35E, 0xC08545}},
    {"card_done", 120, 84, card, {0xF6FDE8, 0xDDF2B4, 0x8CBF55, 0x6EA23B}},
    {"btn_main", 156, 74, button, green},
    {"btn_pay", 156, 74, button, orange},
    {"btn_blue", 156, 74, button, blue},
    {"btn_violet", 156, 74, button, violet},
    {"btn_red", 156, 74, button, red},
    {"btn_grey", 156, 74, button, grey},
    {"round_gold", 82, 87, feature, gold},
    {"round_blue", 82, 87, feature, blue},
    {"round_violet", 82, 87, feature, violet},
    {"round_green", 82, 87, feature, green},
    {"round_grey", 82, 87, feature, grey},
    {"act_green", 168, 178, act, green},
    {"act_blue", 168, 178, act, blue},
    {"token_done", 84, 90, token, {0xF1FFE0, 0xBFEB8A, 0x5F9E2B, 0x3F7A1B}},
    {"token_now", 84, 90, token, {0xFFF9D0, 0xFFD24A, 0xD98A1E, 0x9A5A10}},
    {"token_next", 84, 90, token, {0xF4F7F6, 0xC3D2CE, 0x7E9A94, 0x56706B}},
    {"cell_free", 104, 96, cell, {0xE8FBD0, 0xB9E87A, 0x5F9E2B, 0x4F8722}},
    {"cell_paid", 104, 96, cell, {0xFFE7FA, 0xF3B0EC, 0xA452A8, 0x8A3F8E}},
    {"cell_blue", 104, 96, cell, {0xDDF3FF, 0x94CFF5, 0x3F86C0, 0x336F9F}},
    {"cell_red", 104, 96, cell, {0xFFE4DB, 0xF7A692, 0xC9563F, 0xA8452F}},
    {"cell_locked", 104, 96, cell, {0xEDE8F0, 0xC9C0D2, 0x8A7F96, 0x72687E}},
    {"slot", 72, 72, slot, {0xFFFFFF, 0xFFF1D6, 0xA9713A}},
    {"slot_done", 72, 72, slot, {0xFFFFFF, 0xF2FBDD, 0x5F9E2B}},
    {"tag_red", 72, 34, {.radius = 11, .rim = 3, .light = 0.3f, .shadow = 0.28f}, {0xF4604A, 0xDE3A26, 0xFFFFFF}},
    {"badge", 72, 42, {.radius = 21, .rim = 4, .light = 0.3f, .shadow = 0.28f}, {0xF0463A, 0xDA2A20, 0xFFFFFF}},
    {"book_cover", 176, 180, {.radius = 36, .rim = 6, .side = 10, .inner = 4, .shadow = 0.4f, .tall = true},
     {0xC98F4E, 0xA9713A, 0x7D4E22, 0x5F3A18}},
    {"book_scene", 120, 84, {.radius = 24, .rim = 5, .tall = true}, {0x93D8FB, 0xC9EFA2, 0xD9A35E}},
    {"window", 96, 96, {.radius = 20, .rim = 6, .window = true}, {0, 0, 0xC98F4E}},
    {"pill_white", 64, 36, {.radius = 18, .rim = 0}, {0xFFFFFF, 0xFFFFFF}},
    {"pill_dark", 64, 36, {.radius = 18, .rim = 0}, {0x8A5A30, 0x744820}},
    {"pill_orange", 64, 36, {.radius = 18, .rim = 3, .light = 0.6f, .shadow = 0.3f}, orange},
    {"pill_blue", 64, 36, {.radius = 18, .rim = 3, .light = 0.6f, .shadow = 0.3f}, blue},
    {"pill_green", 64, 36, {.radius = 18, .rim = 3, .light = 0.6f, .shadow = 0.3f}, green},
    {"bar_track", 64, 30, hollow, {0xB98A55, 0xCFA671, 0x8D5A2B}},
    {"bar_gold", 48, 22, filling, {0xFFE36E, 0xFFAC1F}},
    {"bar_green", 48, 22, filling, {0xA8EE62, 0x56BD2F}},
    {"bar_blue", 48, 22, filling, {0x8FE4FF, 0x35A7E8}},
    {"frame_gold", 120, 120, {.radius = 16, .rim = 3, .side = 6, .light = 0.9f, .shade = 0.3f, .shadow = 0.45f}, {0xFFE58A, 0xE39A22, 0xB0661C, 0x834812}},
    {"frame_wood", 120, 120, {.radius = 16, .rim = 3, .side = 6, .light = 0.5f, .shade = 0.3f, .shadow = 0.45f}, {0xC58F5E, 0x8F5A30, 0x6B3F1D, 0x4E2F18}},
    {"disc", 44, 44, disc, {0xFFFDF6, 0xFFE9C6, 0x8D5A2B}},
    {"disc_done", 44, 44, disc, {0xFFE98A, 0xFFB939, 0x8D5A2B}},
    {"toggle_on", 84, 44, hollow, {0x7CCB3E, 0xA8EE62, 0x3A8A1B}},
    {"toggle_off", 84, 44, hollow, {0xA89C90, 0xC9BFB4, 0x807A73}},
    {"knob", 44, 46, {.radius = 22, .side = 3, .shade = 0.08f, .shadow = 0.35f}, pale},
};

// A quarter of the way within each border, the rest between them, whatever the height.
static Paint TallFill(const Colors& colors, Box box, float corner) {
    // Needs a corner below half the box's height, or upper and lower would cross; Draw's limit
    // sees to that. For the panel the box is 170 high and the corner 48, so the gradient changes
    // its pace at 48 and 122 and is mixed half and half at 85.
    const float upper = box.top + corner, lower = box.bottom - corner;
    const Color above = Hex(colors.above), below = Hex(colors.below);
    const Color high = Mix(above, below, 0.25f), low = Mix(above, below, 0.75f);
    const Paint top = Vertical(box.top, above, upper, high), middle = Vertical(upper, high, lower, low),
                bottom = Vertical(lower, low, box.bottom, below);
    return [=](Point p) { return p.y < upper ? top(p) : p.y < lower ? middle(p) : bottom(p); };
}

static Picture Draw(const ControlLook& look) {
    const auto& [radius, rimWidth, side, inner, light, shade, shadow, tall, window] = look.build;
    const Colors& colors = look.colors;
    const Box whole{0, 0, look.width, look.height}, front{0, 0, look.width, look.height - side};
    const Box fillBox = front.Inset(rimWidth + inner);
    // Each border takes its width off the radius, so that the curves stay parallel: the panel's
    // fill gets 44 - 6 - 6 = 32. The 4 keeps wide borders from giving sharp corners.
    const Shape rim = RoundBox(front, radius), fill = RoundBox(fillBox, std::max(radius - rimWidth - inner, 4.f));
    // Goes 4 units past the curve, but leaves at least 4 units between left and right and 2
    // between top and bottom for stretching. The badge, 72 by 42 with a radius of 21, gets min(25,
    // 34, 20) = 20.
    const float corner = std::min({radius + 4, front.right / 2 - 2, front.bottom / 2 - 1});

    Canvas canvas(look.width, look.height, shadow > 0 ? 12 : 0);
    if (window) {
        // Only the frame is filled, so the middle stays clear. The shadow is the strip of the
        // opening that its own copy, moved 4 down, doesn't cover, which lies along the upper edge.
        // It goes first, so that the frame covers what spills outwards.
        const Shape frame = Without(rim, fill);
        canvas.Fill(Without(fill, Moved(fill, 0, 4)), Hex(0x4A2A10, 0.45f), 3).Fill(frame, Hex(colors.rim)).Fill(frame, Relief(rim, 2.5f, 0.4f, 0));
        return canvas.Sliced(corner, corner, corner, corner).Finish();
    }
    if (shadow > 0) canvas.Fill(RoundBox(whole.Inset(3).Moved(0, 5), radius), Hex(0x2A1A10, shadow), 10);
    if (side > 0) {
        // The side is the whole shape, of which the front later covers all but the lowest part.
        // Its last 16 units darken towards the ground.
        const Color low = Mix(Hex(colors.side), Hex(0x000000), 0.14f);
        canvas.Fill(RoundBox(whole, radius), Vertical(whole.bottom - 16, Hex(colors.side), whole.bottom, low));
    }
    if (rimWidth > 0) canvas.Fill(rim, Hex(colors.rim)).Fill(rim, Relief(rim, 2.5f, 0.22f, 0));
    if (inner > 0) canvas.Fill(RoundBox(front.Inset(rimWidth), radius - rimWidth), Hex(0xFFD98A));

    // The tall fill gets front and not fillBox, because its turning points must fall on the slice
    // borders: the panel is cut at corner + side = 58 from the bottom, which is 180 - 58 = 122,
    // just where the fill turns.
    canvas.Fill(fill, tall ? TallFill(colors, front, corner)
                           : Vertical(fillBox.top, Hex(colors.above), fillBox.bottom, Hex(colors.below)));
    if (shade > 0) canvas.Fill(fill, Relief(fill, 9, 0, shade));
    if (light > 0) {
        // The fill without its copy moved 3.5 down is a sickle along the upper edge, thinning out
        // towards the sides.
        const Shape edge = Without(fill, Moved(fill, 0, 3.5f));
        canvas.Fill(fill, Relief(fill, 10, light * 0.4f, 0)).Fill(edge, Hex(0xFFFFFF, light * 0.8f), 0.8f);
    }
    // A circle has no straight part that could stretch. token_done is 84 wide with a radius of 42
    // and stays whole; round_gold is 82 wide with a radius of 25 and is sliced.
    const bool isDisc = look.width <= 2 * radius;
    // The side belongs to the lower border, or it would grow with the control.
    if (!isDisc) canvas.Sliced(corner, corner, corner, corner + side);
    return canvas.Finish();
}

bool DrawControl(std::string_view name, Picture& picture) {
    // Without a match picture stays as it was, and Draw by name goes on to the other sets.
    const auto* look = std::ranges::find(controls, name, &ControlLook::name);
    if (look == std::end(controls)) return false;
    picture = Draw(*look);
    return true;
}
