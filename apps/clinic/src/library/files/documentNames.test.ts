/*
 * Pins how document names are split, shown, joined and judged. A rename runs through two of these
 * steps: the extension is split off the old name and put behind the new, trimmed stem, in its old
 * case.
 */
import { expect, it } from 'vitest';
import { documentDisplayName, joinDocumentName, splitDocumentName, validateDocumentStem } from './documentNames';

it.each([
  ['scan.PDF', 'scan', '.PDF'],
  ['  صورة الفك.jpeg ', 'صورة الفك', '.jpeg'],
  ['notes.final', 'notes.final', ''],
  ['notes.final.docx', 'notes.final', '.docx'],
  ['.pdf', '.pdf', ''],
  ['صورة', 'صورة', ''],
  [null, '', ''],
])('splits %s into its stem and its extension', (name, stem, extension) => {
  expect(splitDocumentName(name)).toEqual({ stem, extension });
});

it('shows a name without its extension, and says where there is none', () => {
  expect(['scan.PDF', '   ', undefined].map(documentDisplayName)).toEqual(['scan', 'بدون عنوان', 'بدون عنوان']);
});

it('keeps the extension of a renamed document', () => {
  expect(joinDocumentName(' الفك السفلي ', splitDocumentName('IMG_1.JPG').extension)).toBe('الفك السفلي.JPG');
});

// The limit counts the extension with its dot: 195 letters and the five characters of ".jpeg" make
// exactly 200 and pass, 196 make 201 and fail. The tab stands for control characters, which are
// refused though the message doesn't list them.
it.each<[string, string, string | null]>([
  ['أشعة 12', '.jpg', null],
  ['ا'.repeat(195), '.jpeg', null],
  ['ا'.repeat(196), '.jpeg', 'الاسم طويل جدًا (200 حرفًا كحدٍّ أقصى)'],
  ['  ', '.jpg', 'لا يمكن ترك الاسم فارغًا'],
  ['a\tb', '', 'لا يمكن أن يحتوي الاسم على أيٍّ من هذه الرموز: \\ / : * ? " < > |'],
  ['قبل/بعد', '', 'لا يمكن أن يحتوي الاسم على أيٍّ من هذه الرموز: \\ / : * ? " < > |'],
  ['...', '.jpg', 'اسم غير صالح'],
])('judges the typed name %s with %s', (stem, extension, fault) => {
  expect(validateDocumentStem(stem, extension)).toBe(fault);
});
