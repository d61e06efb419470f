import { afterEach, expect, it, vi } from 'vitest';
import { makeTabTracker } from '../../device/tabs/makeTabTracker';
import { TAB_CHANNEL, type TabMessage } from '../../device/tabs/TabTracker';
import { session$, sessionExpired$ } from './state';
import { hideWithOtherTabs, supabase$ } from './supabase';
import { makeSession } from './testSession';

afterEach(() => vi.unstubAllGlobals());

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
  session$.set(makeSession('rana'));
  sessionExpired$.set(false);
  for (const message of heard) otherTab.postMessage(message);
  await vi.waitFor(() => expect(session$.peek()).toBeNull());
  expect(sessionExpired$.peek()).toBe(true);
  otherTab.cleanup();
});
