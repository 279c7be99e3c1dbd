#pragma once

#include <string>
#include <utility>

#include "engine/core/Object.h"
#include "game/board/Floating.h"

// The airship that builds a coast. It gathers the stamina that is spent, drops a heap when it has enough, and takes along what
// is sent up to it.
class SeaboardFeiTing : public Floating {
public:
    void OnFirstFrame() override;
    void TakeAboard(const std::pair<std::string, Vec3>& piece);  // an item, and from where it comes
    void ShowSeaboardPreviewEvent(int shown) { Owner().SetAlpha(shown == 0 ? 1 : 0); }

protected:
    void Clicked() override;
    bool LeavesArrowsThing() const override { return false; }
    void PutDown() override;

private:
    void Look();
    void Uncover(const Object& thing);  // moves aside when it hides some of it
    bool WaitsForTap();
    void ShowLoad() const;
    void BeginDrop();
    Task Drop();

    TaskRef m_drops;
    int m_waited = 0;  // seconds for the player's first tap
};
