/*
 * Builds the control of a choice field and plays a user who pauses on entries of its open list. A
 * highlighted choice is tried through the frame's tryOut, which here carries out the change at
 * once and counts calls without one as the end of a trial. The inner block destroys the control
 * and frame before AfxWinTerm.
 */
#include <gtest/gtest.h>

#include <QComboBox>
#include <QCoreApplication>
#include <QDeadlineTimer>

#include "framework/TriedChoices.h"
#include "framework/WCmnUI_MDIFrameWnd.h"
#include "framework/native/FieldControls.h"
#include "windows/CWinApp.h"
#include "windows/MessageLoop.h"

TEST(TriedChoices, AreNotMadeWhereChangesWait) {
  ASSERT_TRUE(AfxWinInit("test", {}));
  {
    constexpr UINT command = 1;
    framework::triedChoices().insert(command);
    std::vector<std::size_t> chosen;
    int ended = 0;
    bool waits = false;
    WCmnUI_MDIFrameWnd frame;
    frame.tryOut = [&](const std::function<void()>& change) { change ? change() : void(++ended); };
    const framework::ChoiceField field{
        .label = {},
        .choices = [] { return std::vector<framework::Choice>(3); },
        .shown = [] { return framework::Choice(); },
        .choose = [&](std::size_t place) { chosen.push_back(place); }};
    const std::unique_ptr<QWidget> control(
        makeControl(
            field, {.id = command}, frame, [] {}, [&] { return waits; })
            .widget);
    auto* const box = control->findChild<QComboBox*>();
    const auto restOn = [&](int place) {
      Q_EMIT box->highlighted(place);
      // Events run for 400 ms, so that a choice made only after a pause has its time.
      const QDeadlineTimer rest(std::chrono::milliseconds(400));
      while (!rest.hasExpired()) QCoreApplication::processEvents(QEventLoop::AllEvents, 50);
      box->hidePopup();
    };
    restOn(1);
    waits = true;
    restOn(2);
    EXPECT_EQ(chosen, std::vector<std::size_t>{1});
    EXPECT_EQ(ended, 2);
    // The set is shared by the whole program, so the command is taken out again for later tests.
    framework::triedChoices().erase(command);
  }
  AfxWinTerm();
}
