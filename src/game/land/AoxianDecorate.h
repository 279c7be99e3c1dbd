#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/draw/Image.h"
#include "engine/input/Touch.h"
#include "game/core/EventManager.h"
#include "game/core/Hooks.h"
#include "game/core/rows/AoxianInfo.h"

// A sight of the main map that can be dressed in other looks. Players win them elsewhere; who has one for this sight taps
// it and chooses. Its own sprites wear the look: "UIIcon/100_1" a single one, "UIIcon/101_1_0" the first of several. Some
// looks are figures that move. The garden, 104, is a layout of its own for each look.
class AoxianDecorate : public Component, public Touchable {
public:
    static Rec<AoxianInfo> GetAoxianInfoByImg(const std::string& img);
    // The look that the island which is open now gives, for whichever sight it is.
    static inline Hook<std::string()> islandsLook;

    void OnCreate() override { Dress(Owner()); }
    void OnShow() override { Hear(true); }
    void OnFirstFrame() override;
    void OnUpdate() override;
    void OnHide() override { Hear(false); }
    void OnClick(const Touch&) override;

    // Wears the look in use.
    void InitImage();
    void SetSpriteByPath(const std::string& skin);

    void OpenPanel();
    void ClickChangeBtn();
    // Shows the island's look, until the player touches anything.
    void MoveToEnd();
    void CloseMask();

    // A new coast is tried on behind it.
    void OnSeaboardPreViewEvent(int shown);

    int type = 0;

private:
    void Hear(bool on);
    void SetImage(const EventData& event);
    void OnClickChangeBtn(const EventData& event);
    void OnMoveToEnd(const EventData& event);
    bool HasLooks() const;
    void InitSesonLand(const std::string& skin);
    void ShowAoXian(const std::string& skin);
    void ShowEffect(const std::string& layout);
    void Dress(const Object& sight);
    void Raise(bool raised);
    void SetLayer(Layer layer);
    void TakeTouches();

    std::vector<Ref<Sprite>> spList;  // what wears the look; clouds and figures before it don't
    Layer m_layer = Layer::Default;
    Ref<Object> seasonLand;
    Ref<Object> m_ani, m_effect;
    bool m_previews = false;
};
