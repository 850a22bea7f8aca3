<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Fonts and their styles -->
  <message id="font.notInstalled"><translation>This font is not installed.</translation></message>
  <message id="font.italic"><translation>Italic</translation></message>
  <message id="font.weight100"><translation>Thin</translation></message>
  <message id="font.weight200"><translation>Extra light</translation></message>
  <message id="font.weight300"><translation>Light</translation></message>
  <message id="font.weight400"><translation>Regular</translation></message>
  <message id="font.weight500"><translation>Medium</translation></message>
  <message id="font.weight600"><translation>Semibold</translation></message>
  <message id="font.weight700"><translation>Bold</translation></message>
  <message id="font.weight800"><translation>Extra bold</translation></message>
  <message id="font.weight900"><translation>Black</translation></message>
</context>
<context>
  <name/><!-- Text edited in a window of its own -->
  <message id="text.edit"><translation>Edit text</translation></message>
  <message id="text.bold"><translation>&amp;Bold</translation></message>
  <message id="text.italic"><translation>&amp;Italic</translation></message>
  <message id="text.underline"><translation>&amp;Underline</translation></message>
</context>
<context>
  <name/><!-- Capital and small letters, each written as it does -->
  <message id="text.case"><translation>Change case</translation></message>
  <message id="text.case.sentences"><translation>&amp;Sentence case</translation></message>
  <message id="text.case.lower"><translation>&amp;lower case</translation></message>
  <message id="text.case.upper"><translation>&amp;UPPER CASE</translation></message>
  <message id="text.case.words"><translation>&amp;Title Case</translation></message>
  <message id="text.case.swapped"><translation>s&amp;WAP cASE</translation></message>
</context>
</TS>
