<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Rulers and grid -->
  <message id="8910"><extra-name>rulersAndGrid</extra-name><translation>Rulers and grid</translation></message>
  <message id="8902"><extra-name>rulersPage</extra-name><translation>Rulers</translation></message>
  <message id="8903"><extra-name>gridPage</extra-name><translation>Grid</translation></message>
  <message id="ruler.across"><translation>&amp;Horizontal unit:</translation></message>
  <message id="ruler.down"><translation>&amp;Vertical unit:</translation></message>
  <message id="ruler.same"><translation>The &amp;same unit for both</translation></message>
  <message id="ruler.on-paper"><translation>Scale (&amp;page : real):</translation></message>
  <message id="ruler.nudge"><translation>&amp;Nudge distance:</translation></message>
  <message id="ruler.super-nudge"><translation>Mu&amp;ltiplied with Shift by:</translation></message>
  <message id="ruler.micro-nudge"><translation>&amp;Divided with Ctrl by:</translation></message>
  <message id="ruler.show"><translation>Show the &amp;rulers</translation></message>
  <message id="grid.across"><translation>&amp;Horizontal spacing:</translation></message>
  <message id="grid.down"><translation>&amp;Vertical spacing:</translation></message>
  <message id="grid.lines"><translation>&amp;Lines</translation></message>
  <message id="grid.dots"><translation>D&amp;ots</translation></message>
  <message id="grid.show"><translation>&amp;Show the grid</translation></message>
  <message id="grid.snap"><translation>S&amp;nap to the grid</translation></message>
  <message id="guides.one-point"><translation>A guide needs two different points.</translation></message>
  <message id="guides.not-found"><translation>There is no such guide on this page.</translation></message>
  <message id="guides.no-direction"><translation>No such line leads from this place to the selected curve.</translation></message>
</context>
</TS>
