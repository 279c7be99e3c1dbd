/*
 * Builds a bar from copies of its first three children, which OnCreate hides and keeps as models.
 * Each update destroys the old pieces and lays out new ones from a text holding the total and the
 * number done.
 */
#include "engine/widgets/ProgressBar.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"

COMPONENT(ProgressBar, Component, updatePressBar);

constexpr float kRim = 6;

void ProgressBar::OnCreate() {
    for (Object* model : Owner().Children()) {
        prefabList.emplace_back(model);
        model->SetActive(false);
    }
}

void ProgressBar::updatePressBar(const std::string& str) {
    for (Object* piece : barList)
        piece->Destroy();
    barList.clear();
    auto numbers = Split(str, ',');
    int total = ToInt(numbers[0]);
    if (total <= 0)
        return;
    // At least one piece stays, even when all are done.
    int done = std::clamp(ToInt(numbers.back()), 0, total - 1);
    float width = (Owner().Size().x - kRim) / float(total);
    for (int i = 0; i < total - done; ++i) {
        // "5,2" leaves three pieces, of models 0, 1 and 1; the end model appears only when nothing
        // is done.
        size_t model = i == 0 ? 0 : i == total - 1 ? 2 : 1;
        Object* piece = prefabList.at(model)->Copy();
        piece->SetSize({width, piece->Size().y});
        piece->SetLocalPosition({Owner().Box().x + kRim / 2 + width * (float(i) + 0.5f), 0});
        piece->SetActive(true);
        barList.emplace_back(piece);
    }
    if (!barList.empty())
        FadeTo(barList.back(), 0.3f, 0.5f).SetLoops(-1, Loop::BackAndForth);
}
