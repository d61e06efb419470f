import type { Page } from 'playwright-core';

/** Makes the session's access token look expired: the application has to renew it, or to go on without. */
export const expireToken = (page: Page) =>
  page.evaluate(() => {
    const [key = '', text = ''] =
      Object.entries(localStorage).find(([, value]) => value.includes('refresh_token')) ?? [];
    localStorage.setItem(key, text.replace(/"expires_at":\d+/, '"expires_at":1'));
  });
