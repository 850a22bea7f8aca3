// What macros keep between runs: GetSetting and its like. All of it stands in a file of its own, so
// that no macro reaches the settings of the program.
#include "base/Settings.h"
#include "com/Automation.h"
#include "macros/library/Library.h"

namespace macros::library {
namespace {

// Reads and changes named texts in the host's settings file, grouped by application and section.
// Nothing is held between calls: each method makes a Settings of that file, finds its group with
// keyOf, and works on this local object. A change lasts only when written() saves it, so save and
// remove must end with that call.
class KeptSettings : public com::Object {
 public:
  explicit KeptSettings(Context& context) : Object(type()), context_(context) {}
  static const com::Class& type() {
    using K = KeptSettings;
    using com::method;
    static const com::Class type(
        "Settings", {
                        method("GetSetting", &K::get, "AppName, Section, Key, Default"),
                        method("SaveSetting", &K::save, "AppName, Section, Key, Setting"),
                        method("GetAllSettings", &K::all, "AppName, Section"),
                        method("DeleteSetting", &K::remove, "AppName, Section, Key"),
                    });
    return type;
  }

  std::string get(const std::string& application, const std::string& section,
                  const std::string& name, const std::optional<std::string>& preset) {
    // The stored text comes first, then the given default, then an empty text; a missing setting
    // is no error.
    return file().text(keyOf(application, section), name).value_or(preset.value_or(""));
  }
  void save(const std::string& application, const std::string& section, const std::string& name,
            const std::string& text) {
    Settings settings = file();
    settings.set(keyOf(application, section), name, text);
    written(settings);
  }
  /// Names and values side by side; Empty when there are none.
  VARIANT all(const std::string& application, const std::string& section) {
    // Names and values come from the same Settings object, so they belong together.
    const Settings settings = file();
    const std::string key = keyOf(application, section);
    const std::vector<std::string> names = settings.names(key);
    if (names.empty()) return {};
    // Each pair is a lowest bound and a count: three names give rows 0 to 2 and columns 0 and 1,
    // the name in column 0 and its value in column 1.
    SAFEARRAY table(com::ArrayContent(VT_BSTR, {{0, std::uint32_t(names.size())}, {0, 2}}));
    for (std::size_t i = 0; i < names.size(); ++i) {
      table.set({std::int32_t(i), 0}, VARIANT(names[i]));
      table.set({std::int32_t(i), 1}, VARIANT(settings.text(key, names[i]).value_or("")));
    }
    return table;
  }
  void remove(const std::string& application, const std::optional<std::string>& section,
              const std::optional<std::string>& name) {
    Settings settings = file();
    const std::string key = keyOf(application, section.value_or(""));
    // With a name just that value goes, otherwise the whole key; without a section this is the key
    // of the application itself.
    if (name)
      settings.remove(key, *name);
    else
      settings.removeKey(key);
    written(settings);
  }

 private:
  // "Tool" and "Window" give "Tool/Window", and "Tool" alone stays "Tool". An empty application is
  // refused, so no call can work on a key without one.
  static std::string keyOf(const std::string& application, const std::string& section) {
    if (application.empty()) com::fail(E_INVALIDARG);
    return section.empty() ? application : application + "/" + section;
  }
  Settings file() const {
    if (context_.host.settingsFile.empty()) com::fail(E_NOTIMPL);
    return Settings(context_.host.settingsFile);
  }
  static void written(Settings& settings) {
    // A failed save must reach the macro as an error, or it would take the setting for kept.
    if (const Result saved = settings.save(); !saved) throw com::Error(E_FAIL, saved.reason());
  }

  Context& context_;
};

}  // namespace

ComPtr<IDispatch> makeSettings(Context& context) {
  return makeCom<KeptSettings>(context);
}

}  // namespace macros::library
