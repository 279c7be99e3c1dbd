#pragma once

#include <functional>
#include <vector>

#include "engine/core/Component.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Toggle.h"

// Turns a sideways list into pages as wide as its window: swipes and two arrows glide from one to the next, and dots
// mark the current one. As many pages can be reached as the first purchase still offers. The template "pages" has the
// widgets.
class ScrollPage : public Component {
public:
    void OnCreate() override { Init(); }
    void Init();
    void pageTo(int index);
    // Glides there; the page counts as reached in the end.
    void SetPageIndex(int index);
    // The same, from the last page on to the first and back.
    void SetIndexMove(int index);
    void LeftBtn();
    void RightBtn();

    std::function<void(int)> OnPageChanged;
    int currentPageIndex = -1;
    int toatalPage = 0;

private:
    void Swipe(float way);
    void Arrive(int index);
    void BtnsShowOrHide();

    Ref<ScrollView> rect = Child("list");
    Ref<Object> leftBtn = Child("left"), rigthBtn = Child("right");
    std::vector<Ref<Toggle>> toggleList;  // the dots
};
