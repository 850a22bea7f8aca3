/*
 * Turns the text of a module into its syntax tree. parse() sends the tokens through
 * activeTokens(), Attributes::without() and joinWords(), then ModuleParser reads one declaration
 * after another into a single Module. The "Attribute" lines are collected before any parsing, so a
 * procedure or variable can be told about them as soon as its name is known, wherever the lines
 * stand. The parser holds only a reference to them, so they have to outlive it.
 */
#include "macros/Parser.h"

#include <map>

#include "base/Text.h"
#include "macros/Conditions.h"
#include "macros/StatementParser.h"

namespace macros {

using namespace syntax;

namespace {

/// Lines that exported modules begin with, and what "Attribute" lines tell about procedures.
struct Attributes {
  /// The class has an object that is called like itself.
  bool isPredeclared = false;
  // The name of a procedure or variable, then that of the attribute, then its value. Both names
  // are in lower case, so lookups have to lower theirs too.
  std::map<std::string, std::map<std::string, VARIANT>> ofNames;

  /// Takes those lines out.
  std::vector<Token> without(std::vector<Token> tokens) {
    std::vector<Token> kept;
    // Gives the index of the token that ends the line, or of the last token when no line end
    // follows.
    const auto endOf = [&](std::size_t at) {
      while (at + 1 < tokens.size() && tokens[at].kind != Token::Kind::lineEnd) ++at;
      return at;
    };
    for (std::size_t at = 0; at < tokens.size();) {
      const std::size_t end = endOf(at);
      // Looks within the line only. A place at or behind its end doesn't match, so short lines
      // need no test of their own.
      const auto is = [&](std::size_t place, std::string_view word) {
        return at + place < end && tokens[at + place].is(word);
      };
      // Counts only while nothing has been kept yet. Everything up to the word END and the rest of
      // its line goes; without an END the whole text goes, and only the last token is put back
      // below.
      if (kept.empty() && is(0, "VERSION")) {
        while (at + 1 < tokens.size() && !tokens[at].is("END")) ++at;
        at = endOf(at) + 1;
        continue;
      }
      if (is(0, "Attribute")) {
        // In "Attribute VB_PredeclaredId = True" the value is at place 3, as there is no dot. A
        // True from an earlier line stays.
        isPredeclared |= is(1, "VB_PredeclaredId") && is(3, "True");
        // In "Attribute Area.VB_UserMemId = 0" the places are Area 1, the dot 2, VB_UserMemId 3,
        // the sign 4 and the value 5.
        if (is(2, ".") && is(4, "=")) {
          std::size_t value = at + 5;
          // A minus is dropped, so -4 is stored as 4. tell() compares with the number without its
          // sign.
          if (value < end && tokens[value].is("-")) ++value;
          ofNames[toLower(tokens[at + 1].name())][toLower(tokens[at + 3].text)] =
              tokens[value].value;
        }
        // The line end goes together with its line, so no empty line is left behind.
        at = end;
        if (at + 1 < tokens.size())
          ++at;
        else
          break;
        continue;
      } else {
        kept.insert(kept.end(), tokens.begin() + std::ptrdiff_t(at),
                    tokens.begin() + std::ptrdiff_t(end) + 1);
      }
      at = end + 1;
    }
    // A header or attribute on the last line takes the last token with it. The parser needs that
    // token to find the end of the text. The list given must not be empty.
    if (kept.empty() || kept.back().kind != Token::Kind::end) kept.push_back(tokens.back());
    return kept;
  }

  void tell(Procedure& procedure) const {
    // The name alone is the key, so Get, Let and Set of one property are all told the same.
    const auto found = ofNames.find(toLower(procedure.name));
    if (found == ofNames.end()) return;
    const auto& [name, attributes] = *found;
    if (const auto text = attributes.find("vb_description"); text != attributes.end()) {
      procedure.description = text->second.toText();
    }
    if (const auto id = attributes.find("vb_usermemid"); id != attributes.end()) {
      procedure.isDefault = id->second.toInteger() == 0;
      procedure.isEnumerator = id->second.toInteger() == 4;  // written -4
    }
  }
  void tell(Variable& variable) const {
    const auto found = ofNames.find(toLower(variable.name));
    if (found == ofNames.end()) return;
    const auto id = found->second.find("vb_varusermemid");
    variable.isDefault = id != found->second.end() && id->second.toInteger() == 0;
  }
};

/// "Go To" and "Go Sub" are one word each.
void joinWords(std::vector<Token>& tokens) {
  // The size is read anew each time because erase() shortens the list. "Go" before any other word
  // stays untouched.
  for (std::size_t i = 0; i + 1 < tokens.size(); ++i) {
    const bool isJump = tokens[i + 1].is("To"), isCall = tokens[i + 1].is("Sub");
    if (!tokens[i].is("Go") || (!isJump && !isCall)) continue;
    // The first token takes the joined word and keeps its position.
    tokens[i].text = isJump ? "GoTo" : "GoSub";
    tokens.erase(tokens.begin() + std::ptrdiff_t(i) + 1);
  }
}

// Reads what stands at the level of a module and leaves statements, expressions and variables to
// StatementParser. It serves for one text, as module() moves the result out.
class ModuleParser : public StatementParser {
 public:
  ModuleParser(std::vector<Token> tokens, const Attributes& attributes, bool isScript)
      : StatementParser(std::move(tokens)), attributes_(attributes), isScript_(isScript) {}

  Module module() {
    // Line ends are passed before the end of the text is tested, so empty lines at the bottom
    // don't start another declaration.
    for (passLineEnds(); !isAtTextEnd(); passLineEnds()) {
      declaration();
      expectEnd();
    }
    return std::move(module_);
  }

 private:
  void declaration() {
    if (takeIf("Option")) return option();
    if (const std::string_view type = typeOfLetters(); !type.empty()) return typesOfLetters(type);
    if (takeIf("Implements")) {
      // Only the last part of a dotted name is stored: "Implements Shapes.Circle" gives Circle.
      std::string name(takeName().name());
      while (takeIf(".")) name = take().name();
      module_.implemented.push_back(std::move(name));
      return;
    }
    bool isPublic = false, isPrivate = false, isStatic = false;
    const Position at = now().at;
    // The words may come in any order. Public, Global and Friend all count as public.
    while (true) {
      if (takeIf("Public") || takeIf("Global") || takeIf("Friend"))
        isPublic = true;
      else if (takeIf("Private"))
        isPrivate = true;
      else if (now().is("Static"))
        isStatic = take().is("Static");
      else
        break;
    }
    const bool isMarked = isPublic || isPrivate || isStatic;
    if (takeIf("Declare")) {
      takeIf("PtrSafe");
      // Procedures, types and enumerations are public unless marked Private. Constants and
      // variables are public only when marked so.
      return procedure(!isPrivate, false, true);
    }
    if (now().is("Sub") || now().is("Function") ||
        (now().is("Property") && (now(1).is("Get") || now(1).is("Let") || now(1).is("Set")))) {
      return procedure(!isPrivate, isStatic, false);
    }
    if (takeIf("Type")) return record(!isPrivate);
    if (takeIf("Enum")) return enumeration(!isPrivate);
    if (takeIf("Event")) return event();
    if (takeIf("Const")) {
      for (Constant& constant : constants()) {
        constant.isPublic = isPublic;
        module_.constants.push_back(std::move(constant));
      }
      return;
    }
    // A mark is enough to declare a variable: "Private count As Long" has no Dim.
    const bool isVariable = takeIf("Dim") || isMarked;
    if (isVariable) {
      for (Variable& variable : variables()) {
        variable.isPublic = isPublic;
        attributes_.tell(variable);
        module_.variables.push_back(std::move(variable));
      }
      return;
    }
    if (!isScript_) refuse(at, "outside");
    statement(module_.body);
    // A statement may stand behind its label or number.
    const bool isLabel = std::holds_alternative<Label>(module_.body.back().is);
    // Calls declaration() and not statement(), as "again: Dim n" is allowed too. Without this,
    // module() would refuse whatever follows the label on its line.
    if (isLabel && !isAtTextEnd() && now().kind != Token::Kind::lineEnd) declaration();
  }

  void option() {
    if (takeIf("Explicit")) {
      module_.isExplicit = true;
    } else if (takeIf("Base")) {
      const Token& lowest = take();
      if (lowest.text != "0" && lowest.text != "1") refuse(lowest.at, "unexpected", lowest.text);
      module_.lowest = lowest.text == "1";
    } else if (takeIf("Compare")) {
      // Any other word, such as Binary, is taken as well and gives false.
      module_.comparesText = take().is("Text");
    } else {
      // Other projects see none of it anyway.
      expect("Private");
      expect("Module");
    }
  }

  /// "DefInt" and its like, which are names everywhere else.
  std::string_view typeOfLetters() const {
    constexpr std::pair<std::string_view, std::string_view> words[] = {
        {"DefBool", "Boolean"}, {"DefByte", "Byte"},       {"DefInt", "Integer"},
        {"DefLng", "Long"},     {"DefLngLng", "LongLong"}, {"DefLngPtr", "Long"},
        {"DefCur", "Currency"}, {"DefSng", "Single"},      {"DefDbl", "Double"},
        {"DefDate", "Date"},    {"DefStr", "String"},      {"DefObj", "Object"},
        {"DefVar", "Variant"},
    };
    for (const auto& [word, type] : words) {
      // "DefInt A-Z" has a word behind it and is a declaration; "DefInt = 3" has none and goes on
      // as a statement. The result points to a literal, so it outlives the table.
      if (now().is(word) && now(1).kind == Token::Kind::word) return type;
    }
    return {};
  }
  /// "A-Z, m"
  void typesOfLetters(std::string_view type) {
    const auto letter = [this] {
      const Token& token = take();
      // Setting the bit 0x20 makes a capital small: M is 0x4D, becomes 0x6D and gives place 12.
      // Longer words give -1 and are refused.
      const int place = token.text.size() == 1 ? (token.text[0] | 0x20) - 'a' : -1;
      if (place < 0 || place >= 26) refuse(token.at, "unexpected", token.text);
      return std::size_t(place);
    };
    // Drops the "DefInt" that typeOfLetters() only looked at.
    take();
    do {
      const std::size_t first = letter();
      const std::size_t last = takeIf("-") ? letter() : first;
      // Both ends are included. A range that runs backwards, such as Z-A, sets nothing, and a
      // later declaration replaces an earlier one.
      for (std::size_t i = first; i <= last; ++i) module_.typesOfLetters[i] = type;
    } while (takeIf(","));
  }

  std::vector<Parameter> parameters() {
    std::vector<Parameter> list;
    if (!takeIf("(")) return list;
    while (!takeIf(")")) {
      Parameter& parameter = list.emplace_back();
      parameter.isOptional = takeIf("Optional");
      parameter.isByValue = takeIf("ByVal");
      // Being passed by reference is the rule without any word, so this one is only skipped.
      if (!parameter.isByValue) takeIf("ByRef");
      parameter.takesRest = takeIf("ParamArray");
      parameter.variable = variable();
      if (takeIf("=")) parameter.preset = expression();
      // The closing parenthesis is only looked at here; the condition of the loop takes it.
      if (!takeIf(",") && !now().is(")")) refuse(now().at, "expected", ")");
    }
    return list;
  }

  void procedure(bool isPublic, bool isStatic, bool isOutside) {
    Procedure procedure{.isPublic = isPublic, .isStatic = isStatic, .isOutside = isOutside};
    procedure.at = now().at;
    // Kept as a copy for the closing line: "Function" has to end with "End Function".
    const std::string word(take().text);
    if (toLower(word) == "function") procedure.kind = ProcedureKind::function;
    if (toLower(word) == "property") {
      const Token& which = take();
      procedure.kind = which.is("Get")   ? ProcedureKind::get
                       : which.is("Let") ? ProcedureKind::let
                                         : ProcedureKind::set;
    }
    const Token& name = takeName();
    procedure.name = name.name();
    procedure.suffix = name.suffix;
    if (isOutside) {
      // The name to call by outside is that of the procedure unless an Alias gives another. The
      // library behind Lib is read but not stored.
      procedure.entry = procedure.name;
      expect("Lib");
      take();
      if (takeIf("Alias")) procedure.entry = take().value.toText();
    }
    procedure.parameters = parameters();
    // The last one of a setter is the value.
    const bool isSetter =
        procedure.kind == ProcedureKind::let || procedure.kind == ProcedureKind::set;
    if (isSetter && procedure.parameters.empty()) refuse(name.at, "too-many", name.name());
    procedure.type = typeName();
    // In "Function Sizes() As Long()" the first parentheses went to parameters(), so these ones
    // mean that the result is an array.
    if (takeIf("(")) {
      expect(")");
      procedure.isArray = true;
    }
    if (takeIf("Static")) procedure.isStatic = true;
    attributes_.tell(procedure);
    expectEnd();
    if (!isOutside) {
      const std::string end = "End " + word;
      // The block stops in front of its closing line, so now() is that line. The compiler gives
      // its position to the instruction that leaves the procedure.
      procedure.block = block({end});
      procedure.end = now().at;
      expectEndOf(word);
    }
    module_.procedures.push_back(std::move(procedure));
  }

  void record(bool isPublic) {
    const Token& name = takeName();
    Record record{std::string(name.name()), name.at, {}, isPublic};
    for (passLineEnds(); !isAtEndOf("Type"); passLineEnds()) {
      // Without this test, field() would try to read a field from the end of the text.
      if (isAtTextEnd()) refuse(now().at, "expected", "End Type");
      record.fields.push_back(field());
      expectEnd();
    }
    expectEndOf("Type");
    module_.records.push_back(std::move(record));
  }
  /// Fields may be called like keywords.
  Variable field() {
    if (now().kind == Token::Kind::word && isReserved(now().text)) {
      const Token& name = take();
      Variable field{.name = std::string(name.name()), .at = name.at};
      // Only a type is read behind such a name, so no suffix and no array bounds are stored.
      field.type = typeName();
      return field;
    }
    return variable();
  }

  void enumeration(bool isPublic) {
    Enumeration enumeration{std::string(takeName().name()), {}, isPublic};
    for (passLineEnds(); !isAtEndOf("Enum"); passLineEnds()) {
      const Token& name = takeName();
      // The value stays null when none is written; no number is worked out for it here.
      auto& member = enumeration.members.emplace_back(
          Enumeration::Member{std::string(name.name()), name.at, nullptr});
      if (takeIf("=")) member.value = expression();
      expectEnd();
    }
    expectEndOf("Enum");
    module_.enumerations.push_back(std::move(enumeration));
  }

  void event() {
    const Token& name = takeName();
    module_.events.push_back({std::string(name.name()), name.at, parameters()});
  }

  const Attributes& attributes_;
  const bool isScript_;
  Module module_;
};

}  // namespace

Module parse(std::string_view text, bool isScript) {
  Attributes attributes;
  // Fills `attributes` as well, so it has to run before the parser reads its first declaration.
  std::vector<Token> tokens = attributes.without(activeTokens(tokensOf(text)));
  joinWords(tokens);
  Module module = ModuleParser(std::move(tokens), attributes, isScript).module();
  module.isPredeclared = attributes.isPredeclared;
  return module;
}

}  // namespace macros
