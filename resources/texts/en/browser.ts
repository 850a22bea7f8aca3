<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- The web browser beside the drawing. %1 is an address -->
  <message id="browser.back"><translation>Back</translation></message>
  <message id="browser.forward"><translation>Forward</translation></message>
  <message id="browser.stop"><translation>Stop</translation></message>
  <message id="browser.refresh"><translation>Reload</translation></message>
  <message id="browser.home"><translation>Home page</translation></message>
  <message id="browser.favourites"><translation>Favourites</translation></message>
  <message id="browser.print"><translation>Print</translation></message>
  <message id="browser.address"><translation>Address</translation></message>
  <message id="browser.busy"><translation>Loading…</translation></message>
  <message id="browser.welcome"><translation>Type an address above. Pages are shown with their text, pictures and links; their scripts don't run.</translation></message>
  <message id="browser.no-favourites"><translation>No favourites</translation></message>
  <message id="browser.no-address"><translation>"%1" is no address of a web page.</translation></message>
  <message id="browser.no-page"><translation>"%1" is nothing that this browser can show.</translation></message>
</context>
</TS>
