/*
 * Paints a horizontal or upright ruler: the name of the unit at the far end if wanted, then ticks
 * and labels. Places are reckoned along the ruler and become x or y only when something is drawn.
 * Labels are measured before they are written, so that their interval suits the widest.
 */
#include "module/controls/RulerPainting.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int longestTick = 8;
constexpr int labelGap = 10;

}  // namespace

void paintRuler(CDC& dc, const RulerPlace& place, const PixelRect& client, bool isUpright,
                bool namesUnit, std::span<const CoveredPart> covered) {
  const int length = isUpright ? client.height() : client.width();
  const int thickness = isUpright ? client.width() : client.height();
  const surface::Palette& colours = surface::Palette::current();
  const auto font = dc.select(CFont{.size = labelSize, .angle = isUpright ? 90.0 : 0.0});
  dc.SetTextColor(colours.label);
  dc.SetBkMode(TRANSPARENT);
  dc.SetTextAlign(TA_CENTER | TA_TOP);
  const auto write = [&](int middle, const std::string& text) {
    // Rounded up, so a text of 7 pixels takes 4 on each side. One that overlaps a covered part is
    // left out whole; one that only touches it is written.
    const int half = (dc.GetTextExtent(text).width + 1) / 2;
    if (std::ranges::any_of(covered, [&](const CoveredPart& part) {
          return middle + half > part.from && middle - half < part.to;
        }))
      return;
    dc.TextOut(isUpright ? PixelPoint{client.left, client.top + middle}
                         : PixelPoint{client.left + middle, client.top},
               text);
  };
  int end = length;
  if (namesUnit) {
    const std::string name = units::name(place.unit);
    const int width = dc.GetTextExtent(name).width + labelGap;
    // Labels must stop here. With a length of 300 and a name 20 wide, end is 270 and the name is
    // centred at 285.
    end -= width;
    write(end + width / 2, name);
  }

  const RulerScale scale(place);
  const std::vector<RulerScale::Tick> ticks = scale.ticks(0, length);
  int widest = 0;
  for (const RulerScale::Tick& tick : ticks) {
    if (!tick.label.empty()) widest = std::max(widest, dc.GetTextExtent(tick.label).width);
  }
  const long long interval = scale.labelInterval(widest + labelGap);
  for (const RulerScale::Tick& tick : ticks) {
    const int at = int(std::floor(tick.pixel));
    // Tick lengths count in sixteenths of the longest: 16 gives 8 pixels, 4 gives 2, and 1 would
    // vanish without the minimum.
    const int size = std::max(longestTick * tick.length / 16, 1);
    if (at >= 0 && at < length) {
      dc.FillSolidRect(isUpright ? PixelRect{client.left + thickness - size, client.top + at,
                                             client.right, client.top + at + 1}
                                 : PixelRect{client.left + at, client.top + thickness - size,
                                             client.left + at + 1, client.bottom},
                       colours.label);
    }
    if (tick.label.empty() || tick.index % interval != 0) continue;
    const int half = dc.GetTextExtent(tick.label).width / 2;
    // A label that would be cut off at the start or run into the unit is dropped, while its tick
    // stays.
    if (at - half >= 0 && at + half < end) write(at, tick.label);
  }
}
