<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Print merge: wizard -->
  <message id="merge.title"><translation>Print merge</translation></message>
  <message id="merge.about"><translation>One drawing is printed for each record of a table, with its data filled in: type plates, labels, certificates.</translation></message>
  <message id="merge.typed"><translation>&amp;Type the data</translation></message>
  <message id="merge.existing"><translation>&amp;Use existing data</translation></message>
  <message id="merge.from-file"><translation>Data &amp;file</translation></message>
  <message id="merge.browse"><translation>&amp;Browse…</translation></message>
  <message id="merge.from-book"><translation>&amp;Address book</translation></message>
  <message id="merge.from-database"><translation>Data&amp;base</translation></message>
  <message id="merge.table"><translation>Table</translation></message>
  <message id="merge.no-table"><translation>No table chosen</translation></message>
  <message id="merge.choose-table"><translation>&amp;Choose table…</translation></message>
  <message id="merge.field-name"><translation>Field &amp;name:</translation></message>
  <message id="merge.fields"><translation>Fields</translation></message>
  <message id="merge.add"><translation>&amp;Add</translation></message>
  <message id="merge.move-up"><translation>Move &amp;up</translation></message>
  <message id="merge.move-down"><translation>Move &amp;down</translation></message>
  <message id="merge.rename"><translation>&amp;Rename…</translation></message>
  <message id="merge.delete"><translation>De&amp;lete</translation></message>
  <message id="merge.rename-title"><translation>Rename field</translation></message>
  <message id="merge.numbered"><translation>Nu&amp;mber the records</translation></message>
  <message id="merge.format"><translation>&amp;Format:</translation></message>
  <message id="merge.start"><translation>&amp;Start at:</translation></message>
  <message id="merge.open"><translation>C&amp;ount on without end</translation></message>
  <message id="merge.end"><translation>&amp;End before:</translation></message>
  <message id="merge.record"><translation>Record</translation></message>
  <message id="merge.record-count"><translation>of %1</translation></message>
  <message id="merge.records"><translation>Records</translation></message>
  <message id="merge.first"><translation>First record</translation></message>
  <message id="merge.previous"><translation>Previous record</translation></message>
  <message id="merge.next"><translation>Next record</translation></message>
  <message id="merge.last"><translation>Last record</translation></message>
  <message id="merge.table-view"><translation>Table view</translation></message>
  <message id="merge.form-view"><translation>Form view</translation></message>
  <message id="merge.new-record"><translation>N&amp;ew record</translation></message>
  <message id="merge.delete-record"><translation>&amp;Delete record</translation></message>
  <message id="merge.print-column"><translation>Print</translation></message>
  <message id="merge.value-column"><translation>Value</translation></message>
  <message id="merge.save-about"><translation>This data is kept until the drawing is closed. Save it to use it again.</translation></message>
  <message id="merge.saves"><translation>&amp;Save the data to a file</translation></message>
  <message id="merge.stores-numbering"><translation>Store how fields are &amp;numbered, not their numbers</translation></message>
</context>
<context>
  <name/><!-- Print merge: data -->
  <message id="merge.data-source-title"><translation>Connect to database</translation></message>
  <message id="merge.data-source"><translation>Data &amp;source:</translation></message>
  <message id="merge.user"><translation>&amp;User name:</translation></message>
  <message id="merge.password"><translation>&amp;Password:</translation></message>
  <message id="merge.connection-hint"><translation>Choose a data source of this computer, or type a connection string such as Driver=SQLite3;Database=/home/me/parts.db</translation></message>
  <message id="merge.table-title"><translation>Choose table</translation></message>
  <message id="merge.tables"><translation>&amp;Tables:</translation></message>
  <message id="merge.columns"><translation>&amp;Columns:</translation></message>
  <message id="merge.reading"><translation>Reading the data</translation></message>
  <message id="merge.files-all"><translation>All data files</translation></message>
  <message id="merge.file-1"><translation>Text</translation></message>
  <message id="merge.file-2"><translation>Table with commas</translation></message>
  <message id="merge.file-3"><translation>Rich text</translation></message>
  <message id="merge.all-contacts"><translation>All contacts (%1)</translation></message>
  <message id="merge.full-name"><translation>Name</translation></message>
  <message id="merge.first-name"><translation>First name</translation></message>
  <message id="merge.last-name"><translation>Last name</translation></message>
  <message id="merge.company"><translation>Company</translation></message>
  <message id="merge.department"><translation>Department</translation></message>
  <message id="merge.job-title"><translation>Job title</translation></message>
  <message id="merge.street"><translation>Street</translation></message>
  <message id="merge.postcode"><translation>Postcode</translation></message>
  <message id="merge.city"><translation>City</translation></message>
  <message id="merge.region"><translation>Region</translation></message>
  <message id="merge.country"><translation>Country</translation></message>
  <message id="merge.email"><translation>Email</translation></message>
  <message id="merge.telephone"><translation>Phone</translation></message>
  <message id="merge.web-page"><translation>Web page</translation></message>
  <message id="merge.birthday"><translation>Birthday</translation></message>
  <message id="merge.note"><translation>Note</translation></message>
</context>
<context>
  <name/><!-- Print merge: failures -->
  <message id="merge.empty-range"><translation>The numbers of "%1" end where they start. Choose another start or end.</translation></message>
  <message id="merge.long-range"><translation>The numbers of "%1" would make more than a million records.</translation></message>
  <message id="merge.damaged-file"><translation>This file has no merge data, or is damaged.</translation></message>
  <message id="merge.nameless-field"><translation>The first line has to name every field, and here a name is missing.</translation></message>
  <message id="merge.ragged-record"><translation>Record %1 has %2 values, but there are %3 fields.</translation></message>
  <message id="merge.unknown-encoding"><translation>The characters of this file are unknown. Save it as UTF-8 and try again.</translation></message>
  <message id="merge.other-file"><translation>"%1" has no merge data. Choose a .txt, .csv or .rtf file.</translation></message>
  <message id="merge.no-drivers"><translation>There are no database drivers on this computer. Install unixODBC and the driver of the database.</translation></message>
  <message id="merge.source-failed"><translation>The database did not answer as expected. %1</translation></message>
  <message id="merge.bad-name"><translation>The database cannot take the name "%1".</translation></message>
  <message id="merge.no-columns"><translation>This table has no columns with text.</translation></message>
  <message id="merge.no-such-book"><translation>"%1" has no contacts that can be read.</translation></message>
  <message id="merge.too-many"><translation>There are more than a million records.</translation></message>
  <message id="merge.no-records"><translation>There is no record yet. Type at least one value.</translation></message>
  <message id="merge.records-lost"><translation>What was typed into the records of the print merge is not saved in a file and will be lost. Close the drawing?</translation></message>
  <message id="merge.records-replaced"><translation>What was typed into the records of the print merge is not saved in a file and will be lost. Set up new ones?</translation></message>
  <message id="merge.without-data"><translation>The drawing has fields for which there is no data: %1. Their names will be printed.</translation></message>
  <message id="merge.placing"><translation>Click where the field is to stand. Escape ends it.</translation></message>
  <message id="merge.none-marked"><translation>No record is marked for printing.</translation></message>
</context>
</TS>
