/*
 * Holds the Arabic wording of the legal pages for a server that a clinic runs itself, and the
 * types that any such set of texts must fit. The list of names is the source of the type, and the
 * type gives the keys of the record, so a name without a text doesn't compile. Two sections about
 * deletion stand apart because the demonstration texts use them too.
 */
import { html } from 'hono/html';

/**
 * Each name is also the last part of the page's address, so renaming one breaks links that lead
 * there.
 */
export const legalPageNames = ['terms', 'privacy', 'delete-account'] as const;
export type LegalPageName = (typeof legalPageNames)[number];

/**
 * A plain string is escaped when it is put into the page. A text with a link therefore has to be
 * made with `html`, or its tags would show as text.
 */
type Section = { title: string; content: string | ReturnType<typeof html> };
export type LegalPage = { title: string; opening: string; sections: readonly Section[] };

/**
 * The thirty days are plain words here: if the period changes, this text must be changed by hand.
 */
export const PERIOD: Section = {
  title: 'المهلة',
  content: 'يُحذف الحساب بعد ٣٠ يومًا من تأكيد الطلب، ويمكن التراجع حتى ذلك الحين.',
};
export const WHAT_GOES_WITH_IT: Section = {
  title: 'ما يُحذف معه',
  content: 'العيادات التي لا مالك لها سواك. وتبقى سجلات العيادات الأخرى لأصحابها، وفيها اسم من عالج مرضاها.',
};

/** What a clinic's own server says of itself: who keeps the data, and nothing that only a lawyer could promise. */
export const clinicTexts: Record<LegalPageName, LegalPage> = {
  terms: {
    title: 'شروط الخدمة',
    opening: 'تُشغّل العيادة هذا الخادم بنفسها، وهي المسؤولة عنه وعن البيانات التي عليه.',
    sections: [
      {
        title: 'الحسابات',
        content: 'لكل عضو في الفريق حساب خاص به. لا يجوز إعطاء كلمة المرور أو رموز الدخول لغيره.',
      },
      {
        title: 'من دون ضمان',
        content: 'يُقدَّم التطبيق كما هو. يبقى القرار في علاج كل مريض لطبيبه، ويبقى حفظ النسخ الاحتياطية على العيادة.',
      },
    ],
  },
  privacy: {
    title: 'سياسة الخصوصية',
    opening: 'تحفظ العيادة بياناتها وبيانات مرضاها على خادمها هذا، وعلى أجهزة فريقها.',
    sections: [
      {
        title: 'ما يُحفظ',
        content:
          'الحسابات، وبيانات العيادة ومرضاها وملفاتهم، ونوع كل جهاز يدخل إليها. ولا تُحفظ بيانات الاستخدام إلا بموافقتك.',
      },
      {
        title: 'من يراه',
        content: 'أعضاء فريق العيادة، كلٌّ بحسب صلاحياته، ومن يدير هذا الخادم.',
      },
      {
        title: 'ما يمرّ بغيرها',
        content: 'الرسائل إلى الفريق والمرضى تمرّ بخدمات البريد والرسائل التي اختارتها العيادة.',
      },
      {
        title: 'الأسئلة والطلبات',
        content: 'للاطلاع على البيانات أو تصحيحها أو حذفها، تُسأل العيادة نفسها.',
      },
    ],
  },
  'delete-account': {
    title: 'حذف الحساب',
    opening: 'يُطلب حذف الحساب من داخل التطبيق.',
    sections: [
      {
        title: 'الطلب',
        content: html`من <a href="/settings/delete-account">حذف الحساب</a> في إعدادات التطبيق، ويؤكَّد برمز يصل في رسالة.`,
      },
      PERIOD,
      WHAT_GOES_WITH_IT,
    ],
  },
};
