/*
 * Runs work of a component on a macro turn and tells the user when it fails; letDraw sends its
 * work the same way, with a step around it.
 */
#include "module/components/Deeds.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "document/OpenSteps.h"
#include "module/app/Messages.h"
#include "module/app/Moments.h"
#include "module/app/Occasions.h"
#include "module/docview/WVGDoc.h"
#include "module/macros/Guests.h"
#include "names/texts/components.h"

HRESULT components::letDo(const IComponent& component, const std::function<HRESULT()>& deed) {
  std::string reason;
  const HRESULT done = macros::letWork(com::MacrosTurn::Cause::user, [&] {
    try {
      return deed();
    } catch (const std::exception& error) {
      reason = error.what();
      throw;
    }
  });
  // An exception leaves its text in reason, so it is told even when the result is E_FAIL. Other
  // codes are told without a reason.
  if (SUCCEEDED(done) || (done == E_FAIL && reason.empty())) return done;
  // The text is put together now, because the component may be gone by the time it is shown.
  const auto tell =
      [text = filled(loadString(texts::componentFailed), {component.GetComponentName(), reason})] {
        ShowWarningText(text);
      };
  // It may have been in the middle of a step.
  com::MacrosTurn::now() ? tell() : whenAtRest(tell);
  return done;
}

HRESULT components::letDraw(const IComponent& component, WVGDoc& drawing,
                            const std::function<void()>& work) {
  const KeepsOpen keepsOpen(&drawing);
  return letDo(component, [&] {
    // When the work fails, it is closed with the component's turn.
    document::OpenSteps::begin(drawing);
    work();
    document::OpenSteps::end(drawing);
    return S_OK;
  });
}
