#pragma once

#include "EagerPlayer.h"
#include "SeenArrow.h"
#include "engine/core/Lists.h"
#include "game/board/ItemCreateFactory.h"
#include "game/board/MergeRule.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/FeiJIItem.h"
#include "game/land/ItemInfoBar.h"
#include "game/land/MapLockItem.h"

// What a map says: an arrow, the line at the bottom, tips, and things that hop. With a finger that does as it is told, and knows nothing
// else.
class Advice : public EagerPlayer {
public:
    static std::string Told() {
        auto bar = Scene::Find<ItemInfoBar>();
        return bar && bar->Item() ? bar->Owner().At<Label>("itemInfo/hint").GetText() : "";
    }
    static std::string Tips() {
        std::string tips;
        for (const Object* part : Scene::Find("Canvas")->Children())
            if (part->Name() == "PrefabUITips")
                tips += " \"" + part->At<Label>("Text").GetText() + "\"";
        return tips;
    }
    // Whether the line says this, whatever comes of it
    static bool Says(const std::string& line, int text) {
        const std::string words = Texts::Of(text);
        return line.find(words.substr(0, words.find('|'))) != std::string::npos;
    }
    static bool AsksToMerge(const std::string& line) {
        constexpr int kOntoTwo = 90271, kPutTwo = 90283, kTheThird = 90284;
        return Says(line, kOntoTwo) || Says(line, kPutTwo) || Says(line, kTheThird);
    }
    static Ref<Object> Seen(const Ref<Object>& part) { return part && part->Shown() && part->WorldAlpha() > 0.5f ? part : nullptr; }

    // Each returns what it was told, or "" where nothing is shown.

    // Each arrow once
    static bool HasNewArrow(const Object& thing, const char* name = "jianTou") {
        const auto isArrow = [&](Object* part) { return part->Name() == name && !part->Dying() && Seen(part); };
        const auto arrow = std::ranges::find_if(thing.Children(), isArrow);
        return arrow != thing.Children().end() && std::exchange(m_arrow, Ref<Object>(*arrow)) != *arrow;
    }
    static std::string FollowArrow() {
        if (HasNewArrow(*Scene::Find("Canvas"), "buttonArrow")) {
            const Vec3 seen = m_arrow->Find("arrow")->Position();
            Touch(ButtonAt(seen.XY()) ? seen : m_arrow->Position());  // the arrow itself where it lies on a button, whichever that is
            Frames(60);
            return "arrow at a button";
        }
        for (MapLockItem* sign : Scene::FindAll<MapLockItem>())
            if (HasNewArrow(sign->Owner()))
                return TapSign(sign->Owner());
        for (FeiJIItem* plane : Scene::FindAll<FeiJIItem>())
            if (HasNewArrow(plane->Owner())) {
                Touch(WhereSeen(plane->Owner()));
                Frames(60);
                return "arrow at a plane";
            }
        for (BaseItem* item : Scene::FindAll<BaseItem>())
            if (HasNewArrow(item->Owner())) {
                const std::string told = "arrow at " + item->Info()->itemId + " \"" + Told() + "\"";
                DoAsTheLineSays(&item->Owner());
                return told;
            }
        return "";
    }
    static std::string TapSign(const Object& sign) {
        const std::string name = "sign " + sign.Name() + "/";
        for (const char* part : {"open", "energy", "need"})
            if (auto sought = sign.Find(part); sought && sought->Active()) {
                PlayTest::Tap(sought->Position());
                Frames(180);
                return name + part;
            }
        return name;
    }
    // When the map is let be, things hop: several of a kind, or one that is worth a tap.
    static std::string FollowHint() {
        constexpr int kLongest = 11 * 60;
        std::vector<Ref<Object>> hop;
        for (int frames = 0, rest = kLongest; frames < rest; frames += 4) {
            Frames(4);
            for (BaseItem* item : Scene::FindAll<BaseItem>())
                if (item->Owner().LocalScale().y > 1.15f && !Holds(hop, Ref<Object>(&item->Owner()))) {
                    hop.emplace_back(&item->Owner());
                    rest = std::min(rest, frames + 60);
                }
        }
        if (hop.empty())
            return "";
        const std::string told = "hint at " + ToText(int(hop.size())) + " " + hop.front()->Get<BaseItem>()->Info()->itemId;
        if (hop.size() == 1)
            Press(hop.front(), kWork);
        else
            MergeAll(hop);
        return told;
    }


private:
    static ItemCreateFactory& Board() { return *ItemCreateFactory::Shown(); }
    static Cell CellOf(const Object* item) { return Cell::Of(item->Get<BaseMoveCtl>()->Tile()->localPos); }
    static bool AreNeighbours(const Object* one, const Object* other) {
        const Cell a = CellOf(one), b = CellOf(other);
        return std::abs(a.x - b.x) + std::abs(a.y - b.y) == 1;
    }
    static bool HasNeighbour(const Object* one, const auto& others) {
        return std::ranges::any_of(others, [=](const Object* other) { return AreNeighbours(one, other); });
    }
    // Both between the buttons and counters at the edges
    static void LookAtBoth(Vec3 one, Vec3 other) {
        const Vec3 way = one - other;
        const float size = std::max({View::normalSize, std::abs(way.x) * 0.45f + 1, std::abs(way.y) * 0.8f + 1});
        LookAt((one + other) * 0.5f + Vec3(-0.12f, 0.06f) * size, size);
    }
    // A free cell, or one whose thing makes way
    static Cell Beside(const Object& thing, const std::vector<Object*>& likes) {
        constexpr Cell kSides[]{{1, 0}, {0, 1}, {-1, 0}, {0, -1}};
        for (bool mayPush : {false, true})
            for (const Object* like : likes)
                for (Cell side : kSides) {
                    const Cell cell = CellOf(like) + side;
                    auto* there = PartOf<BaseMoveCtl>(Board().GetItemByLoacl(cell));
                    if (mayPush ? there && there->Info()->itemId != like->Get<BaseMoveCtl>()->Info()->itemId &&
                                      thing.Get<BaseMoveCtl>()->MakesWay(*there)
                                : Board().Map().IsInIdleList(cell.Key()) >= 0)
                        return cell;
                }
        return CellOf(likes.front());
    }
    // The largest group of them that lie side by side, from its middle outwards
    static std::vector<Object*> LieTogether(const std::vector<Object*>& things) {
        std::vector<Object*> best;
        for (Object* first : things) {
            std::vector<Object*> group{first};
            for (size_t i = 0; i < group.size(); ++i)
                for (Object* other : things)
                    if (AreNeighbours(group[i], other) && !Holds(group, other))
                        group.push_back(other);
            if (group.size() > best.size())
                best = std::move(group);
        }
        return best;
    }
    // From afar a sign may lie over it. Who comes near takes it from there, and carries it in two steps.
    static void Carry(const Ref<Object>& thing, Cell to) {
        Celebrate();
        if (!thing)
            return;
        const Cell from = CellOf(thing);
        LookAtBoth(thing->Position(), Grid::Centre(to));
        CarryFrom(WhereSeen(*thing), to);
        Frames(60);
        Celebrate();  // and agree, where a wildcard asks
        if (!thing || CellOf(thing) != from)
            return;
        LookAt(thing->Position(), View::normalSize);
        Frames(31);
        Input::Press(0, View::ToScreen(Grid::Stand(from)));
        Frames(2);
        Input::Move(0, View::ToScreen(Grid::Stand(from) + Vec3(0.3f, 0.3f)));
        Frames(2);
        const bool isCarried = thing && thing->Get<BaseMoveCtl>()->IsCarried();
        Input::Move(0, View::ToScreen(Grid::Stand(from)));
        Frames(2);
        Input::Release(0);
        if (isCarried && thing)
            thing->Get<BaseMoveCtl>()->CarryTo(to);
        Frames(60);
    }
    // Those that hop are carried to each other, and the last one onto the others.
    static void MergeAll(const std::vector<Ref<Object>>& hop) {
        for (size_t move = 0; move < hop.size() && std::ranges::all_of(hop, [](const Ref<Object>& thing) { return bool(thing); }); ++move) {
            const std::vector<Object*> things(hop.begin(), hop.end());
            std::vector<Object*> group = LieTogether(things);
            auto apart = std::ranges::find_if(things, [&](Object* thing) { return !Holds(group, thing); });
            if (apart == things.end())
                Carry(group.back(), CellOf(group.front()));
            else
                Carry(*apart, group.size() + 1 == things.size() ? CellOf(group.front()) : Beside(**apart, group));
        }
    }
    // Onto two that lie side by side, or beside the nearest where no two do.
    static bool BringTogether(const Ref<Object>& thing, std::vector<Object*> likes) {
        std::erase(likes, thing.Get());
        if (likes.empty())
            return false;
        std::ranges::sort(likes, {}, [&](const Object* other) { return (other->Position() - thing->Position()).Length(); });
        const auto pair = std::ranges::find_if(likes, [&](const Object* one) { return HasNeighbour(one, likes); });
        const Cell to = pair == likes.end() ? Beside(*thing, likes) : CellOf(*pair);
        Carry(thing, to);
        return true;
    }
    static std::vector<Object*> LikesOf(const Object& thing) {
        auto likes = Board().GetItemListByItemId(thing.Get<BaseItem>()->Info()->itemId);
        std::erase_if(likes, [](const Object* item) { return item->Get<BaseItem>()->Tile()->limit; });
        return likes;
    }
    // The two of a kind that are meant are those to which a friend's card has led before.
    static std::vector<Object*> FriendsPieces() {
        return Board().Where([](const MapTileInfo& tile, const ItemInfo& item) {
            return !tile.limit && MergeRule::MayMake(item.composeId) && ItemRows::GetItemInfoById(item.composeId)->IsFriend();
        });
    }
    static void DoAsTheLineSays(const Ref<Object>& thing) {
        constexpr int kIsTheThird = 90280;
        if (Says(Told(), kIsTheThird))
            BringTogether(thing, FriendsPieces());
        else if (AsksToMerge(Told()))
            BringTogether(thing, LikesOf(*thing));
        else
            Press(thing, kWork);
    }
    static inline Ref<Object> m_arrow;  // the last one that was followed
};
