#include "module/app/Moments.h"

#include <deque>

namespace {

bool isAsking = false;

std::multimap<Moment, std::function<void()>>& works() {
  static std::multimap<Moment, std::function<void()>> all;
  return all;
}

std::deque<std::function<void()>>& waiting() {
  static std::deque<std::function<void()>> all;
  return all;
}

std::vector<std::function<bool()>>& offers() {
  static std::vector<std::function<bool()>> all;
  return all;
}

std::vector<std::function<void()>>& questions() {
  static std::vector<std::function<void()>> all;
  return all;
}

std::vector<std::function<bool()>>& escapes() {
  static std::vector<std::function<bool()>> all;
  return all;
}

std::vector<std::function<bool()>>& slices() {
  static std::vector<std::function<bool()>> all;
  return all;
}

}  // namespace

void onMoment(Moment moment, std::function<void()> work) {
  works().emplace(moment, std::move(work));
}

void tellMoment(Moment moment) {
  const auto [first, last] = works().equal_range(moment);
  for (auto each = first; each != last; ++each) each->second();
}

void whenAtRest(std::function<void()> work) {
  waiting().push_back(std::move(work));
}

bool isAnythingWaitingForRest() {
  return !waiting().empty();
}

void doWhatWaitsForRest() {
  // What this does may open a dialog, with idle turns of its own behind it.
  while (!waiting().empty()) {
    const std::function<void()> work = std::move(waiting().front());
    waiting().pop_front();
    work();
  }
}

void offerAtStart(std::function<bool()> offer) {
  offers().push_back(std::move(offer));
}

bool hasTakenOffer() {
  isAsking = true;
  const bool hasTaken = std::ranges::any_of(offers(), [](const auto& offer) { return offer(); });
  isAsking = false;
  return hasTaken;
}

bool isOffering() {
  return isAsking;
}

void askAtEnd(std::function<void()> question) {
  questions().push_back(std::move(question));
}

void askQuestionsOfEnd() {
  for (const auto& question : questions()) question();
}

void onEscape(std::function<bool()> listener) {
  escapes().push_back(std::move(listener));
}

bool takeEscape() {
  return std::ranges::any_of(escapes(), [](const auto& listener) { return listener(); });
}

void onIdle(std::function<bool()> slice) {
  slices().push_back(std::move(slice));
}

bool doIdleWork() {
  bool isMoreLeft = false;
  for (const auto& slice : slices()) isMoreLeft = slice() || isMoreLeft;
  return isMoreLeft;
}
