import { createWorkbook } from '#/library/export/createWorkbook';

const HEADERS = [
  'المريض',
  'رقم الملف',
  'رقم الهاتف',
  'البريد الإلكتروني',
  'العنوان',
  'تاريخ الميلاد',
  'الجنس',
  'ملاحظات',
];
const MIN_WIDTH = 18;

/** An empty workbook with the columns that an import knows. */
export const buildXlsxTemplate = (): Promise<Uint8Array> => {
  const columns = HEADERS.map((header) => ({ header, width: Math.max(MIN_WIDTH, header.length * 2) }));
  return createWorkbook({ sheetName: 'المرضى', columns }).finish();
};
