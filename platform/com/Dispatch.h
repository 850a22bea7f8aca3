// Objects whose members are called by name, as macros do, and what can be told about their classes.
// How a class offers members: Automation.h. How they are called: CallSite.h.
#pragma once

#include <array>
#include <cstddef>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "com/Variant.h"

namespace com {

class Class;
class WEventSinkList;

/// What one unit of a macro is in internal units, and from where it counts; across, then up.
struct Units {
  double factor[2] = {1, 1};
  std::int32_t origin[2] = {0, 0};
};

/// The history of a document: what happens between both calls is undone at once.
class Steps {
 public:
  virtual void StartGroup() = 0;
  virtual void EndGroup() = 0;

 protected:
  ~Steps() = default;
};

}  // namespace com

/// An object that macros can use. One base class for each thing that objects stand for (a document,
/// a node, nothing) answers the questions.
class IDispatch : public IUnknown {
 public:
  static constexpr IID iid = "{00020400-0000-0000-C000-000000000046}"_guid;

  virtual const com::Class& GetTypeInfo() const = 0;
  /// Throws when what it stands for is gone or has become something else.
  virtual void checkAlive() const {}
  virtual com::Units units() const { return {}; }
  /// Null without a document, or when that was closed.
  virtual std::shared_ptr<com::Steps> steps() const { return nullptr; }
  /// Makes the call for each of several things that it stands for, as if it stood for that one
  /// alone: so each gets what it would get by itself, whatever the others have.
  virtual void forEachPart(const std::function<void()>& call) { call(); }
  /// Who hears its events; null when it raises none.
  virtual com::WEventSinkList* events() { return nullptr; }

 protected:
  ~IDispatch() = default;
};

namespace com {

/// The usual base of automation objects.
class Object : public Implements<IDispatch> {
 public:
  const Class& GetTypeInfo() const override { return type_; }

 protected:
  explicit Object(const Class& type) : type_(type) {}

 private:
  const Class& type_;
};

bool sameName(std::string_view a, std::string_view b);

/// Numbers that have names: macros read the names, the recorder writes them.
struct Enumeration {
  struct Constant {
    std::string_view name;
    std::int32_t value;
  };
  std::string_view name;
  std::span<const Constant> constants;

  /// The name of a value, or the number when it has none.
  std::string format(std::int32_t value) const;
};

/// What the compiler of macros and their editor know of a parameter or a result.
struct TypeInfo {
  VARTYPE type = VT_VARIANT;  // VT_EMPTY: no result
  const Class& (*objects)() = nullptr;
  const Enumeration* constants = nullptr;
  bool canBeMissing = false;
  bool givesBack = false;
  /// Takes all further arguments, as an array.
  bool takesRest = false;
};

/// A pointer to a member function, without its type.
using AnyFunction = std::array<std::byte, sizeof(void (IDispatch::*)())>;

/// How functions of one form are called. All classes share these.
struct Signature {
  VARIANT (*call)(IDispatch& self, const AnyFunction& function, VARIANT* const* arguments);
  const TypeInfo* result;
  std::span<const TypeInfo* const> parameters;
};

struct Function {
  const Signature* signature = nullptr;
  AnyFunction pointer = {};

  explicit operator bool() const { return signature != nullptr; }
};

constexpr std::size_t mostParameters = 60;

struct Parameter {
  std::string_view name;
  VARIANT preset = VARIANT::missing();
};

enum Mark : unsigned {
  /// Meant when the object stands alone or is followed by parentheses.
  isDefault = 1,
  /// Not made into one undoable step: it undoes, closes, opens groups or waits for the user.
  ungrouped = 2,
  /// Answers even when what the object stands for is gone.
  unchecked = 4,
  /// Means several things as a whole: see IDispatch::forEachPart.
  asOne = 8,
};

/// A method, or a property with one or both of its functions.
struct Member {
  std::string_view name;
  bool isMethod = false;
  Function get = {};
  /// Takes the getter's arguments, then the value.
  Function put = {};
  std::vector<Parameter> parameters = {};
  unsigned marks = 0;
  /// For a value that is assigned with Set, where that is another function.
  Function putObject = {};

  const TypeInfo& type() const { return *(get ? get : put).signature->result; }
};

/// Its place among the events, counted from 1, is its number.
struct EventRow {
  std::string_view name;
  std::string_view parameters;
};

struct Row;

/// What the objects of a class offer.
class Class {
 public:
  /// A row whose names don't fit its function throws: one test makes all classes.
  Class(std::string_view name, const std::vector<Row>& rows, std::span<const EventRow> events = {});
  Class(const Class&) = delete;
  virtual ~Class() = default;

  std::string_view name() const { return name_; }
  const std::vector<Member>& members() const { return members_; }
  std::span<const EventRow> events() const { return events_; }

  /// Names are the same in upper and lower case. No name finds the default member.
  const Member* find(std::string_view name) const;
  /// 0 when it has no such event.
  int findEvent(std::string_view name) const;

 protected:
  /// For classes that are not written in C++. The texts live as long as the class.
  Class() = default;
  void define(std::string_view name, std::vector<Member> members,
              std::span<const EventRow> events = {});

 private:
  std::string_view name_;
  std::vector<Member> members_;
  std::vector<const Member*> byName_;
  const Member* default_ = nullptr;
  std::span<const EventRow> events_;
};

/// What a collection's member "_NewEnum" gives to For Each: its items as they were at that moment.
class Items : public Object {
 public:
  explicit Items(std::vector<VARIANT> values) : Object(type()), values(std::move(values)) {}
  static const Class& type();

  const std::vector<VARIANT> values;
};

/// What an object stands for when a plain value is wanted.
VARIANT defaultOf(const VARIANT& object);

// For C++, one call at a time.

VARIANT call(IDispatch& object, std::string_view name, std::vector<VARIANT> arguments = {});
VARIANT get(IDispatch& object, std::string_view name, std::vector<VARIANT> arguments = {});
void put(IDispatch& object, std::string_view name, VARIANT value);

}  // namespace com
