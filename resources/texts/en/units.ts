<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Units by code: the sign behind a number, and the full name in lists -->
  <message id="unit.1"><translation>in</translation></message>
  <message id="unit.1.full"><translation>inches</translation></message>
  <message id="unit.2"><translation>mm</translation></message>
  <message id="unit.2.full"><translation>millimetres</translation></message>
  <message id="unit.4"><translation>pt</translation></message>
  <message id="unit.4.full"><translation>points</translation></message>
  <message id="unit.5"><translation>cm</translation></message>
  <message id="unit.5.full"><translation>centimetres</translation></message>
  <message id="unit.6"><translation>px</translation></message>
  <message id="unit.6.full"><translation>pixels</translation></message>
  <message id="unit.7"><translation>ft</translation></message>
  <message id="unit.7.full"><translation>feet</translation></message>
  <message id="unit.8"><translation>mi</translation></message>
  <message id="unit.8.full"><translation>miles</translation></message>
  <message id="unit.9"><translation>m</translation></message>
  <message id="unit.9.full"><translation>metres</translation></message>
  <message id="unit.10"><translation>km</translation></message>
  <message id="unit.10.full"><translation>kilometres</translation></message>
  <message id="unit.11"><translation>°</translation></message>
  <message id="unit.11.full"><translation>degrees</translation></message>
  <message id="unit.13"><translation>dd</translation></message>
  <message id="unit.13.full"><translation>didots</translation></message>
  <message id="unit.14"><translation>ag</translation></message>
  <message id="unit.14.full"><translation>agates</translation></message>
  <message id="unit.16"><translation>yd</translation></message>
  <message id="unit.16.full"><translation>yards</translation></message>
  <message id="unit.24"><translation>pc</translation></message>
  <message id="unit.24.full"><translation>picas</translation></message>
  <message id="unit.25"><translation>cc</translation></message>
  <message id="unit.25.full"><translation>ciceros</translation></message>
  <message id="unit.37"><translation>Q</translation></message>
  <message id="unit.37.full"><translation>Q</translation></message>
  <message id="unit.38"><translation>H</translation></message>
  <message id="unit.38.full"><translation>H</translation></message>
</context>
<context>
  <name/><!-- What is wrong with a length or a unit that was typed in -->
  <message id="unit.no-number"><translation>"%1" is no value that can be used here.</translation></message>
  <message id="unit.not-between"><translation>The value must lie between %1 and %2.</translation></message>
  <message id="unit.too-small"><translation>The value must be at least %1.</translation></message>
  <message id="unit.too-large"><translation>The value must be at most %2.</translation></message>
  <message id="unit.no-name"><translation>A unit needs a name and an abbreviation.</translation></message>
  <message id="unit.name-taken"><translation>There is a unit of this name or abbreviation already.</translation></message>
  <message id="unit.no-size"><translation>A unit must be larger than 0.</translation></message>
</context>
</TS>
