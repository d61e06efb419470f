import { expect, it, vi } from 'vitest';
import { printing } from './index.web';

it('is done with a document as soon as the dialog is, and then forgets it', async () => {
  const print = vi.fn();
  const printed = printing.print('<p>قائمة</p>');
  const frame = document.querySelector('iframe');
  // What no script of a page may do, none of ours can hear there either.
  Object.assign(frame?.contentWindow ?? {}, { print, focus: () => {}, addEventListener: () => {} });
  await printed;
  expect(print).toHaveBeenCalledOnce();
  vi.useFakeTimers();
  window.dispatchEvent(new Event('pointerdown'));
  vi.runAllTimers();
  vi.useRealTimers();
  expect(document.querySelector('iframe')).toBeNull();
});
