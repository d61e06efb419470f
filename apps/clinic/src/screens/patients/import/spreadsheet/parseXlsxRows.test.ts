/*
 * Checks how the rows of a sheet become contacts: which row holds the headers, what a column means
 * by its header and its numbers, and what ends up in the note. Rows are written here as plain
 * arrays, so no workbook is needed. `read` takes them with the headers among them, while `readOne`
 * builds a sheet of one patient from an object of headers and cells. Many cases come in pairs, one
 * just inside a rule and one just outside.
 */
import { describe, expect, it } from 'vitest';
import { parseXlsxRows } from './parseXlsxRows';
import type { SheetRow } from './readWorkbook';

const read = async (...rows: SheetRow[]) => (await parseXlsxRows(rows)).map(({ data }) => data);
/**
 * The object's keys become the row of headers and its values the row below. A test with several
 * patients needs `read`.
 */
const readOne = async (cells: Record<string, SheetRow[number]>) =>
  (await read(Object.keys(cells), Object.values(cells)))[0];

describe('the row of headers', () => {
  const header = ['المريض', 'تاريخ الميلاد'];

  it('is found below titles and the filters of an export', async () => {
    // Both titles hold a word that names a column, "ميلاد" and "جوال", but only one each. The real
    // header names two and wins.
    const rows = [['شامل تواريخ ميلاد غير محددة'], ['جوال العيادة: 0933'], header, ['سامر', '1990']];
    expect(await read(...rows)).toEqual([{ firstName: 'سامر', dateOfBirth: '1990-01-01' }]);
  });

  it('is looked for in the first 20 rows', async () => {
    // With 19 titles the header is row 20, the last one looked at. One more title makes it row 21,
    // and without a header there are no contacts.
    const titles = Array.from({ length: 19 }, () => ['عنوان']);
    expect(await read(...titles, header, ['سامر'])).toHaveLength(1);
    expect(await read(['عنوان'], ...titles, header, ['سامر'])).toEqual([]);
  });

  it('is no patient where it stands on every page', async () => {
    expect(await read(header, ['سامر'], header, ['ليلى'])).toEqual([{ firstName: 'سامر' }, { firstName: 'ليلى' }]);
  });

  // A number up to 2100 under a date of birth is read as a year, so 1990 gives 1990-01-01 and not
  // the day with that number in a spreadsheet's count.
  it('may call things by other names', async () => {
    const cells = {
      الاسم: 'سامر',
      'رقم الإضبارة': 12,
      'Mobile Phone': 933123456,
      'الجنس (ذكر/أنثى)': 'ذكر',
      مواليد: 1990,
    };
    const expected = { orgLocalId: '12', tel: ['+963933123456'], gender: 'm', dateOfBirth: '1990-01-01' };
    expect(await readOne(cells)).toEqual({ firstName: 'سامر', ...expected });
  });
});

// Expected are the first name, the last name and the note. A full name is split at its first
// blank, unless a column of its own gives the last name. Where a full name and a first name
// disagree, the column that comes first decides the first name. "No: 7" stays in the note because
// one number alone is too little to tell what the column counts.
it.each([
  [{ الاسم: 'سامر' }, ['سامر']],
  [{ 'اسم المريض': ' سامر  محمد الخطيب ' }, ['سامر', 'محمد الخطيب']],
  [{ الاسم: 'عبد الله', الكنية: 'الخطيب' }, ['عبد الله', 'الخطيب']],
  [{ الكنية: 'الخطيب', الاسم: 'سامر الخطيب' }, ['سامر', 'الخطيب']],
  [{ 'الإسم الاول': 'عبد الله', Name: 'عبد الله الخطيب' }, ['عبد الله', 'الخطيب']],
  [{ 'Full  Name': 'Omar Murad', first_name: 'Sami' }, ['Omar', 'Murad', 'first_name: Sami']],
  [{ 'First\nName': 'Sami', name: 'Omar Murad' }, ['Sami', 'Omar Murad']],
  [{ 'الاسم الثلاثي *': 'سامر علي مراد' }, ['سامر', 'علي مراد']],
  [{ 'Patient (full name)': 'Omar Murad', No: 7 }, ['Omar', 'Murad', 'No: 7']],
  [{ 'Family name': 'Murad', Phone: 'x' }, [undefined, 'Murad', 'Phone: x']],
])('finds the name in %o', async (cells, expected) => {
  const data = await readOne(cells);
  // Fills a shorter expectation up with undefined, so a note that nobody expected makes the test
  // fail.
  expect([data?.firstName, data?.lastName, data?.note]).toEqual([...expected, undefined, undefined].slice(0, 3));
});

// A slash may part two numbers or stand within one. As soon as some of a cell can't be read as a
// number, as "0955" or "(الأم)", the whole cell is also kept in the note, so nothing is lost. The
// last case is a text of 1000 characters in which no number is found.
it.each([
  ['٠٩٣٣ ١٢٣ ٤٥٦ / ٠٩٤٤٧٦٥٤٣٢', ['+963933123456', '+963944765432']],
  [933123456, ['+963933123456']],
  [9647701234567, ['+9647701234567']],
  ['\u202a+963 933 123 456\u202c', ['+963933123456']],
  ['0933123456 (الأم)', ['+963933123456'], 'جوال: 0933123456 (الأم)'],
  ['0933/123456', ['+963933123456']],
  ['-', undefined],
  ['0933123456 / 0955', ['+963933123456'], 'جوال: 0933123456 / 0955'],
  ['0 1 1 2 2 2 2 2 2 2 '.repeat(50), undefined, `جوال: ${'0 1 1 2 2 2 2 2 2 2 '.repeat(50).trim()}`],
])('reads the phone numbers %o', async (cell, tel, note?: string) => {
  expect(await readOne({ الاسم: 'س', جوال: cell })).toEqual({
    firstName: 'س',
    ...(tel && { tel }),
    ...(note && { note }),
  });
});

it('keeps what has no place, can’t be read or is there twice in the note', async () => {
  // Two columns claim the file number and two the date of birth. "A-7" and the readable date get
  // the places; what is left over goes into the note below its header.
  const header = ['#', 'الاسم', 'الرقم', 'رقم الملف', 'ملاحظات', 'الجنس', 'ميلاد', 'سنة الميلاد', 'زمرة الدم', ''];
  // The day comes first: 5/3/1990 is the fifth of March.
  const row = [1, 'سامر', 7, 'A-7', 'حساسية', 'ولد', '5/3/1990', 'قديم', 'A+', 'بلا عنوان'];
  // The row [2] holds nothing but its running number, so it makes no contact.
  expect(await read(header, row, [2], [3, 'ليلى'])).toEqual([
    {
      firstName: 'سامر',
      orgLocalId: 'A-7',
      dateOfBirth: '1990-03-05',
      note: 'حساسية\n\nالرقم: 7\n\nالجنس: ولد\n\nسنة الميلاد: قديم\n\nزمرة الدم: A+\n\nبلا عنوان',
    },
    { firstName: 'ليلى' },
  ]);
});

describe('running numbers', () => {
  const names = ['سامر', 'ليلى', 'نور', 'هدى', 'رنا'];
  // Puts the numbers in front of the names, one row for each; there are names for five rows.
  const numbered = (header: string, numbers: SheetRow) =>
    read([header, 'الاسم'], ...numbers.map((number, index) => [number, names[index] ?? '']));

  // "٢-" counts as 2, so the first column still counts its rows. In the last one the numbers begin
  // anew, 1, 2, 1, 2: they don't count all rows, but as they repeat they can't be file numbers
  // either, and the column stays one of row numbers.
  it.each<[header: string, numbers: SheetRow]>([
    ['م', [1, '٢-', 3]],
    ['S/N', [1, 2, 3]],
    ['الرقم التسلسلي', [1, 2, 3]],
    ['No.', [1, 2, 3, 4, 5]],
    ['N°', [1, 2, 3, 4, 5]],
    ['ت', [1, 2, 1, 2]],
  ])('of a column "%s" become nobody’s note', async (header, numbers) => {
    expect(await numbered(header, numbers)).toEqual(numbers.map((_, index) => ({ firstName: names[index] })));
  });

  // Two things make file numbers of a column. Either its header speaks of files or cards, and then
  // even 1, 2, 3 are kept, or its numbers don't count the rows, as 12, 13, 17 or 3, 1, 2. In the
  // second case no number may occur twice.
  it.each<[header: string, numbers: SheetRow]>([
    ['الملف', [1, 2, 3]],
    ['رقم البطاقة', [1, 2, 3, 4, 5]],
    ['Card No', [1, 2, 3]],
    ['الرقم التسلسلي', [12, 13, 17]],
    ['#', [12, 13, 17]],
    ['رقم', [12, 13, 17]],
    ['No.', [3, 1, 2]],
    ['رقم البطاقة', [12, 13, 17]],
  ])('are not those of the clinic’s paper files, in a column "%s"', async (header, numbers) => {
    const expected = numbers.map((number, index) => ({ firstName: names[index], orgLocalId: String(number) }));
    expect(await numbered(header, numbers)).toEqual(expected);
  });

  it('are told from those of the paper files also with headers on every page, and a sum below', async () => {
    const header = ['الرقم التسلسلي', 'الاسم'];
    // The repeated header and "المجموع" are left out before the numbers are judged, which leaves
    // 12 and 17: no count of the rows, and each there once.
    expect(await read(header, [12, 'سامر'], header, [17, 'ليلى'], ['المجموع', 2])).toEqual([
      { firstName: 'سامر', orgLocalId: '12' },
      { firstName: 'ليلى', orgLocalId: '17' },
    ]);
  });

  it('are known without a name for their column by counting the rows', async () => {
    // Without any header two rows are enough for a count from 1.
    expect(await numbered('', [1, 2])).toEqual([{ firstName: 'سامر' }, { firstName: 'ليلى' }]);
    // 31, 32 doesn't begin at 1, so the numbers may mean something and are kept.
    expect(await numbered('', [31, 32])).toMatchObject([{ note: '31' }, { note: '32' }]);
    // Under an unknown header a count is believed only from five rows on; here there are two.
    expect(await numbered('الأولاد', [1, 2])).toMatchObject([{ note: 'الأولاد: 1' }, {}]);
    expect(await numbered('عدد', [3, 2])).toMatchObject([{ note: 'عدد: 3' }, {}]);
  });

  it('stand in lists that were numbered in advance, without patients', async () => {
    expect(await read(['م', 'الاسم'], [1, 'سامر'], [2], [3])).toEqual([{ firstName: 'سامر' }]);
  });

  // The header alone would make this a column of row numbers, but its one cell holds no place in a
  // list. The value is kept with its header, and not as a phone number.
  it('are no phone numbers, which “ت” may stand for, too', async () => {
    expect(await readOne({ الاسم: 'سامر', ت: 2223344 })).toEqual({ firstName: 'سامر', note: 'ت: 2223344' });
  });
});

// A sum is known by the first filled cell of its row or by the cell in place of a name, as in the
// third case, where a 7 stands before it. A colon and a number behind the word don't matter.
it.each([
  ['المجموع', '', 120],
  ['', 'الإجمالي:', 120],
  [7, 'المجموع الكلي', ''],
  ['عدد المرضى: ١٢٠', '', ''],
  ['Total', '', 120],
])('takes the sum below a list for no patient: %j, %j, %j', async (...row) => {
  const header = ['رقم', 'الاسم', 'المبلغ'];
  // "مجموعة" only begins like "مجموع", and whole words are compared, so this patient stays.
  expect(await read(header, ['أ', 'مجموعة', 5], row)).toMatchObject([{ firstName: 'مجموعة' }]);
});

// The date is passed over only in our own exports, which are known by their column of row numbers.
// There is none here.
it('keeps in the note when another system has added a patient', async () => {
  expect(await readOne({ الاسم: 'سامر', 'تاريخ الإنشاء': '1/5/2019' })).toMatchObject({
    note: 'تاريخ الإنشاء: 1/5/2019',
  });
});

it('reads several addresses', async () => {
  // A semicolon parts two e-mail addresses, but a line break within a postal address belongs to
  // it. A second column of addresses adds to the first.
  const cells = { الاسم: 'سامر', البريد: 'a@example.com; b@example.com', العنوان: 'دمشق\nالمزة', Address: 'حمص' };
  expect(await readOne(cells)).toEqual({
    firstName: 'سامر',
    email: ['a@example.com', 'b@example.com'],
    adr: ['دمشق\nالمزة', 'حمص'],
  });
});
