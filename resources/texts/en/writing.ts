<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Going through texts to correct their spelling -->
  <message id="spelling.title"><translation>Check spelling</translation></message>
  <message id="spelling.not-in-dictionary"><translation>Not in dictionary:</translation></message>
  <message id="spelling.replace-with"><translation>Replace &amp;with:</translation></message>
  <message id="spelling.suggestions"><translation>&amp;Suggestions:</translation></message>
  <message id="spelling.scope"><translation>&amp;Check:</translation></message>
  <message id="spelling.replace"><translation>&amp;Replace</translation></message>
  <message id="spelling.replace-all"><translation>Replace a&amp;ll</translation></message>
  <message id="spelling.ignore"><translation>&amp;Ignore</translation></message>
  <message id="spelling.ignore-all"><translation>I&amp;gnore all</translation></message>
  <message id="spelling.add"><translation>&amp;Add to dictionary</translation></message>
  <message id="spelling.options"><translation>&amp;Options…</translation></message>
  <message id="spelling.close"><translation>Close</translation></message>
  <message id="spelling.scope.word"><translation>Word</translation></message>
  <message id="spelling.scope.sentence"><translation>Sentence</translation></message>
  <message id="spelling.scope.paragraph"><translation>Paragraph</translation></message>
  <message id="spelling.scope.selected"><translation>Selected text</translation></message>
  <message id="spelling.scope.text"><translation>Whole text</translation></message>
  <message id="spelling.scope.texts"><translation>Selected text objects</translation></message>
  <message id="spelling.scope.drawing"><translation>Drawing</translation></message>
  <message id="spelling.done"><translation>The spelling check is complete.</translation></message>
  <message id="spelling.no-dictionary"><translation>No dictionary is installed for this language, so its words are not checked: %1</translation></message>
  <message id="spelling.undo-all"><translation>Correct spelling</translation></message>
</context>
<context>
  <name/><!-- Words that say nearly the same -->
  <message id="thesaurus.title"><translation>Thesaurus</translation></message>
  <message id="thesaurus.word"><translation>&amp;Word:</translation></message>
  <message id="thesaurus.look-up"><translation>&amp;Look up</translation></message>
  <message id="thesaurus.meanings"><translation>&amp;Meanings:</translation></message>
  <message id="thesaurus.words"><translation>&amp;Synonyms:</translation></message>
  <message id="thesaurus.missing"><translation>No thesaurus is installed for this language: %1</translation></message>
</context>
<context>
  <name/><!-- Searching all texts of a drawing -->
  <message id="find-text.title"><translation>Find text</translation></message>
  <message id="find-text.title-replace"><translation>Replace text</translation></message>
  <message id="find-text.wanted"><translation>&amp;Find:</translation></message>
  <message id="find-text.words"><translation>Replace &amp;with:</translation></message>
  <message id="find-text.match-case"><translation>Match &amp;case</translation></message>
  <message id="find-text.next"><translation>Find &amp;next</translation></message>
  <message id="find-text.not-found"><translation>“%1” was not found.</translation></message>
  <message id="find-text.no-more"><translation>There are no more matches. The next search starts at the beginning.</translation></message>
  <message id="find-text.one-replaced"><translation>One match was replaced.</translation></message>
  <message id="find-text.replaced"><translation>%1 matches were replaced.</translation></message>
  <message id="find-text.locked"><translation>Locked texts have it too, and stay as they were.</translation></message>
  <message id="find-text.step"><translation>Replace text</translation></message>
</context>
<context>
  <name/><!-- The page of the options -->
  <message id="spelling-options.page"><translation>Spelling</translation></message>
  <message id="spelling-options.while-typing"><translation>Check &amp;spelling while typing</translation></message>
  <message id="spelling-options.in-all-texts"><translation>Mark &amp;errors in all texts, not only in the one being edited</translation></message>
  <message id="spelling-options.words"><translation>&amp;Your own words:</translation></message>
  <message id="spelling-options.word"><translation>New word</translation></message>
  <message id="spelling-options.add"><translation>&amp;Add</translation></message>
  <message id="spelling-options.remove"><translation>&amp;Remove</translation></message>
</context>
<context>
  <name/><!-- The language that a text is written in -->
  <message id="text-language.title"><translation>Text language</translation></message>
  <message id="text-language.languages"><translation>&amp;Language of the selected text:</translation></message>
  <message id="text-language.remark"><translation>A tick marks the languages whose spelling can be checked.</translation></message>
</context>
<context>
  <name/><!-- All texts in a file, for translators and others, and back -->
  <message id="merge.save-first"><translation>The drawing is saved before its texts are exported.</translation></message>
  <message id="merge.read-saved"><translation>Edited text can only be imported into a drawing without unsaved changes. Save the drawing first.</translation></message>
  <message id="merge.damaged"><translation>The text file is damaged. No text was changed.</translation></message>
  <message id="merge.other"><translation>The text file belongs to another drawing: “%1”. No text was changed.</translation></message>
  <message id="merge.differs"><translation>The drawing has %1 texts, but the file fits a drawing with %2. Export the texts again. No text was changed.</translation></message>
  <message id="merge.missing"><translation>The drawing no longer has %1 of the texts in the file. All others were imported.</translation></message>
  <message id="merge.step"><translation>Import edited text</translation></message>
  <message id="merge.written"><translation>All texts were exported.</translation></message>
  <message id="merge.read"><translation>%1 texts were changed.</translation></message>
</context>
<context>
  <name/><!-- What is corrected while one types -->
  <message id="auto-correct.page"><translation>AutoCorrect</translation></message>
  <message id="auto-correct.sentences"><translation>Capitalise the &amp;first letter of sentences</translation></message>
  <message id="auto-correct.two-capitals"><translation>Correct t&amp;wo initial capitals</translation></message>
  <message id="auto-correct.quotes"><translation>Use typographic &amp;quotes</translation></message>
  <message id="auto-correct.replaces"><translation>&amp;Replace text while typing</translation></message>
  <message id="auto-correct.from"><translation>R&amp;eplace:</translation></message>
  <message id="auto-correct.to"><translation>Wi&amp;th:</translation></message>
  <message id="auto-correct.list"><translation>Replacements</translation></message>
</context>
<context>
  <name/><!-- Text that was read with the wrong encoding -->
  <message id="encoding.title"><translation>Text encoding</translation></message>
  <message id="encoding.taken"><translation>&amp;Opened as:</translation></message>
  <message id="encoding.written"><translation>&amp;Correct encoding:</translation></message>
  <message id="encoding.preview"><translation>&amp;Preview:</translation></message>
  <message id="encoding.unicode"><translation>Unicode (UTF-8)</translation></message>
</context>
<context>
  <name/><!-- Text for web pages -->
  <message id="web-text.step"><translation>Web-compatible text</translation></message>
  <message id="web-text.layer"><translation>Web text</translation></message>
</context>
<context>
  <name/><!-- Where lines of Asian text may break -->
  <message id="line-breaks.page"><translation>Asian line breaks</translation></message>
  <message id="line-breaks.language"><translation>&amp;Language:</translation></message>
  <message id="line-breaks.not-at-start"><translation>Not at the &amp;start of a line:</translation></message>
  <message id="line-breaks.not-at-end"><translation>Not at the &amp;end of a line:</translation></message>
  <message id="line-breaks.hanging"><translation>May &amp;hang over the edge:</translation></message>
  <message id="line-breaks.selected"><translation>For the selected texts</translation></message>
  <message id="line-breaks.all"><translation>For all texts of this drawing, and new ones</translation></message>
  <message id="line-breaks.step"><translation>Asian line breaks</translation></message>
</context>
</TS>
