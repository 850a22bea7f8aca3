// Macros: written by the user, kept in drawings or for all of them, and run by commands and events.
// Nothing of this is made before there is a macro or somebody wants to write one.

#include "base/Strings.h"
#include "framework/HelpWindow.h"
#include "macros/Reference.h"
#include "module/app/Messages.h"
#include "module/app/Moments.h"
#include "module/docservices/Pasting.h"
#include "module/frame/PropertyFields.h"
#include "module/macros/Automation.h"
#include "module/macros/MacroBench.h"
#include "module/macros/MacroCommands.h"
#include "module/macros/OptionsPage.h"
#include "module/macros/Plugins.h"
#include "module/macros/ProgramEvents.h"
#include "module/macros/ScriptManager.h"
#include "module/macros/Scripts.h"
#include "module/macros/WVBAApp.h"
#include "names/texts/macros.h"

namespace {

void installScripts() {
  addCommands<WVGApp>([](AppCommands& map) {
    map.command(cmd::runScript, [](WVGApp&) { LaunchScriptCommand(); });
  });
  addFields([](WCmnUI_FrameWrkMgr& frame) {
    frame.registerDocker({.id = scriptManagerPanel,
                          .make = framework::panel<CScriptManager2>(),
                          .command = cmd::scripts});
  });
  addFileAction([](WVGDoc& document, const std::string& path, std::optional<Point> drop) {
    if (!IsScriptFile(path) && !IsCompiledScript(path)) return false;
    // It comes with others, in the middle of a step, and may close the drawing.
    whenAtRest([&key = document.key(), path, drop] {
      if (auto* const open = static_cast<WVGDoc*>(key.document()))
        RunScriptDroppedOnObject(*open, path, drop);
    });
    return true;
  });
  offerAtStart([] { return RunEventScript(ScriptEvent::OnStart); });
  onOccasion([](const Announcement& announcement) {
    switch (announcement.occasion) {
      case Occasion::opened:
        RunEventScript(ScriptEvent::OnOpen, announcement.document);
        break;
      case Occasion::created:
        RunEventScript(ScriptEvent::OnNew, announcement.document);
        break;
      case Occasion::mayClose:
        RunEventScript(ScriptEvent::OnClose, announcement.document);
        break;
      case Occasion::mayPrint:
        RunEventScript(ScriptEvent::OnPrint, announcement.document);
        break;
      case Occasion::quitting:
        if (FindEventScriptFile(ScriptEvent::OnExit).empty()) break;
        g_pVGApp->CloseAllDocuments();
        RunEventScript(ScriptEvent::OnExit);
        break;
      default:
        break;
    }
    return true;
  });
}

}  // namespace

namespace macros {

void install() {
  addCommands<WVGApp>(&addMacroCommands);
  registerMacroOptions();
  registerPluginPage();
  nameMacroCommands();
  // Before bars are made, on which they may stand.
  addFields([](WCmnUI_FrameWrkMgr&) { macroCommands().read(); });
  onOccasion(
      [](const Announcement& announcement) { return WVBAApp::instance().hear(announcement); });
  installScripts();
  addHelpPage(objectsPage, [] {
    WVBAApp& host = WVBAApp::instance();
    if (!host.InitVBA(true)) return loadString(texts::macrosUnavailable);
    const auto& choices = automation().choices;
    return referenceOf(host.runtime().surroundings()) + (choices ? choices() : "");
  });
  onMoment(Moment::ready, [] {
    WVBAApp& host = WVBAApp::instance();
    const bool hasPlugins =
        std::ranges::any_of(CVBAPluginManager::files(), &CVBAPluginManager::isOn);
    if (hasPlugins || GlobalDocumentList::areNeededAtStart()) host.InitVBA(false);
    if (hasPlugins) {
      com::PluginStarts starts;
      const std::string troubles = pluginManager().LoadAll(starts);
      pluginManager().StartAll(starts);
      if (!troubles.empty()) whenAtRest([troubles] { ShowWarningText(troubles); });
    }
    host.FireEvent(applicationStart);
    macroCommands().removeAbsent();
  });
  // One process may start the program more than once, and not each start comes to its proper end.
  onMoment(Moment::started, [] { WVBAApp::instance().ExitVBAHost(); });
  onMoment(Moment::mustEnd, [] { WVBAApp::instance().keepTyped(); });
  onMoment(Moment::copying, [] { WVBAApp::instance().keepForCopies(); });
  onMoment(Moment::ended, [] {
    pluginManager().UnloadAll();
    WVBAApp::instance().ExitVBAHost();
  });
}

}  // namespace macros
