#include "module/documentinfo/TextStatistics.h"

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/Reach.h"
#include "document/TUSR.h"
#include "document/preferences/WPrefsApp.h"
#include "module/documentinfo/ReportRows.h"
#include "module/docview/WVGDoc.h"
#include "names/dialogs/TextStatistics.h"
#include "names/texts/documentinfo.h"
#include "styles/WStyleList.h"
#include "tools/base/Creation.h"
#include "windows/controls/CRowsCtrl.h"
#include "windows/dialogs/CDialog.h"

namespace {

class StatisticsDialog : public CDialog {
 public:
  StatisticsDialog(documentinfo::Lines lines, const TXT_Statistics& texts, const WStyleList& styles,
                   bool isOfSelection)
      : CDialog(dialogs::textStatistics),
        lines_(std::move(lines)),
        texts_(texts),
        styles_(styles),
        isOfSelection_(isOfSelection) {}

 protected:
  using enum dialogs::TextStatistics::Control;

  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<StatisticsDialog>(CDialog::GetMessageMap())
                                .command(dialogs::TextStatistics::styles, &StatisticsDialog::show);
    return map;
  }

  bool OnInitDialog() override {
    SetDlgItemText(about, loadString(isOfSelection_ ? texts::textStatisticsSelected
                                                    : texts::textStatisticsDrawing));
    CheckDlgButton(dialogs::TextStatistics::styles, tools::preferences().GetShowStyleStatistics());
    GetDlgItem<CRowsCtrl>(rows)->SetColumns({{"", 0}, {"", 170}});
    GetDlgItem<CRowsCtrl>(rows)->SetModel(model_);
    show();
    return CDialog::OnInitDialog();
  }

 private:
  void show() {
    const bool showsStyles = IsDlgButtonChecked(dialogs::TextStatistics::styles) != 0;
    tools::preferences().SetShowStyleStatistics(showsStyles);
    model_->lines = lines_;
    if (showsStyles && !texts_.styles.empty()) {
      model_->lines.emplace_back();
      model_->lines.push_back({loadString(texts::textStatisticsByStyle), {}, true});
      std::map<std::string, int> counts;
      for (const auto& [style, count] : texts_.styles) {
        const WStylePtr known = styles_.GetStyle(style);
        counts[known && !known->IsDefault() ? style : std::string()] += count;
      }
      for (const auto& [style, count] : counts) {
        model_->lines.push_back({style.empty() ? loadString(texts::informationDefaultStyle) : style,
                                 std::to_string(count)});
      }
    }
    GetDlgItem<CRowsCtrl>(rows)->Refresh();
  }

  documentinfo::Lines lines_;
  const TXT_Statistics& texts_;
  const WStyleList& styles_;
  bool isOfSelection_;
  std::shared_ptr<ReportRows> model_ = std::make_shared<ReportRows>();
};

}  // namespace

void showTextStatistics(WVGDoc& document) {
  std::vector<document::NodeId> chosen;
  for (const document::NodeId each : nodesMeant(document.version(), document.selection().ids(), {},
                                                document::Partners::controls)) {
    const WNodeHandle first = firstFrameOf(document.handle(each));
    const document::NodeId id = first ? first.GetStaticID() : each;
    if (std::ranges::count(chosen, id) == 0) chosen.push_back(id);
  }
  Progress progress;
  documentinfo::Statistics found =
      documentinfo::collectStatistics(document.version(), progress, chosen);
  const bool isOfSelection = found.texts.artisticTexts + found.texts.paragraphTexts > 0;
  if (!isOfSelection) found = documentinfo::collectStatistics(document.version(), progress);
  StatisticsDialog(documentinfo::describe(documentinfo::Section::text, document, found),
                   found.texts, *document.version().data().styles, isOfSelection)
      .DoModal();
}
