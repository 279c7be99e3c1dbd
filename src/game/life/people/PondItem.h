#pragma once

#include "game/land/ItemPrefaScript.h"

// A small frog or snail. When the finest of its line is there it has done its part: it rests, and turns into something else
// at a tap.
class PondItem : public ItemPrefaScript {
public:
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    bool CanMerge() const override { return !IsPast() && ItemPrefaScript::CanMerge(); }
    void ClickPrefaItem() override;
    int TapHint() const override;

protected:
    bool Rests() const override { return IsPast() || ItemPrefaScript::Rests(); }

private:
    bool IsPast() const;
    std::string Next() const;
};
