// What the library does for statements and for some functions that need to know more than values,
// and what macros declare of other libraries.
#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "com/SafeArray.h"
#include "macros/ProcedureCompiler.h"
#include "names/texts/macros.h"

namespace macros {

using syntax::Expression;

ProcedureCompiler::Value ProcedureCompiler::builtIn(const std::string& function,
                                                    const Arguments& arguments, Position at,
                                                    std::string_view library) {
  const Meaning object = names_.findOutside(library);
  return callMember({object.where, object.type}, function, arguments, at, {});
}

void ProcedureCompiler::run(const syntax::Built& built, Position at) {
  // What a Variant holds is told in the file, so that any other can take it; what it held before
  // does not matter. Records take each other's bytes.
  struct Special {
    std::string_view usual;
    std::size_t variable;
    VARTYPE type;
    const char* function;
  };
  constexpr Special specials[] = {{"PutValue", 2, VT_VARIANT, "PutVariant"},
                                  {"GetValue", 2, VT_VARIANT, "GetVariant"},
                                  {"InputValue", 1, VT_VARIANT, "InputVariant"},
                                  {"AlignLeft", 0, VT_RECORD, "CopyBytes"}};
  const auto call = [&](const Arguments& arguments) {
    std::string function = built.function;
    for (const Special& special : specials) {
      const bool isMeant = special.usual == built.function && arguments.size() > special.variable &&
                           arguments[special.variable].value;
      const auto type = isMeant ? typeOfPath(*arguments[special.variable].value) : std::nullopt;
      if (type && type->value == special.type && !type->isArray) function = special.function;
    }
    builtIn(function, arguments, at);
  };
  if (!built.isRepeated) return call(built.arguments);
  for (std::size_t i = 1; i < built.arguments.size(); ++i)
    call({built.arguments[0], built.arguments[i]});
}

/// "Option Compare Text" holds for functions too, unless they are told how to compare.
ProcedureCompiler::Arguments ProcedureCompiler::withComparison(const std::string& function,
                                                               Arguments arguments,
                                                               Position at) const {
  constexpr std::pair<std::string_view, std::size_t> functions[] = {
      {"InStr", 3}, {"InStrRev", 3}, {"StrComp", 2}, {"Replace", 5}, {"Split", 3}, {"Filter", 3}};
  const auto one = std::make_shared<const Expression>(
      Expression{at, 1, syntax::Literal{VARIANT(std::int32_t(1))}});
  for (const auto& [name, place] : functions) {
    if (!com::sameName(name, function) || arguments.size() > place) continue;
    const auto tells = [](const auto& each) { return com::sameName(each.name, "Compare"); };
    if (std::ranges::any_of(arguments, tells)) return arguments;
    const bool isByPlace = name == "InStr";
    if (isByPlace && arguments.size() == 2) arguments.insert(arguments.begin(), {"", one});
    arguments.push_back({isByPlace ? "" : "Compare", one});
    return arguments;
  }
  return arguments;
}

/// Of a number that is declared with its type, Len tells how many bytes it takes.
std::optional<std::int32_t> ProcedureCompiler::sizeOfVariable(const Arguments& arguments) {
  if (arguments.size() != 1 || !arguments[0].value) return std::nullopt;
  const auto type = typeOfPath(*arguments[0].value);
  if (!type || !type->isPlain()) return std::nullopt;
  return type->value == VT_BOOL ? 2 : std::int32_t(com::packedSize(type->value));
}

/// Of a Declare. A few of them have their like here; the others fail when they are called, so that
/// a macro can go another way.
ProcedureCompiler::Value ProcedureCompiler::callOutside(const Procedure& procedure,
                                                        const Arguments& arguments, Position at) {
  constexpr std::string_view known[] = {"Sleep", "GetTickCount", "timeGetTime", "GetAsyncKeyState",
                                        "GetKeyState"};
  const std::string& entry = procedure.source->entry;
  const auto isMeant = [&](std::string_view each) { return com::sameName(each, entry); };
  if (std::ranges::any_of(known, isMeant)) return builtIn(entry, arguments, at, "(system)");
  constexpr Operand fileNotFound = 53;
  const std::string text = filled(loadString(texts::basicSyntaxOutsideLibrary), {procedure.name});
  emit(Op::fail, 0, constant(VARIANT(text)), fileNotFound);
  Type type = procedure.type;
  if (type.value == VT_EMPTY) type = {};
  return {passing(type), type, true};
}

/// VarPtr: a number that stays the same as long as the variable lives.
ProcedureCompiler::Value ProcedureCompiler::placeNumber(const syntax::Argument& argument) {
  const Path path = pathOf(*argument.value);
  // The elements of an array have no places of their own.
  const bool isElement = !path.steps.empty() && !path.steps.back().isField;
  const Operand place = passingAny(), number = passing({.value = VT_I4});
  emit(Op::refer, place, reach(path, path.steps.size() - isElement, true), 0, VT_VARIANT);
  emit(Op::numberOfPlace, number, place, isElement ? path.steps.back().place : nowhere);
  return {number, {.value = VT_I4}, true};
}

}  // namespace macros
