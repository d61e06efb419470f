/*
 * Walks through the states of the camera gate in one go: no camera, permission not yet given,
 * refused, granted. A fake browser holds the devices and the permission, and the test changes them
 * and fires the events by which a real one announces such changes.
 */
import { act, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { Text } from '../Text';
import { RequiresCameraAccess } from './RequiresCameraAccess';

/**
 * Hoisted, so that `navigator` has the fakes before the imported modules are evaluated.
 */
const browser = vi.hoisted(() => {
  const permission = Object.assign(new EventTarget(), { state: 'prompt' });
  const cameras: object[] = [];
  const getUserMedia = async () => {
    // A closed question and a refusal reject alike; only `permission.state` tells them apart.
    if (permission.state !== 'granted') throw new DOMException('No', 'NotAllowedError');
  };
  const mediaDevices = Object.assign(new EventTarget(), { enumerateDevices: async () => cameras, getUserMedia });
  Object.assign(navigator, { mediaDevices, permissions: { query: async () => permission } });
  return { permission, cameras, mediaDevices };
});

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

/**
 * The async `act` lets the updates that follow the event settle.
 */
const change = (target: EventTarget, event: string) => act(async () => target.dispatchEvent(new Event(event)));

it('notices a camera that is plugged in, and a permission that is changed outside of the page', async () => {
  const user = await clinic.show(
    <RequiresCameraAccess>
      <Text>picture</Text>
    </RequiresCameraAccess>,
  );
  await screen.findByText('لا توجد كاميرا');
  browser.cameras.push({ kind: 'videoinput' });
  await change(browser.mediaDevices, 'devicechange');

  // The browser's question was closed without an answer.
  await user.click(await screen.findByText('السماح للكاميرا'));
  expect(screen.queryByText('تم رفض إذن الكاميرا')).toBeNull();
  // No event is fired here, so the refusal has to be noticed through the failed request.
  browser.permission.state = 'denied';
  await user.click(screen.getByText('السماح للكاميرا'));
  await screen.findByText('تم رفض إذن الكاميرا');

  // The state is changed before the event, because listeners read it when they are called.
  browser.permission.state = 'granted';
  await change(browser.permission, 'change');
  await screen.findByText('picture');
});
