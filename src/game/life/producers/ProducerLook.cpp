/*
 * Draws a producer on top of its item from one layout, switching the pieces on and off by stage.
 * Show stores the stage first and derives the rest from it: node, glow, fill, tint, worker and
 * motion. SetLook reads the same stage, so a tint given from outside is undone by asking for
 * Look::Normal. The bubble and the worker are children of the item, beside the look and not below
 * it, so both are held in references and ended on their own.
 */
#include "game/life/producers/ProducerLook.h"

#include <algorithm>

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/draw/SeasonLook.h"
#include "engine/draw/View.h"
#include "engine/input/Collider.h"
#include "engine/world/Grid.h"
#include "game/board/ItemSprite.h"
#include "game/board/Workers.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/Scenery.h"
#include "game/life/producers/ProducerItem.h"

COMPONENT(ProducerLook, Component);

ProducerLook* ProducerLook::Create(Object* item, const std::string& ground, const std::string& house) {
    Object* look = Layouts::Create("Producer", item);
    look->SetLocalPosition(Vec3() - Grid::stand);
    look->SetLocalScale(View::unit);
    look->At<Image>("ground").SetPicture("producer/" + ground);
    auto part = look->Get<ProducerLook>();
    // ShowLife builds the name of the moving layout from this, so it has to be set before the
    // first Show.
    part->m_name = house;
    // Both images get the same picture and size, so the solid lower part covers the pale one
    // exactly while the house is being built.
    for (Image* picture : {&*part->m_house, &*part->m_pale}) {
        picture->SetPicture(SeasonLook::NameOf("producer/" + house));
        picture->Fit();
    }
    part->m_pale->SetLook(Look::Grey);
    part->m_pale->Owner().SetAlpha(0.45f);
    return part;
}

// Another one may take its place in the same frame.
static void End(Ref<Object>& object) {
    if (object)
        object->Destroy();
    object = nullptr;
}

// What is being built is solid below and pale above.
void ProducerLook::Show(Stage stage) {
    // The order has to be that of Stage, as the index is compared with its value: Building is 2
    // and picks "building". A node that the layout lacks is passed over.
    static const char* const kNodes[] = {"dreaming", "waiting", "building", "working", "ready"};
    constexpr float kBuilt = 0.5f;
    m_stage = stage;
    for (size_t i = 0; i < std::size(kNodes); ++i)
        if (auto node = Owner().Find(kNodes[i]))
            node->SetActive(i == size_t(stage));
    bool building = stage == Stage::Building;
    Owner().Find("glow")->SetActive(stage == Stage::Ready);
    m_pale->Owner().SetActive(building);
    m_house->SetFill(building ? Image::Fill::Vertical : Image::Fill::Whole, building ? kBuilt : 1);
    // This needs m_stage as set above, since Normal means something else in the first two stages.
    SetLook(Look::Normal);
    ShowWorker(building);
    // Ends the Stir of an earlier call. Without it each further Show of a working house would add
    // another endless loop.
    StopTasks();
    if (stage != Stage::Working && stage != Stage::Ready)
        return;
    ShowLife();
    Start(Stir());
}

// The moving layout is optional and made once; later calls keep it. When it has a "body" the still
// picture is emptied, as the two would lie over each other.
void ProducerLook::ShowLife() {
    std::string layout = "alive_" + m_name;
    if (m_life || !Layouts::Exists(layout))
        return;
    m_life = Layouts::Create(layout, &m_house->Owner());
    if (m_life->Find("body"))
        m_house->SetPicture("");
}

// Whoever makes it look normal again gives it back the look of its stage.
void ProducerLook::SetLook(Look look) {
    constexpr Color kMist{0xF4, 0xF7, 0xFF};
    // Normal is translated by stage: a dreaming house gets mist, a waiting one turns Grey and so
    // takes the plaster below. Other looks are used as they come.
    const bool isMisty = look == Look::Normal && m_stage == Stage::Dreaming;
    if (look == Look::Normal && m_stage == Stage::Waiting)
        look = Look::Grey;
    for (const Ref<Image>& picture : {m_house, Ref(Owner().Find("ground")->Get<Image>())}) {
        picture->SetLook(look);
        if (isMisty)
            picture->SetFlat(kMist, 0.45f);
        else
            ItemSprite::Plaster(*picture, look == Look::Grey);
    }
    // Moving parts aren't in the pair above and need the tint too, or they would stay coloured on
    // a greyed house. They get neither mist nor plaster.
    if (m_life)
        for (Image* picture : m_life->AllDown<Image>(true))
            picture->SetLook(look);
    constexpr float kPale = 0.5f;  // as what one sees through
    for (const char* part : {"parts", "ready", "stars"})
        Owner().Find(part)->SetAlpha(look == Look::SeeThrough ? kPale : 1);
}

// The worker isn't inside the sorting group, so he is moved along by hand, one step above it: with
// order 40 for the house he gets 41.
void ProducerLook::PlaceAt(Layer layer, int order) {
    auto group = Owner().Get<SortingGroup>();
    group->SetLayer(layer);
    group->SetOrder(order);
    if (!m_worker)
        return;
    m_worker->Get<Figure>()->SetLayer(layer);
    m_worker->Get<Figure>()->SetOrder(order + 1);
}

// Now and then, and only where somebody sees it.
Task ProducerLook::Stir() {
    // Runs until Show stops it. The view is asked anew after each pause of three to seven seconds,
    // so a house that has scrolled into sight begins to stir without a restart.
    for (;;) {
        co_await Seconds(Random::Range(3.f, 7.f));
        if (View::Shows(Owner().Position()))
            PunchScale(&m_house->Owner(), 0.06f, 0.5f);
    }
}

Object* ProducerLook::AddWorker(Object* item, Vec3 place) {
    Object* worker = Object::Create("worker", item);
    worker->SetLocalPosition(place);
    auto& figure = worker->Add<Figure>();
    figure.SetData("gong0");
    figure.SetHeight(58);
    figure.Play(0, "work2", true);
    return worker;
}

void ProducerLook::Invite(bool on) {
    Object* house = &m_house->Owner();
    // The old sway is ended and the size put back first, or a second call would start from a
    // half-grown house, and turning it off would leave it at that size.
    Tweens::KillId("invite", house);
    house->SetLocalScale(1);
    if (on)
        ScaleTo(house, 1.08f, 0.35f).Sway().SetId("invite", house);
}

void ProducerLook::ShowWorker(bool shown) {
    // The reference is emptied while the worker is handed to Leave, so a new building stage can
    // add another without touching the one that goes. A repeated building stage keeps the one at
    // work.
    if (!shown && m_worker)
        Workers::Leave(std::exchange(m_worker, nullptr));
    if (!shown || m_worker)
        return;
    m_worker = AddWorker(Owner().Parent(), {0.95f, -0.95f});
    auto group = Owner().Get<SortingGroup>();
    // A new worker has no place in the drawing order yet; he takes it from the group as it stands
    // now.
    PlaceAt(group->GetLayer(), group->Order());
}

// With got 2, lying 1 and four places, the first two are solid, the third is see-through and the
// fourth is empty. Parts beyond the number of places aren't shown.
void ProducerLook::ShowParts(const std::string& itemId, int got, int lying) {
    m_parts->SetActive(true);
    for (int i = 0; i < m_parts->ChildCount(); ++i) {
        Image& icon = m_parts->ChildAt(i)->At<Image>("icon");
        icon.SetPicture(i < got + lying ? ItemRows::IconOf(itemId) : "");
        icon.SetLook(i < got ? Look::Normal : Look::SeeThrough);
    }
}

void ProducerLook::HideParts() { m_parts->SetActive(false); }

// With count 2 and next 0.4 two stars are whole, the third is filled to 40 percent from one end,
// and the others are hidden. When all places are full there is none left for next to grow in.
void ProducerLook::ShowStars(int count, float next) {
    auto stars = Owner().Find("stars");
    stars->SetActive(count > 0 || next > 0);
    for (int i = 0; i < stars->ChildCount(); ++i) {
        bool grows = i == count && next > 0;
        stars->ChildAt(i)->SetActive(i < count || grows);
        stars->ChildAt(i)->Get<Image>()->SetFill(grows ? Image::Fill::Vertical : Image::Fill::Whole, grows ? next : 1);
    }
}

// Up to three of them lie before it. A number stands where all are alike, or it would promise so many of the first.
void ProducerLook::ShowGoods(const std::vector<std::string>& itemIds) {
    // An empty list changes nothing; a bubble that is already there stays until HideBubble.
    if (itemIds.empty())
        return;
    // The list starts over when it is shorter than the places: two goods A and B lie there as A,
    // B, A.
    auto icon = [&](size_t i) { return ItemRows::IconOf(itemIds[i % itemIds.size()]); };
    const bool alike = std::ranges::count(itemIds, itemIds.front()) == std::ssize(itemIds);
    ShowBubble(icon(0), alike ? "×" + ToText(int(itemIds.size())) : "", ItemSceneTips::Gift, false);
    // This has to follow ShowBubble, which makes the bubble and switches the sky off.
    m_bubble->Find("bubble/sky")->SetActive(ItemRows::GetItemInfoById(itemIds.front())->isZoo == 1);  // some animals are white
    size_t shown = 0;
    for (Object* good : Owner().Find("ready")->Children())
        if (good->Name() == "good")
            good->Get<Image>()->SetPicture(icon(shown++));
}

// Of a building or a sight enough can be touched beside a bubble.
static bool IsSmall(const Object& thing) { return !thing.Get<ProducerItem>() && !thing.Get<Scenery>(); }

void ProducerLook::ShowBubble(const std::string& picture, const std::string& count, ItemSceneTips::Type type, bool staysForLong) {
    constexpr float kAboveCount = 17, kMiddle = 8, kAlone = 1.35f;
    // One bubble is made and then reused for wishes, builders and goods, so each of its settings
    // is written again on every call; otherwise a gift could keep the count of a wish.
    if (!m_bubble)
        m_bubble = Layouts::Create("ProducerTips", Owner().Parent());
    m_bubble->At<Label>("bubble/count").SetText(count);
    m_bubble->Find("bubble/count")->SetActive(!count.empty());
    m_bubble->Get<ItemSceneTips>()->SetType(type);
    m_bubble->Get<Collider>()->GiveWayTo(staysForLong ? IsSmall : nullptr);
    m_bubble->Find("bubble/sky")->SetActive(false);
    Image& icon = m_bubble->At<Image>("bubble/icon");
    icon.SetPicture(picture);
    // Without a count the icon stands lower and larger, to fill the space that the number leaves.
    icon.Owner().SetLocalPosition({0, count.empty() ? kMiddle : kAboveCount});
    icon.Owner().SetLocalScale(count.empty() ? kAlone : 1);
}

void ProducerLook::HideBubble() { End(m_bubble); }
