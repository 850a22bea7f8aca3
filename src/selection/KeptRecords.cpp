// The records of WSelectionInfo. Each is filled when it is first asked for after a change.

#include "application/StatusTexts.h"
#include "document/MeshObjects.h"
#include "effects/blend/Blend.h"
#include "effects/brush/Brush.h"
#include "effects/distortion/Distortion.h"
#include "effects/envelope/Envelope.h"
#include "effects/shadow/Shadow.h"
#include "module/selection/NodeTests.h"
#include "module/selection/SelectionRecords.h"
#include "module/selection/text/TextAttributes.h"
#include "tools/connector/ConnectorTool.h"

using document::LinkRole;
using document::Node;

// One slot for each kind of record, empty until somebody asks for it. kept() finds the slot by its
// type, so a type may stand here only once, and a new record needs its line here before it can be
// kept.
struct WSelectionInfo::Records
    : std::tuple<
          std::optional<WPropCommon>, std::optional<WPropRectangle>, std::optional<WPropDimension>,
          std::optional<WPropConnector>, std::optional<WPropTransparency>,
          std::optional<WPropOutline>, std::optional<WPropFittedText>, std::optional<WPropPageSize>,
          std::optional<WPropConnectorLines>, std::optional<WPropLiveShape>,
          std::optional<WPropMeshFill>, std::optional<WPropBlend>, std::optional<WPropDistortion>,
          std::optional<WPropDropShadow>, std::optional<WPropEnvelope>, std::optional<WPropNMedia>,
          std::optional<WPropURLInfo>, std::optional<WPropURLAltName>,
          std::optional<WPropAnchorName>, std::optional<WPropTargetFrameInfo>,
          std::optional<WPropFormObject>, std::optional<WPropROInfo>> {};

// Hands out the record of the wanted type and runs `fill` only if its slot is empty. The record is
// made with its initial values first, so `fill` needs to set only what it finds, and what it
// leaves alone reads as "nothing there". The reference points into records_ and lasts no longer
// than they do. As the slot counts as filled before `fill` runs, a `fill` that asked for its own
// record would get the unfinished one.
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
    // common() gives null where there is no one angle for all; the record then keeps its initial
    // one.
    if (const double* angle = facts().angle.common()) record.angle = *angle;
  });
}

const WPropRectangle& WSelectionInfo::GetPropRectangle() const {
  return kept<WPropRectangle>([this](WPropRectangle& record) {
    const auto* shape = selection::recipeOf<document::RectangleRecipe>(first());
    // Without a rectangle the loop does not run. Each corner is converted with both width and
    // height, and index i means the same corner in both arrays.
    for (std::size_t i = 0; shape && i < record.roundness.size(); ++i) {
      record.roundness[i] = status::roundness(shape->width, shape->height, shape->corners[i]);
    }
  });
}

const WPropDimension& WSelectionInfo::GetPropDimension() const {
  return kept<WPropDimension>([this](WPropDimension& record) {
    const Pair pair = GetDimensionPair();
    // Of a dimension with its text the follower carries the recipe, looked up by its ID in the
    // current version; otherwise the first selected object is tried.
    const Node* node = pair ? version().find(pair.follower.GetStaticID()) : first();
    if (const auto* recipe = selection::recipeOf<document::DimensionRecipe>(node)) {
      record.recipe = *recipe;
    }
  });
}

const WPropConnector& WSelectionInfo::GetPropConnector() const {
  return kept<WPropConnector>([this](WPropConnector& record) {
    // Also guards the two uses of *first() below. Both ends stay unset for any other selection.
    if (!IsSingleConnectorSelected()) return;
    record.start = handleOf(selection::followed(version(), *first(), LinkRole::start));
    record.end = handleOf(selection::followed(version(), *first(), LinkRole::end));
  });
}

const WPropConnectorLines& WSelectionInfo::GetPropConnectorLines() const {
  return kept<WPropConnectorLines>([this](WPropConnectorLines& record) {
    // The order matters: *first() may be used only once a single connector is known to be
    // selected.
    record.isAngled = IsSingleConnectorSelected() && tools::isAngledConnector(*first());
  });
}

const WPropLiveShape& WSelectionInfo::GetPropLiveShape() const {
  return kept<WPropLiveShape>([this](WPropLiveShape& record) {
    // Copied into the record, so it does not depend on the node afterwards.
    if (const auto* shape = selection::recipeOf<document::LiveShapeRecipe>(first()))
      record.recipe = *shape;
  });
}

const WPropMeshFill& WSelectionInfo::GetPropMeshFill() const {
  return kept<WPropMeshFill>([this](WPropMeshFill& record) {
    const auto* const mesh = first() ? document::meshOf(*first()) : nullptr;
    // Replaces the whole record, so fields other than columns and rows take their initial values.
    if (mesh) record = {.columns = mesh->columns, .rows = mesh->rows};
  });
}

namespace {

/// Where nothing has the effect the record stays as a new one.
template <class Record>
void fill(Record& record, const std::optional<Record>& found) {
  // Record is deduced from both arguments, so an effect's search must answer with exactly the type
  // that is kept.
  if (found) record = *found;
}

}  // namespace

const WPropBlend& WSelectionInfo::GetPropBlend() const {
  return kept<WPropBlend>([this](WPropBlend& record) {
    // Only the first selected object is asked, and with nothing selected there is none to ask. The
    // four effects that follow work in the same way.
    if (first()) fill(record, effects::blendOf(version(), *first()));
  });
}

const WPropDistortion& WSelectionInfo::GetPropDistortion() const {
  return kept<WPropDistortion>([this](WPropDistortion& record) {
    if (first()) fill(record, effects::distortionOf(version(), *first()));
  });
}

const WPropDropShadow& WSelectionInfo::GetPropDropShadow() const {
  return kept<WPropDropShadow>([this](WPropDropShadow& record) {
    if (first()) fill(record, effects::shadowOf(version(), *first()));
  });
}

const WPropEnvelope& WSelectionInfo::GetPropEnvelope() const {
  return kept<WPropEnvelope>([this](WPropEnvelope& record) {
    if (first()) fill(record, effects::envelopeOf(version(), *first()));
  });
}

const WPropNMedia& WSelectionInfo::GetPropNMedia() const {
  return kept<WPropNMedia>([this](WPropNMedia& record) {
    // What this record holds is the brush effect.
    if (first()) fill(record, effects::brushOf(version(), *first()));
  });
}

const WPropTransparency& WSelectionInfo::GetPropTransparency() const {
  return kept<WPropTransparency>([this](WPropTransparency& record) {
    // The first test has to vouch for first() being there; details can still be null, and then the
    // initial transparency stays.
    if (IsValidForTransparency() && first()->details) {
      record.transparency = first()->details->transparency;
    }
  });
}

const WPropOutline& WSelectionInfo::GetPropOutline() const {
  return kept<WPropOutline>([this](WPropOutline& record) {
    // Taken from the facts about the selection rather than from its first object. The value has to
    // be read together with what differs, since it need not hold for all.
    record = {facts().outline.value, facts().outline.differs};
  });
}

const WPropFittedText& WSelectionInfo::GetPropFittedText() const {
  // The work is done by a function that gets the document instead of this object; kept() still
  // sees to it that it runs once.
  return kept<WPropFittedText>(
      [this](WPropFittedText& record) { FillPropFittedText(document_, record); });
}

const WPropPageSize& WSelectionInfo::GetPropPageSize() const {
  return kept<WPropPageSize>(
      [this](WPropPageSize& record) { FillPropPageSize(document_, record); });
}

// On web pages.

const WPropURLInfo& WSelectionInfo::GetPropURL() const {
  return kept<WPropURLInfo>([this](WPropURLInfo& record) {
    // The test stands for a check of first() here and in the next three records, so it must fail
    // when nothing is selected.
    if (IsValidForInternetProperties()) record = document::webAddressOf(*first());
  });
}

const WPropURLAltName& WSelectionInfo::GetPropURLAltName() const {
  return kept<WPropURLAltName>([this](WPropURLAltName& record) {
    if (IsValidForInternetProperties()) record.text = document::alternativeTextOf(*first());
  });
}

const WPropAnchorName& WSelectionInfo::GetPropAnchorName() const {
  return kept<WPropAnchorName>([this](WPropAnchorName& record) {
    if (IsValidForInternetProperties()) record.name = document::bookmarkOf(*first());
  });
}

const WPropTargetFrameInfo& WSelectionInfo::GetPropTargetFrame() const {
  return kept<WPropTargetFrameInfo>([this](WPropTargetFrameInfo& record) {
    if (IsValidForInternetProperties()) record = document::targetFrameOf(*first());
  });
}

const WPropFormObject& WSelectionInfo::GetPropFormObject() const {
  return kept<WPropFormObject>([this](WPropFormObject& record) {
    // Form objects have a test of their own, which has to vouch for first() in the same way.
    if (IsFormObjectSelected()) record = document::formObjectOf(*first());
  });
}

const WPropROInfo& WSelectionInfo::GetPropRollover() const {
  return kept<WPropROInfo>([this](WPropROInfo& record) {
    const Node* const open = document::openRollover(version());
    // A rollover that is open for editing goes before the selection, whatever is selected
    // meanwhile.
    const Node* const rollover = open ? open : first();
    if (!rollover) return;
    record.state = document::shownStateOf(*rollover);
    // Needs the state from the line above, as the sound is looked up for that state.
    record.sound = document::soundOf(version(), *rollover, record.state);
  });
}

// Not kept among the records: each call goes on to GetCurrentTextAttributes(), which also decides
// how long the reference holds.
const TXT_Attributes& WSelectionInfo::GetPropText() const {
  return GetCurrentTextAttributes(document_);
}
