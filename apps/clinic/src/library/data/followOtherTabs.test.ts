/*
 * Plays a second tab with a tracker of its own on the same channel, which answers questions about
 * the connection until it counts as crashed. The code under test asks at the start, and again
 * after each loss of its own connection, when it also forgets earlier answers.
 */
import { observable } from '@legendapp/state';
import { expect, it, vi } from 'vitest';
import { makeTabTracker } from '#/device/tabs/makeTabTracker';
import { TAB_CHANNEL } from '#/device/tabs/TabTracker';
import { followOtherTabs } from './followOtherTabs';

it('no longer counts on the connection of a tab that has crashed, once its own is lost', async () => {
  let hasCrashed = false;
  const otherTab = makeTabTracker({
    channelName: TAB_CHANNEL,
    onChange: () => {},
    onMessage: ({ type, userId, isConnected }) => {
      const isQuestion = type === 'sync-connection' && isConnected === undefined;
      if (isQuestion && !hasCrashed) otherTab.postMessage({ type, userId, isConnected: true });
    },
  });
  otherTab.initialize();
  const isConnected$ = observable<boolean>(false);
  const { isAnyConnected$, stop } = followOtherTabs('rana', isConnected$);
  const loseConnection = () => {
    // Listeners hear only of changes, so the connection must be there before it can be lost.
    isConnected$.set(true);
    isConnected$.set(false);
  };
  await vi.waitFor(() => expect(isAnyConnected$.get()).toBe(true));

  loseConnection();
  await vi.waitFor(() => expect(isAnyConnected$.get()).toBe(true));

  hasCrashed = true;
  loseConnection();
  await vi.waitFor(() => expect(isAnyConnected$.get()).toBe(false));
  stop();
  otherTab.cleanup();
});
