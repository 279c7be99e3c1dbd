#include "game/life/tasks/TaskDialog.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/Arrange.h"
#include "engine/widgets/FillRow.h"
#include "engine/widgets/Slider.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/BuildModel.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/LandRows.h"
#include "game/core/rows/SpeakerInfo.h"
#include "game/core/rows/StoryInfo.h"
#include "game/core/rows/StoryRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/MapOpen.h"
#include "game/life/producers/LivesFarmsModel.h"
#include "game/life/producers/StatueModel.h"
#include "game/life/tasks/Journey.h"
#include "game/life/tasks/Ways.h"
#include "game/net/AdManager.h"
#include "game/story/BaseStoryDialog.h"
#include "game/ui/RewardCell.h"
#include "game/ui/UITipsManager.h"

COMPONENT(TaskDialog, BaseDialog, ClicklXunZhao, ClickShuoMing);

// Pages where players meet aren't searched for.
static bool IsVisit(int taskId) { return taskId == 18010 || taskId == 18040 || taskId == 18050; }

// Each friend brings the pieces of one more statue: the one who is still missing for this, or 0.
static int MissingFor(const std::string& piece) {
    Rec<ItemInfo> item = ItemRows::GetItemInfoById(piece);
    Rec<StatueStateInfo> statue = item ? StatueModel::Instance().OfFamily(item->itemType) : nullptr;
    return statue && statue->statueType > GameData::Instance().playInfo->roleLevel ? statue->statueType : 0;
}

// The thing that the fairy town waits for is nowhere yet: its help tells how one gets it.
static bool TownExplains(const TaskInfo& task) {
    const std::string wanted = TaskDialog::townWants();
    return task.taskType == TaskInfo::BuildStreet && !wanted.empty() && !Way::Item(wanted).exists() && !MissingFor(wanted);
}

std::string TaskDialog::PictureOf(const TaskInfo& task) {
    const std::string next = townBuilds();
    const bool isNext = task.taskType == TaskInfo::BuildStreet && Holds(Split(task.descStr, ','), next);
    return CommonUtils::GetHeadNameById(isNext ? next : task.taskIcon);
}

static const bool s_offered = BaseStoryDialog::taskPicture.Add(TaskDialog::PictureOf);

void TaskDialog::UpdateTaskInfo(int taskId) {
    m_taskInfo = TaskModel::RowOf(taskId);
    Rec<TaskStateInfo> state = TaskModel::Instance().taskStateDic.Get(taskId);
    if (!m_taskInfo || !state)
        return;
    int done = TaskModel::Instance().IsComplete(*state) ? m_taskInfo->jindu : state->completeTime;
    At<Image>("view/icon").SetPicture(PictureOf(*m_taskInfo));
    At<Label>("view/descTf").SetText(Texts::WithSprites(ToInt(m_taskInfo->namestr)));
    At<Slider>("view/bar").SetValue(TaskModel::Instance().ShareOf(*state));
    At<Label>("view/bar/text").SetText(ProgressOf(*m_taskInfo, done));
    At<Label>("view/xunzhao/row/text").SetText(Texts::Of(IsVisit(taskId) ? Texts::go : Texts::find));
    Owner().Find("view/xunzhao")->SetActive(!TownExplains(*m_taskInfo));
    Owner().Find("view/shuoming")->SetActive(TownExplains(*m_taskInfo));
    ShowWish(taskId);
    ShowRewards();
    ShowChain();
}

// What lies there already doesn't count, and the card says so, unless one waits for its builder: that one will count.
std::string TaskDialog::ProgressOf(const TaskInfo& task, int done) {
    constexpr int kOneMore = 99800, kMore = 151552;
    const std::string progress = ToText(done) + "/" + ToText(task.jindu);
    if (task.taskType != TaskInfo::Make || done >= task.jindu)
        return progress;
    const auto wanted = Listed(task.canshu);
    // As the board is saved: its things come a little later than the cards.
    const auto there = std::ranges::count_if(GlobalManager::mainMapCtl().m_openDic,
                                             [&](const auto& cell) { return Holds(wanted, cell.second->itemId); });
    const bool isBuilt = std::ranges::any_of(BuildModel::Instance().m_buildList, [&](const auto& site) { return Holds(wanted, site->itemId); });
    if (there <= done || isBuilt)
        return progress;
    return task.jindu == 1 ? Texts::Of(kOneMore) : Replace(Texts::Of(kMore), "|param1|", progress);
}

// The story that hands a task out ends with the reason for it, in the words of whoever has the wish, unless its row names
// another line.
void TaskDialog::ShowWish(int taskId) {
    const auto& lines = StoryRows::listStory();
    Rec<StoryInfo> wish = First(lines, [&](const auto& line) { return line->story == m_taskInfo->wish; });
    Rec<StoryInfo> first = First(lines, [&](const auto& line) { return Holds(Split(line->taskIds, ','), ToText(taskId)); });
    if (!wish && first)
        for (const auto& line : lines)
            if (line->id == first->id && (!wish || line->sortId > wish->sortId))
                wish = line;
    Owner().Find("view/wish")->SetActive(bool(wish));
    if (!wish)
        return;
    At<Label>("view/wish/text").SetText(Texts::WithSprites(ToInt(wish->story)));
    if (Rec<SpeakerInfo> speaker = StoryRows::GetSpeaker(wish->speakId))
        At<Figure>("view/teller").SetData(speaker->figure);
}

void TaskDialog::ShowRewards() {
    FillRow(At<Object>("view/rewards"), TaskModel::RewardsOf(m_taskInfo->taskId),
            [](Object& cell, const ItemReawrdInfo& reward) { cell.Get<RewardCell>()->Show(reward); });
}

// What the player hasn't found yet stays grey.
void TaskDialog::ShowChain() {
    constexpr int kItems = 1;
    bool items = m_taskInfo->descType == kItems;
    Owner().Find("view/chain")->SetActive(items);
    Owner().Find("view/desc")->SetActive(!items);
    if (!items)
        return At<Label>("view/desc").SetText(Texts::WithSprites(ToInt(m_taskInfo->descStr)));
    Object& row = At<Object>("view/chain");
    auto ids = Split(m_taskInfo->descStr, ',');
    // Many stand close together, with the arrows at their feet.
    constexpr size_t kMany = 6;
    const bool many = ids.size() >= kMany;
    const float gap = many ? 6 : 22, size = std::min(72.f, row.Size().x / float(ids.size()) - gap);
    const float foot = std::min(size / 2, 26.f);  // above the card's edge
    row.Get<Arrange>()->gap = gap;
    FillRow(row, ids, [&](Object& cell, const std::string& id) {
        cell.SetSize({size, size});
        cell.Find("icon")->SetSize({size, size});
        cell.Find("jt")->SetLocalPosition({(size + gap) / 2, many ? -foot : 0});
        Image& icon = cell.At<Image>("icon");
        icon.SetPicture(ItemRows::IconOf(id));
        icon.SetLook(GameData::Instance().GetTuJianRewardInfo(id) ? Look::Normal : Look::Grey);
        cell.Find("jt")->SetActive(id != ids.back() && m_taskInfo->taskType <= 2);
    });
}

using Ids = std::vector<std::string>;

static std::vector<Way> ToAny(const Ids& ids) {
    std::vector<Way> ways;
    for (const std::string& id : ids)
        if (!id.empty())
            ways.push_back(Way::Item(id));
    return ways;
}

static void Append(std::vector<Way>& ways, const std::vector<Way>& more) { ways.insert(ways.end(), more.begin(), more.end()); }

// Where nothing gives any
static std::vector<Way> ToSources() { return {Way::Kind(ItemInfo::Felling), Way::Kind(ItemInfo::RichTree), Way::NextLand()}; }

// Along the first of these, and the player is told why.
static Way Telling(std::vector<Way> ways, std::function<void()> tell) {
    const Ways all(std::move(ways));
    const auto lead = [=] {
        if (all.MustWait())
            return;
        tell();
        all.Lead();
    };
    return {[=] { return all.Exist(); }, lead, [=] { return all.Goal(); }};
}

// To the pieces of the next one, and it says for whose sake.
static Way ToFriend(int missing) {
    std::vector<Way> ways = Way::ToMore(ItemRows::GetComposeChain(CommonUtils::GetRoleItemIdByRoleLv(GameData::Instance().playInfo->roleLevel + 1)));
    Append(ways, ToSources());
    return Telling(std::move(ways), [=] { MapOpen::AskForFriend(missing); });
}

// From which on the player finds such pieces; 0 when that is so by now
static int LevelOf(const std::string& piece) {
    const int level = ItemRows::GetItemInfoById(piece)->level;
    return level > GameData::Instance().playInfo->playerLevel ? level : 0;
}

static void ShowLevel(const std::string& piece, int level) {
    constexpr int kWaitsAtLevel = 8365;
    const std::string text = Replace(Texts::Of(kWaitsAtLevel), "|param1|", ToText(level));
    UITipsManager::ShowUiTips(Texts::Sprite(piece) + " " + text, Tone::Locked);
}

// From the smallest piece to the thing itself. What comes only from a later level on is shown, and one is led elsewhere meanwhile:
// trees bring that level.
static std::vector<Way> ToMake(const Ids& chain, const std::vector<Way>& meanwhile = ToSources()) {
    const std::string& piece = chain.front();
    std::vector<Way> ways = Way::ToMore(chain);
    if (const int missing = MissingFor(piece))
        ways.push_back(ToFriend(missing));
    else if (const int level = LevelOf(piece))
        ways.push_back(Telling(meanwhile, [=] { ShowLevel(piece, level); }));
    Append(ways, ToAny(chain));
    return ways;
}

// What the player makes for a task, from the smallest piece on; none for other tasks. A street's houses come home one after the
// other, whichever of them the task is about.
static Ids ChainOf(const TaskInfo& task) {
    if (task.taskType != TaskInfo::BuildStreet)
        return task.taskType <= TaskInfo::MeetFriend ? Listed(task.descStr) : Ids();
    const std::string wanted = TaskDialog::townWants();
    Ids chain = wanted.empty() ? Ids() : ItemRows::GetComposeChain(wanted);
    if (!chain.empty())
        chain.erase(std::ranges::find(chain, wanted) + 1, chain.end());
    return chain;
}

int TaskDialog::AwaitedLevel(const TaskInfo& task) {
    const Ids chain = ChainOf(task);
    const int level = chain.empty() ? 0 : LevelOf(chain.front());
    if (!level)
        return 0;
    std::vector<Way> begun = Way::ToMore(chain);
    begun.push_back(Way::BuiltNow(chain.back()));
    if (task.taskType == TaskInfo::BuildStreet)
        begun.push_back(Way::Item(chain.back()));
    return Ways(std::move(begun)).Exist() ? 0 : level;
}

static std::vector<Way> ToMake(const TaskInfo& task) {
    const Ids chain = ChainOf(task);
    if (chain.empty())
        return {};
    std::vector<Way> ways = ToMake(chain);
    if (task.taskType == TaskInfo::BuildStreet)
        ways.insert(ways.begin(), Way::Item(chain.back()));
    else if (task.jindu == 1)  // it needs no second one
        ways.insert(ways.begin(), Way::BuiltNow(chain.back()));
    return ways;
}

// A statue or a farm stands on a land of its own. Finished parts are brought to it, and with the last one it waits for a
// builder, whatever else lies about.
static std::vector<Way> ToHouse(const std::string& house, const std::string& part, bool hasAllParts) {
    const Way itself = Way::Item(house);
    if (!itself.exists())
        return {Way::NextLand()};
    if (hasAllParts)
        return {itself};
    std::vector<Way> ways = ToMake(ItemRows::GetComposeChain(part), {itself});
    ways.insert(ways.begin(), Way::Item(part));
    ways.push_back(itself);
    return ways;
}

static std::vector<Way> ToStatue(const std::string& itemId) {
    Rec<StatueStateInfo> statue = StatueModel::Instance().GetStateInfoByType(itemId);
    return ToHouse(itemId, statue->preItemId, statue->state >= StatueStateInfo::WAITCREATE);
}

static std::vector<Way> ToFarm(const std::string& itemId) {
    Rec<LivesFarmsStateInfo> farm = LivesFarmsModel::Instance().GetLiveFarmSateInfoByItemId(itemId);
    return ToHouse(itemId, farm->preItemId, farm->state >= LivesFarmsStateInfo::Assembled);
}

// No tree bears a boulder: more of them lie on new land. Trees bring the level for that.
static std::vector<Way> ToFelled(const TaskInfo& task) {
    const Ids things = Listed(task.canshu);
    std::vector<Way> ways{Way::Felled(things, task.jindu == 1)};
    const auto land = LandRows::GetMainUnLock(LandRows::GetItemMapConfigPos(things.front()));
    if (land && land->needLevel > GameData::Instance().playInfo->playerLevel)
        ways.push_back(Telling(ToSources(), [thing = things.front(), level = land->needLevel] { ShowLevel(thing, level); }));
    ways.push_back(Way::NextLand());
    return ways;
}

// What doesn't exist yet comes out of trees and rocks, or lies in land that is still closed.
static Ways WaysOf(const TaskInfo& task) {
    enum { Orders = 4, Land = 5, Chest = 8, Five = 10, Worker = 12, Page = 24, Name = 25, Avatar = 26, Talk = 27, Group = 28,
           StatueInTown = 31 };
    std::vector<Way> ways;
    switch (task.taskType) {
        case TaskInfo::WakeStatue: ways = ToStatue(Listed(task.canshu).front()); break;
        case TaskInfo::BuildFarm: ways = ToFarm(task.canshu); break;
        case Orders: ways = {Way::Customer(), Way::Orders()}; break;
        case Land: ways = {Way::NextLand()}; break;
        case Chest: ways = Way::ToChests(Listed(task.canshu)); break;
        case Five: ways = {Way::Dialog("MergeDialog")}; break;
        case Worker: ways = {Way::Work()}; break;
        case Page: ways = {Way::Page()}; break;
        case Talk: ways = {Way::Page(FollowType::Discord)}; break;
        case Group: ways = {{[] { return true; }, AdManager::OpenTwGroup}}; break;
        case Name: case Avatar: ways = {Way::Setting(task.taskType)}; break;
        case TaskInfo::Fell: ways = ToFelled(task); break;
        case 7: case 9: case 11: case 14: case 32: ways = ToAny(Listed(task.canshu)); break;
        case StatueInTown: ways = {Way::Town()}; break;
        case TaskInfo::BuildStreet: ways = ToMake(task); ways.push_back(Way::Town()); break;
        default: ways = ToMake(task);
    }
    Append(ways, ToSources());
    return ways;
}

static std::string s_home;  // of the friend for whom the player has looked last
static const bool s_forgets = Hooks::playerChanged.Add([] { s_home.clear(); });

// A friend's wish speaks of what they come out of. Where one lies, it is shown, unless they can wake up now; who asks again is led to
// what makes more of them.
static bool ShowWhereFriendIs(const TaskInfo& task) {
    if (task.taskType != TaskInfo::MeetFriend)
        return false;
    const auto family = Split(task.descStr, ',');
    const std::string& home = family.at(family.size() - 2);
    const Way way = Way::Item(home);
    if (!way.exists() || Way::Three(home).exists() || TaskDialog::AwaitedLevel(task) || std::exchange(s_home, home) == home)
        return false;
    way.lead();
    return true;
}

void TaskDialog::Lead(const TaskInfo& task) {
    if (!ShowWhereFriendIs(task))
        WaysOf(task).Lead();
}

std::string TaskDialog::GoalOf(const TaskInfo& task) { return WaysOf(task).Goal(); }

static void LeadFromHere(int taskId) {
    constexpr int kHomesCard = 5;
    const auto isHome = [] { return bool(ItemCreateManager::Instance()); };
    if (isHome())
        return TaskDialog::Lead(*TaskModel::RowOf(taskId));
    Journey::LeadAfter(kHomesCard, isHome, [=] {
        Rec<TaskStateInfo> task = TaskModel::Instance().taskStateDic.Get(taskId);
        if (task && !TaskModel::Instance().IsComplete(*task))
            TaskDialog::Lead(*TaskModel::RowOf(taskId));
    });
}

void TaskDialog::ClicklXunZhao() {
    if (!ItemCreateManager::Instance())
        return CloseAction([taskId = m_taskInfo->taskId] { LeadFromHere(taskId); });
    Lead(*m_taskInfo);
    CloseAction();
}

// Whoever has read how such things are made is led on, unless the help itself has sent them somewhere.
static Task Explain(int taskId) {
    co_await Until([help = Ref<Object>(DialogManager::Open("FairytwonDesc", "popup_open"))] { return !help; });
    if (!DialogManager::IsOpen("ZooJumpPanel"))
        LeadFromHere(taskId);
}

void TaskDialog::ClickShuoMing() {
    CloseAction([taskId = m_taskInfo->taskId] { Tasks::Start(&Scene::Root(), Explain(taskId)); });
}
