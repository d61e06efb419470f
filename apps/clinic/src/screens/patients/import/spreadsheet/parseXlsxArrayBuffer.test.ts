/*
 * Reads whole workbooks from the fixtures, from their bytes to the finished contacts, where the
 * tests of `parseXlsxRows` begin with rows that are already read. `read` compares the contacts'
 * data alone. The expected lists also fix the order of the contacts and the form of their values,
 * such as file numbers that keep their zeros. The last tests cover a workbook without patients and
 * one where a further sheet is left out.
 */
import { readFileSync } from 'node:fs';
import { afterEach, expect, it } from 'vitest';
import { buildXlsxTemplate } from './buildXlsxTemplate';
import { parseXlsxArrayBuffer } from './parseXlsxArrayBuffer';
import { readXlsxBatch } from './readXlsxBatch';

const read = async (fixture: string) => {
  const contacts = await parseXlsxArrayBuffer(readFileSync(`${import.meta.dirname}/fixtures/${fixture}.xlsx`));
  return contacts.map(({ data }) => data);
};

const { TZ } = process.env;
afterEach(() => {
  process.env.TZ = TZ;
});

/** Made by LibreOffice: a title over merged cells, numbers without their zeros, formulas, an error, a hidden row. */
it.each(['Asia/Damascus', 'America/New_York'])("reads a clinic's list in %s", async (zone) => {
  // One zone is ahead of UTC and the other behind it, so a date that was read in local time would
  // slip by a day in one of them.
  process.env.TZ = zone;
  // The last contact has a phone number but no name. It is still returned here: sorting out
  // invalid contacts is not the parser's part.
  expect(await read('clinicList')).toEqual([
    {
      firstName: 'سامر',
      lastName: 'الخطيب',
      tel: ['+963933123456', '+963112345678'],
      dateOfBirth: '1990-03-05',
      gender: 'm',
      orgLocalId: '100000000123',
      note: 'آخر زيارة: 2024-05-01 14:30\n\nالمهنة: مهندس',
    },
    {
      firstName: 'ليلى',
      lastName: 'حداد',
      tel: ['+963944765432'],
      dateOfBirth: '1985-12-31',
      gender: 'f',
      orgLocalId: '00007',
    },
    {
      firstName: 'عمر',
      lastName: 'مراد',
      tel: ['+963933123457', '+963944765433'],
      dateOfBirth: '1990-03-05',
      gender: 'm',
      orgLocalId: 'A-12',
      note: 'هاتف أرضي: لا يوجد',
    },
    {
      firstName: 'هبة',
      dateOfBirth: '1985-01-01',
      gender: 'f',
      orgLocalId: '15',
      note: 'الجوال: 0955\n\nالمهنة: معلّمة\nمتقاعدة',
    },
    { tel: ['+963933000111'] },
  ]);
});

it('reads our own export of the patients, after an office program has saved it', async () => {
  expect(await read('exportedPatients')).toEqual([
    {
      firstName: 'سامر',
      lastName: 'الخطيب',
      tel: ['+963933123456', '+963112345678'],
      dateOfBirth: '1990-03-05',
      gender: 'm',
      orgLocalId: '00012',
      note: 'حساسية\nبنسلين\n\nالوسوم: تقويم',
    },
    { firstName: 'ليلى', gender: 'f' },
    {
      firstName: 'عبد',
      lastName: 'الله مراد',
      tel: ['+963944765432'],
      dateOfBirth: '1985-12-31',
      orgLocalId: '963',
    },
  ]);
});

it('says what is missing in an empty template', async () => {
  // `parseXlsxArrayBuffer` gives an empty list for a workbook with nothing below its headers; it
  // is `readXlsxBatch` that makes an error of it.
  await expect(readXlsxBatch(await buildXlsxTemplate())).rejects.toThrow('لم نعثر على أي صفوف صالحة في الملف');
});

it('reports a second sheet with patients, which it leaves out', async () => {
  const read: string[] = [];
  const options = { onOthersLeftOut: (name: string) => read.push(name) };
  await parseXlsxArrayBuffer(readFileSync(`${import.meta.dirname}/fixtures/exportedPatients.xlsx`), options);
  // No later sheet of this workbook has a column of names with rows below, so nothing is reported.
  expect(read).toEqual([]);
  await parseXlsxArrayBuffer(readFileSync(`${import.meta.dirname}/fixtures/clinicList.xlsx`), options);
  // The name is that of the sheet that was read, not of the one left out.
  expect(read).toEqual(['المرضى']);
});
