import { html } from 'hono/html';

/** Links can be followed; everything else stays plain text. */
export const withLinks = (text: string) =>
  text
    .split(/(https?:\/\/\S+)/)
    .map((part, index) => (index % 2 ? html`<a href="${part}" dir="ltr">${part}</a>` : part));
