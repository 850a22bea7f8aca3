// What an operation answers: that it happened, or why it did not.
#pragma once

#include <optional>
#include <string>
#include <utility>

#include "base/TextId.h"

/// Success, or a failure with a text for the user. Success means that the thing has really
/// happened.
class [[nodiscard]] Result {
 public:
  Result() = default;

  static Result success() { return {}; }

  /// `reason` is a whole sentence that a user can read. `systemError` is an errno value, 0 for
  /// none.
  static Result failure(std::string reason, int systemError = 0);
  static Result failure(TextId reason, int systemError = 0);
  /// The user has stopped it himself, so that nobody has to tell him.
  static Result cancelled();
  static Result cancelled(TextId reason);

  bool ok() const { return !failed_; }
  explicit operator bool() const { return ok(); }

  const std::string& reason() const { return reason_; }
  int systemError() const { return systemError_; }
  bool is(TextId reason) const { return failed_ && text_ == reason; }
  bool isCancelled() const;

 private:
  bool failed_ = false;
  int systemError_ = 0;
  std::string reason_;
  TextId text_;
};

/// A value, or the failure that kept it from being made.
template <class Value>
class [[nodiscard]] Outcome {
 public:
  Outcome(Value value) : value_(std::move(value)) {}
  Outcome(Result failure) : result_(std::move(failure)) {}

  bool ok() const { return value_.has_value(); }
  explicit operator bool() const { return ok(); }

  Value& operator*() { return *value_; }
  const Value& operator*() const { return *value_; }
  Value* operator->() { return &*value_; }
  const Value* operator->() const { return &*value_; }

  const Result& result() const { return result_; }
  const std::string& reason() const { return result_.reason(); }

 private:
  std::optional<Value> value_;
  Result result_;
};
