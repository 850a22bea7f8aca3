/*
 * Finds the handler for a command, a control's notice or a question about a command's state in the
 * target's message map, and runs it or only names its target.
 */
#include "windows/CCmdTarget.h"

const MessageMap& CCmdTarget::GetMessageMap() const {
  static const MessageMap empty;
  return empty;
}

bool CCmdTarget::OnCmdMsg(UINT id, int code, CCmdUI* ui, CommandHandlerInfo* info) {
  const MessageMap& map = GetMessageMap();
  if (code == CN_UPDATE_COMMAND_UI) {
    const auto* handler = map.findUpdate(id);
    if (!handler || !ui) return false;
    if (info) {
      info->target = this;
      return true;
    }
    (*handler)(*this, *ui);
    // After ContinueRouting this is false, so that the caller goes on to the next target. Taking
    // the flag also clears it for that one.
    return !ui->takeContinue();
  }
  const auto* handler = code == CN_COMMAND ? map.findCommand(id) : map.findControl(id, code);
  if (!handler) return false;
  if (info) {
    info->target = this;
  } else {
    (*handler)(*this, id);
  }
  return true;
}

void CCmdUI::DoUpdate(CCmdTarget& target, bool disableIfNoHandler) {
  target.OnCmdMsg(m_nID, CN_UPDATE_COMMAND_UI, this);
  if (!answered_ && disableIfNoHandler) {
    CommandHandlerInfo info;
    enabled_ = target.OnCmdMsg(m_nID, CN_COMMAND, nullptr, &info);
  }
}
