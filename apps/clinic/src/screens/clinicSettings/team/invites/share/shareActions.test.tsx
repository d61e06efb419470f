/*
 * Checks which ways of sharing an invitation are offered, what each one hands to the device, and
 * what is tracked. The clipboard, the link opener and the reader's gender are replaced as modules,
 * while the share hooks, the share sheet module and the queue of alerts run as they are, on top of
 * a mocked `navigator.share`. A test renders through `show`, presses buttons by their label, and
 * then reads the mocks or `questions$`. Since these are shared by the tests, they are reset around
 * each one.
 */
import { cleanup, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ViewportProvider } from '#/components/viewport';
import { questions$ } from '#/device/alert/questions';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import { TrackEventProvider } from '#/library/tracking/useTracking';
import { windowMetrics } from '#test/windowMetrics';
import { ShareActions } from './ShareActions';
import { useInviteShareActions } from './useInviteShareActions';

/**
 * `vi.mock` factories run before the rest of this module, so the mocks they refer to must be
 * created in `vi.hoisted`.
 */
const device = vi.hoisted(() => ({ copy: vi.fn(), open: vi.fn() }));
vi.mock('#/device/clipboard', () => ({ copyToClipboard: device.copy }));
vi.mock('#/device/links', () => ({ links: { open: device.open } }));
vi.mock('#/library/user/useReaderGender', () => ({ useReaderGender: () => 'female' }));

const share = vi.fn();
const track = vi.fn();
const message = 'أدعوك للانضمام.\nرمز الدعوة: 48207316';

beforeEach(() => {
  isMouseDrivenUi$.set(true);
  for (const call of [device.copy, device.open, share]) call.mockReset();
  // `mockReset` also drops the result, so success has to be set again after the loop.
  device.copy.mockResolvedValue(true);
  track.mockReset();
  Object.assign(navigator, { share });
});
afterEach(() => {
  cleanup();
  questions$.set([]);
  Object.assign(navigator, { share: undefined });
});

function InviteActions({ inviteId }: { inviteId?: string }) {
  const url = 'https://clinic.example/#download';
  return <ShareActions {...useInviteShareActions({ message, url, inviteId, kind: 'code' })} />;
}

/**
 * Passing `undefined` would give 'invite' through the default. A test without an invitation
 * therefore passes an empty string.
 */
const show = (width: number, inviteId: string | undefined = 'invite') => {
  render(
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <TrackEventProvider value={track}>
        <ViewportProvider width={width} height={800}>
          <InviteActions inviteId={inviteId} />
        </ViewportProvider>
      </TrackEventProvider>
    </SafeAreaProvider>,
  );
  // After `userEvent.setup`, which installs a clipboard of its own.
  return userEvent.setup();
};
const buttons = () => screen.getAllByRole('button').map(({ textContent }) => textContent);
const press = (user: ReturnType<typeof show>, name: string) => user.click(screen.getByText(name));
const reported = () => track.mock.calls.map(([event]) => event);

// 390 gives the short labels and 1024 the long ones. WhatsApp moves into the menu labelled
// 'المزيد' only on a wide screen with a share sheet; in the other three cases it is a button of
// its own.
it.each([
  [390, true, ['واتساب', 'مشاركة', 'نسخ']],
  [390, false, ['واتساب', 'نسخ']],
  [1024, true, ['مشاركة الدعوة', 'نسخ نص الدعوة', 'المزيد']],
  [1024, false, ['المشاركة عبر واتساب', 'نسخ نص الدعوة']],
])('offers what the device has, %i wide, with a share sheet: %s', (width, hasSheet, names) => {
  // Must come before rendering, because the hook reads whether a share sheet is available while it
  // renders.
  if (!hasSheet) Object.assign(navigator, { share: undefined });
  show(width);
  expect(buttons()).toEqual(names);
});

it('sends the whole message each way, and reports it', async () => {
  const user = show(390);
  await press(user, 'واتساب');
  // Parsing the address undoes its encoding, so the line break and the Arabic text are compared as
  // the recipient would get them. Comparing the whole list also shows that `text` is the only
  // parameter.
  const { searchParams } = new URL(device.open.mock.calls[0]?.[0]);
  expect([...searchParams]).toEqual([['text', message]]);
  await press(user, 'مشاركة');
  expect(share).toHaveBeenCalledExactlyOnceWith({ text: message, url: 'https://clinic.example/#download' });
  await press(user, 'نسخ');
  await screen.findAllByText('نُسِخَت الدعوة!');
  expect(device.copy).toHaveBeenCalledExactlyOnceWith(message);
  expect(track.mock.calls).toEqual(
    ['shared_whatsapp', 'shared', 'copied'].map((way) => [`team:invite_${way}`, { inviteId: 'invite', kind: 'code' }]),
  );
});

it('shows failures, but not that the user closed the share sheet', async () => {
  const user = show(390);
  share.mockRejectedValueOnce(new DOMException('', 'AbortError'));
  await press(user, 'مشاركة');
  // A sheet closed by the user rejects with `AbortError`, but that doesn't reach the hook as a
  // failure, so it is still reported as shared.
  await waitFor(() => expect(reported()).toEqual(['team:invite_shared']));
  expect(questions$.peek()).toEqual([]);

  share.mockRejectedValueOnce(new DOMException('', 'DataError'));
  await press(user, 'مشاركة');
  device.open.mockRejectedValueOnce(new Error('no WhatsApp'));
  await press(user, 'واتساب');
  device.copy.mockRejectedValueOnce(new Error('not allowed'));
  await press(user, 'نسخ');
  // Three ways failed, but only two alerts are queued: a failed copy raises none. The WhatsApp
  // text has the feminine form because the reader is mocked as female.
  expect(questions$.peek().map(({ message }) => message)).toEqual([
    'لم نستطع مشاركة الدعوة.',
    'لم نستطع فتح تطبيق واتساب. تأكدي من تثبيته على الجهاز.',
  ]);
  // This is still the single event from the closed sheet. None of the three failures added one.
  expect(reported()).toEqual(['team:invite_shared']);
});

it('tracks nothing without an invitation', async () => {
  const user = show(390, '');
  await press(user, 'نسخ');
  await screen.findAllByText('نُسِخَت الدعوة!');
  expect(track).not.toHaveBeenCalled();
});
