// Where a macro goes on when a statement has failed.
#include <algorithm>

#include "macros/Execution.h"
#include "macros/library/Library.h"

namespace macros {

using com::Error;

const Instruction* Execution::statementOf(const Instruction* instruction, bool isNext) const {
  const Procedure& procedure = *frame().procedure;
  const auto place = std::uint32_t(instruction - procedure.code.data());
  auto line = std::ranges::upper_bound(procedure.lines, place, {}, &Procedure::Line::begin);
  if (!isNext && line != procedure.lines.begin()) --line;
  if (line == procedure.lines.end()) return &procedure.code.back();
  return procedure.code.data() + line->begin;
}

const Instruction* Execution::jumpOnError(const Instruction& i, const Instruction* next) {
  Frame& now = frame();
  if (!now.failed) throw Error(com::basicError(20));
  const Instruction* const failed = std::exchange(now.failed, nullptr);
  machine_.error_ = {};
  if (i.op == Op::resumeAt) return jumped(next, i.c);
  return statementOf(failed, i.op == Op::resumeBehind);
}

void Execution::remember(const Error& error, const Instruction* failed) {
  const Procedure& procedure = *frame().procedure;
  const auto [begin, line, number] = procedure.lineAt(std::size_t(failed - procedure.code.data()));
  ErrorState& state = machine_.error_;
  state.number = numberOf(error.code);
  state.description = error.text.empty() ? descriptionOf(state.number) : error.text;
  state.source =
      error.source.empty() || library::hasClass(error.source) ? program_.name : error.source;
  state.helpContext = error.helpContext;
  state.line = number;
  if (machine_.isFaultTold_) return;
  machine_.isFaultTold_ = true;
  machine_.fault_ = {state.number,   state.description, procedure.module->name,
                     procedure.name, {line, 0},         state.source};
}

const Instruction* Execution::recover(Error& error, const Instruction* next) {
  const Instruction* failed = next - 1;
  remember(error, failed);
  while (true) {
    Frame& now = frame();
    if (!now.failed && (now.handler || now.resumesNext)) {
      machine_.isFaultTold_ = false;
      // What the broken statement has left behind leads nowhere.
      for (std::size_t i = now.procedure->firstVariable; i < now.procedure->size; ++i) {
        if (now.values[i].isReference()) forget(now.values[i]);
      }
      if (now.resumesNext) {
        now.next = statementOf(failed, true);
      } else {
        now.failed = failed;
        now.next = now.handler;
      }
      return enter();
    }
    VARIANT* const values = now.values;
    now.failed = nullptr;
    machine_.pop();
    values[0].release();
    if (machine_.frames_.size() == floor_) throw Error(error);
    failed = frame().next - 1;
  }
}

}  // namespace macros
