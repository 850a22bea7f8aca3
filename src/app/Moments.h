// What happens to the program as a whole. A feature that has work to do then says so in its
// install().
#pragma once

#include <functional>

enum class Moment {
  started,      ///< the settings are read, the main window is there
  ready,        ///< all is shown; what the user wants to begin with comes next
  activated,    ///< the user comes back from another program
  everyMinute,  ///< not before `started`
  copying,      ///< safety copies are made next: what belongs into drawings has to be there
  finishing,    ///< the user ends the program or his session: what works for him gets done first
  mustEnd,      ///< the process is about to end, and nobody can be asked
  crashed,      ///< told in another thread: see base/CrashHandler.h
  ended,
};

void onMoment(Moment moment, std::function<void()> work);
void tellMoment(Moment moment);

/// Work that would disturb the user while he drags something, types or has a dialog to answer: it
/// waits until he does not.
void whenAtRest(std::function<void()> work);
bool isAnythingWaitingForRest();
/// For the main loop, when that is so.
void doWhatWaitsForRest();

/// Before the program does what the user wants to begin with. An offer that was taken up answers
/// true, and nothing else is opened.
void offerAtStart(std::function<bool()> offer);
bool hasTakenOffer();
/// While one waits for the user's answer.
bool isOffering();

/// When the user ends the program, and nothing keeps it from that any more.
void askAtEnd(std::function<void()> question);
void askQuestionsOfEnd();

/// Escape in the drawing. A listener that has taken it answers true, and the drawing does not get
/// it.
void onEscape(std::function<bool()> listener);
bool takeEscape();

/// Work in slices for when the program has nothing else to do. Each slice takes a few milliseconds
/// at most, and answers whether more is left.
void onIdle(std::function<bool()> slice);
bool doIdleWork();
