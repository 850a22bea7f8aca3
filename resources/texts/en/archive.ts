<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Earlier versions of drawings. %1 is the path of one -->
  <message id="archive.keep"><translation>Keep this version</translation></message>
  <message id="archive.keep-tip"><translation>Save the drawing and keep it among its versions</translation></message>
  <message id="archive.back"><translation>Earlier version…</translation></message>
  <message id="archive.back-tip"><translation>Open an earlier version of this drawing beside it</translation></message>
  <message id="archive.open"><translation>Open earlier version…</translation></message>
  <message id="archive.open-tip"><translation>Choose drawings and open earlier versions of them</translation></message>
  <message id="archive.failed"><translation>"%1" could not be put among the versions that are kept.</translation></message>
  <message id="30537"><extra-name>archiveHasNone</extra-name><translation>There are no earlier versions of "%1".</translation></message>
  <message id="archive.not-retrieved"><translation>The earlier version of "%1" could not be brought back.</translation></message>
  <message id="archive.unusable"><translation>Earlier versions of drawings cannot be kept: the library "%1" is too old, or no library for that.</translation></message>
</context>
</TS>
