/*
 * Lets things from the board be dropped onto two buttons, the bag and the decorations' store, and
 * tells the result on a small tab. The base class holds the common course: HeldOver shows a hint
 * if TakesIn agrees, TakeIn removes the item, has Keep record it and then calls Receives to show
 * it, and Refused gives the reason from WhyNot. The two buttons supply these answers and write to
 * the zoo's lists. A button has one current tab, and each new message replaces the last.
 */
#include "game/maps/zoo/ZooDropButton.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/maps/zoo/RoleData.h"
#include "game/ui/ButtonFlights.h"

COMPONENT(ZooDropButton, Component);
SETTINGS(ZooDropButton, aside);
COMPONENT(ZooBagButton, ZooDropButton);
COMPONENT(ZooDecorateButton, ZooDropButton);

constexpr float kTold = 2;

static RoleData& Zoo() { return RoleData::Instance(); }

// The tab

void ZooDropButton::ShowTab(const std::string& picture, const std::string& text, float seconds) {
    if (m_tab)
        m_tab->Destroy();
    m_tab = Layouts::Create("zootab", &Owner());
    // A negative aside puts the tab to the left. The pivot is then its right edge, so it grows
    // away from the button as its width goes from 0 to 1.
    m_tab->SetPivot({aside < 0 ? 1.f : 0.f, 0.5f});
    m_tab->SetLocalPosition({aside, 0});
    m_tab->At<Image>("icon").SetPicture(picture);
    m_tab->At<Label>("text").SetText(text);
    m_tab->SetLocalScale({0, 1, 1});
    ScaleTo(m_tab, 1, 0.3f).SetEase(Ease::OutBack);
    // The delay belongs to this tab and not to the button, since a delay left over from an older
    // tab would hide a newer one.
    if (seconds > 0)
        After(m_tab, seconds, [this] { HideTab(); });
}

void ZooDropButton::HideTab() {
    Object* tab = m_tab;
    // Forgotten before it shrinks, so that a ShowTab in that time makes a fresh tab, and a second
    // HideTab finds nothing to do.
    m_tab = nullptr;
    if (tab)
        ScaleTo(tab, {0, 1, 1}, 0.2f).OnEnd([tab] { tab->Destroy(); });
}

// Dropping

void ZooDropButton::HeldOver(const BaseMoveCtl* item) {
    if (item && TakesIn(*item))
        ShowTab("skin/arrow", Texts::Of(DropHint()));
    else
        HideTab();
}

void ZooDropButton::Refused(const BaseMoveCtl& item) {
    ShowTab("skin/close", Texts::Of(WhyNot(item)), kTold);
}

void ZooDropButton::TakeIn(BaseMoveCtl& item) {
    // The id is copied and the place noted before DestroyItem, because both are read from the
    // item.
    const std::string itemId = item.Info()->itemId;
    Vec3 from = item.Owner().Position();
    item.DestroyItem();
    Keep(ToInt(itemId));
    Receives(itemId, from);
}

void ZooDropButton::Receives(const std::string& itemId, Vec3 from) {
    constexpr int kDone = 1263;
    Sounds::Play("quest_hint");
    ButtonFlights::FlyInto(&Owner(), itemId, from);
    ShowTab("skin/check", Texts::Of(kDone), kTold);
}

// Bag

static bool IsAnimal(const BaseMoveCtl& item) { return GameModelManager::Instance().ZooZooInfo().Has(ToInt(item.Info()->itemId)); }

bool ZooBagButton::TakesIn(const BaseMoveCtl& item) const { return IsAnimal(item) && Zoo().BagHasRoom(); }
// Whoever is held over it begins to yawn.
void ZooBagButton::HeldOver(const BaseMoveCtl* item) {
    ZooDropButton::HeldOver(item);
    // This doesn't ask TakesIn, so an animal yawns over a full bag too.
    if (item && IsAnimal(*item))
        item->Owner().Get<BaseItem>()->PlayEffect("zoosleeps");
}

void ZooBagButton::Keep(int itemId) {
    Zoo().SetBagList(itemId);
    filled();
}

int ZooBagButton::WhyNot(const BaseMoveCtl& item) const {
    constexpr int kFull = 1264, kForAnimals = 1268;
    // TakesIn wants an animal and room for it, so an animal that is refused can only mean that the
    // bag is full.
    return IsAnimal(item) ? kFull : kForAnimals;
}

void ZooBagButton::TellRoom() {
    constexpr int kPlaces = 1287, kFirstThatBrings = 7, kLastThatBrings = 39;
    // Both ends count: level 7 and level 39 show the tab, 6 and 40 don't.
    if (Zoo()._level >= kFirstThatBrings && Zoo()._level <= kLastThatBrings)
        ShowTab("zoo/bag", "+4 " + Texts::Of(kPlaces), kTold);
}

// Decorations

bool ZooDecorateButton::TakesIn(const BaseMoveCtl& item) const {
    // A row in the table isn't enough: the item must also have size 1.
    return GameModelManager::Instance().ZooDecorateList().Has(ToInt(item.Info()->itemId)) && item.Info()->itemSize == 1;
}

void ZooDecorateButton::Keep(int itemId) { Zoo().SetDecorateList(itemId, Zoo()._decorateList.Get(itemId) + 1); }

namespace {
// While an animal is asked whether it wants to go into the bag, that one tells how many of its kind it holds.
class ZooBagCount : public Component {
public:
    void OnFirstFrame() override {
        const std::string& itemId = Owner().GetUp<BaseItem>()->Info()->itemId;
        auto count = std::ranges::count(Zoo()._bagList, ToInt(itemId));
        // No time is given, so the tab stays until OnDestroy hides it. With none of this kind in
        // the bag, no count is shown.
        if (m_bag = Scene::Find<ZooBagButton>(); m_bag && count > 0)
            m_bag->ShowTab(GameModelManager::Instance().IconOf(itemId), "×" + ToText(int(count)));
    }
    void OnDestroy() override {
        if (m_bag)
            m_bag->HideTab();
    }

private:
    Ref<ZooBagButton> m_bag;
};
}
COMPONENT(ZooBagCount, Component);
