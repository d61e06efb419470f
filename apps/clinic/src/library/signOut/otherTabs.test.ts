import { expect, it, vi } from 'vitest';
import { makeTabTracker } from '../../device/tabs/makeTabTracker';
import { TAB_CHANNEL } from '../../device/tabs/TabTracker';
import { handleAuthEvent } from '../session/handleAuthEvent';
import { session$, sessionExpired$ } from '../session/state';
import { makeSession } from '../session/testSession';
import { leaveTo } from './leaveTo';
import { leaveWithOtherTabs } from './otherTabs';

const close = vi.hoisted(() => vi.fn(async () => {}));
vi.mock('./leaveTo', () => ({ leaveTo: vi.fn() }));
vi.mock('../data/system', () => ({ system$: { peek: () => ({ close }) } }));

it('closes the database and leaves when the user signs out in another tab', async () => {
  leaveWithOtherTabs();
  session$.set(makeSession('rana'));
  const hasLeft = vi.fn();
  const otherTab = makeTabTracker({
    channelName: TAB_CHANNEL,
    onChange: () => {},
    onMessage: ({ type }) => {
      if (type === 'left') hasLeft();
    },
  });
  otherTab.initialize();
  otherTab.postMessage({ type: 'signing-out' });
  await vi.waitFor(() => expect(hasLeft).toHaveBeenCalled());
  otherTab.cleanup();

  expect(close).toHaveBeenCalledOnce();
  expect(leaveTo).toHaveBeenCalledExactlyOnceWith('/auth');
  // The sign-in client tells its other copies too, without saying why.
  handleAuthEvent('SIGNED_OUT', null);
  expect([session$.peek(), sessionExpired$.peek()]).toEqual([null, false]);
});
