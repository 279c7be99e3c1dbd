#include <algorithm>

#include "Canvas.h"
#include "Drawings.h"

// How far the colours of a fill run: over its whole height, or over the part that stretches, so that a tall panel
// shows no steps at its corners.
enum class Run { Whole, Middle };

// A control from its back to its front: a soft shadow, a side below (the height by which it sinks when pressed), a rim,
// a second rim within it, and a fill with a light edge above and a dark one below. Sizes in units, height with the side.
struct ControlLook {
    std::string_view name;
    float width, height, radius;
    uint32_t above, below;  // fill
    Run run;
    uint32_t rim;
    float rimWidth;
    uint32_t side;
    float sideHeight;
    uint32_t inner;
    float innerWidth;
    float light, shade;  // of the edges, 0 to 1
    float shadow;
};

static constexpr uint32_t none = 0;
static constexpr ControlLook controls[] = {
    // name          size          r    fill                              rim          side         inner       edges      shadow
    {"panel",        176, 180,     44,  0xFFF8E9, 0xFFE6BD, Run::Middle,  0xA9713A, 6, 0x7D4E22, 10, 0xFFD98A, 6, 0.0f, 0.0f, 0.40f},
    {"speech",       176, 180,     40,  0xFFFDF6, 0xFFE9C6, Run::Middle,  0xA9713A, 6, 0x7D4E22, 10, 0xFFD98A, 6, 0.0f, 0.0f, 0.40f},
    {"bubble",       120, 100,     28,  0xFFFDF4, 0xFFF3DA, Run::Middle,  0xA9713A, 5, 0x7D4E22, 6,  none, 0,     0.0f, 0.0f, 0.30f},
    {"notice",       120, 66,      24,  0x54402E, 0x3A2A1C, Run::Whole,   0xFFE0A0, 3, 0xD9A860, 0,  none, 0,     0.1f, 0.0f, 0.25f},
    {"card",         120, 110,     24,  0xFFFEFA, 0xFFF0D3, Run::Middle,  0xD9A35E, 4, 0xC08545, 5,  none, 0,     0.0f, 0.0f, 0.00f},
    {"card_done",    120, 110,     24,  0xF6FDE8, 0xDDF2B4, Run::Middle,  0x8CBF55, 4, 0x6EA23B, 5,  none, 0,     0.0f, 0.0f, 0.00f},
    {"slot",         72,  72,      20,  0xFFFFFF, 0xFFF1D6, Run::Whole,   0xA9713A, 4, 0x7D4E22, 0,  none, 0,     0.0f, 0.0f, 0.00f},
    {"slot_done",    72,  72,      20,  0xFFFFFF, 0xF2FBDD, Run::Whole,   0x5F9E2B, 4, 0x5F9E2B, 0,  none, 0,     0.0f, 0.0f, 0.00f},
    {"counter",      120, 46,      23,  0xFFF8E9, 0xFFE6BD, Run::Whole,   0xA9713A, 4, 0x7D4E22, 4,  none, 0,     0.9f, 0.0f, 0.30f},
    {"btn_main",     156, 74,      28,  0xB6F06A, 0x5CC22F, Run::Whole,   0x3A8A1B, 4, 0x2F7714, 6,  none, 0,     0.75f, 0.16f, 0.30f},
    {"btn_pay",      156, 74,      28,  0xFFD86B, 0xFF9F1F, Run::Whole,   0xB8660E, 4, 0x9A5208, 6,  none, 0,     0.75f, 0.14f, 0.30f},
    {"btn_blue",     156, 74,      28,  0x9BE1FF, 0x43A9EC, Run::Whole,   0x1F6BA5, 4, 0x174F7C, 6,  none, 0,     0.75f, 0.14f, 0.30f},
    {"btn_violet",   156, 74,      28,  0xF3B2FF, 0xB766EA, Run::Whole,   0x7434A5, 4, 0x55227C, 6,  none, 0,     0.75f, 0.14f, 0.30f},
    {"btn_red",      156, 74,      28,  0xFF9D8A, 0xE8452F, Run::Whole,   0xA82D1C, 4, 0x861F11, 6,  none, 0,     0.75f, 0.14f, 0.30f},
    {"btn_grey",     156, 74,      28,  0xE4E2DE, 0xB4B0AA, Run::Whole,   0x807A73, 4, 0x655F58, 6,  none, 0,     0.75f, 0.10f, 0.25f},
    {"round_gold",   82,  87,      25,  0xFFE08A, 0xFFB53B, Run::Whole,   0xB0661C, 4, 0x834812, 6,  none, 0,     0.85f, 0.16f, 0.32f},
    {"round_blue",   82,  87,      25,  0x9BE1FF, 0x43A9EC, Run::Whole,   0x1F6BA5, 4, 0x174F7C, 6,  none, 0,     0.85f, 0.16f, 0.32f},
    {"round_violet", 82,  87,      25,  0xF3B2FF, 0xB766EA, Run::Whole,   0x7434A5, 4, 0x55227C, 6,  none, 0,     0.85f, 0.16f, 0.32f},
    {"round_green",  82,  87,      25,  0xC9F588, 0x6BC93A, Run::Whole,   0x3A8A1B, 4, 0x2F7714, 6,  none, 0,     0.85f, 0.16f, 0.32f},
    {"round_grey",   82,  87,      25,  0xE4E2DE, 0xB4B0AA, Run::Whole,   0x807A73, 4, 0x655F58, 6,  none, 0,     0.85f, 0.12f, 0.28f},
    {"cell_free",    104, 126,     24,  0xE8FBD0, 0xB9E87A, Run::Whole,   0x5F9E2B, 4, 0x4F8722, 6,  none, 0,     0.9f, 0.08f, 0.00f},
    {"cell_paid",    104, 126,     24,  0xFFE7FA, 0xF3B0EC, Run::Whole,   0xA452A8, 4, 0x8A3F8E, 6,  none, 0,     0.9f, 0.08f, 0.00f},
    {"cell_locked",  104, 126,     24,  0xEDE8F0, 0xC9C0D2, Run::Whole,   0x8A7F96, 4, 0x72687E, 6,  none, 0,     0.8f, 0.08f, 0.00f},
    {"name_plate",   140, 56,      20,  0xF9779A, 0xE94F7B, Run::Whole,   0xB63A5C, 5, 0x96294A, 0,  none, 0,     0.45f, 0.10f, 0.25f},
    {"tag_red",      72,  34,      11,  0xF4604A, 0xDE3A26, Run::Whole,   0xFFFFFF, 3, 0xFFFFFF, 0,  none, 0,     0.3f, 0.0f, 0.28f},
    {"pill_dark",    64,  36,      18,  0x8A5A30, 0x744820, Run::Whole,   0x744820, 0, 0x744820, 0,  none, 0,     0.0f, 0.0f, 0.00f},
    {"bar_track",    64,  30,      15,  0xB98A55, 0xCFA671, Run::Whole,   0x8D5A2B, 4, 0x8D5A2B, 0,  none, 0,     0.0f, 0.0f, 0.00f},
    {"bar_track_dark", 64, 30,     15,  0x4E2F18, 0x6B4527, Run::Whole,   0x8D5A2B, 3, 0x8D5A2B, 0,  none, 0,     0.0f, 0.0f, 0.00f},
    {"bar_gold",     48,  22,      11,  0xFFE36E, 0xFFAC1F, Run::Whole,   none, 0,     none, 0,      none, 0,     0.7f, 0.12f, 0.00f},
    {"bar_green",    48,  22,      11,  0xA8EE62, 0x56BD2F, Run::Whole,   none, 0,     none, 0,      none, 0,     0.7f, 0.12f, 0.00f},
    {"bar_blue",     48,  22,      11,  0x8FE4FF, 0x35A7E8, Run::Whole,   none, 0,     none, 0,      none, 0,     0.7f, 0.12f, 0.00f},
    {"disc",         44,  44,      22,  0xFFFDF6, 0xFFE9C6, Run::Whole,   0x8D5A2B, 4, 0x8D5A2B, 0,  none, 0,     0.0f, 0.10f, 0.25f},
    {"disc_done",    44,  44,      22,  0xFFE98A, 0xFFB939, Run::Whole,   0x8D5A2B, 4, 0x8D5A2B, 0,  none, 0,     0.7f, 0.12f, 0.25f},
    {"toggle_on",    84,  44,      22,  0x7CCB3E, 0xA8EE62, Run::Whole,   0x3A8A1B, 4, 0x3A8A1B, 0,  none, 0,     0.0f, 0.0f, 0.00f},
    {"toggle_off",   84,  44,      22,  0xA89C90, 0xC9BFB4, Run::Whole,   0x807A73, 4, 0x807A73, 0,  none, 0,     0.0f, 0.0f, 0.00f},
    {"knob",         44,  46,      22,  0xFFFFFF, 0xFFE9C6, Run::Whole,   0xA9713A, 4, 0x7D4E22, 3,  none, 0,     0.0f, 0.08f, 0.35f},
};

static Picture Build(const ControlLook& look) {
    const float reach = look.shadow > 0 ? 12 : 0;
    const Box whole{0, 0, look.width, look.height}, front{0, 0, look.width, look.height - look.sideHeight};
    const Box fillBox = front.Inset(look.rimWidth + look.innerWidth);
    const float fillRadius = std::max(look.radius - look.rimWidth - look.innerWidth, 4.f);
    const Shape fill = RoundBox(fillBox, fillRadius);
    const float corner = std::min({look.radius + 4, look.width / 2 - 2, front.bottom / 2 - 1});

    Canvas canvas(look.width, look.height, reach);
    if (reach > 0) canvas.Fill(RoundBox(whole.Inset(3).Moved(0, 5), look.radius), Hex(0x2A1A10, look.shadow), 10);
    if (look.sideHeight > 0) {
        const float bottom = look.height;
        canvas.Fill(RoundBox(whole, look.radius), Vertical(bottom - 16, Hex(look.side), bottom,
                                                           Mix(Hex(look.side), Hex(0x000000), 0.14f)));
    }
    if (look.rimWidth > 0) {
        const Shape rim = RoundBox(front, look.radius);
        canvas.Fill(rim, Hex(look.rim)).Fill(rim, Relief(rim, 2.5f, 0.22f, 0));
    }
    if (look.innerWidth > 0)
        canvas.Fill(RoundBox(front.Inset(look.rimWidth), look.radius - look.rimWidth), Hex(look.inner));

    const bool all = look.run == Run::Whole;
    canvas.Fill(fill, Vertical(all ? fillBox.top : corner, Hex(look.above),
                               all ? fillBox.bottom : front.bottom - corner, Hex(look.below)));
    if (look.shade > 0) canvas.Fill(fill, Relief(fill, 9, 0, look.shade));
    if (look.light > 0) {
        const Shape edge = Without(fill, Moved(fill, 0, 3.5f));
        canvas.Fill(fill, Relief(fill, 10, look.light * 0.4f, 0)).Fill(edge, Hex(0xFFFFFF, look.light * 0.8f), 0.8f);
    }
    return canvas.Sliced(corner, corner, corner, look.height - front.bottom + corner).Finish();
}

bool DrawControl(std::string_view name, Picture& picture) {
    const auto* look = std::ranges::find(controls, name, &ControlLook::name);
    if (look == std::end(controls)) return false;
    picture = Build(*look);
    return true;
}
