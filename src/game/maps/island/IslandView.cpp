/*
 * Puts an island on its animal and moves it. Show or ShowLeaving fetches the look of the theme,
 * then Dress colours the layout, sets the pictures and adds places and mist. These carry their
 * level as the object's name, by which ShowLevel later finds what to reveal, so it has to come
 * after them. The swimming and Dive move the isle as a whole, while the tricks of ClickBeast move
 * its head, so a trick doesn't disturb the swimming.
 */
#include "game/maps/island/IslandView.h"

#include <algorithm>

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Pictures.h"
#include "game/core/SoundManager.h"
#include "game/maps/island/IsolaMapData.h"

COMPONENT(IslandView, Component, ClickBeast);

namespace {
// What comes out of the mist with a level. "emblem" is the island's own.
struct IslandPlace {
    std::string theme;
    int level = 0;
    std::string picture;
    // x and y are where its feet stand, measured from the step it belongs to; size is both width
    // and height.
    float x = 0, y = 0, size = 0;
    RECORD(IslandPlace, theme, level, picture, x, y, size);
};

struct Bank {
    // size is a factor. A bank that is behind hangs in the water and not on the isle, so it
    // neither swims nor dives with it.
    float x, y, size;
    bool behind = false;
};
}

static KeyedTable s_looks("isleViewList", &IslandLook::theme, "IsolaExcel");
static Table<IslandPlace> s_places("islePlaceList", "IsolaExcel");

constexpr float kSwims = 6;  // how far it rises and sinks

// One for each level
static constexpr Bank kBanks[] = {{-250, -40, 1},    {-160, -50, 1},    {-100, 14, 1},           {84, -42, 0.72f},
                                  {104, 6, 0.62f},   {176, -40, 0.85f}, {262, -44, 1.05f},       {204, 84, 1.2f, true},
                                  {330, -10, 1.15f}, {286, 34, 1.5f, true}, {392, -34, 1.2f}, {330, 96, 1.1f, true}};

static Image& AddImage(Object* parent, const std::string& picture, Vec2 place, Vec2 size, Vec2 pivot = {0.5f, 0.5f}) {
    Object* object = Object::Create(picture, parent);
    object->SetPivot(pivot);
    object->SetSize(size);
    object->SetLocalPosition(place);
    auto& image = object->Add<Image>();
    image.SetPicture(picture);
    image.touch = false;
    return image;
}

static void Tint(Object* part, const std::string& colour) {
    for (auto* image : part->AllDown<Image>(true))
        image->SetTint(Color::Hex(colour));
}

Rec<IslandLook> IslandView::LookOf(int island) { return s_looks.Find(IsolaMapData::ThemeOf(island)); }

std::string IslandView::EmblemOf(int island) {
    const std::string own = "land/emblem_" + ToText(island);
    return Pictures::Find(own) ? own : "land/signpost";
}

// Each child fades from one colour to the next.
void IslandView::Paint(const char* part, const std::string& colours) {
    // Neighbouring bands share a colour, so three colours fill two children. The part needs at
    // least one child fewer than there are colours.
    auto steps = Split(colours, ' ');
    auto bands = Owner().Find(part);
    for (size_t i = 0; i + 1 < steps.size(); ++i)
        bands->ChildAt(int(i))->Get<Image>()->SetGradient(Color::Hex(steps[i]), Color::Hex(steps[i + 1]));
}

void IslandView::Show(int island) {
    // Without a look nothing is drawn, and Look() and ClickBeast() mustn't be used, as both read
    // m_look unchecked.
    m_look = LookOf(island);
    if (m_look)
        Dress(island);
}

void IslandView::ShowLeaving(int island) {
    m_look = LookOf(island);
    if (!m_look)
        return;
    if (auto light = s_looks.Find(m_look->evening)) {
        // Copied, because the row is the table's own and would keep the evening light. Beast,
        // theme and folk stay those of the island.
        auto look = std::make_shared<IslandLook>(*m_look);
        look->sky = light->sky, look->sea = light->sea, look->shoal = light->shoal;
        look->sun = light->sun, look->mist = light->mist, look->haze = light->haze;
        m_look = look;
    }
    Dress(island);
    auto sea = Split(m_look->sea, ' ');
    // The first band goes from the third sea colour with an alpha of 00 to the same colour in
    // full, the second on to the fourth; so the sea needs all four colours here.
    Paint("front", sea[2] + "00 " + sea[2] + " " + sea[3]);
    m_isle->At<Image>("wave").SetPicture("isle/" + m_look->beast + "_wave");
    // Has to follow Dress, which switches the fins on for every beast but the camel.
    m_isle->Find("fins")->SetActive(false);
}

void IslandView::Dress(int island) {
    Paint("far/sky", m_look->sky);
    Paint("water/sea", m_look->sea);
    Tint(Owner().Find("far/clouds"), m_look->mist);
    // Adds to the name that is set already, so Dress is meant for one call per view: a second
    // would append the ending twice, and lay out places and mist again.
    for (auto* cloud : Owner().Find("far/clouds")->AllDown<Image>(true))
        cloud->SetPicture(cloud->PictureName() + m_look->haze);
    Tint(Owner().Find("far/sun"), m_look->sun);
    Tint(Owner().Find("near/shoal"), m_look->shoal);
    Owner().Find("far/aurora")->SetActive(m_look->beast == "whale" && m_look->theme != "castle");
    auto flies = Owner().Find("flies");
    flies->SetActive(!m_look->flies.empty());
    for (auto* image : flies->AllDown<Image>(true))
        image->SetPicture(m_look->flies);
    auto next = Split(m_look->next, ' ');
    for (size_t i = 0; i < next.size(); ++i)
        Owner().Find("water/next")->ChildAt(int(i))->Get<Image>()->SetPicture("isle/" + next[i] + "_far");
    m_isle->Find("fins")->SetActive(m_look->beast != "camel");  // whose legs stand on the bottom
    for (const char* part : {"back", "fins", "head/trick/face", "head/trick/lids"})
        m_isle->At<Image>(part).SetPicture("isle/" + m_look->beast + "_" + Split(part, '/').back());
    m_isle->At<Image>("land").SetPicture("isle/land_" + m_look->theme);
    auto folk = Split(m_look->folk, ' ');
    for (size_t i = 0; i < folk.size(); ++i) {
        auto figure = m_isle->Find("folk")->ChildAt(int(i))->GetDown<Figure>(true);
        figure->SetData(folk[i]);
        figure->Play(0, m_isle->Find("wave") ? "cheer" : "walk", true);
    }
    AddPlaces(island);
    AddMist();
    if (!m_look->weather.empty())
        Layouts::Create(m_look->weather, Owner().Find("weather"));
    MoveLocalY(m_isle, kSwims, 2.6f).Relative().Sway();
}

// From back to front; what stands on the highest step lies behind the prize.
void IslandView::AddPlaces(int island) {
    constexpr float kHigh = 70, kFeet = 0.05f;
    std::vector<Rec<IslandPlace>> places;
    for (const auto& row : s_places.Rows())
        if (row->theme == m_look->theme)
            places.push_back(row);
    std::ranges::stable_sort(places, std::ranges::greater(), [](const auto& row) { return row->y; });
    for (const auto& row : places) {
        Object* place = Object::Create(ToText(row->level), m_isle->Find(row->y > kHigh ? "high" : "low"));
        place->SetLocalPosition({row->x, row->y});
        // The shadow has to be child 0 and the picture child 1, as ShowPlace takes the picture by
        // its number. A size of 100 gives a shadow of 100 by 26, moved 12 to the left.
        AddImage(place, "skin/shadow", {-row->size * 0.12f, 0}, {row->size, row->size * 0.26f});
        AddImage(place, row->picture == "emblem" ? EmblemOf(island) : row->picture, {}, {row->size, row->size}, {0.5f, kFeet});
    }
}

void IslandView::AddMist() {
    constexpr Vec2 kSize{200, 134};
    constexpr float kDrifts = 9;
    int level = 0;
    for (const Bank& bank : kBanks) {
        // The first bank belongs to level 1, the second to level 2, and so on. The cloud drifts
        // from -9 to 9 inside this holder, so ShowLevel can blow the holder away without a clash
        // between the two movements.
        Object* mist = Object::Create(ToText(++level), bank.behind ? Owner().Find("water/mistbehind") : m_isle->Find("mist"));
        mist->SetLocalPosition({bank.x, bank.y});
        Image& cloud = AddImage(mist, "isle/mist" + m_look->haze, {-kDrifts, 0}, kSize * bank.size);
        cloud.SetTint(Color::Hex(m_look->mist));
        MoveLocalX(&cloud.Owner(), kDrifts, Random::Range(4.f, 7.f)).Sway();
    }
}

void IslandView::ShowPlace(Object& place, bool reached) const {
    constexpr float kPale = 0.5f, kFaint = 0.66f;
    place.SetAlpha(reached ? 1 : kFaint);
    place.ChildAt(1)->Get<Image>()->SetFlat(Color::Hex(m_look->mist), reached ? 0 : kPale);
}

// From 2.5 to 3.2, before is 2 and now is 3: place 3 pops up, bank 3 blows away, and bank 4 thins
// to 1 - 0.7 * 0.2 = 0.86.
void IslandView::ShowLevel(float reached) {
    constexpr float kThins = 0.7f, kBlown = 260, kBlows = 1.4f;
    // m_reached is -1 until the first call, which sets everything at once; later calls animate
    // what lies between the old level and the new.
    const bool first = m_reached < 0;
    const int before = int(m_reached), now = int(reached);
    m_reached = reached;
    if (!m_look)
        return;
    for (const char* step : {"high", "low"})
        for (Object* place : m_isle->Find(step)->Children())
            if (const int level = ToInt(place->Name()); first)
                ShowPlace(*place, level <= now);
            else if (level > before && level <= now)
                After(place, kBlows / 2, [this, place] {
                    ShowPlace(*place, true);
                    PunchScale(place, 0.25f, 0.6f);
                });
    for (const auto& depth : {Owner().Find("water/mistbehind"), m_isle->Find("mist")})
        for (Object* mist : depth->Children())
            if (const int level = ToInt(mist->Name()); level > now)
                mist->SetAlpha(level == now + 1 ? 1 - kThins * (reached - float(now)) : 1);
            else if (first)
                mist->SetAlpha(0);
            else if (level > before) {
                MoveLocalX(mist, kBlown, kBlows).Relative().SetEase(Ease::InQuad);
                FadeTo(mist, 0, kBlows).SetEase(Ease::InQuad);
            }
}

void IslandView::Dive() {
    constexpr float kBreath = 0.25f, kDives = 0.75f, kDeep = 430;
    // Stops the swaying that Dress began, which would work against the dive on the same height.
    Tweens::Kill(m_isle);
    Sequence::On(m_isle).Append(MoveLocalY(m_isle, 14, kBreath).Relative()).Append(MoveLocalY(m_isle, -kDeep, kDives).Relative().SetEase(Ease::InQuad));
    // The foam hangs in front and not on the isle, so it doesn't sink with it; its place is taken
    // before the isle moves.
    Image& ring = AddImage(Owner().Find("front"), "isle/foam", m_isle->LocalPosition().XY() - Vec2{0, 110}, {780, 780});
    ring.Owner().SetLocalScale(0.6f);
    ring.Owner().SetAlpha(0);
    After(&ring.Owner(), kBreath + kDives / 2, [&ring] {
        ring.Owner().SetAlpha(1);
        ScaleTo(&ring.Owner(), 1.3f, kDives);
        FadeTo(&ring.Owner(), 0, kDives);
    });
}

// Somebody was standing on the blowhole.
static void BlowSpout(Object* head) {
    constexpr float kHigh = 92, kLasts = 1.6f;
    Object* spout = Layouts::Create("isle_spout", head);
    auto rider = spout->Find("rider");
    // The relative moves cancel out: 92 up, an even number of swings that ends where it began, and
    // 92 down.
    Sequence::On(rider)
        .Append(MoveLocalY(rider, kHigh, 0.3f).Relative())
        .Append(MoveLocalY(rider, -16, 0.2f).Relative().SetEase(Ease::InOutSine).SetLoops(4, Loop::BackAndForth))
        .Append(MoveLocalY(rider, -kHigh, 0.3f).Relative().SetEase(Ease::InQuad));
    RotateTo(rider, 360, 0.8f).SetDelay(0.2f);
    spout->Destroy(kLasts);
}

// Each has something of its own that it does when it is tickled.
void IslandView::ClickBeast() {
    auto head = m_isle->Find("head/trick");
    // Each trick runs as a sequence on the head, so a tap during one is dropped, and the steps
    // that undo it can finish.
    if (Tweens::Running(head))
        return;
    auto lids = head->Find("lids"), yawn = head->Find("yawn");
    auto close = [lids](float alpha) { return [=] { lids->SetAlpha(alpha); }; };
    Sequence trick = Sequence::On(head);
    if (m_look->beast == "whale") {
        SoundManager::PlaySoundEffect("jiaoshui");
        BlowSpout(head);
        // The wait keeps the head busy for 0.15 + 0.5 + 1 = 1.65 s, just past the 1.6 s that the
        // spout lasts, so that no second one rises beside it.
        trick.Append(ScaleTo(head, {1.04f, 0.94f, 1}, 0.15f)).Append(ScaleTo(head, 1, 0.5f).SetEase(Ease::OutBack)).Wait(1);
    } else if (m_look->beast == "hippo") {
        SoundManager::PlaySoundEffect("snore_1");
        yawn->SetActive(true);
        auto lodger = yawn->Find("lodger");
        // Flat at first; it rises after 0.5 s, when the head has finished stretching.
        lodger->SetLocalScale({1, 0, 1});
        ScaleTo(lodger, 1, 0.3f).SetEase(Ease::OutBack).SetDelay(0.5f);
        trick.Call(close(1)).Append(ScaleTo(head, {0.97f, 1.06f, 1}, 0.5f)).Wait(1.2f).Call(close(0)).Wait(0.5f);
        trick.Append(ScaleTo(head, 1, 0.2f)).Call([yawn] { yawn->SetActive(false); });
    } else if (m_look->beast == "camel") {
        SoundManager::PlaySoundEffect("object_tap");
        for (int i = 0; i < 3; ++i)
            trick.Call(close(1)).Wait(0.12f).Call(close(0)).Wait(0.12f);
        trick.Call([head] { Layouts::Create("isle_kiss", head); }).Append(RotateTo(head, 5, 0.2f)).Append(RotateTo(head, 0, 0.3f)).Wait(0.6f);
    } else {
        // Any beast without a branch of its own ends up here, and shakes its head with closed
        // eyes.
        SoundManager::PlaySoundEffect("object_tap");
        Layouts::Create("isle_drops", head);
        trick.Call(close(1)).Append(RotateTo(head, -7, 0.18f)).Append(RotateTo(head, 6, 0.25f)).Append(RotateTo(head, 0, 0.2f)).Call(close(0));
    }
}
