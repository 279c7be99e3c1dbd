/*
 * Opens the game's dialogs over the main map and then taps, leafs through, measures and closes
 * them. OpenFilled is the common way in: it picks a prepared opener from kOpeners, or opens a
 * layout by name and applies its entry from kFilled, and hands back the object or null. Openers
 * write straight into shared state such as GameData, Store, CommondInfo and the events' runs, and
 * much of it stays for the dialogs after them. Tests therefore greet the popup queue anew and
 * clear the canvas between dialogs where leftovers would matter. The last tests open dialogs with
 * nothing prepared, or with layout files damaged on purpose in a temporary folder.
 */
#include <filesystem>
#include <fstream>
#include <functional>
#include <map>

#include "Readable.h"
#include "SeenArrow.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Files.h"
#include "engine/data/Store.h"
#include "engine/draw/DrawOrder.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/input/Input.h"
#include "engine/input/SecondTap.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/RecyclingList.h"
#include "engine/widgets/Toggle.h"
#include "engine/widgets/Veil.h"
#include "game/board/CountTimeScript.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/UseBaoshi.h"
#include "game/calendar/PrizeDlg.h"
#include "game/calendar/ChainShow.h"
#include "game/calendar/RestDlg.h"
#include "game/calendar/TrailReward.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Language.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/LandRows.h"
#include "game/core/rows/ProducerRows.h"
#include "game/core/rows/TaskRows.h"
#include "game/events/balloons/BalloonEvent.h"
#include "game/events/beast/BeastPrinceEvent.h"
#include "game/events/buffdrop/BuffDropEvent.h"
#include "game/events/cakes/MergeCakeEvent.h"
#include "game/events/candy/CandySprintEvent.h"
#include "game/events/cave/PotholingEvent.h"
#include "game/events/chapters/IsolaGradeEvent.h"
#include "game/events/chestnuts/WhackMoleEvent.h"
#include "game/events/christmas/ChristmasEvent.h"
#include "game/events/coast/SeaboardPreview.h"
#include "game/events/costumes/DressEvent.h"
#include "game/events/dice/DiceEvent.h"
#include "game/events/drinks/MakeDrinkEvent.h"
#include "game/events/festival/StreetEvent.h"
#include "game/events/fireworks/FireworksEvent.h"
#include "game/events/fishing/FishEvent.h"
#include "game/events/foodstall/FoodActEvent.h"
#include "game/events/forge/ForgeEvent.h"
#include "game/events/ice/KnockIceCubesEvent.h"
#include "game/events/lanterns/LotteryDrawEvent.h"
#include "game/events/lucky/IsolaActEvent.h"
#include "game/events/missions/MissionEvent.h"
#include "game/events/pumpkins/DressPumpkinEvent.h"
#include "game/events/recycle/RecycleDataCtl.h"
#include "game/events/rescue/RescueEvent.h"
#include "game/events/riddle/MagicEvent.h"
#include "game/events/spending/TiLiActivity.h"
#include "game/events/spending/TiLiSuns.h"
#include "game/events/stars/StarEvent.h"
#include "game/events/tavern/BeerGameEvent.h"
#include "game/land/BuyLandDiaLog.h"
#include "game/land/DecorateDlg.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/LandHourRewardPanel.h"
#include "game/land/ParachutePanel.h"
#include "game/land/RemoveItemDlg.h"
#include "game/land/SunShineDialog.h"
#include "game/land/UseRedWorkerNotenough.h"
#include "game/life/people/BuyDialog.h"
#include "game/life/people/MagicFrogDlg.h"
#include "game/life/pets/PetNews.h"
#include "game/life/producers/CreatureUpgradesDialog.h"
#include "game/life/producers/DxUpgrade.h"
#include "game/life/producers/GetRedAnimalDlg.h"
#include "game/life/producers/HowtoUngradeDlg.h"
#include "game/life/producers/StatueDlg.h"
#include "game/life/producers/StatueGifts.h"
#include "game/life/producers/StatueLevelUpGiftPanel.h"
#include "game/life/producers/StatueUpGradeDialog.h"
#include "game/life/tasks/Recipes.h"
#include "game/life/tasks/TaskCompleteDlg.h"
#include "game/life/tasks/TaskDialog.h"
#include "game/maps/EnterSceneItem.h"
#include "game/maps/island/IslandRuns.h"
#include "game/maps/island/IslandTasks.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/LandEnergy.h"
#include "game/maps/island/LandMainTaskComplete.h"
#include "game/maps/island/LandPlotPanel.h"
#include "game/maps/island/LandStateDlg.h"
#include "game/maps/island/LandTaskDialog.h"
#include "game/maps/town/FairytownDialogs.h"
#include "game/maps/valley/ExplorModel.h"
#include "game/maps/valley/ExplorOpenCtl.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooMessages.h"
#include "game/net/NetManager.h"
#include "game/net/ServiceRecords.h"
#include "game/player/avatars/GetHeadPanel.h"
#include "game/player/avatars/HeadModel.h"
#include "game/player/gallery/EndPanel.h"
#include "game/player/gallery/FindFaultSetPanel.h"
#include "game/player/gallery/LevelScreen.h"
#include "game/player/gallery/Locks.h"
#include "game/player/rankings/RankingListDataCtl.h"
#include "game/player/rankings/RankingListItem.h"
#include "game/player/settings/CummunityPanel.h"
#include "game/player/start/FoundDialog.h"
#include "game/shop/goods/BuyLandStarTicketDlg.h"
#include "game/shop/goods/DialogShop.h"
#include "game/shop/goods/GoldBuyDlg.h"
#include "game/shop/goods/PackDlg.h"
#include "game/shop/goods/TiLiShop.h"
#include "game/shop/goods/TiliBank.h"
#include "game/shop/offers/DxCompPay.h"
#include "game/shop/offers/JumpCdPay.h"
#include "game/shop/offers/OneAddOnePay.h"
#include "game/shop/passes/Season.h"
#include "game/story/StoryDialog.h"
#include "game/story/StoryDialogNew.h"
#include "game/story/StroyDialogNoRole.h"
#include "game/ui/BoxDescDialog.h"
#include "game/ui/CdDialog.h"
#include "game/ui/CostDiamond.h"
#include "game/ui/Costly.h"
#include "game/ui/DescDialog.h"
#include "game/ui/DescDialogTwo.h"
#include "game/ui/FreshConfigDlg.h"
#include "game/ui/NewGetRewardDlg.h"
#include "game/ui/OpenBoxDlgNew.h"
#include "game/ui/Pages.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/QuestionDlg.h"
#include "game/ui/Rewards.h"
#include "game/ui/UITipsManager.h"
#include "tests/TempFolder.h"
#include "tests/game/GameTest.h"
#include "tests/game/shop/offers/PetCards.h"

namespace {
// Every dialog of the game, opened over the main map as its openers do. With LOOK=FOLDER each leaves its picture
// there, and squeezed.txt; SIZE=1000x750, LANGUAGE=dy and ONLY="CdDialog DialogDec" choose how and which.
class DialogsTest : public GameTest {
protected:
    // The order matters: the size is read before the base fixture sets up, the player's values are
    // written after ReadPlayer and before initGameData, and the main scene is loaded last, when
    // player and language stand. The openers below assume a player of level 8 in that scene unless
    // they set another level themselves.
    void SetUp() override {
        // Takes the form 1000x750. sscanf leaves alone what it can't read, so a bare 1000 changes
        // the width and keeps the fixture's height.
        if (const char* size = std::getenv("SIZE"))
            std::sscanf(size, "%dx%d", &width, &height);
        GameTest::SetUp();
        // Points the network at the local machine, so what a dialog asks for on opening doesn't
        // reach a real server. The ranking list in kFilled counts on getting no answer and brings
        // its own rows.
        NetManager::SetServer("http://127.0.0.1:1/", "", "");
        Store::SetInt("GuideId", 100);
        Store::SetInt("isBuyGrowthFund", 0);
        auto& game = GameData::Instance();
        ReadPlayer();
        // The FirstImpulse opener sets these back to zeros for its own dialog; here they are ones,
        // so the other dialogs start from a different state than that one.
        game.playInfo->firstImPage = {1, 1, 1};
        game.playInfo->playerLevel = 8;
        game.playInfo->roleLevel = 2;
        game.playInfo->playerName = "Goldilocks";
        game.initGameData();
        // Chosen before the scene is loaded, so that the main map is already built in this
        // language and not switched afterwards.
        if (const char* language = std::getenv("LANGUAGE"))
            Speak(language);
        CommondInfo::NameScene = "MainScene";
        Scene::Load("MainScene");
        // One second at the 60 frames a second on which the waits here are reckoned. It lets the
        // map come in before a dialog is laid over it.
        Frames(60);
    }
    // These containers are static or belong to a singleton and outlive a test. The openers for the
    // community news, the calendar's offers and the e-mail fill them, so without this the next
    // test would start with their entries.
    void TearDown() override {
        GameTest::TearDown();
        CommondInfo::cummunityInfos.clear();
        CommondInfo::activityDic.Clear();
        GameData::Instance().emailRewardInfo = nullptr;
    }
};
}

// Lets a table entry be written for a dialog's own type while the table stores functions on
// Object. D is named by hand and F is deduced from the lambda. The component is dereferenced at
// once, so the layout under that key must carry a D on its root object; With<Recipes> on a layout
// without Recipes would go through a null component.
template <class D, class F>
static std::function<void(Object&)> With(F fill) {
    return [fill](Object& dialog) { fill(*dialog.Get<D>()); };
}

// What openers pass
static const std::map<std::string, std::function<void(Object&)>> kFilled{
    {"recipes", With<Recipes>([](auto& dialog) { dialog.levels = {12}; })},
    {"StoryDialog", With<StoryDialog>([](auto& story) { story.UpdateBySotryId(25); })},
    {"StroyDialogNew", With<StoryDialogNew>([](auto& story) { story.UpdateBySotryId(12140); })},
    {"StroyDialogNoRole", With<StroyDialogNoRole>([](auto& story) { story.UpdateBySotryId(70); })},
    {"CostDiamond", With<CostDiamond>([](auto& dialog) { dialog.UpdateView({"itemIcon/1730", "x3", "Silver Herb Chest", {{"itemIcon/2075", "x12000"}}}, 1250); })},
    {"DialogShop", With<DialogShop>([](auto& dialog) {
         // The shop has to be among the opened functions before AwakeUI is called again, since the
         // dialog was already opened by the time this runs. The page is chosen last, so that
         // AwakeUI can't set it back.
         GameData::Instance().playInfo->openFunList = {PlayInfo::Shop};
         dialog.AwakeUI();
         dialog.currentPage = DialogShop::Materials;
     })},
    {"BuyLandTicket", With<BuyLandStarTicketDlg>([](auto& dialog) {
         // Pairs of item id and count, eight of them, to give the list a realistic length. The
         // price set after it gets a callback that does nothing, so a purchase here hands out no
         // goods.
         dialog.InitItemList({{2078, 80}, {2075, 30}, {1730, 1}, {2115, 1}, {2015, 900}, {1740, 1}, {2130, 1}, {2140, 1}});
         dialog.Price().AskFor(CostDiamond::GoldenPass(), 500, [] {});
     })},
    {"GoldBuyDlg", With<GoldBuyDlg>([](auto& dialog) { dialog.UpdatePanel({43210}); })},
    {"BuyDialog", With<BuyDialog>([](auto& dialog) { dialog.itemDic = {{"860", 2}, {"1000", 1}, {"1060", 3}}; })},
    {"CdDialog", With<CdDialog>([](auto& dialog) {
         GameData::Instance().isOpenGoldAct = 1;  // which adds a line
         dialog.ShowWork("itemIcon/130");
         dialog.UpdateLeftTime(1754, true);
         // Put back as soon as the dialog is filled, because GameData is shared and the extra line
         // would otherwise turn up in dialogs opened later.
         GameData::Instance().isOpenGoldAct = 0;
     })},
    {"RankingListDlg", [](Object& dialog) {
         // The rows are set 0.3 s after opening, when the dialog has had time to deal with a
         // request that nobody answers; filled at once, they could be overwritten by that.
         // VisitAll waits 70 frames before it looks, well over the 18 that this takes.
         constexpr float kNobodyAnswers = 0.3f;
         After(&dialog, kNobodyAnswers, [&dialog] {
             // Static, since the list asks for its rows through the lambda below, which captures
             // nothing and may run long after this callback has returned.
             static const std::vector<const char*> kNames{"Marigold", "Tom Thimble", "Brombeere", "みどり", "Nocciola", "Old Oak", "Petit Pois"};
             dialog.Find("view/note")->SetAlpha(0);
             auto list = dialog.Find("view/list")->Get<RecyclingList>();
             list->fill = [](int index, Object& row) {
                 auto player = std::make_shared<RankingListServerRankInfo>();
                 player->ranking = index + 1;
                 player->nickname = kNames[size_t(index)];
                 // Every second row of the head table, to show different pictures: index 0 takes
                 // row 1 and index 6 takes row 13. at() throws if the table has fewer than 14
                 // rows.
                 player->used_id = ToText(HeadStateInfo::Rows().at(size_t(2 * index + 1))->id);
                 // ValueOf gives a reference into the record, which is written here. Levels fall
                 // by three from row to row, 46, 43, 40 and so on to 28 for the seventh, so they
                 // agree with the ranking.
                 RankingListItem::ValueOf(*player, RankingListDataCtl::Level) = 46 - 3 * index;
                 row.Get<RankingListItem>()->UpdateRankInfo(player, RankingListDataCtl::Level);
             };
             // Comes after fill has been set, as the rows are made from this count and need fill
             // to get their content. Seven names give seven rows, which keeps the index into
             // kNames in range.
             list->SetCount(int(kNames.size()));
         });
     }},
    {"UseRedWorkerNotenough", With<UseRedWorkerNotenough>([](auto& dialog) { dialog.UpdateTime(5000); })},
    {"DialogBoxDesc", With<BoxDescDialog>([](auto& dialog) { dialog.UpdateDescItem("1720"); })},
    {"DialogDec", With<DescDialog>([](auto& dialog) { dialog.UpdateDesc("2842", false, 1280); })},
    {"DialogDecTwo", With<DescDialogTwo>([](auto& dialog) { dialog.UpdateDesc(1911, 1298); })},
    {"FreshConfigDlg", With<FreshConfigDlg>([](auto& dialog) { dialog.InitConfigUI(1250, 1, 570, 639, {}); })},
    {"GetHeadPanel", With<GetHeadPanel>([](auto& panel) { panel.OpenPanel(2); })},
    {"BeastPrinceFrame", With<GetHeadPanel>([](auto& panel) { panel.OpenPanel(10); })},
    {"ChapterFrame", With<GetHeadPanel>([](auto& panel) { panel.OpenPanel(IsolaGradeEvent::kFrame); })},
    {"IsolaActFrame", With<GetHeadPanel>([](auto& panel) { panel.OpenPanel(IsolaActEvent::kFrame); })},
    {"IslandFrame", With<GetHeadPanel>([](auto& panel) { panel.OpenPanel("touxiang_fox"); })},
    {"NewGetRewardDlg", With<NewGetRewardDlg>([](auto& dialog) {
         dialog.InitRewardPanel({{2015, 500}, {2075, 20}, {1720, 2}, {60, 3}}, {});
     })},
    {"OpenBoxDlgNew", With<OpenBoxDlgNew>([](auto& dialog) { dialog.UpdateBoxInfo("1720", "0,0,0"); })},
    {"ParachutePanel", With<ParachutePanel>([](auto& dialog) { dialog.init("310", 16, true, nullptr); })},
    {"SelectBoxConfigPanel", With<SelectBoxConfig>([](auto& dialog) { dialog.InitPanel("60", "x3"); })},
    {"BeerGameComplete", With<ChainShow>([](auto& show) { show.story = 0; })},  // it would come over the next ones
    {"ChristmasComplete", With<ChainShow>([](auto& show) { show.story = 0; })},
    {"TaskCompDlg", With<TaskCompleteDlg>([](auto& dialog) { dialog.UpdateDlg({2060}); })},
    {"taskdialog", With<TaskDialog>([](auto& dialog) {
         // The task has to exist in the model before the dialog is told to show it by the same id.
         TaskModel::Instance().CreateTaskInfo(2060);
         dialog.UpdateTaskInfo(2060);
     })},
    {"DialogStatueReward", With<StatueUpGradeDialog>([](auto& dialog) {
         // Stars, experience and a running job are set before UpdateState, which is handed the
         // finished record; changes made after it would not be sure to show.
         auto statue = StatueModel::Instance().GetStateInfoByType("390");
         statue->curStar = 2, statue->curExp = 140;
         StatueStateInfo::JobOf(statue).Begin(9000);
         dialog.UpdateState(statue);
     })},
    {"CreatureUpgradesDlg", With<CreatureUpgradesDialog>([](auto& dialog) {
         auto statue = StatueModel::Instance().GetStateInfoByType("390");
         statue->curStar = 2;
         dialog.UpdatePanel(statue);
     })},
    {"GetRedAnimalDlg", With<GetRedAnimalDlg>([](auto& dialog) { dialog.UpdatePanel("4811"); })},
    {"DxCompPay", With<DxCompPay>([](auto& dialog) { dialog.roleId = "30"; })},
    {"RoleAwakePay", With<DxCompPay>([](auto& dialog) { dialog.roleId = "54"; })},
    {"BuyLandDialog", With<BuyLandDiaLog>([](auto& dialog) { dialog.OpenUpDateDlg(LandRows::GetMainUnLock(25)); })},
    {"LandHourRewardPanel", With<LandHourRewardPanel>([](auto& dialog) {
         // Started 9000 s, or two and a half hours, ago, so that something has gathered to be
         // shown. The id in the record and the one used to look up the hourly rules are the same
         // and have to stay so.
         auto info = std::make_shared<LimitItemInfo>(LimitItemInfo{.itemId = 2481, .changTimes = 2, .startTime = Clock::Now() - 9000});
         dialog.SetLimitInfo(ProducerRows::GetHourLimiInfo(2481), info);
     })},
    {"MagicFrog", With<MagicFrogDlg>([](auto& dialog) {
         dialog.m_lastFrogInfo = std::make_shared<LastFrogInfo>(LastFrogInfo{"1041", "0,0,0", Clock::Now() - 9000, 2, ""});
     })},
    {"DecorateDlg", With<DecorateDlg>([](auto& dialog) {
         // The type and the first field of the look are both 100, so the look that the player is
         // given belongs to the kind that the dialog shows.
         dialog.type = 100;
         auto look = std::make_shared<AoxianDecorateInfo>(AoxianDecorateInfo{"100", "100_1", 1, 0});
         GameData::Instance().playInfoCtl.AddAoxianItem(look);
     })},
    {"SunDiaLog", With<SunShineDialog>([](auto& dialog) {
         // Picks three rows from the middle of the table; the highest index means that it must
         // have at least twelve.
         const auto& rows = ProducerRows::sunShineList();
         dialog.UpdateList({rows[6], rows[8], rows[11]}, nullptr);
     })},
    {"LandStateDlg", With<LandStateDlg>([](auto& dialog) { dialog.level = 4, dialog.gift = {2079, 30}; })},
    {"PreviewDlg", [](Object&) { GameData::Instance().playInfo->playerLevel = 8; }},
    {"GetDiceMInePanel", [](Object& panel) { panel.At<Image>("view/icon").SetPicture("itemIcon/2492"); }},
    {"ItemFenjie", [](Object& dialog) {  // as the valley's things fill it
         dialog.At<Image>("view/item").SetPicture("itemIcon/1910");
         dialog.At<Image>("view/icon").SetPicture("itemIcon/1900");
         dialog.At<Label>("view/icon/num").SetText("×12");
     }},
    {"LotteryDrawRewardDlg", [](Object& dialog) { dialog.At<Image>("view/img").SetPicture("itemIcon/12505"); }},
    {"LandXiuFuShuoMing", [](Object& dialog) {  // as an island's ruins fill it
         // Writing std::pair for the first entry fixes the element type of the list; the braced
         // entries after it carry no type of their own and are converted to it. Without it the
         // loop would not compile.
         for (auto [part, picture] : {std::pair("img1", "itemIcon/5665_1"), {"needIcon", "itemIcon/1910"}, {"img2", "itemIcon/5665"}})
             dialog.At<Image>("view/" + std::string(part)).SetPicture(picture);
     }},
    {"IsolaTipDlg", [](Object& dialog) { dialog.At<Image>("view/icon").SetPicture("itemIcon/5661"); }},
    {"LandDescDlg", With<LandDescDlg>([](auto& dialog) { dialog.UpdateDescItem(26); })},
    {"RemoveDlg", With<RemoveItemDlg>([](auto& dialog) { dialog.UpdateView("60", [] {}, [] {}); })},
    {"UseBaoshi", With<UseBaoshi>([](auto& dialog) { dialog.itemId = "330"; })},
};

// Gives the order board four orders in four different states, and a stock in the bag. The old list
// is emptied first, so opening the board a second time shows four orders again and not eight.
static void WishForMeals() {
    auto& game = GameData::Instance();
    game.orderInfoList.clear();
    game.bagDic["860"] = 5;
    game.bagDic["1000"] = 2;
    constexpr OrderInfo::StateType kStates[] = {OrderInfo::complete, OrderInfo::materialEnough, OrderInfo::materialNotEnough,
                                                OrderInfo::inproduction};
    for (int i = 0; i < 4; ++i) {
        // For i = 0, 1, 2, 3 this takes orders 3, 0, 5 and 6 of the list for level 8, which must
        // hold at least seven. The people who order go by i + 1, so they are those of role levels
        // 1 to 4.
        Rec<OrderInfo> order = TaskRows::GetOrderListByLevel(8)[size_t(i == 1 ? 0 : i + 3)];
        order->roleId = CommonUtils::GetRoleItemIdByRoleLv(i + 1);
        order->state = kStates[i];
        order->leftTime = 160;
        game.orderInfoList.push_back(order);
    }
}

// A star event that runs, with rewards to take
static void RunStars(int id = StarEvent::Build, int reached = 2) {
    // Builds a run with a level for each row of the event's table and replaces the one that was
    // there. The run is in place before anything is asked of the event, because Needed() below is
    // answered by an event that should already know its level.
    StarEvent& event = StarEvent::Of(id);
    event.run = std::make_shared<BuildActStateInfo>();
    for (const auto& row : event.GetKind().levels()) {
        // A copy of the table's row, since the states set on the next line belong to this run and
        // must not be written into the table shared by the others.
        auto level = std::make_shared<BuildActInfo>(*row);
        // The lower half of the reached levels gets 2, the rest of them 1, and those above 0. With
        // reached = 6, levels 1 to 3 get 2, levels 4 to 6 get 1 and level 7 gets 0; with the
        // default 2, level 1 gets 2 and level 2 gets 1.
        level->state1 = level->state2 = row->level <= reached / 2 ? 2 : row->level <= reached ? 1 : 0;
        event.run->m_buildActList.push_back(level);
    }
    event.run->actId = id;
    event.run->startTime = Clock::Now() - 3600;
    event.run->actState = BuildActStateInfo::Running;
    event.run->nowLevel = reached;
    // Two thirds of the way to the next step, in whole numbers: if 50 are needed, 100 / 3 gives
    // 33. Multiplying first matters, as 2 / 3 alone would be 0.
    event.run->starNum = event.Needed() * 2 / 3;
}

// Returns a function and does nothing yet, because the table of openers is built before the game
// has been set up. The id is captured by value, so it is still there when the function is called.
static std::function<void()> BuildTower(int id) {
    return [=] {
        // The runs of all five kinds are cleared first, so the one opened stands alone whichever
        // tower was visited before it.
        for (int other : {StarEvent::Build, StarEvent::Merge, StarEvent::Chest, StarEvent::Order, StarEvent::Stamina})
            StarEvent::Of(other).run.Clear();
        RunStars(id, 6);
        DialogManager::Open(StarEvent::Of(id).GetKind().world, "");
    };
}

// Half a picture, and a video that rests
static void Dine(const char* dialog) {
    // The run is replaced whole on each call, so the three dialogs that come through here start
    // from the same state, whatever a tap in an earlier one has changed. Times are counted back
    // from now, which keeps the run fresh whenever the tests are run.
    FoodActEvent::Instance().run = std::make_shared<FoodActData>(FoodActData{
        .openTime = Clock::Now() - 60, .jifenSum = 9, .rewardLevel = 2, .getRewardList = {1, 2}, .pintuList = {1, 2, 3, 8, 9, 10, 16, 31}, .cdtime = Clock::Now() - 9});
    DialogManager::Open(dialog, "");
}

// A week with two errands, and one that is done
static void Dance(const char* dialog) {
    // Shared by four dialogs of this event. As above, a new run is made for each, so points and
    // errands don't add up from one to the next.
    DressPumpkinEvent::Instance().run = std::make_shared<DressPumpkinInfo>(
        DressPumpkinInfo{.openTime = Clock::Now() - 60, .openDays = 5, .jifenSum = 9, .curLevel = 4,
                         .getRewardListo = {1, 2, 3}, .costTili = 20, .curLine = 1, .dressList = {"10931", "10932", "10933"},
                         .guidStep = 1});
    DialogManager::Open(dialog, "");
}

// Prepares a walk on which the given number of steps is done. With a layout's name it opens that
// layout; with null it opens the trail's reward dialog for this event, which isn't opened by name.
static void Wander(const char* dialog, int steps) {
    Store::SetInt("isIsolaActGuid", 2);
    // A reference to the event's own pointer, so the steps appended below land in the run that the
    // dialog will read.
    auto& run = IsolaActEvent::Instance().run = std::make_shared<IsolaActInfo>(
        IsolaActInfo{.openTime = Clock::Now() - 60, .jifenSum = 30, .getRewardList = {8}, .changeItemNum = 3,
                     .isolaList = {"10521", "10522", "10523"}});
    // Steps are stored as text: five steps give "1" to "5", which the main dialog is opened with,
    // while the reward dialog gets just "1".
    for (int step = 1; step <= steps; ++step)
        run->getChangePro.push_back(ToText(step));
    if (dialog)
        DialogManager::Open(dialog, "");
    else
        TrailReward::Open(IsolaActEvent::Instance());
}

static void Tell(const char* dialog) {
    // Written before the dialog opens, as a guide is decided on opening; a guide on top would hide
    // what is to be looked at.
    Store::SetInt("secondChapterGuide", 2);
    IsolaGradeEvent::Instance().run = std::make_shared<IsolaGradeInfo>(
        IsolaGradeInfo{.openTime = Clock::Now() - 60, .jifenSum = 9, .changeItemNum = 2, .getChangePro = {"201", "202"},
                       .isGetFinReward = 1, .useTili = 70, .choseKuang = "2261"});
    DialogManager::Open(dialog, "");
}

static void Cook(const char* dialog) {
    // This event's state is a time in the Store and not a run object, so a minute ago is enough to
    // have it going.
    Store::SetInt("orderSpeedTime", Clock::Now() - 60);
    DialogManager::Open(dialog, "");
}

// Fills the run alone and leaves opening to the caller. Two of the tasks are new and one is
// completed, so both looks of a task can be seen at once.
static void TidyUp() {
    auto& run = RecycleDataCtl::Instance().run;
    run = std::make_shared<RecycleData>(RecycleData{.lineid1 = 390, .lineid2 = 490, .icon1 = 390, .icon2 = 490, .cureScore = 120});
    // 90000 s are 25 hours, which puts the run into its second day.
    run->openTime = Clock::Now() - 90000;
    run->getscrorerewards = {1};
    run->task1 = std::make_shared<RecycleTask>(RecycleTask{.taskId = 3, .isFirstOpen = true});
    run->taks2 = std::make_shared<RecycleTask>(RecycleTask{.taskId = 16, .isFirstOpen = true});
    run->task3 = std::make_shared<RecycleTask>(RecycleTask{.taskId = 26, .completesate = true});
}

// The mission's kind knows its layout, so the fire and the ship go through the same lines and
// differ in the number passed.
static void Rescue(int mission) {
    MissionEvent& event = MissionEvent::Of(mission);
    event.run = std::make_shared<OutfireInfo>(OutfireInfo{.openTime = Clock::Now() - 60, .jifenSum = 20, .getRewardList = {10}});
    DialogManager::Open(event.GetKind().layout, "");
}

// A run as the server announces it, somewhat played
template <class Event>
static std::function<void()> Begun(int number, const char* opener, int points, std::type_identity_t<void (*)(Event&)> fill = [](Event&) {}) {
    // Takes the way through the calendar instead of setting a run by hand, so the event starts
    // itself with its own defaults. The caller names the event's type, and fill may then adjust
    // the run. Since fill is a plain function pointer, the lambdas given for it in the table can't
    // capture anything.
    return [=] {
        // Lessons of several events are marked as seen, whichever event is asked for, so that no
        // lesson covers the dialog.
        for (const char* lesson : {"magicguid", KnockIceCubesEvent::kLesson, "lotterydrawguid", "mergecakeguid", "knockIceTrackGuide"})
            Store::SetInt(lesson, 3);
        Store::SetInt("dicefirstopen", 1);
        auto entry = std::make_shared<ActivityServerInfo>();
        entry->activity_number = number;
        entry->scope = 1;
        entry->activity_time = ToText(Clock::Now());
        entry->activity_param = "20";
        GameData::Instance().playInfo->playerLevel = 12;
        // The entry must be in the calendar before the tick on the next line, which is called by
        // hand so that the event needn't wait for a second to pass. AddPoints and the fill
        // functions come after it, because they work on the run that it starts.
        CommondInfo::activityDic[number] = entry;
        TimedEvent::EachSecond();
        Event& event = Event::Instance();
        event.AddPoints(points);
        fill(event);
        // The event that has just started may have queued its own greeting. Left there, it could
        // open over the dialog that the opener brings.
        PopupQueue::DropFromList(event.GetPlan().popup);
        // The opener can be left out by a caller who wants the run and opens something else
        // afterwards, as SellsPass does.
        if (*opener)
            DialogManager::Call(opener);
    };
}

template <class Event>
static std::function<void()> SellsPass(int number, const char* layout) {
    return [=] {
        // Begun gives back a function, and the second pair of brackets calls it on the spot. The
        // run stands with two points before the pass's layout is opened by name.
        Begun<Event>(number, "", 2)();
        DialogManager::Open(layout, "");
    };
}

static void Paint() {
    // Works like the other events set by hand: a fresh run that opened a minute ago, part of its
    // rewards taken, and then the layout.
    StreetEvent::Instance().run = std::make_shared<StreetData>(StreetData{
        .openTime = Clock::Now() - 60, .jifenSum = 230, .getRewardList = {12, 35}, .tilinum = 23, .roleList = {"11421", "11422"}});
    DialogManager::Open("StreetDlg", "");
}

static void GoDown() {
    PotholingEvent& event = PotholingEvent::Instance();
    // Also used by the entry for the cave's reward, which opens the cave first and then acts in
    // it. The current task is made here too, so there is something to exchange.
    event.run = std::make_shared<PotholingData>(PotholingData{
        .openTime = Clock::Now() - 60, .rewardLevel = 2, .jifenSum = 3, .getRewardList = {1},
        .curTask = std::make_shared<PotholingTaskInfo>(PotholingTaskInfo{3, 2, "12712,1;12711,2", "1910,1960,2080,1720", "5,3,2,1"})});
    DialogManager::Open("PotholingDlg", "");
}

// One function for both animals, whose points, pictures and texts come from the event's kind. The
// layout is opened last, when the rewards stand in the run.
static void Help(int animal) {
    RescueEvent& event = RescueEvent::Of(animal);
    auto& run = event.run = std::make_shared<SaveDragonInfo>(SaveDragonInfo{
        .openTime = Clock::Now() - 60, .jifenSum = 40, .getRewardList = {10}, .curTaskItem = "1910", .curTaskReward = "10216"});
    // One reward for each step in the kind's points, with ids 10, 20, 30 and so on. Pictures and
    // texts are numbered on from the first one, so step 2 (i = 1) has id 20 and the picture after
    // the first. The first step gets state 2, the second 0 and later ones 1, to show the three
    // looks side by side.
    for (int i = 0; i < int(event.GetKind().points.size()); ++i)
        run->rewardList.push_back(std::make_shared<SaveDragonRewardInfo>(SaveDragonRewardInfo{
            .id = 10 * (i + 1), .icon = std::to_string(event.GetKind().firstThing + i), .jifen = 50, .desc = event.GetKind().firstText + i,
            .state = i == 0 ? 2 : i == 1 ? 0 : 1}));
    DialogManager::Open(event.GetKind().layout, "");
}

static std::function<void()> WithStars(const std::string& layout) {
    return [=] {
        RunStars();
        // The offers are opened through their layouts alone, so the times that they read are set
        // here, a minute back. Setting all five keeps this the same for whichever offer is opened.
        for (const char* offer : {"buildBuytime", "mergeBuytime", "boxBuytime", "orderBuytime", "useTiliBuytime"})
            Store::SetInt(offer, Clock::Now() - 60);
        DialogManager::Open(layout, "");
    };
}

// An offer that the calendar brings today. It shows itself the first time.
static std::function<void()> OnSale(int id, const char* dialog, const char* opener) {
    // Puts the offer into the calendar as of now, raises the player to level 10 and ticks the
    // events once by hand. After that the dialog either comes by itself or is called.
    return [=] {
        ActivityServerInfo entry{.activity_number = id, .activity_time = ToText(Clock::Now()), .scope = 1};
        CommondInfo::activityDic[id] = std::make_shared<ActivityServerInfo>(entry);
        GameData::Instance().playInfo->playerLevel = 10;
        TimedEvent::EachSecond();
        // A little over two seconds, enough for an offer that greets the player by itself. Calling
        // the opener before that could bring the same dialog twice.
        Frames(130);
        // On a second visit in the same test, as VisitAll makes, the offer has already shown
        // itself, and the opener is what brings it.
        if (!DialogManager::IsOpen(dialog))
            DialogManager::Call(opener);
    };
}

// A player has got somewhere on an island, whose time is up or not. Nothing comes by itself at this level.
// An expedition on which much has been found
static std::function<void()> Explore(const std::string& dialog) {
    return [=] {
        ExplorModel& model = ExplorModel::Instance();
        ExplorOpenCtl& ctl = ExplorOpenCtl::Instance();
        // Drops what the model keeps of an earlier expedition; otherwise the tasks appended below
        // would add to those of the last dialog.
        model.Forget();
        auto run = std::make_shared<ExplorOpenData>();
        run->explordId = ExplorOpenCtl::id;
        run->opentime = Clock::Now() - 3600;
        run->tilibankdata = std::make_shared<TiliBankData>();
        run->explorSprintData = std::make_shared<ExplorSprintData>();
        // Six things are found, with gaps at 50004 and 50007, and two of the six have had their
        // reward taken. So found, rewarded and missing things appear together.
        run->hasGetItems = {50001, 50002, 50003, 50005, 50006, 50008};
        run->hasRewardItems = {50001, 50005};
        // The run is handed over before points and costs are added, since both calls write into
        // it.
        ctl.openData = run;
        ctl.AddPoints(300);
        ctl.AddExplorSprintCost(150);
        model.Enter();
        for (int task = 0; task < ExplorConfigManager::CountTasks(); ++task) {
            model.taskInfos.push_back(std::make_shared<ExplorTaskInfo>());
            // A comparison stored as a number: the first 18 tasks get 1 and the rest 0. For the
            // dialog that celebrates the end, the second half of the condition gives 1 to each
            // task.
            model.taskInfos.back()->state = task < 18 || dialog == "ExplorAllTaskComplete";
        }
        DialogManager::Open(dialog, "");
    };
}

// Gives the player a run on an island and opens one of the island's dialogs. The defaults are a
// star island with 40 hours left; callers change the island, its kind or the time, and the work
// happens when the returned function is called.
static std::function<void()> Sail(const std::string& dialog, int island = 301, int kind = LandActivityInfo::Stars, int hours = 40) {
    return [=] {
        auto run = std::make_shared<LandActivityInfo>();
        run->activityId = island;
        run->typindex = kind;
        run->openTime = Clock::Now() - 3600 * 50;
        // The run began 50 hours ago, so its length is those 50 plus what is to be left. With 40
        // hours it lasts 90 and has 40 to go; with -1, as LandActivityEnd asks, it lasts 49 and
        // ended an hour ago.
        run->gameTime = 3600 * (50 + hours);
        run->headPieceNum = 3;
        run->isOpen = true;
        // A fresh state for the island with each call, held by reference so that the lines below
        // fill the very one the dialogs read.
        auto& info = IsolaDataCtl::Instance().isolaStateInfo = std::make_shared<IsolaStateInfo>();
        info->landActivityInfo = run;
        info->starLevel = 3;
        info->starNum = 4;
        info->extendTili = 37;
        GameData::Instance().playInfo->playerLevel = 6;
        // This dialog is opened by the energy's own function and not by its layout's name, so that
        // function brings what it shows.
        if (dialog == "EnertyExtentd")
            return LandEnergy::ShowExtendEnergy({});
        // The shop wants to know which of its pages to open and gets that with the message;
        // opening the layout by name would leave it without one.
        if (constexpr int kGoods = 1; dialog == "IsolaShopDlg") {
            DialogManager::Call("OpenIsolaShop", kGoods);
            return;
        }
        Ref<Object> open = DialogManager::Open(dialog, "");
        // Its goods and its price normally come from whoever opens it, so they are put in after
        // opening. The button sells for gems with a callback that does nothing, so nothing is
        // handed out.
        if (dialog == "LandDiscountBuy") {
            Rewards::Show(open->Find("view/goods"), {{2015, 80}, {2110, 1}});
            open->At<PayButton>("view/buyBtn").SellFor({ItemIds::kGems, 18}, [] {});
        }
    };
}

// Those that open themselves, with what they show
// A month that is half over
static std::function<void()> WithCards(std::function<void()> open) {
    // Prepares the cards, then calls what it was given. The function is copied into the lambda, as
    // the temporary passed in the table is gone by the time this runs.
    return [open] {
        PetAlbum& album = OpenPetCards();
        PopupQueue::GreetAgain();  // packs wait for who has seen enough
        // Forty packs of five kinds, ids 12011 to 12015, eight of each. The album's score is set
        // afterwards, so that what the packs bring doesn't change it.
        for (int i = 0; i < 40; ++i)
            album.OpenCardPackage(12011 + i % 5);
        album.run->score = 240;
        PetSystemCtl::Instance().Record().wannnengka = 2;
        open();
    };
}

// A player with a few pets, and whoever opens one of their dialogs tells it what it is about.
static std::function<void()> WithPets(const char* layout, const char* tells = "", int what = 0) {
    // Prepares the pets, then opens the layout if there is one and sends it a message with a
    // number, mostly a pet's id. Callers that open their dialog in another way use it for the pets
    // alone.
    return [=] {
        auto& pets = PetSystemCtl::Instance();
        pets.OpenPetSystem();
        // Twelve pets are added, 12022 to 12033. Pet 12021 isn't among them: the next lines take
        // it for granted once the pet system has been opened.
        for (int id = 12022; id <= 12033; ++id)
            pets.AddPet(id);
        pets.data->GetPetDataById(12021)->star = 2;
        pets.data->passguide = true;
        Store::SetInt("petLesson", 9);
        // Without a layout the pointer is null and nothing is sent. With one, the message goes out
        // right after opening, before a frame has passed.
        if (Object* dialog = *layout ? DialogManager::Open(layout, "") : nullptr)
            dialog->Send(tells, what);
    };
}

// Pets with all numbers of stars, some with tokens to spare
static void OpenPetBag() {
    WithPets("")();
    for (int i = 0; i < 12; ++i) {
        Rec<PetData> pet = PetSystemCtl::Instance().data->GetPetDataById(12021 + i);
        // Stars run from 0 to 5 and then again, tokens through 3, 10, 17, 24 and 31. Six and five
        // share no divisor, so the two don't go in step: the sixth pet has 5 stars and 3 tokens,
        // the eighth 1 star and 17 tokens.
        pet->star = i % 6;
        pet->chipnum = 3 + 7 * (i % 5);
    }
    DialogManager::Open("PetBagPanel", "");
}

// An event's last dialog, with what is left over
static std::pair<const std::string, std::function<void()>> SaysGoodbye(const char* layout, std::vector<ItemReawrdInfo> left) {
    // Gives a whole table entry, so the layout's name is written once and serves both as the key
    // and as what is opened. The list is copied into the function.
    return {layout, [=] {
                ItemReawrdInfo coins{ToInt(ItemIds::coins), 0};
                // Five coins for each thing left over, added up over the kinds. For
                // MakeDrinkEndDlg, 20 + 4 + 6 + 1 makes 31 things and so 155 coins.
                for (const ItemReawrdInfo& kind : left)
                    coins.itemNum += 5 * kind.itemNum;
                RestDlg::Open(layout, left, coins);
            }};
}

// Functions that open a dialog on their own, for those that need a running event, an offer or
// another dialog before them. They return nothing: OpenFilled looks in the scene for an object
// with the entry's name afterwards, so the key must be the name under which the dialog ends up
// there.
static const std::map<std::string, std::function<void()>> kOpeners{
    {"CandySprintRoof", [] { PrizeDlg::Win("CandySprintRoof", 0, {{2800050, 1}}); }},
    {"WhackMoleLevelReward", [] { PrizeDlg::Win("WhackMoleLevelReward", 4, {{1740, 1}, {1730, 1}, {60, 3}}); }},
    {"KnockIceCubesLevelRewardDlg", [] { PrizeDlg::Win("KnockIceCubesLevelRewardDlg", 3, {{1730, 1}, {2015, 250}}); }},
    {"KnockIceCubesRankRewardDlg", [] { PrizeDlg::Win("KnockIceCubesRankRewardDlg", 1, {{1753, 1}, {2075, 20}, {2015, 400}}); }},
    {"IslandBox", [] { PrizeDlg::Win("IslandBox", 0, {{2139, 1}}); }},
    {"FoodActLevelReward", [] { PrizeDlg::Win("FoodActLevelReward", 2, {{1720, 2}, {2015, 100}, {2075, 5}, {2078, 20}}); }},
    SaysGoodbye("BeastPrinceEndDlg", {{10122, 7}}),
    SaysGoodbye("BeerGameEndDlg", {{11911, 4}}),
    SaysGoodbye("BinguoEndDlg", {{59001, 1}}),
    SaysGoodbye("CandySprintEndDlg", {{11127, 4}}),
    SaysGoodbye("ChristmasEndDlg", {{11231, 5}}),
    SaysGoodbye("DiceDiceExchange", {{11011, 640}}),
    SaysGoodbye("ExplorRest", {{50001, 12}}),
    SaysGoodbye("FoodEndDlg", {{58001, 9}}),
    SaysGoodbye("IsolaActEndDlg", {{10515, 3}}),
    SaysGoodbye("IsolaGradeEndDlg", {{10815, 2}}),
    SaysGoodbye("KnockIceCubesEndDlg", {{53001, 6}}),
    SaysGoodbye("LotteryDrawEndDlg", {{12515, 8}}),
    SaysGoodbye("MagicEndDlg", {{12106, 5}, {12107, 2}}),
    SaysGoodbye("MakeDrinkEndDlg", {{10613, 20}, {10614, 4}, {10635, 6}, {10625, 1}}),
    SaysGoodbye("MergeCakeEndDlg", {{65001, 6}}),
    SaysGoodbye("WhackMoleEndDlg", {{56001, 6}}),
    {"CummunityPanel", [] {
         // The news stays valid for another minute, longer than a visit takes. Ten countries get
         // the same text, which makes the list long enough to scroll and shows their flags or
         // names together.
         CummunityInfo news{.end = Clock::Now() + 60};
         for (const char* country : {"GB", "CN", "DE", "JP", "TW", "FR", "KR", "IT", "PT", "ES"})
             news.msg.push_back({country, "Five are better than three",
                                 "Three equal things make one new one, but five make two. A little patience builds a big land."});
         CommondInfo::cummunityInfos = {2, std::make_shared<CummunityInfo>(news)};
         CummunityPanel::Open();
     }},
    {"MysteryShpDlg", [] {
         GameData::Instance().playInfo->openFunList = {16};
         DialogManager::Open("MysteryShpDlg");
     }},
    {"AddStrengthUpperLimit", [] { DialogManager::Call("OpenAddStrengthLimit", 10); }},
    {"PackDlg", [] {
         PackDlg::Open({"PackDlg", 4073, "shop/bag3", 601, 4074, {{2078, 500}, {2075, 180}, {1740, 2}}, "4.99", "tiliBag", "0,3",
                        Clock::Now() + 80000});
     }},
    {"XiangouPay", OnSale(130, "XiangouPay", "OpenXiangouDlg")},
    {"SupervaluePay", OnSale(123, "SupervaluePay", "OpenSupervaluePayDlg")},
    {"TrialDlg", [] {
         // Put into the calendar without a tick of the events, since the opener is called directly
         // and the dialog needn't come by itself.
         ActivityServerInfo entry{.activity_number = 81, .activity_time = ToText(Clock::Now()), .scope = 1};
         CommondInfo::activityDic[81] = std::make_shared<ActivityServerInfo>(entry);
         DialogManager::Call("OpenTrialDlg");
     }},
    {"EndlessPayPet", [] {
         // The cards are opened first, as this offer is about them; then the function made by
         // OnSale is called at once and brings the dialog.
         OpenPetCards();
         OnSale(128, "EndlessPayPet", "OpenEndlessPayPetDlg")();
         Frames(2);
     }},
    {"JumpCdPay", [] {
         // Starts from no run at all, so that purchases noted by another entry, such as the one
         // below, don't carry over into this dialog.
         JumpCdPayDataCtl::Instance().run = nullptr;
         JumpCdPayDataCtl::Instance().JumpCdPayIsBuy();
         DialogManager::Call("OpenJumpCdPayDlg");
     }},
    {"JumpCdOverPay", [] {
         JumpCdPayDataCtl::Instance().Bought(2);
         DialogManager::Call("OpenJumpCdOverPayDlg");
     }},
    {"OneAddOnePay", [] {
         OneAddOnePayData pack{.openTime = Clock::Now(), .showTime = Clock::Now()};
         OneAddOnePayDataCtl::Instance().run = std::make_shared<OneAddOnePayData>(pack);
         DialogManager::Call("OpenOneAddOnePayDlg");
     }},
    {"EndlessPayDlg", OnSale(122, "EndlessPayDlg", "OpenEndlessPayDlg")},
    {"FirstImpulse", [] {
         // Undoes what SetUp did to these pages and starts the offer's time now. The player keeps
         // the zeros until the next test sets up again.
         PlayInfo& player = *GameData::Instance().playInfo;
         player.firstImpulseTime = Clock::Now();
         player.firstImPage = {0, 0, 0};
         DialogManager::Call("OpenFirstImpulse");
     }},
    {"GrowthFund", [] {
         // The bought fund stays in the Store for the dialogs that follow in the same test; SetUp
         // puts isBuyGrowthFund back to 0 for the next one.
         GameData::Instance().playInfo->playerLevel = 9;
         Store::SetInt("isBuyGrowthFund", 1);
         Store::SetInt("growthFundGetNum", 1);
         DialogManager::Call("OpenGrowthFund");
     }},
    {"ZooAnimalUnLock", [] { DialogManager::Call("ZooAnimalUnLock", 1); }},
    {"ZooRoomUnLockPanel", [] { DialogManager::Call("ZooRoomUnLockPanel", 4015); }},
    {"UnlockYun", [] { DialogManager::Call("OpenUnlockYun", 8); }},
    {"MagnetPay", [] { DialogManager::Call("OpenMagnetPay", 1); }},
    {"FinishNowDlg", [] {
         // This dialog listens for an event instead of being opened by name. The offer carries a
         // function for the time left, and as it answers 9000 each time, the price can't run down
         // while it is being looked at.
         EventManager::dispatchEvent(EventType::OPNEFINISHDLGEVENT, FinishNowOffer{4, "863", "0,0,0", [] { return 9000; }});
     }},
    {"TiliBankPay", [] {
         TiliBankData bank{.openTime = Clock::Now(), .sustainTime = 5, .useTili = 640};
         TiliBank::Instance().run = std::make_shared<TiliBankData>(bank);
         DialogManager::Call("OpenTiliBankDlg");
     }},
    {"ReduceBuildTime", [] {
         OnSale(22, "goldAct", "NoticeOf.goldAct")();
         // The notice is shared by several offers and appears under the name goldAct. OpenFilled
         // searches for the entry's own name, so the object is renamed to be found.
         Scene::Find("goldAct")->SetName("ReduceBuildTime");
     }},
    {"FastBuyDlg", OnSale(129, "FastBuyDlg", "OpenFastBuyDlg")},
    {"ThreeChoseOnePay", [] {
         Store::SetInt("threeChoseOneType", 2);
         // 80000 s ahead are a little over 22 hours, so the offer is still open however long the
         // tests take.
         Store::SetInt("threeChoseOneClosetime", Clock::Now() + 80000);
         DialogManager::Open("ThreeChoseOnePay");
     }},
    {"DialogOrder", [] {
         WishForMeals();
         DialogManager::Call("OpenOrderDlg");
     }},
    {"dialogTuiJIan", [] {
         GameData::Instance().updateTuJianReward("10", 1, {});
         DialogManager::Call("OpenTuJian");
     }},
    {"EmailDlg", [] {
         // One prop is written with a count and the other without, to have both forms in one
         // letter. The record is kept in GameData, where the dialog looks for it and TearDown
         // removes it.
         EmailRewardInfo mail{{.title = "Good to see you again!",
                               .content = "While you were away, the villagers put something aside for you.",
                               .btn_text = "OK", .gold = 200, .diamond = 30, .magic_point = 5, .physical_power = 30,
                               .prop1 = "1720|2", .prop2 = "60"}};
         GameData::Instance().emailRewardInfo = std::make_shared<EmailRewardInfo>(mail);
         DialogManager::Open("EmailDlg");
     }},
    {"FoundDialog", [] {
         // A saved game from elsewhere, further on than the player here: level 12 against 8, and
         // last played twelve days ago. Only with such a difference is there something to choose
         // between.
         auto cloud = std::make_shared<GameServerData>();
         cloud->playInfo = std::make_shared<PlayInfo>();
         cloud->playInfo->playerLevel = 12;
         cloud->playInfo->gold = 14250;
         cloud->rested = 12 * Clock::kDay;
         FoundDialog::Open(cloud, {});
     }},
    {"HowtoUpgrade", [] { HowtoUngradeDlg::Explain("865", HowtoUngradeDlg::InItsDialog); }},
    {"StrengthShopDlg", [] {
         for (int times = 0; times < 3; ++times)
             TiLiShop::AddOpenTimes();
         DialogManager::Call("OpenStrengthShop");
     }},
    {"DiamondShopDialog", [] {  // with a word on what lies on the land
         // The hint needs such an item on the map, so one is put there before the shop opens.
         ItemCreateManager::Instance()->CreateItemByPosition("2060", {});
         DialogManager::Call("OpenDiamondShop", 50);
     }},
    {"SceneLearnDlg", [] {
         // Opened the way a player gets there, from the list of maps by the learn button of its
         // last entry. The two frames let the list build its entries. The list is destroyed
         // afterwards, so that it doesn't lie under the dialog to be tested.
         Ref<Object> maps = DialogManager::Open("ZooJumpPanel", "");
         Frames(2);
         maps->AllDown<EnterSceneItem>(true).back()->OnClickedLearnBtn();
         maps->Destroy();
     }},
    {"SeasonShowPanel", [] {
         Season::Instance().seasonInfo->stage = 2;
         DialogManager::Open("SeasonShowPanel", "");
     }},
    {"SeaboardBasisGetDlg", [] { SeaboardPreview::Open("SeaboardBasisGetDlg", 1001, 0); }},
    {"SeaboardPreviewDlg", [] { SeaboardPreview::Open("SeaboardPreviewDlg", 1001, 4); }},
    {"FishComplete", [] {  // when all have jumped
         // Three kinds of fish with their counts; 180 frames are three seconds.
         DialogManager::Call("OpenFishComplete", std::vector{12, 3, 1});
         Frames(180);
     }},
    {"GuessColor", [] {
         // The two numbers are chosen before the start button is sent, since the round is made
         // from them.
         Ref<Object> bench = DialogManager::Open("GuessColor", "");
         bench->Send("ChoseTrueNum", 4);
         bench->Send("ChoseErrorNum", 2);
         bench->Send("ClickStartBtn");
     }},
    {"ZooColorBoxDesc", [] { DialogManager::Call("OpenZooColorBoxDesc", std::string("3242")); }},
    {"ZooInformationPanel", [] { ZooInformationPanel::Open(1181, Texts::Of(95568)); }},
    {"ZooLackGoodPanel", [] { ZooLackGoodPanel::Open(3001, 12, 40); }},
    {"ZooSellAnimalPanel", [] { DialogManager::Call("ZooSellAnimalPanel", std::pair(4416, Vec3())); }},
    {"ZuruvLandDecoration", [] { DialogManager::Call("OpenZuruvDecoration", 1); }},
    {"DxUpgrade", [] { DxUpgrade::Show("490", 3); }},
    {"StatueDialog", [] { StatueDlg::Explain(*ItemRows::GetItemInfoById("1030")); }},
    {"StatueLevelUpGift", [] {
         // The first track is opened and its first gift marked as done before the panel is called
         // for track 0, so the panel has both a gift to take and others still to come.
         auto track = StatueGifts::Instance().Tracks()[0];
         track->openState = StatueGiftStateInfo::Open;
         track->openTime = Clock::Now();
         track->giftStates[0]->state = StatueGiftState::Done;
         DialogManager::Call("OpenStatueGiftPanel", 0);
     }},
    {"StatueGiftBuy", [] {
         // Reached through the buy button of the gift panel. The frames give the panel time to set
         // itself up, and it is destroyed once the other dialog has come.
         StatueGifts::Instance().Tracks()[0]->openState = StatueGiftStateInfo::Open;
         auto gifts = DialogManager::Open<StatueLevelUpGiftPanel>("StatueLevelUpGift", "");
         Frames(2);
         gifts->ClickBuyBtn();
         gifts->Owner().Destroy();
     }},
    {"PrefabUITips", [] { UITipsManager::ShowYuanliaoTips("320"); }},
    {"MergeRole", [] { DialogManager::Call("MergeRole", 7); }},
    {"OpenRoleDialog", [] { DialogManager::Call("OpenRoleDialog", std::pair(4160, std::string("40"))); }},
    {"SuperOrder", [] {
         // Far more than an order of the usual size takes, so that the large order can be filled.
         GameData::Instance().bagDic["860"] = 640;
         GameData::Instance().bagDic["930"] = 120;
         DialogManager::Call("OpenSuperOrderDlg");
     }},
    {"StarBuild", BuildTower(StarEvent::Build)},
    {"StarMerge", BuildTower(StarEvent::Merge)},
    {"StarChest", BuildTower(StarEvent::Chest)},
    {"StarOrder", BuildTower(StarEvent::Order)},
    {"StarStamina", BuildTower(StarEvent::Stamina)},
    {"BeastPrinceDlg", [] {
         BeastPrinceEvent::Instance().run = std::make_shared<BeastPrinceData>(BeastPrinceData{
             .openTime = Clock::Now() - 60, .flowerScore = 130, .tasknum = 3, .taskNeeedId = 10113, .taskExchangeId = 10118,
             .firstOpen = true, .exchangIsOpen = true, .yunIsopen = true, .candlenum = 3, .rewardIds = {"1", "2"},
             .finalyRewardId = BeastPrinceEvent::kFrame});
         DialogManager::Open("BeastPrinceDlg", "");
     }},
    {"DressDialog", [] {
         // Makes errands that differ in what they need: the first is given two pairs, the second
         // one, so a short and a long list are seen next to each other.
         auto errand = [](const char* need) {
             return std::make_shared<DressTaskInfo>(DressTaskInfo{.need = need, .rewardScore = 25, .reward = "2078,10"});
         };
         DressEvent::Instance().info->dressStateInfo = std::make_shared<DressStateInfo>(DressStateInfo{
             .dressId = 1, .openTime = Clock::Now() - 60, .costTiLi = 130, .taskInfoList = {errand("1,3;2,1"), errand("3,1")}});
         DialogManager::Open("DressDialog", "");
     }},
    {"DressGetComplete", [] { DialogManager::Call("OpenGetDressComplete", 1710); }},
    {"FishDlg", [] {
         FishEvent::Instance().run = std::make_shared<FishInfo>(
             FishInfo{.openTime = Clock::Now() - 60, .jifenSum = 120, .fishNum = {12, 3, 104}});
         DialogManager::Open("FishDlg", "");
     }},
    {"SaveDragon", [] { Help(RescueEvent::kDragon); }},
    {"SaveWhales", [] { Help(RescueEvent::kWhales); }},
    {"OutfireDlg", [] { Rescue(MissionEvent::kFire); }},
    {"RepairShipDlg", [] { Rescue(MissionEvent::kShip); }},
    {"StreetDlg", Paint},
    {"IsolaZsReward", [] { DialogManager::Call("OpenIsolaZsReward", 2492); }},
    {"PotholingDlg", GoDown},
    {"PotholingReward", [] {
         // Opens the cave with its task, sends it the tap for the first exchange and takes the
         // cave away, which leaves the reward dialog on its own.
         GoDown();
         Ref<Object> cave = Scene::Find("PotholingDlg");
         cave->Send("ClickChange", 0);
         cave->Destroy();
     }},
    {"BalloonDlg", [] {
         BalloonEvent::Instance().run = std::make_shared<BalloonInfo>(
             BalloonInfo{.openTime = Clock::Now() - 60, .jifenSum = 130, .getRewardList = {20}});
         DialogManager::Open("BalloonDlg", "");
     }},
    {"BuffDropDlg", [] {
         BuffDropEvent::Instance().run = std::make_shared<BuffDropInfo>(
             BuffDropInfo{.openTime = Clock::Now() - 60, .tiliSum = 30, .buffStartTime = Clock::Now(), .buffTime = 600,
                          .getLevelList = {1, 2}, .curTime = Clock::Now()});
         DialogManager::Open("BuffDropDlg", "");
     }},
    {"OrderSpeedDlg", [] { Cook("OrderSpeedDlg"); }},
    {"MakeDrinkDlg", [] {
         // The orders share points and reward and differ in need, food and guest. One needs two
         // kinds of things and the other a single kind.
         auto order = [](const char* need, const char* food, const char* head) {
             return std::make_shared<MakeDrinkTaskInfo>(MakeDrinkTaskInfo{
                 .orderIcon = food, .orderHead = head, .need = need, .rewardJf = 25, .rewardItem = "10651,3"});
         };
         MakeDrinkEvent::Instance().run = std::make_shared<MakeDrinkInfo>(
             MakeDrinkInfo{.openTime = Clock::Now() - 60, .jifenSum = 150, .getRewardList = {40, 100},
                           .yuanliao = {0, 0, 0, 120}, .drinklist = {order("10625,3;10613,2", "drinks/lemonade", "UIIcon/touxiang_fox"),
                           order("10625,5", "drinks/tea", "UIIcon/touxiang4")}, .orderId = 7, .isFree = true});
         DialogManager::Open("MakeDrinkDlg", "");
     }},
    {"FoodDlg", Begun<FoodActEvent>(58, "OpenFoodActDlg", 0, [](auto& supper) { supper.run->guid = 2; })},
    {"WhackMoleDlg", Begun<WhackMoleEvent>(56, "OpenWhackMoleDlg", 2)},
    {"WhackMoleReward", Begun<WhackMoleEvent>(56, "OpenWhackMoleReward", 30)},
    {"LotteryDraw", Begun<LotteryDrawEvent>(57, "OpenLotteryDrawDlg", 1)},
    {"LotteryDrawReward", Begun<LotteryDrawEvent>(57, "OpenLotteryDrawReward", 30)},
    {"MergeCakeDlg", Begun<MergeCakeEvent>(65, "OpenMergeCakeDlg", 2)},
    {"MergeCakeReward", Begun<MergeCakeEvent>(65, "OpenMergeCakeReward", 30)},
    {"KnockIceCubesActivity", Begun<KnockIceCubesEvent>(53, "OpenKnockIceCubesDlg", 2, [](auto& larder) { larder.run->isOpenRankingShow = 1; })},
    {"KnockIceCubesReward", Begun<KnockIceCubesEvent>(53, "OpenKnockIceCubesRewardDlg", 30)},
    {"MagicDlg", Begun<MagicEvent>(55, "OpenMagicDlg", 2)},
    {"MagicReward", Begun<MagicEvent>(55, "OpenMagicReward", 30)},
    {"DiceActivityDlg", Begun<DiceEvent>(46, "OpenDiceActivityDlg", 2, [](auto& road) { road.dice.TakeFree(); })},
    {"DiceScoreDlg", Begun<DiceEvent>(46, "OpenDiceActivityScoreDlg", 30)},
    {"WhackMoleJQ", SellsPass<WhackMoleEvent>(56, "WhackMoleJQ")},
    {"LotteryDrawJQ", SellsPass<LotteryDrawEvent>(57, "LotteryDrawJQ")},
    {"MergeCakeJQ", SellsPass<MergeCakeEvent>(65, "MergeCakeJQ")},
    {"DiceJQ", SellsPass<DiceEvent>(46, "DiceJQ")},
    {"CandySprintJQ", SellsPass<CandySprintEvent>(48, "CandySprintJQ")},
    {"CandySprintDlg", Begun<CandySprintEvent>(48, "ClickOpenCandySprintDlg", 10, [](auto& run) {
         // Runs after the event has started and has its ten points, so it adds to a live run:
         // eight things to exchange and 25 points from merging.
         run.run->changeItemNum = 8;
         run.AddMergeJf(25);
     })},
    {"ChristmasDlg", Begun<ChristmasEvent>(49, "ClickOpenChristmasDlg", 0, [](auto& stop) {
         // Begun gives this event no points; they are added here, after the bells are set and
         // before the biscuits, so that what AddPoints does to the run can't undo the number set
         // last.
         stop.run->tilinum = ChristmasEvent::kBells;
         stop.AddPoints(60);
         stop.run->binganNum = 5;
     })},
    {"BeerGameDlg", Begun<BeerGameEvent>(54, "OpenBeerGameDlg", 30, [](auto& inn) {
         // Sets a guest at the inn with an order that is under way, so that the table isn't empty.
         // run exists here because Begun has ticked the events before calling this.
         inn.run->roleId = 1;
         inn.run->orderInfo = std::make_shared<BeerGameOrderInfo>(BeerGameOrderInfo{1, 2, "2015;1720", "30;1"});
         inn.run->beerNum = 2;
         inn.run->guid = 1;
     })},
    {"FoodGetChazi", [] { Dine("FoodGetChazi"); }},
    {"FoodPintu", [] { Dine("FoodPintu"); }},
    {"FoodReward", [] { Dine("FoodReward"); }},
    {"DressPumpkinDlg", [] { Dance("DressPumpkinDlg"); }},
    {"DressPumpkinJQ", [] { Dance("DressPumpkinJQ"); }},
    {"DressPumpkinShowDlg", [] { Dance("DressPumpkinShowDlg"); }},
    {"DressPumpkinSet", [] { Dance("DressPumpkinSet"); }},
    {"IsolaActDlg", [] { Wander("IsolaActDlg", 5); }},
    {"TrailReward", [] { Wander(nullptr, 1); }},
    {"IsolaGradeDlg", [] { Tell("IsolaGradeDlg"); }},
    {"IsolaGradeJQ", [] { Tell("IsolaGradeJQ"); }},
    {"ChapterPrize", [] {  // it shows itself when the tale's last step has been taken
         // The tale is opened as Tell leaves it, with the first reward taken. The last one is then
         // written straight into the run while the dialog stands.
         Tell("IsolaGradeDlg");
         Frames(2);
         Ref<Object> tale = Scene::Find("IsolaGradeDlg");
         IsolaGradeEvent::Instance().run->isGetFinReward = IsolaGradeEvent::kChapters;
         // The run was changed behind the dialog's back, so those who listen for gifts have to be
         // told. Closing the tale after that is what lets the prize come.
         GiftTrack::changed();
         tale->Get<BaseDialog>()->CloseAction();
     }},
    {"IsolaGradeKuang", [] { Tell("IsolaGradeKuang"); }},
    {"TimesDropDlg", [] {
         // Goes the same way through the calendar as Begun, by hand, since there are no points to
         // add here and the layout is opened by name.
         auto entry = std::make_shared<ActivityServerInfo>();
         entry->activity_number = 50;
         entry->scope = 1;
         entry->activity_time = ToText(Clock::Now());
         GameData::Instance().playInfo->playerLevel = 10;
         CommondInfo::activityDic[50] = entry;
         TimedEvent::EachSecond();
         DialogManager::Open("TimesDropDlg", "");
     }},
    {"ForgeActDlg", [] {
         auto& run = ForgeEvent::Instance().run = std::make_shared<ForgeInfo>(
             ForgeInfo{.openTime = Clock::Now() - 60, .jifenSum = 200, .getRewardList = {60}});
         run->curTask = std::make_shared<ForgeTaskInfo>(
             ForgeTaskInfo{.taskId = 6, .need = "10713,2;10712,2", .rewardJf = 100, .rewardItem = "10721,10724"});
         DialogManager::Open("ForgeActDlg", "");
     }},
    {"FireworksDlg", [] {
         FireworksEvent::Instance().run = std::make_shared<FireworksInfo>(
             FireworksInfo{.openTime = Clock::Now() - 60, .jifenSum = 200, .getRewardList = {100}, .caiJiItemId = 2280});
         DialogManager::Open("FireworksDlg", "");
     }},
    {"TiLiActivityDlg", [] {
         TiLiActivity::Instance().run = std::make_shared<TiLiActivityInfo>(
             TiLiActivityInfo{.activityId = 27, .openTime = Clock::Now() - 60, .costTiLiScore = 200, .getRewardList = {30}});
         DialogManager::Open("TiLiActivityDlg", "");
     }},
    {"TiLiSunActivityDlg", [] {
         // Ten suns are added through the event itself, which keeps its state consistent without a
         // run being made here.
         TiLiSuns::Instance().Add(10);
         DialogManager::Open("TiLiSunActivityDlg", "");
     }},
    {"RecycleDlg", [] {
         TidyUp();
         DialogManager::Open("RecycleDlg", "");
     }},
    {"VoucherPanel", WithStars("VoucherPanel")},
    {"Gameover", WithStars("Gameover")},
    {"GetTili", WithStars("GetTili")},
    {"PayOage", WithStars("PayOage")},
    {"MergePay", WithStars("MergePay")},
    {"UseTiliPay", WithStars("UseTiliPay")},
    {"BoxPay", WithStars("BoxPay")},
    {"OrderPay", WithStars("OrderPay")},
    {"ExplorActivityDlg", Explore("ExplorActivityDlg")},
    {"ExplorVipBuyDlg", Explore("ExplorVipBuyDlg")},
    {"ExplorSprintDlg", Explore("ExplorSprintDlg")},
    {"ExplorTaskDlg", Explore("ExplorTaskDlg")},
    {"FirstRechargeDlg", Explore("FirstRechargeDlg")},
    {"ExplorFarewell", Explore("ExplorFarewell")},
    {"ExplorAtlasPanel", Explore("ExplorAtlasPanel")},
    {"ExplorAllTaskComplete", Explore("ExplorAllTaskComplete")},
    {"LandActivityDlg", Sail("LandActivityDlg", 701, LandActivityInfo::Wide)},
    {"LandDiscountBuy", Sail("LandDiscountBuy")},
    {"LandActivityEnd", Sail("LandActivityEnd", 501, LandActivityInfo::Stars, -1)},
    {"LandTypeCDesc", Sail("LandTypeCDesc", 701, LandActivityInfo::Wide)},
    {"LandStarDescDlg", Sail("LandStarDescDlg", 701)},
    {"LandTypeTowDesc", Sail("LandTypeTowDesc", 401)},
    {"LandEnergyTransform", Sail("LandEnergyTransform")},
    {"EnertyExtentd", Sail("EnertyExtentd")},
    {"IsolaShopDlg", Sail("IsolaShopDlg")},
    {"ZooShopPanel", [] {
         // The zoo's level is set directly, so that the shop has goods for it.
         RoleData::Instance()._level = 6;
         DialogManager::Call("ZooShopPanel");
     }},
    {"ActivityAtlasDlg", Sail("ActivityAtlasDlg", 701)},
    {"IsolaHeadUnlock", Sail("IsolaHeadUnlock", 701)},
    {"LandHeadPanel", Sail("LandHeadPanel", 701)},
    {"FindFaultDlg", [] { DialogManager::Call("OpenFindFaultDlg", 1); }},
    {"FindFaultLevelPanel", [] { DialogManager::Call("OpenFindFaultLevelDlg", "2,1"); }},
    {"FindDifferent", [] { LevelScreen::ShowLevel(Differences, 1, 1); }},
    {"FindGoods", [] { LevelScreen::ShowLevel(HiddenThings, 1, 1); }},
    {"Puzzle", [] { LevelScreen::ShowLevel(Jigsaws, 1, 1); }},
    {"EndPanel", [] { EndPanel::Open(Jigsaws, 1, 1, 60); }},
    {"SetPanel", [] { FindFaultSetPanel::Open(Jigsaws, 1, 1, [] {}); }},
    {"UnlockedRole", [] { Locks::OpenUnlockedRole(4, 2, 3); }},
    {"UnlockedLevel", [] { Locks::OpenUnlockedLevel(11); }},
    {"UnlockedWatchCd", [] { Locks::OpenUnlockedWatchCd("1,101", [] {}); }},
    {"FairytownbuildComplete", [] { FairytownbuildComplete::Open(5); }},
    {"FairytownHelp", [] { FairytownHelp::Open("490"); }},
    {"FairytownPop", [] { DialogManager::Call("OpenFairytownPop", 8); }},
    {"FiaryLandBuyDecoration", [] { DialogManager::Call("ZuruvLandOpenBuyDecoration", 9608); }},
    {"PetDlg", WithPets("PetDlg")},
    {"PetCardActvity", WithCards([] { PetAlbum::Instance().Open(); })},
    {"PetCardDetailPanel", WithCards([] { DialogManager::Call("OpenPetCardDetail", PetCard{3, 4, 0}); })},
    {"PetCardScoreShop", WithCards([] { DialogManager::Open("PetCardScoreShop", ""); })},
    {"PetDescDlg", WithCards([] { DialogManager::Open("PetDescDlg", ""); })},
    {"PetCardGetDlg", WithCards([] {
         PopupQueue::GreetAgain();  // packs wait while somebody has just come
         // The pack is granted like any reward, and its dialog comes as a consequence; nothing
         // here opens it by name. That is why the queue has to be free first.
         Rewards::Grant({{12015, 1}});
         Frames(110);  // until its cards are dealt
     })},
    {"PetGetDlg", WithPets("PetGetDlg", "ShowPanelPetid", 12029)},
    {"PetAddStarPanel", WithPets("PetAddStarPanel", "ShowPet", 12021)},
    {"PetScoreShowDesc", WithPets("PetScoreShowDesc", "ShowPanel", 8225)},
    {"PetBagPanel", OpenPetBag},
    {"PetFullStar", [] {
         OpenPetBag();
         Frames(2);
         Ref<Object> bag = Scene::Find("PetBagPanel");
         // OpenPetBag gives stars by i % 6, so pet 12026, with i = 5, has five of them, and a tap
         // on its perch brings this dialog rather than the one for adding a star. If the numbers
         // there change, this id has to follow.
         bag->At<Button>("view/perches/12026").Click();
         Frames(2);
         bag->Destroy();
     }},
    {"BuyGridConfirm", [] {
         // Reached by tapping the lamp of a lantern in the pets' dialog. That dialog is then
         // destroyed, so that the question is left alone on the canvas.
         WithPets("PetDlg")();
         Frames(2);
         Scene::Find("PetDlg/view/oak/lanterns/1/lamp")->Get<Button>()->Click();
         Scene::Find("PetDlg")->Destroy();
     }},
    {"PetGetChipPanel", WithPets("PetGetChipPanel")},
    {"PetGetChips", WithPets("PetGetChips")},
    {"PetUpLevelDlg", [] {
         WithPets("")();
         DialogManager::Open<PetLevelUpDlg>("PetUpLevelDlg", "")->UpdateLevel(1, 12021);
     }},
    {"PetAddStarSuccess", [] {
         // The pet's id is set right after opening and before the next frame, from which the
         // dialog can read it.
         WithPets("")();
         DialogManager::Open<PetAddStarSuccess>("PetAddStarSuccess", "")->petId = 12021;
     }},
    {"QuestionDlg", [] { QuestionDlg::Ask(1924, Texts::Of(1925), 1927, 1926, {}); }},
};

// What an island's people say and want
static void Live(const char* layout) {
    // Builds an island's state from nothing: the land first, then the errands of two inhabitants
    // and the main task, which are worked out for that land. After that the layout decides how it
    // is opened. A new state is made each time, so errands don't pile up.
    IsolaDataCtl& data = IsolaDataCtl::Instance();
    data.isolaStateInfo = std::make_shared<IsolaStateInfo>();
    IslandRuns::InitFixLandInfo();
    data.Island()->typindex = LandActivityInfo::Costumes;
    IslandTasks::UpdateNpcTask(1);
    IslandTasks::UpdateNpcTask(2);
    data.isolaStateInfo->openActivityIds = {601, 602, 603, 701};
    // Takes the first of the main tasks; the island set up above must therefore have at least one.
    auto task = IslandTasks::UpdateMainTaskInfo(0).front();
    // layout is a pointer to characters, so one side is made a string to compare the text and not
    // the addresses. This dialog is reached through the buy button of the reward dialog, which is
    // destroyed as soon as it has done its part.
    if (layout == std::string("LandMainTaskBuyDetail")) {
        Ref<Object> ship = DialogManager::Open("LandMainTaskReward", "");
        ship->Send("ClickBuyBtn");
        return ship->Destroy();
    }
    if (layout == std::string("LandTaskDialog"))
        return LandTaskDialog::OpenFor(task->taskId);
    Ref<Object> dialog = DialogManager::Open(layout, "");
    // Just this layout carries the component, so the others pass by. It gets the task that it
    // congratulates on.
    if (auto done = dialog->Get<LandMainTaskComplete>())
        done->m_maintaskstate = task;
    if (auto piece = dialog->Get<LandPlotPanel>()) {
        Frames(2);
        piece->ClickClose();  // the first tap brings it near
    }
}

// Layouts that need the state made by Live. OpenFilled asks this set before the two tables.
static const std::set<std::string> kOfIslands{"LandNpcExchangPanel", "LandTaskDialog", "LandTaskComplete", "LandMainTaskReward",
                                              "LandAllTaskComplete", "LandPlotPanel", "LandActivityAtlas",
                                              "LandMainTaskBuyDetail"};

// The order of the three ways decides: island layouts first, then a prepared opener, then plain
// opening with something filled in. The result may be null when nothing has opened. Callers that
// let frames pass keep it in a Ref, which turns empty when the dialog goes, while this plain
// pointer would not.
static Object* OpenFilled(const std::string& name) {
    if (kOfIslands.contains(name)) {
        Live(name.c_str());
        return Scene::Find(name).Get();
    }
    if (auto opener = kOpeners.find(name); opener != kOpeners.end()) {
        opener->second();
        return Scene::Find(name).Get();
    }
    Object* dialog = DialogManager::Open(name, "");
    // Filled straight after opening, before a frame is drawn. Layouts without an entry are
    // returned as they opened themselves.
    if (auto fill = kFilled.find(name); dialog && fill != kFilled.end())
        fill->second(*dialog);
    return dialog;
}

// What a finger would meet at a place, counting only visuals that stand under a Canvas. Null
// therefore means that the interface has nothing there and the map lies open.
static const Object* TouchedAt(Vec2 at) {
    Visual* top = DrawOrder::Topmost(at, [](Visual& visual) { return visual.Owner().GetUp<Canvas>() != nullptr; });
    return top ? &top->Owner() : nullptr;
}

// True for the part itself and for what hangs under it, so a label on a button counts as the
// button. Nothing touched belongs to nobody.
static bool Belongs(const Object* touched, const Object& part) {
    return touched && (touched == &part || touched->IsUnder(part));
}

// Corners 0 and 2 lie opposite each other, so their average is the centre: (10, 20) and (50, 40)
// give (30, 30). It is worked out from the corners, because an object's position needn't be its
// middle.
static Vec2 MiddleOf(const Object& part) {
    Vec3 corners[4];
    part.Corners(corners);
    return (corners[0].XY() + corners[2].XY()) * 0.5f;
}

// On the screen, and not scrolled away
static bool IsInSight(const Object& part, Vec2 at) {
    // Beside being shown and not nearly transparent, the point has to survive the masks above the
    // part. A square of 2 by 2 around it is cut by them, from (99, 49) to (101, 51) for the point
    // (100, 50), and the point must still lie in what is left.
    return part.Shown() && part.Alpha() > 0.1f && View::ShownNow().Holds(at) &&
           Mask::Leave(&part, {at.x - 1, at.y - 1, 2, 2}).Holds(at);
}

// Each picture on a button belongs to it, also where it sticks out.
static void AnswersAsAWhole(const Object& button) {
    // Parts of these names hang on a button without being meant to answer for it, so they are
    // passed over.
    static const std::set<std::string> kOrnaments{"arrow", "asleep", "awake", "dot", "peg", "rope"};
    // A button that is covered at its own middle, by a lesson or another dialog, says nothing
    // about its pictures and is skipped.
    if (!Belongs(TouchedAt(MiddleOf(button)), button))
        return;
    for (const Image* picture : button.AllDown<Image>()) {
        const Object& part = picture->Owner();
        const Vec2 at = MiddleOf(part);
        if (!picture->PictureName().empty() && !kOrnaments.contains(part.Name()) && IsInSight(part, at)) {
            const Object* touched = TouchedAt(at);
            EXPECT_TRUE(Belongs(touched, button)) << part.Path() << " (" << picture->PictureName() << ") isn't its button's, but "
                                                  << (touched ? touched->Path() : "nobody") << "'s";
        }
    }
}

// What a finger takes for a button is one, also where a label sticks out of it. The titles of worlds stand on such plates, too,
// and a lesson may cover what it isn't about.
static void AnswersWhereItLooksSo(const Object& dialog) {
    static const std::set<std::string> kLooks{"skin/btn_main", "skin/btn_blue", "skin/btn_pay", "skin/btn_violet", "skin/btn_red",
                                              "skin/pill_blue", "skin/round_blue", "skin/round_green", "skin/round_violet",
                                              "skin/round_gold", "skin/act_green", "skin/act_orange", "skin/act_blue"};
    for (const Image* plate : dialog.AllDown<Image>()) {
        const Object& part = plate->Owner();
        Vec2 at = part.Position().XY();
        // The plates of the worlds' titles go by this name; they look like buttons and aren't.
        const bool looksSo = kLooks.contains(plate->PictureName()) && part.Name() != "caitiao";
        if (!looksSo || PopupQueue::IsCovered(part) || !IsInSight(part, at))
            continue;
        const Object* touched = TouchedAt(at);
        // A Veil counts as well as a Button or a Toggle, since it takes the tap too. The search
        // goes upwards, as the thing touched may be a picture or label inside the button.
        EXPECT_TRUE(touched && (touched->GetUp<Button>() || touched->GetUp<Toggle>() || touched->GetUp<Veil>()))
            << part.Path() << " takes no tap";
    }
    // The loop above starts from looks and finds plates that take no tap. These two start from the
    // real buttons and toggles and find pictures on them that belong to something else.
    for (const Button* button : dialog.AllDown<Button>())
        AnswersAsAWhole(button->Owner());
    for (const Toggle* toggle : dialog.AllDown<Toggle>())
        AnswersAsAWhole(toggle->Owner());
}

// What a finger reaches past a dialog that covers the map; nothing, if all is well.
static std::string HoleInFront() {
    // Probes a grid of 12 by 12 points in the middle of its cells. In a view 1200 wide they lie at
    // 50, 150 and so on to 1150, so no point falls on the very edge. The first hole ends the
    // search and is named by its path; something of the main panel counts as a hole like the map
    // itself.
    constexpr float kSteps = 12;
    const Rect shown = View::ShownNow();
    for (float x = 0.5f; x < kSteps; ++x)
        for (float y = 0.5f; y < kSteps; ++y) {
            const Vec2 at{shown.x + shown.w * x / kSteps, shown.y + shown.h * y / kSteps};
            const Object* touched = TouchedAt(at);
            if (!touched || touched->IsUnder(*Scene::Find("PrefabmainPanel")))
                return touched ? touched->Path() : "the map";
        }
    return "";
}

// A button to which something flies stands in front for a moment.
static void CoversAll(const Ref<Object>& dialog) {
    // These two leave part of the board free on purpose. Objects without a BaseDialog aren't
    // expected to cover anything either.
    static const std::set<std::string> kBesideTheBoard{"ZooWarehousePanel", "ZuruvLandDecoration"};
    if (!dialog->Get<BaseDialog>() || kBesideTheBoard.contains(dialog->Name()) || HoleInFront().empty())
        return;
    // A hole found at once may be passing, so it is judged again two and a half seconds later. The
    // dialog can have closed by then, which is why it comes as a Ref and is asked again before
    // use.
    Frames(150);
    if (dialog && !dialog->Get<BaseDialog>()->Closing()) {
        EXPECT_EQ(HoleInFront(), "");
    }
}

// Closes a dialog the way its own close button does, or destroys an object that has no such
// behaviour, and then checks that it is gone.
static void Close(Object& dialog) {
    // Copied, because the object no longer exists when the name is needed for the check.
    std::string name = dialog.Name();
    if (auto base = dialog.Get<BaseDialog>())
        base->CickBtnCloseEvent();
    else
        dialog.Destroy();
    Frames(30);
    EXPECT_FALSE(DialogManager::IsOpen(name));
}

// A picture of each further page
static void LeafThrough(Object& dialog) {
    auto pages = dialog.GetDown<Pages>(true);
    // Starts at 1 because VisitAll has already taken the first page's picture. File names count
    // from one: a dialog of three pages adds _2 and _3. Without pages the pointer is null and the
    // loop doesn't begin.
    for (int page = 1; pages && page < pages->toatalPage; ++page) {
        pages->pageTo(page);
        Frames(40);
        TakePicture(dialog.Name() + "_" + ToText(page + 1));
    }
}

// Beside the pictures stands which texts are much smaller than they were meant to be: percent, what is left, path, text
static void ListSqueezed(const std::string& name, const Object& dialog) {
    constexpr float kMuch = 0.85f;
    // Opened for appending, since this is called once for each dialog and the lines are to gather
    // in one file. The folder must be set, which VisitAll checks before calling.
    std::ofstream list(std::string(LookFolder()) + "/squeezed.txt", std::ios::app);
    // Compares the size a label is shown at with the size it was given: 18 out of 24 is 0.75,
    // below the limit, and is listed as 75. Fields are parted by tabs and line breaks in the text
    // become spaces, so that each label stays on one line.
    for (const Label* label : dialog.AllDown<Label>())
        if (const float part = label->ShownSize() / label->FontSize(); !label->GetText().empty() && part < kMuch)
            list << int(100 * part) << '\t' << int(label->ShownSize() * GrownBy(label->Owner())) << '\t' << name << '\t'
                 << label->Owner().Path() << '\t' << Replace(label->GetText(), "\n", " ") << '\n';
}

// Gives how many there are.
static int VisitAll(const std::vector<std::string>& names) {
    // Counts the layouts that went the whole way: opened, looked at, closed, opened again and
    // closed. Those skipped on the way don't count, so the caller can tell a real visit from a run
    // in which little opened.
    int seen = 0;
    for (const std::string& name : names) {
        // Many layouts are parts of others and not dialogs. One is visited if it carries a
        // BaseDialog or if a table says how to open it.
        if (auto built = Layouts::Build(name); !(built->Get<BaseDialog>() || kFilled.contains(name) || kOpeners.contains(name)))
            continue;
        SCOPED_TRACE(name);
        PopupQueue::GreetAgain();
        Ref<Object> dialog = OpenFilled(name);
        if (!dialog) {
            ADD_FAILURE() << "doesn't open";
            continue;
        }
        Frames(70);
        if (!dialog)
            continue;  // its event doesn't run, and it has gone again
        TakePicture(name);
        LooksRight(*dialog);
        AnswersWhereItLooksSo(*dialog);
        CoversAll(dialog);
        // CoversAll may have let 150 frames pass, in which a dialog can end by itself.
        if (!dialog)
            continue;
        // Pictures of further pages and the list of small texts are made when a folder was named;
        // a normal run does without them.
        if (LookFolder()) {
            ListSqueezed(name, *dialog);
            LeafThrough(*dialog);
        }
        Close(*dialog);
        // Nobody has to wait until it has come in.
        Close(*OpenFilled(name));
        ++seen;
    }
    return seen;
}

// All that lies over the display but this
static void ClearScreen(const Object* kept = nullptr) {
    // Takes a copy of the children to walk over. The main panel is spared, as HoleInFront and the
    // dialogs need it.
    std::vector<Object*> parts = Scene::Find("Canvas")->Children();  // the list changes while they go
    for (Object* part : parts)
        if (part != kept && part->Name() != "PrefabmainPanel")
            part->Destroy();
    Frames(2);
}

// A press and a release with a frame after each, so a tap lasts two frames. The waits between taps
// reckon with that: 16 frames and a tap make 18, or 0.3 s.
static void Tap(Vec2 screen) {
    Input::Press(0, screen);
    Frames(1);
    Input::Release(0);
    Frames(1);
}

// The place is passed separately from the part, because a backdrop is tested near a corner and not
// at its own position.
static bool IsOnTop(const Object& part, Vec3 place) {
    return Belongs(TouchedAt(place.XY()), part) && View::ShownNow().Holds(place.XY());
}

// Where a tap on the screen closes it: its buttons, and beside its panel
static std::vector<Vec2> PlacesThatClose(const Object& dialog) {
    std::vector<Vec2> places;
    for (const Button* button : dialog.AllDown<Button>()) {
        const Object& part = button->Owner();
        // A backdrop named bg fills the screen, and its middle lies behind the dialog's panel,
        // where a tap wouldn't reach it. The corner at (8, 8) stands for the free space beside the
        // panel.
        const Vec3 place = part.Name() == "bg" ? View::ToWorld({8, 8}) : part.Position();
        // Buttons that close are recognised by their handler's name, in which Close has to be
        // spelt with a capital. Those that can't be pressed, are covered or lie off the screen are
        // left out, since a finger couldn't use them.
        if (button->Interactive() && button->click.find("Close") != std::string::npos && IsOnTop(part, place))
            places.push_back(View::ToScreen(place));
    }
    return places;
}

// An account that is signed in, so that an accidental purchase with money isn't stopped by a
// missing login and shows up in what the tests compare.
static Rec<VEKUserInfo> SomebodyWhoCanPay() { return std::make_shared<VEKUserInfo>(VEKUserInfo{.id = "anna", .name = "Anna"}); }

// Below each lies something for sale, as large as the screen.
TEST_F(DialogsTest, ATapTooManyOnWhatClosesOneBuysNothing) {
    GameData::Instance().scoringisopen = false;
    // Plenty of gems, so that a purchase by accident would go through and be noticed, and not fail
    // for want of them.
    GameData::Instance().playInfo->zuanShi = 1'000'000;
    CommondInfo::vekUserInfo = SomebodyWhoCanPay();
    int bought = 0, closed = 0;
    for (const std::string& name : Layouts::All()) {
        if (auto built = Layouts::Build(name); !built || !built->Get<BaseDialog>())
            continue;
        SCOPED_TRACE(name);
        // The number of places isn't known before the dialog is open, so count starts at 1 to get
        // in and is then set from the dialog. The dialog is opened afresh for each place, as the
        // tap before has closed it. One without such places ends the loop in its first round.
        for (size_t at = 0, count = 1; at < count; ++at) {
            PopupQueue::GreetAgain();
            ClearScreen();
            // A button 4000 by 4000, larger than the screens used here. It is created before the
            // dialog and so lies under it, and it carries Costly, the mark of something that
            // spends. A tap that falls through once the dialog is gone raises bought.
            Object* till = Object::Create("till", Scene::Find("Canvas"));
            till->SetSize({4000, 4000});
            till->Add<Image>();
            till->Add<Button>().clicked.Listen(till->Get<Image>(), [&] { ++bought; });
            till->Add<Costly>();
            Ref<Object> dialog = OpenFilled(name);
            Frames(60);
            auto places = dialog ? PlacesThatClose(*dialog) : std::vector<Vec2>();
            count = places.size();
            if (at >= count)
                break;
            const int gems = GameData::Instance().playInfo->zuanShi;
            const std::string orders = Store::Text("pendingPurchase");
            Tap(places[at]);
            // Counts the places that did close their dialog, whether it has gone already or is
            // still on its way out.
            closed += !dialog || dialog->Get<BaseDialog>()->Closing();
            for (int taps = 0; taps < 2; ++taps) {  // 0.3 s and 0.6 s later
                Frames(16);
                Tap(places[at]);
            }
            Frames(30);
            EXPECT_EQ(bought, 0);
            // The number may rise, since closing some dialogs hands out a reward, but it must not
            // fall.
            EXPECT_GE(GameData::Instance().playInfo->zuanShi, gems);
            EXPECT_EQ(Store::Text("pendingPurchase"), orders);
            // Set back so that one fault is reported for its own dialog and not again for those
            // after it.
            bought = 0;
        }
    }
    // Guards the test itself: if few dialogs opened or closed, the checks above would pass without
    // having tested much.
    EXPECT_GT(closed, 300);
    // This fixture's TearDown doesn't touch the account, so it is taken away here.
    CommondInfo::vekUserInfo = nullptr;
}

// Of each thing that a tap can take from a player: less than before, when it did
static std::vector<int> Purse() {
    // Every entry is arranged so that a loss makes it smaller, which lets IsFull compare them in
    // one way. The order matters, as the test below picks out gems, orders and coins by index.
    const PlayInfo& player = *GameData::Instance().playInfo;
    const auto things = std::ranges::count_if(GlobalManager::mainMapCtl().m_openDic, [](const auto& tile) { return !tile.second->itemId.empty(); });
    // The pending purchase counts as minus its length: a note growing from 10 to 40 characters
    // goes from -10 to -40, a loss. The language gives 1 while it is English and 0 once a tap has
    // changed it, which is why the test chooses English first.
    return {player.zuanShi, -int(Store::Text("pendingPurchase").size()), player.gold, player.tiLi, player.nengLiang, int(things),
            Store::Text("language") == "en"};
}

// Compares place by place what there is now with what there was, and allows gains. A single entry
// that fell makes it false, even if another rose.
static bool IsFull(const std::vector<int>& before) { return std::ranges::equal(Purse(), before, std::greater_equal()); }

// Some can't be used without what their opener brings.
TEST_F(DialogsTest, ATapTooManyOnAnyButtonSpendsTradesAndThrowsOutNothing) {
    GameData::Instance().scoringisopen = false;
    CommondInfo::vekUserInfo = SomebodyWhoCanPay();
    static const std::set<std::string> kNeedTheirOpener{"PetFullStar", "UseBaoshi", "ZuruvLandDecoration"};
    // Asking for a price is the business of these two, so their buttons may take many gems at
    // once.
    static const std::set<std::string> kAsk{"CostDiamond", "GoldBuyDlg"};
    constexpr size_t kGems = 0, kOrders = 1, kCoins = 2;
    constexpr int kMany = 100;
    Language::Choose("en");
    int costly = 0, followed = 0;
    for (const std::string& name : Layouts::All()) {
        if (auto built = Layouts::Build(name); !built || !built->Get<BaseDialog>() || kNeedTheirOpener.contains(name))
            continue;
        SCOPED_TRACE(name);
        Ref<Object> dialog;
        int parts = 0;
        // Goes through the buttons by index and asks for them anew each time, because the dialog
        // may have been opened again meanwhile and the old pointers would be worthless. count
        // starts at 1 for the same reason as in the test above.
        for (size_t at = 0, count = 1; at < count; ++at) {
            // Looked up in each round, since a button may have led to another scene and the canvas
            // of the old one is then gone.
            const Object& canvas = *Scene::Find("Canvas");
            // An untouched dialog is used again for its next button, which saves time. It is
            // opened afresh when it has gone, is closing, or when something has been added to the
            // canvas or removed since it opened.
            if (!dialog || dialog->Get<BaseDialog>()->Closing() || canvas.ChildCount() != parts) {
                PopupQueue::GreetAgain();
                ClearScreen();
                PlayInfo& player = *GameData::Instance().playInfo;
                // Refilled with each opening, so that costs are met and an earlier tap doesn't
                // leave the player too poor for the next.
                player.zuanShi = player.gold = player.tiLi = player.nengLiang = 1'000'000;
                dialog = OpenFilled(name);
                Frames(50);
                parts = canvas.ChildCount();
            }
            auto buttons = dialog ? dialog->AllDown<Button>() : std::vector<Button*>();
            count = buttons.size();
            if (at >= count || !buttons[at]->Interactive())
                continue;
            // Held in a Ref, as the tap may destroy the button. Its path is noted beforehand for
            // the same reason.
            const Ref<Object> button = &buttons[at]->Owner();
            const std::string path = button->Path();
            // Asked before the tap. A button with these stakes shows that it costs something, and
            // the checks below demand that one without them takes neither gems nor money.
            const bool costs = SecondTap::Of(*button) >= SecondTap::Stakes::Once;
            const Vec2 finger = View::ToScreen(button->Position());
            const std::vector<int> before = Purse();
            const bool isInSight = IsOnTop(*button, button->Position());
            // A button that is scrolled away or covered can't be tapped, so its click is called
            // directly. What it costs is still checked, but there is no finger on it, and the
            // rounds with further taps find nothing below.
            isInSight ? Tap(finger) : buttons[at]->Click();
            // What lies under the finger now: "Find" moves the map.
            const auto below = [&] { return isInSight ? ButtonAt(View::ToWorld(finger).XY()) : nullptr; };
            costly += costs;
            EXPECT_TRUE(costs || Purse()[kGems] >= before[kGems]) << path << " doesn't show what it costs";
            EXPECT_TRUE(costs || Purse()[kOrders] >= before[kOrders]) << path << " costs money, and isn't marked";
            EXPECT_TRUE(before[kGems] - Purse()[kGems] < kMany || kAsk.contains(name)) << path << " takes many gems without a question";
            for (int pause : {6, 13}) {  // until 0.15 s and 0.4 s after the tap
                Frames(pause);
                const Ref<Object> next = below();
                const auto stakes = next ? SecondTap::Of(*next) : SecondTap::Stakes::None;
                // A button that is still there and costs nothing may be pressed repeatedly. If it
                // does cost something, or if another button has come under the finger, the further
                // tap is tried.
                if (!next || (next.Get() == button.Get() && stakes < SecondTap::Stakes::Once))
                    continue;  // it hears the others, too
                const std::string then = path + ", then " + next->Path();
                const std::vector<int> seen = Purse();
                bool isHeard = false;
                // A listener of the test's own tells whether the tap got through to the button.
                // For one with stakes it must not, and whatever it is, the purse has to be as full
                // as before.
                next->Get<Button>()->clicked.Listen(next.Get(), [&] { isHeard = true; });
                Tap(finger);
                EXPECT_FALSE(isHeard && stakes >= SecondTap::Stakes::Once) << then;
                EXPECT_TRUE(IsFull(seen)) << then;
                // The listener refers to isHeard, which ends with this round, so it is removed if
                // the button has outlived the tap.
                if (next)
                    next->Get<Button>()->clicked.Forget(next.Get());
                ++followed;
            }
            // A slow one at the same place
            Frames(50);
            // After 50 frames the second tap counts as meant for what it hits. Trades are then
            // allowed, but gems and coins still mustn't go because a different button has moved
            // under the finger.
            const std::vector<int> seen = Purse();
            if (const Ref<Object> next = below(); next && next.Get() != button.Get()) {
                const std::string then = path + ", and slowly " + next->Path();
                Tap(finger);
                for (size_t money : {kGems, kCoins})
                    EXPECT_GE(Purse()[money], seen[money]) << then;
            }
            // Some buttons lead to another scene. The main one is loaded again, since the next
            // round looks for its canvas; the dialog went with it and will be opened anew.
            if (Scene::Name() != "MainScene") {
                Scene::Load("MainScene");
                Frames(60);
            }
        }
    }
    // Both limits make sure that the test met enough costly buttons and enough second taps to mean
    // something.
    EXPECT_GT(costly, 50);
    EXPECT_GT(followed, 100);
    CommondInfo::vekUserInfo = nullptr;
}

// It comes where the topic was, and costs nothing.
TEST_F(DialogsTest, WhoChoosesATopicAndThenItsQuestionIsHeardBothTimes) {
    Ref<Object> help = OpenFilled("HelpDlg");
    Frames(60);
    // Taken before the first tap and kept, as the point is that the second tap falls on the very
    // same spot of the screen.
    const Vec2 finger = View::ToScreen(help->Find("view/topics/94101")->Position());
    Tap(finger);
    Frames(50);
    const Ref<Object> question = ButtonAt(View::ToWorld(finger).XY());
    // Checks that what has come under the finger really is a question with an answer to unfold;
    // otherwise the second tap would prove nothing.
    ASSERT_TRUE(question && question->Find("item1"));
    Tap(finger);
    EXPECT_TRUE(question->Find("item1")->Active());
}

// Whichever of its buttons an arrow points at; none does while a lesson covers the others.
TEST_F(DialogsTest, WhoTapsAnArrowInOnePressesNoOtherButton) {
    GameData::Instance().scoringisopen = false;
    int pointed = 0;
    for (const std::string& name : Layouts::All()) {
        if (auto built = Layouts::Build(name); !built || !built->Get<BaseDialog>())
            continue;
        PopupQueue::GreetAgain();
        ClearScreen();
        Ref<Object> dialog = OpenFilled(name);
        Frames(90);  // a lesson begins by then
        // Skips the backdrop, buttons that are covered and dialogs in which a lesson has laid its
        // mask, since there an arrow wouldn't point at them.
        for (const Button* button : dialog ? dialog->AllDown<Button>() : std::vector<Button*>())
            if (Object& part = button->Owner(); part.Name() != "bg" && IsOnTop(part, part.Position()) && !dialog->Find("guideMask")) {
                EXPECT_EQ(PressedInsteadOf(part, name + ToText(pointed)), "") << part.Path();
                ++pointed;
            }
    }
    EXPECT_GT(pointed, 1000);
}

// A tick, a note or a switch, and what shows it
TEST_F(DialogsTest, ATapTooManyTakesNothingBack) {
    // Each case names the dialog, the button to tap and the part whose visibility tells its state.
    struct Case { const char *dialog, *button, *shows; };
    const Case cases[]{{"PrivacyDlg", "view/choose", "view/choose/AgreeIcon"},
                       {"MakeDrinkDlg", "view/jump", "view/jump/gou"},
                       {"PetDlg", "view/panel/walks/showBtn", "view/panel/walks/showBtn/on"},
                       {"MagicFrog", "view/items/button", "view/rewardTips"},
                       {"FindFaultDlg", "view/content/chapter1/box", "rewardTips"},
                       {"ExplorActivityDlg", "view/pedestal/taizi", "view/pedestal/tipsnode"},
                       {"Puzzle", "right/btn1", "close"},
                       {"Puzzle", "right/btn2", "right/btn2/img1"}};
    for (const Case& it : cases) {
        SCOPED_TRACE(it.dialog + std::string(" ") + it.button);
        ClearScreen();
        const Object& dialog = *OpenFilled(it.dialog);
        Frames(60);
        auto shown = [&] {
            // A part that isn't there counts as not shown, as some are made by the tap itself.
            auto part = dialog.Find(it.shows);
            return part && part->Active();
        };
        const bool before = shown();
        const Vec2 place = View::ToScreen(dialog.Find(it.button)->Position());
        // Two taps shortly after one another. If both counted, a tick would go on and off again
        // and end as it began, so a changed state at the end shows that the second was ignored.
        for (int taps = 0; taps < 2; ++taps) {
            Tap(place);
            Frames(10);
        }
        EXPECT_NE(shown(), before);
    }
}

TEST_F(DialogsTest, ATapTooManyInTheSettingsLogsNobodyOut) {
    CommondInfo::vekUserInfo = SomebodyWhoCanPay();
    // Three buttons of the settings, each of which opens another dialog over them. The last stands
    // at the bottom and not among the doors, hence the two paths below.
    for (const char* door : {"libao", "moreGame", "deletebtn"}) {
        SCOPED_TRACE(door);
        ClearScreen();
        Ref<Object> settings = DialogManager::Open("SettingDlg");
        Frames(60);
        auto out = settings->Find("view/account/loginout");
        ASSERT_TRUE(out->Shown());
        settings->At<Button>(std::string(door) == "deletebtn" ? "view/bottom/deletebtn" : "view/doors/" + std::string(door)).Click();
        Frames(60);
        // The newest child of the canvas lies on top, so this is the dialog that has just come. It
        // mustn't be the settings themselves, or nothing has opened.
        Object* above = Scene::Find("Canvas")->Children().back();
        ASSERT_NE(above, settings.Get());
        // Moves the upper dialog so that its close button lies exactly over the logout button. If
        // logout is at 300 and close at 500, the view moves by -200 and close ends up at 300. This
        // is the worst place for one tap too many.
        above->Find("view")->SetPosition(above->Find("view")->Position() + out->Position() - above->Find("view/close")->Position());
        // The first tap closes the upper dialog and the two after it, 0.3 s apart, fall on the
        // logout button. They must do nothing, while a tap a second later is taken as meant and
        // closes the settings.
        Tap(View::ToScreen(out->Position()));
        for (int taps = 0; taps < 2; ++taps) {
            Frames(16);
            Tap(View::ToScreen(out->Position()));
        }
        EXPECT_FALSE(settings->Get<BaseDialog>()->Closing());
        Frames(60);
        Tap(View::ToScreen(out->Position()));
        EXPECT_TRUE(settings->Get<BaseDialog>()->Closing()) << "whoever means it";
    }
    CommondInfo::vekUserInfo = nullptr;
}

TEST_F(DialogsTest, EachOpensFilledFitsTheScreenAndCloses) {
    GameData::Instance().scoringisopen = false;  // nobody asks how they like it in between
    // Noted before the visits, so that the comparison at the end covers what the dialogs warn
    // about and not what loading did.
    int warnings = WarningCount();
    // When pictures are wanted, size and language come from the environment and have been applied
    // in SetUp. One round over the chosen names is enough, and the rounds below are left out.
    if (LookFolder()) {
        const char* only = std::getenv("ONLY");
        VisitAll(only ? Split(only, ' ') : Layouts::All());
        return;
    }
    // Ten languages take turns with three screens.
    int width = 1000;
    // Pairs each language with one width and not with all three, which would take three times as
    // long. en gets 1000, cn 1334, dy 1624, ry 1000 again, and so on to xby with 1000. The local
    // width hides the fixture's.
    for (const char* language : {"en", "cn", "dy", "ry", "ft", "fy", "hy", "yy", "pty", "xby"}) {
        SCOPED_TRACE(language + std::to_string(width));
        Speak(language);
        Window::Resize(width, 750);
        Frames(1);
        EXPECT_GE(VisitAll(Layouts::All()), 30);
        width = width == 1000 ? 1334 : width == 1334 ? 1624 : 1000;
    }
    EXPECT_EQ(WarningCount(), warnings);
}

// As a script may open them, or a part of the game whose event has just ended
TEST_F(DialogsTest, WithoutWhatItNeedsEachClosesOrStaysEmpty) {
    // Hides the table of the same name; within this test it is a number of frames.
    constexpr int kFilled = 3;  // frames
    GameData::Instance().scoringisopen = false;
    for (const std::string& name : Layouts::All()) {
        if (!Layouts::Build(name)->Get<BaseDialog>())
            continue;
        SCOPED_TRACE(name);
        // Goes past OpenFilled on purpose, so that the dialog gets neither content nor a prepared
        // event. It may have closed itself within the three frames; if not, it has to close like
        // any other.
        Ref<Object> dialog = DialogManager::Open(name, "");
        Frames(kFilled);
        if (dialog)
            Close(*dialog);
    }
}

namespace {
// The layouts in a folder of their own, where a designer slips
class OwnLayouts {
public:
    // Makes a content folder that looks like the real one. Everything but the layouts is linked,
    // which is quick, while the layouts are copied, since writing through a link would change the
    // real files. Then the game is pointed to it.
    OwnLayouts() {
        for (const auto& part : std::filesystem::directory_iterator(m_content))
            if (part.path().filename() != "layouts")
                std::filesystem::create_symlink(std::filesystem::absolute(part.path()), std::filesystem::path(m_own.path) / part.path().filename());
        std::filesystem::copy(m_content + "/layouts", m_own.path + "/layouts", std::filesystem::copy_options::recursive);
        SetFolders(m_own.path, AssetFolder());
    }
    // Points the game back and drops the layouts read from the copy. This body runs before the
    // members are destroyed, so the temporary folder is no longer in use when its turn comes.
    ~OwnLayouts() {
        SetFolders(m_content, AssetFolder());
        Layouts::Forget();
    }
    std::string Read(const std::string& file) const {
        std::string whole;
        EXPECT_TRUE(ReadFile(m_own.path + "/" + file, whole)) << file;
        return whole;
    }
    // Layouts are kept once read, so they have to be forgotten for the changed file to take effect
    // with the next opening.
    void Write(const std::string& file, const std::string& text) const {
        WriteFile(m_own.path + "/" + file, text);
        Layouts::Forget();
    }

private:
    // Remembers the real folder when the object is made, before SetFolders changes what
    // ContentFolder gives. The destructor relies on it.
    std::string m_content = ContentFolder();
    TempFolder m_own;
};
}

// What the log tells while a dialog is opened and looked at
static std::string ToldWith(const std::string& dialog) {
    PopupQueue::GreetAgain();
    // The capture stays open for 30 frames after opening, so that what the dialog logs a little
    // later is included. GoogleTest allows one capture of this stream at a time, so it has to be
    // ended before the next call.
    testing::internal::CaptureStderr();
    Guard(dialog, [&] { OpenFilled(dialog); });
    Frames(30);
    return testing::internal::GetCapturedStderr();
}

// A designer's slip takes with it what it is about, and the log says in which file it is.
TEST_F(DialogsTest, WithoutTheLayoutOfAnyTheGameGoesOn) {
    RecordProperty("throws", "meant");
    GameData::Instance().scoringisopen = false;
    // Lives for the whole test, and its destructor points the game back to the real folder even if
    // the test ends early.
    const OwnLayouts own;
    int broken = 0;
    for (const std::string& name : Layouts::All()) {
        Layouts::Forget();
        if (!Layouts::Build(name)->Get<BaseDialog>())
            continue;
        SCOPED_TRACE(name);
        const std::string file = "layouts/" + name + ".xml", whole = own.Read(file);
        // An opening tag that is never closed makes the file invalid as XML, whatever follows, so
        // the whole layout fails to load.
        own.Write(file, "<broken>" + whole);
        EXPECT_NE(ToldWith(name).find(file), std::string::npos) << "the log doesn't name it";
        EXPECT_FALSE(DialogManager::IsOpen(name));
        EXPECT_FALSE(CommondInfo::forbidclick) << "the land takes no touch any more";
        // The file is mended before the next name, because other dialogs may use this layout as a
        // part and would fail for the wrong reason.
        own.Write(file, whole);
        ClearScreen();
        ++broken;
    }
    EXPECT_GT(broken, 200);
}

TEST_F(DialogsTest, AMisspeltPartIsNamedAndTheGameGoesOn) {
    RecordProperty("throws", "meant");
    const OwnLayouts own;
    const std::string file = "layouts/LevelDialog.xml", whole = own.Read(file);
    for (const std::string part : {"level", "stars", "rewards", "beside", "place", "text", "land", "view"}) {
        // Starts from the untouched text each time, so just one name is wrong in each round.
        own.Write(file, Replace(whole, "name=\"" + part + "\"", "name=\"slipped\""));
        const std::string told = ToldWith("LevelDialog");
        // The name may be told as part of a path, after a slash, or quoted on its own, after a
        // quotation mark; either will do.
        EXPECT_TRUE(told.find("/" + part) != std::string::npos || told.find('"' + part) != std::string::npos) << part << ": " << told;
        ClearScreen();
    }
    const std::string days = "layouts/SignInDlg.xml", week = own.Read(days);
    // Finds the first day's gift and the end of its line. Cutting from one to the other removes
    // that one element, as it is written on a single line, and the week is then a day short.
    const size_t first = week.find("<use template=\"giftday\""), end = week.find('\n', first);
    ASSERT_NE(first, std::string::npos);
    own.Write(days, week.substr(0, first) + week.substr(end));
    const std::string told = ToldWith("SignInDlg");
    // A child missing by number is reported with its parent's path, so the designer learns where
    // the list is too short.
    EXPECT_NE(told.find("SignInDlg/view/content has no \"child "), std::string::npos) << told;
}
