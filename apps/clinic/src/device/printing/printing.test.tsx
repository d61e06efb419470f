import { expect, it, vi } from 'vitest';
import { printing } from './index.web';

it('proposes the title of the document for its file, and removes the document after the next press', async () => {
  document.title = 'المرضى';
  const proposed: string[] = [];
  const print = vi.fn(() => proposed.push(document.title));
  const printed = printing.print('<p>قائمة</p>');
  const frame = document.querySelector('iframe');
  // No script runs in the frame, so nothing can listen there either.
  Object.assign(frame?.contentWindow ?? {}, { print, focus: () => {}, addEventListener: () => {} });
  Object.assign(frame?.contentDocument ?? {}, { title: 'معاملات ليان' });
  await printed;
  expect(proposed).toEqual(['معاملات ليان']);
  vi.useFakeTimers();
  window.dispatchEvent(new Event('pointerdown'));
  vi.runAllTimers();
  vi.useRealTimers();
  expect(document.querySelector('iframe')).toBeNull();
  expect(document.title).toBe('المرضى');
});
