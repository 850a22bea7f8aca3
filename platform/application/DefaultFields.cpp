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
    {"Default", &DataField::defaultValue},
    {"Constraint", &DataField::constraint},
    {"Target", &DataField::target}};
constexpr std::pair<const char*, int DataField::*> numbers[] = {{"Type", &DataField::type},
                                                                {"Width", &DataField::width}};
constexpr std::pair<const char*, bool DataField::*> switches[] = {
    {"ForAll", &DataField::isForAll},
    {"SumsMembers", &DataField::sumsMembers},
    {"Total", &DataField::hasTotal},
    {"Indented", &DataField::isIndented}};

void takeChanges(DataField& field, const DataField& before, const DataField& now) {
  const auto take = [&](const auto& parts) {
    for (const auto& [name, part] : parts) {
      if (before.*part != now.*part) field.*part = now.*part;
    }
  };
  take(texts);
  take(switches);
  take(numbers);
}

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
    for (const auto& [name, part] : numbers) {
      constexpr std::int64_t greatest = 255;
      field.*part =
          int(std::clamp<std::int64_t>(settings.number(keyOf(i), name).value_or(0), 0, greatest));
    }
    if (!field.name.empty()) fields->push_back(std::move(field));
  }
  return fields;
}

Result keepDefaultDataFields(const document::DataFields& before, const document::DataFields& now) {
  const auto kept = defaultDataFields();
  const document::DataFields old = kept ? *kept : document::usualFields();
  document::DataFields all = old;
  const auto in = [](auto& fields, const std::string& name) {
    return std::ranges::find(fields, name, &DataField::name);
  };
  const auto isNewName = [&](std::size_t place) {
    return before.size() == now.size() && in(before, now[place].name) == before.end();
  };
  std::vector<std::string> renamed;
  for (std::size_t i = 0; i < before.size(); ++i) {
    auto field = in(now, before[i].name);
    if (field == now.end() && isNewName(i)) {
      field = now.begin() + std::ptrdiff_t(i);
      renamed.push_back(field->name);
    }
    const bool isUsual = field != now.end() && field->isUsual;
    const auto known = in(all, before[i].name);
    if (known == all.end()) {
      if (isUsual && !before[i].isUsual) all.push_back(*field);
    } else if (isUsual && (field->name == known->name || in(all, field->name) == all.end())) {
      takeChanges(*known, before[i], *field);
    } else if (before[i].isUsual) {
      all.erase(known);
    }
  }
  for (std::size_t i = 0; i < now.size(); ++i) {
    const std::string& name = now[i].name;
    const bool isNew = in(before, name) == before.end() && std::ranges::count(renamed, name) == 0;
    if (isNew && now[i].isUsual && in(all, name) == all.end())
      all.insert(all.begin() + std::ptrdiff_t(std::min(i, all.size())), now[i]);
  }
  if (all == old) return {};
  Settings settings = file();
  settings.set("Fields", count, std::int64_t(all.size()));
  for (std::size_t i = 0; i < all.size(); ++i) {
    for (const auto& [name, part] : texts) settings.set(keyOf(i), name, all[i].*part);
    for (const auto& [name, part] : switches) {
      settings.set(keyOf(i), name, std::int64_t(all[i].*part));
    }
    for (const auto& [name, part] : numbers) {
      settings.set(keyOf(i), name, std::int64_t(all[i].*part));
    }
  }
  return settings.save();
}
