// What plug-ins keep with the program and with a drawing.
#include "harness/RunningProgram.h"
#include "module/automation/SharedValues.h"
#include "module/automation/coVGPeer.h"
#include "module/docview/WVGDoc.h"
#include "module/macros/WVBAApp.h"
#include "names/commands.h"

namespace {

// Tries how the program object and a drawing keep values under GUIDs, and how sinks hear of
// events. Each test starts a RunningProgram of its own and asks an IDispatch for INubixCmn_Object.
// FindFirst sets a cursor, FindNext moves it on, GetValue, SetValue and Remove act where it
// stands, and ReleaseCursor ends its use.
constexpr GUID scale = "7f1b7d0e-3c2a-4a51-9d1c-5f2a6f0a1b01"_guid;
constexpr GUID other = "7f1b7d0e-3c2a-4a51-9d1c-5f2a6f0a1b02"_guid;

// Writes each event as its number and argument count, such as "7:4;", and its own end as "gone".
// The string is held by reference, so it has to outlive the sink.
struct Ear : Implements<INubixCmn_Sink> {
  explicit Ear(std::string& heard) : heard(heard) {}
  ~Ear() override { heard += "gone"; }
  void OnEvent(std::int32_t event, const VARIANT*, std::size_t count) override {
    heard += std::to_string(event) + ":" + std::to_string(count) + ";";
  }
  std::string& heard;
};

}  // namespace

TEST(SharedValues, AreFoundOneAfterTheOther) {
  RunningProgram program;
  const auto object = ComPtr<IDispatch>(documentObject(program.document()));
  const auto shared = object.as<INubixCmn_Object>();
  ASSERT_TRUE(shared);
  EXPECT_EQ(shared->HasProperty(scale), S_FALSE);
  INubixCmn_Object::Cursor* cursor = nullptr;
  EXPECT_EQ(shared->FindFirst(scale, &cursor), E_FAIL);
  shared->Add(scale, 1.5);
  shared->Add(other, "x");
  // A second value under the same GUID is added and doesn't replace the first. FindNext has to
  // pass over the value of `other` that lies between them.
  shared->Add(scale, 2.5);
  ASSERT_EQ(shared->FindFirst(scale, &cursor), S_OK);
  EXPECT_EQ(shared->SetValue(cursor, 7.0), S_OK);
  ASSERT_EQ(shared->FindNext(cursor), S_OK);
  VARIANT value;
  shared->GetValue(cursor, &value);
  EXPECT_EQ(value.toDouble(), 2.5);
  // At the end the cursor stays on 2.5, so the first Remove below takes that one away, and the 7
  // is left.
  EXPECT_EQ(shared->FindNext(cursor), S_FALSE);
  EXPECT_EQ(shared->Remove(cursor), S_OK);
  EXPECT_EQ(shared->Remove(cursor), E_FAIL);
  shared->ReleaseCursor(cursor);
  ASSERT_EQ(shared->FindFirst(scale, &cursor), S_OK);
  shared->GetValue(cursor, &value);
  EXPECT_EQ(value.toDouble(), 7);
  EXPECT_EQ(shared->FindNext(cursor), S_FALSE);
  shared->ReleaseCursor(cursor);
}

TEST(SharedValues, SinksAreHeldUntilTheyLeave) {
  RunningProgram program;
  std::string heard;
  const auto shared = ComPtr<IDispatch>(coVGPeer::instance()).as<INubixCmn_Object>();
  constexpr int created = 7;
  auto ear = makeCom<Ear>(heard);
  INubixCmn_Sink* const sink = ear.get();
  EXPECT_EQ(shared->Advise(nullptr, created), E_POINTER);
  EXPECT_EQ(shared->Advise(sink, created), S_OK);
  EXPECT_EQ(shared->Advise(sink, 8), S_OK);
  // From here on the two subscriptions alone keep the sink alive, and `sink` names it without
  // holding it. A new drawing is heard once, as the other subscription is for event 8.
  ear.reset();
  ASSERT_TRUE(program.command(cmd::newDrawing));
  EXPECT_EQ(heard, "7:4;");
  EXPECT_EQ(shared->Unadvise(sink, 9), E_FAIL);
  EXPECT_EQ(shared->Unadvise(sink, 8), S_OK);
  // A lower number ends what it hears next.
  EXPECT_EQ(shared->Unadvise(sink, 6), S_OK);
  EXPECT_EQ(heard, "7:4;gone");
}

TEST(SharedValues, TheProgramAndItsDrawingsTellWhatTheyAreNow) {
  RunningProgram program;
  const auto valueOf = [](const ComPtr<IDispatch>& object, SharedValue value) {
    const auto shared = object.as<INubixCmn_Object>();
    INubixCmn_Object::Cursor* cursor = nullptr;
    VARIANT found;
    EXPECT_EQ(shared->FindFirst(identityOf(value), &cursor), S_OK) << int(value);
    EXPECT_EQ(shared->GetValue(cursor, &found), S_OK);
    shared->ReleaseCursor(cursor);
    return found;
  };
  const ComPtr<IDispatch> application = coVGPeer::instance();
  EXPECT_EQ(valueOf(application, SharedValue::productClass).toInteger(), 2);
  EXPECT_EQ(valueOf(application, SharedValue::filePattern).toText(), "*.plx");

  const ComPtr<IDispatch> drawing = coVGPeer::instance()->activeDocument();
  EXPECT_EQ(valueOf(drawing, SharedValue::pageCount).toInteger(), 1);
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  EXPECT_EQ(valueOf(drawing, SharedValue::pageCount).toInteger(), 2);
  EXPECT_EQ(valueOf(drawing, SharedValue::currentPage).toInteger(), 2);
  EXPECT_EQ(valueOf(drawing, SharedValue::pageLabels).array()[1].toText(), "Page 2");
  // What the program tells about itself is not passed on to its drawings.
  EXPECT_EQ(drawing.as<INubixCmn_Object>()->HasProperty(identityOf(SharedValue::productClass)),
            S_FALSE);
}
