/*
 * Lets the player drag a mark over the board and dig out the item under it. A drag creates the
 * mark, each move sets m_selectItem to an item that may go or to null, and the release either
 * drops the mark or asks. Yes leads to Dig, which plays for a while and then takes the item out;
 * the other answer lets it merge again. These ways end in DestroyRemoveItem, and the next drag can
 * start because m_removeItem then reads as empty.
 */
#include "game/land/RemoveItemCtl.h"

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/input/Collider.h"
#include "engine/sound/Sounds.h"
#include "engine/world/Grid.h"
#include "game/board/BaseItem.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "game/land/RemoveItemDlg.h"
#include "game/ui/MapSigns.h"
#include "game/ui/SideButtons.h"

COMPONENT(RemoveItemCtl, Component, ClickChanZi);

constexpr int kFunction = 8;

static const bool s_button =
    SideButtons::Add({"btns", 3, "cahzi", [] { return GameData::Instance().playInfo->FunIsOpen(kFunction); }});

void RemoveItemCtl::OnDragBegin(const Touch& touch) {
    // The mark outlives the drag while the question is open, so this also refuses a second drag
    // during that time.
    if (m_removeing || m_removeItem)
        return;
    Sounds::Play("remover_take");
    m_removeItem = Layouts::Create("removeMark", Scene::Find("itemParent"));
    SetDragPosition(touch);
    FadeTo(&Owner(), 0, 0.2f);
    // Listeners get 1 here and one 2 later, from OnDragEnd or from OnHide, whichever comes first.
    EventManager::dispatchEvent(EventType::REMOVEITEMEVENT, 1);
}

void RemoveItemCtl::OnDrag(const Touch& touch) {
    if (!m_removeing && m_removeItem)
        SetDragPosition(touch);
}

void RemoveItemCtl::SetDragPosition(const Touch& touch) {
    Cell cell = Grid::At(touch.world);
    Object* item = ItemCreateManager::Instance()->GetItemByLoacl(cell);
    auto look = PartOf<BaseItem>(item);
    const bool isPutBack = touch.over && touch.over->GetUp<RemoveItemCtl>();
    // Order matters: look and Info() are tested before they are followed, as a cell may hold
    // nothing.
    bool mayGo = !isPutBack && !MapSigns::Hides(touch) && look && look->Info() && look->Info()->isRemove == 1 && !look->Tile()->limit;
    m_selectItem = mayGo ? item : nullptr;
    m_removeItem->SetPosition(Grid::Centre(cell));
    m_removeItem->Find("green")->SetActive(mayGo);
    m_removeItem->Find("red")->SetActive(!mayGo);
}

void RemoveItemCtl::OnDragEnd(const Touch& touch) {
    if (m_removeing || !m_removeItem)
        return;
    EventManager::dispatchEvent(EventType::REMOVEITEMEVENT, 2);
    // A touch that ends in another phase counts as a no, even over an item that may go.
    if (!m_selectItem || touch.phase != Phase::Ended)
        return DestroyRemoveItem();
    // Hidden, not destroyed: Dig shows it again, and until then its presence keeps new drags away.
    m_removeItem->SetActive(false);
    Ask();
}

// It takes no part in merges while the question is open.
void RemoveItemCtl::Ask() {
    auto question = DialogManager::Open<RemoveItemDlg>("RemoveDlg");
    m_selectItem->Send("updateComposeState", false);
    question->UpdateView(m_selectItem->Get<BaseItem>()->Info()->itemId, [self = Ref<RemoveItemCtl>(this)] { self->Dig(); },
                         [self = Ref<RemoveItemCtl>(this)] {
                             // The item may have gone while the question was open; then there is
                             // just the mark to clear.
                             if (self->m_selectItem)
                                 self->m_selectItem->Get<BaseItem>()->updateCompose();
                             self->DestroyRemoveItem();
                         });
}

// What waits behind it in the same place comes up.
static void TakeOut(Object& item) {
    item.Get<BaseItem>()->PlayEffect("ItemBursts");
    if (auto felled = item.Get<KanFaItem>())
        felled->RemoveKanfaItem();
    else
        item.Send("DestroyItem");
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
}

void RemoveItemCtl::Dig() {
    constexpr float kSeconds = 1.5f;
    if (!m_selectItem)
        return DestroyRemoveItem();
    // Set before the rest, so that the drag methods and OnHide leave the mark alone while it digs.
    m_removeing = true;
    m_selectItem->Get<Collider>()->SetEnabled(false);
    m_removeItem->SetActive(true);
    RotateTo(m_removeItem->Find("ani"), -28, 0.25f).Sway();
    Shake(m_selectItem, {0.04f, 0.02f}, 12, kSeconds);
    After(m_removeItem, kSeconds, [self = Ref<RemoveItemCtl>(this)] {
        // Asked once more, since the item can vanish during the 1.5 seconds.
        if (self->m_selectItem)
            TakeOut(*self->m_selectItem);
        self->DestroyRemoveItem();
    });
}

void RemoveItemCtl::DestroyRemoveItem() {
    FadeTo(&Owner(), 1, 0.2f);
    if (m_removeItem)
        m_removeItem->Destroy();
    m_selectItem = nullptr;
    m_removeing = false;
}

// Out of a finger's hands. Once it has been put down, the question goes on without it.
void RemoveItemCtl::OnHide() {
    if (!m_removeItem || !m_removeItem->Active() || m_removeing)
        return;
    EventManager::dispatchEvent(EventType::REMOVEITEMEVENT, 2);
    DestroyRemoveItem();
}

void RemoveItemCtl::ClickChanZi() {
    if (!m_removeItem)
        DialogManager::Open("RemoveDescDlg");
}
