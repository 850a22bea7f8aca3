#include "module/automation/Components.h"

#include "com/PluginLibrary.h"
#include "module/app/IDrawComponentManager.h"
#include "module/automation/ShapeMembers.h"
#include "module/automation/coVGDocument.h"
#include "module/automation/coVGPeer.h"
#include "names/texts/macros.h"

using Offer = IDrawComponentAutomation::Offer;

std::vector<IDrawComponentAutomation*> componentsOffering(unsigned offer) {
  std::vector<IDrawComponentAutomation*> found;
  const IDrawComponentManager* const manager = GetAppComponentManager();
  if (!manager) return found;
  const auto add = [&](IComponent* component) {
    auto* const offers = interfaceOf<IDrawComponentAutomation>(*component);
    if (offers && (offers->GetFlags() & offer)) found.push_back(offers);
  };
  std::ranges::for_each(manager->GetCoreComponents(), add);
  std::ranges::for_each(manager->GetComponents(), add);
  return found;
}

std::vector<const com::Class*> classesOfComponents() {
  std::vector<const com::Class*> all;
  com::callPlugin([&] {
    for (const IDrawComponentAutomation* const each : componentsOffering(Offer::types))
      std::ranges::copy(each->GetTypes(), std::back_inserter(all));
    return S_OK;
  });
  std::erase(all, nullptr);
  return all;
}

IDrawComponentAutomation* componentCalled(std::string_view name, unsigned offer) {
  const auto all = componentsOffering(offer);
  const auto found = std::ranges::find_if(
      all, [name](const IDrawComponentAutomation* each) { return each->GetName() == name; });
  return found == all.end() ? nullptr : *found;
}

namespace {

unsigned offerFor(const document::Node& node) {
  switch (node.treeNodeType) {
    case document::TreeNodeType::page:
      return Offer::pageCommands;
    case document::TreeNodeType::layer:
      return Offer::layerCommands;
    default:
      return Offer::shapeCommands;
  }
}

}  // namespace

void coVGComponents::checkAlive() const {
  if (drawing()) DocumentBound::checkAlive();
}
ComPtr<coVGPeer> coVGComponents::application() const {
  return coVGPeer::instance();
}

unsigned coVGComponents::offer() const {
  return drawing() ? Offer::forDrawings : Offer::forProgram;
}
std::vector<IDrawComponentAutomation*> coVGComponents::members() const {
  return componentsOffering(offer());
}
ComPtr<IDispatch> coVGComponents::objectOf(IDrawComponentAutomation& component) const {
  return drawing() ? component.GetDocumentObject(*documentObject(document()))
                   : component.GetApplicationObject();
}

ComPtr<IDispatch> coVGComponents::item(const VARIANT& index) const {
  if (index.type() == VT_BSTR) {
    IDrawComponentAutomation* const found = componentCalled(index.toText(), offer());
    if (!found) com::fail(E_INVALIDARG, texts::automationNoComponent, {index.toText()});
    return objectOf(*found);
  }
  const std::vector<IDrawComponentAutomation*> all = members();
  const std::int32_t place = index.toInteger();
  needWithin("Index", place, 1, int(all.size()));
  return objectOf(*all[std::size_t(place - 1)]);
}
ComPtr<com::Items> coVGComponents::each() const {
  std::vector<VARIANT> items;
  for (IDrawComponentAutomation* const component : members()) {
    if (const ComPtr<IDispatch> object = objectOf(*component)) items.push_back(object);
  }
  return makeCom<com::Items>(std::move(items));
}
int coVGComponents::count() const {
  return int(members().size());
}
bool coVGComponents::isInstalled(const std::string& name) const {
  return componentCalled(name, ~0u) != nullptr;
}

const com::Class& coVGComponents::type() {
  using C = coVGComponents;
  using com::method;
  using com::property;
  static const com::Class type("Components",
                               {
                                   property("Application", &C::application),
                                   property("Item", &C::item, "Index", com::isDefault),
                                   property("_NewEnum", &C::each),
                                   property("Count", &C::count),
                                   method("IsInstalled", &C::isInstalled, "Name"),
                               });
  return type;
}

ComPtr<coVGComponents> coVGPeer::components() const {
  return makeCom<coVGComponents>();
}
ComPtr<coVGComponents> coVGDocument::components() const {
  return makeCom<coVGComponents>(drawing());
}
ComPtr<IDispatch> coVGDocument::componentObject() const {
  if (components()->count() == 0)
    com::fail(E_FAIL, texts::automationNoComponent, {"ComponentObject"});
  return components()->item(1);
}

namespace {

VARIANT runOn(IDispatch& object, const document::Node& node, const std::string& component,
              const VARIANT& command, const VARIANT& parameters) {
  IDrawComponentAutomation* const found = componentCalled(component, offerFor(node));
  if (!found) com::fail(E_INVALIDARG, texts::automationNoComponent, {component});
  return found->RunCommand(object, command, parameters);
}

}  // namespace

VARIANT NodeBound::customCommand(const std::string& component, const VARIANT& command,
                                 const VARIANT& parameters) {
  return runOn(*this, data(), component, command, parameters);
}
VARIANT ShapeMembers::customCommand(const std::string& component, const VARIANT& command,
                                    const VARIANT& parameters) {
  const document::Nodes objects = subject();
  if (objects.empty()) com::fail(E_FAIL, texts::automationNothingSelected);
  const document::Node& first = *document().version().find(objects.front().GetStaticID());
  return runOn(*this, first, component, command, parameters);
}
