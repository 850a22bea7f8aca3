// What the names in a project mean.
#pragma once

#include <optional>
#include <string>
#include <unordered_map>

#include "macros/Instance.h"
#include "macros/Program.h"
#include "macros/Surroundings.h"

namespace macros {

struct Meaning {
  enum class Kind {
    none,
    variable,
    constant,
    procedure,  // of `module`; which one depends on the use
    module,
    member,  // of an object that is known everywhere
    object,  // such an object itself
  };

  Kind kind = Kind::none;
  Type type;
  Operand where = 0;         // of variables and objects
  bool isReference = false;  // a parameter ByRef
  int listener = -1;         // WithEvents
  VARIANT value = {};
  const Module* module = nullptr;
  const com::Member* member = nullptr;
};

/// A constant whose value is found when it is first asked for: it may stand on later ones.
struct PendingConstant {
  std::string name = {};
  const syntax::Expression* expression = nullptr;
  const PendingConstant* previous = nullptr;  // one less
  const Module* module = nullptr;
  Position at;
  Type type;
  std::optional<VARIANT> value;
  bool isAsked = false;
};

std::string keyOf(std::string_view name);

class Names {
 public:
  Names(Program& program, const Surroundings& surroundings);

  /// Learns all declarations of all modules. Throws SyntaxError; at() tells where.
  void declare();
  const Module* at() const { return at_; }

  /// As the text of a module sees it.
  Meaning find(const Module& module, std::string_view name);
  /// What the project itself calls so is passed over: "VBA.Left".
  Meaning findOutside(std::string_view name);
  /// Of one module alone: "Module1.total".
  Meaning findIn(const Module& module, std::string_view name);

  Type typeOf(const Module& module, const syntax::TypeName& name, char suffix, Position at);
  /// With the dimensions of an array, and the value that it begins with.
  Type typeOf(const Module& module, const syntax::Variable& variable);
  VARIANT initialOf(const Module& module, const syntax::Variable& variable, const Type& type);
  /// An array has no elements yet.
  static VARIANT initialOf(const Type& type);
  VARIANT constant(const Module& module, const syntax::Expression& expression);

  /// The constants of a procedure, for the declarations in it.
  void useLocals(const std::unordered_map<std::string, Meaning>* locals) { locals_ = locals; }

  Operand operandOf(const VARIANT& constant);
  /// Where neither "As" nor a suffix tells it: by its first letter.
  static syntax::TypeName typeNameOf(const Module& module, const syntax::TypeName& type,
                                     char suffix, std::string_view name);
  /// For results of members from outside.
  static Type typeOf(const com::TypeInfo& info);
  ClassModule* classOf(const Module& module) const;

 private:
  using Table = std::unordered_map<std::string, Meaning>;

  void declareTypes(Module& module);
  void declareConstants(Module& module);
  void declareVariables(Module& module);
  void declareProcedures(Module& module);
  void add(const Module& module, std::string_view name, Position at, Meaning meaning,
           bool isPublic);
  void addConstant(const Module& module, std::string_view name, PendingConstant constant,
                   bool isPublic);
  VARIANT valueOf(PendingConstant& constant);
  Type recordNamed(const Module& module, std::string_view name, Position at);

  Program& program_;
  const Surroundings& surroundings_;
  const Module* at_ = nullptr;
  const Table* locals_ = nullptr;
  std::unordered_map<const Module*, Table> tables_;
  Table public_;
  std::unordered_map<std::string, std::unique_ptr<PendingConstant>> constants_;
  struct Record {
    const syntax::Record* source;
    const Module* module;
    Type type;
    bool isAsked = false;
  };
  std::unordered_map<std::string, Record> records_;
  std::unordered_map<std::string, bool> enumerations_;
  std::unordered_map<std::string, Operand> constantPlaces_;
  std::size_t declaredBytes_ = 0;
};

}  // namespace macros
