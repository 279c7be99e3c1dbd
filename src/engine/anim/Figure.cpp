#include "engine/anim/Figure.h"

#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/draw/Painter.h"
#include "engine/draw/View.h"

COMPONENT(Figure, Visual, SetData, SetSkin, SetHeight);

[[maybe_unused]] static const bool s_element = Layouts::AddElement("figure", [](Object& object, const Attributes& given) {
    Figure& figure = object.Add<Figure>();
    figure.SetHeight(given.Number("height"));
    figure.SetData(given.Text("data"));
    if (given.Has("play"))
        figure.Play(0, given.Text("play"), given.Truth("loop", true));
});

void Figure::OnShow() {
    Visual::OnShow();
    m_unit = Owner().GetUp<Canvas>() ? 1 : View::unit;
    if (m_data && !m_tracks[0].clip)
        Play(0, "stand", true);
}

void Figure::SetData(const std::string& name) {
    if (m_name == name && m_data)
        return;
    m_name = name;
    m_data = Clips::Figure(name);
    m_ended.Clear();
    m_tracks[0] = m_tracks[1] = {};
    if (Running())
        Play(0, "stand", true);
    Repaint();
}

void Figure::SetSkin(const std::string& skin) {
    m_skin = skin;
    Repaint();
}

void Figure::SetHeight(float height) {
    m_height = height;
    Repaint();
}

bool Figure::Has(const std::string& clip) const { return m_data && Clips::Has(*m_data, clip); }

float Figure::Length(const std::string& clip) const { return m_data ? Clips::Find(*m_data, clip).seconds : 0; }

void Figure::Play(int number, const std::string& clip, bool loop) {
    if (!m_data)
        m_data = Clips::Figure(m_name);
    Track& track = m_tracks[number];
    track = {clip, &Clips::Find(*m_data, clip), 0, loop, false};
    // Neighbours that stand about shouldn't breathe in step.
    if (loop && clip == "stand")
        track.time = Random::Range(0.f, track.clip->seconds * 0.8f);
    Repaint();
}

void Figure::StopTrack(int track) {
    m_tracks[track] = {};
    Repaint();
}

void Figure::OnClipEnd(Living* owner, std::function<void(const std::string&)> callback) {
    m_ended.Forget(owner);
    m_ended.Listen(owner, std::move(callback));
}

void Figure::Advance(int number, float seconds) {
    Track& track = m_tracks[number];
    if (!track.clip || track.over)
        return;
    track.time += seconds;
    if (track.time < track.clip->seconds)
        return;
    // The listener may play the next clip, on this track too.
    std::string ended = track.name;
    if (track.loop)
        track.time = std::fmod(track.time, track.clip->seconds);
    else
        track.over = true;
    m_ended(ended);
}

void Figure::OnUpdate() {
    if (paused || !m_data)
        return;
    Ref<Figure> self = this;
    for (int number = 0; number < 2 && self; ++number)
        Advance(number, Clock::Delta() * speed);
    if (self)
        Repaint();
}

static float HeightOf(const FigureData::Part& part) {
    const Picture* picture = Pictures::Find(part.picture);
    return part.height > 0 ? part.height : picture ? picture->size.y : 0;
}

float Figure::NativeHeight() const {
    float height = 1;
    for (const FigureData::Part& part : m_data->parts)
        height = std::max(height, part.place.y + HeightOf(part) * (1 - part.pivot.y));
    return height;
}

static Affine Bend(const Pose& pose, float height) {
    return Affine::Of(pose.shift * height, pose.turn, pose.scale);
}

void Figure::Paint(Painter& painter) {
    if (!m_data)
        return;
    float native = NativeHeight();
    float scale = m_unit * (m_height > 0 ? m_height / native : 1);
    Affine whole{scale, 0, 0, scale, 0, 0};
    float alpha = 1;
    auto partOf = [](const Track& track) { return track.over ? 1 : track.time / track.clip->seconds; };
    for (const Track& track : m_tracks) {
        if (!track.clip)
            continue;
        Pose pose = track.clip->At(partOf(track));
        whole = whole * Bend(pose, native);
        alpha *= pose.alpha;
    }
    for (const FigureData::Part& part : m_data->parts) {
        const Picture* picture = Pictures::Find(part.picture, painter.shade);
        if (!picture || (!part.skin.empty() && part.skin != m_skin))
            continue;
        float height = HeightOf(part), width = height * picture->size.x / picture->size.y;
        Affine place = whole * Affine{1, 0, 0, 1, part.place.x, part.place.y};
        for (const Track& track : m_tracks)
            if (track.clip)
                if (auto own = m_data->clips.find(track.name + ":" + part.name); own != m_data->clips.end())
                    place = place * Bend(own->second.At(partOf(track)), height);
        std::vector<PaintedQuad> quads;
        Painter(quads).Draw(*picture, {-width * part.pivot.x, -height * part.pivot.y, width, height});
        for (PaintedQuad& quad : quads) {
            for (int i = 0; i < 4; ++i) {
                quad.places[i] = place * quad.places[i];
                quad.colors[i] = quad.colors[i].WithAlpha(quad.colors[i].a / 255.f * alpha);
            }
            painter.Put(quad);
        }
    }
}
