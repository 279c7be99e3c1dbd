#pragma once

#include <memory>

#include "engine/anim/Clips.h"
#include "engine/anim/Figure.h"
#include "engine/draw/Image.h"
#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/ItemLookInfo.h"

// An item's picture on its cell. Some have a motion of their own, and something that shines about them.
class ItemSprite : public Sprite {
public:
    void OnShow() override;

    // One that rests, because it is locked or still to be built, is grey and keeps still.
    void Show(const ItemInfo& item, bool rests);
    // Until it is shown again, as something broken does.
    void KeepStill() { SetMotion(nullptr); }
    bool Moves() const { return bool(m_clip); }
    // Whoever makes it look normal again gives it back its own look: grey, or shining.
    void SetLook(Look look) override;
    // Grey as plaster in the sun is: much of what rests may stand side by side. Under clouds plain grey is seen better.
    static void Plaster(Visual& picture, bool rests);
    // With all that shines about it.
    void PlaceAt(Layer layer, int order);
    // What is about it now, as the table of looks names it: "ItemGlow;ItemStars,0.05,0.3"
    void ShowEffects(const std::string& effects);
    // Whoever stands there instead; none for most items.
    Figure* GetFigure() const { return m_figure; }
    // Held, it hangs above its shadow, and its top leans to where it is carried. Both are parts of its height.
    void Hang(float height, float lean);

    bool flat = false;  // lies on its cells, and throws no shadow

protected:
    void Paint(Painter& painter) override;

private:
    void ShowFigure(const std::string& name);
    void SetMotion(const Rec<ItemLookInfo>& info);
    Task Move();

    Look m_ownLook = Look::Normal;
    Rec<ItemLookInfo> m_info;
    std::shared_ptr<const Clip> m_clip;
    TaskRef m_moving;
    float m_part = 0;  // of the clip
    Vec2 m_hanging;    // lean and height
    Ref<Object> m_effects;
    Ref<Figure> m_figure;
};
