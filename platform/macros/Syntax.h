// The text of a module as a tree.
#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "com/Variant.h"
#include "macros/Fault.h"
#include "macros/Operators.h"

namespace macros::syntax {

// ---- Expressions

struct Expression;
using ExpressionPtr = std::shared_ptr<const Expression>;

struct Argument {
  std::string name;     // "Name:=value"
  ExpressionPtr value;  // null when left out
  bool isByValue = false;
  ExpressionPtr upper = {};  // "1 To 5", where an array is sized
};

struct Literal {
  VARIANT value;
};
struct Name {
  std::string name;
  char suffix = 0;
};
struct Me {};
/// `object.name`; without an object, that of the With around it.
struct MemberOf {
  ExpressionPtr object;
  std::string name;
};
/// A call, an element or an item: "f(1)", "a(1)", "shapes(1)".
struct Call {
  ExpressionPtr called;
  std::vector<Argument> arguments = {};
};
struct Unary {
  Operator operation;
  ExpressionPtr operand;
};
struct Binary {
  Operator operation;
  ExpressionPtr left, right;
};
/// What stands in parentheses is a value of its own: it gives nothing back.
struct Parentheses {
  ExpressionPtr inner;
};
struct TypeOfIs {
  ExpressionPtr object;
  std::string type;
};
struct New {
  std::string type;
};

struct Expression {
  Position at;
  /// The longest way down. Where it is too long the parser refuses the text, so that nothing that
  /// walks through the tree runs out of stack.
  int depth = 1;
  std::variant<Literal, Name, Me, MemberOf, Call, Unary, Binary, Parentheses, TypeOfIs, New> is;
};

// ---- Declarations

/// "As New Collection", "As String * 8", "As Long", or none.
struct TypeName {
  std::string name;
  bool isNew = false;
  ExpressionPtr length = {};
};

struct Range {
  ExpressionPtr lower;  // null: Option Base
  ExpressionPtr upper;
};

struct Variable {
  std::string name;
  char suffix = 0;
  Position at;
  TypeName type;
  bool isArray = false;
  std::vector<Range> bounds;  // none: sized later
  bool hasEvents = false;
  bool isPublic = false;
  bool isDefault = false;  // "Attribute Name.VB_VarUserMemId = 0"
};

struct Constant {
  std::string name;
  char suffix = 0;
  Position at;
  TypeName type;
  ExpressionPtr value = {};
  bool isPublic = false;
};

struct Enumeration {
  struct Member {
    std::string name;
    Position at;
    ExpressionPtr value;  // null: one more than that before
  };
  std::string name;
  std::vector<Member> members;
  bool isPublic = true;
};

struct Record {
  std::string name;
  Position at;
  std::vector<Variable> fields;
  bool isPublic = true;
};

struct Parameter {
  Variable variable;
  bool isByValue = false;
  bool isOptional = false;
  bool takesRest = false;
  ExpressionPtr preset;
};

struct Event {
  std::string name;
  Position at;
  std::vector<Parameter> parameters = {};
};

// ---- Statements

struct Statement;
using Block = std::vector<Statement>;

struct Assign {
  ExpressionPtr target, value;
  bool isObject = false;  // Set
};
struct Evaluate {  // a call that stands alone
  ExpressionPtr call;
};
struct Declare {
  std::vector<Variable> variables;
  bool areStatic = false;
};
struct DeclareConstants {
  std::vector<Constant> constants;
};
struct Resize {
  struct Array {
    ExpressionPtr array;
    std::vector<Range> bounds;
    TypeName type;
  };
  std::vector<Array> arrays;
  bool isPreserved = false;
};
struct EraseArrays {
  std::vector<ExpressionPtr> arrays;
};
struct If {
  struct Branch {
    ExpressionPtr condition;  // null: Else
    Position at;
    Block block;
  };
  std::vector<Branch> branches;
};
struct Select {
  struct Test {
    enum Kind { equal, range, relation } kind;
    Operator operation;  // of relations
    ExpressionPtr value = {}, upper = {};
  };
  struct Case {
    std::vector<Test> tests;  // none: Else
    Position at;
    Block block;
  };
  ExpressionPtr subject;
  std::vector<Case> cases = {};
};
struct For {
  ExpressionPtr variable, from = {}, to = {}, step = {};
  Block block;
  Position end = {};
};
struct ForEach {
  ExpressionPtr variable, collection = {};
  Block block;
  Position end = {};
};
struct Loop {
  ExpressionPtr condition;  // null: for ever
  bool isUntil = false;
  bool isTestedLast = false;
  bool isWhile = false;  // While ... Wend, which Exit Do doesn't leave
  Block block;
  Position end = {};
};
struct With {
  ExpressionPtr subject;
  Block block;
};
struct Label {
  std::string name;
};
struct Jump {
  std::string label = {};
  bool isGoSub = false;
};
struct JumpByNumber {  // On n GoTo a, b, c
  ExpressionPtr number;
  std::vector<std::string> labels = {};
  bool isGoSub = false;
};
struct Return {};
enum class Leaves { loop, forLoop, procedure };
struct Exit {
  Leaves what;
};
struct End {};
struct StopHere {};
struct OnError {
  enum Kind { goesTo, resumesNext, off, clears } kind;
  std::string label = {};
};
struct Resume {
  enum Kind { again, next, label } kind;
  std::string target = {};
};
struct RaiseEvent {
  std::string name;
  std::vector<Argument> arguments = {};
};
/// A statement that a function of the library carries out.
struct Built {
  std::string function;
  std::vector<Argument> arguments = {};
  /// Called once for each argument behind the first.
  bool isRepeated = false;
};

struct Statement {
  Position at;
  std::variant<Assign, Evaluate, Declare, DeclareConstants, Resize, EraseArrays, If, Select, For,
               ForEach, Loop, With, Label, Jump, JumpByNumber, Return, Exit, End, StopHere, OnError,
               Resume, RaiseEvent, Built>
      is;
};

// ---- Modules

enum class ProcedureKind { sub, function, get, let, set };

struct Procedure {
  ProcedureKind kind = ProcedureKind::sub;
  std::string name;
  char suffix = 0;
  Position at;
  TypeName type;
  bool isArray = false;  // of the result
  std::vector<Parameter> parameters = {};
  Block block;
  Position end = {};
  bool isPublic = true;
  bool isStatic = false;
  /// Of a Declare: it lies in a library of another system, under the name `entry`.
  bool isOutside = false;
  std::string entry = {};
  std::string description;  // "Attribute Name.VB_Description"
  bool isDefault = false;   // "Attribute Name.VB_UserMemId = 0"
  bool isEnumerator = false;
};

struct Module {
  bool isExplicit = false;
  bool comparesText = false;
  int lowest = 0;  // Option Base
  /// Of a class: its name is also that of an object, which is made when it is first used.
  bool isPredeclared = false;
  /// DefInt and its like: what names have that tell no type.
  std::array<std::string_view, 26> typesOfLetters;
  std::vector<std::string> implemented;
  std::vector<Variable> variables;
  std::vector<Constant> constants;
  std::vector<Enumeration> enumerations;
  std::vector<Record> records;
  std::vector<Event> events;
  std::vector<Procedure> procedures;
  /// Of a script: what stands outside of procedures.
  Block body;
};

}  // namespace macros::syntax
