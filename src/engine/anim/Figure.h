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
    Figure();
    void OnShow() override;
    void OnUpdate() override;

    // New data drops what was playing and who was listening.
    void SetData(const std::string& name);
    const std::string& DataName() const { return m_name; }
    void SetSkin(const std::string& skin);
    // Its height in canvas units, also where it stands in the world; 0 keeps that of its pictures.
    void SetHeight(float height);

    // Track 0 carries the figure, track 1 plays on top of it. A clip that has ended holds its last pose.
    void Play(int track, const std::string& clip, bool loop);
    void StopTrack(int track);
    const std::string& Playing(int track = 0) const { return m_tracks[track].name; }
    bool Has(const std::string& clip) const;
    float Length(const std::string& clip) const;
    float TrackTime(int track = 0) const { return m_tracks[track].time; }
    void SetTrackTime(int track, float seconds);

    // At the natural end of every round, with the clip's name; never when a clip is replaced. One listener an owner.
    void OnClipEnd(Living* owner, std::function<void(const std::string& clip)> callback);
    void ForgetListeners() { m_ended.Clear(); }

    float speed = 1;
    bool paused = false;
    bool shadow = true;  // on the ground of the world; there is none on canvases

protected:
    void Paint(Painter& painter) override;
    Rect Reach() const override;

private:
    struct Track {
        std::string name;
        std::shared_ptr<const Clip> clip;
        float time = 0;
        bool loop = false;
        bool over = false;
        Pose before;  // what it melts out of
    };
    void Advance(int number, float seconds);
    float PartOf(const Track& track) const;
    std::string_view Mood() const;
    Pose PoseOf(const Track& track) const;
    float Unit() const;
    void PaintPart(Painter& painter, const FigurePart& part, float unit, Affine place, float alpha) const;
    void PaintShadow(Painter& painter, const Affine& whole, float alpha) const;

    std::string m_name;
    std::shared_ptr<const FigureData> m_data;
    std::string m_skin;
    float m_height = 0;
    float m_native = 1;       // height of its pictures
    bool m_onCanvas = false;
    float m_offset;           // so that neighbours don't move in step
    float m_awake = 0;        // seconds, for its eyes
    Track m_tracks[2];
    Signal<const std::string&> m_ended;
};
