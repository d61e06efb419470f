/*
 * Renders sent messages as an HTML page. `outboxPage` keeps the order of the list it is given,
 * builds an item from each message, and hands the markup to `localPage` together with script and
 * nonce. Message texts enter through the `html` tag, which escapes them, while markup from nested
 * `html` calls is kept as it is.
 */
import { html } from 'hono/html';
import { localPage } from '../http/localPage.ts';
import type { Message, SentMessage } from './outbox.ts';

const CHANNEL_NAMES: Record<Message['channel'], string> = {
  email: 'بريد إلكتروني',
  sms: 'رسالة نصية',
  whatsapp: 'واتساب',
};

const time = new Intl.DateTimeFormat('ar-SY', { dateStyle: 'medium', timeStyle: 'short' });

/** Links can be followed; everything else stays plain text. */
const withLinks = (text: string) =>
  text
    .split(/(https?:\/\/\S+)/)
    .map((part, index) => (index % 2 ? html`<a href="${part}" dir="ltr">${part}</a>` : part));

const messageItem = ({ channel, to, subject, text, code, sentAt }: SentMessage) => html`
  <li>
    <header>
      <span>${CHANNEL_NAMES[channel]} إلى <bdi dir="ltr">${to}</bdi></span>
      <time datetime="${sentAt}">${time.format(new Date(sentAt))}</time>
    </header>
    ${subject ? html`<h2 dir="auto">${subject}</h2>` : ''}
    <p dir="auto">${withLinks(text)}</p>
    ${code ? html`<button type="button" data-code="${code}"><bdi>${code}</bdi> <span>نسخ</span></button>` : ''}
  </li>
`;

/**
 * One listener on the document serves the buttons of all messages. The label changes after the
 * clipboard has taken the code, so a refused write leaves it as it was.
 */
const script = `
  document.addEventListener('click', async ({ target }) => {
    const button = target.closest('[data-code]');
    if (!button) return;
    await navigator.clipboard.writeText(button.dataset.code);
    button.querySelector('span').textContent = 'نُسخ';
  });
`;

export const outboxPage = (messages: SentMessage[], nonce: string) =>
  localPage({
    title: 'الرسائل الصادرة',
    nonce,
    script,
    content: html`
      <p>لا يرسل هذا الخادم المحلي أي رسالة: ما كان سيُرسَل يظهر هنا، والأحدث أولًا.</p>
      ${messages.length ? html`<ul>${messages.map(messageItem)}</ul>` : html`<p>لا رسائل بعد.</p>`}
    `,
  });
