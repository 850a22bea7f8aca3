<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- The window with the manual -->
  <message id="help.contents"><translation>Contents</translation></message>
  <message id="help.back"><translation>Back</translation></message>
  <message id="help.forward"><translation>Forward</translation></message>
  <message id="help.search"><translation>Search the manual</translation></message>
  <message id="help.found"><translation>Pages on "%1"</translation></message>
  <message id="help.nothing-found"><translation>The manual says nothing about this. Try other words, or fewer.</translation></message>
  <message id="help.more"><translation>More in the manual</translation></message>
</context>
<context>
  <name/><!-- Help on what is selected -->
  <message id="30451"><extra-name>oneObjectSelected</extra-name><translation>What is selected:</translation></message>
  <message id="30452"><extra-name>objectsSelected</extra-name><translation>What the selected objects share:</translation></message>
</context>
<context>
  <name/><!-- Pages of the web. %1 is the address -->
  <message id="web.support"><extra-name>supportPage</extra-name><translation>Support on the web</translation></message>
  <message id="web.product"><extra-name>productPage</extra-name><translation>Product website</translation></message>
  <message id="web.updates"><extra-name>updatesPage</extra-name><translation>Updates</translation></message>
  <message id="web.opens"><extra-name>opensWebPage</extra-name><translation>Open %1 in the web browser</translation></message>
</context>
</TS>
