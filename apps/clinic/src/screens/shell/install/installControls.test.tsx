/*
 * Renders the install banner and rail button with a fake tracker and fake timers, and checks what
 * is visible and which events were sent. The helper sets the operating system, renders, and lets
 * the calm period pass. The feature flag and the dismissal are shared state that outlives a mount,
 * so the tests set them and clean up explicitly.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import type { ReactNode } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { identity } from '#/device/identity';
import { isInstallBannerDismissEnabled$ } from '#/library/flags/featureFlags';
import { installBannerDismissal$ } from '#/library/installOffer/installBannerDismissal';
import { TrackEventProvider } from '#/library/tracking/useTracking';
import InstallAppBanner from './InstallAppBanner';
import InstallAppRailButton from './InstallAppRailButton';

// Hoisted above the imports, so that modules reading the variable while they load already find it.
vi.hoisted(() => vi.stubEnv('EXPO_PUBLIC_IOS_TESTFLIGHT_URL', 'https://testflight.example/join'));
vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('iPhone');

const trackEvent = vi.fn();
const show = async (os: string, control: ReactNode) => {
  // Set before rendering, so that the offer is worked out for this system from the first render
  // on.
  identity.device.os = os;
  const view = render(<TrackEventProvider value={trackEvent}>{control}</TrackEventProvider>);
  // The banner waits until nobody has touched the page for a second.
  await act(() => vi.advanceTimersByTimeAsync(1100));
  return view;
};
/**
 * Returns the second argument, the event's details, of each call with this name.
 */
const eventsOf = (name: string) => trackEvent.mock.calls.filter(([event]) => event === name).map(([, about]) => about);

beforeEach(() => {
  // Only these two functions are faked, which is enough to drive the banner's countdown. The
  // returned function runs after each test and restores them.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  return () => vi.useRealTimers();
});

it('has a banner that can be dismissed for good only where a feature flag allows it', async () => {
  isInstallBannerDismissEnabled$.set(true);
  const first = await show('Android', <InstallAppBanner />);
  fireEvent.click(screen.getByRole('button', { name: 'إخفاء' }));
  expect(screen.queryByTestId('install-app-banner')).toBeNull();
  expect(eventsOf('app:install_banner_dismissed')).toEqual([{ kind: 'android-download' }]);
  first.unmount();

  // A fresh mount on another system stays hidden, because the dismissal is not kept in the
  // component.
  const other = await show('iPadOS', <InstallAppBanner />);
  expect(screen.queryByTestId('install-app-banner')).toBeNull();
  // The calm period has already passed in show, so the banner returns as soon as the flag stops
  // honouring the dismissal.
  act(() => isInstallBannerDismissEnabled$.set(false));
  screen.getByTestId('install-app-banner');
  expect(screen.queryByRole('button', { name: 'إخفاء' })).toBeNull();
  other.unmount();
  // Undone by hand, or the dismissal would carry over to the next tests.
  installBannerDismissal$.set({ dismissed: false });
});

it('shows no banner while somebody touches the page', async () => {
  // Starts empty because show itself waits 1100 ms, which would use up the calm period before the
  // first touch.
  const view = await show('Android', null);
  view.rerender(<InstallAppBanner />);
  // In total 2700 ms pass, but each touch comes 100 ms before the countdown of 1000 ms would end.
  for (let touch = 0; touch < 3; touch++) {
    await act(() => vi.advanceTimersByTimeAsync(900));
    fireEvent.pointerDown(document.body);
  }
  expect(screen.queryByTestId('install-app-banner')).toBeNull();
  await act(() => vi.advanceTimersByTimeAsync(1100));
  screen.getByTestId('install-app-banner');
});

it('labels a beta in the rail where there is room, and tracks only once that it was shown', async () => {
  const below = await show('iOS', <InstallAppRailButton labelPlacement="below" isTouch />);
  expect(screen.getByRole('button', { name: 'تثبيت التطبيق' }).textContent).toBe('تثبيت');
  below.unmount();
  await show('iOS', <InstallAppRailButton labelPlacement="beside" isTouch />);
  screen.getByText('تجريبي');
  // Both mounts run the button's effect, yet one event is expected: the repetition has to be
  // filtered behind trackShown, not in the component.
  expect(eventsOf('app:install_offer_shown').filter(({ surface }) => surface === 'rail')).toEqual([
    { kind: 'ios-testflight', surface: 'rail' },
  ]);
});
