/*
 * Chooses the legal texts that suit the server and renders them as pages. `publicly` decides
 * between the clinic's texts and those for a local trial, and both the page and the links to its
 * siblings go through that one choice, so titles and contents can't come from different sets. The
 * sections about the period and the extent of a deletion are shared by both sets.
 */
import { html } from 'hono/html';
import { localPage } from '../http/localPage.ts';
import type { Services } from '../services.ts';
import { clinicTexts, type LegalPage, type LegalPageName, PERIOD, WHAT_GOES_WITH_IT } from './clinicTexts.ts';

/** What the website would say about a hosted service, said of a server that somebody runs to try the application. */
const demonstrationTexts: Record<LegalPageName, LegalPage> = {
  terms: {
    title: 'شروط الخدمة',
    opening: 'هذا خادم محلي لتجربة التطبيق على هذا الجهاز، وليس خدمة تُقدَّم للعيادات.',
    sections: [
      {
        title: 'بيانات للتجربة فقط',
        content: 'لا يجوز إدخال بيانات مرضى حقيقيين: كل من يصل إلى هذا الخادم يستطيع الدخول بحسابات غيره.',
      },
      {
        title: 'من دون ضمان',
        content:
          'قد تتوقف التجربة أو تضيع بياناتها في أي وقت. لا يجوز الاعتماد عليها في عمل عيادة، ولا في قرار يخصّ علاج مريض.',
      },
      {
        title: 'معنى الموافقة',
        content: 'لا تُلزمك موافقتك هنا بأي شيء تجاه أحد. للخدمة المستضافة شروطها، وتُقرأ قبل فتح حساب فيها.',
      },
    ],
  },
  privacy: {
    title: 'سياسة الخصوصية',
    opening: 'يحفظ هذا الخادم المحلي كل ما يصله على هذا الجهاز، ولا يرسل منه شيئًا إلى الإنترنت.',
    sections: [
      {
        title: 'ما يُحفظ',
        content: html`الحسابات وبيانات العيادات، ونوع كل جهاز يدخل إليها، و<a href="/outbox">الرسائل</a> التي كانت ستُرسَل. ولا تُحفظ <a href="/analytics">بيانات الاستخدام</a> إلا بموافقتك.`,
      },
      {
        title: 'من يراه',
        content: 'كل من يصل إلى هذا الخادم. لذلك لا يجوز إدخال بيانات مرضى حقيقيين.',
      },
      {
        title: 'كيف يُحذف',
        content: 'بتسجيل الخروج من التطبيق على كل جهاز مستخدَم، ثم إيقاف الخادم وحذف مجلد بياناته.',
      },
    ],
  },
  'delete-account': {
    title: 'حذف الحساب',
    opening: 'يُطلب حذف الحساب من داخل التطبيق.',
    sections: [
      {
        title: 'الطلب',
        content: html`من <a href="/settings/delete-account">حذف الحساب</a> في إعدادات التطبيق، ويؤكَّد بالرمز الذي يظهر في <a href="/outbox">الرسائل الصادرة</a>.`,
      },
      PERIOD,
      WHAT_GOES_WITH_IT,
    ],
  },
};

/**
 * Both sets have the same type, so callers needn't know which one they got.
 */
const textsOf = ({ publicly }: Pick<Services, 'publicly'>) => (publicly ? clinicTexts : demonstrationTexts);

/**
 * Keeps the order in which the texts are written. With `open` as "privacy" it gives the links to
 * "terms" and "delete-account"; without `open`, as on the front page, it gives all three.
 */
export const linksToLegalPages = (services: Pick<Services, 'publicly'>, open?: LegalPageName) =>
  Object.entries(textsOf(services))
    .filter(([name]) => name !== open)
    .map(([name, { title }]) => html`<a href="/website/${name}">${title}</a>`);

/**
 * The nonce comes from the route because it must match the one in the security headers of the same
 * response.
 */
export const legalPage = (services: Pick<Services, 'publicly'>, name: LegalPageName, nonce: string) => {
  const { title, opening, sections } = textsOf(services)[name];
  return localPage({
    title,
    nonce,
    content: html`
      <p>${opening}</p>
      ${sections.map((section) => html`<section><h2>${section.title}</h2><p>${section.content}</p></section>`)}
      <nav>${linksToLegalPages(services, name)}<a href="/website">كورفيلان</a></nav>
    `,
  });
};
