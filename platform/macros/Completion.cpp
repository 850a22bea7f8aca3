#include "macros/Completion.h"

#include <algorithm>

#include "base/Text.h"
#include "macros/Lexer.h"

namespace macros {
namespace {

class Reader {
 public:
  Reader(const Surroundings& surroundings, std::string_view text)
      : surroundings_(surroundings), text_(text), tokens_(tokensOf(text)) {
    std::erase_if(tokens_, [](const Token& token) { return token.kind == Token::Kind::comment; });
    tokens_.pop_back();
  }

  Completions complete() {
    Completions found;
    std::size_t end = tokens_.size();
    if (end > 0 && tokens_[end - 1].kind == Token::Kind::word && endsText(tokens_[end - 1]))
      found.typed = tokens_[--end].text;
    const auto add = [&](std::string_view name) {
      if (!name.starts_with('_') && startsWithIgnoringCase(name, found.typed))
        found.words.emplace_back(name);
    };
    found.isBehindDot = end > 0 && tokens_[end - 1].is(".");
    if (found.isBehindDot) {
      if (const com::Class* const type = typeBefore(end - 1)) {
        found.owner = type->name();
        for (const com::Member& member : type->members()) add(member.name);
      }
    } else {
      for (const std::string& name : surroundings_.names()) add(name);
    }
    std::ranges::sort(found.words, {}, [](const std::string& word) { return toLower(word); });
    found.words.erase(std::ranges::unique(found.words).begin(), found.words.end());
    return found;
  }

 private:
  bool endsText(const Token& token) const {
    return token.text.data() + token.text.size() == text_.data() + text_.size();
  }

  /// The class of what stands before a dot. Null when nothing tells it.
  const com::Class* typeBefore(std::size_t dot) const {
    std::size_t at = dot;
    const bool hasArguments = at > 0 && tokens_[at - 1].is(")");
    if (hasArguments) {
      int open = 0;
      do {
        --at;
        open += tokens_[at].is(")") ? 1 : tokens_[at].is("(") ? -1 : 0;
      } while (at > 0 && open > 0);
    }
    if (at == 0 || tokens_[at - 1].kind != Token::Kind::word || isReserved(tokens_[at - 1].text))
      return typeOfWith(dot);
    const std::string name(tokens_[--at].name());
    if (at == 0 || !tokens_[at - 1].is(".")) return typeOfName(name, hasArguments);
    const com::Class* const owner = typeBefore(at - 1);
    const com::Member* const member = owner ? owner->find(name) : nullptr;
    return member ? typeOf(*member, hasArguments) : nullptr;
  }

  const com::Class* typeOfName(const std::string& name, bool hasArguments) const {
    for (std::size_t i = tokens_.size(); i-- > 2;) {
      const bool isNew = tokens_[i - 1].is("New");
      const std::size_t as = i - 1 - isNew;
      if (as > 0 && tokens_[as].is("As") && com::sameName(tokens_[as - 1].name(), name))
        return surroundings_.classNamed(tokens_[i].name());
    }
    const Surroundings::Found found = surroundings_.find(name);
    if (!found.object) return nullptr;
    return found.member ? typeOf(*found.member, hasArguments) : &found.object->GetTypeInfo();
  }

  /// "Pages(1)" is an item of what Pages gives.
  static const com::Class* typeOf(const com::Member& member, bool hasArguments) {
    const com::TypeInfo& type = member.type();
    const com::Class* const result = type.objects ? &type.objects() : nullptr;
    const bool isItem = hasArguments && !member.isMethod && member.parameters.empty();
    if (!isItem || !result) return result;
    const com::Member* const item = result->find("");
    return item ? typeOf(*item, false) : nullptr;
  }

  /// Of the object that the innermost With names around a place.
  const com::Class* typeOfWith(std::size_t place) const {
    int closed = 0;
    for (std::size_t i = place; i-- > 0;) {
      if (!tokens_[i].is("With")) continue;
      if (i > 0 && tokens_[i - 1].is("End")) {
        ++closed;
      } else if (closed-- == 0) {
        std::size_t end = i + 1;
        while (end < place && tokens_[end].kind != Token::Kind::lineEnd) ++end;
        return end > i + 1 && end < place ? typeBefore(end) : nullptr;
      }
    }
    return nullptr;
  }

  const Surroundings& surroundings_;
  std::string_view text_;
  std::vector<Token> tokens_;
};

}  // namespace

Completions completionsAt(const Surroundings& surroundings, std::string_view text) {
  return Reader(surroundings, text).complete();
}

}  // namespace macros
