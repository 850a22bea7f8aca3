<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- What is wrong with a field of a dialog. %1 is the limit. -->
  <message id="dialog.whole-number"><translation>Please enter a whole number.</translation></message>
  <message id="dialog.too-long"><translation>Please enter no more than %1 characters.</translation></message>
  <message id="8930"><extra-name>untitled</extra-name><translation>Untitled</translation></message>
</context>
<context>
  <name/><!-- Menu of numeric boxes: above the choice of the unit -->
  <message id="numbers.default-unit"><translation>Default (%1)</translation></message>
  <message id="numbers.larger-field"><translation>Larger field</translation></message>
  <message id="numbers.properties"><translation>Properties…</translation></message>
  <message id="numbers.help"><translation>Help on this field</translation></message>
  <message id="numbers.title"><translation>Number</translation></message>
  <message id="numbers.value"><translation>&amp;Value:</translation></message>
  <message id="numbers.lowest"><translation>Lowest:</translation></message>
  <message id="numbers.highest"><translation>Highest:</translation></message>
  <message id="numbers.step"><translation>Step:</translation></message>
  <message id="numbers.no-limit"><translation>No limit</translation></message>
  <message id="arcball.reset"><translation>Reset</translation></message>
  <message id="arcball.numbers"><translation>Enter numbers</translation></message>
  <message id="arcball.title"><translation>Direction</translation></message>
  <message id="numbers.unit"><translation>Unit</translation></message>
</context>
<context>
  <name/><!-- Before a file is saved over another. %1 is its name. -->
  <message id="file.replace"><translation>"%1" exists already. Do you want to replace it?</translation></message>
  <message id="file.make-folder"><translation>The folder "%1" does not exist. Create it?</translation></message>
  <message id="file.unlisted"><translation>Files with unreadable letters in their names</translation></message>
  <message id="file.save-in"><translation>Save in:</translation></message>
  <message id="file.save-as-type"><translation>Save as type:</translation></message>
</context>
<context>
  <name/><!-- Buttons of wizards -->
  <message id="wizard.back"><translation>&amp;Back</translation></message>
  <message id="wizard.next"><translation>&amp;Next</translation></message>
  <message id="wizard.finish"><translation>&amp;Finish</translation></message>
</context>
</TS>
