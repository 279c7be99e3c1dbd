/*
 * Plays clips on two tracks and paints the figure from its parts, bent by the poses of those
 * clips. OnUpdate moves the tracks on through Advance, which tells the listeners when a round
 * ends; Paint then works out the pose from the time each track has reached. Whole poses are
 * measured in figure heights, so m_native, found in SetData, and Unit() turn them into canvas or
 * world units. SetData empties both tracks and drops the listeners, so it has to come before Play
 * and OnClipEnd.
 */
#include "engine/anim/Figure.h"

#include "engine/core/Clock.h"
#include "engine/core/Elements.h"
#include "engine/core/Object.h"
#include "engine/draw/MissingPicture.h"
#include "engine/draw/Painter.h"
#include "engine/draw/View.h"

COMPONENT(Figure, Visual, SetData, SetSkin, SetHeight);

static void Build(Object& object, const Attributes& given) {
    Figure& figure = object.Add<Figure>();
    figure.SetHeight(given.Number("height"));
    figure.SetSkin(given.Text("skin"));
    figure.SetData(given.Text("data"));
    if (given.Has("play"))
        figure.Play(0, given.Text("play"), given.Truth("loop", true));
}
// The variable is there so that the call runs while statics are initialised.
static const bool s_element = Elements::Add("figure", Build);

// Seconds in which one clip melts into the next.
static constexpr float kMelt = 0.12f;
// Eyes close so often, and for so long.
static constexpr float kBlinkEvery = 3.7f, kBlink = 0.14f;
// From a shoulder down to what the hand holds, in parts of the arm's height
static constexpr float kReach = 0.4f;

Figure::Figure() {
    // Steps of the golden ratio spread any number of neighbours evenly.
    static float next = 0;
    // One counter serves all figures: they get 0.618, 0.236, 0.854 and so on, always below 1.
    m_offset = next = std::fmod(next + 0.618034f, 1.f);
}

void Figure::OnShow() {
    Visual::OnShow();
    m_onCanvas = Owner().GetUp<Canvas>();
    // SetData starts a clip only on a running figure, so data set earlier gets its first clip
    // here. A clip already asked for is kept.
    if (m_data && !m_tracks[0].clip)
        Play(0, "stand", true);
}

static float HeightOf(const FigurePart& part) {
    const Picture* picture = Pictures::Find(part.picture);
    return !picture ? 0 : part.height > 0 ? part.height : picture->size.y;
}

void Figure::SetData(const std::string& name) {
    if (m_name == name && m_data)
        return;
    m_name = name;
    m_data = Clips::Figure(name);
    m_native = 1;
    // The highest top edge counts: a part 100 high, placed at 40 with pivot.y 0.25, reaches 40 +
    // 75 = 115. Starting from 1 keeps m_native above 0, as Unit and Paint divide by it.
    for (const FigurePart& part : m_data->parts)
        m_native = std::max(m_native, part.place.y + HeightOf(part) * (1 - part.pivot.y));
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

float Figure::Length(const std::string& clip) const { return m_data ? Clips::Find(*m_data, clip)->seconds : 0; }

void Figure::Play(int number, const std::string& clip, bool loop) {
    if (!m_data)
        SetData(m_name);
    Track& track = m_tracks[number];
    // Read before the track is overwritten, so that the new clip can melt out of the pose on show.
    // An empty track gives the default pose.
    Pose before = PoseOf(track);
    track = {clip, Clips::Find(*m_data, clip), 0, loop, false, before};
    // A clip that begins far from where the figure is means to jump there: who appears doesn't shrink first.
    Pose first = track.clip->whole.At(PartOf(track));
    // From alpha 1 to a clip that starts at alpha 0 the gap is 1, so that clip melts out of its
    // own first pose instead.
    if ((first.scale - before.scale).Length() > 0.5f || (first.shift - before.shift).Length() > 0.5f ||
        std::abs(first.alpha - before.alpha) > 0.5f)
        track.before = first;
    Repaint();
}

void Figure::StopTrack(int track) {
    m_tracks[track] = {};
    Repaint();
}

void Figure::SetTrackTime(int track, float seconds) {
    m_tracks[track].time = seconds;
    // A clip that had ended runs on from here and can report its end again.
    m_tracks[track].over = false;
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
    // The rest is carried over, so rounds don't drift: 0.84 seconds in a clip of 0.8 go on at
    // 0.04.
    if (track.loop)
        track.time = std::fmod(track.time, track.clip->seconds);
    else
        track.over = true;
    // The listener may play the next clip, on this track too.
    std::string ended = track.name;
    // The listeners get a copy of the name, because Play would overwrite track.name while they
    // still read it. Nothing may touch the track or the figure after this call.
    m_ended(ended);
}

void Figure::OnUpdate() {
    if (paused || !m_data)
        return;
    m_awake = std::fmod(m_awake + Clock::Delta(), kBlinkEvery);
    // A listener may destroy this figure, so self is asked before each further use of it.
    Ref<Figure> self = this;
    for (int number = 0; number < 2 && self; ++number)
        Advance(number, Clock::Delta() * speed);
    if (self)
        Repaint();
}

float Figure::PartOf(const Track& track) const {
    if (track.over)
        return 1;
    // Only loops are shifted, so a clip played once starts at its beginning. With an offset of
    // 0.618, half a round gives 1.118 and so 0.118; the end of a round is still told by
    // track.time, not by this part.
    float part = track.time / track.clip->seconds + (track.loop ? m_offset : 0);
    return part > 1 ? std::fmod(part, 1.f) : part;
}

Pose Figure::PoseOf(const Track& track) const {
    if (!track.clip)
        return {};
    Pose pose = track.clip->whole.At(PartOf(track));
    // At 0.03 seconds the pose is a quarter of the way from track.before to the clip's own.
    return track.time < kMelt && !track.over ? Mix(track.before, pose, track.time / kMelt) : pose;
}

// What the clip on top says; otherwise eyes close now and then.
std::string_view Figure::Mood() const {
    for (int number : {1, 0})
        if (const Track& track = m_tracks[number]; track.clip && !track.clip->mood.empty())
            return track.clip->mood;
    // The eyes are closed for the last 0.14 of each 3.7 seconds. An offset of 0.618 puts a figure
    // 2.29 seconds ahead, so it blinks when m_awake is between 1.27 and 1.41.
    return std::fmod(m_awake + m_offset * kBlinkEvery, kBlinkEvery) > kBlinkEvery - kBlink ? "blink" : "";
}

// World or canvas units for each unit of its pictures.
float Figure::Unit() const {
    // On a canvas, a height of 300 for pictures 600 high gives 0.5.
    return (m_onCanvas ? 1 : View::unit) * (m_height > 0 ? m_height / m_native : 1);
}

Rect Figure::Reach() const {
    float far = m_native * Unit() * 2;
    return Rect().Grown(far, far);
}

void Figure::PaintPart(Painter& painter, const FigurePart& part, float unit, Affine place, float alpha) const {
    if ((!part.skin.empty() && part.skin != m_skin) || (!part.mood.empty() && part.mood != Mood()))
        return;
    const Picture* picture = Pictures::Find(part.picture, painter.shade);
    if (!picture && part.mood.empty())  // some faces have few moods
        TellMissing(part.picture, Owner());
    if (!picture)
        return;
    // The unit is 1 for the figure's own parts and m_native for those a clip brings, which are
    // thus measured in figure heights: 0.5 on a figure 600 high is 300. Without a height of its
    // own a part keeps its picture's size.
    float height = part.height > 0 ? part.height * unit : picture->size.y;
    float width = height * picture->size.x / picture->size.y;
    place = place * Affine{1, 0, 0, 1, part.place.x * unit, part.place.y * unit};
    const Affine upright = place;
    if (part.turn != 0)
        place = place * Affine::Of({}, part.turn, {1, 1});
    if (part.flip)
        place = place * Affine{-1, 0, 0, 1, 0, 0};
    // Track 1 bends the part within what track 0 has made of it. Part poses come straight from the
    // clip, without the melting that PoseOf does for the whole.
    for (const Track& track : m_tracks) {
        if (!track.clip)
            continue;
        if (auto own = track.clip->parts.find(part.name); own != track.clip->parts.end()) {
            Pose pose = own->second.At(PartOf(track));
            place = place * pose.Bend(height);
            alpha *= pose.alpha;
        }
    }
    // The bent place only serves to find the hand, 40 below the pivot for a height of 100. What
    // hangs there then drops the turn, flip and bend of the arm but keeps its alpha.
    if (part.hangs) {
        const Vec2 hand = place * Vec2(0, -height * kReach);
        place = upright;
        place.x = hand.x;
        place.y = hand.y;
    }
    static std::vector<PaintedQuad> quads;
    quads.clear();
    // The picture is laid out in its own units first, then each corner is moved by place. That way
    // turns and bends reach every quad the picture is made of.
    Painter(quads, painter.pixels * Unit()).Draw(*picture, {-width * part.pivot.x, -height * part.pivot.y, width, height});
    for (PaintedQuad& quad : quads) {
        for (int i = 0; i < 4; ++i) {
            quad.places[i] = place * quad.places[i];
            // This is cut to a byte, so alpha has to stay between 0 and 1.
            quad.colors[i].a = uint8_t(float(quad.colors[i].a) * alpha);
        }
        painter.Put(quad);
    }
}

// It stays on the ground and shrinks while the figure is in the air.
void Figure::PaintShadow(Painter& painter, const Affine& whole, float alpha) const {
    if (!shadow || m_onCanvas)
        return;
    float full = m_native * Unit();
    // At a third of its height above the ground the shadow has half its width; it never gets below
    // 0.3 of it. The scale is divided by Unit() because full already contains it.
    float width = 0.75f * full * whole.Scale().x / Unit() * std::max(0.3f, 1 - whole.y / full * 1.5f);
    painter.DrawShadow({whole.x, 0}, width, alpha);
}

// Stands for all whom nobody has drawn.
static const std::shared_ptr<const FigureData>& Nobody() {
    // Paint compares pointers, so a name counts as undrawn only if Clips::Figure gives this same
    // object for it.
    static const auto nobody = Clips::Figure("?");
    return nobody;
}

// The further it would go from its place, the smaller are its steps.
static float Within(float width, float shift) { return width > 0 ? shift / (1 + 2 * std::abs(shift) / width) : shift; }

void Figure::Paint(Painter& painter) {
    if (!m_data)
        return;
    if (m_data == Nobody())
        TellMissing("figure/" + m_name, Owner());
    float unit = Unit(), alpha = 1;
    // The canvas object's width in figure heights, the measure of pose.shift. Within then keeps
    // each shift under half of it: with a width of 2, a shift of 1 becomes 0.5 and 3 becomes 0.75.
    // In the world 0 means no limit.
    const float room = m_onCanvas ? Owner().Size().x / (m_native * unit) : 0;
    Affine whole{unit, 0, 0, unit, 0, 0};
    for (const Track& track : m_tracks) {
        Pose pose = PoseOf(track);
        pose.shift.x = Within(room, pose.shift.x);
        whole = whole * pose.Bend(m_native);
        alpha *= pose.alpha;
    }
    PaintShadow(painter, whole, alpha);
    // Parts a clip brings go over the figure's own in the same layer, yet those marked behind stay
    // under all its front parts.
    for (bool behind : {true, false}) {
        for (const FigurePart& part : m_data->parts)
            if (part.behind == behind)
                PaintPart(painter, part, 1, whole, alpha);
        for (const Track& track : m_tracks)
            if (track.clip)
                for (const FigurePart& part : track.clip->brings)
                    if (part.behind == behind)
                        PaintPart(painter, part, m_native, whole, alpha);
    }
}
