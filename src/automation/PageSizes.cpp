#include "module/automation/PageSizes.h"

#include "base/Text.h"
#include "document/WPaperTypeMgr.h"
#include "module/automation/GridAndRulers.h"
#include "names/texts/macros.h"

using document::PaperType;

namespace {

double factor() {
  return GetUnitFactor(int(coVGPeer::instance()->unit()));
}

std::int32_t lengthOf(double value) {
  const double length = std::round(value * factor());
  if (!(length >= 1 && length <= INT32_MAX))
    com::fail(E_INVALIDARG, texts::automationNotPositive, {"Width, Height"});
  return std::int32_t(length);
}

}  // namespace

void coVGPageSize::checkAlive() const {
  paper();
}
const PaperType& coVGPageSize::paper() const {
  const WPaperTypeMgr& all = WPaperTypeMgr::instance();
  const auto place = all.find(name_);
  if (!place) failAsGone();
  return all.types()[*place];
}
ComPtr<coVGPageSizes> coVGPageSize::parent() const {
  return makeCom<coVGPageSizes>();
}
bool coVGPageSize::isBuiltIn() const {
  return !WPaperTypeMgr::instance().isOwn(paper());
}
double coVGPageSize::width() const {
  return paper().width / factor();
}
double coVGPageSize::height() const {
  return paper().height / factor();
}
void coVGPageSize::resize(double width, double height) {
  if (isBuiltIn()) com::fail(E_FAIL, texts::automationBuiltIn, {name_});
  PaperType changed = paper();
  changed.width = lengthOf(width);
  changed.height = lengthOf(height);
  changed.unit = unitOf(coVGPeer::instance()->unit());
  need(WPaperTypeMgr::instance().AddUserType(changed));
}
void coVGPageSize::setWidth(double width) {
  resize(width, height());
}
void coVGPageSize::setHeight(double height) {
  resize(width(), height);
}
int coVGPageSize::index() const {
  return int(&paper() - WPaperTypeMgr::instance().types().data()) + 1;
}
void coVGPageSize::remove() {
  if (isBuiltIn()) com::fail(E_FAIL, texts::automationBuiltIn, {name_});
  need(WPaperTypeMgr::instance().RemoveUserType(name_));
}
kvtUnit coVGPageSize::unit() const {
  return unitNumberOf(paper().unit);
}

const com::Class& coVGPageSize::type() {
  using S = coVGPageSize;
  using com::property;
  static const com::Class type("PageSize", {
                                               property("Parent", &S::parent),
                                               property("BuiltIn", &S::isBuiltIn),
                                               property("Name", &S::name, "", com::isDefault),
                                               property("Width", &S::width, &S::setWidth),
                                               property("Height", &S::height, &S::setHeight),
                                               property("Index", &S::index),
                                               com::method("Delete", &S::remove),
                                               property("FixedOrientation", &S::isFixed),
                                               property("Units", &S::unit),
                                           });
  return type;
}

int coVGPageSizes::count() const {
  return int(WPaperTypeMgr::instance().types().size());
}
ComPtr<coVGPageSize> coVGPageSizes::item(const VARIANT& index) const {
  const auto& all = WPaperTypeMgr::instance().types();
  if (index.type() != VT_BSTR) {
    needWithin("Index", index.toInteger(), 1, count());
    return makeCom<coVGPageSize>(all[std::size_t(index.toInteger()) - 1].name);
  }
  const std::string name = index.toText();
  const auto found = std::ranges::find_if(
      all, [&](const PaperType& paper) { return equalsIgnoringCase(paper.name, name); });
  if (found == all.end()) com::fail(E_INVALIDARG, texts::automationNoPaper, {name});
  return makeCom<coVGPageSize>(found->name);
}
ComPtr<com::Items> coVGPageSizes::each() const {
  return com::itemsOf(WPaperTypeMgr::instance().types(),
                      [&](const PaperType& paper) { return makeCom<coVGPageSize>(paper.name); });
}
ComPtr<coVGPageSize> coVGPageSizes::add(const std::string& name, double width, double height) {
  if (name.empty()) return nullptr;
  // A macro that makes sure of a size gets the one that is there.
  for (const PaperType& paper : document::builtInPaperTypes()) {
    if (equalsIgnoringCase(paper.name, name)) return makeCom<coVGPageSize>(paper.name);
  }
  need(WPaperTypeMgr::checkName(name));
  need(WPaperTypeMgr::instance().AddUserType({.number = 0,
                                              .name = name,
                                              .width = lengthOf(width),
                                              .height = lengthOf(height),
                                              .unit = unitOf(coVGPeer::instance()->unit())}));
  return makeCom<coVGPageSize>(name);
}

const com::Class& coVGPageSizes::type() {
  using S = coVGPageSizes;
  using com::property;
  static const com::Class type("PageSizes", {
                                                property("Application", &S::application),
                                                property("Count", &S::count),
                                                property("Item", &S::item, "Index", com::isDefault),
                                                property("_NewEnum", &S::each),
                                                com::method("Add", &S::add, "Name, Width, Height"),
                                            });
  return type;
}
