// Asks how a drawing shall be published, and shows beforehand what that gives: images, sizes, and
// what would not work on the web.
#pragma once

#include <list>

#include "module/web/Preflight.h"
#include "module/web/WebExport.h"
#include "windows/dialogs/WPropertySheet.h"

namespace web {

class WHTMLExpDlgPropSheet : public WPropertySheet {
 public:
  explicit WHTMLExpDlgPropSheet(WebExport& choice);
  ~WHTMLExpDlgPropSheet() override;

  WebExport& choice() { return choice_; }

  /// The files as they would be now; nothing is written where the user wants them. Null while they
  /// are being made: then the page in front hears `previewReady`.
  const std::vector<PageReport>* preview();
  /// Something was chosen that gives other files.
  void forgetPreview();
  /// Closes the window, keeps what was chosen, and goes to an object of the drawing.
  void leaveFor(document::NodeId object);
  document::NodeId leftFor() const { return leftFor_; }
  /// Opens that page of the options. What is chosen there and can't be chosen here counts at once.
  void askOptions(int page);

  struct Preview {
    int number = 0;
    std::shared_ptr<std::vector<PageReport>> reports;
  };
  static constexpr MessageWith<Preview> previewDone{0x0464};
  struct Check {
    int number = 0;
    std::vector<Problem> problems;
  };
  static constexpr MessageWith<Check> checkDone{0x0465};
  static constexpr UINT previewReady = 0x5465;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;
  /// Publishes at once, and the window stays.
  void OnApply() override;

 private:
  /// Whether all that was chosen can be done; the user has been told what can't.
  bool isReady();
  void OnPreview(Preview& preview);
  /// The tab of the problems tells how many there are, before anybody looks there.
  void check();
  void OnCheck(const Check& check);

  WebExport& choice_;
  document::NodeId leftFor_ = document::noNode;
  std::vector<std::unique_ptr<CPropertyPage>> pages_;
  std::list<Task<bool>> tasks_;
  int lastPreview_ = 0;
  int lastCheck_ = 0;
  bool isPreviewed_ = false;
  std::shared_ptr<std::vector<PageReport>> reports_;
};

const char* iconOf(Problem::Level level);

std::unique_ptr<CPropertyPage> makeGeneralPage(WHTMLExpDlgPropSheet& sheet);
std::unique_ptr<CPropertyPage> makePagesPage(WHTMLExpDlgPropSheet& sheet);
std::unique_ptr<CPropertyPage> makeImagesPage(WHTMLExpDlgPropSheet& sheet);
std::unique_ptr<CPropertyPage> makeAdvancedPage(WHTMLExpDlgPropSheet& sheet);
std::unique_ptr<CPropertyPage> makeSizesPage(WHTMLExpDlgPropSheet& sheet);
std::unique_ptr<CPropertyPage> makeProblemsPage(WHTMLExpDlgPropSheet& sheet);

}  // namespace web
