/*
 * Runs the real sign-in client on stubbed answers of the service, to check how `supabase.ts`
 * corrects them and how a revoked session spreads to other tabs.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { makeTabTracker } from '#/device/tabs/makeTabTracker';
import { TAB_CHANNEL, type TabMessage } from '#/device/tabs/TabTracker';
import { mayHaveSentCode } from './getAuthErrorMessage';
import { session$, sessionExpired$ } from './state';
import { hideWithOtherTabs, supabase$ } from './supabase';
import { makeSession } from './testSession';

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

it.each([3, -3])('renews a session only when it is due, with a clock that is %i hours ahead', async (hours) => {
  const HOUR_S = 3600;
  let answers = 0;
  vi.stubGlobal('fetch', async () => {
    answers++;
    // With a clock 3 hours ahead, `expires_at` lies 2 hours in the past; with one 3 hours behind,
    // 4 hours in the future. Only `expires_in`, one hour, is right in both cases.
    return new Response(JSON.stringify(makeSession('rana', Math.round(Date.now() / 1000) + (1 - hours) * HOUR_S)));
  });
  // Timers stay real, so that whatever the client waits for still runs.
  vi.useFakeTimers({ toFake: ['Date'] });
  const { auth } = supabase$.peek();
  await auth.signInWithPassword({ email: 'rana@clinic.test', password: 'secret' });
  await auth.getSession();
  expect(answers).toBe(1);
  vi.setSystemTime(Date.now() + HOUR_S * 1000);
  await auth.getSession();
  expect(answers).toBe(2);
});

it('tells that a code may not come, though the service answers a success', async () => {
  // The client reads `code` from an error's body only from this API version on, so the corrected
  // answer must keep the header.
  const headers = { 'x-supabase-api-version': '2024-01-01' };
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ code: 'codes_run_short' }), { headers }));
  const { error } = await supabase$.peek().auth.signInWithOtp({ email: 'rana@clinic.test' });
  expect(mayHaveSentCode(error)).toBe(true);
});

it('hides the clinic in every tab when its owner ended the session from another device', async () => {
  const heard: TabMessage[] = [];
  const otherTab = makeTabTracker({
    channelName: TAB_CHANNEL,
    onChange: () => {},
    onMessage: (message) => heard.push(message),
  });
  otherTab.initialize();
  const answer = () => new Response(JSON.stringify({ code: 'session_revoked' }), { status: 403 });
  vi.stubGlobal('fetch', async () => answer());
  session$.set(makeSession('rana'));
  await supabase$.peek().auth.getUser('token');
  expect(session$.peek()).toBeNull();
  await vi.waitFor(() => expect(heard).toHaveLength(1));

  hideWithOtherTabs();
  // The message is ignored in a tab without a session, so this one needs one again.
  session$.set(makeSession('rana'));
  sessionExpired$.set(false);
  // Sends back what was heard, as if the other tab had noticed the revocation.
  for (const message of heard) otherTab.postMessage(message);
  await vi.waitFor(() => expect(session$.peek()).toBeNull());
  expect(sessionExpired$.peek()).toBe(true);
  otherTab.cleanup();
});
