/*
 * Supplies the folder menu commands for FTP sites: connecting to one, entering it through its
 * link, keeping it, uploading files and saving one. addSiteCommands() registers each with a test
 * that decides whether it is offered. Run functions such as KeepLink() and Upload() rely on that
 * test having passed and use the site or link without checking again. Work on the server goes
 * through wait() or scrapbook::waitForChange(), which hand it a progress object.
 */
#include "module/sites/SiteCommands.h"

#include <cerrno>

#include "application/Status.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "folders/Folder.h"
#include "module/app/Messages.h"
#include "module/controls/Busy.h"
#include "module/docview/files/Opening.h"
#include "module/scrapbook/Fetching.h"
#include "module/scrapbook/FolderCommands.h"
#include "module/scrapbook/FolderView.h"
#include "module/sites/LinkFiles.h"
#include "module/sites/SiteAccess.h"
#include "module/sites/SiteDialogs.h"
#include "module/sites/SiteFolder.h"
#include "module/sites/SitesFolder.h"
#include "names/texts/saving.h"
#include "names/texts/sites.h"
#include "tools/base/Creation.h"
#include "transfer/FtpListing.h"
#include "windows/dialogs/CFileDialog.h"

namespace sites {

namespace fs = std::filesystem;
using scrapbook::FolderChoice;

namespace {

const SiteFolder* siteOf(const FolderChoice& choice) {
  return dynamic_cast<const SiteFolder*>(choice.folder.get());
}

/// The one that is chosen, or else the one that is shown.
std::shared_ptr<const SiteFolder> targetOf(const FolderChoice& choice) {
  // One chosen folder is the target, and with nothing chosen it is the folder on show. A chosen
  // file or several items give null, as does a folder that isn't on a site.
  const bool isInside = choice.items.size() == 1 && choice.items.front().isFolder;
  if (!isInside && !choice.items.empty()) return nullptr;
  return std::dynamic_pointer_cast<const SiteFolder>(
      isInside ? folders::open(choice.items.front().address) : choice.folder);
}

/// The user sees how far it is and can stop it.
bool wait(const std::string& what, const std::function<Result(Progress&)>& work) {
  const Result done = answerStoppable<Result>(what, work);
  // A cancelled one brings no warning, since the user has stopped it himself.
  if (!done && !done.isCancelled()) ShowWarningText(done.reason());
  return done.ok();
}

void ConnectToNewSite(CWnd& owner, const FolderChoice&) {
  const auto wanted = AskSiteAddress();
  if (!wanted) return;
  const fs::path file = linkPathOf(wanted->host);
  const auto known = ReadLinkFile(file);
  // Just a site without a link is expected, so a failed first visit removes the link made below
  // but leaves one that was there before. This has to come before Navigate(), as the listing
  // reports whether the site was reached.
  if (!known) expectSite(wanted->host);
  // A known link stays temporary or lasting as it was; the dialog decides just whether the visit
  // is anonymous.
  SiteLink link = known.value_or(*wanted);
  link.isAnonymous = wanted->isAnonymous;
  if (const Result written = WriteLinkFile(file, link); !written)
    return ShowWarningText(written.reason());
  // Without this the login of an earlier visit would be used again, whatever the user has chosen
  // now.
  forgetAccess(link.host);
  if (auto* const view = dynamic_cast<scrapbook::FolderView*>(&owner))
    view->Navigate(std::make_shared<SiteFolder>(link.host, ""));
}

/// Of a link to a site, wherever that lies; none for other files.
std::optional<SiteLink> linkIn(const FolderChoice& choice) {
  const bool isOne = choice.items.size() == 1 && !choice.items.front().isFolder;
  return isOne ? ReadLinkFile(choice.folder->pathOf(choice.items.front())) : std::nullopt;
}

void EnterSite(CWnd& owner, const FolderChoice& choice) {
  if (auto* const view = dynamic_cast<scrapbook::FolderView*>(&owner))
    view->Navigate(std::make_shared<SiteFolder>(linkIn(choice)->host, ""));
}

bool isTemporary(const FolderChoice& choice) {
  const SiteFolder* const site = siteOf(choice);
  // Offered for the shown folder with nothing chosen in it, at any depth of the site, because the
  // link belongs to the host and not to the path.
  if (!site || !choice.items.empty()) return false;
  const auto link = ReadLinkFile(linkPathOf(site->host()));
  return link && link->isTemporary;
}

void KeepLink(CWnd&, const FolderChoice& choice) {
  const std::string& host = siteOf(choice)->host();
  const fs::path file = linkPathOf(host);
  // If the link file is gone, a new one is made, which is anonymous by the default in SiteLink.
  SiteLink link = ReadLinkFile(file).value_or(SiteLink{.host = host});
  link.isTemporary = false;
  if (const Result written = WriteLinkFile(file, link); !written)
    return ShowWarningText(written.reason());
  StatusSetMessageText(filled(loadString(texts::siteKept), {host}));
}

// Works in two steps: it first asks the server which of the names are taken, and sends the files
// once the user has agreed to replace those.
void Upload(CWnd& owner, const FolderChoice& choice) {
  const auto site = targetOf(choice);
  CFileDialog dialog(CFileDialog::For::openingSeveral, &owner);
  dialog.title = loadString(texts::siteUploadTitle);
  if (dialog.DoModal() != IDOK) return;
  const std::vector<fs::path> files(dialog.GetPathNames().begin(), dialog.GetPathNames().end());
  if (!saveOpenOnes(files)) return;
  std::vector<std::string> names, taken;
  for (const fs::path& file : files) names.push_back(file.filename().string());
  const std::string what = filled(loadString(texts::siteUploading), {site->host()});
  const bool isAnswered = wait(what, [&](Progress& progress) {
    auto answer = site->taken(names, progress);
    // The names leave the work through this variable, since wait() itself returns just success or
    // failure.
    if (answer) taken = *std::move(answer);
    return answer.result();
  });
  if (!isAnswered) return;
  std::string list;
  for (const std::string& name : taken) list += (list.empty() ? "" : ", ") + name;
  // An empty list means that no name is taken or that the server can't list its names. In the
  // second case replace() asks on its own.
  if (!taken.empty() &&
      AppMessageBox({.text = filled(loadString(texts::siteReplace), {list}),
                     .type = MB_YESNO | MB_ICONEXCLAMATION | MB_DEFBUTTON2}) != IDYES) {
    return;
  }
  // Who stops it need not wait until the server has its old files again.
  const Result sent = scrapbook::waitForChange(
      what, [=](Progress& progress) { return site->replace(files, progress); }, [] {});
  tools::report(sent);
  if (sent) StatusSetMessageText(filled(loadString(texts::siteUploaded), {site->host()}));
}

void SaveAs(CWnd& owner, const FolderChoice& choice) {
  const folders::Item& item = choice.items.front();
  CFileDialog dialog(CFileDialog::For::saving, &owner);
  // The name comes from the server, so it is turned into one for this machine before the dialog
  // proposes it.
  dialog.fileName = transfer::localNameOf(item.name);
  if (dialog.DoModal() != IDOK) return;
  const fs::path target = dialog.GetPathName();
  // Fetching over a file that is open would change it beneath its document.
  if (FindDocumentByPathName(target.string()))
    return ShowWarningText(filled(loadString(texts::saveIsOpen), {target.filename().string()}));
  const bool isThere =
      wait(filled(loadString(texts::siteFetching), {item.name}), [&](Progress& progress) {
        // Where the server gave no size, the total is 0.
        progress.setTotal(item.size.value_or(0));
        return siteOf(choice)->fetchTo(item, target, progress);
      });
  if (isThere)
    StatusSetMessageText(filled(loadString(texts::siteFetched), {target.filename().string()}));
}

}  // namespace

void addSiteCommands() {
  scrapbook::addFolderCommand({.caption = texts::siteConnect,
                               .icon = "network-connect",
                               .isOffered =
                                   [](const FolderChoice& choice) {
                                     // The folder may be null, so it is tested before its address
                                     // is read.
                                     return choice.items.empty() && choice.folder &&
                                            choice.folder->address() == SitesFolder::place;
                                   },
                               .run = &ConnectToNewSite});
  scrapbook::addFolderCommand(
      {.caption = texts::siteEnter,
       .icon = "folder-remote",
       .isOffered = [](const FolderChoice& choice) { return linkIn(choice).has_value(); },
       .run = &EnterSite,
       .isForOpening = true});
  scrapbook::addFolderCommand({.caption = texts::siteKeep,
                               .icon = "bookmark-new",
                               .isOffered = &isTemporary,
                               .run = &KeepLink});
  scrapbook::addFolderCommand(
      {.caption = texts::siteUpload,
       .icon = "upload-media",
       .isOffered = [](const FolderChoice& c) { return targetOf(c) != nullptr; },
       .run = &Upload});
  scrapbook::addFolderCommand({.caption = texts::siteSaveAs,
                               .icon = "document-save-as",
                               .isOffered =
                                   [](const FolderChoice& choice) {
                                     // SaveAs() takes the first item unchecked, so exactly one
                                     // must be chosen, and it must be a file.
                                     return siteOf(choice) && choice.items.size() == 1 &&
                                            !choice.items.front().isFolder;
                                   },
                               .run = &SaveAs});
}

}  // namespace sites
