#include "com/Dispatch.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "com/Automation.h"
#include "com/CallSite.h"

namespace com {
namespace {

char lower(char c) {
  return c >= 'A' && c <= 'Z' ? char(c + ('a' - 'A')) : c;
}

bool isBefore(std::string_view a, std::string_view b) {
  return std::ranges::lexicographical_compare(a, b, {}, lower, lower);
}

VARIANT presetOf(std::string_view text, const TypeInfo& type) {
  if (text == "True" || text == "False") return text == "True";
  if (text == "Nothing") return VARIANT::nothing();
  if (type.type == VT_BSTR) return text == "\"\"" ? VARIANT(BSTR()) : VARIANT(text);
  if (type.constants) {
    for (const auto& constant : type.constants->constants) {
      if (constant.name == text) return constant.value;
    }
  }
  double number = 0;
  const char* const end = text.data() + text.size();
  const auto [stop, error] = std::from_chars(text.data(), end, number);
  if (error != std::errc() || stop != end) throw Error(DISP_E_UNKNOWNNAME, std::string(text));
  if (type.type == VT_I4) return std::int32_t(number);
  return number;
}

std::vector<Parameter> parametersOf(std::string_view className, const Row& row) {
  const auto types = row.get.signature->parameters;
  std::vector<Parameter> parameters;
  std::string_view rest = row.parameters;
  while (!rest.empty() && parameters.size() < types.size()) {
    const std::string_view one = rest.substr(0, rest.find(", "));
    rest.remove_prefix(std::min(rest.size(), one.size() + 2));
    const std::size_t equals = one.find('=');
    const TypeInfo& type = *types[parameters.size()];
    parameters.push_back({one.substr(0, equals)});
    if (equals != one.npos) parameters.back().preset = presetOf(one.substr(equals + 1), type);
  }
  const bool putFits = !row.put || row.put.signature->parameters.size() == types.size() + 1;
  if (!rest.empty() || parameters.size() != types.size() || !putFits) {
    throw Error(E_FAIL, std::string(className) + "." + row.name);
  }
  return parameters;
}

}  // namespace

bool sameName(std::string_view a, std::string_view b) {
  return std::ranges::equal(a, b, {}, lower, lower);
}

std::string Enumeration::format(std::int32_t value) const {
  const auto found = std::ranges::find(constants, value, &Constant::value);
  return found == constants.end() ? std::to_string(value) : std::string(found->name);
}

Class::Class(std::string_view name, const std::vector<Row>& rows,
             std::span<const EventRow> events) {
  std::vector<Member> members;
  members.reserve(rows.size());
  for (const Row& row : rows) {
    members.push_back(
        {row.name, row.isMethod, row.get, row.put, parametersOf(name, row), row.marks});
  }
  define(name, std::move(members), events);
}

void Class::define(std::string_view name, std::vector<Member> members,
                   std::span<const EventRow> events) {
  name_ = name;
  members_ = std::move(members);
  events_ = events;
  for (const Member& member : members_) {
    byName_.push_back(&member);
    if (member.marks & isDefault) default_ = &member;
  }
  std::ranges::sort(byName_, isBefore, &Member::name);
  const auto twice = std::ranges::adjacent_find(byName_, sameName, &Member::name);
  if (twice != byName_.end()) {
    throw Error(E_FAIL, std::string(name_) + "." + std::string((*twice)->name));
  }
}

const Member* Class::find(std::string_view name) const {
  if (name.empty()) return default_;
  const auto found = std::ranges::lower_bound(byName_, name, isBefore, &Member::name);
  return found != byName_.end() && sameName((*found)->name, name) ? *found : nullptr;
}

int Class::findEvent(std::string_view name) const {
  const auto found = std::ranges::find_if(
      events_, [&](const EventRow& event) { return sameName(event.name, name); });
  return found == events_.end() ? 0 : int(found - events_.begin()) + 1;
}

const Class& Items::type() {
  static const Class type("Items", {});
  return type;
}

VARIANT defaultOf(const VARIANT& object) {
  // "Object variable not set"
  if (!object.object()) throw Error(basicError(91));
  VARIANT value = CallSite("").call(*object.object(), nullptr);
  // One that stands for an object again could go on for ever.
  if (value.isObject()) throw Error(DISP_E_TYPEMISMATCH);
  return value;
}

std::int32_t toInternal(const IDispatch& self, const VARIANT& value, int axis, bool isPlace) {
  const double number = value.toDouble();
  // Nothing is as long in all units. Most lengths that a macro leaves out are nothing.
  if (number == 0 && !isPlace) return 0;
  const Units units = self.units();
  const double length = std::round(number * units.factor[axis]);
  const double internal = length + (isPlace ? units.origin[axis] : 0);
  if (!(std::abs(internal) <= INT32_MAX)) throw Error(E_INVALIDARG);
  return std::int32_t(internal);
}

double fromInternal(const IDispatch& self, std::int32_t internal, int axis, bool isPlace) {
  const Units units = self.units();
  return (double(internal) - (isPlace ? units.origin[axis] : 0)) / units.factor[axis];
}

ComPtr<IDispatch> livingObject(const VARIANT& value, const Class* wanted) {
  ComPtr<IDispatch> object = value.toObject(wanted);
  if (object) object->checkAlive();
  return object;
}

}  // namespace com
