import type { LocaleFormatters } from '#/library/locale/createLocaleFormatters';
import type { ContactImportKind } from './ImportedContact';

const SOURCES: Record<ContactImportKind, string> = {
  vcf: 'من ملف جهات اتصال',
  csv: 'من ملف CSV',
  xlsx: 'من ملف Excel',
  device: 'من جهات اتصال الهاتف',
};

/** The label of imported patients, one for each kind of source and day: "استيراد من ملف Excel ٢٥/١٢/٢٠٢٦". */
export const buildImportLabel = (kind: ContactImportKind, locale: Pick<LocaleFormatters, 'numericDateFormatter'>) =>
  `استيراد ${SOURCES[kind]} ${locale.numericDateFormatter.format(new Date())}`;
