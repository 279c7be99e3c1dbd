#pragma once

#include "engine/anim/Figure.h"
#include "engine/core/Object.h"
#include "engine/data/Record.h"

struct TaleInfo;

// Puss in Boots tells of his adventures by the fire, every day of another. Its shadow on the sail grows with each task that is done,
// and what it really was sits in front of him. When everything is done, it wears his hat.
class TallTale : public Component {
public:
    enum Kind { Day, Week, FirstSteps };  // whose tasks he tells of

    void OnShow() override;
    // So much is done, from 0 to 1.
    void Tell(Kind kind, float done);
    void Lunge();
    void ClickPuss();
    void ClickWho();

private:
    void Begin(const Rec<TaleInfo>& tale);
    void Grow(float done);
    void LoseHat();
    void Say(Object& bubble, int text);
    Task Fence();
    Task Answer(float after);

    Rec<TaleInfo> m_tale;
    float m_done = 0;
    TaskRef m_answering;
    Ref<Figure> m_puss = Child("puss/figure");
    Ref<Object> m_shadow = Child("shadow"), m_who = Child("who"), m_hat = Child("hat"), m_said = Child("said"), m_truth = Child("truth");
    Vec3 m_onHead = m_hat->LocalPosition();
};
