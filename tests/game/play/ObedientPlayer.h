#pragma once

#include "Advice.h"
#include "HonestPlayer.h"
#include "game/core/rows/TaskInfo.h"
#include "game/core/rows/TaskRows.h"
#include "game/life/people/OrderItem.h"
#include "game/life/tasks/NewbieTaskModel.h"
#include "game/life/tasks/WeeklyTaskModel.h"
#include "game/maps/EnterSceneItem.h"
#include "game/ui/Moment.h"

// Somebody who only does what the game says. They take the first card and press its button, follow what it shows and what pages offer
// then, and where that leads nowhere they let the map be until it has a hint. TRACE=1 tells each piece of advice, and LOOK=FOLDER leaves a
// picture of each that was followed in vain.
class ObedientPlayer : public HonestPlayer {
protected:
    void SetUp() override {
        HonestPlayer::SetUp();
        m_tried.clear();
        m_useless.clear();
        m_isFull = false;
        ReadNewPlayer();  // who is taught everything
        Enter();
    }
    void TearDown() override {
        CommondInfo::activityDic.Clear();  // nobody else has these events
        HonestPlayer::TearDown();
    }

    // Each returns what it has followed, or "" where nothing is to be seen.

    static std::string PressOpen() {
        constexpr int kParts = 200;  // frames, until the clouds have gone
        for (MapLockItem* sign : Scene::FindAll<MapLockItem>())
            if (auto open = Advice::Seen(sign->Owner().Find("open")); open && View::ShownNow().Holds(open->Position().XY())) {
                const std::string told = "open " + sign->Owner().Name();
                PlayTest::Tap(open->Position());
                Frames(kParts);
                return told;
            }
        return "";
    }
    static std::string TakeCard() {
        const auto& cards = Scene::Find("PrefabmainPanel/tasks")->Children();
        const auto seen = std::ranges::find_if(cards, &Object::Active);
        const std::string told = seen == cards.end() ? "" : "card " + (*seen)->Name();
        const bool isNew = !told.empty() && m_tried[told] < kMoves;
        return isNew && Press(("PrefabmainPanel/tasks/" + (*seen)->Name() + "/go").c_str()) ? told : "";
    }
    // The button on a page, or on a panel over something, that leads on
    static Ref<Object> Offer() {
        if (auto panel = Scene::Find<ItemPanel>())
            for (Button* button : panel->Owner().AllDown<Button>())
                if (button->Owner().Name() != "help")
                    return &button->Owner();
        if (auto find = Advice::Seen(Scene::Find("BuyDialog/view/ways/findBtn")))
            return find;
        for (const char* button : {"lingQu", "zhiZuo", "buy"})  // of an order: what is done comes first
            for (OrderItem* card : Scene::FindAll<OrderItem>())
                if (auto offer = Advice::Seen(card->Owner().Find(button)))
                    return offer;
        for (BuyCaiLiaoItem* ware : Scene::FindAll<BuyCaiLiaoItem>())
            if (Advice::Seen(ware->Owner().Find("jiantou")))
                return ware->Owner().Find("buybtn").Get();
        for (EnterSceneItem* map : Scene::FindAll<EnterSceneItem>())
            if (auto go = Advice::Seen(map->Owner().Find("go")); go && map->Owner().Find("redPoint")->Shown())
                return go;
        return nullptr;
    }
    // "Tap an item, and all its twins come": of those that stay bright, one of which there are many.
    static std::string UseMagnet() {
        std::map<std::string, std::vector<Ref<Object>>> bright;
        for (BaseItem* item : Scene::FindAll<BaseItem>())
            if (item->orderAtRest > 0)
                bright[item->Info()->itemId].emplace_back(&item->Owner());
        const auto most = std::ranges::max_element(bright, {}, [](const auto& kind) { return kind.second.size(); });
        if (most == bright.end())
            return "";
        Press(most->second.front(), {"MagnetUI/view/collbtn"});
        Frames(120);
        return "magnet for " + ToText(int(most->second.size())) + " " + most->first;
    }
    static std::string AnswerPage() {
        if (Scene::Find("Canvas/MagentPanel"))
            return UseMagnet();
        for (const char* page : {"SettingDlg", "FollowPanel"})
            if (Scene::Find(page) && Introduce())
                return page;
        if (Scene::Find("MergeDialog")) {  // which tells of merges of five
            Celebrate();
            return "five, " + Advice::FollowHint();
        }
        auto offer = Offer();
        if (!offer)
            return "";
        const std::string told = "page " + offer->Name();
        Frames(31);
        if (offer)
            Touch(offer->Position());
        Frames(2);
        StayHome();
        Frames(60);
        return told;
    }
    // Other maps have days of their own. What the fairy town waits for is built there.
    static void StayHome() {
        if (auto journey = Scene::Find("Canvas/prefab_loading")) {
            journey->Destroy();
            CommondInfo::NameScene = "MainScene";
            SendHome();
        }
    }
    static std::string FollowOn() {
        constexpr int kMoment = 20, kMoments = 6;  // frames, until the camera is there
        std::string told = AnswerPage();
        for (int moment = 0; moment < kMoments && told.empty(); ++moment, Frames(kMoment))
            told = Advice::FollowArrow();
        return told;
    }

    // All but the places where things lie
    static std::string Gained() {
        std::string all = Progress();
        for (const auto& [item, cells] : Kinds())
            all += " " + item + "x" + ToText(int(cells.size()));
        return all + ToText(int(BuildModel::Instance().m_buildList.size()));
    }
    // Great moments let one play on.
    static bool IsCovered() {
        return std::ranges::any_of(Scene::Find("Canvas")->Children(),
                                   [](const Object* part) { return PopupQueue::Covers(part) && !IsMoment(*part); });
    }
    // "Tap to continue"
    static void GoOnTapping() {
        for (int taps = 0; taps < kSteps && IsCovered(); ++taps) {
            Touch(View::ShownNow().Centre());
            Frames(60);
            Celebrate();
        }
    }
    static std::string TakeAdvice() {
        static constexpr std::string (*kWays[])(){PressOpen, Advice::FollowArrow, TakeCard, Advice::FollowHint};
        ItemPanel::CloseAny();  // as a tap beside it does
        std::string told = m_isFull ? Advice::FollowHint() : "";
        for (auto way : kWays)
            if (told.empty())
                told = way();
        return told;
    }
    // One piece of advice, and all to which it leads. False where it has changed nothing.
    static bool Obey() {
        GoOnTapping();
        const std::string before = Gained(), first = TakeAdvice();
        std::string told = first + Advice::Tips(), next;
        for (int step = 0; !first.empty() && step < kSteps && Gained() == before && !(next = FollowOn()).empty(); ++step)
            told += " > " + next + Advice::Tips();
        if (first.empty())
            return false;
        m_way = told;
        m_isFull = Advice::Says(told, Texts::boardIsFull);
        Celebrate();
        const bool helps = Gained() != before || IsCovered();
        if (std::getenv("TRACE"))
            std::cout << Clock::Now() % Clock::kDay / 60 << " " << told << (helps ? "" : " IN VAIN") << std::endl;
        if (helps) {
            m_tried.clear();
            return true;
        }
        ++m_tried[first];
        if (++m_tried[first + told] == (Advice::AsksToMerge(told) ? kMoves : kPatience) && !MayWait(told))
            NoteInVain(told);
        return false;
    }
    // For a worker, or for stamina
    static bool MayWait(const std::string& told) {
        constexpr int kLittleStamina = 20;
        return !Free() || player().tiLi < kLittleStamina || Advice::Says(told, Texts::workerIsBusy);
    }
    static void NoteInVain(const std::string& told) {
        if (!m_useless.insert(told).second)
            return;
        std::cout << "in vain, with level " << player().playerLevel << ", stamina " << player().tiLi << ", energy " << player().nengLiang
                  << ", free cells " << GlobalManager::mainMapCtl().ManyCellsLeft() << ": " << told << std::endl;
        TakePicture("vain" + ToText(1000 + int(m_useless.size())).substr(1));
    }

    // For each task that there is. A watch hears where that leads.
    static void AskForAll() {
        const auto ask = [](const std::string& task, const auto& lead) {
            SCOPED_TRACE(task);
            lead();
            Frames(4);
            for (Object* part : std::vector(Scene::Find("Canvas")->Children()))
                if (PopupQueue::Covers(part))
                    part->Destroy();
            StayHome();
        };
        for (const auto& [id, task] : TaskRows::taskDic())
            ask("task " + ToText(id), [&] { TaskDialog::Lead(*task); });
        const auto askAll = [&](const Goals& goals, const auto& tasks) {
            for (const auto& task : tasks)
                ask(task->icon, [&] { goals.Lead(*task); });
        };
        askAll(DailyTaskModel::Instance(), TaskRows::dailyTaskList());
        askAll(WeeklyTaskModel::Instance(), TaskRows::weeklyTaskList());
        askAll(NewbieTaskModel::Instance(), TaskRows::newbieTaskList());
    }

    static constexpr int kSteps = 5, kPatience = 2, kMoves = 3;  // so many bring three together
    static inline std::map<std::string, int> m_tried;            // how often advice was followed since something has changed
    static inline std::set<std::string> m_useless;
    static inline bool m_isFull = false;  // they were told to merge something first
};
