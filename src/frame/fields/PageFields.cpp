// What the property bar offers while nothing is selected: the page.

#include <algorithm>

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/PaperTypes.h"
#include "document/operations/Pages.h"
#include "module/docview/PageSetup.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PropertyFields.h"
#include "tools/base/Creation.h"

namespace {

using framework::Choice;
using framework::ChoiceField;
using framework::NumberField;

const document::PageData* activePage() {
  const WVGDoc* document = GetActiveVGDoc();
  if (!document) return nullptr;
  const document::Version& version = document->version();
  const document::Node* page = version.find(version.data().activePage);
  return page && page->details ? page->details->page.get() : nullptr;
}

// Paper.

std::vector<Choice> paperChoices() {
  std::vector<Choice> choices{{loadString("bar.own-size"), ""}};
  for (const document::PaperType& paper : document::paperTypes()) {
    choices.push_back({std::string(paper.name), ""});
  }
  return choices;
}

Choice shownPaper() {
  const document::PageData* page = activePage();
  if (!page) return {};
  const document::PaperType* paper = document::paperOfSize(page->width, page->height);
  return {paper ? std::string(paper->name) : loadString("bar.own-size"), ""};
}

/// The size of the active page alone, or of the document with all pages that have none of their
/// own.
void resize(std::int32_t width, std::int32_t height) {
  WVGDoc& document = *GetActiveVGDoc();
  const document::PaperType* paper = document::paperOfSize(width, height);
  IDrawPageSetupData setup = pageSetupOf(document);
  setup.width = width;
  setup.height = height;
  setup.paperType = paper ? paper->number : 0;
  tools::report(LogPageSetup(document, setup));
}

void choosePaper(std::size_t place) {
  const document::PageData* page = activePage();
  if (!page || place == 0) return;
  const document::PaperType& paper = document::paperTypes()[place - 1];
  const bool isLandscape = page->width > page->height;
  resize(isLandscape ? paper.height : paper.width, isLandscape ? paper.width : paper.height);
}

template <std::int32_t document::PageData::*side>
NumberField sideField(const char* name) {
  const auto format = [] {
    NumberFormat format{.range = {unitsPerMillimetre, 500'000'000}};
    if (const WVGDoc* document = GetActiveVGDoc()) {
      format.unit = document->version().preferences().GetXRulerUnits();
    }
    return format;
  };
  return {{name, ""},
          84,
          format,
          [] {
            const document::PageData* page = activePage();
            return page ? std::optional<double>(page->*side) : std::nullopt;
          },
          [](double value) {
            if (!activePage()) return;
            document::PageData size = *activePage();
            size.*side = toUnit(value);
            resize(size.width, size.height);
          }};
}

}  // namespace

void registerPageFields(WCmnUI_FrameWrkMgr& frame) {
  frame.registerFields(35648, {ChoiceField{{}, 104, &paperChoices, &shownPaper, &choosePaper}});
  frame.registerFields(35650, {sideField<&document::PageData::width>("W"),
                               sideField<&document::PageData::height>("H")});
}
