#pragma once

#include <string>
#include <vector>

#include "engine/draw/Image.h"
#include "game/board/ItemSceneTips.h"

// How a producer looks from above: a ground of its own, its house, and what tells at first sight how it stands with it.
// It dreams in pale colours and mist while parts are missing, stands grey when a builder can begin, grows behind a scaffold,
// works in full colour, and shines when there is something to take.
// The layout "Producer" has the pieces. What moves on a house that works stands in one named after its item, "alive_390"; with
// a "body" it takes the place of the picture.
class ProducerLook : public Component {
public:
    enum class Stage { Dreaming, Waiting, Building, Working, Ready };

    // On an item that stands on the upper one of four cells
    static ProducerLook* Create(Object* item, const std::string& ground, const std::string& house);
    // Somebody at work beside an item
    static Object* AddWorker(Object* item, Vec3 place);
    void Show(Stage stage);
    // It would like what the player has in hand.
    void Invite(bool on);
    void SetLook(Look look);
    void PlaceAt(Layer layer, int order);

    // The places for its parts: those that it has got, and those that lie on the board for it.
    void ShowParts(const std::string& itemId, int got, int lying);
    void HideParts();

    // On its front edge; 0 for none. Of the next one as much as has grown
    void ShowStars(int count, float next = 0);

    // The bubble beside it: what it wants, and how much it has; or what it gives.
    void ShowWish(const std::string& picture, const std::string& count) { ShowBubble(picture, count, ItemSceneTips::Wish, true); }
    // A tap calls this one: it is found like a gift, whatever lies behind it.
    void ShowBuilder(const std::string& picture) { ShowBubble(picture, "", ItemSceneTips::Wish, false); }
    void ShowGoods(const std::vector<std::string>& itemIds);
    void HideBubble();

private:
    void ShowBubble(const std::string& picture, const std::string& count, ItemSceneTips::Type type, bool staysForLong);
    void ShowWorker(bool shown);
    void ShowLife();
    Task Stir();

    std::string m_name;  // of the item
    Ref<Object> m_life;
    Stage m_stage = Stage::Dreaming;
    Ref<Image> m_house = Child("house");
    Ref<Image> m_pale = Child("pale");
    Ref<Object> m_parts = Child("parts");
    Ref<Object> m_bubble, m_worker;
};
