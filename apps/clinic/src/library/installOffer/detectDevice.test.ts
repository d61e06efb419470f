/*
 * Runs the two detectors on invented devices and pages in place of the browser's globals, so that
 * the result depends only on each row's arguments.
 */
import { expect, it } from 'vitest';
import { detectDeviceFamily, detectStandalone } from './detectDevice';

// iOS without "iPhone" or "iPod" in the user agent counts as an iPad, and so does a Mac with touch
// points; with 0 of them it stays a desktop.
it.each([
  ['Android', 5, '', 'android'],
  ['iOS', 5, 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_0)', 'iphone'],
  ['iOS', 5, 'Mozilla/5.0 (Unnamed)', 'ipad'],
  ['iPadOS', 5, '', 'ipad'],
  ['macOS', 5, '', 'ipad'],
  ['macOS', 0, '', 'desktop'],
  ['Windows', 10, '', 'desktop'],
  ['Unknown', 0, '', 'desktop'],
])('takes %s with %i touch points and "%s" for: %s', (os, touchPoints, userAgent, family) => {
  expect(detectDeviceFamily(os, touchPoints, userAgent)).toBe(family);
});

/**
 * The colon and the closing bracket make the whole mode name match, as in "(display-mode:
 * standalone)".
 */
const showing = (mode: string) => ({ matchMedia: (query: string) => ({ matches: query.includes(`: ${mode})`) }) });
const refusing = {
  matchMedia: () => {
    throw new Error('unknown query');
  },
};

it.each([
  ['in a tab', false, showing('browser')],
  ['in a window of its own', true, showing('standalone')],
  ['in a window whose title bar it fills', true, showing('window-controls-overlay')],
  ['from the home screen of an iPad', true, { navigator: { standalone: true } }],
  ['in a browser that does not know the question', false, refusing],
  ['outside of a browser', false, {}],
])('opened %s, the page counts as installed: %s', (_, isStandalone, page) => {
  expect(detectStandalone(page)).toBe(isStandalone);
});
