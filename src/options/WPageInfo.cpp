#include "module/options/WPageInfo.h"

#include <tuple>

#include "document/DocumentData.h"
#include "document/OneStep.h"
#include "document/PaperTypes.h"
#include "module/docview/PageSetup.h"
#include "module/docview/WVGDoc.h"
#include "tools/base/Creation.h"

namespace {

constexpr int labelPaper = 1;

Result apply(WVGDoc& document, const WPageInfo& info) {
  IDrawPageSetupData setup = info.setup;
  // The page of the rulers sets these.
  setup.horizontalUnits = document.version().preferences().GetXRulerUnits();
  setup.verticalUnits = document.version().preferences().GetYRulerUnits();
  return document::allOrNothing(document, [&] {
    const Result changed = ApplyPageInfoToDocument(document, setup, info.addsFrame);
    return !changed ? changed : document.edit([&](document::Draft& draft) {
      draft.preferences().SetLabelInfo(info.labels);
      return Result();
    });
  });
}

}  // namespace

struct WSPageInfoPageBase::Shared {
  WPageInfo before, now;
  /// Those that the user has looked at, and those of them that have taken their values.
  int pages = 0, ready = 0;
};

bool WPageInfo::IsEqual(const WPageInfo& other) const {
  const auto all = [](const WPageInfo& info) {
    const IDrawPageSetupData& setup = info.setup;
    return std::tie(setup.paperType, setup.width, setup.height, setup.isBorderVisible, setup.layout,
                    setup.hasFacingPages, setup.isLeftPageFirst, setup.printsBackground,
                    setup.bleed, setup.background, setup.forCurrentPage, info.labels,
                    info.addsFrame);
  };
  return all(*this) == all(other);
}

bool WPageInfo::isForLabels() const {
  return setup.paperType == labelPaper;
}

void WPageInfo::setForLabels(bool on) {
  const document::PaperType* const paper = document::paperOfSize(setup.width, setup.height);
  setup.paperType = on ? labelPaper : paper ? paper->number : 0;
}

bool WSPageInfoPageBase::OnInitDialog() {
  static std::weak_ptr<Shared> open;
  shared_ = open.lock();
  if (!shared_) {
    open = shared_ = std::make_shared<Shared>();
    const WVGDoc& document = *GetActiveVGDoc();
    shared_->now = {pageSetupOf(document), document.version().preferences().GetLabelInfo()};
    shared_->before = shared_->now;
  }
  ++shared_->pages;
  return CPropertyPage::OnInitDialog();
}

WPageInfo& WSPageInfoPageBase::GetPageInfo() const {
  return shared_->now;
}

void WSPageInfoPageBase::OnOK() {
  if (++shared_->ready == shared_->pages) {
    shared_->ready = 0;
    WPageInfo& info = shared_->now;
    if (!info.IsEqual(shared_->before)) tools::report(apply(*GetActiveVGDoc(), info));
    info.addsFrame = false;
    shared_->before = info;
  }
  CPropertyPage::OnOK();
}
