import { html } from 'hono/html';
import { localPage } from '../http/localPage.ts';

type Section = { title: string; content: string | ReturnType<typeof html> };
type LegalPage = { title: string; opening: string; sections: Section[] };

/** What the website would say about a hosted service, said of a server that somebody runs to try the application. */
export const legalPages = {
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
      {
        title: 'المهلة',
        content: 'يُحذف الحساب بعد ٣٠ يومًا من تأكيد الطلب، ويمكن التراجع حتى ذلك الحين.',
      },
      {
        title: 'ما يُحذف معه',
        content: 'العيادات التي لا مالك لها سواك. وتبقى سجلات العيادات الأخرى لأصحابها، وفيها اسم من عالج مرضاها.',
      },
    ],
  },
} satisfies Record<string, LegalPage>;

export type LegalPageName = keyof typeof legalPages;

export const linksToLegalPages = (open?: LegalPageName) =>
  Object.entries(legalPages)
    .filter(([name]) => name !== open)
    .map(([name, { title }]) => html`<a href="/website/${name}">${title}</a>`);

export const legalPage = (name: LegalPageName, nonce: string) => {
  const { title, opening, sections } = legalPages[name];
  return localPage({
    title,
    nonce,
    content: html`
      <p>${opening}</p>
      ${sections.map((section) => html`<section><h2>${section.title}</h2><p>${section.content}</p></section>`)}
      <nav>${linksToLegalPages(name)}<a href="/website">كورفيلان</a></nav>
    `,
  });
};
