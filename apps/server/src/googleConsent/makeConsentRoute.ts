import { type Context, Hono } from 'hono';
import { html } from 'hono/html';
import type { SecureHeadersVariables } from 'hono/secure-headers';
import { challengesOf } from '../auth/challenges.ts';
import { isReturnAddress, returnAddress } from '../auth/returnAddress.ts';
import type { TestIdentity } from '../auth/testIdentities.ts';
import { localPage, localPageHeaders } from '../http/localPage.ts';
import { ApiError } from '../procedures/ApiError.ts';
import type { Services } from '../services.ts';

type ConsentQuestion = {
  title: string;
  /** Above the accounts. */
  question: string;
  accounts: readonly { identity: TestIdentity; note?: string }[];
};

/** `endedTo` is where the page leads if the request has ended. */
type PageContent = ConsentQuestion & { nonce: string; endedTo?: string };

/** Stands in for Google's own page, on which a person lets the application use something of their account. */
const consentPage = ({ title, question, accounts, nonce, endedTo }: PageContent) =>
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

type Consent = ConsentQuestion & {
  purpose: 'calendar_link' | 'drive_link';
  /** Whether the one who began may still link: `subject` is that of the challenge. */
  isOpen(subject: string): boolean;
  agree(subject: string, identity: TestIdentity): void;
};

const NOT_HERE = 'الربط مع حسابات Google غير متاح على هذا الخادم.';

/**
 * Begins a request, and answers the address of the page that stands in for Google's, at the host that was called. A
 * server on which clinics rely has no such page.
 */
export const consentAddress = (
  { store, publicly, origin: own }: Pick<Services, 'store' | 'publicly' | 'origin'>,
  {
    path,
    redirectUrl,
    origin,
    ...challenge
  }: { path: string; redirectUrl: string; origin: string; purpose: Consent['purpose']; subject: string },
): string => {
  if (publicly) throw new ApiError('PRECONDITION_FAILED', {}, NOT_HERE);
  if (!isReturnAddress(redirectUrl, own())) throw new ApiError('BAD_REQUEST');
  const request = challengesOf(store).begin(challenge.purpose, challenge.subject).id;
  return `${origin}${path}?${new URLSearchParams({ request, redirect_to: redirectUrl })}`;
};

/** Linking a Google account, by a page that stands in for Google's. */
export const makeConsentRoute = ({ store, origin }: Services, { purpose, isOpen, agree, ...question }: Consent) => {
  const challenges = challengesOf(store);

  const readRequest = (c: Context) => {
    const id = c.req.query('request') ?? '';
    const subject = challenges.find(purpose, id)?.subject ?? undefined;
    return {
      id,
      subject: subject && isOpen(subject) ? subject : undefined,
      returnTo: returnAddress(c.req.query('redirect_to'), origin()),
    };
  };

  return new Hono<{ Variables: SecureHeadersVariables }>()
    .use(localPageHeaders)
    .get('/', (c) => {
      const { subject, returnTo } = readRequest(c);
      c.header('cache-control', 'no-store');
      const nonce = c.get('secureHeadersNonce') ?? '';
      return c.html(consentPage({ ...question, nonce, endedTo: subject ? undefined : returnTo }));
    })
    .post('/', async (c) => {
      const { id, subject, returnTo } = readRequest(c);
      // Leads back to the page, which says that the request has ended.
      if (!subject) return c.redirect(c.req.url, 303);
      const chosen = (await c.req.parseBody()).subject;
      const account = question.accounts.find(({ identity }) => identity.subject === chosen);
      store.transaction(() => {
        challenges.end(id);
        if (account) agree(subject, account.identity);
      });
      return c.redirect(returnTo, 303);
    });
};
