#include "macros/Instance.h"

#include <algorithm>
#include <cstring>

#include "macros/Machine.h"

namespace macros {
namespace {

template <class Target>
com::AnyFunction pointerTo(const Target& target) {
  com::AnyFunction any{};
  const Target* const pointer = &target;
  std::memcpy(any.data(), &pointer, sizeof pointer);
  return any;
}
template <class Target>
const Target& targetOf(const com::AnyFunction& any) {
  const Target* pointer = nullptr;
  std::memcpy(&pointer, any.data(), sizeof pointer);
  return *pointer;
}

Instance& livingInstance(IDispatch& self) {
  auto& instance = static_cast<Instance&>(self);
  if (!instance.project()) throw com::Error(E_UNEXPECTED);
  return instance;
}

VARIANT callProcedure(IDispatch& self, const com::AnyFunction& function, VARIANT* const* given) {
  const auto& procedure = targetOf<Procedure>(function);
  Instance& instance = livingInstance(self);
  RunningProject& project = *instance.project();
  return project.machine().call(project, procedure, &instance,
                                {given, procedure.parameters.size()});
}
VARIANT getField(IDispatch& self, const com::AnyFunction& function, VARIANT* const*) {
  return livingInstance(self).valueOf(targetOf<ClassModule::Field>(function));
}
VARIANT putField(IDispatch& self, const com::AnyFunction& function, VARIANT* const* given) {
  livingInstance(self).put(targetOf<ClassModule::Field>(function), *given[0]);
  return {};
}

com::TypeInfo infoOf(const Type& type) {
  com::TypeInfo info{type.tag()};
  if (type.value == VT_EMPTY) info.type = VT_EMPTY;
  return info;
}

}  // namespace

com::Function ClassModule::functionFor(const Procedure& procedure) {
  Offered& offered = offered_.emplace_back();
  offered.types.push_back(infoOf(procedure.type));
  for (const Procedure::Parameter& parameter : procedure.parameters) {
    com::TypeInfo info = infoOf(parameter.type);
    info.canBeMissing = parameter.isOptional || parameter.takesRest;
    info.givesBack = !parameter.isByValue && !parameter.isOptional && !parameter.takesRest;
    info.takesRest = parameter.takesRest;
    offered.types.push_back(info);
  }
  for (std::size_t i = 1; i < offered.types.size(); ++i)
    offered.parameters.push_back(&offered.types[i]);
  offered.signature = {callProcedure, &offered.types[0], offered.parameters};
  return {&offered.signature, pointerTo(procedure)};
}

com::Function ClassModule::functionFor(const Field& field, bool isPut) {
  Offered& offered = offered_.emplace_back();
  offered.types.assign(2, infoOf(field.type));
  if (isPut) offered.parameters.push_back(&offered.types[1]);
  offered.signature = {isPut ? putField : getField, &offered.types[0], offered.parameters};
  return {&offered.signature, pointerTo(field)};
}

void ClassModule::offer() {
  using enum syntax::ProcedureKind;
  std::vector<com::Member> members;
  for (const auto& procedure : module.procedures) {
    if (!procedure->source->isPublic || procedure->source->isOutside) continue;
    auto member = std::ranges::find_if(members, [&](const com::Member& each) {
      return com::sameName(each.name, procedure->name);
    });
    if (member == members.end()) {
      members.push_back({.name = procedure->name, .marks = com::ungrouped});
      member = members.end() - 1;
    }
    const com::Function function = functionFor(*procedure);
    if (procedure->kind == let)
      member->put = function;
    else if (procedure->kind == set)
      member->putObject = function;
    else
      member->get = function;
    member->isMethod = procedure->kind == sub || procedure->kind == syntax::ProcedureKind::function;
    // A setter takes the value behind the getter's parameters.
    const std::size_t count =
        procedure->parameters.size() - (procedure->kind == let || procedure->kind == set);
    if (member->parameters.empty()) {
      for (std::size_t i = 0; i < count; ++i) {
        const Procedure::Parameter& parameter = procedure->parameters[i];
        member->parameters.push_back({parameter.name, VARIANT::missing()});
      }
    }
    if (procedure->source->isDefault) member->marks |= com::isDefault;
  }
  for (const Field& field : publicFields) {
    members.push_back({.name = field.name,
                       .get = functionFor(field, false),
                       .put = functionFor(field, true),
                       .marks = com::ungrouped | (field.isDefault ? com::isDefault : 0u)});
  }
  for (const syntax::Event& event : module.source.events) eventRows_.push_back({event.name, ""});
  define(module.name, std::move(members), eventRows_);
}

bool ClassModule::is(const ClassModule& other) const {
  return this == &other || std::ranges::count(implemented, &other) > 0;
}

const ClassModule::Field* ClassModule::findField(std::string_view name) const {
  const auto found = std::ranges::find_if(
      publicFields, [&](const Field& field) { return com::sameName(field.name, name); });
  return found == publicFields.end() ? nullptr : &*found;
}

Instance::Instance(RunningProject& project, const ClassModule& type, std::size_t place)
    : project_(&project),
      program_(project.sharedProgram()),
      type_(type),
      place_(place),
      fields_(type.fields) {}

Instance::~Instance() = default;

VARIANT& Instance::valueOf(const ClassModule::Field& field) {
  VARIANT& value = fields_[field.place];
  const Type& type = field.type;
  if (type.isNew && !type.isArray && !value.object())
    value = type.module ? project_->make(*type.module)
                        : project_->makeObject(std::string(type.objects->name()));
  return value;
}

void Instance::put(const ClassModule::Field& field, const VARIANT& value) {
  VARIANT fitting = converted(value, field.type);
  if (field.listener >= 0) project_->listen(std::size_t(field.listener), this, fitting);
  fields_[field.place] = std::move(fitting);
}

HRESULT Instance::QueryInterface(const IID& iid, void** out) {
  if (!out) return E_POINTER;
  *out = iid == IUnknown::iid || iid == IDispatch::iid ? static_cast<IDispatch*>(this) : nullptr;
  if (!*out) return E_NOINTERFACE;
  AddRef();
  return S_OK;
}

std::uint32_t Instance::Release() {
  if (--references_ > 0) return references_;
  if (project_) {
    // It lives once more, for its last procedure and for whatever that does with it.
    references_ = 1;
    project_->terminate(*this);
    if (--references_ > 0) return references_;
    if (project_) project_->forget(*this);
  }
  delete this;
  return 0;
}

Instance* instanceOf(IDispatch* object) {
  return object ? dynamic_cast<Instance*>(object) : nullptr;
}

}  // namespace macros
