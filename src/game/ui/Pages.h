#pragma once

#include <functional>

#include "engine/core/Object.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Toggle.h"

// Pages as wide as their window, side by side: swipes and two arrows glide from one to the next, and dots mark the
// current one. The template "pages" has the widgets, and what stands inside it are the pages.
class Pages : public Component {
public:
    void OnCreate() override { Init(); }
    void Init();
    void pageTo(int index);
    // Glides there; the page counts as reached in the end. Whoever goes on meanwhile does so from there.
    void SetPageIndex(int index);
    // The same, from the last page on to the first and back.
    void SetIndexMove(int index);
    // At once, and alone: there is no way to another one.
    void ShowOnly(int index);
    void LeftBtn();
    void RightBtn();
    // The page that is being turned to, or the current one
    int Next() const { return m_next; }

    std::function<void(int)> OnPageChanged;
    int currentPageIndex = -1;
    int toatalPage = 0;
    int seen = 0;  // the last page that was turned to

protected:
    virtual int Count() const;
    Ref<ScrollView> rect = Child("list");

private:
    void Swipe(const Touch& touch);
    void Arrive(int index);
    void BtnsShowOrHide();

    int m_next = 0;
    Ref<Object> leftBtn = Child("left"), rigthBtn = Child("right");
    std::vector<Ref<Toggle>> toggleList;  // the dots
};
