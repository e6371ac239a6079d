#include "city/plan.h"

#include "city/curve.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/net/untrusted_json.h"

#include <charconv>
#include <fstream>
#include <nlohmann/json.hpp>

using namespace city;

SCENE_FIELDS(Street, kind, lanes, speed, verge, pavement, parking, trees, bend, lamps, opens)
SCENE_FIELDS(PlanJunction, rule, radius)
SCENE_FIELDS(Hill, height, radius)
SCENE_FIELDS(River, width, depth)
SCENE_FIELDS(Path, width, surface)
SCENE_FIELDS(Area, style, surface, trees, apart, yard)
SCENE_FIELDS(Place, angle, step, clear)

namespace city
{

namespace
{
using engine::Json;

struct Kind
{
    int lanes;
    float speed, verge, pavement, bend;
    bool isOneWay, hasKerbs;
};
const Kind& KindOf(StreetKind kind)
{
    static constexpr Kind Kinds[] = {
        {1, 30, 2.4f, 2.2f, 14, false, true}, // Residential
        {1, 50, 0, 4, 30, false, true},       // Main
        {1, 30, 0, 3, 14, true, true},        // OneWay
        {2, 100, 2.5f, 0, 180, true, false},  // Motorway
        {1, 60, 1.5f, 0, 45, true, false},    // Slip
        {1, 50, 1, 0, 40, false, false},      // Tram
    };
    return Kinds[static_cast<int>(kind)];
}

// A number, true, false or a text, in quotes or not.
Json ValueOf(const std::string& text)
{
    const Json value = engine::net::ParseUntrustedJson(text).value_or(nullptr);
    return value.is_number() || value.is_boolean() || value.is_string() ? value : Json(text);
}

bool ReadPoint(const std::string& word, Vector3& point)
{
    float numbers[3] = {0, 0, std::numeric_limits<float>::quiet_NaN()};
    const auto parts = engine::text::Split(word, ',');
    if (parts.size() < 2 || parts.size() > 3) return false;
    for (size_t i = 0; i < parts.size(); ++i)
    {
        const char* end = parts[i].data() + parts[i].size();
        if (parts[i].empty() || std::from_chars(parts[i].data(), end, numbers[i]).ptr != end) return false;
    }
    point = {numbers[0], numbers[2], numbers[1]};
    return true;
}

// Words are parted by spaces; a text in quotes is one.
std::vector<std::string> WordsOf(const std::string& line)
{
    std::vector<std::string> words;
    bool quoted = false, open = false;
    for (const char letter : line)
    {
        if (letter == '#' && !quoted) break;
        if (letter == '"')
            quoted = !quoted;
        else if (std::isspace(static_cast<unsigned char>(letter)) && !quoted)
        {
            open = false;
            continue;
        }
        if (!open) words.emplace_back();
        open = true;
        words.back() += letter;
    }
    return words;
}

template <class T>
void AddLine(std::vector<T>& list, PlanLine&& line, const Json& options)
{
    T& record = list.emplace_back();
    static_cast<PlanLine&>(record) = std::move(line);
    engine::FieldReader reader(record.source);
    if constexpr (std::is_same_v<T, PlanLine>)
        reader.ReadRecord(options, &record, {});
    else
        reader.ReadRecord(options, &record, engine::FieldsOf<T>());
}

void Complete(Street& street)
{
    const Kind& usual = KindOf(street.kind);
    if (street.lanes <= 0) street.lanes = usual.lanes;
    if (street.speed <= 0) street.speed = usual.speed;
    if (street.verge < 0) street.verge = usual.verge;
    if (street.pavement < 0) street.pavement = usual.pavement;
    if (street.bend <= 0) street.bend = usual.bend;
    if (street.parking != Side::None) street.verge = std::max(street.verge, 2.4f);
}

struct Word
{
    std::string_view name;
    size_t fewest; // points
    void (*add)(Plan&, PlanLine&&, const Json&);
};
constexpr Word Words[] = {
    {"street", 2,
     [](Plan& p, PlanLine&& l, const Json& o) { AddLine(p.streets, std::move(l), o), Complete(p.streets.back()); }},
    {"junction", 1, [](Plan& p, PlanLine&& l, const Json& o) { AddLine(p.junctions, std::move(l), o); }},
    {"crossing", 1, [](Plan& p, PlanLine&& l, const Json& o) { AddLine(p.crossings, std::move(l), o); }},
    {"hill", 1, [](Plan& p, PlanLine&& l, const Json& o) { AddLine(p.hills, std::move(l), o); }},
    {"river", 2, [](Plan& p, PlanLine&& l, const Json& o) { AddLine(p.rivers, std::move(l), o); }},
    {"path", 2, [](Plan& p, PlanLine&& l, const Json& o) { AddLine(p.paths, std::move(l), o); }},
    {"area", 3, [](Plan& p, PlanLine&& l, const Json& o) { AddLine(p.areas, std::move(l), o); }},
    {"place", 1, [](Plan& p, PlanLine&& l, const Json& o) { AddLine(p.places, std::move(l), o); }},
};
}

void PlanLine::Problem(const std::string& text) const { engine::log::Error("{}: {}", source, text); }

bool Street::IsOneWay() const { return KindOf(kind).isOneWay; }
bool Street::IsClosed() const
{
    return points.size() > 3 &&
           glm::distance(Vector2(points.front().x, points.front().z), Vector2(points.back().x, points.back().z)) < 0.5f;
}
bool Street::HasKerbs() const { return KindOf(kind).hasKerbs; }
float Street::LaneWidth() const { return kind == StreetKind::Tram ? 3.2f : 4.0f; }
float Street::Half() const
{
    const float shoulder = kind == StreetKind::Motorway ? 1.2f : kind == StreetKind::Slip ? 0.8f : 0;
    return LaneWidth() * static_cast<float>(lanes) * (IsOneWay() ? 0.5f : 1) + shoulder;
}

bool Area::Holds(Vector3 point) const { return IsInside(points, point); }

const Area* Plan::AreaAt(Vector3 point) const
{
    const Area* best = nullptr;
    for (const Area& area : areas)
        if (!area.IsField() && area.Holds(point)) best = &area;
    return best;
}

Surface Plan::SurfaceAt(Vector3 point) const
{
    const auto last = std::find_if(areas.rbegin(), areas.rend(), [&](const Area& area) { return area.Holds(point); });
    return last == areas.rend() ? Surface::Grass : last->surface;
}

bool Plan::IsWayIn(Vector3 point) const
{
    return std::ranges::any_of(paths, [&](const Path& path) {
        return path.surface == Surface::Asphalt && Flattened(path.points).NearestTo(point).apart < path.width / 2;
    });
}

void Plan::Add(const std::string& text, const std::string& source)
{
    std::vector<std::string> known;
    for (const Word& word : Words) known.emplace_back(word.name);
    int number = 0;
    for (const std::string& line : engine::text::Split(text, '\n'))
    {
        ++number;
        std::vector<std::string> words = WordsOf(line);
        if (words.empty()) continue;
        PlanLine record{.source = fmt::format("{}:{}", source, number)};
        const auto* word = std::ranges::find(Words, words[0], &Word::name);
        if (word == std::end(Words))
        {
            record.Problem(fmt::format("\"{}\" begins no line of a plan{}", words[0],
                                       engine::text::DidYouMean(engine::text::Nearest(words[0], known))));
            continue;
        }
        Json options = Json::object();
        for (const std::string& part : std::span(words).subspan(1))
        {
            const size_t sign = part.find('=');
            if (Vector3 point; ReadPoint(part, point))
                record.points.push_back(point);
            else if (part.front() == '"')
                record.name = part.substr(1, part.size() - 2);
            else if (sign == std::string::npos)
                record.Problem(
                    fmt::format("\"{}\" is neither a point such as 10,-20 nor an option such as speed=30", part));
            else
                options[part.substr(0, sign)] = ValueOf(part.substr(sign + 1));
        }
        if (record.points.size() < word->fewest)
            record.Problem(fmt::format("it has {} points and needs {}", record.points.size(), word->fewest));
        else
            word->add(*this, std::move(record), options);
    }
}

Plan Plan::Read(const std::filesystem::path& file)
{
    Plan plan;
    std::vector<std::filesystem::path> files{file};
    for (const auto& entry : std::filesystem::directory_iterator(file.parent_path()))
        if (entry.path().extension() == ".quarter") files.push_back(entry.path());
    std::sort(files.begin() + 1, files.end());
    for (const auto& each : files)
    {
        std::ifstream stream(each, std::ios::binary);
        plan.Add({std::istreambuf_iterator<char>(stream), {}}, "City/" + each.filename().string());
    }
    return plan;
}

}
