/*
 * Builds the page on which one of the test accounts with calendars is chosen. A request that is
 * still going gets the form, whose buttons post the account's `subject`; with `endedTo` set, the
 * page says instead that the request has ended and links there.
 */
import { html } from 'hono/html';
import { testIdentities } from '../auth/testIdentities.ts';
import { localPage } from '../http/localPage.ts';
import { testCalendars } from './testCalendars.ts';

type Choice = { nonce: string /** Where a request that has ended leads. */; endedTo?: string };

/**
 * An identity without an entry in `testCalendars` is not offered.
 */
const accounts = testIdentities.filter(({ subject }) => Object.hasOwn(testCalendars, subject));

/**
 * Made once, when the module loads, as nothing in it depends on the request.
 */
const choices = html`
  <p>هذه الصفحة بديل محلي عن صفحة Google. يُختار الحساب التجريبي الذي تُقرأ تقاويمه:</p>
  <form method="post">
    ${accounts.map(
      ({ subject, name, email }) => html`
        <button name="subject" value="${subject}">
          ${name}<br /><bdi>${email}</bdi>
          ${testCalendars[subject]?.losesConsent ? html`<br />يفقد الإذن بعد أول ربط، ويحتاج إلى ربط ثانٍ` : ''}
        </button>
      `,
    )}
    <button name="subject" value="">إلغاء</button>
  </form>
`;

/** Stands in for Google's own page, on which a person lets the application read their calendars. */
export const calendarConsentPage = ({ nonce, endedTo }: Choice) =>
  localPage({
    title: 'السماح بقراءة تقاويم Google',
    nonce,
    content: endedTo
      ? html`<p>انتهى هذا الطلب. يمكن بدء الربط من جديد في التطبيق إن لزم.</p><nav><a href="${endedTo}">العودة</a></nav>`
      : choices,
  });
