/*
 * Offers commands that open web pages: fixed ones for the product with addresses from the
 * settings, and a list of the user's from a text file. offer() is the one place that fills
 * addresses(); show() and update() look commands up there. offerWebPages() can run again, since
 * each command is withdrawn before it is offered anew.
 */
#include "module/help/WebPages.h"

#include "application/DesktopOpener.h"
#include "base/Files.h"
#include "base/Folders.h"
#include "base/Settings.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "framework/Commands.h"
#include "names/commands.h"
#include "names/texts/help.h"
#include "tools/base/Creation.h"

namespace {

// 65536, the limit given to readFile().
constexpr std::size_t longestList = 1 << 16;

// Both the offering and the handlers walk through this table, so a new row gets both.
constexpr struct {
  UINT command;
  const char* setting;
  TextId caption;
} ofProduct[] = {{cmd::productSupportPage, "Support", texts::supportPage},
                 {cmd::productWebsite, "Product", texts::productPage},
                 {cmd::productUpdatesPage, "Updates", texts::updatesPage}};

// Holds just the commands whose address offer() has accepted, so being in it means being enabled.
std::map<UINT, std::string>& addresses() {
  static std::map<UINT, std::string> all;
  return all;
}

void offer(UINT command, const std::string& caption, const std::string& address) {
  // The old entry goes before the new address is checked; a refused or empty one thus leaves the
  // command without a page.
  framework::Commands::withdraw(command);
  addresses().erase(command);
  // A list may come from anybody, and the desktop would also start programs.
  if (!address.starts_with("https://") && !address.starts_with("http://")) return;
  addresses()[command] = address;
  framework::Commands::offer({.id = command,
                              .caption = caption,
                              .icon = "web",
                              .tip = filled(loadString(texts::opensWebPage), {address})});
}

void show(WVGApp&, UINT command) {
  const auto found = addresses().find(command);
  if (found != addresses().end()) tools::report(openWithDesktop(found->second));
}

void update(WVGApp&, CCmdUI& ui) {
  updateCommandEnable(ui, addresses().contains(ui.m_nID));
}

/// "Name<Tab>address" in each line.
std::vector<std::string> linesOfLinks() {
  std::string file = g_pVGApp->GetAppPrefs().GetWebLinksFile();
  if (file.empty()) file = folders::find("WebLinks.txt");
  const auto text =
      file.empty() ? Outcome<std::string>(std::string()) : readFile(file, longestList);
  // A file that can't be read counts as a list without links.
  return text ? split(*text, '\n') : std::vector<std::string>();
}

}  // namespace

void offerWebPages() {
  const Settings settings(g_pVGApp->settingsFile());
  // A missing setting becomes an empty address, which offer() turns down.
  for (const auto& page : ofProduct)
    offer(page.command, loadString(page.caption),
          settings.text("Web pages", page.setting).value_or(""));
  // Ids are given out in the order of the lines. Those left over at the end are offered with
  // nothing, which removes links of an earlier, longer list.
  UINT command = cmd::firstWebLink;
  for (const std::string& line : linesOfLinks()) {
    const std::vector<std::string> fields = split(line, '\t');
    // A line without exactly one tab is skipped and uses up no id. Lines beyond the last id are
    // dropped.
    if (fields.size() == 2 && command <= cmd::lastWebLink)
      offer(command++, fields[0], std::string(trimmed(fields[1])));
  }
  while (command <= cmd::lastWebLink) offer(command++, {}, {});
}

void addWebCommands(AppCommands& map) {
  for (const auto& page : ofProduct) map.command(page.command, &show).update(page.command, &update);
  // The whole range gets handlers at once, however many links the file has.
  map.commands(cmd::firstWebLink, cmd::lastWebLink, &show)
      .updates(cmd::firstWebLink, cmd::lastWebLink, &update);
}
