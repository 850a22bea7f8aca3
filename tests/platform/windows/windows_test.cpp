#include <gtest/gtest.h>

#include <QApplication>
#include <QTabBar>
#include <QWidget>
#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>

#include "com/Turn.h"
#include "surface/DeviceContext.h"
#include "windows/CDocTemplate.h"
#include "windows/CDocument.h"
#include "windows/CView.h"
#include "windows/CWinApp.h"
#include "windows/ClosedWindows.h"
#include "windows/Keyboards.h"
#include "windows/Keys.h"
#include "windows/MDIArrangement.h"
#include "windows/MessageLoop.h"
#include "windows/PaintDC.h"
#include "windows/controls/CButton.h"
#include "windows/native/TestInput.h"
#include "windows/native/Window.h"
#include "windows/native/X11.h"

namespace {

constexpr UINT commandCount = 40001;
constexpr UINT commandGrey = 40002;

struct Drawing : CDocument {
  int counted = 0;
  const MessageMap& GetMessageMap() const override {
    static const auto map =
        MessageMapOf<Drawing>(CDocument::GetMessageMap())
            .command(commandCount, [](Drawing& self) { ++self.counted; })
            .command(commandGrey, [](Drawing& self) { self.counted += 100; })
            .update(commandGrey, [](Drawing&, CCmdUI& ui) { ui.Enable(false); });
    return map;
  }
};

struct Page : CView {
  static inline int living = 0;
  Page() { ++living; }
  ~Page() override { --living; }
  std::vector<PixelPoint> clicks;
  std::string typed;
  const MessageMap& GetMessageMap() const override {
    static const auto map =
        MessageMapOf<Page>(CView::GetMessageMap())
            .message(WM_LBUTTONDOWN,
                     [](Page& self, WPARAM, LPARAM at) { self.clicks.push_back(at.point()); })
            .message(WM_CHAR,
                     [](Page& self, WPARAM c) { self.typed += static_cast<char>(c.number()); });
    return map;
  }
  void OnDraw(CDC& dc) override { dc.FillSolidRect(GetClientRect(), 0x0000FF); }
};

struct MainFrame : CMDIFrameWnd {};

struct App : CWinApp {
  int idleTurns = 0;
  std::function<void()> atIdle;
  bool InitInstance() override {
    AddDocTemplate(
        std::make_unique<CDocTemplate>(2, CDocTemplate::classes<Drawing, CMDIChildWnd, Page>()));
    auto* frame = new MainFrame;
    m_pMainWnd = frame;
    if (!frame->LoadFrame(1, WS_OVERLAPPEDWINDOW, nullptr)) return false;
    frame->MoveWindow({0, 0, 600, 400});
    frame->ShowWindow(SW_SHOW);
    return true;
  }
  bool OnIdle(long count) override {
    CWinApp::OnIdle(count);
    ++idleTurns;
    if (count == 1 && atIdle) std::exchange(atIdle, nullptr)();
    return count < 2;
  }
};

struct Progress {
  std::shared_ptr<int> token;
};
constexpr MessageWith<Progress> progress{0x5300};

struct Listener : CWnd {
  int heard = 0;
  const MessageMap& GetMessageMap() const override {
    static const auto map =
        MessageMapOf<Listener>(CWnd::GetMessageMap())
            .message(progress, [](Listener& self, Progress& p) { self.heard += *p.token; })
            .message(WM_USER, [](Listener& self) { return self.heard; });
    return map;
  }
};

class Windows : public testing::Test {
 protected:
  void SetUp() override {
    ASSERT_TRUE(AfxWinInit("test", {}));
    app = std::make_unique<App>();
    ASSERT_TRUE(app->InitInstance());
  }
  void TearDown() override {
    AfxWinTerm();
    app.reset();
  }
  void settle() {
    PostMessage({}, WM_USER);
    while (app->TakeTurn() == CWinApp::Turn::busy) {
    }
  }
  Drawing& newDrawing() {
    auto* made = static_cast<Drawing*>(app->docTemplates()[0]->OpenDocumentFile(""));
    EXPECT_TRUE(made);
    settle();
    return *made;
  }

  std::unique_ptr<App> app;
};

}  // namespace

TEST(Countries, DoNotChangeHowFilesWriteNumbers) {
  // One that writes 12,5.
  std::string folder = testing::TempDir() + "countries-XXXXXX";
  ASSERT_TRUE(mkdtemp(folder.data()));
  const std::string country = folder + "/xx_XX";
  std::ofstream definition(folder + "/definition");
  for (const std::string part : {"CTYPE", "TIME", "COLLATE", "MONETARY", "MESSAGES"})
    definition << "LC_" + part + "\ncopy \"POSIX\"\nEND LC_" + part + "\n";
  definition << "LC_NUMERIC\ndecimal_point \",\"\nthousands_sep \"\"\ngrouping -1\nEND LC_NUMERIC\n"
             << std::flush;
  (void)!std::system(("localedef --no-archive -c -f ANSI_X3.4-1968 -i " + folder + "/definition " +
                      country + " 2>/dev/null")
                         .c_str());
  const bool isKnown = std::filesystem::exists(country + "/LC_NUMERIC");
  setenv("LOCPATH", folder.c_str(), 1);
  setenv("LC_ALL", "xx_XX", 1);
  ASSERT_TRUE(AfxWinInit("test", {}));
  const double read = std::strtod("12.5", nullptr);
  AfxWinTerm();
  std::filesystem::remove_all(folder);
  if (!isKnown) GTEST_SKIP() << "This machine can't define a country.";
  EXPECT_EQ(read, 12.5);
}

TEST_F(Windows, CommandsReachTheActiveDocumentAndGreyOnesDoNot) {
  Drawing& drawing = newDrawing();
  auto& frame = static_cast<MainFrame&>(*app->m_pMainWnd);
  frame.SendMessage(WM_COMMAND, commandCount);
  EXPECT_EQ(drawing.counted, 1);

  frame.setAccelerators(
      {{'K', true, false, false, commandCount}, {'G', true, false, false, commandGrey}});
  Page& page = static_cast<Page&>(*drawing.views()[0]);
  page.SetFocus();
  test_input::key(page, 'K', {.control = true});
  test_input::key(page, 'G', {.control = true});
  test_input::type(page, "ok");
  settle();
  EXPECT_EQ(drawing.counted, 2);
  EXPECT_EQ(page.typed, "ok");

  CCmdUI state(commandGrey);
  state.DoUpdate(frame);
  EXPECT_FALSE(state.isEnabled());
  CCmdUI unknown(49999);
  unknown.DoUpdate(frame);
  EXPECT_FALSE(unknown.isEnabled());
}

TEST_F(Windows, ATitleIsATextWhateverTheNameOfTheFile) {
  Drawing& drawing = newDrawing();
  const std::string path = "/old/Gr\xF6n.plx";
  drawing.SetPathName(path);
  EXPECT_EQ(drawing.GetTitle(), "Gr\uFFFDn.plx");
  EXPECT_EQ(drawing.GetPathName(), path);
}

TEST_F(Windows, AViewGetsTheMouseWhereItIsAndShowsWhatItDraws) {
  Drawing& drawing = newDrawing();
  Page& page = static_cast<Page&>(*drawing.views()[0]);
  test_input::click(page, {20, 30});
  settle();
  ASSERT_EQ(page.clicks.size(), 1u);
  EXPECT_EQ(page.clicks[0], (PixelPoint{20, 30}));
  EXPECT_EQ(test_input::colourAt(page, {20, 30}), 0xFFFF0000u);

  // Feedback drawn twice is gone, also when the picture was painted in between.
  const auto mark = [&] {
    CClientDC dc(page);
    const auto selected = dc.select(CPen(PS_SOLID, 0, 0xFFFFFF), R2_XORPEN);
    dc.MoveTo(0, 30);
    dc.LineTo(100, 30);
  };
  mark();
  settle();
  EXPECT_NE(test_input::colourAt(page, {20, 30}), 0xFFFF0000u);
  page.Invalidate();
  settle();
  mark();
  settle();
  EXPECT_EQ(test_input::colourAt(page, {20, 30}), 0xFFFF0000u);
}

TEST_F(Windows, ClosingTheLastWindowEndsTheDocumentAndClosingTheFrameTheProgram) {
  newDrawing();
  newDrawing();
  EXPECT_EQ(Page::living, 2);
  auto& frame = static_cast<MainFrame&>(*app->m_pMainWnd);
  frame.MDIGetActive()->SendMessage(WM_CLOSE);
  settle();
  EXPECT_EQ(app->GetOpenDocumentCount(), 1);
  EXPECT_EQ(Page::living, 1);

  frame.PostMessage(WM_CLOSE);
  EXPECT_EQ(app->Run(), 0);
  EXPECT_EQ(app->m_pMainWnd, nullptr);
  EXPECT_EQ(Page::living, 0);
}

TEST_F(Windows, TheDrawingsOfTabsAreFoundByTheirPlaces) {
  newDrawing();
  auto& frame = static_cast<MainFrame&>(*app->m_pMainWnd);
  const CMDIChildWnd* const first = frame.MDIGetActive();
  newDrawing();
  const CMDIChildWnd* const second = frame.MDIGetActive();
  arrangeMDIChildren(frame, MDIArrangement::sideBySide);
  arrangeMDIChildren(frame, MDIArrangement::tabs);
  QWidget* const window = native::widgetOf(&frame);
  const auto* const tabs = window->findChild<QTabBar*>();
  const QPoint place = tabs->mapTo(window, tabs->tabRect(0).center());
  openMDITabAt(frame, {300, 300});
  EXPECT_EQ(frame.MDIGetActive(), second);
  openMDITabAt(frame, {place.x(), place.y()});
  EXPECT_EQ(frame.MDIGetActive(), first);
}

TEST_F(Windows, ThePictureOfAClosedDrawingIsGoneWhileAMacroGoesOn) {
  const std::weak_ptr picture = newDrawing().views()[0]->GetPicture()->target();
  ASSERT_FALSE(picture.expired());
  static_cast<MainFrame&>(*app->m_pMainWnd).MDIGetActive()->DestroyWindow();
  EXPECT_TRUE(picture.expired());
}

/// The window from which the user has started them may still be in use.
TEST_F(Windows, ThatMacrosHaveOpenedAndClosedAreGoneWhileTheyGoOn) {
  newDrawing();
  const com::MacrosTurn macros(com::MacrosTurn::Cause::user);
  newDrawing();
  for (int i = 0; i < 2; ++i)
    static_cast<MainFrame&>(*app->m_pMainWnd).MDIGetActive()->DestroyWindow();
  const auto closed = [] {
    return std::ranges::count_if(QApplication::topLevelWidgets(),
                                 [](QWidget* each) { return each->inherits("QMdiSubWindow"); });
  };
  EXPECT_EQ(closed(), 2);
  removeClosedWindows();
  EXPECT_EQ(closed(), 1);
}

TEST_F(Windows, AButtonThatCanNoLongerBeClickedLeavesTheKeyboardToTheDocumentInUse) {
  auto& frame = static_cast<MainFrame&>(*app->m_pMainWnd);
  CButton apply;
  ASSERT_TRUE(apply.Create(&frame, {0, 0, 10, 10}));
  apply.ShowWindow(SW_SHOW);
  newDrawing();
  const Drawing& inUse = newDrawing();
  apply.SetFocus();
  // On a screen the frame gets the keyboard only after a moment.
  for (int i = 0; i < 500 && CWnd::GetFocus() != &apply; ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
    settle();
  }
  ASSERT_EQ(CWnd::GetFocus(), &apply);

  apply.EnableWindow(false);
  settle();
  EXPECT_EQ(CWnd::GetFocus(), inUse.views()[0]);
}

TEST_F(Windows, ThreadsPostAndSendAndGivenRecordsAreFreedWithoutAWindow) {
  Listener listener;
  ASSERT_TRUE(listener.Create(app->m_pMainWnd, {0, 0, 10, 10}));
  const HWND handle = listener.GetSafeHwnd();

  const auto token = std::make_shared<int>(5);
  std::atomic<std::int64_t> answered = 0;
  std::thread worker([&] {
    PostMessage(handle, progress, Progress{token});
    answered = SendMessage(handle, WM_USER);
  });
  while (answered == 0) settle();
  worker.join();
  EXPECT_EQ(answered, 5);

  PostMessage(handle, progress, Progress{token});
  listener.DestroyWindow();
  settle();
  EXPECT_EQ(listener.heard, 5);
  EXPECT_EQ(token.use_count(), 1);
  EXPECT_FALSE(CWnd::FromHandle(handle));
}

TEST_F(Windows, TheKeyboardTellsItsLayout) {
  if (!x11Screen()) GTEST_SKIP();
  ASSERT_EQ(std::system("setxkbmap us,at"), 0);
  EXPECT_EQ(keyboardLayouts(), (std::vector<std::string>{"us", "at"}));
  chooseKeyboardLayout(1);
  EXPECT_EQ(keyboardLayout(), 1u);
  chooseKeyboardLayout(0);
  EXPECT_EQ(keyboardLayout(), 0u);
  ASSERT_EQ(std::system("setxkbmap us"), 0);
}

TEST_F(Windows, AQuitEndsTheInnermostLoopOnly) {
  int order = 0, innerEnded = 0;
  app->atIdle = [&] {
    PostQuitMessage(3);
    while (messageLoop::pump() != messageLoop::Pumped::quit) {
    }
    innerEnded = ++order;
    PostQuitMessage(4);
  };
  EXPECT_EQ(app->Run(), 4);
  EXPECT_EQ(innerEnded, 1);
}
