/*
 * Draw lays down the shadow first, then the filling, as a plain shape, a whole picture or nine
 * slices, and the stroke on top. DrawFilled wraps filling and stroke and cuts them to fillAmount
 * by adding edges to the painter, while the shadow stays whole. Plain round bars without a stroke
 * take another way: Bar shortens the shape itself, so that its ends stay round. Describe must name
 * whatever Draw depends on, or a canvas would go on showing old triangles.
 */
#include "engine/ui/image.h"

#include "engine/ui/box.h"
#include "engine/ui/shape.h"

namespace engine
{

SCENE_FIELDS(Shadow, color, offset, blur, spread)
SCENE_FIELDS(Image, sprite, preserveAspect, crops, border, lowerColor, radius, strokeWidth, strokeColor, shadow, fill,
             fillAmount, fillReversed)
SCENE_OPERATIONS(Image, SetSprite, SetFillAmount, SetNativeSize)

namespace
{
// The largest rectangle of these proportions in the middle of another.
Rect Fit(Vector2 size, const Rect& into)
{
    // The smaller ratio wins: 200 by 100 into 100 by 100 is scaled by 0.5 and leaves 25 free above
    // and below.
    const float scale = std::min(into.width / size.x, into.height / size.y);
    const Vector2 fitted = size * scale, low = into.Center() - fitted / 2.0f;
    return {low.x, low.y, fitted.x, fitted.y};
}
}

void Image::SetNativeSize()
{
    if (Box* box = Get<Box>(); box && sprite) box->Resize(sprite->Size());
}

float Image::PreferredWidth() { return sprite ? sprite->Size().x : -1; }

float Image::PreferredHeight(float width)
{
    if (!sprite) return -1;
    return preserveAspect ? width * sprite->Size().y / sprite->Size().x : sprite->Size().y;
}

// Two reversals cancel out: a reversed horizontal filling in a turned box runs forwards again.
bool Image::FillsBackwards() const { return fillReversed != (fill == Fill::Horizontal && IsTurned()); }

// Cuts the picture down to the part that is shown, and calls draw for each convex piece of it.
template <class F>
void Image::DrawFilled(Painter& painter, const Rect& area, F&& draw)
{
    const float amount = Clamp01(fillAmount), sign = FillsBackwards() ? -1 : 1;
    if (amount == 1) return draw();
    const auto around = painter.branch.edges;
    auto drawPiece = [&] {
        draw();
        // What was drawn has to go out while its edges still hold; only then do the former ones
        // return for the next piece.
        painter.Flush();
        painter.branch.edges = around;
    };
    const Vector2 middle = area.Center();
    if (fill != Fill::Radial)
    {
        const Vector2 along = fill == Fill::Horizontal ? Vector2(sign, 0) : Vector2(0, sign);
        // The second vector points to the side that stays. At 0.25 of a width of 200 the cut lies
        // 50 left of the middle, which leaves the first 50.
        painter.AddEdge(middle + along * area.Size() * (amount - 0.5f), -along);
        return drawPiece();
    }
    // Two half circles, each cut by the hand of a clock.
    for (int half = 0; half < 2 && amount * 2 > half; ++half)
    {
        const float angle = amount * glm::two_pi<float>();
        // The second reaches a pixel into the first, or a seam would show between their soft edges.
        const Vector2 inward(half ? -sign : sign, 0);
        painter.AddEdge(middle - inward * (half * painter.PixelSize()), inward);
        if (amount * 2 < half + 1) painter.AddEdge(middle, {-std::cos(angle) * sign, std::sin(angle)});
        drawPiece();
    }
}

// What a progress bar of this area covers. Where it is shorter than its corners are wide, it is a dot that grows.
Rect Image::Bar(const Rect& area) const
{
    const int axis = fill == Fill::Vertical, across = 1 - axis;
    Vector2 low(area.x, area.y), size = area.Size();
    const float whole = size[axis], corners = std::min({2 * radius, size.x, size.y});
    size[axis] *= Clamp01(fillAmount);
    if (FillsBackwards()) low[axis] += whole - size[axis];
    // A bar 200 by 20 with radius 10 at 0.05 is 10 long, so 10 also goes from its height: a dot of
    // 10 by 10, centred across.
    const float inset = std::max(0.0f, corners - size[axis]);
    size[across] -= inset;
    low[across] += inset / 2;
    return {low.x, low.y, size.x, size.y};
}

void Image::Draw(Painter& painter, const Rect& area)
{
    // The stroke keeps its own opacity and still shows around a filling that is fully transparent;
    // the shadow fades with the filling.
    if (color.a <= 0 && strokeWidth <= 0) return;
    if (shadow.color.a > 0)
    {
        const float grown = shadow.spread;
        shape::SoftShadow(painter,
                          {area.x + shadow.offset.x - grown, area.y + shadow.offset.y - grown, area.width + 2 * grown,
                           area.height + 2 * grown},
                          radius + grown, shadow.blur, shadow.color.WithAlpha(shadow.color.a * color.a));
        painter.Flush();
    }
    // A pixel of the filling gives way, or it would shine out around the stroke.
    const float inset = strokeWidth > 0 ? std::min(painter.PixelSize(), strokeWidth) : 0;
    const Rect inside{area.x + inset, area.y + inset, area.width - 2 * inset, area.height - 2 * inset};
    const Color lower = lowerColor ? lowerColor->WithAlpha(lowerColor->a * color.a) : color;
    if (!sprite && radius > 0 && strokeWidth == 0 && fill != Fill::Radial && fillAmount < 1)
        return shape::Fill(painter, Bar(area), radius, {color, lower});
    DrawFilled(painter, area, [&] {
        if (!sprite)
            shape::Fill(painter, inside, std::max(0.0f, radius - inset), {color, lower});
        else if (border != Vector4(0))
            DrawSliced(painter, inside, lower);
        else
            DrawPicture(painter, preserveAspect ? Fit(sprite->Size(), inside) : inside, lower);
        if (strokeWidth > 0) shape::Stroke(painter, area, radius, strokeWidth, strokeColor);
    });
}

bool Image::Describe(Fingerprint& print) const
{
    // FillsBackwards goes in as well as the fields because it also depends on the box being
    // turned.
    print.Add(color, sprite.Get(), preserveAspect, crops, border, lowerColor, radius, strokeWidth, strokeColor, fill,
              fillAmount, FillsBackwards());
    shadow.Describe(print);
    return true;
}

void Image::DrawPicture(Painter& painter, const Rect& area, Color lower)
{
    // The crop below divides by the sides of this area.
    if (area.width <= 0 || area.height <= 0) return;
    const Vector2 size = sprite->Size();
    const float scale = std::max(area.width / size.x, area.height / size.y);
    TextureAtlas::Region place = sprite->At(scale * painter.SharpScale(), painter.atlas);
    if (crops)
    {
        // Finds the largest part of the picture with the area's proportions: of 200 by 100 in a
        // square area, the middle 100 by 100 stays, u from 0.25 to 0.75 of its region.
        const Rect shown = Fit(area.Size(), {0, 0, size.x, size.y}), whole = place.uv;
        place.uv = {whole.x + shown.x / size.x * whole.width, whole.y + shown.y / size.y * whole.height,
                    shown.width / size.x * whole.width, shown.height / size.y * whole.height};
    }
    if (radius > 0) return shape::Fill(painter, area, radius, {color, lower, place.page, place.uv});
    const Vector2 low = painter.SnapToPixel({area.x, area.y});
    painter.AddPicture({low.x, low.y, area.width, area.height}, place.page, place.uv, color, lower);
}

// Nine parts: corners keep their size, edges stretch one way, the middle both.
void Image::DrawSliced(Painter& painter, const Rect& area, Color lower)
{
    const Vector2 size = sprite->Size();
    const TextureAtlas::Region place = sprite->At(painter.SharpScale(), painter.atlas);
    // Where the area is smaller than its borders, they all shrink alike: 40 of border in a width
    // of 20 gives 0.5. The lower bound of 1 avoids a division by zero.
    const float squeeze = std::min(
        {1.0f, area.width / std::max(border.x + border.z, 1.0f), area.height / std::max(border.y + border.w, 1.0f)});
    const Vector4 edge = border * squeeze;
    const float x[] = {area.x, area.x + edge.x, area.x + area.width - edge.z, area.x + area.width};
    const float y[] = {area.y, area.y + edge.y, area.y + area.height - edge.w, area.y + area.height};
    const float u[] = {0, border.x / size.x, 1 - border.z / size.x, 1};
    // Rows run upwards but v runs downwards, so the bottom row starts at 1. The borders stay
    // unsqueezed here, as the same part of the picture is shown, only smaller.
    const float v[] = {1, 1 - border.y / size.y, border.w / size.y, 0};
    DrawPoint points[16];
    std::vector<uint32_t> indices;
    for (uint32_t i = 0; i < 16; ++i)
    {
        const uint32_t column = i % 4, row = i / 4;
        points[i] = {{x[column], y[row]},
                     Lerp(lower, color, (y[row] - area.y) / area.height),
                     {place.uv.x + u[column] * place.uv.width, place.uv.y + v[row] * place.uv.height}};
        // Each point that has a neighbour to the right and above starts a cell of two triangles; i
        // + 4 is the point above it.
        if (column < 3 && row < 3) indices.insert(indices.end(), {i, i + 1, i + 5, i, i + 5, i + 4});
    }
    painter.Add(points, indices, place.page);
}

}
