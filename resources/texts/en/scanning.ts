<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Scanning a picture. %1 is the name of a scanner, a number, or what it says -->
  <message id="scan.dialog"><translation>Scan picture</translation></message>
  <message id="scan.scanner"><translation>&amp;Scanner:</translation></message>
  <message id="scan.mode"><translation>&amp;Colours:</translation></message>
  <message id="scan.resolution"><translation>&amp;Resolution:</translation></message>
  <message id="scan.dots"><translation>%1 dpi</translation></message>
  <message id="scan.colour"><translation>Colour</translation></message>
  <message id="scan.grey"><translation>Greyscale</translation></message>
  <message id="scan.lines"><translation>Black and white</translation></message>
  <message id="scan.looking"><translation>Looking for scanners</translation></message>
  <message id="scan.asking"><translation>Asking %1 what it offers</translation></message>
  <message id="scan.running"><translation>Scanning a picture</translation></message>
  <message id="scan.title"><translation>Scanned picture</translation></message>
  <message id="scan.no-scanner"><translation>No scanner was found. Check that it is switched on and connected.</translation></message>
  <message id="scan.not-installed"><translation>The program "scanimage", which talks to scanners, is not installed.</translation></message>
  <message id="scan.failed"><translation>The scanner could not do this: %1.</translation></message>
</context>
</TS>
