// What the property bar offers while nothing is selected: the page.

#include <algorithm>

#include "application/Measures.h"
#include "application/RulerFormat.h"
#include "base/Strings.h"
#include "document/OneStep.h"
#include "document/PaperTypes.h"
#include "document/operations/DocumentPreferences.h"
#include "module/display/RulerUnits.h"
#include "module/docview/PageSetup.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PropertyFields.h"
#include "module/selection/SelectionRecords.h"
#include "names/commands.h"
#include "names/texts/frame.h"
#include "names/texts/print.h"
#include "names/texts/status.h"
#include "tools/base/Creation.h"

namespace {

using framework::Choice;
using framework::ChoiceField;
using framework::NumberField;

const WPropPageSize* activePage() {
  const WVGDoc* document = GetActiveVGDoc();
  return document ? &document->GetSelectionInfo().GetPropPageSize() : nullptr;
}

void apply(const WPropPageSize& page) {
  if (WVGDoc* document = GetActiveVGDoc()) tools::report(ApplyPropPageSize(*document, page));
}

// Paper.

bool isForLabels() {
  return activePage() && activePage()->paperType == document::labelPaper;
}

/// Only pages that are labels already can be chosen to be some: their sheet belongs to them.
Choice labels() {
  return {loadString(texts::printArrangement6), ""};
}

std::vector<Choice> paperChoices() {
  std::vector<Choice> choices{{loadString(texts::barOwnSize), ""}};
  for (const document::PaperType& paper : document::paperTypes()) {
    choices.push_back({std::string(paper.name), ""});
  }
  if (isForLabels()) choices.push_back(labels());
  return choices;
}

Choice shownPaper() {
  if (!activePage()) return {};
  if (isForLabels()) return labels();
  const document::PaperType* const paper =
      document::paperOfSize(activePage()->width, activePage()->height);
  return {paper ? paper->name : loadString(texts::barOwnSize), ""};
}

/// A drawing on this paper is measured as the paper is.
void choosePaper(std::size_t place) {
  WVGDoc* const document = GetActiveVGDoc();
  const auto papers = document::paperTypes();
  if (!document || place == 0 || place > papers.size()) return;
  const document::PaperType paper = papers[place - 1];
  const bool isForAll = !pageSetupOf(*document).forCurrentPage;
  tools::report(document::allOrNothing(*document, [&] {
    const Result changed =
        ApplyPropPageSize(*document, {.changed = WPropPageSize::type, .paperType = paper.number});
    return !changed || !isForAll ? changed : LogPreferences(*document, [&](WPrefsDoc& preferences) {
      if (paper.unit == Unit::pixel) {
        preferences.SetHPixelResolution(paper.resolution.perKilometre());
        preferences.SetVPixelResolution(paper.resolution.perKilometre());
      }
      if (preferences.GetXRulerUnits() != paper.unit)
        setRulerUnits(preferences, paper.unit, paper.unit);
    });
  }));
}

template <std::int32_t WPropPageSize::*side>
NumberField sideField(TextId name) {
  const auto format = [] {
    NumberFormat format{.range = {unitsPerMillimetre, 500'000'000}};
    if (const WVGDoc* document = GetActiveVGDoc()) {
      format = paperLength(document->version().preferences(), format.range,
                           side == &WPropPageSize::height);
      format.text.decimals = decimalsInFields(format.unit);
    }
    return format;
  };
  return {{loadString(name), ""},
          84,
          format,
          [] {
            const WPropPageSize* page = activePage();
            return page && !isForLabels() ? std::optional<double>(page->*side) : std::nullopt;
          },
          [](double value) {
            if (!activePage() || isForLabels()) return;
            WPropPageSize size{.changed = WPropPageSize::size};
            size.*side = toUnit(value);
            apply(size);
          }};
}

}  // namespace

void registerPageFields(WCmnUI_FrameWrkMgr& frame) {
  frame.registerFields(cmd::paperType,
                       {ChoiceField{{}, 104, &paperChoices, &shownPaper, &choosePaper}});
  frame.registerFields(cmd::pageSize, {sideField<&WPropPageSize::width>(texts::barWidth),
                                       sideField<&WPropPageSize::height>(texts::barHeight)});
}
