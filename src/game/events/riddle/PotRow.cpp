/*
 * Draws one row of guesses as slots side by side and changes single slots later. Show must come
 * first: it creates the slots, names them by their index for SlotAt, and sets the colours and the
 * flag that Fill works with.
 */
#include "game/events/riddle/PotRow.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/Button.h"

COMPONENT(PotRow, Component);

void PotRow::Show(const std::vector<int>& row, const std::vector<int>& right, bool last) {
    constexpr float kWidth = 428, kMost = 100;
    m_last = last;
    m_colours = row;
    Owner().Find("now")->SetActive(last);
    // Four slots stand 100 apart, at -150, -50, 50 and 150; seven must share the width, about 61
    // apart and scaled to 0.64.
    float gap = std::min(kMost, kWidth / float(row.size()));
    for (int slot = 0; slot < int(row.size()); ++slot) {
        Object* shown = Layouts::Create("potSlot", Owner().Find("slots"));
        shown->SetName(ToText(slot));
        shown->SetLocalPosition({gap * (float(slot) - float(row.size() - 1) / 2), 0});
        shown->SetLocalScale(std::min(1.f, gap / 96));
        shown->Get<Button>()->click = last ? "ClickSlot" : "";  // what was guessed before stays
        shown->Get<Button>()->argument = ToText(slot);
        int colour = row[size_t(slot)];
        // The order of the tests matters: a known colour is shown as right even in the row being
        // filled, and any other is wrong only in an earlier row.
        Fill(slot, colour, colour == 0 ? Empty : colour == right[size_t(slot)] ? Right : last ? Invited : Wrong);
    }
}

Sought<Object> PotRow::SlotAt(int slot) const { return Owner().Find("slots")->Find(ToText(slot)); }

void PotRow::Fill(int slot, int colour, State state) {
    auto shown = SlotAt(slot);
    // Keeps ColourAt in step with the picture. The index must lie within the row given to Show.
    m_colours[size_t(slot)] = colour;
    shown->Get<Image>()->SetPicture(state == Right ? "riddle/right" : m_last ? "riddle/open" : "riddle/dark");
    shown->Find("check")->SetActive(state == Right);
    auto spirit = shown->Find("spirit");
    const char* mood = state == Right ? "_happy" : state == Wrong ? "_asleep" : "";
    spirit->Get<Image>()->SetPicture(colour ? "riddle/" + ToText(colour) + mood : "");
    if (colour)
        PunchScale(spirit, 0.18f, 0.35f);
}

void PotRow::Reveal(Object& bubble, int colour) {
    bubble.Find("ask")->SetActive(false);
    bubble.At<Image>("spirit").SetPicture("riddle/" + ToText(colour) + "_happy");
    PunchScale(&bubble, 0.3f, 0.5f);
}
