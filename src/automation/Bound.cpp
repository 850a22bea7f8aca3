/*
 * Ties the objects that macros hold to open drawings and their nodes. The BoundDrawing of a
 * drawing stays in a map from the first request until the drawing closes, which sets its document
 * to null; reading a file again that is not native raises its count of readings. checkAlive()
 * tests both, so it has to run before document() and data(), which dereference without a test. The
 * free functions check or convert the values of macros, and throw at what they refuse.
 */
#include "module/automation/Bound.h"

#include <cmath>

#include "application/CZozivorView.h"
#include "document/DocumentData.h"
#include "document/OpenSteps.h"
#include "document/Paper.h"
#include "filters/WFilterManager.h"
#include "module/app/News.h"
#include "module/automation/SharedValues.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"

namespace {

constexpr auto isGone = HRESULT(0x80040100);
constexpr double inchesPerKilometre = 39370.07874015748;
/// The number of the unit that the drawing's resolution makes longer or shorter.
constexpr int pixelUnit = 5;

using Drawings = std::map<const WVGDoc*, std::shared_ptr<BoundDrawing>>;

Drawings& drawings() {
  static Drawings all;
  return all;
}

/// The user may move it, too, in the middle of their turn.
class LentOrigin : public com::Loan {
 public:
  explicit LentOrigin(const document::DocumentKey& drawing)
      : drawing_(drawing), subject_(preferences()), other_(subject_->GetDrawingOrigin()) {}
  // Swaps the origin in force with the kept one, so a second call undoes the first, which is what
  // takeAgain() relies on. The saved state is read before the swap and restored after it.
  void giveBack() override {
    if (!drawing_.document()) return;
    const bool isSaved = !drawing_.document()->isModified();
    const Point before = preferences()->GetDrawingOrigin();
    preferences()->SetDrawingOrigin(std::exchange(other_, before));
    // What a macro has saved can be closed.
    if (isSaved) drawing_.document()->markAsGoodAsSaved();
  }
  void takeAgain() override { giveBack(); }
  // setOrigin() looks for a loan by these preferences and makes no second one, so the kept origin
  // is that from before the first change.
  const void* subject() const override { return subject_; }
  bool staysAfterSuccess() const override { return true; }

 private:
  WPrefsDoc* preferences() const { return drawing_.document()->GetDocPrefs(); }

  const document::DocumentKey& drawing_;
  const WPrefsDoc* const subject_;
  Point other_;
};

}  // namespace

// Pixels are settled before the table is read, so the 0 in their place is not returned. At 96 dots
// per inch a pixel is 254'000 / 96 = 2645.83; a unit outside the table counts as 1.
double GetUnitFactor(std::int32_t unit, double dotsPerInch) {
  constexpr double factors[] = {
      1,    254'000, 3'048'000,      10'000,    100'000,        0,       1.609344e10,       1e7,
      1e10, 3759.2,  18142.85714286, 9'144'000, 42333.33333333, 45118.7, 3527.777777777778, 2500,
      2500};
  constexpr double usualPixel = 846.6666395733;
  if (unit < 0 || unit >= std::int32_t(std::size(factors))) return 1;
  if (unit == pixelUnit) return dotsPerInch > 0 ? factors[1] / dotsPerInch : usualPixel;
  return factors[unit];
}

BoundDrawing::BoundDrawing(WVGDoc& document) : document(&document) {
  shared->makeValuesBy([&document](const GUID& id) { return sharedByDrawing(document, id); });
}

std::shared_ptr<BoundDrawing> BoundDrawing::of(WVGDoc& document) {
  static const Subscription closing = news().documentClosed.listen([](WVGDoc& closed) {
    const auto found = drawings().find(&closed);
    if (found == drawings().end()) return;
    // This copy keeps the object alive once its entry is erased. The document goes first, so what
    // is released afterwards finds the drawing closed. The parts share ownership of this object
    // and it owns them; clearing them breaks that circle, which would keep both alive.
    const std::shared_ptr<BoundDrawing> drawing = found->second;
    drawings().erase(found);
    drawing->document = nullptr;
    drawing->shared->end();
    drawing->object.reset();
    drawing->parts_.clear();
  });
  std::shared_ptr<BoundDrawing>& drawing = drawings()[&document];
  if (!drawing) drawing = std::make_shared<BoundDrawing>(document);
  return drawing;
}

com::Units BoundDrawing::units(document::NodeId object) const {
  if (!document) return {};
  const document::Version& version = document->version();
  const WPrefsDoc& preferences = version.preferences();
  if (object == document::selector) object = document->TreeMgr()->FirstSelected().GetStaticID();
  const document::Node* const known = version.find(object);
  const document::Node* const page = known ? version.pageOf(*known) : nullptr;
  const Point zero =
      page && page->parent == document::pagesRoot ? zeroOf(version, *page) : zeroOf(version);
  const std::int32_t unit = settings.get().unit;
  if (unit != pixelUnit) {
    const double factor = GetUnitFactor(unit);
    return {{factor, factor}, {zero.x, zero.y}};
  }
  // The two resolutions may differ, so each direction gets its own factor. 11'811'024 / 39'370.08
  // is 300 dots per inch, and 254'000 / 300 makes a pixel of 846.67.
  return {{GetUnitFactor(unit, preferences.GetHPixelResolution() / inchesPerKilometre),
           GetUnitFactor(unit, preferences.GetVPixelResolution() / inchesPerKilometre)},
          {zero.x, zero.y}};
}

void BoundDrawing::setOrigin(Point origin) {
  com::MacrosTurn* const macros = com::MacrosTurn::now();
  // The loan comes before setZero(), because it reads the origin to be given back when it is
  // constructed.
  if (macros && !macros->hasBorrowed(document->GetDocPrefs()))
    macros->borrow(std::make_unique<LentOrigin>(document->key()));
  setZero(*document->GetDocPrefs(), document->version(), origin);
}

void BoundDrawing::readAgain(const std::string& file) {
  const filters::Filter* const filter = WFilterManager::instance().AutosenseFile(file);
  if (filter && filter->format().nature == filters::Format::Nature::native) return;
  ++readings_;
  objects.clear();
  parts_.clear();
}

void BoundDrawing::StartGroup() {
  document::OpenSteps::begin(*document);
}
void BoundDrawing::EndGroup() {
  // A macro may close the drawing after StartGroup(), so only the end has to test for it.
  if (document) document::OpenSteps::end(*document);
}

void DocumentBound::checkAlive() const {
  if (!drawing_) return;
  if (!drawing_->document || (reading_ != drawing_->readings() && !isOfWhole())) failAsGone();
}

KnownNode::KnownNode(BoundDrawing& drawing, WNodeHandle node, IDispatch& object)
    : node(node), drawing_(drawing), object_(object) {
  drawing.objects.emplace(node.GetStaticID(), &object);
}

KnownNode::~KnownNode() {
  // After readAgain() a newer object may stand for the same id, and its entry has to stay.
  const auto known = drawing_.objects.find(node.GetStaticID());
  if (known != drawing_.objects.end() && known->second == &object_) drawing_.objects.erase(known);
}

WNodeHandle NodeBound::node() const {
  if (known_.node != WNodeHandle()) return known_.node;
  return document().handle(document().version().data().activeLayer);
}
void NodeBound::checkAlive() const {
  DocumentBound::checkAlive();
  if (!node()) failAsGone();
}

const document::Node& NodeBound::data() const {
  return *document().version().find(node().GetStaticID());
}

std::vector<com::Row> joined(std::initializer_list<std::vector<com::Row>> groups) {
  std::vector<com::Row> all;
  for (const std::vector<com::Row>& group : groups)
    all.insert(all.end(), group.begin(), group.end());
  return all;
}

double hitReach(const IDispatch& self, const WVGDoc* document, double tolerance) {
  constexpr double nearness = 5;  // in pixels
  if (tolerance >= 0) return com::toInternal(self, tolerance, 0, false);
  // NaN fails the comparison above too and is refused here, before anything below 0 is taken as 5
  // pixels in the first view.
  needFinite({tolerance});
  const CZozivorView* const view =
      !document || document->views().empty()
          ? nullptr
          : dynamic_cast<const CZozivorView*>(document->views().front());
  return view ? view->zoom().pixelsInDrawing(nearness) : 0;
}

void need(const Result& result) {
  if (!result) throw com::Error(E_FAIL, result.reason());
}
// The bounds choose the message: 1 to 0 says that there are none, 1 to 1 names the only value, and
// a highest above 1'000'000'000 is left out, so that only the least is named.
void needWithin(std::string_view name, int value, int lowest, int highest) {
  constexpr int endless = 1'000'000'000;
  if (value >= lowest && value <= highest) return;
  const std::string least = std::to_string(lowest);
  if (highest < lowest) com::fail(E_INVALIDARG, texts::automationNone, {name});
  if (highest == lowest) com::fail(E_INVALIDARG, texts::automationOnly, {name, least});
  if (highest > endless) com::fail(E_INVALIDARG, texts::automationAtLeast, {name, least});
  com::fail(E_INVALIDARG, texts::scriptRange, {name, least, std::to_string(highest)});
}
void needPositive(std::string_view name, std::int32_t length) {
  if (length <= 0) com::fail(E_INVALIDARG, texts::automationNotPositive, {name});
}
void failAsGone() {
  com::fail(isGone, texts::automationGone);
}

void needFinite(std::initializer_list<double> values) {
  for (const double value : values)
    if (!std::isfinite(value)) throw com::Error(E_INVALIDARG);
}
Angle angleOf(double degrees) {
  needFinite({degrees});
  return toAngle(degrees);
}
std::int32_t inRange(std::int64_t units) {
  // Tested before the cast, which would wrap 2'147'483'648 to -2'147'483'648.
  if (!std::in_range<std::int32_t>(units)) throw com::Error(DISP_E_OVERFLOW);
  return std::int32_t(units);
}

int dotsPerInch(double resolution) {
  return int(std::lround(resolution / inchesPerKilometre));
}
void setDotsPerInch(WVGDoc& document, std::optional<int> across, std::optional<int> up) {
  constexpr int most = 10'000;
  WPrefsDoc& preferences = *document.GetDocPrefs();
  // Rounded to a whole number here and to whole dots on the way back: 72 is kept as 2'834'646,
  // from which dotsPerInch() gets 72 again.
  const auto valueOf = [](int dots) {
    needWithin("Resolution", dots, 1, most);
    return std::round(dots * inchesPerKilometre);
  };
  if (across) preferences.SetHPixelResolution(valueOf(*across));
  if (up) preferences.SetVPixelResolution(valueOf(*up));
}
