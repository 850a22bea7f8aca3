// The records of WSelectionInfo. Each is filled when it is first asked for after a change.

#include "application/StatusTexts.h"
#include "module/selection/NodeTests.h"
#include "module/selection/SelectionRecords.h"
#include "module/selection/text/TextAttributes.h"

using document::LinkRole;
using document::Node;

struct WSelectionInfo::Records
    : std::tuple<std::optional<WPropCommon>, std::optional<WPropRectangle>,
                 std::optional<WPropDimension>, std::optional<WPropConnector>,
                 std::optional<WPropTransparency>, std::optional<WPropOutline>,
                 std::optional<WPropFittedText>, std::optional<WPropPageSize>> {};

template <class Record>
const Record& WSelectionInfo::kept(auto fill) const {
  if (!records_) records_ = std::make_shared<Records>();
  auto& record = std::get<std::optional<Record>>(*records_);
  if (!record) fill(record.emplace());
  return *record;
}

const WPropCommon& WSelectionInfo::GetPropCommon() const {
  return kept<WPropCommon>([this](WPropCommon& record) {
    record.box = GetSelectionBBox();
    record.centre = GetSelectionCentre();
    if (const double* angle = facts().angle.common()) record.angle = *angle;
  });
}

const WPropRectangle& WSelectionInfo::GetPropRectangle() const {
  return kept<WPropRectangle>([this](WPropRectangle& record) {
    const auto* shape = selection::recipeOf<document::RectangleRecipe>(first());
    for (std::size_t i = 0; shape && i < record.roundness.size(); ++i) {
      record.roundness[i] = status::roundness(shape->width, shape->height, shape->corners[i]);
    }
  });
}

const WPropDimension& WSelectionInfo::GetPropDimension() const {
  return kept<WPropDimension>([this](WPropDimension& record) {
    const Pair pair = GetDimensionPair();
    const Node* node = pair ? version().find(pair.follower.GetStaticID()) : first();
    if (const auto* recipe = selection::recipeOf<document::DimensionRecipe>(node)) {
      record.recipe = *recipe;
    }
  });
}

const WPropConnector& WSelectionInfo::GetPropConnector() const {
  return kept<WPropConnector>([this](WPropConnector& record) {
    if (!IsSingleConnectorSelected()) return;
    record.start = handleOf(selection::followed(version(), *first(), LinkRole::start));
    record.end = handleOf(selection::followed(version(), *first(), LinkRole::end));
  });
}

const WPropTransparency& WSelectionInfo::GetPropTransparency() const {
  return kept<WPropTransparency>([this](WPropTransparency& record) {
    if (IsValidForTransparency() && first()->details) {
      record.transparency = first()->details->transparency;
    }
  });
}

const WPropOutline& WSelectionInfo::GetPropOutline() const {
  return kept<WPropOutline>([this](WPropOutline& record) {
    record = {facts().outline.value, facts().outline.differs};
  });
}

const WPropFittedText& WSelectionInfo::GetPropFittedText() const {
  return kept<WPropFittedText>(
      [this](WPropFittedText& record) { FillPropFittedText(document_, record); });
}

const WPropPageSize& WSelectionInfo::GetPropPageSize() const {
  return kept<WPropPageSize>(
      [this](WPropPageSize& record) { FillPropPageSize(document_, record); });
}

const TXT_Attributes& WSelectionInfo::GetPropText() const {
  return GetCurrentTextAttributes(document_);
}
