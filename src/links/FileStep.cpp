#include "module/links/FileStep.h"

#include "module/controls/Busy.h"
#include "module/docview/files/Exporting.h"
#include "module/docview/tasks/DocThreadHost.h"
#include "windows/Report.h"

namespace links {

void doBesideWork(WVGDoc& document, FileStep step, std::function<void(const Result&)> then) {
  document.operations().WaitFor(
      std::move(step.caption), std::move(step.read),
      [change = std::move(step.change), then = std::move(then)](const Result& read) {
        const Result done = read ? change() : read;
        succeeds(done);
        if (then) then(done);
      });
}

Result doAndWait(const FileStep& step) {
  const Result read = answerStoppable<Result>(step.caption, step.read);
  return read ? step.change() : read;
}

}  // namespace links
