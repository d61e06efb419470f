/*
 * Runs one browser print from start to end: a page with a font rule and an unreadable style sheet,
 * a frame whose print function notes the title at that moment, then the press that cleans up.
 */
import { expect, it, vi } from 'vitest';
import { printing } from './index.web';

it('prints in the fonts of the page, proposes the title of the document for its file, and removes the document after the next press', async () => {
  document.title = 'المرضى';
  document.head.insertAdjacentHTML(
    'beforeend',
    '<style>b { color: red } @font-face { font-family: Clinic; src: url("/clinic.ttf") }</style><style></style>',
  );
  // The empty style element comes last, so this is its sheet. Its getter throws as browsers do for
  // a sheet of another origin, which must not stop the font rules of the first.
  const sheetOfExtension = document.styleSheets[document.styleSheets.length - 1] ?? {};
  Object.defineProperty(sheetOfExtension, 'cssRules', {
    get: () => {
      throw new DOMException('Cannot access rules', 'SecurityError');
    },
  });
  const proposed: string[] = [];
  const print = vi.fn(() => proposed.push(document.title));
  const printed = printing.print('<head></head><p>قائمة</p>');
  // The frame is attached before printing first awaits, so it can be found and prepared here.
  const frame = document.querySelector('iframe');
  // No script runs in the frame, so nothing can listen there either.
  Object.assign(frame?.contentWindow ?? {}, { print, focus: () => {}, addEventListener: () => {} });
  Object.assign(frame?.contentDocument ?? {}, { title: 'معاملات ليان' });
  await printed;
  // The rule for "b" must be left out: the style has to begin with the font.
  expect(frame?.srcdoc).toMatch(/<style>@font-face {[^}]*clinic.ttf[^}]*}<\/style>/);
  expect(proposed).toEqual(['معاملات ليان']);
  // Faked only now, so that loading the frame and its fonts ran on real time.
  vi.useFakeTimers();
  window.dispatchEvent(new Event('pointerdown'));
  vi.runAllTimers();
  vi.useRealTimers();
  expect(document.querySelector('iframe')).toBeNull();
  expect(document.title).toBe('المرضى');
});
