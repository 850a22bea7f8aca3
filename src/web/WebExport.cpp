#include "module/web/WebExport.h"

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <map>
#include <thread>

#include "application/Status.h"
#include "base/Answering.h"
#include "base/Folders.h"
#include "base/Settings.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/OneStep.h"
#include "filters/LinkedPictures.h"
#include "module/app/Messages.h"
#include "module/app/WVGApp.h"
#include "module/controls/Busy.h"
#include "module/dockers/WebPage.h"
#include "module/docview/PerDrawing.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/files/Exporting.h"
#include "module/docview/files/LettingOut.h"
#include "module/docview/tasks/LastingTasks.h"
#include "module/links/LinkOpening.h"
#include "module/web/LinkProperties.h"
#include "module/web/Markup.h"
#include "module/web/Pictures.h"
#include "names/texts/transfer.h"
#include "names/texts/web.h"
#include "print/PageRange.h"
#include "windows/Report.h"

namespace web {

namespace fs = std::filesystem;

namespace {

/// A run that writes into a folder, here or on a server. Those that come after it take their places
/// there when it has done so: they are what the user has wanted last.
struct Turn {
  static std::shared_ptr<Turn> in(const fs::path& folder) {
    static std::map<fs::path, std::vector<std::weak_ptr<Turn>>> all;
    std::vector<std::weak_ptr<Turn>>& here = all[folder];
    std::erase_if(here, &Turn::hasGone);
    auto turn = std::make_shared<Turn>();
    turn->before = here;
    here.push_back(turn);
    return turn;
  }
  /// Also without having written anything.
  static bool hasGone(const std::weak_ptr<Turn>& turn) {
    const std::shared_ptr<Turn> living = turn.lock();
    return !living || living->isOver;
  }
  void wait(const Progress& progress) const {
    while (!std::ranges::all_of(before, &Turn::hasGone) && !progress.isCancelled())
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }

  std::atomic<bool> isOver = false;
  std::vector<std::weak_ptr<Turn>> before;
};

fs::path placeOf(const transfer::FtpServer& server) {
  return fs::path(server.name + '/' + server.folder + '/').lexically_normal();
}

void upload(const std::string& title, const WebExport& choice, std::vector<std::string> files,
            transfer::Unseen unseen = transfer::Unseen::stays) {
  std::vector<transfer::FileToSend> all;
  // Pages come last, so that what they show is there before them.
  std::ranges::stable_partition(files, [](const std::string& name) {
    return !toLower(name).ends_with(".htm") && !toLower(name).ends_with(".html");
  });
  for (const std::string& name : files) all.push_back({choice.folder / name, name});
  const auto task = LastingTask::start(
      title,
      {.name = filled(loadString(texts::htmlUploading), {choice.server.name}),
       .work = [server = choice.server, all, unseen,
                turn = Turn::in(placeOf(choice.server))](Progress& progress) -> Result {
         turn->wait(progress);
         const Result sent = progress.isCancelled()
                                 ? Result::cancelled()
                                 : transfer::uploadFiles(server, all, progress, {}, unseen);
         turn->isOver = true;
         return sent;
       }},
      [title, choice, files, unseen](const Result& sent) {
        const std::string& server = choice.server.name;
        if (sent) return StatusSetMessageText(filled(loadString(texts::htmlUploaded), {server}));
        if (sent.isCancelled()) return;
        const auto agrees = [&](TextId question) {
          return AppMessageBox({.text = filled(loadString(question), {server}),
                                .type = MB_YESNO | MB_ICONEXCLAMATION | MB_DEFBUTTON2}) == IDYES;
        };
        if (sent.systemError() == transfer::notListed) {
          if (agrees(texts::transferReplaceUnseen))
            upload(title, choice, files, transfer::Unseen::isReplaced);
          return;
        }
        if (sent.systemError() != transfer::notEncrypted)
          return ShowWarningText(
              filled(loadString(texts::htmlUploadFailed), {server, sent.reason()}));
        WebExport plain = choice;
        plain.server.mayBePlain = true;
        if (agrees(texts::htmlPlainUpload)) upload(title, plain, files, unseen);
      });
  if (isDoneSoon([&task] { return task->isDone(); })) task->finish();
}

/// What the user has chosen for single pictures, and for which layout: another one parts the pages
/// in other ways.
struct OwnPictures {
  Layout layout = Layout::table;
  decltype(Publication::ownPictures) all;
};

OwnPictures& ownPicturesOf(const WVGDoc& document) {
  static PerDrawing<OwnPictures> known;
  return known.of(document);
}

}  // namespace

std::vector<fs::path> usualFolders(const WVGDoc& document) {
  std::error_code none;
  const fs::path site = folders::documents() / "Nubix" / "WebSite";
  fs::create_directories(site, none);
  std::vector<fs::path> all{g_pVGApp->GetAppPrefs().GetDestPath(), site};
  if (document.HasPathName()) all.push_back(fs::path(document.GetPathName()).parent_path());
  all.push_back(folders::documents());
  std::erase_if(all, [&](const fs::path& each) {
    return each.empty() || !isAnswering(each) || !fs::is_directory(each, none);
  });
  // The user hears then why nothing can be written there.
  if (all.empty()) all.push_back(folders::documents());
  return all;
}

Outcome<Publication> WebExport::wanted() const {
  Publication publication = all;
  const auto keep = [&publication](const std::function<bool(const PageToPublish&)>& isWanted) {
    std::erase_if(publication.pages, [&](const PageToPublish& page) { return !isWanted(page); });
  };
  if (range == Range::current || range == Range::selection)
    keep([this](const PageToPublish& page) { return page.page == currentPage; });
  if (range == Range::selection) publication.showOnly(selection);
  if (range == Range::some) {
    const auto pages = print::pagesIn(numbers, int(all.pages.size()));
    if (!pages) return pages.result();
    keep([&pages](const PageToPublish& page) {
      return std::ranges::count(*pages, page.number) > 0;
    });
  }
  return publication;
}

WebExport exportOf(WVGDoc& document) {
  const WPrefsApp& program = g_pVGApp->GetAppPrefs();
  const WPrefsDoc& preferences = document.version().preferences();
  WebExport choice;
  choice.all = publicationOf(document);
  if (const OwnPictures& own = ownPicturesOf(document); own.layout == choice.all.settings.layout)
    choice.all.ownPictures = own.all;
  choice.currentPage = document.version().data().activePage;
  choice.selection = partOf(document, ExportRange::selection).objects;
  choice.folder = usualFolders(document).front();
  choice.replaces = program.GetReplaceFiles();
  choice.opensBrowser = program.GetBrowsePage();
  choice.uploads = preferences.GetHTMLFTP();
  choice.server.name = preferences.GetFTPCurrentServer();
  choice.server.folder = preferences.GetFTPWorkFolder();
  if (!preferences.GetHTMLAnonymousLogin()) choice.server.user = preferences.GetUserName();
  return choice;
}

Result remember(WVGDoc& document, const WebExport& choice) {
  const WHTMLExportSettings& settings = choice.all.settings;
  ownPicturesOf(document) = {settings.layout, choice.all.ownPictures};
  WPrefsApp& program = g_pVGApp->GetAppPrefs();
  program.SetDestPath(choice.folder.string());
  addRecentText(Recent::folders, choice.folder.string());
  program.SetReplaceFiles(choice.replaces);
  program.SetBrowsePage(choice.opensBrowser);
  program.SetCreateStatsPage(settings.hasStatistics);
  program.SetImagePath(settings.hasFolderForEachPage    ? ""
                       : settings.pictureFolder.empty() ? "."
                                                        : settings.pictureFolder);
  Settings kept(g_pVGApp->settingsFile());
  kept.set(scriptsKey, scriptsName, std::int64_t(settings.hasScripts));
  (void)kept.save();
  WPrefsDoc& preferences = *document.GetDocPrefs();
  preferences.SetHTMLLayout(int(settings.layout));
  setUsualPictures(preferences, settings.pictures);
  preferences.SetAntiAlias(settings.isSmooth);
  preferences.SetKeepBitmapsDistict(settings.keepsBitmaps);
  preferences.SetResampleBitmaps(settings.resamplesBitmaps);
  preferences.SetTextAsGraphics(settings.textAsPicture);
  preferences.SetCSIM(settings.hasClientMaps);
  preferences.SetSSIM(settings.hasServerMaps);
  preferences.SetSSIMIsCERN(settings.areServerMapsCern);
  preferences.SetKeepImagesLinked(settings.keepsLinkedFiles);
  preferences.SetUseTrueDoc(settings.embedsFonts);
  preferences.SetUseIDForLayoutStyle(settings.hasNamedRules);
  preferences.SetUseFileForTextStyle(settings.hasStyleFile);
  preferences.SetHTMLFTP(choice.uploads);
  preferences.SetFTPCurrentServer(choice.server.name);
  preferences.SetFTPWorkFolder(choice.server.folder);
  preferences.SetHTMLAnonymousLogin(choice.server.user.empty());
  preferences.SetUserName(choice.server.user);
  return document::allOrNothing(document, [&] {
    Result done;
    const std::vector<std::string> usual = fileNamesOf(document);
    for (std::size_t i = 0; i < choice.all.pages.size() && done; ++i) {
      const PageToPublish& page = choice.all.pages[i];
      const WNodeHandle node = document.handle(page.page);
      if (!node) continue;
      WebPage web = webPageOf(document, node);
      web.title = page.title;
      // One that follows from the name of the drawing goes on doing so.
      if (page.fileName != usual[i]) web.fileName = page.fileName;
      done = setWebPage(document, node, web);
    }
    return done;
  });
}

namespace {

/// Only a run that writes the same pages stops one that is under way: others add theirs to what is
/// in the folder.
fs::path placeOf(const Publication& publication, const fs::path& folder) {
  fs::path place = folder;
  for (const PageToPublish& page : publication.pages) place /= page.fileName;
  return place;
}

/// The names of what was written.
Outcome<std::vector<std::string>> write(Publication publication, const filters::Outgoing& drawing,
                                        const fs::path& folder, const Turn& turn,
                                        filters::LinkedPictures& pictures, Progress& progress) {
  publication.drawing = drawing;
  publication.seen = drawing.seen(pictures, progress);
  std::erase_if(publication.pages, [&](const PageToPublish& page) {
    return !publication.seen.version().find(page.page);
  });
  auto output = OutputFolder::open(folder);
  if (!output) return output.result();
  const auto written = writePages(publication, *output, progress);
  if (!written) return written.result();
  turn.wait(progress);
  if (progress.isCancelled()) return Result::cancelled();
  const Result finished = output->finish();
  return finished ? Outcome(output->names()) : Outcome<std::vector<std::string>>(finished);
}

}  // namespace

void publish(WVGDoc& document, const WebExport& choice, bool isAwaited) {
  const auto publication = choice.wanted();
  if (!publication) return ShowWarningText(publication.reason());
  const std::string title = document.GetTitle();
  const fs::path first = choice.folder / firstFileOf(*publication);
  const auto files = std::make_shared<std::vector<std::string>>();
  const auto pictures = std::make_shared<filters::LinkedPictures>();
  letOut(document, publication->drawing.part(),
         {.announcement = {.occasion = Occasion::exporting,
                           .file = first.string(),
                           .flag = !publication->drawing.part().objects.empty(),
                           .isOnePage = publication->pages.size() < choice.all.pages.size(),
                           .isPublished = true},
          .caption = filled(loadString(texts::htmlPublishing), {title}),
          .place = placeOf(*publication, choice.folder),
          .write = [publication = *publication, folder = choice.folder, files, pictures,
                    turn = Turn::in(choice.folder)](const filters::Outgoing& drawing,
                                                    Progress& progress) -> Result {
            auto written = write(publication, drawing, folder, *turn, *pictures, progress);
            turn->isOver = true;
            if (written) *files = *std::move(written);
            return written.result();
          },
          .done =
              [title, choice, files, first] {
                StatusSetMessageText(
                    filled(loadString(texts::htmlPublished), {choice.folder.string()}));
                if (choice.opensBrowser)
                  links::openBesideWork("file://" + encodedPath(first.string()));
                if (choice.uploads) upload(title, choice, *files);
              },
          .pictures = pictures,
          .isAwaited = isAwaited});
}

}  // namespace web
