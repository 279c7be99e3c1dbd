/*
 * Lays a line of dots from the token towards the point in "to" and dresses the token for its
 * state. OnCreate makes the dots once; Show tints those it finds, so it has to come after, and can
 * be called again with each new state.
 */
#include "game/ui/Token.h"

#include "engine/core/Strings.h"
#include "engine/data/Dict.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "game/core/Texts.h"

COMPONENT(Token, Component);
SETTINGS(Token, to);

void Token::OnCreate() {
    constexpr float kRim = 50, kApart = 13, kDot = 6;
    auto place = Split(to, ',');
    // Without exactly two parts the token simply has no dots.
    if (place.size() != 2)
        return;
    Vec2 end(float(ToInt(place[0])), float(ToInt(place[1])));
    auto dots = Owner().Find("dots");
    // "120,0" gives dots at 50, 63, 76, 89, 102 and 115. The last is 12 wide instead of 6, because
    // 115 + 13 goes beyond 120. An end nearer than 50 gets none, which also keeps a length of 0
    // out of the division.
    for (float far = kRim; far <= end.Length(); far += kApart) {
        Object* dot = Object::Create("dot", dots);
        bool last = far + kApart > end.Length();
        dot->SetSize(last ? Vec2(2 * kDot, 2 * kDot) : Vec2(kDot, kDot));
        dot->SetLocalPosition(Vec3(end * (far / end.Length())));
        Image& image = dot->Add<Image>();
        image.SetPicture("skin/mask_disc");
        image.touch = false;
    }
}

void Token::Show(const std::string& icon, State state, const std::string& worth, int act) {
    // Both tables are indexed by state, so they must keep the order of the enum: Missing, Ready,
    // Done.
    static constexpr const char* kPlates[] = {"skin/token_next", "skin/token_now", "skin/token_done"};
    static const Color kDots[] = {Color::Hex("#FFFFFF"), Color::Hex("#FFE36E"), Color::Hex("#C8FF9A")};
    Owner().Get<Image>()->SetPicture(kPlates[state]);
    const float scale = state == Ready ? 1.15f : 1;
    Owner().SetLocalScale(scale);
    // The dots are children and would grow with the token: 1.15 times 1 / 1.15 keeps them at 1.
    Owner().Find("dots")->SetLocalScale(1 / scale);  // they end where they ended before
    Owner().Find("glow")->SetActive(state == Ready);
    Owner().Find("check")->SetActive(state == Done);
    Image& picture = At<Image>("icon");
    picture.SetPicture(icon);
    picture.SetLook(state == Missing ? Look::SeeThrough : Look::Normal);
    At<Label>("worth").SetText(state == Done ? "" : worth);
    for (auto* dot : Owner().Find("dots")->AllDown<Image>(true))
        dot->SetTint(kDots[state]);
    auto pill = Owner().Find("act");
    pill->SetActive(act != 0);
    pill->Get<Image>()->SetPicture(state == Ready ? "skin/pill_green" : "skin/pill_blue");
    pill->At<Label>("text").SetText(act ? Texts::Of(act) : "");
}
