import { printing } from '#/device/printing';
import { saveFile } from '#/device/saveFile';
import type { Steps } from '#/utils/inSteps';
import type { ExportPayload } from './ExportConfig';
import { XLSX_MIME_TYPE } from './XLSX_MIME_TYPE';

export const EXPORT_FORMATS = ['print', 'pdf', 'xlsx', 'csv'] as const;
export type ExportFormat = (typeof EXPORT_FORMATS)[number];

type Write = (payload: ExportPayload, locale: string, steps?: Steps) => Promise<boolean>;

/** Opens the print dialog with the list. */
export const printDocument: Write = async (payload, locale, steps) => {
  const { renderHtml } = await import('./renderHtml');
  const html = await renderHtml(payload, locale, steps);
  steps?.onProgress?.(1);
  await printing.print(html);
  return false;
};

/** Saves the list as a PDF file; in a browser its print dialog does that. */
export const renderPdf: Write = async (payload, locale, steps) => {
  if (printing.toPdf === 'unsupported') return printDocument(payload, locale, steps);
  const { renderHtml } = await import('./renderHtml');
  const pdf = await printing.toPdf(await renderHtml(payload, locale, steps));
  steps?.onProgress?.(1);
  return saveFile(pdf, `${payload.filename}.pdf`, 'application/pdf');
};

const saveXlsx: Write = async (payload, locale, steps) => {
  const { renderXlsx } = await import('./renderXlsx');
  const workbook = await renderXlsx(payload, locale, steps);
  steps?.onProgress?.(1);
  return saveFile(workbook, `${payload.filename}.xlsx`, XLSX_MIME_TYPE);
};

const saveCsv: Write = async (payload, locale, steps) => {
  const { renderCsv } = await import('./renderCsv');
  const text = await renderCsv(payload, locale, steps);
  steps?.onProgress?.(1);
  return saveFile(text, `${payload.filename}.csv`, 'text/csv;charset=utf-8');
};

const writers: Record<ExportFormat, Write> = {
  print: printDocument,
  pdf: renderPdf,
  xlsx: saveXlsx,
  csv: saveCsv,
};

/**
 * Writes an export and saves or prints it. Resolves with true when a file was saved: printing leaves none, nor does
 * a user who chooses no folder.
 */
export const exportDocument = (payload: ExportPayload, format: ExportFormat, locale: string, steps?: Steps) =>
  writers[format](payload, locale, steps);
