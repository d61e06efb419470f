/*
 * Renders small payloads as CSV, workbook and HTML and checks the text that comes out; a workbook
 * is unzipped first and its XML parts are read. Most tests build their payload directly with
 * `payloadOf`, while those on file names and on many rows go through `buildExportPayload`. The
 * last group also checks that a renderer reports progress and stops when its signal is aborted.
 */
import { strFromU8, unzipSync } from 'fflate';
import { beforeAll, describe, expect, it } from 'vitest';
import { buildExportPayload } from './buildExportPayload';
import type { CellValue, ColumnType, ExportPayload } from './ExportConfig';
import { renderCsv } from './renderCsv';
import { renderHtml } from './renderHtml';
import { renderXlsx } from './renderXlsx';

// Dates are shown in local time, so the expected values hold only in a fixed zone.
beforeAll(() => {
  process.env.TZ = 'Asia/Damascus';
});

/**
 * Arabic as in Syria, but with Latin digits.
 */
const LOCALE = 'ar-SY-u-nu-latn';

/**
 * Gives cells a currency as the real payload would: USD for each amount, and for a currency name
 * the value itself. Other cells get none. `more` overrides any default.
 */
const payloadOf = (
  columns: readonly (readonly [header: string, type: ColumnType])[],
  rows: readonly (readonly CellValue[])[],
  more: Partial<ExportPayload> = {},
): ExportPayload => ({
  title: 'الدفعات',
  filename: 'payments',
  columns: columns.map(([header, type]) => ({ header, type })),
  rows: rows.map((cells) =>
    cells.map((raw, index) => ({
      raw,
      ...(/^currency/.test(columns[index]?.[1] ?? '') && {
        currency: columns[index]?.[1] === 'currency' ? 'USD' : String(raw),
      }),
    })),
  ),
  filterSummary: [],
  organizationName: 'عيادة الياسمين',
  exportDate: 'اليوم',
  ...more,
});

/**
 * Cuts off the lines about the list, the empty line and the heading 'x', so that only the one cell
 * remains.
 */
const cellOf = async (raw: CellValue, type: ColumnType = 'text') =>
  (await renderCsv(payloadOf([['x', type]], [[raw]]), LOCALE)).split('\n\nx\r\n')[1];

describe('a CSV file', () => {
  // Three rules meet here. Quotes, commas, line breaks and outer spaces put a cell in quotation
  // marks. A text that a spreadsheet would run as a formula gets an apostrophe in front, even
  // after leading blanks. Phone numbers and plain negative numbers begin with the same signs but
  // stay as they are.
  it.each<[CellValue, string]>([
    ['قال "نعم"، ثم, ذهب', '"قال ""نعم""، ثم, ذهب"'],
    ['سطر\nآخر', '"سطر\nآخر"'],
    ['فراغ ', '"فراغ "'],
    [null, ''],
    [-12.5, '-12.5'],
    [new Date('2026-03-01T22:30:00Z'), '2026-03-01T22:30:00.000Z'],
    ['+963944123456, +963933123456', '"+963944123456, +963933123456"'],
    ['=HYPERLINK("http://x")', '"\'=HYPERLINK(""http://x"")"'],
    ['  =1+1', "'  =1+1"],
    ['\t@SUM(A1)', "'\t@SUM(A1)"],
    ['+1+2', "'+1+2"],
    ["-2+3+cmd|' /C calc'!A0", "'-2+3+cmd|' /C calc'!A0"],
  ])('escapes %o, so that it stays in its cell', async (raw, expected) => {
    expect(await cellOf(raw)).toBe(expected);
  });

  it('gives amounts to the cent, also those that were converted', async () => {
    expect(await cellOf(12.7600804635662, 'currency')).toBe('12.76');
  });

  it('opens as Arabic in Excel, says what it holds and ends without an empty line', async () => {
    const columns = [
      ['#', 'integer'],
      ['العملة', 'currencyName'],
    ] as const;
    // The byte order mark in front lets Excel recognise UTF-8.
    const about = '\ufeff# الدفعات\n# عيادة الياسمين · اليوم\n';
    expect(await renderCsv(payloadOf(columns, [[1, 'USD']]), LOCALE)).toBe(`${about}\n#,العملة\r\n1,دولار أمريكي`);
    // The line break inside the filter becomes a space; otherwise '=1' would begin a line of its
    // own. The comma then makes the whole line quoted.
    const filtered = payloadOf(columns, [], { filterSummary: ['الوسوم: أ\n=1,=2', 'الأرشيف'] });
    expect(await renderCsv(filtered, LOCALE)).toBe(`${about}"# الوسوم: أ =1,=2"\n# الأرشيف\n\n#,العملة`);
  });
});

describe('a workbook', () => {
  // Returns a reader for the parts of the unzipped workbook, by their path in the archive.
  const filesOf = async (payload: ExportPayload) => {
    const files = unzipSync(await renderXlsx(payload, LOCALE));
    return (name: string) => strFromU8(files[name] as Uint8Array);
  };

  it('opens from right to left, with dates and amounts as the clinic sees them', async () => {
    const file = await filesOf(
      payloadOf(
        [
          ['الاسم', 'text'],
          ['ولد', 'date'],
          ['دفع', 'datetime'],
          ['يوم الدفع', 'date'],
          ['المبلغ', 'currency'],
          ['نسبة الأرباح', 'share'],
          ['نسبة النفقات', 'share'],
          ['رقم', 'integer'],
        ],
        [['=1+1 <b>\0', '1990-05-01', '2026-03-01T22:30:00Z', '2026-03-01T22:30:00Z', 12.5, 0.07, 0.125, null]],
        { title: 'الأعمال المخبرية - مخبر النور/حلب', filterSummary: ['الأرشيف'] },
      ),
    );
    const sheet = file('xl/worksheets/sheet1.xml');
    // Title, clinic and one filter fill rows 1 to 3, row 4 is empty and the headings take row 5,
    // so the data stands in row 6. A6 holds a text and is left out by the pattern; I6 is null and
    // has no cell.
    expect(sheet).toContain('rightToLeft="1"');
    // 1 May 1990; 2 March 2026, 01:30 in Damascus; that day.
    expect([...sheet.matchAll(/<c r="([B-I]6)"[^>]*><v>([^<]*)/g)].map(([, place, value]) => [place, value])).toEqual([
      ['B6', '32994'],
      ['C6', String(46083 + 1.5 / 24)],
      ['D6', '46083'],
      ['E6', '12.5'],
      ['F6', '0.07'],
      ['G6', '0.125'],
    ]);
    // 0.07 is a whole percentage and 0.125 is not, so the two shares need different formats.
    expect(file('xl/styles.xml').match(/"[0.]+%"/g)).toEqual(['"0%"', '"0.00%"']);
    expect(sheet).toMatch(/<c r="A6" [^>]*t="s">/);
    // The NUL character is gone, as XML cannot hold it. No apostrophe is added here, because a
    // cell stored as text is not run as a formula.
    expect(file('xl/sharedStrings.xml')).toContain('>=1+1 &lt;b&gt;<');
    // The slash is not allowed in a sheet name and becomes a space, and the name is cut to the 31
    // characters that Excel permits.
    expect(file('xl/workbook.xml')).toContain('name="الأعمال المخبرية - مخبر النور ح"');
    // The table's headings stay in sight, and stand on each printed page.
    expect(sheet).toContain('<pane ySplit="5" topLeftCell="A6"');
    expect(file('xl/workbook.xml')).toContain('!$5:$5<');
  });
});

it('escapes HTML in what people wrote', async () => {
  const html = await renderHtml(
    payloadOf([['<i>', 'text']], [['<img src=x onerror=alert(1)>']], {
      title: '</title><script>',
      filterSummary: ['<script>'],
      organizationName: '"><script>',
    }),
    LOCALE,
  );
  // The same characters are put in the heading, cell, title, filter and clinic name, since each
  // reaches the page by its own way.
  expect(html).not.toMatch(/<script|<img src=x|<i>/);
  expect(html).toContain('&lt;img src=x');
});

it('never cuts a phone number or a date in two at the end of a printed line', async () => {
  const text = '+963944123456, +963112363000 منذ 2026-05-11';
  const html = await renderHtml(payloadOf([['رقم الهاتف', 'text']], [[text]]), LOCALE);
  expect(html).toMatch(/\.number \{ white-space: nowrap/);
  // Two phone numbers and one date make three spans.
  expect(html.match(/<span class="number">[-+\d]+<\/span>/g)).toHaveLength(3);
});

it('prints no column that is empty in all rows, unless there are none', async () => {
  const columns = [
    ['الاسم', 'text'],
    ['ملاحظات', 'text'],
    ['نسبة الأرباح', 'share'],
  ] as const;
  // Reads headings and cells in one list, without the left-to-right marks that the page puts
  // around some texts.
  const cellsOf = async (...rows: CellValue[][]) =>
    [...(await renderHtml(payloadOf(columns, rows), LOCALE)).matchAll(/<t[hd] [^>]*>([^<]*)/g)].map(([, text]) =>
      text?.replaceAll('\u200e', ''),
    );
  const printed = ['الاسم', 'نسبة الأرباح', 'سامر', '0%', 'ليلى', '50%'];
  // The notes are null in one row and a blank in the other, so their column goes. A share of 0 is
  // a value and is printed.
  expect(await cellsOf(['سامر', null, 0], ['ليلى', ' ', 0.5])).toEqual(printed);
  expect(await cellsOf()).toEqual(['الاسم', 'ملاحظات', 'نسبة الأرباح']);
});

// Spaces and dots turn into hyphens first, then the slash does too, which gives three in a row;
// quotation marks and the direction mark vanish. The title keeps the name as written. An empty
// name counts as none.
it.each([
  ['ليان الأحمد', 'معاملات المريض - ليان الأحمد', 'patient-transactions-ليان-الأحمد'],
  ['د. سامر / حلب\u202e\n"1"', 'معاملات المريض - د. سامر / حلب\u202e\n"1"', 'patient-transactions-د-سامر---حلب-1'],
  ['', 'معاملات المريض', 'patient-transactions'],
])('adds to the title and the file name whose rows they are: %j', async (whose, title, filename) => {
  const config = { title: 'معاملات المريض', filename: 'patient-transactions', columns: {}, filterDescribers: {} };
  // No database is needed, as there is no filter to describe.
  const clinic = { db: null as never, organizationId: 'a', organizationName: '', locale: LOCALE };
  expect(await buildExportPayload({ config, whose, rows: [], filters: {}, ...clinic })).toMatchObject({
    title,
    filename,
  });
});

describe('30,000 rows', () => {
  const rows = Array.from({ length: 30_000 }, (_, index) => ({ name: `مريض ${index}`, phone: '+963944123456' }));
  const build = (steps: Parameters<typeof buildExportPayload>[1]) =>
    buildExportPayload(
      {
        config: {
          title: 'المرضى',
          filename: 'patients',
          columns: {
            name: { header: 'المريض', accessor: (row: (typeof rows)[number]) => row.name, width: 20 },
            phone: { header: 'الهاتف', accessor: ({ phone }) => phone },
          },
          filterDescribers: { archived: () => 'الأرشيف', labels: () => 'الوسوم', today: () => null },
        },
        rows,
        filters: { archived: true, labels: [], today: true },
        db: null as never,
        organizationId: 'a',
        organizationName: 'عيادة',
        locale: LOCALE,
      },
      steps,
    );

  it.each([renderCsv, renderXlsx])('are written in steps that can be followed and given up (%o)', async (render) => {
    const payload = await build({});
    // The first cell of a row is its number, counted from 1.
    expect(payload.rows.at(-1)?.[0]).toEqual({ raw: 30_000 });
    expect(payload.filterSummary).toEqual(['الأرشيف']);
    const ended = new AbortController();
    const shares: number[] = [];
    const writing = render(payload, LOCALE, {
      signal: ended.signal,
      // Aborts during the second report. Exactly two shares at the end, the second below 1, prove
      // that the work stopped midway and did not run on to its end.
      onProgress: (share) => {
        shares.push(share);
        if (shares.length === 2) ended.abort();
      },
    });
    await expect(writing).rejects.toMatchObject({ name: 'AbortError' });
    expect(shares).toHaveLength(2);
    expect(shares[1]).toBeLessThan(1);
  });
});
