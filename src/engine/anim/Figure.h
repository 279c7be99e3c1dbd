#pragma once

#include <memory>
#include <string>

#include "engine/anim/Clips.h"
#include "engine/core/Signal.h"
#include "engine/draw/Visual.h"

// A character, animal or machine that moves: it plays clips by name and tells when one has come to its end. Much of the
// game goes on only then, so every clip ends, also one that nobody has drawn. Its feet stand at its object's place.
class Figure : public Visual {
public:
    void OnShow() override;
    void OnUpdate() override;

    // New data drops what was playing and who was listening.
    void SetData(const std::string& name);
    const std::string& DataName() const { return m_name; }
    void SetSkin(const std::string& skin);
    // Its height in canvas units, also where it stands in the world; 0 keeps that of its pictures.
    void SetHeight(float height);

    // Track 0 carries the figure, track 1 plays on top of it.
    void Play(int track, const std::string& clip, bool loop);
    void StopTrack(int track);
    const std::string& Playing(int track = 0) const { return m_tracks[track].name; }
    bool Has(const std::string& clip) const;
    float Length(const std::string& clip) const;
    float TrackTime(int track = 0) const { return m_tracks[track].time; }
    void SetTrackTime(int track, float seconds) { m_tracks[track].time = seconds; }

    // At the natural end of every round, with the clip's name; never when a clip is replaced. One listener an owner.
    void OnClipEnd(Living* owner, std::function<void(const std::string& clip)> callback);
    void ForgetListeners() { m_ended.Clear(); }

    float speed = 1;
    bool paused = false;

protected:
    void Paint(Painter& painter) override;

private:
    struct Track {
        std::string name;
        const Clip* clip = nullptr;
        float time = 0;
        bool loop = false;
        bool over = false;
    };
    void Advance(int number, float seconds);
    float NativeHeight() const;

    std::string m_name;
    std::shared_ptr<const FigureData> m_data;
    std::string m_skin;
    float m_height = 0;
    float m_unit = 1;  // of the canvas it lies on, or of the world
    Track m_tracks[2];
    Signal<const std::string&> m_ended;
};
