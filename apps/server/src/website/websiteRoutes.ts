/*
 * Serves the front page of the website and, beside it, a page for each legal text. Every request
 * passes `localPageHeaders` first; the handler then takes the nonce from the context and hands it
 * to the page it renders. `publicly` changes the wording: a server for trials says that it is one
 * and explains how far its address reaches.
 */
import { Hono } from 'hono';
import { html } from 'hono/html';
import type { SecureHeadersVariables } from 'hono/secure-headers';
import { localPage, localPageHeaders } from '../http/localPage.ts';
import type { Services } from '../services.ts';
import { legalPageNames } from './clinicTexts.ts';
import { legalPage, linksToLegalPages } from './legalPages.ts';

/**
 * Starts with a comma because it continues the sentence after the address; it is added when the
 * server isn't public.
 */
const ONLY_HERE =
  '، ولا يُفتح إلا على الجهاز الذي يعمل عليه الخادم. لتجربة حساب ثانٍ، يُفتح العنوان في نافذة خاصة أو متصفح آخر';

const HOME_SCREEN = [
  ['أندرويد', 'من قائمة المتصفح: «إضافة إلى الشاشة الرئيسية»، ثم «تثبيت».'],
  ['آيفون وآيباد', 'من زر المشاركة في المتصفح: «إضافة إلى الشاشة الرئيسية»، ثم «إضافة».'],
  ['الكمبيوتر', 'من أيقونة التثبيت في شريط العنوان، في كروم وإيدج.'],
];

/**
 * `origin` is a function and is called for each page, so the address shown is the one that holds
 * at that moment.
 */
type Needs = Pick<Services, 'origin' | 'publicly'>;

/** Messages to invited people and QR codes lead to its part "#download". */
const frontPage = (services: Needs, nonce: string) =>
  localPage({
    title: 'كورفيلان',
    nonce,
    content: html`
      <p>تطبيق لإدارة عيادات الأسنان${services.publicly ? '' : '، يعمل هنا من خادم محلي للتجربة'}.</p>
      <div id="download">
        <section>
          <h2>الحصول على التطبيق</h2>
          <p>لا حاجة إلى تحميل شيء: يعمل التطبيق في المتصفح.</p>
          <a class="button" href="/">فتح التطبيق</a>
          <p>عنوانه <bdi dir="ltr">${services.origin()}</bdi>${services.publicly ? '' : ONLY_HERE}.</p>
        </section>
        <section>
          <h2>أيقونة على الشاشة الرئيسية</h2>
          <p>تُضاف من صفحة التطبيق بعد فتحه، لا من هذه الصفحة:</p>
          <ul>${HOME_SCREEN.map(([device, way]) => html`<li><h3>${device}</h3><p>${way}</p></li>`)}</ul>
        </section>
      </div>
      <nav>${linksToLegalPages(services)}</nav>
    `,
  });

/** Stands in for the public website, to which the application and its invitations lead. */
export const makeWebsiteRoutes = (services: Needs) => {
  // The middleware is registered before the routes because Hono runs handlers in that order:
  // registered later, it would not run ahead of them, and they would find no nonce.
  const app = new Hono<{ Variables: SecureHeadersVariables }>().use(localPageHeaders);
  app.get('/', (c) => c.html(frontPage(services, c.get('secureHeadersNonce') ?? '')));
  // One route for each name in the shared list, so that the links between the pages, which are
  // made from the same names, find an answer.
  for (const name of legalPageNames) {
    app.get(`/${name}`, (c) => c.html(legalPage(services, name, c.get('secureHeadersNonce') ?? '')));
  }
  return app;
};
