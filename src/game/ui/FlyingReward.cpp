#include "game/ui/FlyingReward.h"

#include "engine/draw/Image.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"

COMPONENT(FlyingReward, Component);

Object* FlyingReward::Create(const std::string& itemId, int share, Object* parent, Vec3 from) {
    Object* icon = Object::Create("reward", parent);
    icon->SetSize({54, 54});
    Image& image = icon->Add<Image>();
    image.touch = false;
    image.SetPicture(GameModelManager::Instance().IconOf(itemId));
    FlyingReward& reward = icon->Add<FlyingReward>();
    reward.m_itemId = itemId;
    reward.m_share = share;
    icon->SetPosition(from);
    return icon;
}

void FlyingReward::Settle() {
    if (int share = std::exchange(m_share, 0))
        Arrive(m_itemId, share);
}

void FlyingReward::Arrive(const std::string& itemId, int amount) {
    auto& profile = GameData::Instance().playInfoCtl;
    if (itemId == "2015")
        profile.AddCoin(amount);
    else if (itemId == "2075")
        profile.AddDiamond(amount);
    else if (itemId == "2077")
        profile.AddExp(amount);
    else if (itemId == "2078")
        profile.AddTiLiNum(amount);
    else if (itemId == "1955")
        profile.AddMagic(amount);
}
