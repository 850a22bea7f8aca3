// Objects whose members are called by name, as macros do. How a class offers members: Automation.h.
#pragma once

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "com/Variant.h"

using DISPID = std::int32_t;

/// The member that stands for the object itself, and the one that walks through a collection.
constexpr DISPID DISPID_VALUE = 0;
constexpr DISPID DISPID_NEWENUM = -4;

enum class InvokeKind { call, get, put };

/// The arguments of a call in the order in which they are written. What a member gives back through
/// an argument stands there afterwards.
struct DISPPARAMS {
  std::vector<VARIANT> arguments;
  /// Behind them, by name. The value of a property that is set is the last one without a name.
  std::vector<std::pair<std::string, VARIANT>> named;
};

namespace com {

struct Parameter {
  std::string name;
  VARTYPE type = VT_VARIANT;
  bool isOptional = false;
  bool givesBack = false;
};

/// A method, or a property with one or both of its functions.
struct Member {
  /// There is a value for every parameter; those left out are VARIANT::missing().
  using Function = std::function<VARIANT(IDispatch& object, std::span<VARIANT> arguments)>;

  DISPID id = 0;
  std::string name;
  std::vector<Parameter> parameters;  // without a property's value
  VARTYPE type = VT_EMPTY;
  bool isProperty = false;
  Function get;
  Function put;
};

/// What the objects of a class offer.
class Class {
 public:
  Class(std::string name, std::vector<Member> members);

  const std::string& name() const { return name_; }
  const std::vector<Member>& members() const { return members_; }
  /// Names are the same in upper and lower case.
  const Member* find(std::string_view name) const;
  const Member* find(DISPID id) const;

  /// Throws com::Error.
  VARIANT invoke(IDispatch& object, DISPID id, InvokeKind kind, DISPPARAMS& parameters) const;

 private:
  std::string name_;
  std::vector<Member> members_;
  std::unordered_map<std::string, std::size_t> byName_;
  std::unordered_map<DISPID, std::size_t> byId_;
};

}  // namespace com

class IDispatch : public IUnknown {
 public:
  static constexpr IID iid = "{00020400-0000-0000-C000-000000000046}"_guid;

  virtual const com::Class& GetTypeInfo() const = 0;
  /// Throws com::Error.
  virtual VARIANT Invoke(DISPID member, InvokeKind kind, DISPPARAMS& parameters) = 0;

 protected:
  ~IDispatch() = default;
};

/// Walks through a collection, as "For Each" does.
class IEnumVARIANT : public IUnknown {
 public:
  static constexpr IID iid = "{00020404-0000-0000-C000-000000000046}"_guid;

  /// Nothing at the end.
  virtual std::optional<VARIANT> Next() = 0;
  virtual void Reset() = 0;

 protected:
  ~IEnumVARIANT() = default;
};

namespace com {

/// Walks through values that were collected beforehand, so that the collection may change
/// meanwhile.
ComPtr<IEnumVARIANT> enumerate(std::vector<VARIANT> values);

/// Reaches a member by its name.
VARIANT call(IDispatch& object, std::string_view name, std::vector<VARIANT> arguments = {});
VARIANT get(IDispatch& object, std::string_view name, std::vector<VARIANT> arguments = {});
void put(IDispatch& object, std::string_view name, VARIANT value);

}  // namespace com
