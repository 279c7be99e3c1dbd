#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Math.h"
#include "engine/widgets/Veil.h"

// A new player's first three merges: all is dark but the items to merge, a hint tells what to do, and a hand shows the
// way. The lesson goes on from where it was left.
class GuideDlg : public Component {
public:
    // Opens it when there is a lesson to give.
    static void Open();

    void OnFirstFrame() override { PlayBuyStep(); }
    // The player has taken up the right item.
    void HideHandGuide();
    // And has put it down: merged or not.
    void MosueUpFun(bool merged);

private:
    void PlayBuyStep();
    void ShowHole(const std::string& itemId);
    void CloseView();
    Task ShowHandGuide();

    Vec3 m_start, m_end;
    Ref<Veil> m_veil = Child("veil");
    Ref<Object> showIcon = Child("hand");
    TaskRef m_DelayShow, m_IenumerHander;
};
