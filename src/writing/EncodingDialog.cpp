// Text from a file whose letters were taken for those of another country is read anew.

#include "base/Strings.h"
#include "document/KeyFrames.h"
#include "document/TUSR.h"
#include "document/operations/text/TextLog.h"
#include "filters/exchange/CodePages.h"
#include "module/docview/files/CodePages.h"
#include "module/writing/Writing.h"
#include "module/writing/WritingScope.h"
#include "names/commands.h"
#include "names/dialogs/TextEncoding.h"
#include "names/texts/operations.h"
#include "names/texts/writing.h"
#include "tools/base/Creation.h"
#include "tools/text/TextEditing.h"
#include "windows/controls/CComboBox.h"
#include "windows/dialogs/CDialog.h"

namespace {

constexpr std::size_t mostShown = 400;

class WEncodeText : public CDialog {
 public:
  explicit WEncodeText(std::string words)
      : CDialog(dialogs::textEncoding), words_(std::move(words)) {}

  int from = 0;
  int to = 0;

 protected:
  using enum dialogs::TextEncoding::Control;

  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<WEncodeText>(CDialog::GetMessageMap())
                                .control(CBN_SELCHANGE, taken, &WEncodeText::show)
                                .control(CBN_SELCHANGE, written, &WEncodeText::show);
    return map;
  }

  bool OnInitDialog() override {
    for (const int id : {int(taken), int(written)}) {
      CComboBox& list = *GetDlgItem<CComboBox>(id);
      fillCodePages(list, loadString(texts::encodingUnicode));
      // Western European is what most programs take for granted.
      list.SetCurSel(1);
    }
    show();
    return CDialog::OnInitDialog();
  }

 private:
  void show() {
    from = codePageIn(*GetDlgItem<CComboBox>(taken));
    to = codePageIn(*GetDlgItem<CComboBox>(written));
    SetDlgItemText(preview, filters::readAnew(words_, from, to));
  }

  std::string words_;
};

/// Stretch by stretch, so that all letters keep their look.
std::shared_ptr<const text::Story> readAnew(const std::shared_ptr<const text::Story>& before,
                                            text::Range range, int from, int to) {
  std::shared_ptr<const text::Story> story = before;
  for (int paragraph = story->paragraphCount(); paragraph-- > 0;) {
    const int start = story->position({paragraph, 0});
    int end = std::min(story->paragraph(paragraph).length(), range.end - start);
    while (end > 0 && start + end > range.begin) {
      const text::Paragraph& now = story->paragraph(paragraph);
      int begin = end - 1;
      while (begin > 0 && start + begin > range.begin &&
             now.formatAt(begin - 1) == now.formatAt(end - 1)) {
        --begin;
      }
      const text::Range piece{start + begin, start + end};
      const std::string old = story->text(piece);
      const std::string fresh = filters::readAnew(old, from, to);
      if (fresh != old) story = story->replace(piece, fresh, {}, true).story;
      end = begin;
    }
  }
  const int rest = before->length() - range.end;
  return text::directed({story, range, {range.begin, story->length() - rest}});
}

void encodeText(WVGDoc& document) {
  text::Range chosen;
  if (const TEXT* const edited = textInHand(document)) chosen = edited->GetSelection();
  tools::endTextEditing();
  const std::vector<document::NodeId> selected = document::selectedNow(document);
  const WNodeHandle text = selected.empty() ? WNodeHandle() : document.handle(selected.front());
  const auto before = recordOfText(text);
  if (!before) return;
  const document::Version& version = document.version();
  if (!isFree(version, *version.find(text.GetStaticID()), document::toChange))
    return tools::report(document::refused(texts::operationNoObject));
  if (chosen.isEmpty()) chosen = {0, before->story->length()};
  WEncodeText dialog(
      before->story->text({chosen.begin, std::min(chosen.end, chosen.begin + int(mostShown))}));
  if (dialog.DoModal() != IDOK) return;
  const auto story = readAnew(before->story, chosen, dialog.from, dialog.to);
  if (*story == *before->story) return;
  tools::report(LogTextEdit(text, story));
}

}  // namespace

void addEncodingCommand(DocumentCommands& map) {
  map.command(cmd::textEncoding, &encodeText);
}
