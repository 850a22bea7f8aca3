// Objects of the class modules that macros write.
#pragma once

#include <deque>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "com/Events.h"
#include "macros/Program.h"

namespace macros {

class RunningProject;

/// What the rest of the program sees of a class module: its public procedures and variables.
class ClassModule : public com::Class {
 public:
  explicit ClassModule(const Module& module) : module(module) {}

  /// Once all signatures are known.
  void offer();

  const Module& module;
  /// The variables of the module, as they begin.
  std::vector<VARIANT> fields;
  struct Field {
    std::string name;
    std::size_t place;
    Type type;
    int listener = -1;  // WithEvents
    bool isDefault = false;
  };
  std::vector<Field> publicFields;
  std::vector<const ClassModule*> implemented;
  const Procedure* initialize = nullptr;
  const Procedure* terminate = nullptr;

  /// Also for a class that it implements.
  bool is(const ClassModule& other) const;
  const Field* findField(std::string_view name) const;

 private:
  struct Offered {
    com::Signature signature;
    std::vector<com::TypeInfo> types;
    std::vector<const com::TypeInfo*> parameters;
  };
  com::Function functionFor(const Procedure& procedure);
  com::Function functionFor(const Field& field, bool isPut);

  std::deque<Offered> offered_;
  std::vector<com::EventRow> eventRows_;
};

class Instance final : public IDispatch {
 public:
  Instance(RunningProject& project, const ClassModule& type, std::size_t place);

  const com::Class& GetTypeInfo() const override { return type_; }
  HRESULT QueryInterface(const IID& iid, void** out) override;
  std::uint32_t AddRef() override { return ++references_; }
  /// The last reference runs Class_Terminate.
  std::uint32_t Release() override;
  com::WEventSinkList* events() override { return &events_; }

  const ClassModule& type() const { return type_; }
  VARIANT* fields() { return fields_.data(); }
  /// A public variable as others see it. An object As New is made now.
  VARIANT& valueOf(const ClassModule::Field& field);
  void put(const ClassModule::Field& field, const VARIANT& value);
  /// Null when that has ended.
  RunningProject* project() { return project_; }

 private:
  ~Instance();

  friend class RunningProject;

  RunningProject* project_;
  std::shared_ptr<const Program> program_;  // its class lives as long as it does
  const ClassModule& type_;
  std::size_t place_;  // among the project's instances
  std::uint32_t references_ = 1;
  std::vector<VARIANT> fields_;
  com::WEventSinkList events_;
};

/// The instance behind an object of a class module; null for any other.
Instance* instanceOf(IDispatch* object);

}  // namespace macros
