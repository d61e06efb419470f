/*
 * Serves the outbox as one page with two lists, one for codes and mail to accounts, one for
 * messages to patients. A request reads both lists from the outbox anew, and `outboxPage` turns
 * them into markup by way of `messageList` and `messageItem`. The nonce comes from the context of
 * the request and goes to `localPage` beside the script.
 */
import { Hono } from 'hono';
import { html } from 'hono/html';
import type { SecureHeadersVariables } from 'hono/secure-headers';
import { localPage, localPageHeaders } from '../http/localPage.ts';
import type { Message, Outbox, SentMessage } from './outbox.ts';
import { withLinks } from './withLinks.ts';

const CHANNEL_NAMES: Record<Message['channel'], string> = {
  email: 'بريد إلكتروني',
  sms: 'رسالة نصية',
  whatsapp: 'واتساب',
};

/**
 * No time zone is named, so times are shown in that of the server process.
 */
const time = new Intl.DateTimeFormat('ar-SY', { dateStyle: 'medium', timeStyle: 'short' });

const messageItem = ({ channel, to, subject, text, footer, code, sentAt }: SentMessage) => html`
  <li>
    <header>
      <span>${CHANNEL_NAMES[channel]} إلى <bdi dir="ltr">${to}</bdi></span>
      <time datetime="${sentAt}">${time.format(new Date(sentAt))}</time>
    </header>
    ${subject ? html`<h3 dir="auto">${subject}</h3>` : ''}
    <p dir="auto">${withLinks(text)}</p>
    ${footer ? html`<footer dir="auto">${footer}</footer>` : ''}
    ${code ? html`<button type="button" data-code="${code}"><bdi>${code}</bdi> <span>نسخ</span></button>` : ''}
  </li>
`;

const messageList = (messages: readonly SentMessage[]) =>
  messages.length ? html`<ul>${messages.map(messageItem)}</ul>` : html`<p>لا رسائل بعد.</p>`;

const script = `
  document.addEventListener('click', async ({ target }) => {
    const button = target.closest('[data-code]');
    if (!button) return;
    await navigator.clipboard.writeText(button.dataset.code);
    button.querySelector('span').textContent = 'نُسخ';
  });
`;

const count = new Intl.NumberFormat('ar-SY');

/**
 * Has to agree with `hasWhatsApp` and `deliveryOf`, which decide by the last digit: 0 means no
 * WhatsApp, 9 a failed delivery, known 5000 ms after sending.
 */
const SERVICES =
  'لا واتساب لرقم ينتهي بـ 0: تصله رسالة نصية. ولا تصل أي رسالة إلى رقم ينتهي بـ 9. أما غيرهما فتصله الرسالة بعد ثوانٍ.';

type Sent = { toAccounts: readonly SentMessage[]; toPatients: readonly SentMessage[] };

/**
 * The links in `nav` lead to the ids of the two headings, so both have to change together.
 */
const outboxPage = ({ toAccounts, toPatients }: Sent, nonce: string) =>
  localPage({
    title: 'الرسائل الصادرة',
    nonce,
    script,
    content: html`
      <p>لا يرسل هذا الخادم المحلي أي رسالة: ما كان سيُرسَل يظهر هنا، والأحدث أولًا.</p>
      <nav>
        <a href="#accounts">رموز الدخول والبريد (${count.format(toAccounts.length)})</a>
        <a href="#patients">رسائل المرضى (${count.format(toPatients.length)})</a>
      </nav>
      <h2 id="accounts">رموز الدخول والبريد</h2>
      ${messageList(toAccounts)}
      <h2 id="patients">رسائل المرضى</h2>
      <p>${SERVICES}</p>
      ${messageList(toPatients)}
    `,
  });

export const makeOutboxRoute = (outbox: Outbox) =>
  new Hono<{ Variables: SecureHeadersVariables }>().use(localPageHeaders).get('/', (c) => {
    // The page shows one-time codes, which no cache should keep.
    c.header('cache-control', 'no-store');
    // Without an argument, `list` leaves out the messages to patients; with `true` it returns
    // nothing else.
    return c.html(
      outboxPage({ toAccounts: outbox.list(), toPatients: outbox.list(true) }, c.get('secureHeadersNonce') ?? ''),
    );
  });
