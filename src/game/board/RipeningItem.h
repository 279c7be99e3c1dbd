#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/core/Object.h"
#include "engine/core/Task.h"
#include "engine/sound/Sounds.h"
#include "game/core/Texts.h"
#include "game/core/rows/MapTileInfo.h"

// Something that gives again and again: it ripens, a tap takes what it has, and it rests. Each map builds it on its own
// ordinary items and keeps the record. What finds no room stays in that record, and doesn't count as taken.
//     class Well : public RipeningItem<IsolaItem> { … };
//     COMPONENT(Well, IsolaItem);
template <class Ordinary>
class RipeningItem : public Ordinary {
public:
    void OnShow() override {
        Ordinary::OnShow();
        this->Start(WaitUntilRipe());
    }

    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override {
        Ordinary::updateItemSprite(tileInfo);
        Begin();
    }

    void ClickPrefaItem() override {
        if (!Remembers())
            return Ordinary::ClickPrefaItem();
        this->ClickAni();
        if (auto goods = Ripe(); goods.empty())
            TappedAtRest();
        else
            Take(std::move(goods));
    }

    int TapHint() const override { return Remembers() && !Ripe().empty() ? Texts::tapToCollect : Ordinary::TapHint(); }

    void GoBackWork() override {
        Ordinary::GoBackWork();
        if (Remembers())
            Forget();
    }

protected:
    // Its record: found or made when it stands on open land and is built, and then it goes where the item goes.
    virtual void Remember() = 0;
    virtual bool Remembers() const = 0;
    virtual void Forget() = 0;
    // What a tap gives now; nothing while it rests.
    virtual std::vector<std::string> Ripe() const = 0;
    // All but what is left was taken: saves that, and rests when nothing is.
    virtual void Taken(std::vector<std::string> left) = 0;
    virtual void TappedAtRest() {}
    virtual void ShowRipe() {}
    virtual void ShowRest() {}

    void Built() override {
        Ordinary::Built();
        Begin();
    }

    // What it has for the player, over it
    void ShowCrop() {
        auto goods = Remembers() ? Ripe() : std::vector<std::string>();
        if (!goods.empty()) {
            ShowRipe();
            return this->ShowItemTips(goods.front());
        }
        this->HideItemTips();
        if (Remembers())
            ShowRest();
    }

private:
    void Begin() {
        if (this->m_tileInfo->limit || !this->m_tileInfo->IsOpen() || this->Site())
            return;
        Remember();
        ShowCrop();
    }

    void Take(std::vector<std::string> goods) {
        if (!this->Board().CreateItemByList(goods, this->m_tileInfo->localPos, this->Owner().Position()))
            return;
        Sounds::Play("drop_object");
        Taken(std::move(goods));
        if (!this->Owner().Dying())
            ShowCrop();
    }

    Task WaitUntilRipe() {
        for (;;) {
            co_await Seconds(1);
            if (Remembers() && !this->HasItemTips())
                ShowCrop();
        }
    }
};
