#include "macros/Merging.h"

#include <algorithm>

#include "base/Text.h"
#include "com/Dispatch.h"
#include "macros/Lexer.h"

namespace macros {
namespace {

/// Who changes a text together with others, one named part after the other.
template <class Part, class Join>
std::vector<Part> mergedParts(const std::vector<Part>& seen, const std::vector<Part>& mine,
                              const std::vector<Part>& theirs, Join join) {
  const auto find = [](const std::vector<Part>& parts, const Part& wanted) -> const Part* {
    const auto found = std::ranges::find_if(
        parts, [&](const Part& each) { return com::sameName(each.name, wanted.name); });
    return found == parts.end() ? nullptr : &*found;
  };
  const auto isSame = [](const Part* a, const Part* b) {
    return a && b && a->name == b->name && a->text == b->text;
  };
  if (std::ranges::equal(seen, theirs, [&](auto& a, auto& b) { return isSame(&a, &b); }))
    return mine;
  std::vector<Part> all;
  for (const Part& their : theirs) {
    const Part* const before = find(seen, their);
    const Part* const own = find(mine, their);
    if (own)
      all.push_back(isSame(own, before) ? their : join(before, *own, their));
    else if (!isSame(&their, before))
      all.push_back(their);
  }
  for (const Part& own : mine) {
    if (!find(theirs, own) && !isSame(&own, find(seen, own))) all.push_back(own);
  }
  return all;
}

/// Each with its end.
std::vector<std::string_view> wholeLines(std::string_view text) {
  std::vector<std::string_view> lines;
  while (!text.empty()) {
    const std::size_t length = std::min(text.find('\n'), text.size() - 1) + 1;
    lines.push_back(text.substr(0, length));
    text.remove_prefix(length);
  }
  return lines;
}

std::string linesOnlyIn(std::string_view text, std::string_view before, std::string_view other) {
  const auto there = wholeLines(before), elsewhere = wholeLines(other);
  std::string only(other.empty() || other.ends_with('\n') ? "" : "\n");
  const std::size_t none = only.size();
  for (const std::string_view line : wholeLines(text)) {
    if (std::ranges::count(there, line) == 0 && std::ranges::count(elsewhere, line) == 0)
      only += line;
  }
  return only.size() == none ? std::string() : only;
}

std::string mergedText(std::string_view seen, std::string_view mine, std::string_view theirs) {
  const auto takeMine = [](const ProcedureText* before, ProcedureText own,
                           const ProcedureText& their) {
    // Their procedures need what they have declared above all of them.
    if (own.name.empty()) own.text += linesOnlyIn(their.text, before ? before->text : "", own.text);
    return own;
  };
  std::string text;
  for (const ProcedureText& each :
       mergedParts(proceduresOf(seen), proceduresOf(mine), proceduresOf(theirs), takeMine)) {
    if (!text.empty() && !text.ends_with('\n')) text += '\n';
    text += each.text;
  }
  return text;
}

/// Where the line begins in which `at` lies.
std::size_t lineStart(std::string_view text, std::size_t at) {
  const std::size_t end = at == 0 ? text.npos : text.rfind('\n', at - 1);
  return end == text.npos ? 0 : end + 1;
}

}  // namespace

std::vector<ProcedureText> proceduresOf(std::string_view text) {
  std::vector<ProcedureText> all{{}};
  std::size_t from = 0;
  const auto end = [&](std::size_t to) {
    all.back().text = text.substr(from, to - from);
    from = to;
  };
  std::vector<Token> statement;
  for (const Token& token : tokensOf(text)) {
    if (token.kind == Token::Kind::comment) continue;
    if (token.kind != Token::Kind::lineEnd && token.kind != Token::Kind::end) {
      statement.push_back(token);
      continue;
    }
    const auto is = [&](std::size_t i, std::initializer_list<const char*> words) {
      return i < statement.size() &&
             std::ranges::any_of(words, [&](const char* word) { return statement[i].is(word); });
    };
    std::size_t at = 0;
    while (is(at, {"Public", "Private", "Friend", "Static"})) ++at;
    const bool isProperty = is(at, {"Property"});
    const std::size_t name = at + (isProperty ? 2 : 1);
    if ((isProperty || is(at, {"Sub", "Function"})) && name < statement.size()) {
      std::size_t begin = lineStart(text, std::size_t(statement.front().text.data() - text.data()));
      while (begin > from) {
        const std::size_t above = lineStart(text, begin - 1);
        if (!trimmed(text.substr(above, begin - above)).starts_with('\'')) break;
        begin = above;
      }
      end(std::max(begin, from));
      // Both sides of a property have the same name, and so may two that somebody is writing.
      std::string called(statement[name].name());
      while (std::ranges::any_of(
          all, [&](const ProcedureText& each) { return com::sameName(each.name, called); }))
        called += '\'';
      all.push_back({std::move(called), {}});
    }
    statement.clear();
  }
  end(text.size());
  return all;
}

std::vector<StoredModule> merged(const std::vector<StoredModule>& seen,
                                 const std::vector<StoredModule>& mine,
                                 const std::vector<StoredModule>& theirs) {
  return mergedParts(seen, mine, theirs,
                     [](const StoredModule* before, StoredModule own, const StoredModule& their) {
                       own.text = mergedText(before ? before->text : "", own.text, their.text);
                       return own;
                     });
}

}  // namespace macros
