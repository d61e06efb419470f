/*
 * Builds a page with one button for each test identity of the provider. The form has no action, so
 * it posts to the page's own address, with the chosen `subject`; the last button cancels under the
 * same field name.
 */
import { html } from 'hono/html';
import { localPage } from '../../http/localPage.ts';
import type { Provider } from '../identities.ts';
import { testIdentities } from '../testIdentities.ts';

/**
 * As a `Record` over `Provider`, it fails to compile while a provider lacks a name.
 */
const PROVIDER_NAMES: Record<Provider, string> = { google: 'Google', apple: 'Apple' };

/** Stands in for the provider's own page, on which a person chooses an account and agrees. */
export const consentPage = (provider: Provider, nonce: string) =>
  localPage({
    title: `المتابعة باستخدام ${PROVIDER_NAMES[provider]}`,
    nonce,
    content: html`
      <p>هذه الصفحة بديل محلي عن صفحة ${PROVIDER_NAMES[provider]}. يُختار حساب تجريبي:</p>
      <form method="post">
        ${testIdentities
          .filter((identity) => identity.provider === provider)
          .map(
            ({ subject, name, email }) =>
              html`<button name="subject" value="${subject}">${name ?? 'بريد مخفي'}<br /><bdi>${email}</bdi></button>`,
          )}
        <button name="subject" value="">إلغاء</button>
      </form>
    `,
  });
