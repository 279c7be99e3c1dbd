#include "IslandVisit.h"
#include "engine/core/Clock.h"
#include "game/life/pets/PetSystemCtl.h"
#include "game/maps/island/IsolaMapUI.h"

namespace {
class IslandPetsTest : public IslandVisit {
protected:
    void SetUp() override {
        IslandVisit::SetUp();
        Pets().OpenPetSystem();
        Arrive(LandActivityInfo::Wide);
    }
    static PetSystemCtl& Pets() { return PetSystemCtl::Instance(); }
    static void Help(int id) {
        Pets().data->petBuffGridDatas[0]->petid = 0;
        Pets().data->buffactivitynum = 1;
        Pets().AddPet(id)->level = 4;
        ASSERT_TRUE(Pets().ActivityPetBuff(*Pets().data->GetPetDataById(id)));
        Frames(2);
    }
    int SecondsToNext() {
        data.isolaStateInfo->tiLiNum = 10;
        data.isolaStateInfo->recoverTiLiTime = Clock::Now();
        return IsolaMapUI::UpdateRecoverTiLi();
    }
};
}

TEST_F(IslandPetsTest, WindBringsStaminaAndOneSeesWhoHelps) {
    EXPECT_EQ(SecondsToNext(), 180);
    Help(12023);
    EXPECT_EQ(SecondsToNext(), 138);
    EXPECT_FALSE(Scene::Find("petBuffbtn12028"));
    Help(12028);
    EXPECT_TRUE(Scene::Find("petBuffbtn12028"));
    EXPECT_FALSE(Scene::Find("petBuffbtn12026"));
    TakePicture("islandpets");
    Clock::Shift(5 * 3600);
    Frames(130);
    EXPECT_FALSE(Scene::Find("petBuffbtn12028")) << "its lantern is out";
    EXPECT_EQ(data.isolaStateInfo->GetIsolaMaxTili(), 75);
}
