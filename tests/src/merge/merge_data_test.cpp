/*
 * Checks the fields and records of a merge: how they are numbered and rearranged, how they are
 * written to files and read back, and how they are filled from foreign texts, address cards and a
 * database. Tests that need a table build it with dataOf and look down one field with column. A
 * record holds its values in the order of the fields, so moving or deleting a field has to move
 * the values too. A load that fails must leave the records it was given as they were.
 */
#include <gmock/gmock.h>

#include "TestData.h"
#include "base/Files.h"
#include "module/merge/CODBCManager.h"
#include "module/merge/DataFiles.h"
#include "module/merge/WCCManager.h"

namespace {

using merge::CMergeData;
using merge::CMergeField;
using testing::ElementsAre;
using testing::HasSubstr;

// Fields come first, so that each record finds a field for its values.
CMergeData dataOf(const std::vector<std::string>& fields,
                  const std::vector<std::vector<std::string>>& records) {
  CMergeData data;
  for (const std::string& name : fields) data.AddField({.name = name, .isChanged = false});
  for (const auto& record : records) data.AddRecord(record);
  return data;
}

std::vector<std::string> column(const CMergeData& data, std::size_t field) {
  std::vector<std::string> values;
  for (std::size_t i = 0; i < data.records().size(); ++i) values.push_back(data.GetValue(i, field));
  return values;
}

}  // namespace

TEST(MergeData, NumbersCountOnOrBeginAgain) {
  CMergeData data = dataOf({"Name"}, {{"Bolt"}, {"Nut"}, {"Washer"}});
  // Format 2 fills up to three digits, so the start 9 is written 009.
  data.AddField({.name = "No", .isNumbered = true, .start = 9, .format = 2});
  // The end lies below the start, so the numbers count down from 5.
  data.AddField({.name = "Side", .isNumbered = true, .isOpen = false, .start = 5, .end = 1});
  ASSERT_TRUE(data.GenerateNumberedValues());
  EXPECT_THAT(column(data, 1), ElementsAre("009", "010", "011", "012"));
  EXPECT_THAT(column(data, 2), ElementsAre("5", "4", "3", "2"));

  // What was looked at is not what was changed, and a value that was typed stays.
  data.SetValue(0, 1, "A");
  data.SetField(1, data.fields()[1]);
  ASSERT_TRUE(data.GenerateNumberedValues());
  EXPECT_EQ(data.GetValue(0, 1), "A");

  // No two records get one number, also where others were deleted before.
  ASSERT_TRUE(data.DeleteRecord(1));
  // The new record continues after the highest number, 012, and gets 013. Counting records instead
  // would give the fourth one 9 + 3 = 12, a second 012, and the deleted 010 is not used again
  // either.
  data.numberRecord(data.AddRecord());
  EXPECT_THAT(column(data, 1), ElementsAre("A", "011", "012", "013"));
  CMergeData read;
  ASSERT_TRUE(merge::loadFromText(read, merge::toText(data)));
  // Numbers that were read count as already given. Numbering afresh would turn "A" into 009 and
  // close the gap after it.
  ASSERT_TRUE(read.GenerateNumberedValues());
  EXPECT_EQ(column(read, 1), column(data, 1));

  CMergeField nothing = data.fields()[2];
  // A range that ends where it starts has nothing to count through, and this is reported as a
  // failure.
  nothing.end = nothing.start;
  data.SetField(2, nothing);
  EXPECT_FALSE(data.GenerateNumberedValues());
}

TEST(MergeData, ValuesGoWithTheirField) {
  CMergeData data = dataOf({"a", "b", "c"}, {{"1", "2", "3"}});
  // Moving the last field to the front turns 1, 2, 3 into 3, 1, 2. Deleting field 1 afterwards
  // takes out the "1".
  ASSERT_TRUE(data.MoveField(2, 0));
  ASSERT_TRUE(data.GenerateNumberedValues());
  EXPECT_THAT(data.records().front().values, ElementsAre("3", "1", "2"));
  ASSERT_TRUE(data.DeleteField(1));
  EXPECT_THAT(data.records().front().values, ElementsAre("3", "2"));
}

TEST(MergeFiles, ComeBackWhateverStandsInThem) {
  const TemporaryFile folder = *TemporaryFile::createFolder();
  // Names and values contain what the formats themselves use to separate or mark: equals signs,
  // commas, semicolons, quotes, backslashes and line breaks, besides empty values and letters
  // beyond ASCII.
  const CMergeData written =
      dataOf({"Name", "a=b", "Größe, \"x\""},
             {{"C:\\parts\\1", "two\nlines", ""}, {"␛b", "", "3 \"; 4, 5\""}, {"", "", "€"}});
  Progress progress;
  for (const auto& [format, name] : {std::pair(CMergeData::SaveFormat::text, "data.txt"),
                                     std::pair(CMergeData::SaveFormat::commas, "data.csv"),
                                     std::pair(CMergeData::SaveFormat::rtf, "data.RTF")}) {
    CMergeData data = written;
    data.saveFormat = format;
    data.outputPath = folder.path() / name;
    ASSERT_TRUE(merge::save(data)) << name;
    CMergeData read;
    // The format is not passed on, so the loader has to find it out from the file, also with an
    // extension in capitals.
    const Result loaded = merge::LoadFromFile(read, data.outputPath, progress);
    ASSERT_TRUE(loaded) << name << loaded.reason();
    EXPECT_EQ(read.fields(), written.fields()) << name;
    EXPECT_EQ(read.records(), written.records()) << name;
  }
  CMergeData data = written;
  // The folder "missing" is not created by save, which fails instead.
  data.outputPath = folder.path() / "missing" / "data.txt";
  EXPECT_FALSE(merge::save(data));
}

TEST(MergeFiles, OfOthersAreRead) {
  CMergeData data;
  ASSERT_TRUE(
      merge::loadFromText(data, "2\r\n\\Name\\\\No=0,1.000000,4.000000,1\\\r\n\\A\\\\\\\r\n"));
  EXPECT_TRUE(data.fields()[1].isNumbered);
  ASSERT_TRUE(data.GenerateNumberedValues());
  EXPECT_EQ(data.GetValue(0, 1), "01");
  // A number at the beginning does not make this the format with a count of fields in its first
  // line, as above. Here 2024 is the name of a field.
  ASSERT_TRUE(merge::loadFromText(data, "2024\tArticle\n7\t\n"));
  EXPECT_THAT(data.records().front().values, ElementsAre("7", ""));
  // The semicolon separates here, so the commas in "Size, mm" and "12,5" stay part of the text.
  ASSERT_TRUE(merge::loadFromText(data, "Part;Size, mm\nBolt;12,5\n"));
  EXPECT_THAT(data.records().front().values, ElementsAre("Bolt", "12,5"));
  // Of a sheet in which once stood more.
  ASSERT_TRUE(merge::loadFromText(data, "Part,Price,,\nBolt,,,\n,,,\nNut\n"));
  EXPECT_THAT(column(data, 0), ElementsAre("Bolt", "Nut"));
  EXPECT_THAT(column(data, 1), ElementsAre("", ""));
}

TEST(MergeFiles, OnesThatAreDamagedChangeNothing) {
  const CMergeData typed = dataOf({"Name"}, {{"Bolt"}});
  // Each text comes with a part of the reason it must give. Records are counted from 1 without the
  // line of names, so the one with three values is record 2. In the two texts with backslashes the
  // count in the first line does not fit the names or values that follow.
  const std::pair<const char*, const char*> cases[] = {
      {"a,b\n1,2\n1,2,3\n", "Record 2 has 3 values"},
      {"a,,b\n1,2,3\n", "name"},
      {"3\n\\a\\\\b\\\n", "damaged"},
      {"2\n\\a\\\\b\\\n\\1\\\n", "damaged"},
      {"a\x01,b\n", "characters"},
      {"", "damaged"}};
  for (const auto& [text, reason] : cases) {
    CMergeData data = typed;
    EXPECT_THAT(merge::loadFromText(data, text).reason(), HasSubstr(reason)) << text;
    EXPECT_EQ(data.records(), typed.records());
  }
}

TEST(AddressCards, AreReadAsMailProgramsWriteThem) {
  // A line that begins with a space continues the one before, without that space: "Love" and
  // "lace" become "Lovelace". After the "=" of quoted-printable the space belongs to the text, as
  // in "Jörg Meier". The colon inside the quotes does not end the parameters of ADR, and the last
  // card has no END, so only two are returned.
  const auto cards = merge::cardsIn(
      "BEGIN:VCARD\r\nVERSION:3.0\r\nFN:Ada Love\r\n lace\r\nN:Lovelace;Ada;;;\r\n"
      "item1.ADR;TYPE=\"home:1\":;;1\\, Main\\nStreet;London;;N1;UK\r\nEMAIL:a@x.org\r\n"
      "EMAIL:b@x.org\r\nCATEGORIES:Club,Press\r\nEND:VCARD\r\nBEGIN:VCARD\n"
      "FN;ENCODING=QUOTED-PRINTABLE:J=C3=B6rg=\n Meier\nEND:VCARD\nBEGIN:VCARD\nFN:cut");
  ASSERT_EQ(cards.size(), 2u);
  EXPECT_EQ(*cards[0].find("FN"), "Ada Lovelace");
  // Parts are counted from 1, so N.2 is the second one. Of several lines with the same name, find
  // gives the first, as with EMAIL.
  EXPECT_EQ(*cards[0].find("N.2"), "Ada");
  EXPECT_EQ(*cards[0].find("ADR.3"), "1, Main\nStreet");
  EXPECT_EQ(*cards[0].find("EMAIL"), "a@x.org");
  EXPECT_THAT(cards[0].categories, ElementsAre("Club", "Press"));
  EXPECT_EQ(*cards[1].find("FN"), "Jörg Meier");
}

/// With Debian's driver for SQLite.
TEST(Databases, NamesNeverChangeWhatIsAsked) {
  const auto source = merge::CODBCManager::acquire();
  ASSERT_TRUE(source) << source.reason();
  // The first star opens the result, the second leads to the manager in it.
  merge::CODBCManager& databases = **source;
  EXPECT_FALSE(databases.Connect({.source = "nobody knows this one"}));
  const Result connected = databases.Connect(
      {.source = "Driver=SQLite3;Database=" + std::string(testData) + "/parts.db"});
  ASSERT_TRUE(connected) << connected.reason();
  const auto tables = databases.ListTables();
  ASSERT_TRUE(tables) << tables.reason();
  // The name of a real table, with a quote and a command in it. It has to be taken as a name from
  // beginning to end.
  const std::string hostile = "pa\"rts; DROP TABLE orders";
  EXPECT_THAT(*tables, testing::UnorderedElementsAre("orders", hostile, "pages"));

  Progress progress;
  CMergeData data = dataOf({"typed"}, {{"before"}});
  // Put between quotes unchanged, this would read as two queries joined by UNION. No table has
  // this name, so loading fails and the typed record stays.
  EXPECT_FALSE(databases.load(data, "pages\" UNION SELECT * FROM \"orders", progress));
  EXPECT_EQ(data.GetValue(0, 0), "before");
  const Result loaded = databases.load(data, hostile, progress);
  ASSERT_TRUE(loaded) << loaded.reason();
  ASSERT_EQ(data.fields().size(), 2u);
  EXPECT_EQ(data.fields()[1].name, "na\"me, x");
  // The value of 5000 letters must arrive whole, however many pieces it is fetched in.
  EXPECT_THAT(column(data, 1), ElementsAre("Schäkel", "", std::string(5000, 'y')));
  EXPECT_THAT(*databases.ListTables(), testing::Contains("orders"));
}
