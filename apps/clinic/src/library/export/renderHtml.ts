import { inSteps, type Steps } from '#/utils/inSteps';
import type { ExportPayload } from './ExportConfig';
import { toDisplayText } from './formatCell';
import { LOGO_DATA_URI } from './LOGO_DATA_URI';

const ENTITIES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };
const escapeHtml = (text: string) => text.replaceAll(/[&<>"']/g, (character) => ENTITIES[character] ?? character);

const STYLES = `
@page { size: A4 landscape; margin: 12mm }
body { margin: 0; font: 10pt/1.5 "IBM Plex Sans Arabic", "Noto Naskh Arabic", "Geeza Pro", Tahoma, sans-serif; color: #1c2b2d }
header { display: flex; align-items: center; gap: 10pt; margin-bottom: 10pt }
header img { width: 28pt; height: 28pt }
h1 { margin: 0; font-size: 15pt } p { margin: 0; color: #566 }
ul { margin: 0 0 10pt; padding: 0; list-style: none; color: #566 }
table { width: 100%; border-collapse: collapse }
thead { display: table-header-group } tr { break-inside: avoid }
th, td { padding: 3pt 5pt; text-align: match-parent; vertical-align: top; border-bottom: .5pt solid #cfd8d9; overflow-wrap: anywhere }
th { border-bottom: 1pt solid #2b6c75; white-space: nowrap }
.number { white-space: nowrap; font-variant-numeric: tabular-nums }`;

/** A phone number that is cut in two at the end of a line is read wrong. */
const keepNumbersWhole = (html: string) => html.replaceAll(/\+\d{6,}/g, '<span class="number">$&</span>');

/** The document of a printout and of a PDF file. Every text in it may have been written by anybody. */
export const renderHtml = async (payload: ExportPayload, locale: string, steps?: Steps): Promise<string> => {
  const { title, organizationName, exportDate, filterSummary, columns, rows } = payload;
  const lines: string[] = [];
  await inSteps(
    rows,
    (cells) => {
      const fields = cells.map((cell, index) => {
        const type = columns[index]?.type ?? 'text';
        const text = escapeHtml(toDisplayText(cell, type, locale));
        const isText = type === 'text' || type === 'currencyName';
        return isText ? `<td dir="auto">${keepNumbersWhole(text)}</td>` : `<td class="number">${text}</td>`;
      });
      lines.push(`<tr>${fields.join('')}</tr>`);
    },
    steps,
  );
  const heading = escapeHtml(title);
  const filters = filterSummary.map((line) => `<li>${escapeHtml(line)}</li>`).join('');
  const headers = columns.map(({ header }) => `<th scope="col">${escapeHtml(header)}</th>`).join('');
  return `<!doctype html><html lang="ar" dir="rtl"><head><meta charset="utf-8"><title>${heading}</title><style>${STYLES}</style></head>
<body><header><img alt="" src="${LOGO_DATA_URI}"><div><h1>${heading}</h1><p>${escapeHtml([organizationName, exportDate].filter(Boolean).join(' · '))}</p></div></header>
${filters && `<ul>${filters}</ul>`}
<table><thead><tr>${headers}</tr></thead><tbody>${lines.join('\n')}</tbody></table></body></html>`;
};
