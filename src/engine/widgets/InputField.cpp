/*
 * Holds a line of text and sends each edit through SetText, which cuts it to limit and signals
 * only a real change. OnClick takes the focus with handlers for typing, keys and the end of
 * writing.
 */
#include "engine/widgets/InputField.h"

#include <utility>

#include "engine/core/Object.h"
#include "engine/core/Utf8.h"
#include "engine/draw/Label.h"
#include "engine/input/Input.h"

COMPONENT(InputField, Component, SetText);
SETTINGS(InputField, limit);

// Text that the player wrote, cut to so many characters.
static std::string Cut(std::string_view text, int limit) {
    std::string cut;
    for (int i = 0; i < limit && !text.empty(); ++i)
        AppendCharacter(cut, NextCharacter(text));
    return cut;
}

void InputField::SetText(const std::string& text) {
    std::string cut = Cut(text, limit);
    if (cut == m_text)
        return;
    m_text = cut;
    Show();
    changed(m_text);
}

void InputField::Show() {
    bool writing = Input::Focused(*this);
    if (auto label = PartOf<Label>(Owner().Find("Text")))
        label->SetPlainText(m_text + (writing ? "|" : ""));
    if (auto placeholder = Owner().Find("Placeholder"))
        placeholder->SetActive(m_text.empty() && !writing);
}

void InputField::OnClick(const Touch&) {
    // The exchange clears the flag, so only the first letter or erasure replaces the whole
    // proposal.
    auto text = [this](const std::string& typed) { SetText((std::exchange(proposes, false) ? "" : m_text) + typed); };
    auto key = [this](Input::Key key) {
        // On empty text the limit becomes -1, and Cut returns an empty string.
        if (key == Input::Key::Erase)
            return SetText(std::exchange(proposes, false) ? "" : Cut(m_text, CharacterCount(m_text) - 1));
        Input::Unfocus(*this);
    };
    Input::Focus({this, text, key, [this] {
        Show();
        entered(m_text);
    }});
    // Shown again after taking the focus, so that the cursor appears.
    Show();
}

void InputField::OnHide() { Input::Unfocus(*this); }
