import { html } from 'hono/html';
import type { TestIdentity } from '../auth/testIdentities.ts';
import { localPage } from '../http/localPage.ts';

export type ConsentQuestion = {
  title: string;
  /** Above the accounts. */
  question: string;
  accounts: readonly { identity: TestIdentity; note?: string }[];
};

type Choice = ConsentQuestion & { nonce: string /** Where a request that has ended leads. */; endedTo?: string };

/** Stands in for Google's own page, on which a person lets the application use something of their account. */
export const consentPage = ({ title, question, accounts, nonce, endedTo }: Choice) =>
  localPage({
    title,
    nonce,
    content: endedTo
      ? html`<p>انتهى هذا الطلب. يمكن بدء الربط من جديد في التطبيق إن لزم.</p><nav><a href="${endedTo}">العودة</a></nav>`
      : html`
          <p>هذه الصفحة بديل محلي عن صفحة Google. ${question}</p>
          <form method="post">
            ${accounts.map(
              ({ identity: { subject, name, email }, note }) => html`
                <button name="subject" value="${subject}">
                  ${name}<br /><bdi>${email}</bdi>
                  ${note ? html`<br />${note}` : ''}
                </button>
              `,
            )}
            <button name="subject" value="">إلغاء</button>
          </form>
        `,
  });
