#include "com/Dispatch.h"

#include <new>

#include "base/Text.h"

namespace com {

Class::Class(std::string name, std::vector<Member> members)
    : name_(std::move(name)), members_(std::move(members)) {
  for (std::size_t i = 0; i < members_.size(); ++i) {
    byName_.emplace(toLower(members_[i].name), i);
    byId_.emplace(members_[i].id, i);
  }
}

const Member* Class::find(std::string_view name) const {
  const auto found = byName_.find(toLower(name));
  return found == byName_.end() ? nullptr : &members_[found->second];
}

const Member* Class::find(DISPID id) const {
  const auto found = byId_.find(id);
  return found == byId_.end() ? nullptr : &members_[found->second];
}

namespace {

/// Where each argument of a call stands among the member's parameters.
std::vector<std::pair<VARIANT*, std::size_t>> placed(const Member& member, DISPPARAMS& given) {
  std::vector<std::pair<VARIANT*, std::size_t>> places;
  for (std::size_t i = 0; i < given.arguments.size(); ++i) {
    places.emplace_back(&given.arguments[i], i);
  }
  for (auto& [name, value] : given.named) {
    std::size_t place = 0;
    while (place < member.parameters.size() &&
           !equalsIgnoringCase(member.parameters[place].name, name)) {
      ++place;
    }
    if (place == member.parameters.size()) throw Error(DISP_E_UNKNOWNNAME);
    places.emplace_back(&value, place);
  }
  return places;
}

VARIANT invoked(const Member& member, IDispatch& object, InvokeKind kind, DISPPARAMS& given) {
  const std::vector<Parameter>& parameters = member.parameters;
  const bool isPut = kind == InvokeKind::put;
  if (isPut ? !member.put || given.arguments.empty() : !member.get) {
    throw Error(DISP_E_MEMBERNOTFOUND);
  }
  // Shapes(1) means the first item of what the property Shapes gives.
  if (!isPut && member.isProperty && parameters.empty() && !given.arguments.empty()) {
    const VARIANT inner = member.get(object, {});
    const auto* collection = inner.get<ComPtr<IDispatch>>();
    if (!collection || !*collection) throw Error(DISP_E_BADPARAMCOUNT);
    return (*collection)->Invoke(DISPID_VALUE, kind, given);
  }

  std::vector<VARIANT> arguments(parameters.size(), VARIANT::missing());
  VARIANT newValue;
  if (isPut) {
    newValue = std::move(given.arguments.back());
    given.arguments.pop_back();
  }
  const auto places = placed(member, given);
  for (const auto& [value, place] : places) {
    if (place >= arguments.size()) throw Error(DISP_E_BADPARAMCOUNT);
    arguments[place] = *value;
  }
  for (std::size_t i = 0; i < parameters.size(); ++i) {
    const Parameter& parameter = parameters[i];
    if (arguments[i].isMissing() && !parameter.isOptional && !parameter.givesBack) {
      throw Error(DISP_E_PARAMNOTFOUND, parameter.name);
    }
  }
  if (isPut) {
    arguments.push_back(std::move(newValue));
    return member.put(object, arguments);
  }
  VARIANT result = member.get(object, arguments);
  for (const auto& [value, place] : places) {
    if (parameters[place].givesBack) *value = std::move(arguments[place]);
  }
  return result;
}

}  // namespace

VARIANT Class::invoke(IDispatch& object, DISPID id, InvokeKind kind, DISPPARAMS& parameters) const {
  const Member* member = find(id);
  if (!member) throw Error(DISP_E_MEMBERNOTFOUND, {}, name_);
  try {
    return invoked(*member, object, kind, parameters);
  } catch (Error& error) {
    if (error.source.empty()) error.source = name_ + "." + member->name;
    throw;
  } catch (const std::bad_alloc&) {
    throw Error(E_OUTOFMEMORY, {}, name_);
  } catch (const std::exception& unexpected) {
    throw Error(E_FAIL, unexpected.what(), name_);
  }
}

namespace {

class Enumerator : public Implements<IEnumVARIANT> {
 public:
  explicit Enumerator(std::vector<VARIANT> values) : values_(std::move(values)) {}

  std::optional<VARIANT> Next() override {
    if (next_ == values_.size()) return std::nullopt;
    return values_[next_++];
  }
  void Reset() override { next_ = 0; }

 private:
  std::vector<VARIANT> values_;
  std::size_t next_ = 0;
};

VARIANT invoke(IDispatch& object, std::string_view name, InvokeKind kind,
               std::vector<VARIANT> arguments) {
  const Member* member = object.GetTypeInfo().find(name);
  if (!member) throw Error(DISP_E_UNKNOWNNAME, std::string(name), object.GetTypeInfo().name());
  DISPPARAMS parameters{std::move(arguments), {}};
  return object.Invoke(member->id, kind, parameters);
}

}  // namespace

ComPtr<IEnumVARIANT> enumerate(std::vector<VARIANT> values) {
  return makeCom<Enumerator>(std::move(values));
}

VARIANT call(IDispatch& object, std::string_view name, std::vector<VARIANT> arguments) {
  return invoke(object, name, InvokeKind::call, std::move(arguments));
}

VARIANT get(IDispatch& object, std::string_view name, std::vector<VARIANT> arguments) {
  return invoke(object, name, InvokeKind::get, std::move(arguments));
}

void put(IDispatch& object, std::string_view name, VARIANT value) {
  invoke(object, name, InvokeKind::put, {std::move(value)});
}

}  // namespace com
