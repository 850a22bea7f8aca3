#include "macros/Reference.h"

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "macros/library/Library.h"
#include "names/texts/macros.h"

namespace macros {
namespace {

std::string typeOf(const com::TypeInfo& type) {
  if (type.type == VT_EMPTY) return {};
  if (type.constants) return " As " + std::string(type.constants->name);
  if (type.objects) return " As " + std::string(type.objects().name());
  if (type.type & VT_ARRAY) return " As Variant";
  return " As " + library::plainNameOf(type.type);
}

std::string presetOf(const VARIANT& preset, const com::TypeInfo& type) {
  if (type.constants) return type.constants->format(preset.toInteger());
  if (preset.isObject()) return "Nothing";
  return preset.type() == VT_BSTR ? '"' + preset.toText() + '"' : preset.toText();
}

std::string linkTo(const std::string& heading) {
  return "[" + heading + "](<#" + heading + ">)";
}

/// By name, as people look for them.
std::vector<std::reference_wrapper<const com::Member>> sorted(
    const std::vector<com::Member>& members) {
  std::vector<std::reference_wrapper<const com::Member>> all(members.begin(), members.end());
  std::ranges::sort(all, {}, [](const com::Member& each) { return toLower(each.name); });
  return all;
}

}  // namespace

std::string signatureOf(const com::Member& member) {
  std::string text(member.name);
  std::string list;
  const auto types = (member.get ? member.get : member.put).signature->parameters;
  for (std::size_t i = 0; i < member.parameters.size(); ++i) {
    const com::Parameter& parameter = member.parameters[i];
    const bool hasPreset = !parameter.preset.isMissing();
    const bool isOptional = hasPreset || (types[i]->canBeMissing && !types[i]->givesBack);
    list += list.empty() ? "" : ", ";
    if (isOptional) list += '[';
    list += std::string(parameter.name) + (types[i]->takesRest ? "..." : typeOf(*types[i]));
    if (hasPreset) list += " = " + presetOf(parameter.preset, *types[i]);
    if (isOptional) list += ']';
  }
  if (member.isMethod || !list.empty()) text += '(' + list + ')';
  return text + typeOf(member.type());
}

std::string referenceOf(const Surroundings& surroundings) {
  std::vector<const com::Class*> types = surroundings.classes();
  std::erase_if(types, [](const com::Class* type) { return type->members().empty(); });
  const std::string constants = loadString(texts::macrosReferenceConstants);
  std::string page = "# " + loadString(texts::macrosReference) + "\n\n" +
                     loadString(texts::macrosReferenceIntro) + "\n\n";
  for (const com::Class* const type : types) page += linkTo(std::string(type->name())) + ", ";
  page += linkTo(constants) + "\n";
  for (const com::Class* const type : types) {
    const std::string name(type->name());
    page += "\n## " + name + "\n\n";
    if (const std::string about = loadString("macro-object." + name); !about.empty())
      page += about + "\n\n";
    for (const com::Member& member : sorted(type->members())) {
      if (member.name.starts_with('_')) continue;
      page += "- `" + signatureOf(member) + "`";
      if (!member.isMethod && !member.put) page += " " + loadString(texts::macrosReferenceRead);
      // Members of the same name mean the same wherever no class says otherwise.
      std::string about = loadString("macro-member." + name + "." + std::string(member.name));
      if (about.empty()) about = loadString("macro-member." + std::string(member.name));
      if (!about.empty()) page += ": " + about;
      page += '\n';
    }
  }
  page += "\n## " + constants + "\n\n";
  for (const com::Enumeration* const names : surroundings.enumerations()) {
    page += "- **" + std::string(names->name) + "**:";
    for (const auto& constant : names->constants)
      page += " `" + std::string(constant.name) + "` = " + std::to_string(constant.value) + ";";
    page.back() = '\n';
  }
  return page;
}

}  // namespace macros
