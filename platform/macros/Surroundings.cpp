/*
 * Keeps tables of what macros can reach by name, and answers lookups in them without regard to the
 * case of ASCII letters. Adding an object or a class also walks through its type description and
 * enters the classes and enumerations mentioned there. An entry that exists is not replaced, so
 * the order of adding decides which of two equal names counts. Classes and enumerations are held
 * as bare pointers and must outlive this object.
 */
#include "macros/Surroundings.h"

#include <algorithm>

#include "com/Record.h"

namespace macros {

// Only A to Z are folded: 'D' is 68 and becomes 100, which is 'd', so "Debug" and "DEBUG" are one
// key. Other bytes are compared as they are.
bool Surroundings::Less::operator()(std::string_view a, std::string_view b) const {
  const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
  return std::ranges::lexicographical_compare(a, b, {}, lower, lower);
}

namespace {

// Null when the name is missing. Otherwise it points into the map, where an entry stays in place
// while others are added.
auto* valueIn(const auto& names, std::string_view name) {
  const auto found = names.find(name);
  return found == names.end() ? nullptr : &found->second;
}

}  // namespace

void Surroundings::addGlobal(ComPtr<IDispatch> object) {
  // This has to come before the move below, which leaves `object` empty.
  learn(object->GetTypeInfo());
  globals_.push_back(std::move(object));
}

void Surroundings::addObject(std::string_view name, ComPtr<IDispatch> object) {
  learn(object->GetTypeInfo());
  objects_.emplace(name, std::move(object));
}

void Surroundings::addConstants(const com::Enumeration& constants) {
  // An enumeration whose name is taken adds none of its constants. This also ends the work early
  // when several members mention the same one.
  if (!enumerations_.emplace(constants.name, &constants).second) return;
  for (const auto& constant : constants.constants)
    constants_.emplace(constant.name, constant.value);
}

void Surroundings::addConstant(std::string_view name, VARIANT value) {
  constants_.emplace(name, std::move(value));
}

void Surroundings::addRecord(std::shared_ptr<const com::RecordType> record) {
  records_.emplace(record->name, record);
}

void Surroundings::addClass(const com::Class& type, std::function<ComPtr<IDispatch>()> make) {
  learn(type);
  // Without `make` the class is still found by classNamed, but canMake denies it.
  if (make) makers_.emplace(type.name(), std::move(make));
}

/// All classes that can be reached from it.
void Surroundings::learn(const com::Class& type) {
  // The class is entered before its members are walked, which ends the recursion where classes
  // mention each other. If a member of A gives a B and a member of B gives an A, the second visit
  // to A returns here.
  if (!classes_.emplace(type.name(), &type).second) return;
  for (const com::Member& member : type.members()) {
    for (const com::Function* function : {&member.get, &member.put}) {
      if (!*function) continue;
      learn(*function->signature->result);
      for (const com::TypeInfo* parameter : function->signature->parameters) learn(*parameter);
    }
  }
}

void Surroundings::learn(const com::TypeInfo& type) {
  if (type.constants) addConstants(*type.constants);
  if (type.objects) learn(type.objects());
}

Surroundings::Found Surroundings::find(std::string_view name) const {
  // A named object hides a member of the same name in the global objects.
  if (const auto* object = valueIn(objects_, name)) return {*object};
  for (const auto& global : globals_) {
    if (const com::Member* member = global->GetTypeInfo().find(name)) return {global, member};
  }
  return {};
}

const VARIANT* Surroundings::constant(std::string_view name) const {
  return valueIn(constants_, name);
}
const com::Class* Surroundings::classNamed(std::string_view name) const {
  const auto* const type = valueIn(classes_, name);
  return type ? *type : nullptr;
}
const com::Enumeration* Surroundings::enumerationNamed(std::string_view name) const {
  const auto* const enumeration = valueIn(enumerations_, name);
  return enumeration ? *enumeration : nullptr;
}
std::shared_ptr<const com::RecordType> Surroundings::recordNamed(std::string_view name) const {
  const auto* const record = valueIn(records_, name);
  return record ? *record : nullptr;
}

// The three sources are strung together without being compared, so a name that two of them have is
// listed twice.
std::vector<std::string> Surroundings::names() const {
  std::vector<std::string> all;
  for (const auto& global : globals_) {
    for (const com::Member& member : global->GetTypeInfo().members()) all.emplace_back(member.name);
  }
  for (const auto& [name, object] : objects_) {
    // What the compiler alone asks has no name that could be written.
    if (!name.starts_with('(')) all.push_back(name);
  }
  for (const auto& [name, value] : constants_) all.push_back(name);
  return all;
}
std::vector<const com::Class*> Surroundings::classes() const {
  std::vector<const com::Class*> all;
  for (const auto& [name, type] : classes_) all.push_back(type);
  return all;
}
std::vector<const com::Enumeration*> Surroundings::enumerations() const {
  std::vector<const com::Enumeration*> all;
  for (const auto& [name, enumeration] : enumerations_) all.push_back(enumeration);
  return all;
}

ComPtr<IDispatch> Surroundings::make(std::string_view name) const {
  const auto* const make = valueIn(makers_, name);
  return make ? (*make)() : ComPtr<IDispatch>();
}
bool Surroundings::canMake(std::string_view name) const {
  return valueIn(makers_, name) != nullptr;
}

}  // namespace macros
