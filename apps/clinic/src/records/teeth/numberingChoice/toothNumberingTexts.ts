/*
 * Holds the Arabic and short texts for choosing a numbering system; the records are keyed by
 * system, so a new system doesn't compile until it has both its names.
 */
import type { ToothNumberingSystem } from '../toothIds';

export const TOOTH_NUMBERING_COPY = {
  title: 'نظام ترقيم الأسنان',
  description: 'ملاحظة: يؤثّر تغيير هذا الخيار على نظام الترقيم على كل الأجهزة وجميع أعضاء العيادة.',
};

export const TOOTH_NUMBERING_SHORT_LABEL: Readonly<Record<ToothNumberingSystem, string>> = {
  iso_3950: 'FDI (ISO 3950)',
  uns: 'UNS',
  palmer: 'Palmer',
};

export const TOOTH_NUMBERING_ARABIC_NAME: Readonly<Record<ToothNumberingSystem, string>> = {
  iso_3950: 'نظام الاتحاد العالمي لطب الأسنان',
  uns: 'نظام الترقيم العالمي',
  palmer: 'نظام ترقيم بالمر',
};
