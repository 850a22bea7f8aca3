<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Why a style could not be made or changed. %1 is its name -->
  <message id="style.withoutName"><translation>A style needs a name.</translation></message>
  <message id="style.nameTaken"><translation>There is already a style named "%1".</translation></message>
  <message id="style.missing"><translation>There is no style named "%1".</translation></message>
  <message id="style.isDefault"><translation>"%1" is a default style and stays as it is.</translation></message>
  <message id="style.noBase"><translation>A style cannot be based on "%1".</translation></message>
  <message id="style.noHotKey"><translation>"%1" cannot be the key of a style: choose 0 to 9.</translation></message>
  <message id="style.damaged"><translation>The styles are damaged and cannot be read.</translation></message>
</context>
</TS>
