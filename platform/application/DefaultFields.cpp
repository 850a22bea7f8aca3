#include "application/DefaultFields.h"

#include "base/Folders.h"
#include "base/Settings.h"

namespace {

using document::DataField;

constexpr const char* count = "Count";

Settings file() {
  return Settings(folders::userData() / "data-fields.ini");
}

std::string keyOf(std::size_t place) {
  return "Field " + std::to_string(place + 1);
}

constexpr std::pair<const char*, std::string DataField::*> texts[] = {
    {"Name", &DataField::name},
    {"Format", &DataField::format},
    {"Default", &DataField::defaultValue}};
constexpr std::pair<const char*, bool DataField::*> switches[] = {
    {"ForAll", &DataField::isForAll},
    {"SumsMembers", &DataField::sumsMembers},
    {"Total", &DataField::hasTotal},
    {"Indented", &DataField::isIndented}};

}  // namespace

std::shared_ptr<const document::DataFields> defaultDataFields() {
  const Settings settings = file();
  const auto stored = settings.number("Fields", count);
  constexpr std::int64_t most = 1000;
  if (!stored || *stored < 0 || *stored > most) return nullptr;
  auto fields = std::make_shared<document::DataFields>();
  for (std::size_t i = 0; i < std::size_t(*stored); ++i) {
    DataField field{.isUsual = true};
    for (const auto& [name, part] : texts) field.*part = settings.text(keyOf(i), name).value_or("");
    for (const auto& [name, part] : switches)
      field.*part = settings.number(keyOf(i), name).value_or(0) != 0;
    if (!field.name.empty()) fields->push_back(std::move(field));
  }
  return fields;
}

Result keepDefaultDataFields(const document::DataFields& fields) {
  const auto now = defaultDataFields();
  document::DataFields all = now ? *now : document::usualFields();
  for (const DataField& field : fields) {
    const auto known = std::ranges::find(all, field.name, &DataField::name);
    if (!field.isUsual) {
      if (known != all.end()) all.erase(known);
    } else if (known == all.end()) {
      all.push_back(field);
    } else {
      *known = field;
    }
  }
  if (now && all == *now) return {};
  Settings settings = file();
  settings.set("Fields", count, std::int64_t(all.size()));
  for (std::size_t i = 0; i < all.size(); ++i) {
    for (const auto& [name, part] : texts) settings.set(keyOf(i), name, all[i].*part);
    for (const auto& [name, part] : switches) {
      settings.set(keyOf(i), name, std::int64_t(all[i].*part));
    }
  }
  return settings.save();
}
