import { keepNumbersInOrder } from '@quorvelane/domain/arabic';
import { inSteps, type Steps } from '#/utils/inSteps';
import { PAPER } from '#/utils/paper';
import type { ExportCell, ExportPayload } from './ExportConfig';
import { toDisplayText } from './formatCell';
import { LOGO_DATA_URI } from './LOGO_DATA_URI';

const ENTITIES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };
const escapeHtml = (text: string) => text.replaceAll(/[&<>"']/g, (character) => ENTITIES[character] ?? character);

// In browsers, the fonts of the application are there. Phones bring their own.
const FONT = '"ClinicText_400", "IBM Plex Sans Arabic", "Noto Naskh Arabic", "Geeza Pro", Tahoma, sans-serif';

// `max-width`: one long note would widen its column until all others need two lines.
const STYLES = `
@page { size: ${PAPER.css}; margin: ${PAPER.marginMm}mm }
body { margin: 0; font: 10pt/1.4 ${FONT}; color: #1c2b2d }
header { display: flex; align-items: center; gap: 10pt; margin-bottom: 10pt }
header img { width: 28pt; height: 28pt }
h1 { margin: 0; font-size: 15pt } p { margin: 0; color: #566 }
ul { margin: 0 0 10pt; padding: 0; list-style: none; color: #566 }
table { width: 100%; border-collapse: collapse }
thead { display: table-header-group } tr { break-inside: avoid }
th, td { padding: 2pt 5pt; text-align: right; vertical-align: top; border-bottom: .5pt solid #cfd8d9 }
th { border-bottom: 1pt solid #2b6c75; white-space: nowrap }
h1, th, .total td { font-family: "ClinicText_600", ${FONT} }
.total td { font-weight: bold; border-top: 1pt solid #2b6c75 }
.crowded { font-size: 7.5pt; line-height: 1.3 }
.crowded th, .crowded td { padding: 1.5pt 3pt } .crowded td { max-width: 34mm }
.long { overflow-wrap: anywhere }
.number { white-space: nowrap; font-family: "NotoSansArabic_500Medium", ${FONT}; font-variant-numeric: tabular-nums }
.total .number { font-family: "NotoSansArabic_600SemiBold", "ClinicText_600", ${FONT} }`;

/** A table with more columns gets smaller letters: else nearly every row would need several lines. */
const MOST_COLUMNS = 10;

/** A longer word, such as a web address, may be broken anywhere: no line may have room for it. */
const LONG_WORD = 30;
const NUMBER = /\+\d{6,}|[\d٠-٩]+(?:[-/.:][\d٠-٩]+)+/g;

/** A phone number or a date that is cut in two at the end of a line is read wrong. */
const keepNumbersWhole = (html: string) =>
  html.replaceAll(/\S+/g, (word) =>
    word.length > LONG_WORD
      ? `<span class="long">${word}</span>`
      : word.replaceAll(NUMBER, '<span class="number">$&</span>'),
  );

const isBlank = (cell: ExportCell | undefined) => !String(cell?.raw ?? '').trim();

/** The document of a printout and of a PDF file. All texts are escaped: anybody may have written them. */
export const renderHtml = async (payload: ExportPayload, locale: string, steps?: Steps): Promise<string> => {
  const { title, organizationName, exportDate, filterSummary, columns, rows } = payload;
  // Empty columns are left out; but a list without rows shows the names of all.
  const isShown = columns.map((_, index) => rows.length === 0 || rows.some((cells) => !isBlank(cells[index])));
  const lines: string[] = [];
  await inSteps(
    rows,
    (cells) => {
      const fields = cells.map((cell, index) => {
        if (!isShown[index]) return '';
        const type = columns[index]?.type ?? 'text';
        const text = escapeHtml(keepNumbersInOrder(toDisplayText(cell, type, locale)));
        const isText = type === 'text' || type === 'currencyName';
        return isText ? `<td dir="auto">${keepNumbersWhole(text)}</td>` : `<td class="number">${text}</td>`;
      });
      // Only totals have no number of their own in the first column.
      lines.push(`<tr${cells[0]?.raw === null ? ' class="total"' : ''}>${fields.join('')}</tr>`);
    },
    steps,
  );
  const heading = escapeHtml(title);
  const filters = filterSummary.map((line) => `<li>${escapeHtml(line)}</li>`).join('');
  const headers = columns
    .filter((_, index) => isShown[index])
    .map(({ header }) => `<th scope="col">${escapeHtml(header)}</th>`);
  return `<!doctype html><html lang="ar" dir="rtl"><head><meta charset="utf-8"><title>${heading}</title><style>${STYLES}</style></head>
<body><header><img alt="" src="${LOGO_DATA_URI}"><div><h1>${heading}</h1><p>${escapeHtml([organizationName, exportDate].filter(Boolean).join(' · '))}</p></div></header>
${filters && `<ul>${filters}</ul>`}
<table${headers.length > MOST_COLUMNS ? ' class="crowded"' : ''}><thead><tr>${headers.join('')}</tr></thead><tbody>${lines.join('\n')}</tbody></table></body></html>`;
};
