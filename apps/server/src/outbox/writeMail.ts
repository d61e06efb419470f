import { html } from 'hono/html';
import type { Parcel } from './parcel.ts';
import { withLinks } from './withLinks.ts';

const STYLE = 'font: 16px/1.6 sans-serif; white-space: pre-line';

/** The same words twice: as plain text, many programs would begin Arabic lines on the left. */
export const writeMail = ({ id, to, subject, text }: Parcel, from: string) => ({
  from,
  // As a text, it would be read as a list of addresses.
  to: { name: '', address: to },
  subject,
  text,
  html: String(html`<div dir="rtl" lang="ar" style="${STYLE}">${withLinks(text)}</div>`),
  // The same when it is tried again: many programs then show it once.
  messageId: `<${id}@${/@([\w.-]+)/.exec(from)?.[1]}>`,
  // Keeps "I am on holiday" from answering.
  headers: { 'Auto-Submitted': 'auto-generated' },
});
