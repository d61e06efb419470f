/*
 * Splits the parsed contacts of a workbook into those with a first name and those without, and
 * throws a message for the user when none can be imported.
 */
import { UserFacingError } from '#/utils/UserFacingError';
import type { ContactBatch } from '../ImportedContact';
import { parseXlsxArrayBuffer } from './parseXlsxArrayBuffer';

/** The contacts of a workbook, apart from those without a first name. */
export const readXlsxBatch = async (...file: Parameters<typeof parseXlsxArrayBuffer>): Promise<ContactBatch> => {
  const all = await parseXlsxArrayBuffer(...file);
  // Must come before the filter: an empty list would otherwise be reported as a missing name
  // column.
  if (all.length === 0)
    throw new UserFacingError('لم نعثر على أي صفوف صالحة في الملف. تأكّد من استخدام قالب الاستيراد.');
  const contacts = all.filter(({ data }) => data.firstName);
  if (contacts.length === 0)
    throw new UserFacingError('تعذّر استيراد أي صف لأن جميع الصفوف تفتقد عمود الاسم. عمود الاسم مطلوب.');
  return { contacts, invalidContacts: all.filter(({ data }) => !data.firstName) };
};
