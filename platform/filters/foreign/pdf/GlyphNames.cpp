/*
 * Finds the Unicode character for a letter of a PDF font, either from the name of its glyph or
 * from its code in one of several encodings. The two ways are independent of each other, but both
 * answer 0 when no character is known, so callers must test for that before they use the result.
 * Names are looked up in a map that is made from one long string at the first call and does not
 * change afterwards; names not found there may still spell out their code in hexadecimal digits.
 * Codes need no preparation: they index constant tables.
 */
#include "filters/foreign/pdf/GlyphNames.h"

#include <charconv>
#include <unordered_map>

namespace foreign::pdf {

namespace {

/// The usual names of glyphs, each followed by its character.
constexpr std::string_view names =
    "space 20 exclam 21 quotedbl 22 numbersign 23 dollar 24 percent 25 ampersand 26 "
    "quotesingle 27 parenleft 28 parenright 29 asterisk 2A plus 2B comma 2C hyphen 2D period 2E "
    "slash 2F zero 30 one 31 two 32 three 33 four 34 five 35 six 36 seven 37 eight 38 nine 39 "
    "colon 3A semicolon 3B less 3C equal 3D greater 3E question 3F at 40 A 41 B 42 C 43 D 44 "
    "E 45 F 46 G 47 H 48 I 49 J 4A K 4B L 4C M 4D N 4E O 4F P 50 Q 51 R 52 S 53 T 54 U 55 V 56 "
    "W 57 X 58 Y 59 Z 5A bracketleft 5B backslash 5C bracketright 5D asciicircum 5E "
    "underscore 5F grave 60 a 61 b 62 c 63 d 64 e 65 f 66 g 67 h 68 i 69 j 6A k 6B l 6C m 6D "
    "n 6E o 6F p 70 q 71 r 72 s 73 t 74 u 75 v 76 w 77 x 78 y 79 z 7A braceleft 7B bar 7C "
    "braceright 7D asciitilde 7E exclamdown A1 cent A2 sterling A3 currency A4 yen A5 "
    "brokenbar A6 section A7 dieresis A8 copyright A9 ordfeminine AA guillemotleft AB "
    "logicalnot AC registered AE macron AF degree B0 plusminus B1 acute B4 mu B5 paragraph B6 "
    "periodcentered B7 cedilla B8 ordmasculine BA guillemotright BB onequarter BC onehalf BD "
    "threequarters BE questiondown BF Agrave C0 Aacute C1 Acircumflex C2 Atilde C3 Adieresis C4 "
    "Aring C5 AE C6 Ccedilla C7 Egrave C8 Eacute C9 Ecircumflex CA Edieresis CB Igrave CC "
    "Iacute CD Icircumflex CE Idieresis CF Eth D0 Ntilde D1 Ograve D2 Oacute D3 Ocircumflex D4 "
    "Otilde D5 Odieresis D6 multiply D7 Oslash D8 Ugrave D9 Uacute DA Ucircumflex DB "
    "Udieresis DC Yacute DD Thorn DE germandbls DF agrave E0 aacute E1 acircumflex E2 atilde E3 "
    "adieresis E4 aring E5 ae E6 ccedilla E7 egrave E8 eacute E9 ecircumflex EA edieresis EB "
    "igrave EC iacute ED icircumflex EE idieresis EF eth F0 ntilde F1 ograve F2 oacute F3 "
    "ocircumflex F4 otilde F5 odieresis F6 divide F7 oslash F8 ugrave F9 uacute FA "
    "ucircumflex FB udieresis FC yacute FD thorn FE ydieresis FF Amacron 100 amacron 101 "
    "Abreve 102 abreve 103 Aogonek 104 aogonek 105 Cacute 106 cacute 107 Ccircumflex 108 "
    "ccircumflex 109 Cdotaccent 10A cdotaccent 10B Ccaron 10C ccaron 10D Dcaron 10E dcaron 10F "
    "Dcroat 110 dcroat 111 Emacron 112 emacron 113 Ebreve 114 ebreve 115 Edotaccent 116 "
    "edotaccent 117 Eogonek 118 eogonek 119 Ecaron 11A ecaron 11B Gcircumflex 11C "
    "gcircumflex 11D Gbreve 11E gbreve 11F Gdotaccent 120 gdotaccent 121 Hcircumflex 124 "
    "hcircumflex 125 Hbar 126 hbar 127 Itilde 128 itilde 129 Imacron 12A imacron 12B Ibreve 12C "
    "ibreve 12D Iogonek 12E iogonek 12F Idotaccent 130 dotlessi 131 IJ 132 ij 133 "
    "Jcircumflex 134 jcircumflex 135 kgreenlandic 138 Lacute 139 lacute 13A Lcaron 13D "
    "lcaron 13E Ldot 13F ldot 140 Lslash 141 lslash 142 Nacute 143 nacute 144 Ncaron 147 "
    "ncaron 148 napostrophe 149 Eng 14A eng 14B Omacron 14C omacron 14D Obreve 14E obreve 14F "
    "Ohungarumlaut 150 ohungarumlaut 151 OE 152 oe 153 Racute 154 racute 155 Rcaron 158 "
    "rcaron 159 Sacute 15A sacute 15B Scircumflex 15C scircumflex 15D Scedilla 15E scedilla 15F "
    "Scaron 160 scaron 161 Tcaron 164 tcaron 165 Tbar 166 tbar 167 Utilde 168 utilde 169 "
    "Umacron 16A umacron 16B Ubreve 16C ubreve 16D Uring 16E uring 16F Uhungarumlaut 170 "
    "uhungarumlaut 171 Uogonek 172 uogonek 173 Wcircumflex 174 wcircumflex 175 Ycircumflex 176 "
    "ycircumflex 177 Ydieresis 178 Zacute 179 zacute 17A Zdotaccent 17B zdotaccent 17C "
    "Zcaron 17D zcaron 17E longs 17F florin 192 Ohorn 1A0 ohorn 1A1 Uhorn 1AF uhorn 1B0 "
    "Gcaron 1E6 gcaron 1E7 Aringacute 1FA aringacute 1FB AEacute 1FC aeacute 1FD Oslashacute 1FE "
    "oslashacute 1FF circumflex 2C6 caron 2C7 breve 2D8 dotaccent 2D9 ring 2DA ogonek 2DB "
    "tilde 2DC hungarumlaut 2DD gravecomb 300 acutecomb 301 tildecomb 303 hookabovecomb 309 "
    "dotbelowcomb 323 tonos 384 dieresistonos 385 Alphatonos 386 anoteleia 387 Epsilontonos 388 "
    "Etatonos 389 Iotatonos 38A Omicrontonos 38C Upsilontonos 38E Omegatonos 38F "
    "iotadieresistonos 390 Alpha 391 Beta 392 Gamma 393 Epsilon 395 Zeta 396 Eta 397 Theta 398 "
    "Iota 399 Kappa 39A Lambda 39B Mu 39C Nu 39D Xi 39E Omicron 39F Pi 3A0 Rho 3A1 Sigma 3A3 "
    "Tau 3A4 Upsilon 3A5 Phi 3A6 Chi 3A7 Psi 3A8 Iotadieresis 3AA Upsilondieresis 3AB "
    "alphatonos 3AC epsilontonos 3AD etatonos 3AE iotatonos 3AF upsilondieresistonos 3B0 "
    "alpha 3B1 beta 3B2 gamma 3B3 delta 3B4 epsilon 3B5 zeta 3B6 eta 3B7 theta 3B8 iota 3B9 "
    "kappa 3BA lambda 3BB nu 3BD xi 3BE omicron 3BF pi 3C0 rho 3C1 sigma1 3C2 sigma 3C3 tau 3C4 "
    "upsilon 3C5 phi 3C6 chi 3C7 psi 3C8 omega 3C9 iotadieresis 3CA upsilondieresis 3CB "
    "omicrontonos 3CC upsilontonos 3CD omegatonos 3CE theta1 3D1 Upsilon1 3D2 phi1 3D5 "
    "omega1 3D6 Wgrave 1E80 wgrave 1E81 Wacute 1E82 wacute 1E83 Wdieresis 1E84 wdieresis 1E85 "
    "Ygrave 1EF2 ygrave 1EF3 figuredash 2012 endash 2013 emdash 2014 underscoredbl 2017 "
    "quoteleft 2018 quoteright 2019 quotesinglbase 201A quotereversed 201B quotedblleft 201C "
    "quotedblright 201D quotedblbase 201E dagger 2020 daggerdbl 2021 bullet 2022 "
    "onedotenleader 2024 twodotenleader 2025 ellipsis 2026 perthousand 2030 minute 2032 "
    "second 2033 guilsinglleft 2039 guilsinglright 203A exclamdbl 203C fraction 2044 "
    "colonmonetary 20A1 franc 20A3 lira 20A4 peseta 20A7 dong 20AB Euro 20AC Ifraktur 2111 "
    "weierstrass 2118 Rfraktur 211C prescription 211E trademark 2122 Omega 2126 estimated 212E "
    "aleph 2135 onethird 2153 twothirds 2154 oneeighth 215B threeeighths 215C fiveeighths 215D "
    "seveneighths 215E arrowleft 2190 arrowup 2191 arrowright 2192 arrowdown 2193 arrowboth 2194 "
    "arrowupdn 2195 arrowupdnbse 21A8 carriagereturn 21B5 arrowdblleft 21D0 arrowdblup 21D1 "
    "arrowdblright 21D2 arrowdbldown 21D3 arrowdblboth 21D4 universal 2200 partialdiff 2202 "
    "existential 2203 emptyset 2205 Delta 2206 gradient 2207 element 2208 notelement 2209 "
    "suchthat 220B product 220F summation 2211 minus 2212 asteriskmath 2217 radical 221A "
    "proportional 221D infinity 221E orthogonal 221F angle 2220 logicaland 2227 logicalor 2228 "
    "intersection 2229 union 222A integral 222B therefore 2234 similar 223C congruent 2245 "
    "approxequal 2248 notequal 2260 equivalence 2261 lessequal 2264 greaterequal 2265 "
    "propersubset 2282 propersuperset 2283 notsubset 2284 reflexsubset 2286 reflexsuperset 2287 "
    "circleplus 2295 circlemultiply 2297 perpendicular 22A5 dotmath 22C5 house 2302 "
    "revlogicalnot 2310 integraltp 2320 integralbt 2321 angleleft 2329 angleright 232A "
    "SF100000 2500 SF110000 2502 SF010000 250C SF030000 2510 SF020000 2514 SF040000 2518 "
    "SF080000 251C SF090000 2524 SF060000 252C SF070000 2534 SF050000 253C SF430000 2550 "
    "SF240000 2551 SF510000 2552 SF520000 2553 SF390000 2554 SF220000 2555 SF210000 2556 "
    "SF250000 2557 SF500000 2558 SF490000 2559 SF380000 255A SF280000 255B SF270000 255C "
    "SF260000 255D SF360000 255E SF370000 255F SF420000 2560 SF190000 2561 SF200000 2562 "
    "SF230000 2563 SF470000 2564 SF480000 2565 SF410000 2566 SF450000 2567 SF460000 2568 "
    "SF400000 2569 SF540000 256A SF530000 256B SF440000 256C upblock 2580 dnblock 2584 "
    "block 2588 lfblock 258C rtblock 2590 ltshade 2591 shade 2592 dkshade 2593 filledbox 25A0 "
    "H22073 25A1 H18543 25AA H18551 25AB filledrect 25AC triagup 25B2 triagrt 25BA triagdn 25BC "
    "triaglf 25C4 lozenge 25CA circle 25CB H18533 25CF invbullet 25D8 invcircle 25D9 "
    "openbullet 25E6 smileface 263A invsmileface 263B sun 263C female 2640 male 2642 spade 2660 "
    "club 2663 heart 2665 diamond 2666 musicalnote 266A musicalnotedbl 266B ";

/// What the codes from 128 on stand for; 0 for nothing.
constexpr char16_t standard[] =
    u"\x0000\x0000\x0000\x0000\x0000\x0000\x0000\x0000\x0000\x0000\x0000\x0000\x0000\x0000"
    u"\x0000\x0000\x0000\x0000\x0000\x0000\x0000\x0000\x0000\x0000\x0000\x0000\x0000\x0000"
    u"\x0000\x0000\x0000\x0000\x0000\x00A1\x00A2\x00A3\x2044\x00A5\x0192\x00A7\x00A4\x0027"
    u"\x201C\x00AB\x2039\x203A\xFB01\xFB02\x0000\x2013\x2020\x2021\x00B7\x0000\x00B6\x2022"
    u"\x201A\x201E\x201D\x00BB\x2026\x2030\x0000\x00BF\x0000\x0060\x00B4\x02C6\x02DC\x00AF"
    u"\x02D8\x02D9\x00A8\x0000\x02DA\x00B8\x0000\x02DD\x02DB\x02C7\x2014\x0000\x0000\x0000"
    u"\x0000\x0000\x0000\x0000\x0000\x0000\x0000\x0000\x0000\x0000\x0000\x0000\x0000\x00C6"
    u"\x0000\x00AA\x0000\x0000\x0000\x0000\x0141\x00D8\x0152\x00BA\x0000\x0000\x0000\x0000"
    u"\x0000\x00E6\x0000\x0000\x0000\x0131\x0000\x0000\x0142\x00F8\x0153\x00DF\x0000\x0000"
    u"\x0000\x0000";
// The position is the code: the first entry belongs to 128, the last to 255. An entry that is
// added or left out would shift the meaning of those after it, so a code without a character needs
// a 0 in its place, as 202 and 240 have here. The literal also ends in a zero of its own, which
// characterOfCode does not reach because it refuses codes above 255.
constexpr char16_t macintosh[] =
    u"\x00C4\x00C5\x00C7\x00C9\x00D1\x00D6\x00DC\x00E1\x00E0\x00E2\x00E4\x00E3\x00E5\x00E7"
    u"\x00E9\x00E8\x00EA\x00EB\x00ED\x00EC\x00EE\x00EF\x00F1\x00F3\x00F2\x00F4\x00F6\x00F5"
    u"\x00FA\x00F9\x00FB\x00FC\x2020\x00B0\x00A2\x00A3\x00A7\x2022\x00B6\x00DF\x00AE\x00A9"
    u"\x2122\x00B4\x00A8\x2260\x00C6\x00D8\x221E\x00B1\x2264\x2265\x00A5\x00B5\x2202\x2211"
    u"\x220F\x03C0\x222B\x00AA\x00BA\x2126\x00E6\x00F8\x00BF\x00A1\x00AC\x221A\x0192\x2248"
    u"\x2206\x00AB\x00BB\x2026\x0000\x00C0\x00C3\x00D5\x0152\x0153\x2013\x2014\x201C\x201D"
    u"\x2018\x2019\x00F7\x25CA\x00FF\x0178\x2044\x00A4\x2039\x203A\xFB01\xFB02\x2021\x00B7"
    u"\x201A\x201E\x2030\x00C2\x00CA\x00C1\x00CB\x00C8\x00CD\x00CE\x00CF\x00CC\x00D3\x00D4"
    u"\x0000\x00D2\x00DA\x00DB\x00D9\x0131\x02C6\x02DC\x00AF\x02D8\x02D9\x02DA\x00B8\x02DD"
    u"\x02DB\x02C7";
/// From 128 to 159; the others are their own characters.
constexpr char16_t windows[] =
    u"\x20AC\x2022\x201A\x0192\x201E\x2026\x2020\x2021\x02C6\x2030\x0160\x2039\x0152\x2022"
    u"\x017D\x2022\x2022\x2018\x2019\x201C\x201D\x2022\x2013\x2014\x02DC\x2122\x0161\x203A"
    u"\x0153\x2022\x017E\x0178";

// Made once, when it is first needed; the language guarantees that this also holds when several
// threads call at the same time. The keys are views into the string above and not copies. This
// works because that string lives as long as the program, so it must not become a local or
// temporary one.
const std::unordered_map<std::string_view, char32_t>& characters() {
  static const auto made = [] {
    std::unordered_map<std::string_view, char32_t> map;
    std::string_view rest = names;
    while (!rest.empty()) {
      // Takes one pair of name and code per round. From "space 20 exclam 21 " blank is 5 and end
      // is 8, the digits between them give 0x20, and "exclam 21 " is left. The last code needs a
      // blank behind it too: without one, end would be npos and the reading would run past the
      // string. If a name came twice, emplace would keep the first.
      const std::size_t blank = rest.find(' ');
      const std::size_t end = rest.find(' ', blank + 1);
      std::uint32_t code = 0;
      std::from_chars(rest.data() + blank + 1, rest.data() + end, code, 16);
      map.emplace(rest.substr(0, blank), code);
      rest.remove_prefix(end + 1);
    }
    return map;
  }();
  return made;
}

}  // namespace

// Tries the known names first and then those made of digits. The search for the dot begins at the
// second character, so that a name such as ".notdef" is not cut down to nothing; it stays whole,
// is found nowhere and gives 0. An empty name ends the same way.
char32_t characterOfGlyph(std::string_view name) {
  // Variants such as "a.sc" stand for the same character.
  name = name.substr(0, name.find('.', 1));
  // The map has to come before the prefixes, since ordinary names can look like them: "u", "union"
  // and "universal" all begin with a u, but are names of their own.
  const auto found = characters().find(name);
  if (found != characters().end()) return found->second;
  // The longer prefix is tested first, because names with "uni" also start with u. Taken as "u"
  // alone, "uni20AC" would leave "ni20AC", which is no number.
  const std::size_t prefix = name.starts_with("uni") ? 3 : name.starts_with('u') ? 1 : 0;
  std::uint32_t code = 0;
  const char* end = name.data() + name.size();
  // At least four digits must follow, and the number must reach to the end of the name: "uni20AC"
  // gives 0x20AC and "u1F600" gives 0x1F600, but "unicorn" fails at its fourth letter. The end is
  // passed along because a string_view need not end in a zero. Names that join two characters,
  // such as "uni00660069", give 0x660069, which is above the last Unicode character, and so end as
  // 0. With still more digits from_chars overflows and leaves code at 0, which is then returned.
  if (prefix > 0 && name.size() >= prefix + 4 &&
      std::from_chars(name.data() + prefix, end, code, 16).ptr == end && code <= 0x10FFFF) {
    return code;
  }
  return 0;
}

// Control codes below 32 and anything above 255 have no character here. The test also protects the
// tables, since the lines below index them without another check.
char32_t characterOfCode(Encoding encoding, unsigned code) {
  if (code < 32 || code > 255) return 0;
  // The lower half is the same in the encodings, but for two codes: the standard one has curly
  // quotes at 39 and 96, where the others have the straight apostrophe and the grave accent.
  if (code < 128) {
    if (encoding == Encoding::standard && code == 39) return U'\x2019';
    if (encoding == Encoding::standard && code == 96) return U'\x2018';
    return code;
  }
  // From here on the code lies between 128 and 255, so code - 128 is an index from 0 to 127.
  // Entries that are 0 pass through as the answer for an unknown character.
  switch (encoding) {
    case Encoding::standard:
      return standard[code - 128];
    case Encoding::macintosh:
      return macintosh[code - 128];
    default:
      // The table has just 32 entries, so the comparison with 160 must come before the index. Code
      // 130 takes entry 2, which is U+201A, while 233 is its own character, U+00E9. Being the
      // default, this also answers for an encoding that has no case above.
      return code < 160 ? windows[code - 128] : code;
  }
}

}  // namespace foreign::pdf
