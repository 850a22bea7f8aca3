#include "module/web/WHTMLExpDlgPropSheet.h"
#include "module/web/ExportPresets.h"

#include <algorithm>

#include "base/Answering.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/Messages.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/OptionPages.h"
#include "module/web/ServerDialog.h"
#include "module/web/Statistics.h"
#include "names/texts/dialogs.h"
#include "names/texts/web.h"
#include "tools/base/Creation.h"
#include "windows/MessageLoop.h"
#include "windows/controls/CTabCtrl.h"

namespace web {

namespace fs = std::filesystem;

namespace {

/// The user is asked about one that is not there, and told about one that cannot be.
bool isFolderReady(const fs::path& folder) {
  if (folder.empty()) {
    ShowWarningById(texts::htmlNoFolder);
    return false;
  }
  std::error_code error;
  if (!isAnswering(folder)) {
    error = std::make_error_code(std::errc::timed_out);
  } else if (fs::is_directory(folder, error)) {
    return true;
  } else if (fs::exists(folder, error)) {
    error = std::make_error_code(std::errc::not_a_directory);
  } else if (AppMessageBox({.text = filled(loadString(texts::fileMakeFolder), {folder.string()}),
                            .type = MB_YESNO | MB_ICONQUESTION}) == IDYES) {
    fs::create_directories(folder, error);
  } else {
    return false;
  }
  if (error)
    ShowWarningText(filled(loadString(texts::htmlNotWritten), {folder.string(), error.message()}));
  return !error;
}

/// Passwords are asked for anew each time the program runs.
bool isServerKnown(const transfer::FtpServer& server) {
  return !server.name.empty() && (server.user.empty() || !server.password.empty());
}

bool mayReplace(const fs::path& folder, const Publication& publication) {
  std::vector<std::string> there;
  std::error_code none;
  const WHTMLExportSettings& settings = publication.settings;
  for (const PageToPublish& page : publication.pages) {
    std::vector<std::string> names{page.fileName};
    if (settings.hasStyleFile) names.push_back(fs::path(page.fileName).stem().string() + ".css");
    if (settings.hasStatistics) names.push_back(framesetNameOf(page.fileName));
    for (const std::string& name : names) {
      if (fs::exists(folder / name, none)) there.push_back(name);
    }
  }
  if (there.empty()) return true;
  constexpr std::size_t mostNamed = 3;
  std::string names = there.front();
  for (std::size_t i = 1; i < std::min(there.size(), mostNamed); ++i) names += ", " + there[i];
  if (there.size() > mostNamed)
    names =
        filled(loadString(texts::htmlMoreFiles), {names, std::to_string(there.size() - mostNamed)});
  return AppMessageBox({.text = filled(loadString(texts::htmlReplaceFiles), {names}),
                        .type = MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2}) == IDYES;
}

}  // namespace

WHTMLExpDlgPropSheet::WHTMLExpDlgPropSheet(WebExport& choice)
    : WPropertySheet(texts::htmlTitle), choice_(choice) {
  buttons = okButton | cancelButton | helpButton | applyButton;
  setOpenExport(&choice);
  for (const auto make : {&makeGeneralPage, &makePagesPage, &makeImagesPage, &makeAdvancedPage,
                          &makeSizesPage, &makeProblemsPage}) {
    AddPage(*pages_.emplace_back(make(*this)));
  }
}

WHTMLExpDlgPropSheet::~WHTMLExpDlgPropSheet() {
  setOpenExport(nullptr);
}

const MessageMap& WHTMLExpDlgPropSheet::GetMessageMap() const {
  static const auto map = MessageMapOf<WHTMLExpDlgPropSheet>(WPropertySheet::GetMessageMap())
                              .message(previewDone, &WHTMLExpDlgPropSheet::OnPreview)
                              .message(checkDone, &WHTMLExpDlgPropSheet::OnCheck);
  return map;
}

bool WHTMLExpDlgPropSheet::OnInitDialog() {
  const bool focusToFirst = WPropertySheet::OnInitDialog();
  SetDlgItemText(IDOK, loadString(texts::htmlPublish));
  SetDlgItemText(ID_APPLY_NOW, loadString(texts::htmlPublishAndStay));
  enableItem(ID_APPLY_NOW);
  check();
  // Who left to mend a problem goes on with the next one.
  WVGDoc* const document = GetActiveVGDoc();
  if (document && document->GetDocPrefs()->GetHTMLInProcessOfFixIssues()) {
    document->GetDocPrefs()->SetHTMLInProcessOfFixIssues(false);
    SetActivePage(GetPageCount() - 1);
  }
  return focusToFirst;
}

void WHTMLExpDlgPropSheet::forgetPreview() {
  isPreviewed_ = false;
  check();
}

void WHTMLExpDlgPropSheet::check() {
  const auto publication = choice_.wanted();
  const auto work = [publication = publication ? *publication : choice_.all, window = GetSafeHwnd(),
                     number = ++lastCheck_](Progress&) {
    ::PostMessage(window, checkDone, Check{number, problemsOf(publication)});
    return true;
  };
  tasks_.emplace_back(work);
}

void WHTMLExpDlgPropSheet::OnCheck(const Check& check) {
  if (check.number != lastCheck_) return;
  CTabCtrl& tabs = *GetDlgItem<CTabCtrl>(sheetTabs);
  const int tab = GetPageCount() - 1;
  const std::vector<Problem>& all = check.problems;
  tabs.SetItemText(tab, all.empty() ? loadString(texts::htmlProblems)
                                    : filled(loadString(texts::htmlProblemsFound),
                                             {std::to_string(all.size())}));
  tabs.SetItemIcon(tab, all.empty() ? "" : iconOf(all.front().level));
}

const std::vector<PageReport>* WHTMLExpDlgPropSheet::preview() {
  if (isPreviewed_) return reports_.get();
  isPreviewed_ = true;
  reports_.reset();
  std::erase_if(tasks_, [](const Task<bool>& task) { return task.isDone(); });
  for (Task<bool>& task : tasks_) task.progress().cancel();
  auto publication = choice_.wanted();
  if (!publication) return nullptr;
  const auto work = [publication = *std::move(publication), window = GetSafeHwnd(),
                     number = ++lastPreview_](Progress& progress) {
    Preview done{number, std::make_shared<std::vector<PageReport>>()};
    const auto folder = TemporaryFile::createFolder();
    if (folder) {
      if (auto output = OutputFolder::open(folder->path())) {
        if (auto written = writePages(publication, *output, progress))
          *done.reports = *std::move(written);
      }
    }
    if (!progress.isCancelled()) ::PostMessage(window, previewDone, std::move(done));
    return true;
  };
  tasks_.emplace_back(work);
  return nullptr;
}

void WHTMLExpDlgPropSheet::OnPreview(Preview& preview) {
  if (preview.number != lastPreview_ || !isPreviewed_) return;
  reports_ = std::move(preview.reports);
  GetActivePage()->SendMessage(previewReady);
}

bool WHTMLExpDlgPropSheet::isReady() {
  // What was typed last counts, and the first page has the folder.
  if (!GetActivePage()->OnKillActive()) return false;
  const auto refuse = [](const std::string& why) {
    ShowWarningText(why);
    return false;
  };
  const auto publication = choice_.wanted();
  if (!publication) return refuse(publication.reason());
  const std::string& pictures = choice_.all.settings.pictureFolder;
  if (!pictures.empty() && !staysInside(pictures))
    return refuse(filled(loadString(texts::htmlBadPictureFolder), {pictures}));
  if (!isFolderReady(choice_.folder)) {
    SetActivePage(0);
    return false;
  }
  if (!choice_.replaces && !mayReplace(choice_.folder, *publication)) return false;
  return !choice_.uploads || isServerKnown(choice_.server) || askForServer(choice_.server);
}

void WHTMLExpDlgPropSheet::OnOK() {
  if (isReady()) WPropertySheet::OnOK();
}

void WHTMLExpDlgPropSheet::leaveFor(document::NodeId object) {
  leftFor_ = object;
  if (WVGDoc* const document = GetActiveVGDoc())
    document->GetDocPrefs()->SetHTMLInProcessOfFixIssues(true);
  PostMessage(WM_COMMAND, IDCANCEL);
}

void WHTMLExpDlgPropSheet::askOptions(int page) {
  WVGDoc* const document = GetActiveVGDoc();
  if (!document) return;
  const WHTMLExportSettings before = settingsOf(*document);
  if (!ShowOptionsSheet(page)) return;
  // The sheet has pages for the drawing, too.
  Publication anew = publicationOf(*document);
  choice_.all.drawing = std::move(anew.drawing);
  choice_.all.seen = std::move(anew.seen);
  choice_.all.colours = std::move(anew.colours);
  choice_.all.sharpestMitre = anew.sharpestMitre;
  // What was not changed there stays as it was chosen here, or by a preset.
  using All = WHTMLExportSettings;
  const All now = settingsOf(*document);
  All& chosen = choice_.all.settings;
  const auto take = [&](auto... members) {
    ((now.*members == before.*members ? void() : void(chosen.*members = now.*members)), ...);
  };
  take(&All::layout, &All::pictures, &All::photographs, &All::isSmooth, &All::splittingSpace,
       &All::edgeSpace, &All::keepsBitmaps, &All::resamplesBitmaps, &All::textAsPicture,
       &All::tolerance, &All::hasClientMaps, &All::hasServerMaps, &All::areServerMapsCern,
       &All::link, &All::activeLink, &All::visitedLink, &All::underlinesLinks);
  forgetPreview();
}

void WHTMLExpDlgPropSheet::OnApply() {
  WVGDoc* const document = GetActiveVGDoc();
  if (!document || !isReady()) return;
  tools::report(remember(*document, choice_));
  publish(*document, choice_, true);
}

}  // namespace web
