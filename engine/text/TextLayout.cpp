/*
 * Answers questions about a finished layout: which link lies at a point, where the caret stands
 * and what a selection covers. The layout is filled by TextSetter; here it is only read, mostly
 * through its clusters, which lie line by line and from left to right within each.
 */
#include "engine/text/TextLayout.h"

#include <algorithm>
#include <cmath>

namespace engine {

TextLayout::TextLayout(std::string_view text, const TextStyle& style, const TextFormat& format)
    : TextLayout(std::vector<TextSpan>{{std::string(text), style}}, format)
{
}

int TextLayout::LinkAt(Vector2 point) const
{
    for (const Box& link : links)
        if (link.rect.Contains(point)) return link.number;
    return -1;
}

Rect TextLayout::CaretAt(uint32_t offset) const
{
    // A layout made without any text has no lines.
    if (lines.empty()) return {};
    auto line = std::upper_bound(lines.begin(), lines.end(), offset,
                                 [](uint32_t offset, const Line& line) { return offset < line.begin; });
    // An offset where a line begins belongs to that line, not to the end of the one before.
    if (line != lines.begin()) --line;
    const auto number = static_cast<uint32_t>(line - lines.begin());

    float x = line->left;
    uint32_t nearest = 0;
    for (const Cluster& cluster : clusters) {
        // Looks for the last cluster that begins at or before the offset, as clusters don't follow
        // the text's order where directions mix.
        if (cluster.line != number || cluster.begin > offset || cluster.begin < nearest) continue;
        nearest = cluster.begin;
        // The caret stands at the cluster's beginning, or behind it once the offset reaches its
        // end. Beginning means the left edge, or the right one if the text runs from right to
        // left.
        const bool atLeft = (offset < cluster.end) != cluster.rightToLeft;
        x = atLeft ? cluster.left : cluster.left + cluster.width;
    }
    return {x, line->top, 0, line->height};
}

uint32_t TextLayout::OffsetAt(Vector2 point) const
{
    if (lines.empty()) return 0;
    uint32_t number = 0;
    // Points above the first line or below the last count as in that line.
    while (number + 1 < lines.size() && point.y >= lines[number + 1].top)
        number++;

    uint32_t offset = lines[number].begin;
    float nearest = INFINITY;
    auto offer = [&](float x, uint32_t at) {
        const float distance = std::abs(point.x - x);
        // Of two borders equally near, the first one offered stays.
        if (distance >= nearest) return;
        nearest = distance;
        offset = at;
    };
    for (const Cluster& cluster : clusters) {
        if (cluster.line != number) continue;
        const float right = cluster.left + cluster.width;
        offer(cluster.rightToLeft ? right : cluster.left, cluster.begin);
        offer(cluster.rightToLeft ? cluster.left : right, cluster.end);
    }
    return offset;
}

std::vector<Rect> TextLayout::BoxesOf(uint32_t begin, uint32_t end) const
{
    std::vector<Rect> boxes;
    for (const Cluster& cluster : clusters) {
        if (cluster.end <= begin || cluster.begin >= end) continue;
        const Line& line = lines[cluster.line];
        // Clusters that touch on one line share a box; a selection across directions may need
        // several.
        if (!boxes.empty() && boxes.back().y == line.top && std::abs(boxes.back().Right() - cluster.left) < 0.01f)
            boxes.back().width += cluster.width;
        else
            boxes.push_back({cluster.left, line.top, cluster.width, line.height});
    }
    return boxes;
}

}
