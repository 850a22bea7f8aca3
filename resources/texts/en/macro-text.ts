<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- What is wrong when a macro works with text, and with other special objects. -->
  <message id="macro-text.refused"><translation>The text was not changed: it is locked, or would get too long.</translation></message>
  <message id="macro-text.other"><translation>These belong to different texts.</translation></message>
  <message id="macro-text.no-character-set"><translation>The font has no character set %1.</translation></message>
  <message id="macro-text.no-language"><translation>There is no language %1.</translation></message>
  <message id="macro-text.empty"><translation>This needs some text.</translation></message>
  <message id="macro-text.edited"><translation>The text is being edited.</translation></message>
  <message id="macro-text.fitted"><translation>The text runs along a path.</translation></message>
  <message id="macro-text.no-path"><translation>Text cannot run along this object.</translation></message>
  <message id="macro-text.no-words"><translation>There is no text in “%1”.</translation></message>
  <message id="macro-text.tabs-full"><translation>The paragraph has as many tab stops as it can have.</translation></message>
  <message id="macro-text.measures"><translation>These columns need %1 measures.</translation></message>
  <message id="automation.not-container"><translation>This object holds no others.</translation></message>
  <message id="automation.not-open"><translation>This object is not open for editing.</translation></message>
  <message id="automation.of-library"><translation>Symbols of a library can only be looked at.</translation></message>
  <message id="automation.no-library"><translation>The symbols of a drawing are no library.</translation></message>
  <message id="automation.no-instance"><translation>This symbol is shown nowhere.</translation></message>
  <message id="automation.not-linked"><translation>This symbol has no link to a library.</translation></message>
  <message id="automation.not-following"><translation>This picture does not follow a file.</translation></message>
  <message id="automation.no-verb"><translation>The program that works on this object does not know the command %1.</translation></message>
  <message id="automation.no-image-mode"><translation>Pictures cannot have the colour mode %1.</translation></message>
  <message id="automation.no-own-palette"><translation>This is no palette of colours.</translation></message>
  <message id="automation.no-duotone"><translation>This picture is no duotone.</translation></message>
  <message id="automation.linked"><translation>This symbol belongs to a library.</translation></message>
  <message id="automation.nothing-to-paste"><translation>There is nothing on the clipboard that can be pasted.</translation></message>
</context>
</TS>
