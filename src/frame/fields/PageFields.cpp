// What the property bar offers while nothing is selected: the page.

#include <algorithm>

#include "base/Strings.h"
#include "document/PaperTypes.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PropertyFields.h"
#include "module/selection/SelectionRecords.h"
#include "names/commands.h"
#include "names/texts/frame.h"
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

std::vector<Choice> paperChoices() {
  std::vector<Choice> choices{{loadString(texts::barOwnSize), ""}};
  for (const document::PaperType& paper : document::paperTypes()) {
    choices.push_back({std::string(paper.name), ""});
  }
  return choices;
}

Choice shownPaper() {
  if (!activePage()) return {};
  const document::PaperType* const paper =
      document::paperOfSize(activePage()->width, activePage()->height);
  return {paper ? paper->name : loadString(texts::barOwnSize), ""};
}

void choosePaper(std::size_t place) {
  if (place == 0) return;
  const document::PaperType& paper = document::paperTypes()[place - 1];
  const bool isLandscape = activePage() && activePage()->width > activePage()->height;
  apply({.changed = WPropPageSize::size,
         .width = isLandscape ? paper.height : paper.width,
         .height = isLandscape ? paper.width : paper.height});
}

template <std::int32_t WPropPageSize::*side>
NumberField sideField(TextId name) {
  const auto format = [] {
    NumberFormat format{.range = {unitsPerMillimetre, 500'000'000}};
    if (const WVGDoc* document = GetActiveVGDoc()) {
      format.unit = document->version().preferences().GetXRulerUnits();
    }
    return format;
  };
  return {{loadString(name), ""},
          84,
          format,
          [] {
            const WPropPageSize* page = activePage();
            return page ? std::optional<double>(page->*side) : std::nullopt;
          },
          [](double value) {
            if (!activePage()) return;
            WPropPageSize size = *activePage();
            size.*side = toUnit(value);
            size.changed = WPropPageSize::size;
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
