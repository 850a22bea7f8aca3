/*
 * Translates between the drop actions of Qt and the DROPEFFECT bits, one at a time or as sets.
 */
#include "windows/native/MimeData.h"

namespace native {

unsigned toEffect(Qt::DropAction action) {
  switch (action) {
    case Qt::CopyAction:
      return DROPEFFECT_COPY;
    // Qt's variant of moving, in which the target removes the original, is still a move to the
    // program.
    case Qt::MoveAction:
    case Qt::TargetMoveAction:
      return DROPEFFECT_MOVE;
    case Qt::LinkAction:
      return DROPEFFECT_LINK;
    default:
      return DROPEFFECT_NONE;
  }
}

unsigned toEffects(Qt::DropActions actions) {
  unsigned effects = DROPEFFECT_NONE;
  for (const Qt::DropAction action : {Qt::CopyAction, Qt::MoveAction, Qt::LinkAction})
    if (actions & action) effects |= toEffect(action);
  return effects;
}

Qt::DropActions toActions(unsigned effects) {
  Qt::DropActions actions;
  actions.setFlag(Qt::CopyAction, effects & DROPEFFECT_COPY);
  actions.setFlag(Qt::MoveAction, effects & DROPEFFECT_MOVE);
  actions.setFlag(Qt::LinkAction, effects & DROPEFFECT_LINK);
  return actions;
}

// Copying goes before moving, and moving before linking: DROPEFFECT_COPY | DROPEFFECT_MOVE gives
// CopyAction. Without a known bit the drop is ignored.
Qt::DropAction toAction(unsigned effect) {
  return effect & DROPEFFECT_COPY   ? Qt::CopyAction
         : effect & DROPEFFECT_MOVE ? Qt::MoveAction
         : effect & DROPEFFECT_LINK ? Qt::LinkAction
                                    : Qt::IgnoreAction;
}

}  // namespace native
