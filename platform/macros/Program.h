// What a project is compiled to: procedures as instructions for the machine of Machine.h.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "com/CallSite.h"
#include "com/Record.h"
#include "com/SafeArray.h"
#include "macros/Fault.h"
#include "macros/Operators.h"
#include "macros/Syntax.h"

namespace macros {

class ClassModule;

/// Where a value stands: the two highest bits tell the room, the others the place in it.
using Operand = std::uint32_t;
enum class Room : Operand { frame, constants, variables, fields };
constexpr int roomShift = 30;
constexpr Operand placeMask = (Operand(1) << roomShift) - 1;

constexpr Operand nowhere = ~Operand(0);

constexpr Operand operandIn(Room room, std::size_t place) {
  return Operand(room) << roomShift | Operand(place);
}

enum class Op : std::uint16_t {
  // Values. `a` is where the result goes.
  copy,
  take,       // b is a passing value and is emptied
  clear,      // c values from a on
  convert,    // b to the type `extra`
  toReal,     // b, a whole number, to a Double
  match,      // b, which must be an array or a record like c
  letValue,   // what b stands for, for an assignment without Set
  fit,        // b into a text of c letters
  setObject,  // b, which must be an object; of class c, unless that is `nowhere`
  makeNew,    // of class c, unless there is an object in a already
  isType,     // a tells whether b is an object of class c
  refer,      // a leads to b, whose type is `extra`
  load,       // what b leads to, or b itself
  store,      // b goes where a leads

  // Calculations. `extra` of `operate` is the operator and, in the higher byte, what was Declared.
  operate,
  operateOne,
  addWhole,  // of Long; the others of Integer
  subtractWhole,
  multiplyWhole,
  addShort,
  subtractShort,
  multiplyShort,
  modulo,  // of Long
  addReal,
  subtractReal,
  multiplyReal,
  divideReal,
  append,         // b to the text a
  differs,        // whether element `extra` of the arrays b and c
  changeLetters,  // of the text a, from the place behind it on, as many, to the text there

  // Jumps to c
  jump,
  jumpBack,
  jumpIf,  // a
  jumpUnless,
  jumpUnlessLess,  // a, b: whole numbers
  jumpUnlessLessOrEqual,
  jumpUnlessEqual,
  jumpIfEqual,
  jumpUnlessRelated,  // a, b: anything; `extra` as of `operate`
  jumpUnlessLessReal,
  jumpUnlessLessOrEqualReal,
  goSub,
  returnFromSub,
  jumpByNumber,  // by table c, the number is in a; extra: GoSub

  // Loops: a is the variable, b the limit, with the step behind it. c leads out or back.
  beginWhole,
  nextWhole,
  begin,
  next,
  beginEach,  // a gets the items of b
  nextEach,   // a: the variable's value; b: the items, with their number behind them

  // Arrays and records
  makeArray,      // a: elements of type `extra`, like b; c: bounds
  resizeArray,    // the same, keeping what is there
  eraseArray,     // extra: its size is fixed
  gather,         // a: an array of the `extra` values from b on
  element,        // a = b(c)
  elementOf,      // a = b(c, c + 1, ...), `extra` of them
  setElement,     // a(b) = c
  setElementOf,   // a(b, b + 1, ...) = c
  returnElement,  // the same for what a call has changed; an object's item stays
  placeOfField,   // a leads to field c of what b leads to; extra: for a change
  placeOfElement,
  setField,
  numberOfPlace,  // a: a number for the place to which b leads, behind index c

  // Calls
  call,        // procedure c, whose frame begins at a
  callMember,  // site c; a: result
  leave,
  raiseEvent,  // number c, `extra` arguments from a on
  listen,      // a variable WithEvents gets b; c: its listener

  // Errors
  onError,     // c: where to go on
  resumeNext,  // On Error Resume Next
  errorsOff,
  clearError,
  resumeAgain,
  resumeBehind,
  resumeAt,
  halt,
  fail,  // error number c; b: what it tells, or 0 for the fault of the procedure
};

struct Instruction {
  Op op;
  std::uint16_t extra = 0;
  Operand a = 0, b = 0, c = 0;
};

/// A type as it is declared.
struct Type {
  VARTYPE value = VT_VARIANT;
  bool isArray = false;
  bool isFixed = false;  // an array that was declared with its size
  int length = 0;        // String * n
  bool isNew = false;    // As New: the object is made when it is first used
  // Of objects: a class of the project, or one from outside.
  const ClassModule* module = nullptr;
  const com::Class* objects = nullptr;
  // Of records.
  std::shared_ptr<const com::RecordType> record = {};
  std::shared_ptr<const std::vector<Type>> fields = {};

  VARTYPE tag() const { return isArray ? VARTYPE(VT_ARRAY | value) : value; }
  bool isWhole() const { return !isArray && (value == VT_I4 || value == VT_I2 || value == VT_UI1); }
  bool isPlain() const { return !isArray && com::packedSize(value) != 0; }
  bool isAny() const { return !isArray && value == VT_VARIANT; }
};

struct Module;

struct Procedure {
  struct Parameter {
    std::string name;
    Type type;
    bool isByValue = false;
    bool isOptional = false;
    bool takesRest = false;
    VARIANT preset = VARIANT::missing();
  };
  /// The first instruction of each statement.
  struct Line {
    std::uint32_t begin;
    int line;
    int number = 0;  // that the macro has given to it, or to one before: "10 x = 1"
  };

  const syntax::Procedure* source = nullptr;
  const Module* module = nullptr;
  std::size_t number = 0;  // in the program
  std::string name;
  syntax::ProcedureKind kind = syntax::ProcedureKind::sub;
  Type type;
  std::vector<Parameter> parameters;
  std::vector<Instruction> code;
  std::vector<Line> lines;

  // The frame: result, Me in class modules, parameters, variables, passing values.
  std::size_t firstVariable = 0;
  std::vector<VARIANT> initial;  // of result and variables; plain values alone
  std::size_t size = 0;
  bool sharesValues = false;  // whether leaving has to let go of anything
  /// Why it could not be compiled. Whoever calls it is told.
  std::string fault = {};

  Line lineAt(std::size_t instruction) const;
};

/// One place where a member of an object is called.
struct Site {
  Site(std::string name, std::vector<std::string> names, com::Use use)
      : call(std::move(name), std::move(names), use) {}

  com::CallSite call;
  Operand object = 0;
  struct Argument {
    Operand where;
    /// The variable that can be given something back, and its type. One that is declared with a
    /// type is passed by a copy: a member may leave anything there.
    Operand variable = nowhere;
    VARTYPE type = VT_VARIANT;
  };
  std::vector<Argument> arguments;        // the value that is put is the last one
  const ClassModule* declared = nullptr;  // the class of the variable that holds the object
  // What was found for objects of this project.
  const com::Class* type = nullptr;
  const ClassModule* module = nullptr;
  const Procedure* procedure = nullptr;
};

/// Which handlers a module has for the events of an object.
struct Listener {
  std::string prefix;
  const Module* module = nullptr;
};

struct Module {
  enum class Kind { standard, classModule, document };

  std::string name;
  Kind kind = Kind::standard;
  syntax::Module source;
  /// Of a document: the object whose members the module knows by their names alone, and the name
  /// that handlers of its events begin with.
  ComPtr<IDispatch> host = {};
  std::string hostName = {};
  std::vector<std::unique_ptr<Procedure>> procedures;

  /// Null when there is none. Names are the same in upper and lower case.
  const Procedure* find(std::string_view name, syntax::ProcedureKind kind) const;
  const Procedure* findCallable(std::string_view name) const;
};

struct Program {
  std::string name;  // that errors tell as their source
  std::vector<std::unique_ptr<Module>> modules;
  std::vector<Fault> unreadable;  // one for each module that is left out
  std::vector<std::unique_ptr<ClassModule>> classes;
  std::vector<Procedure*> procedures;
  std::vector<VARIANT> constants;
  std::vector<VARIANT> variables;  // as they begin
  std::vector<std::unique_ptr<Site>> sites;
  std::vector<std::vector<Operand>> jumpTables;
  std::vector<Listener> listeners;
  std::vector<const com::Class*> hostClasses;
};

}  // namespace macros
