#pragma once

#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/input/Touch.h"
#include "game/core/EventManager.h"

// The fairyland as it lies in the sky over the main map: a dream in five parts. Those that still sleep are pale, the others
// wear what the player has chosen.
class ZuruvLand : public Component, public Touchable {
public:
    void OnCreate() override;
    void OnFirstFrame() override;
    void OnDestroy() override;
    void OnClick(const Touch& touch) override;
    static ZuruvLand* Instance() { return s_shown; }

    void UpdateLaqndState();
    void SetPartsNormal(int part);
    // As it would look with that on.
    void PreViewPartDecoration(int part, int decoration) { ShowPartSpine(part, decoration, "stand-1", true); }
    // All of it awake, until the player taps
    void PreViewLand();
    void ClosePreView();
    // A part wakes before the player's eyes; then its level is shown.
    void ActivityPartsEvent(int level);
    void ClickPart(int part);
    void LookAtPart(int part) const;

private:
    void ShowPartSpine(int part, int decoration, const char* clip, bool loop);
    void OnFriend(const EventData&) { Introduce(); }
    void OnPreview(const EventData&) { PreViewLand(); }
    void Introduce() const;
    void ShowPreviewEffect(bool shown);
    Sought<Object> Part(int part) const;
    void Look(float size, Vec3 place) const;

    Ref<Object> m_mask;
    static inline Ref<ZuruvLand> s_shown;
};
