#include "game/board/ItemShowTips.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"

COMPONENT(ItemShowTips, Component, ShowInDialog);

constexpr int kInLine = 6;
constexpr int kSharedItem = 21;  // stands apart: two families end in it

static bool Found(const std::string& itemId) {
    auto info = GameData::Instance().GetTuJianRewardInfo(itemId);
    return info && info->state != 0;
}

std::vector<Rec<TuJianInfo>> ItemShowTips::ChainOf(const std::string& itemId) {
    auto& tables = GameModelManager::Instance();
    std::vector<Rec<TuJianInfo>> chain;
    Rec<TuJianInfo> page = tables.GetTuJIanInfoByItemId(itemId);
    if (!page)
        return chain;
    for (const auto& run : tables.GetTuJianTypeList(tables.GetTuJianBuyBigType(page->bigType)))
        if (run.front()->type == page->type)
            chain = run;
    std::erase_if(chain, [](const auto& entry) { return entry->paixu == kSharedItem; });
    return chain;
}

Object* ItemShowTips::Open(const std::string& itemId, Vec3 pos, ItemCreateFactory* board) {
    Object* canvas = Scene::Find("Canvas");
    Object* panel = canvas && !ChainOf(itemId).empty() ? Layouts::Create("ItemTips", canvas) : nullptr;
    if (auto* tips = PartOf<ItemShowTips>(panel)) {
        tips->itemId = itemId;
        tips->pos = pos;
        tips->board = board;
        panel->SetAlpha(0);
    }
    return panel;
}

void ItemShowTips::ShowInDialog(const std::string& id) {
    itemId = id;
    pos = Owner().Position();
    m_scale = 0.8f;
    Owner().SetAlpha(0);
    Owner().Destroy(2);
}

void ItemShowTips::OnFirstFrame() {
    auto chain = ChainOf(itemId);
    int count = int(chain.size());
    // So many lines high, and no wider than its items.
    Owner().SetSize({27 + 97.f * float(std::clamp(count, 2, kInLine)), 27 + 97.f * float((count + kInLine - 1) / kInLine)});
    UpdateItem(chain);
    SetTitemTipsPost();
    Owner().SetAlpha(1);
    Owner().SetLocalScale(0.7f * m_scale);
    ScaleTo(&Owner(), m_scale, 0.16f).SetEase(Ease::OutBack);
}

void ItemShowTips::UpdateItem(const std::vector<Rec<TuJianInfo>>& chain) {
    Object* content = Owner().Find("content");
    Object* model = content->ChildAt(0);
    content->SetSize(Owner().Size());
    int maxUnLock = -2;
    std::vector<Object*> rows;
    for (size_t i = 0; i < chain.size(); ++i) {
        const std::string& id = chain[i]->itemId;
        Object* row = model->Copy(content);
        rows.push_back(row);
        Image* icon = row->Find("icon")->Get<Image>();
        icon->SetPicture("itemIcon/" + GameModelManager::Instance().GetPicByItemId(id));
        icon->Fit();
        if (Found(id))
            maxUnLock = int(i);
        else
            icon->SetLook(Look::Grey);
        row->Find("jiantou")->SetActive(i + 1 < chain.size() && i % kInLine != kInLine - 1);
        row->Find("effect")->SetActive(id == itemId);
        if (id == itemId) {
            PlayXxAni(row->Find("effect/one"), 1);
            PlayXxAni(row->Find("effect/two"), -1);
        }
        row->Find("num")->Get<Label>()->SetText(ToText(board ? board->GetItemNumById(id) : 0));
    }
    for (size_t i = 0; i < rows.size(); ++i)
        rows[i]->Find("lock")->SetActive(int(i) > maxUnLock + 1);
    model->SetActive(false);
}

// Two sparkles run around the item's cell, each on the other side of it.
void ItemShowTips::PlayXxAni(Object* sparkle, float side) {
    Sequence round = Sequence::On(sparkle);
    struct Step { Vec3 to; float seconds; };
    sparkle->SetLocalPosition(Vec3(30.7f, -19.6f) * side);
    for (Step step : {Step{{31.8f, -18.8f}, 0.3f}, {{26.4f, 27.1f}, 0.3f}, {{17.7f, 33.8f}, 0.28f}, {{-18.3f, 34.2f}, 1.2f}, {{-27.6f, 28.9f}, 0.27f}})
        round.Append(MoveLocal(sparkle, step.to * side, step.seconds).SetEase(Ease::Linear));
    round.SetLoops(-1);
}

// Above an item low on the screen and below a high one, drawn towards the middle.
void ItemShowTips::SetTitemTipsPost() {
    Vec2 view = View::Main()->WorldToView(pos);
    Vec2 place = Owner().Parent()->ToLocal(pos), size = Owner().Size();
    float away = size.y / 2 + 50;
    Owner().SetLocalPosition({place.x + (0.5f - view.x) * 1.3f * size.x, place.y + (view.y < 0.56f ? away : -away)});
}
