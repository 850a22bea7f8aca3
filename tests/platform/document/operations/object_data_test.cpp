// What objects say of themselves: formats, sums over groups, fields that are renamed and deleted,
// and copies in other drawings.
#include <gmock/gmock.h>

#include "document/DocumentData.h"
#include "document/Insertion.h"
#include "document/operations/Arranging.h"
#include "document/operations/ObjectData.h"
#include "harness/Unlogged.h"
#include "platform/document/Drawing.h"

using document::DataField;
using document::DataFormat;
using document::DataValue;
using testing::ElementsAre;

namespace {

// Each test starts with a drawing of its own that holds two curves, `parts[0]` behind `parts[1]`.
// The tests change data through the logged operations and then read it back as text.
class ObjectData : public testing::Test {
 protected:
  // Takes the drawing from the handle, not from the fixture, so that it also serves objects of a
  // second drawing. It reads the version of the moment, so a call after an edit or an undo sees
  // its result. Both look-ups are dereferenced: object and field must exist there.
  std::string shown(const WNodeHandle& object, const std::string& field) const {
    const document::Version& version = object.GetDocument()->version();
    return shownData(version, *version.find(object.GetStaticID()), *findField(version, field));
  }

  ZAdadTransDoc document;
  // Must stay below `document`, because its initialiser draws into it.
  document::Nodes parts = document.handles(
      drawing::add(document, {drawing::curve({0, 0}), drawing::curve({50000, 0})}));
};

}  // namespace

TEST(DataFormat, WritesAndReadsWhatUsersType) {
  struct Case {
    const char* format;
    const char* typed;
    const char* shown;
    const char* plain;
  };
  // Units are turned into that of the format: 500 g in "0.00 kg" is 0.5, and 3-1/2" is 3.5 × 25.4
  // = 88.9 mm. The shown text may be rounded while the value is not: 0.114 kg is shown as 0.11 kg
  // but goes out plainly as 0.114. What is no single number, such as "6-10 bar" or "on request",
  // stays as typed, and "007" keeps its zeros.
  for (const Case& each :
       {Case{"", "BU-204", "BU-204", "BU-204"},
        {"General", " BU-204 ", "BU-204", "BU-204"},
        {"General", "007", "007", "007"},
        {"General", "12.5", "12.5", "12.5"},
        {"0.00", "3", "3.00", "3"},
        {"0.###", "2.5", "2.5", "2.5"},
        {"0.###", "3", "3", "3"},
        {"0.00 \"kg\"", "0.114 kg", "0.11 kg", "0.114"},
        {"0.00 kg", "500 g", "0.50 kg", "0.5"},
        {"€ 0.00", "€ 4.5", "€ 4.50", "4.5"},
        {"0 %", "25 %", "25 %", "25"},
        {"0.0 mm", "1 in", "25.4 mm", "25.4"},
        {"0,00 €", "12.5", "12.50 €", "12.5"},
        {"#.##0,00 €", "1234.5", "1,234.50 €", "1234.5"},
        {"#,##0", "1234", "1,234", "1234"},
        {"0.00", "on request", "on request", "on request"},
        {"0.00", "1\u202f234,50", "1234.50", "1234.5"},
        {"0.0 \"bar\"", "6-10 bar", "6-10 bar", "6-10 bar"},
        {"0.0 mm", "100 - 120", "100 - 120", "100 - 120"},
        {"0.0 mm", "3-1/2\"", "88.9 mm", "88.9"},
        {"dd.MM.yyyy", "1.2.26", "01.02.2026", "01.02.2026"},
        {"dd.MM.yyyy", "2026-02-01", "01.02.2026", "01.02.2026"},
        {"\"Day:\" dd.MM.yyyy", "1.2.26", "Day: 01.02.2026", "Day: 01.02.2026"},
        {"yyyy-mm-dd hh:mm", "2026-12-27 8:05", "2026-12-27 08:05", "2026-12-27 08:05"}}) {
    const auto format = DataFormat::read(each.format);
    ASSERT_TRUE(format) << each.format;
    const auto value = format->valueOf(each.typed);
    ASSERT_TRUE(value) << each.typed;
    EXPECT_EQ(format->write(*value), each.shown);
    EXPECT_EQ(format->writePlainly(*value), each.plain);
    // Nothing is lost on the way through another program.
    EXPECT_EQ(*format->valueOf(format->writePlainly(*value)), *value) << each.typed;
  }
  // Words without a place for digits are no format, nor is one with two decimal points.
  EXPECT_FALSE(DataFormat::read("kilograms"));
  EXPECT_FALSE(DataFormat::read("0.0.0"));
  // A number format keeps unreadable input as text, but a date format refuses it: 31 February does
  // not exist, "1.2" lacks the year, one has a part too many, and the last day exceeds 32 bits.
  for (const char* no : {"", "soon", "31.2.2026", "1.2", "1.2.2026.4", "99999999999.1.2026"})
    EXPECT_FALSE(DataFormat::read("dd.MM.yyyy")->valueOf(no)) << no;
}

TEST_F(ObjectData, HalfAMetreOfHoseIsNotRounded) {
  // `Quantity` is used without being created, so a new drawing must bring that field along.
  ASSERT_TRUE(LogObjectDataModifyData({document, {parts[0]}}, "Quantity", "0.5"));
  EXPECT_EQ(shown(parts[0], "Quantity"), "0.5");
}

TEST_F(ObjectData, GroupsAddTheirMembersUp) {
  ASSERT_TRUE(LogObjectDataFieldCreate(
      document, {.name = "Mass", .format = "0.0 \"kg\"", .sumsMembers = true}));
  ASSERT_TRUE(LogObjectDataModifyData({document, {parts[0]}}, "Mass", "1.5"));
  ASSERT_TRUE(LogObjectDataModifyData({document, {parts[1]}}, "Mass", "2 kg"));
  const auto group = LogGroup({document, parts});
  ASSERT_TRUE(group);
  // 1.5 + 2 = 3.5; the unit typed with the second value does not disturb the sum.
  EXPECT_EQ(shown(*group, "Mass"), "3.5 kg");
  // The sum of a group is worked out, so setting it by hand is refused when nothing else is named.
  EXPECT_FALSE(LogObjectDataModifyData({document, {*group}}, "Mass", "9"));
  // Pasted tables leave it out.
  ASSERT_TRUE(LogObjectDataPaste(document, {{*group, "Mass", DataValue{.text = "9"}},
                                            {parts[0], "Mass", DataValue{.text = "?"}}}));
  // The pasted 9 has been skipped. The first member now says "?", which adds nothing, so 0 + 2 =
  // 2.0 remains.
  EXPECT_EQ(shown(*group, "Mass"), "2.0 kg");
  EXPECT_EQ(shown(parts[0], "Mass"), "?");
}

TEST_F(ObjectData, ValuesFollowTheirFieldsAndComeBackWithThem) {
  ASSERT_TRUE(LogObjectDataModifyData({document, parts}, "Material", "Steel"));
  // The new name comes first and the old one second. The values have to move with the field, or
  // the next look-up would find nothing under "Stuff".
  ASSERT_TRUE(LogObjectDataFieldRename(document, "Stuff", "Material"));
  EXPECT_EQ(shown(parts[1], "Stuff"), "Steel");
  EXPECT_FALSE(LogObjectDataFieldRename(document, "Price", "Stuff"));
  EXPECT_FALSE(LogObjectDataFieldRename(document, "Title", "Name"));
  ASSERT_TRUE(LogObjectDataFieldDelete(document, "Stuff"));
  EXPECT_EQ(findField(document.version(), "Stuff"), nullptr);
  // With its last value gone the object holds no data at all, rather than an empty table.
  EXPECT_EQ(document.version().find(parts[0].GetStaticID())->details->data, nullptr);
  // One undo has to bring back both the definition of the field and the values in the objects.
  ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  EXPECT_EQ(shown(parts[0], "Stuff"), "Steel");

  // The name of an object is what the tree shows.
  ASSERT_TRUE(LogObjectDataModifyData({document, {parts[0]}}, "Name", "Cover"));
  EXPECT_EQ(parts[0].GetName(), "Cover");
  // Refused, since this field identifies the object.
  EXPECT_FALSE(LogObjectDataClearData({document, parts}, {"KVTStaticID"}));
}

TEST_F(ObjectData, GoesWithItsObjectsIntoOtherDrawings) {
  ASSERT_TRUE(LogObjectDataFieldCreate(document, {.name = "Supplier"}));
  ASSERT_TRUE(LogObjectDataFieldCreate(document, {.name = "Unused"}));
  ASSERT_TRUE(LogObjectDataModifyData({document, {parts[0]}}, "Supplier", "Nobody & Sons"));
  ZAdadTransDoc other;
  std::vector<document::NodeId> pasted;
  ASSERT_TRUE(Unlogged::edit(other, [&](document::Draft& draft) {
    // Without a list of ids everything in the source version is inserted, so `pasted[0]` stands
    // for the first part.
    pasted = *insertObjects(draft, document.version());
    return Result();
  }));
  EXPECT_EQ(shown(other.handle(pasted[0]), "Supplier"), "Nobody & Sons");
  // Only fields in which a pasted object has a value come along.
  EXPECT_EQ(findField(other.version(), "Unused"), nullptr);
}

TEST_F(ObjectData, SaysTheSameInAFieldOfAnotherFormat) {
  ASSERT_TRUE(LogObjectDataFieldCreate(document, {.name = "Cost"}));
  ASSERT_TRUE(LogObjectDataFieldCreate(document, {.name = "Length", .format = "0"}));
  ASSERT_TRUE(LogObjectDataModifyData({document, {parts[0]}}, "Cost", "12.50"));
  ASSERT_TRUE(LogObjectDataModifyData({document, {parts[1]}}, "Cost", "10-20"));
  ASSERT_TRUE(LogObjectDataFieldCreate(document, {.name = "Number"}));
  ASSERT_TRUE(LogObjectDataModifyData({document, parts}, "Number", "007"));
  ASSERT_TRUE(LogObjectDataModifyData({document, parts}, "Length", "100"));
  ASSERT_TRUE(LogObjectDataFieldCreate(document, {.name = "Mass", .format = "0.00 kg"}));
  ASSERT_TRUE(LogObjectDataModifyData({document, parts}, "Mass", "1.25"));
  // A copy of the state before the fields are redefined. It serves below as a source whose fields
  // have the same names but other formats.
  const document::Version before = document.version();
  // 1.25 kg has to become 1250 g: the value is converted, not merely given another unit.
  ASSERT_TRUE(LogObjectDataFieldDef(document, {.name = "Mass", .format = "0 \"g\""}));
  ASSERT_TRUE(LogObjectDataFieldDef(document, {.name = "Cost", .format = "0.00 €"}));
  ASSERT_TRUE(LogObjectDataFieldDef(document, {.name = "Length", .format = "0.0 mm"}));
  EXPECT_EQ(shown(parts[0], "Cost"), "12.50 €");
  EXPECT_EQ(shown(parts[1], "Cost"), "10-20");
  // "007" was taken as text when it was typed, so a number format must not shorten it to 7.
  ASSERT_TRUE(LogObjectDataFieldDef(document, {.name = "Number", .format = "0"}));
  EXPECT_EQ(shown(parts[0], "Number"), "007");
  EXPECT_EQ(shown(parts[0], "Length"), "100.0 mm");

  std::vector<document::NodeId> pasted;
  // The drawing already has these fields, and its formats win over those of the source. The old
  // Length of 100 had no unit and is read as 100 mm, while the old Mass of 1.25 kg arrives as 1250
  // g.
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    pasted = *insertObjects(draft, before);
    return Result();
  }));
  EXPECT_EQ(shown(document.handle(pasted[0]), "Length"), "100.0 mm");
  EXPECT_EQ(shown(document.handle(pasted[0]), "Mass"), "1250 g");
}
