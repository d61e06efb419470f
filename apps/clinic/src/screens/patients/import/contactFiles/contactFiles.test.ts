/*
 * Runs contact files and small cards built in place through the three parsers and compares the
 * data that comes back. Fixtures stand for whole files, while a card made of a few lines isolates
 * one rule at a time. Contacts get an id while they are read, so the tests compare their data
 * alone or match only chosen fields. Damaged and oversized inputs check which problems are passed
 * over and which reject the whole file.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import type { ContactBatch } from '../ImportedContact';
import { parseCsvStringContent } from './parseCsvStringContent';
import { parseVCardString } from './parseVCardString';
import { parseVcfStringContent } from './parseVcfStringContent';

/**
 * Resolved from this module's own folder, so the tests don't depend on the directory they are
 * started from.
 */
const fixture = (name: string) => readFileSync(join(import.meta.dirname, 'fixtures', name), 'utf8');
/**
 * The empty last element ends the card with a line break, so cards can be joined with nothing
 * between them.
 */
const card = (...lines: string[]) => ['BEGIN:VCARD', 'VERSION:3.0', ...lines, 'END:VCARD', ''].join('\r\n');
const dataOf = ({ contacts }: ContactBatch) => contacts.map(({ data }) => data);
/**
 * Drops the invalid contacts: a card that lands there shows up as a missing entry.
 */
const readCards = async (...cards: string[]) => dataOf(await parseVcfStringContent(cards.join('')));

test.each([
  [
    'android.vcf',
    {
      firstName: 'سمير عبد الكريم الحلبي',
      tel: ['0944 100 201', '011 222 3344'],
      email: ['samir@example.com'],
      adr: ['شارع بغداد'],
      note: 'ضغط; سكري; حساسية بنسلين; قصور كلوي\nيتصل بعد العصر\n\nالعنوان: دمشق، سوريا',
      dateOfBirth: '1968-04-12',
    },
  ],
  [
    'iphone.vcf',
    {
      firstName: 'ليلى النجار',
      tel: ['٠٩٣٣ ١٠٠ ٢٠٢', '+963 11 333 4455'],
      email: [],
      adr: ['شارع النيل\nبناء ٥'],
      note: [
        'حامل; الشهر السادس, تفضّل الصباح',
        'أخت د. رنا، وتحضر معها دائمًا ملفها القديم وصور الأشعة',
        '',
        'العنوان: حلب، سوريا',
        'تاريخ الميلاد: 07-19',
        'جهة العمل: مدرسة الأمل',
      ].join('\n'),
    },
  ],
  [
    'version4.vcf',
    {
      firstName: 'باسل قدور',
      tel: ['+963-955-100-203', '+963-21-555-6677'],
      email: [],
      adr: [],
      note: 'يخاف الإبر; تكلّم معه\nابنه مريض عندنا\n\nالجنس: ذكر',
      dateOfBirth: '1985-03-05',
    },
  ],
])('reads a contacts file: %s', async (name, expected) => {
  // Only the first contact of a file is compared. toEqual ignores undefined properties, so a
  // missing lastName or dateOfBirth needs no mention above.
  expect(dataOf(await parseVcfStringContent(fixture(name)))[0]).toEqual(expected);
});

// The second card has no END line and an unclosed quote in its TEL line. Without a colon that line
// is no property, and since it doesn't follow a note it is dropped. رامي keeps his name and stays
// usable, because a vCard needs a name or a number, not both.
test('a card with neither name nor number is set apart, and a broken one spoils no other', async () => {
  const { contacts, invalidContacts } = await parseVcfStringContent(
    [
      card('FN:هند', 'TEL:0944100201'),
      'BEGIN:VCARD\r\nFN:رامي\r\nTEL;TYPE="CELL\r\n=?=',
      card('TEL:0944100202'),
      card('EMAIL:lab@example.com'),
      card('FN:سعاد', 'TEL:0944100203'),
    ].join(''),
  );
  // The third card has no name, so its number stands for it here.
  expect(contacts.map(({ data }) => data.firstName ?? data.tel?.[0])).toEqual(['هند', 'رامي', '0944100202', 'سعاد']);
  expect(invalidContacts.map(({ data }) => data.email)).toEqual([['lab@example.com']]);
  // Text without BEGIN:VCARD gives no cards at all, which is an empty batch and not an error.
  expect(await parseVcfStringContent('First Name,Phone 1 - Value')).toEqual({ contacts: [], invalidContacts: [] });
});

// Each row is one reading rule. "--0412" loses its dashes and becomes "04-12", which is no whole
// date and so goes to the note. "وضغط: مرتفع" has a colon but no Latin property name before it, so
// it continues the note until REV begins. In "C:\\new" the two backslashes are consumed as a pair,
// so the n after them is not taken for a line break.
test.each([
  ['a second formatted name is the last name', ['FN:هند', 'FN:العلي'], { firstName: 'هند', lastName: 'العلي' }],
  ['a name in parts alone', ['N:العلي;هند;;;'], { firstName: 'هند', lastName: 'العلي' }],
  ['letters of an older system', ['FN;QUOTED-PRINTABLE:=E5=E4=CF'], { firstName: 'هند' }],
  ['a colon in a parameter', ['FN:هند', 'ADR;LABEL="بناء: ٥":;;شارع النيل;;;;'], { adr: ['شارع النيل'] }],
  ['the same address twice', ['FN:هند', 'ADR:;;النيل;;;;', 'item1.ADR:;;النيل;;;;'], { adr: ['النيل'] }],
  ['a birthday without its year', ['FN:هند', 'BDAY:--0412'], { note: 'تاريخ الميلاد: 04-12' }],
  ['several notes', ['FN:هند', 'NOTE:سكري', 'NOTE:ضغط'], { note: 'سكري\n\nضغط' }],
  ['a line break that nobody escaped', ['FN:هند', 'NOTE:سكري', 'وضغط: مرتفع', 'REV:1'], { note: 'سكري\nوضغط: مرتفع' }],
  ['a backslash that is one', ['FN:هند', String.raw`NOTE:C:\\new`], { note: String.raw`C:\new` }],
])('%s', async (_, lines, expected) => {
  // The added number ends a preceding note, and objectContaining leaves it out of the comparison.
  expect(await readCards(card(...lines, 'TEL:0944100201'))).toEqual([expect.objectContaining(expected)]);
});

test('a shared contact has the parts of its name, and its first card counts', () => {
  // The same fixture as above gives another name here: the parts of N come first, while the file
  // import prefers the whole FN.
  expect(parseVCardString(fixture('android.vcf'))).toMatchObject({
    firstName: 'سمير عبد الكريم',
    lastName: 'الحلبي',
    phoneNumbers: ['0944 100 201', '011 222 3344'],
    emails: ['samir@example.com'],
    addresses: ['شارع بغداد'],
    note: expect.stringContaining('قصور كلوي\nيتصل'),
  });
  // A family name alone moves up to the first name; FN is used only when N yields nothing, as in
  // the next case.
  expect(parseVCardString(card('N:العلي;;;;', 'FN:السيدة العلي'))).toMatchObject({ firstName: 'العلي' });
  expect(parseVCardString(card('N:;;;;', 'FN:السيدة العلي'))).toMatchObject({ firstName: 'السيدة العلي' });
  expect(parseVCardString('مرحبًا')).toBeNull();
});

test('a shared card may come as one line, or with a note of two', () => {
  // String.raw writes the backslashes out, so the text holds no real line break and the parser has
  // to restore them.
  const oneLine = card('FN:هند', 'NOTE:سكري').replaceAll('\r\n', String.raw`\r\n`);
  expect(parseVCardString(oneLine)).toMatchObject({ firstName: 'هند', note: 'سكري' });
  // This card has real line breaks, so the escaped one stays inside the note until its value is
  // decoded.
  expect(parseVCardString(card('FN:هند', String.raw`NOTE:سكري\nضغط`))).toMatchObject({ note: 'سكري\nضغط' });
});

test('reads a CSV file of Google Contacts', async () => {
  const { contacts, invalidContacts } = await parseCsvStringContent(fixture('google.csv'));
  expect(contacts.map(({ data }) => data)).toEqual([
    {
      firstName: 'هالة',
      lastName: 'صباغ',
      tel: ['0988 100 204', '0988 100 205', '031 444 5555'],
      email: ['hala@example.com'],
      adr: ['شارع الدبلان\nحمص\nسوريا'],
      note: 'مميّع دم; "وارفارين"\nتحضر مع ابنها\n\nزمرة الدم: O+\n\nيُعرف باسم: أم يزن',
      dateOfBirth: '1979-11-02',
    },
  ]);
  // A table is stricter than a vCard: this row has a first name, but without a number it is set
  // apart.
  expect(invalidContacts.map(({ data }) => data.firstName)).toEqual(['مخبر الشام']);
});

test('reads a long table in chunks without losing a row, and refuses a damaged one', async () => {
  // The rows make up more than 100,000 characters, several chunks of 32,768, and each has a line
  // break inside quotes that a chunk may end near.
  const rows = Array.from({ length: 3000 }, (_, index) => `مريض ${index},0944${index + 100_000},"سطر\nوآخر ${index}"`);
  const { contacts } = await parseCsvStringContent(['First Name,Phone 1 - Value,Note', ...rows].join('\r\n'));
  expect(contacts).toHaveLength(3000);
  expect(contacts.every(({ data }, index) => data.note === `سطر\nوآخر ${index}`)).toBe(true);
  // The open quote would swallow رامي's row into one cell, so the whole table is rejected.
  await expect(parseCsvStringContent('First Name,Phone 1 - Value\nهند,"0944\nرامي,0933')).rejects.toThrow();
  // Without the column "Phone 1 - Value" the rows are ignored, not listed as invalid.
  expect(await parseCsvStringContent('First Name,Mobile\nهند,0944')).toEqual({ contacts: [], invalidContacts: [] });
});

test.each([
  ['a card without end', `BEGIN:VCARD\nFN:هند\nNOTE:${'ا'.repeat(300_000)}`],
  ['a line without a colon', `BEGIN:VCARD\nNOTE:سكري\nNOTE;${'"a'.repeat(3_000_000)}`],
  ['cards without number', 'BEGIN:VCARD\n'.repeat(300_000)],
])('refuses %s', async (_, text) => {
  // The first two end up as notes above 200,000 characters: the line without a colon is searched
  // only in its first 2000 characters, then added to the note before it. The third exceeds the
  // number of contacts before any card is read. The pattern fits both messages, but not an
  // unrelated error.
  await expect(parseVcfStringContent(text)).rejects.toThrow(/too/i);
});
