// The fonts of text attributes by language, number and packed style, as the program asks for them.
// Every language belongs to one of three groups of scripts, each with a type of its own.
#pragma once

#include <string_view>

#include "fonts/CFM.h"
#include "text/Attributes.h"

/// A type's style in 32 bits: 0 to 17 weight and slant (see fonts::StyleSet), 18 to 20 the line
/// under, 21 to 23 over, 24 to 26 through the letters, 27 and 28 their elevation, 29 and 30 their
/// capitals.
using FONTSTYLE = std::uint32_t;

int GetTypeNumLang(const TXT_Attributes& attributes, std::string_view language);
std::int32_t GetTypeSizeLang(const TXT_Attributes& attributes, std::string_view language);
FONTSTYLE GetTypeStyleLang(const TXT_Attributes& attributes, std::string_view language);
void SetTypeNumLang(TXT_Attributes& attributes, int font, std::string_view language);
void SetTypeSizeLang(TXT_Attributes& attributes, std::int32_t size, std::string_view language);
void SetTypeStyleLang(TXT_Attributes& attributes, FONTSTYLE style, std::string_view language);

// Whether the part is the same in the whole text, or is to be changed.

bool GetUseTypeNumLang(const TXT_Attributes& attributes, std::string_view language);
bool GetUseTypeSizeLang(const TXT_Attributes& attributes, std::string_view language);
/// Weight and slant together.
bool GetUseTSWeightLang(const TXT_Attributes& attributes, std::string_view language);
bool GetUseTSUnderlineLang(const TXT_Attributes& attributes, std::string_view language);
bool GetUseTSOverlineLang(const TXT_Attributes& attributes, std::string_view language);
bool GetUseTSStrikeoutLang(const TXT_Attributes& attributes, std::string_view language);
bool GetUseTSScriptLang(const TXT_Attributes& attributes, std::string_view language);
bool GetUseTSEffectLang(const TXT_Attributes& attributes, std::string_view language);
void SetUseTypeNumLang(TXT_Attributes& attributes, bool use, std::string_view language);
void SetUseTypeSizeLang(TXT_Attributes& attributes, bool use, std::string_view language);
void SetUseTSWeightLang(TXT_Attributes& attributes, bool use, std::string_view language);
void SetUseTSUnderlineLang(TXT_Attributes& attributes, bool use, std::string_view language);
void SetUseTSOverlineLang(TXT_Attributes& attributes, bool use, std::string_view language);
void SetUseTSStrikeoutLang(TXT_Attributes& attributes, bool use, std::string_view language);
void SetUseTSScriptLang(TXT_Attributes& attributes, bool use, std::string_view language);
void SetUseTSEffectLang(TXT_Attributes& attributes, bool use, std::string_view language);
