// How large the drawing is shown.

#include <cmath>

#include "module/docview/WVGView.h"
#include "module/frame/PropertyFields.h"
#include "names/commands.h"

namespace {

using framework::Choice;

// Shows the zoom of the active view and sets it from a list or from typed text, both by way of
// zoomTo(). Without a view the field is empty and a zoom has no effect. The list is made from this
// array in order, so a chosen place is an index into it.
constexpr int percents[] = {10, 25, 50, 75, 100, 200, 400, 800, 1600};

std::string textOf(double percent) {
  // One decimal below 10, so 2.5 does not lose its half.
  return units::format(percent, Unit::plain, {.decimals = percent < 10 ? 1 : 0}) + " %";
}

std::vector<Choice> choices() {
  std::vector<Choice> all;
  for (const int percent : percents) all.push_back({textOf(percent), ""});
  return all;
}

Choice shown() {
  const WVGView* view = GetActiveVGView();
  return {view ? textOf(view->zoom().GetCurrentZoomPercent()) : "", ""};
}

void zoomTo(double percent) {
  if (WVGView* view = GetActiveVGView()) view->ZoomMgr()->zoomTo(percent);
}

Result type(const std::string& text) {
  // Reads up to the percent sign, so "150 %" and "150" both work: without a sign, find() gives
  // npos and substr() takes everything.
  const std::string number = text.substr(0, text.find('%'));
  const auto percent = units::parse(number, Unit::plain, {}, {0.01, 1e6});
  if (!percent) return percent.result();
  zoomTo(*percent);
  return {};
}

}  // namespace

void registerZoomField(WCmnUI_FrameWrkMgr& frame) {
  frame.registerFields(
      cmd::zoomLevel,
      {framework::ChoiceField{
          {}, 84, &choices, &shown, [](std::size_t place) { zoomTo(percents[place]); }, &type}});
}
