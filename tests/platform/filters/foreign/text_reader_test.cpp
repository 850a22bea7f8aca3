/*
 * Feeds short RTF texts to readRtf and checks what a Recorder then holds: flows with their
 * paragraphs, runs and tabs, and losses. Where the body alone matters, read() puts it in a file
 * with two fonts and hands back the first flow; where header, fonts or losses matter, a test
 * builds the file itself. The last test also sends a flow through rtfOf and reads it again, so
 * writer and reader must agree.
 */
#include <gtest/gtest.h>

#include "filters/foreign/RtfWriter.h"
#include "filters/foreign/TextReader.h"
#include "platform/filters/foreign/Recorder.h"

namespace foreign {

namespace {

constexpr double point = unitsPerInch / 72.0;

// The header makes Times (\deff1) the font until a text names another, and \plain goes back to it.
// The check is an EXPECT because ASSERT can't be used in a function that returns a value; if no
// flow came, at(0) throws and the test fails.
Flow read(const std::string& text) {
  Recorder recorder;
  EXPECT_TRUE(
      readRtf("{\\rtf1\\deff1{\\fonttbl{\\f0 Arial;}{\\f1 Times;}}" + text + "}", recorder).ok());
  return recorder.flows.at(0);
}

std::string textOf(const Flow::Paragraph& paragraph) {
  std::string text;
  for (const Flow::Run& run : paragraph.runs) text += run.characters;
  return text;
}

}  // namespace

TEST(Rtf, LettersStandAsHighAndInTheFontThatTheFileSays) {
  const Flow flow = read("\\f0\\fs24 10{\\up8\\fs14 3} H{\\dn4 2}O\\par\\plain usual");
  const std::vector<Flow::Run>& runs = flow.paragraphs.at(0).runs;
  ASSERT_EQ(runs.size(), 5u);
  EXPECT_NEAR(runs[1].rise, 4 * point, 1);
  EXPECT_NEAR(runs[1].size, 7 * point, 1);
  EXPECT_NEAR(runs[3].rise, -2 * point, 1);
  EXPECT_EQ(runs[4].rise, 0);
  EXPECT_EQ(runs[0].family, "Arial");
  EXPECT_EQ(flow.paragraphs.at(1).runs[0].family, "Times");
}

TEST(Rtf, FontsOfMacsAreKnownByTheirFamily) {
  Recorder recorder;
  ASSERT_TRUE(readRtf("{\\rtf1\\cocoartf2639{\\fonttbl\\f0 TimesNewRomanPSMT;}\\f0 M8}", recorder));
  EXPECT_EQ(recorder.flows.at(0).paragraphs.at(0).runs.at(0).family, "Times New Roman");
}

TEST(Rtf, WhatStandsBesideTheWordsIsMissedUnlessItIsInAHeader) {
  // Each text goes with the number of losses it must cause. A footnote and its mark count once
  // together, and a picture inside a header adds nothing.
  const std::pair<const char*, std::size_t> cases[] = {
      {"See {\\*\\shppict{\\pict\\pngblip 89504E47}}", 1},
      {"Torque{\\super\\chftn}{\\footnote dry}", 1},
      {"{\\header Pump {\\pict\\wmetafile8 0100}} Loosen", 0}};
  for (const auto& [text, count] : cases) {
    Recorder recorder;
    ASSERT_TRUE(readRtf("{\\rtf1 " + std::string(text) + "}", recorder).ok());
    EXPECT_EQ(recorder.losses.size(), count) << text;
  }
}

TEST(Rtf, LinesAreAsFarApartAsTheFileSays) {
  // With \slmult1, \sl counts 240ths of a line: 360 is 1.5. Otherwise it is in twips, measured
  // against the letters: 288 is 14.4 points, 1.2 times 12, and the minus marks an exact distance.
  // A positive \sl is only a minimum: 5 points give way to the usual 1, 24 points over 12 become
  // -2, but one 24 point letter brings it back to 1.
  const std::pair<const char*, double> cases[] = {{"\\sl360\\slmult1 ", 1.5},
                                                  {"\\fs24\\sl-288 ", -1.2},
                                                  {"\\fs24\\sl100 ", 1},
                                                  {"\\fs24\\sl480 ", -2},
                                                  {"\\fs24\\sl480 M{\\fs48 8} ", 1},
                                                  {"\\sl480\\slmult1\\pard ", 1}};
  for (const auto& [codes, lines] : cases)
    EXPECT_NEAR(read(codes + std::string("M8")).paragraphs.at(0).lines, lines, 0.001) << codes;
}

TEST(Rtf, NumbersOfListsLeaveTheirParagraphsAlone) {
  // The \pard\plain inside \listtext must not reach the paragraph, which keeps \qr and \li720. The
  // number also takes the look of the words after it: bold in the second, but not in the third,
  // where it comes before the \plain that ends the bold.
  const Flow flow = read(
      "{\\listtext\\pard\\plain 1.\\tab}\\pard\\qr\\li720 Loosen\\par"
      "\\pard\\qr\\li720\\fs36\\b{\\listtext\\pard\\plain 2.\\tab}Lift\\par"
      "{\\listtext\\pard\\plain 3.\\tab}\\pard\\plain Clean\\par");
  ASSERT_EQ(flow.paragraphs.size(), 3u);
  EXPECT_EQ(flow.paragraphs[2].runs.front().style.weight, 400) << "told before its paragraph";
  const Flow::Paragraph& second = flow.paragraphs[1];
  EXPECT_EQ(second.runs.front().size, second.runs.back().size);
  EXPECT_EQ(second.runs.front().style.weight, 700);
  EXPECT_EQ(textOf(second), "2.\tLift");
  EXPECT_NEAR(second.left, 36 * point, 1);
  EXPECT_EQ(second.alignment, Flow::Paragraph::Alignment::right);
}

TEST(Rtf, BytesAreCharactersOfTheirFontsCountry) {
  const struct {
    const char* file;
    const char* text;
  } cases[] = {
      {"{\\rtf1\\ansicpg1251{\\fonttbl{\\f0 Arial;}}\\f0 \\'c1\\'ee\\'eb\\'f2 M8}", "Болт M8"},
      {"{\\rtf1\\ansicpg1252\\deff1{\\fonttbl{\\f0 Arial;}{\\f1\\fcharset238 Arial CE;}}"
       "\\'9crub{\\f0 \\'9c}\\u321\\'a3}",
       "śrubœŁ"},
      {"{\\rtf1{\\fonttbl{\\f0\\fcharset128 Gothic;}}\\'83\\'7b\\'83\\'8b\\'83g M8}", "ボルト M8"},
      {"{\\rtf1 M8 {\\v secret}{\\caps bolt}{\\deleted old} fine}", "M8 BOLT fine"},
      {"{\\rtf1 M8\\enspace bolt\\emspace M5\\column nut}", "M8\u2002bolt\u2003M5\fnut"}};
  for (const auto& [file, text] : cases) {
    Recorder recorder;
    ASSERT_TRUE(readRtf(file, recorder));
    EXPECT_EQ(textOf(recorder.flows.at(0).paragraphs.at(0)), text);
  }
}

// "10 µm" must not become "10 mm", whatever fonts there are.
TEST(Rtf, SignsAreToldInAnyFont) {
  const std::string fonts =
      "{\\rtf1{\\fonttbl{\\f0 Arial;}{\\f3\\fcharset2 Symbol;}{\\f4\\fcharset2 Wingdings;}}\\f0 "
      "10 ";
  const std::pair<const char*, const char*> cases[] = {
      {"{\\f3 m}m}", "10 µm"},
      {"{\\f3\\u-3987\\'6d}m}", "10 µm"},
      {"{\\field{\\*\\fldinst {SYMBOL 109 \\\\f \"Symbol\" \\\\s 12}}{\\fldrslt\\f3 m}}m}",
       "10 µm"},
      {"{\\f3\\'b4 W}{\\f4\\'a7\\'81}}", "10 × Ω▪①"},
      {"{\\field{\\*\\fldinst PAGE}{\\fldrslt 7}}}", "10 7"}};
  for (const auto& [text, words] : cases) {
    Recorder recorder;
    ASSERT_TRUE(readRtf(fonts + text, recorder));
    const Flow::Paragraph& paragraph = recorder.flows.at(0).paragraphs.at(0);
    EXPECT_EQ(textOf(paragraph), words);
    for (const Flow::Run& run : paragraph.runs) EXPECT_EQ(run.family, "Arial") << text;
  }
}

TEST(Rtf, RowsOfTablesHaveATabForEachColumn) {
  using Alignment = Flow::Tab::Alignment;
  // Cell edges are -100, 2000, 3000 and 4000, so the centres tested are 950 and 3500. With the gap
  // of 100, left text starts at 2000 + 100 and right text ends at 4000 - 100. A first cell set
  // left needs no tab, so the second row has two.
  const std::string row = "\\trowd\\trgaph100\\trleft-100\\cellx2000\\cellx3000\\cellx4000";
  const Flow flow = read(row + "\\pard\\intbl\\qc Part\\cell No.\\cell Price\\cell\\row" + row +
                         "\\pard\\intbl Bolt\\cell 100\\cell\\qr 7.50\\cell\\row\\pard end");
  ASSERT_EQ(flow.paragraphs.size(), 3u);
  const auto isTab = [](const Flow::Tab& tab, double twips, Alignment alignment) {
    return std::abs(tab.place - twips * point / 20) < 1 && tab.alignment == alignment;
  };
  const Flow::Paragraph& head = flow.paragraphs[0];
  EXPECT_EQ(textOf(head), "\tPart\tNo.\tPrice");
  ASSERT_EQ(head.tabs.size(), 3u);
  EXPECT_TRUE(isTab(head.tabs[0], 950, Alignment::centre));
  EXPECT_TRUE(isTab(head.tabs[2], 3500, Alignment::centre));
  const Flow::Paragraph& bolt = flow.paragraphs[1];
  EXPECT_EQ(textOf(bolt), "Bolt\t100\t7.50");
  ASSERT_EQ(bolt.tabs.size(), 2u);
  EXPECT_TRUE(isTab(bolt.tabs[0], 2100, Alignment::left));
  EXPECT_TRUE(isTab(bolt.tabs[1], 3900, Alignment::right));
  EXPECT_TRUE(flow.paragraphs[2].tabs.empty());

  // Some programs tell the margin cell by cell. Without it a column would begin where the one
  // before ends, and its tab lead on to the next.
  const Flow apart = read(
      "\\trowd\\clpadl45\\cellx2000\\clpadl45\\cellx4000\\pard\\intbl\\qr 7.50"
      "\\cell\\ql each\\cell\\row");
  // The 45 counts on both sides of the edge at 2000: right text ends at 1955 and left text starts
  // at 2045.
  ASSERT_EQ(apart.paragraphs[0].tabs.size(), 2u);
  EXPECT_TRUE(isTab(apart.paragraphs[0].tabs[0], 1955, Alignment::right));
  EXPECT_TRUE(isTab(apart.paragraphs[0].tabs[1], 2045, Alignment::left));
}

TEST(Rtf, TabsAndPagesComeBackAsTheyWere) {
  // \tldot and \tqr belong only to the \tx after them, so the first tab stays without a leader.
  // \pagebb becomes a form feed at the start of the text, and must still be there just once after
  // the round trip.
  const Flow flow =
      read("\\pard\\tx1000\\tldot\\tqr\\tx3000 a\\tab b\\par\\pard\\pagebb c{\\up6 d}");
  EXPECT_EQ(textOf(flow.paragraphs.at(1)), "\fcd");
  Recorder again;
  ASSERT_TRUE(readRtf(rtfOf(flow, *colour::Conversion::plain()), again).ok());
  const Flow::Paragraph& first = again.flows.at(0).paragraphs.at(0);
  ASSERT_EQ(first.tabs.size(), 2u);
  EXPECT_NEAR(first.tabs[1].place, 150 * point, 1);
  EXPECT_EQ(first.tabs[0].leader, 0);
  EXPECT_EQ(first.tabs[1].leader, '.');
  EXPECT_EQ(first.tabs[1].alignment, Flow::Tab::Alignment::right);
  EXPECT_EQ(textOf(again.flows[0].paragraphs.at(1)), "\fcd");
  EXPECT_NEAR(again.flows[0].paragraphs[1].runs.back().rise, 3 * point, 1);
}

}  // namespace foreign
