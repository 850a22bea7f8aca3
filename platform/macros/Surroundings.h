// What a project finds around it: the library, and what the program offers to macros.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "com/Dispatch.h"
#include "com/Record.h"

namespace macros {

class Surroundings {
 public:
  /// Its members are known everywhere by their names alone, and so are the classes and constants
  /// that they mention. Those added first are found first.
  void addGlobal(ComPtr<IDispatch> object);
  /// The object itself by a name, such as "Debug".
  void addObject(std::string_view name, ComPtr<IDispatch> object);
  void addConstants(const com::Enumeration& constants);
  void addConstant(std::string_view name, VARIANT value);
  void addRecord(std::shared_ptr<const com::RecordType> record);
  /// For "New Collection" and "As Collection".
  void addClass(const com::Class& type, std::function<ComPtr<IDispatch>()> make = {});

  struct Found {
    ComPtr<IDispatch> object;
    const com::Member* member = nullptr;  // null: the object itself
  };
  Found find(std::string_view name) const;
  const VARIANT* constant(std::string_view name) const;
  const com::Class* classNamed(std::string_view name) const;
  const com::Enumeration* enumerationNamed(std::string_view name) const;
  std::shared_ptr<const com::RecordType> recordNamed(std::string_view name) const;
  // For those who list what there is.

  /// What can stand alone: members of the objects that are known everywhere, objects, constants.
  std::vector<std::string> names() const;
  std::vector<const com::Class*> classes() const;
  std::vector<const com::Enumeration*> enumerations() const;

  /// Null for a class that can't be made.
  ComPtr<IDispatch> make(std::string_view name) const;
  bool canMake(std::string_view name) const;

 private:
  struct Less {
    using is_transparent = void;
    bool operator()(std::string_view a, std::string_view b) const;
  };
  template <class Value>
  using Names = std::map<std::string, Value, Less>;

  void learn(const com::Class& type);
  void learn(const com::TypeInfo& type);

  std::vector<ComPtr<IDispatch>> globals_;
  Names<ComPtr<IDispatch>> objects_;
  Names<VARIANT> constants_;
  Names<const com::Class*> classes_;
  Names<const com::Enumeration*> enumerations_;
  Names<std::shared_ptr<const com::RecordType>> records_;
  Names<std::function<ComPtr<IDispatch>()>> makers_;
};

}  // namespace macros
