#include "module/macros/GlobalMacroObjects.h"

#include "base/Files.h"
#include "base/Text.h"
#include "com/Automation.h"
#include "macros/Merging.h"
#include "module/macros/MacroCommands.h"
#include "module/macros/WVBAApp.h"
#include "names/texts/macros.h"

namespace fs = std::filesystem;

namespace {

constexpr std::string_view GMPNameInvalidCharacters = " !@#$%^&*()-+~`[]{};':\",./<>?";

bool isName(std::string_view name) {
  return !name.empty() && name.find_first_of(GMPNameInvalidCharacters) == name.npos;
}

GlobalDocumentList& projects() {
  WVBAApp& host = WVBAApp::instance();
  if (host.GetVBAState() != WVBAApp::State::running) com::fail(E_FAIL, texts::macrosUnavailable);
  return host.globals();
}

bool hasSameContent(const fs::path& a, const fs::path& b) {
  constexpr std::uint64_t largest = 64 << 20;
  const auto one = readFile(a, largest), other = readFile(b, largest);
  return one && other && *one == *other;
}

/// An item by its number from 1 on, or by its name.
template <class Items, class IsNamed>
std::size_t placeOf(const Items& items, const VARIANT& index, IsNamed isNamed) {
  if (index.type() != VT_BSTR) {
    const std::int32_t number = index.toInteger();
    if (number < 1 || std::size_t(number) > items.size()) com::fail(E_INVALIDARG);
    return std::size_t(number) - 1;
  }
  const std::string name = index.toText();
  for (std::size_t i = 0; i < items.size(); ++i) {
    if (isNamed(items[i], name)) return i;
  }
  com::fail(E_FAIL, texts::macrosNoSuch, {name});
}

/// A project by its file, for it may be unloaded while a macro holds the object.
class ProjectBound : public com::Object {
 protected:
  ProjectBound(const com::Class& type, const coVGGlobalDocument& document)
      : Object(type), path_(document.GetFullName()) {}
  coVGGlobalDocument* find() const {
    for (const auto& each : projects().all()) {
      if (each->GetFullName() == path_) return each.get();
    }
    return nullptr;
  }
  coVGGlobalDocument& project() const {
    if (coVGGlobalDocument* found = find()) return *found;
    com::fail(E_FAIL, texts::macrosNoSuch, {path_.stem().string()});
  }
  coVGGlobalDocument& writable() const {
    // The editor may have newer words.
    WVBAApp::instance().keepTyped();
    coVGGlobalDocument& found = project();
    if (found.isLocked()) com::fail(E_ACCESSDENIED, texts::macrosReadOnly, {found.title()});
    return found;
  }
  void change(std::vector<macros::StoredModule> modules) const {
    project().change(std::move(modules));
    WVBAApp::instance().projectsChanged();
  }
  const fs::path& path() const { return path_; }

 private:
  fs::path path_;
};

class coVGGMPMacro : public ProjectBound {
 public:
  coVGGMPMacro(const coVGGlobalDocument& document, std::string name)
      : ProjectBound(type(), document), name_(std::move(name)) {}
  static const com::Class& type();

  const std::string& name() const { return name_; }
  VARIANT run(const com::Rest& arguments);
  void edit();
  void remove();

 private:
  std::pair<std::string, std::string> parts() const {
    const std::size_t dot = name_.find('.');
    return {name_.substr(0, dot), name_.substr(dot + 1)};
  }
  std::string name_;
};

VARIANT runIn(coVGGlobalDocument& project, const std::string& module, const std::string& macro,
              const com::Rest& arguments) {
  if (!project.needPermission()) com::fail(E_ACCESSDENIED);
  auto outcome = WVBAApp::instance().run(project, module, macro, arguments);
  if (outcome.fault) {
    constexpr int cantBeDone = 17;
    const int number = outcome.fault->number ? outcome.fault->number : cantBeDone;
    // Macros may raise numbers of their own.
    const bool isBasic = number > 0 && number <= 0xFFFF;
    throw com::Error(isBasic ? com::basicError(number) : number, outcome.fault->text,
                     outcome.fault->source);
  }
  return std::move(outcome.result);
}

VARIANT coVGGMPMacro::run(const com::Rest& arguments) {
  const auto [module, macro] = parts();
  return runIn(project(), module, macro, arguments);
}
void coVGGMPMacro::edit() {
  const auto [module, macro] = parts();
  int line = 0;
  for (const auto& each : project().macros()) {
    if (com::sameName(each.module, module) && com::sameName(each.name, macro)) line = each.line;
  }
  WVBAApp::instance().showInEditor(project(), module, line);
}

/// With the comment above it.
void coVGGMPMacro::remove() {
  const auto [module, macro] = parts();
  std::vector<macros::StoredModule> modules = writable().content().modules;
  const auto home = std::ranges::find_if(
      modules, [&, &name = module](const auto& each) { return com::sameName(each.name, name); });
  if (home != modules.end()) {
    std::string left;
    for (const auto& [name, text] : macros::proceduresOf(home->text))
      if (!com::sameName(name, macro)) left += text;
    if (left.size() != home->text.size()) {
      home->text = std::move(left);
      return change(std::move(modules));
    }
  }
  com::fail(E_FAIL, texts::macrosNoSuch, {name_});
}

class coVGGMPMacros : public ProjectBound {
 public:
  explicit coVGGMPMacros(const coVGGlobalDocument& document) : ProjectBound(type(), document) {}
  static const com::Class& type();

  std::int32_t count() const { return std::int32_t(names().size()); }
  ComPtr<coVGGMPMacro> item(const VARIANT& index) const {
    const std::vector<std::string> all = names();
    const auto isNamed = [](const std::string& name, const std::string& wanted) {
      const bool isWhole = wanted.find('.') != wanted.npos;
      return com::sameName(isWhole ? name : name.substr(name.find('.') + 1), wanted);
    };
    return makeCom<coVGGMPMacro>(project(), all[placeOf(all, index, isNamed)]);
  }
  ComPtr<com::Items> each() const {
    return com::itemsOf(
        names(), [&](const std::string& name) { return makeCom<coVGGMPMacro>(project(), name); });
  }
  /// One that is there already stays as it is.
  ComPtr<coVGGMPMacro> add(const std::string& name) {
    if (!isName(name)) com::fail(E_FAIL, texts::macrosBadName, {name});
    constexpr auto home = "Macros";
    const std::string full = std::string(home) + "." + name;
    const std::vector<std::string> all = names();
    if (std::ranges::any_of(all, [&](const auto& each) { return com::sameName(each, full); }))
      return makeCom<coVGGMPMacro>(project(), full);
    std::vector<macros::StoredModule> modules = writable().content().modules;
    auto module = std::ranges::find_if(
        modules, [](const auto& each) { return com::sameName(each.name, home); });
    if (module == modules.end()) module = modules.insert(module, {.name = home});
    // A project with two of the same name doesn't run.
    const auto hasName = [&](const auto& each) { return com::sameName(each.name, name); };
    if (std::ranges::any_of(macros::proceduresOf(module->text), hasName))
      com::fail(E_FAIL, texts::macrosExists, {name});
    module->text += (module->text.empty() ? "Sub " : "\nSub ") + name + "()\n\nEnd Sub\n";
    change(std::move(modules));
    return makeCom<coVGGMPMacro>(project(), full);
  }

 private:
  std::vector<std::string> names() const {
    std::vector<std::string> names;
    for (const auto& macro : project().macros()) names.push_back(macro.module + "." + macro.name);
    return names;
  }
};

class coVGGMPProject : public ProjectBound {
 public:
  explicit coVGGMPProject(const coVGGlobalDocument& document) : ProjectBound(type(), document) {}
  static const com::Class& type();

  std::string name() const { return project().GetProjectName(); }
  void setName(const std::string& name) {
    coVGGlobalDocument& project = writable();
    const std::string before = projects().callNameOf(project) + ".";
    project.rename(name);
    macroCommands().rename(before, projects().callNameOf(project) + ".");
    WVBAApp::instance().projectsChanged();
  }
  std::string displayName() const {
    const macros::StoredProject& content = project().content();
    return content.description.empty() ? content.name
                                       : content.description + " (" + content.name + ")";
  }
  ComPtr<coVGGMPMacros> macros() const { return makeCom<coVGGMPMacros>(project()); }
  void unload() {
    coVGGlobalDocument* const document = find();
    if (document && !projects().Close(*document))
      throw com::Error(E_FAIL, document->SaveToFile().reason());
  }
  std::string fileName() const { return path().filename().string(); }
  std::string filePath() const { return (path().parent_path() / "").string(); }
  std::string fullName() const { return path().string(); }
};

class coVGGMPProjects : public com::Object {
 public:
  coVGGMPProjects() : Object(type()) {}
  static const com::Class& type();

  std::int32_t count() const { return std::int32_t(projects().all().size()); }
  ComPtr<coVGGMPProject> item(const VARIANT& index) const {
    const auto& all = projects().all();
    const auto isNamed = [](const auto& project, const std::string& wanted) {
      return equalsIgnoringCase(project->GetProjectName(), wanted);
    };
    return makeCom<coVGGMPProject>(*all[placeOf(all, index, isNamed)]);
  }
  ComPtr<com::Items> each() const {
    return com::itemsOf(projects().all(),
                        [&](const auto& project) { return makeCom<coVGGMPProject>(*project); });
  }

  ComPtr<coVGGMPProject> load(const std::string& file, bool copies, bool global) {
    fs::path path = placeFor(file, global);
    const fs::path folder = folderOf(global);
    if (copies && path.parent_path() != folder) {
      const fs::path copy = folder / path.filename();
      std::error_code failed;
      fs::create_directories(folder, failed);
      // A macro may bring its library along each time. Another file of the name holds other macros.
      if (!hasSameContent(path, copy) && !fs::copy_file(path, copy, failed))
        com::fail(E_FAIL, texts::macrosNotCopied, {copy.string()});
      path = copy;
    }
    Result why;
    const coVGGlobalDocument* const opened = projects().Open(path, why);
    if (!opened) throw com::Error(E_FAIL, why.reason());
    return makeCom<coVGGMPProject>(*opened);
  }

  ComPtr<coVGGMPProject> create(const std::string& name, bool global, const std::string& file) {
    if (!isName(name)) com::fail(E_INVALIDARG, texts::macrosBadName, {name});
    const fs::path path = placeFor(file.empty() ? name + ".gmp" : file, global);
    std::error_code none;
    if (fs::exists(path, none)) com::fail(E_FAIL, texts::macrosExists, {path.string()});
    auto document = coVGGlobalDocument::CreateNew(WVBAApp::instance(), path);
    document->rename(name);
    if (const Result written = document->SaveToFile(); !written)
      throw com::Error(E_FAIL, written.reason());
    return makeCom<coVGGMPProject>(*projects().add(std::move(document)));
  }

 private:
  static fs::path folderOf(bool global) {
    return global ? GetGlobalMacroFolder() : GetUserGlobalMacroFolder();
  }
  static fs::path placeFor(const fs::path& file, bool global) {
    return file.has_parent_path() ? file : folderOf(global) / file;
  }
};

class coVGGMPManager : public com::Object {
 public:
  coVGGMPManager() : Object(type()) {}
  static const com::Class& type();

  std::string path() const { return (GetGlobalMacroFolder() / "").string(); }
  std::string userPath() const { return (GetUserGlobalMacroFolder() / "").string(); }
  ComPtr<coVGGMPProjects> all() const { return makeCom<coVGGMPProjects>(); }
  VARIANT run(const std::string& project, const std::string& macro, const com::Rest& arguments) {
    const std::size_t dot = macro.find('.');
    if (dot == macro.npos || dot == 0 || dot + 1 == macro.size())
      com::fail(E_FAIL, texts::macrosNoModule, {macro});
    coVGGlobalDocument* found = projects().findCalled(project);
    if (!found) found = projects().findProject(project);
    if (!found) com::fail(E_FAIL, texts::macrosNoSuch, {project});
    return runIn(*found, macro.substr(0, dot), macro.substr(dot + 1), arguments);
  }
};

const com::Class& coVGGMPMacro::type() {
  using M = coVGGMPMacro;
  static const com::Class type("GMPMacro",
                               {
                                   com::property("Name", &M::name, "", com::isDefault),
                                   com::method("Run", &M::run, "Parameters", com::ungrouped),
                                   com::method("Edit", &M::edit),
                                   com::method("Delete", &M::remove),
                               });
  return type;
}
const com::Class& coVGGMPMacros::type() {
  using M = coVGGMPMacros;
  static const com::Class type("GMPMacros",
                               {
                                   com::property("Count", &M::count),
                                   com::property("Item", &M::item, "Index", com::isDefault),
                                   com::property("_NewEnum", &M::each),
                                   com::method("Add", &M::add, "Name"),
                               });
  return type;
}
const com::Class& coVGGMPProject::type() {
  using P = coVGGMPProject;
  static const com::Class type("GMPProject",
                               {
                                   com::property("Name", &P::name, &P::setName, "", com::isDefault),
                                   com::property("DisplayName", &P::displayName),
                                   com::property("Macros", &P::macros),
                                   com::method("Unload", &P::unload),
                                   com::property("FileName", &P::fileName),
                                   com::property("FilePath", &P::filePath),
                                   com::property("FullName", &P::fullName),
                               });
  return type;
}
const com::Class& coVGGMPProjects::type() {
  using P = coVGGMPProjects;
  static const com::Class type(
      "GMPProjects", {
                         com::property("Count", &P::count),
                         com::property("Item", &P::item, "Index", com::isDefault),
                         com::property("_NewEnum", &P::each),
                         com::method("Load", &P::load, "FileName, CopyFile=False, Global=False"),
                         com::method("Create", &P::create, "Name, Global=False, FileName=\"\""),
                     });
  return type;
}
const com::Class& coVGGMPManager::type() {
  using M = coVGGMPManager;
  static const com::Class type(
      "GMPManager",
      {
          com::property("GMPPath", &M::path),
          com::property("UserGMPPath", &M::userPath),
          com::property("Projects", &M::all),
          com::method("RunMacro", &M::run, "ProjectName, MacroName, Parameters", com::ungrouped),
      });
  return type;
}

}  // namespace

ComPtr<IDispatch> CreateGMPManagerObject() {
  return makeCom<coVGGMPManager>();
}
