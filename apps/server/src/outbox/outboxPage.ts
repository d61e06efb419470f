import { html, raw } from 'hono/html';
import type { Message, SentMessage } from './outbox.ts';

const CHANNEL_NAMES: Record<Message['channel'], string> = {
  email: 'بريد إلكتروني',
  sms: 'رسالة نصية',
  whatsapp: 'واتساب',
};

const time = new Intl.DateTimeFormat('ar-SY', { dateStyle: 'medium', timeStyle: 'short' });

const messageItem = ({ channel, to, subject, text, code, sentAt }: SentMessage) => html`
  <li>
    <header>
      <span>${CHANNEL_NAMES[channel]} إلى <bdi dir="ltr">${to}</bdi></span>
      <time datetime="${sentAt}">${time.format(new Date(sentAt))}</time>
    </header>
    ${subject ? html`<h2 dir="auto">${subject}</h2>` : ''}
    <p dir="auto">${text}</p>
    ${code ? html`<button type="button" data-code="${code}"><bdi>${code}</bdi> <span>نسخ</span></button>` : ''}
  </li>
`;

const style = `
  :root { color-scheme: light dark; font-family: system-ui, sans-serif; line-height: 1.6; }
  body { max-width: 40rem; margin: 0 auto; padding: 1.5rem 1rem; }
  h1 { font-size: 1.4rem; margin: 0; }
  h2 { font-size: 1rem; margin: .5rem 0 0; }
  ul { list-style: none; margin: 1.5rem 0 0; padding: 0; display: grid; gap: .75rem; }
  li { border: 1px solid color-mix(in srgb, currentColor 20%, transparent); border-radius: .75rem; padding: 1rem; }
  header { display: flex; flex-wrap: wrap; justify-content: space-between; gap: .25rem 1rem; font-size: .875rem; opacity: .75; }
  p { margin: .5rem 0 0; white-space: pre-wrap; overflow-wrap: anywhere; }
  button { margin-top: .75rem; min-height: 2.75rem; padding: 0 1rem; border-radius: .5rem; border: 1px solid; background: none; color: inherit; font: inherit; cursor: pointer; }
  button bdi { font-size: 1.25rem; font-weight: 600; letter-spacing: .1em; }
`;

const script = `
  document.addEventListener('click', async ({ target }) => {
    const button = target.closest('[data-code]');
    if (!button) return;
    await navigator.clipboard.writeText(button.dataset.code);
    button.querySelector('span').textContent = 'نُسخ';
  });
`;

export const outboxPage = (messages: SentMessage[], nonce: string) => html`<!doctype html>
<html lang="ar" dir="rtl">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1" />
    <title>الرسائل الصادرة</title>
    <style nonce="${nonce}">${raw(style)}</style>
  </head>
  <body>
    <h1>الرسائل الصادرة</h1>
    <p>لا يرسل هذا الخادم المحلي أي رسالة: ما كان سيُرسَل يظهر هنا، والأحدث أولًا.</p>
    ${messages.length ? html`<ul>${messages.map(messageItem)}</ul>` : html`<p>لا رسائل بعد.</p>`}
    <script nonce="${nonce}">${raw(script)}</script>
  </body>
</html>`;
