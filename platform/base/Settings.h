// What the program remembers between runs: values by key path, and groups of typed preferences.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "base/IniFile.h"

/// Any text in a form that an ini file keeps: plain where it may stand as it is, otherwise '>' and
/// four hexadecimal digits for each UTF-16 unit.
std::string encodeSetting(std::string_view text);
std::string decodeSetting(std::string_view text);

/// Named values in a tree of keys, such as "Application Preferences/Scripts". Both '/' and '\' part
/// the levels. Changes reach the disk with save() and are then seen by other running programs.
class Settings {
 public:
  explicit Settings(std::filesystem::path file);

  std::optional<std::string> text(std::string_view key, std::string_view name) const;
  std::optional<std::int64_t> number(std::string_view key, std::string_view name) const;
  void set(std::string_view key, std::string_view name, std::string_view text);
  void set(std::string_view key, std::string_view name, std::int64_t number);

  void remove(std::string_view key, std::string_view name);
  /// With all keys below it.
  void removeKey(std::string_view key);

  std::vector<std::string> names(std::string_view key) const;
  /// Names of the keys directly below.
  std::vector<std::string> keysBelow(std::string_view key) const;

  void reload() { file_.reload(); }
  Result save() { return file_.save(); }

 private:
  IniFile file_;
};

namespace JnxPref {

using Value = std::variant<bool, std::int64_t, double, std::string>;

/// Where a group of preferences is kept, as text by key path ("Snapping/Generate Parallel Guides").
class IoPolicy {
 public:
  virtual ~IoPolicy() = default;
  virtual std::optional<std::string> readRaw(std::string_view keyPath) const = 0;
  virtual void writeRaw(std::string_view keyPath, std::string_view text) = 0;
  /// Called once after all entries of a group were written.
  virtual Result finish() { return {}; }
};

/// Keeps them in an ini file: the last part of a key path is the key, what stands before it the
/// section, below a base section if there is one.
class IniIoPolicy : public IoPolicy {
 public:
  explicit IniIoPolicy(std::filesystem::path file, std::string baseSection = {});

  std::optional<std::string> readRaw(std::string_view keyPath) const override;
  void writeRaw(std::string_view keyPath, std::string_view text) override;
  Result finish() override;

 private:
  struct Place {
    std::string section;
    std::string key;
  };
  Place placeOf(std::string_view keyPath) const;

  IniFile file_;
  std::string baseSection_;
};

/// Gives the value to take for one that was read; for a bad one usually the default.
using Validation = std::function<Value(const Value& read, const Value& fallback)>;

/// Takes the default for numbers outside the limits.
Validation within(double lowest, double highest);

/// Preferences by key path, each with a type and a default. A copy is a group of its own.
class GenericPrefs {
 public:
  /// The default tells the type. A preference that is there already stays as it is.
  void add(std::string keyPath, Value fallback, Validation validation = {});

  /// The preference must have been added with this type.
  template <class Type>
  Type get(std::string_view keyPath) const {
    return std::get<Type>(value(keyPath));
  }
  /// False when there is no such preference, or its type or limits forbid the value.
  bool set(std::string_view keyPath, Value value);

  void read(const IoPolicy& from);
  Result write(IoPolicy& to) const;

 private:
  struct Entry {
    Value value;
    Value fallback;
    Validation validation;
  };

  const Value& value(std::string_view keyPath) const;

  std::map<std::string, Entry, std::less<>> entries_;
  std::map<std::string, std::string, std::less<>> raw_;
};

}  // namespace JnxPref
