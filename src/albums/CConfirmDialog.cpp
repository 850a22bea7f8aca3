#include "module/albums/CConfirmDialog.h"

#include "names/dialogs/Confirm.h"

namespace albums {

namespace {

constexpr Answer all[] = {goOn, yes, retry, yesToAll, ok, ignoreAll, no, noToAll, stop};

/// The ids of the buttons leave room for OK and Cancel.
constexpr int idOf(Answer answer) {
  return int(answer) * 4;
}

}  // namespace

CConfirmDialog::CConfirmDialog(unsigned buttons, Answer usual, std::string title, std::string text)
    : CDialog(dialogs::confirm),
      buttons_(buttons),
      usual_(usual),
      title_(std::move(title)),
      text_(std::move(text)) {}

Answer CConfirmDialog::Ask(unsigned buttons, Answer usual, const std::string& title,
                           const std::string& text) {
  if (!(buttons & usual)) {
    for (const Answer each : {goOn, yes, retry, ok}) {
      if (buttons & each) return each;
    }
    return stop;
  }
  const int answer = CConfirmDialog(buttons, usual, title, text).DoModal();
  return answer > IDCANCEL ? Answer(answer / 4) : stop;
}

const MessageMap& CConfirmDialog::GetMessageMap() const {
  static const auto map = [this] {
    MessageMapOf<CConfirmDialog> map(CDialog::GetMessageMap());
    for (const Answer each : all)
      map.command(UINT(idOf(each)),
                  [id = idOf(each)](CConfirmDialog& dialog) { dialog.EndDialog(id); });
    return map;
  }();
  return map;
}

bool CConfirmDialog::OnInitDialog() {
  SetWindowText(title_);
  SetDlgItemText(dialogs::Confirm::question, text_);
  for (const Answer each : all) showItem(idOf(each), (buttons_ & each) != 0);
  SetDefID(idOf(usual_));
  GetDlgItem(idOf(usual_))->SetFocus();
  (void)CDialog::OnInitDialog();
  return false;
}

}  // namespace albums
