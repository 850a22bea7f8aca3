// The instructions of the machine, one after the other.
#pragma once

#include "macros/Machine.h"

namespace macros {

/// Runs the frames above `floor` to their end.
class Execution {
 public:
  Execution(Machine& machine, RunningProject& project, std::size_t floor);
  void run();

 private:
  using Frame = Machine::Frame;

  VARIANT& at(Operand operand) const { return rooms_[operand >> roomShift][operand & placeMask]; }
  /// The variable itself where a parameter leads to one.
  VARIANT& variable(Operand operand) const {
    VARIANT& value = at(operand);
    return value.isReference() ? value.place() : value;
  }
  Frame& frame() const { return machine_.frames_.back(); }

  void steps();
  /// Goes on in the frame on top.
  const Instruction* enter() {
    const Frame& now = frame();
    rooms_[int(Room::frame)] = now.values;
    rooms_[int(Room::fields)] = now.me ? now.me->fields() : nullptr;
    return now.next;
  }
  static const Instruction* jumped(const Instruction* next, Operand distance) {
    return next + std::int32_t(distance);
  }
  /// The call of a procedure whose arguments stand from `a` on.
  const Instruction* enterProcedure(const Instruction& at, const Instruction* next);
  const Instruction* leave();
  void forgetError() {
    if (machine_.error_.number != 0) machine_.error_ = {};
  }
  void poll() {
    if (--patience_ == 0) {
      patience_ = mostPatience;
      machine_.checkStop();
    }
  }

  // What happens seldom, or takes long anyway.
  void doOther(const Instruction& instruction);
  void makeArray(const Instruction& instruction);
  void placeOf(const Instruction& instruction);
  VARIANT item(const VARIANT& object, VARIANT* given, std::size_t count, com::Use use);
  void setElement(VARIANT& array, std::size_t place, const VARIANT& value);
  void returnElement(const Instruction& instruction);
  void beginEach(const Instruction& instruction);
  bool nextEach(const Instruction& instruction);
  bool continues(const Instruction& instruction);
  void raiseEvent(const Instruction& instruction);
  const Instruction* jumpOnError(const Instruction& instruction, const Instruction* next);

  // Members.
  const Instruction* callMember(const Instruction& instruction, const Instruction* next);
  const Instruction* callOwn(Site& site, Instance& instance, const Instruction& instruction,
                             const Instruction* next);
  void bindOwn(Site& site, VARIANT* place);

  /// Where to go on after a failure; throws it on when nobody handles it.
  const Instruction* recover(com::Error& error, const Instruction* next);
  void remember(const com::Error& error, const Instruction* failed);
  /// The statement that an instruction belongs to, or the one behind it.
  const Instruction* statementOf(const Instruction* instruction, bool isNext) const;

  static constexpr int mostPatience = 2000;

  Machine& machine_;
  RunningProject& project_;
  const Program& program_;
  const std::size_t floor_;
  VARIANT* rooms_[4];
  int patience_ = mostPatience;
};

}  // namespace macros
