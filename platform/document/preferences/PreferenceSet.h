/* Preferences that are read and set by functions of their names. A class lists them once, as rows
   of type, name, default and limits:

     #define GRID_PREFERENCES(PREFERENCE, LIMITED) \
       PREFERENCE(bool, GridVisible, false)        \
       LIMITED(double, XGridFreq, 1, 1e-6, 1e6)

     class GridPreferences : public document::PreferenceSet {
      public:
       GridPreferences() { GRID_PREFERENCES(ADD_PREFERENCE, ADD_LIMITED_PREFERENCE) }
       GRID_PREFERENCES(PREFERENCE_ACCESSORS, LIMITED_PREFERENCE_ACCESSORS)
     };

   gives GetGridVisible(), SetGridVisible() and so on. Setters answer false for values outside the
   limits, and the old value stays. Under their names the values stand in files. */
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <type_traits>

#include "base/Settings.h"
#include "colour/ColourText.h"

namespace document {

/// Keeps preferences in memory, as rows of name and text.
struct PreferenceTexts : JnxPref::IoPolicy {
  std::optional<std::string> readRaw(std::string_view name) const override {
    const auto found = texts.find(name);
    return found == texts.end() ? std::nullopt : std::optional(found->second);
  }
  void writeRaw(std::string_view name, std::string_view text) override {
    texts.insert_or_assign(std::string(name), std::string(text));
  }

  std::map<std::string, std::string, std::less<>> texts;
};

class PreferenceSet {
 public:
  PreferenceSet() = default;
  /// A copy has the same values, and nobody is told of its changes.
  PreferenceSet(const PreferenceSet& other) : values_(other.values_) {}
  PreferenceSet& operator=(const PreferenceSet& other) {
    values_ = other.values_;
    tell();
    return *this;
  }

  /// What is missing or damaged keeps its default.
  void read(const JnxPref::IoPolicy& from) {
    values_.read(from);
    tell();
  }
  Result write(JnxPref::IoPolicy& to) const { return values_.write(to); }

  /// Takes over those values that differ between two others.
  void takeChanges(const PreferenceSet& from, const PreferenceSet& to);
  friend bool operator==(const PreferenceSet& a, const PreferenceSet& b);

  /// Called after every change.
  void whenChanged(std::function<void()> changed) { changed_ = std::move(changed); }

 protected:
  template <class Type>
  void add(const char* name, const Type& fallback, JnxPref::Validation validation = {}) {
    values_.add(name, stored(fallback), std::move(validation));
  }

  template <class Type>
  Type get(const char* name) const {
    if constexpr (std::is_same_v<Type, colour::Colour>) {
      return colour::fromText(values_.get<std::string>(name));
    } else if constexpr (std::is_same_v<Type, bool> || std::is_same_v<Type, double> ||
                         std::is_same_v<Type, std::string>) {
      return values_.get<Type>(name);
    } else {
      return static_cast<Type>(values_.get<std::int64_t>(name));
    }
  }

  template <class Type>
  bool set(const char* name, const Type& value) {
    if (!values_.set(name, stored(value))) return false;
    tell();
    return true;
  }

 private:
  static JnxPref::Value stored(bool value) { return value; }
  static JnxPref::Value stored(double value) { return value; }
  static JnxPref::Value stored(const std::string& value) { return value; }
  static JnxPref::Value stored(const colour::Colour& value) { return colour::toText(value); }
  template <class Number>
  requires std::is_enum_v<Number> || std::is_same_v<Number, int>
  static JnxPref::Value stored(Number value) { return static_cast<std::int64_t>(value); }

  void tell() const {
    if (changed_) changed_();
  }

  JnxPref::GenericPrefs values_;
  std::function<void()> changed_;
};

}  // namespace document

#define ADD_PREFERENCE(Type, Name, fallback) add<Type>(#Name, fallback);
#define ADD_LIMITED_PREFERENCE(Type, Name, fallback, lowest, highest) \
  add<Type>(#Name, fallback, JnxPref::within(lowest, highest));
#define PREFERENCE_ACCESSORS(Type, Name, fallback) \
  Type Get##Name() const {                         \
    return get<Type>(#Name);                       \
  }                                                \
  bool Set##Name(const Type& value) {              \
    return set<Type>(#Name, value);                \
  }
#define LIMITED_PREFERENCE_ACCESSORS(Type, Name, fallback, lowest, highest) \
  PREFERENCE_ACCESSORS(Type, Name, fallback)
