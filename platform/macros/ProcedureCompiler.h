// Turns the tree of a procedure into instructions.
#pragma once

#include <unordered_map>

#include "macros/Names.h"

namespace macros {

class ProcedureCompiler {
 public:
  /// `implicit` are variables that no statement declares, `keeps` the number of values that blocks
  /// keep.
  ProcedureCompiler(Program& program, Names& names, const Module& module, Procedure& procedure,
                    const std::vector<syntax::Variable>& implicit, std::size_t keeps);

  /// Throws SyntaxError.
  void compile();
  /// Further such variables. When there are any, the procedure has to be compiled once more.
  std::vector<syntax::Variable>& undeclared() { return undeclared_; }
  /// The same where blocks keep more values than was thought.
  std::size_t keeps() const { return std::size_t(nextKept_ - firstKept_); }
  bool hadRoom() const { return keeps() <= mostKept_; }

 private:
  /// Where a value stands after its instructions, and its type as far as that is known.
  struct Value {
    Operand where;
    Type type;
    bool isPassing = false;  // nobody else needs it there
  };
  /// Where a value is wanted. It may be written there only by the last instruction that reads.
  struct Wish {
    Wish(Operand where = nowhere, Type type = {}) : where(where), type(std::move(type)) {}
    Operand where;
    Type type;
  };

  /// A variable, or a part of one: "points(i).x".
  struct Path {
    struct Step {
      bool isField;
      Operand place;  // the field, or the first index
      std::uint16_t count;
      Type type;
    };
    Operand root;
    Type type;  // of the root, then of the last part
    bool isReference = false;
    /// Leads through a Variant, which may hold an object instead of an array.
    bool isUnsure = false;
    std::vector<Step> steps = {};
  };

  /// What happens to an object where a value is wanted: it gives what it stands for, it has to be
  /// one, or it is passed on like any other value.
  enum class Manner { let, set, pass };

  struct With {
    std::optional<Path> path;
    Value object = {};
  };

  struct Loop {
    syntax::Leaves kind;
    std::vector<std::size_t> exits = {};
  };

  // Instructions
  std::size_t emit(Op op, Operand a = 0, Operand b = 0, Operand c = 0, std::uint16_t extra = 0);
  std::size_t here() const { return procedure_.code.size(); }
  /// Lets a jump go to the next instruction, or to one that is known.
  void land(std::size_t jump) { aim(jump, here()); }
  void aim(std::size_t jump, std::size_t target);
  void beginStatement(Position at);

  // Registers
  Operand passing(const Type& type);
  Operand passingAny() { return passing(Type()); }
  /// Places for what a block needs until its end, such as the limit of a loop. No other statement
  /// uses them: an error handler or GoSub may run in between.
  Operand keep(const Type& type, std::size_t count = 1);
  void keepIndexes(Path& path);
  Operand constant(const VARIANT& value) { return names_.operandOf(value); }
  void takeNotes(const Type& type);

  // Declarations
  void declareParameters();
  void declareVariables(const syntax::Block& block);
  void declareIn(const syntax::Declare& declaration);
  void declareIn(const syntax::DeclareConstants& declaration);
  void declareIn(const syntax::Resize& resize);
  void declare(const syntax::Variable& variable, bool isStatic);
  Operand addVariable(const VARIANT& initial, const Type& type);
  Meaning find(const std::string& name, char suffix, Position at, bool mayBeNew);

  // Expressions
  Value value(const syntax::Expression& expression, const Wish& wish = {});
  Value valueOf(const syntax::Literal& literal, Position at, const Wish& wish);
  Value valueOf(const syntax::Name& name, Position at, const Wish& wish);
  Value valueOf(const syntax::Me& me, Position at, const Wish& wish);
  Value valueOf(const syntax::MemberOf& member, Position at, const Wish& wish);
  Value valueOf(const syntax::Call& call, Position at, const Wish& wish);
  Value valueOf(const syntax::Unary& unary, Position at, const Wish& wish);
  Value valueOf(const syntax::Binary& binary, Position at, const Wish& wish);
  Value valueOf(const syntax::Parentheses& parentheses, Position at, const Wish& wish);
  Value valueOf(const syntax::TypeOfIs& test, Position at, const Wish& wish);
  Value valueOf(const syntax::New& made, Position at, const Wish& wish);
  /// Calculates a value into a place of a given type.
  void into(const syntax::Expression& expression, Operand place, const Type& type,
            Manner manner = Manner::let);
  void convert(const Value& value, Operand place, const Type& type, Manner manner);
  /// The same value as a number of the type, for an operation that is made for it.
  Value as(const Value& value, VARTYPE type);
  Value operation(Operator operation, const Value& left, const Value& right, const Wish& wish);
  Value operation(Operator operation, const Value& operand, const Wish& wish);
  std::pair<Value, Value> operands(const syntax::Binary& binary);
  /// Where nothing changes it, as a variable might be before the value is used.
  Value keptApart(Value value);
  std::uint8_t declared(const Value& left, const Value& right) const;
  bool isQuiet(const syntax::Expression& expression);
  Operand placeFor(const Type& type, const Wish& wish);
  Operand placeForResult(Operator operation, const Type& type, const Wish& wish);
  /// The jump that is made unless the condition holds.
  std::size_t jumpUnless(const syntax::Expression& condition);
  void setClass(std::uint16_t& extra, Operand& place, const Type& type);

  // Variables and their parts
  std::optional<Type> typeOfPath(const syntax::Expression& expression);
  Path pathOf(const syntax::Expression& expression);
  Path elementOf(Path path, const std::vector<syntax::Argument>& arguments, Position at);
  Value read(const Path& path, const Wish& wish);
  /// The value is of the type of the part already. One that comes back from a call changes elements
  /// of arrays alone.
  void write(const Path& path, Operand value, bool isReturned = false);
  void makeNew(Operand place, const Type& type, std::string_view name);
  /// "Left$(s, 1)"
  Value withSuffix(const Value& value, char suffix);
  Operand reach(const Path& path, std::size_t steps, bool forChange);
  std::optional<std::size_t> fieldOf(const Type& type, std::string_view name) const;

  // Calls
  using Arguments = std::vector<syntax::Argument>;
  Value callNamed(const Meaning& meaning, const std::string& name, const Arguments& arguments,
                  Position at, const Wish& wish);
  Value callProcedure(const Procedure& procedure, const Arguments& arguments, Position at,
                      const syntax::Expression* put, Manner manner);
  Value callMember(const Value& object, const std::string& name, const Arguments& arguments,
                   Position at, const Wish& wish, com::Use use = com::Use::get,
                   const syntax::Expression* put = nullptr);
  Value memberValue(const syntax::MemberOf& member, const Arguments& arguments, Position at,
                    const Wish& wish);
  Value callInModule(const Meaning& meaning, const syntax::MemberOf& member,
                     const Arguments& arguments, Position at, const Wish& wish);
  void argumentInto(const syntax::Expression& expression, Operand place,
                    const Procedure::Parameter& parameter, bool isLed);
  /// A part of a variable that is passed as a copy, which comes back behind the call.
  struct Returning {
    Path path;
    Operand copy;
  };
  enum class GivesBack { no, maybe, yes };
  Site::Argument memberArgument(const syntax::Argument& argument, GivesBack givesBack,
                                std::vector<Returning>& returning);
  Value index(const Value& value, const Arguments& arguments, Position at);
  Value withSubject(Position at);
  const Module* moduleNamed(const syntax::Expression& expression);
  Type typeOfMember(const Value& object, const std::string& name, bool hasArguments, Position at,
                    com::Use use);
  /// A function of an object that macros can't name.
  Value builtIn(const std::string& function, const Arguments& arguments, Position at,
                std::string_view library = "(statements)");
  std::optional<std::int32_t> sizeOfVariable(const Arguments& arguments);
  Arguments withComparison(const std::string& function, Arguments arguments, Position at) const;
  bool isOnlyPlace(const syntax::Expression& expression);
  bool isProject(const syntax::Expression& expression);
  Value callOutside(const Procedure& procedure, const Arguments& arguments, Position at);
  Value placeNumber(const syntax::Argument& argument);
  bool callsItself(const syntax::Expression& called) const;

  // Statements
  void block(const syntax::Block& block);
  void statement(const syntax::Statement& statement);
  void run(const syntax::Assign& assign, Position at);
  void run(const syntax::Evaluate& evaluate, Position at);
  void run(const syntax::Declare& declare, Position at);
  void run(const syntax::DeclareConstants& declare, Position at);
  void run(const syntax::Resize& resize, Position at);
  void run(const syntax::EraseArrays& erase, Position at);
  void run(const syntax::If& branches, Position at);
  void run(const syntax::Select& select, Position at);
  void run(const syntax::For& loop, Position at);
  void run(const syntax::ForEach& loop, Position at);
  void run(const syntax::Loop& loop, Position at);
  void run(const syntax::With& with, Position at);
  void run(const syntax::Label& label, Position at);
  void run(const syntax::Jump& jump, Position at);
  void run(const syntax::JumpByNumber& jump, Position at);
  void run(const syntax::Return& back, Position at);
  void run(const syntax::Exit& exit, Position at);
  void run(const syntax::End& end, Position at);
  void run(const syntax::StopHere& stop, Position at);
  void run(const syntax::OnError& onError, Position at);
  void run(const syntax::Resume& resume, Position at);
  void run(const syntax::RaiseEvent& event, Position at);
  void run(const syntax::Built& built, Position at);

  bool appends(const syntax::Assign& assign);
  void meetVariable(const syntax::Expression& expression);
  void assignTo(const syntax::Expression& target, const syntax::Expression& value, bool isObject,
                Position at);
  void assignMember(const syntax::Expression& target, const Arguments& arguments,
                    const syntax::Expression& value, bool isObject, Position at);
  void changeLetters(const syntax::Call& call, const syntax::Expression& value, Position at);
  void jumpTo(Op op, const std::string& label, Position at);
  void leaveLoop(Loop& loop);

  Program& program_;
  Names& names_;
  const Module& module_;
  Procedure& procedure_;

  std::unordered_map<std::string, Meaning> locals_;
  const std::vector<syntax::Variable>& implicit_;
  std::vector<syntax::Variable> undeclared_;
  Operand next_ = 0;
  /// Places for values that blocks keep.
  std::size_t mostKept_, estimated_ = 0;
  Operand firstKept_ = 0, nextKept_ = 0;
  std::vector<Loop> loops_;
  std::vector<With> withs_;
  std::unordered_map<std::string, std::size_t> labels_;
  struct Wanted {
    std::size_t jump;
    std::string label;
    Position at;
    int inTable = -1;
  };
  std::vector<Wanted> wantedLabels_;
  std::vector<std::size_t> exits_;
  int lineNumber_ = 0;
  /// Passing values that may keep an object or a text alive for longer than their statement.
  bool keepsValues_ = false;
};

/// Throws SyntaxError.
void compile(Program& program, Names& names, const Module& module, Procedure& procedure);

}  // namespace macros
