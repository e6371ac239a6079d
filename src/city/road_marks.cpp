#include "city/road_marks.h"

#include "city/lanes.h"

#include <algorithm>

namespace city
{

namespace
{
Mark Line(float right, const Paint& paint, float dash = 0, float gap = 0)
{
    return {right - LineWidth / 2, right + LineWidth / 2, &paint, dash, gap};
}

// Where the road was mended: something that rushes past.
void AddPatches(std::vector<Mark>& marks, const Street& street)
{
    constexpr float Short = 2.5f, Long = 7, Apart = 31; // metres
    const bool isOneWay = street.IsOneWay();
    for (int i = 0; i < street.lanes * (isOneWay ? 1 : 2); ++i)
    {
        const float middle = LaneOffset(street, i % street.lanes, i >= street.lanes), half = i % 2 ? 0.9f : 0.5f;
        marks.push_back({middle - half, middle + half * 0.6f, &paints::AsphaltPatch, i % 2 ? Short : Long,
                         Apart + 13 * static_cast<float>(i), 4 + 11 * static_cast<float>(i)});
    }
    std::ranges::sort(marks, {}, &Mark::from);
}
}

std::vector<Mark> RoadLines(const Street& street, bool nearJunction, bool besideSlip)
{
    std::vector<Mark> marks;
    const float half = street.Half(), dash = nearJunction ? 0.0f : 2.0f;
    if (street.kind == StreetKind::Tram)
    {
        constexpr float Gauge = 1.435f / 2, Rail = 0.05f, Bed = 0.28f;
        for (int i = 0; i < street.lanes * 2; ++i)
            for (const float rail : {-Gauge, Gauge})
            {
                const float at = LaneOffset(street, i % street.lanes, i >= street.lanes) + rail;
                marks.push_back({at - Bed, at - Rail, &paints::PavingDark});
                marks.push_back({at - Rail, at + Rail, &paints::Steel});
                marks.push_back({at + Rail, at + Bed, &paints::PavingDark});
            }
        std::ranges::sort(marks, {}, &Mark::from);
        return marks;
    }
    const bool isFast = street.kind == StreetKind::Motorway || street.kind == StreetKind::Slip;
    const bool hasEdges = street.kind != StreetKind::Residential && street.kind != StreetKind::OneWay;
    const float edge = isFast ? half - (street.kind == StreetKind::Motorway ? 1.0f : 0.6f) : half - 0.35f;
    if (hasEdges) marks.push_back(Line(-edge, paints::White));
    for (int i = street.IsOneWay() ? 1 : -street.lanes + 1; i < street.lanes; ++i)
    {
        const float at = street.IsOneWay() ? LaneOffset(street, i, false) - street.LaneWidth() / 2
                                           : static_cast<float>(i) * street.LaneWidth();
        if (i == 0 && !street.IsOneWay() && street.lanes > 1)
        {
            marks.push_back(Line(-0.12f, paints::Yellow));
            marks.push_back(Line(0.12f, paints::Yellow));
        }
        else if (i == 0 && !street.IsOneWay())
            marks.push_back(Line(0, street.kind == StreetKind::Main ? paints::Yellow : paints::White, dash, 3));
        else
            marks.push_back(Line(at, paints::White, isFast ? 4 : dash, isFast ? 8 : 3));
    }
    if (hasEdges) marks.push_back(Line(edge, paints::White, besideSlip ? 2 : 0, 2));
    if (!nearJunction) AddPatches(marks, street);
    return marks;
}

std::vector<Mark> CrossingStripes(const Street& street)
{
    std::vector<Mark> stripes;
    for (float at = -street.Half() + 0.25f; at + 0.5f < street.Half(); ++at)
        stripes.push_back({at, at + 0.5f, &paints::White});
    return stripes;
}

}
