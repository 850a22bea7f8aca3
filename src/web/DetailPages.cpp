// What web pages are called, how their images are written, and how large all of it becomes.

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "module/dockers/WebPage.h"
#include "module/frame/OptionPages.h"
#include "module/web/AttributeGrid.h"
#include "module/web/Pictures.h"
#include "module/web/Statistics.h"
#include "module/web/WHTMLExpDlgPropSheet.h"
#include "names/dialogs/WebExportAdvanced.h"
#include "names/dialogs/WebExportImages.h"
#include "names/dialogs/WebExportPages.h"
#include "names/dialogs/WebExportSizes.h"
#include "names/texts/web.h"
#include "raster/Transform.h"
#include "windows/controls/CStatic.h"
#include "windows/controls/WCtrlContainerList.h"

namespace web {

namespace {

using Kind = GridColumn::Kind;

// Lists the pages to be published, with titles and file names that can be changed. Changes go at
// once into the publication of all pages, not into the chosen range, so they outlast a change of
// the range. places_ leads from a row to the page there.
class PagesPage : public WPropertyPage {
 public:
  explicit PagesPage(WHTMLExpDlgPropSheet& sheet)
      : WPropertyPage(dialogs::webExportPages, texts::htmlPages), sheet_(sheet) {}

  bool OnKillActive() override {
    // What is still being typed has to be ended while the page is active.
    table().EndEdit();
    return WPropertyPage::OnKillActive();
  }

  bool OnSetActive() override {
    // Made anew on each visit, as the range may have changed since. If the third and fourth of all
    // pages are wanted, this becomes {2, 3}, and row 0 stands for all.pages[2].
    places_.clear();
    const std::vector<PageToPublish>& all = sheet_.choice().all.pages;
    const auto wanted = sheet_.choice().wanted();
    for (std::size_t place = 0; place < all.size(); ++place) {
      // Without a page range that makes sense those of all pages.
      if (!wanted || std::ranges::count(wanted->pages, all[place].page, &PageToPublish::page) > 0)
        places_.push_back(place);
    }
    table().ResetContents();
    table().AppendRows(int(places_.size()));
    for (int row = 0; row < int(places_.size()); ++row) show(row);
    return WPropertyPage::OnSetActive();
  }

 protected:
  // The numbers of the columns, in the order in which OnInitDialog() adds them.
  enum Column { numberColumn, titleColumn, nameColumn };

  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<PagesPage>(WPropertyPage::GetMessageMap())
                                .notify(GRN_CELLCHANGED, pages, &PagesPage::OnEdited);
    return map;
  }

  bool OnInitDialog() override {
    table().AddColumns({{loadString(texts::htmlNumberColumn), Kind::text, 56},
                        {loadString(texts::htmlTitleColumn), Kind::editedText, 220},
                        {loadString(texts::htmlNameColumn), Kind::editedText}});
    return WPropertyPage::OnInitDialog();
  }

 private:
  using enum dialogs::WebExportPages::Control;

  WCtrlContainerList& table() { return *GetDlgItem<WCtrlContainerList>(pages); }

  void show(int row) {
    const PageToPublish& page = sheet_.choice().all.pages[places_[std::size_t(row)]];
    table().SetCell(numberColumn, row, {std::to_string(page.number)});
    table().SetCell(titleColumn, row, {page.title});
    table().SetCell(nameColumn, row, {page.fileName});
  }

  /// A name that is none, or that another page has, stays as it was.
  void OnEdited(NMGRID& edited) {
    Publication& all = sheet_.choice().all;
    // The cast makes a negative row huge, so that this one comparison catches it too.
    if (std::size_t(edited.row) >= places_.size()) return;
    const std::size_t place = places_[std::size_t(edited.row)];
    // Taken even if the file name in the same row is refused below.
    all.pages[place].title = table().GetCell(titleColumn, edited.row).text;
    const std::string name = webFileName(table().GetCell(nameColumn, edited.row).text);
    // The entry of the page itself is told by its address and passed over, or its present name
    // would count as taken. fileNames and pages go by the same index.
    const bool isTaken = std::ranges::any_of(all.fileNames, [&](const std::string& other) {
      return &other != &all.fileNames[place] && shareFiles(other, name);
    });
    // The name stands in two places that have to agree.
    if (!name.empty() && !isTaken) all.fileNames[place] = all.pages[place].fileName = name;
    // Shows what is stored now: the name as webFileName() made it, or the old one if it was
    // refused.
    show(edited.row);
    sheet_.forgetPreview();
  }

  WHTMLExpDlgPropSheet& sheet_;
  /// Of the listed pages, among all of the drawing.
  std::vector<std::size_t> places_;
};

/// One that shows what the preview has made.
class PreviewedPage : public WPropertyPage {
 public:
  PreviewedPage(WHTMLExpDlgPropSheet& sheet, int templateId, TextId caption)
      : WPropertyPage(templateId, caption), sheet_(sheet) {}

  bool OnSetActive() override {
    // The base class comes first; its answer is passed on whatever the preview holds.
    const bool isActive = WPropertyPage::OnSetActive();
    refresh();
    return isActive;
  }

 protected:
  const MessageMap& GetMessageMap() const override {
    // A page that was opened before the preview was ready gets filled by this message.
    static const auto map =
        MessageMapOf<PreviewedPage>(WPropertyPage::GetMessageMap())
            .message(WHTMLExpDlgPropSheet::previewReady, &PreviewedPage::refresh);
    return map;
  }

  // Called on each visit and whenever a preview is ready, so it has to replace what it showed
  // before. The list is empty as long as there is no preview.
  virtual void show(const std::vector<PageReport>& reports) = 0;

  WHTMLExpDlgPropSheet& sheet_;

 private:
  void refresh() {
    static const std::vector<PageReport> nothing;
    const auto* const reports = sheet_.preview();
    show(reports ? *reports : nothing);
  }
};

// Lists the pictures of the preview, whose names and formats can be changed, and shows the chosen
// one small beside its size. shown_ has an entry for each row in the same order. Changes go into
// ownPictures of the publication under the id of the picture, and the preview is then asked for
// again.
class ImagesPage : public PreviewedPage {
 public:
  explicit ImagesPage(WHTMLExpDlgPropSheet& sheet)
      : PreviewedPage(sheet, dialogs::webExportImages, texts::htmlPictures) {}

  bool OnKillActive() override {
    table().EndEdit();
    return PreviewedPage::OnKillActive();
  }

 protected:
  enum Column { nameColumn, formatColumn };
  using enum dialogs::WebExportImages::Control;

  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<ImagesPage>(PreviewedPage::GetMessageMap())
                                .notify(GRN_SELCHANGED, images, &ImagesPage::showChosen)
                                .notify(GRN_CELLCHANGED, images, &ImagesPage::OnEdited)
                                .command(options, [](ImagesPage& page) {
                                  // The result is left aside here; refresh() takes the reports
                                  // when the message comes.
                                  page.sheet_.askOptions(optionsOf::webImages);
                                  (void)page.sheet_.preview();
                                });
    return map;
  }

  bool OnInitDialog() override {
    // OnEdited() finds the choice again by this text, so two choices must not have the same name.
    const auto names = [](int) {
      std::vector<std::string> all;
      for (const NamedChoice& each : pictureChoices()) all.push_back(each.name);
      return all;
    };
    table().AddColumns({{loadString(texts::htmlPictureColumn), Kind::editedText},
                        {loadString(texts::htmlFormatColumn), Kind::choice, 110, names}});
    return PreviewedPage::OnInitDialog();
  }

  void show(const std::vector<PageReport>& reports) override {
    // Filled before the table changes, since a change of the selection there calls showChosen(),
    // which reads it.
    shown_.clear();
    for (const PageReport& report : reports) {
      for (const PageReport::Picture& picture : report.pictures) {
        // The size is known only from the list of files. A picture that isn't among them gets 0.
        const auto file = std::ranges::find(report.files, picture.name, &PageReport::File::name);
        shown_.push_back({picture, file != report.files.end() ? file->size : 0});
      }
    }
    std::vector<std::vector<GridCell>> rows;
    for (const Shown& each : shown_) {
      const auto& choices = pictureChoices();
      // A picture whose choice isn't offered has an empty format cell.
      const auto choice = std::ranges::find(choices, each.picture.choice, &NamedChoice::choice);
      rows.push_back({{each.picture.name}, {choice != choices.end() ? choice->name : ""}});
    }
    showRows(table(), rows);
    // Only when no row is current, so a new preview leaves the user in the same row.
    if (!rows.empty() && table().currentRow() < 0) table().SetCurrentSelection(nameColumn, 0);
    // The same row may now hold another picture, of which no change of the selection tells.
    showChosen();
  }

 private:
  struct Shown {
    // A copy, so that OnEdited() can change name and choice while the reports stay as they are.
    PageReport::Picture picture;
    std::uint64_t size = 0;
  };

  WCtrlContainerList& table() { return *GetDlgItem<WCtrlContainerList>(images); }

  void showChosen() {
    // No current row is negative and becomes huge here, so nothing counts as chosen. The empty
    // bitmap and text then clear what was shown.
    const auto row = std::size_t(table().currentRow());
    const Shown* const chosen = row < shown_.size() ? &shown_[row] : nullptr;
    CBitmap bitmap;
    std::string words;
    if (chosen) {
      constexpr PixelSize room{220, 220};
      const raster::Image& image = *chosen->picture.image;
      words = sizeWords(image, chosen->size);
      bitmap = shrunk(image, room);
    }
    GetDlgItem<CStatic>(preview)->SetBitmap(bitmap);
    SetDlgItemText(size, words);
  }

  /// The folder is that of the page, and the ending that of the format.
  static std::string plainName(const std::string& typed) {
    // Without a slash rfind() gives npos, and npos + 1 is 0, so the whole text is taken.
    const std::string page = webFileName(typed.substr(typed.rfind('/') + 1));
    // Up to two endings go. If webFileName() gives logo.PNG.htm, the stem is logo.PNG, whose
    // ending is one of a picture, and logo is left. From logo.v2.htm only the last goes, since .v2
    // is none of them.
    const std::filesystem::path name = std::filesystem::path(page).stem();
    const std::string ending = toLower(name.extension().string());
    const bool hasEnding =
        std::ranges::any_of(std::initializer_list<std::string>{".png", ".gif", ".jpg", ".jpeg"},
                            [&ending](const std::string& each) { return each == ending; });
    return hasEnding ? name.stem().string() : name.string();
  }

  void OnEdited(NMGRID& edited) {
    const auto row = std::size_t(edited.row);
    if (row >= shown_.size()) return;
    PageReport::Picture& picture = shown_[row].picture;
    // A reference into the publication: what is set in it below is kept there.
    auto& own = sheet_.choice().all.ownPictures[picture.id];
    const auto& choices = pictureChoices();
    const auto choice = std::ranges::find(choices, table().GetCell(formatColumn, edited.row).text,
                                          &NamedChoice::name);
    // Only what differs from the present state is stored, so changing the name alone doesn't fix
    // the format too, and the other way round.
    if (choice != choices.end() && choice->choice != picture.choice)
      own.choice = picture.choice = choice->choice;
    const std::string typed = table().GetCell(nameColumn, edited.row).text;
    // Compared with the whole name, folder and ending included, since that is what the cell shows.
    if (typed != picture.name) own.name = plainName(typed);
    // As the preview will show it, unless another picture has the name.
    picture.name = picture.name.substr(0, picture.name.rfind('/') + 1) +
                   (own.name.empty() ? plainName(picture.name) : own.name) +
                   endingOf(picture.choice.format);
    // The cell gets the full name back. If b is typed for images/a.png and the format has the
    // ending .gif, it shows images/b.gif.
    table().SetCell(nameColumn, edited.row, {picture.name});
    sheet_.forgetPreview();
    (void)sheet_.preview();
  }

  std::vector<Shown> shown_;
};

// Five settings as check boxes. They are copied into the boxes when the page opens and back when
// it is left; in between the settings don't follow the boxes. Whoever needs them earlier has to
// call take() first, as askOptions() does.
class AdvancedPage : public WPropertyPage {
 public:
  explicit AdvancedPage(WHTMLExpDlgPropSheet& sheet)
      : WPropertyPage(dialogs::webExportAdvanced, texts::htmlAdvanced), sheet_(sheet) {}

  bool OnSetActive() override {
    show();
    return WPropertyPage::OnSetActive();
  }

  bool OnKillActive() override {
    take();
    return WPropertyPage::OnKillActive();
  }

 protected:
  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<AdvancedPage>(WPropertyPage::GetMessageMap())
                                .command(options, &AdvancedPage::askOptions);
    return map;
  }

 private:
  using enum dialogs::WebExportAdvanced::Control;

  void askOptions() {
    // The options may change the same settings, and show() fills all boxes from them afterwards.
    // Ticks that were not stored before would be lost.
    take();
    sheet_.askOptions(optionsOf::webLayout);
    show();
  }

  void show() {
    const WHTMLExportSettings& settings = sheet_.choice().all.settings;
    CheckDlgButton(linkedFiles, settings.keepsLinkedFiles);
    CheckDlgButton(embeddedFonts, settings.embedsFonts);
    CheckDlgButton(scripts, settings.hasScripts);
    CheckDlgButton(namedRules, settings.hasNamedRules);
    CheckDlgButton(styleFile, settings.hasStyleFile);
    // With the page as one picture, both of these and the two below are disabled. Only the box for
    // linked files stays enabled in every layout.
    for (const int control : {int(scripts), int(embeddedFonts)})
      enableItem(control, settings.layout != Layout::picture);
    for (const int control : {int(namedRules), int(styleFile)})
      enableItem(control, settings.layout == Layout::styles);
  }

  // Reads disabled boxes too, so their ticks are still there when another layout enables them
  // again.
  void take() {
    WHTMLExportSettings& settings = sheet_.choice().all.settings;
    settings.keepsLinkedFiles = IsDlgButtonChecked(linkedFiles);
    settings.embedsFonts = IsDlgButtonChecked(embeddedFonts);
    settings.hasScripts = IsDlgButtonChecked(scripts);
    settings.hasNamedRules = IsDlgButtonChecked(namedRules);
    settings.hasStyleFile = IsDlgButtonChecked(styleFile);
    // Also when nothing has changed, since the boxes aren't compared with the settings.
    sheet_.forgetPreview();
  }

  WHTMLExpDlgPropSheet& sheet_;
};

// Shows how large the files of each page are and how long they take over several connections. Each
// page has a row for its total, then one for each file, then its links. Each row has an entry in
// about_ with the summary of its page, from which tell() fills the text beside the table.
class SizesPage : public PreviewedPage {
 public:
  explicit SizesPage(WHTMLExpDlgPropSheet& sheet)
      : PreviewedPage(sheet, dialogs::webExportSizes, texts::htmlStatistics) {}

  bool OnKillActive() override {
    sheet_.choice().all.settings.hasStatistics = IsDlgButtonChecked(statisticsPage);
    return PreviewedPage::OnKillActive();
  }

 protected:
  using enum dialogs::WebExportSizes::Control;

  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<SizesPage>(PreviewedPage::GetMessageMap())
                                .notify(GRN_SELCHANGED, sizes, &SizesPage::tell);
    return map;
  }

  bool OnInitDialog() override {
    std::vector<GridColumn> columns{{loadString(texts::htmlFileColumn), Kind::text},
                                    {loadString(texts::htmlSizeColumn), Kind::text, 108}};
    // A column for each connection behind the two fixed ones; addRow() fills them in the same
    // order.
    for (const Connection& each : connections) columns.push_back({each.name, Kind::text, 64});
    table().AddColumns(columns);
    CheckDlgButton(statisticsPage, sheet_.choice().all.settings.hasStatistics);
    return PreviewedPage::OnInitDialog();
  }

  void show(const std::vector<PageReport>& reports) override {
    table().ResetContents();
    about_.clear();
    for (const PageReport& report : reports) {
      // A page without a title goes by its file name.
      const std::string& title = report.title.empty() ? report.fileName : report.title;
      const std::string about =
          filled(loadString(texts::htmlPageSizes),
                 {title, std::to_string(report.files.size()), bytesText(report.size())});
      addRow(about, report.fileName + ": " + loadString(texts::htmlTotal), report.size());
      for (const PageReport::File& file : report.files)
        addRow(about, indent + file.name, file.size);
      // The heading stands only above links that exist. Like them, it has no size.
      if (!report.links.empty()) addRow(about, loadString(texts::htmlLinkColumn), {});
      for (const std::string& link : report.links) addRow(about, indent + link, {});
    }
    // The rows are new, so the summary must be set even if the selection didn't change.
    tell();
  }

 private:
  static constexpr const char* indent = "    ";

  static std::string bytesText(std::uint64_t bytes) {
    return filled(loadString(texts::htmlBytes), {std::to_string(bytes)});
  }

  WCtrlContainerList& table() { return *GetDlgItem<WCtrlContainerList>(sizes); }

  void addRow(const std::string& about, const std::string& name,
              std::optional<std::uint64_t> size) {
    // The count before a row is added is the index of the new one.
    const int row = table().GetRowCount();
    table().AppendRows();
    // Has to grow with the table, or tell() would show the summary of another page.
    about_.push_back(about);
    table().SetCell(0, row, {name});
    // No size leaves the other cells empty, while a file of 0 bytes still shows its 0.
    if (!size) return;
    table().SetCell(1, row, {bytesText(*size)});
    int column = 2;
    for (const Connection& each : connections)
      table().SetCell(
          column++, row,
          {filled(loadString(texts::htmlSeconds), {std::to_string(secondsFor(*size, each))})});
  }

  /// Of the page to which the chosen row belongs.
  void tell() {
    // With no row chosen the first page is described, and with an empty table nothing.
    const int row = std::max(table().currentRow(), 0);
    SetDlgItemText(about, row < int(about_.size()) ? about_[std::size_t(row)] : "");
  }

  std::vector<std::string> about_;
};

}  // namespace

// Each of these pages keeps a reference to the sheet, which therefore has to outlive it.
std::unique_ptr<CPropertyPage> makePagesPage(WHTMLExpDlgPropSheet& sheet) {
  return std::make_unique<PagesPage>(sheet);
}
std::unique_ptr<CPropertyPage> makeImagesPage(WHTMLExpDlgPropSheet& sheet) {
  return std::make_unique<ImagesPage>(sheet);
}
std::unique_ptr<CPropertyPage> makeAdvancedPage(WHTMLExpDlgPropSheet& sheet) {
  return std::make_unique<AdvancedPage>(sheet);
}
std::unique_ptr<CPropertyPage> makeSizesPage(WHTMLExpDlgPropSheet& sheet) {
  return std::make_unique<SizesPage>(sheet);
}

}  // namespace web
