// Values of the program by name, for bars and components that know no more of it than the names.
// A change is told as the event of the same name.
#pragma once

#include <functional>
#include <optional>
#include <variant>

#include "framework/ICmnUI_Broadcaster.h"

class WBaseDataSource : public ICmnUI_Broadcaster {
 public:
  using Value = std::variant<int, std::string>;

  /// None for a name that is no property.
  std::optional<Value> GetProperty(const std::string& name) const;
  /// False for one that can only be read, and for a value of another type.
  bool SetProperty(const std::string& name, const Value& value);

 protected:
  void addProperty(std::string name, std::function<Value()> get,
                   std::function<void(const Value&)> set = {});

 private:
  struct Property {
    std::function<Value()> get;
    std::function<void(const Value&)> set;
  };
  std::map<std::string, Property> properties_;
};
